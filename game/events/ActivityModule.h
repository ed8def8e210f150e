// The live events.
#pragma once
#include <vector>

#include "engine/core/Phrase.h"
#include "engine/scene/Object.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

struct ActivityRewardRow {
  int level = 0;
  std::vector<ItemConf> rewardList;
};
struct ActivityTerms {
  std::string title;  // a text key
  int64_t endTime = 0;
};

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
  std::vector<int> GetActivityList() const { return {}; }
  ActivityTerms GetActivityConfById(int activityId) const { return {}; }
  std::vector<ActivityRewardRow> GetActivityRewardConfAllByTemplateId(int activityId) const { return {}; }
  bool GetBoxIsDraw(int activityId, int level) const { return false; }  // the player has claimed it
  // Opens the list of events on that one, at the reward that holds the item.
  void JumpActivity(int activityId, int itemId) {}
  // The first of that type that hasn't ended, or null.
  const ws::ActivityListConfigConfData* GetActivityConfByType(int activityType) const { return nullptr; }
  // The text key of the title of an event that the player hasn't looked at yet.
  std::optional<std::string> GetActivityBubbleTips() const { return {}; }
};

// Tells of an event, beside the button that leads to it.
// Pending
struct ActivityBubble {
  static void CreateBubble(Object& button, Phrase title) {}
};

}  // namespace game
