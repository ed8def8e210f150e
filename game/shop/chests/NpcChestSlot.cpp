/*
 * Sells the chests of workers' cards. ChestOffer::Of joins the catalogue's terms with the server's
 * count of what has been opened, and the slot shows the result. A tap opens the free chest
 * directly, while a paid one goes through OnSureChestDialog, which offers one or several. All ways
 * end in ChestOffer::Open, which checks the limit, takes the gems, starts the burst and sends the
 * request.
 */
#include "game/shop/chests/NpcChestSlot.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/net/Underway.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/chests/ChestCardDialog.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(NpcChestSlot, View)
VIEW(OnSureChestDialog, UI::Dialog)
VIEW(BuyFreeChestDialog, UI::Dialog)

namespace {

void ShowLackToast() { Toast("recharge_no_enough_times"); }

}  // namespace

// It needs both the pack and the chest's state. If either is missing, limit and bought stay 0, so
// Left() is 0 and Open(1) ends in the toast.
ChestOffer ChestOffer::Of(ChestId id) {
  const RechargeStoreModule& shop = GameManager::RechargeStoreModule();
  const ws::GiftPackageInfo* terms = shop.GetGiftPackageInfoByKey(ChestKey(id));
  const ws::NPCChestLimit* state = shop.GetNPCChestLimitByChestId(id);
  if (!terms || !state) return {id};
  return {id, terms->cost().itemcnt(), state->buynum(), terms->limit(), state->chestrefreshtime()};
}

void ChestOffer::Open(int num) const {
  // The limit comes before the gems, so a refusal costs nothing. With 3 of 5 opened, Left() is 2:
  // one more passes, five don't.
  if (Left() < num) return ShowLackToast();
  // A price of 0 skips the payment. Otherwise the whole sum goes at once, 5 chests at 100 for 500,
  // and if it can't be taken, no chest opens and nothing is sent.
  if (price > 0 && !GameManager::PlayerData().SubItem(kDiamondKey, price * num))
    return MissingResources::MissingResourcesJump(kDiamondKey, price * num);
  // The window opens before the request leaves, so that it is there for the answer to find.
  UI::Show<ChestOpeningDialog>({id == ChestId::FreeChest ? "silver_chest" : "golden_chest"});
  GameManager::RechargeStoreModule().SendNpcChestReqToSever(id, num);
}

void NpcChestSlot::Awake() {
  // The card and its price are one button to the player: both lead to the same click, and both are
  // busy while an opening is under way.
  for (Button* button : {clickAll.Get(), &price->GetButton()}) {
    button->onClick.Add([this] { OnClickChest(); });
    button->busyWhile = [] { return Underway::Has("npc.chest.open"); };
  }
}

void NpcChestSlot::SetChestInfo(const ChestOffer& chest) {
  chest_ = chest;
  const bool isFree = chest.id == ChestId::FreeChest;
  // Only the free chest changes its look when none are left; a paid one stays Paid and answers a
  // tap with the toast.
  look->SetCurrentState(!isFree ? "Paid" : chest.Left() > 0 ? "Free" : "Opened");
  chestName->Set(LanguageHelper::Text(isFree ? "recharge_free_chest" : "recharge_paid_chest"));
  chestLimit->Set(LanguageHelper::Format("store_limit", chest.bought, chest.limit));
  price->SetCost({kDiamondKey, chest.price});
  // A time that has passed starts no countdown. When one runs out, the daily refresh is called
  // for.
  if (isFree && chest.refreshTime > DateUtil::NewDate())
    freeCountDown->Until(chest.refreshTime, [] { GameManager::GoldenPassModule().DailyRefresh(); });
}

void NpcChestSlot::OnClickChest() const {
  if (chest_.id == ChestId::FreeChest) {
    if (chest_.Left() > 0) chest_.Open(1);  // else it says itself when it is back
    return;
  }
  if (chest_.Left() < 1) return ShowLackToast();
  // One left is enough to be asked. Whether several are left is only checked in Open, after the
  // choice.
  UI::Show<OnSureChestDialog>(chest_);
}

void OnSureChestDialog::ShowStart() {
  description->Set(LanguageHelper::Format("recharge_window_purchase_goods", dialogContext.price, 1));
  Offer(1, *btnLabelSingle, *single);
  Offer(kManyChests, *btnMulti, *multiple);
}

void OnSureChestDialog::Offer(int num, Text& label, CostButton& price) {
  label.Set(LanguageHelper::Format("shop_open_chests", num));
  price.SetCost({kDiamondKey, dialogContext.price * num});
  price.GetButton().onClick.Add([this, num] {
    // The id is taken out before Close, since the context belongs to the window. The offer is then
    // read anew, so that Open goes by the present price and count and not by those of when the
    // question was put.
    const ChestId chest = dialogContext.id;
    Close();
    ChestOffer::Of(chest).Open(num);
  });
}

void BuyFreeChestDialog::ShowStart() {
  description->Set(LanguageHelper::Format("recharge_window_purchase_chest", 0, 1));
  confirm->onClick.Add([this] {
    Close();
    ChestOffer::Of(ChestId::FreeChest).Open(1);
  });
}

}  // namespace game
