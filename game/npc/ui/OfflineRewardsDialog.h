// What the player has got while they were away. The server has counted it; when the window closes it flies
// to the bars.
#pragma once
#include "engine/ui/Cells.h"
#include "game/config/records/ItemConf.h"
#include "game/items/ItemCells.h"
#include "game/items/PrizeDialog.h"
#include "game/ui/CloseButton.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

class OfflineRewardsItem : public View {
 public:
  Part<CommonRewardItem> reward;
  Part<UGMButton> button;
  FIELDS(reward, button)

  void SetData(ItemConf item);
};

struct OfflineRewardsDialogDialogContext {
  std::vector<ItemConf> itemInfos;
  Phrase title, desc;  // empty: about the workers
};

class OfflineRewardsDialog : public UI::PrizeDialogWith<OfflineRewardsDialogDialogContext> {
 public:
  static void ShowDialog(std::vector<ItemConf> itemInfos, Phrase title, Phrase desc) {
    UI::Show<OfflineRewardsDialog>({std::move(itemInfos), std::move(title), std::move(desc)});
  }

  Part<Text> titleText, descText;
  Cells<OfflineRewardsItem> rewardContent;
  Part<CloseButton> sendDraw;
  FIELDS(titleText, descText, rewardContent, sendDraw)

  void ShowStart() override;
};

}  // namespace game
