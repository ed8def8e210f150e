// How the personal leagues are called and look, wherever they are named. A part of LeagueMatchModule.
#pragma once
#include "engine/core/Phrase.h"
#include "game/events/leagues/LeagueTables.h"

namespace game {

struct LeagueTexts {
  static Phrase GetLeagueMatchNameByMatchType(LeagueMatchType type);
  static Phrase GetLeagueMatchDesByMatchType(LeagueMatchType type);
  // In that league, and in all.
  static Phrase GetLeagueMatchRoomNameByMatchTypeAndRoomLevel(LeagueMatchType type, int roomLevel);
  static Phrase GetRoomNameByRoomLevel(int level);
  // As Image::sprite takes them.
  static std::string GetRoomIconByRoomLevel(int level);
  static std::string GetLeagueMatchPath(LeagueMatchType type);
  // Under the button that ends a season.
  static Phrase GetContinueTip(const std::vector<ItemConf>& rewards, int rank);
};

}  // namespace game
