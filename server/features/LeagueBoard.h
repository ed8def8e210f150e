// The ranking of a league: those who really play, and rivals whose scores rise with the clock, so that a room
// is lively however few are there. The rivals of a season follow from its number alone.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "server/Realm.h"

namespace server {

constexpr int kRooms = 5;

// Among those of the same room, or among all.
enum RankType { kRoomRank = 1, kGlobalRank };

struct Contender {
  int id = 0, score = 0;
  bool isRival = false;
};

// A league's season: how many rivals it has, who they are, and how good.
struct LeagueField {
  std::string league;  // seeds the dice
  int season = 0;
  int rivals = 0;  // in all rooms together; the first is in room 1, the next in room 2, …
  int best = 0;    // what the best of the first room reach; more from room to room
  int level = 0;   // for which `whois` chooses
  std::function<int(int number, int season)> whois;  // the id of a rival
};

struct Standings {
  std::vector<Contender> top;  // the best first, at most kListed
  Contender own;
  int rank = 0;  // 0: doesn't take part
  static constexpr int kListed = 100;
};

// `elapsed`: how much of the season is over, 0 to 1. `room`: 0 for all of them. `players` lists those of that
// room who really play, with or without `own`. They are ranked with the rivals and before those with the same
// score; a rival with an id of theirs stays out. A season that is over is ranked once, for everybody who
// asks.
Standings RankLeague(Realm& realm, const LeagueField& field, int room, double elapsed,
                     const std::function<std::vector<Contender>()>& players, const Contender& own);

// Where one of the rivals plays, and how far they are. Nothing for anybody else.
struct RivalPlace {
  int room = 0, score = 0;
};
std::optional<RivalPlace> FindRival(Realm& realm, const LeagueField& field, double elapsed, int id);

}  // namespace server
