#include "game/ui/widgets/TogglePanel.h"

namespace game {

VIEW(ToggleButton, View, "Common/ToggleButton")
WIDGET(TogglePanel)

void ToggleButton::Show(bool selected) {
  if (selectGameObject) selectGameObject->SetActive(selected);
  if (unSelectGameObject) unSelectGameObject->SetActive(!selected);
  (selected ? selectEvent : unSelectEvent).Raise();
}

void ToggleButton::OnPointerClick(const PointerEvent&) {
  if (TogglePanel* panel = object->GetInParent<TogglePanel>()) panel->Toggle();
  Select();
}

void TogglePanel::Toggle() {
  object->ForEach<ToggleButton>(
      [this](ToggleButton* button) {
        if (button->object->GetInParent<TogglePanel>() == this) button->UnSelect();
        return true;
      },
      true);
}

}  // namespace game
