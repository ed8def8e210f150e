/*
 * Stands between a button's signals and its own: Awake links the three, and each handler passes a
 * tap on only while `interactable` is true.
 */
#include "game/ui/general/UGMBtnInteract.h"

#include "engine/ui/View.h"

namespace game {

WIDGET(UGMBtnInteract)

void UGMBtnInteract::Awake() {
  const auto hear = [this](Signal<>& signal, void (UGMBtnInteract::*call)()) {
    signal.Set([self = Ref<UGMBtnInteract>(this), call] {
      // The button may outlive this component, and a tap then does nothing. Through the member
      // pointer a virtual handler still reaches its override.
      if (self) (self.Get()->*call)();
    });
  };
  hear(Btn().onClick, &UGMBtnInteract::OnClick);
  hear(Btn().onLongClick, &UGMBtnInteract::OnLongClick);
  hear(Btn().onLongPress, &UGMBtnInteract::OnLongPress);
}

void UGMBtnInteract::SetInteractable(bool value) {
  interactable = value;
  Btn().grey = !value;
}

void UGMBtnInteract::OnClick() {
  if (interactable) OnClickEvent.Raise();
}
void UGMBtnInteract::OnLongClick() {
  if (interactable) OnLongClickEvent.Raise();
}
void UGMBtnInteract::OnLongPress() {
  if (interactable) OnLongPressEvent.Raise();
}

}  // namespace game
