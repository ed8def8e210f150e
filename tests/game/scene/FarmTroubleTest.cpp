// The farm when things go wrong: whatever happens, both sides agree in the end, and the player can go on.
#include <gtest/gtest.h>

#include "engine/core/EventBus.h"
#include "engine/scene/World.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Game.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Plant.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/features/Items.h"
#include "server/features/Snapshot.h"
#include "tests/TempFolder.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Signs a player in and brings them home before a test begins. The using lines make Farm's members
// public here, because the tests and their lambdas work on a farm object from outside instead of
// deriving from it.
class TroubledFarm : public Farm {
 public:
  // The hook runs on the server before PlayToHome, so whatever it sets up is in place when the
  // player signs in. A folder and a time let a later farm go on from where an earlier one stopped.
  // EXPECT stands here because gtest's ASSERT returns from its function, which a constructor can't
  // do.
  explicit TroubledFarm(const std::function<void(server::Service&)>& prepare = {},
                        const std::string& folder = "", double time = kStart)
      : Farm(folder, time) {
    if (prepare) prepare(test.server.game);
    EXPECT_TRUE(test.PlayToHome());
    test.Play(1);
  }
  using Farm::ServerPlayer, Farm::BeginDrag, Farm::DragTo, Farm::EndDrag, Farm::OfClient, Farm::OfServer,
      Farm::person, Farm::test;

  // --- Work on the farm, each a few touches ---
  void TapPlot(size_t plot) {
    // The camera has to move first: OnScreen turns the plot's place into a point for the view as
    // it is now.
    LookAt(Plot(plot).object->Position());
    person.TapAt(OnScreen(*Plot(plot).object));
    test.Play(1.2);
  }
  void Sow(size_t first, size_t second) {
    TapPlot(first);
    DragOver("PlantPanel/seeds/0", {&Plot(first), &Plot(second)});
  }
  void Harvest(size_t first, size_t second) {
    TapPlot(first);
    DragOver("HarvestDialog/collectButton", {&Plot(first), &Plot(second)});
  }
  // A failed ASSERT leaves only this helper, not the test that called it. A caller that has to
  // stop as well wraps the call in ASSERT_NO_FATAL_FAILURE.
  void PlaceHouse() {
    ASSERT_TRUE(person.Tap("craftBtn"));
    ASSERT_TRUE(person.WaitFor("BuildStoreDialog"));
    test.Play(1);
    ASSERT_TRUE(person.Tap("BuildStoreDialog/groups/1"));
    ASSERT_TRUE(person.Tap("BuildStoreDialog/tabs/4"));
    test.Play(1);
    ASSERT_TRUE(person.Tap("BuildStoreDialog/rows/0/back"));
    ASSERT_TRUE(person.WaitFor("BuildEdit/confirmButton"));
    test.Play(1.5);
    ASSERT_TRUE(person.Tap("BuildEdit/confirmButton"));
    test.Play(1);
  }
  void Bake() {
    // The dialog may still be open from the bread before. A second Bake then drags at once and
    // doesn't tap the bakery again.
    if (!person.Sees("ProductDialog")) {
      const Vec3 bakery = engine::Run::Get<BuildDataManager>()
                              .GetBuildsByBuildingType(BuildingType::Factory)
                              .front()
                              ->Position();
      LookAt(bakery);
      person.TapAt(OnScreen(bakery + Vec3(0, 1, 0)));
      ASSERT_TRUE(person.WaitFor("ProductDialog"));
      test.Play(1);
    }
    ASSERT_TRUE(person.Drag("ProductDialog/products/0", "ProductDialog/waitSlots"));
    test.Play(0.5);
  }
  // Needs the dialog that Bake leaves open, with a bread still in the making.
  void FinishBread() {
    ASSERT_TRUE(person.WaitFor("ProductDialog/finishButton"));
    ASSERT_TRUE(person.Tap("ProductDialog/finishButton"));
    test.Play(1);
    ASSERT_TRUE(person.Tap("SlotExpansionDialog/ok"));
    test.Play(1);
  }
  void StoreLamp() {
    // The lamp is found by its cell, so the farm has to start with one at 55,0,54.
    const Vec3 lamp = GameManager::UserResourceManager().GetConstructionAsset(IVec3(55, 0, 54))->Position();
    LookAt(lamp);
    person.HoldAt(OnScreen(lamp), 2);
    ASSERT_TRUE(person.WaitFor("BuildEdit/takeInButton"));
    test.Play(1);
    ASSERT_TRUE(person.Tap("BuildEdit/takeInButton"));
    test.Play(1);
  }
  void FinishHouse() {
    test.Play(6);  // signs wait for the board that names what is finished
    ASSERT_TRUE(person.Tap("BubbleBuildStatePrefab/onClickBtn"));
    test.Play(1.5);
  }
  // The state comes anew.
  void RefuseSomething() {
    // The entry stays in the map after this call, so a later sale is refused too until the map is
    // cleared.
    test.server.game.refused["building.store.sell"] = NetWorkErrorCode::StateError;
    WebsocketClient::SendEvent("building.store.sell", ws::SellStoreItemsReq());
    test.Play(1);
  }
  // As a member it is built after Farm but before the constructor's body, so it is there for the
  // whole sign-in.
  LogCapture log;
  static const UserProduct& Bakery() {
    const auto* bakery = engine::Run::Get<BuildDataManager>().GetUnits(kBakery).front();
    return *GameManager::BuildTimeManager().GetProduct(bakery->uid);
  }
  // A number beyond the last plot throws from at() instead of reading past the end.
  static Soil& Plot(size_t number) { return *Soil::GetSoils().at(number); }
};

