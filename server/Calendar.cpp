#include "server/Calendar.h"

#include <deque>
#include <optional>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "server/Hooks.h"

namespace server {
namespace {

// When each hook was called last.
struct PeriodsSeen {
  std::map<std::string, Moment> times;
  FIELDS(times)
};

struct Deadlines {
  std::map<std::string, std::map<int64_t, Moment>> times;  // by kind and id
  FIELDS(times)
};

// The world has such a row for whoever has ever had a deadline: where to look after a restart.
struct DeadlineOwner {
  Moment since = 0;
  FIELDS(since)
};

// When to look at which deadline. Only the player's record says whether it still holds, so an alarm does no
// harm when its deadline was moved, cancelled or undone.
struct Alarms {
  struct Alarm {
    int64_t rings;
    int player;
    std::string kind;
    int64_t id;
    Moment time;  // of the deadline
    auto operator<=>(const Alarm&) const = default;
  };
  std::set<Alarm> set;
  std::deque<Alarm> due;  // out of the set, and still to be done
  int64_t looked = 0;     // for those that are due: once a second
  bool isLoaded = false;
};

template <class Action>
bool Attempt(int player, std::string_view what, const Action& action) {
  return engine::Guard(action, [&](const engine::Failure& failure) {
    engine::LogError("{} of player {}: {}", what, player, failure);
  });
}

// The period of the last call; none before the first.
std::optional<int> LastPeriod(Player& player, const Hooks::Renewal& renewal) {
  const Moment* time = engine::FindValue(player.Get<PeriodsSeen>().times, renewal.name);
  return time ? std::optional(renewal.cycle.At(*time)) : std::nullopt;
}

bool IsDue(Player& player, const Hooks::Renewal& renewal) {
  // A clock that was set back a little brings no day twice.
  const std::optional<int> last = LastPeriod(player, renewal);
  return !last || *last < renewal.cycle.Current();
}

void Renew(Player& player, const Hooks::Renewal& renewal) {
  const int last = LastPeriod(player, renewal).value_or(0);
  player.Edit<PeriodsSeen>().times[renewal.name] = ClockTime();
  renewal.renew(player, last);
}

void Load(Realm& realm, Alarms& alarms) {
  auto owners = realm.World().RowsOf<DeadlineOwner>();
  std::vector<int64_t> players = owners.Keys();
  if (players.empty()) {
    // The list was lost, or the file is from before there was one.
    for (const int player : realm.PlayerIds()) players.push_back(player);
    realm.Do([&] {
      for (const int64_t player : players) owners.Put(player, {ClockTime()});
    });
  }
  realm.Do([&] {
    for (const int64_t id : players)
      if (!realm.HasPlayer(int(id))) owners.Erase(id);  // the account was deleted
  });
  for (const int64_t id : players) {
    const int player = int(id);
    if (!realm.HasPlayer(player)) continue;
    Attempt(player, "deadlines", [&] {
      for (const auto& [kind, times] : realm.GetPlayer(player).Get<Deadlines>().times)
        for (const auto& [id, time] : times) alarms.set.insert({time, player, kind, id, time});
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
    // An older server may have set one that nothing waits for any more.
    const auto& deadlines = realm.Shared<Hooks>().deadlines;
    if (const auto pass = deadlines.find(alarm.kind); pass != deadlines.end()) pass->second(player, alarm.id);
  });
}

}  // namespace

int Cycle::At(Moment time) const {
  const int64_t since = time - first;
  return static_cast<int>(since / length - (since % length < 0) + 1);
}

void SetDeadline(Player& player, const std::string& kind, int64_t id, Moment time) {
  Realm& realm = player.realm;
  if (!realm.Shared<Hooks>().deadlines.contains(kind)) throw std::logic_error("nothing waits for " + kind);
  if (player.Get<Deadlines>().times.empty())
    realm.World().RowsOf<DeadlineOwner>().Put(player.id, {ClockTime()});
  time = std::max<int64_t>(time, 1);  // 0 stands for none
  player.Edit<Deadlines>().times[kind][id] = time;
  Alarms& alarms = realm.Shared<Alarms>();
  alarms.set.insert({time, player.id, kind, id, time});
  if (time <= ClockTime()) alarms.looked = 0;  // it was asked for out of a tunnel, where it is over already
}

void CancelDeadline(Player& player, const std::string& kind, int64_t id) {
  if (DeadlineOf(player, kind, id) != 0) player.Edit<Deadlines>().times[kind].erase(id);
}

Moment DeadlineOf(Player& player, const std::string& kind, int64_t id) {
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

void PassDeadlines(Realm& realm, double until) {
  Alarms& alarms = realm.Shared<Alarms>();
  if (!std::exchange(alarms.isLoaded, true)) Load(realm, alarms);
  // Only the deadlines that are due so far: one that sets its next time in the past mustn't hold the server
  // up.
  if (alarms.due.empty() && std::exchange(alarms.looked, ClockTime()) != ClockTime())
    while (!alarms.set.empty() && alarms.set.begin()->rings <= ClockTime())
      alarms.due.push_back(std::move(alarms.set.extract(alarms.set.begin()).value()));
  const engine::Clock& clock = engine::Run::Get<engine::Clock>();
  while (!alarms.due.empty() && clock.Watch() <= until) {
    Alarms::Alarm alarm = std::move(alarms.due.front());
    alarms.due.pop_front();
    if (Attempt(alarm.player, alarm.kind, [&] { Pass(realm, alarm); })) continue;
    // Tried again, since the disk may have been full. Later and later, so that other failures don't fill the
    // log.
    alarm.rings = ClockTime() + std::max<int64_t>(kMinute, ClockTime() - alarm.time);
    alarms.set.insert(std::move(alarm));
  }
}

void ForgetAlarms(Realm& realm) { realm.Shared<Alarms>() = {}; }

}  // namespace server
