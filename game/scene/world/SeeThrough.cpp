#include "game/scene/world/SeeThrough.h"

#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelView.h"
#include "game/scene/world/Fading.h"

namespace game {

void SeeThrough::Reveal(const Object& hidden) {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const auto* own = hidden.Get<ModelView>();
  if (!camera || !own) return End();
  const Vec3 eye = camera->GetEye().position;
  const Bounds& size = own->Size();
  std::vector<Ref<ModelView>> views;
  std::vector<RayHit> hits;
  // The middle of the hidden thing, and the corners of its foot.
  for (const Vec2 corner : {Vec2(0.5f), Vec2(0), Vec2(1, 0), Vec2(0, 1), Vec2(1)}) {
    const Vec3 place = hidden.ToWorld({glm::mix(size.min.x, size.max.x, corner.x), size.Center().y,
                                       glm::mix(size.min.z, size.max.z, corner.y)});
    const float distance = glm::distance(eye, place);
    Run::Get<Physics>().CastAll({eye, (place - eye) / distance}, hits, {.farthest = distance});
    for (const RayHit& hit : hits) {
      auto* view = hit.collider->object->Get<ModelView>();
      if (view && view != own && std::ranges::find(views, view, &Ref<ModelView>::Get) == views.end())
        views.emplace_back(view);
    }
  }
  Fade(std::move(views));
}

void SeeThrough::Fade(std::vector<Ref<ModelView>> views) {
  const auto holds = [](const auto& all, const Ref<ModelView>& one) {
    return std::ranges::find(all, one.Get(), &Ref<ModelView>::Get) != all.end();
  };
  for (const Ref<ModelView>& view : faded_)
    if (view && !holds(views, view)) FadeTo(*view, 1);
  for (const Ref<ModelView>& view : views)
    if (!holds(faded_, view)) FadeTo(*view, 0.35f);
  faded_ = std::move(views);
}

}  // namespace game