// Each case refuses one request and checks that the client takes back what it has already shown.
// The same work is then done again without the refusal, which shows that nothing left over from
// the first try stands in its way.
TEST(FarmTroubleTest, TheServerRefusesWhatThePlayerHasDone) {
  struct Case {
    const char* event;
    // An empty prepare is skipped. Pointers to methods such as &TroubledFarm::Bake fit in here
    // too: std::function calls them on the farm it is given.
    std::function<void(TroubledFarm&)> prepare, work;
    bool isTold = true;
  };
  const auto sowAll = [](TroubledFarm& farm) {
    farm.Sow(0, 1);
    farm.Sow(2, 3);
    // A minute is enough for the wheat to ripen, and the second of play lets the game notice it
    // before the harvest.
    farm.test.clock.Step(60);
    farm.test.Play(1);
  };
  const auto bakeTwo = [](TroubledFarm& farm) { farm.Bake(), farm.Bake(); };
  const auto buildHouse = [](TroubledFarm& farm) {
    farm.PlaceHouse();
    farm.test.clock.Step(600);
    farm.test.Play(1);
  };
  // One event can stand for different work: produce.multi.make is sent for sowing and for baking,
  // resource.unit.multi.operate for placing a house and for storing a lamp. Only the first entry
  // has to name Case, the list takes its type from that.
  for (const Case& c : {Case{"produce.multi.make", {}, [](TroubledFarm& farm) { farm.Sow(0, 1); }},
                        {"produce.multi.collect", sowAll, [](TroubledFarm& farm) { farm.Harvest(0, 1); }},
                        {"resource.unit.multi.operate", {}, &TroubledFarm::PlaceHouse},
                        {"produce.multi.make", &TroubledFarm::Bake, &TroubledFarm::Bake},
                        {"resource.time.exchange", bakeTwo, &TroubledFarm::FinishBread},
                        {"resource.unit.multi.operate", {}, &TroubledFarm::StoreLamp},
                        {"resource.unit.collect", buildHouse, &TroubledFarm::FinishHouse, false}}) {
    SCOPED_TRACE(c.event);
    TroubledFarm farm;
    if (c.prepare) c.prepare(farm);
    const std::string before = farm.OfServer();
    // Both sides have to agree before the refusal, or a difference found later could come from the
    // preparation.
    ASSERT_EQ(farm.OfClient(), before);

    bool isTold = false;
    const auto listening = Subscribe<EventTipMessage>([&](const EventTipMessage& tip) {
      // Other tips may come before or after the right one, so a single match is kept.
      isTold |= tip.Message.Str() == LanguageHelper::Text("frequent_operation").Str();
    });
    // Set only after prepare, which may need the same event: the first bread of the baking case
    // has to be accepted, and only the second is refused.
    farm.test.server.game.refused[c.event] = NetWorkErrorCode::StateError;
    ASSERT_NO_FATAL_FAILURE(c.work(farm));
    EXPECT_EQ(isTold, c.isTold);
    EXPECT_EQ(farm.OfServer(), before);
    EXPECT_EQ(farm.OfClient(), before);

    // The next try works.
    farm.test.server.game.refused.clear();
    ASSERT_NO_FATAL_FAILURE(c.work(farm));
    EXPECT_NE(farm.OfServer(), before);
    EXPECT_EQ(farm.OfClient(), farm.OfServer());
  }
}

