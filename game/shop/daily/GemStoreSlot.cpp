/*
 * Shows one slot of the gem shop and sells its goods in two steps. A tap opens the question with
 * the slot's item; agreeing takes the diamonds, adds the goods and then tells the server. While it
 * is open, the question listens to the recharge store and closes once its goods are no longer in
 * their slot.
 */
#include "game/shop/daily/GemStoreSlot.h"

#include "engine/ui/Box.h"
#include "game/base/kits/TextKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GemStoreSlot, View)
VIEW(OnSureGemStoreDialog, UI::Dialog)

void GemStoreSlot::Awake() {
  for (Button* button : {clickAll.Get(), &price->GetButton()}) button->onClick.Add([this] { OnClickBtn(); });
}

void GemStoreSlot::SetSlotInfo(const ws::GemShopItem& item) {
  item_ = item;
  // With a limit of 3, a buynum of 2 is still on sale and 3 is sold out. A limit of 0 is sold out
  // from the start.
  look->SetCurrentState(item.buynum() < item.limit() ? "OnSale" : "SoldOut");
  slotIcon->sprite = ItemArt::GetItemSprite(item.item().itemid());
  ownNum->Set(fmt::format("x{}", item.item().itemcnt()));
  dailyLimit->Set(LanguageHelper::Format("store_limit", item.buynum(), item.limit()));
  price->SetCost({kDiamondKey, item.price()});
}

void GemStoreSlot::OnClickBtn() const {
  // The same test as for the SoldOut look, so such a slot answers with a toast instead of the
  // question.
  if (item_.buynum() >= item_.limit()) return Toast("recharge_no_enough_times");
  UI::Show<OnSureGemStoreDialog>(item_);
}

void OnSureGemStoreDialog::ShowStart() {
  const ws::CommonItemInfo& goods = dialogContext.item();
  TextKit::AutoAdjustAlignment(
      LanguageHelper::Format("recharge_gem_exchage", dialogContext.price(), goods.itemcnt(),
                             ItemInfo::GetNameByUnitId(goods.itemid())),
      *description);
  buyItemIcon->sprite = ItemArt::GetItemSprite(goods.itemid());
  buyItemNum->Set(fmt::format("x{}", goods.itemcnt()));
  price->SetCost({kDiamondKey, dialogContext.price()});
  price->GetButton().onClick.Add([this] { OnClickConfirm(); });
  // At midnight other goods take their places.
  subscriptions_ += GameManager::RechargeStoreModule().onChange.Subscribe([this] {
    const auto isThis = [this](const ws::GemShopItem& slot) {
      // Both ids are needed: the slot id alone would still match after other goods have moved in.
      return slot.slotid() == dialogContext.slotid() && slot.item().itemid() == dialogContext.item().itemid();
    };
    if (std::ranges::none_of(GameManager::RechargeStoreModule().GemShopItems, isThis)) Close();
  });
}

void OnSureGemStoreDialog::OnClickConfirm() {
  // Item and screen position are read before Close(), while the dialog and its icon are still
  // there to ask. The goods start from that position.
  const ws::GemShopItem slot = dialogContext;
  const Vec2 from = Box::Of(buyItemIcon->object)->OnScreen().Center();
  NewPlayerData& player = GameManager::PlayerData();
  Close();
  // SubItem tests and pays in one. If it fails, nothing is added and no request goes out.
  if (!player.SubItem(kDiamondKey, slot.price())) return Toast("recharge_window_lackgem_title");
  player.AddPlayerResources({.itemList = {{slot.item().itemid(), slot.item().itemcnt()}}, .startPos = from});
  GameManager::RechargeStoreModule().SendGemShopReqToSever(slot.item().itemid(), slot.slotid());
}

}  // namespace game
