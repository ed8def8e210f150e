// What the configuration says about the personal leagues. A part of LeagueMatchModule.
#pragma once
#include <vector>

#include "game/config/records/ItemConf.h"

namespace game {

struct RotationLeagueMatchConfData;

// As the server numbers the leagues. Pictures and texts are called by these names.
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

// Always there; one of several, in turns; of a game, and without rooms.
enum class LeagueMatchCycleType { Resident = 1, Rotation, GameResident };

struct LeagueTables {
  // None for a number that is no league's.
  static LeagueMatchType GetLeagueMatchType(int id);
  // Null for a league without a row.
  static const RotationLeagueMatchConfData* GetLeagueMatchConfData(LeagueMatchType type);
  static LeagueMatchCycleType GetLeagueMatchCycleType(LeagueMatchType type);
  static bool TakesTurns(LeagueMatchType type) {
    return GetLeagueMatchCycleType(type) == LeagueMatchCycleType::Rotation;
  }
  static bool HasRooms(LeagueMatchType type) {
    return GetLeagueMatchCycleType(type) != LeagueMatchCycleType::GameResident;
  }
  // The score that it takes to be ranked.
  static int GetLeagueMatchScore(LeagueMatchType type);
  // The item that stands for its score.
  static int GetScoreKeyByMatchType(LeagueMatchType type);
  // What goods are worth: in one league, and in all that they count for.
  static ItemConf GetScoreRewardByItem(LeagueMatchType type, const std::vector<ItemConf>& goods);
  static int GetScoreAllCount(const std::vector<ItemConf>& goods);
};

}  // namespace game
