// When the player has last set something going: sown, made, built or paid for something. For a moment they
// look at what becomes of it, and news that can wait does so.
#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/shell/PerSignIn.h"

namespace game {

struct LastDeed : PerSignIn {
  double time = -100;

  void Note() { time = engine::Run::Get<engine::Clock>().Time(); }
  bool IsRecent() const {
    constexpr double kSeconds = 10;
    return engine::Run::Get<engine::Clock>().Time() < time + kSeconds;
  }
};

}  // namespace game