TEST(FarmTroubleTest, ThePlayerWorksOnBeforeTheRefusalArrives) {
  TroubledFarm farm;
  farm.test.critic.Tolerate("no free slot");
  farm.Sow(0, 1);
  farm.test.clock.Step(60);
  farm.test.Play(1);
  farm.test.web.faults.delay = 2;
  farm.test.server.game.refused["produce.multi.collect"] = NetWorkErrorCode::StateError;
  farm.Harvest(0, 1);
  farm.test.server.game.refused.clear();
  // The refusal arrives now, the player's state two seconds later. What the player does in between reaches
  // the server, which accepts all of it.
  ASSERT_NO_FATAL_FAILURE(farm.Sow(2, 3));
  ASSERT_NO_FATAL_FAILURE(farm.PlaceHouse());
  ASSERT_NO_FATAL_FAILURE(farm.Bake());
  // Without the delay, ten seconds let all that is still under way arrive. Before that the client
  // may rightly be ahead of the server.
  farm.test.web.faults.delay = 0;
  farm.test.Play(10);
  EXPECT_EQ(farm.OfClient(), farm.OfServer());
}

TEST(FarmTroubleTest, ARefusedHarvestLeavesTheTemporaryStoreEmpty) {
  TroubledFarm farm;
  farm.Sow(0, 1);
  farm.test.clock.Step(60);
  farm.test.Play(1);
  // The wheat is given on the server's side. The client has to hear of it before the harvest,
  // hence the second of play that follows.
  farm.test.server.realm.Do([&] { server::GiveItems(farm.ServerPlayer(), {{kWheat, 200}}); });
  farm.test.Play(1);
  farm.test.server.game.refused["produce.multi.collect"] = NetWorkErrorCode::StateError;
  farm.Harvest(0, 1);
  // Taking back the harvest has to cover the temporary store as well: nothing the client put there
  // may outlive the refusal.
  EXPECT_EQ(GameManager::StashModule().GetTemporarilyAllItemNum(), 0);
  EXPECT_EQ(farm.OfClient(), farm.OfServer());
}

TEST(FarmTroubleTest, ThePlayerWorksOnWhileTheConnectionComesBack) {
  TroubledFarm farm;
  ASSERT_NO_FATAL_FAILURE(farm.Bake());
  auto& world = engine::Run::Get<World>();
  // Time passes and the line drops while the world stands still, so the game meets both at once
  // when it goes on. The delay set meanwhile slows the return, and the next bread falls into that
  // gap.
  world.Pause(true);
  farm.test.clock.Step(2);
  farm.test.web.Cut();
  farm.test.web.faults.delay = 1;
  world.Pause(false);
  farm.test.Play(1);
  ASSERT_NO_FATAL_FAILURE(farm.Bake());
  farm.test.web.faults.delay = 0;
  farm.test.Play(3);
  // The first bread has slot 0. Slot 1 shows that the one dragged in during the return was not
  // lost.
  EXPECT_EQ(farm.Bakery().queue[1].itemId, 206);
  EXPECT_EQ(farm.OfClient(), farm.OfServer());
}

