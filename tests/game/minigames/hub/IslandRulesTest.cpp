// The client's side of the expedition's rules, without its scene.
#include <gmock/gmock.h>

#include "engine/core/EventBus.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/records/ConfigRows.h"
#include "game/events/ActivityModule.h"
#include "game/minigames/hub/island/IsLandTaskDialog.h"
#include "game/minigames/hub/island/IslandCardConfig.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/minigames/hub/island/IslandHud.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/Game.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/GameSceneManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/UIModule.h"
#include "server/features/Items.h"
#include "tests/TempFolder.h"
#include "tests/game/minigames/hub/FirstIsland.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Tests the expedition island at three depths. IslandRulesTest feeds server messages, spawned
// things and events straight to the island module and reads back tasks, hints, power and cards.
// ExpeditionPlayTest sails to the island in a running game, does the work through the module's
// actions or by taps, and compares client and server with Differences. The restart test runs two
// games in turn over one folder to see what was kept. Tasks and hints follow published events, so
// items or places are changed first and the event comes after.
constexpr double kStart = 1'700'000'000;
constexpr int kLog = 10312;

class IslandRulesTest : public testing::Test, protected Farm {
 protected:
  IslandRulesTest() : Farm(Level{12}) {
    test.PlayToHome();
    island.islandVModel.SetNext(7, kIsland);
    EXPECT_TRUE(island.IsNeedInitIsland());
  }

  // The island's things stand as the server tells it when these places are done.
  void Arrive(std::vector<int> done) {
    if (!parent_) parent_ = Object::Create("things");
    ws::GetIslandInfoResp info;
    for (const int id : done) info.add_islandgoodinfos()->set_id(id);
    info.mutable_energy()->set_energy(50);
    info.mutable_energy()->set_maxbait(100);
    info.mutable_energy()->set_recoverytime(240);
    // The next point of power is due in 100 seconds and later ones 240 seconds apart; the test of
    // growing power counts on both numbers.
    info.mutable_energy()->set_starttime(DateUtil::NewDate() + 100);
    // The answer has to be taken in before the loop, which asks the model which places are
    // collected and spawns just the others.
    island.OnGetIslandInfo(info);
    for (const auto& [place, goods] : IslandConfig::TryGetAllIslandLayoutConf(kIsland))
      if (!island.islandVModel.IsCollected(place->id)) Spawn(*place, *goods);
    // The tasks start last, when the things they may point at already stand.
    Forget(island.TaskModuleStart({}));
  }
  void Spawn(const IslandLayoutConfData& place, const IslandGoodsData& goods) {
    auto* thing = IslandConstruction::Spawn(place, goods, IslandConstruction::Locked, &*parent_);
    // Spawning alone builds the thing; raising this action is what tells the island module about
    // it, as the scene would.
    island.OnGoodsSpawnedAction.Raise(place.id, *thing);
  }
  // The first task: the place to work on, or 0, and the item to own, or 0.
  std::pair<int, int> MainTask() const {
    // No task at all gives {-1, 0}, which can't be mistaken for a task about an item, as that has
    // 0 for its place and the item's id second.
    const auto& task = island.GetMainTask();
    if (!task) return {-1, 0};
    return {task->itemBuildId, task->rewards.empty() ? 0 : task->rewards.front().id};
  }

  IslandModule& island = GameManager::IslandModule();

 private:
  Ref<Object> parent_;
};

TEST_F(IslandRulesTest, TheLineOfTasksGoesOnWithWhatIsDoneAndKeepsTheLast) {
  Arrive({});
  EXPECT_EQ(MainTask(), std::pair(kFirstTree, 0));
  // The event names the place that was just done. Without a place, as further down, it makes the
  // module look again at what the player owns.
  Publish(PushIsLandOperationEvent{kFirstTree});
  EXPECT_EQ(MainTask(), std::pair(0, kLog));
  GameManager::PlayerData().SetItems({{kLog, 10}});
  Publish(PushIsLandOperationEvent());
  EXPECT_EQ(MainTask(), std::pair(kPier, 0));

  const auto& tasks = IslandConfig::GetIsland(kIsland)->tasks;
  std::vector<int> allButTheLast;
  // A task with unlockItem 0 is about items and has no place to mark as done. The last task's
  // place is left out, so exactly that one should remain.
  for (const IsLandTaskConfData& task : tasks)
    if (task.unlockItem && task.taskId != tasks.back().taskId) allButTheLast.push_back(task.unlockItem);
  Arrive(allButTheLast);
  const int last = tasks.back().unlockItem;
  // Events that bring nothing new must not push the line past its last task, however often they
  // come.
  for (int change = 0; change < 3; ++change) Publish(PushIsLandOperationEvent());
  EXPECT_EQ(MainTask(), std::pair(last, 0)) << "it isn't done";
  Publish(PushIsLandOperationEvent{last});
  EXPECT_EQ(MainTask(), std::pair(-1, 0));
  // With the main line finished, the tasks that are left may ask for power but not for items that
  // a finished place would have needed.
  for (const TaskData& task : island.GetCurTasks())
    EXPECT_EQ(task.isLandTaskType, IsLandTaskType::Power) << "nothing is lacking for what is done";
}

