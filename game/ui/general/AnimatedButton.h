// A button for taps that need more than the engine's own.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Button.h"

namespace game {

class AnimatedBaseButton : public Button {
 public:
  bool onlyHandleClickOnNetworkOK = false;  // without a network, taps are dropped
  // Tapped while it can't be used, it says why.
  bool disActiveTipInteract = false;
  Phrase DisActiveTipInteractLabel;
  FIELDS_OF(Button, onlyHandleClickOnNetworkOK, disActiveTipInteract, DisActiveTipInteractLabel)

  // Grey unless `can`; a tap on the grey button says why.
  void SetInteractable(bool can, Phrase whyNot);
  // For the two seconds that an answer may take.
  void DisableButtonForSeconds();
  // At its own size at once, for whoever animates it next.
  void StopBtnAnim() { Button::OnDisable(); }
  void OnPointerClick(const PointerEvent& event) override;

 protected:
  void Click() override;

 private:
  Task<> EnableButtonAfterDelay(std::stop_token stop);
};
// In a list it lets the list have its drags, as every button does.
using AnimatedButton = AnimatedBaseButton;

// Tells a tap from a long press: onLongPress while the finger still holds, onLongClick when it lets go.
class UGMButton : public AnimatedBaseButton {
 public:
  float interval = 0.5f;  // seconds that make a press long
  FIELDS_OF(AnimatedBaseButton, interval)

  Signal<> onLongClick, onLongPress;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

 protected:
  // A tap on one of them keeps all others from being tapped at the same time.
  void Block(double until) override;
  bool IsBlocked(double time) const override;
  void Click() override;

 private:
  void TellLongPress();

  double heldSeconds_ = 0;
  bool isTold_ = false;
};

// A click on something in the 3D scene. The interface above it keeps its clicks.
class ColliderButton : public Component, public PressTarget {
 public:
  bool clickSound = false;
  bool IgnoreUIClick = false;  // it is clicked through the interface, too
  FIELDS(clickSound, IgnoreUIClick)

  Signal<> OnClick;
  void OnPointerClick(const PointerEvent& event) override;
  void Update() override;

 private:
  void Click();
  bool isPressedThrough_ = false;
};

}  // namespace game
