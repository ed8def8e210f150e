/*
 * Raises the island's ground, strews plants and rocks over it and sets up its fixtures, animals
 * and meadow. OnEnable does this once there are farmed areas, and puts the ground on the stage
 * before Furnish, which reads it from there. The ground and the fixtures outlast a disabling,
 * while the strewn things are taken out and laid again. Whatever is placed also leaves a box in a
 * list, against which rays are tested. LateUpdate passes the stage's ground to the trails and
 * tends the meadow.
 */
#include "game/art/land/HomeLand.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/noise.hpp>

#include "engine/core/Run.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelLibrary.h"
#include "game/art/ModelView.h"
#include "game/art/kit/Dice.h"
#include "game/art/kit/MeshBuilder.h"
#include "game/art/land/Fireflies.h"
#include "game/art/land/Meadow.h"
#include "game/art/land/Trails.h"
#include "game/art/land/Wanderers.h"
#include "game/rules/IslandPlaces.h"

namespace game {
namespace {

using places::At;

Vec2 Flat(Vec3 place) { return {place.x, place.z}; }

// What belongs to the island itself.
struct Fixture {
  std::string_view model;
  Vec3 place;
  float turn = 0, size = 1;
};
// Furnish uses the turn twice, as degrees and as the whole number it hands to ModelView::Make. The
// 0, 1 and 2 of the reeds and sea rocks hardly turn them, but give Make different numbers.
constexpr Fixture kFixtures[] = {{"fountain", At(53, 66)},
                                 {"long_pier", (places::kPierFoot + places::kPierHead) * 0.5f, 90},
                                 {"sailboat", At(63.1f, 64.2f), 40, 0.8f},
                                 {"rowboat", At(50.1f, 49.4f), 20},
                                 {"fishing_pier", places::kFishingPier, places::kAnglerHeading},
                                 {"reeds", At(53.2f, 51.9f), 0, 1.2f},
                                 {"reeds", At(56.5f, 51.6f), 1, 1.1f},
                                 {"sea_rock", At(53, 49.8f), 0, 1.2f},
                                 {"sea_rock", At(58.6f, 51), 2},
                                 {"sea_rock", At(54.4f, 47.4f), 1, 0.9f},
                                 {"buoy", At(62.9f, 68.3f)},
                                 {"buoy", At(61.6f, 52.6f)},
                                 {"palm", At(59.1f, 54.4f), 200, 0.85f},
                                 {"rock", At(57.9f, 52.7f), 0, 1.4f},
                                 {"rock", At(47.6f, 49), 40, 1.3f},
                                 {"windmill", At(60.7f, 65.6f)}};

// Where nothing may lie about by chance.
bool IsKeptClear(Vec2 place) {
  return glm::distance(place, Flat(places::kAngler)) < 16 ||
         glm::distance(place, Flat(places::kPierFoot)) < 16 ||
         std::ranges::any_of(kFriendsPresents,
                             [&](Vec3 bank) { return glm::distance(place, Flat(bank)) < 3.6f; });
}

Rect Extent() {
  Vec2 low(1e9f), high(-1e9f);
  // The starting values lie beyond any corner, so the first one replaces them all. The y of the
  // rectangle is the world's z.
  for (const Vec2 corner : places::kLawn) {
    const Vec2 place = Flat(At(corner.x, corner.y));
    low = glm::min(low, place);
    high = glm::max(high, place);
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// No shore is drawn with compasses.
Terrain::Shape Islet(Vec2 middle, float radius) {
  const Terrain::Shape disc = Terrain::Disc(middle, radius);
  // The noise grows from nothing in the middle to 0.16 of the radius at the shore and stays at
  // that farther out. An islet of radius 4.2 so has a shore that strays by up to about 0.67. The
  // depth function is copied into the lambda, which outlives the disc.
  return {disc.bounds, [depth = disc.depth, radius](Vec2 place) {
            const float inside = depth(place), out = std::min(radius - inside, radius);  // firm in the middle
            return inside + out * 0.16f * glm::simplex(place * (0.7f / radius));
          }};
}

void Raise(Terrain& ground) {
  std::vector<Vec2> lawn;
  for (const Vec2 corner : places::kLawn) lawn.push_back(Flat(At(corner.x, corner.y)));
  ground.Paint(Terrain::Land, Terrain::Area(lawn, places::kBeach));
  // Here x and y are a place in cells, and z is the radius in units.
  for (const Vec3 islet : {Vec3(73, 47, 3.2f), Vec3(53, 35, 4.2f), Vec3(78, 68, 3.6f)})
    ground.Paint(Terrain::Land, Islet(Flat(At(islet.x, islet.y)), islet.z));
  const auto raiseBank = [&](Vec3 place) {
    for (const Terrain::Kind kind : {Terrain::Land, Terrain::Sand})
      ground.Paint(kind, Islet(Flat(place), 3.8f));
  };
  raiseBank(kFriendsSite);
  std::ranges::for_each(kFriendsPresents, raiseBank);
  // The cove is cut only after the land is painted, or the lawn would fill it again.
  ground.Erase(Terrain::Land, Terrain::Disc(Flat(places::kCove), places::kCoveRadius));
  // The square round the fountain.
  ground.Paint(Terrain::Sand, Terrain::Disc(Flat(At(53, 66)), 3.9f));
}

// What grows or lies that far from the water, in units, if anything.
std::string_view WildThing(float inland, bool isBehind, Dice& dice) {
  if (inland > 4.5f) {
    // Woods stand behind the farm, where they hide nothing.
    if (isBehind && dice.Chance(0.34f)) return dice.Chance(0.45f) ? "pine" : "tree";
    return !dice.Chance(0.1f) ? "" : dice.Chance(0.5f) ? "bush" : "flower_bush";
  }
  // The second chance is taken only when the first fails: 7 places in 100 get a palm, and 5 in 100
  // of the other 93 a rock.
  if (inland > 1.2f) return dice.Chance(0.07f) ? "palm" : dice.Chance(0.05f) ? "rock" : "";
  return inland > -2 && dice.Chance(0.05f) ? "rock" : "";
}

}  // namespace

std::shared_ptr<Terrain> MakeGround(const Rect& area, float step) {
  using namespace palette;
  return std::make_shared<Terrain>(
      area,
      GroundColors{Grass, SunnyGrass, Path, SunnyPath, Sand, SunnySand, Soil, ShoreWater, Water, DeepWater},
      step);
}

void HomeLand::Furnish() {
  const Terrain& ground = *Run::Get<Stage>().world.terrain;
  for (const Fixture& fixture : kFixtures) {
    Object* thing = ModelView::Make(fixture.model, object, int(fixture.turn));
    // Boats, buoys and rocks off the shore stand at sea level, not down on the sea bed.
    const float height = std::max(ground.HeightAt(Flat(fixture.place)), Terrain::kSeaLevel);
    thing->SetPosition(fixture.place + Vec3(0, height, 0));
    thing->SetLocalRotation(FromEuler({0, fixture.turn, 0}));
    thing->SetLocalScale(fixture.size);
  }
  const Vec2 bay = Flat(At(60, 60)), grounds = Flat(At(57.5f, 48.5f));
  object->Add<Wanderers>(Wanderers::kGulls, Rect{bay.x - 16, bay.y - 20, 32, 40});
  object->Add<Wanderers>(Wanderers::kFish, Rect{grounds.x - 4, grounds.y - 3, 8, 6});
  // The fireflies choose their homes as they are made, so the ground must have its shape by now.
  object->Add<Fireflies>(ground, Extent());
}

void HomeLand::Dress(const Terrain& ground) {
  RenderWorld& world = Run::Get<Stage>().world;
  const Rect all = Around(Extent(), kSurround);
  const Vec2 village = Flat(places::kFirstView);
  auto isFarmed = [&](Vec2 place) {
    return places::IsFirmGround(GridUtil::GetCellIndexFromWorldPosition({place.x, 0, place.y})) &&
           std::any_of(farmed_.begin(), farmed_.end(),
                       [&](const Rect& rect) { return Around(rect, 1).Contains(place); });
  };
  // The same seed at each call lays the same coast again after the island was disabled.
  Dice dice("coast");
  for (float x = all.x; x < all.Right(); x += UnitsPerCell) {
    for (float z = all.y; z < all.Top(); z += UnitsPerCell) {
      const Vec2 place = Vec2(x, z) + Vec2(dice.Between(0, 2), dice.Between(0, 2));
      const Vec2 away = place - village;
      const std::string_view what =
          WildThing(ground.Depth(Terrain::Land, place), away.y > 40 || away.x < -45, dice);
      // Skipped things roll no turn, size or variant. Another farmed area therefore changes not
      // only what it covers but also the rolls for every place after it.
      if (what.empty() || IsKeptClear(place) || isFarmed(place)) continue;
      Mat4 transform = glm::translate(Mat4(1), Vec3(place.x, ground.HeightAt(place), place.y));
      transform = glm::rotate(transform, dice.Between(0, 6.283f), {0, 1, 0});
      transform = glm::scale(transform, Vec3(dice.Between(0.85f, 1.15f)));
      const Model& model = Run::Get<ModelLibrary>().Get(what, dice.Below(3));
      const auto parts = model.AddTo(world, transform);
      // OnDisable can take out only the parts listed here.
      dressing_.insert(dressing_.end(), parts.begin(), parts.end());
      Remember(model.bounds, transform);
    }
  }
}

void HomeLand::Remember(const Bounds& size, const Mat4& transform) {
  glm::mat3 axes(transform);
  // The columns of the matrix hold turn and scale, so half the size along each gives the half axes
  // of a turned box. A model 2 wide at scale 1.1 gets a half axis of 1.1.
  for (int i = 0; i < 3; ++i) axes[i] *= size.Size()[i] / 2;
  wild_.push_back(Volume::Box(Vec3(transform * Vec4(size.Center(), 1)), axes));
}

bool HomeLand::MeetsWildThing(const engine::Ray& ray) const {
  return std::ranges::any_of(wild_, [&](const Volume& thing) { return thing.DistanceAlong(ray) >= 0; });
}

void HomeLand::OnEnable() {
  if (farmed_.empty()) return;
  const Rect extent = Extent();
  // Made only once, so paths trodden into it are still there when the island is enabled again. The
  // trails forget only when the ground is new.
  if (!ground_) {
    ground_ = MakeGround(Around(extent, kSurround));
    Raise(*ground_);
    Run::Get<Trails>().Forget();
  }
  RenderWorld& world = Run::Get<Stage>().world;
  world.terrain = ground_;
  // Dress and the loop over the children fill this list anew, so without clearing it each enabling
  // would add every box again.
  wild_.clear();
  Dress(*ground_);
  // The Wanderers that Furnish adds are the sign that it has run. Without them the fixtures would
  // be made a second time.
  if (!object->Get<Wanderers>()) Furnish();
  for (const Object* thing : object->Children())
    if (const auto* view = thing->Get<ModelView>()) Remember(view->Size(), thing->WorldMatrix());
  // The meadow gets its area in cells. The lambda shares ownership of the ground, which lives as
  // long as the meadow may ask about it.
  Run::Get<Meadow>().Sow(world,
                         {extent.x / UnitsPerCell, extent.y / UnitsPerCell, extent.width / UnitsPerCell,
                          extent.height / UnitsPerCell},
                         [ground = ground_](Vec2 place) { return Meadow::RoomOn(*ground, place); });
}

void HomeLand::LateUpdate() {
  // Takes the stage's ground rather than its own, as another may have been put in its place, or
  // none.
  if (const std::shared_ptr<Terrain>& ground = Run::Get<Stage>().world.terrain)
    Run::Get<Trails>().Tread(*ground);
  Run::Get<Meadow>().Tend();
}

void HomeLand::OnDisable() {
  // Find instead of Get, since the stage may be gone already, and then there is nothing to take
  // things out of.
  Stage* stage = Run::Find<Stage>();
  if (!stage) return;
  for (auto part : dressing_) stage->world.Remove(part);
  dressing_.clear();
  if (Meadow* meadow = Run::Find<Meadow>()) meadow->Clear();
  stage->world.terrain = nullptr;
}

}  // namespace game
