#include "game/scene/PlayerControlsMouse.h"

#include <cmath>
#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Input.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/map/edit/BuildManager.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/camera/UnaskedFlight.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {
namespace {

constexpr float kTapSeconds = 0.2f, kLongSeconds = 0.6f;
constexpr float kTapDistance = 10, kLongDistance = 15;  // pixels

bool IsInGuide() { return GameManager::GuideModule().IsInGuide(); }

// What an event does to the pointer: the first finger, or the mouse while no finger is down.
enum class Act { None, Down, Move, Up };

Act ActOf(const InputEvent& event, const std::vector<Input::Touch>& touches) {
  const bool isFirstFinger = touches.empty() || touches.front().finger == event.finger;
  const bool isLeftButton = touches.empty() && event.button == MouseButton::Left;
  switch (event.kind) {
    using enum InputEvent::Kind;
    case FingerDown:
      return isFirstFinger ? Act::Down : Act::None;
    case FingerMove:
      return isFirstFinger ? Act::Move : Act::None;
    case FingerUp:
      return isFirstFinger ? Act::Up : Act::None;
    case MouseDown:
      return isLeftButton ? Act::Down : Act::None;
    case MouseMove:
      return touches.empty() ? Act::Move : Act::None;
    case MouseUp:
      return isLeftButton ? Act::Up : Act::None;
    default:
      return Act::None;
  }
}

}  // namespace

// --- The pointer ---

void PlayerControlsMouse::ReadPointer() {
  const Input& input = Run::Get<Input>();
  const std::vector<Input::Touch>& touches = input.Touches();
  held_ = !touches.empty() || input.IsHeld(MouseButton::Left);
  const Vec2 now = touches.empty() ? input.MousePosition() : touches.front().position;
  if (std::exchange(position_, now) != now || held_) ResetUsingTimer();
  pressed_ = released_ = false;
  way_.clear();
  time_ = Run::Get<Clock>().UnscaledTime();
  // A frame may hold a whole tap, or the end of one and the start of the next.
  for (const InputEvent& event : input.Events()) {
    const Act act = ActOf(event, touches);
    if (act != Act::None) ResetUsingTimer();
    if (act == Act::Move && !released_) way_.push_back(event.position);
    if (act == Act::Down) {
      const bool isMouse = event.kind == InputEvent::Kind::MouseDown;
      pressed_ = true;
      pressTime_ = event.Time();
      pressStart_ = event.position;
      way_ = {event.position};
      pressedOnUi_ = Run::Get<Pointers>().BeganOverUi(isMouse ? PointerEvent::kMouseLeft : event.finger);
    }
    if (act == Act::Up && !held_) {
      released_ = true;
      time_ = event.Time();
      position_ = event.position;
    }
  }
  way_.push_back(position_);
}

bool PlayerControlsMouse::IsDoubleTouch() { return Run::Get<Input>().Touches().size() > 1; }

bool PlayerControlsMouse::IsMouseOverUI() const {
  const GuideModule& guide = GameManager::GuideModule();
  if (guide.IsInGuide(GuideTypeForHarvest, 0) || guide.IsInGuide(GuideTypeForSeed, 0)) return true;
  // A button that was pressed and released within this frame may be gone already.
  return (pressed_ && pressedOnUi_) || Run::Get<Canvases>().Touched(position_) != nullptr;
}

bool PlayerControlsMouse::GetIsMove() const {
  Vec2 start = pressStart_, end = position_;
  double pressTime = pressTime_, time = time_;
  // A button hears of a tap before this frame is read here, and a quick one lies wholly within it.
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    using enum InputEvent::Kind;
    const bool isDown = event.kind == MouseDown || event.kind == FingerDown;
    if (isDown) {
      start = event.position;
      pressTime = event.Time();
    }
    if (isDown || event.kind == MouseUp || event.kind == FingerUp) {
      end = event.position;
      time = event.Time();
    }
  }
  return glm::distance(start, end) >= kTapDistance || time - pressTime >= kTapSeconds;
}

