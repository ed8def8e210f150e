#include "game/production/fields/FieldDrag.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/production/ProductModule.h"
#include "game/rules/GridUtil.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr float kIconSize = 150;
constexpr float kStep = 0.5f;  // units between the places that are looked at

// How far round the finger plots are reached, in units.
struct Reach {
  float least = 0.25f, most = 1;
  float perSpeed = 0.15f;   // for each pixel in a millisecond
  float slowDistance = 50;  // pixels in a frame that aren't fast yet
};

Reach ReachNow() {
  Reach reach;
  // The server gives them as the diameter of the tool.
  const std::vector<float>& set = GameManager::productModule().plantSliderConfig;
  if (set.size() >= 4) reach = {set[0] / 2, set[1] / 2, set[2] / 2, set[3]};
  if (Run::Get<Situation>().IsInGuide()) reach.least = reach.most;
  return reach;
}

}  // namespace

void FieldDrag::Begin(Kind kind, std::string_view sprite, Vec2 from, Object* home, const Object* window) {
  if (icon_) return;
  home_ = home;
  kind_ = kind;
  pointer_ = from;
  window_ = window;
  hasWorked_ = false;
  left_ = INT_MAX;
  inside_.clear();
  icon_ = Box::Create("FieldDrag", &GameManager::UIModule().GetUIParent(), Vec2(kIconSize))->object;
  icon_->Add<Image>()->sprite = sprite;
  Box::Of(icon_)->MoveTo(Run::Get<PlayerControlsMouse>().Position());
  cameraHold_ += Run::Get<TheCamera>().SetCameraStatic();
  // The tapped plot showed what the window is for. From now on all plots are alike.
  Run::Get<BuildManager>().ReleaseClickSoil();
}

void FieldDrag::Move(std::span<const Vec2> way, float seconds) {
  if (!icon_) return;
  Box::Of(icon_)->MoveTo(way.back());
  if (Vec3 under; PlayerControlsMouse::RaycastFloor(way.back(), under))
    icon_->SetLocalScale(TheCamera::SizeFrom(Run::Get<Stage>().MainCamera()->ToWindow(under).z));
  float moved = 0;
  Vec2 last = pointer_;
  for (const Vec2 point : way) moved += glm::distance(point, std::exchange(last, point));
  const Reach reach = ReachNow();
  const float speed = moved / std::max(seconds * 1000, 1.f);
  const float now =
      moved <= reach.slowDistance ? reach.least : std::clamp(reach.perSpeed * speed, reach.least, reach.most);

  for (const Vec2 point : way) {
    const Vec2 from = pointer_;
    Vec3 start, end, place;
    if (!PlayerControlsMouse::RaycastFloor(from, start) || !PlayerControlsMouse::RaycastFloor(point, end))
      continue;
    const int steps = static_cast<int>(glm::distance(start, end) / kStep) + 1;
    for (int i = 1; i <= steps; ++i) {
      pointer_ = glm::mix(from, point, float(i) / float(steps));
      if (window_ && Box::Of(window_)->Contains(pointer_)) continue;
      window_ = nullptr;
      if (FindPlace(pointer_, place)) Touch(place, now);
    }
  }
}

bool FieldDrag::FindPlace(Vec2 pointer, Vec3& place) const {
  if (!PlayerControlsMouse::RaycastFloor(pointer, place)) return false;
  // A basket is swept over the ears, behind whose tips lies the next plot.
  constexpr float kAmongEars = 0.7f;
  const Vec3 ray = Run::Get<Stage>().MainCamera()->RayThrough(pointer).direction;
  if (kind_ == Kind::Harvest) place += ray * (kAmongEars / ray.y);
  return true;
}

void FieldDrag::Touch(Vec3 place, float reach) {
  const Vec3 around(reach, 0, reach);
  const std::vector<Ref<Object>> before = std::exchange(inside_, {});
  std::vector<Ref<Soil>> reached;
  for (const IVec3 cell : CellRect{GridUtil::GetCellIndexFromWorldPosition(place - around),
                                   GridUtil::GetCellIndexFromWorldPosition(place + around)}) {
    const Object* unit = GameManager::UserResourceManager().GetConstructionAsset(cell);
    Soil* soil = unit ? unit->Get<Soil>() : nullptr;
    if (!soil) continue;
    inside_.emplace_back(soil->object);
    if (std::ranges::count(before, soil->object, &Ref<Object>::Get) == 0) reached.emplace_back(soil);
  }
  for (const Ref<Soil>& soil : reached) {
    // A plot may have opened a window, which ends the drag.
    if (soil && IsActive()) Work(*soil);
  }
}

void FieldDrag::Work(Soil& soil) {
  auto& fields = Run::Get<BuildManager>();
  const bool wasSown = soil.plant;
  if (kind_ == Kind::Planting)
    fields.OnHoldPlant(soil);
  else
    fields.OnHoldHarvest(soil, true);
  const bool isDone = bool(soil.plant) != wasSown;
  hasWorked_ |= isDone;
  if (isDone && --left_ == 0) return End();
  if (IsActive()) return;
  // A plot that opened a window came after the end that this brought.
  fields.OnMouseReleasePlant();
  fields.OnMouseReleaseHarvest();
}

bool FieldDrag::Drop() {
  if (!IsActive()) return false;
  End();
  return hasWorked_;
}

void FieldDrag::End() {
  if (!icon_) return;
  cameraHold_.End();
  auto& fields = Run::Get<BuildManager>();
  fields.OnMouseReleasePlant();
  fields.OnMouseReleaseHarvest();
  Object* icon = std::exchange(icon_, nullptr).Get();
  if (!home_) return icon->Destroy();
  const TweenOptions end{.ease = Ease::InOutSine, .onComplete = [icon] { icon->Destroy(); }};
  // After work its window closes: there is no way back over the fields.
  if (hasWorked_) return void(Tween::To<&Group::alpha>(icon->Add<Group>(), 0, kHome, end));
  Tween::Scale(icon, 0.7f, kHome);
  Tween::Move(icon, icon->Parent()->ToLocal({Box::Of(home_)->OnScreen().Center(), 0}), kHome, end);
}

}  // namespace game
