/*
 * Binds the server's help and ban events to the module methods that take them, and marks by kind
 * which social events carry a whole state and which are questions.
 */
#include "game/guild/GuildModule.h"
#include "game/guild/WorldChatModule.h"
#include "game/protocol/game/friends.pb.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindChatHandlers(ServerEventManager& on) {
  on.Push("game.help.info.sync", &GuildModule::OnHelpInfoSync);
  // The query and its answer share this event name: SendHelpQueryContent sends it, and
  // OnHelpRequestInitiate takes what comes back.
  on.Push("help.query.content", &GuildModule::OnHelpRequestInitiate).Question();
  on.Push("help.click", &GuildModule::OnHelpClick);

  on.Push("game.user.state", &WorldChatModule::SetBanInfo);

  // What the social server says goes to SocialController.
  for (const char* state : {"conversation.sync", "topic.friend.sync", "topic.group.sync", "topic.user.sync"})
    on.Kind(state).WholeState();
  for (const char* question :
       {"conversation.batch.get.seq", "group.application.list", "group.info", "group.joined.list",
        "group.member.list.by.page", "group.recommend.bt", "group.recommend.clan", "group.search",
        "msg.pull.by.seqs", "user.info", "user.info.list", "user.info.query", "user.recommend"})
    on.Kind(question).Question();
}

}  // namespace game
