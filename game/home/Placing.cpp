/*
 * Moves an object after the pointer while it is being placed. Update notes where a press began,
 * ends it through Release, and calls Follow while SetDragged has marked the object as held. Follow
 * hands the floor position under the pointer to Buildable and tints the object anew by whether it
 * can be built there.
 */
#include "game/home/Placing.h"

#include "engine/core/Run.h"
#include "game/home/BuildPerformance.h"
#include "game/home/Buildable.h"
#include "game/home/PlayerControlsMouse.h"
#include "game/home/Selectable.h"
#include "game/home/TheCamera.h"
#include "game/shell/GameManager.h"
#include "game/tasks/GuideModule.h"

namespace game {
namespace {

constexpr float kSwipe = 100;  // pixels that a finger may move and still tap
constexpr float kStep = 1;     // units on the ground that are worth a move

}  // namespace

void Placing::Start() {
  pressedAt_ = Run::Get<PlayerControlsMouse>().Position();
  Tint();
}

void Placing::Tint() {
  auto* buildable = object->Get<Buildable>();
  buildable->Performance().ChangeColor(buildable->CheckIfCanBuild());
}

void Placing::Update() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  if (PlayerControlsMouse::IsDoubleTouch()) return;
  if (pointer.WasPressed()) pressedAt_ = pointer.Position();
  // Comes before the test of dragged_, because a tap that never held the object still has to move
  // it.
  if (pointer.WasReleased()) Release();
  if (!dragged_ || !pointer.IsHeld() || pointer.Position() == pressedAt_) return;
  // Only the first drag must leave the 100 pixels; once wasFollowed_ is set, later ones follow at
  // once.
  if (!wasFollowed_ && glm::distance(pointer.Position(), pressedAt_) < kSwipe) return;
  wasFollowed_ = true;
  Follow();
  SelectableBase::UpdateCam();
}

void Placing::Release() {
  auto& pointer = Run::Get<PlayerControlsMouse>();
  if (isOpeningPress_)
    pointer.SetFloorPos(object->Position());
  else if (glm::distance(pointer.Position(), pressedAt_) < kSwipe && !pointer.IsMouseOverUI())
    Follow();
  isOpeningPress_ = false;
  SetDragged(false);
}

void Placing::Follow() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  Vec3 place = pointer.GetFloorPos();
  PlayerControlsMouse::RaycastFloor(pointer.Position(), place);
  // Measured from the last place accepted, not from the last frame, so slow movements add up until
  // they exceed one unit.
  if (glm::distance(place, lastFloor_) <= kStep) return;
  lastFloor_ = place;
  object->Get<Buildable>()->FindAutoPosition(place);
  Tint();
}

void Placing::SetDragged(bool dragged) {
  dragged_ = dragged;
  // A step of the tutorial keeps the camera where it is.
  Run::Get<TheCamera>().SetCameraStatic(dragged || GameManager::GuideModule().IsSkipTime());
}

}  // namespace game
