// A plot of wild land becomes the player's, through real touches and sockets.
#include "game/map/MapConstruction.h"

#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/plots/MapExDialog.h"
#include "game/map/plots/MapLockModule.h"
#include "game/player/NewPlayerData.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/ui/UIModule.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "tests/Veteran.h"
#include "tests/game/tasks/Newcomer.h"

namespace game {
namespace {

// Looks at the part's own switch, not at those of its parents. A part that doesn't exist counts as
// not shown.
bool Shows(const Object& plot, std::string_view part) {
  const Object* found = plot.Find(part);
  return found && found->ActiveSelf();
}

class MapConstructionTest : public testing::Test, protected Farm {
 protected:
  // Taps a plot beside the player's land. So many other plots are theirs already.
  void OpenPlot(int cleared = 0) {
    // The plots are written before the game starts, so the client loads them as the player's own.
    // With `cleared` at 3, plots 1 to 3 are theirs and the next one is the fourth.
    test.server.realm.Do([&] {
      for (int plot = 1; plot <= cleared; ++plot)
        ServerPlayer().Edit<server::Island>().plots[plot] = {.isLand = true};
    });
    ASSERT_TRUE(test.PlayToHome());
    // The plots that can be opened may appear some time after the home screen, and rbegin() below
    // needs at least one.
    ASSERT_TRUE(test.PlayUntil([&] { return !land.canUnlockPrefabs.empty(); }));
    test.Play(1);
    // Takes the plot with the highest key among those that can be opened.
    site = land.canUnlockPrefabs.rbegin()->second;
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(*site->object, {.seconds = 0});
    test.Frame();
    person.TapAt(OnScreen(*site->object));
    ASSERT_TRUE(person.WaitFor("MapExDialog"));
    test.Play(1);
  }
  bool IsIn(MapUnLockState state) const { return MapUnLockState(site->mapState) == state; }
  void Give(const server::ItemCounts& items) {
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), items); });
    test.Play(0.5);
  }

  // Both references are bound when the fixture is constructed. That works because Farm, as a base
  // class, is constructed before the members.
  MapLockModule& land = GameManager::MapLockModule();
  const NewPlayerData& player = GameManager::PlayerData();
  Ref<MapConstruction> site;
};

TEST_F(MapConstructionTest, ThePlayerClearsAPlotBesideTheirLand) {
  ASSERT_NO_FATAL_FAILURE(OpenPlot());
  album.Add("plot");
  const IVec3 cell = MapLockModule::GetUnlockedPos(site->mapId);
  // The price goes by how many plots the player opens, not by the plot's id: 1 stands for the
  // first one.
  const ItemConf price = MapLockModule::GetCostList(1).at(0);
  const int coins = player.Coin();
  ASSERT_EQ(price.id, kCoinKey);
  EXPECT_TRUE(Shows(*site->object, "Line"));
  EXPECT_FALSE(land.buildCells.Has(cell));
  EXPECT_TRUE(person.Sees("MapExDialog/costs/0/tick"));

  // A tap on an item of the price explains it, and a tap elsewhere closes the explanation.
  ASSERT_TRUE(person.Tap("MapExDialog/costs/0/about"));
  test.Play(0.5);
  album.Add("about");
  EXPECT_EQ(person.Read("CommonItemBubble/nameText"), LanguageHelper::Text("recharge_resource_coin"));
  person.TapAt(Box::Of(person.Find("MapExDialog/costs/1/count"))->OnScreen().Center());
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("CommonItemBubble"));

  ASSERT_TRUE(person.Tap("MapExDialog/extendBtn"));
  // The payment starts the clearing. The plot goes from UnLocking to ToBeConfirmed as time passes,
  // and its cells can be built on only after the player has confirmed it.
  ASSERT_TRUE(test.PlayUntil([&] { return IsIn(MapUnLockState::UnLocking); }));
  test.Play(1);
  EXPECT_FALSE(person.Sees("MapExDialog"));
  EXPECT_TRUE(Shows(*site->object, "TempBuilding3X3"));
  EXPECT_EQ(player.Coin(), coins - price.num);
  EXPECT_EQ(OfClient(), OfServer());
  ASSERT_TRUE(test.PlayUntil([&] { return IsIn(MapUnLockState::ToBeConfirmed); }, 20));
  EXPECT_FALSE(Shows(*site->object, "TempBuilding3X3"));

  // When the server refuses, the finished plot waits for the player's tap again.
  test.server.game.refused["building.map.unlock.finish"] = NetWorkErrorCode::StateError;
  site->OnShortClick();
  test.Play(3);
  EXPECT_TRUE(site->object->ActiveSelf());
  EXPECT_TRUE(IsIn(MapUnLockState::ToBeConfirmed));
  EXPECT_FALSE(land.buildCells.Has(cell));
  test.server.game.refused.clear();

  const int experience = player.Exp();
  site->OnShortClick();
  test.Play(1);
  // The first plot has been paid, so the next price is already that of the second. The experience
  // must still be looked up for the plot that is being finished.
  EXPECT_EQ(player.Exp(), experience + 5) << "what the first plot pays, not the second";
  EXPECT_TRUE(land.buildCells.Has(cell));
  EXPECT_FALSE(site->object->ActiveSelf());
}

