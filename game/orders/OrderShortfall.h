// What the player lacks for an order is offered for gems. The action runs at once when nothing is missing,
// else when it is paid, and never when they decline. Where friends may help, the player can ask them instead.
#pragma once
#include <functional>
#include <vector>

#include "game/config/records/ItemConf.h"

namespace game {

struct OrderShortfall {
  // The action's own request has to name what was bought.
  static void BuyWithRequest(const std::vector<ItemConf>& needs,
                             std::function<void(const std::vector<ItemConf>& bought)> action,
                             std::function<void()> askFriends);
  // The server has the goods in the warehouse by the time that the action's request arrives.
  static void BuyFirst(const std::vector<ItemConf>& needs, std::function<void()> action,
                       std::function<void()> askFriends = {});
};

}  // namespace game
