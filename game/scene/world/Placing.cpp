#include "game/scene/world/Placing.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/map/Placement.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Craftable.h"

namespace game {
namespace {

constexpr float kTremble = 100;  // pixels that a finger may move which rests on a building to pick it up
// Units from the middle of its cell to where the object takes the next one. That begins a little earlier:
// under a hand that trembles there, the cells mustn't jump to and fro.
constexpr float kNextCell = 1.15f;
constexpr float kGlide = 0.05f;  // seconds, in which the object does two thirds of its way
constexpr float kFar = 12;       // units that it doesn't glide

}  // namespace

void Placing::Awake() {
  auto& pointer = Run::Get<PlayerControlsMouse>();
  seenAt_ = object->Position();
  Grip(pointer.Position());
  slack_ = kTremble;
  subscriptions_ += pointer.onClickFloor.Subscribe([this](Vec3) { Press(); });
  subscriptions_ += pointer.onRelease.Subscribe([this](Vec3) { Release(); });
}

void Placing::OnDisable() {
  SetDragged(false);
  seeThrough_.End();
}

void Placing::LateUpdate() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  // Two fingers belong to the camera.
  if (!pointer.IsHeld() || PlayerControlsMouse::IsDoubleTouch()) {
    mayTap_ = false;
    SetDragged(false);
  }
  if (dragged_ && glm::distance(pointer.Position(), pressedAt_) >= slack_) {
    slack_ = 0;
    SelectableBase::UpdateCam();
  }
  if (dragged_) Follow();
  Carry();
  seeThrough_.Reveal(*object);
}

// --- The hand ---

void Placing::Press() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  Grip(pointer.PressPosition());
  slack_ = Run::Get<Pointers>().dragDistance;
  mayTap_ = true;
  isBeside_ = !pointer.IsOver(*object);
  SetDragged(!isBeside_ || IsBeside(pointer.PressPosition()));
}

void Placing::Release() {
  const bool mayTap = std::exchange(mayTap_, false);
  auto* buildable = object->Get<Buildable>();
  // A tap on the next building has just put this one down.
  if (!buildable->IsPlacing()) return;
  // A tap on the object itself leaves it where it is: the ground behind its roof is far away.
  if (dragged_ && (!isBeside_ || slack_ == 0)) return Follow();
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  if (!mayTap || pointer.GetIsMove()) return;
  Vec3 place = pointer.GetFloorPos();
  PlayerControlsMouse::RaycastFloor(pointer.Position(), place);
  buildable->FindAutoPosition(place);
}

void Placing::SetDragged(bool dragged) {
  if (std::exchange(dragged_, dragged) == dragged) return;
  cameraHold_.End();
  if (dragged) cameraHold_ += Run::Get<TheCamera>().SetCameraStatic();
}

void Placing::Grip(Vec2 point) {
  pressedAt_ = point;
  Vec3 ground(0);
  // What comes out of the stash was touched nowhere, and hangs right under the finger.
  const bool isTouched = Run::Get<PlayerControlsMouse>().IsOver(*object) || IsBeside(point);
  grip_ = isTouched && PlayerControlsMouse::RaycastFloor(point, ground) ? Cell() - ground : Vec3(0);
}

bool Placing::IsBeside(Vec2 point) const {
  constexpr float kHandful = 70;  // pixels, on a screen that is 1080 high
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const auto* body = object->Get<Collider>();
  if (!camera || !body) return false;
  const Bounds box = body->GetBounds();
  const Vec3 middle = box.Center(), half(0, box.Size().y / 2, 0);
  const Vec2 foot(camera->ToWindow(middle - half)), trunk = Vec2(camera->ToWindow(middle + half)) - foot;
  const float height =
      std::clamp(glm::dot(point - foot, trunk) / std::max(glm::dot(trunk, trunk), 1.f), 0.f, 1.f);
  return glm::distance(point, foot + trunk * height) < kHandful * Run::Get<Canvases>().Window().y / 1080;
}

// --- Its place ---

Vec3 Placing::Cell() const {
  return GridUtil::GetCellPositionFromGridCellIndex(object->Get<Craftable>()->Cell());
}

Vec3 Placing::Middle() const {
  const Craftable& unit = *object->Get<Craftable>();
  return GridUtil::GetCenterOfGridArea(
      Cell(), GridUtil::Turned(Placement::GetBuildBoundsById(unit.unitId), unit.Dir()));
}

Vec3 Placing::InHand() const {
  Vec3 ground(0);
  return PlayerControlsMouse::RaycastFloor(Run::Get<PlayerControlsMouse>().Position(), ground)
             ? ground + grip_
             : Cell();
}

void Placing::Follow() {
  const Vec3 place = InHand(), away = glm::abs(place - Cell());
  if (std::max(away.x, away.z) > kNextCell) object->Get<Buildable>()->FindAutoPosition(place);
}

void Placing::Carry() {
  const Vec3 middle = Middle(), aim = dragged_ ? InHand() + middle - Cell() : middle;
  // In the hand it doesn't lag: only the way into the hand, and the one into its cells, take time.
  const bool staysInHand = std::exchange(wasDragged_, dragged_) && dragged_;
  if (!staysInHand) behind_ = seenAt_ - aim;
  if (glm::length(behind_) > kFar) behind_ = Vec3(0);
  behind_ *= std::exp(-Run::Get<Clock>().FrameTime() / kGlide);
  seenAt_ = aim + behind_;
  object->SetPosition({seenAt_.x, object->Position().y, seenAt_.z});
}

void Placing::Settle() {
  const Vec3 middle = Middle();
  object->SetPosition({middle.x, object->Position().y, middle.z});
}

}  // namespace game
