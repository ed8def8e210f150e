/*
 * Plays the clip named after a building's construction phase, and hides the building when the last
 * one ends.
 */
#include "game/scene/world/BuildBuildingModel.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"

namespace game {

void BuildBuildingModel::PlayerBuildingAnimation(BuildingModelType type, bool whole) {
  if (std::exchange(currentType_, type) == type) return;
  const auto end = [this, type] {
    if (type == BuildingModelType::Finish) object->SetActive(false);
  };
  object->GetOrAdd<Animator>()->Play(EnumName(type), {.from = whole ? 0.f : 1.f, .onEnd = end});
}

}  // namespace game
