// What grows, is made and is built on the island.
#include "game/map/BuildDataManager.h"
#include "game/map/FarmCollectModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

void OpenPlot(Doer& me) {
  const Object& plot = *Soil::GetSoils().front()->object;
  me.LookAt(plot.Position());
  me.person.TapAt(me.OnScreen(plot));
  me.test.Play(1.2);
}

void OpenBakery(Doer& me) {
  AnimalDialog::ShowDialog(Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid);
  me.test.Play(1);
}

const DeedList kIslandDeeds(
    {"Island",
     {{"produce.multi.collect",
       [](Doer& me) {
         OpenPlot(me);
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
         OpenBakery(me);
         EXPECT_TRUE(me.person.Drag("products/0", "waitSlots"));
         me.Ask("inProduction/finishButton");
       }},
      {"building.operate.map",
       [](Doer& me) {
         me.Ask([] {
           GameManager::RoadManager().Change(MapType::Floor, {}, {{IVec3(42, 0, 47), Tile{.type = 121}}});
         });
       }},
      {"building.resource.collect", [](Doer& me) {
         me.Ask([] {
           Object* find =
               Run::Get<BuildDataManager>().GetBuildsByBuildingType(BuildingType::Collection).front();
           GameManager::FarmCollectModule().OnGoodsDestroy(*find->Get<Selectable>());
         });
       }}}});

}  // namespace
}  // namespace game
