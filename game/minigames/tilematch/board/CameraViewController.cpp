/*
 * Turns a finger's way over the window into a way along z, for the camera or, in the opposite
 * direction, for this object, and keeps the result between minZ and maxZ. The last speed of a drag
 * carries on once the finger has gone, and fades. Events only set the flag that Update obeys, or
 * start the flight to maxZ.
 */
#include "game/minigames/tilematch/board/CameraViewController.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

namespace game::AnimalMatch {

void CameraViewController::OnEnable() {
  subscription_ = Subscribe<CameraEvent>([this](const CameraEvent& event) {
    if (event.type == CameraEventType::MapLevelUpCamera) return Init(false);
    isCameraMove_ = event.type == CameraEventType::CanNotMoveCamera;
  });
}

void CameraViewController::Init(bool atOnce) {
  constexpr float kFlight = 3;
  if (!camera) return;
  Vec3 place = Moved()->LocalPosition();
  place.z = maxZ;
  if (atOnce)
    Moved()->SetLocalPosition(place);
  else
    Tween::Move(Moved(), place, kFlight);
}

void CameraViewController::Update() {
  constexpr float kLeftAfterASecond = 0.05f;
  const Input& input = Run::Get<Input>();
  if (!input.IsTouched() || isCameraMove_) finger_.reset();
  const float frame = Run::Get<Clock>().FrameTime();
  if (!camera || isCameraMove_ || maxZ - minZ <= 1 || frame <= 0) return;
  if (input.IsTouched()) {
    const float now = input.Position().y;
    // The first frame of a touch has no finger_ yet, so it never counts as a drag. Once it is one,
    // it stays one until the finger lifts, even back near began_.
    if (!finger_) began_ = now;
    // A tap that wavers isn't a drag.
    drags_ = finger_ && (drags_ || std::abs(now - began_) >= Run::Get<Pointers>().dragDistance);
    if (drags_) {
      const float unitsPerPixel = 2 * camera->halfHeight / Run::Get<Canvases>().Window().y;
      speed_ = (*finger_ - now) * unitsPerPixel / frame;
      Move(speed_ * frame);
    } else {
      speed_ = 0;
    }
    finger_ = now;
    return;
  }
  // As a power of the frame time this fades alike at any frame rate: a speed of 20 is down to 1
  // after a second, and then ends.
  speed_ *= std::pow(kLeftAfterASecond, frame);
  if (std::abs(speed_) < 1) speed_ = 0;
  Move(speed_ * frame);
}

void CameraViewController::Move(float distance) {
  Vec3 place = Moved()->LocalPosition();
  place.z = std::clamp(place.z + (moveMode == MoveMode::cam ? distance : -distance), minZ, maxZ);
  Moved()->SetLocalPosition(place);
}

}  // namespace game::AnimalMatch
