// The game's one clock: the server's time, in Unix seconds. Features read it through DateUtil.
#pragma once
#include <chrono>
#include <cstdint>

#include "engine/core/Clock.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"

namespace game {

// A date with its time of day, in UTC. The standard library takes it apart.
using DateTime = std::chrono::sys_time<std::chrono::milliseconds>;

// Published on the event bus at midnight: what counts by the day begins anew.
struct NewDay {};

class ServerTimeManager {
 public:
  ServerTimeManager();

  // Asks for the server's time every ten minutes from now on, and tells of each midnight.
  void InitSeverTime();
  void StopSyncServerTime() { loops_.Stop(); }

  // The server says what time it is.
  void SetTimeStamp(int32_t timestamp);
  void RequestServerTime();

  // Now: the last time that the server gave and what has passed since. The device's time before the first.
  int32_t GetServerTimestamp() const;
  DateTime GetServerTime() const;

 private:
  Task<> PeriodicallySyncTime(std::stop_token stop);
  Task<> CheckAcrossTheDay(std::stop_token stop);
  std::chrono::sys_days Today() const { return std::chrono::floor<std::chrono::days>(GetServerTime()); }

  const Clock& clock_;
  int32_t lastNetworkTimestamp_ = 0;
  double lastReceived_ = 0;  // by the clock's real time
  bool isSyncedTime_ = false;
  std::chrono::sys_days day_;  // whose end is waited for
  StopScope loops_;
};

}  // namespace game
