// Raccoons: the player's own on a neighbour's fields, and a neighbour's on theirs.
#include "game/rules/ItemIds.h"
#include "game/social/CropStealingModule.h"
#include "server/features/Island.h"
#include "server/features/Production.h"
#include "server/features/Raccoons.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

// Scripts the requests about raccoons that steal crops, with the player as thief in four deeds and
// as the robbed one in the last. Each theft is staged on the server: old thefts are cleared on
// both sides, a field is made ripe and the raccoon is sent out at a chosen time. The client then
// asks about that raccoon by its number, 1. The deeds take different fields of the host, 0 to 3.
constexpr int kHost = 90004, kThief = 90001;

// Lets wheat ripen on one of the fields, counted from 0. Returns the field.
int64_t Ripen(server::Player& player, int number) {
  for (auto& [id, product] : server::EditProducts(player, server::Now())) {
    // Only fields count down the number, because other buildings are skipped before the second
    // test. With number 1, the first field lowers it to 0 and is passed over, and the second is
    // taken.
    if (server::GetBuilding(player, id).unit != kPlowland || number-- > 0) continue;
    // The whole slot is replaced, but its productId is read from the old one and kept, as requests
    // name the product by it.
    product.output[0] = {.itemId = kWheat,
                         .state = SlotStatus::Complete,
                         .finishTime = server::Now(),
                         .productId = product.output[0].productId};
    return id;
  }
  throw std::runtime_error("there aren't so many fields");
}

// The first raccoon has set out so many seconds ago.
void StealFromHost(Doer& me, int field, int since) {
  me.OnServer([&](server::Player& player) {
    server::Player& host = player.realm.GetPlayer(kHost);
    // Cleared at both ends, or a theft from an earlier deed could still hold raccoon 1 or its
    // field.
    player.Edit<server::Raccoons>().out.clear();
    host.Edit<server::Intruders>().thefts.clear();
    server::Steal(player, 1, host, Ripen(host, field), server::Now() - since);
  });
}

const DeedList kRaccoonDeeds(
    {"Raccoons",
     {{"npc.steal.apply",
       [](Doer& me) {
         int64_t plot = 0, product = 0;
         me.OnServer([&](server::Player& player) {
           server::Player& host = player.realm.GetPlayer(kHost);
           plot = Ripen(host, 0);
           product = server::EditProduct(host, plot).output[0].productId;
         });
         // Plot and product are captured by reference, having been filled in on the server just
         // before.
         me.Ask([&] { CropStealingModule::RequestDispatchNpcSteal(1, kWheat, plot, kHost, product); });
       }},
      {"npc.steal.recall",
       [](Doer& me) {
         StealFromHost(me, 1, 0);
         me.Ask([] { CropStealingModule::RequestNpcStealRecall(1); });
       }},
      {"npc.get.steal.reward",
       [](Doer& me) {
         // This raccoon set out 300 seconds ago, where the other deeds use 0, so the theft has
         // already run for a while when the reward is claimed.
         StealFromHost(me, 2, 300);
         me.Ask([] { CropStealingModule::RequestNpcStealReward(1); });
       }},
      {"npc.steal.drive.deal",
       [](Doer& me) {
         StealFromHost(me, 3, 0);
         me.OnServer([&](server::Player& player) {
           // The host drives the raccoon off as often as it takes for the state to leave Stealing,
           // so the deed doesn't depend on how many drives that needs.
           while (player.Get<server::Raccoons>().out.at(1).state == CropStealingState::Stealing)
             me.test.server.game.Perform(player.realm.GetPlayer(kHost), "npc.steal.drive",
                                         ws::NpcStealDriveReq({.userid = player.id, .npcid = 1}));
         });
         me.Ask([] { CropStealingModule::RequestDealNpcStealDrive(1); });
       }},
      {"npc.steal.drive", [](Doer& me) {
         // The roles are turned round: the neighbour's raccoon goes out and the wheat ripens on
         // the player's own first field.
         me.OnServer([](server::Player& player) {
           server::Player& thief = player.realm.GetPlayer(kThief);
           thief.Edit<server::Raccoons>().out.clear();
           player.Edit<server::Intruders>().thefts.clear();
           server::Steal(thief, 1, player, Ripen(player, 0), server::Now());
         });
         me.Ask([] { CropStealingModule::RequestNpcStealDrive(kThief, 1); });
       }}}});

}  // namespace
}  // namespace game