TEST_F(MapConstructionTest, TheNextPlotHasItsOwnPriceBeforeTheServerAnswers) {
  ASSERT_NO_FATAL_FAILURE(OpenPlot());
  const int coins = player.Coin();
  // The answer takes longer than the 0.2 seconds played below, so what is checked there is what
  // the client does on its own.
  test.web.faults.delay = 2;
  ASSERT_TRUE(person.Tap("MapExDialog/extendBtn"));
  test.Play(0.2);
  EXPECT_TRUE(IsIn(MapUnLockState::UnLocking));
  EXPECT_EQ(land.NextPlot(), 2);
  EXPECT_EQ(player.Coin(), coins - MapLockModule::GetCostList(1).at(0).num);
  // With the delay gone, five seconds are enough for the answer, and both sides must then agree.
  test.web.faults = {};
  test.Play(5);
  EXPECT_EQ(OfClient(), OfServer());
}

// First people, then coins; the rest can be bought.
TEST_F(MapConstructionTest, WhoLacksSomethingIsLedToIt) {
  ASSERT_NO_FATAL_FAILURE(OpenPlot(3));
  album.Add("plot-missing");
  // Three plots are cleared, so the fourth sets the number of people. The ASSERT below makes sure
  // that the player really has too few, or the tap would not lead to the store.
  const int people = MapLockModule::GetPeopleCost(4);
  ASSERT_LT(player.Population(), people);
  EXPECT_EQ(person.Read("MapExDialog/peopleNote"), "Enough homes can be built from level 4 on.");
  ASSERT_TRUE(person.Tap("MapExDialog/extendBtn"));
  EXPECT_TRUE(person.WaitFor("BuildStoreDialog"));
  test.Play(1);
  album.Add("plot-people");
  EXPECT_TRUE(person.Tap("BuildStoreDialog/CloseButton"));
  test.Play(1);

  // Now people and coins suffice, but another item of the price is still wanting. The gems are
  // there to buy it.
  Give({{kPopulationKey, people}, {kCoinKey, 1000}, {kDiamondKey, 100}});
  EXPECT_TRUE(person.Sees("MapExDialog/costs/2/tick")) << "enough people now";
  EXPECT_EQ(person.Read("MapExDialog/peopleNote"), "");
  const int coins = player.Coin();
  ASSERT_TRUE(person.Tap("MapExDialog/extendBtn"));
  ASSERT_TRUE(person.WaitFor("OrderMaterialPopup"));
  test.Play(1);
  // Opening the popup must not start the clearing yet. That happens when the purchase is made.
  EXPECT_TRUE(IsIn(MapUnLockState::Lock));
  ASSERT_TRUE(person.Tap("OrderMaterialPopup/buy"));
  EXPECT_TRUE(test.PlayUntil([&] { return IsIn(MapUnLockState::UnLocking); }));
  test.Play(2);
  // The purchase leaves the coins alone: they fall by the plot's own price and no more.
  EXPECT_EQ(player.Coin(), coins - MapLockModule::GetCostList(4).at(0).num);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(MapConstructionTest, TheServerOpensOnlyLandBesideThePlayers) {
  test.critic.Expect("this plot can't be unlocked");
  ASSERT_NO_FATAL_FAILURE(OpenPlot());
  for (const UnlockedPlotData& plot : land.GetUnlockedPlotData()) {
    // Skips the plots that may be opened and takes the first one out of reach. UnlockMap() is
    // called directly, since the player has no dialog for such a plot.
    if (land.canUnlockPrefabs.contains(plot.id)) continue;
    land.UnlockMap(plot.id);
    break;
  }
  test.Play(1);
  // OpenPlot() cleared nothing here, so an empty list means that the server has added no plot.
  test.server.realm.Do([&] { EXPECT_TRUE(ServerPlayer().Get<server::Island>().plots.empty()); });
}

// Houses stand before the plots beyond them, and leave enough to tap.
class GrownIslandTest : public testing::Test, protected Newcomer {
 protected:
  GrownIslandTest() : Newcomer(Level{38}) {}
};

TEST_F(GrownIslandTest, EveryPlotBesideTheLandCanBeTapped) {
  constexpr int kBehindHouses[] = {24, 39, 44, 45, 46};
  test.server.realm.Do([&] {
    server::GiveAPast(ServerPlayer(), 38);
    auto& plots = ServerPlayer().Edit<server::Island>().plots;
    // Gives the player all plots and then takes five away again, so that these five are the gaps
    // left in the land. The size check below fails if one of them can't be opened.
    for (const UnlockedPlotData& plot : server::Data().layout.mapConfig.unlockedPlotDatas)
      plots[plot.id].isLand = true;
    for (const int plot : kBehindHouses) plots.erase(plot);
  });
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  const auto& plots = GameManager::MapLockModule().canUnlockPrefabs;
  ASSERT_EQ(plots.size(), std::size(kBehindHouses));
  // The dialogs are closed without buying, so the map of plots doesn't change while the loop walks
  // through it.
  for (const auto& [id, plot] : plots) {
    SCOPED_TRACE(id);
    EXPECT_TRUE(TapWhereSeen(*plot->object));
    ASSERT_TRUE(person.WaitFor("MapExDialog"));
    // The id proves that the touch reached this very plot, not a neighbour that opens the same
    // kind of dialog.
    EXPECT_EQ(person.Find("MapExDialog")->Get<MapExDialog>()->dialogContext.mapId, id);
    test.Play(1);
    album.Add(fmt::format("plot-behind-houses-{}", id));
    // Goes back at most three times, so a window that won't close can't keep the loop running
    // forever.
    for (int windows = 0; windows < 3 && GameManager::UIModule().HasDialogOpen(); ++windows) {
      person.PressBack();  // an offer may have come up as well
      test.Play(1);
    }
  }
}

}  // namespace
}  // namespace game
