#include "game/items/CostButton.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/shop/RechargeStoreModule.h"

namespace game {

VIEW(CostButton, View)

void CostButton::OnEnable() {
  constexpr double kHabit = 2;  // seconds
  fingerBefore_ = Run::Get<PlayerControlsMouse>().PressPosition();
  guardedUntil_ = Run::Get<Clock>().UnscaledTime() + kHabit;
}

void CostButton::Update() {
  if (Run::Get<Clock>().UnscaledTime() >= guardedUntil_) return;
  const Button* button = object->GetInParent<Button>();
  const Rect area = button ? button->GetBox().OnScreen() : Rect();
  if (!area.Contains(fingerBefore_)) return;  // not yet, where the button still grows
  if (area.Contains(Run::Get<PlayerControlsMouse>().PressPosition()))
    Run::Get<Pointers>().KeepBusy(area);
  else
    guardedUntil_ = 0;
}

void CostButton::ShowCost(bool cost) {
  costContent->SetActive(cost);
  btnText->object->SetActive(!cost);
}

void CostButton::SetBtnCostLabel(int count) {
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
