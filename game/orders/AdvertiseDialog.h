// The billboard: what other players advertise. The list is renewed now and then, and at once for those who
// ask.
#pragma once
#include "engine/ui/ListView.h"
#include "game/items/CostButton.h"
#include "game/orders/AdvertItem.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class AdvertiseDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<AdvertiseDialog>(); }

  List<AdvertItem> adverts;
  Part<Text> emptyTip;
  Part<CountdownText> refreshTime;
  Part<Button> refresh;  // busy while the server is asked
  Part<CostButton> refreshCost;
  FIELDS(adverts, emptyTip, refreshTime, refresh, refreshCost)

  void Awake() override;
  void ShowStart() override;

 private:
  void RefreshData(int seconds);
};

}  // namespace game
