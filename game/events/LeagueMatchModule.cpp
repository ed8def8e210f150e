#include "game/events/LeagueMatchModule.h"

#include "engine/core/EnumNames.h"
#include "engine/core/EventBus.h"
#include "engine/core/Lookup.h"
#include "engine/core/SettingsStore.h"
#include "game/art/icons/Icons.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/LeagueConfig.h"
#include "game/events/leagues/LeagueEntranceDialog.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/net/WebsocketClient.h"
#include "game/orders/PlaneDialog.h"
#include "game/player/CommonItems.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Payload.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

using enum LeagueMatchType;
using enum LeagueMatchCycleType;
using enum LeagueMatchRangeType;

enum RewardStatus { kCanDraw = 1, kClaimed };
constexpr int kResidentEvent = 101, kRotationEvent = 102;
constexpr const char* kNoName = "----";

const LeagueConfig& Config() { return *GameManager::ConfigModule().newConfigTable.leagueConfig; }

bool IsCanShow(LeagueMatchType type) { return GameManager::UnlockControlModule().IsCanShow(int(type)); }

// "leagueMatch_{0}_name" with the league's name.
Phrase TextOf(std::string_view key, LeagueMatchType type) {
  return LanguageHelper::Text(fmt::format(fmt::runtime(key), EnumName(type)));
}

int FirstScore(const ItemConf& item) {
  const std::vector<ItemConf>& scores = ItemInfo::GetItemLeagueScore(item.id);
  return scores.empty() ? 0 : scores.front().num;
}

void GoTo(int unitId, std::function<void()> onArrival) {
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  GameManager::TaskModule().JumpToUnit(unitId, false, std::move(onArrival));
}

void GoToGame(GameModuleId game) {
  GoTo(int(SpecialBuildingUnitId::GameRoom), [game] {
    GameplayMainDialog::ShowDialog();
    HuaRongDaoDialog::ShowDialog(game);
  });
}

void GoToEvents() {
  constexpr int kExpeditionEvent = 6;
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  GameManager::TaskModule().LeadTo(kExpeditionEvent);
  UI::Show<ActivityDialog>();
}

void GoToShips() {
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  GameManager::TaskModule().JumpToHarborBuild();
}

}  // namespace

// --- One league ---

void LeagueMatchData::SetLeagueMatchScore(int score) {
  for (auto& ranking : seasonData_) ranking.SelfRankInfo.set_score(score);
}

void LeagueMatchData::ClearSeasonData() {
  ClearSeasonAllRewards();
  for (auto& ranking : seasonData_) ranking.RankList.clear();
}

// --- The server's word ---

void LeagueMatchModule::Init() {
  subscriptions_ +=
      GameManager::BuildTimeManager().UpdateAction.Subscribe([this] { CheckLeagueMatchFinishTime(); });
  SendLeagueMatchSeasonDataReq(Harbor);
}

void LeagueMatchModule::AcceptPushUserLeagueInfos(const ws::PushUserLeagueInfos& message) {
  for (const ws::PushUserLeagueInfo& info : message.userleagueinfos()) {
    const LeagueMatchType type = GetLeagueMatchType(info.leaguetype());
    RefreshCurLeagueMatchType(type);
    LeagueMatchData& data = Running(type);
    data.RoomLevel = info.roomlevel();
    data.EndTimeStamps = info.seasonendtime();
    data.SetLeagueMatchScore(info.score());
  }
  showLeagueMatchType_.assign(message.showleaguetype().begin(), message.showleaguetype().end());
  NoteEnds();
}

