#include "game/scene/world/Placing.h"

#include "engine/core/Run.h"
#include "engine/ui/Pointer.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Buildable.h"

namespace game {
namespace {

constexpr float kSwipe = 100;  // pixels that a finger may move and still tap
constexpr float kStep = 1;     // units on the ground that are worth a move

}  // namespace

void Placing::Awake() {
  auto& pointer = Run::Get<PlayerControlsMouse>();
  // A finger that rests on a building to pick it up trembles.
  pressedAt_ = pointer.Position();
  slack_ = kSwipe;
  subscriptions_ += pointer.onClickFloor.Subscribe([this](Vec3) { Press(); });
  subscriptions_ += pointer.onRelease.Subscribe([this](Vec3) { Release(); });
}

void Placing::Tint() {
  auto* buildable = object->Get<Buildable>();
  buildable->Performance().ChangeColor(buildable->CheckIfCanBuild());
}

void Placing::Press() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  pressedAt_ = pointer.PressPosition();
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
}

void Placing::LateUpdate() {
  seeThrough_.Reveal(*object);
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  // Two fingers belong to the camera.
  if (!pointer.IsHeld() || PlayerControlsMouse::IsDoubleTouch()) {
    mayTap_ = false;
    SetDragged(false);
  }
  if (!dragged_ || glm::distance(pointer.Position(), pressedAt_) < slack_) return;
  slack_ = 0;
  Follow();
  SelectableBase::UpdateCam();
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
