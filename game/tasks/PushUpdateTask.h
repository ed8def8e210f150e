// These types of tasks may have made progress. Published on the event bus.
#pragma once
#include <vector>

namespace game {

struct PushUpdateTask {
  std::vector<int> taskTypes;
};

}  // namespace game
