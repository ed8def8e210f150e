/*
 * Follows league seasons as they begin and end, and books the points that the player's goods earn.
 * Season changes wait in cacheChangeEvent_ until the UI module runs the callback that opens their
 * dialogs. The methods that add points check first that the league is open to the player, then
 * book the score and return it as items, or return an empty list. The last methods turn an event's
 * number into a league for the list of live events.
 */
#include "game/events/LeagueMatchModule.h"

#include "game/config/language/LanguageHelper.h"
#include "game/config/records/LeagueConfig.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

using enum LeagueMatchType;
using enum LeagueMatchCycleType;

bool HasTarget(LeagueMatchType type, int itemId) {
  // A league without a configured row has no targets, so callers needn't test for None first.
  const RotationLeagueMatchConfData* row = LeagueTables::GetLeagueMatchConfData(type);
  return row && std::ranges::count(row->targetItems, itemId) > 0;
}

}  // namespace

void LeagueMatchModule::Init() {
  subscriptions_ +=
      GameManager::BuildTimeManager().UpdateAction.Subscribe([this] { CheckLeagueMatchFinishTime(); });
  SendLeagueMatchSeasonDataReq(Harbor);
}

bool LeagueMatchModule::IsModuleUnlock() const {
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::LeagueMatchModule);
}

// --- Seasons that begin and end ---

void LeagueMatchModule::AcceptLeagueMatchChangeEvent(const ws::PushLeagueInfoChange& message) {
  const LeagueMatchType type = GetLeagueMatchType(message.leaguetype());
  const LeagueMatchType next = GetLeagueMatchType(message.nextleaguetype());
  if (type == None || !IsModuleUnlock()) return;
  if (message.changetype() == ws::END) {
    // An end that names no successor is dropped whole: nothing is cached and no dialog follows.
    if (next == None) return;
    // The switch to the next league comes before the dialog is queued, so the dialog finds the new
    // one in place.
    RefreshCurLeagueMatchType(next);
    if (GetLeagueMatchCycleType(type) == Resident &&
        GameManager::UIModule().GetDialogByName("LeagueEntranceDialog"))
      SendLeagueMatchSeasonDataReq(type);
  }
  // One change is kept per league, the latest: a start followed by an end before the dialog opens
  // leaves just the end.
  cacheChangeEvent_[type] = message.changetype();
  // The callback carries no message but reads the cache when it runs. If several are queued, the
  // first handles all changes and the others find nothing.
  GameManager::UIModule().ShowModuleDialogOrCache(
      {"LeagueEntranceDialog", [] { GameManager::LeagueMatchModule().CheckLeagueMatchChangeEvent(); }, true});
}

void LeagueMatchModule::CheckLeagueMatchChangeEvent() {
  // The cache is emptied before any dialog opens, so a change arriving meanwhile is kept for the
  // next round.
  for (const auto& [type, change] : std::exchange(cacheChangeEvent_, {})) {
    const bool stays = GetLeagueMatchCycleType(type) == Resident;
    // A rotating league that has ended opens nothing; a resident one opens at both ends of its
    // season.
    if (change == ws::START || (change == ws::END && stays)) ShowLeagueMatchDialog(type);
  }
}

// --- Points ---

bool LeagueMatchModule::CheckShowResidentLeagueMatchScore() const {
  return IsModuleUnlock() && CheckLeagueIsJoin(CurResidentType());
}

bool LeagueMatchModule::CheckItemShowRotationLeagueMatchScore(int itemId) const {
  return IsModuleUnlock() && HasTarget(CurRotationType(), itemId) && CheckLeagueIsJoin(CurRotationType());
}

std::vector<ItemConf> LeagueMatchModule::AddRotationLeagueMatchScore(int itemId) {
  const LeagueMatchType type = CurRotationType();
  if (!HasTarget(type, itemId) || !GameManager::UnlockControlModule().IsCanShow(int(type)) ||
      !CheckLeagueIsJoin(type))
    return {};
  // The score is that of a single piece, so a caller with several must call once for each.
  const ItemConf score = GetScoreRewardByItem(type, {{itemId, 1}});
  AddLeagueMatchScore(type, score.num);
  return {score};
}

std::vector<ItemConf> LeagueMatchModule::AddResidentLeagueMatchScore(const std::vector<ItemConf>& goods) {
  if (!CheckShowResidentLeagueMatchScore()) return {};
  // The goods are scored together and come back as one entry.
  const ItemConf score = GetScoreRewardByItem(CurResidentType(), goods);
  AddLeagueMatchScore(CurResidentType(), score.num);
  return {score};
}

std::vector<ItemConf> LeagueMatchModule::AddHarborLeagueMatchScore(const std::vector<ItemConf>& goods) {
  // Harbor must also be among the leagues shown at present, besides being unlocked and joined.
  const bool isShown = std::ranges::count(GetShowLeagueMatchType(), int(Harbor)) > 0;
  if (!isShown || !IsModuleUnlock() || !CheckLeagueIsJoin(Harbor)) return {};
  const int score = GetScoreAllCount(goods);
  AddLeagueMatchScore(Harbor, score);
  return {{kHarborLeagueMatchScoreKey, score}};
}

std::vector<ItemConf> LeagueMatchModule::AddIslandLeagueMatchScore(int power) {
  if (!IsModuleUnlock()) return {};
  // The power is the score itself, without conversion, and only the module's unlock is checked
  // here.
  AddLeagueMatchScore(IsLand, power);
  return {{kIsLandLeagueMatchScoreKey, power}};
}

// --- In the list of live events ---

LeagueMatchType LeagueMatchModule::GetLeagueMatchTypeByActivityType(int activityType) const {
  constexpr int kResidentEvent = 101, kRotationEvent = 102;
  // 101 leads to Order, 102 to whichever league is rotating now, and any other number to None.
  return activityType == kResidentEvent ? Order : activityType == kRotationEvent ? CurRotationType() : None;
}

Phrase LeagueMatchModule::GetLeagueMatchActivityTimeStr(int activityType) const {
  const int64_t end = GetLeagueMatchEndTime(GetLeagueMatchTypeByActivityType(activityType));
  // An end equal to the present second already counts as over. With 90 seconds left, the text
  // shows a duration of 90 seconds.
  if (end <= DateUtil::NewDate()) return LanguageHelper::Text("leagueMatch_timeOver_tip");
  return LanguageHelper::Text("ActivityEndTime") + DateUtil::Duration(int(end - DateUtil::NewDate()));
}

void LeagueMatchModule::ShowLeagueMatchActivityDialog(int activityType) const {
  ShowLeagueMatchDialog(GetLeagueMatchTypeByActivityType(activityType));
}

}  // namespace game
