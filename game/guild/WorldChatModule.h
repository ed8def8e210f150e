// Whether the player may write to the whole world, and the translation of what others have written.
#pragma once
#include "engine/core/Phrase.h"
#include "engine/core/Task.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/Social.h"
#include "game/protocol/SocialFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class WorldChatModule : public BaseModule {
 public:
  WorldChatModule() : BaseModule(ModuleType::Farm) {}

  void SetBanInfo(const ws::PushUserState& message) { IfdWorldChatBanTime = message.banendtime(); }
  // While the player is banned: for how much longer, in words.
  std::optional<Phrase> GetIfBaned() const;
  int64_t IfdWorldChatBanTime = 0;

  // One of the two is called; `failure` only with the message's id.
  using OnTranslated = std::function<void(const sdk::TranslateMsg&)>;
  static Task<> GetTranslateByHttp(sdk::TranslateMsg request, OnTranslated success, OnTranslated failure);
};

}  // namespace game
