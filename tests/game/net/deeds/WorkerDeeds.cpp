// Workers, visitors and villagers.
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/NpcSkinModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/NpcVisitors.h"
#include "game/npc/talk/NpcConversations.h"
#include "game/npc/ui/NpcInfoDialog.h"
#include "game/npc/ui/NpcSkillDialog.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "server/features/Items.h"
#include "server/features/Visitors.h"
#include "server/features/Workers.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

// Scripts the requests about workers and the visitors who ask for goods. HireGrace, handed over
// with the list, employs one worker and gives the cards, tokens and gems that the deeds spend on
// her. Deeds for visitors first place one on the server through Visitor, and then name that
// visitor to the client's module.
constexpr int kCorn = 406, kLastWords = 12, kVisitor = 7;

void HireGrace(server::Player& player) {
  // Promotion also does the hiring: the calls start from a player who may not employ her yet.
  for (int level = 0; level < 3; ++level) server::Promote(player, kGrace);
  server::GiveItems(player, {{kNpcCardKey, 50}, {kNpcCurrency1Key, 50}, {kDiamondKey, 200}});
}

// Lets a visitor come who asks for wheat. Returns who that is.
std::string Visitor(Doer& me) {
  me.OnServer([](server::Player& player) {
    // Assigned by key, so a visitor left there by an earlier deed is replaced and not doubled.
    player.Edit<server::Visitors>().waiting[kVisitor] = {{kWheat, 2}, {kCoinKey, 30}};
  });
  // The client is asked only after the server has let the visitor in, as the task must be known
  // before its person can be found.
  return NpcVisitors::GetNpcByTaskId(kVisitor);
}

const DeedList kWorkerDeeds(
    {"Workers",
     {{"npc.level.up.v2",
       [](Doer& me) {
         NpcInfoDialog::ShowDialog(kGrace, {kGrace}, NpcInfoType::Info);
         me.Tap({"NpcInfoDialog/npcUpgradeBtn/button"});
         me.AskForNext("NpcLevelUpTipDialog/npcUpgradeBtn/button");
       }},
      {"npc.skill.level.up",
       [](Doer& me) {
         NpcSkillDialog::ShowDialog(kGrace, SkillType::ReduceTime);
         me.Ask("NpcSkillDialog/npcUpgradeBtn/button");
       }},
      {"npc.change.target",
       [](Doer& me) { me.Ask([] { GameManager::NpcDevelopmentModule().ChangeNpcTarget(kGrace, kCorn); }); }},
      {"npc.skin.buy",
       [](Doer& me) {
         me.test.critic.Tolerate("npc换装购买失败");  // as the game says when the purchase is refused
         NpcInfoDialog::ShowDialog(kGrace, {kGrace}, NpcInfoType::Skin);
         me.Tap({"npcSkinPanel/types/0", "npcSkinPanel/boxes/2", "npcSkinPanel/buy"});
         me.Ask("NpcSkinBuyDialog/confirm/button");
       }},
      {"npc.skin.save",
       [](Doer& me) {
         me.test.critic.Tolerate("npc换装保存失败");
         // Saves an empty list of pieces, so she needs to own none.
         me.Ask([] { NpcSkinModule::SendNpcFashionDataReq(kGrace, {}); });
       }},
      {"npc.energy.exchange",
       [](Doer& me) {
         me.OnServer([](server::Player& player) {
           // Her energy is emptied on the server first, so that there is something to refill.
           server::Retrain(player, kGrace, [](server::Worker& worker) { worker.energy = 0; });
         });
         me.Tap({"npcBtn", "NpcDevelopmentDialog/tabs/1", "NpcDevelopmentDialog/stamina/0/moreBtn",
                 "NpcStaminaStateBubble/refill"});
         me.Ask("SlotExpansionDialog/ok");
       }},
      {"npc.dialog.reward",
       [](Doer& me) { me.Ask([] { NpcConversations::SendReceiveGiftRequest(kGrace, kLastWords); }); }},
      {"npc.task.finish",
       [](Doer& me) {
         // Nine wheat cover the two that the visitor asks for.
         me.Have(kWheat, 9);
         // The capture calls Visitor while the lambda is being made, so the visitor is already
         // there when me.Ask begins, and setting that up is no part of the request.
         me.Ask([visitor = Visitor(me)] { GameManager::NPCModule().CompleteNpcTask(visitor); });
       }},
      {"npc.task.refresh",
       [](Doer& me) {
         me.Ask([visitor = Visitor(me)] { GameManager::NPCModule().RefreshNpcTask(visitor); });
       }}},
     HireGrace,
     12,
     true});

}  // namespace
}  // namespace game
