// Hints follow the island, and "Go" leads to where they can be done.
#include <gmock/gmock.h>

#include <ranges>
#include <set>

#include "engine/physics/Collider.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/ViewBuilder.h"
#include "game/art/ModelView.h"
#include "game/art/icons/IconNames.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/items/ItemCells.h"
#include "game/items/OrderMaterialPopup.h"
#include "game/map/BuildDataManager.h"
#include "game/map/PeopleGoal.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/orders/OrderManager.h"
#include "game/orders/OrderPromises.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/level/LevelDialog.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/rules/GameModuleId.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/weather/WeatherController.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/SeeThrough.h"
#include "game/scene/world/Soil.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/BegunWork.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/SeasonItem.h"
#include "game/tasks/TaskButton.h"
#include "game/tasks/TaskSources.h"
#include "game/tasks/TaskTargets.h"
#include "game/tasks/TaskTitles.h"
#include "game/tasks/UpDataTaskButtonInfo.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Orders.h"
#include "server/features/Tasks.h"
#include "server/features/Workers.h"
#include "tests/Surprises.h"
#include "tests/Veteran.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

using enum TaskType;
// Goods and buildings are both plain numbers, and a hint's condneedid can hold either. kCorn is a
// good, while kCottage and kTownhouse are homes. EveryHintTest has to ask TypeOfItem which of the
// two an id stands for.
constexpr int kBread = TaskFarm::kBread, kCorn = 406, kCottage = 305, kTownhouse = 405;

// Sets only type, target and count. Progress, unitid and uniqueunitid keep their defaults, so a
// hint made here counts as not yet begun and names no certain building. Tests that need a place
// set it afterwards or build a ws::TaskConditionInfo themselves.
TaskCondition Hint(TaskType type, int target, int count = 1) {
  TaskCondition hint;
  hint.set_condtype(int(type));
  hint.set_condneedid(target);
  hint.set_condneednum(count);
  return hint;
}

// Replaces all orders by one that asks for these goods.
void OrderOnly(TaskFarm& farm, ItemConf goods, ItemConf others = {}) {
  // The old orders are removed first, since their goods would otherwise add to the demand from
  // which the hints are worked out. With a single order left, a test can tell exactly which number
  // a hint has to show.
  farm.OnServer([&](server::Player& player) {
    player.Edit<server::Orders>().all.clear();
    std::vector<server::OrderGoods> asked{{goods.id, goods.num}};
    // The second kind of goods is optional. Left out, it has the count 0 and adds no slot, so the
    // order then asks for one kind only.
    if (others.num > 0) asked.push_back({others.id, others.num});
    server::AddOrder(player, {.goods = asked});
    ws::PushForOrderInfo all;
    // Editing the orders changes them on the server alone. The full list is pushed as a message,
    // so that the client replaces what it knows about orders instead of keeping the removed ones.
    server::ListOrders(player, *all.mutable_userorderinfolist());
    player.Push("game.order.info.all", all);
  });
  // The push needs some time to arrive and to be worked into the hints. Callers look at the hints
  // right after this call, so without the pause they would still see those for the former orders.
  farm.test.Play(1.5);
}

TEST(HintsTest, ABeginnerIsLedToTheHarvestAndToTheStore) {
  TaskFarm farm(0);
  // With no feed in stock there is no hint about hungry cows that could come before the harvest,
  // so the next line can ask for place 0 exactly. PlaceOf gives the index in the list of hints,
  // and -1 if there is none of that type.
  farm.SetCount(ItemInfo::GetItemCostList(kMilk).front().id, 0);  // nobody can feed the cows
  ASSERT_EQ(farm.PlaceOf(NewProductComplete), 0);
  const auto& rows = TaskButton::Instance()->rows;
  // The row is looked up by the words the player reads, not by its index: a hint may stand in
  // another row than its place in the list suggests.
  const auto wheat = std::ranges::find(rows, std::string("Ready to collect: Wheat"),
                                       [](const auto& row) { return row->taskText->text.Str(); });
  ASSERT_NE(wheat, rows.end());
  farm.Picture("home");

  // The building is read before following the hint, because the list may be worked out anew once
  // the store is open. The arrow has to be on the row of exactly this building.
  const int building = farm.Tasks().TaskConditionInfos.at(farm.PlaceOf(NewBuild)).condneedid();
  farm.Go(NewBuild);
  EXPECT_TRUE(farm.ArrowIsOn("BuildStoreDialog/rows/" + BuildingInfo::GetBuildNameById(building)));
  const auto placeOf = [&](std::string_view part) { return Box::Of(farm.person.Find(part))->OnScreen(); };
  const Rect arrow = placeOf("TaskArrow/anim");
  EXPECT_LT(arrow.Top(), placeOf("BuildStoreDialog/tabs/0").Center().y);
  // An arrow drawn over the icon would hide the very picture by which the player knows the
  // building, so it may touch the row but not its icon.
  EXPECT_FALSE(
      arrow.Overlaps(placeOf("BuildStoreDialog/rows/" + BuildingInfo::GetBuildNameById(building) + "/icon")));
  Album::Add("tasks-arrow-store");
  // Scrolling moves other buildings under the arrow. It has to be gone a tenth of a second later,
  // not only when the store is closed.
  farm.person.TurnWheel(Box::Of(farm.person.Find("BuildStoreDialog/rows"))->OnScreen().Center(), -1);
  farm.test.Play(0.1);
  EXPECT_FALSE(farm.person.Sees("TaskArrow")) << "on a row that may show another building now";
  farm.Tap("BuildStoreDialog/CloseButton");

  // The row found at the start is tapped itself, instead of going through farm.Go. This shows that
  // the row has kept its hint through the visit to the store and that a tap on it does the same as
  // following the hint.
  farm.person.TapAt((*wheat)->pill->GetBox().OnScreen().Center());  // leads to the ripe fields as well
  farm.test.Play(1.5);
  EXPECT_TRUE(farm.ArrowIsOn("HarvestDialog/collectButton"));
  farm.DragOver("HarvestDialog/collectButton", Soil::GetSoils());
  EXPECT_FALSE(farm.person.Sees("TaskArrow"));
  farm.test.Play(1);
  EXPECT_EQ(farm.PlaceOf(NewProductComplete), -1);

  // All plots are empty now: they are to be sown before there are more, and there is much else to build.
  farm.Tasks().CreateTaskByTypes({NewBuild, AreaUnlock});
  EXPECT_EQ(farm.PlaceOf(MapExpandTip), -1);
  // The last plot is chosen on purpose. A search that ignored the list of candidates and took the
  // first plot of the island would return another uid. With an empty list there is nothing to
  // choose, and the answer is 0, which stands for no building.
  const Uid last = Run::Get<BuildDataManager>().GetUnits(kPlowland).back()->uid;
  EXPECT_EQ(NeededItems().GetProductUid(kPlowland, std::vector{last}), last);
  EXPECT_EQ(NeededItems().GetProductUid(kPlowland, std::vector<Uid>()), 0);
}

// Counts how often a row's action runs. A tap that comes right after the words have changed was
// meant for the old hint and is dropped, the next one counts. A change in the number alone is the
// same hint to the player, so it drops nothing.
TEST(HintsTest, ATapOnAHintThatHasJustChangedIsNotForTheNewOne) {
  TaskFarm farm(0);
  int taps = 0;
  // Writes into row 0 directly, past the list of hints, so that the test decides at which moment
  // the words change. All versions share one counter, so that it counts the taps that got through,
  // whichever text they hit.
  const auto show = [&](const char* text) {
    TaskButton::Instance()->rows[0]->Show({"cows", text, [&] { ++taps; }});
  };
  const auto tap = [&] {
    farm.person.TapAt(Box::Of(farm.person.Find("taskButton/rows/0/pill"))->OnScreen().Center());
    farm.test.Play(1.5);
  };
  show("Feed 3 cows");
  tap();
  // The tap came right after the row was given its first words, so the count stays at 0. The same
  // tap again, after one and a half seconds of play, makes it 1.
  EXPECT_EQ(taps, 0);
  tap();
  EXPECT_EQ(taps, 1);
  show("Feed 2 cows");
  tap();
  EXPECT_EQ(taps, 2) << "it only counts on";
  // This tap falls on the words about cows, which have been there for a while, and the row changes
  // directly after it. From 2 the count goes to 3 for this tap and to 4 for the second one, which
  // comes 0.4 seconds after the change: neither swallows the other.
  farm.person.TapAt(Box::Of(farm.person.Find("taskButton/rows/0/pill"))->OnScreen().Center());
  TaskButton::Instance()->rows[0]->Show({"bread", "Ready to collect: Bread", [&] { ++taps; }});
  farm.test.Play(0.4);
  farm.person.TapAgain();
  farm.test.Play(0.1);
  EXPECT_EQ(taps, 4) << "they do one after the other";
}

// The order of the list says what is urgent, the rows say what the player has already read. This
// checks that the second follows the first only where a row becomes free, so that nothing moves
// under a finger.
TEST(HintsTest, AHintKeepsItsPlaceUntilItIsDone) {
  TaskFarm farm(5);
  const auto shown = [] {
    std::vector<std::string> lines;
    for (const auto& row : TaskButton::Instance()->rows) lines.push_back(row->taskText->text);
    return lines;
  };
  // A reference to the live list: the changes below are changes to the game's own hints. They
  // reach the rows only with the next UpDataTaskButtonInfo, which is why each change is followed
  // by a Publish.
  std::vector<TaskCondition>& hints = farm.Tasks().TaskConditionInfos;
  ASSERT_GE(hints.size(), 4u);
  Publish(UpDataTaskButtonInfo());
  farm.test.Play(0.5);
  const std::vector<std::string> before = shown();
  // The first three are turned round and another hint is put before them, so both the order and
  // the first place have changed. The rows still have to read what they read before.
  std::ranges::reverse(std::span(hints).first(3));  // another one has become the most urgent
  const TaskCondition urgent = Hint(RecallNpc, 0);
  hints.insert(hints.begin(), urgent);
  Publish(UpDataTaskButtonInfo());
  EXPECT_EQ(shown(), before);

  const auto isSecond = [&](const TaskCondition& hint) {
    return TaskTitles::GetTaskTitle(hint) == before[1];
  };
  // Exactly one hint must go. If two had the same title, two rows might become free and the
  // comparison below would no longer show where the new hint has gone.
  ASSERT_EQ(std::erase_if(hints, isSecond), 1u);
  Publish(UpDataTaskButtonInfo());
  const std::string news = TaskTitles::GetTaskTitle(urgent);
  // With the rows reading A, B, C, the list now starts with the urgent hint U and has lost B. The
  // result is A, U, C: the newcomer takes the place that has become free and not the first one,
  // though it is first in the list.
  EXPECT_EQ(shown(), std::vector({before[0], news, before[2]}));

  // Moves the last hint to the front, so the list again disagrees with the rows. Then a window is
  // opened and closed, since the rows are filled anew when they come back into view.
  std::ranges::rotate(hints, hints.end() - 1);
  const std::vector<std::string> known = shown();
  farm.Tap("taskButton/button");
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  farm.test.Play(0.1);
  EXPECT_EQ(shown(), known) << "also when the screen was covered meanwhile";
}

// Counterpart to the test above: the rows keep their order only within one visit. After a new
// start nobody remembers the old places, so the first row has to be the first hint of the list.
TEST(HintsTest, WhoComesHomeReadsTheMostUrgentFirstWhateverWasKnownFirst) {
  TaskFarm farm(8);
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  farm.test.Play(3);
  // With no more hints than rows all of them would be shown, and the test would say little about
  // which is chosen first.
  ASSERT_GT(farm.Tasks().TaskConditionInfos.size(), kHintRows);
  EXPECT_EQ(farm.person.Read("taskButton/rows/0/taskText"),
            TaskTitles::GetTaskTitle(farm.Tasks().TaskConditionInfos.front()).Str());
}

TEST(HintsTest, TwoAreEnoughAtHomeOnceButtonsFold) {
  TaskFarm farm(12);
  GameManager::UIModule().CloseAllDialogs();
  farm.test.Play(1);
  farm.Tasks().TaskConditionInfos = {Hint(OnlyPlant, kWheat, 2), Hint(OnlyProduct, kBread, 2),
                                     Hint(OnlyPlant, kCorn, 2)};
  Publish(UpDataTaskButtonInfo());
  farm.test.Frame();
  // Three hints are waiting, but only rows 0 and 1 may be active. The pill is asked for Active,
  // not ActiveSelf, so a row hidden through its parent counts as hidden too.
  for (size_t row = 0; row < kHintRows; ++row)
    EXPECT_EQ(TaskButton::Instance()->rows[row]->pill->object->Active(), row < 2) << row;
}

// A present from one friend and a present from another are different hints with different ids, but
// they read the same. The row goes by the words, so the second present takes over the place of the
// first even though a more urgent hint is in the list.
TEST(HintsTest, TheNextPresentTakesTheRowOfTheLast) {
  TaskFarm farm(5);
  std::vector<TaskCondition>& hints = farm.Tasks().TaskConditionInfos;
  const auto first = [] {
    Publish(UpDataTaskButtonInfo());
    return TaskButton::Instance()->rows[0]->taskText->text.Str();
  };
  // Publishing an empty list makes the rows forget what they show. Without this the hints from the
  // start of the farm would still hold their places, and the ones set below would have to wait.
  hints.clear();
  Publish(UpDataTaskButtonInfo());
  hints = {Hint(GetFriendGift, 1)};
  const std::string present = first();
  hints = {Hint(NewProductComplete, kWheat), Hint(GetFriendGift, 2)};
  EXPECT_EQ(first(), present);
}

TEST(HintsTest, GoalsForTheDaysToComeLeaveARowForWhatCanBeDoneNow) {
  TaskFarm farm(5);
  std::vector<TaskCondition>& hints = farm.Tasks().TaskConditionInfos;
  hints.clear();
  Publish(UpDataTaskButtonInfo());
  // With needs of 900 and 30 and no progress, these three are goals that take days. They fill the
  // rows first, so that the ripe wheat that comes afterwards has to push one of them out.
  hints = {Hint(NewBuild, kFarmhouse, 900), Hint(NewBuild, kFeedMill, 900), Hint(NpcUnlock, 0, 30)};
  Publish(UpDataTaskButtonInfo());
  hints.insert(hints.begin(), Hint(NewProductComplete, kWheat));
  Publish(UpDataTaskButtonInfo());
  // Takes only rows whose group is switched on, because a hidden row may still hold the words of
  // its last hint.
  const auto lines = [] {
    std::vector<std::string> all;
    for (const auto& row : TaskButton::Instance()->rows)
      if (row->canvasGroup->object->ActiveSelf()) all.push_back(row->taskText->text);
    return all;
  };
  EXPECT_THAT(lines(), testing::Contains("Ready to collect: Wheat"));

  // Another field needs a count of only 1, so it could be bought at once, unlike the mill with its
  // 900. Still it gets no row: the expected list has the mill, the last hint, as its only line.
  hints = {Hint(NewBuild, kPlowland), Hint(NewBuild, kFeedMill, 900)};
  Publish(UpDataTaskButtonInfo());
  farm.test.Play(1);
  EXPECT_EQ(lines(), std::vector{TaskTitles::GetTaskTitle(hints.back()).Str()})
      << "whether another field is worth the coins is for the player to decide";
}