Vec2 PlayerControlsMouse::GetCursorPosition() const { return Inside(position_); }

Vec2 PlayerControlsMouse::Inside(Vec2 windowPoint) {
  const Vec2 window = Run::Get<Canvases>().Window();
  return Run::Get<TheCamera>().IsLocked() ? window / 2.f : glm::clamp(windowPoint, Vec2(0), window);
}

float PlayerControlsMouse::GetTimeSinceLastMouseMove() const {
  return float(Run::Get<Clock>().UnscaledTime() - movedAt_);
}

void PlayerControlsMouse::ResetUsingTimer() { movedAt_ = Run::Get<Clock>().UnscaledTime(); }

void PlayerControlsMouse::BeginMouseHold() {
  isHolding_ = canLongClick_ = true;
  pressTime_ = time_;
  pressStart_ = position_;
  MobileCheckRaycast();
}

// --- A frame ---

void PlayerControlsMouse::Update() {
  ReadPointer();
  if (clicksBlocked || IsDoubleTouch() || Run::Get<UnaskedFlight>().IsRecent()) {
    isHolding_ = false;
    ReleaseHoldObject();
    return;
  }
  // The search through all that is on the screen is for a press, or for a listener.
  const bool isUsed = pressed_ || held_ || released_;
  overUi_ = (isUsed || onUIMoving.HasListeners()) && IsMouseOverUI();
  ProcessPress();
  ProcessHold();
}

void PlayerControlsMouse::ProcessPress() {
  if (pressed_ && std::exchange(isHolding_, false)) {
    // The press before ended in this frame, too. What ends the new one mustn't be taken for its tap.
    ReleaseHoldObject();
    onRelease.Raise(floorPos_);
  }
  if (overUi_) {
    if (pressed_) {
      canUiLongClick_ = true;
      onUIClick.Raise(position_);
    }
    if (released_) onUIRelease.Raise(position_);
    onUIMoving.Raise(position_);
    if (pressed_) return;
  }
  if (pressed_) {
    isHolding_ = canLongClick_ = true;
    OnMouseClick();
  }
  if (!released_) return;
  if (isHolding_) Pass();  // the last of its way
  OnMouseRelease();
}

void PlayerControlsMouse::ProcessHold() {
  isHolding_ &= held_;
  canLongClick_ &= held_ && glm::distance(position_, pressStart_) < kLongDistance;
  if (isHolding_) {
    if (canLongClick_ && HeldSeconds() > kLongSeconds) {
      canLongClick_ = false;
      OnLongMouseClick();
    } else if (HeldSeconds() > kTapSeconds) {
      if (canLongClick_) {
        OnHolding();
      } else if (!overUi_) {
        ReleaseHoldObject();
        onHold.Raise(floorPos_);
      }
    }
    Pass();
  }
  canUiLongClick_ &= held_;
  if (canUiLongClick_ && HeldSeconds() > kTapSeconds) {
    canUiLongClick_ = false;
    onUILongClick.Raise(position_);
  }
}

void PlayerControlsMouse::Pass() {
  // What lies under a window was passed, not drawn over.
  if (overUi_) {
    RaycastFloor(position_, floorPos_);
    return;
  }
  for (const Vec2 point : way_) {
    const Vec3 before = floorPos_;
    RaycastFloor(point, floorPos_);
    // A fast finger passes several cells from one event to the next; who draws with it wants them all.
    const int steps = std::max(1, int(std::ceil(glm::distance(before, floorPos_))));
    for (int i = 1; i <= steps && isHolding_; ++i)
      onMoving.Raise(glm::mix(before, floorPos_, float(i) / float(steps)));
  }
}

// --- What it means ---

