// The season pass: its score, levels, rewards, tasks and buffs. What the player claims counts at once, and
// lasts until the server's next word. Its views are in pass/.
#pragma once
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ShopRules.h"
#include "game/shell/BaseModule.h"
#include "game/shell/Modules.h"

namespace game {

enum class PassTrack { Free, Pay };

struct GoldenPassRewardLevel {
  int index = 0, needPoints = 0;
  std::vector<ItemConf> freeRewardList, paidRewardList;

  const std::vector<ItemConf>& Rewards(PassTrack track) const {
    return track == PassTrack::Pay ? paidRewardList : freeRewardList;
  }
};

// The premium track or a buff has come or gone. Published on the event bus.
struct RefreshGoldenPassBuffShowEvent {};

class GoldenPassModule : public BaseModule {
 public:
  using Tasks = std::map<int, ws::TaskCommonInfo>;  // by id
  static constexpr int kDefaultLevel = 1;
  static constexpr const char* kFindBoxIconPath = "Box_Purple";
  static constexpr std::string_view BpSku = kPassPack;  // what the shop sells the premium track as

  GoldenPassModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // --- The server's word ---
  void PushPushBpInfo(const ws::Resp& resp);
  void OnBpPushInfo(const ws::BpPushInfo& info);
  void PushPushChangeTaskInfo(const ws::Resp& resp);
  void OnPushBuffInfo(const ws::PushBuffInfo& message);
  void GetBpChestOpenResp(const ws::BpChestOpenResp& message);
  void DailyRefresh();
  // After each word of the server and each claim, and when rewards have come within reach.
  Signal<> onChanged;

  // --- The season ---
  bool isBuy = false;   // the player has the premium track
  void BuyBPSuccess();  // the player has just been given the premium track
  const ws::BpInfo& GetCurrentPeriod() const { return season_; }
  int64_t GetPassOverTime() const { return season_.endtime(); }

  // --- Levels ---
  static int BpScore();
  int GetCurLevel(int score = BpScore()) const;
  // Of the score, what lies beyond the present level.
  int GetCruLevelScore() const;
  const std::vector<GoldenPassRewardLevel>& GetConfigDataList() const { return levels_; }
  const GoldenPassRewardLevel* GetPassConfigDataByIndex(int index) const;  // or null
  int GetCurPassMaxLevel() const { return int(levels_.size()); }
  // The level at which the player last saw the rewards, and the note that they see them now.
  int GetGoldPassOldLevel() const {
    return std::clamp(seenLevel_, kDefaultLevel, std::max(GetCurLevel(), kDefaultLevel));
  }
  void SetRewardViewDic();

  // --- Rewards ---
  bool IsClaimed(PassTrack track, int index) const { return claims_[size_t(track)].contains(index); }
  bool CanClaim(PassTrack track, const GoldenPassRewardLevel& level) const;
  // Its chest lets the player pick first.
  static bool IsChoice(PassTrack track, const GoldenPassRewardLevel& level);
  // The first level with a reward that waits, or 0.
  int GetDrawNewReward() const;
  int UnclaimedAwardCount = 0;
  void CheckDrawRewardCount();
  // Nothing happens unless it can be claimed.
  void Claim(PassTrack track, int index, Object* from);
  void ShowRewardDialog(int rewardIndex);
  // What the shop praises the premium track for: the first reward of each level, each once. Buffs have a
  // list of their own, and of a chest nobody knows yet what it will bring.
  struct ShopRewards {
    std::set<int> goods, buildings;
  };
  ShopRewards GetShopGoldenPassDialogRewardList() const;

  // --- The find box, beyond the last level ---
  int GetBpFindBoxScore() const {
    return std::max(season_.detail().chestconfig().score(), 0);
  }  // 0: there is none
  int FindBoxCount() const;
  void GetBpChestOpen();

  // --- Tasks ---
  Tasks dailyTaskInfos, challengeTaskInfos;
  const ws::TaskCommonInfo* FindTask(int taskId) const;  // or null
  static bool IsClaimed(const ws::TaskCommonInfo& task) {
    return task.taskinfo().medaltaskstatus() == ws::Status_AlGet;
  }
  static bool CanClaim(const ws::TaskCommonInfo& task);
  int CompleteTaskCount() const;
  void ClaimTask(int taskId, Object* from);
  // The challenges of the next release.
  std::vector<ws::BpChallengeTaskConfig> GetUnChallengeTaskInfos() const;
  int64_t ReleaseTime(const ws::BpChallengeTaskConfig& task) const;

  // --- Buffs ---
  // The premium track's buffs that are shown, by the levels that unlock them.
  std::vector<int> GetShownBuffs() const;
  // What the buff is worth now, and from the next level that raises it; 0 and INT32_MAX for none.
  int GetBuffValue(int buffId) const { return buffs_.contains(buffId) ? buffs_.at(buffId).val() : 0; }
  int GetNextLevelBuffValue(int buffId) const;
  // The buff's values, by the levels that grant them.
  std::map<int, int> GetBuffLevelConfig(int buffId) const;
  // As the player reads it: "15%", or "+2" for what is counted.
  static std::string BuffAmount(int buffId, int value);
  // The most that the buff is worth at any level, or 0.
  int GetBuffMaxValue(int buffId) const;
  bool CheckBuffIsOwned(int buffId) const { return GetBuffValue(buffId) != 0; }
  // The kinds of buildings to which it adds slots.
  std::vector<int> GetBuffProductBuildIds() const;
  // Levels, or 0: the first that grants it, the first at which it waits, and where its button leads.
  int GetBuffUnLockLevel(int buffId) const;
  int GetCanDrawBpIndex(int buffId) const;
  int GetBuffBtnJumpIndex(int buffId) const;

  // Golden until that time, else plain.
  void SetBpGoldenName(Text& name, int64_t goldenUntil) const;

 private:
  void Changed();
  void GetRewardViewDic();
  void GetBPReward(PassTrack track, int index, const std::vector<int>& selectIndex = {});
  void GetBpOptionalChest(PassTrack track, int index, int chestId);

  int seasonId_ = 0;
  ws::BpInfo season_;
  std::vector<GoldenPassRewardLevel> levels_;
  std::array<std::set<int>, 2> claims_;  // levels, by track
  std::map<int, ws::Buff> buffs_;        // by id
  int seenLevel_ = kDefaultLevel;
};

inline GoldenPassModule& GoldenPass() { return Modules::GoldenPassModule(); }

}  // namespace game
