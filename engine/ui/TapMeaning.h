// Two quick taps are meant for one thing: for what the player saw before the first. That may have changed
// under the finger meanwhile, by a row that moved up or a button that goes on with the next order. So
// Pointers compare what a button means now with what it meant then, and where that differs the second tap
// does nothing.
//
// In a list that is what is written and pictured on the button's row, but for numbers: buying five of the
// same stays quick. Any button may say what it is about: see Button::about.
#pragma once
#include <string>

#include "engine/core/Math.h"

namespace engine {

class Object;

struct TapMeaning {
  std::string seen;
  Vec2 list{0};  // the list's length: rows that come or go move the others

  // Nothing, where it isn't a button.
  static TapMeaning Of(const Object* touched);
};

}  // namespace engine
