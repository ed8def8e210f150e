// How every window comes and goes, while the mask behind it darkens and lights up. Bubbles go in the same
// way.
#pragma once
#include "engine/scene/Object.h"

namespace game {

struct WindowMotion {
  // Such a window has no edges, and neither grows nor shrinks.
  static bool FillsScreen(const engine::Object& window);
  // One that fills the screen, and comes at once after another that did, takes its place: the island doesn't
  // flash between them.
  static void Open(engine::Object& window);
  // It goes at once.
  static void End(engine::Object& window);
  // It takes no more taps, and is destroyed at the end. For the part `solid` of its way it doesn't fade: else
  // the island would show between its words.
  static void Close(engine::Object& window, float solid = 0.6f);
};

}  // namespace game
