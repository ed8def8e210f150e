// For buttons that ask or pay before they act: stands beside a UGMButton and passes its taps on while it is
// interactable itself. Such buttons override OnClick.
#pragma once
#include "game/ui/general/AnimatedButton.h"

namespace game {

class UGMBtnInteract : public Component {
 public:
  bool interactable = true;  // its own: the button is merely grey, and gives way to a finger all the same
  FIELDS(interactable)

  Signal<> OnClickEvent, OnLongClickEvent, OnLongPressEvent;

  UGMButton& Btn() const { return *object->GetOrAdd<UGMButton>(); }
  bool Interactable() const { return interactable; }
  void SetInteractable(bool value);

  // Ends what was subscribed to the button before.
  void Awake() override;
  void OnEnable() override { SetInteractable(interactable); }

 protected:
  virtual void OnClick();
  virtual void OnLongClick();

 private:
  void OnLongPress();
};

}  // namespace game
