/*
 * Runs a client against a test server and checks the countdowns over buildings, crops, plots and
 * areas: how they are drawn, unfolded, moved by the server, bought off with gems, and what follows
 * when they end. Starting conditions are mostly written into the server's data before Enter loads
 * them; after that, taps and pushed messages act on the client while PassTo, Play or a clock step
 * moves time on. Several tests remove the bubble first, because the end of a timer must not depend
 * on anything being shown. Where gems are spent, some tests also compare the client's state with
 * the server's.
 */
#include "game/scene/bubbles/CountdownBubbles.h"

#include "engine/core/EventBus.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/AreaSelectable.h"
#include "game/map/plots/MapLockModule.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Game.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Plant.h"
#include "game/shell/Reconnection.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskTitles.h"
#include "server/features/Island.h"
#include "server/features/Production.h"
#include "tests/game/scene/bubbles/BubbleFarm.h"

namespace game {
namespace {

// Adds to the farm a record of announced tasks and shorthands that look a building up anew at each
// call, so their answers are current even after the state has changed.
class BubbleCountdownTest : public BubbleFarm {
 protected:
  static constexpr int kCoop = 1305;

  void SetUp() override {
    listening = Subscribe<PushUpdateTask>(
        [this](const PushUpdateTask& event) { told.insert(event.taskTypes.begin(), event.taskTypes.end()); });
  }
  // To be called before Enter: makes a plot whose wheat is ripe `seconds` after the start.
  Uid Sow(IVec3 cell, int seconds) {
    const Uid uid = Stand(kPlowland, cell);
    test.server.realm.Do([&] {
      // The slot is written on the server's side, so the client learns of the wheat when it loads.
      // Adding the uid to 900 gives each plot a product id of its own.
      server::EditProduct(ServerPlayer(), uid).output.front() = {.itemId = kWheat,
                                                                 .state = SlotStatus::InProduct,
                                                                 .finishTime = int64_t(kStart) + seconds,
                                                                 .productId = 900 + uid};
    });
    return uid;
  }
  // The crop is an object separate from its plot, and planting bubbles hang on the crop. The plot
  // must carry a plant, for the pointer is followed unchecked.
  static Object& Crop(Uid plot) { return *Building(plot).Get<Soil>()->plant->object; }
  static BuildState StateOf(Uid uid) { return Building(uid).Get<Selectable>()->IsBuildingState(); }

  // A multiset keeps repeats, so a test can demand that a task was announced exactly once.
  std::multiset<TaskType> told;  // the tasks
  // Declared after `told`, so it is destroyed first, while the set that its handler writes to
  // still exists.
  Subscription listening;
};

// Draws the camera back step by step. At each distance the bar must either lie wholly within the
// house's outline on the screen or be hidden.
TEST_F(BubbleCountdownTest, ABarLiesOnItsOwnHouseOrGoes) {
  constexpr int kCottage = 305;
  const Uid uid = Stand(kCottage, kMeadow, 1000, 1000);
  Enter();
  const Bounds house = Building(uid).Get<Collider>()->GetBounds();
  const auto* bubble = bubbles.Get<BubbleBuilding>(Building(uid));
  std::string seen;
  for (const float distance : {30.f, 40.f, 50.f, 60.f, 80.f, 110.f}) {
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(Building(uid).Position(),
                                                                  {.distance = distance, .seconds = 0});
    test.Play(0.5);
    const bool isSeen = bubble->object->Active() && bubble->object->Get<Group>()->alpha > 0;
    // Gathers one letter for each distance, so "xxx---" would mean a bar seen at 30, 40 and 50 and
    // gone from 60 on.
    seen += isSeen ? 'x' : '-';
    if (!isSeen) continue;
    const Rect bar = Shown(*bubble->slider);
    Vec2 low(INFINITY), high(0);
    for (int corner = 0; corner < 8; ++corner) {
      // The three bits of `corner` choose the low or high end on each axis: 5 is binary 101 and
      // gives (1, 0, 1), the corner with the greatest x and z and the least y. Projecting all
      // eight gives the house's extent on the screen.
      const Vec3 side(corner & 1, corner >> 1 & 1, corner >> 2);
      const Vec2 at = OnScreen(glm::mix(house.min, house.max, side));
      low = glm::min(low, at), high = glm::max(high, at);
    }
    EXPECT_TRUE(bar.x >= low.x && bar.Right() <= high.x) << distance;
    EXPECT_TRUE(bar.y >= low.y && bar.Top() <= high.y) << distance;
  }
  // Without this check a bar that never showed would pass, as the loop skips the distances at
  // which it is hidden. The two nearest must show it and the farthest must not.
  EXPECT_TRUE(seen.starts_with("xx") && seen.ends_with('-')) << seen;

  // From as far away, a tap on the house still shows what the rest costs.
  Tap(Building(uid));
  EXPECT_TRUE(person.Sees("BubbleBuilding/FinishNowBtn"));
  EXPECT_EQ(bubble->object->Get<Group>()->alpha, 1);
}

TEST_F(BubbleCountdownTest, AConstructionCountsDownAlsoOutOfSight) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 1000, 1000);
  Enter();
  // Held as a Ref, which turns false once the bubble is gone; that is tested further down.
  const Ref bubble = bubbles.Get<BubbleBuilding>(LookAt(Building(uid)));
  PassTo(500.5);
  // The slider reads 10 plus the percentage of time that has passed, so half of 1000 seconds gives
  // 60.
  EXPECT_EQ(bubble->slider->value, 60);
  EXPECT_NEAR(bubble->GetCountTime(), 500, 1);
  // 500 seconds are 00:08:20. Only hours and minutes are compared, so a second more or less does
  // no harm.
  EXPECT_EQ(person.Read("BubbleBuilding/timeAuto").substr(0, 6), "00:08:");
  album.Add("count-folded");

