/*
 * Three scene helpers that share no state. FixedPosBuild swaps two objects whenever a BuildStart
 * event arrives, BuildPlane arranges objects once per call, and DrawMapBoundLine adds its line
 * anew each time it is shown.
 */
#include "game/map/edit/SceneAids.h"

#include "engine/core/EventBus.h"
#include "engine/render/Palette.h"
#include "game/map/edit/BuildEdit.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/camera/CameraBase.h"
#include "game/scene/world/Buildable.h"

namespace game {

void FixedPosBuild::Awake() {
  subscriptions_ += Subscribe<BuildStart>([this](const BuildStart& frame) { ShowBuild(frame.isOpen); });
}

void FixedPosBuild::ShowBuild(bool isEditing) {
  // Without a Buildable on this object the real building stays in view, even during editing.
  const bool standsIn = isEditing && object->Get<Buildable>();
  if (build) build->SetActive(!standsIn);
  if (tempBuild) tempBuild->SetActive(standsIn);
}

void BuildPlane::ChangePosition() {
  constexpr float kLength = 10;
  std::vector<Object*> siblings;
  Bounds all;
  if (const Object* parent = object->Parent()) {
    for (Object* sibling : parent->Children()) {
      if (sibling->Get<BuildPlane>()) continue;
      siblings.push_back(sibling);
      all = all.With(GetBoundsRecursive(*sibling));
    }
  }
  // All siblings move by the same offset, measured over the whole group first, so they keep their
  // places relative to each other and the lowest point comes to height 0.
  for (Object* sibling : siblings)
    sibling->SetPosition(sibling->Position() - Vec3(all.Center().x, all.min.y, all.Center().z));

  // At least 1, as a single child or none would otherwise lead to a division by zero.
  const int side = std::max(object->Children().Count() / 2, 1);
  const float step = kLength / float(side), first = (kLength - step) / 2;
  int number = 0;
  for (Object* child : object->Children()) {
    // Four children give side 2, step 5 and first 2.5, so they stand at 2.5 and -2.5 both ways,
    // centred on this object.
    child->SetLocalPosition({first - step * float(number / side), 0, first - step * float(number % side)});
    child->SetLocalRotation(Quat(1, 0, 0, 0));
    ++number;
  }
}

void DrawMapBoundLine::Show(RenderWorld& world) const {
  constexpr Vec3 kOutwards(5, 0, 5);
  const Vec3 low = GridUtil::GetCellPositionFromGridCellIndex(places::kFirstLand.min) - kOutwards,
             high = GridUtil::GetCellPositionFromGridCellIndex(places::kFirstLand.max) + kOutwards;
  Line line{.width = 0.2f, .color = palette::White};
  // The first corner comes again as the fifth point, which closes the loop.
  line.points = {
      {low.x, 1, low.z}, {high.x, 1, low.z}, {high.x, 1, high.z}, {low.x, 1, high.z}, {low.x, 1, low.z}};
  world.lines.push_back(std::move(line));
}

}  // namespace game
