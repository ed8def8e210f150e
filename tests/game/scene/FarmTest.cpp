// The first minutes of a new player, through real touches and sockets.
#include <gtest/gtest.h>

#include "engine/ui/Box.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/player/NewPlayerData.h"
#include "game/production/fields/PlantPanel.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"
#include "game/ui/UIModule.h"
#include "server/content/Content.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Plays a new player's first deeds by touch: sowing, harvesting, building, baking, moving and
// selling. A deed usually goes from a tap on the island to a window, and from there by a tap or a
// drag back to the island. Long waits are a jump of test.clock followed by a short Play, in which
// the game notices the new time. Afterwards OfClient() and OfServer() are compared, so a change
// that only one side has made is found. PumpkinTest does the same for a player of level 4.
class FarmTest : public testing::Test, protected Farm {
 protected:
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
  }
};

TEST_F(FarmTest, SowsAndHarvestsTheFirstWheat) {
  // A copy, so the order stays as it was found while the test works on the plots.
  const std::vector<Soil*> plots = Soil::GetSoils();
  ASSERT_EQ(plots.size(), 6u);
  const std::vector<Soil*> front(plots.begin() + 3, plots.end());  // no other lies on the way there
  // Comes before every OnScreen here, because a place on the screen holds only for the present
  // view.
  LookAt(front[0]->object->Position());
  const int coins = GameManager::PlayerData().Coin(), wheat = GameManager::PlayerData().GetItemNum(kWheat);

  person.TapAt(OnScreen(*front[0]->object));
  test.Play(1.2);
  album.Add("plantpanel");
  ASSERT_TRUE(person.Sees("PlantPanel")) << "a tap on an empty plot offers seeds";
  DragOver("PlantPanel/seeds/0", front);
  for (const Soil* plot : front) {
    // Stops the test at a bare plot, since the next line reads the plant.
    ASSERT_TRUE(plot->plant);
    EXPECT_EQ(plot->plant->unitId, kWheat);
  }
  EXPECT_EQ(GameManager::PlayerData().Coin(), coins) << "its seeds are free";
  EXPECT_FALSE(person.Sees("PlantPanel"));
  EXPECT_EQ(OfClient(), OfServer());
  album.Add("sown");

  // Enough for wheat to ripen. The second played afterwards lets the game see it.
  test.clock.Step(60);
  test.Play(1);
  EXPECT_EQ(Soil::GetMellowPlantList().size(), 3u);
  // The neighbour of the plot whose harvest effect is played. It has to lean after 0.15 seconds
  // and stand exactly as before a second later.
  const Object& beside = *front[1]->plant->object;
  const Quat upright = beside.LocalRotation();
  // Only the effect: the crop stays, and is gathered with the others below.
  front[0]->PlayHarvestParticle();
  test.Play(0.15);
  EXPECT_NE(beside.LocalRotation(), upright) << "it gives way to the basket";
  album.Add("gives-way");
  test.Play(1);
  EXPECT_EQ(beside.LocalRotation(), upright);
  person.TapAt(OnScreen(*front[0]->object));
  test.Play(1.2);
  album.Add("harvest");
  ASSERT_TRUE(person.Sees("HarvestDialog"));
  DragOver("HarvestDialog/collectButton", front);
  EXPECT_FALSE(GameManager::UIModule().HasFrameOpen());
  EXPECT_TRUE(Soil::GetMellowPlantList().empty());
  // Only more than before is asked, not how much a plot yields.
  EXPECT_GT(GameManager::PlayerData().GetItemNum(kWheat), wheat);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(FarmTest, AShortStrokeBesideTheTappedPlotWorksThePlotsThatItPasses) {
  // Two plots apart from each other: the window opens over the one, and the stroke crosses only
  // the other.
  Soil &tapped = *Soil::GetSoils().front(), &passed = *Soil::GetSoils()[4];
  // Serves both tools, because the same tap offers seeds on an empty plot and the basket on a ripe
  // one.
  const auto stroke = [&](std::string_view tool) {
    LookAt(passed.object->Position());
    person.TapAt(OnScreen(*tapped.object));
    test.Play(1.2);
    DragOver(tool, {&passed});
  };
  stroke("PlantPanel/seeds/0");
  EXPECT_TRUE(passed.plant);
  // The tap chose the window and nothing else. Only the plot under the finger is sown.
  EXPECT_FALSE(tapped.plant);

  // Sows the tapped plot as well, so that both are ripe and the basket could wrongly take either.
  person.TapAt(OnScreen(*tapped.object));
  test.Play(1.2);
  DragOver("PlantPanel/seeds/0", {&tapped});
  test.clock.Step(60);
  test.Play(1);
  stroke("HarvestDialog/collectButton");
  EXPECT_FALSE(passed.plant);
  EXPECT_TRUE(tapped.plant);
  EXPECT_EQ(OfClient(), OfServer());
}

// Also when the basket reaches the tapped one last.
TEST_F(FarmTest, EachRipePlotAnswersItsOwnTouch) {
  // Three pointers of its own, as sorting must not change the game's list.
  std::vector<Soil*> plots(Soil::GetSoils().begin(), Soil::GetSoils().begin() + 3);
  LookAt(plots[0]->object->Position());
  // The lowest on the screen is the first that the basket meets.
  std::ranges::sort(plots, {}, [&](const Soil* plot) { return OnScreen(*plot->object).y; });
  // Taps the highest plot. It gets the seeds first and, once the wheat is ripe, the basket.
  const auto open = [&] {
    person.TapAt(OnScreen(*plots[2]->object));
    test.Play(1.2);
  };
  open();
  DragOver("PlantPanel/seeds/0", plots);
  test.clock.Step(60);
  test.Play(1);
  open();
  // The drag is done in steps, because the test has to look while the finger is still down.
  BeginDrag("HarvestDialog/collectButton");
  DragTo(*plots[0]);
  EXPECT_FALSE(plots[0]->plant);
  // The tapped plot must not go with the first one that the basket meets. It waits for its own
  // touch.
  EXPECT_TRUE(plots[2]->plant);
  DragTo(*plots[2]);
  EXPECT_FALSE(plots[2]->plant);
  EndDrag();
}

TEST_F(FarmTest, PlacesAHouseAndFinishesItAtOnce) {
  // The store offers the building, and it is placed where there is room.
  ASSERT_TRUE(person.Tap("craftBtn"));
  ASSERT_TRUE(person.WaitFor("BuildStoreDialog"));
  test.Play(1);
  album.Add("store");
  ASSERT_TRUE(person.Tap("BuildStoreDialog/groups/1"));
  ASSERT_TRUE(person.Tap("BuildStoreDialog/tabs/4"));
  test.Play(1);
  album.Add("homes");
  ASSERT_TRUE(person.Tap("BuildStoreDialog/rows/0/back"));
  ASSERT_TRUE(person.WaitFor("BuildEdit/confirmButton"));
  test.Play(1.5);
  const Selectable* house = GameManager::UIModule().FindFrame<BuildEdit>()->selectObject;
  ASSERT_TRUE(house);
  // The place that the editor proposes must already be a free one, as the house is confirmed there
  // without being moved.
  EXPECT_TRUE(house->object->Get<Buildable>()->CheckIfCanBuild());
  album.Add("placing");
  // Held apart from the editor, since the house is still needed after it has been confirmed.
  const Ref<Object> placed = house->object;
  ASSERT_TRUE(person.Tap("BuildEdit/confirmButton"));
  test.Play(1);
  ASSERT_TRUE(placed);
  EXPECT_EQ(placed->Get<Selectable>()->IsBuildingState(), BuildState::InBuilding);
  EXPECT_EQ(OfClient(), OfServer());
  album.Add("building");

  // Gems buy the rest of the time.
  ASSERT_TRUE(person.Tap("BubbleBuilding/FinishNowBtn"));
  test.Play(1);
  // Finished isn't complete yet: the house waits for a tap on its bubble, and only that brings the
  // people.
  EXPECT_EQ(placed->Get<Selectable>()->IsBuildingState(), BuildState::BuildFinish);
  album.Add("finished");
  // Read before the tap, so that the rise checked at the end comes from the opening.
  const int people = GameManager::PlayerData().GetItemNum(kPopulationKey);
  ASSERT_TRUE(person.Tap("BubbleBuildStatePrefab/onClickBtn"));
  test.Play(0.5);
  album.Add("opened");
  ASSERT_TRUE(person.Sees("TipManager/layoutRect"));
  const Rect board = Box::Of(person.Find("TipManager/layoutRect"))->OnScreen();
  EXPECT_GT(board.y, OnScreen(*placed).y) << "it hangs above the house";
  // The sign may be off the middle of the house by up to 60 pixels to either side.
  EXPECT_NEAR(board.Center().x, OnScreen(*placed).x, 60);
  // The state is asked only after this wait, when the opening has played out.
  test.Play(2.5);
  EXPECT_EQ(placed->Get<Selectable>()->IsBuildingState(), BuildState::BuildComplete);
  EXPECT_GT(GameManager::PlayerData().GetItemNum(kPopulationKey), people);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(FarmTest, BakesThreeBreadsAndBuysTheTimeOfOne) {
  const Object& bakery =
      *engine::Run::Get<BuildDataManager>().GetBuildsByBuildingType(BuildingType::Factory).front();
  LookAt(bakery.Position());
  // One unit above the ground, so that the tap meets the building's body and not its foot.
  person.TapAt(OnScreen(bakery.Position() + Vec3(0, 1, 0)));
  ASSERT_TRUE(person.WaitFor("ProductDialog"));
  test.Play(1);
  const int wheat = GameManager::PlayerData().GetItemNum(kWheat), gems = GameManager::PlayerData().Diamond();
  for (int i = 0; i < 3; ++i) {
    // One drag queues one bread.
    ASSERT_TRUE(person.Drag("ProductDialog/products/0", "ProductDialog/waitSlots"));
    test.Play(0.5);
  }
  album.Add("bakery");
  // Three wheat for each of the three breads, taken when they are queued and not when they are
  // done.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kWheat), wheat - 9);
  EXPECT_EQ(OfClient(), OfServer());

  // Gems finish the first, and the others take their time, even when the player taps once more.
  ASSERT_TRUE(person.WaitFor("ProductDialog/finishButton"));
  test.Play(1.5);
  ASSERT_TRUE(person.Tap("ProductDialog/finishButton"));
  test.Play(1);
  EXPECT_EQ(GameManager::PlayerData().Diamond(), gems) << "it has only asked";
  ASSERT_TRUE(person.Tap("SlotExpansionDialog/ok"));
  ASSERT_TRUE(person.WaitFor("ProductDialog/finishButton")) << "of the second bread";
  // The new balance, against which the second question is checked.
  const int left = GameManager::PlayerData().Diamond();
  EXPECT_LT(left, gems);
  test.Play(1);
  ASSERT_TRUE(person.Tap("ProductDialog/finishButton"));
  test.Play(1);
  // Closing the question must cost nothing, so the gems stay at what the first bread has left.
  ASSERT_TRUE(person.Tap("SlotExpansionDialog/CloseButton"));
  test.Play(1);
  EXPECT_EQ(GameManager::PlayerData().Diamond(), left);
  // The bread that was paid for is in the stock already, without a tap on the bubble.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kBread), 1);
  // Long enough for the two other breads, one after the other.
  test.clock.Step(250);
  test.Play(1);
  ASSERT_TRUE(person.Tap("ProductDialog/CloseButton"));
  test.Play(1);
  album.Add("bread");
  ASSERT_TRUE(person.Tap("BubbleProductStatePrefab/onClickBtn")) << "takes all of it in";
  test.Play(2);
  EXPECT_FALSE(person.Sees("ProductDialog"));
  // The one from before and the two from the bubble.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kBread), 3);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(FarmTest, MovesTurnsStoresAndSellsWhatStands) {
  auto& map = engine::Run::Get<BuildDataManager>();
  // Finds the object by its id each time and brings it into view, so the place returned can be
  // turned into a screen place at once.
  const auto lookAt = [&](Uid uid) -> Object& {
    Object& object = *map.GetConstruction(uid)->object;
    LookAt(object.Position());
    return object;
  };
  const auto pickUp = [&](Uid uid) {
    // Held for 1.5 seconds, well beyond a long press. The confirm button is the sign that the
    // editor has it.
    person.HoldAt(OnScreen(lookAt(uid).Position() + Vec3(0, 0.5f, 0)), 1.5);
    return person.WaitFor("BuildEdit/confirmButton");
  };

  // The bakery goes to another place, turned.
  const Uid bakery = map.GetUnits(kBakery).front()->uid;
  const IVec3 after(42, 0, 47);
  ASSERT_TRUE(pickUp(bakery));
  album.Add("moving");
  // The new place has to be on the screen before it can be tapped.
  LookAt(GridUtil::GetCellPositionFromGridCellIndex(after));
  person.TapAt(OnScreen(GridUtil::GetCellPositionFromGridCellIndex(after)));
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("BuildEdit/rotateButton"));
  // A tap that misses the buttons by a little doesn't carry the bakery there.
  const auto placeOf = [&](const char* button) { return Box::Of(person.Find(button))->OnScreen(); };
  const Rect left = placeOf("BuildEdit/rotateButton"), right = placeOf("BuildEdit/confirmButton");
  // The middle of the gap between the two buttons, at their height. If this tap reached the
  // ground, the bakery would follow it and the check of its cell below would fail.
  person.TapAt({(left.Right() + right.x) / 2, left.Center().y});
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("BuildEdit/confirmButton"));
  test.Play(1);
  EXPECT_EQ(map.GetBuiltConstructionData(bakery)->pos, after);
  // One turn from where it stood.
  EXPECT_EQ(map.GetBuiltConstructionData(bakery)->dir, 1);
  EXPECT_EQ(OfClient(), OfServer());

  // Trees fit into the store, and can be sold.
  const size_t trees = map.GetUnits(kTree).size();
  const int coins = GameManager::PlayerData().Coin();
  ASSERT_TRUE(pickUp(map.GetUnits(kTree)[0]->uid));
  ASSERT_TRUE(person.Tap("BuildEdit/takeInButton"));
  test.Play(1.5);
  EXPECT_EQ(GameManager::PlayerData().GetBuildTakeInNum(kTree), 1);
  // Asks for the first tree again, because the former first one is in the store now.
  ASSERT_TRUE(pickUp(map.GetUnits(kTree)[0]->uid));
  ASSERT_TRUE(person.Tap("BuildEdit/cellButton"));
  ASSERT_TRUE(person.WaitFor("SellDecorationDialog"));
  test.Play(1);
  album.Add("selling");
  ASSERT_TRUE(person.Tap("SellDecorationDialog/sureBtn"));
  test.Play(2);
  EXPECT_GT(GameManager::PlayerData().Coin(), coins);
  // One tree was stored and one sold.
  EXPECT_EQ(map.GetUnits(kTree).size(), trees - 2);
  EXPECT_EQ(OfClient(), OfServer());
}

