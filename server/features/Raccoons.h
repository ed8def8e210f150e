// Raccoons: each player sends their own to other players' ripe crops, and has to do with those of others.
//
// A theft takes as long as its crop says. Then the raccoon has one piece of the crop, and sometimes a find.
// The owner loses time only: what it has eaten grows again for as long as the theft took. While they are
// playing only friends' raccoons come, to be chased, and no crop is robbed twice before it is harvested. The
// first raccoon that somebody sends to a neighbour always succeeds, unless it runs into a net.
//
// Who is on the island chases a raccoon by hand. It jumps with fright, and after a few times it gives up: the
// fewer for each the more they are. It drops a piece of what it was after for everybody who has chased it. A
// raccoon that is driven away, or whose crop is harvested under its nose, has a few coins; one that runs into
// a net comes back at once.
#pragma once
#include "game/rules/StealingRules.h"
#include "server/Realm.h"

namespace server {

struct Theft {
  int raccoon = 0;  // its number with its owner, from 1
  int thief = 0, victim = 0;
  int crop = 0;
  int64_t plot = 0, product = 0;
  Moment end = 0;
  game::CropStealingState state = game::CropStealingState::Stealing;
  int prop = 0;              // that has stopped it
  bool isHome = false;       // nobody sees it on the plot any more
  std::vector<int> chasers;  // who has chased it, each time
  FIELDS(raccoon, thief, victim, crop, plot, product, end, state, prop, isHome, chasers)
};

// A thief's. Those that aren't there are free.
struct Raccoons {
  std::map<int, Theft> out;  // by their numbers
  FIELDS(out)
};
// What has come to a player's crops since their last harvest, by products.
struct Intruders {
  std::map<int64_t, Theft> thefts;
  FIELDS(thefts)
};

// A raccoon has just had its piece of this crop, which grows again since: for a finger that harvests at that
// moment it was ripe.
bool WasRipeJustNow(Player& owner, int64_t product);

// Whoever comes to that player can chase some.
bool AreRaccoonsAbout(Player& host);

int CountRaccoons(Player& player);
// How many more thefts they may begin today.
int TheftsLeft(Player& player);

// A raccoon sets to work on the ripe crop of that plot, at that time or earlier; or something that guards the
// plot catches it. Refuses what a player may not do.
Theft Steal(Player& thief, int raccoon, Player& victim, int64_t plot, Moment time);

}  // namespace server
