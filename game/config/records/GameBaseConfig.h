// "game_base_config": which dialogs are closed for whom, and the times of the day.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct ModuleDialogUnlockConfData {
  std::string moduleName;
  std::vector<std::string> dialogs;
  int unlockLevel = 0;
  int minCvc = 0;    // the oldest version of the game that may open them
  int isRepair = 0;  // 1: closed for now
  FIELDS(moduleName, dialogs, unlockLevel, minCvc, isRepair)
};
struct EnvironmentConfData {
  int id = 0;                      // 1 early morning, 2 noon, 3 nightfall
  int startTime = 0, endTime = 0;  // seconds since midnight; the end is without
  FIELDS(id, startTime, endTime)
};
struct EnvironmentTimeConfig {
  std::vector<EnvironmentConfData> details;
  FIELDS(details)
};

struct GameBaseConfig {
  std::vector<ModuleDialogUnlockConfData> dialogUnlock;
  EnvironmentTimeConfig environmentTime;
  FIELDS(dialogUnlock, environmentTime)
  void Init() {}
};

}  // namespace game
