// What the server keeps of the mini-games: texts by key, for each game its own, with a season and its chests.
// A game adds itself in its FEATURE; finding, changing, claiming and beginning anew are done here.
//
// The points that a game reports are its wins. They are counted here, no more of them than can be played, and
// only what counts brings points, chests and the leagues' points.
//
//   AddPlayGame(game, {.id = 2,
//                      .first = {{"1", "1"}, {"2", "0"}},
//                      .points = "2",
//                      .level = "1",
//                      .win = [](Player&, int stars) { return std::min(stars, 3); },
//                      .accept = AcceptMatch});
#pragma once
#include <map>
#include <string>

#include "game/rules/GameModuleId.h"
#include "server/Calendar.h"
#include "server/Service.h"

namespace server {

constexpr int kTileMatch = int(game::GameModuleId::Match);  // its props are in the shop, too

using PlayValues = std::map<std::string, std::string>;

// One change that the game asks for: what a key holds, and what it is to hold. Empty texts are no value.
struct PlayChange {
  const std::string &key, &before, &after;
};

struct PlayGame {
  int id;              // as GameModuleId
  PlayValues first;    // what a new player has
  std::string points;  // the key whose number opens the season's chests, and is 0 again with each season
  std::string level;   // the key of the level, which rises with each win, and no faster than can be played
  Cycle season = kSeasons;
  // Called for a win that the game reports, with its points. Returns how many of them it can have brought; 0
  // for one that was counted before. Without it only the server gives points.
  int (*win)(Player&, int points) = nullptr;

  // Called before each other change, inside the request. Refuses one that can't be right, and pays what it
  // earns. False when the old value stays, as where something is told again. Without it the game can write
  // nothing else.
  bool (*accept)(Player&, const PlayChange&) = nullptr;
  // "gameplay.exchange": takes the price of what the player has bought in the game.
  void (*exchange)(Player&, int exchangeId) = nullptr;
  // "gameplay.event", whose reply may have rewards.
  void (*event)(Player&, const ws::GamePlayEvent& request, ws::GamePlayEventResp& reply) = nullptr;
  // In place of the values as the answer to "gameplay.start".
  void (*start)(Player&, const ws::StartGamePlay& request, ws::StartGamePlayResp& reply) = nullptr;
};
void AddPlayGame(Service& game, PlayGame play);

// In the present season. Both throw for a game that wasn't added.
const PlayValues& PlayValuesOf(Player& player, int game);
void SetPlayValue(Player& player, int game, const std::string& key, const std::string& value);
// The number that is stored there; 0 when there is none.
int PlayNumber(Player& player, int game, const std::string& key);

}  // namespace server
