/*
 * Keeps one button of a group looking chosen. On Awake a button registers with the panel above it,
 * if there is one. A tap has that panel unselect its buttons and then selects the tapped one, in
 * this order because it is usually among them.
 */
#include "game/ui/widgets/TogglePanel.h"

namespace game {

VIEW(ToggleButton, View)
WIDGET(TogglePanel)

void ToggleButton::Awake() {
  if (TogglePanel* panel = object->GetInParent<TogglePanel>()) panel->RegisterToggleItem(*this);
}

void ToggleButton::Show(bool selected) {
  if (selectGameObject) selectGameObject->SetActive(selected);
  if (unSelectGameObject) unSelectGameObject->SetActive(!selected);
  (selected ? selectEvent : unSelectEvent).Raise();
}

void ToggleButton::OnPointerClick(const PointerEvent&) {
  if (TogglePanel* panel = object->GetInParent<TogglePanel>()) panel->Toggle();
  Select();
}

void TogglePanel::RegisterToggleItem(ToggleButton& button) {
  UnRegisterToggleItem(button);
  toggleButtons_.emplace_back(&button);
}

void TogglePanel::UnRegisterToggleItem(const ToggleButton& button) {
  std::erase_if(toggleButtons_,
                [&](const Ref<ToggleButton>& each) { return !each || each.Get() == &button; });
}

void TogglePanel::Toggle() {
  // Goes through a copy, since a handler of unSelectEvent may register or remove buttons
  // meanwhile.
  for (const Ref<ToggleButton>& button : std::vector(toggleButtons_)) {
    if (button) button->UnSelect();
  }
}

}  // namespace game
