// The server's days and seasons, and deadlines. All follows from the clock, so the game is alive on any date.
#pragma once
#include <cstdint>
#include <string>

#include "server/Realm.h"

namespace server {

// Monday, 2 January 2023, 00:00 UTC.
constexpr int64_t kEpoch = 1'672'617'600;
constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;

// Periods of one length, one after the other for ever. Number 1 begins at `first`.
struct Cycle {
  int64_t length;  // seconds
  int64_t first = kEpoch;

  int At(Moment time) const;
  int Current() const { return At(ClockTime()); }
  int64_t Start(int number) const { return first + (int64_t{number} - 1) * length; }
  // The start of the next one.
  int64_t End(int number) const { return Start(number) + length; }
};
constexpr Cycle kDays{kDay}, kWeeks{7 * kDay}, kSeasons{28 * kDay};

// A count for a daily limit. It is 0 again after midnight, without anybody resetting it.
struct DailyCount {
  Moment time = 0;  // of the last one
  int count = 0;
  FIELDS(time, count)

  int Today() const { return kDays.At(time) == kDays.Current() ? count : 0; }
  void Add(int more = 1) { *this = {ClockTime(), Today() + more}; }
};

// At that time the function that Hooks::Deadline has for `kind` is called with `id`, whether the player is
// there or not; after a restart too. Setting the same kind and id again moves it. One that is set in the past
// passes within a second. One that fails is tried again after a minute, and then more and more seldom.
void SetDeadline(Player& player, const std::string& kind, int64_t id, Moment time);
void CancelDeadline(Player& player, const std::string& kind, int64_t id);
// 0 when there is none.
Moment DeadlineOf(Player& player, const std::string& kind, int64_t id);

// Tells Hooks::NewPeriod of what has begun since the player's last time, as part of the action at hand. Only
// needed before using the daily things of a player who isn't there.
void CatchUp(Player& player);

// For the service, outside any action. Each hook succeeds or fails by itself.
void RenewPeriods(Player& player);
// After a long sleep there may be thousands: what isn't done by then, on the clock's watch, comes with the
// next call.
void PassDeadlines(Realm& realm, double until);
// The stored deadlines were moved, so their alarms have to be found anew.
void ForgetAlarms(Realm& realm);

}  // namespace server
