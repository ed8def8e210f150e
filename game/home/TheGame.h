// The home scene's root.
#pragma once
#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class TheGame {
 public:
  // Brings the home scene up, at first and again after a new sign-in.
  static void Init() {}
  static void OnPushSendGiftInfo(const ws::PushSendGiftInfo& message) {}
};

}  // namespace game