  // A tap on the building or on its bar unfolds the bubble, and a tap beside them folds it.
  EXPECT_FALSE(person.Sees("BubbleBuilding/FinishNowBtn"));
  Tap(Building(uid));
  EXPECT_TRUE(person.Sees("BubbleBuilding/FinishNowBtn"));
  album.Add("count-building");
  TapBeside();
  EXPECT_FALSE(person.Sees("BubbleBuilding/FinishNowBtn"));
  ASSERT_TRUE(person.Tap("BubbleBuilding/slider"));
  EXPECT_TRUE(person.Sees("BubbleBuilding/FinishNowBtn"));
  test.Play(0.3);
  // The back key must fold the open bubble and go no further, or it would also bring up the
  // question whether to quit.
  person.PressBack();
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("BubbleBuilding/FinishNowBtn"));
  EXPECT_FALSE(person.Sees("QuitGameDialog")) << "the key was for the bubble";

  // The view moves away before the time is up, so the finish is shown not to depend on the
  // building being on screen.
  LookAt(Building(uid).Position() + Vec3(50, 0, 50));
  told.clear();
  PassTo(1001.5);
  EXPECT_EQ(StateOf(uid), BuildState::BuildFinish);
  EXPECT_FALSE(bubble);
  EXPECT_TRUE(bubbles.Get<BubbleBuildStatePrefab>(Building(uid)));
  // The state changes at once but the task is announced about a second later, hence the count of 0
  // here and of 1 after another 1.1 seconds.
  EXPECT_EQ(told.count(TaskType::NewBuildComplete), 0u);
  test.Play(1.1);
  EXPECT_EQ(told.count(TaskType::NewBuildComplete), 1u);
}

// Finishing early leads to a dialog whose text names a material still needed for the building.
// Once the player owns the whole cost, the name must be gone from the text.
TEST_F(BubbleCountdownTest, WhoBuysTheTimeOfABuildingReadsWhatItStillLacks) {
  constexpr int kTownhouse = 405;
  const Uid uid = Stand(kTownhouse, kMeadow, 10'000, 10'000);
  Enter();
  Give({{kDiamondKey, 1000}});
  LookAt(Building(uid));
  const std::vector<ItemConf>& costs = BuildingInfo::GetBuildCostAfterById(kTownhouse, 1);
  const auto namesIt = [&] {
    Tap(Building(uid));
    EXPECT_TRUE(person.Tap("BubbleBuilding/FinishNowBtn"));
    test.Play(1);
    album.Add(fmt::format("count-question-{}", player.GetItemNum(costs.at(0).id)));
    const std::string words = person.Read("SlotExpansionDialog/descText");
    // Closing the dialog instead of confirming leaves the construction running, so the same
    // question can be asked a second time.
    EXPECT_TRUE(person.Tap("SlotExpansionDialog/CloseButton"));
    test.Play(1);
    return words.find(ItemInfo::GetNameByUnitId(costs.at(0).id).Str()) != std::string::npos;
  };
  EXPECT_TRUE(namesIt());
  Give(server::Sum(costs));
  EXPECT_FALSE(namesIt());
}

