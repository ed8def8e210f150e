// "activity_config": recurring events and the rewards along their way.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct ProduceBaseConfig {
  int64_t startTime = 0, endTime = 0;  // Unix seconds, both within
  int cvc = 0;
  std::string actId;
  FIELDS(startTime, endTime, cvc, actId)
};
struct LevelRange {
  int min = 0, max = 0;  // of the player's level, both within
  FIELDS(min, max)
};
// Faster production for everybody for some time.
struct ProduceBuff {
  ProduceBaseConfig baseConfig;
  std::vector<std::string> preGuideIds;  // tutorial steps that come first; what is no number doesn't count
  int buffValue = 0;
  LevelRange levelRange;
  FIELDS(baseConfig, preGuideIds, buffValue, levelRange)
};

struct DragonGiftRewardConfig {
  int prog = 0;     // the progress it takes; claims are kept by it
  int goodsId = 0;  // of a step that is bought; 0 or less: free
  std::vector<ItemConf> rewardList;
  FIELDS(prog, goodsId, rewardList)
};
struct DragonGiftDetail {
  int id = 0;  // of the player's progress item
  std::vector<DragonGiftRewardConfig> rewardConfig;
  FIELDS(id, rewardConfig)
};
using DragonGift = Details<DragonGiftDetail>;
using PlaneProgTask = Details<DragonGiftDetail>;
struct LandConfig {
  std::vector<DragonGiftDetail> progDetail;
  FIELDS(progDetail)
};

struct NpcStealData {
  int dailyCount = 0;
  FIELDS(dailyCount)
};

struct SignInConfigData {
  int dayIndex = 0;
  std::vector<ItemConf> rewardsList;
  FIELDS(dayIndex, rewardsList)
};
struct SignDetail {
  std::vector<SignInConfigData> rewardConfig;
  FIELDS(rewardConfig)
};
struct SignGroup {
  int group = 0;  // the player's sign-in id
  SignDetail detail;
  FIELDS(group, detail)
};
using DailySign = Details<SignGroup>;

struct ChestConfig {
  int chestId = 0;
  std::vector<ItemConf> rewardList;
  int needPoints = 0;
  int isRandom = 0;
  FIELDS(chestId, rewardList, needPoints, isRandom)
};
struct TaskDetail {
  std::vector<ChestConfig> chestConfig;
  FIELDS(chestConfig)
};
struct TaskDetailList {
  int level = 0;
  TaskDetail detail;
  FIELDS(level, detail)
};
using DailyTaskConfig = Details<TaskDetailList>;  // only the first row is used

// One stage of a reward track.
struct ProgStages {
  int prog = 0;
  std::vector<ItemConf> rewardList;
  FIELDS(prog, rewardList)
};
struct ProgDetail {
  int id = 0;
  std::vector<ProgStages> rewardConfig;
  FIELDS(id, rewardConfig)
};
struct EnergyRecommend {
  int start = 0, end = 0;  // start <= stamina < end; an end below 0 fits always
  std::vector<int> recommendMultiply;
  FIELDS(start, end, recommendMultiply)
};
struct IsLandEnergyConfig {
  int64_t startTime = 0;
  int refreshTime = 0;
  int energyPatio = 0;  // energy for one point of progress; 0: none
  std::vector<ProgDetail> progDetail;
  std::vector<EnergyRecommend> energyRecommend;
  FIELDS(startTime, refreshTime, energyPatio, progDetail, energyRecommend)
};

struct ActivityConfig {
  ProduceBuff produceBuff;
  DragonGift dragonGift;
  PlaneProgTask planeProgTask;
  NpcStealData npcStealData;
  LandConfig landConfig;
  DailySign dailySign;
  DailyTaskConfig dailyTaskConfig;
  IsLandEnergyConfig isLandEnergyConfig;
  FIELDS(produceBuff, dragonGift, planeProgTask, npcStealData, landConfig, dailySign, dailyTaskConfig,
         isLandEnergyConfig)
  void Init() {}
  const ProduceBuff& GetBuffData() const { return produceBuff; }
  int GetProduceBuffLevel() const { return produceBuff.levelRange.max; }
};

}  // namespace game
