/*
 * Keeps the running season of each personal league and, apart from it, an ended one whose rewards
 * wait. A ranking from the server goes to one or the other depending on whether its end has
 * passed, and RefreshLeagueMatch then tells the listeners. GetLeagueMatchData prefers the ended
 * season, while CheckLeagueIsJoin looks at the running one. Claiming erases the ended season,
 * after which the same lookup falls back to the running one. Several functions pass the clans'
 * league on to the guild league module.
 */
#include "game/events/leagues/LeagueSeasons.h"

#include "engine/core/EventBus.h"
#include "engine/core/Lookup.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/LeagueConfig.h"
#include "game/events/GuildLeagueModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/protocol/Payload.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

using enum LeagueMatchType;
using enum LeagueMatchCycleType;
using enum LeagueMatchRangeType;

// --- The server's word ---

void LeagueSeasons::AcceptPushUserLeagueInfos(const ws::PushUserLeagueInfos& message) {
  // Each season is updated in place, so rankings that came earlier stay. The server's score
  // replaces whatever AddLeagueMatchScore has counted meanwhile.
  for (const ws::PushUserLeagueInfo& info : message.userleagueinfos()) {
    const LeagueMatchType type = LeagueTables::GetLeagueMatchType(info.leaguetype());
    RefreshCurLeagueMatchType(type);
    LeagueMatchData& data = running_[type];
    data.RoomLevel = info.roomlevel();
    data.EndTimeStamps = info.seasonendtime();
    data.SetLeagueMatchScore(info.score());
  }
  showLeagueMatchType_.assign(message.showleaguetype().begin(), message.showleaguetype().end());
}

void LeagueSeasons::AcceptGetPersonalLeagueRankRespV2(const ws::Resp& resp) {
  // A failed reply changes nothing and publishes nothing.
  if (resp.pushdata().errcode() != 0) return;
  const auto reply = ReadPayload<ws::GetPersonalLeagueRankRespV2>(resp);
  const LeagueMatchType type = LeagueTables::GetLeagueMatchType(reply.leaguetype());
  // An end of 0 makes CheckLeagueIsJoin false, and CheckLeagueMatchFinishTime passes over it, so
  // the places kept here aren't wiped. An ended season in `results_` stays as it is.
  if (reply.rankinfolist().empty()) {
    LeagueMatchData& data = running_[type];
    data.ClearSeasonAllRewards();
    for (Ranking& ranking : data.seasonData) ranking.RankList.clear();  // but not the player's own places
    data.EndTimeStamps = 0;
    data.IsOpen = false;
    return Publish(RefreshLeagueMatch{type});
  }

  // The latest end decides for the whole reply: with ends at 1000 and 2000 and the time at 1500,
  // the season still runs.
  int64_t end = 0;
  for (const ws::LeagueRankInfo& info : reply.rankinfolist()) end = std::max(end, info.seasonendtime());
  // The ended season stands beside the next one: that goes on while the rewards wait.
  const bool isOver = end <= DateUtil::NewDate();
  // A running season drops the ended one, which would otherwise hide it in GetLeagueMatchData.
  // Only a running league may become the current one, so a late result can't take back the turn.
  if (!isOver) {
    results_.erase(type);
    RefreshCurLeagueMatchType(type);
  }
  LeagueMatchData& data = isOver ? results_[type] : running_[type];
  data.IsOpen = true;
  data.EndTimeStamps = end;
  for (const ws::LeagueRankInfo& info : reply.rankinfolist()) {
    const auto range = LeagueMatchRangeType(info.ranktype());
    if (range != RoomLeague && range != GlobalLeague) continue;
    // Replaces the range's entry whole. Only the first reward list is read, and the test for
    // emptiness guards that index. In a league without rooms the RoomLeague entry is then
    // overwritten, so it ends with neither list nor rewards.
    data.GetSeasonData(range) = {
        {info.ranklist().begin(), info.ranklist().end()},
        info.seasonrwdlist().empty() ? std::vector<ItemConf>() : ToItemConfs(info.seasonrwdlist(0).rewards()),
        info.selfrankinfo()};
    if (range == RoomLeague) data.RoomLevel = info.roomlevel();
    // Without rooms: the player's score is still looked up there.
    if (!LeagueTables::HasRooms(type)) data.GetSeasonData(RoomLeague) = {{}, {}, info.selfrankinfo()};
  }
  Publish(RefreshLeagueMatch{type});
}

void LeagueSeasons::SendLeagueMatchSeasonDataReq(LeagueMatchType type) {
  if (type == LaborUnion) return GuildLeagueModule::SendGetGuildLeagueRankReq();
  WebsocketClient::SendEvent("activity.league.info", ws::GetPersonalLeagueRankReq({.leaguetype = int(type)}));
}

