/*
 * Greys the button by the clock, and judges taps by when they were pressed: a press from before
 * the moment is over doesn't count, even if it is released later.
 */
#include "game/ui/general/NextButton.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/View.h"

namespace game {

WIDGET(NextButton)

void NextButton::GoOn() { seenAt_ = Run::Get<Clock>().UnscaledTime() + kMoment; }

void NextButton::Paint(Painter& painter) {
  const bool isSeen = Run::Get<Clock>().UnscaledTime() >= seenAt_;
  // Lowered for this painting only, so a button that was switched off elsewhere stays off.
  const bool was = std::exchange(interactable, interactable && isSeen);
  Button::Paint(painter);
  interactable = was;
}

void NextButton::OnPointerDown(const PointerEvent& event) {
  if (event.pressTime >= seenAt_) Button::OnPointerDown(event);
}

void NextButton::OnPointerClick(const PointerEvent& event) {
  if (event.pressTime >= seenAt_) Button::OnPointerClick(event);
}

}  // namespace game