TEST_F(BubbleCountdownTest, TwoQuickTapsInOneSlowFrameUnfoldABar) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 1000, 1000);
  Enter();
  LookAt(Building(uid));
  const Vec2 at = Shown(*bubbles.Get<BubbleBuilding>(Building(uid))->slider).Center();
  using enum engine::InputEvent::Kind;
  // All four events are queued before a frame is played, so both taps are handled together. The
  // bar must end up unfolded, not opened by the first tap and folded again by the second.
  for (const auto kind : {FingerDown, FingerUp, FingerDown, FingerUp})
    engine::Run::Get<engine::Input>().Push(engine::InputEvent::Finger(kind, 0, at));
  test.Play(0.3);
  EXPECT_TRUE(person.Sees("BubbleBuilding/FinishNowBtn"));
}

TEST_F(BubbleCountdownTest, AConstructionThatIsMovedKeepsWhatWorkersHaveSavedAndWhatWasPaid) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 1000, 1000);
  // The saved time is put on the server's building before Enter, so the client starts out with it.
  test.server.realm.Do([&] { ServerPlayer().Edit<server::Island>().buildings[uid].buffTime = 300; });
  Enter();
  // A reference to the map's own record, so the checks below read what the server's answer has
  // made of it.
  const BuiltConstructionData& record = *Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
  const auto move = [&] {
    // Position and direction stay as they were: what matters is the exchange with the server, not
    // the new place.
    GameManager::BuildDataModule().UpdateUnit(uid, kFarmhouse, record.pos, record.dir, UnitOperation::Move);
  };
  move();
  test.Play(0.5);
  EXPECT_EQ(record.buffTime, 300);

  // The answer is held back while the building is completed locally. When it arrives it still
  // describes a running construction, and it must not undo the finish. Playing 3 seconds leaves
  // time for it to come in.
  test.web.faults.delay = 1;
  move();
  Building(uid).Get<Buildable>()->SetBuildingComplete();
  test.Play(3);
  EXPECT_EQ(StateOf(uid), BuildState::BuildFinish) << "the answer is older";
}

TEST_F(BubbleCountdownTest, TheServerMovesTheEndOfAConstruction) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 1000, 500);
  Enter();
  const Ref bubble = bubbles.Get<BubbleBuilding>(Building(uid));
  // Pushes a new finish time for one building and returns the seconds that the watched bubble then
  // shows, whichever building was named.
  const auto secondsLeftAfter = [&](Uid moved, int seconds) {
    ws::PushBuildTimeChange change;
    change.add_buildfinishlist()->set_uniqueunitid(moved);
    change.mutable_buildfinishlist(0)->set_buildfinishtime(DateUtil::NewDate() + seconds);
    test.server.realm.Do([&] { ServerPlayer().Push("game.build.time.change", change); });
    test.Play(0.5);
    return bubble->GetCountTime();
  };
  // About 500 seconds were left at the start and entering takes some of them, hence 495 with a
  // margin of 10. Neither a push for another uid nor one with a time already past may change the
  // count.
  EXPECT_NEAR(secondsLeftAfter(uid + 1, 100), 495, 10) << "of another one";
  EXPECT_NEAR(secondsLeftAfter(uid, -5), 495, 10) << "into the past";
  EXPECT_NEAR(secondsLeftAfter(uid, 200), 200, 2);
  // The bar still measures against the full 1000 seconds: with 200 left, 80 percent has passed,
  // which reads as 90.
  EXPECT_EQ(bubble->slider->value, 90);
}

