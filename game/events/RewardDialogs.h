// The festive ways of handing rewards over. For the plain one see game/items/CommonRewardDialog.h.
#pragma once
#include <string>
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/items/CloverChestAnimDialog.h"

namespace game {

// Pending: cards are dealt, out of that chest or of none (0).
struct CommonGetRewardDialog {
  static void ShowDialog(const std::vector<ItemConf>& rewardList, int chestId) {}
};

// Pending: the player chooses so many of the rewards.
struct ResourceWheelOptionalRewardDialog {
  static void ShowDialog(const std::vector<ItemConf>& rewards, int rewardNumber) {}
};

}  // namespace game
