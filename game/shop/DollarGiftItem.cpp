/*
 * Shows one pack with its first item, worth, purchases left and price, and buys it on a tap. A
 * sale is counted on the row's own copy, which SetData then draws again.
 */
#include "game/shop/DollarGiftItem.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/packs/ConfirmBuyDialog.h"

namespace game {

VIEW(DollarGiftItem, View)

void DollarGiftItem::Awake() {
  price->GetButton().onClick.Add([this] { Buy(); });
}

void DollarGiftItem::SetData(const ws::GiftPackageInfo& pack) {
  pack_ = pack;
  // A pack without items leaves the icon and the count as they were.
  if (!pack.itemlist().empty()) {
    icon->sprite = ItemArt::GetItemSprite(pack.itemlist(0).itemid());
    count->Set(fmt::format("x{}", pack.itemlist(0).itemcnt()));
  }
  worth->Set(fmt::format("{}%", pack.preferentialmultiple()));
  // With a limit of 3 and 1 bought, 2 are left.
  remaining->Set(IsSoldOut(pack) ? LanguageHelper::Text("maximum_number_purchases_reached")
                                 : LanguageHelper::Format("purchase_limit", pack.limit() - pack.buynum()));
  price->SetPack(pack);
}

void DollarGiftItem::Buy() {
  if (!BuyTimedPack(pack_, *icon->object)) return;
  pack_.set_buynum(pack_.buynum() + 1);
  SetData(pack_);
  onBought.Raise();
}

}  // namespace game
