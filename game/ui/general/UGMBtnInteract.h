// Stands beside a UGMButton and passes its taps on while it is interactable itself. For buttons that ask or
// pay before they act: they override OnClick.
#pragma once
#include "game/ui/general/AnimatedButton.h"

namespace game {

class UGMBtnInteract : public Component {
 public:
  Signal<> OnClickEvent, OnLongClickEvent, OnLongPressEvent;

  UGMButton& Btn() const { return *object->GetOrAdd<UGMButton>(); }
  bool Interactable() const { return Btn().interactable; }
  void SetInteractable(bool value) { Btn().interactable = value; }

  void OnEnable() override;
  void OnDisable() override { taps_.End(); }

 protected:
  virtual void OnClick() { OnClickEvent.Raise(); }
  virtual void OnLongClick() { OnLongClickEvent.Raise(); }

 private:
  Subscriptions taps_;
};

}  // namespace game
