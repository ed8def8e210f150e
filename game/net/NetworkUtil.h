// Whether this device can reach anybody.
#pragma once
#include "engine/net/Network.h"

namespace game {

struct NetworkUtil {
  static bool IsInternetConnected() { return Network::Get().isOnline; }
  // The host's first address as text; "" when it has none, or none within two seconds.
  static Task<std::string> GetHostAddresses(std::string host, std::stop_token stop);
};

}  // namespace game
