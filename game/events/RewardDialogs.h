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

// Pending: the player chooses so many of the rewards, and `action` learns which. A list of which they get all
// is only shown, with a description in place of the usual title.
struct ResourceWheelOptionalRewardDialog {
  using Action = std::function<void(const std::vector<ItemConf>& picked, const std::vector<int>& places)>;
  static void ShowDialog(const std::vector<ItemConf>& rewards, int rewardNumber, const Action& action = nullptr,
                         Phrase description = {}) {
    if (rewardNumber == int(rewards.size()) && !action)
      CloverChestAnimDialog::ShowDialog(
          {.rewardList = rewards, .isBoxEnabled = false, .title = std::move(description)});
  }
};

}  // namespace game
