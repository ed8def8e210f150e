// The merge game's side of the server: it keeps the board, and counts the points that orders bring.
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "game/rules/GameModuleId.h"
#include "game/rules/MergeKeys.h"
#include "server/Allowance.h"
#include "server/features/Features.h"
#include "server/features/PlayData.h"

namespace server {
namespace {

using game::KeyOf;
using game::NetWorkErrorCode;
using enum game::MergeDataTypes;

constexpr int kMerge = int(game::GameModuleId::Merge);
// In points. An order brings what energy has gone into its pieces. With the best sources quick players make
// four points a second, and what took days may be handed in at once.
constexpr Allowance kEnergyWorth{.atOnce = 4096, .seconds = 0.25};

struct MergeEnergy {
  Used used;
  FIELDS(used)
};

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

bool IsCell(std::string_view key) { return key.size() == 7 && IsNumber(key); }

bool IsFineForCell(const std::string& key, const std::string& value) {
  if (value.empty()) return true;
  if (key.starts_with(KeyOf(BoardChess))) return IsPiece(value);
  return key.starts_with(KeyOf(BoardCover)) && value.size() == 1 && IsNumber(value);
}

// Whether the key may hold that. Only cells can be emptied.
bool IsFine(const std::string& key, const std::string& value) {
  if (IsCell(key)) return IsFineForCell(key, value);
  const auto is = [&](auto... types) { return ((key == KeyOf(types)) || ...); };
  if (is(EnergyNum, OrderIndex, BoardId)) return IsNumber(value);
  if (is(OrderId, GiftQue, CollectSet)) return IsList(value);
  if (is(IsPassGuide, IsNeedInit))
    return value == "True" || value == "False" || value == "true" || value == "false";
  return is(LastUpdateTime, LastBoxTime) && !value.empty();
}

int WinOrder(Player& player, int points) {
  Used& energy = player.Edit<MergeEnergy>().used;
  int worth = 0;
  while (worth < points && energy.Take(kEnergyWorth)) ++worth;
  return worth;
}

bool AcceptMerge(Player&, const PlayChange& change) {
  if (!IsFine(change.key, change.after))
    throw Refusal{NetWorkErrorCode::ParamError, "the merge game keeps no such thing"};
  return true;
}

}  // namespace

FEATURE(MergeGame) {
  AddPlayGame(game, {.id = kMerge,
                     .first = {{KeyOf(IsNeedInit), "true"}, {KeyOf(BoardId), "2"}, {KeyOf(Score), "0"}},
                     .points = KeyOf(Score),
                     .win = WinOrder,
                     .accept = AcceptMerge});
}

}  // namespace server
