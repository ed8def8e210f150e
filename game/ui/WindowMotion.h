// How every window comes and goes, while the mask behind it darkens and lights up.
#pragma once
#include "engine/scene/Object.h"

namespace game {

struct WindowMotion {
  static void Open(engine::Object& window);
  // It takes no more taps, and is destroyed at the end.
  static void Close(engine::Object& window);
};

}  // namespace game
