// A button that acts at every tap, and again and again while it is held.
#pragma once
#include "game/ui/general/AnimatedButton.h"

namespace game {

class LongPressButton : public AnimatedBaseButton {
 public:
  bool repeats = true;
  float delay = 0.5f;  // seconds until it does
  float interval = 0.2f;
  bool grows = false;  // who holds on for long gets ahead faster and faster
  FIELDS_OF(AnimatedBaseButton, repeats, delay, interval, grows)

  // How often to act: once, or more when it grows.
  Signal<int> onStep;
  // Whoever still holds it has to press again.
  void EndHold() { held_ = false; }
  // It acts again, for a finger that stays.
  bool IsRepeating() const { return held_ && steps_ > 0; }

  void Update() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnDisable() override;

 protected:
  void Block(double) override {}  // quick taps all count
  void Click() override { onStep.Raise(1); }

 private:
  bool held_ = false;
  double next_ = 0;  // when it acts again
  int steps_ = 0;    // since it came down
};

}  // namespace game
