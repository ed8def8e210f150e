// A crop on its plot. How it looks follows from the time that is left. On the player's own island that time
// stands in the plot's production slot and nowhere else; a visited crop keeps what it was told.
#pragma once
#include "game/scene/world/Craftable.h"

namespace game {

class ModelView;
class Soil;
struct ProductSlot;

enum class GrowthStage { Seed, Growing, Finished };

class Plant : public Craftable {
 public:
  Ref<Soil> soil;

  // The registry's crop of that plot. The plot's construction has to be there.
  static void Spawn(Uid plot);
  static Plant* SimpleSpawn(int itemId, Uid plot, int64_t finishTime, Soil& soil);
  // What grows on that plot of the player's own island, or null.
  static Plant* On(Uid plot);
  // When one that is sown now will be ripe, in Unix seconds.
  static int64_t GetCreateFinishTime(int itemId);

  // In Unix seconds, without the help of workers; 0 for some that are ripe.
  int64_t FinishTime() const;
  // Its slot has changed: its looks and its bubble follow.
  void FollowSlot();

  GrowthStage Stage() const { return stage_; }
  // Looks as old as it is now.
  void RefreshPlantState();
  // With `refresh` the stage is worked out anew.
  bool CanHarvest(bool refresh);
  void RefreshFinishTimeAndState(int64_t finishTime, bool isOn, bool isUpdateShow);
  void SetPlantCanHarvest() { RefreshFinishTimeAndState(0, false, true); }
  // It is another crop from now on, as old as this one.
  void UpdatePlantPrefab(int itemId);
  // Seconds that workers have saved.
  int GetAccelerateTime() const;
  // It is gone, here and in the registry.
  void HarvestServer();

  // The player has tapped it: the time that is left, or the harvest.
  void ShowPlantInfo();
  // The same on somebody else's island: a worker may be sent to steal it.
  void CropStealingNpcDispatch();
  void PlaySeedAnimation();

 private:
  static Plant* Create(int itemId, Uid plot, Soil& soil);
  // Null on a visited island, and when the slot holds something else.
  const ProductSlot* Slot() const;
  float RemainingSeconds() const;
  GrowthStage GetGrowthState() const;
  void SetGrowStage(GrowthStage stage);
  void ShowStage();
  void Draw(ModelView& figure) const;
  // What is seen of it as it is plucked.
  void Leap() const;

  GrowthStage stage_ = GrowthStage::Seed;
  int64_t visitedFinishTime_ = 0;
};

}  // namespace game
