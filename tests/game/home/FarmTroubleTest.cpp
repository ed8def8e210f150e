// The farm when things go wrong: whatever happens, both sides agree in the end, and the player can go on.
#include <gtest/gtest.h>

#include "game/config/LanguageHelper.h"
#include "game/home/CameraPerspective.h"
#include "game/home/Plant.h"
#include "game/map/BuildDataManager.h"
#include "game/net/NetWorkErrorCode.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/production.pb.h"
#include "tests/game/home/Farm.h"

namespace game {
namespace {

// Lets requests be refused, answers come late and the connection break while the player works, and
// checks that client and server still end with the same state. TroubledFarm reaches the home
// screen when it is made and bundles touches into whole tasks such as sowing or baking. A test
// sets up the trouble through test.server or test.web, performs tasks and compares the texts of
// OfClient and OfServer. Tests that try several cases make a new farm for each, so no trouble
// carries over.
class TroubledFarm : public Farm {
 public:
  // EXPECT rather than ASSERT, as a constructor can't return early with a fatal failure.
  explicit TroubledFarm(const std::string& folder = "") : Farm(folder) {
    EXPECT_TRUE(test.PlayToHome());
    test.Play(1);
  }
  using Farm::BeginDrag, Farm::DragTo, Farm::EndDrag, Farm::OfClient, Farm::OfServer, Farm::person,
      Farm::test;