TEST_F(BubbleCountdownTest, AConstructionFinishesWithoutItsBubbleAtTheTimeThatTheServerToldLast) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 1000, 500);
  Enter();
  // With the bubble removed, something other than its countdown has to finish the building.
  bubbles.RemoveAllBubbleFromObject(uid);
  ws::PushBuildTimeChange change;
  change.add_buildfinishlist()->set_uniqueunitid(uid);
  // The end moves from 500 to 100 seconds after the start. The checks at 98 and 101.5 enclose the
  // new end, so a client still holding to the old one would fail the second.
  change.mutable_buildfinishlist(0)->set_buildfinishtime(int64_t(kStart) + 100);
  test.server.realm.Do([&] { ServerPlayer().Push("game.build.time.change", change); });
  test.Play(0.5);
  PassTo(98);
  EXPECT_EQ(StateOf(uid), BuildState::InBuilding);
  told.clear();
  PassTo(101.5);
  EXPECT_EQ(StateOf(uid), BuildState::BuildFinish);
  EXPECT_TRUE(bubbles.Get<BubbleBuildStatePrefab>(Building(uid)));
  test.Play(1.1);
  EXPECT_EQ(told.count(TaskType::NewBuildComplete), 1u);
}

// A crop's time can change by a push of the finish time alone, by the server sending the
// production anew, or by a refresh event raised in the client. Each way must reach both the
// production slot and the bubble.
TEST_F(BubbleCountdownTest, ACropItsBubbleAndItsSlotFollowWhoeverMovesItsTime) {
  const Uid uid = Sow(kMeadow, 1000);
  Enter();
  Tap(LookAt(Building(uid)));
  const BuildTimeManager& production = GameManager::BuildTimeManager();
  const auto push = [&](int64_t time) {
    ws::PushUserProductInfoList message;
    *message.add_list() =
        ws::PushForProductFinish({.itemid = kWheat, .uniqueunitid = uid, .finishtime = time});
    test.server.realm.Do([&] { ServerPlayer().Push("game.user.product.info", message); });
  };
  const auto pushWhole = [&](int64_t time) {
    test.server.realm.Do([&] {
      // The server's own record is changed first, as BeginProduction is given only the player and
      // the uid.
      server::EditProduct(ServerPlayer(), uid).output.front().finishTime = time;
      server::BeginProduction(ServerPlayer(), uid);
    });
  };
  const auto steal = [&](int64_t time) { production.PushPlantBuffRefreshEvent(uid, time); };
  int seconds = 1000;
  for (const auto& move : std::vector<std::function<void(int64_t)>>{push, pushWhole, steal}) {
    // Each pass takes 200 seconds off, so the three ways are tried with 800, 600 and 400 seconds.
    // As the values differ, a way that did nothing would leave the previous time standing and be
    // noticed.
    const int64_t ripe = DateUtil::NewDate() + (seconds -= 200);
    move(ripe);
    test.Play(0.5);
    EXPECT_EQ(production.GetProduct(uid)->output[0].finishTime, ripe);
    EXPECT_NEAR(bubbles.Get<BubblePlanting>(Crop(uid))->GetCountTime(), seconds, 2);
  }
  // Unlike a construction, a crop accepts a time in the past and is ripe at once. A later time
  // must then turn it back into a seed and its slot back to InProduct.
  push(DateUtil::NewDate() - 1);
  test.Play(0.5);
  EXPECT_EQ(Crop(uid).Get<Plant>()->Stage(), GrowthStage::Finished);
  push(DateUtil::NewDate() + 500);
  test.Play(0.5);
  EXPECT_EQ(Crop(uid).Get<Plant>()->Stage(), GrowthStage::Seed);
  EXPECT_EQ(production.GetProduct(uid)->output[0].state, SlotStatus::InProduct);
}

TEST_F(BubbleCountdownTest, AConstructionThatEndsBeforeItBeginsDoesNotHang) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 100, 50);
  // Moving the start on by 1000 seconds puts it after the finish, so the length comes out
  // negative. The building must still be done when its finish at 50 seconds has passed.
  test.server.realm.Do([&] { ServerPlayer().Edit<server::Island>().buildings[uid].start += 1000; });
  Enter();
  PassTo(52);
  EXPECT_EQ(StateOf(uid), BuildState::BuildFinish);
}

