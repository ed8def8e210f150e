#include "game/items/CostButton.h"

#include "engine/ui/Button.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/GemQuestion.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/shop/RechargeStoreModule.h"

namespace game {

VIEW(CostButton, View)

void CostButton::ShowCost(bool cost) {
  costContent->SetActive(cost);
  btnText->object->SetActive(!cost);
}

void CostButton::SetBtnCostLabel(int gems) { SetCost({kDiamondKey, gems}); }

void CostButton::SetCost(ItemConf price) {
  if (Button* button = object->GetInParent<Button>()) GemQuestion::SetPrice(*button, price, buys, note);
  Tell(price);
}

void CostButton::Tell(ItemConf price) {
  ShowCost(true);
  costText->Set(price.num == 0 ? LanguageHelper::Text("free") : Phrase(std::to_string(price.num)));
  costIconImage->sprite = ItemArt::GetItemSprite(price.id);
}

void CostButton::SetCostOf(double seconds) { SetBtnCostLabel(Prices::GetTimeDiamondCost(seconds)); }

void CostButton::SetBtnCostTextBySku(std::string_view sku) {
  ShowCost(false);
  btnText->Set(RechargeStoreModule::GetSkuPrice(sku));
}

}  // namespace game
