#include "game/ui/widgets/TakenFromList.h"

#include "engine/ui/Box.h"

namespace game {
namespace {

// Who has left the list at its end, and nowhere else, still scrolls it.
bool IsBeside(const ListView& list, Vec2 at) {
  const Rect area = list.GetBox().OnScreen();
  return list.horizontal ? at.y < area.y || at.y >= area.Top() : at.x < area.x || at.x >= area.Right();
}

bool MeansList(ListView& list, const PointerEvent& event) {
  constexpr double kRest = 0.3;  // seconds
  constexpr float kSlant = 2;    // a way to where the thing is needed may lead along the list, too
  const int along = list.horizontal ? 0 : 1;
  const Vec2 way = glm::abs(event.position - event.pressPosition);
  return list.Range()[along] > 0 && event.HeldSeconds() < kRest && way[along] > kSlant * way[1 - along] &&
         !IsBeside(list, event.position);
}

}  // namespace

void TakenFromList::OnBeginDrag(const PointerEvent& event) {
  scrolls_ = MeansList(InList(), event);
  scrolls_ ? InList().OnBeginDrag(event) : Take(event);
}

void TakenFromList::OnDrag(const PointerEvent& event) {
  if (scrolls_ && IsBeside(InList(), event.position)) {
    scrolls_ = false;
    InList().TakeBack();  // also so that this is in sight again: a list throws away what it has scrolled out
    Take(event);
  }
  scrolls_ ? InList().OnDrag(event) : Carry(event);
}

void TakenFromList::OnEndDrag(const PointerEvent& event) {
  std::exchange(scrolls_, false) ? InList().OnEndDrag(event) : Drop();
}

}  // namespace game
