// The expedition's own pieces of its panel, and who walks there.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Button.h"

namespace game {

struct IslandGoodsData;
struct IsLandAreaConfData;
struct IslandPlace;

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
  int state = 0;        // 1: it has been built
  IVec3 size{1, 0, 1};  // in cells
  // People may walk over it.
  void SetNavMeshObstacle(bool on) {}
  // It is repaired, or isn't after all: it looks like that, and has that state.
  void ChangeState() { state = 1; }
  void RollbackState() { state = 0; }
  // It was cleared away; what it has to tell comes after it.
  void Destroy() { object->Destroy(); }
};

// Pending
struct IslandController {
  // The player's figure, or null. It goes there, and clears that away.
  static Object* IsLandRole() { return nullptr; }
  static void MoveTarget(IslandConstruction& target, const IslandGoodsData& goods) {}
  static void StopNpc() {}
  // These stand there again, and that area is in the clouds.
  static void SpawnIsland(const std::vector<IslandPlace>& places) {}
  static void SpawnIslandCloudById(const IsLandAreaConfData& area) {}
  // Floats over it until the player's next tap.
  static void AddArrow(Object& target) {}
  // All stands that the first lesson is about.
  static bool IsReadyForGuide() { return false; }
};

}  // namespace game
