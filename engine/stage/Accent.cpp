#include "engine/stage/Accent.h"

#include "engine/core/Run.h"
#include "engine/stage/Stage.h"

namespace engine {

void Accent::OnEnable() { Run::Get<Stage>().accents_.push_back(this); }

void Accent::OnDisable() {
  if (Stage* stage = Run::Find<Stage>()) std::erase(stage->accents_, this);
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
  world.marks.back().turn = glm::degrees(std::atan2(forward.x, forward.z));
}

}  // namespace engine
