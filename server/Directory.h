// Who there is on this server, as others see them: people and neighbours alike, on both sockets. Looking a
// neighbour up doesn't make them move in, so lists may be long.
#pragma once
#include <optional>

#include "server/Realm.h"

namespace server {

// What a player chooses: player.Edit<Profile>().name = …
struct Profile {
  explicit Profile(Owner owner = {});

  std::string name;
  int face = 0;  // the id of a worker, or one of the plain faces; 0: whichever fits the player's id
  int clan = 0;  // 0: none
  FIELDS(name, face, clan)
};

struct Person : Profile {
  int id = 0;
  int level = 0;
  bool isOnline = false;  // a neighbour is at their hours, though nothing is ever sent to them
  Moment seen = 0;        // when they were online last; 0: never
  bool isNeighbour = false;
  Moment goldenName = 0;  // until when others see it so
  // What whoever comes finds there. Only the cards of players tell that.
  bool sells = false;   // something at their stall
  bool hunts = false;   // raccoons
  bool guards = false;  // no stranger's raccoon may come

  void ToMessage(ws::UserInfo& message) const;
};

std::optional<Person> FindPerson(Realm& realm, int id);
// Refuses when there is nobody with that id.
Person GetPerson(Realm& realm, int id);
// The neighbours, then the people who have entered last: the latest first, and no more than a few hundred,
// however many there are.
std::vector<Person> WhoIsAround(Realm& realm);
// Whoever has that text for an id, and those around who have it in their name in whatever letter case.
std::vector<Person> SearchPeople(Realm& realm, std::string_view text);

// Many requests name a player by a text. 0, which is nobody's, when it is no id.
int PlayerId(std::string_view text);

}  // namespace server
