// For a player who lacks coins, gems or another currency: how much, the rows that would do, a pack, and the
// way to the shop.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/shop/ShopItemType.h"
#include "game/shop/currency/CurrencySlot.h"
#include "game/shop/packs/CommonPackSlot.h"
#include "game/ui/Dialog.h"

namespace game {

struct OfferTipDialogContext {
  ShopItemType type = ShopItemType::Gold;
  bool isFromGamePlay = false;
  int differNum = 0;  // how many are missing
};

class OfferTipDialog : public UI::DialogWith<OfferTipDialogContext> {
 public:
  // In place of one that is open. Where the shop sells none, a JumpStoreDialog tells who does have some.
  static void ShowDialog(ShopItemType type, int missing, bool fromMiniGame);

  Part<Text> title, description, islandPowerMoreTip;
  Part<CommonPackSlot> offer;
  std::array<Part<CurrencySlot>, 3> slot;
  Part<Button> moreTip;
  FIELDS(title, description, islandPowerMoreTip, offer, slot, moreTip)

  void ShowStart() override;

 private:
  void ShowTexts();
  void ShowOffer();
  void RefreshGemData();
  void ShowRechargeStoreDialog();
};

}  // namespace game
