// What the player has promised to make for friends' orders. It is remembered at home, until it is handed over
// or the friend needs it no longer.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"

namespace game {

struct OrderPromise {
  std::string friendId;
  int64_t order = 0, start = 0;  // an order that takes the place of another has its number, but starts later
  int64_t until = 0;             // in Unix seconds: then it is forgotten
  std::vector<ItemConf> goods;
  FIELDS(friendId, order, start, until, goods)

  std::string FriendName() const;
};

struct OrderPromises {
  static std::vector<OrderPromise> All();
  // The same as orders, for whoever works out what they lack.
  static std::vector<ws::UserOrderInfo> AsOrders();
  static std::vector<ItemConf> GoodsFor(const std::string& friendId);
  // For whom the player makes that. Empty for nobody.
  static Phrase NameFor(int item);

  static void Add(OrderPromise promise);
  // Orders of several friends may have the same number.
  static void Forget(const std::string& friendId, int64_t order);
};

}  // namespace game