TEST_F(IslandRulesTest, AnyTreeOfTheKindIsTheOneToClearAway) {
  constexpr int kOther = 1, kPalm = 5;
  // Place 5 is done but is of another kind, so the first tree is still asked for. Place 1 counts
  // in its stead.
  Arrive({kPalm});
  EXPECT_EQ(MainTask(), std::pair(kFirstTree, 0));
  island.islandVModel.model.goods.push_back({kOther});
  Publish(PushIsLandOperationEvent{kOther});
  EXPECT_EQ(MainTask(), std::pair(0, kLog));
  // A new answer from the server starts the tasks afresh. With place 1 done and the ten logs not
  // asked for, the line begins at the pier.
  Arrive({kOther});
  EXPECT_EQ(MainTask(), std::pair(kPier, 0)) << "nor is it asked for at the next visit";
}

TEST_F(IslandRulesTest, EachIslandIsAnotherOneWithRoomForAllThatStandsThere) {
  constexpr int kEdge = 3;  // the pier reaches out
  std::set<std::string> seen;
  // Islands are numbered from 1 without gaps, and the first number without a config ends the loop.
  for (int number = 1; const IslandConfData* conf = IslandConfig::GetIsland(number); ++number) {
    SCOPED_TRACE(number);
    island.islandVModel.SetNext(7, number);
    const Ref<Object> parent = Object::Create("island");
    std::map<std::pair<int, int>, int> taken;
    std::string picture;
    for (const auto& [place, goods] : IslandConfig::TryGetAllIslandLayoutConf(number)) {
      const auto* thing = IslandConstruction::Spawn(*place, *goods, IslandConstruction::Locked, &*parent);
      ASSERT_TRUE(thing) << place->id;
      const IsLandAreaConfData& area = *conf->areaDic.Find(place->areaId);
      const IVec3 middle = GridUtil::GetPos(area.pos), half = GridUtil::GetPos(area.size) / 2;
      for (const IVec3 cell : thing->Cells()) {
        // try_emplace leaves an existing entry alone and returns it. If place 7 holds a cell and
        // place 8 comes to it, other is 7 and the check fails for 8, while a place that names its
        // own cell twice passes.
        const int other = taken.try_emplace({cell.x, cell.z}, place->id).first->second;
        EXPECT_EQ(other, place->id) << "they stand in each other";
      }
      // Positions are measured from the middle of the area, so half its size is the limit: an area
      // 20 cells wide allows 10 to either side, and 13 with the edge.
      EXPECT_LE(std::abs(place->pos[0] - middle.x), half.x + kEdge) << place->id;
      EXPECT_LE(std::abs(place->pos[2] - middle.z), half.z + kEdge) << place->id;
      // The picture lists what stands where. Two islands with the same goods at the same places
      // give the same string, and the insertion into seen then fails.
      picture += fmt::format("{}:{},{} ", place->goodId, place->pos[0], place->pos[2]);
    }
    EXPECT_TRUE(seen.insert(picture).second);
    // Removed at once and not at the end of a frame, so nothing of this island is left when the
    // next one is built.
    parent->DestroyNow();
  }
  EXPECT_EQ(seen.size(), 3u);
}

TEST_F(IslandRulesTest, AHintKeepsItsPlaceWhileOthersAreDone) {
  Arrive({kFirstTree, kPier});
  const auto* hints = Run::Get<Views>().Open<IsLandTaskButton>(Canvas::Create("test")->object);
  test.Play(1);
  // Measured on the screen and not in the parent, so a shift of the whole row shows as well.
  const auto placeOf = [&](size_t row) { return Box::Of(hints->rows[row]->pill->object)->OnScreen(); };
  const IslandGoodsData& idol = *IslandConfig::TryGetIslandGoodsById(MainTask().first);
  // Two costs are needed: the first is met below to finish row 1, while row 2 shows the second and
  // must stay put.
  ASSERT_EQ(idol.costs.size(), 2u);
  const std::string lacking = hints->rows[2]->taskText->text;
  const Rect place = placeOf(2);
  // The items are there before the event, as the hints are worked out anew when it arrives.
  GameManager::PlayerData().SetItems({idol.costs[0]});
  Publish(PushIsLandOperationEvent());
  test.Play(1);
  EXPECT_EQ(std::string(hints->rows[2]->taskText->text), lacking);
  EXPECT_EQ(placeOf(2), place);
}