TEST_F(BubbleCountdownTest, ACropShowsItsTimeWhileItIsLookedAtAndGemsLeadToTheNext) {
  // The second plot lies in the neighbouring cell and ripens 5 seconds later, which makes it the
  // one to be offered once the first is paid for.
  const Uid first = Sow(kMeadow, 20), next = Sow(kMeadow + IVec3(-1, 0, 0), 25);
  Enter();
  const auto& fields = engine::Run::Get<BuildManager>();
  Tap(LookAt(Building(first)));
  album.Add("count-crop");
  ASSERT_TRUE(bubbles.Get<BubblePlanting>(Crop(first)));
  EXPECT_EQ(fields.GetClickSoil(), Building(first).Get<Soil>());
  TapBeside();
  EXPECT_FALSE(person.Sees("BubblePlanting"));
  // Folding the bubble must also drop the selected soil, so that bubble and selection agree.
  EXPECT_EQ(fields.GetClickSoil(), nullptr);

  Tap(Building(first));
  told.clear();
  // So little time is left that the price is paid without a question; the crops with 5000 seconds
  // further down are asked about first.
  ASSERT_TRUE(person.Tap("BubblePlanting/FinishNowBtn"));
  test.Play(0.5);
  EXPECT_TRUE(Crop(first).Get<Plant>()->CanHarvest(false));
  EXPECT_TRUE(bubbles.Over(Crop(first)).empty());
  // Paying moves both the bubble and the selected soil on to the next growing plot.
  EXPECT_TRUE(bubbles.Get<BubblePlanting>(Crop(next)));
  EXPECT_EQ(fields.GetClickSoil(), Building(next).Get<Soil>());
  EXPECT_TRUE(told.contains(TaskType::NewProductComplete));
  EXPECT_EQ(OfClient(), OfServer());

  // An event without any content closes whichever planting bubble is open.
  Publish(BubblePlantingEvent());
  EXPECT_FALSE(person.Sees("BubblePlanting"));
}

TEST_F(BubbleCountdownTest, GemsFinishAPlotButOnlyForWhoHasThem) {
  constexpr int kPlot = 5;
  test.server.realm.Do(
      [&] { ServerPlayer().Edit<server::Island>().plots[kPlot].finish = int64_t(kStart) + 86'400; });
  Enter();
  const Ref<MapConstruction> site = GameManager::MapLockModule().unlockPrefabs.at(kPlot);
  Tap(LookAt(*site->object));
  album.Add("count-plot");
  const Ref bubble = bubbles.Get<BubbleMapUnLocking>(*site->object);
  ASSERT_TRUE(person.Sees("BubbleMapUnLocking/FinishNowBtn"));
  const int price = std::stoi(person.Read("BubbleMapUnLocking/costText"));
  // Makes sure that the first attempt cannot be paid, whatever price the plot has.
  ASSERT_GT(price, player.Diamond());
  bubble->FinishNow();
  // The refusal must leave the bubble alive, as the second attempt goes through it.
  ASSERT_TRUE(bubble);
  EXPECT_EQ(MapUnLockState(site->mapState), MapUnLockState::UnLocking);

  // Tops the player up to exactly the price, so that 0 diamonds afterwards proves that the price
  // shown was the price taken.
  Give({{kDiamondKey, price - player.Diamond()}});
  bubble->FinishNow();
  test.Play(0.5);
  EXPECT_EQ(MapUnLockState(site->mapState), MapUnLockState::ToBeConfirmed);
  EXPECT_TRUE(bubbles.Get<BubbleBuildStatePrefab>(*site->object));
  EXPECT_EQ(player.Diamond(), 0);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BubbleCountdownTest, LandIsReadyAlsoWithoutItsBubble) {
  constexpr int kPlot = 5, kArea = 2;
  test.server.realm.Do([&] {
    auto& island = ServerPlayer().Edit<server::Island>();
    island.plots[kPlot].finish = island.areas[kArea].finish = int64_t(kStart) + 100;
  });
  Enter();
  // The area is not there as soon as Enter returns, so the test plays on until it can be looked
  // up.
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::AreaModule().GetArea(kArea) != nullptr; }));
  const MapConstruction& plot = *GameManager::MapLockModule().unlockPrefabs.at(kPlot);
  const AreaSelectable& area = *GameManager::AreaModule().GetArea(kArea);
  for (const Object* land : {plot.object, area.object}) bubbles.RemoveAllBubbleFromObject(*land);
  PassTo(98);
  // Despite its name, IsMapFinished is expected to be true while the plot's time still runs and
  // false once the plot waits to be confirmed.
  EXPECT_TRUE(GameManager::MapLockModule().IsMapFinished());
  EXPECT_EQ(area.mapArea.state, BuildState::InBuilding);
  PassTo(101.5);
  EXPECT_FALSE(GameManager::MapLockModule().IsMapFinished());
  EXPECT_EQ(MapUnLockState(plot.mapState), MapUnLockState::ToBeConfirmed);
  EXPECT_EQ(area.mapArea.state, BuildState::BuildFinish);
  EXPECT_TRUE(bubbles.Get<BubbleBuildStatePrefab>(*plot.object));
}

