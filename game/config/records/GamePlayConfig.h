// "game_play_config": the chests of the mini-games, and how fishing feels.
#pragma once
#include <algorithm>

#include "game/config/records/ConfigRows.h"
#include "game/rules/Weekday.h"

namespace game {

struct GameplayChestConfigConfData {
  int gamePlayId = 0;
  int chestId = 0;
  int needPoints = 0;
  std::vector<ItemConf> rewardList, randRewardList;
  friend bool operator==(const GameplayChestConfigConfData&, const GameplayChestConfigConfData&) = default;
  FIELDS(gamePlayId, chestId, needPoints, rewardList, randRewardList)
};

// Of the fishing line.
struct FishItem {
  float sinkingTime = 0, fishRadius = 0, contactTime = 0, baseProbability = 0;
  float increasingProbability = 0;  // with each touch of the float
  float recedingDistance = 0;
  float medianDistance = 0;      // between the near and the far band
  float decouplingDistance = 0;  // at which the fish escapes
  float totalTime = 0;           // of the fight
  float floatingDistance = 0;    // below which the float counts as unhooked
  FIELDS(sinkingTime, fishRadius, contactTime, baseProbability, increasingProbability, recedingDistance,
         medianDistance, decouplingDistance, totalTime, floatingDistance)
};
// How a fish fights: with long pulls to the side, brief jerks, leaps out of the water, or dives to the
// ground.
enum class FishTemper { Pulls, Jerks, Leaps, Dives };
struct FishInfo {
  int fishId = 0;
  int baitType = 0;         // how many fish touch the float before it does
  int fishLength = 0;       // in centimetres
  int baseProbability = 0;  // how often it comes, of the sum of all that may come then
  int day = 0;              // of the week, on which many come; 1 is Monday, 0 none
  int temper = 0;           // a FishTemper
  float strength = 1;  // so many times as fast it flees and tightens the line, and as long it takes to land
  FIELDS(fishId, baitType, fishLength, baseProbability, day, temper, strength)
};
// Percentages: how a fish behaves on the line, held and let go; what they leave goes to the last behaviour.
struct BaitInfoConfData {
  int id = 0;
  int clickBehavior1 = 0, clickBehavior2 = 0, clickBehavior3 = 0;
  int behavior1 = 0, behavior2 = 0;
  int buckleCount = 0;  // bait that a cast takes
  int pieces = 0;       // in which fish eat it
  FIELDS(id, clickBehavior1, clickBehavior2, clickBehavior3, behavior1, behavior2, buckleCount, pieces)
};
struct BehaviorInfoConfData {
  int fishId = 0;
  float fishSpeed = 0, duration = 0, growthRate = 0;
  FIELDS(fishId, fishSpeed, duration, growthRate)
};
struct FishShowConfig {
  std::vector<FishItem> fishItem;  // only the first counts
  std::vector<FishInfo> fishInfo;
  std::vector<BaitInfoConfData> baitInfo;
  std::vector<BehaviorInfoConfData> behaviorInfo;
  FIELDS(fishItem, fishInfo, baitInfo, behaviorInfo)

  void Init() {
    behaviors_.Build(behaviorInfo, &BehaviorInfoConfData::fishId);
    baits_.Build(baitInfo, &BaitInfoConfData::id);
  }
  const BehaviorInfoConfData* GetBehaviorInfoConfData(int fishId) const { return behaviors_.Find(fishId); }
  const BaitInfoConfData* GetBaitInfoConfData(int id) const { return baits_.Find(id); }
  // How often it comes then after so many others, of the sum of all. On its day it comes in numbers, and one
  // touch sooner.
  static int ChanceOf(const FishInfo& fish, int passed, int64_t time) {
    constexpr int kOnItsDay = 3;  // times as often
    const bool isItsDay = fish.day == WeekdayAt(time);
    if (passed > fish.baitType || passed < fish.baitType - isItsDay) return 0;
    return fish.baseProbability * (isItsDay ? kOnItsDay : 1);
  }

 private:
  RowIndex<BehaviorInfoConfData> behaviors_;
  RowIndex<BaitInfoConfData> baits_;
};

struct GamePlayConfig {
  std::vector<GameplayChestConfigConfData> playChestConfigList;
  FishShowConfig fishShowConfig;
  RowIndex<GameplayChestConfigConfData> playChestConfigDic;
  FIELDS(playChestConfigList, fishShowConfig)
  void Init() {
    playChestConfigDic.Build(playChestConfigList, &GameplayChestConfigConfData::chestId);
    fishShowConfig.Init();
  }
};

}  // namespace game
