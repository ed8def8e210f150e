/*
 * Lets a tap hide popups or open a panel; references that aren't set are skipped.
 */
#include "game/player/warehouse/StashWidgets.h"

namespace game {

WIDGET(CloseOn)
WIDGET(Capacity)

void CloseOn::OnPointerClick(const PointerEvent&) {
  if (target) target->SetActive(false);
  if (!container) return;
  // Children without a "Popup" are left as they are.
  for (const Object* child : container->Children()) {
    if (Object* popup = child->Find("Popup")) popup->SetActive(false);
  }
}

void Capacity::Click() {
  if (upgradePanel) upgradePanel->SetActive(true);
  if (hint) hint->Set("Upgrade materials are available from ***");
  Button::Click();
}

}  // namespace game