  // The frame makes the jump of the camera count before OnScreen turns a place into a point to
  // touch.
  void Look(Vec3 place) {
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(place, {.seconds = 0});
    test.Frame();
  }
  // --- Work on the farm, each a few touches ---
  void TapPlot(size_t plot) {
    Look(Plot(plot).object->Position());
    person.TapAt(OnScreen(*Plot(plot).object));
    test.Play(1.2);
  }
  // The tap on the first plot opens the seed panel, where the drag begins. The first plot must
  // therefore be empty, while Harvest needs a ripe one.
  void Sow(size_t first, size_t second) {
    TapPlot(first);
    DragOver("PlantPanel/seeds/0", {&Plot(first), &Plot(second)});
  }
  void Harvest(size_t first, size_t second) {
    TapPlot(first);
    DragOver("HarvestDialog/collectButton", {&Plot(first), &Plot(second)});
  }
  // A failed ASSERT leaves only this method, so the tests wrap the call in ASSERT_NO_FATAL_FAILURE
  // to stop as well.
  void PlaceHouse() {
    ASSERT_TRUE(person.Tap("craftBtn"));
    ASSERT_TRUE(person.WaitFor("BuildStoreDialog"));
    test.Play(1);
    ASSERT_TRUE(person.Tap("BuildStoreDialog/ToggleGroup/4"));
    test.Play(1);
    ASSERT_TRUE(person.Tap("BuildStoreDialog/rows/0/back"));
    ASSERT_TRUE(person.WaitFor("BuildEdit/confirmButton"));
    test.Play(1.5);
    ASSERT_TRUE(person.Tap("BuildEdit/confirmButton"));
    test.Play(1);
  }
  void Bake() {
    // An open dialog is used again, so Bake can be called twice in a row, as the last case of the
    // refusal test does.
    if (!person.Sees("ProductDialog")) {
      const Vec3 bakery = engine::Run::Get<BuildDataManager>()
                              .GetBuildsByBuildingType(BuildingType::Factory)
                              .front()
                              ->Position();
      Look(bakery);
      person.TapAt(OnScreen(bakery + Vec3(0, 1, 0)));
      ASSERT_TRUE(person.WaitFor("ProductDialog"));
      test.Play(1);
    }
    ASSERT_TRUE(person.Drag("ProductDialog/products/0", "ProductDialog/waitSlots"));
    test.Play(0.5);
  }
  // Asks for the plots anew on each call, and at() throws if the number is too high.
  static Soil& Plot(size_t number) { return *Soil::GetSoils().at(number); }
};

TEST(FarmTroubleTest, TheServerRefusesWhatThePlayerHasDone) {
  struct Case {
    const char* event;
    std::function<void(TroubledFarm&)> prepare, work;
  };
  // Plots 2 and 3 are left ripe when the harvest takes 0 and 1, so the comparison also covers
  // plants that the request doesn't concern.
  const auto sowAll = [](TroubledFarm& farm) {
    farm.Sow(0, 1);
    farm.Sow(2, 3);
    farm.test.clock.Step(60);
    farm.test.Play(1);
  };
  // In the last case one bread is already in the making when the second is refused, and undoing
  // the second must leave the first alone.
  for (const Case& c : {Case{"produce.multi.make", {}, [](TroubledFarm& farm) { farm.Sow(0, 1); }},
                        {"produce.multi.collect", sowAll, [](TroubledFarm& farm) { farm.Harvest(0, 1); }},
                        {"resource.unit.multi.operate", {}, &TroubledFarm::PlaceHouse},
                        {"produce.multi.make", &TroubledFarm::Bake, &TroubledFarm::Bake}}) {
    SCOPED_TRACE(c.event);
    TroubledFarm farm;
    if (c.prepare) c.prepare(farm);
    // Taken after the preparation, so it is the state to which a refused task must bring both
    // sides back.
    const std::string before = farm.OfServer();
    ASSERT_EQ(farm.OfClient(), before);

    farm.test.server.game.refused[c.event] = NetWorkErrorCode::StateError;
    ASSERT_NO_FATAL_FAILURE(c.work(farm));
    EXPECT_EQ(farm.person.Read("TipManager/textDescrip"), LanguageHelper::Text("frequent_operation"));
    EXPECT_EQ(farm.OfServer(), before);
    EXPECT_EQ(farm.OfClient(), before);

    // The next time it works.
    farm.test.server.game.refused.clear();
    ASSERT_NO_FATAL_FAILURE(c.work(farm));
    EXPECT_NE(farm.OfServer(), before);
    EXPECT_EQ(farm.OfClient(), farm.OfServer());
  }
}

TEST(FarmTroubleTest, ThePlayerWorksOnBeforeTheRefusalArrives) {
  TroubledFarm farm;
  farm.Sow(0, 1);
  farm.test.clock.Step(60);
  farm.test.Play(1);
  farm.test.web.faults.delay = 2;
  // Only collecting is refused. Sowing and building go out as other events.
  farm.test.server.game.refused["produce.multi.collect"] = NetWorkErrorCode::StateError;
  farm.Harvest(0, 1);
  farm.test.server.game.refused.clear();
  // The refusal comes now, the state two seconds later. All that reaches the server, and it agrees.
  ASSERT_NO_FATAL_FAILURE(farm.Sow(2, 3));
  ASSERT_NO_FATAL_FAILURE(farm.PlaceHouse());
  ASSERT_NO_FATAL_FAILURE(farm.Bake());
  farm.test.web.faults.delay = 0;
  // Ten seconds are well beyond the delay of two, so late messages have come in before the sides
  // are compared.
  farm.test.Play(10);
  EXPECT_EQ(farm.OfClient(), farm.OfServer());
}

TEST(FarmTroubleTest, TheServersStateArrivesWhileAFingerDrags) {
  TroubledFarm farm;
  // Sends a request that has nothing to do with the drag, only to have it refused. The 0.2 seconds
  // let the answer come in while the finger is still down.
  const auto refuseSomething = [&] {
    farm.test.server.game.refused["building.store.sell"] = NetWorkErrorCode::StateError;
    WebsocketClient::SendEvent("building.store.sell", ws::SellStoreItemsReq());
    farm.test.Play(0.2);
  };
  farm.TapPlot(0);
  farm.BeginDrag("PlantPanel/seeds/0");
  farm.DragTo(farm.Plot(0));
  farm.DragTo(farm.Plot(1));
  // Plots 0 and 1 have been passed and plot 2 is still to come, so the trouble falls into the
  // middle of one gesture.
  refuseSomething();
  farm.DragTo(farm.Plot(2));
  farm.EndDrag();
  EXPECT_EQ(farm.OfClient(), farm.OfServer());

  farm.test.clock.Step(60);
  farm.test.Play(1);
  farm.TapPlot(2);
  farm.BeginDrag("HarvestDialog/collectButton");
  farm.DragTo(farm.Plot(2));
  farm.DragTo(farm.Plot(1));
  refuseSomething();
  farm.DragTo(farm.Plot(0));
  farm.EndDrag();
  EXPECT_EQ(farm.OfClient(), farm.OfServer());
}

TEST(FarmTroubleTest, TheConnectionIsCutBetweenAHarvestAndItsRequest) {
  for (const bool backAtOnce : {false, true}) {
    SCOPED_TRACE(backAtOnce);
    TroubledFarm farm;
    farm.Sow(0, 1);
    farm.test.clock.Step(60);
    farm.test.Play(1);
    const std::string before = farm.OfServer();
    farm.TapPlot(0);
    farm.BeginDrag("HarvestDialog/collectButton");
    farm.DragTo(farm.Plot(0));
    farm.DragTo(farm.Plot(1));
    // The client shows the plots as harvested before the server has heard of it. This is the state
    // that the cut must undo.
    EXPECT_TRUE(Soil::GetMellowPlantList().empty());
    farm.test.web.Cut();
    // One round lets the game run on without a connection before the finger lifts, the other lifts
    // it right after the cut.
    if (backAtOnce) farm.test.Play(0.5);
    farm.EndDrag();

    ASSERT_TRUE(farm.person.WaitFor("ReConnectDialog"));
    ASSERT_TRUE(farm.person.Tap("ReConnectDialog/confirmButton"));
    farm.test.Play(1);
    // The harvest never reached the server, so the wheat is ripe again on both sides and can be
    // collected a second time.
    EXPECT_EQ(farm.OfServer(), before);
    EXPECT_EQ(farm.OfClient(), before);
    ASSERT_NO_FATAL_FAILURE(farm.Harvest(0, 1));
    EXPECT_NE(farm.OfServer(), before);
    EXPECT_EQ(farm.OfClient(), farm.OfServer());
  }
}

}  // namespace
}  // namespace game
