// The rules of the mushroom bed. It grows by the server's clock, also while nobody looks: an empty place
// sprouts after a while, a seedling becomes a mushroom, and when nothing grows any more, the oldest wither
// one by one until three are left. What has happened meanwhile is worked out when the values come. Once all
// that is paid for today has been picked, the bed rests until tomorrow: nothing is picked, and nothing grows.
#pragma once
#include <map>
#include <vector>

#include "game/minigames/merge/mushroom/MushroomModel.h"
#include "game/shell/PerSignIn.h"

namespace game {

class MushroomValues;

// --- What happens in the bed ---
struct MushroomBorn {
  int slot;
};
struct MushroomGrowth {
  int slot;
};
struct MushroomWithered {
  int slot;
};
struct MushroomHarvested {
  int slot;
  int place;  // in its path, from 0
  int gold;
};
// All places may be others than before.
struct MushroomsLoaded {};

class GameLogicController : public PerSignIn {
 public:
  static constexpr int kWitheredMinCount = 3;  // so many stay
  static constexpr int kEnergySeconds = 999'999;

  // Goes on from what the hub keeps, if it keeps a bed; the tables are there.
  void Init(MushroomValues& hub);
  // The first bed of all, with a grown mushroom in each place. Nothing happens where there is one.
  void InitFirstData();
  // Brings the bed up to now. It calls itself whenever something is due.
  void Advance();

  // Whether a path that has come through these places may go on to that one.
  bool CanGoOn(const std::vector<int>& path, int slot) const;
  // What picking it would bring.
  int GoldOf(const std::vector<int>& path) const { return MushroomPath::GoldOf(StepsOf(path)); }
  // Picks them, as far as they are a path.
  void Sweep(const std::vector<int>& path);
  void HarvestMushroom(int slot) { Sweep({slot}); }
  // Everything grows for the next days; without energy it waits.
  void RecoverEnergy();
  // The energy no longer runs out, until it is recovered.
  void ResetEnergyFlag() { logsWhenEmpty_ = true, energyEnd_ = INT32_MAX; }
  // Every empty place begins to wait anew.
  void StartGrowth();

  // --- For the views, the tutorial and the hints ---
  const std::vector<MushroomModel>& GetMushroomModelDic() const { return mushrooms_; }  // by place
  // Null for a place that there isn't.
  const MushroomModel* GetMushroomModelBySlotId(int slot) const;
  // As the server keeps them, by place.
  std::map<int, MushroomSavedData> GetSaveDataDic() const;
  bool HasBed() const { return !mushrooms_.empty(); }
  bool IsGrowing() const;
  bool IsNewKindGrowing() const;  // one that the player has never picked
  bool IsHaveMaturity() const;
  // At most three mushrooms haven't withered.
  bool IsAllWither() const;
  int GetWitheredMushroomNum() const;  // 1 for any number of them
  int GetWitheredTime() const { return Conf().WitheredTimeConst; }
  // Harvests that were paid today, and how many of them there can be.
  int GetRewardedToday() const;
  int GetRewardLimit() const { return Conf().RewardCount; }
  int GetPicksLeft() const { return GetRewardLimit() - GetRewardedToday(); }
  bool IsCanReward() const { return HasBed() && GetPicksLeft() > 0; }
  // None of those places has a grown mushroom, or they aren't all there.
  bool GetIsHarvestByByIndex(int start, int count) const;
  float GetEnergyRemainedTime() const;
  // About one in so many is precious in such a light; see EquipmentManager::GetLightEffectDic.
  int PreciousOneIn(std::pair<int, int> light) const;
  // Seconds until the next seedling is grown; -1 while there is none, or no energy for it.
  int GetTimeToNext() const;
  // Seconds until the next one withers, if nothing grows by then.
  int GetCountDownTime() const;

 private:
  const MapConf& Conf() const;
  void InitBySavedData();
  void AdvanceTo(int now, bool isLive);
  void Grow(MushroomModel& mushroom, int now, bool isLive);
  void Wither(int now, bool isLive);
  std::vector<MushroomPath::Step> StepsOf(const std::vector<int>& path) const;
  void ResetMushrooms(const std::vector<int>& slots, int now);
  void RestartCountDown(int from);
  void Report(const MushroomModel& mushroom);
  void Arm();

  int DrawDue(const MushroomModel& mushroom, int from) const;
  // By weight. Mushrooms like to grow in groups, so many take after a neighbour, and more of them in moist
  // air: what is left standing grows into a larger group. Those that shine keep to themselves.
  int GetRandomMushroomId(int slot) const;
  static int WeightOf(int kind, std::pair<int, int> light);
  std::vector<int> GetUnlockMushrooms() const;

  MushroomValues* hub_ = nullptr;  // lives as long
  std::vector<MushroomModel> mushrooms_;
  std::vector<int> maturityQueue_;  // places, in the order in which they may wither
  int witherAt_ = 0;                // 0: the countdown rests
  int lastFillEnergyTimeStamp_ = 0, energyEnd_ = 0;
  bool logsWhenEmpty_ = false;
};

}  // namespace game
