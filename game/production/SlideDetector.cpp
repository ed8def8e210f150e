/*
 * Follows the held pointer from frame to frame and calls OnSlide on the targets along its path,
 * once for each stroke.
 */
#include "game/production/SlideDetector.h"

#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "game/home/PlayerControlsMouse.h"

namespace game {

void SlideDetector::Update() {
  constexpr float kStep = 20;  // pixels between the places that are looked at
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  // Letting go ends the stroke; with the list cleared, the next stroke can work the same targets
  // again.
  if (!pointer.IsHeld()) return handled_.clear();
  const Vec2 at = pointer.Position();
  // A new press starts its path here, not where the previous stroke ended.
  if (pointer.WasPressed()) last_ = at;
  // A move of 50 pixels gives ceil(2.5) = 3 steps, so no target between two frames is jumped over
  // unless it is narrower than a step.
  const int steps = static_cast<int>(std::ceil(glm::distance(at, last_) / kStep));
  // A resting finger is still looked at, because a target may have come under it; this also keeps
  // the division below from having zero steps.
  if (steps == 0) return DetectAt(at);
  for (int i = 1; i <= steps; ++i) DetectAt(glm::mix(last_, at, float(i) / float(steps)));
  last_ = at;
}

void SlideDetector::DetectAt(Vec2 windowPoint) {
  // The object that is hit may be a picture inside a target, so the search climbs to the nearest
  // parent that is one.
  const Object* touched = Canvases::Touched(object, windowPoint);
  while (touched && !touched->Get<SlideTarget>()) touched = touched->Parent();
  if (!touched || std::ranges::find(handled_, touched, &Ref<Object>::Get) != handled_.end()) return;
  handled_.emplace_back(const_cast<Object*>(touched));
  touched->Get<SlideTarget>()->OnSlide();
}

}  // namespace game
