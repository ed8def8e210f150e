/*
 * Puts a price or a label on a button. Prices in goods go through SetCost, which registers them
 * for the question about gems and has Tell draw them; labels and money prices go through SetLabel.
 */
#include "game/items/CostButton.h"

#include "game/config/language/LanguageHelper.h"
#include "game/config/records/PaymentConfig.h"
#include "game/items/GemQuestion.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/shop/RechargeStoreModule.h"

namespace game {

VIEW(CostButton, View)

void CostButton::SetBtnCostLabel(int gems) { SetCost({kDiamondKey, gems}); }

void CostButton::SetCost(ItemConf price) {
  // A button that asks by itself gets no price registered here, or the player could be asked
  // twice.
  if (!asks) GemQuestion::SetPrice(GetButton(), price, buys, note);
  Tell(price);
}

void CostButton::Tell(ItemConf price) {
  costContent->SetActive(true);
  btnText->object->SetActive(false);
  // A price of 0 reads as "free", and its icon is hidden below.
  costText->Set(price.num == 0 ? LanguageHelper::Text("free") : Phrase(std::to_string(price.num)));
  costIconImage->sprite = ItemArt::GetItemSprite(price.id);
  costIconImage->object->SetActive(price.num > 0);
}

void CostButton::SetCostOf(double seconds) { SetBtnCostLabel(Prices::GetTimeDiamondCost(seconds)); }

void CostButton::SetLabel(Phrase label) {
  // The empty price replaces an earlier one. It has to come first, because Tell shows the cost and
  // hides the label.
  SetCost({});
  costContent->SetActive(false);
  btnText->object->SetActive(true);
  btnText->Set(std::move(label));
}

void CostButton::SetBtnCostTextBySku(std::string_view sku) {
  SetLabel(RechargeStoreModule::GetSkuPrice(sku));
}

void CostButton::SetPack(const ws::GiftPackageInfo& pack) {
  const SkuConfData* sold = CostsMoney(pack) ? Prices::GetSkuConfById(pack.goodsid()) : nullptr;
  // Being sold out is tested first, so such a pack shows no price, whichever way it is paid for.
  if (IsSoldOut(pack))
    SetLabel(LanguageHelper::Text("pack_purchased"));
  else if (CostsMoney(pack))
    SetBtnCostTextBySku(sold ? sold->sku : "");
  else
    SetCost({pack.cost().itemid(), pack.cost().itemcnt()});
  GetButton().SetAbout({pack.goodsid(), pack.buynum()});
  GetButton().grey = IsSoldOut(pack);
}

}  // namespace game
