// Leads a player who lacks a currency to where there is more of it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/shop/ShopItemType.h"
#include "game/ui/Dialog.h"

namespace game {

struct JumpStoreDialogContext {
  ShopItemType type = ShopItemType::Gem;
  bool isFromGamePlay = false;
  int differNum = 0;
};

class JumpStoreDialog : public UI::DialogWith<JumpStoreDialogContext> {
 public:
  // The one call for any shortage. It is this prompt only for the workers' things and within the shop, and
  // else an OfferTipDialog.
  static void ShowDialog(ShopItemType type, int missing, bool fromMiniGame = false, bool fromShop = false);

  Part<Text> title, description;
  Part<Image> icon;
  Part<Button> confirm;
  FIELDS(title, description, icon, confirm)

  void ShowStart() override;

 private:
  void OnClickConfirm();
};

}  // namespace game