void LeagueMatchModule::AcceptGetPersonalLeagueRankRespV2(const ws::Resp& resp) {
  if (resp.pushdata().errcode() != 0) return;
  const auto reply = ReadPayload<ws::GetPersonalLeagueRankRespV2>(resp);
  const LeagueMatchType type = GetLeagueMatchType(reply.leaguetype());
  if (reply.rankinfolist().empty()) {
    LeagueMatchData& data = Running(type);
    data.ClearSeasonData();
    data.EndTimeStamps = 0;
    data.IsOpen = false;
    return Publish(RefreshLeagueMatch{type});
  }

  int64_t end = 0;
  for (const ws::LeagueRankInfo& info : reply.rankinfolist()) end = std::max(end, info.seasonendtime());
  const bool isOver = end <= DateUtil::NewDate();
  // The ended season stands beside the next one: that goes on while the rewards wait.
  if (!isOver) results_.erase(type);
  LeagueMatchData& data = isOver ? results_[type] : Running(type);
  for (const ws::LeagueRankInfo& info : reply.rankinfolist()) {
    if (info.ranktype() != int(RoomLeague) && info.ranktype() != int(GlobalLeague)) continue;
    data.GetSeasonData(LeagueMatchRangeType(info.ranktype())) = {
        {info.ranklist().begin(), info.ranklist().end()},
        info.seasonrwdlist().empty() ? std::vector<ItemConf>() : ToItemConfs(info.seasonrwdlist(0).rewards()),
        info.selfrankinfo()};
    if (info.ranktype() == int(RoomLeague)) data.RoomLevel = info.roomlevel();
    if (GetLeagueMatchCycleType(type) == GameResident)
      data.GetSeasonData(RoomLeague) = {{}, {}, info.selfrankinfo()};
  }
  data.IsOpen = true;
  data.EndTimeStamps = end;
  if (!isOver) RefreshCurLeagueMatchType(type);
  NoteEnds();
  Publish(RefreshLeagueMatch{type});
}

void LeagueMatchModule::PushPushLeagueStatusInfo(const ws::Resp& resp) {
  const auto message = ReadPayload<ws::PushLeagueStatusInfo>(resp);
  status_.clear();
  for (const ws::LeagueStatusInfo& info : message.leaguestatusinfo())
    status_[info.leaguetype()] = info.status();
  Publish(LeagueStatusEvent());
}

void LeagueMatchModule::AcceptLeagueMatchChangeEvent(const ws::PushLeagueInfoChange& message) {
  const LeagueMatchType type = GetLeagueMatchType(message.leaguetype());
  const LeagueMatchType next = GetLeagueMatchType(message.nextleaguetype());
  if (type == None || !IsModuleUnlock()) return;
  if (message.changetype() == ws::END) {
    if (next == None) return;
    RefreshCurLeagueMatchType(next);
    if (GetLeagueMatchCycleType(type) == Resident &&
        GameManager::UIModule().GetDialogByName("LeagueEntranceDialog"))
      SendLeagueMatchSeasonDataReq(type);
  }
  cacheChangeEvent_[type] = message.changetype();
  GameManager::UIModule().ShowModuleDialogOrCache(
      {"LeagueEntranceDialog", [] { GameManager::LeagueMatchModule().CheckLeagueMatchChangeEvent(); }});
}

void LeagueMatchModule::CheckLeagueMatchChangeEvent() {
  for (const auto& [type, change] : std::exchange(cacheChangeEvent_, {})) {
    const LeagueMatchCycleType cycle = GetLeagueMatchCycleType(type);
    if (change == ws::START || (change == ws::END && cycle == Resident)) ShowLeagueMatchDialog(cycle, type);
  }
}

void LeagueMatchModule::SendLeagueMatchSeasonDataReq(LeagueMatchType type) {
  ws::GetPersonalLeagueRankReq request;
  request.set_leaguetype(int(type));
  WebsocketClient::SendEvent("activity.league.info", request);
}

void LeagueMatchModule::SendActivityLeagueRewardReq(LeagueMatchType type) {
  results_.erase(type);
  ws::GetLeagueRewardReq request;
  request.set_leaguetype(int(type));
  WebsocketClient::SendEvent("activity.league.reward", request);
}

void LeagueMatchModule::ClearSeasonRewards(LeagueMatchType type) {
  if (auto* result = FindValue(results_, type)) result->ClearSeasonAllRewards();
}

// --- Seasons ---

const LeagueMatchData& LeagueMatchModule::Running(LeagueMatchType type) const {
  static const LeagueMatchData kNone;
  const auto found = running_.find(type);
  return found != running_.end() ? found->second : kNone;
}

const LeagueMatchData& LeagueMatchModule::GetLeagueMatchData(LeagueMatchType type) const {
  const auto result = results_.find(type);
  return result != results_.end() ? result->second : Running(type);
}

