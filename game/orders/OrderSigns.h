// What the trading post and the harbor say over their buildings, and on the home screen's buttons.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/rules/OrderStates.h"

namespace game {

// What the player has, or the orders of that building, may have changed. Published on the event bus.
struct RefreshOrderInfoForAssetUpdata {
  Uid uid = 0;
};

struct OrderSigns {
  static void Bring();

  // Something can be sent off there.
  static bool IsReady(OrderType type);
  // The player can load something on that ship, or send it off.
  static bool HasWork(const ws::UserOrderInfo& ship);
};

}  // namespace game
