// Medals with their stages and tasks, and the counters behind them.
#pragma once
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
};

}  // namespace game