LeagueMatchType LeagueMatchModule::GetLeagueMatchType(int id) {
  const bool isKnown = (id >= int(None) && id <= int(Harbor)) || id == int(LaborUnion);
  return isKnown ? LeagueMatchType(id) : None;
}

LeagueMatchType LeagueMatchModule::GetCurLeagueMatchTypeByCycleType(LeagueMatchCycleType cycle) const {
  return cycle == Rotation ? curRotationType_ : cycle == Resident ? curResidentType_ : None;
}

// The ships' league is always there too, but orders score in that of the orders.
void LeagueMatchModule::RefreshCurLeagueMatchType(LeagueMatchType type) {
  if (type == Order) curResidentType_ = type;
  if (GetLeagueMatchCycleType(type) == Rotation) curRotationType_ = type;
}

bool LeagueMatchModule::IsModuleUnlock() const {
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::LeagueMatchModule);
}

bool LeagueMatchModule::CheckLeagueIsJoin(LeagueMatchType type) const {
  return Running(type).EndTimeStamps > DateUtil::NewDate();
}

bool LeagueMatchModule::CheckShowResidentLeagueMatchScore() const {
  return IsModuleUnlock() && CheckLeagueIsJoin(curResidentType_);
}

void LeagueMatchModule::NoteEnds() {
  nextEnd_ = 0;
  for (const auto& [type, data] : running_)
    if (data.EndTimeStamps > 0 && (nextEnd_ == 0 || data.EndTimeStamps < nextEnd_))
      nextEnd_ = data.EndTimeStamps;
}

// Each frame, so it mostly compares two numbers.
void LeagueMatchModule::CheckLeagueMatchFinishTime() {
  if (nextEnd_ == 0 || DateUtil::NewDate() < nextEnd_) return;
  for (auto& [type, data] : running_)
    if (data.EndTimeStamps > 0 && data.EndTimeStamps <= DateUtil::NewDate()) data = {};
  NoteEnds();
}

// --- The configuration ---

const RotationLeagueMatchConfData* LeagueMatchModule::GetLeagueMatchConfData(LeagueMatchType type) {
  return FindRow(Config().leagueTypeTargetItems, &RotationLeagueMatchConfData::typeId, int(type));
}
LeagueMatchCycleType LeagueMatchModule::GetLeagueMatchCycleType(LeagueMatchType type) {
  const RotationLeagueMatchConfData* row = GetLeagueMatchConfData(type);
  return row ? LeagueMatchCycleType(row->cycleType) : Resident;
}
int LeagueMatchModule::GetLeagueMatchScore(LeagueMatchType type) {
  const RotationLeagueMatchConfData* row = GetLeagueMatchConfData(type);
  return row ? row->condition : 0;
}
bool LeagueMatchModule::CheckLeagueIsUnlock(LeagueMatchType type) const {
  const RotationLeagueMatchConfData* row = GetLeagueMatchConfData(type);
  return row && GetLeagueMatchData(type).LeagueMatchScore() >= row->condition;
}
int LeagueMatchModule::GetScoreKeyByMatchType(LeagueMatchType type) {
  return GetLeagueMatchCycleType(type) == Resident ? kResidentLeagueMatchScoreKey
                                                   : kRotationLeagueMatchScoreKey;
}

std::vector<ItemConf> LeagueMatchModule::GetRewardListByRank(LeagueMatchType type, LeagueMatchRangeType range,
                                                             int rank) const {
  const int room = GetLeagueMatchData(type).RoomLevel;
  for (const LeagueMatchConfData& row : Config().personalLeagueRwd) {
    if (row.rank == rank && row.rankType == int(range) && (range == GlobalLeague || row.level == room) &&
        std::ranges::count(row.matchTypeList, int(type)) > 0)
      return row.rewardList;
  }
  return {};
}

std::vector<ItemConf> LeagueMatchModule::GetAllRewardListByRank(LeagueMatchType type, int roomRank,
                                                                int globalRank) const {
  std::vector<ItemConf> all = GetRewardListByRank(type, RoomLeague, roomRank);
  for (const ItemConf& reward : GetRewardListByRank(type, GlobalLeague, globalRank)) all.push_back(reward);
  return all;
}

