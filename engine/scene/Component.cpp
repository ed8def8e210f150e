/*
 * Keeps a component's enabled flag, its stop source and its delayed calls, and edits the World's
 * lists of timed calls directly.
 */
#include "engine/scene/Component.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"

namespace engine {

void Component::SetEnabled(bool enabled) {
  enabled_ = enabled;
  // Before Awake only the flag is stored; Object reads it after waking the component.
  if (!awake_ || !object->Active() || enabled == running_) return;
  World& world = Run::Get<World>();
  enabled ? world.Enable(*this) : world.Disable(*this);
}

std::stop_token Component::Life() {
  // Made on first demand. After destruction the new source is stopped at once, so a late caller
  // gets a stopped token.
  if (!life_.stop_possible()) {
    life_ = std::stop_source();
    if (Gone()) life_.request_stop();
  }
  return life_.get_token();
}

void Component::Invoke(float seconds, std::function<void()> call, float interval) {
  auto& world = Run::Get<World>();
  const double due = Run::Get<Clock>().Time() + seconds;
  world.timed_.push_back({this, due, interval, std::move(call)});
  world.nextTimed_ = std::min(world.nextTimed_, due);
}

void Component::CancelInvokes() {
  for (World::TimedCall& timed : Run::Get<World>().timed_) {
    if (timed.owner.Get() == this) timed.owner = nullptr;
  }
}

}  // namespace engine
