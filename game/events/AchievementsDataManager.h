// Achievements with their stages and tasks, the medals of the profile, and the counters of the player's life.
// Their views are in achievements/.
#pragma once
#include "engine/core/Phrase.h"
#include "engine/ui/SkinShapes.h"
#include "game/config/records/AchievementConfig.h"
#include "game/events/achievements/NewMedalModel.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Published on the event bus when the achievements, the medals and the counters have changed.
struct RefreshAchievementPanelData {};
struct RefreshMedalPanel {};
struct RefreshExperienceInfo {};

// A stage of an achievement, by its first task.
struct AchievementStage {
  int id = 0;
  ws::MedalTaskInfo task;
  AchievementConfData conf;

  bool IsClaimed() const { return task.medaltaskstatus() == ws::Status_AlGet; }
  bool CanClaim() const { return task.medaltaskstatus() == ws::Status_CanGet; }
  std::string_view State() const { return IsClaimed() ? "Finished" : CanClaim() ? "Claimable" : "Open"; }
  std::string Progress() const;  // "3/10"
  Phrase Title() const;
  Phrase Description() const;
  Phrase FinishDate() const;
};

class AchievementsDataManager : public BaseModule {
 public:
  AchievementsDataManager() : BaseModule(ModuleType::Farm) {}
  void Init() override { medals.Init(); }
  void ModuleUpdate() override;

  // --- Achievements ---
  void GetMedalInfo();
  void GetMedal(int medalId, int stageId);
  // Nothing happens unless its reward waits.
  void GetMedalTaskReward(int medalId, AchievementStage stage, Object* from);
  void PushGetMedalResp(const ws::Resp& resp);
  void PushGetMedalInfoResp(const ws::Resp& resp);
  void PushGetMedalTaskResp(const ws::Resp& resp);
  void OnGetMedalTaskTipMessage(const ws::MedalTaskTipMessage& message);

  // The unfinished first, then by their ids.
  std::vector<std::pair<int, ws::MedalStageInfos>> GetSortedAchievementInfoList() const;
  // In their order, but for those that the configuration doesn't know.
  std::vector<AchievementStage> StagesOf(int medalId) const;
  // The place of the first that isn't claimed, else of the last.
  static size_t CurrentStage(const std::vector<AchievementStage>& stages);
  int GetAchievementFinishStage(int medalId) const;
  int GetAchievementStageNum(int medalId) const { return int(StagesOf(medalId).size()); }
  bool CheckAchievementFinish(int medalId) const {
    return GetAchievementFinishStage(medalId) == GetAchievementStageNum(medalId);
  }
  // The medal that the task belongs to, or 0.
  int GetAchievementIdByTaskId(int taskId) const;
  int GetRedPointNum() const;  // rewards that the player can collect
  int64_t cityCenterUid = 0;   // has a bubble while any does

  // --- Medals ---
  void SendGetNewMedalInfosReq();
  void OnGetNewMedalInfosRsp(const ws::Resp& resp);
  void OnPushNewMedalChange(const ws::PushNewMedalChange& message);
  NewMedalModel medals;
  // 0 before the first.
  static int GetMedalStage(const ws::MedalInfoV2& medal);

  // --- Counters ---
  void OnSCUserExperienceInfo(const ws::PushUserExperience& message);
  std::map<int, int> experience;  // by ExperienceType

 private:
  // False for a refusal, of which the player is told.
  template <class Reply>
  bool Accept(const ws::Resp& resp);
  void Changed();

  std::map<int, ws::MedalStageInfos> achievements_;  // by id
  bool isBubbleStale_ = false;
};

}  // namespace game
