// The two rankings of a league, as the player sees them: that of their room, and that of everybody.
#pragma once
#include <array>
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/events.pb.h"
#include "game/shell/time/DateUtil.h"

namespace game {

enum class LeagueMatchRangeType { RoomLeague = 1, GlobalLeague };

// Of a player, or of a clan.
struct LeaguePlace {
  ws::UserInfo userInfo;
  ws::GuildInfo GuildInfoData;
  int Rank = 0, Score = 0;

  LeaguePlace() = default;
  explicit LeaguePlace(int rank) : Rank(rank) {}
  LeaguePlace(const ws::PersonalLeagueRankInfo& info)
      : userInfo(info.userinfo()), Rank(info.rank()), Score(info.score()) {}
  LeaguePlace(const ws::GuildLeagueRankInfo& info)
      : GuildInfoData(info.guildinfo()), Rank(info.rank()), Score(info.score()) {}
};

struct Ranking {
  std::vector<LeaguePlace> RankList;
  std::vector<ItemConf> SeasonRewards;  // that wait, with what is in their chests
  LeaguePlace SelfRankInfo;
};

struct LeagueMatchData {
  int64_t EndTimeStamps = 0;  // Unix seconds; 0: no season is known
  bool IsResting = false;     // until then no season runs
  bool IsOpen = true;         // the server had a ranking when it was last asked
  int RoomLevel = 1;
  std::array<Ranking, 2> seasonData;

  Ranking& GetSeasonData(LeagueMatchRangeType range) { return seasonData[size_t(range) - 1]; }
  const Ranking& GetSeasonData(LeagueMatchRangeType range) const { return seasonData[size_t(range) - 1]; }
  int GetSelfRank(LeagueMatchRangeType range) const { return GetSeasonData(range).SelfRankInfo.Rank; }

  bool IsOver() const { return EndTimeStamps <= DateUtil::NewDate(); }
  bool IsRunning() const { return !IsOver() && !IsResting; }
  bool IsYetToBegin() const { return !IsOver() && IsResting; }
  int LeagueMatchScore() const { return seasonData[0].SelfRankInfo.Score; }
  void SetLeagueMatchScore(int score) {
    for (Ranking& ranking : seasonData) ranking.SelfRankInfo.Score = score;
  }

  std::vector<ItemConf> GetSeasonAllRewards() const {
    std::vector<ItemConf> all;
    for (const Ranking& ranking : seasonData)
      all.insert(all.end(), ranking.SeasonRewards.begin(), ranking.SeasonRewards.end());
    return all;
  }
  void ClearSeasonAllRewards() {
    for (Ranking& ranking : seasonData) ranking.SeasonRewards.clear();
  }
};

}  // namespace game
