/*
 * Lets a stroke over empty plots sow crop_ without the planting window while the offer lasts. A
 * press near an empty plot stops the countdown, holds the camera and sets isOpen_. Once the finger
 * leaves its place, IsMeant settles whether a planting drag begins or the map gets the finger.
 * Rest starts the countdown again when the touch is over or turns out not to be meant.
 */
#include "game/production/fields/SowAgain.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/GridUtil.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr float kBeside = GridUtil::kCellSize;  // so far from a plot a hand that aims at it comes down

bool IsEmptyPlot(IVec3 cell) {
  const Object* unit = GameManager::UserResourceManager().GetConstructionAsset(cell);
  const auto* plot = unit ? unit->Get<Soil>() : nullptr;
  return plot && !plot->plant;
}

bool IsNearEmptyPlot(Vec2 windowPoint) {
  constexpr Vec3 kAround(kBeside, 0, kBeside);
  Vec3 place;
  if (!PlayerControlsMouse::RaycastFloor(windowPoint, place)) return false;
  // Looks to all sides, as nobody knows at the press where the finger will go. LeadsOverEmptyPlot
  // is stricter and follows the one direction taken.
  for (const IVec3 cell : CellRect{GridUtil::GetCellIndexFromWorldPosition(place - kAround),
                                   GridUtil::GetCellIndexFromWorldPosition(place + kAround)})
    if (IsEmptyPlot(cell)) return true;
  return false;
}

bool LeadsOverEmptyPlot(Vec2 press, Vec2 now) {
  constexpr float kStep = 0.5f;  // units
  Vec3 from, to;
  if (!PlayerControlsMouse::RaycastFloor(press, from) || !PlayerControlsMouse::RaycastFloor(now, to))
    return false;
  // A way of no length has no direction, so the two places must differ. IsMeant is asked only
  // after the finger has left its place.
  const Vec3 way = glm::normalize(to - from);
  // Only the direction of the finger counts, not how far it has come: the line is probed every
  // half unit from the press itself up to kBeside.
  for (float gone = 0; gone <= kBeside; gone += kStep)
    if (IsEmptyPlot(GridUtil::GetCellIndexFromWorldPosition(from + way * gone))) return true;
  return false;
}

}  // namespace

void SowAgain::Offer(int crop) {
  if (crop == 0 || GameManager::GuideModule().IsInGuide()) return;
  // One offer serves all harvests: a later one replaces the crop and starts the time afresh.
  auto* offer = Run::Get<World>().FindByType<SowAgain>();
  if (!offer) offer = Object::Create("SowAgain")->Add<SowAgain>();
  offer->crop_ = crop;
  offer->Rest();
}

void SowAgain::Rest() {
  constexpr float kSeconds = 20;  // to see what the harvest has brought, and to come back to the fields
  // Without this an earlier countdown would still destroy the object. An offer at 0 s that rests
  // again at 15 s lasts until 35 s, not 20 s.
  CancelInvokes();
  Invoke(kSeconds, [this] { object->Destroy(); });
}

void SowAgain::Update() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  if (pointer.WasPressed() && pointer.MayDragIsland() && IsNearEmptyPlot(pointer.PressPosition())) {
    CancelInvokes();
    cameraHold_ += Run::Get<TheCamera>().SetCameraStatic();
    isOpen_ = true;
  }
  if (isOpen_ && !pointer.IsInPlace()) {
    // Cleared at once, so that each press is settled a single time.
    isOpen_ = false;
    if (IsMeant()) {
      Run::Get<BuildManager>().plantingUnitId = crop_;
      drag_.Begin(FieldDrag::Kind::Planting, ItemArt::GetItemSprite(crop_), pointer.PressPosition());
    } else {
      Rest();
    }
    // Comes after Begin, because the drag keeps the camera still itself until its end; there is no
    // gap in which the map could move.
    cameraHold_.End();
  }
  drag_.Move(pointer.Way(), Run::Get<Clock>().FrameTime());
  if (pointer.IsHeld() && !PlayerControlsMouse::IsDoubleTouch()) return;
  // Idle frames must stop here: if they reached Rest, the countdown would start over in each of
  // them and never run out.
  if (!isOpen_ && !drag_.IsActive()) return;
  isOpen_ = false;
  drag_.Drop();
  cameraHold_.End();
  Rest();
}

// Whoever holds a plot moves it.
bool SowAgain::IsMeant() const {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  return GameManager::UIModule().IfInMainScene() && Run::Get<OpenThings>().IsEmpty() &&
         LeadsOverEmptyPlot(pointer.PressPosition(), pointer.Position()) &&
         GameManager::PlayerData().CheckItemsIsEnough(ItemInfo::GetItemCostList(crop_));
}

}  // namespace game
