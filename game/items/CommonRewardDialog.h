// Rewards pop up one after the other, and count once the player collects them.
#pragma once
#include <functional>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/items/ItemCells.h"
#include "game/items/PrizeDialog.h"
#include "game/ui/CloseButton.h"

namespace game {

struct CommonRewardDialogContext {
  std::string TitleKey, DesKey;  // empty: the usual texts
  std::vector<ItemConf> RewardList;
  std::function<void()> OnCloseAction;  // asks the server for them
};

class CommonRewardDialog : public UI::PrizeDialogWith<CommonRewardDialogContext> {
 public:
  static void ShowDialog(std::string titleKey, std::string desKey, std::vector<ItemConf> rewardList,
                         std::function<void()> action = nullptr);

  Part<Text> title, des;
  Cells<CommonRewardItem> rewardLayout;
  Part<CloseButton> exitBtn, anywhere;
  FIELDS(title, des, rewardLayout, exitBtn, anywhere)

  std::string_view Name() const override { return "CommonRewardDialogContext"; }
  // Its own buttons come once all rewards are there.
  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;
};

}  // namespace game
