// The seasons of the personal leagues: when they end, who is where, and what they have brought. A part of
// LeagueMatchModule.
#pragma once
#include <map>

#include "game/events/leagues/LeagueTables.h"
#include "game/events/leagues/Rankings.h"
#include "game/protocol/GameFwd.h"

namespace game {

// A ranking has come. Published on the event bus.
struct RefreshLeagueMatch {
  LeagueMatchType MatchType;
};

class LeagueSeasons {
 public:
  // --- The server's word ---
  void AcceptPushUserLeagueInfos(const ws::PushUserLeagueInfos& message);
  void AcceptGetPersonalLeagueRankRespV2(const ws::Resp& resp);
  static void SendLeagueMatchSeasonDataReq(LeagueMatchType type);
  // Claims what the ended season has brought.
  void SendActivityLeagueRewardReq(LeagueMatchType type);
  // The player has seen that season's rewards.
  void ClearSeasonRewards(LeagueMatchType type);

  // --- The season that runs, also while rewards of the last one wait ---
  int64_t GetLeagueMatchEndTime(LeagueMatchType type) const { return Running(type).EndTimeStamps; }
  int GetLeagueMatchScoreByType(LeagueMatchType type) const { return Running(type).LeagueMatchScore(); }
  // Counts what the player has just done, ahead of the server.
  void AddLeagueMatchScore(LeagueMatchType type, int score);
  bool CheckLeagueIsJoin(LeagueMatchType type) const;

  // --- The season that the windows show: the last one while its rewards wait, else the one that runs. Also
  //     of the clans' league ---
  const LeagueMatchData& GetLeagueMatchData(LeagueMatchType type) const;
  // The player has the score that it takes to be ranked.
  bool CheckLeagueIsUnlock(LeagueMatchType type) const;
  std::vector<ItemConf> GetRewardListByRank(LeagueMatchType type, LeagueMatchRangeType range, int rank) const;
  // For a place in the room and one among everybody together.
  std::vector<ItemConf> GetAllRewardListByRank(LeagueMatchType type, int roomRank, int globalRank) const;

  // --- The leagues ---
  // The league of the orders, and the one whose turn it is. None before the server has told.
  LeagueMatchType CurResidentType() const { return curResidentType_; }
  LeagueMatchType CurRotationType() const { return curRotationType_; }
  LeagueMatchType GetCurLeagueMatchTypeByCycleType(LeagueMatchCycleType cycle) const;
  int GetResidentRoomLevel() const { return Running(curResidentType_).RoomLevel; }
  // The numbers of the leagues that the player may see.
  const std::vector<int>& GetShowLeagueMatchType() const { return showLeagueMatchType_; }

 protected:
  void RefreshCurLeagueMatchType(LeagueMatchType type);
  // Forgets the seasons that are over.
  void CheckLeagueMatchFinishTime();

 private:
  const LeagueMatchData& Running(LeagueMatchType type) const;

  std::map<LeagueMatchType, LeagueMatchData> running_;
  std::map<LeagueMatchType, LeagueMatchData> results_;  // of ended seasons, until they are claimed
  std::vector<int> showLeagueMatchType_;
  LeagueMatchType curResidentType_ = LeagueMatchType::None, curRotationType_ = LeagueMatchType::None;
};

}  // namespace game
