#include "server/neighbours/Habits.h"

#include <set>

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/neighbours/Farming.h"
#include "server/neighbours/Strangers.h"

namespace server {
namespace {

constexpr int kBreather = 30;  // seconds between two encounters of a player who is there
constexpr int kFarmingEvery = 6 * 3600;

struct Neighbourhood {
  std::vector<Habit> habits;
  std::vector<Chore> chores;
  std::set<int> busy;
  bool isQuiet = false;
  // The strangers who have moved in; the one who was asked for last is at the end. Unknown after a start.
  std::optional<std::vector<int>> guests;
};

// When each habit has its next turn with a player.
struct HabitTurns {
  std::map<std::string, Moment> next;
  Moment last = 0;
  FIELDS(next, last)
};
// The round in which a neighbour has done each chore last.
struct ChoreRounds {
  std::map<std::string, int> done;
  FIELDS(done)
};

// --- Habits ---

Moment TurnAfter(const Player& player, const Habit& habit, Moment time) {
  return time +
         std::max(1, habit.every / 2 + Dice(habit.name + " pause", player.id, time).Range(0, habit.every));
}

// When the habit is due next; nothing until the player has passed its gate.
std::optional<Moment> NextTurn(Player& player, const Habit& habit) {
  const auto& next = player.Get<HabitTurns>().next;
  if (const auto* turn = engine::FindValue(next, habit.name)) return *turn;
  if (!HasPassed(player, habit.gate)) return {};
  const Moment first = habit.first ? Now() + habit.first : TurnAfter(player, habit, Now());
  player.realm.Do([&] { player.Edit<HabitTurns>().next[habit.name] = first; });
  return first;
}

void Act(Player& player, const Habit& habit, Moment time) {
  engine::Random dice = Dice(habit.name, player.id, time);
  try {
    player.realm.Do([&] { habit.act({player, AnyNeighbour(dice), dice, time}); });
  } catch (const Refusal&) {
    // The rules hold for neighbours too.
  }
}

void TakeTurn(Player& player) {
  const auto& neighbourhood = player.realm.Shared<Neighbourhood>();
  if (neighbourhood.isQuiet || neighbourhood.habits.empty()) return;
  // The one that has waited longest, or a frequent habit would crowd out the rest.
  const Habit* due = nullptr;
  Moment since = Now() + 1;
  for (const Habit& habit : neighbourhood.habits) {
    if (const auto turn = NextTurn(player, habit); turn && *turn < since) {
      due = &habit;
      since = *turn;
    }
  }
  if (!due || Now() < player.Get<HabitTurns>().last + kBreather) return;
  // Noted by itself: a habit that fails isn't tried again each second.
  player.realm.Do([&] {
    HabitTurns& turns = player.Edit<HabitTurns>();
    turns.next[due->name] = TurnAfter(player, *due, Now());
    turns.last = Now();
  });
  Act(player, *due, Now());
}

void MakeUpForAbsence(Player& player) {
  const auto& neighbourhood = player.realm.Shared<Neighbourhood>();
  if (neighbourhood.isQuiet) return;
  std::multimap<Moment, const Habit*> missed;
  for (const Habit& habit : neighbourhood.habits) {
    const std::optional<Moment> next = NextTurn(player, habit);
    if (!next || *next > Now()) continue;
    // However long ago that was, only the last few turns are reckoned.
    Moment turn = std::max(*next, Now() - int64_t(2) * habit.every * (habit.missed + 1));
    std::vector<Moment> turns;
    for (; turn <= Now(); turn = TurnAfter(player, habit, turn)) turns.push_back(turn);
    for (int i = 0; i < habit.missed && i < std::ssize(turns); ++i) missed.emplace(turns.rbegin()[i], &habit);
    player.realm.Do([&] { player.Edit<HabitTurns>().next[habit.name] = turn; });
  }
  for (const auto& [time, habit] : missed) Act(player, *habit, time);
}

// --- Chores ---

void DoChores(Player& neighbour) {
  RenewPeriods(neighbour);
  for (const Chore& chore : neighbour.realm.Shared<Neighbourhood>().chores) {
    constexpr int64_t kStagger = 7919;  // they don't all do it at the same moment
    const int round = int((Now() + neighbour.id * kStagger) / chore.every);
    const auto& done = neighbour.Get<ChoreRounds>().done;
    if (const auto last = done.find(chore.name); last != done.end() && last->second == round) continue;
    neighbour.realm.Do([&] {
      neighbour.Edit<ChoreRounds>().done[chore.name] = round;
      engine::Random dice = Dice(chore.name, neighbour.id, round);
      try {
        chore.act(neighbour, dice);
      } catch (const Refusal& refusal) {
        // A failed chore must not refuse the request for which somebody has asked for this neighbour.
        engine::LogWarning("neighbour {} gives up \"{}\": {}", neighbour.id, chore.name, refusal.text);
      }
    });
  }
}

// There are thousands of strangers. Only a few stay: the others' islands grow again as they were.
void KeepFewStrangers(Realm& realm, int id) {
  constexpr size_t kMost = 60;
  if (!FindStranger(id)) return;
  Neighbourhood& neighbourhood = realm.Shared<Neighbourhood>();
  if (!neighbourhood.guests) {
    neighbourhood.guests = realm.PlayerIds();
    std::erase_if(*neighbourhood.guests, [](int player) { return !FindStranger(player); });
  }
  std::vector<int>& guests = *neighbourhood.guests;
  std::erase(guests, id);
  guests.push_back(id);
  const auto leaves =
      std::ranges::find_if(guests, [&](int one) { return !neighbourhood.busy.contains(one); });
  if (guests.size() <= kMost || leaves == guests.end()) return;
  if (realm.HasPlayer(*leaves)) realm.Do([&] { realm.RemovePlayer(realm.AddPlayer(*leaves)); });
  guests.erase(leaves);
}

void PrepareNeighbour(Realm& realm, int id) {
  const Neighbour* neighbour = FindNeighbour(id);
  // A chore may ask for its own neighbour again.
  std::set<int>& busy = realm.Shared<Neighbourhood>().busy;
  if (!neighbour || !busy.insert(id).second) return;
  try {
    if (!realm.HasPlayer(id))
      realm.Do([&] { GrowIsland(realm.AddPlayer(id), neighbour->level, *neighbour); });
    KeepFewStrangers(realm, id);
    DoChores(realm.GetPlayer(id));
  } catch (...) {
    busy.erase(id);
    throw;
  }
  busy.erase(id);
}

}  // namespace

void AddHabit(Service& game, Habit habit) {
  game.realm.Shared<Neighbourhood>().habits.push_back(std::move(habit));
}
void AddChore(Service& game, Chore chore) {
  game.realm.Shared<Neighbourhood>().chores.push_back(std::move(chore));
}
void QuietenNeighbours(Realm& realm) { realm.Shared<Neighbourhood>().isQuiet = true; }
bool AreNeighboursQuiet(Realm& realm) { return realm.Shared<Neighbourhood>().isQuiet; }

FEATURE(Neighbours) {
  game.realm.onAskedFor = PrepareNeighbour;
  game.BeforeEnter(MakeUpForAbsence);
  game.BetweenRequests(TakeTurn);
  AddChore(game, {"farming", kFarmingEvery,
                  [&game](Player& neighbour, engine::Random& dice) { TendFarm(game, neighbour, dice); }});
}

}  // namespace server
