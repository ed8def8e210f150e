#include "game/scene/world/SeeThrough.h"

#include <map>
#include <optional>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/stage/Camera.h"
#include "engine/stage/MeetShape.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelView.h"
#include "game/map/Placement.h"
#include "game/scene/world/Craftable.h"
#include "game/scene/world/Fading.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"

namespace game {
namespace {

// Fields are too low to hide anything.
bool CanHide(const Object& thing) { return !thing.Get<Soil>() && !thing.Get<Plant>(); }

constexpr float kRim = 0.4f;

// The middle of a thing, and the corners around it.
constexpr std::array kParts{Vec3(0), Vec3(-1, 0, -1), Vec3(1, 0, -1), Vec3(-1, 0, 1), Vec3(1, 0, 1)};

// What the look from there to a place meets, but for what is right at the place.
std::vector<const Collider*> Met(Vec3 eye, Vec3 place) {
  std::vector<RayHit> hits;
  std::vector<const Collider*> met;
  const float distance = glm::distance(eye, place);
  const Ray look{eye, (place - eye) / distance};
  Run::Get<Physics>().CastAll(look, hits, {.farthest = distance - kRim});
  for (const RayHit& hit : hits) {
    const float shape = MeetShape(*hit.collider->object, look);
    if (shape >= 0 && shape < distance - kRim) met.push_back(hit.collider);
  }
  return met;
}

// Where the usual view of that thing is from, as the view is turned now.
std::optional<Vec3> UsualEye(const Object& thing) {
  constexpr float kDistance = 38;
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return {};
  return thing.Position() - camera->GetEye().rotation * Vec3(0, 0, kDistance);
}

std::set<ModelView*> Before(const Object& hidden, Vec3 eye) {
  std::set<ModelView*> views;
  const auto* own = hidden.Get<ModelView>();
  if (!own) return views;
  const Bounds& size = own->Size();
  const auto add = [&](const Collider& body) {
    auto* view = body.object->Get<ModelView>();
    if (view && view != own && CanHide(*view->object)) views.insert(view);
  };
  // Rays that begin inside a thing, or right beside it, don't find it.
  constexpr float kClose = 0.7f;
  for (const Collider* body : Run::Get<Physics>().Touching(Volume::Ball(eye, kClose))) add(*body);
  // Neighbours touch, eaves reach over, and a scarecrow is mostly gaps: what leaves most of the thing in
  // sight hides nothing.
  constexpr int kMost = 3;
  const Vec3 reach = glm::max(size.Size() / 2.f - kRim, Vec3(0));
  std::map<const Object*, int> places;  // that a thing hides
  for (const Vec3 part : kParts)
    for (const Collider* body : Met(eye, hidden.ToWorld(size.Center() + part * reach)))
      if (++places[body->object] == kMost) add(*body);
  return views;
}

bool TakesCellsOf(const Object& held, const Object& thing) {
  const auto *one = held.Get<Craftable>(), *other = thing.Get<Craftable>();
  if (!one || !other) return false;
  const CellRect taken = Placement::GetCells(other->unitId, other->Cell(), other->Dir());
  for (const IVec3 cell : Placement::GetCells(one->unitId, one->Cell(), one->Dir()))
    if (taken.Contains(cell)) return true;
  return false;
}

}  // namespace

void SeeThrough::Reveal(std::span<const Object* const> hidden) {
  constexpr double kLinger = 0.3;
  constexpr float kGlass = 0.35f, kInTheWay = 0.75f;
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return End();
  for (const Object* thing : hidden)
    for (ModelView* view : Before(*thing, camera->GetEye().position))
      Fade(*view, TakesCellsOf(*thing, *view->object) ? kInTheWay : kGlass);
  const double now = Run::Get<Clock>().UnscaledTime();
  std::erase_if(faded_, [now](const Faded& each) {
    const bool isOver = !each.view || now - each.hidAt > kLinger;
    if (isOver && each.view) FadeTo(*each.view, 1);
    return isOver;
  });
}

void SeeThrough::Fade(ModelView& view, float alpha) {
  auto known = std::ranges::find(faded_, &view, [](const Faded& each) { return each.view.Get(); });
  if (known == faded_.end()) known = faded_.insert(known, {.view = &view});
  if (std::exchange(known->alpha, alpha) != alpha) FadeTo(view, alpha);
  known->hidAt = Run::Get<Clock>().UnscaledTime();
}

void SeeThrough::End() {
  for (const Faded& each : std::exchange(faded_, {}))
    if (each.view) FadeTo(*each.view, 1);
}

bool SeeThrough::IsGlass(const Object& thing) {
  const auto* view = thing.Get<ModelView>();
  return view && view->GetLook().tint.a < 0.5f;
}

size_t SeeThrough::CountBefore(const Object& hidden) {
  const std::optional<Vec3> eye = UsualEye(hidden);
  return eye ? Before(hidden, *eye).size() : 0;
}

bool SeeThrough::IsInTheOpen(const Object& thing) {
  constexpr float kBeside = 0.5f;
  const std::optional<Vec3> eye = UsualEye(thing);
  const auto* own = thing.Get<ModelView>();
  if (!eye || !own) return true;
  const Vec3 reach = own->Size().Size() / 2.f + kBeside;
  return std::ranges::none_of(kParts, [&](Vec3 part) {
    return std::ranges::any_of(Met(*eye, thing.ToWorld(own->Size().Center() + part * reach)),
                               [own](const Collider* body) {
                                 const auto* view = body->object->Get<ModelView>();
                                 return view && view != own && CanHide(*view->object);
                               });
  });
}

}  // namespace game