TEST(FarmTroubleTest, WhatIsDoneCanBeTakenAtOnce) {
  TroubledFarm farm;
  farm.test.server.realm.Do([&] { server::GiveItems(farm.ServerPlayer(), {{kWheat, 9}}); });
  // Both sides count whole seconds, each from a moment of its own.
  for (int i = 0; i < 5; ++i) {
    // Shifts each round by a fifth of a second, so that the breads begin at different points
    // within a counted second.
    farm.test.clock.Step(0.2);
    ASSERT_NO_FATAL_FAILURE(farm.Bake());
    // Jumps to shortly before the bread is done and plays the rest. The tap then comes as soon as
    // the client shows it as complete, when a server that counts a little later would refuse it.
    farm.test.clock.Step(GameManager::BuffModule().GetItemProductTime(206) - 3);
    // A reference, not a copy: the condition below has to see the state change.
    const ProductSlot& bread = farm.Bakery().output[0];
    ASSERT_TRUE(farm.test.PlayUntil([&] { return bread.state == SlotStatus::Complete; }));
    ASSERT_TRUE(farm.person.Tap("ProductDialog/harvest/0"));
    farm.test.Play(0.5);
  }
  EXPECT_FALSE(farm.log.Has("ErrorCode"));
  EXPECT_EQ(farm.OfClient(), farm.OfServer());
}

TEST(FarmTroubleTest, TheServersStateArrivesWhileAFingerDrags) {
  TroubledFarm farm;
  farm.TapPlot(0);
  // The drag is done in single steps, because the state has to arrive between two plots while the
  // finger is down.
  farm.BeginDrag("PlantPanel/seeds/0");
  farm.DragTo(farm.Plot(0));
  farm.DragTo(farm.Plot(1));
  farm.RefuseSomething();
  farm.DragTo(farm.Plot(2));
  farm.EndDrag();
  EXPECT_EQ(farm.OfClient(), farm.OfServer());

  farm.test.clock.Step(60);
  farm.test.Play(1);
  farm.TapPlot(2);
  farm.BeginDrag("HarvestDialog/collectButton");
  farm.DragTo(farm.Plot(2));
  farm.DragTo(farm.Plot(1));
  farm.RefuseSomething();
  farm.DragTo(farm.Plot(0));
  farm.EndDrag();
  EXPECT_EQ(farm.OfClient(), farm.OfServer());

  // Bread that is on its way to the oven stays in the hand.
  ASSERT_NO_FATAL_FAILURE(farm.Bake());
  // Sent without RefuseSomething, which would play a second first. This way the answer comes
  // during the drag that follows.
  WebsocketClient::SendEvent("building.store.sell", ws::SellStoreItemsReq());  // refused once more
  ASSERT_TRUE(farm.person.Drag("ProductDialog/products/0", "ProductDialog/waitSlots", 3));
  farm.test.Play(2);
  EXPECT_EQ(farm.Bakery().queue[1].itemId, 206);
  EXPECT_EQ(farm.OfClient(), farm.OfServer());
}

TEST(FarmTroubleTest, TheConnectionIsCutBetweenAHarvestAndItsRequest) {
  // In one round the finger lifts right after the cut, in the other the game has half a second to
  // notice the loss first.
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
    // The client has harvested both plots by now, though the finger is still down. The cut
    // therefore falls between what the player sees and what the server is told.
    EXPECT_TRUE(Soil::GetMellowPlantList().empty());
    farm.test.web.Cut();
    if (backAtOnce) farm.test.Play(0.5);
    farm.EndDrag();

    ASSERT_TRUE(farm.person.WaitFor("ReConnectDialog"));
    ASSERT_TRUE(farm.person.Tap("ReConnectDialog/confirmButton"));
    farm.test.Play(1);
    EXPECT_NE(farm.OfServer(), before) << "the harvest counts as soon as there is a line again";
    EXPECT_EQ(farm.OfClient(), farm.OfServer());
  }
}

