// What the messages about tasks mean.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/TaskType.h"

namespace game {

enum class TaskState { UnCompleted, Completed, Claimed };
enum class TaskMainType { Accepted, Miss };  // Miss: offered in the hall
enum class TaskKindType { Main, Branch };

using TaskCondition = ws::TaskConditionInfo;

inline TaskType TypeOf(const TaskCondition& condition) { return TaskType(condition.condtype()); }
// A hint about a target: goods, a building, a friend or whatever hints of that type are about. It may name
// the kind of building that it leads to, and which one of them.
inline TaskCondition HintTo(TaskType type, int target, int unitId = 0, int64_t uid = 0) {
  TaskCondition hint;
  hint.set_condtype(int(type));
  hint.set_condneedid(target);
  hint.set_unitid(unitId);
  hint.set_uniqueunitid(uid);
  return hint;
}
// The first one: it decides on a task's title, picture and target.
inline const TaskCondition& ConditionOf(const ws::TaskCommonInfo& task) {
  return task.taskcondinfo().empty() ? TaskCondition::default_instance() : task.taskcondinfo(0);
}
// What can't be right counts as over.
inline TaskState StateOf(const ws::TaskCommonInfo& task) {
  const int status = task.taskinfo().medaltaskstatus();
  return status == 0 || status == 1 ? TaskState(status) : TaskState::Claimed;
}

}  // namespace game
