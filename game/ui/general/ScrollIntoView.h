// A tap on a cell that the edge of its list cuts off brings all of it into view:
//
//   ScrollIntoView(*object, 0.1f, [self = Ref(this)] { … });
#pragma once
#include <functional>

#include "engine/scene/Object.h"

namespace game {

// `then` is called once the cell stands there, at once if it already does.
void ScrollIntoView(Object& cell, float seconds, std::function<void()> then);

}  // namespace game