// When a window closes, the rows may be arranged anew, which is the moment when something in use
// could disappear. The ripe wheat must keep row 0 then, and a long goal must still get one of the
// other two.
TEST(HintsTest, WhatIsStillRipeKeepsItsRowAfterAWindowWhateverComes) {
  TaskFarm farm(5);
  std::vector<TaskCondition>& hints = farm.Tasks().TaskConditionInfos;
  const auto shown = [](size_t row) { return TaskButton::Instance()->rows[row]->taskText->text.Str(); };
  hints.clear();
  Publish(UpDataTaskButtonInfo());
  const TaskCondition goal = Hint(NewBuild, kFeedMill, 900);
  hints = {Hint(NewProductComplete, kWheat)};
  Publish(UpDataTaskButtonInfo());
  ASSERT_EQ(shown(0), "Ready to collect: Wheat");
  // The two deliveries stand before the wheat and the goal. Row 0 stays with the wheat and the
  // goal takes one of rows 1 and 2, so at most one of the deliveries finds room there.
  hints = {Hint(ForPlaneFinish, 0), Hint(ForTrainFinish, 0), hints.front(), goal};
  farm.Tap("taskButton/button");
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  farm.test.Play(0.1);
  EXPECT_EQ(shown(0), "Ready to collect: Wheat");
  EXPECT_THAT(std::vector({shown(1), shown(2)}), testing::Contains(TaskTitles::GetTaskTitle(goal).Str()));
}

TEST(HintsTest, ARipeCropIsNamedUntilAllOfItIsIn) {
  TaskFarm farm(0);
  // Has only the hints of this one type worked out again, then reads which crop is named. Whatever
  // was named before is still in the list at that time and can influence the choice.
  const auto named = [&] {
    farm.Tasks().CreateTaskByTypes({NewProductComplete});
    return farm.Tasks().TaskConditionInfos.at(farm.PlaceOf(NewProductComplete)).condneedid();
  };
  ASSERT_EQ(named(), kWheat);
  const std::vector<Soil*> plots = Soil::GetSoils();
  // Two crops are ripe now. Wheat was named before and some of it still stands, so corn may not
  // replace it yet. Only when the last wheat is gone does the name change.
  plots.front()->plant->unitId = kCorn;  // ripens beside the wheat
  EXPECT_EQ(named(), kWheat);
  for (const Soil* plot : plots)
    if (plot->plant) plot->plant->unitId = kCorn;
  EXPECT_EQ(named(), kCorn);
}

// A list that is worked out again keeps the good it named before, as long as that is still ready.
// Only a list that starts empty shows the order of importance: what animals or orders wait for
// comes before what is merely finished.
TEST(HintsTest, BesideARipeCropTheFinishedGoodThatMattersMostIsNamed) {
  TaskFarm farm(5);
  farm.SetCount(kMilk, 0);
  OrderOnly(farm, {kWheat, 3});
  // Puts one slot into a workshop's output and removes all others, through the same call that
  // takes messages about production. Item 0 with SlotStatus::Empty clears the workshop. It has to
  // return nothing, since the ASSERT inside only works in functions without a result.
  const auto setOutput = [](int workshop, int item, SlotStatus state) {
    const auto units = Run::Get<BuildDataManager>().GetUnits(workshop);
    ASSERT_FALSE(units.empty());
    ws::UserProductInfo made;
    // The message starts as a copy of the present state, so that only the output changes and the
    // message still belongs to this building.
    GameManager::BuildTimeManager().GetProduct(units.front()->uid)->ToMessage(made);
    made.clear_productinfo();
    ws::ProductInfo& slot = *made.add_productinfo();
    slot.set_itemid(item);
    slot.set_state(int(state));
    GameManager::BuildTimeManager().PushUserProductInfo(made);
  };
  // Reads the list as it is, without having it worked out again. The last check of this test
  // depends on that difference from named().
  const auto shown = [&] {
    std::vector<int> items;
    for (const TaskCondition& hint : farm.Tasks().TaskConditionInfos)
      if (TypeOf(hint) == NewProductComplete) items.push_back(hint.condneedid());
    return items;
  };
  const auto named = [&] {
    farm.Tasks().CreateTaskByTypes({NewProductComplete});
    return shown();
  };
  // Empties the list first, so nothing named earlier can hold its place. The result is what
  // somebody would read who sees the hints for the first time.
  const auto namedToNewcomer = [&] {
    farm.Tasks().TaskConditionInfos.clear();
    return named();
  };
  const int feed = ItemInfo::GetItemCostList(kMilk).front().id;
  setOutput(kBakery, kBread, SlotStatus::Complete);
  EXPECT_EQ(named(), (std::vector{kWheat, kBread}));
  // Milk is finished as well, and it matters more, because a cow can't be fed again until it is
  // taken. The same state now gives two answers: bread for the player who has read it before, milk
  // for a newcomer.
  setOutput(kCowPasture, kMilk, SlotStatus::Complete);
  EXPECT_EQ(named(), (std::vector{kWheat, kBread})) << "the player may be on their way there";
  EXPECT_EQ(namedToNewcomer(), (std::vector{kWheat, kMilk})) << "the cows can't eat before it is taken";
  // Only bread is put in the list, as if that had been read last. The order for milk must not take
  // it away, but the newcomer gets milk, and even before the wheat, since the order no longer asks
  // for that.
  farm.Tasks().TaskConditionInfos = {Hint(NewProductComplete, kBread)};
  OrderOnly(farm, {kMilk, 1});
  EXPECT_THAT(named(), testing::UnorderedElementsAre(kWheat, kBread)) << "whoever waits for something else";
  EXPECT_EQ(namedToNewcomer(), (std::vector{kMilk, kWheat})) << "the order waits for it";
  setOutput(kFeedMill, feed, SlotStatus::Complete);
  EXPECT_EQ(namedToNewcomer(), (std::vector{feed, kWheat})) << "the cows wait for it";
  // With feed and milk gone, bread is the only finished good left, so both ways of asking would
  // agree on it again.
  setOutput(kFeedMill, 0, SlotStatus::Empty);
  setOutput(kCowPasture, 0, SlotStatus::Empty);
  EXPECT_EQ(named(), (std::vector{kWheat, kBread}));
  // Leaves the plant on the first plot only. For those who have read about the wheat it stays
  // until this plot is harvested too, while a newcomer isn't sent there for a single plot as long
  // as something else is ready.
  for (const Soil* plot : std::span(Soil::GetSoils()).subspan(1))
    if (plot->plant) plot->plant->object->DestroyNow();
  EXPECT_EQ(named(), (std::vector{kWheat, kBread})) << "not all of it is in";
  EXPECT_EQ(namedToNewcomer(), std::vector{kBread}) << "one plot that was left over is no news";
  farm.test.Play(0.1);
  setOutput(kBakery, 0, SlotStatus::Empty);
  farm.test.Play(0.1);
  // The list held only bread after the newcomer's look. It is read here without being made again
  // by the test, so the change in the bakery itself must have removed the bread and let the left
  // over wheat in.
  EXPECT_EQ(shown(), std::vector{kWheat}) << "it is gone as soon as the bread is";
}

TEST(HintsTest, TheRipeCropThatOrdersWaitForComesFirstAndBeforeAnythingToBuy) {
  TaskFarm farm(5);
  const std::vector<Soil*> plots = Soil::GetSoils();
  // The first plot carries corn and the others wheat, so that simply taking the first ripe plot
  // would give the wrong crop.
  for (size_t i = 0; i < plots.size(); ++i)
    if (plots[i]->plant) plots[i]->plant->unitId = i == 0 ? kCorn : kWheat;
  // One wheat in stock against twenty in the order makes wheat the crop that is waited for. Of
  // corn there is plenty and nobody asks for it.
  farm.SetCount(kWheat, 1);
  farm.SetCount(kCorn, 50);
  OrderOnly(farm, {kWheat, 20});
  std::vector<TaskCondition>& hints = farm.Tasks().TaskConditionInfos;
  farm.Tasks().CreateTaskByTypes({NewProductComplete, NewOrderComplete, NewProduct, NewBuild});
  EXPECT_EQ(TypeOf(hints.front()), NewProductComplete);
  EXPECT_EQ(hints.front().condneedid(), kWheat);

  // Also where presents and orders have taken the first rows.
  hints.clear();
  Publish(UpDataTaskButtonInfo());
  // Here the wheat is only third, behind a present and an order, and something to buy follows it.
  // After the window has closed it must be in one of the rows, whichever that is.
  hints = {Hint(GetFriendGift, 2), Hint(ForPlaneFinish, 0), Hint(NewProductComplete, kWheat),
           Hint(NewBuild, kPlowland)};
  farm.Tap("taskButton/button");
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  farm.test.Play(0.1);
  const auto& rows = TaskButton::Instance()->rows;
  EXPECT_TRUE(std::ranges::any_of(
      rows, [](const auto& row) { return row->taskText->text.Str() == "Ready to collect: Wheat"; }));
}

TEST(HintsTest, WhatMakesNewGoodsIsBuiltFirstAndBeforeItTheCowsFeedMill) {
  TaskFarm farm(4);
  // The second pass builds on the first: the chicken coop isn't put back. So when the feed mill is
  // taken away as well, both are missing, and the mill has to be named before the coop.
  for (const int missing : {kChickenCoop, kFeedMill}) {
    farm.OnServer([missing](server::Player& player) {
      std::erase_if(player.Edit<server::Island>().buildings,
                    [missing](const auto& entry) { return entry.second.unit == missing; });
    });
    // The building was removed on the server only, without a message to the client. A new start
    // loads the island again, otherwise the client would still believe that the building stands.
    farm.test.game.ReShowSplash();
    ASSERT_TRUE(farm.test.PlayToHome());
    farm.Tasks().CreateTaskByTypes({NewBuild});
    ASSERT_GE(farm.PlaceOf(NewBuild), 0);
    EXPECT_EQ(farm.Tasks().TaskConditionInfos.at(farm.PlaceOf(NewBuild)).condneedid(), missing);
  }
}

TEST(HintsTest, FeedThatLiesInTheMillIsNamedBeforeAnOrderThatCanBeSent) {
  TaskFarm farm(5);
  farm.SetCount(kWheat, 9);
  OrderOnly(farm, {kWheat, 3});
  ASSERT_GE(farm.PlaceOf(ForPlaneFinish), 0);
  // Put at the very end of the list, behind the order that can be sent. Working out another type
  // afterwards is enough to sort the whole list, and that is what has to bring it forward.
  farm.Tasks().TaskConditionInfos.push_back(
      Hint(NewProductComplete, ItemInfo::GetItemCostList(kMilk).front().id));
  farm.Tasks().CreateTaskByTypes({NewBuild});
  EXPECT_LT(farm.PlaceOf(NewProductComplete), farm.PlaceOf(ForPlaneFinish));
}

// Covers three things about the hint for hungry animals: it needs feed in stock, it comes before a
// finished order, and its number only goes down while the player is feeding.
TEST(HintsTest, HungryAnimalsAreNamedBeforeWhatOrdersAskFor) {
  TaskFarm farm(0);
  const ItemConf feed = ItemInfo::GetItemCostList(kMilk).front();
  farm.SetCount(feed.id, 0);
  ASSERT_GE(farm.PlaceOf(NewBuild), 0);
  // Without feed nothing can be done at the cows, so this hint is missing although the animals are
  // hungry. That NewBuild is there shows that hints are being made at all.
  EXPECT_EQ(farm.PlaceOf(FeedCount), -1);
  farm.SetCount(feed.id, 9);
  farm.SetCount(kWheat, 9);
  OrderOnly(farm, {kWheat, 3});
  ASSERT_GE(farm.PlaceOf(ForPlaneFinish), 0);
  ASSERT_GE(farm.PlaceOf(FeedCount), 0);
  EXPECT_LT(farm.PlaceOf(FeedCount), farm.PlaceOf(ForPlaneFinish));
  farm.Picture("hungry");
  const auto number = [&] {
    return farm.Tasks().TaskConditionInfos.at(farm.PlaceOf(FeedCount)).condneednum();
  };
  // feed.num is what one portion of milk costs, so this stock is enough for one cow and the number
  // is 1. With nine in stock more could be fed, but the number that was read stays.
  farm.SetCount(feed.id, feed.num);
  EXPECT_EQ(number(), 1);
  farm.SetCount(feed.id, 9);
  EXPECT_EQ(number(), 1) << "it doesn't grow while the player feeds them";
  farm.Go(FeedCount);
  EXPECT_TRUE(farm.person.Sees("AnimalDialog"));
  EXPECT_TRUE(farm.person.Sees("TaskArrow"));
  Album::Add("tasks-arrow-cows");
}

TEST(HintsTest, FeedThatHasRunOutIsNamedAlsoWhileSomethingCanBeDelivered) {
  TaskFarm farm(12);
  const int feed = ItemInfo::GetItemCostList(kMilk).front().id;
  farm.SetCount(kWheat, 50);
  OrderOnly(farm, {kWheat, 3});
  // A FeedCount hint can speak of different things. Here it counts only if its target is the feed
  // itself, which is the case when that has to be made.
  const auto isNamed = [&] {
    return std::ranges::any_of(farm.Tasks().TaskConditionInfos, [feed](const TaskCondition& hint) {
      return TypeOf(hint) == FeedCount && hint.condneedid() == feed;
    });
  };
  farm.SetCount(feed, 9);
  EXPECT_FALSE(isNamed());
  farm.SetCount(feed, 0);
  // Proves that the order can be sent at this moment, so that the missing feed is named beside it
  // and not just because nothing else is there.
  ASSERT_GE(farm.PlaceOf(ForPlaneFinish), 0);
  EXPECT_TRUE(isNamed());
}

TEST(HintsTest, AGoalThatIsDoneLeavesAWordInTheOpenList) {
  TaskFarm farm(12);
  farm.OpenTab("growthTaskToggle");
  // A copy, because the hint is removed from the list in the next step and its type and id are
  // still needed to find it. Index 1 is also the row that is read at the end.
  const TaskCondition done = GrowthTaskPanel::Hints().at(1);
  std::erase_if(farm.Tasks().TaskConditionInfos, [&](const TaskCondition& hint) {
    return TypeOf(hint) == TypeOf(done) && hint.condneedid() == done.condneedid();
  });
  // Fills the open panel again after the goal has left the list. The row must not close up: it
  // stays where it was, says that it is done and has no button to follow any more.
  farm.person.Find("growthTaskPanel")->Get<GrowthTaskPanel>()->InitDate();
  farm.test.Play(0.5);
  EXPECT_EQ(farm.person.Read("growthTaskPanel/rows/1/questName"), "Done!");
  EXPECT_FALSE(farm.person.Sees("growthTaskPanel/rows/1/goButton"));
  farm.Picture("goal-done");
}

