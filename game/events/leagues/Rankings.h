// The two rankings of a league, as the player sees them: that of their room, and that of everybody.
#pragma once
#include <array>
#include <vector>

#include "game/config/records/ItemConf.h"

namespace game {

enum class LeagueMatchRangeType { RoomLeague = 1, GlobalLeague };

template <class RankInfo>
struct Ranking {
  std::vector<RankInfo> RankList;
  std::vector<ItemConf> SeasonRewards;  // that wait, with what is in their chests
  RankInfo SelfRankInfo;
};

template <class RankInfo>
class Rankings {
 public:
  Ranking<RankInfo>& GetSeasonData(LeagueMatchRangeType range) { return seasonData_[size_t(range) - 1]; }
  const Ranking<RankInfo>& GetSeasonData(LeagueMatchRangeType range) const {
    return seasonData_[size_t(range) - 1];
  }
  int GetSelfRank(LeagueMatchRangeType range) const { return GetSeasonData(range).SelfRankInfo.rank(); }

  std::vector<ItemConf> GetSeasonAllRewards() const {
    std::vector<ItemConf> all;
    for (const auto& ranking : seasonData_)
      all.insert(all.end(), ranking.SeasonRewards.begin(), ranking.SeasonRewards.end());
    return all;
  }
  void ClearSeasonAllRewards() {
    for (auto& ranking : seasonData_) ranking.SeasonRewards.clear();
  }

 protected:
  std::array<Ranking<RankInfo>, 2> seasonData_;
};

}  // namespace game