TEST_F(IslandRulesTest, ATaskThatIsDoneGoesBeforeTheNextOneComes) {
  auto* row = Run::Get<Views>().Open<TaskButtonItem>(Canvas::Create("test")->object);
  row->Show({{1, 0}, "Clear away a tree", {}});
  test.Play(1);
  row->Tick("Clear away a tree");
  // The next task is shown straight after the tick, without waiting, so the row itself has to hold
  // it back until the old one has gone.
  row->Show({{2, 0}, "Get logs", {}});
  // 45 steps of 0.05 make 2.25 seconds, long enough for the change to end, as the full alpha after
  // the loop confirms. The steps are short so that a brief overlap is caught too.
  for (int picture = 0; picture < 45; ++picture) {
    // Either sign is enough to count as there: a faded row with an active pill, or a visible group
    // without one.
    const bool isNextThere = row->canvasGroup->alpha > 0 || row->pill->object->ActiveSelf();
    EXPECT_FALSE(row->done->object->ActiveSelf() && isNextThere) << picture;
    test.Play(0.05);
  }
  EXPECT_EQ(row->canvasGroup->alpha, 1);
}

TEST_F(IslandRulesTest, WhatIsTickedHasNoOldCount) {
  Arrive({kFirstTree, kPier});
  const ItemConf fruit = IslandConfig::TryGetIslandGoodsById(MainTask().first)->costs[0];
  const auto* hints = Run::Get<Views>().Open<IsLandTaskButton>(Canvas::Create("test")->object);
  test.Play(1);
  // Nothing is owned yet, so a cost of 3 shows as " (0/3)". Once it is met, the text must be the
  // same without this ending, not with a stale 0.
  const std::string count = fmt::format(" (0/{})", fruit.num);
  std::string asked = hints->rows[1]->taskText->text;
  ASSERT_TRUE(asked.ends_with(count)) << asked;
  GameManager::PlayerData().SetItems({fruit});
  Publish(PushIsLandOperationEvent());
  EXPECT_TRUE(hints->rows[1]->done->object->ActiveSelf());
  EXPECT_EQ(std::string(hints->rows[1]->doneText->text), asked.substr(0, asked.size() - count.size()));
}

TEST_F(IslandRulesTest, AHintThatIsDoneUnderAWindowGoesOnceItIsSeen) {
  Arrive({kFirstTree, kPier});
  const IslandGoodsData& idol = *IslandConfig::TryGetIslandGoodsById(MainTask().first);
  // Things that cost nothing and give power are taken away first, so that no hint about power can
  // move into the row that becomes free.
  for (const auto& [place, goods] : IslandConfig::TryGetAllIslandLayoutConf(kIsland))
    if (goods->costs.empty() &&
        FindRow(goods->rewards, &ItemConf::id, kIsLandPowerKey))  // it would take the row
      island.islandVModel.RemoveConstruction(place->id);
  Publish(PushIsLandOperationEvent());
  const auto* hints = Run::Get<Views>().Open<IsLandTaskButton>(Canvas::Create("test")->object);
  test.Play(1);
  const std::string done = hints->rows[1]->taskText->text, last = hints->rows[2]->taskText->text;
  // The window covers the hints, and the item arrives while it is open. The row may change only
  // after the windows are closed, or the player would miss the tick.
  IsLandTaskDialog::ShowDialog();
  test.Play(0.1);
  GameManager::PlayerData().SetItems({idol.costs[0]});
  Publish(PushIsLandOperationEvent());
  EXPECT_EQ(std::string(hints->rows[1]->taskText->text), done) << "whoever closes the window looks there";
  GameManager::UIModule().CloseAllDialogs();
  // Half a second covers both the tick and the fading. The row below must not have moved up or
  // changed its text by then.
  test.Play(0.5);
  EXPECT_FALSE(hints->rows[1]->canvasGroup->object->ActiveSelf()) << "it has faded";
  EXPECT_EQ(std::string(hints->rows[2]->taskText->text), last);
}