TEST_F(BubbleCountdownTest, WhatOnlyWaitsForATapIsHintedAtFirst) {
  constexpr int kPlot = 5, kArea = 2;
  Stand(kFarmhouse, kMeadow, 1000, 100);
  // Plot, area and farmhouse all end 100 seconds after the start, so their order among the hints
  // cannot come from their times.
  test.server.realm.Do([&] {
    auto& island = ServerPlayer().Edit<server::Island>();
    island.plots[kPlot].finish = island.areas[kArea].finish = int64_t(kStart) + 100;
  });
  Enter();
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::AreaModule().GetArea(kArea) != nullptr; }));
  PassTo(101.5);
  test.Play(2);
  std::vector<std::string> titles;
  for (const TaskCondition& hint : GameManager::TaskModule().TaskConditionInfos)
    titles.push_back(TaskTitles::GetTaskTitle(hint).Str());
  // Fills up with empty titles, so that a missing hint shows as a failed comparison and not as a
  // read past the end.
  titles.resize(std::max<size_t>(titles.size(), 3));
  EXPECT_EQ(titles[0], "Open 1 piece of land");
  EXPECT_EQ(titles[1], "Open the finished pond");
  EXPECT_EQ(titles[2], "Open the finished farmhouse");
}

TEST_F(BubbleCountdownTest, WhoPullsAtATimerMovesTheViewAndIsOfferedNothing) {
  constexpr int kPlot = 5, kArea = 2;
  const Uid house = Stand(kFarmhouse, kMeadow, 1000, 1000);
  test.server.realm.Do([&] {
    auto& island = ServerPlayer().Edit<server::Island>();
    island.plots[kPlot].finish = island.areas[kArea].finish = int64_t(kStart) + 1000;
  });
  Enter();
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::AreaModule().GetArea(kArea) != nullptr; }));
  for (Object* thing : {&Building(house), GameManager::MapLockModule().unlockPrefabs.at(kPlot)->object,
                        GameManager::AreaModule().GetArea(kArea)->object}) {
    const auto over = bubbles.Over(LookAt(*thing));
    // An empty list or a bubble of another kind both give null, which the assertion reports with
    // the thing's name.
    const auto* timer = over.empty() ? nullptr : dynamic_cast<CountdownBubble*>(over.front());
    ASSERT_TRUE(timer) << thing->name;
    test.Play(1);  // the last tap is forgotten
    const Vec2 bar = Shown(*timer->slider).Center(), before = OnScreen(*thing);
    // Towards the island's middle: the view ends at the edges of the land.
    const Vec2 middle = OnScreen(GridUtil::GetCellPositionFromGridCellIndex({50, 0, 60}));
    // Dragging carries the land along with the finger. If the middle lies to the right, the finger
    // pulls left, which brings the middle closer and keeps the view clear of the land's edge.
    const float way = middle.x > before.x ? -235 : 235;
    person.DragAt(bar, bar + Vec2(way, 0));
    test.Play(1);
    // Dividing by the signed way makes the share positive in either direction. Over 0.6 means that
    // the thing followed by more than 141 of the 235 pixels.
    EXPECT_GT((OnScreen(*thing).x - before.x) / way, 0.6f) << thing->name;
    // Lifting the finger after a pull must not count as a tap, so the price stays folded.
    EXPECT_FALSE(timer->FinishNowBtn->object->Active()) << thing->name;

    person.TapAt(Shown(*timer->slider).Center());
    test.Play(0.1);
    EXPECT_TRUE(timer->FinishNowBtn->object->Active()) << thing->name;
    const int gems = player.Diamond();
    // The button is tapped a tenth of a second after it appeared, so the tap must spend nothing.
    person.TapAt(Shown(*timer->FinishNowBtn).Center());
    test.Play(0.1);
    EXPECT_EQ(player.Diamond(), gems) << "nobody reads a price that fast";
    // Folds the bubble before the next thing has its turn.
    person.PressBack();
  }
}

