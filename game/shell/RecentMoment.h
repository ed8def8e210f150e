// When something has last happened that counts for a while, such as a deed after which the player wants to be
// left alone. Each kind derives from this, and says for how long.
#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/shell/PerSignIn.h"

namespace game {

class RecentMoment : public PerSignIn {
 public:
  void Note() { time_ = engine::Run::Get<engine::Clock>().Time(); }
  bool IsRecent() const { return engine::Run::Get<engine::Clock>().Time() < time_ + seconds_; }

 protected:
  explicit RecentMoment(double seconds) : seconds_(seconds) {}

 private:
  double seconds_;
  double time_ = -100;
};

}  // namespace game
