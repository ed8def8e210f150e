/*
 * Moves a scroll view from page to page. ScrollToPage is the one way to change the page: SetPages
 * uses it when the current page has gone, and OnEndDrag to settle on a page after a drag.
 */
#include "game/ui/widgets/PageView.h"

#include "engine/ui/View.h"

namespace game {

WIDGET(PageView)

void PageView::SetPages(int count) {
  pages_ = std::max(count, 0);
  Content().SetSizeDelta({float(pages_) * PageWidth(), 0});
  Content().SetAnchors({0, 0}, {0, 1});
  if (current_ >= pages_) ScrollToPage(std::max(pages_ - 1, 0), 0);
}

void PageView::ScrollToPage(int index, float seconds, std::function<void()> onArrival) {
  if (index < 0 || (index >= pages_ && index > 0)) return;
  move_.Kill();
  // Current() names the new page from the start of the slide, so a drag in the middle of it is
  // measured from there.
  const int before = std::exchange(current_, index);
  const float target = float(index) * PageWidth();
  // A finger that holds a slide up only delays its arrival.
  if (onArrival || before != index) onArrival_ = std::move(onArrival);
  const auto arrive = [this, target] {
    SetOffset({target, 0});
    // Emptied before the call, so that the callback can start another scroll with its own
    // onArrival.
    if (const auto call = std::exchange(onArrival_, nullptr)) call();
  };
  const auto moveTo = [this](float x) { SetOffset({x, 0}); };
  if (seconds <= 0)
    arrive();
  else
    move_ = Tween::Value<float>(this, Offset().x, target, seconds, moveTo,
                                {.ease = Ease::OutQuad, .onComplete = arrive});
  if (before != index) onPageChanged.Raise(index);
}

void PageView::OnBeginDrag(const PointerEvent& event) {
  move_.Kill();
  ScrollView::OnBeginDrag(event);
}

void PageView::OnEndDrag(const PointerEvent& event) {
  ScrollView::OnEndDrag(event);
  // A sixth of a page is enough of a hint.
  const float pulled = Offset().x / std::max(PageWidth(), 1.f) - float(current_);
  // On page 2 with pages 500 wide, letting go at 1100 is 0.2 of a page and moves on to page 3. At
  // 1050 it is 0.1, and page 2 slides back.
  const int step = pulled > 0.16f ? 1 : pulled < -0.16f ? -1 : 0;
  ScrollToPage(std::clamp(current_ + step, 0, std::max(pages_ - 1, 0)));
}

}  // namespace game
