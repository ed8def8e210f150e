// Small parts for a harbor that moves, which its templates may name.
#pragma once
#include <string>

#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/View.h"

namespace game {

// Plays the Animator of its own object.
class HarborAnimCall : public Component {
 public:
  void PlayIdleAnim() { Play("Idle"); }
  void PlayReadyAnim() { Play("Ready"); }
  void PlayFlyAnim() { Play("Fly"); }

 private:
  void Play(std::string_view clip);
};

// What hangs on a crane's hook.
class TrainHookInfo : public Image {
 public:
  void SetHookIcon(std::string icon) { sprite = std::move(icon); }
};

}  // namespace game
