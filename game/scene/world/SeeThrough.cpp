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
#include "game/map/UserResourceManager.h"
#include "game/scene/world/Craftable.h"
#include "game/scene/world/Fading.h"
#include "game/scene/world/Placing.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr float kRim = 0.4f;
// A red roof over a lawn would be mud. So the more it is seen through, the less it keeps of its own colour.
// Over snow it keeps that, or a tree would look like a puddle.
Color Pane(float alpha) {
  return Color::Hex(0xDDF1FF, (1 - alpha) * (1 - 0.8f * Run::Get<Stage>().ambience.snow));
}

// The middle of a thing, and the corners around it.
constexpr std::array kParts{Vec3(0), Vec3(-1, 0, -1), Vec3(1, 0, -1), Vec3(-1, 0, 1), Vec3(1, 0, 1)};

// The look of that body, if it can hide the other thing. Fields are too low to hide anything.
ModelView* Hider(const Collider& body, const ModelView* other) {
  auto* view = body.object->Get<ModelView>();
  return view == other || body.object->Get<Soil>() || body.object->Get<Plant>() ? nullptr : view;
}

// What stands between the eye and that place in the thing, which needn't be there yet.
std::vector<ModelView*> Met(Vec3 eye, Vec3 place, const ModelView* hidden = nullptr) {
  std::vector<RayHit> hits;
  std::vector<ModelView*> met;
  const float distance = glm::distance(eye, place);
  const Ray look{eye, (place - eye) / distance};
  Run::Get<Physics>().CastAll(look, hits, {.farthest = distance - kRim});
  for (const RayHit& hit : hits) {
    ModelView* hider = Hider(*hit.collider, hidden);
    const float shape = hider ? MeetShape(*hider->object, look) : -1;
    if (shape >= 0 && shape < distance - kRim) met.push_back(hider);
  }
  return met;
}

// A place in the thing, so far from its middle.
Vec3 PlaceIn(const ModelView& thing, Vec3 fromMiddle) {
  return thing.object->ToWorld(thing.Size().Center() + fromMiddle);
}

// From its middle to its corners, but for the very rim.
Vec3 ReachOf(const Bounds& size) { return glm::max(size.Size() / 2.f - kRim, Vec3(0)); }

// Where the usual view of something that stands there is from, as the view is turned now.
std::optional<Vec3> UsualEye(Vec3 position) {
  constexpr float kDistance = 38;
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return {};
  return position - camera->GetEye().rotation * Vec3(0, 0, kDistance);
}

std::set<ModelView*> Before(const Object& hidden, Vec3 eye) {
  std::set<ModelView*> views;
  const auto* own = hidden.Get<ModelView>();
  if (!own) return views;
  // What is right before the eye fills much of the picture, even where no ray meets it.
  constexpr float kClose = 6.5f;
  for (const Collider* body : Run::Get<Physics>().Touching(Volume::Ball(eye, kClose)))
    if (ModelView* hider = Hider(*body, own)) views.insert(hider);
  // Neighbours touch, eaves reach over, and a scarecrow is mostly gaps: what leaves most of the thing in
  // sight hides nothing. What is being placed has to be seen to its corners: the player judges its room.
  const int enough = hidden.Get<Placing>() ? 1 : 3;
  const Vec3 reach = ReachOf(own->Size());
  std::map<const ModelView*, int> places;  // that a thing hides
  for (const Vec3 part : kParts)
    for (ModelView* hider : Met(eye, PlaceIn(*own, part * reach), own))
      if (++places[hider] == enough) views.insert(hider);
  return views;
}

}  // namespace