// The hint to join a clan goes away by itself after a while. If that happened while the list is
// open, the row would claim that it is done, so the hint has to wait until the list is closed.
TEST(HintsTest, NoneIsCalledDoneBecauseItsTimeIsOver) {
  TaskFarm farm(12);
  farm.OpenTab("growthTaskToggle");
  // Longer than the hint is kept otherwise: one second after closing the list it is gone, though
  // it was still there at the end of these 40 seconds.
  farm.test.Play(40);
  EXPECT_GE(farm.PlaceOf(JoinGuild), 0);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  farm.test.Play(1);
  EXPECT_EQ(farm.PlaceOf(JoinGuild), -1);
}

// A row keeps its hint, but not without end. After TaskButton::kPatience others have been done
// beside it, a hint that the player evidently doesn't want gives its row to something else.
TEST(HintsTest, AHintMakesRoomAfterManyOthersWereDoneBesideIt) {
  TaskFarm farm(5);
  std::vector<TaskCondition>& hints = farm.Tasks().TaskConditionInfos;
  const TaskCondition worker = Hint(NpcUnlock, int(NpcUnlock), 0);
  const auto isShown = [&] {
    Publish(UpDataTaskButtonInfo());
    return std::ranges::any_of(TaskButton::Instance()->rows, [&](const auto& row) {
      return row->taskText->text.Str() == TaskTitles::GetTaskTitle(worker).Str();
    });
  };
  hints.clear();
  // Called for its effect, not for its answer: it publishes the empty list, so that the rows start
  // without any hints from before.
  isShown();
  hints = {worker};
  for (const int good : {kWheat, kCorn, kMilk, kEgg, kWool, kDuckDown, kPork, kBread})
    hints.push_back(Hint(NewProductComplete, good));
  for (int done = 0; done < TaskButton::kPatience; ++done) {
    EXPECT_TRUE(isShown()) << done;
    // Index 0 is the worker, so this removes the first good, as if the player had done it. Each
    // round publishes once and then completes one hint beside the worker.
    hints.erase(hints.begin() + 1);
  }
  EXPECT_FALSE(isShown());
  // One good fewer, and the rows suffice for all that is left. The worker's hint comes back then,
  // so running out of patience moves it behind the others but doesn't remove it from the list.
  hints.pop_back();
  EXPECT_TRUE(isShown()) << "nothing else needs the room";
}

TEST(HintsTest, APromiseLeavesTheGoalsWhenItsTimeIsOver) {
  TaskFarm farm(12);
  const int now = DateUtil::NewDate();
  OrderPromises::Add({.friendId = "100001", .until = now + 20, .goods = {{kWheat, 900}}});
  OrderPromises::Add({.friendId = "100002", .until = now + 40, .goods = {{kWheat, 900}}});
  const auto promises = [&] {
    return std::ranges::count(farm.Tasks().TaskConditionInfos, HelpFriend, TypeOf);
  };
  // The promises end 20 and 40 seconds from the start. After one second both are there; a step of
  // 20 leads past the first, another one past the second. The single second of play in each round
  // lets the game notice the new time.
  for (const int left : {2, 1, 0}) {
    farm.test.Play(1);
    EXPECT_EQ(promises(), left);
    farm.test.clock.Step(20);
  }
}

TEST(HintsTest, BeginnersAreLedToNoWorkshopButTheMillWhoseFeedHasRunOut) {
  TaskFarm farm(3);
  const int feed = ItemInfo::GetItemCostList(kMilk).front().id;
  OrderOnly(farm, {kBread, 9});
  // There is enough grain for the mill to work and bread is wanted, so the lack of a hint can't be
  // explained by missing goods. It is the low level alone that keeps workshops out of the list.
  for (const int grain : {kWheat, kCorn}) farm.SetCount(grain, 50);
  const auto named = [&](int held) {
    farm.SetCount(feed, held);
    farm.Tasks().CreateTaskByTypes({NewProduct});
    std::vector<int> goods;
    for (const TaskCondition& hint : farm.Tasks().TaskConditionInfos)
      if (hint.unitid() == kFeedMill || TypeOf(hint) == OnlyProduct) goods.push_back(hint.condneedid());
    return goods;
  };
  EXPECT_EQ(named(9), std::vector<int>());
  EXPECT_EQ(named(0), std::vector{feed});
}

TEST(HintsTest, RipeFieldsAreHarvestedBeforeAnythingIsSown) {
  TaskFarm farm(0);
  // The hint asks to sow corn, but all plots are still covered. It must not end at seeds that have
  // no place to go: the harvest is opened instead.
  farm.Tasks().PerformTask(Hint(TaskType::Plant, kCorn));
  farm.test.Play(1.5);
  EXPECT_TRUE(farm.person.Sees("HarvestDialog"));

  // Also where a plot is free.
  farm.DragOver("HarvestDialog/collectButton", {Soil::GetSoils().front()});
  farm.test.Play(1);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  // One plot has been cleared and could take seeds now, while the others are still ripe. The way
  // still leads to the harvest, which frees the room that five wheat need.
  farm.Tasks().PerformTask(Hint(OnlyPlant, kWheat, 5));
  farm.test.Play(1.5);
  EXPECT_TRUE(farm.person.Sees("HarvestDialog"));
}

TEST(HintsTest, APlotThatIsSeenComesFirstAndWhatStandsBeforeTheOthersFades) {
  TaskFarm farm(0);
  const Soil& hidden = *Soil::GetSoils().back();
  // The camera looks along its facing front, so the opposite direction leads from a point towards
  // the player. The barn is placed three units that way and therefore stands between the camera
  // and the last plot.
  const Vec3 towardsPlayer = -Run::Get<TheCamera>().GetFacingFront();
  Object* barn = ModelView::Make("farmhouse");
  barn->SetPosition(hidden.object->Position() + towardsPlayer * 3.f);
  // The box is 8 high and its middle is at 4, so it stands on the ground and rises in front of the
  // plot.
  barn->Add<BoxCollider>(Vec3(3, 8, 3), Vec3(0, 4, 0));

  farm.Tasks().PerformTask(Hint(TaskType::Plant, kCorn));
  farm.test.Play(1.5);
  const Soil* chosen = Run::Get<BuildManager>().GetClickSoil();
  ASSERT_TRUE(chosen);
  EXPECT_NE(chosen, &hidden);
  // The chosen plot is one with nothing in front of it. The barn hides another one, and yet it
  // fades as well, since the player will want to reach the other plots too.
  EXPECT_EQ(SeeThrough::CountBefore(*chosen->object), 0u);
  const auto solid = [barn] { return barn->Get<ModelView>()->GetLook().tint.a; };
  EXPECT_LT(solid(), 0.5f);
  GameManager::UIModule().CloseAllUIFrames();
  farm.test.Play(0.5);
  // Closing the panel makes the barn solid again: the fading belongs to the time in which the
  // fields are being worked on.
  EXPECT_EQ(solid(), 1);
}

// Many types of hint end at a field, each perhaps by its own way. All of them have to bring the
// same result: the plot near the middle of the view, outlined, and no bubble above it.
TEST(HintsTest, EveryWayToAFieldShowsThePlotInTheMiddleOutlinedAndUnderNoBubble) {
  TaskFarm farm(12);
  const Uid first = Soil::GetSoils().front()->GetUid();
  for (const TaskType type : {ForPlaneNeed, ProduceAndHarvest, HarvestCrops, TaskType::Plant, OnlyPlant,
                              NewProductComplete, ProduceAndHarvestCrop, ProduceAndCollectCount}) {
    SCOPED_TRACE(int(type));
    // The camera is first moved to the side of the field in every round. Otherwise the second type
    // would pass without moving it, because the first had left it in the right place.
    farm.LookAt(Soil::GetSoils().front()->object->Position() + Vec3(6, 0, 4));
    farm.Tasks().PerformTask(ws::TaskConditionInfo({.condtype = int(type),
                                                    .condneedid = kWheat,
                                                    .condneednum = 2,
                                                    .unitid = kPlowland,
                                                    .uniqueunitid = first}));
    farm.test.Play(2);
    const Soil* plot = Run::Get<BuildManager>().GetClickSoil();
    ASSERT_TRUE(plot);
    const Vec3 place = plot->object->Position();
    // The distance from the middle of the window on the screen. It may be a tenth of the width to
    // the side, but a quarter of the height up or down.
    const Vec2 window = Run::Get<Canvases>().Window(), off = farm.OnScreen(place) - window / 2.f;
    EXPECT_LT(std::abs(off.x), window.x / 10);
    EXPECT_LT(std::abs(off.y), window.y / 4);
    EXPECT_TRUE(Run::Get<BubbleRoom>().Shows(place));
    EXPECT_GT(plot->object->Get<ModelView>()->GetLook().outline.a, 0);

    Object* post = Object::Create("post");
    // One unit from the plot towards the camera, so that the sign above the post would be seen in
    // front of the plot if nothing hid it.
    post->SetPosition(place - Run::Get<TheCamera>().GetFacingFront());
    const auto* sign = GameManager::BubbleModule().Create<BubbleBuildCanUpgrade>(*post);
    // A bubble can be hidden by switching it off or by fading its group to nothing, so both are
    // asked. It must return once the panel is closed.
    const auto isSeen = [&] { return sign->object->Active() && sign->object->Get<Group>()->alpha > 0; };
    farm.test.Play(0.5);
    EXPECT_FALSE(isSeen());
    Album::Add(fmt::format("tasks-way-to-field-{}", int(type)));
    GameManager::UIModule().CloseAllUIFrames();
    farm.test.Play(0.5);
    EXPECT_TRUE(isSeen());
    // The post has to go at once, before the next type is tried, or its sign would stand there
    // from the beginning of that round.
    post->DestroyNow();
  }
}

TEST(HintsTest, WhatIsBeingMadeLeadsNeitherToGemsNorToMoreOfIt) {
  TaskFarm farm(12);
  const Uid bakery = Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid;
  // Finishes whatever is in work at the bakery first, so that the bread queued in the next line is
  // what is being made.
  GameManager::BuildTimeManager().LocalProductionFinish(bakery);
  ASSERT_TRUE(GameManager::BuildTimeManager().Queue(bakery, kBread));
  farm.Tasks().PerformTask(
      ws::TaskConditionInfo({.condtype = int(ForPlaneNeed), .condneedid = kBread, .condneednum = 1}));
  farm.test.Play(1.5);
  ASSERT_TRUE(farm.person.Sees("ProductDialog/finishButton"));
  // The one loaf that is needed is already being made. The bakery opens so that the player can see
  // it, but an arrow could only point at paying to finish it or at making more.
  EXPECT_FALSE(farm.person.Sees("TaskArrow"));
  // Bread stands first in the list but is on its way, so the jump passes over it and leads to the
  // milk. The popup below follows the same rule: its button has to speak of the wheat, the second
  // entry.
  ItemJumps::GetItemJump({{kBread, 1}, {kMilk, 2}});
  farm.test.Play(1.5);
  EXPECT_TRUE(farm.person.Sees("AnimalDialog")) << "bread comes by itself";
  OrderMaterialPopup::ShowDialog({.itemList = {{kBread, 1}, {kWheat, 500}}});
  farm.test.Play(0.5);
  EXPECT_EQ(farm.person.Read("OrderMaterialPopup/jump"), LanguageHelper::Text(ItemJumps::JumpLabel(kWheat)));
}

TEST(HintsTest, WhoLacksSeveralThingsIsLedToWhatCanBeDoneNow) {
  TaskFarm farm(12);
  const int honey = BuildingInfo::GetProductIdList(kBeeFarm).front();  // which isn't built yet
  // A loaf takes three wheat, so nine are enough to bake the one that is missing. The honey is
  // first in the list, but nothing can be done about it without its building, and the bread gets
  // the arrow.
  farm.SetCount(kWheat, 9);
  ItemJumps::GetItemJump({{honey, 1}, {kBread, 1}});
  farm.test.Play(1.5);
  EXPECT_TRUE(farm.ArrowIsOn("ProductDialog/products/0"));
}

// The bread is missing and so is its wheat, but the wheat stands ripe. The search goes on from the
// bread to its ingredient and opens the harvest instead of an oven that can't be used.
TEST(HintsTest, WhoLacksAnIngredientThatIsRipeIsLedToIt) {
  TaskFarm farm(0);
  farm.SetCount(kWheat, 0);
  ItemJumps::GetItemJump({{kBread, 1}});
  farm.test.Play(1.5);
  EXPECT_TRUE(farm.person.Sees("HarvestDialog"));
}

// Two pastures with one portion of milk each on the way cover a need of two without any feed. A
// need of three leaves one to be made, and as there is no feed in stock, the way leads to where
// that is made.
TEST(HintsTest, WhatIsOnItsWayNeedsNoMoreIngredients) {
  TaskFarm farm(12);
  const int feed = ItemInfo::GetItemCostList(kMilk).front().id;
  for (const ItemConf& grain : ItemInfo::GetItemCostList(feed)) farm.SetCount(grain.id, 9);
  farm.SetCount(feed, 0);
  BuildTimeManager& production = GameManager::BuildTimeManager();
  const auto pastures = Run::Get<BuildDataManager>().GetUnits(kCowPasture);
  ASSERT_EQ(pastures.size(), 2u);
  for (const BuiltConstructionData* pasture : pastures) {
    production.LocalProductionFinish(pasture->uid);
    // In a pasture the slots of the output are the cows, so the slot's id says which cow is to
    // give the milk.
    const int cow = production.GetProduct(pasture->uid)->output.front().slotId;
    ASSERT_TRUE(production.Make(pasture->uid, kMilk, cow));
  }
  const auto leadsToCows = [&](int milk) {
    ItemJumps::GetItemJump({{kMilk, milk}});
    farm.test.Play(1.5);
    return farm.person.Sees("AnimalDialog");
  };
  EXPECT_TRUE(leadsToCows(2));
  EXPECT_FALSE(leadsToCows(3)) << "but to the feed mill";
}

