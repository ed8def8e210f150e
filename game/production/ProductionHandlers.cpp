/*
 * Ties the names of server messages to the module methods that receive them, once
 * BindProductionHandlers is called with the event manager. Chained calls add marks to an entry,
 * such as how a refusal is treated.
 */
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/production/decorations/DecorationFactoryModule.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindProductionHandlers(ServerEventManager& on) {
  on.Push("game.user.product.info", &BuildTimeManager::GetPushUserProductInfoList).TellsRefusal();
  on.Push("game.product.info", &BuildTimeManager::PushUserProductInfo).WholeState();
  on.Push("produce.multi.make", &BuildTimeManager::AcceptMultiMakeProductResp).TellsRefusal();

  on.Push("game.build.activity.info", &DecorationFactoryModule::GetPushBuildActivityInfo);

  on.Push("game.decoration.unlock", &DecorationHandbookInfoModule::GetDecorationHandbookInfo);

  on.Push("produce.slot.unlock", &ProductModule::PushUnlockProductSlotResp);
  on.Push("trade.buy", &ProductModule::PushUserTradeBuy);

  // No method is bound to this name here; the entry is made only to carry the mark for refusals.
  on.Kind("produce.multi.collect").TellsRefusal();
}

}  // namespace game
