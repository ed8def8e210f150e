// How a building of the island activity goes up: the clips "Start", "Hold", "Complete" and "Finish" of the
// Animator beside it. After the last one it is gone.
#pragma once
#include "engine/scene/Object.h"

namespace game {

enum class BuildingModelType { None, Start, Hold, Complete, Finish };

class BuildBuildingModel : public Component {
 public:
  // Without `whole` it is at the phase's end at once. Nothing happens for the phase that it is in.
  void PlayerBuildingAnimation(BuildingModelType type, bool whole);

 private:
  BuildingModelType currentType_ = BuildingModelType::None;
};

}  // namespace game