ws::Unit& AddUnit(ws::GetUserAssetResp& state, int unitId, const char* cell) {
  ws::Unit& unit = *state.add_unitlist();
  // The new unit is already counted in the size, so each one gets an id of its own: with seven
  // units before, the first added gets the first unit's id plus 5008, the next plus 5009. The
  // state must hold a unit to begin with.
  unit.set_id(state.unitlist(0).id() + 5000 + state.unitlist_size());
  unit.set_unitid(unitId);
  unit.set_gridpos(cell);
  unit.set_state(int(BuildState::BuildComplete));
  return unit;
}
ws::ProductInfo& AddProduct(ws::GetUserAssetResp& state, Uid uid, int itemId) {
  ws::UserProductInfo& product = *state.add_productlist();
  product.set_uniqueunitid(uid);
  ws::ProductInfo& slot = *product.add_productinfo();
  slot.set_itemid(itemId);
  slot.set_state(int(SlotStatus::InProduct));
  return slot;
}

// One thing wrong with the state, and the text the log must show for it. An empty text means that
// no message is expected.
struct Oddity {
  void (*add)(ws::GetUserAssetResp&);
  const char* log;
};
// Counts from 1, so Nth(state, 7) reads unitlist(6). AddUnit appends at the end, which leaves
// these places as they were whatever oddities came before.
int64_t Nth(const ws::GetUserAssetResp& state, int n) { return state.unitlist(n - 1).id(); }
// All entries go into the same message, one after the other, so the game has to cope with them
// together. Several of them claim the cell 52,0,70.
const Oddity kOddities[] = {
    {[](auto& state) { AddUnit(state, 987654, "52,0,70"); }, "unitID:987654"},
    {[](auto& state) { AddUnit(state, 0, "52,0,70"); }, "unit.UnitId == 0"},
    {[](auto& state) { AddUnit(state, kBakery, "-40,0,99999"); }, "outside the map, at -40,0,"},
    {[](auto& state) { AddUnit(state, kBakery, "48,0,62"); }, "something at 48,0,62 already"},
    {[](auto& state) { AddUnit(state, kBakery, "52,0,70").set_id(Nth(state, 1)); }, "building uid error"},
    {[](auto& state) { AddUnit(state, 6505, "52,0,70").set_dir(-7); }, ""},
    {[](auto& state) { AddUnit(state, 6505, "48,0,51").set_state(77); }, ""},
    {[](auto& state) {
       ws::Unit& unit = AddUnit(state, kBakery, "52,0,73");  // on a tree
       unit.set_state(int(BuildState::InBuilding));
       unit.set_buildstarttime(-5);
       unit.set_buildfinishtime(-2);
     },
     ""},
    {[](auto& state) { AddProduct(state, Nth(state, 7), kWheat).set_finishtime(-5); }, ""},
    {[](auto& state) { AddProduct(state, Nth(state, 6), 192); }, "192 is no crop"},
    {[](auto& state) { AddProduct(state, 4321, kWheat); }, "no plot 4321"},
    {[](auto& state) { state.add_productlist()->set_uniqueunitid(Nth(state, 5)); }, ""},
};

// Sends a second state after the true one. The game has to use the second, with all that is odd in it.
void TellOddities(server::Player& player) {
  // The oddities go into a copy. The server's own data stays right, which is why a later state can
  // mend the client.
  ws::GetUserAssetResp state = server::TakeSnapshot(player);
  for (const Oddity& odd : kOddities) odd.add(state);
  player.Push("user.asset.get", state);
}

