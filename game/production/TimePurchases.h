// Time for gems: paying for the rest of an order, a product or a construction.
#pragma once
#include <functional>

#include "game/rules/BuildRecords.h"
#include "game/shop/ShopItemType.h"

namespace game {

// What a player pays gems to finish.
enum class TimePurchaseType { Order = 1, Product, Construction, Unlock, UnlockArea, HelpItem };

struct TimePurchases {
  // Pays for the rest of the time. False, and the player is led to the shop, when there are too few. `count`
  // counts what the player gets with the time.
  static bool ConsumeGemForTime(TimePurchaseType type, Uid uid, float seconds, int64_t orderId, int slotId,
                                const std::function<void()>& count = {});
  // In gems.
  static int PriceOf(TimePurchaseType type, Uid uid, float seconds);
  // The shop, on its page of that.
  static void OpenShop(ShopItemType type);
};

}  // namespace game
