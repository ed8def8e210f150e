// The personal leagues.
#pragma once
#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class LeagueMatchType {
  None,
  Order,
  Breeding,
  FruitAndVegetable,
  Dessert,
  GourmetFood,
  Match,
  HuaRongDao,
  FriendLike,
  IsLand,
  Harbor,
  LaborUnion = 100
};

// Pending
class LeagueMatchModule : public BaseModule {
 public:
  LeagueMatchModule() : BaseModule(ModuleType::Farm) {}

  void AcceptPushUserLeagueInfos(const ws::PushUserLeagueInfos& message) {}
  void AcceptLeagueMatchChangeEvent(const ws::PushLeagueInfoChange& message) {}
  // The player is in the league of orders, and what it counts for those goods.
  bool CheckShowResidentLeagueMatchScore() const { return false; }
  int GetScoreAllCount(const std::vector<ItemConf>& items) const { return 0; }
  // Count delivered goods ahead of the server, and return the score; none outside of that league.
  std::vector<ItemConf> AddResidentLeagueMatchScore(const std::vector<ItemConf>& goods) { return {}; }
  std::vector<ItemConf> AddHarborLeagueMatchScore(const std::vector<ItemConf>& goods) { return {}; }
  ItemConf GetScoreRewardByItem(LeagueMatchType type, const std::vector<ItemConf>& goods) const { return {}; }
  void PushPushLeagueStatusInfo(const ws::Resp& resp) {}
  void AcceptGetPersonalLeagueRankRespV2(const ws::Resp& resp) {}
  // The pictures of the leagues that run now, and the player's scores in them.
  std::string GetRotationLeagueMatchPath() const { return "League_Score"; }
  std::string GetResidentLeagueMatchPath() const { return "League_Score"; }
  int GetRotationLeagueMatchScore() const { return 0; }
  int GetOrderLeagueMatchScore() const { return 0; }
  int GetLeagueMatchScoreByType(int type) const { return 0; }
  // What the player's leagues count for the item.
  std::vector<ItemConf> ScoresFor(int itemId) const { return {}; }
  void SetBuildingUID(int64_t uid) {}
  int GetCurLeagueMatchTypeByCycleType(int cycle) const { return 0; }
  void ShowLeagueMatchDialog(int cycle, int type) {}
  void ShowLeagueMatchActivityDialog(int activityType) {}
  int GetLeagueMatchCycleType(int type) const { return 0; }
  Phrase GetLeagueMatchNameByMatchType(int type) const { return {}; }
  int64_t GetLeagueMatchEndTime(int type) const { return 0; }  // Unix seconds
  // `range`: 1 in the player's room, 2 in the whole world.
  std::vector<ItemConf> GetRewardListByRank(int type, int rank, int range) const { return {}; }
  bool CheckItemShowRotationLeagueMatchScore(int itemId) const { return false; }
  // Leads the player to where that league's points are won.
  void OnClickGoBtnEvent(LeagueMatchType type) {}
  // The room of the league that is always there; 0: none.
  int GetResidentRoomLevel() const { return 0; }
  std::string GetRoomIconByRoomLevel(int level) const { return "trophy"; }
  Phrase GetRoomNameByRoomLevel(int level) const { return {}; }
};

}  // namespace game
