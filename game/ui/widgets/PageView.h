// Pages beside each other: a finger or a call moves on to the next.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/ScrollView.h"

namespace game {

class PageView : public ScrollView {
 public:
  PageView() { horizontal = true, vertical = false; }

  // What lies in the content at x = index × PageWidth() is that page.
  void SetPages(int count);
  int Pages() const { return pages_; }
  int Current() const { return current_; }
  float PageWidth() const { return GetBox().Size().x; }
  // 0 seconds: at once, and onArrival is called before it returns.
  void ScrollToPage(int index, float seconds = 0.25f, std::function<void()> onArrival = nullptr);

  Signal<int> onPageChanged;

  void OnBeginDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 private:
  int pages_ = 0, current_ = 0;
  Tween move_;
  std::function<void()> onArrival_;
};

}  // namespace game
