// What is missing for a worker's level or skill: where it comes from, and its price in crystals. The request
// that follows buys it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/Text.h"
#include "game/items/OrderMaterialPopup.h"
#include "game/ui/Dialog.h"

namespace game {

struct VioletDiamondBuyDialogContext {
  std::vector<ItemConf> commonItemInfos;  // what is missing
  std::function<void()> sureAction;
};

class VioletDiamondBuyDialog : public UI::DialogWith<VioletDiamondBuyDialogContext> {
 public:
  static void ShowDialog(std::vector<ItemConf> missing, std::function<void()> sureAction) {
    UI::Show<VioletDiamondBuyDialog>({std::move(missing), std::move(sureAction)});
  }
  // Calls `onSure` at once when nothing is missing, else when the player has agreed to the price.
  static void Pay(const std::vector<ItemConf>& costs,
                  std::function<void(const std::vector<ItemConf>& missing)> onSure);

  Cells<OrderMaterialSlot> slots;
  Part<Text> source, priceCountText;
  Part<Button> toSource, confirm;
  FIELDS(slots, source, priceCountText, toSource, confirm)

  void ShowStart() override;

 private:
  void ShowSource();
  void OnClick(int price);
};

}  // namespace game
