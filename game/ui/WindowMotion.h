// How every window comes and goes, while the mask behind it darkens and lights up. Bubbles go in the same
// way. Nothing shows through a window: it is solid from its first picture on, and where one takes the place
// of another, that is gone by then.
#pragma once
#include "engine/scene/Object.h"

namespace game {

struct WindowMotion {
  // Such a window has no edges, and neither grows nor shrinks.
  static bool FillsScreen(const engine::Object& window);
  static void Open(engine::Object& window);
  // Ends what is still leaving there. False when nothing is.
  static bool TakePlace(engine::Object& window);
  // It is gone at once, however it closes: only its last picture shrinks before the player's eyes.
  static void Close(engine::Object& window);
  // The same for a frame at the screen's lower edge, which goes back below it.
  static void Sink(engine::Object& frame);
};

}  // namespace game
