// People who come to the island with one order each.
#pragma once
#include "game/config/records/ItemConf.h"
#include "server/Realm.h"

namespace server {

struct Visitors {
  struct Order {
    game::ItemConf need, reward;
    FIELDS(need, reward)
  };
  std::map<int, Order> waiting;  // by the ids of their tasks
  int lastId = 0;
  FIELDS(waiting, lastId)
};

// All who wait. The next one sets out if there is room.
void TellVisitors(Player& player);

}  // namespace server
