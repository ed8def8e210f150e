// What grows, is made and is built on the island.
#include "game/map/BuildDataManager.h"
#include "game/map/FarmCollectModule.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/Prices.h"
#include "game/production/ProductModule.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/protocol/game/island.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "server/features/Island.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

// Taps the first plot and waits for its panel. The view moves before the place on screen is worked
// out, because that place depends on the view.
void OpenPlot(Doer& me) {
  const Object& plot = *Soil::GetSoils().front()->object;
  me.LookAt(plot.Position());
  me.person.TapAt(me.OnScreen(plot));
  me.test.Play(1.2);
}

// Opens the dialog of the first building of this kind; there must be at least one.
void Open(Doer& me, int unit) {
  AnimalDialog::ShowDialog(Run::Get<BuildDataManager>().GetUnits(unit).front()->uid);
  me.test.Play(1);
}

constexpr int kBush = 50105, kLamp = 53505;

// The first two deeds share a plot, so their order matters: harvesting empties it, and only then
// does a tap offer seeds instead of the harvest.
const DeedList kIslandDeeds(
    {"Island",
     {{"produce.multi.collect",
       [](Doer& me) {
         OpenPlot(me);
         // The drag itself sends the request, so it happens inside Ask while the panel is opened
         // before.
         me.Ask([&] { me.DragOver("HarvestDialog/collectButton", {Soil::GetSoils().front()}); });
       }},
      {"produce.multi.make",
       [](Doer& me) {
         OpenPlot(me);
         me.Ask([&] { me.DragOver("PlantPanel/seeds/0", {Soil::GetSoils().front()}); });
       }},
      {"resource.time.exchange",
       [](Doer& me) {
         me.Have(kWheat, 20);
         me.Have(kDiamondKey, 50 * Prices::GetTimeDiamondCost(60));  // so few that it would be missed
         Open(me, kBakery);
         // Starts something baking, without which there would be nothing to finish early. A failed
         // drag is reported, but the deed goes on.
         EXPECT_TRUE(me.person.Drag("products/0", "waitSlots"));
         me.Tap({"inProduction/finishButton"});
         // The finish button only asks whether to pay; confirming sends the request.
         me.Ask("SlotExpansionDialog/ok");
       }},
      {"resource.unit.multi.operate",
       [](Doer& me) {
         const Vec3 lamp =
             GameManager::UserResourceManager().GetConstructionAssets(kLamp).front()->Position();
         me.LookAt(lamp);
         // Holding for two seconds, not tapping, brings up the edit buttons, one of which takes
         // the lamp in.
         me.person.HoldAt(me.OnScreen(lamp), 2);
         me.Ask("BuildEdit/takeInButton");
       }},
      {"resource.unit.collect",
       [](Doer& me) {
         const Uid house = Run::Get<BuildDataManager>().GetUnits(kFarmhouse).front()->uid;
         me.OnServer([&](server::Player& player) {
           // Looks the house up by the client's uid and throws if the server doesn't know it, so
           // both sides must agree on it.
           server::Building& building = player.Edit<server::Island>().buildings.at(house);
           // Turns the standing farmhouse back into a building site whose work ended a second ago,
           // ready to be collected at once.
           building.state = BuildState::InBuilding;
           building.finish = server::Now() - 1;
         });
         me.Ask([&] { GameManager::BuildDataModule().CollectUnit({house}); });
         me.OnServer([](server::Player&) {});  // fetches the state, since no tap has finished the house
       }},
      {"resource.unlock.review",
       [](Doer& me) {
         me.Ask([] {
           ws::ReadNewUnlockUnitReq request;
           request.add_unitidlist(kBush);
           WebsocketClient::SendEvent("resource.unlock.review", request);
         });
       }},
      {"produce.slot.unlock",
       [](Doer& me) {
         me.Have(kDiamondKey, 100);
         // Opens the dialog that names the price; nothing is sent until its ok is tapped.
         GameManager::productModule().ExtendWaitSlot(
             Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid);
         me.Ask("SlotExpansionDialog/ok");
       }},
      {"building.operate.map",
       [](Doer& me) {
         me.Ask([] {
           GameManager::RoadManager().Change(MapType::Floor, {}, {{IVec3(42, 0, 47), Tile{.type = 121}}});
         });
       }},
      {"building.resource.collect", [](Doer& me) {
         me.Ask([] {
           // Takes the first thing lying about to be collected; the island must have one.
           Object* find =
               Run::Get<BuildDataManager>().GetBuildsByBuildingType(BuildingType::Collection).front();
           // Called as if the goods had just been cleared away, so no tap or animation is needed.
           GameManager::FarmCollectModule().OnGoodsDestroy(*find->Get<Selectable>());
         });
       }}}});

}  // namespace
}  // namespace game
