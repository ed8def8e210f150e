#include "game/player/warehouse/LongPressButton.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/View.h"

namespace game {

WIDGET(LongPressButton)

void LongPressButton::OnPointerDown(const PointerEvent& event) {
  AnimatedBaseButton::OnPointerDown(event);
  held_ = repeats && interactable;
  next_ = event.pressTime + delay;
  steps_ = 0;
}
void LongPressButton::OnPointerUp(const PointerEvent& event) {
  held_ = false;
  AnimatedBaseButton::OnPointerUp(event);
}
void LongPressButton::OnDisable() {
  held_ = false;
  AnimatedBaseButton::OnDisable();
}

void LongPressButton::Update() {
  AnimatedBaseButton::Update();
  constexpr int kEvenSteps = 6, kMostDoublings = 16;
  while (held_ && interactable && next_ <= Run::Get<Clock>().UnscaledTime()) {
    next_ += interval;
    ++steps_;
    onStep.Raise(grows ? 1 << std::clamp(steps_ - kEvenSteps, 0, kMostDoublings) : 1);
  }
}

// Whoever lets go after a while has not tapped: the last step may just have made the button grey.
void LongPressButton::OnPointerClick(const PointerEvent& event) {
  if (steps_ == 0) AnimatedBaseButton::OnPointerClick(event);
}

}  // namespace game
