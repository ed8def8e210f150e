// What only beginners do: they open the land around them, and get some help.
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

constexpr int kArea = places::kFarmhouseArea;

// Needs at least one plot that can be unlocked, since the first entry is read unchecked.
int FirstPlot() { return GameManager::MapLockModule().canUnlockPrefabs.begin()->first; }

// Each deed pairs an event's name with the steps that make the client send it: Have and OnServer
// set the scene, and Ask wraps the action that sends the request.
const DeedList kBeginnersDeeds(
    {"Beginners",
     {{"building.map.unlock",
       [](Doer& me) {
         for (const ItemConf& cost : MapLockModule::GetCostList(GameManager::MapLockModule().NextPlot()))
           me.Have(cost.id, cost.num);
         me.Ask([] { GameManager::MapLockModule().UnlockMap(FirstPlot()); });
       }},
      {"building.map.unlock.finish",
       [](Doer& me) {
         // Read once, so that the server's edit and the client's request name the same plot.
         const int plot = FirstPlot();
         me.OnServer([&](server::Player& player) {
           // An end one second in the past makes the work finished without playing through the
           // wait.
           player.Edit<server::Island>().plots[plot].finish = server::Now() - 1;
         });
         me.Ask([&] { GameManager::MapLockModule().FinishUnlockMap(plot); });
       }},
      {"building.start.unlock.region",
       [](Doer& me) {
         for (const ItemConf& cost : MapArea{kArea}.Materials()) me.Have(cost.id, cost.num);
         // Only opens the material dialog; the request goes out when its confirm button is tapped
         // below.
         GameManager::AreaModule().UnLockArea(kArea);
         me.Ask("MaterialDialog/confirm");
       }},
      {"building.confirm.unlock.region",
       [](Doer& me) {
         me.OnServer([](server::Player& player) {
           player.Edit<server::Island>().areas[kArea].finish = server::Now() - 1;
         });
         me.Ask([] { GameManager::AreaModule().DestroyArea(kArea); });
       }},
      {"task.idle",
       [](Doer& me) { me.Ask([] { WebsocketClient::SendEvent("task.idle", ws::TaskIdleReq()); }); }},
      {"npc.bob.gift",
       [](Doer& me) { me.Ask([] { WebsocketClient::SendEvent("npc.bob.gift", ws::BobSendGiftReq()); }); }}},
     [](server::Player& player) {
       // The farmhouse area is taken off the island's record, so that the deeds above can start
       // its unlocking from nothing.
       player.Edit<server::Island>().areas.erase(kArea);
       server::GiveItems(player, {{kCoinKey, 900}, {kDiamondKey, 100}, {kPopulationKey, 100}});
     },
     3});

}  // namespace
}  // namespace game