// Starts at level 4 and clears the fields, so that Sow finds empty plots. Its tests measure how
// many pumpkins one stroke plants.
class PumpkinTest : public testing::Test, protected Farm {
 protected:
  PumpkinTest() : Farm(Level{4}) {}

  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    // An open dialog would take the taps meant for the fields.
    GameManager::UIModule().CloseAllDialogs();
    // An hour, so that what an earlier day has sown can ripen.
    test.clock.Step(3600);
    test.Play(2);
    const auto ripe = std::ranges::find_if(
        plots, [](const Soil* plot) { return plot->plant && plot->plant->CanHarvest(true); });
    // With nothing ripe there is nothing to gather, and no harvest window would open.
    if (ripe == plots.end()) return;
    Open(**ripe);
    DragOver("HarvestDialog/collectButton", plots);
    test.Play(1);
  }
  void Open(const Soil& plot) {
    LookAt(plot.object->Position());
    person.TapAt(OnScreen(*plot.object));
    test.Play(1.2);
  }
  // Drags pumpkins over all fields. Returns how many grow there now.
  int Sow() {
    // Needs at least one empty plot: the result of the search is used without a check.
    Open(**std::ranges::find_if(plots, [](const Soil* plot) { return !plot->plant; }));
    const std::vector<int> seeds = PlantPanel::Seeds();
    // The panel's slots are addressed by number, so the pumpkin's place among the seeds gives the
    // path.
    const auto place = std::ranges::find(seeds, pumpkin) - seeds.begin();
    DragOver(fmt::format("PlantPanel/seeds/{}", place), plots);
    // Counts all pumpkins that stand, also those of an earlier stroke, so a second call returns
    // the sum.
    return int(std::ranges::count_if(
        plots, [&](const Soil* one) { return one->plant && one->plant->unitId == pumpkin; }));
  }

  // The game's own list and not a copy. Farm is constructed first, so the game is there to be
  // asked.
  const std::vector<Soil*>& plots = Soil::GetSoils();
  const int pumpkin = Run::Get<server::Content>().sheets.names.Get("pumpkin");
};

TEST_F(PumpkinTest, AStrokeSowsNoMoreThanTheOrderForTomorrowTakes) {
  // With none in stock, what is wanted depends on the demand alone.
  GameManager::PlayerData().SetItem(pumpkin, 0);
  const int wanted = NeededItems::OfAll().RunsWanted(pumpkin);
  ASSERT_GT(wanted, 0);
  // Leaves at least two plots over. Without spare ones the limit couldn't be told from a lack of
  // room, and the second stroke would have nowhere to sow.
  ASSERT_GT(std::ssize(plots), wanted + 1);
  EXPECT_EQ(Sow(), wanted);
  album.Add("pumpkins-for-tomorrow");
  EXPECT_TRUE(person.Sees("PlantPanel")) << "for what the other fields shall bear";
  // The second stroke adds to the first, so the sum has to pass what was wanted.
  EXPECT_GT(Sow(), wanted) << "who goes on wants more";
}

}  // namespace
}  // namespace game