TEST_F(BubbleCountdownTest, APriceThatIsTappedTooEarlyStaysAndCanBePaidAMomentLater) {
  const Uid plot = Sow(kMeadow, 5000), house = Stand(kFarmhouse, kMeadow + IVec3(4, 0, -7), 5000, 5000);
  Enter();
  Give({{kDiamondKey, 500}});
  for (Object* thing : {&Crop(plot), &Building(house)}) {
    SCOPED_TRACE(thing->name);
    LookAt(*thing);
    test.Play(1);
    const int gems = player.Diamond();
    Vec2 at = OnScreen(thing->Position() + Vec3(0, 0.3f, 0));
    // A building's bar lies over it, so the tap is moved to 20 pixels above the bar's top edge. A
    // crop has no such bar and keeps the point just above its foot.
    if (const Object* bar = person.Find("BubbleBuilding/slider")) at.y = Box::Of(bar)->OnScreen().Top() + 20;
    ASSERT_FALSE(engine::Run::Get<engine::Canvases>().Touched(at)) << "the thing itself is tapped";
    person.TapAt(at);
    // An ASSERT leaves only the lambda it stands in, so callers wrap this in
    // ASSERT_NO_FATAL_FAILURE to end the test as well.
    const auto tapPrice = [&] {
      const Object* price = person.Find("FinishNowBtn");
      ASSERT_TRUE(price);
      person.TapAt(Box::Of(price)->OnScreen().Center());
      test.Play(0.15);
    };
    // The price is tapped about 0.05 and 0.25 seconds after the bubble opened. Both taps must be
    // ignored without closing it.
    for (int tap = 0; tap < 2; ++tap) {
      test.Play(0.05);
      ASSERT_NO_FATAL_FAILURE(tapPrice());
      EXPECT_EQ(player.Diamond(), gems) << "nobody reads a price that fast";
    }
    // Now about a second has passed since the bubble opened, and the tap counts. It opens a
    // question and does not pay yet.
    test.Play(0.6);
    ASSERT_NO_FATAL_FAILURE(tapPrice());
    test.Play(0.5);
    EXPECT_EQ(player.Diamond(), gems) << "so many are asked about first";
    album.Add("spend-gems");
    EXPECT_EQ(person.Find("SlotExpansionDialog/icon")->Get<Image>()->sprite,
              ItemArt::GetItemSprite(thing->Get<Craftable>()->unitId));
    ASSERT_TRUE(person.Tap("SlotExpansionDialog/ok"));
    test.Play(0.5);
    EXPECT_LT(player.Diamond(), gems);
  }
}

// Tries three things at eight places on the screen, some close to its edges. Wherever the thing
// stands, its price must appear away from the finger yet within the window.
TEST_F(BubbleCountdownTest, ASecondTapWhereTheFirstWasBuysNothing) {
  const Uid plot = Sow(kMeadow, 5000);
  const Uid coop = Stand(kCoop, kMeadow + IVec3(4, 0, -3), 5000, 5000);
  const Uid mill = Stand(kFeedMill, kMeadow + IVec3(4, 0, -7), 5000, 5000);
  Enter();
  Give({{kDiamondKey, 500}});
  const int gems = player.Diamond();
  const Vec2 window = engine::Run::Get<engine::Canvases>().Window();
  for (const Uid uid : {plot, coop, mill})
    for (const Vec2 part : {Vec2(0.5f, 0.5f), Vec2(0.5f, 0.84f), Vec2(0.5f, 0.78f), Vec2(0.5f, 0.7f),
                            Vec2(0.5f, 0.2f), Vec2(0.17f, 0.6f), Vec2(0.8f, 0.6f), Vec2(0.75f, 0.8f)}) {
      SCOPED_TRACE(fmt::format("{} at {}, {}", Building(uid).name, part.x, part.y));
      // The view moves until the thing is at that part of the screen.
      const Vec3 thing = LookAt(Building(uid)).Position();
      Vec3 there;
      ASSERT_TRUE(PlayerControlsMouse::RaycastFloor(part * window, there));
      // Looks as far to the other side as the wanted floor point lies off: with the thing at x 50
      // and the point at 53, the view goes to 47, and what was at 53 on the screen is now 50, the
      // thing.
      LookAt(thing + thing - there);
      test.Play(1);  // the last tap is forgotten
      const Vec2 finger = OnScreen(thing + Vec3(0, 0.3f, 0));
      // The view may have been stopped at the land's edge, so the place reached is checked, to
      // within a twentieth of the window's height.
      EXPECT_LT(glm::distance(finger, part * window), 0.05f * window.y);
      person.TapAt(finger);
      test.Play(0.5);
      const Object* button = person.Find("FinishNowBtn");
      ASSERT_TRUE(button);
      const Rect price = Box::Of(button)->OnScreen();
      // Clamping the finger to the button's rectangle gives the button's nearest point. The
      // distance would be 0 if the finger were on it; in a window 720 high it must exceed 45.
      const Vec2 nearest = glm::clamp(finger, Vec2(price.x, price.y), Vec2(price.Right(), price.Top()));
      EXPECT_GT(glm::distance(finger, nearest), window.y / 16);
      EXPECT_TRUE(Rect(0, 0, window.x, window.y).Contains(price.Center()));
      // By now a tap on the price would count, so only the distance between finger and button
      // keeps the second tap from buying.
      test.Play(2);
      person.TapAt(finger);
      test.Play(0.5);
      EXPECT_EQ(player.Diamond(), gems);
      person.PressBack();
      test.Play(0.2);
    }
}