TEST_F(IslandRulesTest, OnlyWhatIsOpenFreeAndNextCanBeTouched) {
  Arrive({});
  EXPECT_TRUE(island.IfUnlocked(kFirstTree, false));
  const IslandConfData& layout = *IslandConfig::GetIsland(kIsland);
  // Takes the first place in the area that fits and copies it. The result of the search isn't
  // checked, so the area has to hold such a place: area 2 needs one with and one without
  // beforeIds.
  const auto in = [&](int area, auto fits) {
    return *std::ranges::find_if(layout.layout,
                                 [&](const auto& place) { return place.areaId == area && fits(place); });
  };
  const auto isPlain = [](const auto& place) { return place.beforeIds.empty(); };
  EXPECT_FALSE(island.IfUnlocked(in(2, isPlain).id, false)) << "in the clouds";
  // Opening the area is enough for a place without beforeIds; the one looked for next must still
  // wait for all of its own.
  island.islandVModel.unlockedAreaId.push_back(2);
  EXPECT_TRUE(island.IfUnlocked(in(2, isPlain).id, false));
  const auto later = in(2, std::not_fn(isPlain));
  EXPECT_FALSE(island.IfUnlocked(later.id, false));
  for (const int before : later.beforeIds) island.islandVModel.RemoveConstruction(before);
  EXPECT_TRUE(island.IfUnlocked(later.id, false));

  // Fences on all four sides lock the tree in.
  const IslandLayoutConfData& tree = *IslandConfig::TryGetIslandLayoutConf(kFirstTree);
  std::vector<int> fences;
  for (const IVec3 side : {IVec3(1, 0, 0), IVec3(-1, 0, 0), IVec3(0, 0, 1), IVec3(0, 0, -1)}) {
    // Checked before each fence is added, so with none, one, two and three sides closed the tree
    // can still be reached.
    EXPECT_TRUE(island.IfUnlocked(kFirstTree, false));
    // Places 13 to 16 serve as the four fences. Their config rows are moved in place, because the
    // module looks positions up there by id and a moved copy would go unnoticed.
    IslandLayoutConfData& moved =
        const_cast<IslandLayoutConfData&>(*IslandConfig::TryGetIslandLayoutConf(13 + int(fences.size())));
    moved.pos = {tree.pos[0] + side.x, 0, tree.pos[2] + side.z};
    Spawn(moved, *IslandConfig::TryGetIslandGoods(1));
    fences.push_back(moved.id);
  }
  EXPECT_FALSE(island.IfUnlocked(kFirstTree, false));
  // One open side is enough. This is the third fence, the one at z + 1.
  island.islandVModel.RemoveConstruction(fences[2]);
  EXPECT_TRUE(island.IfUnlocked(kFirstTree, false));
}

TEST_F(IslandRulesTest, WhatIsInTheWayIsAlwaysSomethingThatCanBeDoneNow) {
  Arrive({});
  int found = 0;
  for (const IsLandAreaConfData& area : IslandConfig::TryGetIslandAreaConf()) {
    // With every area open, clouds are no reason any more, and what remains in the way are things
    // that stand on the island.
    island.islandVModel.unlockedAreaId.push_back(area.areaId);
  }
  for (const IslandLayoutConfData& place : IslandConfig::GetIsland(kIsland)->layout) {
    if (!island.islandVModel.GetConstruction(place.id)) continue;
    const std::set<IslandConstruction*> things = island.InTheWayOf(place.id);
    // The two methods must agree: nothing in the way means that the place can be touched, and the
    // other way round.
    EXPECT_EQ(things.empty(), island.IfUnlocked(place.id, false)) << place.id;
    for (const IslandConstruction* first : things) {
      ++found;
      // What is named must be free itself. If A waits for B and B for C, then A has to be answered
      // with C, or the player would be sent to something that can't be done.
      EXPECT_TRUE(island.IfUnlocked(first->id, false)) << first->id << " before " << place.id;
    }
  }
  // Guards against a test that passes because nothing was ever in the way.
  EXPECT_GT(found, 0);
}