TEST(HintsTest, WhoNeedsGoodsIsLedToThePenWhereSomethingCanBeDone) {
  TaskFarm farm(12);
  BuildTimeManager& production = GameManager::BuildTimeManager();
  const auto pastures = Run::Get<BuildDataManager>().GetUnits(kCowPasture);
  ASSERT_EQ(pastures.size(), 2u);
  const auto feedAll = [&](Uid pasture) {
    production.LocalProductionFinish(pasture);
    // Goes through a copy of the slots, because Make changes the production that they belong to
    // while the loop is running.
    for (const ProductSlot& cow : std::vector(production.GetProduct(pasture)->output))
      production.Make(pasture, kMilk, cow.slotId);
  };
  // Two pens of one kind look alike, so the title is read: it says which of the two has been
  // opened.
  const auto leadsTo = [&] {
    ItemJumps::JumpToTar(kMilk);
    farm.test.Play(1.5);
    return farm.person.Read("AnimalDialog/title");
  };
  feedAll(pastures[0]->uid);
  EXPECT_EQ(leadsTo(), "Cow pasture, 2 of 2") << "the cows there are hungry";
  // Finishes a single product in the first pasture. Now there is milk to take in the first and
  // hunger in the second, and the one with the milk wins.
  production.Finish(pastures[0]->uid, production.GetProduct(pastures[0]->uid)->output.front().productId);
  EXPECT_EQ(leadsTo(), "Cow pasture, 1 of 2") << "there is milk";
}

// The fish farm cuts fish up, so each needs itself.
TEST(HintsTest, AMissingFishLeadsToFishing) {
  constexpr int kSardine = 30006;
  TaskFarm farm(30);
  // A search that goes from a product to its ingredients would never get out of this circle. It
  // has to end at the place where fish come from.
  ItemJumps::GetItemJump({{kSardine, 1}});
  farm.test.Play(2);
  EXPECT_TRUE(farm.person.Sees("GoFishPanel"));
}

// The hint begins at level 4 and is still missing at level 3. It ends for good with the first
// catch, which here is reported by a message instead of playing the game.
TEST(HintsTest, WhoHasNeverFishedIsLedToItFromTheFirstLongWaitsOn) {
  constexpr int kSardine = 30006;
  EXPECT_EQ(TaskFarm(3).PlaceOf(FishCatch), -1);
  TaskFarm farm(4);
  ASSERT_GE(farm.PlaceOf(FishCatch), 0);
  // Says that 120 of a fish have been gathered in the fishing game. It is handed over only after
  // the panel is open, so that the hint is there to be followed first.
  ws::GamePlayDataChange first;
  first.set_gameplayid(int(GameModuleId::FishingGameId));
  *first.add_balance() = ws::CommonItemInfo({.itemid = kSardine, .itemcnt = 120});
  farm.Go(FishCatch);
  EXPECT_TRUE(farm.person.Sees("GoFishPanel"));
  GameManager::CollectModule().GetGamePlayDataChange(first);
  farm.test.Play(1);
  EXPECT_EQ(farm.PlaceOf(FishCatch), -1);
}

TEST(HintsTest, WhatHasOpenedIsNamedUntilThePlayerHasBeenThere) {
  TaskFarm farm(12);
  EXPECT_GE(farm.PlaceOf(JoinGuild), 0);
  farm.test.Play(60);
  EXPECT_EQ(farm.PlaceOf(JoinGuild), -1) << "nobody has to want a clan";
  std::vector<std::string> places;
  // Each round follows the first hint of this type and goes back, after which the next place is
  // named. The limit of nine ends the loop even if a visit didn't remove its hint; the list below
  // would then show the same place again and again.
  for (int place = farm.PlaceOf(TaskType::NewPlace); place >= 0 && places.size() < 9;
       place = farm.PlaceOf(TaskType::NewPlace)) {
    places.push_back(TaskTitles::GetTaskTitle(farm.Tasks().TaskConditionInfos[size_t(place)]));
    farm.Go(TaskType::NewPlace);
    farm.test.Play(1);
    farm.person.PressBack();
    farm.test.Play(1);
  }
  EXPECT_THAT(places,
              testing::ElementsAre("Visit the fortune wheel", "Visit the market stall", "Visit the billboard",
                                   "Visit the clan house", "Visit the clan league hall"));
}

// The home screen fades while the player is at something else.
TEST(HintsTest, AnArrowIsGoneDuringALessonAndWithWhatItPointsAt) {
  TaskFarm farm(0);
  Object* button = farm.person.Find("taskButton");
  TaskArrow* arrow = TaskArrows::AddTaskArrow(*button);
  // Keeps the arrow alive through the whole test. The same pointer is asked after each step, so it
  // must only be hidden and never destroyed.
  arrow->stays = true;
  farm.test.Play(0.1);
  EXPECT_TRUE(arrow->anim->Active());
  GameManager::GuideModule().PlayGuide(GuideTypeComBuildMat, true);
  farm.test.Play(0.1);
  EXPECT_FALSE(arrow->anim->Active());
  // Skipping ends the lesson. The arrow returns by itself, nobody has to add it again.
  GameManager::GuideModule().OnClickSkip(false);
  farm.test.Play(0.1);
  EXPECT_TRUE(arrow->anim->Active());
  Object& field = *Soil::GetSoils().front()->object;
  farm.LookAt(field.Position());
  // An arrow in the world beside the one on the button. Both have to disappear while the fishing
  // button is shown and return after it, though they belong to different parts of the screen.
  GameManager::BubbleModule().CreateGuideBubble(field);
  farm.test.Play(1);
  EXPECT_TRUE(farm.person.Sees("BubbleArrow"));
  GoFishPanel::ShowGoFishedButton();
  farm.test.Play(1);
  EXPECT_FALSE(arrow->anim->Active());
  EXPECT_FALSE(farm.person.Sees("BubbleArrow"));
  GoFishPanel::CloseGoFishedButton();
  farm.test.Play(1.5);
  EXPECT_TRUE(arrow->anim->Active());
  EXPECT_TRUE(farm.person.Sees("BubbleArrow"));
}

TEST(HintsTest, AnOrderLeadsToWhatItLacksUntilItCanBeSent) {
  TaskFarm farm(12);
  OrderOnly(farm, {kBread, 3});
  // Seven wheat are enough for the two loaves that are missing, which take six. So the order leads
  // to the bakery and not to the fields.
  farm.SetCount(kWheat, 7);
  farm.SetCount(kBread, 1);
  const TaskCondition hint = farm.Tasks().TaskConditionInfos.at(farm.PlaceOf(OnlyProduct));
  // The progress is the loaf in stock and the number is what the order asks for, so the hint reads
  // as 1 of 3 and not as 2 still to make.
  EXPECT_EQ(std::tuple(hint.condneedid(), hint.condprogress(), hint.condneednum()), std::tuple(kBread, 1, 3));
  farm.Picture("home-12");
  farm.OpenTab("growthTaskToggle");
  farm.Picture("hints");

  farm.Go(OnlyProduct);
  EXPECT_TRUE(farm.ArrowIsOn("ProductDialog/products/0"));
  Album::Add("tasks-arrow-bakery");

  // With the third loaf the order is complete. The hint to bake has to go at the same moment as
  // the one to send appears, or the player would be sent to bake for nothing.
  farm.SetCount(kBread, 3);
  EXPECT_GE(farm.PlaceOf(ForPlaneFinish), 0);
  EXPECT_EQ(farm.PlaceOf(OnlyProduct), -1);
  farm.Tap("ProductDialog/CloseButton");
  farm.Go(ForPlaneFinish);
  EXPECT_TRUE(farm.ArrowIsOn("PlaneDialog/sendSelfOrderBtn"));
  Album::Add("tasks-arrow-send");
}

// Harvests the given plots the way a player does: follow the hint, drag the basket over them,
// close the window. Something must be ripe, or there is no hint to follow. At the end the hints
// for producing are worked out again, since there is free ground now.
void Harvest(TaskFarm& farm, std::span<Soil* const> plots) {
  farm.Go(NewProductComplete);
  farm.DragOver("HarvestDialog/collectButton", {plots.begin(), plots.end()});
  farm.test.Play(1);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  farm.Tasks().CreateTaskByTypes({NewProduct});
}

// Each harvest frees plots, and each seed takes one.
TEST(HintsTest, ANumberToGrowStaysUntilThePlayerHoldsSoMany) {
  TaskFarm farm(12);
  farm.SetCount(kWheat, 0);
  OrderOnly(farm, {kWheat, 200});
  // The number of the hint to sow, or 0 if there is none at present. So a result of 0 below means
  // that the hint is gone, not that it asks for nothing.
  const auto goal = [&] {
    const int place = farm.PlaceOf(OnlyPlant);
    return place < 0 ? 0 : farm.Tasks().TaskConditionInfos.at(place).condneednum();
  };
  std::vector<Soil*> plots = Soil::GetSoils();
  // The nearest to the basket first: the way to the others leads over them.
  std::ranges::sort(plots, {}, [&](const Soil* plot) { return farm.OnScreen(*plot->object).y; });
  Harvest(farm, std::span(plots).first(3));
  EXPECT_EQ(goal(), 200) << "what the order takes, however few plots are free";
  Harvest(farm, std::span(plots).subspan(3));
  EXPECT_EQ(goal(), 200);
  farm.Go(OnlyPlant);
  // The last plot stays empty. With all plots sown there would be nothing more to sow, and the
  // hint could be missing for that reason.
  farm.DragOver("PlantPanel/seeds/0", {plots.begin(), plots.end() - 1});
  farm.test.Play(1);
  EXPECT_EQ(goal(), 200) << "what grows counts";
  // The order grows from 200 to 300 while the player is working towards 200. The number stays as
  // it was read, even over a new start of the game, until it has been reached.
  OrderOnly(farm, {kWheat, 300});
  EXPECT_EQ(goal(), 200) << "the player is on the way there";
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  farm.test.Play(2);
  OrderOnly(farm, {kWheat, 300});  // new ones have come to the free places
  EXPECT_EQ(goal(), 200) << "and on the next visit, too";
  farm.SetCount(kWheat, 200);
  EXPECT_EQ(goal(), 0) << "it is done, and the next number would take that away at once";
  // After a number has been reached, there is a pause before a higher one for the same good may be
  // asked for. Two minutes are enough for it to pass, and the next look gives 300.
  farm.test.clock.Sleep(120);
  OrderOnly(farm, {kWheat, 300});  // by luck, one that has come meanwhile wants wheat, too
  farm.Tasks().CreateTaskByTypes({NewProduct});
  EXPECT_EQ(goal(), 300);
  // Downwards there is no such care: when the order asks for 250 instead of 300, the hint follows
  // at once, because more than that would be useless.
  OrderOnly(farm, {kWheat, 250});
  EXPECT_EQ(goal(), 250) << "nobody wants more";
}

// One order goes and the next one comes, while the player sows.
TEST(HintsTest, NoNumberGrowsAtOnceWhenTheNextOrderWantsMore) {
  TaskFarm farm(12);
  farm.SetCount(kWheat, 20);
  Harvest(farm, Soil::GetSoils());
  const auto goal = [&] {
    const int place = farm.PlaceOf(OnlyPlant);
    return place < 0 ? 0 : farm.Tasks().TaskConditionInfos.at(place).condneednum();
  };
  // Read after the harvest, which has added to the twenty from the start. The orders below are set
  // relative to this number, so they always ask for a little more than there is.
  const int held = farm.Count(kWheat);
  OrderOnly(farm, {kWheat, held + 7});
  EXPECT_EQ(goal(), held + 7);
  OrderOnly(farm, {kWheat, held + 2});
  EXPECT_EQ(goal(), held + 2);
  // The order for wheat goes and one for more wheat comes. The number was held + 2 and would be
  // held + 30 at once, which would look like work taken away. So there is no hint at all until the
  // two minutes are over.
  OrderOnly(farm, {kBread, 1});
  OrderOnly(farm, {kWheat, held + 30});
  EXPECT_EQ(goal(), 0);
  farm.test.clock.Sleep(120);
  farm.Tasks().CreateTaskByTypes({NewProduct});
  EXPECT_EQ(goal(), held + 30);
}

// Idle workshops are named for whatever they can make.
TEST(HintsTest, WhatIsCollectedMakesNoNumberGrow) {
  TaskFarm farm(12);
  farm.SetCount(kWheat, 60);
  farm.SetCount(kBread, 10);
  // Nails are among the costs of a larger warehouse and can't be produced here. The order for 99
  // of them therefore stays open, and the goals of this test come from idle workshops.
  const int nail = GameManager::StashModule().GetUpgradeCost(StashType::Crop).front().id;
  OrderOnly(farm, {nail, 99}, {kBread, 1});  // nobody can make nails
  farm.test.clock.Sleep(120);                // what the first orders asked for rests that long
  // Maps each good to the number that its hint asks for, so that the numbers before and after
  // collecting can be compared by good.
  const auto numbers = [&] {
    farm.Tasks().CreateTaskByTypes({NewProduct});
    std::map<int, int> wanted;
    for (const TaskCondition& hint : farm.Tasks().TaskConditionInfos)
      if (TypeOf(hint) == OnlyProduct) wanted[hint.condneedid()] = hint.condneednum();
    return wanted;
  };
  const std::map<int, int> before = numbers();
  ASSERT_TRUE(before.contains(kBread));
  // One more of each named good, as if it had just been collected. If a goal were simply the stock
  // plus a fixed amount, it would rise by one with every piece, and nobody could ever reach it.
  for (const auto& [item, count] : before) farm.SetCount(item, farm.Count(item) + 1);
  // Other goods may be named in the second list, and those have nothing to be compared with. Only
  // goods in both lists have to keep their number or get a lower one.
  for (const auto& [item, count] : numbers())
    if (before.contains(item)) EXPECT_LE(count, before.at(item)) << item;
}

TEST(HintsTest, ANumberThatTheFieldsWillReachIsNotAskedForAgain) {
  TaskFarm farm(12);
  farm.SetCount(kWheat, 0);
  OrderOnly(farm, {kWheat, 200});
  const std::vector<Soil*> plots = Soil::GetSoils();
  Harvest(farm, plots);
  farm.Go(OnlyPlant);
  // A plot brings two, so that these bring more than there were plots.
  farm.DragOver("PlantPanel/seeds/0", {plots.begin(), plots.end() - 1});
  farm.test.Play(1);
  ASSERT_GE(farm.PlaceOf(OnlyPlant), 0) << "a plot is free, and the order wants more";
  const TaskCondition hint = farm.Tasks().TaskConditionInfos.at(farm.PlaceOf(OnlyPlant));
  // What grows in the fields counts when the need is worked out, but the hint must not look as if
  // it were reached already: its progress has to stay below its number.
  EXPECT_LT(hint.condprogress(), hint.condneednum());
}

