/*
 * Puts together what others see of somebody, from two sources: the stored records of a player and
 * the sheet of a neighbour. FindPerson merges the two, since an id may have both, and the lists
 * and searches get each of their entries through it. Somebody who is in neither source gives an
 * empty result, which GetPerson turns into a refusal.
 */
#include "server/Directory.h"

#include "engine/core/Numbers.h"
#include "game/protocol/game/common.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/features/Items.h"
#include "server/features/Presence.h"
#include "server/features/SeasonPass.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Manners.h"

namespace server {

// A neighbour starts with what their sheet says. The face stays 0 for anybody else.
Profile::Profile(Owner owner) {
  if (const Neighbour* neighbour = FindNeighbour(owner.id)) {
    name = neighbour->name;
    face = neighbour->face;
    clan = neighbour->clan;
  } else {
    name = fmt::format("Player_{}", owner.id);
  }
}

void Person::ToMessage(ws::UserInfo& message) const {
  message.set_userid(std::to_string(id));
  message.set_nickname(name);
  message.set_faceurl(face);
  message.set_level(level);
  // The extras travel as JSON in one text field: a goldenName of 5 and a stall with goods give
  // {"goldenName":5,"sells":true}. With none of them the field stays unset.
  std::vector<std::string> extras;
  if (goldenName != 0) extras.push_back(fmt::format(R"("goldenName":{})", goldenName));
  if (sells) extras.push_back(R"("sells":true)");
  if (hunts) extras.push_back(R"("hunts":true)");
  if (guards) extras.push_back(R"("guards":true)");
  if (!extras.empty()) message.set_ex(fmt::format("{{{}}}", fmt::join(extras, ",")));
}

std::optional<Person> FindPerson(Realm& realm, int id) {
  const Neighbour* neighbour = FindNeighbour(id);
  Person person{Profile(Owner{id}), id};
  // Asking HasPlayer first matters: GetPlayer calls onAskedFor and refuses unknown ids, while a
  // lookup should do neither for somebody without records.
  if (realm.HasPlayer(id)) {
    Player& player = realm.GetPlayer(id);
    person = {player.Get<Profile>(), id, CountItem(player, game::kLevelKey), player.IsOnline(),
              WhenLastSeen(player)};
    person.goldenName = GoldenNameOf(player);
  } else if (neighbour) {
    person.level = neighbour->level;
  } else {
    return {};
  }
  if (neighbour) {
    constexpr int64_t kLinger = 600;  // seconds after they have done something for somebody
    const int64_t noted = LastNotedPresence(realm, id);
    // Something noted at 1000 keeps them online until 1599. From 1600 on, the later of that and
    // their own hours counts.
    person.seen = noted + kLinger > Now() ? Now() : std::max(neighbour->LastSeen(), noted);
    person.isOnline = person.seen == Now();
    person.isNeighbour = true;
  }
  return person;
}

Person GetPerson(Realm& realm, int id) {
  if (std::optional<Person> person = FindPerson(realm, id)) return *std::move(person);
  throw Refusal{game::NetWorkErrorCode::ParamError, fmt::format("there is no player {}", id)};
}

std::vector<Person> WhoIsAround(Realm& realm) {
  std::vector<Person> around;
  for (const Neighbour& neighbour : AllNeighbours()) around.push_back(GetPerson(realm, neighbour.id));
  for (const int id : LatestVisitors(realm))
    if (std::optional<Person> person = FindPerson(realm, id)) around.push_back(*std::move(person));
  return around;
}

std::vector<Person> SearchPeople(Realm& realm, std::string_view text) {
  // A text that is no id becomes 0 and falls through to the names. A match by id ends the search,
  // so names with those digits aren't looked at.
  if (std::optional<Person> exactly = FindPerson(realm, PlayerId(text))) return {*std::move(exactly)};
  // Taken as unsigned, because std::tolower is undefined for negative values, which the bytes of
  // UTF-8 names can be.
  const auto lower = [](unsigned char letter) { return std::tolower(letter); };
  std::vector<Person> found = WhoIsAround(realm);
  std::erase_if(found, [&](const Person& person) {
    return text.empty() || std::ranges::search(person.name, text, {}, lower, lower).empty();
  });
  return found;
}

int PlayerId(std::string_view text) { return std::max(0, engine::ParseNumber<int>(text).value_or(0)); }

}  // namespace server
