/*
 * Buys packs by two routes that share CheckCanBuy and Buy. BuyTimedPack buys at once, provided the
 * store still lists the goods. AskAndBuy puts ConfirmBuyDialog in between and checks again when
 * the player agrees. The dialog itself only shows price and contents, and runs the action it was
 * given after closing.
 */
#include "game/shop/packs/ConfirmBuyDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/CommonItems.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/packs/CommonPackSlot.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ConfirmBuyDialog, UI::Dialog)

namespace {

// Null when none that is on sale has it.
const ws::GiftPanelInfo* OfferWith(int goodsId) {
  for (const ws::GiftPanelInfo* panel : GameManager::RechargeStoreModule().GetGiftPackageInfos())
    for (const ws::GiftPackageInfo& pack : panel->goodsinfos())
      if (pack.goodsid() == goodsId) return panel;
  return nullptr;
}

// The pack's contents and its price count at once.
void Buy(ws::GiftPackageInfo pack, Object* picture) {
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = ToItemConfs(pack.itemlist()), .startObject = picture});
  GameManager::RechargeStoreModule().SendBuyGiftBagReq(pack);
  Toast("buy_success");
}

}  // namespace

bool CheckCanBuy(const ws::GiftPackageInfo& pack) {
  // The order decides what the player is told: a sold out pack says so even if it costs money.
  // Only the last branch, which compares the currency, can give true.
  if (IsSoldOut(pack))
    Toast("maximum_number_purchases_reached");
  else if (CostsMoney(pack))
    SayThereIsNoStore();
  else
    return MissingResources::IsResourceEnough({{pack.cost().itemid(), pack.cost().itemcnt()}});
  return false;
}

bool BuyTimedPack(const ws::GiftPackageInfo& pack, Object& picture) {
  if (!CheckCanBuy(pack)) return false;
  const int goodsId = pack.goodsid();
  const ws::GiftPanelInfo* offer = OfferWith(goodsId);
  // The caller's pack may have outlived its offer, so the store's present list has the last word.
  if (!offer) {
    Toast("shop_offer_over");
    return false;
  }
  // Needs the id of the panel as well as that of the goods, which is why OfferWith returns the
  // panel.
  GameManager::RechargeStoreModule().ReduceFrequency(offer->giftpackageid(), goodsId);
  Buy(pack, &picture);
  return true;
}

void AskAndBuy(const ws::GiftPackageInfo& pack, Object& picture) {
  // The action runs after this call has returned, so it owns a copy of the pack and holds the
  // picture through a Ref, as the card may be gone by then.
  const auto buy = [pack, from = Ref(&picture)] {
    if (CheckCanBuy(pack)) Buy(pack, from.Get());  // the price may have been spent since the question
  };
  // Asked beforehand too, so that the question doesn't come up for a pack that can't be bought.
  if (CheckCanBuy(pack)) ConfirmBuyDialog::ShowDialog(buy, pack);
}

void ConfirmBuyDialog::ShowDialog(std::function<void()> action, const ws::GiftPackageInfo& pack) {
  UI::Show<ConfirmBuyDialog>({std::move(action), pack});
}

void ConfirmBuyDialog::ShowStart() {
  const ws::GiftPackageInfo& pack = dialogContext.pack;
  price->SetPack(pack);
  // Relies on SetPack above: the sentence quotes the text found on the button for a money price,
  // or in the cost field for a currency.
  description->Set(LanguageHelper::Format(CostsMoney(pack) ? "Do_you_want_spend_buy" : "is_confirm_buy",
                                          (CostsMoney(pack) ? price->btnText : price->costText)->text,
                                          LanguageHelper::Text(PackNameKey(pack))));
  NewpieSlot::Fill(contents, ToItemConfs(pack.itemlist()));
  price->GetButton().onClick.Add([this] { Confirm(); });
}

void ConfirmBuyDialog::Confirm() {
  // Copied so that pack and action are still there after Close().
  const ConfirmBuyDialogContext context = dialogContext;
  Close();
  if (CostsMoney(context.pack)) return SayThereIsNoStore();
  if (context.action) context.action();
}

}  // namespace game
