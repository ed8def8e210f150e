// Clouds that cover the screen while the scene changes, and take every tap and the back key meanwhile. All
// ways lead through them: what the player leaves stays as it is until they have closed, and what is new is
// whole before they part.
#pragma once
#include <functional>

#include "engine/core/Task.h"
#include "engine/scene/Entity.h"

namespace game {

class CloudCurtain;

// Published as they begin to close. What is said in passing goes with the place that it was said in.
struct CloudsCome {};

class CloudMaskUI {
 public:
  // Each takes 0.4 seconds, and begins when the movement before it has ended. Asking for what holds already
  // does nothing.
  void CloudIn(bool showText);
  void CloudOut();
  // Until they have closed, or parted: on a slow machine that takes longer. A way that began in an earlier
  // sign-in ends here: its clouds have been lifted, and the next one leads home.
  engine::Task<> Settled(std::stop_token stop) const;
  // Until they hide nothing: what the player has won is shown then.
  engine::Task<> Parted(std::stop_token stop) const;
  // Closes, changes what they hide, and parts again.
  engine::Task<> Pass(std::function<void()> change);
  bool IsAnimationPlaying() const;
  // The clouds hide the scene, or part of it.
  bool IsCovering() const;

 private:
  engine::Ref<CloudCurtain> curtain_;
};

}  // namespace game
