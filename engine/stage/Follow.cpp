/*
 * Moves a UI box each late update to where the main camera sees a place. Without a main camera the
 * box stays where it was.
 */
#include "engine/stage/Follow.h"

#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"

namespace engine {

void Follow::Set(Object& target, Vec3 offset) {
  target_ = &target;
  offset_ = offset;
  hasTarget_ = true;
  Place();
}

void Follow::Set(Vec3 place) {
  offset_ = place;
  hasTarget_ = false;
  Place();
}

void Follow::Place() {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return;
  // hasTarget_ tells a target that has gone from a fixed place, which never had one.
  if (hasTarget_ && !target_) return object->Destroy();
  const Vec3 seen = camera->ToWindow(offset_ + (target_ ? target_->Position() : Vec3(0)));
  constexpr Vec2 kOutOfSight(-1e5f);
  Box::Of(object)->MoveTo(seen.z > 0 ? Vec2(seen) : kOutOfSight);
}

}  // namespace engine