// --- Scores ---

bool LeagueMatchModule::CheckItemShowRotationLeagueMatchScore(int itemId) const {
  const RotationLeagueMatchConfData* row = GetLeagueMatchConfData(curRotationType_);
  return IsModuleUnlock() && row && std::ranges::count(row->targetItems, itemId) > 0 &&
         CheckLeagueIsJoin(curRotationType_);
}

ItemConf LeagueMatchModule::GetScoreRewardByItem(LeagueMatchType type, const std::vector<ItemConf>& goods) {
  int score = 0;
  for (const ItemConf& item : goods) score += FirstScore(item) * item.num;
  return {GetScoreKeyByMatchType(type), score};
}

int LeagueMatchModule::GetScoreAllCount(const std::vector<ItemConf>& goods) {
  int score = 0;
  for (const ItemConf& item : goods)
    for (const ItemConf& each : ItemInfo::GetItemLeagueScore(item.id)) score += each.num * item.num;
  return score;
}

std::vector<ItemConf> LeagueMatchModule::AddRotationLeagueMatchScore(int itemId) {
  const LeagueMatchType type = curRotationType_;
  const RotationLeagueMatchConfData* row = GetLeagueMatchConfData(type);
  if (!row || !IsCanShow(type) || !CheckLeagueIsJoin(type) ||
      std::ranges::count(row->targetItems, itemId) == 0)
    return {};
  const ItemConf score = GetScoreRewardByItem(type, {{itemId, 1}});
  AddLeagueMatchScore(type, score.num);
  return {score};
}

std::vector<ItemConf> LeagueMatchModule::AddResidentLeagueMatchScore(const std::vector<ItemConf>& goods) {
  if (!CheckShowResidentLeagueMatchScore()) return {};
  const ItemConf score = GetScoreRewardByItem(curResidentType_, goods);
  AddLeagueMatchScore(curResidentType_, score.num);
  return {score};
}

std::vector<ItemConf> LeagueMatchModule::AddHarborLeagueMatchScore(const std::vector<ItemConf>& goods) {
  const bool isShown = std::ranges::count(showLeagueMatchType_, int(Harbor)) > 0;
  if (!isShown || !IsModuleUnlock() || !CheckLeagueIsJoin(Harbor)) return {};
  const int score = GetScoreAllCount(goods);
  AddLeagueMatchScore(Harbor, score);
  return {{kHarborLeagueMatchScoreKey, score}};
}

void LeagueMatchModule::AddLeagueMatchScore(LeagueMatchType type, int score) {
  LeagueMatchData& data = Running(type);
  data.SetLeagueMatchScore(data.LeagueMatchScore() + score);
}

// --- Badges ---

int LeagueMatchModule::GetAllLeagueReaCount() const {
  return int(std::ranges::count_if(status_, [](const auto& league) {
    return league.second == kCanDraw && GameManager::UnlockControlModule().IsCanShow(league.first);
  }));
}

bool LeagueMatchModule::GetLeagueReaCountByMatchType(LeagueMatchType type) const {
  const bool isRotation = GetLeagueMatchCycleType(type) == Rotation;
  return IsCanShow(type) && std::ranges::any_of(status_, [&](const auto& league) {
           const LeagueMatchType other = GetLeagueMatchType(league.first);
           return league.second == kCanDraw &&
                  (isRotation ? GetLeagueMatchCycleType(other) == Rotation : other == type);
         });
}

void LeagueMatchModule::UpdateRedDot(LeagueMatchType type) {
  if (auto* league = FindValue(status_, int(type))) *league = kClaimed;
  Publish(LeagueStatusEvent());
}

bool LeagueMatchModule::GetIsNewLeagueMatch(LeagueMatchType type, int64_t seasonEnd) {
  return seasonEnd > DateUtil::NewDate() &&
         Run::Get<SettingsStore>().GetInt(EnumName(type)) != Low32(seasonEnd);
}
void LeagueMatchModule::SetNewLeagueMatch(LeagueMatchType type, int64_t seasonEnd) {
  if (seasonEnd > DateUtil::NewDate()) Run::Get<SettingsStore>().SetInt(EnumName(type), Low32(seasonEnd));
}

