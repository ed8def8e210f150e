/*
 * Ties the server's messages to the shop: each line pairs a message's name with the method that
 * takes it, nearly all of them in RechargeStoreModule, and the calls chained behind it qualify how
 * that message is treated.
 */
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/npc.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/protocol/game/shop.pb.h"
#include "game/shell/ServerEventManager.h"
#include "game/shop/EvaluateModule.h"
#include "game/shop/RechargeStoreModule.h"

namespace game {

void BindShopHandlers(ServerEventManager& on) {
  on.Push("game.gift.info", &RechargeStoreModule::OnPushGiftPackInfo).AfterScene().WholeState();
  // A single pack names the message of the whole catalogue above as the state it belongs to.
  on.Push("game.gift.change", &RechargeStoreModule::OnPushSingleGiftPackInfo).WholeState("game.gift.info");
  on.Push("user.report.resource", &RechargeStoreModule::GetTriggerGiftPackageResp).Question();
  on.Push("game.npc.chest.info", &RechargeStoreModule::OnPushNpcChestInfo).WholeState();
  on.Push("game.gem.shop.info", &RechargeStoreModule::OnPushGemShopInfo).WholeState();
  // The three marked TellsRefusal, this one and the two below, answer something that the player
  // has asked for: a chest, an exchange, one of the goods of the day.
  on.Push("npc.chest.open", &RechargeStoreModule::PushNPCChestResp)
      .TellsRefusal()
      .AlsoState("game.npc.chest.info");
  on.Push("resource.props.exchange", &RechargeStoreModule::PushExchangeResourcesResp).TellsRefusal();
  on.Push("shop.daily.gem", &RechargeStoreModule::RefreshGemShopInfo)
      .TellsRefusal()
      .WholeState("game.gem.shop.info");

  on.Push("game.rate.guide", &EvaluateModule::ShowDialog);
}

}  // namespace game
