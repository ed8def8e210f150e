// The merge game's side of the server: it keeps the board, and counts the points that orders bring.
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "game/rules/GameModuleId.h"
#include "server/features/Features.h"
#include "server/features/PlayData.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr int kMerge = int(game::GameModuleId::Merge);
// An order's worth: no board holds more.
constexpr int kMostPoints = 1000;
constexpr std::string_view kPiece = "100", kCover = "101", kPoints = "801";

bool IsNumber(std::string_view text) {
  return !text.empty() && text.size() < 10 &&
         std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}
// "3,7,12,"
bool IsList(std::string_view text) {
  return std::ranges::all_of(text, [](char c) { return (c >= '0' && c <= '9') || c == ','; });
}
bool IsPiece(const std::string& text) {
  engine::JsonValue piece;
  return engine::FromJson(text, piece).empty();
}

// Whether the key may hold that. Only cells can be emptied.
bool IsFine(const std::string& key, const std::string& value) {
  if (key.size() == 7 && IsNumber(key)) {
    if (value.empty()) return true;
    return key.starts_with(kPiece) ? IsPiece(value)
                                   : key.starts_with(kCover) && value.size() == 1 && IsNumber(value);
  }
  if (key == "201" || key == "301" || key == "302" || key == kPoints) return IsNumber(value);
  if (key == "401" || key == "501") return IsList(value);
  if (key == "601" || key == "701")
    return value == "True" || value == "False" || value == "true" || value == "false";
  return key == "202" && !value.empty();
}

void Change(Player&, PlayChange& change) {
  if (!IsFine(change.key, change.after))
    throw Refusal{NetWorkErrorCode::ParamError, "the merge game keeps no such thing"};
  if (change.key != kPoints) return;
  const int gained = std::stoi(change.after) - (change.before.empty() ? 0 : std::stoi(change.before));
  if (gained < 0 || gained > kMostPoints)
    throw Refusal{NetWorkErrorCode::ParamError, "no order brings that many points"};
}

}  // namespace

FEATURE(MergeGame) {
  AddPlayGame(game,
              {.id = kMerge, .first = {{"701", "true"}, {"801", "0"}}, .points = "801", .change = Change});
}

}  // namespace server
