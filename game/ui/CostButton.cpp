/*
 * Shows either a cost or a plain text on one button; each setter switches to its own side before
 * it fills it.
 */
#include "game/ui/CostButton.h"

#include "game/config/LanguageHelper.h"

namespace game {

VIEW(CostButton, View, "Common/CostButton")

void CostButton::ShowCost(bool cost) {
  costContent->SetActive(cost);
  btnText->object->SetActive(!cost);
}

void CostButton::SetBtnCostLabel(int count) {
  ShowCost(true);
  // A count of 0 reads as the word for free, still in the cost's place.
  costText->Set(count == 0 ? LanguageHelper::Text("free") : Phrase(std::to_string(count)));
}

void CostButton::SetBtnPrice(std::string price) {
  ShowCost(false);
  btnText->Set(std::move(price));
}

}  // namespace game
