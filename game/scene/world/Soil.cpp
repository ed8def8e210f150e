/*
 * Keeps a list of plots for each island and answers questions about them, and plays the effects of
 * sowing, ripening and harvest. A plot enters its island's list in Awake and leaves it in
 * OnDestroy. The searches and the wave walk the list of the player's own island, so crops on a
 * visited one stay out of them. They reach a crop through its plot, which may be empty.
 */
#include "game/scene/world/Soil.h"

#include "engine/animation/Tween.h"
#include "engine/animation/Tweens.h"
#include "engine/core/Run.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Effects.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/SeeThrough.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

constexpr float kRises = -0.16f, kTakesSeeds = 0.3f;

struct IslandPlots {
  std::map<OnIsland, std::vector<Soil*>> soils;
};

// A ripe crop gives way to the basket that passes beside it, and swings back.
void GiveWay(Plant& crop, Vec3 from) {
  constexpr float kReach = 2.5f, kLean = 0.3f, kSeconds = 0.7f;  // units, turned so far
  const Vec3 away = crop.object->Position() - from;
  const float distance = glm::length(Vec2(away.x, away.z));
  if (distance < 0.1f || distance > kReach || Run::Get<Tweens>().Move(&crop)) return;
  // The axis lies flat and at right angles to the way from the basket, so the top leans away from
  // it: with the crop at +x the axis is -z, and the top tips towards +x. Below 0.1 there is no
  // clear direction to divide by.
  const Vec3 axis = Vec3(away.z, 0, -away.x) / distance;
  const auto lean = [&crop, axis](const float& share) {
    // One full swing that dies down: about 0.225 radians away at a quarter of the way, 0.075 back
    // at three quarters, and upright at the end.
    const float angle = kLean * (1 - share) * std::sin(2 * glm::pi<float>() * share);
    crop.object->SetLocalRotation(glm::angleAxis(angle, axis));
  };
  Tween::Value<float>(&crop, 0, 1, kSeconds, lean, {.ease = Ease::OutQuad});
}

}  // namespace

// Plots are appended, so the list runs from the oldest to the newest, which BestSeen needs for its
// ties. The pointers are plain ones: OnDestroy has to take them out.
void Soil::Awake() { Run::Get<IslandPlots>().soils[island_].push_back(this); }

void Soil::OnDestroy() { std::erase(Run::Get<IslandPlots>().soils[island_], this); }

// --- Effects ---

void Soil::PlayPlantingParticle() {
  Effects::Planting(*object);
  if (plant) plant->PlaySeedAnimation();
  // It gives way under them, and swells.
  Invoke(Effects::kSeedsFall, [this] { object->Get<Buildable>()->Performance().Squeeze(kTakesSeeds); });
}

void Soil::PlayHarvestParticle() {
  Effects::Harvest(*object);
  for (Plant* crop : GetMellowPlantList()) GiveWay(*crop, object->Position());
  object->Get<Buildable>()->Performance().Squeeze(kRises);
}

void Soil::PlayMellowParticle(bool on) {
  // The glitter is made when first needed, then just switched on and off.
  if (on && !glitter_) glitter_ = Effects::Ripe(*object);
  if (glitter_) glitter_->SetActive(on);
}

// --- All plots ---

const std::vector<Soil*>& Soil::GetSoils(OnIsland island) { return Run::Get<IslandPlots>().soils[island]; }

bool Soil::CheckPositionIsSoil(IVec3 cell) {
  return std::any_of(GetSoils().begin(), GetSoils().end(),
                     [&](const Soil* soil) { return soil->GetGridPos() == cell; });
}

Soil* Soil::GetNearest(Vec3 point, float range) {
  Soil* nearest = nullptr;
  for (Soil* soil : GetSoils()) {
    const float distance = glm::distance(soil->object->Position(), point);
    if (distance < range) {
      nearest = soil;
      // The range shrinks to the best distance so far. With a range of 5, a plot at 4 is taken,
      // and one at 3 then replaces it; at equal distance the older one stays.
      range = distance;
    }
  }
  return nearest;
}

Soil* Soil::BestSeen(const std::function<bool(const Soil&)>& fits) {
  Soil* best = nullptr;
  size_t fewest = 0;
  for (Soil* soil : GetSoils()) {
    if (!fits(*soil)) continue;
    const size_t before = SeeThrough::CountBefore(*soil->object);
    if (best && before >= fewest) continue;
    best = soil;
    fewest = before;
    // Nothing can beat zero, and each count costs several ray casts. That is also why `fits` is
    // asked first.
    if (before == 0) break;
  }
  return best;
}

Plant* Soil::GetNearestImmaturePlant(Vec3 point, float range) {
  constexpr int64_t kSoon = 30;  // seconds
  Plant* nearest = nullptr;
  for (Soil* soil : GetSoils()) {
    if (!soil->plant || soil->plant->CanHarvest(true)) continue;
    const int64_t finish = soil->plant->FinishTime();
    const float distance = glm::distance(soil->object->Position(), point);
    if (distance <= range && finish - DateUtil::NewDate() <= kSoon) {
      nearest = soil->plant;
      range = distance;
    }
  }
  return nearest;
}

std::vector<Plant*> Soil::GetMellowPlantList() {
  std::vector<Plant*> ripe;
  for (const Soil* soil : GetSoils()) {
    // The stage is taken as last worked out, not anew, unlike in GetNearestImmaturePlant.
    if (soil->plant && soil->plant->Stage() == GrowthStage::Finished) ripe.push_back(soil->plant);
  }
  return ripe;
}

float Soil::PlayPlantMellowAnim() {
  constexpr float kInterval = 0.15f;
  std::map<int, std::vector<Plant*>> rows;  // across the field, from corner to corner
  for (Plant* plant : GetMellowPlantList()) {
    const IVec3 cell = plant->soil->GetGridPos();
    // Cells with the same sum form a diagonal: (0, 2), (1, 1) and (2, 0) all move together in row
    // 2. The map sorts the rows, and one without ripe crops costs no pause.
    rows[cell.x + cell.z].push_back(plant);
  }
  float wait = 0;
  for (const auto& [row, plants] : rows) {
    for (Plant* plant : plants) {
      Object* crop = plant->object;
      const TweenOptions softly{.ease = Ease::InOutSine};
      Tween::Chain(crop, {Tween::Pause(wait), Tween::Scale(crop, {1, 1.25f, 1}, 0.2f, softly),
                          Tween::Pause(0.3f), Tween::Scale(crop, 1, 0.1f, softly)});
    }
    wait += kInterval;
  }
  return wait;
}

}  // namespace game
