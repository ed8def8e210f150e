// What a player wants to be told while they are away, and where. It is only kept: delivering it takes the
// service of a phone's maker.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace server {

struct NotificationWishes {
  std::vector<int> switchedOff;  // kinds
  std::string deviceToken;
  bool isAllowed = false;  // by that device
  FIELDS(switchedOff, deviceToken, isAllowed)
};

}  // namespace server
