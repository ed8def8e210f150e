/*
 * Draws a price as a currency with its icon, as plain text or as a pack's state. These ways all
 * pass through SetPrice, which keeps the button's own record of the cost in step with what is
 * shown.
 */
#include "game/shop/PriceButton.h"

#include "game/config/language/LanguageHelper.h"
#include "game/config/records/PaymentConfig.h"
#include "game/items/GemQuestion.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(PriceButton, View)

void PriceButton::OnPay(std::function<void()> pay) {
  pays_ = true;
  button->onClick.Add(std::move(pay));
  // The price is set again because it may have come before pays_ was true, and GemQuestion has not
  // heard of it then.
  SetPrice(price_);
}

void PriceButton::SetPrice(ItemConf price) {
  price_ = price;
  button->SetAbout({price.id, price.num});
  if (pays_) GemQuestion::SetPrice(*button, price);
}

void PriceButton::SetCost(ItemConf cost) {
  if (cost.num == 0) return SetLabel(LanguageHelper::Text("free"));
  SetPrice(cost);
  // An earlier label may have hidden the icon.
  costIcon->object->SetActive(true);
  costIcon->sprite = ItemArt::GetItemSprite(cost.id);
  costNum->Set(std::to_string(cost.num));
}

void PriceButton::SetLabel(Phrase label) {
  costIcon->object->SetActive(false);
  costNum->Set(std::move(label));
  // An empty price replaces the last one, so a label does not keep the cost of what was shown
  // before.
  SetPrice({});
}

void PriceButton::SetPack(const ws::GiftPackageInfo& pack) {
  const SkuConfData* sold = CostsMoney(pack) ? Prices::GetSkuConfById(pack.goodsid()) : nullptr;
  if (IsSoldOut(pack))
    SetLabel(LanguageHelper::Text("pack_purchased"));
  else if (CostsMoney(pack))
    SetLabel(RechargeStoreModule::GetSkuPrice(sold ? sold->sku : ""));
  else
    SetCost({pack.cost().itemid(), pack.cost().itemcnt()});
  button->grey = IsSoldOut(pack);
}

void SayThereIsNoStore() { Toast("shop_no_store"); }

}  // namespace game
