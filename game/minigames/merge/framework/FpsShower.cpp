/*
 * Averages the frame rate over at least half a second of unscaled time, so that slowed or halted
 * game time doesn't bend it, and shows it rounded.
 */
#include "game/minigames/merge/framework/FpsShower.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace game {

VIEW(FpsShower, View)

void FpsShower::Start() { since_ = Run::Get<Clock>().UnscaledTime(); }

void FpsShower::Update() {
  constexpr double kInterval = 0.5;
  const double now = Run::Get<Clock>().UnscaledTime(), passed = now - since_;
  ++frames_;
  if (passed < kInterval) return;
  label->Set(fmt::format("Fps:{}", int(std::nearbyint(frames_ / passed))));
  frames_ = 0;
  since_ = now;
}

}  // namespace game
