#include "game/ui/CloseButton.h"

#include "game/ui/BaseUI.h"

namespace game {

WIDGET(CloseButton)
WIDGET(BackKeyButton)

void CloseButton::Click() {
  const Ref<BaseUI> window = object->GetInParent<BaseUI>();
  Button::Click();
  if (window) window->Dismiss();
}

}  // namespace game
