/*
 * Answers questions about a whole branch by walking up its parents, while Mask and Blocker judge a
 * point by their own box.
 */
#include "engine/ui/Group.h"

#include "engine/render/Painter.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(Group)
WIDGET(Mask)
WIDGET(Blocker)

Visual::Hit Group::Test(Vec2) const { return takesTouches ? Hit::Through : Hit::Missed; }

bool IsFaded(const Object& object) {
  const Group* group = object.GetExact<Group>();
  // One group at zero is enough, at whatever height above; alphas aren't multiplied.
  return (group && group->alpha <= 0) || (object.Parent() && IsFaded(*object.Parent()));
}

bool TakesTouches(const Object& thing) {
  if (!thing.Active()) return false;
  for (const Object* above = &thing; above; above = above->Parent()) {
    const Group* group = above->GetExact<Group>();
    if (group && group->Enabled() && !group->takesTouches) return false;
  }
  return true;
}

void Mask::Paint(Painter& painter) { painter.Clip(GetBox().Local(), radius); }
// Inside it reports Through and outside Missed, so a mask itself never catches a touch.
Visual::Hit Mask::Test(Vec2 point) const {
  return GetBox().Local().Contains(point) ? Hit::Through : Hit::Missed;
}

Visual::Hit Blocker::Test(Vec2 point) const {
  return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
}

}  // namespace engine
