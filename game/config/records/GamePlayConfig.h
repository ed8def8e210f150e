// "game_play_config": the chests of the mini-games, and how fishing feels.
#pragma once
#include <cstdlib>

#include "game/config/records/ConfigRows.h"
#include "game/rules/Weekday.h"

namespace game {

struct GameplayChestConfigConfData {
  int gamePlayId = 0;
  int chestId = 0;
  int needPoints = 0;
  std::vector<ItemConf> rewardList, randRewardList;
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
struct FishInfo {
  int fishId = 0, baitType = 0, fishLength = 0;
  std::string baseProbability;  // a number for each bait, see ChanceOf
  int day = 0;                  // of the week, on which many come; 1 is Monday, 0 none
  FIELDS(fishId, baitType, fishLength, baseProbability, day)
};
// Chances in percent; what they leave goes to the last behaviour.
struct BaitInfoConfData {
  int id = 0;
  int clickBehavior1 = 0, clickBehavior2 = 0, clickBehavior3 = 0;  // while the tension falls
  int behavior1 = 0, behavior2 = 0;                                // while it rises or is quiet
  int buckleCount = 0;                                             // bait that a cast takes
  int aside = 0;                                                   // it flies so many degrees to the left
  FIELDS(id, clickBehavior1, clickBehavior2, clickBehavior3, behavior1, behavior2, buckleCount, aside)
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
  // How often that fish takes that bait then, of the sum of all kinds.
  int ChanceOf(const FishInfo& fish, const BaitInfoConfData& bait, int64_t time) const {
    constexpr int kOnItsDay = 3;  // times as often
    const char* rest = fish.baseProbability.c_str();
    for (const BaitInfoConfData& row : baitInfo) {
      char* next = nullptr;
      const long chance = std::strtol(rest, &next, 10);
      if (row.id == bait.id) return int(chance) * (fish.day == WeekdayAt(time) ? kOnItsDay : 1);
      rest = next;
    }
    return 0;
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
