#include "game/items/CostButton.h"

#include "engine/ui/Button.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shop/RechargeStoreModule.h"

namespace game {

VIEW(CostButton, View)

void CostButton::Awake() {
  if (Button* button = object->GetInParent<Button>()) button->costs = true;
}

void CostButton::ShowCost(bool cost) {
  costContent->SetActive(cost);
  btnText->object->SetActive(!cost);
}

void CostButton::SetBtnCostLabel(int count) {
  if (Button* button = object->GetInParent<Button>()) button->costs = count != 0;
  ShowCost(true);
  costText->Set(count == 0 ? LanguageHelper::Text("free") : Phrase(std::to_string(count)));
}

void CostButton::SetCost(ItemConf price) {
  SetBtnCostLabel(price.num);
  costIconImage->sprite = ItemArt::GetItemSprite(price.id);
}

void CostButton::SetCostOf(double seconds) { SetBtnCostLabel(Prices::GetTimeDiamondCost(seconds)); }

void CostButton::SetBtnCostTextBySku(std::string_view sku) {
  ShowCost(false);
  btnText->Set(RechargeStoreModule::GetSkuPrice(sku));
}

}  // namespace game