void SeeThrough::Reveal(std::span<const Object* const> hidden) {
  constexpr double kLinger = 0.3, kBetweenLooks = 0.05;
  constexpr float kGlass = 0.28f, kInTheWay = 0.75f;
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return End();
  const double now = Run::Get<Clock>().UnscaledTime();
  if (now < nextLook_) return;
  nextLook_ = now + kBetweenLooks;
  for (const Object* thing : hidden) {
    const std::set<ModelView*> hiders = Before(*thing, camera->GetEye().position);
    const auto* unit = hiders.empty() ? nullptr : thing->Get<Craftable>();
    const std::vector<Object*> inTheWay =
        unit ? GameManager::UserResourceManager().InTheWayOf(*unit) : std::vector<Object*>();
    for (ModelView* view : hiders)
      Fade(*view, std::ranges::count(inTheWay, view->object) > 0 ? kInTheWay : kGlass);
  }
  std::erase_if(faded_, [now](const Faded& each) {
    const bool isOver = !each.view || now - each.hidAt > kLinger;
    if (isOver && each.view) FadeTo(*each.view, 1);
    return isOver;
  });
}

void SeeThrough::Fade(ModelView& view, float alpha) {
  auto known = std::ranges::find(faded_, &view, [](const Faded& each) { return each.view.Get(); });
  if (known == faded_.end()) known = faded_.insert(known, {.view = &view});
  if (std::exchange(known->alpha, alpha) != alpha) FadeTo(view, alpha, Pane(alpha));
  known->hidAt = Run::Get<Clock>().UnscaledTime();
}

void SeeThrough::End() {
  nextLook_ = 0;
  for (const Faded& each : std::exchange(faded_, {}))
    if (each.view) FadeTo(*each.view, 1);
}

bool SeeThrough::IsGlass(const Object& thing) {
  const auto* view = thing.Get<ModelView>();
  return view && view->GetLook().tint.a < 0.5f;
}

size_t SeeThrough::CountBefore(const Object& hidden) {
  const std::optional<Vec3> eye = UsualEye(hidden.Position());
  return eye ? Before(hidden, *eye).size() : 0;
}

bool SeeThrough::IsInTheOpen(const Object& thing) {
  constexpr float kBeside = 0.5f;
  const std::optional<Vec3> eye = UsualEye(thing.Position());
  const auto* own = thing.Get<ModelView>();
  if (!eye || !own) return true;
  const Vec3 reach = own->Size().Size() / 2.f + kBeside;
  return std::ranges::all_of(kParts,
                             [&](Vec3 part) { return Met(*eye, PlaceIn(*own, part * reach), own).empty(); });
}

float SeeThrough::HiddenPart(const Bounds& thing, Vec3 position) {
  const std::optional<Vec3> eye = UsualEye(position);
  if (!eye) return 0;
  // Whatever stands before a wall stands before its foot first, but for the crowns of trees.
  constexpr std::array kHeights{-1.f, 0.f};
  constexpr std::array kSides{-1.f, -1 / 3.f, 1 / 3.f, 1.f};
  const Vec3 middle = position + thing.Center(), reach = thing.Size() / 2.f;
  int hidden = 0;
  for (const float y : kHeights)
    for (const float x : kSides)
      for (const float z : kSides) hidden += !Met(*eye, middle + Vec3(x, y, z) * reach).empty();
  return float(hidden) / float(kHeights.size() * kSides.size() * kSides.size());
}

bool SeeThrough::WouldHide(const Bounds& thing, Vec3 position, const Object& building) {
  const std::optional<Vec3> eye = UsualEye(building.Position());
  const auto* view = building.Get<ModelView>();
  if (!eye || !view) return false;
  const auto isBehind = [&](Vec3 part) {
    const Vec3 way = PlaceIn(*view, part * ReachOf(view->Size())) - *eye;
    const Vec3 one = (position + thing.min - *eye) / way, other = (position + thing.max - *eye) / way;
    const Vec3 in = glm::min(one, other), out = glm::max(one, other);
    return std::max({in.x, in.y, in.z}) < std::min({out.x, out.y, out.z, 1.f});
  };
  return std::ranges::count_if(kParts, isBehind) > std::ssize(kParts) / 2;
}

}  // namespace game
