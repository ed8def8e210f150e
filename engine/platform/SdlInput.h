// Turns SDL's events into ours. SDL's own state of mouse and keys is never asked: events that a test pushes
// don't change it.
#pragma once
#include <SDL_events.h>

#include <array>
#include <optional>

#include "engine/platform/Input.h"

namespace engine {

class SdlInput {
 public:
  // Nothing for events that aren't input, and for fingers beyond the tenth. `scale` is pixels per SDL's
  // screen unit.
  std::optional<InputEvent> Translate(const SDL_Event& event, IVec2 windowSize, float scale);
  // In seconds, of an event that a poll at `now` has found. Both times are SDL's ticks.
  static double Age(const SDL_Event& event, uint32_t lastPoll, uint32_t now);

 private:
  int FingerNumber(const SDL_TouchFingerEvent& event);
  std::array<std::optional<SDL_FingerID>, Input::kMaxFingers> fingers_;
  Vec2 mouse_{0};
};

}  // namespace engine