TEST_F(IslandRulesTest, PowerGrowsOnceWhoeverCountsItFirst) {
  Arrive({});
  EXPECT_EQ(island.GetCruPowerCount(), 50);
  test.Play(1);
  EXPECT_NEAR(island.GetCruRecoverTime(), 99, 2);
  // This goes past the 100 seconds that Arrive set for the first point, so 50 becomes 51 and the
  // next 240 seconds begin.
  test.clock.Step(100);
  test.Play(0.5);
  EXPECT_EQ(island.GetCruPowerCount(), 51);

  // The server's new count arrives a moment before the game would have counted that point itself.
  test.clock.Step(238);
  test.Play(0.1);
  GameManager::PlayerData().SetItems({{kIsLandPowerKey, 52}});
  // Now the moment has passed at which the game would have added the point. It must see that the
  // server's 52 already includes it, and not make it 53.
  test.clock.Step(3);
  test.Play(0.5);
  EXPECT_EQ(island.GetCruPowerCount(), 52);

  // 1200 seconds are five times 240, so five points come at once: 52 becomes 57.
  test.clock.Step(240 * 5);  // the game was put away
  test.Play(0.5);
  EXPECT_EQ(island.GetCruPowerCount(), 57);
  // A refused payment takes nothing, or the exact payment of 57 that follows would fail.
  EXPECT_FALSE(island.ExpendPower(58));
  EXPECT_TRUE(island.ExpendPower(57));
  EXPECT_EQ(island.GetCruPowerCount(), 0);
}

TEST_F(IslandRulesTest, MultiplesFollowThePowerAndStayWithTheirIsland) {
  IslandVModel& state = island.islandVModel;
  // The choice depends on the power: 5 joins at 30, and with 5000 the small step of 2 makes room
  // for 10.
  EXPECT_THAT(state.GetSelectMultiplyList(29), testing::ElementsAre(1, 2));
  EXPECT_THAT(state.GetSelectMultiplyList(30), testing::ElementsAre(1, 2, 5));
  EXPECT_THAT(state.GetSelectMultiplyList(5000), testing::ElementsAre(1, 5, 10));
  island.SetMultiply(2);
  // The multiple is kept by island: the current one was set in the constructor, and its neighbour
  // still has 1.
  EXPECT_EQ(state.GetMultiply(kIsland), 2);
  EXPECT_EQ(state.GetMultiply(kIsland + 1), 1);
  // A building's id is made from its place's id and must lead back to it.
  EXPECT_EQ(island.GenerateId(island.GenerateBuildingId(12)), 12);
}

TEST_F(IslandRulesTest, CardsAreNewUntilTheyAreLookedAtAndAlbumsGoRound) {
  const ThemeInfo& season = IslandCardConfig::GetCurMainThemeInfoConfig();
  const auto albums = IslandCardConfig::GetSubThemeInfosByThemeId(season.themeId);
  ASSERT_GE(albums.size(), 2u);
  // The albums form a ring: left of the first is the last, and right of the last is the first. A
  // theme that isn't among them leads to the first.
  EXPECT_EQ(&IslandCardConfig::GetLeftConfig(*albums.front()), albums.back());
  EXPECT_EQ(&IslandCardConfig::GetRightConfig(*albums.back()), albums.front());
  EXPECT_EQ(&IslandCardConfig::GetRightConfig(ThemeInfo()), albums.front());

  const ThemeInfo& album = *albums.front();
  const int before = island.GetNewCardCount(album.cardIds);
  // The message carries how many of the card are owned now, not how many were added.
  const auto have = [&](int card, int count) {
    ws::ThemeCardInfo message;
    message.add_changecardlist()->set_id(card);
    message.mutable_changecardlist(0)->set_cnt(count);
    island.OnGameThemeCardChange(message);
  };
  have(album.cardIds[0], 2);
  have(album.cardIds[1], 1);
  // Copies count and not just kinds: two of the first card and one of the second make three new
  // ones.
  EXPECT_EQ(island.GetNewCardCount(album.cardIds), before + 3);
  island.SetLocalCardInfo(album);
  EXPECT_EQ(island.GetNewCardCount(album.cardIds), 0);
  // The count that was seen has to fall with the owned one. If 2 were still remembered as seen,
  // the single card that comes next wouldn't be new.
  have(album.cardIds[0], 0);  // its season begins again
  have(album.cardIds[0], 1);
  EXPECT_EQ(island.GetNewCardCount(album.cardIds), 1);
}

