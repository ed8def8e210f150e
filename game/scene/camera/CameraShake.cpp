/*
 * Plays queued shakes from the front, by moving the object a little in each late update. Each
 * offset replaces the one before, so they don't add up. Playing a shake enables the component; an
 * empty queue disables it, which also drops what is queued and takes the offset back.
 */
#include "game/scene/camera/CameraShake.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"

namespace game {

void CameraShake::ShakeCamera() {
  for (const ShakeCameraData& shake : shakes) Play(shake);
}

void CameraShake::Play(ShakeCameraData shake) {
  constexpr float kTooShort = 0.05f;
  if (shake.duration <= kTooShort) shake.duration = 0;
  queue_.push_back(shake);
  SetEnabled(true);
}

void CameraShake::LateUpdate() {
  if (queue_.empty()) return Stop();
  ShakeCameraData& shake = queue_.front();
  // Takes the age before this frame's time is added, so a shake without delay shows its first
  // offset at age 0.
  const float age = std::exchange(age_, age_ + Run::Get<Clock>().FrameTime());
  if (age < shake.delay) return;
  if (age >= shake.delay + shake.duration) {
    queue_.pop_front();
    age_ = 0;
    return Offset(Vec3(0));
  }
  const auto any = [] { return std::uniform_real_distribution<float>(-0.57f, 0.57f)(Run::Get<Random>()); };
  const Vec3 way = shake.type == ShakeCameraData::Sideways    ? Vec3(1, 0, 0)
                   : shake.type == ShakeCameraData::UpAndDown ? Vec3(0, 1, 0)
                                                              : Vec3(any(), any(), any());
  Offset(object->LocalRotation() * way * shake.power);
  // The front of the queue is changed in place, so the next frame goes the other way: 0.12, then
  // -0.12.
  shake.power = -shake.power;
}

void CameraShake::OnDisable() {
  queue_.clear();
  age_ = 0;
  Offset(Vec3(0));
}

void CameraShake::Offset(Vec3 offset) {
  // When somebody else has moved the camera since, the last offset is gone already.
  const Vec3 place = object->LocalPosition();
  shakenTo_ = (place == shakenTo_ ? place - offset_ : place) + offset;
  offset_ = offset;
  object->SetLocalPosition(shakenTo_);
}

}  // namespace game
