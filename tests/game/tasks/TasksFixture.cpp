// The tasks of the day, their points and chests.
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "server/Realm.h"
#include "server/features/Tasks.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// The game holds such a task back until its visitor has arrived.
bool MayBeHeld(int type, int progress) { return TaskType(type) == TaskType::NpcOrder && progress == 0; }

void TasksOfClient(Facts& facts) {
  const TaskModule& tasks = GameManager::TaskModule();
  for (const auto& [id, task] : tasks.TypeAcceptedTask) {
    const TaskCondition& goal = ConditionOf(task);
    // TasksOfServer() passes over the same tasks. If just one side did, a visitor still on the way
    // would look like a difference between client and server.
    if (MayBeHeld(goal.condtype(), goal.condprogress())) continue;
    facts.Add("task {} at {}, claimed {}", id, goal.condprogress(), StateOf(task) == TaskState::Claimed);
  }
  for (const ws::TaskCommonInfo& offer : tasks.TypeAccessibleTask)
    facts.Add("task {} is offered", offer.taskid());
  // The client is asked chest by chest, while the server keeps a list of those opened. Only open
  // ones are told, in the same words on both sides.
  for (const ChestType chest : kChestTypes) {
    if (tasks.GetChestIsClaimed(chest)) facts.Add("task chest {} is open", int(chest));
  }
  facts.Add("task points {}", tasks.TaskPoints);
}

void TasksOfServer(server::Player& player, Facts& facts) {
  const auto& day = player.Get<server::TaskDay>();
  for (const server::DailyTask& task : day.tasks) {
    // An offered task yields this one fact, without progress, because the client too keeps its
    // offers apart from the accepted tasks.
    if (task.isOffered)
      facts.Add("task {} is offered", task.id);
    else if (!MayBeHeld(task.type, task.progress))
      facts.Add("task {} at {}, claimed {}", task.id, task.progress, task.isClaimed);
  }
  for (const int chest : day.openedChests) facts.Add("task chest {} is open", chest);
  facts.Add("task points {}", day.points);
}

const FeatureFixture kTasks({.ofClient = TasksOfClient, .ofServer = TasksOfServer});

}  // namespace
}  // namespace game
