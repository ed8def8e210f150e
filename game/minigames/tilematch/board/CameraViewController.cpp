#include "game/minigames/tilematch/board/CameraViewController.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Canvas.h"

namespace game::AnimalMatch {

void CameraViewController::Update() {
  constexpr float kLeftAfterASecond = 0.05f;
  if (!camera || blocked || maxZ - minZ <= 1) return;
  const float frame = Run::Get<Clock>().FrameTime();
  if (frame <= 0) return;
  const Input& input = Run::Get<Input>();
  if (input.IsHeld(MouseButton::Left)) {
    const float now = input.MousePosition().y;
    if (finger_) {
      const float unitsPerPixel = 2 * camera->halfHeight / Run::Get<Canvases>().Window().y;
      speed_ = (*finger_ - now) * unitsPerPixel / frame;
      Move(speed_ * frame);
    }
    finger_ = now;
    return;
  }
  finger_.reset();
  speed_ *= std::pow(kLeftAfterASecond, frame);
  if (std::abs(speed_) < 1) speed_ = 0;
  Move(speed_ * frame);
}

void CameraViewController::Move(float distance) {
  Vec3 place = camera->object->LocalPosition();
  place.z = std::clamp(place.z + distance, minZ, maxZ);
  camera->object->SetLocalPosition(place);
}

}  // namespace game::AnimalMatch
