/*
 * Turns a press into one tap or one swipe, whichever comes first; the next press clears the mark.
 */
#include "game/ui/general/SwipeArea.h"

#include "engine/ui/Pointer.h"
#include "engine/ui/View.h"

namespace game {

WIDGET(SwipeArea)

void SwipeArea::OnPointerClick(const PointerEvent&) {
  if (!std::exchange(isUsed_, true)) onTap.Raise();
}

void SwipeArea::OnDrag(const PointerEvent& event) {
  // Sideways steps of one unit or less don't use up the press.
  if (std::abs(event.delta.x) > 1 && !std::exchange(isUsed_, true)) onSwipe.Raise(event.delta.x > 0 ? 1 : -1);
}

}  // namespace game
