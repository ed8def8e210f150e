// The chat of the whole world.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/protocol/SocialFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class WorldChatModule : public BaseModule {
 public:
  WorldChatModule() : BaseModule(ModuleType::Farm) {}

  void SetBanInfo(const ws::PushUserState& message) {}
  using OnTranslated = std::function<void(const sdk::TranslateMsg&)>;
  void GetTranslateByHttp(const sdk::TranslateMsg& request, OnTranslated success, OnTranslated failure) {}
};

}  // namespace game
