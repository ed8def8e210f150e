/*
 * Turns things on the screen into window points for the hand to fly along. Over the fields, the
 * path begins at the carried icon and goes on through the soils, which the main camera projects
 * from the world. In the dialogs, GetLocals looks up a list of names and gives the middles of
 * those it finds. The points are taken at the moment of the call, so they no longer fit once the
 * window or the camera has moved.
 */
#include "game/tasks/tutorial/FlyAnimation.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/FindShown.h"
#include "game/production/fields/HarvestDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// What the hand carries over the fields. Null while its window isn't open.
const Object* Carried(bool isCollect) {
  const UIModule& ui = GameManager::UIModule();
  if (isCollect) {
    const auto* basket = ui.FindFrame<HarvestDialog>();
    return basket ? basket->collectButton->object : nullptr;
  }
  const auto* seeds = ui.FindFrame<PlantPanel>();
  if (!seeds) return nullptr;
  const auto shown = seeds->object->GetAllInChildren<PlantButton>();
  const auto wheat = std::ranges::find(shown, kWheat, &PlantButton::ItemId);
  // An open panel isn't enough: without a wheat button in it nothing is carried, and there is no
  // path.
  return wheat == shown.end() ? nullptr : (*wheat)->object;
}

}  // namespace

void FlyAnimation::StopAnim() {
  if (!buttonCopy) return;
  // The tweens end first, so that none goes on moving an object that is being destroyed.
  Tween::KillAll(buttonCopy.Get());
  buttonCopy->Destroy();
}

std::vector<Vec2> FlyAnimation::GetLocals(std::initializer_list<std::string_view> names) {
  std::vector<Vec2> points;
  for (const std::string_view name : names) {
    // Names that can't be found leave no gap: with the second of three slots hidden, the path has
    // two points, in the order of the names.
    if (const Box* box = Box::Of(FindShown(name))) points.push_back(box->OnScreen().Center());
  }
  return points;
}

std::vector<Vec2> FlyAnimation::GetCollectPath(bool isCollect) {
  const Object* carried = Carried(isCollect);
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!carried || !camera) return {};
  // The icon is already in window coordinates, unlike the soils. With no soil in the list the path
  // is this one point and not empty.
  std::vector<Vec2> points{Box::Of(carried)->OnScreen().Center()};
  for (const Soil* soil : GameManager::GuideModule().GetSoilList(isCollect))
    points.push_back(Vec2(camera->ToWindow(soil->object->Position())));
  return points;
}

std::vector<Vec2> FlyAnimation::GetCowPath() {
  return GetLocals({"ProductDialog/products/0", "ProductDialog/waitSlots/0"});
}
std::vector<Vec2> FlyAnimation::GetCowSlidePath() {
  return GetLocals({"ProductDialog/harvest/0", "ProductDialog/harvest/1", "ProductDialog/harvest/2"});
}
std::vector<Vec2> FlyAnimation::GetCulturePath() {
  return GetLocals(
      {"AnimalDialog/products/0", "AnimalDialog/slots/0", "AnimalDialog/slots/1", "AnimalDialog/slots/2"});
}
std::vector<Vec2> FlyAnimation::GetCultureSlidePath() {
  // These are the images in the slots and not the slots themselves, so a slot that shows no
  // product adds no point.
  return GetLocals({"AnimalDialog/slots/0/productImage", "AnimalDialog/slots/1/productImage",
                    "AnimalDialog/slots/2/productImage"});
}
std::vector<Vec2> FlyAnimation::GetMushroom1Path() {
  return GetLocals({"MushRoomMainGameDialog/Slot1", "MushRoomMainGameDialog/Slot9"});
}
std::vector<Vec2> FlyAnimation::GetMushroom2Path() {
  // The order is that of the flight and not of the slot numbers.
  return GetLocals({"MushRoomMainGameDialog/Slot18", "MushRoomMainGameDialog/Slot10",
                    "MushRoomMainGameDialog/Slot19", "MushRoomMainGameDialog/Slot20"});
}
std::vector<Vec2> FlyAnimation::GetMushroom3Path() {
  return GetLocals({"MushRoomMainGameDialog/Slot21", "MushRoomMainGameDialog/Slot27"});
}

}  // namespace game
