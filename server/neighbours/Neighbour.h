// The simulated players, as content/neighbours.csv describes them. Each is an ordinary Player too, from the
// moment that Realm::GetPlayer is first asked for them. What they do is in Habits.h.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "server/Realm.h"
#include "server/neighbours/Growth.h"

namespace server {

enum class Occasion { Greeting, Chat, Thanks };

// Name, face, level and clan are those that they begin with: Directory.h has those of today.
struct Neighbour : Taste {
  int id = 0;
  std::string name;
  int face = 0, level = 1, clan = 0;
  int comes = 0, stays = 0;  // each day: seconds after midnight UTC, and for how many
  FIELDS_OF(Taste, id, name, face, level, clan, comes, stays)

  // Now, during their hours.
  int64_t LastSeen() const;
  // One of their lines, in the language that the listener has signed in with. None is heard again before all
  // others of theirs.
  std::string Say(Occasion occasion, Player& listener, engine::Random& dice) const;
};

const std::vector<Neighbour>& AllNeighbours();
// Also knows the people of Strangers.h. Null for anybody else.
const Neighbour* FindNeighbour(int id);
const Neighbour& AnyNeighbour(engine::Random& dice);

// One of their lines in that language. Nothing for any other text.
std::optional<std::string> TranslateLine(std::string_view text, std::string_view language);

// The same numbers for the same arguments, on every run: Dice("gift", player.id, day).
engine::Random Dice(std::string_view purpose, int64_t who, int64_t round = 0);

}  // namespace server
