/*
 * Keeps the player's achievements, medals and experience counters as the server reports them, and
 * tells the views through the event bus when they change. Replies about achievements go through
 * Accept, which replaces the whole map and calls Changed. Claiming a reward marks it in the map
 * before the server answers, and a refusal fetches the map anew. The bubble over the city hall is
 * only marked as stale by a change and brought up to date later in ModuleUpdate.
 */
#include "game/events/AchievementsDataManager.h"

#include "engine/core/EventBus.h"
#include "game/base/kits/StringKit.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/achievements/MedalChangeDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Payload.h"
#include "game/rules/TaskType.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/FeatureBubbles.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

const AchievementConfig& Achievements() {
  return *GameManager::ConfigModule().newConfigTable.achievementConfig;
}

}  // namespace

std::string AchievementStage::Progress() const {
  return StringKit::OutOf(task.medaltaskprogress(), conf.configNum);
}

Phrase AchievementStage::Title() const {
  constexpr const char* kSuffixes[] = {" I", " II", " III", " IV", " V", " VI"};
  // The stage counts from 1 and is clamped to the six numerals: 2 gives " II", 0 gives " I" and 9
  // gives " VI".
  return LanguageHelper::Text(conf.name) +
         kSuffixes[std::clamp(conf.stage, 1, int(std::size(kSuffixes))) - 1];
}

Phrase AchievementStage::Description() const {
  // With a time limit the text takes two values, the limit first and the target second.
  return conf.timeLimit == 0 ? LanguageHelper::Format(conf.languageKey, conf.configNum)
                             : LanguageHelper::Format(conf.languageKey, conf.timeLimit, conf.configNum);
}

Phrase AchievementStage::FinishDate() const {
  // The finish time is in seconds since 1970 and is cut down to whole days in UTC, so the date may
  // differ from the player's local one.
  const std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(
      std::chrono::sys_seconds(std::chrono::seconds(task.medaltaskfinishtime()))));
  return LanguageHelper::Format("time_ymd", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}

// The city hall may not stand yet when the server speaks.
void AchievementsDataManager::ModuleUpdate() {
  // While the game loads, the flag isn't touched, so a change from that time is still handled
  // afterwards. Otherwise reading it also clears it, and several changes between two updates cost
  // one refresh.
  if (Run::Get<Situation>().isLoading || !std::exchange(isBubbleStale_, false)) return;
  const Construction* hall = Run::Get<BuildDataManager>().GetConstruction(cityCenterUid);
  if (!hall) return;
  GameManager::BubbleModule().Keep<BubbleAchievement>(*hall->object, GetRedPointNum() > 0);
}

// --- Achievements ---

void AchievementsDataManager::GetMedalInfo() {
  WebsocketClient::SendEvent("achv.medal.info", ws::GetMedalReq());
}

void AchievementsDataManager::GetMedal(int medalId, int stageId) {
  WebsocketClient::SendEvent("achv.medal.get", ws::GetMedalReq({.medalid = medalId, .medalstage = stageId}));
}

void AchievementsDataManager::GetMedalTaskReward(int medalId, AchievementStage stage, Object* from) {
  if (!stage.CanClaim()) return;
  ws::MedalTaskInfo& task = (*(*achievements_[medalId].mutable_medalstageinfo())[stage.id]
                                  .mutable_medaltaskinfo())[stage.conf.medalTaskId];
  // Marked as claimed before the reply, so a stage that is fetched from now on can't be claimed
  // again. The stage in hand is a copy and keeps its old status.
  task.set_medaltaskstatus(ws::Status_AlGet);
  task.set_medaltaskfinishtime(DateUtil::NewDate());
  const ws::GetMedalTaskReq request(
      {.medalid = medalId, .medalstage = stage.id, .medaltaskid = stage.conf.medalTaskId});
  // Only shown: a refusal of this request doesn't fetch the player's counts anew.
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = stage.conf.taskReward, .addData = AddData::Later, .startObject = from});
  WebsocketClient::SendEvent("achv.medal.task", request);
  Changed();
}

