// The golden season pass: what it adds and when, its price in gems, and how long it will last.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CostButton.h"
#include "game/shop/packs/NewpieSlot.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class ShopBpPanelBenefitItem : public View {
 public:
  Part<StateRoot> look;  // Plain, PointedAt
  Part<Image> buffIcon;
  Part<Text> buffText, steps;  // what it brings at its best; what it brings now, and when it rises
  FIELDS(look, buffIcon, buffText, steps)

  void ShowBenefitItem(int buffId, bool isPointedAt);
};

struct ShopGoldenPassDialogContext {
  int buffId = 0;  // to point at
  std::function<void()> onCloseAction;
};

class ShopGoldenPassDialog : public UI::DialogWith<ShopGoldenPassDialogContext> {
 public:
  // With `openShop`, closing it leads back to the shop.
  static void ShowDialog(bool openShop, int buffId);

  List<ShopBpPanelBenefitItem> benefitContent;
  Part<Object> rewardBar, decorationTab;
  Cells<NewpieSlot> rewardContent, decorationContent;
  Part<CountdownText> timeLeft;
  Part<Text> reached;
  Part<CostButton> costButton;
  FIELDS(benefitContent, rewardBar, decorationTab, rewardContent, decorationContent, timeLeft, reached,
         costButton)

  void ShowStart() override;

 private:
  void ShowBenefits();
  void ShowRewards();
  void ShowReached();
  void ShowPrice();
  void Buy();
  void Celebrate();

  bool isYetToBuy_ = true;
};

}  // namespace game
