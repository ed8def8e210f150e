// "achievement_config": medals, and the tasks that lead to them.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct AchievementConfData {
  int medalId = 0;
  std::string name;  // text of the title
  int medalStage = 0;
  std::string languageKey;  // text of the task, with configNum and timeLimit
  int stage = 0;            // 1 for the first
  int taskItemId = 0;       // whose count is the progress
  int medalTaskId = 0;
  int timeLimit = 0;
  int configNum = 0;  // the goal
  std::vector<ItemConf> taskReward;
  std::string imagePath;
  int cvc = 0;
  std::string imagePathNew;  // the icon
  int notInCvc = 0;
  FIELDS(medalId, name, medalStage, languageKey, stage, taskItemId, medalTaskId, timeLimit, configNum,
         taskReward, imagePath, cvc, imagePathNew, notInCvc)
};

enum class MedalType { Progress, RankCount };
struct MedalInfoConfData {
  int medalId = 0;
  MedalType medalType = MedalType::Progress;
  std::vector<int> pointStage;  // progress at which each stage is reached
  std::string languageKey;      // text, with the next of these
  std::string imageName;        // the icons' names begin with it
  int taskItemId = 0;
  int timeLimit = 0;
  FIELDS(medalId, medalType, pointStage, languageKey, imageName, taskItemId, timeLimit)
};

struct AchievementConfig {
  std::vector<AchievementConfData> achvTaskShowConfig;
  std::vector<MedalInfoConfData> medalShowConfig;
  FIELDS(achvTaskShowConfig, medalShowConfig)

  void Init() {
    tasks_.Build(achvTaskShowConfig, &AchievementConfData::medalTaskId);
    medals_.Build(medalShowConfig, &MedalInfoConfData::medalId);
  }
  const AchievementConfData* GetAchievementConfData(int taskId) const { return tasks_.Find(taskId); }
  const MedalInfoConfData* GetMedalInfoConfData(int medalId) const { return medals_.Find(medalId); }

 private:
  RowIndex<AchievementConfData> tasks_;
  RowIndex<MedalInfoConfData> medals_;
};

}  // namespace game