template <class Reply>
bool AchievementsDataManager::Accept(const ws::Resp& resp) {
  const Reply reply = ReadPayload<Reply>(resp);
  // Medals that the reply leaves out vanish, as the map is replaced and not merged. This happens
  // before the error is looked at, so a refusal that carries medals still updates them.
  if (reply.has_medalinfo() && Underway::IsCurrent()) {
    achievements_ = {reply.medalinfo().medalstageinfos().begin(), reply.medalinfo().medalstageinfos().end()};
    Changed();
  }
  // The error of the envelope goes first, and the one inside the reply counts only if that is 0.
  const int error = resp.pushdata().errcode() != 0 ? resp.pushdata().errcode() : reply.commonresp().errcode();
  if (error == 0) return true;
  LogWarning("{} Error, errCode:{}", reply.GetTypeName(), error);
  Toast("achv_refused");
  return false;
}

void AchievementsDataManager::PushGetMedalResp(const ws::Resp& resp) { Accept<ws::GetMedalResp>(resp); }
void AchievementsDataManager::PushGetMedalInfoResp(const ws::Resp& resp) {
  Accept<ws::GetMedalInfoResp>(resp);
}
void AchievementsDataManager::PushGetMedalTaskResp(const ws::Resp& resp) {
  // GetMedalTaskReward has already marked the reward as claimed, so a refusal needs the server's
  // state to undo that.
  if (!Accept<ws::GetMedalTaskResp>(resp)) GetMedalInfo();
}

void AchievementsDataManager::OnGetMedalTaskTipMessage(const ws::MedalTaskTipMessage& message) {
  GetMedalInfo();
  // The popup takes the stage counted from 0, so stage 3 is passed as 2. A task that the
  // configuration doesn't know gets no popup, though the achievements are fetched all the same.
  if (const AchievementConfData* task = Achievements().GetAchievementConfData(message.medaltaskid()))
    AchievementPopup::ShowTipMessage(task->medalTaskId, task->stage - 1);
}

void AchievementsDataManager::Changed() {
  isBubbleStale_ = true;
  Publish(RefreshAchievementPanelData());
  Publish(PushUpdateTask{{TaskType::AchievementTask}});
}

std::vector<std::pair<int, ws::MedalStageInfos>> AchievementsDataManager::GetSortedAchievementInfoList()
    const {
  std::vector<std::pair<int, ws::MedalStageInfos>> all(achievements_.begin(), achievements_.end());
  // The map gives the medals by id, and the stable partition keeps that order within both halves.
  // If 1 and 3 are finished and 2 and 4 are not, the result is 2, 4, 1, 3. A medal without any
  // known stage counts as finished, since 0 equals 0.
  std::ranges::stable_partition(all,
                                [this](const auto& medal) { return !CheckAchievementFinish(medal.first); });
  return all;
}

std::vector<AchievementStage> AchievementsDataManager::StagesOf(int medalId) const {
  std::vector<AchievementStage> stages;
  if (!achievements_.contains(medalId)) return stages;
  for (const auto& [id, stage] : achievements_.at(medalId).medalstageinfo()) {
    // Protobuf maps have no fixed order. Copying to a sorted map makes the first task the one with
    // the lowest id, and the stages are sorted at the end for the same reason. Stages without
    // tasks are left out, so a place in the result need not match a stage's id.
    const std::map<int, ws::MedalTaskInfo> tasks(stage.medaltaskinfo().begin(), stage.medaltaskinfo().end());
    const AchievementConfData* conf =
        tasks.empty() ? nullptr : Achievements().GetAchievementConfData(tasks.begin()->first);
    if (conf) stages.push_back({id, tasks.begin()->second, *conf});
  }
  std::ranges::sort(stages, {}, &AchievementStage::id);
  return stages;
}

