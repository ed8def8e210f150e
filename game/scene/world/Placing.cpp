#include "game/scene/world/Placing.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Pointer.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Buildable.h"

namespace game {
namespace {

constexpr float kSwipe = 100;    // pixels that a finger may move and still tap
constexpr float kStep = 1;       // units on the ground that are worth a move
constexpr float kGlide = 0.05f;  // seconds, in which the body does two thirds of its way
constexpr float kFar = 12;       // units that it doesn't glide

}  // namespace

void Placing::Awake() {
  auto& pointer = Run::Get<PlayerControlsMouse>();
  // A finger that rests on a building to pick it up trembles.
  Grip(pointer.Position());
  slack_ = kSwipe;
  subscriptions_ += pointer.onClickFloor.Subscribe([this](Vec3) { Press(); });
  subscriptions_ += pointer.onRelease.Subscribe([this](Vec3) { Release(); });
}

void Placing::Start() {
  Tint();
  seenAt_ = object->Position();
  body_ = object->Find("Body");
  if (body_) bodyRests_ = body_->LocalPosition();
}

void Placing::Grip(Vec2 point) {
  pressedAt_ = point;
  Vec3 ground(0);
  grip_ = PlayerControlsMouse::RaycastFloor(point, ground) ? object->Position() - ground : Vec3(0);
}

void Placing::Tint() {
  auto* buildable = object->Get<Buildable>();
  buildable->Performance().ChangeColor(buildable->CheckIfCanBuild());
}

void Placing::Press() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  Grip(pointer.PressPosition());
  slack_ = Run::Get<Pointers>().dragDistance;
  mayTap_ = true;
  SetDragged(pointer.IsOver(*object));
}

void Placing::Release() {
  // A tap on the next building has just put this one down.
  if (!object->Get<Buildable>()->IsPlacing()) return;
  const float moved = glm::distance(Run::Get<PlayerControlsMouse>().Position(), pressedAt_);
  const bool isTap = std::exchange(mayTap_, false) && moved < kSwipe;
  if (isTap || (dragged_ && moved >= slack_)) Follow();
}

void Placing::OnDisable() {
  SetDragged(false);
  seeThrough_.End();
  if (body_) body_->SetLocalPosition(bodyRests_);
}

void Placing::LateUpdate() {
  seeThrough_.Reveal(*object);
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  // Two fingers belong to the camera.
  if (!pointer.IsHeld() || PlayerControlsMouse::IsDoubleTouch()) {
    mayTap_ = false;
    SetDragged(false);
  }
  if (dragged_ && glm::distance(pointer.Position(), pressedAt_) >= slack_) {
    slack_ = 0;
    Follow();
    SelectableBase::UpdateCam();
  }
  Carry();
}

void Placing::Carry() {
  if (!body_) return;
  const Vec3 place = object->Position(), aim = dragged_ ? InHand() : place;
  const float part = 1 - std::exp(-Run::Get<Clock>().FrameTime() / kGlide);
  seenAt_ = glm::distance(aim, seenAt_) > kFar ? aim : glm::mix(seenAt_, aim, part);
  const Vec3 seen(seenAt_.x, place.y, seenAt_.z);
  body_->SetLocalPosition(bodyRests_ + object->ToLocal(seen));
}

// The building is held where it was touched, until it has come under the finger.
Vec3 Placing::InHand() const {
  const Vec2 finger = Run::Get<PlayerControlsMouse>().Position();
  Vec3 ground(0);
  if (!PlayerControlsMouse::RaycastFloor(finger, ground)) return object->Position();
  return ground + grip_ * (1 - std::min(glm::distance(finger, pressedAt_) / kSwipe, 1.f));
}

void Placing::Follow() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  Vec3 place = pointer.GetFloorPos();
  PlayerControlsMouse::RaycastFloor(pointer.Position(), place);
  if (glm::distance(place, lastFloor_) <= kStep) return;
  lastFloor_ = place;
  object->Get<Buildable>()->FindAutoPosition(place);
  Tint();
}

void Placing::SetDragged(bool dragged) {
  if (std::exchange(dragged_, dragged) == dragged) return;
  cameraHold_.End();
  if (dragged) cameraHold_ += Run::Get<TheCamera>().SetCameraStatic();
}

}  // namespace game
