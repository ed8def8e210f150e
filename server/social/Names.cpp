#include "server/social/Names.h"

#include <set>

#include <unicode/uspoof.h>

#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/SharedLibrary.h"
#include "engine/core/Utf8.h"
#include "game/rules/Names.h"
#include "server/Directory.h"
#include "server/features/Features.h"
#include "server/neighbours/Neighbour.h"

namespace server {
namespace {

// The player who has a name. The rows' keys are the names as LookOf makes them.
struct Bearer {
  int id = 0;
  FIELDS(id)
};
auto Bearers(Realm& realm) { return realm.World().RowsOf<Bearer, std::string>(); }

// How those keys were made. Raise the first number when LookOf changes; each version of the library knows
// other look-alikes.
constexpr const char* kWay = "1 " U_ICU_VERSION_SHORT;
struct WayOfLooking {
  std::string way;
  FIELDS(way)
};

// Its header renames its functions by macros, which this lets happen.
#define IMPORT_RENAMED(function) IMPORT(function)

struct IcuLibrary : engine::SharedLibrary {
  IcuLibrary() : SharedLibrary("libicui18n.so." U_ICU_VERSION_SHORT) {}
  IMPORT_RENAMED(uspoof_open)
  IMPORT_RENAMED(uspoof_getSkeletonUTF8)

  UErrorCode error = U_ZERO_ERROR;
  USpoofChecker* checker = uspoof_open(&error);
};

// The Latin capitals that a letter of any alphabet looks like, without its marks; nothing when it looks like
// none.
std::string LatinFor(const std::string& letter) {
  const IcuLibrary& icu = engine::Loaded<IcuLibrary>();
  char alike[64];
  UErrorCode error = U_ZERO_ERROR;
  const int size = icu.uspoof_getSkeletonUTF8(icu.checker, 0, letter.data(), int(letter.size()), alike,
                                              sizeof alike, &error);
  if (U_FAILURE(error)) return "";
  std::string latin;
  for (size_t at = 0; at < size_t(size);) {
    const char32_t part = engine::NextCharacter({alike, size_t(size)}, at);
    if (part < 0x80)
      latin += char(part);
    else if (!game::IsMark(part))
      return "";
  }
  return engine::UpperCase(latin);
}

// What a name looks like in Latin capitals, whatever the alphabet, the width, the marks and the signs between
// the letters.
std::string LookOf(std::string_view name) {
  constexpr char32_t kFirstWide = U'！', kLastWide = U'～';
  std::string look;
  for (size_t at = 0; at < name.size();) {
    char32_t character = engine::NextCharacter(name, at);
    if (character >= kFirstWide && character <= kLastWide) character -= kFirstWide - U'!';
    if (!game::IsLetterOrDigit(character) && character != U'|') continue;
    std::string letter;
    engine::AppendCharacter(letter, character);
    const std::string capital = engine::UpperCase(letter);
    std::string latin = character < 0x80 ? capital : LatinFor(letter);
    if (latin.empty()) latin = LatinFor(capital);
    look += latin.empty() ? capital : latin;
  }
  for (size_t at = 0; (at = look.find("RN", at)) != look.npos;) look.replace(at, 2, "M");
  for (char& letter : look) {
    if (letter == '0') letter = 'O';
    if (letter == '1' || letter == 'L' || letter == '|') letter = 'I';
  }
  return look;
}

// Two names that have one of these in common can't be told apart. A small letter may look like another one
// than its capital does: the Greek ν like v, and Ν like N.
std::set<std::string> LooksOf(std::string_view name) {
  return {LookOf(name), LookOf(engine::UpperCase(name))};
}

// What players are called who haven't chosen a name: "Player_100002".
bool IsSomebodysNumber(int self, const std::string& look) {
  const std::string own = LookOf(Profile(Owner{self}).name), word = LookOf("Player_");
  return look != own && look.size() > word.size() && look.starts_with(word) &&
         look.find_first_not_of("OI23456789", word.size()) == look.npos;
}

}  // namespace

bool IsNameTaken(Realm& realm, int self, std::string_view name) {
  const std::set<std::string> looks = LooksOf(name);
  const auto looksSo = [&](const auto& one) {
    return std::ranges::any_of(LooksOf(one.name), [&](const auto& look) { return looks.contains(look); });
  };
  const auto isTaken = [&](const std::string& look) {
    if (look.empty() || IsSomebodysNumber(self, look)) return true;
    const auto bearer = Bearers(realm).Find(look);
    const auto other = bearer && bearer->id != self ? FindPerson(realm, bearer->id) : std::nullopt;
    return other && looksSo(*other);
  };
  return std::ranges::any_of(AllNeighbours(), looksSo) || std::ranges::any_of(looks, isTaken);
}

void TakeName(Realm& realm, int id, std::string_view name) {
  if (IsNameTaken(realm, id, name)) return;
  for (const std::string& look : LooksOf(name)) Bearers(realm).Put(look, {id});
}

// Also from under a key that LookOf would make otherwise today.
void ReleaseName(Realm& realm, int id) { Bearers(realm).EraseEqual({id}); }

namespace {

// After an update, names also belong to those who haven't come back yet.
void TakeAllNames(Realm& realm) {
  if (realm.World().Get<WayOfLooking>().way == kWay) return;
  realm.World().Edit<WayOfLooking>().way = kWay;
  for (const int id : realm.PlayerIds()) {
    if (FindNeighbour(id)) continue;
    engine::Guard(
        [&] { TakeName(realm, id, realm.GetPlayer(id).Get<Profile>().name); },
        [&](const engine::Failure& failure) { engine::LogError("the name of player {}: {}", id, failure); });
  }
}

}  // namespace

FEATURE(Names) {
  game.realm.Do([&] { TakeAllNames(game.realm); });
  on.AccountDeletion([](Player& gone, const std::vector<Player*>&) { ReleaseName(gone.realm, gone.id); });
}

}  // namespace server
