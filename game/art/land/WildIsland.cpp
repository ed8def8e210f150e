/*
 * Paints a wild island's ground around its meadows, strews its coast and takes it all away again.
 * Most of it rests on Inland, a figure in units that falls from the meadows outwards: OnEnable
 * paints land by it, Dress picks bushes, stones or nothing by it, and Furnish follows it out to
 * sea for the boat. OnEnable must hand the terrain to the Stage's world before Dress reads heights
 * from it. Dress lists what it adds in dressing_, by which OnDisable removes it.
 */
#include "game/art/land/WildIsland.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/noise.hpp>

#include "engine/core/Run.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelView.h"
#include "game/art/kit/Dice.h"
#include "game/art/kit/MeshBuilder.h"
#include "game/art/land/HomeLand.h"
#include "game/art/land/Meadow.h"
#include "game/art/land/Wanderers.h"

namespace game {
namespace {

constexpr float kShore = 6.5f;  // units from the meadows to the water, more or less
constexpr float kWaves = 1.7f;  // so much more or less
constexpr float kSoftness = 7;  // how wide the corners between meadows are
constexpr float kWayWidth = 2.3f;

// Needs at least one rectangle: none would give a width of -2e9. OnEnable returns before that when
// meadows_ is empty.
Rect Union(const std::vector<Rect>& rects) {
  Vec2 low(1e9f), high(-1e9f);
  for (const Rect& r : rects) {
    low = glm::min(low, Vec2(r.x, r.y));
    high = glm::max(high, Vec2(r.Right(), r.Top()));
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// How far inside a rectangle a place lies; negative outside.
float DepthIn(const Rect& rect, Vec2 place) {
  // `out` is the way beyond the sides, negative within. 3 beyond one side and 4 beyond the other
  // give -5; the centre of a 10 by 10 rectangle gives 5.
  const Vec2 out = glm::abs(place - rect.Center()) - rect.Size() / 2.f;
  return -glm::length(glm::max(out, 0.f)) - std::min(std::max(out.x, out.y), 0.f);
}

std::string_view WildThing(float inland, Dice& dice) {
  // No palms: they would look like those that can be cleared away.
  if (inland > 4.2f) return !dice.Chance(0.25f) ? "" : dice.Chance(0.5f) ? "bush" : "flower_bush";
  // The second throw comes only after the first has failed, so rocks get 7% of the other 88%,
  // about 6%.
  if (inland > 1.2f) return dice.Chance(0.12f) ? "pebbles" : dice.Chance(0.07f) ? "rock" : "";
  return inland > -2 && dice.Chance(0.07f) ? "rock" : "";
}

}  // namespace

// Meadows that lie side by side grow together.
float WildIsland::Inland(Vec2 place) const {
  float depth = -1e9f;
  for (const Rect& meadow : meadows_) depth = Terrain::Grown(depth, DepthIn(meadow, place), kSoftness);
  // A depth of 0, as on a meadow's edge, gives 6.5 give or take 1.7: at least 4.8, and so within
  // the range where WildThing grows bushes.
  return depth + kShore + kWaves * glm::simplex(place * 0.09f);
}

void WildIsland::OnEnable() {
  if (meadows_.empty()) return;
  const Rect extent = Union(meadows_), area = Around(extent, kSurround);
  const std::shared_ptr<Terrain> ground = MakeGround(area);
  ground->Paint(Terrain::Land, Terrain::Rough({area, [this](Vec2 place) { return Inland(place); }}));
  std::vector<Vec2> way;
  for (const Rect& meadow : meadows_) way.push_back(meadow.Center());
  if (way.size() > 1) ground->Paint(Terrain::Path, Terrain::Band(way, kWayWidth));
  RenderWorld& world = Run::Get<Stage>().world;
  world.terrain = ground;
  Dress(Around(extent, kShore + 3));
  if (object->Children().Empty()) Furnish();
  // The lambda shares ownership of the ground, so it can still be asked once world.terrain has
  // been dropped.
  Run::Get<Meadow>().Sow(world,
                         {extent.x / UnitsPerCell, extent.y / UnitsPerCell, extent.width / UnitsPerCell,
                          extent.height / UnitsPerCell},
                         [ground](Vec2 place) { return Meadow::RoomOn(*ground, place); });
}

void WildIsland::Dress(const Rect& area) {
  RenderWorld& world = Run::Get<Stage>().world;
  Dice dice("wild coast");
  for (float x = area.x; x < area.Right(); x += UnitsPerCell) {
    for (float z = area.y; z < area.Top(); z += UnitsPerCell) {
      const Vec2 place = Vec2(x, z) + Vec2(dice.Between(0, 2), dice.Between(0, 2));
      const std::string_view what = WildThing(Inland(place), dice);
      const bool isOnMeadow = std::ranges::any_of(
          meadows_, [&](const Rect& meadow) { return Around(meadow, 1).Contains(place); });
      if (what.empty() || isOnMeadow) continue;
      // The model is scaled, then turned, then moved, as the matrix added last applies first. The
      // place's y is the world's z.
      Mat4 transform = glm::translate(Mat4(1), Vec3(place.x, world.terrain->HeightAt(place), place.y));
      transform = glm::rotate(transform, dice.Between(0, 6.283f), {0, 1, 0});
      transform = glm::scale(transform, Vec3(dice.Between(0.85f, 1.15f)));
      const auto parts = Run::Get<ModelLibrary>().Get(what, dice.Below(3)).AddTo(world, transform);
      dressing_.insert(dressing_.end(), parts.begin(), parts.end());
    }
  }
}

void WildIsland::Furnish() {
  constexpr float kDraught = 4.6f;  // units from the shore
  const Vec2 middle = meadows_.front().Center();
  // Goes towards smaller z in half units, 60 at most. From the middle of a meadow 20 deep, without
  // waves or neighbours, Inland is 16.5 less the way gone past the edge and before it, so the boat
  // lies at 21.5, the first step not above -4.6.
  float away = 0;
  while (away < 60 && Inland(middle - Vec2(0, away)) > -kDraught) away += 0.5f;
  Object* boat = ModelView::Make(landing_, object);
  boat->SetPosition({middle.x, Terrain::kSeaLevel, middle.y - away});
  object->Add<Wanderers>(Wanderers::kGulls, Around(Union(meadows_), 7));
}

void WildIsland::LateUpdate() { Run::Get<Meadow>().Tend(); }

void WildIsland::OnDisable() {
  Stage* stage = Run::Find<Stage>();
  // Without meadows OnEnable has set nothing up, so a terrain found in the world isn't this
  // island's to drop.
  if (!stage || meadows_.empty()) return;
  for (auto part : dressing_) stage->world.Remove(part);
  dressing_.clear();
  if (Meadow* meadow = Run::Find<Meadow>()) meadow->Clear();
  stage->world.terrain = nullptr;
}

}  // namespace game
