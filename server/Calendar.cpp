#include "server/Calendar.h"

#include <set>

#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "server/Hooks.h"

namespace server {
namespace {

// The last period that each hook was called for.
struct PeriodsSeen {
  std::map<std::string, int> numbers;
  FIELDS(numbers)
};

struct Deadlines {
  std::map<std::string, std::map<int64_t, int64_t>> times;  // by kind and id
  FIELDS(times)
};

// Whoever has ever had a deadline: where to look after a restart.
struct DeadlineOwners {
  std::vector<int> players;  // ascending
  FIELDS(players)
};

// When to look at which deadline. Only the player's record says whether it still holds, so an alarm does no
// harm when its deadline was moved, cancelled or undone.
struct Alarms {
  struct Alarm {
    int64_t time;
    int player;
    std::string kind;
    int64_t id;
    auto operator<=>(const Alarm&) const = default;
  };
  std::set<Alarm> set;
  bool isLoaded = false;
};

template <class Action>
bool Attempt(int player, std::string_view what, const Action& action) {
  return engine::Guard(action, [&](const engine::Failure& failure) {
    engine::LogError("{} of player {}: {}", what, player, failure);
  });
}

bool IsDue(Player& player, const Hooks::Renewal& renewal) {
  const std::map<std::string, int>& seen = player.Get<PeriodsSeen>().numbers;
  const auto last = seen.find(renewal.name);
  // A clock that was set back brings no day twice.
  return last == seen.end() || last->second < renewal.cycle.Current();
}

void Renew(Player& player, const Hooks::Renewal& renewal) {
  renewal.renew(player,
                std::exchange(player.Edit<PeriodsSeen>().numbers[renewal.name], renewal.cycle.Current()));
}

void Load(Realm& realm, Alarms& alarms) {
  for (const int player : realm.World().Get<DeadlineOwners>().players) {
    if (!realm.HasPlayer(player)) continue;
    Attempt(player, "deadlines", [&] {
      for (const auto& [kind, times] : realm.GetPlayer(player).Get<Deadlines>().times)
        for (const auto& [id, time] : times) alarms.set.insert({time, player, kind, id});
    });
  }
}

void Pass(Realm& realm, const Alarms::Alarm& alarm) {
  if (!realm.HasPlayer(alarm.player)) return;  // the account was deleted
  Player& player = realm.GetPlayer(alarm.player);
  if (DeadlineOf(player, alarm.kind, alarm.id) != alarm.time) return;
  RenewPeriods(player);
  realm.Do([&] {
    if (DeadlineOf(player, alarm.kind, alarm.id) != alarm.time) return;  // the new day has dealt with it
    CancelDeadline(player, alarm.kind, alarm.id);
    realm.Shared<Hooks>().deadlines.at(alarm.kind)(player, alarm.id);
  });
}

}  // namespace

int Cycle::At(int64_t time) const {
  const int64_t since = time - first;
  return static_cast<int>(since / length - (since % length < 0) + 1);
}

void SetDeadline(Player& player, const std::string& kind, int64_t id, int64_t time) {
  Realm& realm = player.realm;
  if (!realm.Shared<Hooks>().deadlines.contains(kind)) throw std::logic_error("nothing waits for " + kind);
  if (!std::ranges::binary_search(realm.World().Get<DeadlineOwners>().players, player.id)) {
    std::vector<int>& owners = realm.World().Edit<DeadlineOwners>().players;
    owners.insert(std::ranges::lower_bound(owners, player.id), player.id);
  }
  time = std::max<int64_t>(time, 1);  // 0 stands for none
  player.Edit<Deadlines>().times[kind][id] = time;
  realm.Shared<Alarms>().set.insert({time, player.id, kind, id});
}

void CancelDeadline(Player& player, const std::string& kind, int64_t id) {
  if (DeadlineOf(player, kind, id) != 0) player.Edit<Deadlines>().times[kind].erase(id);
}

int64_t DeadlineOf(Player& player, const std::string& kind, int64_t id) {
  const auto& kinds = player.Get<Deadlines>().times;
  const auto times = kinds.find(kind);
  return times != kinds.end() && times->second.contains(id) ? times->second.at(id) : 0;
}

void CatchUp(Player& player) {
  for (const Hooks::Renewal& renewal : player.realm.Shared<Hooks>().renewals)
    if (IsDue(player, renewal)) Renew(player, renewal);
}

void RenewPeriods(Player& player) {
  for (const Hooks::Renewal& renewal : player.realm.Shared<Hooks>().renewals) {
    Attempt(player.id, renewal.name, [&] {
      if (IsDue(player, renewal)) player.realm.Do([&] { Renew(player, renewal); });
    });
  }
}

void PassDeadlines(Realm& realm) {
  Alarms& alarms = realm.Shared<Alarms>();
  if (!std::exchange(alarms.isLoaded, true)) Load(realm, alarms);
  // Only those that are due so far: one that sets the next in the past mustn't hold the server up.
  std::vector<Alarms::Alarm> due;
  while (!alarms.set.empty() && alarms.set.begin()->time <= Now())
    due.push_back(std::move(alarms.set.extract(alarms.set.begin()).value()));
  // One that fails stays in its record, and gets another try after a restart.
  for (const Alarms::Alarm& alarm : due) Attempt(alarm.player, alarm.kind, [&] { Pass(realm, alarm); });
}

}  // namespace server
