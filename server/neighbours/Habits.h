// What the neighbours do by themselves. A feature adds its part from its own file, in its FEATURE:
//
//   void LeaveGift(const Encounter& at) { Send(at.player.realm.GetPlayer(at.neighbour.id), at.player); }
//   void Restock(Player& neighbour, engine::Random& dice) { … }
//
//   AddHabit(game, {.name = "gift", .every = 8 * 3600, .missed = 2, .act = LeaveGift});
//   AddChore(game, {.name = "stall", .every = 2 * 3600, .act = Restock});
//
// They act through the functions that answer a player's requests. All their dice are seeded by names, ids and
// the clock, so a test sees the same each time.
#pragma once
#include "server/Service.h"
#include "server/features/Gates.h"
#include "server/neighbours/Neighbour.h"

namespace server {

struct Encounter {
  Player& player;
  const Neighbour& neighbour;  // any of them; a habit that needs a certain one picks again
  engine::Random& dice;
  Moment time;  // when it happens: earlier than Now() if the player was away
};

// What some neighbour does to each player now and then. One that is refused is undone, and that turn is over.
// A player who is there meets no two habits within half a minute.
struct Habit {
  std::string name;                 // stored, and no other habit's
  int every = 0;                    // seconds on average, give or take a half
  Gate gate = Gate::FriendAndChat;  // that the player has passed
  int first = 0;                    // seconds from then until the first turn; 0: as between the others
  int missed = 0;  // so many turns of an absence, the last ones, happen just before the player enters
  std::function<void(const Encounter&)> act;
};
void AddHabit(Service& game, Habit habit);

// What each neighbour does at home. It is done when Realm::GetPlayer is asked for them, once if it has been
// due since, and so costs nothing while nobody looks. One that is refused ends there.
struct Chore {
  std::string name;  // stored, and no other chore's
  int every = 0;     // seconds
  std::function<void(Player& neighbour, engine::Random& dice)> act;
};
void AddChore(Service& game, Chore chore);

// For tests in which nobody shall interfere: no habit has a turn any more.
void QuietenNeighbours(Realm& realm);
// For what they do besides their habits.
bool AreNeighboursQuiet(Realm& realm);

}  // namespace server