TEST(HintsTest, NobodyIsSentToMakeWhatAFriendHasDelivered) {
  TaskFarm farm(12);
  farm.SetCount(kBread, 0);
  farm.SetCount(kWheat, 20);
  OrderOnly(farm, {kBread, 3});
  ASSERT_GE(farm.PlaceOf(OnlyProduct), 0);
  farm.OnServer([](server::Player& player) {
    // OrderOnly has left a single order, so the first one is the one that asks for the bread.
    server::Order& order = player.Edit<server::Orders>().all.begin()->second;
    order.state = OrderCommonState::ReapHelp;
    // Changing the state on the server isn't enough, the client must be told of this order. The
    // stock of bread is still 0 afterwards, so only the new state can have removed the hint.
    server::TellOrder(player, order);
  });
  farm.test.Play(1.5);
  EXPECT_EQ(farm.PlaceOf(OnlyProduct), -1);
}

TEST(HintsTest, ACrateThatCanBeFilledIsOpenedForThePlayer) {
  TaskFarm farm(12);
  // Following this hint has to open the crate's bubble as well, because that is where the button
  // with the arrow is.
  farm.Go(ForTrainFinish);
  EXPECT_TRUE(farm.ArrowIsOn("HarborSlotBubble/sendBtn"));
}

TEST(HintsTest, ARecipeAtTheEndOfTheListComesIntoView) {
  TaskFarm farm(16);
  const std::vector<int>& recipes = BuildingInfo::GetProductIdList(kBakery);
  // The recipe that needs the highest level is the one at the end of the list. The dialog has to
  // scroll to it, as an arrow on something out of view would help nobody.
  const int last = std::ranges::max(recipes, {}, LevelInfo::GetUnlockLevelNum);
  farm.SetCount(last, 0);
  OrderOnly(farm, {last, 1});
  farm.Go(OnlyProduct);
  EXPECT_TRUE(farm.ArrowIsOn(fmt::format("ProductDialog/products/{}", recipes.size() - 1)));
}

// Work that was begun earlier is offered again, but not at the expense of an order. The three
// cases change only what the order takes and what is left.
TEST(HintsTest, WhatWasBegunTakesNothingThatAnOrderWaitsFor) {
  TaskFarm farm(12);
  const int product = BuildingInfo::GetProductIdList(kBakery).at(1);
  const std::vector<ItemConf>& costs = ItemInfo::GetItemCostList(product);
  const int wanted = costs.at(0).id;
  for (const ItemConf& cost : costs) farm.SetCount(cost.id, 200);
  BegunWork::Remember(product);
  const auto isNamed = [&] {
    farm.Tasks().CreateTaskByTypes({NewProduct});
    return std::ranges::any_of(farm.Tasks().TaskConditionInfos, TaskTitles::IsBegun);
  };
  // The order takes all 200 of the ingredient, so nothing is left for the remembered work and it
  // isn't named. With 300 in stock, 100 remain and it is.
  OrderOnly(farm, {wanted, 200});
  EXPECT_FALSE(isNamed());
  farm.SetCount(wanted, 300);
  EXPECT_TRUE(isNamed()) << "enough for both";
  // The order again takes the whole stock of 300, but it also asks for one more of the product
  // than there is. Making it serves the order now, so it is named although the ingredient is
  // wanted too.
  OrderOnly(farm, {wanted, 300}, {product, farm.Count(product) + 1});
  EXPECT_TRUE(isNamed()) << "an order waits for it, too";
}

// Several orders ask for the same good, and the stock may be subtracted only once. The expected
// lists name what is missing together with its ingredients, the ingredient before what is made
// from it.
TEST(HintsTest, OrdersShareOneStock) {
  TaskFarm farm(12);
  farm.SetCount(kBread, 4);
  farm.SetCount(kWheat, 5);
  ws::UserOrderInfo first, second;
  const auto ask = [](ws::UserOrderInfo& order, ItemConf goods, OrderCommonState state) {
    *order.add_slots() = ws::OrderSlotInfo({.itemid = goods.id, .itemnum = goods.num, .state = int(state)});
  };
  // The two orders want 5 and 13 loaves, 18 together. Four are in stock, which leaves 14; if each
  // order subtracted the four for itself, the result would be 10.
  ask(first, {kBread, 5}, OrderCommonState::Idle);
  ask(second, {kBread, 13}, OrderCommonState::Idle);
  // These eggs are left out of the count because of their state: 99 of them are asked for and none
  // are in stock, yet the result names no eggs.
  ask(second, {kEgg, 99}, OrderCommonState::Product);

  // Fourteen loaves take 42 wheat, and a plot yields two.
  const int growing =
      2 * int(std::ranges::count_if(Soil::GetSoils(), [](Soil* plot) { return bool(plot->plant); }));
  EXPECT_THAT(NeededItems({&first, &second}).FindSourceData(),
              testing::ElementsAre(ItemConf{kWheat, 42 - 5 - growing}, ItemConf{kBread, 14}));

  // Takes the four loaves out of stock, so that the full need of four for the fish shows up in the
  // result.
  farm.SetCount(kBread, 0);
  ws::UserOrderInfo fish;
  ask(fish, {kFishMeat, 4}, OrderCommonState::Idle);
  EXPECT_THAT(NeededItems({&fish}).FindSourceData(), testing::Contains(ItemConf{kBread, 4}))
      << "two loaves bring two pieces";

  const int caught = BuildingInfo::GetProductIdList(kFishFarm).back();
  farm.SetCount(caught, 0);
  ws::UserOrderInfo whole;
  ask(whole, {caught, 1}, OrderCommonState::Idle);
  const NeededItems needed({&whole});
  // The fish is missing and is named once, without an ingredient. It stands among the fish farm's
  // products but needs itself, so going on from there would never end.
  EXPECT_THAT(needed.FindSourceData(), testing::ElementsAre(ItemConf{caught, 1}));
  EXPECT_THAT(needed.WaitingFor(caught), testing::IsEmpty()) << "the fish farm cuts fish up and makes none";
}

TEST(HintsTest, HungryAnimalsAreNamedBeforeOrdersWhateverTheirFeedStillTakes) {
  TaskFarm farm(3);  // who has no hens yet
  const int feed = ItemInfo::GetItemCostList(kMilk).front().id;
  farm.SetCount(kWheat, 50);
  OrderOnly(farm, {kWheat, 3});
  Harvest(farm, Soil::GetSoils());
  // Gives the title of the hint for a given stock of corn while no feed is left. The comparison
  // would also hold for a missing hint at -1, but then the title is empty and the check by the
  // caller fails.
  const auto named = [&](int corn) {
    farm.SetCount(feed, 0);
    farm.SetCount(kCorn, corn);
    farm.Tasks().CreateTaskByTypes({NewProduct});
    const int place = farm.PlaceOf(FeedCount);
    EXPECT_LT(place, farm.PlaceOf(ForPlaneFinish));
    return place < 0 ? "" : TaskTitles::GetTaskTitle(farm.Tasks().TaskConditionInfos[size_t(place)]).Str();
  };
  // With corn in stock the feed itself can be made and is named. Without it the corn has to come
  // first, and the title names that, while the hint stays one about hungry animals and keeps its
  // rank before the order.
  EXPECT_EQ(named(50), "Hungry animals: cow feed");
  EXPECT_EQ(named(0), "Hungry animals: corn");
  farm.SetCount(kCoinKey, ItemInfo::GetItemCostList(kCorn).front().num);  // for one plot, which isn't enough
  const auto follow = [&] {
    farm.Tasks().PerformTask(farm.Tasks().TaskConditionInfos.at(size_t(farm.PlaceOf(FeedCount))));
    farm.test.Play(1.5);
    EXPECT_TRUE(farm.ArrowIsOn("PlantPanel/seeds/1"));
  };
  follow();
  farm.DragOver("PlantPanel/seeds/1", Soil::GetSoils());
  // The basket goes over all plots, but the coins paid for a single seed. One plot of corn isn't
  // enough for the feed, so the hint must still ask for corn and lead to the same seed again.
  EXPECT_EQ(std::ranges::count_if(Soil::GetSoils(), [](Soil* plot) { return bool(plot->plant); }), 1);
  farm.SetCount(kCoinKey, 100);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  EXPECT_EQ(named(0), "Hungry animals: corn");
  follow();
}

TEST(HintsTest, GoodsSayHowManyAreWantedWhereverTheyAreChosen) {
  TaskFarm farm(12);
  farm.Tasks().TypeAcceptedTask.clear();  // the day's may ask for more wheat
  // Empties the fields, so that no growing wheat is subtracted from the number on the seed below.
  // The stock is set afterwards, since the harvest adds to it.
  Harvest(farm, Soil::GetSoils());
  farm.SetCount(kBread, 2);
  farm.SetCount(kWheat, 1);
  OrderOnly(farm, {kBread, 5});
  const auto uidOf = [](int unitId) { return Run::Get<BuildDataManager>().GetUnits(unitId).front()->uid; };

  AnimalDialog::ShowDialog(uidOf(kBakery));
  farm.test.Play(1);
  // Two in stock of the five that the order takes. The first number is coloured because it is too
  // low; a good for which nobody waits shows its stock alone, without a stroke.
  EXPECT_EQ(farm.person.Read("ProductDialog/products/0/productNum"), "<color=#D0370E>2</color>/5");
  EXPECT_THAT(farm.person.Read("ProductDialog/products/1/productNum"), testing::Not(testing::HasSubstr("/")))
      << "nobody waits for it";
  farm.Picture("wanted-recipes");
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  GameManager::StashModule().ShowStashPanel(StashType::Product);
  farm.test.Play(1);
  farm.Picture("wanted-stock");
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  PlantPanel::ShowFrame(*Soil::GetSoils().front());
  farm.test.Play(1);
  // Three loaves are missing and each takes three wheat, which makes nine. One is in stock, and
  // nothing grows since the harvest at the beginning.
  EXPECT_EQ(farm.person.Read("PlantPanel/seeds/0/stockText"), "<color=#D0370E>1</color>/9")
      << "for the three loaves that are missing";
  farm.Picture("wanted-seeds");
}

TEST(HintsTest, WorkshopsOfAKindAgreeOnWhatThereIsAndNeverShowMoreThanIsWanted) {
  constexpr int kCakeShop = 3705;
  TaskFarm farm(30);
  const auto shops = Run::Get<BuildDataManager>().GetUnits(kCakeShop);
  ASSERT_GE(shops.size(), 2u);
  const int cake = BuildingInfo::GetProductIdList(kCakeShop).front();
  farm.SetCount(cake, 2);
  OrderOnly(farm, {cake, 3});
  // Clears the output of every shop of this kind and puts one finished cake into the first. The
  // others have none, so that they could come to a different count if they looked only at their
  // own slots.
  for (const BuiltConstructionData* shop : shops) {
    ws::UserProductInfo made;
    GameManager::BuildTimeManager().GetProduct(shop->uid)->ToMessage(made);
    made.clear_productinfo();
    if (shop == shops.front())
      *made.add_productinfo() = ws::ProductInfo({.itemid = cake, .state = int(SlotStatus::Complete)});
    GameManager::BuildTimeManager().PushUserProductInfo(made);
  }
  // A set keeps equal texts once. Exactly one element at the end therefore means that all shops
  // show the same.
  std::set<std::string> counts;
  for (const BuiltConstructionData* shop : shops) {
    AnimalDialog::ShowDialog(shop->uid);
    farm.test.Play(1);
    counts.insert(farm.person.Read("ProductDialog/products/0/productNum"));
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    farm.test.Play(1);
  }
  // Two cakes in stock and one finished make three, which is what the order takes. Nothing is
  // missing any more, so a single digit is shown, without a stroke and the number that is wanted.
  EXPECT_THAT(counts, testing::ElementsAre(testing::MatchesRegex("[3-9]")));
}

TEST(HintsTest, AWarehouseIsToBeEnlargedWheneverThatCanBePaid) {
  TaskFarm farm(12);
  const std::vector<ItemConf> cost = GameManager::StashModule().GetUpgradeCost(StashType::Crop);
  for (const auto [id, count] : cost) farm.SetCount(id, 0);
  farm.SetCount(kWheat, 0);
  ASSERT_EQ(farm.PlaceOf(StoreLvUpTip), -1) << "there is room";
  // Fills the crop store up to its limit. Before this there was room and no hint, though the level
  // would have allowed an enlargement; now the hint is there even with none of the materials.
  farm.SetCount(kWheat, GameManager::StashModule().GetCurLevelMaxCapacity(StashType::Crop));
  ASSERT_GE(farm.PlaceOf(StoreLvUpTip), 0);
  // Refers to an entry of the live list. Its texts are read before the stock is changed again,
  // because the list may be made anew then.
  const TaskCondition& goal = farm.Tasks().TaskConditionInfos[size_t(farm.PlaceOf(StoreLvUpTip))];
  EXPECT_EQ(TaskTitles::GetTaskTitle(goal), "Larger barn: 0 % saved");
  EXPECT_EQ(TaskTitles::GetReason(goal), "Still missing: " + ListOf(cost).Str());
  for (const auto [id, count] : cost) farm.SetCount(id, count);
  farm.Go(StoreLvUpTip);
  EXPECT_TRUE(farm.ArrowIsOn("StashDialog/upgrade"));

  // The level of the store is itself kept as an item, so setting its count makes it the largest
  // there is. A full store then gives no hint, since nothing can be enlarged.
  farm.SetCount(GetStashKeyByStashType(StashType::Crop), StashModule::GetStageMaxLevel(StashType::Crop));
  EXPECT_EQ(farm.PlaceOf(StoreLvUpTip), -1);
}

TEST(HintsTest, WhoHasBuiltAllThereIsSavesForLandWhileSomeIsLeft) {
  TaskFarm farm(30);
  // Asks for the next plot at every call. The answer changes when land is taken away below, so a
  // cost kept from the beginning would belong to the wrong plot.
  const auto cost = [] { return MapLockModule::GetCostList(GameManager::MapLockModule().NextPlot()); };
  for (const auto [id, count] : cost()) farm.SetCount(id, count);
  EXPECT_EQ(farm.PlaceOf(MapExpandTip), -1) << "all of it is theirs";
  farm.OnServer([](server::Player& player) {
    server::PutBuilding(player, kFarmhouse);  // the last that there can be
    server::Island& island = player.Edit<server::Island>();
    const CellSet land = server::Land(island);
    // Takes back every plot on which nothing stands. What is free is worked out once before,
    // because the plots are being removed while the loop looks at them.
    std::erase_if(island.plots, [&](const auto& plot) {
      // One occupied cell is enough to keep the whole plot, otherwise a building would be left
      // standing on land that isn't the player's.
      bool isEmpty = true;
      for (const IVec3 cell : MapLockModule::PlotCells(plot.first)) isEmpty &= land.IsFree(cell);
      return isEmpty;
    });
  });
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  for (const auto [id, count] : cost()) farm.SetCount(id, count / 2);
  const int goal = farm.PlaceOf(MapExpandTip);
  // While it can't be paid the goal is in the list, but not first. As soon as coins and people are
  // enough it moves to place 0, as checked at the end.
  ASSERT_GT(goal, 0);
  EXPECT_THAT(TaskTitles::GetTaskTitle(farm.Tasks().TaskConditionInfos[size_t(goal)]).Str(),
              testing::MatchesRegex("More land: [5-9][0-9] % saved"));
  farm.SetCount(kPopulationKey, 0);
  EXPECT_THAT(
      TaskTitles::GetReason(farm.Tasks().TaskConditionInfos[size_t(farm.PlaceOf(MapExpandTip))]).Str(),
      testing::MatchesRegex("Still missing: coins .*, people ×[0-9]+"));
  farm.SetCount(kPopulationKey, 200);
  for (const auto [id, count] : cost()) farm.SetCount(id, count);
  EXPECT_EQ(farm.PlaceOf(MapExpandTip), 0);
  farm.Go(MapExpandTip);
}