class ExpeditionPlayTest : public testing::Test, protected Farm {
 protected:
  ExpeditionPlayTest() : Farm(Level{12}) { test.PlayToHome(); }
  // Looked up at each call and not kept, because once an event is over the same type gives the
  // next one.
  const ActivityConf& Event() {
    return *GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
  }
  void Sail() {
    island.EnterIslandGame(Event().id(), Event().openislandid());
    // The pier is awaited as a sign that the island stands, so this fits only islands on which it
    // hasn't been repaired yet.
    ASSERT_TRUE(test.PlayUntil([&] { return island.GetConstruction(kPier) && island.GetMainTask(); }, 20));
    test.Play(3);
  }
  void Give(const std::vector<ItemConf>& items) {
    // The items are given on the server's side, inside its realm, and the short play afterwards
    // lets the client hear of them. Given to the client alone, they would show up in Differences.
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), server::Sum(items)); });
    test.Play(0.3);
  }
  // Finishes the place, and before it all that it depends on.
  void Finish(int id) {
    // A place before this one may have its own before it, so the method calls itself first. Those
    // already gone are skipped. An ASSERT leaves just the method it stands in, hence the wrapper
    // that stops the callers too.
    for (const int before : IslandConfig::TryGetIslandLayoutConf(id)->beforeIds)
      if (island.GetConstruction(before)) ASSERT_NO_FATAL_FAILURE(Finish(before));
    ASSERT_TRUE(island.IfUnlocked(id, false)) << id;
    const IslandGoodsData& goods = *IslandConfig::TryGetIslandGoodsById(id);
    Give(goods.costs);
    // Common things are cleared away for power, with the multiple as second value. The others are
    // repaired, with the items bought for gems as second value, here none.
    if (goods.type == IslandGoodsType::Common)
      island.OnGoodsDestroyAction.Raise(id, 1);
    else
      island.OnGoodsStateChangedAction.Raise(id, {});
    test.Play(1);
    EXPECT_FALSE(island.GetConstruction(id)) << id;
  }
  IslandModule& island = GameManager::IslandModule();
};

TEST_F(ExpeditionPlayTest, TheTasksLeadFromTheFirstTreeToTheLighthouse) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  Give({{kIsLandPowerKey, 500}});
  size_t tasks = 0;
  while (island.GetMainTask()) {
    // Copied, because finishing the task replaces the module's main task while this one is still
    // in use.
    const TaskData task = *island.GetMainTask();
    SCOPED_TRACE(task.taskDesc.Str());
    // A task has either a place to finish or, with place 0, items to own, which its rewards list.
    if (task.itemBuildId)
      ASSERT_NO_FATAL_FAILURE(Finish(task.itemBuildId));
    else
      Give(task.rewards);
    test.Play(2.5);  // until one of the travellers has begun to talk
    GameManager::UIModule().CloseAllDialogs();
    test.Play(0.3);
    // Each round must finish a task. A task that stayed would go round for ever, and this limit by
    // the number of tasks stops it.
    ASSERT_LE(++tasks, IslandConfig::GetIsland(kIsland)->tasks.size());
  }
  album.Add("expedition-lighthouse");
  for (const IsLandTaskConfData& task : IslandConfig::GetIsland(kIsland)->tasks)
    EXPECT_TRUE(task.unlockItem == 0 || island.islandVModel.IsCollected(task.unlockItem)) << task.taskId;
  EXPECT_EQ(Differences(), "");

  IsLandTaskDialog::ShowDialog();
  test.Play(0.5);
  // The red count shows that chests are waiting, and it has to go as soon as the reward has been
  // recorded.
  EXPECT_TRUE(person.Sees("IsLandTaskDialog/wayChests/redCount"));
  album.Add("expedition-chests");
  GameManager::ActivityModule().AddReward(Event().id());
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("IsLandTaskDialog/wayChests/redCount"));
}

TEST_F(ExpeditionPlayTest, WhoeverIsTiredIsOfferedPowerAndCanGoOn) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  island.OnGoodsDestroyAction.Raise(kFirstTree, 10);
  test.Play(1);
  test.server.realm.Do([&] {
    // Pays all but one point on the server, so that clearing place 5 ten times over can't be
    // afforded.
    server::PayItems(ServerPlayer(), {{kIsLandPowerKey, island.GetCruPowerCount() - 1}});
  });
  test.Play(0.3);
  // Read after the payment has reached the client and before the attempt, so the last checks
  // measure the purchase alone.
  const int left = island.GetCruPowerCount(), gems = GameManager::PlayerData().Diamond();
  island.OnGoodsDestroyAction.Raise(5, 10);
  test.Play(1);
  EXPECT_TRUE(island.GetConstruction(5)) << "there is too little power";
  ASSERT_TRUE(person.Tap("IsLandUi/powerShopButton"));
  ASSERT_TRUE(person.WaitFor("OfferTipDialog"));
  test.Play(1);
  album.Add("expedition-power");
  ASSERT_TRUE(person.Tap("OfferTipDialog/rows/2/price"));
  ASSERT_TRUE(person.WaitFor("OnSureBuyAssetDialog/price"));
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("OnSureBuyAssetDialog/price"));
  test.Play(1);
  EXPECT_GT(island.GetCruPowerCount(), left);
  EXPECT_LT(GameManager::PlayerData().Diamond(), gems);
  EXPECT_EQ(Differences(), "");
}

