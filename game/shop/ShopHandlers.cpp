#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/npc.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/protocol/game/shop.pb.h"
#include "game/shell/ServerEventManager.h"
#include "game/shop/EvaluateModule.h"
#include "game/shop/RechargeStoreModule.h"

namespace game {

void BindShopHandlers(ServerEventManager& on) {
  on.Push("game.gift.info", &RechargeStoreModule::OnPushGiftPackInfo).AfterScene();
  on.Push("game.gift.change", &RechargeStoreModule::OnPushSingleGiftPackInfo);
  on.Push("user.report.resource", &RechargeStoreModule::GetTriggerGiftPackageResp).Question();
  on.Push("game.npc.chest.info", &RechargeStoreModule::OnPushNpcChestInfo);
  on.Push("game.gem.shop.info", &RechargeStoreModule::OnPushGemShopInfo);
  on.Push("npc.chest.open", &RechargeStoreModule::PushNPCChestResp).TellsRefusal();
  on.Push("resource.props.exchange", &RechargeStoreModule::PushExchangeResourcesResp).TellsRefusal();
  on.Push("shop.daily.gem", &RechargeStoreModule::RefreshGemShopInfo).TellsRefusal();

  on.Push("game.rate.guide", &EvaluateModule::ShowDialog);
}

}  // namespace game
