// The home scene's root.
#pragma once
#include "engine/scene/Component.h"
#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class TheGame : public Component {
 public:
  // How the home scene is made.
  static void DefineScene();

  void Start() override { Init(); }
  // Brings the home scene up, at first and again after a new sign-in.
  static void Init();

  static void OnPushSendGiftInfo(const ws::PushSendGiftInfo& message) {}
};

}  // namespace game
