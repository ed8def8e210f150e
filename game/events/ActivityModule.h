// The live events.
#pragma once
#include <vector>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class ActivityModule : public BaseModule {
 public:
  ActivityModule() : BaseModule(ModuleType::Farm) {}

  void GetPushActivityInfo(const ws::PushActivityInfo& message) {}
  void GetActivityChangePush(const ws::ActivityChangePush& message) {}
  void GetGetActivityInfoResp(const ws::Resp& resp) {}
  void GetActivityRewardResp(const ws::ActivityRewardResp& message) {}
  // How full a bar is, 0 to 1, on which each threshold has an equal share.
  static float GetSliderValueByScoreAndRewardConf(int score, const std::vector<int>& thresholds);
};

}  // namespace game