// Of a beginner, of players to whom all has happened at once, and of one who owns all there is.
class EveryHintTest : public testing::TestWithParam<int> {
 protected:
  // The buildings that a task speaks of by their own name or by that of their goods; none for any other.
  static std::vector<int> Named(const TaskCondition& task) {
    // A hint to open an area carries the id of the area, not that of a building. It is translated
    // first, since the questions below can only be asked about buildings and goods.
    const int id =
        TypeOf(task) == AreaUnlock ? TaskSources::GetBuildIdByAreaId(task.condneedid()) : task.condneedid();
    // "Candy shop: 12 more people" live in homes.
    if (const int people = TypeOf(task) == NewBuild ? PeopleGoal::LackingFor(id) : 0;
        people > 0 && !PeopleGoal::HomesFor(people).empty())
      return {kFarmhouse, kCottage, kTownhouse};
    if (TaskTitles::LacksCoins(task)) return {kFreightStation};  // orders bring them
    if (TypeOfItem(id) == ItemType::Build) return {id};
    return TypeOfItem(id) == ItemType::Product ? Run::Get<ItemSources>().GetItemSourceIds(id)
                                               : std::vector<int>();
  }
  // Such a building is in the middle of the view, or pointed at in the build store.
  static bool IsLedTo(const TaskFarm& farm, int unitId) {
    if (farm.ArrowIsOn("BuildStoreDialog/rows/" + BuildingInfo::GetBuildNameById(unitId))) return true;
    std::vector<const Object*> places;
    // Every building of the kind counts, as the hint may lead to any of them. Of can also give
    // nothing, which the search below skips.
    for (const BuiltConstructionData* unit : Run::Get<BuildDataManager>().GetUnits(unitId))
      places.push_back(TaskTargets::Of(unit->uid));
    // The building may still be a ruin that waits to be repaired. It isn't among the units of the
    // island then, but its area shows where it stands.
    if (const AreaSelectable* area = GameManager::AreaModule().GetAreaBuVantorId(unitId))
      places.push_back(area->object);
    // In units of the world, measured from the centre of the view. The camera needn't be exactly
    // on the building, since windows take up some of the screen.
    constexpr float kNear = 6;
    const Vec3 middle = Run::Get<TheCamera>().ViewCenter();
    return std::ranges::any_of(places, [&](const Object* place) {
      return place && glm::distance(place->Position(), middle) < kNear;
    });
  }
};

TEST_P(EveryHintTest, LeadsToWhatItNames) {
  TaskFarm farm(GetParam());
  if (GetParam() > 0) server::BringSurprises(farm.ServerPlayer());
  // Pays for the next plot in advance, so that the hint about more land is ready to be followed as
  // well.
  for (const auto [id, count] : MapLockModule::GetCostList(GameManager::MapLockModule().NextPlot()))
    farm.SetCount(id, count);
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  farm.test.Play(3);
  const UIModule& ui = GameManager::UIModule();
  const auto follow = [&](const std::vector<TaskCondition>& hints) {
    for (const TaskCondition& hint : hints) {
      GameManager::UIModule().CloseAllUIDialogAndFrame();
      // The fishing button is closed separately. If it stayed from the hint before, it could get
      // in the way of the next one.
      GoFishPanel::CloseGoFishedButton();
      // Every hint starts from the same corner of the first plot, with all windows closed. So
      // whatever is open or in view afterwards has come from this hint and not from the one
      // before.
      farm.LookAt(GridUtil::GetCellPositionFromGridCellIndex(MapLockModule::kStart.min));
      const Vec3 corner = Run::Get<TheCamera>().ViewCenter();
      farm.Tasks().PerformTask(hint);
      farm.test.Play(1.5);
      // Each hint has to do something that can be seen: open a window or a panel, or move the
      // camera away from the corner.
      EXPECT_TRUE(ui.HasDialogOpen() || ui.HasFrameOpen() || Run::Get<TheCamera>().ViewCenter() != corner)
          << TaskTitles::GetTaskTitle(hint);
      const std::vector<int> named = Named(hint);
      EXPECT_TRUE(named.empty() || std::ranges::any_of(named, std::bind_front(IsLedTo, std::cref(farm))))
          << TaskTitles::GetTaskTitle(hint);
    }
  };
  // A copy, because following a hint may change the list while the loop goes through it. The
  // accepted tasks are added, so that those are followed as well.
  std::vector<TaskCondition> hints = farm.Tasks().TaskConditionInfos;
  EXPECT_FALSE(hints.empty());
  for (const auto& [id, task] : farm.Tasks().TypeAcceptedTask) hints.push_back(ConditionOf(task));
  follow(hints);

  // Who lacks coins and people for what they save for.
  farm.SetCount(kCoinKey, 0);
  // Three quarters of the people are left, so that some buildings lack people. Only hints of that
  // kind are kept for the second round; the others were followed in the first.
  farm.SetCount(kPopulationKey, farm.Count(kPopulationKey) * 3 / 4);
  farm.Tasks().CreateTaskByTypes({NewBuild});
  hints = farm.Tasks().TaskConditionInfos;
  std::erase_if(hints, [](const TaskCondition& hint) {
    return TypeOf(hint) != NewBuild || PeopleGoal::LackingFor(hint.condneedid()) == 0;
  });
  follow(hints);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, EveryHintTest, testing::Values(0, 5, 12, 20, kLastLevel));

TEST(HintsTest, OnlyKindsThatTheServerAllowsAreMadeAndARemovedOneStaysAway) {
  TaskFarm farm(0);
  ws::PushNewTaskInfo allowed;
  // The message has no kinds in it, so from now on no hint may be made. The ripe wheat, which
  // otherwise is a beginner's first hint, disappears with the next look.
  farm.Tasks().GetPushNewTaskInfo(allowed);
  farm.Tasks().CreateTaskByTypes({NewProductComplete});
  EXPECT_EQ(farm.PlaceOf(NewProductComplete), -1);

  // NewBuild was made before the message and is still in the list. Once it is removed, asking for
  // it again must not bring it back.
  ASSERT_GE(farm.PlaceOf(NewBuild), 0);
  farm.Tasks().RemoveTask(NewBuild);
  farm.Tasks().CreateTaskByTypes({NewBuild});
  EXPECT_EQ(farm.PlaceOf(NewBuild), -1);
}

TEST(HintsTest, WhatTakesEveningsToSaveForStaysInSight) {
  TaskFarm farm(30);
  constexpr int kSaved = 1200;
  farm.SetCount(kCoinKey, kSaved);
  ASSERT_GE(farm.PlaceOf(NewBuild), 0);
  const TaskCondition goal = farm.Tasks().TaskConditionInfos.at(size_t(farm.PlaceOf(NewBuild)));
  // The price is more than what thirty minutes of play earn at this level. So the goal is really
  // far off, and it still has to come before the wheat that an order wants.
  EXPECT_GT(goal.condneednum(), 30 * EarnedAMinute(30));
  EXPECT_FALSE(BuildDataManager::IsGarnishId(goal.condneedid())) << "workshops come before decorations";
  farm.SetCount(kWheat, 0);
  OrderOnly(farm, {kWheat, 30});
  ASSERT_GE(farm.PlaceOf(OnlyPlant), 0);
  EXPECT_LT(farm.PlaceOf(NewBuild), farm.PlaceOf(OnlyPlant));
  EXPECT_THAT(TaskTitles::GetTaskTitle(goal).Str(), testing::EndsWith(" coins"));
  EXPECT_THAT(TaskTitles::GetReason(goal).Str(),
              testing::HasSubstr(fmt::format("1.2K/{} coins", ItemInfo::GetItemCount(goal.condneednum()))));
  farm.Tap("levelButton");  // rows change while a window hides them
  GameManager::UIModule().CloseAllDialogs();
  farm.test.Play(1.5);
  farm.Picture("saving");
  std::vector<std::string> shown;
  for (const auto& row : TaskButton::Instance()->rows) shown.push_back(row->taskText->text);
  EXPECT_THAT(shown, testing::Contains(TaskTitles::GetTaskTitle(goal).Str()));
  // Beyond it there is what makes the island more beautiful.
  const TaskCondition dream = farm.Tasks().TaskConditionInfos.at(size_t(farm.PlaceOf(NewBuild)) + 1);
  EXPECT_EQ(TaskTitles::GetTaskTitle(dream).Str(), "Pottery: 1.2K/19K coins");
  // A copy is turned into a fish farm whose price is fully saved. The player is at level 30 and it
  // opens at 31, so the title has to name the level instead of the coins.
  TaskCondition paid = dream;
  paid.set_condneedid(kFishFarm);
  paid.set_condprogress(paid.condneednum());
  EXPECT_EQ(TaskTitles::GetTaskTitle(paid).Str(), "Fish farm at level 31") << "coins don't open it";

  // The building can't be paid yet, so opening the store would lead nowhere. The hint goes to the
  // orders instead, and a tip says what the coins are for.
  farm.Go(NewBuild);
  EXPECT_TRUE(farm.person.Sees("PlaneDialog"));
  EXPECT_THAT(farm.person.Read("TipManager/textDescrip"),
              testing::StartsWith("Orders bring the coins for a "));
}

TEST(HintsTest, NobodySavesForADecorationThatTheyCanRepair) {
  constexpr int kGazebo = 52805;
  TaskFarm farm(12);
  // The gazebo already stands on the island as something to be repaired. It would be a decoration
  // to save for, so this makes sure that there is something to leave out.
  ASSERT_TRUE(GameManager::AreaModule().GetAreaBuVantorId(kGazebo));
  EXPECT_GE(farm.PlaceOf(NewBuild), 0);
  for (const TaskCondition& hint : farm.Tasks().TaskConditionInfos) EXPECT_NE(hint.condneedid(), kGazebo);
}

TEST(HintsTest, APriceTellsHowFarItPutsOffWhatThePlayerSavesFor) {
  TaskFarm farm(30);
  farm.SetCount(kCoinKey, 4000);
  // The title of the first goal for which coins are missing, or an empty text. It holds both name
  // and numbers, so every change in the savings shows in it.
  const auto saved = [&] {
    const auto goal = std::ranges::find_if(farm.Tasks().TaskConditionInfos, TaskTitles::LacksCoins);
    return goal == farm.Tasks().TaskConditionInfos.end() ? "" : TaskTitles::GetTaskTitle(*goal).Str();
  };
  const std::string before = saved();
  BuildStoreDialog::ShowDialog(BuildingType::Tenement);
  farm.test.Play(1);
  farm.Tap(fmt::format("rows/{}/back", BuildingInfo::GetBuildNameById(kFarmhouse)), 1.5);
  farm.Picture("puts-off");
  // The text is read before the purchase is confirmed, because it foretells what will be left.
  // After the purchase it has to match the title of the goal word for word.
  const std::string told = farm.person.Read("BuildEdit/savingsText");
  farm.Tap("BuildEdit/confirmButton", 3);
  EXPECT_NE(saved(), before);
  EXPECT_EQ(told, "Left for " + saved());
  const TaskCondition goal = *std::ranges::find_if(farm.Tasks().TaskConditionInfos, TaskTitles::LacksCoins);
  // Sets the coins without having the hints made again. The progress kept in the hint is out of
  // date now, so the share of 0 can only come from the stock itself.
  GameManager::PlayerData().SetItem(kCoinKey, 0);
  EXPECT_EQ(TaskTitles::PercentSaved(goal), 0) << "at once: the hints follow later";
}

TEST(HintsTest, TheFirstEveningHasWorkshopsToSaveFor) {
  struct Case {
    int level, unitId;
    std::string title;
  };
  // In each case the building is taken from the island and 100 coins are set, so that the titles
  // are known exactly. Saving then starts at these 100, far from every one of the prices.
  for (const auto& [level, unitId, title] :
       {Case{5, 1705, "Dairy: 100/700 coins"}, Case{7, 1805, "Sugar mill: 100/600 coins"},
        Case{10, 1905, "Snack bar: 100/1.9K coins"}}) {
    TaskFarm farm(level);
    farm.OnServer([unitId](server::Player& player) {
      std::erase_if(player.Edit<server::Island>().buildings,
                    [unit = unitId](const auto& entry) { return entry.second.unit == unit; });
    });
    farm.SetCount(kCoinKey, 100);
    farm.test.game.ReShowSplash();
    ASSERT_TRUE(farm.test.PlayToHome());
    farm.Tasks().CreateTaskByTypes({NewBuild});
    const auto& hints = farm.Tasks().TaskConditionInfos;
    const auto goal = std::ranges::find_if(hints, TaskTitles::IsSavedFor);
    ASSERT_NE(goal, hints.end()) << title;
    EXPECT_EQ(TaskTitles::GetTaskTitle(*goal).Str(), title);
    farm.OpenTab("growthTaskToggle");
    farm.Picture("saving-" + std::to_string(level));
  }
}

TEST(HintsTest, ABeginnerReadsFirstWhatTheyCanPayAndOfTheRestAllThatItTakes) {
  constexpr int kDairy = 1705;
  TaskFarm farm(3);
  farm.OnServer([](server::Player& player) {
    // Erasing an id from this set succeeds once, so the first building of each kind is removed and
    // the others stay. Without that, a player with several farmhouses would lose all of them.
    std::set<int> gone{kDairy, kFeedMill, kFarmhouse};  // one of each
    std::erase_if(player.Edit<server::Island>().buildings,
                  [&](const auto& entry) { return gone.erase(entry.second.unit) > 0; });
  });
  farm.SetCount(kCoinKey, 80);
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  // The coins stay at 80 and only the people change. With 5 the mill has too few and the title
  // asks for a home first; with 10 it can be built. The dairy costs 700 coins and needs homes too,
  // so its title names both.
  const auto titles = [&](int people) {
    farm.SetCount(kPopulationKey, people);
    farm.Tasks().CreateTaskByTypes({NewBuild});
    std::vector<std::string> all;
    for (const TaskCondition& hint : farm.Tasks().TaskConditionInfos)
      if (TypeOf(hint) == NewBuild) all.push_back(TaskTitles::GetTaskTitle(hint).Str());
    return all;
  };
  const std::string dairy = "Dairy: 700 coins + homes";
  EXPECT_THAT(titles(5), testing::ElementsAre("Feed mill: build a farmhouse", dairy));
  EXPECT_THAT(titles(10), testing::ElementsAre("Build a feed mill for cow feed", dairy));
  farm.Picture("first-goals");
}

