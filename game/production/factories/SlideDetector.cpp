/*
 * Follows the finger while it is held and calls OnSlide on the targets that it passes below this
 * object. Each target is noted in handled_ until the next press, so that going back over it does
 * nothing.
 */
#include "game/production/factories/SlideDetector.h"

#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "game/scene/PlayerControlsMouse.h"

namespace game {

void SlideDetector::Update() {
  constexpr float kStep = 20;  // pixels between the places that are looked at
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  if (pointer.WasPressed()) {
    handled_.clear();
    isSliding_ = true;
    DetectAt(last_ = pointer.Way().front());
  }
  if (!isSliding_) return;
  for (const Vec2 at : pointer.Way()) {
    // A fast finger leaps far in a frame: 50 pixels give ceil(2.5) = 3 looks. No distance gives
    // none, and no division by 0.
    const int steps = static_cast<int>(std::ceil(glm::distance(at, last_) / kStep));
    for (int i = 1; i <= steps; ++i) DetectAt(glm::mix(last_, at, float(i) / float(steps)));
    last_ = at;
  }
  // Last, so that the way up to the release still counts.
  isSliding_ = pointer.IsHeld();
}

void SlideDetector::DetectAt(Vec2 windowPoint) {
  // Nothing is reached through a window that lies above.
  Object* touched = Run::Get<Canvases>().Touched(windowPoint);
  if (!touched || !touched->IsChildOf(object)) return;
  while (touched && !touched->Get<SlideTarget>()) touched = touched->Parent();
  if (!touched || std::ranges::find(handled_, touched, &Ref<Object>::Get) != handled_.end()) return;
  handled_.emplace_back(touched);
  touched->Get<SlideTarget>()->OnSlide();
}

}  // namespace game
