// When the player has last let a hint or a task's "Go" lead them somewhere. They are on their way to what
// they have chosen then, and nothing else calls them away.
#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/shell/PerSignIn.h"

namespace game {

struct FollowedHint : PerSignIn {
  double time = -100;

  void Note() { time = engine::Run::Get<engine::Clock>().Time(); }
  bool IsRecent() const {
    constexpr double kSeconds = 15;  // to get there, look, and tap
    return engine::Run::Get<engine::Clock>().Time() < time + kSeconds;
  }
};

}  // namespace game
