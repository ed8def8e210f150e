// The season pass: its score, levels, rewards and tasks.
#pragma once
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

struct GoldenPassRewardLevel {
  int index = 0;
  std::vector<ItemConf> freeRewardList, paidRewardList;
};

// Pending
class GoldenPassModule : public BaseModule {
 public:
  GoldenPassModule() : BaseModule(ModuleType::Farm) {}

  bool isBuy = false;  // the player has its paid part
  // What one of its buffs is worth: now (0: the player hasn't got it) and at the next level that raises it.
  int GetBuffValue(int buffId) const { return 0; }
  int GetNextLevelBuffValue(int buffId) const { return INT32_MAX; }
  int GetBuffUnLockLevel(int buffId) const { return 0; }
  // Rewards may wait that didn't before.
  void CheckDrawRewardCount() {}

  void DailyRefresh() {}
  void PushPushBpInfo(const ws::Resp& resp) {}
  void OnPushBuffInfo(const ws::PushBuffInfo& message) {}
  void PushPushChangeTaskInfo(const ws::Resp& resp) {}
  void GetBpChestOpenResp(const ws::BpChestOpenResp& message) {}
  // The kinds of buildings to which it adds slots.
  std::vector<int> GetBuffProductBuildIds() const { return {}; }
  // The levels of the pass that is running, and its end in Unix seconds.
  std::vector<GoldenPassRewardLevel> GetConfigDataList() const { return {}; }
  int64_t GetPassOverTime() const { return 0; }
  // Opens it on the rewards of that level.
  void ShowRewardDialog(int rewardIndex) {}
  // The player has got the pass as a reward.
  void BuyBPSuccess() {}
  // Golden until that time, else plain.
  void SetBpGoldenName(Text& name, int64_t goldenUntil) const {}
};

}  // namespace game
