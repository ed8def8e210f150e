// Whether this device can reach anybody.
#pragma once
#include "engine/net/Network.h"

namespace game {

struct NetworkUtil {
  static bool IsInternetConnected() { return Network::Get().isOnline; }
};

}  // namespace game
