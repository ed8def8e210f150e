#include "game/guild/GuildModule.h"
#include "game/guild/WorldChatModule.h"
#include "game/protocol/game/friends.pb.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindChatHandlers(ServerEventManager& on) {
  on.Push("game.help.info.sync", &GuildModule::OnHelpInfoSync);
  on.Push("help.query.content", &GuildModule::OnHelpRequestInitiate).Question();
  on.Push("help.click", &GuildModule::OnHelpClick);

  on.Push("game.user.state", &WorldChatModule::SetBanInfo);
}

}  // namespace game