// Doesn't wait for the answer: the ended season is gone at once. A reference to it from
// GetLeagueMatchData must not be used after this call.
void LeagueSeasons::SendActivityLeagueRewardReq(LeagueMatchType type) {
  ClearSeasonRewards(type);
  results_.erase(type);
  WebsocketClient::SendEvent("activity.league.reward", ws::GetLeagueRewardReq({.leaguetype = int(type)}));
}

void LeagueSeasons::ClearSeasonRewards(LeagueMatchType type) {
  if (type == LaborUnion) return GameManager::GuildLeagueModule().ClearSeasonAllRewards();
  // Looks up without creating: an empty entry in `results_` would hide the running season.
  if (auto* result = FindValue(results_, type)) result->ClearSeasonAllRewards();
}

// --- What runs ---

const LeagueMatchData& LeagueSeasons::Running(LeagueMatchType type) const {
  // Static, because the function returns a reference that has to outlive the call.
  static const LeagueMatchData kNone;
  if (type == LaborUnion) return GameManager::GuildLeagueModule().GetGuildLeagueData();
  const LeagueMatchData* season = FindValue(running_, type);
  return season ? *season : kNone;
}

const LeagueMatchData& LeagueSeasons::GetLeagueMatchData(LeagueMatchType type) const {
  // What counts is that the entry exists, not what it holds: a season whose rewards were cleared
  // is still shown until it is erased.
  const LeagueMatchData* result = FindValue(results_, type);
  return result ? *result : Running(type);
}

void LeagueSeasons::AddLeagueMatchScore(LeagueMatchType type, int score) {
  LeagueMatchData& data = running_[type];
  data.SetLeagueMatchScore(data.LeagueMatchScore() + score);
}

bool LeagueSeasons::CheckLeagueIsJoin(LeagueMatchType type) const {
  // At the very second of the end the season is over, as in the other comparisons here.
  return Running(type).EndTimeStamps > DateUtil::NewDate();
}

bool LeagueSeasons::CheckLeagueIsUnlock(LeagueMatchType type) const {
  // The row is tested first because GetLeagueMatchScore gives 0 for a league without one, which a
  // score of 0 would satisfy.
  return LeagueTables::GetLeagueMatchConfData(type) &&
         GetLeagueMatchData(type).LeagueMatchScore() >= LeagueTables::GetLeagueMatchScore(type);
}

std::vector<ItemConf> LeagueSeasons::GetRewardListByRank(LeagueMatchType type, LeagueMatchRangeType range,
                                                         int rank) const {
  if (type == LaborUnion) return GameManager::GuildLeagueModule().GetRewardListByRank(range, rank);
  const int room = std::max(GetLeagueMatchData(type).RoomLevel, 1);  // where everybody begins
  for (const LeagueMatchConfData& row :
       GameManager::ConfigModule().newConfigTable.leagueConfig->personalLeagueRwd) {
    // The rank has to match exactly, and the first fitting row wins. The room's level matters only
    // for places in a room: a global row fits whatever its level. No fitting row gives an empty
    // list, which LeagueRewardDialog takes as a reason to hide that half.
    if (row.rank == rank && row.rankType == int(range) && (range == GlobalLeague || row.level == room) &&
        std::ranges::count(row.matchTypeList, int(type)) > 0)
      return WorthAt(GameManager::PlayerData().Level(), row.rewardList);
  }
  return {};
}

std::vector<ItemConf> LeagueSeasons::GetAllRewardListByRank(LeagueMatchType type, int roomRank,
                                                            int globalRank) const {
  // The room's rewards come first, and an item in both lists stays as two entries.
  std::vector<ItemConf> all = GetRewardListByRank(type, RoomLeague, roomRank);
  std::ranges::copy(GetRewardListByRank(type, GlobalLeague, globalRank), std::back_inserter(all));
  return all;
}

LeagueMatchType LeagueSeasons::GetCurLeagueMatchTypeByCycleType(LeagueMatchCycleType cycle) const {
  // A GameResident league is never current, so that cycle gives None.
  return cycle == Rotation ? curRotationType_ : cycle == Resident ? curResidentType_ : None;
}

// The ships' league is always there too, but orders score in that of the orders.
void LeagueSeasons::RefreshCurLeagueMatchType(LeagueMatchType type) {
  if (type == Order) curResidentType_ = type;
  if (LeagueTables::TakesTurns(type)) curRotationType_ = type;
}

void LeagueSeasons::CheckLeagueMatchFinishTime() {
  const int64_t now = DateUtil::NewDate();
  // Seasons are reset in place, since erasing the current entry would break the loop. Ended
  // seasons in `results_` aren't touched: they wait for the claim.
  for (auto& [type, data] : running_)
    if (data.EndTimeStamps > 0 && data.EndTimeStamps <= now) data = {};
}

}  // namespace game
