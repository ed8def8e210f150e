// A farmland plot: room for one crop, and for one thing that defends it.
#pragma once
#include <functional>
#include <vector>

#include "engine/scene/Object.h"
#include "game/scene/world/Craftable.h"

namespace game {

class Plant;

class Soil : public Component {
 public:
  explicit Soil(OnIsland island) : island_(island) {}

  Ref<Plant> plant;
  Ref<Component> propItem;

  Uid GetUid() const { return object->Get<Craftable>()->uid; }
  IVec3 GetGridPos() const { return object->Get<Craftable>()->Cell(); }

  void PlayPlantingParticle();
  void PlayHarvestParticle();
  // Glitters as long as the crop is ripe.
  void PlayMellowParticle(bool on);

  // --- All plots of the player's own island, the oldest first ---
  static const std::vector<Soil*>& GetSoils(OnIsland island = OnIsland::Own);
  static bool CheckPositionIsSoil(IVec3 cell);
  static Soil* GetNearest(Vec3 point, float range);
  // To lead the player to one of them: the plot that the fewest things stand before, and of several the
  // oldest. Null when none fits.
  static Soil* BestSeen(const std::function<bool(const Soil&)>& fits);
  // The nearest crop that will be ripe within half a minute.
  static Plant* GetNearestImmaturePlant(Vec3 point, float range);
  static std::vector<Plant*> GetMellowPlantList();
  // A wave runs over the ripe crops. Returns how long it takes, in seconds.
  static float PlayPlantMellowAnim();

  void Awake() override;
  void OnDestroy() override;

 private:
  OnIsland island_;
  Ref<Object> glitter_;
};

}  // namespace game
