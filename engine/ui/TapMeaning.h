// Two quick taps are meant for one thing: for what the player saw before the first. That may have changed
// under the finger meanwhile, by a row that moved up or a button that goes on with the next order. So
// Pointers compare what a button means now with what it meant then, and where that differs the second tap
// does nothing.
//
// In a list that is what is written and pictured on the button's row, but for numbers: buying five of the
// same stays quick. Any button may say what it is about: see Button::about.
//
// The second tap may also be for another row, which stood there when the first came: after "Accept" all rows
// below move up.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/scene/Entity.h"

namespace engine {

class Object;

struct TapMeaning {
  struct Row {
    Rect place;  // in the window
    std::string seen;
  };

  std::string seen;
  Ref<Object> list;       // null for a button outside of lists
  Vec2 length{0};         // of the list: rows that come or go move the others
  std::vector<Row> rows;  // of the list, as they stood

  // Nothing, where it isn't a button.
  static TapMeaning Of(const Object* touched);
  // Whether that button's row stood elsewhere in the same list, so that a finger there was aiming at another.
  bool HasMoved(const Object* button) const;
};

}  // namespace engine
