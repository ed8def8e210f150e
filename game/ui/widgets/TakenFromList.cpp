#include "game/ui/widgets/TakenFromList.h"

#include "engine/ui/Box.h"

namespace game {
namespace {

bool MeansList(ListView& list, const PointerEvent& event) {
  constexpr double kRest = 0.3;  // seconds
  constexpr float kSlant = 2;    // a way to where the thing is needed may lead along the list, too
  const int along = list.horizontal ? 0 : 1;
  const Vec2 way = glm::abs(event.position - event.pressPosition);
  return list.Range()[along] > 0 && event.HeldSeconds() < kRest && way[along] > kSlant * way[1 - along];
}

// Who has left the list at its end still scrolls it.
bool LeavesAtSide(const ListView& list, const PointerEvent& event) {
  const Rect area = list.GetBox().OnScreen();
  const Vec2 at = event.position;
  return area.Contains(at - event.delta) &&
         (list.horizontal ? at.y < area.y || at.y >= area.Top() : at.x < area.x || at.x >= area.Right());
}

}  // namespace

void TakenFromList::OnBeginDrag(const PointerEvent& event) {
  scrolls_ = MeansList(InList(), event);
  scrolls_ ? InList().OnBeginDrag(event) : Take(event);
}

void TakenFromList::OnDrag(const PointerEvent& event) {
  if (scrolls_ && LeavesAtSide(InList(), event)) {
    OnEndDrag(event);
    Take(event);
  }
  scrolls_ ? InList().OnDrag(event) : Carry(event);
}

void TakenFromList::OnEndDrag(const PointerEvent& event) {
  std::exchange(scrolls_, false) ? InList().OnEndDrag(event) : Drop();
}

}  // namespace game