void PlayerControlsMouse::OnMouseClick() {
  LookBelow(pressStart_);  // in a slow frame the finger is somewhere else by now
  const SelectableBase* picked = GetCurSelectObject();
  onClick.Raise(picked ? picked->object->Position() : floorPos_);
  onClickFloor.Raise(floorPos_);
}

void PlayerControlsMouse::OnMouseRelease() {
  // The end of a pinch or of a long press is no tap, nor is the release of a button that has just gone.
  const bool isTap = isHolding_ && canLongClick_ && !GetIsMove();
  // A tap is for what was there when the finger came down: the view may be on its way.
  if (!isTap) MobileCheckRaycast();
  ReleaseHoldObject();
  if (overUi_) return;
  if (isTap) {
    const Ref<SelectableBase> picked = GetCurSelectObject();
    onClickNotDrag.Raise(floorPos_);
    if (picked && (!IsInGuide() || GameManager::GuideModule().Is3DObjectCanClick(*picked->object)))
      picked->OnShortClick();
    onClickSelectable.Raise(floorPos_, picked);
  }
  onRelease.Raise(floorPos_);
}

void PlayerControlsMouse::OnLongMouseClick() {
  if (IsInGuide()) return;
  if (overUi_) return ReleaseHoldObject();
  MobileCheckRaycast();
  if (SelectableBase* picked = GetCurSelectObject(); picked && holding_) picked->LongClickFinishEvent();
}

void PlayerControlsMouse::OnHolding() {
  if (overUi_) return;
  SelectableBase* picked = GetCurSelectObject();
  if (!picked || Run::Get<BuildManager>().buildType != BuildType::NormalBuild) return;
  holding_ = picked;
  picked->OnLongClickHolding();
}

void PlayerControlsMouse::ReleaseHoldObject() {
  if (holding_) holding_->LongClickCanceled();
  holding_ = nullptr;
}

// --- What is below it ---

std::optional<Ray> PlayerControlsMouse::GetMouseCameraRay() const {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  return camera ? std::optional(camera->RayThrough(GetCursorPosition())) : std::nullopt;
}

void PlayerControlsMouse::MobileCheckRaycast() { LookBelow(position_); }

void PlayerControlsMouse::LookBelow(Vec2 windowPoint) {
  under_.clear();
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return;
  const Ray ray = camera->RayThrough(Inside(windowPoint));
  std::vector<RayHit> hits;
  Run::Get<Physics>().CastAll(ray, hits);
  std::multimap<float, SelectableBase*> met;
  for (const RayHit& hit : hits) {
    auto* selectable = hit.collider->object->GetInParent<SelectableBase>();
    const float distance = selectable ? selectable->DistanceAlong(ray, hit) : -1;
    if (distance >= 0) met.emplace(distance, selectable);
  }
  for (const auto& [distance, selectable] : met) under_.emplace_back(selectable);
  RaycastFloor(windowPoint, floorPos_);
}

bool PlayerControlsMouse::RaycastFloor(Vec2 windowPoint, Vec3& position) {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return false;
  const Ray ray = camera->RayThrough(windowPoint);
  if (ray.direction.y > -1e-5f) return false;
  position = ray.origin - ray.direction * (ray.origin.y / ray.direction.y);
  return true;
}

SelectableBase* PlayerControlsMouse::GetCurSelectObject() const {
  // Somebody who walks past what a lesson asks for doesn't take the tap.
  const auto rank = [](const SelectableBase& met) {
    return std::pair(IsInGuide() && !GameManager::GuideModule().Is3DObjectCanClick(*met.object), met.Rank());
  };
  SelectableBase* best = nullptr;
  for (const Ref<SelectableBase>& candidate : under_) {
    if (candidate && (!best || rank(*candidate) < rank(*best))) best = candidate;
  }
  return best;
}

bool PlayerControlsMouse::IsOver(const Object& object) const {
  return std::ranges::any_of(
      under_, [&](const Ref<SelectableBase>& met) { return met && met->object->IsChildOf(&object); });
}

}  // namespace game
