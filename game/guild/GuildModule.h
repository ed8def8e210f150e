// The player's clan.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class GuildModule : public BaseModule {
 public:
  GuildModule() : BaseModule(ModuleType::Farm) {}

  void OnHelpInfoSync(const ws::HelpData& message) {}
  void OnHelpRequestInitiate(const ws::HelpQueryContentResp& message) {}
  // Tells the clan that the player asks for help with an order.
  void PushOrderHelpInfo() {}
  void LoadGuildAllAvatar() {}
  void SocialRedDotHandler(const std::string& key, int count) {}
  bool IsInGuild() const { return false; }
  // The feed has another count of unread entries.
  void RefreshNotifyRedPoint() {}
};

}  // namespace game
