// These types of tasks may have made progress. Published on the event bus.
#pragma once
#include <vector>

#include "game/rules/TaskType.h"

namespace game {

struct PushUpdateTask {
  std::vector<TaskType> taskTypes;
};

}  // namespace game
