// The daily sign-in.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class SignInModule : public BaseModule {
 public:
  SignInModule() : BaseModule(ModuleType::Farm) {}

  void GetPushDailySignInfo(const ws::PushDailySignInfo& message) {}
};

}  // namespace game
