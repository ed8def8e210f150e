// The clouds over locked plots.
#pragma once

namespace game {

// Pending
class MapLockedCloudGroup {
 public:
  static void OperatorAllCloud(bool show) {}
};

}  // namespace game
