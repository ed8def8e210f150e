// The small games and the expedition, as they speak with the server.
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/minigames/merge/mushroom/EquipmentManager.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "server/Deeds.h"
#include "server/features/Expedition.h"
#include "server/features/PlayData.h"
#include "tests/game/minigames/hub/FirstIsland.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

constexpr int kCaught = 1;

// Fetched at each use instead of being kept, so the list below can be built before the game runs.
CollectModule& Hub() { return GameManager::CollectModule(); }

// The deeds call the modules directly instead of playing the small games, so what a round would
// have earned is set on the server or the client beforehand.
const DeedList kGameDeeds(
    {"Games",
     {{"gameplay.start",
       [](Doer& me) { me.Ask([] { Hub().StartGameModule(GameModuleId::FishingGameId); }); }},
      {"gameplay.event",
       [](Doer& me) { me.Ask([] { CollectModule::SendPlayEvent(GameModuleId::FishingGameId, kCaught); }); }},
      {"gameplay.data.action",
       [](Doer& me) { me.Ask([] { Hub().SendMatchIntDataAdd(CollectModule::StarNum, 3); }); }},
      {"gameplay.chest.get",
       [](Doer& me) {
         me.OnServer([](server::Player& player) {
           // Writes the value straight into the player's saved data, so that the chest can be
           // asked for without playing a match.
           server::SetPlayValue(player, int(GameModuleId::Match), "2", "90");
         });
         me.Ask([] {
           // Takes the first chest in sorted order; the list must have at least one.
           Hub().SendGetChestReward(GameModuleId::Match,
                                    Hub().GetSortedChestList(GameModuleId::Match).front().chestId);
         });
       }},
      {"gameplay.exchange",
       [](Doer& me) {
         me.Have(kCoinKey, 10'000);
         me.Ask([] {
           // The upgrade needs means of its own besides the coins, so the minigame's items are
           // added on the client just before it.
           Run::Get<ItemManager>().AddItem(1000);
           Run::Get<EquipmentManager>().UpgradeEquipment(EquipmentType::Humidifier);
         });
       }},
      {"activity.island.collect",
       [](Doer& me) {
         me.Ask([] {
           // Sends the request itself, naming a tree of the first island, so nobody has to walk up
           // to it.
           WebsocketClient::SendEvent(
               "activity.island.collect",
               ws::IslandMakeCollectReq({.islandid = kIsland, .id = kFirstTree, .multiply = 1}));
         });
       }},
      {"task.island.reward", [](Doer& me) {
         me.OnServer([](server::Player& player) {
           // Books 40 as spent, which gives the daily task its progress without spending anything.
           server::Did(player, {server::Verb::Spent, kIsLandPowerKey, 40});
         });
         // The button must be on screen, since what Find returns is used unchecked.
         me.Ask([&] { GameManager::IslandModule().GetDailyTaskReward(1, *me.person.Find("craftBtn")); });
       }}}});

}  // namespace
}  // namespace game
