/*
 * Ties each server message about workers and villagers to the module method that takes it. A
 * handler named through NpcModule but declared in one of its bases goes through OfModule first;
 * the other modules' methods are passed as they are.
 */
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/NpcSkinModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/npc.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/shell/ServerEventManager.h"

namespace game {
namespace {

// The operation of one of its bases is still to be called on the module.
template <class Base, class Message>
auto OfModule(void (Base::*operation)(const Message&)) -> void (NpcModule::*)(const Message&) {
  // Naming a base's method through NpcModule still gives a pointer to a member of that base. The
  // language turns it into a pointer to a member of NpcModule here, with no cast.
  return operation;
}

}  // namespace

void BindNpcHandlers(ServerEventManager& on) {
  on.Push("game.npc.config", &NpcModule::InitNpcConfig);
  on.Push("game.npc.info", OfModule(&NpcModule::InitNpcTaskData));
  on.Push("game.npc.info.new", OfModule(&NpcModule::UpdateNpcTaskData));
  on.Push("game.noc.product.info", &NpcModule::OnGetNpcProductInfo);
  on.Push("game.npc.dialog", OfModule(&NpcModule::OnReceiveNpcDialogData)).AlsoState("game.npc.dialog");
  on.Push("rpc.npc.tips", OfModule(&NpcModule::AcceptRequestForNpcTips)).Question();

  on.Push("game.npc.res.info", &NpcSkinModule::PushPushNpcResInfo).WholeState();
  // This reply and the next both carry one ws::NpcInfo, so one method reads them.
  on.Push("npc.skill.level.up", &NpcSkinModule::PushAcceptNpcLevelUpResp).AlsoState("game.npc.res.info");
  on.Push("npc.change.target", &NpcSkinModule::PushAcceptNpcLevelUpResp).AlsoState("game.npc.res.info");
  on.Push("npc.skin.save", &NpcSkinModule::AcceptNpcSkinSaveResp);
  on.Push("npc.skin.buy", &NpcSkinModule::AcceptNpcBuySkinResp);

  on.Push("game.npc.energy.change", &NpcStaminaModule::AcceptNpcStaminaDataUpdateEvent);
  on.Push("npc.energy.exchange", &NpcStaminaModule::AcceptNpcStaminaExchangeResp);

  on.Push("npc.level.up.v2", &NpcDevelopmentModule::PushNpcLevelUpResp).AlsoState("game.npc.res.info");

  on.Kind("npc.dialog.reward").TellsRefusal();
}

}  // namespace game
