// What an input method is making up, such as "ni hao" before it becomes 你好. No field has it in its text
// yet: what is chosen arrives as InputEvent::Text.
#pragma once
#include <string>

#include "engine/core/Math.h"

namespace engine {

struct Composition {
  std::string text;
  size_t caret = 0;  // in its bytes
  // Where it is written, in window pixels. The method shows its choices beside that.
  Rect place;
};

}  // namespace engine