TEST_F(ExpeditionPlayTest, WhatIsRepairedBeforeItsTurnIsNoTaskAnyMore) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Finish(kFirstTree));
  ASSERT_EQ(island.GetMainTask()->rewards.at(0).id, kLog);
  // The logs that were missing are bought for gems.
  island.OnGoodsStateChangedAction.Raise(kPier, IslandConfig::TryGetIslandGoodsById(kPier)->costs);
  test.Play(1);
  EXPECT_TRUE(island.GetMainTask()->rewards.empty()) << "the logs were for the pier";
  EXPECT_NE(island.GetMainTask()->itemBuildId, kPier);
}

TEST_F(ExpeditionPlayTest, ARefusedRepairIsUndoneWithTheAreaThatItOpened) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Finish(kFirstTree));
  Give(IslandConfig::TryGetIslandGoodsById(kPier)->costs);
  const int logs = GameManager::PlayerData().GetItemNum(kLog);
  const auto isPierBroken = [&] {
    // Broken means that the pier still stands there in its locked state. Once it is repaired, it
    // is either gone or in another state.
    const IslandConstruction* pier = island.islandVModel.GetConstruction(kPier);
    return pier && pier->state == IslandConstruction::Locked;
  };
  // The server will refuse the next collection, although the client has the logs and sees nothing
  // wrong with it.
  test.server.game.refused["activity.island.collect"] = NetWorkErrorCode::StateError;
  test.critic.Expect("activity.island.collect");
  island.OnGoodsStateChangedAction.Raise(kPier, {});
  // Checked without playing on: the client repairs the pier and opens area 1 before the server has
  // answered.
  EXPECT_FALSE(isPierBroken()) << "at once";
  EXPECT_TRUE(island.islandVModel.IsUnlocked(1));
  test.Play(3);
  EXPECT_TRUE(isPierBroken());
  EXPECT_FALSE(island.islandVModel.IsUnlocked(1));
  EXPECT_EQ(island.GetMainTask()->itemBuildId, kPier) << "it is to be done once more";
  // The logs that the repair had taken are back, so the second try needs no new ones to begin
  // with.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kLog), logs);
  EXPECT_EQ(Differences(), "");

  test.server.game.refused.clear();
  ASSERT_NO_FATAL_FAILURE(Finish(kPier));
  EXPECT_TRUE(island.islandVModel.IsUnlocked(1));
  EXPECT_EQ(Differences(), "");
}

