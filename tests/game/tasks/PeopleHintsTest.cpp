// Hints and tasks that lead to workers and visitors.
#include "game/npc/NpcModule.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/tasks/TaskSources.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/features/Tasks.h"
#include "server/features/Visitors.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

using enum TaskType;

class PeopleHintsTest : public testing::Test, WithPeople, protected TaskFarm {
 protected:
  // Windows that opened at the start are closed, so that each test begins on the bare island.
  PeopleHintsTest() : TaskFarm(12) { GameManager::UIModule().CloseAllUIDialogAndFrame(); }

  void Follow(TaskType type) {
    // PlaceOf is -1 for a task that isn't listed, which would turn into a huge index in the cast
    // below.
    ASSERT_GE(PlaceOf(type), 0);
    Tasks().PerformTask(Tasks().TaskConditionInfos[size_t(PlaceOf(type))]);
    test.Play(1.5);
  }
  // Visitors walk in from the coast, which takes a while.
  bool WaitForAVisitor() {
    // A visitor can be waiting on the server well before the client shows one, so this asks the
    // client's list.
    return test.PlayUntil([&] { return !TaskSources::ShownNpcTasks().empty(); }, 200);
  }
  // Needs at least one waiting visitor, so call it after a wait has succeeded.
  ItemConf Wish() { return ServerPlayer().Get<server::Visitors>().waiting.begin()->second.need; }
};

TEST_F(PeopleHintsTest, ATaskAboutVisitorsWaitsForOneLeadsToThemAndCountsTheirOrder) {
  OnServer([](server::Player& player) {
    // The day holds this one task, under id 1, which the checks below look up.
    player.Edit<server::TaskDay>() = {
        .day = server::kDays.Current(),
        .tasks = {{.id = 1, .type = int(NpcOrder), .goal = {server::Verb::FinishedTask}}}};
  });
  ASSERT_TRUE(test.PlayUntil([&] { return !ServerPlayer().Get<server::Visitors>().waiting.empty(); }, 70));
  test.Play(2);
  // The server already has a visitor, but none has arrived in view, so the task must not be handed
  // out yet.
  EXPECT_FALSE(Tasks().TypeAcceptedTask.contains(1));
  ASSERT_TRUE(WaitForAVisitor());
  ASSERT_TRUE(Tasks().TypeAcceptedTask.contains(1));

  // Exactly what the visitor asks for is in stock, so the order can be filled at once.
  SetCount(Wish().id, Wish().num);
  Tasks().PerformTask(ConditionOf(Tasks().TypeAcceptedTask.at(1)));
  test.Play(1.5);
  EXPECT_TRUE(person.Sees("TaskArrow"));
  Album::Add("tasks-arrow-visitor");
  Tap("BubbleNpcTask/onClickBtn");
  Tap("NpcTaskDialog/sureBtn", 2);
  EXPECT_EQ(StateOf(Tasks().TypeAcceptedTask.at(1)), TaskState::Completed);
}

TEST_F(PeopleHintsTest, VisitorsWhoWaitTogetherEachHaveTheirOwnWords) {
  OnServer([](server::Player& player) {
    // All four want the same goods for the same coins, so only their ids can make their words
    // differ.
    for (const int id : {1, 2, 3, 4})
      player.Edit<server::Visitors>().waiting[id] = {{kWheat, 2}, {kCoinKey, 30}};
    server::TellVisitors(player);
  });
  std::set<std::string> titles;
  for (const int id : {1, 2, 3, 4}) titles.insert(GameManager::NPCModule().GetNpcDialogTitle(id));
  // The set drops duplicates: two visitors with the same title would leave 3.
  EXPECT_EQ(titles.size(), 4u);
}

TEST_F(PeopleHintsTest, AFullWarehouseLeadsToAVisitorForAWhile) {
  ASSERT_TRUE(WaitForAVisitor());
  const StashType store = GetItemStashType(Wish().id);
  const TaskType kind = store == StashType::Crop ? CropNpcOrderTask : ProductNpcOrderTask;
  const StashModule& stash = GameManager::StashModule();
  // One missing material is enough to rule out the upgrade. It goes before the room is measured,
  // as it could take up space in the same store.
  SetCount(stash.GetUpgradeCost(store).front().id, 0);
  const int room = stash.GetCurLevelMaxCapacity(store) - GameManager::PlayerData().GetNewProductNum(store);
  // The wished item fills its own store to the brim: with space for 100 and 70 taken, 30 are added
  // to what is there of it.
  SetCount(Wish().id, Count(Wish().id) + room);
  Follow(kind);
  EXPECT_TRUE(person.Sees("TaskArrow"));

  // The hint is made three times, for half a minute each.
  for (const bool stays : {true, true, false}) {
    // The clock jumps ahead, and the second of play lets the game notice. The hint outlasts two
    // jumps and is gone after the third.
    test.clock.Step(30);
    test.Play(1);
    EXPECT_EQ(PlaceOf(kind) >= 0, stays);
  }
}

TEST_F(PeopleHintsTest, CardsLeadToHiringAndTheWorkerAsksForATalk) {
  OnServer([](server::Player& player) {
    server::GiveItems(player, {{kNpcCardKey, 50}, {kNpcCurrency1Key, 50}});
  });
  Follow(NpcUnlock);
  Tap("NpcDevelopmentDialog/workers/grace_cora/cultivateBtn", 1);
  Tap("NpcInfoDialog/npcUpgradeBtn/button", 1);
  // This window doesn't have to appear, so it is answered only if it is there.
  if (person.Sees("NpcLevelUpTipDialog")) Tap("NpcLevelUpTipDialog/npcUpgradeBtn/button", 1);
  test.Play(2);
  // The talk is offered out on the island, so the hiring windows are cleared away first.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  ASSERT_TRUE(test.PlayUntil([] { return PlaceOf(NpcConversationTask) >= 0; }, 60));
  Follow(NpcConversationTask);
  EXPECT_TRUE(person.Sees("TaskArrow"));
  Album::Add("tasks-arrow-talk");
}

}  // namespace
}  // namespace game
