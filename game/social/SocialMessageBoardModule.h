// The message boards of the players.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class SocialMessageBoardModule : public BaseModule {
 public:
  SocialMessageBoardModule() : BaseModule(ModuleType::Farm) {}

  void GetUserMessageChange(const ws::PushUserMessageChange& message) {}
  void GetUserMessageInfo(const ws::GetUserMessageInfoResp& message) {}
};

}  // namespace game
