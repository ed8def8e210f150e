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
  button->costs = true;
  button->onClick.Add(std::move(pay));
}

void PriceButton::SetCost(ItemConf cost) {
  if (cost.num == 0) return SetLabel(LanguageHelper::Text("free"));
  GemQuestion::SetPrice(*button, cost);
  costIcon->object->SetActive(true);
  costIcon->sprite = ItemArt::GetItemSprite(cost.id);
  costNum->Set(std::to_string(cost.num));
  button->SetAbout({cost.id, cost.num});
}

void PriceButton::SetLabel(Phrase label) {
  costIcon->object->SetActive(false);
  costNum->Set(std::move(label));
  GemQuestion::SetPrice(*button, {});
  button->SetAbout({});
}

void PriceButton::SetPack(const ws::GiftPackageInfo& pack) {
  const SkuConfData* sold = CostsMoney(pack) ? Prices::GetSkuConfById(pack.goodsid()) : nullptr;
  if (IsSoldOut(pack))
    SetLabel(LanguageHelper::Text("pack_purchased"));
  else if (CostsMoney(pack))
    SetLabel(RechargeStoreModule::GetSkuPrice(sold ? sold->sku : ""));
  else
    SetCost({pack.cost().itemid(), pack.cost().itemcnt()});
  button->skin = IsSoldOut(pack) ? "button/grey" : "button/green";
}

void SayThereIsNoStore() { Toast("shop_no_store"); }

}  // namespace game