size_t AchievementsDataManager::CurrentStage(const std::vector<AchievementStage>& stages) {
  // If the first two of three stages are claimed, the result is 2, and it is still 2 once all
  // three are. An empty list gives 0, so callers must check for that before they use it as an
  // index.
  size_t place = 0;
  while (place + 1 < stages.size() && stages[place].IsClaimed()) ++place;
  return place;
}

int AchievementsDataManager::GetAchievementFinishStage(int medalId) const {
  return int(std::ranges::count_if(StagesOf(medalId), &AchievementStage::IsClaimed));
}

int AchievementsDataManager::GetAchievementIdByTaskId(int taskId) const {
  const AchievementConfData* task = Achievements().GetAchievementConfData(taskId);
  return task ? task->medalId : 0;
}

int AchievementsDataManager::GetRedPointNum() const {
  if (!IsOpen(UnlockModuleType::CityHall)) return 0;
  int count = 0;
  // Looks at every task of every stage, not just the first task that StagesOf takes, and needs no
  // configuration for them.
  for (const auto& [medalId, medal] : achievements_)
    for (const auto& [stageId, stage] : medal.medalstageinfo())
      for (const auto& [taskId, task] : stage.medaltaskinfo())
        count += task.medaltaskstatus() == ws::Status_CanGet;
  return count;
}

// --- Medals ---

void AchievementsDataManager::SendGetNewMedalInfosReq() {
  WebsocketClient::SendEvent("achv.medal.info.new", ws::GetNewMedalInfosReq());
}

void AchievementsDataManager::OnGetNewMedalInfosRsp(const ws::Resp& resp) {
  const auto reply = ReadPayload<ws::GetNewMedalInfosRsp>(resp);
  // Merged by id, so medals that this reply doesn't mention stay as they were.
  for (const ws::MedalInfoV2& medal : reply.medalinfos()) medals.MedalDataDic[medal.medalid()] = medal;
  Publish(RefreshMedalPanel());
}

void AchievementsDataManager::OnPushNewMedalChange(const ws::PushNewMedalChange& message) {
  if (message.medalinfos().empty()) return;
  for (const ws::MedalInfoV2& medal : message.medalinfos()) {
    medals.MedalDataDic[medal.medalid()] = medal;
    // Ends as the last medal of the message, which the popup shows. The dialog below shows the one
    // at the lowest stage, and the two may differ.
    medals.LastChangeMedalId = medal.medalid();
  }
  // The check for an empty list above makes sure that there is a lowest one. It is copied, as the
  // dialog may open after the message is gone.
  const ws::MedalInfoV2 lowest = *std::ranges::min_element(message.medalinfos(), {}, GetMedalStage);
  // Each is another medal, and so has no name.
  GameManager::UIModule().ShowModuleDialogOrCache({"", [lowest] { UI::Show<MedalChangeDialog>({lowest}); }});
  NewMedalPopup::ShowTipMessage(medals.LastChangeMedalId);
}

int AchievementsDataManager::GetMedalStage(const ws::MedalInfoV2& medal) {
  // A medal without an id counts as stage 1, while an id that the configuration doesn't know gives
  // 0.
  if (medal.medalid() == 0) return 1;
  const MedalInfoConfData* row = NewMedalModel::GetMedalInfoConfData(medal.medalid());
  int next = 0;
  return row ? NewMedalModel::GetMedalStage(row->medalType, medal.medalprogress(), row->pointStage, next) : 0;
}

void AchievementsDataManager::OnSCUserExperienceInfo(const ws::PushUserExperience& message) {
  // The numbers are totals that replace the old ones: a counter at 12 that comes in as 15 becomes
  // 15, not 27. Counters that aren't in the message keep their value.
  for (const ws::ExperienceInfo& counter : message.data()) experience[counter.id()] = counter.num();
  Publish(RefreshExperienceInfo());
}

}  // namespace game
