// The expedition's own pieces of its panel, and who walks there.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Button.h"

namespace game {

struct IslandGoodsData;

// Pending: the bar while the island loads.
class IsLandLoadUi : public Component {
 public:
  void OpenSilder(float loadTime) {}
  void SetSlider(float value) {}
  Task<> CloseSilder() { return {}; }
};

// Pending: a tap is to choose the next multiplier.
class MultiplyButton : public Button {
 public:
  void InitMultiply(int multiplier) { text = fmt::format("x{}", multiplier); }
};

// Pending: something that stands there.
class IslandConstruction : public Component {
 public:
  int id = 0;  // in the layout
  int goodId = 0;
  int state = 0;  // 1: it has been built
  // People may walk over it.
  void SetNavMeshObstacle(bool on) {}
};

// Pending
struct IslandController {
  // The player's figure goes there, and clears it away.
  static void MoveTarget(IslandConstruction& target, const IslandGoodsData& goods) {}
  static void StopNpc() {}
};

}  // namespace game
