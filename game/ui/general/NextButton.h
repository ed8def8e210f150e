// A button that goes on by itself with another thing: the next order to send, the next copy to buy. A tap
// counts once the player has had a moment to see what it would do now; until then the button is grey. Tapping
// on makes that moment no longer. (Any button passes over the second of two quick taps: see TapMeaning.h.)
#pragma once
#include "engine/ui/Button.h"

namespace game {

class NextButton : public Button {
 public:
  static constexpr double kMoment = 1.5;  // seconds

  // Another thing has come up, or has come to light.
  void GoOn();
  // The player has picked what it is about, and needs no moment.
  void Pick() { seenAt_ = 0; }

  void Paint(Painter& painter) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

 private:
  double seenAt_ = 0;  // when the moment is over, by the clock of the taps
};

}  // namespace game
