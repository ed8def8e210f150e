/*
 * Ties three pushes of the server to the methods that handle them, two for the bubbles and one for
 * gifts from friends.
 */
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/friends.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/scene/TheGame.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindHomeHandlers(ServerEventManager& on) {
  on.Push("game.build.time.change", &BubbleModule::GetPushBuildTimeChange);
  on.Push("resource.unit.collect", &BubbleModule::OnOrderChange);

  on.Push("game.friend.gift", &TheGame::OnPushSendGiftInfo).AfterScene();
}

}  // namespace game