TEST(HintsTest, WhoeverLeavesReadsTheGoalThatTheyHaveSeenWhilePlaying) {
  constexpr int kDairy = 1705;
  TaskFarm farm(5);
  farm.OnServer([](server::Player& player) {
    std::erase_if(player.Edit<server::Island>().buildings,
                  [](const auto& entry) { return entry.second.unit == kDairy; });
  });
  farm.SetCount(kCoinKey, 100);
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  farm.test.Play(1.5);
  // Keeps the picture of each visible row under its words. The dialog on leaving must show one of
  // these titles, and with the very same picture.
  std::map<std::string, std::string> pictured;  // by their words
  for (const auto& row : TaskButton::Instance()->rows)
    if (row->picture->object->Active()) pictured[row->taskText->text.Str()] = row->picture->sprite;
  farm.Picture("goal-seen");
  farm.person.PressBack();
  farm.test.Play(1);
  farm.Picture("goal-farewell");
  const std::string named = farm.person.Read("QuitGameDialog/goalText");
  ASSERT_TRUE(pictured.contains(named)) << named;
  EXPECT_EQ(farm.person.Find("QuitGameDialog/goalPicture")->Get<Image>()->sprite, pictured[named]);
}

TEST(HintsTest, ANewWorkshopToSaveForIsNamedBeforeASecondOneAndBeforeDecorations) {
  constexpr int kCakeShop = 3705, kCandyShop = 3905;
  TaskFarm farm(30);
  farm.OnServer([](server::Player& player) {
    auto& buildings = player.Edit<server::Island>().buildings;
    std::erase_if(buildings, [](const auto& entry) {
      return entry.second.unit == kCandyShop || entry.second.unit == kFeedMill;
    });
    // The one that is left has nothing to do.
    buildings.erase(
        std::ranges::find_if(buildings, [](const auto& entry) { return entry.second.unit == kCakeShop; }));
  });
  farm.SetCount(kCoinKey, 11'700);
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  const auto titles = [&] {
    farm.Tasks().CreateTaskByTypes({NewBuild});
    std::vector<std::string> all;
    for (const TaskCondition& hint : farm.Tasks().TaskConditionInfos)
      if (TypeOf(hint) == NewBuild) all.push_back(TaskTitles::GetTaskTitle(hint).Str());
    return all;
  };
  // The candy shop is missing entirely, so it makes new goods and is saved for first. Then comes
  // the decoration. The feed mill could be paid, and the cake shop that was removed isn't named,
  // since the other one has nothing to do.
  EXPECT_THAT(titles(), testing::ElementsAre("Candy shop: 11.7K/14.4K coins", "Pottery: 11.7K/19K coins",
                                             testing::HasSubstr("feed mill")));
  farm.OpenTab("growthTaskToggle");
  farm.Picture("reasons");
  GameManager::UIModule().CloseAllDialogs();
  // The goal stays until it is built.
  farm.SetCount(kCoinKey, 14'700);
  EXPECT_THAT(titles(), testing::Contains("Build the candy shop now"));
  farm.SetCount(kPopulationKey, 20);
  // The coins are enough now, but 20 people are too few. The number in the title is the one
  // PeopleGoal works out, so that the title and the search for homes agree.
  const std::string lacking = fmt::format("Candy shop: {} more people", PeopleGoal::LackingFor(kCandyShop));
  EXPECT_THAT(titles(), testing::Contains(lacking));
  farm.SetCount(kCoinKey, 10);
  // Called to have the hints made again with ten coins. The building that is missing first is a
  // home now, so the tip speaks of a farmhouse and not of the candy shop.
  titles();
  farm.Go(NewBuild);
  EXPECT_EQ(farm.person.Read("TipManager/textDescrip"), "Orders bring the coins for a farmhouse.");
  GameManager::UIModule().CloseAllDialogs();

  // Some are about to come.
  auto& units = Run::Get<BuildDataManager>().builtConstructions;
  const auto home = std::ranges::find(units, kTownhouse, [](const auto& unit) { return unit.second.unitId; });
  home->second.buildState = BuildState::InBuilding;
  // In 3000 seconds, which are 50 minutes. The reason has to name these people too, so that nobody
  // buys another home while one is being built.
  home->second.finishTime = DateUtil::NewDate() + 3000;
  TaskCondition shop = farm.Tasks().TaskConditionInfos.at(size_t(farm.PlaceOf(NewBuild)));
  shop.set_condneedid(kCandyShop);
  shop.set_condprogress(0);
  EXPECT_THAT(TaskTitles::GetReason(shop).Str(), testing::HasSubstr("Town house brings 15 in 50m"));
}

TEST(HintsTest, TheFirstWorkersStationAndTheNextWorkerAreGoalsForTheDaysToCome) {
  constexpr int kBrock = 1030110, kFeedingCenter = 310505, kBella = 1020110, kWindStation = 310305;
  TaskFarm farm(6);
  farm.OnServer([](server::Player& player) {
    std::erase_if(player.Edit<server::Island>().buildings, [](const auto& entry) {
      return entry.second.unit == kFeedingCenter || entry.second.unit == kWindStation;
    });
    player.Edit<server::Workers>().hired.clear();
    server::Promote(player, kBella);  // who is yet to learn what the wind station is for
    // Promoting twice raises this worker by two steps, the other one by a single step. Only the
    // station of the one who can already use it may become a goal.
    for (int level = 0; level < 2; ++level) server::Promote(player, kBrock);
  });
  farm.SetCount(kCoinKey, 300);
  farm.SetCount(kNpcCardKey, 1);
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  farm.test.Play(2);
  std::vector<std::string> first;
  for (const TaskCondition& hint : GrowthTaskPanel::Hints() | std::views::take(3))
    first.push_back(TaskTitles::GetTaskTitle(hint));
  EXPECT_THAT(first, testing::ElementsAre("Feeding center: 300/600 coins", "Cards for the next worker: 1/30",
                                          testing::_));
  // One card of thirty is 3.3 percent, rounded down to 3. Measured in coins it would be quite
  // another share, as 300 are in stock.
  EXPECT_EQ(TaskTitles::PercentSaved(GrowthTaskPanel::Hints()[1]), 3) << "of the cards, not of coins";
  farm.OpenTab("growthTaskToggle");
  farm.Picture("next-worker");
}

TEST(HintsTest, WhatIsSavedForStaysThoughDearerThingsOpenUnlessTheyMakeNewGoods) {
  TaskFarm farm(30);
  farm.SetCount(kCoinKey, 500);
  const auto goals = [&] {
    farm.Tasks().CreateTaskByTypes({NewBuild});
    std::vector<std::string> names;
    for (const TaskCondition& hint : farm.Tasks().TaskConditionInfos)
      if (TaskTitles::IsSavedFor(hint)) names.push_back(TaskTitles::GetNeedIdName(hint.condneedid()));
    return names;
  };
  const std::vector<std::string> before = goals();
  // There have to be two goals, since the check at the end expects the first to change and the
  // second to stay.
  ASSERT_EQ(before.size(), 2u);
  farm.OnServer([](server::Player& player) {
    // The list starts with level 1 at index 0, so index 32 is level 33. Only the difference to the
    // experience already gathered is given, so that the player arrives at exactly that level.
    const int needed = LevelInfo::GetLevelDataList()[32].exp;
    server::GiveItems(player, {{kExpKey, needed - server::CountItem(player, kExpKey)}});
  });
  farm.test.Play(3);
  ASSERT_EQ(GameManager::PlayerData().Level(), 33);
  // The otter pool makes new goods and may take the first place. The clock tower opens as well but
  // only costs more, which is no reason to give up the second goal.
  EXPECT_THAT(goals(), testing::ElementsAre("Otter pool", before.back())) << "the clock tower is dearer";
}

TEST(HintsTest, WhatSeveralWorkshopsWaitForIsNamedThoughOrdersCanBeSent) {
  constexpr int kCandyShop = 3905;
  TaskFarm farm(30);
  // Ends all that is in work, apart from the fields. Together with fifty of every ingredient this
  // gives an island on which no workshop waits for anything, as the check of HoldingUp confirms.
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions)
    if (unit.unitId != kPlowland && GameManager::BuildTimeManager().GetProduct(uid))
      GameManager::BuildTimeManager().LocalProductionFinish(uid);
  std::set<int> ingredients;
  for (const BuildingConfData& kind : BuildingInfo::GetAllBuildConf())
    for (const int product : kind.productIdList)
      for (const ItemConf& cost : ItemInfo::GetItemCostList(product)) ingredients.insert(cost.id);
  for (const int item : ingredients)
    if (item != kCoinKey) farm.SetCount(item, 50);
  OrderOnly(farm, {kWheat, 3});
  ASSERT_GE(farm.PlaceOf(ForPlaneFinish), 0);
  EXPECT_THAT(NeededItems().HoldingUp(), testing::IsEmpty());

  const std::vector<int>& candy = BuildingInfo::GetProductIdList(kCandyShop);
  const int sugar = ItemInfo::GetItemCostList(candy.front()).front().id;
  // Removes the first ingredient of every sweet. Sugar is among them, and others need it too, so
  // at least two buildings now wait for it.
  for (const int product : candy) farm.SetCount(ItemInfo::GetItemCostList(product).front().id, 0);
  farm.SetCount(candy.front(), 0);
  ASSERT_GE(NeededItems().HoldingUp()[sugar], 2) << "the candy shop and those that cook jam";
  ASSERT_GE(farm.PlaceOf(OnlyProduct), 0);
  EXPECT_LT(farm.PlaceOf(OnlyProduct), farm.PlaceOf(ForPlaneFinish));
  const TaskCondition hint = farm.Tasks().TaskConditionInfos.at(size_t(farm.PlaceOf(OnlyProduct)));
  EXPECT_THAT(TaskTitles::GetTaskTitle(hint).Str(), testing::EndsWith("buildings wait for cane sugar"));
  farm.Picture("held-up");

  // Remembered work usually gives way when an order needs its ingredients, as tested above. Here
  // the order takes them too, but the sugar holds up several buildings and is named all the same.
  BegunWork::Remember(sugar);
  OrderOnly(farm, {ItemInfo::GetItemCostList(sugar).front().id, 50});
  EXPECT_GE(farm.PlaceOf(OnlyProduct), 0) << "also when it takes what an order waits for";

  OrderOnly(farm, {sugar, 9});
  // A goal of nine is handed in and an order for nine sugar exists. CreateProductTask changes the
  // goals in place, and it must not lower this one while the order still takes that many.
  NeededItems::Goals goals{{sugar, {9}}};
  NeededItems(GameManager::OrderManager().GetOrderList(OrderType::Plane)).CreateProductTask(goals);
  EXPECT_EQ(goals.at(sugar).count, 9) << "the order still takes as many";
}

TEST(HintsTest, AHomeIsToBeBuiltForWhatWaitsForPeople) {
  TaskFarm farm(30);
  const TaskCondition home = Hint(NewBuild, kFarmhouse);
  // The title is worked out anew at each call from the buildings and people there are, so the same
  // hint for a farmhouse can speak of the loom first and of the fish farm later.
  const auto title = [&] { return TaskTitles::GetTaskTitle(home).Str(); };
  EXPECT_EQ(title(), "Loom: build a farmhouse") << "there are enough for all that can be built now";
  farm.OnServer([](server::Player& player) {
    std::set<int> gone{kFishFarm, kCottage, kTownhouse};  // one of each
    std::erase_if(player.Edit<server::Island>().buildings,
                  [&](const auto& entry) { return gone.erase(entry.second.unit) > 0; });
  });
  farm.SetCount(kPopulationKey, 280);
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  EXPECT_EQ(title(), "Fish farm: build a farmhouse");
  // Those that cost the least together: no small one leads on to a third.
  EXPECT_THAT(PeopleGoal::HomesFor(18), testing::ElementsAre(kFarmhouse, kTownhouse));
  // One hint is enough for it, however many kinds of homes there are.
  farm.SetCount(kCoinKey, 30'000);
  farm.Tasks().CreateTaskByTypes({NewBuild});
  // All homes would help the fish farm, so each could give a hint with the same beginning. Only
  // one of them may be in the list.
  EXPECT_EQ(std::ranges::count_if(farm.Tasks().TaskConditionInfos,
                                  [](const TaskCondition& hint) {
                                    return TaskTitles::GetTaskTitle(hint).Str().starts_with("Fish farm");
                                  }),
            1);
  EXPECT_LE(std::ranges::count(farm.Tasks().TaskConditionInfos, NewBuild, TypeOf), 2)
      << "it and the dream: no decoration takes its place";
}

// People move in when it is opened: until then nobody knows what they are enough for.
TEST(HintsTest, AFinishedHomeIsOpenedBeforeTheNextIsBuilt) {
  TaskFarm farm(30);
  const auto namesAHome = [&] {
    return std::ranges::any_of(farm.Tasks().TaskConditionInfos, [](const TaskCondition& hint) {
      // The types of buildings up to Community are the homes. A hint for any of them counts, not
      // only for the farmhouse.
      return TypeOf(hint) == NewBuild &&
             BuildDataManager::GetBuildTypeByUnitId(hint.condneedid()) <= BuildingType::Community;
    });
  };
  const auto returnTo = [&](BuildState state, int home = kFarmhouse) {
    farm.OnServer([=](server::Player& player) {
      auto& buildings = player.Edit<server::Island>().buildings;
      const auto isHouse = [home](const auto& entry) { return entry.second.unit == home; };
      // For BuildComplete one home is removed first and the next is marked as opened, so each such
      // call leaves the island one home short. For any other state nothing is removed and one home
      // just changes its state.
      if (state == BuildState::BuildComplete) buildings.erase(std::ranges::find_if(buildings, isHouse));
      std::ranges::find_if(buildings, isHouse)->second.state = state;
    });
    farm.test.game.ReShowSplash();
    ASSERT_TRUE(farm.test.PlayToHome());
    farm.test.Play(2);
  };
  returnTo(BuildState::BuildComplete);
  EXPECT_TRUE(namesAHome());
  returnTo(BuildState::BuildFinish);
  EXPECT_GE(farm.PlaceOf(NewBuildComplete), 0);
  EXPECT_FALSE(namesAHome());

  // One that waits for its materials holds up no other.
  for (const auto [id, count] : BuildingInfo::GetBuildCostAfterById(kTownhouse, 1)) farm.SetCount(id, 0);
  returnTo(BuildState::BuildComplete);
  // The town house is finished but its materials are missing, so it can't be opened and gives no
  // hint. A home is still asked for then, since waiting for this one could take long.
  returnTo(BuildState::BuildFinish, kTownhouse);
  EXPECT_EQ(farm.PlaceOf(NewBuildComplete), -1);
  EXPECT_TRUE(namesAHome());
}

TEST(HintsTest, AHomeThatIsBeingBuiltIsNotAskedForAndIsNamedOnceItCanBeOpened) {
  TaskFarm farm(0);
  const auto build = [&](int unitId) {
    Run::Get<BuildManager>().StartBuilding(unitId, BuildUseType::Normal);
    farm.test.Play(1.5);
    farm.Tap("BuildEdit/confirmButton");
  };
  const auto askedFor = [&] {
    std::vector<int> units;
    for (const TaskCondition& hint : farm.Tasks().TaskConditionInfos)
      if (TypeOf(hint) == NewBuild) units.push_back(hint.condneedid());
    return units;
  };
  build(kFarmhouse);
  EXPECT_THAT(askedFor(), testing::Not(testing::Contains(kFarmhouse)));
  // The building time runs at normal speed, so the test waits up to 60 seconds until the hint
  // about the finished home appears.
  ASSERT_TRUE(farm.test.PlayUntil([&] { return farm.PlaceOf(NewBuildComplete) >= 0; }, 60));
  const auto place = size_t(farm.PlaceOf(NewBuildComplete));
  EXPECT_EQ(TaskTitles::GetTaskTitle(farm.Tasks().TaskConditionInfos[place]), "Open the finished farmhouse");
}

TEST(HintsTest, AFinishedBuildingIsNamedUntilItIsOpenedWhateverIsFinishedMeanwhile) {
  TaskFarm farm(12);
  std::vector<BuiltConstructionData*> homes;
  for (auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions)
    if (unit.unitId == kFarmhouse) homes.push_back(&unit);
  ASSERT_GT(homes.size(), 1u);
  const auto named = [&] {
    farm.Tasks().CreateTaskByTypes({NewBuildComplete});
    const int place = farm.PlaceOf(NewBuildComplete);
    return place < 0 ? 0 : farm.Tasks().TaskConditionInfos[size_t(place)].uniqueunitid();
  };
  // The older one is finished later.
  for (BuiltConstructionData* home : {homes.back(), homes.front()}) {
    home->buildState = BuildState::BuildFinish;
    EXPECT_EQ(named(), homes.back()->uid);
  }
  // Now it has been opened, so the hint passes on to the one that was finished later.
  homes.back()->buildState = BuildState::BuildComplete;
  EXPECT_EQ(named(), homes.front()->uid);
}

// Its people come when it is opened: nobody is to buy another one meanwhile.
TEST(HintsTest, AFinishedHomeTakesTheRowOfWhatCostsSomethingAndOfNothingElse) {
  TaskFarm farm(5);
  std::vector<TaskCondition>& hints = farm.Tasks().TaskConditionInfos;
  const auto rows = [] {
    Publish(UpDataTaskButtonInfo());
    std::vector<std::string> all;
    for (const auto& row : TaskButton::Instance()->rows) all.push_back(row->taskText->text.Str());
    return all;
  };
  hints.clear();
  // Called to publish the empty list, so that the rows don't hold on to earlier hints. The lines
  // it returns aren't needed.
  rows();
  const TaskCondition wheat = Hint(NewProductComplete, kWheat), bread = Hint(NewProductComplete, kBread),
                      fish = Hint(FishCatch, 0), goal = Hint(NewBuild, kFeedMill, 900),
                      home = Hint(NewBuildComplete, kFarmhouse);
  hints = {wheat, bread, goal};
  std::vector<std::string> expected = rows();
  // The finished home and the fishing are both new and stand in front. Only the goal in the third
  // row gives way, as it costs something, and it goes to the home. Wheat and bread stay, and the
  // fishing has to wait.
  hints = {home, fish, wheat, bread, goal};
  expected[2] = TaskTitles::GetTaskTitle(home);
  EXPECT_EQ(rows(), expected);

  hints = {wheat, bread, fish};
  expected = rows();
  hints.push_back(home);
  EXPECT_EQ(rows(), expected) << "somebody may be about to tap any of them";
}

TEST(HintsTest, WhatIsFinishedComesBeforeWhatIsNew) {
  TaskFarm farm(0);
  ASSERT_GE(farm.PlaceOf(NewBuild), 0);
  // Put at the end of the list. The call with no types makes nothing new, but it sorts the hints,
  // so the finished building must come before the new one afterwards.
  farm.Tasks().TaskConditionInfos.push_back(Hint(NewBuildComplete, 0));
  farm.Tasks().CreateTaskByTypes({});
  EXPECT_LT(farm.PlaceOf(NewBuildComplete), farm.PlaceOf(NewBuild));
}

// Whoever taps "Repair: Farmhouse" mustn't be led to the wheat that has taken its row.
TEST(HintsTest, AHintThatReadsTheSameStaysInItsRowWhateverHasMadeIt) {
  TaskFarm farm(0);
  farm.OnServer([](server::Player& player) {
    player.Edit<server::Island>().areas.clear();
    server::GiveItems(player, {{kExpKey, LevelInfo::GetLevelDataList()[1].exp}});
  });
  farm.test.game.ReShowSplash();
  ASSERT_TRUE(farm.test.PlayToHome());
  farm.test.Play(2);
  // Gives the index of the row with this title, or the number of rows if there is none, which is
  // why the result is compared with kHintRows.
  const auto row = [](const std::string& title) {
    const auto& rows = TaskButton::Instance()->rows;
    return std::ranges::find(rows, title, [](const auto& one) { return one->taskText->text.Str(); }) -
           rows.begin();
  };
  ASSERT_GE(farm.PlaceOf(AreaUnlock), 0);
  std::vector<TaskCondition>& hints = farm.Tasks().TaskConditionInfos;
  const auto opens = hints.begin() + farm.PlaceOf(AreaUnlock);
  // Both texts are copied before the hint is erased, as the iterator can't be used after that.
  const std::string title = TaskTitles::GetTaskTitle(*opens), reason = TaskTitles::GetReason(*opens);
  EXPECT_THAT(reason, testing::HasSubstr("Bread"));
  const ptrdiff_t before = row(title);
  ASSERT_LT(before, ptrdiff_t(kHintRows));
  const int building = TaskSources::GetBuildIdByAreaId(opens->condneedid());
  hints.erase(opens);
  // A hint of another type for the same building, put at the end of the list. To the player it
  // reads the same, in title and reason, so it must be found in the same row as before.
  hints.push_back(ws::TaskConditionInfo(
      {.condtype = int(NewBuild), .condneedid = building, .condneednum = 1, .unitid = building}));
  ASSERT_EQ(TaskTitles::GetTaskTitle(hints.back()).Str(), title);
  EXPECT_EQ(TaskTitles::GetReason(hints.back()).Str(), reason);
  Publish(UpDataTaskButtonInfo());
  farm.test.Frame();
  EXPECT_EQ(row(title), before);
}

// The critic notices a missing text or picture, and every error.
TEST(HintsTest, EveryTypeCanBeReadAndFollowed) {
  TaskFarm farm(12);
  for (int type = 0; type <= int(TaskType::NewPlace); ++type) {
    SCOPED_TRACE(type);
    // Wheat serves as target for every type but one: AreaUnlock needs the id of an area, for which
    // an item would have no meaning.
    TaskCondition condition = Hint(TaskType(type), TaskType(type) == AreaUnlock ? 1 : kWheat, 2);
    condition.set_unitid(kPlowland);
    EXPECT_FALSE(TaskTitles::GetTaskTitle(condition).empty());
    EXPECT_TRUE(HasIcon(TaskTitles::GetTaskIcon(condition)));
    farm.Tasks().PerformTask(condition);
    farm.test.Play(0.2);
    GameManager::UIModule().CloseAllUIDialogAndFrame();
  }

  for (const server::DailyTask& row : server::Rows<server::DailyTask>()) {
    // The goals in the table are scaled to level 12 first. The text must name this scaled number,
    // not the one in the row.
    const ItemConf goal = WorthAt(12, ItemConf{row.goal.what, row.goal.count});
    TaskCondition condition = Hint(TaskType(row.type), goal.id, goal.num);
    condition.set_unitid(row.goal.where);
    if (TaskType(row.type) == NpcOrder || row.goal.count == 1) continue;  // their texts name no count
    EXPECT_THAT(TaskTitles::GetTaskDesc(condition, row.line).Str(),
                testing::HasSubstr(std::to_string(goal.num)))
        << row.id;
  }
}

TEST(HintsTest, ATaskForOneKindOfGoodsShowsItsPicture) {
  TaskFarm farm(0);
  for (const TaskType type : {TaskType::Plant, HarvestCrops, GetProduce})
    EXPECT_EQ(TaskTitles::GetTaskIcon(Hint(type, kCorn)), ItemArt::GetItemSprite(kCorn)) << int(type);
}

TEST(HintsTest, BobIsAskedOnlyWhenNoHintIsLeft) {
  TaskFarm farm(3);
  const int coins = farm.Count(kCoinKey);
  ASSERT_FALSE(farm.Tasks().TaskConditionInfos.empty());
  EXPECT_TRUE(HintBudget::GetIsCreatByTaskType(ThreeLevelSendGift));

  // Without any hints left, asking for this type brings coins as a present. The budget was open
  // before and is used up afterwards, so it can't be repeated at will.
  farm.Tasks().TaskConditionInfos.clear();
  farm.Tasks().AsyncCreateTaskByType({RecallNpc});
  farm.test.Play(1.5);
  EXPECT_GT(farm.Count(kCoinKey), coins);
  EXPECT_FALSE(HintBudget::GetIsCreatByTaskType(ThreeLevelSendGift));
}

TEST(HintsTest, RainMakesCropsGrowFasterForAWhileOnceADay) {
  TaskFarm farm(4);
  const auto wheatTakes = [] { return GameManager::BuffModule().GetPace().ProductTime(kWheat); };
  const int usually = wheatTakes();
  // The action runs on by itself while the test plays for 17 seconds, so nobody waits for its
  // result. By then the rain has begun and wheat takes less time.
  Forget(farm.Tasks().FourLevelAction());
  farm.test.Play(17);
  EXPECT_LT(wheatTakes(), usually);
  // A second rain on the same day. It must not add to the first: a quarter of an hour later the
  // growing time is back to what it was.
  Forget(farm.Tasks().HeavyRain());
  farm.test.Play(17);
  farm.test.clock.Step(15 * 60);
  farm.test.Play(1);
  EXPECT_EQ(wheatTakes(), usually);
  EXPECT_EQ(farm.Differences(), "");
}

TEST(HintsTest, TheFirstRainWaitsUntilItIsSeenAndLasts) {
  TaskFarm farm(4);
  const auto rains = [] { return WeatherController::Instance().GetWeatherType() == WeatherType::Spit; };
  LevelDialog::ShowDialog();
  // Started while a window covers the island. The rain has to wait, since a player who can't see
  // it wouldn't know why crops grow faster, and it begins within three seconds after the window is
  // closed.
  Forget(farm.Tasks().BeforeSendHeavyRain());
  farm.test.Play(3);
  EXPECT_FALSE(rains()) << "behind a window";
  GameManager::UIModule().CloseAllDialogs();
  ASSERT_TRUE(farm.test.PlayUntil(rains, 3));
  farm.test.Play(15);
  EXPECT_TRUE(rains());
}

TEST(HintsTest, ARowCutsOffNothingButTheEndOfAName) {
  TaskFarm farm(12);
  std::vector<int> things;
  for (const BuildingConfData& unit : BuildingInfo::GetAllBuildConf()) {
    // Decorations without a level at which they open can't be bought, so no hint will name them
    // and their length doesn't matter.
    const bool isPrize =
        BuildDataManager::IsGarnishId(unit.id) && LevelInfo::GetUnlockLevelBuildNum(unit.id) == 0;
    if (!isPrize) things.push_back(unit.id);
    std::ranges::copy(unit.productIdList, std::back_inserter(things));
  }
  TaskHints::Kinds kinds;
  for (int kind = 0; kind <= int(TaskType::NewPlace); ++kind) {
    farm.Tasks().TaskConditionInfos.clear();
    // Tries out each type on an empty list and keeps those for which a hint is made. Titles of
    // other types never stand in a row, so they may be longer.
    farm.Tasks().AddNewTask({TaskType(kind), {}});
    if (!farm.Tasks().TaskConditionInfos.empty()) kinds.push_back(TaskType(kind));
  }
  std::set<std::string> cut;
  for (int type = 0; type <= int(TaskType::NewPlace); ++type) {
    if (!TaskHints::TaskTypeIsContains(TaskType(type), kinds) || TaskType(type) == AreaUnlock) continue;
    for (const int thing :
         TaskType(type) == FeedCount ? std::vector{kMilk, kEgg, kWool, kDuckDown, kPork} : things) {
      const std::string name = TaskTitles::GetNeedIdName(thing),
                        title = TaskTitles::GetTaskTitle(TaskCondition(
                            {.condtype = type, .condneedid = thing, .condneednum = 20, .unitid = kPlowland}));
      const size_t room = TaskButtonItem::kTaskMaxLength;
      // The first letter is left out, because a name is written small inside a sentence: "Feed
      // mill" ends a title as "feed mill". The part before the name must fit the room by itself,
      // so that a cut takes away only the end of the name.
      const bool endsWithName = title.ends_with(name.substr(1)) && title.size() - name.size() < room;
      if (title.size() > room && !endsWithName) cut.insert(title);
    }
  }
  // All titles that are too long are gathered first, so that one run shows the whole list and not
  // just the first of them.
  EXPECT_THAT(cut, testing::IsEmpty());
}

TEST(HintsTest, LongTitlesAreCutBetweenCharacters) {
  // The limit counts characters, not bytes: each of these takes three bytes in UTF-8. Four fit a
  // limit of four and stay whole; with a limit of three the fourth is replaced by dots, and no
  // character is split.
  EXPECT_EQ(TaskTitles::TruncateStringByLength("种植小麦", 4), "种植小麦");
  EXPECT_EQ(TaskTitles::TruncateStringByLength("种植小麦", 3), "种植小...");
}

TEST(HintsTest, ASeasonWithoutStagesHasAnEmptyBar) {
  TaskFarm farm(0);
  auto* row = Run::Get<Views>().Open<SeasonItem>(&GameManager::UIModule().GetUIParent());
  // No stages are given, so there is nothing from which a share could be worked out, and the bar
  // has to stay at 0. The end is set as late as possible, so that the season is still running.
  row->SetData({.themeId = 1, .endTime = INT32_MAX});
  EXPECT_EQ(row->slider->value, 0);
  farm.Picture("season");
}

}  // namespace
}  // namespace game
