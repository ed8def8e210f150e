#include "game/art/land/HomeLand.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/noise.hpp>

#include "engine/core/Run.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelLibrary.h"
#include "game/art/kit/Dice.h"
#include "game/art/kit/MeshBuilder.h"
#include "game/art/land/Gulls.h"
#include "game/art/land/Meadow.h"

namespace game {
namespace {

// Units
constexpr float Beach = 9;      // between dry land and the water
constexpr float DeepSea = 16;   // from the coast on the water looks the same everywhere
constexpr float Surround = 34;  // sea with things in it

Rect Around(const Rect& rect, float by) {
  return {rect.x - by, rect.y - by, rect.width + 2 * by, rect.height + 2 * by};
}

// Neighbours of the same height, or width, as one.
std::vector<Rect> Joined(std::vector<Rect> rects, bool alongX) {
  auto at = [&](const Rect& r) {
    return alongX ? std::array{r.y, r.height, r.x} : std::array{r.x, r.width, r.y};
  };
  std::ranges::sort(rects, {}, at);
  std::vector<Rect> joined;
  for (const Rect& rect : rects) {
    Rect* last = joined.empty() ? nullptr : &joined.back();
    if (last && alongX && last->y == rect.y && last->height == rect.height && last->Right() == rect.x)
      last->width += rect.width;
    else if (last && !alongX && last->x == rect.x && last->width == rect.width && last->Top() == rect.y)
      last->height += rect.height;
    else
      joined.push_back(rect);
  }
  return joined;
}

// How much further out the coast is here than elsewhere.
float Winding(Vec2 place) { return 2.6f * glm::simplex(place * 0.035f) + glm::simplex(place * 0.11f + 7.f); }

}  // namespace

std::shared_ptr<Terrain> MakeGround(const Rect& area) {
  using namespace palette;
  return std::make_shared<Terrain>(area, GroundColors{Grass, SunnyGrass, Path, SunnyPath, Sand, SunnySand,
                                                      Soil, ShoreWater, Water, DeepWater});
}

Rect HomeLand::Extent() const {
  Vec2 low(1e9f), high(-1e9f);
  for (const Rect& rect : dry_)
    low = glm::min(low, Vec2(rect.x, rect.y)), high = glm::max(high, Vec2(rect.Right(), rect.Top()));
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void HomeLand::Raise(Terrain& ground) const {
  std::vector<Terrain::Shape> blocks;
  for (const Rect& rect : Joined(Joined(dry_, true), false))
    blocks.push_back(Terrain::Box(Around(rect, Beach), Beach));
  ground.Paint(Terrain::Land, {Around(Extent(), Beach + DeepSea), [&](Vec2 place) {
                                 float depth = -1e9f;
                                 for (const Terrain::Shape& block : blocks)
                                   depth = std::max(depth, block.depth(place));
                                 return depth + Winding(place);
                               }});
  // Small islands off the coast.
  const Rect extent = Extent();
  Dice dice("islets");
  for (int i = 0; i < 5; i++) {
    const float angle = 6.2832f * (float(i) + dice.Around(0.25f)) / 5;
    const Vec2 out(std::cos(angle), std::sin(angle));
    const Vec2 middle = extent.Center() + out * (extent.Size() * 0.62f + Beach + dice.Between(8, 15));
    ground.Paint(Terrain::Land, Terrain::Disc(middle, dice.Between(2.5f, 4.5f)));
  }
}

void HomeLand::Dress(Terrain& ground) {
  RenderWorld& world = Run::Get<Stage>().world;
  const Rect extent = Extent(), all = Around(extent, Surround);
  auto isDry = [&](Vec2 place) {
    return std::any_of(dry_.begin(), dry_.end(),
                       [&](const Rect& rect) { return Around(rect, 1).Contains(place); });
  };
  for (float x = all.x; x < all.Right(); x += UnitsPerCell) {
    for (float z = all.y; z < all.Top(); z += UnitsPerCell) {
      Dice dice(fmt::format("coast {} {}", x, z));
      const Vec2 place = Vec2(x, z) + Vec2(dice.Between(0, 2), dice.Between(0, 2));
      if (isDry(place)) continue;
      const float inland = ground.Depth(Terrain::Land, place);
      // Woods stand behind the farm, where they hide nothing.
      const bool behind = place.y > extent.Top() || place.x < extent.x;
      std::string_view what;
      float height = ground.HeightAt(place);
      if (inland > 5) {
        if (behind && dice.Chance(0.34f))
          what = dice.Chance(0.45f) ? "pine" : "tree";
        else if (dice.Chance(0.07f))
          what = dice.Chance(0.5f) ? "bush" : "flower_bush";
      } else if (inland > 1.2f) {
        if (dice.Chance(0.045f))
          what = "palm";
        else if (dice.Chance(0.04f))
          what = "rock";
      } else if (inland > -6 && inland < -1 && dice.Chance(0.02f)) {
        what = "rock";
        height = Terrain::kSeaLevel - 0.25f;
      }
      if (what.empty()) continue;
      Mat4 transform = glm::translate(Mat4(1), Vec3(place.x, height, place.y));
      transform = glm::rotate(transform, dice.Between(0, 6.283f), {0, 1, 0});
      transform = glm::scale(transform, Vec3(dice.Between(0.85f, 1.15f)));
      const auto parts = Run::Get<ModelLibrary>().Get(what, dice.Below(4)).AddTo(world, transform);
      dressing_.insert(dressing_.end(), parts.begin(), parts.end());
    }
  }
}

void HomeLand::OnEnable() {
  if (dry_.empty()) return;
  const std::shared_ptr<Terrain> ground = MakeGround(Around(Extent(), Surround));
  Raise(*ground);
  RenderWorld& world = Run::Get<Stage>().world;
  world.terrain = ground;
  Dress(*ground);
  const Rect extent = Extent();
  if (!object->Get<Gulls>()) object->Add<Gulls>(extent);
  Run::Get<Meadow>().Sow(world,
                         {extent.x / UnitsPerCell, extent.y / UnitsPerCell, extent.width / UnitsPerCell,
                          extent.height / UnitsPerCell},
                         [ground](Vec2 place) {
                           const Vec2 at = place * UnitsPerCell;
                           return std::min(ground->Depth(Terrain::Land, at) - 5,
                                           -ground->Depth(Terrain::Path, at)) /
                                  UnitsPerCell;
                         });
}

void HomeLand::OnDisable() {
  Stage* stage = Run::Find<Stage>();
  if (!stage) return;
  for (auto part : dressing_) stage->world.Remove(part);
  dressing_.clear();
  if (Meadow* meadow = Run::Find<Meadow>()) meadow->Clear();
  stage->world.terrain = nullptr;
}

}  // namespace game
