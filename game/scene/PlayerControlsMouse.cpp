#include "game/scene/PlayerControlsMouse.h"

#include <map>

#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Input.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/map/edit/BuildManager.h"
#include "game/scene/Selectable.h"
#include "game/shell/GameManager.h"
#include "game/tasks/GuideModule.h"

namespace game {
namespace {

constexpr float kTapSeconds = 0.2f, kLongSeconds = 0.6f;
constexpr float kTapDistance = 10, kLongDistance = 15;  // pixels

bool IsInGuide() { return GameManager::GuideModule().IsInGuide(); }

}  // namespace

// --- The pointer ---

void PlayerControlsMouse::ReadPointer() {
  const Input& input = Run::Get<Input>();
  const bool wasHeld = held_;
  if (!input.Touches().empty()) {
    position_ = input.Touches().front().position;
    held_ = true;
    pressed_ = !wasHeld;
    released_ = false;
    return;
  }
  // A finger that came and went within the frame, or has just gone.
  pressed_ = released_ = false;
  for (const InputEvent& event : input.Events()) {
    const bool down = event.kind == InputEvent::Kind::FingerDown,
               up = event.kind == InputEvent::Kind::FingerUp;
    if (down || up) position_ = event.position;
    pressed_ |= down && !wasHeld;
    released_ |= up;
  }
  held_ = input.IsHeld(MouseButton::Left);
  if (released_) return;
  position_ = input.MousePosition();
  pressed_ = input.WasPressed(MouseButton::Left);
  released_ = input.WasReleased(MouseButton::Left);
}

bool PlayerControlsMouse::IsDoubleTouch() { return Run::Get<Input>().Touches().size() > 1; }

bool PlayerControlsMouse::IsMouseOverUI() const {
  const GuideModule& guide = GameManager::GuideModule();
  if (guide.IsInGuide(0, 0) || guide.IsInGuide(1, 0)) return true;
  return Run::Get<Canvases>().Touched(position_) != nullptr;
}

bool PlayerControlsMouse::GetIsMove() const {
  return glm::distance(pressStart_, position_) >= kTapDistance || sincePress_ >= kTapSeconds;
}

// --- A frame ---

void PlayerControlsMouse::Update(float seconds) {
  ReadPointer();
  if (clicksBlocked) return;
  if (IsDoubleTouch()) {
    isHolding_ = false;
    ReleaseHoldObject();
    return;
  }
  overUi_ = IsMouseOverUI();
  sincePress_ += seconds;
  if (pressed_) sincePress_ = 0, pressStart_ = position_;
  ProcessPress();
  if (held_) lastHeld_ = position_;
  ProcessHold(seconds);
}

void PlayerControlsMouse::ProcessPress() {
  if (overUi_) {
    if (pressed_) {
      uiHoldTime_ = 0;
      onUIClick.Raise(position_);
    }
    if (released_) onUIRelease.Raise(position_);
    onUIMoving.Raise(position_);
    if (pressed_) return;
  }
  if (pressed_) {
    holdStart_ = lastHeld_ = position_;
    isHolding_ = canLongClick_ = true;
    holdTimer_ = 0;
    OnMouseClick();
  }
  if (released_) OnMouseRelease();
}

void PlayerControlsMouse::ProcessHold(float seconds) {
  isHolding_ &= held_;
  canLongClick_ &= held_ && glm::distance(position_, holdStart_) < kLongDistance;
  if (isHolding_) {
    holdTimer_ += seconds;
    if (canLongClick_ && holdTimer_ > kLongSeconds) {
      canLongClick_ = false;
      holdTimer_ = 0;
      OnLongMouseClick();
    } else if (holdTimer_ > kTapSeconds) {
      if (canLongClick_) {
        OnHolding();
      } else if (!overUi_) {
        ReleaseHoldObject();
        onHold.Raise(floorPos_);
      }
    }
    if (!overUi_) {
      RaycastFloor(position_, floorPos_);
      onMoving.Raise(floorPos_);
    }
  }
  if (!held_) uiHoldTime_ = -1;
  if (uiHoldTime_ >= 0 && (uiHoldTime_ += seconds) > kTapSeconds) {
    uiHoldTime_ = -1;
    onUILongClick.Raise(position_);
  }
}

// --- What it means ---

void PlayerControlsMouse::OnMouseClick() {
  Raycast();
  const SelectableBase* picked = GetCurSelectObject();
  onClick.Raise(picked ? picked->object->Position() : floorPos_);
  onClickFloor.Raise(floorPos_);
}

void PlayerControlsMouse::OnMouseRelease() {
  Raycast();
  ReleaseHoldObject();
  if (overUi_) return;
  // The end of a pinch or of a long press is no tap, nor is the release of a button that has just gone.
  const bool isPlainPress = isHolding_ && canLongClick_;
  if (isPlainPress && glm::distance(holdStart_, lastHeld_) < kTapDistance && holdTimer_ < kTapSeconds) {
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
  Raycast();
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

void PlayerControlsMouse::Raycast() {
  under_.clear();
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return;
  const Ray ray = camera->RayThrough(position_);
  std::vector<RayHit> hits;
  Run::Get<Physics>().CastAll(ray, hits);
  std::multimap<float, SelectableBase*> met;
  for (const RayHit& hit : hits) {
    auto* selectable = hit.collider->object->GetInParent<SelectableBase>();
    const float distance = selectable ? selectable->Meet(ray, hit) : -1;
    if (distance >= 0) met.emplace(distance, selectable);
  }
  for (const auto& [distance, selectable] : met) under_.emplace_back(selectable);
  RaycastFloor(position_, floorPos_);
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
  SelectableBase* best = nullptr;
  for (const Ref<SelectableBase>& candidate : under_) {
    if (candidate && (!best || candidate->Rank() < best->Rank())) best = candidate;
  }
  return best;
}

bool PlayerControlsMouse::IsOver(const Object& object) const {
  return std::ranges::any_of(
      under_, [&](const Ref<SelectableBase>& met) { return met && met->object->IsChildOf(&object); });
}

}  // namespace game
