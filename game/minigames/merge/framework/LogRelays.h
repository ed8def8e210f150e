// What the smaller games ask for by the names of events: lines in the log, and delays. Both begin with their
// Init, and end with their objects.
#pragma once
#include "game/minigames/merge/framework/BaseMonoEventListener.h"

namespace game {

struct EventNameType {
  // With a std::string.
  static constexpr const char* EVT_DEBUG_LOG = "EVT_DEBUG_LOG";
  static constexpr const char* EVT_DEBUG_LOGWARNING = "EVT_DEBUG_LOGWARNING";
  static constexpr const char* EVT_DEBUG_LOGERROR = "EVT_DEBUG_LOGERROR";
  // With the seconds, a float, and a std::function<void()>.
  static constexpr const char* EVT_REGISTER_TIMER = "EVT_REGISTER_TIMER";
};

class VantorLogHandler : public BaseMonoEventListener {
 public:
  static VantorLogHandler& Instance();
  void InitModule();
};

class MushRoomVantorLogHandler : public BaseMonoEventListener {
 public:
  static MushRoomVantorLogHandler& Instance();
  void InitData();
};

}  // namespace game
