#include "game/scene/PlayerControlsMouse.h"

#include <cmath>
#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Input.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/player/LastDeed.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/SeeThrough.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {
namespace {

constexpr float kRingSeconds = 0.2f, kLongSeconds = 0.6f;  // until a long press shows, and is complete

bool IsInGuide() { return GameManager::GuideModule().IsInGuide(); }

bool IsPlot(const Ref<SelectableBase>& met) { return met && met->object->GetInParent<Soil>(); }
bool IsLand(const Ref<SelectableBase>& met) { return met->SelectType() == SelectableType::LockMap; }

}  // namespace

// --- The pointer ---

bool PlayerControlsMouse::IsDoubleTouch() { return Run::Get<Input>().Touches().size() > 1; }

bool PlayerControlsMouse::IsInPlace() const {
  return glm::distance(position_, pressStart_) < Run::Get<Pointers>().dragDistance;
}

bool PlayerControlsMouse::IsMouseOverUI() const {
  const GuideModule& guide = GameManager::GuideModule();
  if (guide.IsInGuide(GuideTypeForHarvest, 0) || guide.IsInGuide(GuideTypeForSeed, 0)) return true;
  // A button that was pressed and released within this frame may be gone already. And a press that doesn't
  // count may move the view, but meets nothing on the island.
  return (pressed_ && meant_ != Pointers::Meant::Scene) || Run::Get<Canvases>().Touched(position_) != nullptr;
}

Vec2 PlayerControlsMouse::GetCursorPosition() const {
  const Vec2 window = Run::Get<Canvases>().Window();
  return Run::Get<TheCamera>().IsLocked() ? window / 2.f : glm::clamp(position_, Vec2(0), window);
}

float PlayerControlsMouse::GetTimeSinceLastMouseMove() const {
  return float(Run::Get<Clock>().UnscaledTime() - movedAt_);
}

// --- A frame ---

void PlayerControlsMouse::Update() {
  const Input& input = Run::Get<Input>();
  held_ = input.IsTouched();
  pressed_ = released_ = false;
  way_.clear();
  const bool isDeaf = clicksBlocked || IsDoubleTouch();
  if (isDeaf) {
    press_ = Press::None;
    ReleaseHoldObject();
  }
  const double now = Run::Get<Clock>().UnscaledTime();
  if (held_) movedAt_ = now;
  // A frame may hold a whole tap, or the end of one and the start of the next.
  for (const Pointers::Step& step : Run::Get<Pointers>().Steps()) {
    using enum Pointers::Step::Act;
    if (step.act == Move && released_) continue;
    movedAt_ = now;
    position_ = step.position;
    time_ = step.time;
    if (step.act == Down) {
      pressed_ = true;
      pressTime_ = time_;
      pressStart_ = position_;
      meant_ = step.meant;
      way_.clear();
    }
    released_ = step.act == Up;
    way_.push_back(position_);
    if (press_ == Press::Tap && !IsInPlace()) press_ = Press::Drag;
    if (isDeaf || step.act == Move) continue;
    overUi_ = IsMouseOverUI();
    step.act == Down ? OnMouseClick() : OnMouseRelease();
  }
  if (released_) return;
  time_ = now;
  position_ = input.Position();
  way_.push_back(position_);
  if (press_ != Press::None) Hold();
}

void PlayerControlsMouse::Hold() {
  overUi_ = IsMouseOverUI();
  if (press_ == Press::Tap) {
    if (HeldSeconds() > kRingSeconds) OnHolding();
    const bool isComplete = HeldSeconds() > kLongSeconds && holding_ && !IsInGuide();
    if (isComplete && holding_->LongClickFinishEvent()) press_ = Press::Long;
  } else {
    ReleaseHoldObject();
    if (!overUi_ && HeldSeconds() > kRingSeconds) onHold.Raise(floorPos_);
  }
  Pass();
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
    for (int i = 1; i <= steps; ++i) onMoving.Raise(glm::mix(before, floorPos_, float(i) / float(steps)));
  }
}

// --- What it means ---

void PlayerControlsMouse::OnMouseClick() {
  ReleaseHoldObject();  // of a finger that another one has relieved
  if (overUi_) {
    press_ = Press::None;
    return onUIClick.Raise(position_);
  }
  press_ = Press::Tap;
  MobileCheckRaycast();
  const SelectableBase* picked = GetCurSelectObject();
  onClick.Raise(picked ? picked->object->Position() : floorPos_);
  onClickFloor.Raise(floorPos_);
}

