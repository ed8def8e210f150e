// The expedition's own pieces of its panel, and who walks there.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Button.h"

namespace game {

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

// Pending
struct IslandController {
  static void StopNpc() {}
};

}  // namespace game
