// An island as a player of some level might have made it. Where things go follows from the content and from
// what stands there already, so it stays right when the map or the sheets change.
#pragma once
#include "engine/core/Fields.h"
#include "server/Realm.h"

namespace server {

struct Taste {
  int theme = 1;      // of the decorations that there are most of, as in decorations.csv
  int road = 121;     // as in game/rules/Tile.h
  int favourite = 0;  // a decoration that stands in rows; 0: none
  int zeal = 100;     // percent of the second and further copies of buildings that are built
  FIELDS(theme, road, favourite, zeal)
};

// Raises the player to that level, with its rewards, and adds what it allows: every kind of building, fields,
// paths, decorations, larger warehouses, and the land that all this needs. Nothing is paid, all is finished
// and idle. The same id, level and taste give the same island. For a player who isn't connected.
void GrowIsland(Player& player, int level, const Taste& taste = {});

}  // namespace server