TEST_F(ExpeditionPlayTest, TheWorkshopMakesABasketOfWhatWasFound) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Finish(kPier));
  test.Play(3);
  GameManager::UIModule().CloseAllDialogs();
  LookAt(island.GetConstruction(24)->Position());
  test.Play(0.5);
  album.Add("expedition-traveller");
  const int64_t workshop = island.GetIsLandProductUids().at(0);
  // The workshop's unique id leads to its place, the place to its goods and those to a building,
  // whose first product is the basket.
  const int basket = BuildingInfo::GetProductIdList(
      IslandConfig::TryGetIslandGoodsById(island.GenerateId(workshop))->buildingId)[0];
  Give(ItemInfo::GetItemCostList(basket));
  const Vec3 place = island.GetConstruction(island.GenerateId(workshop))->Position();
  LookAt(place);
  test.Play(0.5);
  // One unit above the ground, so that the tap meets the building and not its foot.
  person.TapAt(OnScreen(place + Vec3(0, 1, 0)));
  ASSERT_TRUE(person.WaitFor("ProductDialog"));
  test.Play(1);
  album.Add("expedition-workshop");
  const int gems = GameManager::PlayerData().Diamond();
  // A further slot is bought for gems before anything is made, and the two sides are compared
  // after each step to show which one parted them.
  ASSERT_TRUE(person.Tap("waitSlots/3/expandButton"));
  ASSERT_TRUE(person.WaitFor("SlotExpansionDialog/ok"));
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("SlotExpansionDialog/ok"));
  test.Play(1);
  EXPECT_LT(GameManager::PlayerData().Diamond(), gems);
  EXPECT_EQ(Differences(), "");
  ASSERT_TRUE(person.Drag("products/0", "waitSlots"));
  test.Play(1);
  EXPECT_EQ(Differences(), "");
  // The clock jumps over the whole building time, and the short play after it lets the game notice
  // that the basket is ready.
  test.clock.Step(ItemInfo::GetItemBuildTimeById(basket));
  test.Play(1);
  album.Add("expedition-basket");
  ASSERT_TRUE(person.Tap("harvest/0"));
  test.Play(1);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(basket), 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(ExpeditionPlayTest, EverybodyGoesHomeAndTheNextOneFindsAWildIsland) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  island.OnGoodsDestroyAction.Raise(kFirstTree, 1);
  test.Play(2);
  EXPECT_FALSE(island.GetConstruction(kFirstTree));
  const int ended = Event().id();
  // One second past the end of the event, counted from the game's own time.
  test.clock.Step(double(Event().endtime() - DateUtil::NewDate() + 1));
  ASSERT_TRUE(person.WaitFor("StealInfoDialog"));
  test.Play(1);
  album.Add("expedition-over");
  // A tap elsewhere must not close the window, as its button still has to be there for the next
  // step.
  person.TapAt({20, 450});
  test.Play(1);
  ASSERT_TRUE(person.Tap("StealInfoDialog/confirm"));
  ASSERT_TRUE(test.PlayUntil([] { return GameSceneManager::IfInMainScene(); }));
  test.Play(5);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  EXPECT_EQ(Differences(), "");

  // The ended event has made way for another, and the tree that was cleared on the old island
  // stands again on the new one.
  EXPECT_NE(Event().id(), ended);
  ASSERT_NO_FATAL_FAILURE(Sail());
  album.Add("expedition-next");
  EXPECT_TRUE(island.GetConstruction(kFirstTree));
  EXPECT_EQ(island.GetMainTask()->itemBuildId, kFirstTree);
  EXPECT_EQ(Differences(), "");
}

// What was done on the island, the power and the task that comes next, by either side.
TEST(ExpeditionRestartTest, TheIslandIsAsItWasLeftAfterBothHaveStartedAnew) {
  // One run of the game with its server. Both stop when the visit goes out of scope, so the next
  // visit knows only what the folder has kept.
  struct Visit : TestGame {
    Visit(const std::string& folder, double time) : TestGame(folder) {
      // The time is set before the start, so that whatever has grown since the last visit is
      // counted from the right moment.
      clock.SetUtc(time);
      // The first visit signs up at level 12. The second finds that user in the folder, and
      // signing up again would give it an empty island.
      if (!LoginHelper::GetLoginUserInfo()) SignUp(12);
      game.Start();
      EXPECT_TRUE(PlayToHome());
      const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
      island.EnterIslandGame(event->id(), event->openislandid());
      EXPECT_TRUE(PlayUntil([&] { return island.GetConstruction(kPier) && island.GetMainTask(); }, 20));
      Play(3);
    }
    std::string Differences() {
      Facts ofServer;
      // The server's facts are gathered inside its realm, the client's outside it, and an empty
      // result means that both agree.
      server.realm.Do([&] {
        ofServer = FeatureFixture::OfServer(server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())));
      });
      return Facts::Difference(FeatureFixture::OfClient(), ofServer);
    }
    IslandModule& island = GameManager::IslandModule();
  };
  const TempFolder folder;
  int power = 0;
  {
    Visit visit(folder, kStart);
    visit.island.OnGoodsDestroyAction.Raise(kFirstTree, 2);
    visit.Play(2);
    power = visit.island.GetCruPowerCount();
    // The tree was cleared with a multiple of 2, so it costs twice its power out of the 100 that a
    // new player starts with.
    EXPECT_EQ(power, 100 - 2 * IslandConfig::TryGetIslandGoodsById(kFirstTree)->needEnergy);
    EXPECT_EQ(visit.Differences(), "");
  }
  {
    // Ten minutes later two more points have come. The logs from the tree were kept too, as the
    // line of tasks goes straight on to the pier.
    Visit visit(folder, kStart + 600);
    EXPECT_FALSE(visit.island.GetConstruction(kFirstTree));
    EXPECT_EQ(visit.island.GetMainTask()->itemBuildId, kPier);
    EXPECT_EQ(visit.island.GetCruPowerCount(), power + 2) << "it has grown meanwhile";
    EXPECT_EQ(visit.Differences(), "");
  }
}

}  // namespace
}  // namespace game
