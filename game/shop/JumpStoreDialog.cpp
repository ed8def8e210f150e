/*
 * Routes a shortage to a place where it can be filled. ShowDialog either hands over to
 * OfferTipDialog or opens this prompt, ShowStart fills it from a table by currency, and the
 * confirm button picks the way on from what is open at that moment.
 */
#include "game/shop/JumpStoreDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/pass/GoldenPassDialog.h"
#include "game/player/MissingResources.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/shop/currency/OfferTipDialog.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(JumpStoreDialog, UI::Dialog)

namespace {

// One row for a type that the prompt can explain. A row that names no way of its own gets the
// button text for going to the shop.
struct Prompt {
  ShopItemType type;
  std::string_view title, text, picture, way = "recharge_go_shop_button";
};
constexpr Prompt kPrompts[] = {
    {ShopItemType::Gem, "recharge_window_lackgem_title", "recharge_window_lackgem_content", "gem_heap"},
    {ShopItemType::Gold, "recharge_window_lackcoin_title", "recharge_window_content", "coin_heap"},
    {ShopItemType::Crystal, "recharge_window_lackcrystal_title", "recharge_window_lackcrystal_content",
     "crystal_heap", "go"},
    {ShopItemType::NpcDevelop, "recharge_window_lacknpc_title", "recharge_window_lacknpc_content", "cards"},
};

}  // namespace

void JumpStoreDialog::ShowDialog(ShopItemType type, int missing, bool fromMiniGame, bool fromShop) {
  if (type != ShopItemType::NpcDevelop && !fromShop)
    return OfferTipDialog::ShowDialog(type, missing, fromMiniGame);
  UI::Show<JumpStoreDialog>({type, fromMiniGame, missing});
}

void JumpStoreDialog::ShowStart() {
  // A type without a row leaves the texts and the icon as they are, but the button still works.
  for (const Prompt& prompt : kPrompts) {
    if (prompt.type != dialogContext.type) continue;
    title->Set(LanguageHelper::Text(prompt.title));
    description->Set(LanguageHelper::Format(prompt.text, dialogContext.differNum));
    icon->sprite = prompt.picture;
    confirm->text = LanguageHelper::Text(prompt.way);
  }
  confirm->onClick.Add([this] { OnClickConfirm(); });
}

void JumpStoreDialog::OnClickConfirm() {
  // Copied by value and before Close, so the later steps do not lean on the dialog's own context.
  // The names bind in the order of the struct's fields, so missing is differNum.
  const auto [type, isFromGamePlay, missing] = dialogContext;
  UIModule& ui = GameManager::UIModule();
  if (type == ShopItemType::Crystal) return MissingResources::GoToSource(kCrystalKey);
  if (type == ShopItemType::NpcDevelop) {
    ui.CloseAllUIDialogAndFrame();
    // The third argument is fromNpc, which opens the shop on its chests.
    return RechargeStoreDialog::ShowDialog(false, ShopItemType::Default, true, false, isFromGamePlay);
  }
  Close();
  // With the shop or the offer already open the player goes to the shop's currency page, and not
  // to one more offer.
  if (RechargeStoreDialog::Get() || ui.IsDialogOpen("OfferTipDialog")) {
    ui.CloseDialog("OfferTipDialog");
    return RechargeStoreDialog::ShowDialog(false, type, false, false, isFromGamePlay);
  }
  if (auto* pass = ui.FindDialog<GoldenPassDialog>()) {
    // The flag is cleared before the dialogs close, while the pass dialog can still be reached.
    pass->dialogContext.OpenShop = false;
    ui.CloseAllDialogs();
  }
  OfferTipDialog::ShowDialog(type, missing, isFromGamePlay);
}

}  // namespace game
