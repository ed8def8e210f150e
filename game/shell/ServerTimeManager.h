// The game's one clock: the server's time.
#pragma once
#include <cstdint>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace game {

// Pending
class ServerTimeManager {
 public:
  void InitSeverTime() {}
  void SetTimeStamp(int32_t seconds) {}
  // Unix seconds.
  int32_t GetServerTimestamp() const { return static_cast<int32_t>(Run::Get<Clock>().Utc()); }
};

}  // namespace game
