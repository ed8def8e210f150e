#include "server/social/Names.h"

#include "engine/core/Utf8.h"
#include "server/Directory.h"
#include "server/neighbours/Neighbour.h"

namespace server {
namespace {

// The player who has a name. The rows' keys are the names as LookOf makes them.
struct Bearer {
  int id = 0;
  FIELDS(id)
};
auto Bearers(Realm& realm) { return realm.World().RowsOf<Bearer, std::string>(); }

// Returns the same text for names that players can't tell apart: whatever the letter case, the alphabet and
// the spaces.
std::string LookOf(std::string_view name) {
  constexpr std::u32string_view kAlike = U"АВЕКМНОРСТУХІЈЅΑΒΕΖΗΙΚΜΝΟΡΤΥΧ01L|",
                                kDropped = U" \u3000._-'\u200D\uFE0E\uFE0F";
  constexpr std::string_view kLatin = "ABEKMHOPCTYXIJSABEZHIKMNOPTYXOIII";
  constexpr char32_t kFirstWide = U'！', kLastWide = U'～';
  const std::string capitals = engine::UpperCase(name);
  std::string look;
  for (size_t at = 0; at < capitals.size();) {
    char32_t letter = engine::NextCharacter(capitals, at);
    if (letter >= kFirstWide && letter <= kLastWide) letter -= kFirstWide - U'!';
    if (const size_t known = kAlike.find(letter); known != kAlike.npos) letter = char32_t(kLatin[known]);
    if (kDropped.find(letter) == kDropped.npos) engine::AppendCharacter(look, letter);
  }
  return look;
}

// What players are called who haven't chosen a name: "Player_100002".
bool IsSomebodysNumber(int self, const std::string& look) {
  const std::string own = LookOf(Profile(Owner{self}).name), word = LookOf("Player_");
  return look != own && look.size() > word.size() && look.starts_with(word) &&
         look.find_first_not_of("OI23456789", word.size()) == look.npos;
}

}  // namespace

bool IsNameTaken(Realm& realm, int self, std::string_view name) {
  const std::string look = LookOf(name);
  const auto looksSo = [&](const auto& one) { return LookOf(one.name) == look; };
  if (look.empty() || IsSomebodysNumber(self, look) || std::ranges::any_of(AllNeighbours(), looksSo))
    return true;
  const auto bearer = Bearers(realm).Find(look);
  const auto other = bearer && bearer->id != self ? FindPerson(realm, bearer->id) : std::nullopt;
  return other && looksSo(*other);
}

void TakeName(Realm& realm, int id, std::string_view name) {
  if (!IsNameTaken(realm, id, name)) Bearers(realm).Put(LookOf(name), {id});
}

void ReleaseName(Realm& realm, int id, std::string_view name) {
  const auto bearer = Bearers(realm).Find(LookOf(name));
  if (bearer && bearer->id == id) Bearers(realm).Erase(LookOf(name));
}

}  // namespace server