TEST_F(BubbleCountdownTest, AnAreaIsOpenedByTimeOrGems) {
  constexpr int kArea = 2;
  Enter();
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::AreaModule().GetArea(kArea) != nullptr; }));
  AreaSelectable& site = *GameManager::AreaModule().GetArea(kArea);
  Object* object = &LookAt(*site.object);
  const MapArea& area = site.mapArea;
  // Sets the area's end on the server, reloads the client and waits until the area is building
  // again, which also works after it was finished. One more frame is played before its bubble is
  // fetched.
  const auto open = [&](int seconds) {
    test.server.realm.Do(
        [&] { ServerPlayer().Edit<server::Island>().areas[kArea].finish = server::Now() + seconds; });
    engine::Run::Get<Reconnection>().ReloadData();
    test.PlayUntil([&] { return area.state == BuildState::InBuilding; });
    test.Frame();
    return Ref(bubbles.Get<BubbleAreaUnLocking>(*object));
  };

  const Ref timed = open(800);
  EXPECT_EQ(timed->slider->value, 10);
  // With the half second played, about 200 of 800 seconds have passed: a quarter, so the bar goes
  // from 10 to 35. The step of 601 below then carries it past the end.
  test.clock.Step(199);
  test.Play(0.5);
  EXPECT_EQ(timed->slider->value, 35);
  test.clock.Step(601);
  test.Play(0.5);
  EXPECT_EQ(area.state, BuildState::BuildFinish);
  EXPECT_FALSE(timed);

  const int gems = player.Diamond();
  open(600);
  EXPECT_FALSE(person.Sees("BubbleAreaUnLocking/FinishNowBtn"));
  Tap(*object);
  ASSERT_TRUE(person.Tap("BubbleAreaUnLocking/FinishNowBtn"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("SlotExpansionDialog/ok"));
  test.Play(0.5);
  EXPECT_EQ(area.state, BuildState::BuildFinish);
  EXPECT_LT(player.Diamond(), gems);
}

TEST_F(BubbleCountdownTest, AGuardsTimeRunsFromItsPlacingToItsEnd) {
  const Uid plot = Sow(kMeadow, 1000);
  Enter();
  const int now = DateUtil::NewDate();
  const Ref bubble = bubbles.Create<BubbleTime>(LookAt(Crop(plot)));
  // A span that is already over shows no bar, but the bubble stays usable for the next call.
  bubble->ShowBubbleTime(now - 100, now);
  test.Play(0.1);
  EXPECT_FALSE(person.Sees("BubbleTime/slider")) << "over already";

  bubble->ShowBubbleTime(now - 300, now + 100);
  // 300 of 400 seconds have passed, so the share is 0.75. Share runs from 0 to 1, without the
  // offset of 10 seen in the other bars' values.
  EXPECT_NEAR(bubble->slider->Share(), 0.75, 0.01);
  EXPECT_EQ(person.Read("BubbleTime/timeAuto"), DateUtil::GetDatelineString(now + 100));
  album.Add("count-guard");
  test.clock.Step(101);
  test.Play(0.2);
  EXPECT_FALSE(person.Sees("BubbleTime"));
}

}  // namespace
}  // namespace game