// --- Texts and pictures ---

Phrase LeagueMatchModule::GetLeagueMatchNameByMatchType(LeagueMatchType type) {
  return type == LaborUnion ? LanguageHelper::Text("labor_league")
         : type == None     ? Phrase(kNoName)
                            : TextOf("leagueMatch_{0}_name", type);
}

Phrase LeagueMatchModule::GetLeagueMatchDesByMatchType(LeagueMatchType type) {
  return type == None ? Phrase(kNoName) : TextOf("leagueMatch_{0}_ui_challenge_desc", type);
}

Phrase LeagueMatchModule::GetLeagueMatchRoomNameByMatchTypeAndRoomLevel(LeagueMatchType type, int roomLevel) {
  if (type == None || roomLevel <= 0) return Phrase(kNoName);
  if (GetLeagueMatchCycleType(type) == GameResident) return TextOf("leagueMatch_{0}", type);
  return LanguageHelper::Text(fmt::format("leagueMatch_{}_room_level{}", EnumName(type), roomLevel));
}

Phrase LeagueMatchModule::GetRoomNameByRoomLevel(int level) {
  return LanguageHelper::Text(fmt::format("leagueMatch_room_level{}", level));
}

std::string LeagueMatchModule::GetRoomIconByRoomLevel(int level) {
  constexpr int kMedals = 5;
  return fmt::format("LeagueMedalLevel{}", level >= 1 && level <= kMedals ? level : 1);
}

std::string LeagueMatchModule::GetLeagueMatchPath(LeagueMatchType type) {
  return fmt::format("{}_Icon", EnumName(type));
}

Phrase LeagueMatchModule::GetContinueTip(const std::vector<ItemConf>& rewards, int rank) {
  return rewards.empty() ? LanguageHelper::Text("end_check_ranking")
                         : LanguageHelper::Format("end_check_reward_ranking", rank);
}

// --- Ways ---

void LeagueMatchModule::ShowLeagueMatchDialog(LeagueMatchCycleType cycle, LeagueMatchType type) const {
  if (type == None) return Toast("leagueMatch_unknown_league");
  LeagueEntranceDialog::ShowDialog(
      LeagueEntranceDialogContext{cycle == GameResident ? GlobalLeague : RoomLeague, type, cycle});
}

LeagueMatchType LeagueMatchModule::GetLeagueMatchTypeByActivityType(int activityType) const {
  return activityType == kResidentEvent ? Order : activityType == kRotationEvent ? curRotationType_ : None;
}

Phrase LeagueMatchModule::GetLeagueMatchActivityTimeStr(int activityType) const {
  const int64_t end = GetLeagueMatchEndTime(GetLeagueMatchTypeByActivityType(activityType));
  if (end <= DateUtil::NewDate()) return LanguageHelper::Text("leagueMatch_timeOver_tip");
  return LanguageHelper::Text("ActivityEndTime") + DateUtil::Duration(int(end - DateUtil::NewDate()));
}

void LeagueMatchModule::ShowLeagueMatchActivityDialog(int activityType) const {
  const LeagueMatchType type = GetLeagueMatchTypeByActivityType(activityType);
  ShowLeagueMatchDialog(GetLeagueMatchCycleType(type), type);
}

std::function<void()> LeagueMatchModule::GoActionOf(LeagueMatchType type) {
  switch (type) {
    case Order:
      return [] { GoTo(kFreightStation, [] { PlaneDialog::ShowDialog(OrderPanelType::Self); }); };
    case Match:
      return [] { GoToGame(GameModuleId::Match); };
    case HuaRongDao:
      return [] { GoToGame(GameModuleId::HuaRongDao); };
    case IsLand:
      return GoToEvents;
    case Harbor:
      return GoToShips;
    case LaborUnion:
      return [] { Toast("LaborUnion_bubble_go"); };
    default:
      return nullptr;
  }
}

void LeagueMatchModule::OnClickGoBtnEvent(LeagueMatchType type) {
  if (const std::function<void()> go = GoActionOf(type)) go();
}

}  // namespace game
