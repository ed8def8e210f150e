/*
 * Feeds the stage's pictures with small extras. While enabled, an accent stands in the stage's
 * list; for each picture the stage empties the world's lists and calls Show, which appends a copy
 * and places that, so the accent's own lamp, line or mark stays as it was set.
 */
#include "engine/stage/Accent.h"

#include <algorithm>

#include "engine/core/Run.h"
#include "engine/stage/Stage.h"

namespace engine {

void Accent::OnEnable() { Run::Get<Stage>().accents_.push_back(this); }

void Accent::OnDisable() {
  Stage* stage = Run::Find<Stage>();
  if (!stage) return;
  // The search ends at the accent: a whole island that is stored away has thousands.
  const auto found = std::ranges::find(stage->accents_, this);
  if (found != stage->accents_.end()) stage->accents_.erase(found);
}

void Lantern::Show(RenderWorld& world) const {
  world.lamps.push_back(lamp);
  world.lamps.back().position = object->Position();
}

void Ribbon::Show(RenderWorld& world) const {
  world.lines.push_back(line);
  if (!isLocal) return;
  for (Vec3& point : world.lines.back().points) point = object->ToWorld(point);
}

void Footprint::Show(RenderWorld& world) const {
  const Vec3 forward = object->Forward();
  world.marks.push_back(mark);
  world.marks.back().center = {object->Position().x, mark.center.y, object->Position().z};
  // Degrees from the z axis towards x: a forward of (0, 0, 1) gives 0, (1, 0, 0) gives 90.
  world.marks.back().turn = glm::degrees(std::atan2(forward.x, forward.z));
}

}  // namespace engine
