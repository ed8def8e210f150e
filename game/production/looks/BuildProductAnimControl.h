// A building that makes things moves and smokes.
#pragma once
#include "engine/animation/Animator.h"

namespace game {

struct BuildProductAnimControl {
  static void BuildingAnimationStatus(const Object& building, bool producing) {
    Animator* animator = building.Get<Animator>();
    const std::string_view clip = producing ? "Work" : "Idle";
    if (animator && animator->Playing() != clip) animator->Play(clip);
  }
};

}  // namespace game
