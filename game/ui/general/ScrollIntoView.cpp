/*
 * Finds how far a cell sticks out of its list's view and scrolls the list by that much.
 */
#include "game/ui/general/ScrollIntoView.h"

#include "engine/animation/Tween.h"
#include "engine/ui/ScrollView.h"

namespace game {
namespace {

// By how much the list has to scroll.
Vec2 WayIntoView(Box& cell, ScrollView& list) {
  const Rect shown = cell.OnScreen(), view = list.GetBox().OnScreen();
  const Vec2 corner(shown.x, shown.y), low(view.x, view.y);
  // In a view from 0 to 100, a cell of 20 may begin at 80 at most; at 90 it is 10 beyond. The
  // maximum keeps the limits in order for a cell larger than the view, which is aligned at its low
  // corner.
  const Vec2 beyond = corner - glm::clamp(corner, low, glm::max(low, low + view.Size() - shown.Size()));
  // From screen units to the cell's own; the offset counts the other way vertically.
  return beyond * Vec2(1, -1) * cell.Size() / shown.Size();
}

}  // namespace

void ScrollIntoView(Object& cell, float seconds, std::function<void()> then) {
  auto* list = cell.GetInParent<ScrollView>();
  const Vec2 way = list ? WayIntoView(*Box::Of(&cell), *list) : Vec2(0);
  // Also taken when there is no list. `then` must not be empty.
  if (glm::length(way) <= 1) return then();
  Tween::To<&ScrollView::Offset, &ScrollView::SetOffset>(list, list->Offset() + way, seconds,
                                                         {.onComplete = std::move(then)});
}

}  // namespace game
