// What a ship brings, as cards that turn one after the other once the player has turned the first. The server
// has paid them as the ship left.
#pragma once
#include "engine/ui/Cells.h"
#include "game/items/CardItem.h"
#include "game/items/ItemCells.h"
#include "game/items/PrizeDialog.h"
#include "game/orders/TrainWindowModule.h"
#include "game/ui/CloseButton.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

class RewardCardDialog : public UI::PrizeDialogWith<RewardCardDialogContext> {
 public:
  static void ShowDialog(const RewardCardDialogContext& ship) { UI::Show<RewardCardDialog>(ship); }

  Cells<CardItem> cardList;
  Part<Object> tip;  // they wait to be turned
  Part<CloseButton> collectBtn;
  FIELDS(cardList, tip, collectBtn)

  void ShowStart() override;
  // The first time it turns the cards.
  void Dismiss() override;
  void CloseStart() override;

 private:
  void TurnCards();

  bool isAwaited_ = false;  // a tap came while they were still dealt
};

// A ship's rewards, at a glance.
class RewardPopBubble : public CommonBaseBubble {
 public:
  Cells<CommonRewardItem> popContent;
  FIELDS(popContent)

  void SetBubbleData(const std::vector<ItemConf>& rewards) {
    popContent.Show(rewards, &CommonRewardItem::SetRewardItemInfo);
  }
};

}  // namespace game
