// What a figure does with its arms and legs. The numbers are the names of its clips.
#pragma once
#include "engine/animation/Animator.h"

namespace game {

enum class NpcPose {
  Idle,
  Move,
  Wave,
  Scratch,
  Lament,
  Festivities,
  Catch,  // is lifted
  CatchIdle,
  CatchLand,
  Angry,
  Impact,
  Hammer,
  Water,
  Scatter,
  Run,
  Sleep,
  Call,
  Operate,
  BicycleIdle,
  Sit,
};

// One that is going on isn't begun anew.
inline void PlayPose(Object& figure, NpcPose pose) {
  const std::string clip = std::to_string(int(pose));
  if (Animator* animator = figure.Get<Animator>(); animator && animator->Playing() != clip)
    animator->Play(clip, {.fade = 0.2f});
}

}  // namespace game
