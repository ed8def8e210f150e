// Medals with their stages and tasks, and the counters behind them.
#pragma once
#include <string>

#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class AchievementsDataManager : public BaseModule {
 public:
  AchievementsDataManager() : BaseModule(ModuleType::Farm) {}

  void OnGetMedalTaskTipMessage(const ws::MedalTaskTipMessage& message) {}
  void OnSCUserExperienceInfo(const ws::PushUserExperience& message) {}
  void OnPushNewMedalChange(const ws::PushNewMedalChange& message) {}
  void PushGetMedalResp(const ws::Resp& resp) {}
  void PushGetMedalInfoResp(const ws::Resp& resp) {}
  void PushGetMedalTaskResp(const ws::Resp& resp) {}
  void OnGetNewMedalInfosRsp(const ws::Resp& resp) {}
  void GetMedalInfo() {}

  // The medal that the task belongs to.
  int GetAchievementIdByTaskId(int taskId) const { return 0; }
  // Null for a medal that the player knows nothing of.
  const ws::MedalInfoV2* GetMedalInfoV2ByMedalId(int medalId) const { return nullptr; }
  int GetMedalStage(const ws::MedalInfoV2& medal) const { return 0; }
  std::string GetMedalStageIcon(int medalId, int stage, bool isUnLock) const { return ""; }
  int64_t cityCenterUid = 0;
  int GetRedPointNum() const { return 0; }  // rewards that wait

  // --- For the player's own page ---
  void SendGetNewMedalInfosReq() {}
  std::map<int, ws::MedalInfoV2> MedalDataDic;
  // The unfinished first, then by their ids.
  std::vector<std::pair<int, ws::MedalStageInfos>> GetSortedAchievementInfoList() const { return {}; }
  int GetAchievementFinishStage(int medalId) const { return 0; }
  int GetAchievementStageNum(int medalId) const { return 0; }
};

}  // namespace game
