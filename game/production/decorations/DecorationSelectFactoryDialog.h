// What one decoration takes in the factory, and the question whether to hurry the one that is in the way.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ActivityProductConfig.h"
#include "game/items/CostButton.h"
#include "game/items/OrderClaim.h"
#include "game/ui/Dialog.h"

namespace game {

// A material, with how many the player has and needs.
class NeedItem : public View {
 public:
  Part<Button> cell;
  Part<Image> icon;
  Part<Text> countText;
  FIELDS(cell, icon, countText)

  void SetData(ItemConf need);
};

class DecorationSelectFactoryDialog : public UI::DialogWith<ActivityProductDetailItem> {
 public:
  static void ShowDialog(const ActivityProductDetailItem& item) {
    UI::Show<DecorationSelectFactoryDialog>(item);
  }

  Part<Text> nameText, productTime, countText;
  Part<Image> icon;
  List<NeedItem> needItems;
  Part<OrderClaim> claim;
  Part<Button> produce;
  FIELDS(nameText, productTime, countText, icon, needItems, claim, produce)

  void ShowStart() override;
  void Refresh() override;

 private:
  void OnClikeProduct();
};

// Closes by itself when the factory has finished.
class FactoryAcDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<FactoryAcDialog>(); }

  Part<Image> buildIcon;
  Part<Button> accept;
  Part<CostButton> costButton;
  FIELDS(buildIcon, accept, costButton)

  void ShowStart() override;
  void Update() override;
};

}  // namespace game