void PlayerControlsMouse::OnMouseRelease() {
  if (press_ != Press::None) Pass();  // the last of its way
  // A tap is for what was there when the finger came down: the view may be on its way, or a sign.
  const bool isTap = press_ == Press::Tap;
  if (!isTap) MobileCheckRaycast();
  ReleaseHoldObject();
  if (overUi_ && !isTap) {
    onUIRelease.Raise(position_);
  } else {
    if (isTap) {
      const Ref<SelectableBase> picked = GetCurSelectObject();
      onClickNotDrag.Raise(floorPos_);
      if (picked && (!IsInGuide() || GameManager::GuideModule().Is3DObjectCanClick(*picked->object)))
        Guard([&] { picked->OnShortClick(); },
              [](const Failure& failure) { LogError("a tap on the island failed: {}", failure); });
      onClickSelectable.Raise(floorPos_, picked);
    }
    onRelease.Raise(floorPos_);
  }
  press_ = Press::None;
}

void PlayerControlsMouse::OnHolding() {
  SelectableBase* picked = overUi_ ? nullptr : GetCurSelectObject();
  if (!picked) return ReleaseHoldObject();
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

void PlayerControlsMouse::MobileCheckRaycast() {
  under_.clear();
  const std::optional<Ray> ray = GetMouseCameraRay();
  if (!ray) return;
  std::vector<RayHit> hits;
  Run::Get<Physics>().CastAll(*ray, hits);
  std::multimap<float, SelectableBase*> met;
  for (const RayHit& hit : hits) {
    auto* selectable = hit.collider->object->GetInParent<SelectableBase>();
    const float distance = selectable ? selectable->DistanceAlong(*ray, hit) : -1;
    constexpr float kLast = 10'000;  // whatever shines through comes first
    if (distance >= 0)
      met.emplace(distance + (SeeThrough::IsGlass(*hit.collider->object) ? kLast : 0), selectable);
  }
  // A sign is seen before whatever stands before its thing.
  if (const Object* thing = GameManager::BubbleModule().ThingSignedAt(position_))
    if (auto* signedThing = thing->Get<SelectableBase>()) under_.emplace_back(signedThing);
  for (const auto& [distance, selectable] : met) under_.emplace_back(selectable);
  RaycastFloor(position_, floorPos_);
  AddWhoIsBeside();
}

void PlayerControlsMouse::AddWhoIsBeside() {
  constexpr float kFingertip = 1 / 24.f;  // half of the smallest button, in parts of the window's height
  constexpr float kWaist = 0.7f;          // units above the ground
  const bool isInField = std::ranges::any_of(under_, IsPlot);
  if (!isInField && !std::ranges::all_of(under_, IsLand)) return;
  const std::optional<Ray> ray = GetMouseCameraRay();
  if (!ray || ray->direction.y > -0.1f) return;  // it looks at the sky
  const Vec3 finger = floorPos_ + ray->direction * (kWaist / ray->direction.y);
  const float reach = kFingertip / Run::Get<Stage>().MainCamera()->GetEye().PartOfHeight(finger, 1);
  std::map<float, SelectableBase*> beside;
  for (const Collider* body : Run::Get<Physics>().Touching(Volume::Ball(finger, reach))) {
    auto* figure = body->object->GetInParent<SelectableBase>();
    if (figure && figure->Rank() == TapRank::Figure &&
        !(isInField && figure->SelectType() == SelectableType::Npc))
      beside.emplace(glm::distance(body->GetBounds().Center(), finger), figure);
  }
  if (!beside.empty()) under_.emplace_back(beside.begin()->second);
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
  const bool isFarming = Run::Get<LastDeed>().IsRecent() && std::ranges::any_of(under_, IsPlot);
  // Somebody who walks past what a lesson asks for doesn't take the tap, nor does who stands in a field at
  // work.
  const auto rank = [isFarming](const SelectableBase& met) {
    return std::pair((IsInGuide() && !GameManager::GuideModule().Is3DObjectCanClick(*met.object)) ||
                         (isFarming && met.SelectType() == SelectableType::Npc),
                     met.Rank());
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
