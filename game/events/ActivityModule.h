// The live events: which are open, the player's scores and rewards in them, and the ways into them. Their
// views are in liveevents/.
#pragma once
#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"
#include "game/shell/Modules.h"

namespace game {

enum class ActivityType {
  Trading = 1,
  Gameplay,
  Product,
  Consume,
  LeagueMatch,
  IsLand,
  Harbop,
  TradingPost,
  Vegeteal,
  LifeTree,
  DecorationFactory,
  Resident = 101,
  Rotation
};

using ActivityConf = ws::ActivityListConfigConfData;
inline ActivityType KindOf(const ActivityConf& event) { return ActivityType(event.activitytype()); }
inline bool IsLeagueEvent(const ActivityConf& event) {
  return KindOf(event) == ActivityType::Resident || KindOf(event) == ActivityType::Rotation;
}

struct ActivityRewardRow {
  int level = 0;
  int value = 0, valuePercent = 0;  // the score that it takes
  std::vector<ItemConf> rewardList;
};

// Published on the event bus: the progress has changed, or `isFresh`, the server has told all of it.
struct PushActivityInfoUpdate {
  bool isFresh = false;
};
// Something that the player has done counted in an event.
struct EventScored {
  std::string event;  // the key of its name
  int points = 0;
};

class ActivityModule : public BaseModule {
 public:
  ActivityModule() : BaseModule(ModuleType::Farm) {}

  // --- The server's word ---
  void GetPushActivityInfo(const ws::PushActivityInfo& message);
  void GetActivityChangePush(const ws::ActivityChangePush& message);
  void SendGetActivityInfoReq();
  void GetGetActivityInfoResp(const ws::Resp& resp);
  void GetActivityRewardResp(const ws::ActivityRewardResp& message);

  // --- Events. Pointers are good until the server's next word, and null when there is no such event ---
  // The ids of the open events, in the order of the list.
  std::vector<int> GetActivityList() const;
  static bool GetActivityIsOpen(const ActivityConf& event);
  const ActivityConf* GetActivityConfById(int activityId) const;
  // The first of that type that hasn't ended, and the first that is listed.
  const ActivityConf* GetActivityConfByType(int activityType) const;
  const ActivityConf* GetActivityListConfigConfDataByType(ActivityType type) const;

  // --- Scores and rewards ---
  int GetActivityScore(int activityId) const {
    return progress_.contains(activityId) ? progress_.at(activityId).score() : 0;
  }
  std::vector<ActivityRewardRow> GetActivityRewardConfAllByTemplateId(int activityId) const;
  // The reward that takes the highest score; an empty one when the event has none.
  ActivityRewardRow GetTopReward(int activityId) const;
  bool GetBoxIsDraw(int activityId, int level) const;  // the player has claimed it
  bool HasAllRewards(int activityId) const;            // every one is claimed
  bool GetBoxCanDraw(int activityId, const ActivityRewardRow& row) const;
  // "Claimed", "Claimable" or "Ahead".
  std::string_view GetBoxState(int activityId, const ActivityRewardRow& row) const;
  int GetActivityCanDrawCount(int activityId) const;
  int GetAllActivityCanDrawCount() const;
  // How full a bar is, 0 to 1, on which each threshold has an equal share.
  static float GetSliderValueByScoreAndRewardConf(int score, const std::vector<int>& thresholds);
  // Claims all rewards of the event that wait. The server's answer shows what they were, and that chest opens
  // on the way. Nothing happens while another claim is under way.
  void AddReward(int activityId, std::string chest = "");
  // Claims what was reached in events that have ended.
  struct Expired {
    std::vector<ItemConf> rewards;
    Phrase events;  // their titles
  };
  Expired ClaimExpiredRewards();

  // --- What the player has looked at ---
  bool GetIsNeedReadActivity(const ActivityConf& event) const;
  void AddReadActivityBubbleTips(int activityId);
  // That an event ends within a day and still has rewards to win. Else empty.
  Phrase LastChance() const;
  // For whoever comes home: that, or which unread event is on. Else empty.
  Phrase News() const;

  // --- The ways in ---
  // To its own window; that of a scored event opens at the reward that holds the item.
  void JumpActivity(int activityId, int itemId);
  // Closes all windows and leads to its building; without one, a notice tells what to do.
  static void CommonJump(ActivityConf event);

 private:
  bool IsLastChance(const ActivityConf& event) const;
  // Of the open events that are meant; null when there is none.
  const ActivityConf* EndsFirst(bool (ActivityModule::*isMeant)(const ActivityConf&) const) const;

  enum class Awaited { Nothing, Items, Cards };

  void SetProgress(const google::protobuf::RepeatedPtrField<ws::ActivityInfo>& all);
  void AddClaim(ws::ActivityRewardReq& request, int activityId, int level);

  std::vector<ActivityConf> events_;
  std::map<int, ws::ActivityInfo> progress_;  // by id
  Awaited awaited_ = Awaited::Nothing;
  std::string awaitedChest_;
};

inline ActivityModule& LiveEvents() { return Modules::ActivityModule(); }

}  // namespace game
