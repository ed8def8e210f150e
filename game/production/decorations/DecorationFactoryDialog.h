// The decoration factory's window: what it is making, and what else the running event has.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ActivityProductConfig.h"
#include "game/items/CostButton.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class DecProductItem : public View {
 public:
  Part<StateRoot> look;
  Part<Button> cell;
  Part<Image> icon;
  Part<Text> nameText, countText, limitText;
  FIELDS(look, cell, icon, nameText, countText, limitText)

  void SetData(const ActivityProductDetailItem& item);
};

class DecorationFactoryDialog : public UI::Dialog {
 public:
  // Between two events there is no window: what is finished is collected at once.
  static void ShowDialog();

  Part<StateRoot> look;
  Part<CountdownText> stageTimeText;
  Part<Image> productIcon;
  Part<Text> productNameText, productTimeText;
  Part<Button> finishNow;
  Part<CostButton> acPrice;
  List<DecProductItem> products;
  FIELDS(look, stageTimeText, productTimeText, productIcon, productNameText, finishNow, acPrice, products)

  bool IsFullScreen() const override { return true; }
  void ShowStart() override;
  void Refresh() override;
  void Update() override;

 private:
  void ShowProduction();
};

}  // namespace game