TEST(FarmTroubleTest, TheStateAtTheSignInMakesNoSense) {
  TroubledFarm farm([](server::Service& game) { game.OnEnter(&TellOddities); });
  for (const Oddity& odd : kOddities) {
    if (*odd.log) farm.test.critic.Expect(odd.log);
  }

  // All else is there, and the player can go on.
  ASSERT_NO_FATAL_FAILURE(farm.Sow(0, 1));
  ASSERT_NO_FATAL_FAILURE(farm.PlaceHouse());
  ASSERT_NO_FATAL_FAILURE(farm.Bake());
  // When the server tells the truth, all is well again.
  farm.RefuseSomething();
  // The plots were sown while the client held the odd state. The server accepted that work, so the
  // true state must still contain it.
  EXPECT_TRUE(farm.Plot(0).plant && farm.Plot(1).plant);
  EXPECT_EQ(farm.OfClient(), farm.OfServer());
}

TEST(FarmTroubleTest, AFingerThatLingersAfterSowingLosesNoHarvest) {
  TroubledFarm farm;
  farm.TapPlot(0);
  ASSERT_NO_FATAL_FAILURE(farm.BeginDrag("PlantPanel/seeds/0"));
  farm.DragTo(farm.Plot(0));
  farm.DragTo(farm.Plot(1));
  // The finger stays down for ten seconds after the last plot, so the drag ends long after the
  // client has sown.
  farm.test.Play(10);
  farm.EndDrag();
  ASSERT_TRUE(farm.Plot(1).plant);
  // Played rather than jumped, so that the harvest follows closely on the moment the client finds
  // the wheat ripe.
  ASSERT_TRUE(farm.test.PlayUntil([&] { return farm.Plot(1).plant->CanHarvest(true); }, 60));
  // The fairy may have come to stand before the plot.
  GameManager::SoftGuideModule().DestroyCurrentSoftGuide();
  ASSERT_NO_FATAL_FAILURE(farm.Harvest(0, 1));
  EXPECT_FALSE(farm.log.Has("nothing to collect"));
  EXPECT_FALSE(farm.Plot(0).plant || farm.Plot(1).plant);
  EXPECT_EQ(farm.OfClient(), farm.OfServer());
}

TEST(FarmTroubleTest, TheFarmGoesOnWhileTheGameIsClosed) {
  // Outlives the three farms below. Each has a block of its own, so one is gone before the next
  // opens the folder.
  const TempFolder folder;
  int64_t ripe = 0, baked = 0;
  {
    TroubledFarm farm({}, folder);
    ASSERT_NO_FATAL_FAILURE(farm.Sow(0, 1));
    ASSERT_NO_FATAL_FAILURE(farm.PlaceHouse());
    ASSERT_NO_FATAL_FAILURE(farm.Bake());
    ASSERT_NO_FATAL_FAILURE(farm.Bake());
    // Both times are copied, as the farm they come from ends with this block. The later farms
    // start relative to them.
    ripe = farm.Plot(0).plant->FinishTime();
    baked = farm.Bakery().queue[0].finishTime;
  }
  {
    TroubledFarm farm({}, folder, double(ripe) - 10);
    EXPECT_FALSE(farm.Plot(0).plant->CanHarvest(false));
    EXPECT_EQ(farm.OfClient(), farm.OfServer());
    // The sign-in has used up some of the ten seconds, so the step is worked out from the clock as
    // it stands now.
    farm.test.clock.Step(double(ripe) - farm.test.clock.Utc());
    farm.test.Play(2.5);
    EXPECT_TRUE(farm.Plot(0).plant->CanHarvest(false));
    EXPECT_EQ(farm.OfClient(), farm.OfServer());
  }
  {
    // The second bread was begun when the first was done, though nobody was there.
    TroubledFarm farm({}, folder, double(baked) + 20);
    EXPECT_EQ(farm.Bakery().output[0].state, SlotStatus::Complete);
    // The second bread has moved up to the front of the queue. Its time counts from the end of the
    // first: with a baking time of 60 it would be done at baked + 60, not at baked + 80 as if it
    // had begun at this sign-in.
    EXPECT_EQ(farm.Bakery().queue[0].finishTime, baked + GameManager::BuffModule().GetItemProductTime(206));
    EXPECT_EQ(farm.OfClient(), farm.OfServer());
  }
}

}  // namespace
}  // namespace game
