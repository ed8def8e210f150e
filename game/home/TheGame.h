// The home scene's root.
#pragma once
#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class TheGame {
 public:
  static void OnPushSendGiftInfo(const ws::PushSendGiftInfo& message) {}
};

}  // namespace game
