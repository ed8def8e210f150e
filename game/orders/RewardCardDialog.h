// What a ship brings, as cards that turn one after the other once the player has turned the first. The server
// has paid them as the ship left.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/items/PrizeDialog.h"
#include "game/orders/TrainWindowModule.h"
#include "game/ui/CloseButton.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class CardItem : public View {
 public:
  Part<Button> drawButton;
  Part<Animator> turnOverCardAnim;
  Part<Object> back, content;
  Part<Image> cardIcon, cardItemIcon;  // on the back, and on the face
  Part<Text> cardItemName, cardItemCount;
  Part<Sparkles> cardItemVFX;
  FIELDS(drawButton, turnOverCardAnim, back, content, cardIcon, cardItemIcon, cardItemName, cardItemCount,
         cardItemVFX)

  void RefreshData(ItemConf reward);
  // It flies onto the table, face down.
  void Deal(float delay);
  void TurnOverCard();
};

class RewardCardDialog : public UI::PrizeDialogWith<RewardCardDialogContext> {
 public:
  static void ShowDialog(const RewardCardDialogContext& ship) { UI::Show<RewardCardDialog>(ship); }

  Part<Object> cardList, tip;  // the tip: they wait to be turned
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
  Part<Object> popContent;
  FIELDS(popContent)

  void SetBubbleData(const std::vector<ItemConf>& rewardList);
};

}  // namespace game
