// A long list whose rows are of several kinds and as high as they turn out to be: chat, mail, rankings. Only
// the rows in view exist. Features derive from OsaListBase, which keeps the rows' data.
//
// The lines below it in a template are its kinds of rows. A row is as wide as the list, and is measured after
// it was filled and whenever it grows or shrinks, so `column fitHeight` makes it follow its text. The same
// holds sideways with horizontal=true vertical=false. Whatever changes, what the player looks at stays put.
#pragma once
#include <map>

#include "engine/animation/Tween.h"
#include "engine/core/Fields.h"
#include "engine/ui/ScrollView.h"

namespace engine {

// Makes a line below a list a decoration instead of a row. The decoration moves with one of the content's
// ends.
class ConstraintInfo final : public Component {
 public:
  // How far it moves for each unit of the content's inset: above 0 from the list's end, else from its start.
  Vec2 constraint{0};
  FIELDS(constraint)

  Vec2 origin{0};
};

class RecyclingList : public ScrollView {
 public:
  Vec2 spacing{0};
  float margin = 0;            // free room before the first and after the last row
  float DistanceOffsetY = 80;  // the gap that PullDown and PullUp open
  FIELDS(spacing, margin, DistanceOffsetY, horizontal, vertical)

  int Count() const { return static_cast<int>(sizes_.size()); }
  // The object that shows the row, or null while it is out of view.
  Object* Row(int index) const;
  // The indices of the rows in view, in order.
  std::vector<int> VisibleRows() const;
  bool IsAtEnd();
  // Fills the rows in view again, or one of them. They stay the same objects, and a press on one goes on.
  void Refresh();
  void Refresh(int index);

  // Brings the point `pivot` of the row to the point `place` of the list, as far as the list's ends allow;
  // 0 is the start of each and 1 the end.
  void ScrollTo(int index, float place = 0, float pivot = 0);
  void ScrollToEnd() { ScrollTo(Count() - 1, 0, 1); }
  // A finger, the wheel or another call ends it on the way, and `onArrival` is not called then.
  void SmoothScrollTo(int index, float seconds, float place = 0, float pivot = 0,
                      std::function<void()> onArrival = nullptr);

  // --- Pulling for more ---
  // It was pulled past its start (1) or its end (-1) and let go, or the wheel was turned on there.
  Signal<int> onPullReleased;
  // Open a gap with a spinner before the first row, or after the last.
  void PullDown();
  void PullUp();
  // Closes a gap, the first one if both are open; lets it be dragged again, and finishes.
  void PullComplete();
  virtual void FinishPullToRefresh() { OnItemsUpdated.Raise(); }
  Signal<> OnItemsUpdated;

  // The object that rows of one more kind are copies of. It must lie below the list and gets hidden.
  void AddKind(Object& pattern);

  void Awake() override;
  void LateUpdate() override;
  void Paint(Painter& painter) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override;
  void OnCopied(const Copies& copies) override;

 protected:
  // The place of the row's kind among the template's lines.
  virtual int KindOfRow(int index) const = 0;
  virtual void RowCreated(Object& row, int index) = 0;
  virtual void FillRow(Object& row, int index) = 0;
  virtual void OnPullReleased(int sign) { onPullReleased.Raise(sign); }

  // To be told once the data has changed. keepEnd: a list that shows its end goes on showing it.
  void RowsReset(int count, bool keepEnd);
  void RowsInserted(int index, int count, bool keepEnd);
  void RowsRemoved(int index, int count, bool keepEnd);

  void Scrolled() override;

 private:
  struct Lent {
    Ref<Object> object;
    int kind = 0;
    bool filled = false;
  };
  // What stays put while sizes change: a point of a row, at a distance from the start of the view.
  struct Anchor {
    int row = 0;
    float pivot = 0, at = 0;
  };

  int Along() const { return horizontal ? 0 : 1; }
  float ViewSize() const { return GetBox().Size()[Along()]; }
  float Guess(int index) const;
  Anchor AnchorInView() const;
  Anchor AnchorAtEnd() const { return {Count() - 1, 1, ViewSize() - margin - endGap_}; }
  float OffsetFor(const Anchor& anchor) const;
  std::pair<int, int> RowsInView() const;
  void Renumber(int from, int removed, int added);
  void Arrange(Anchor anchor);
  void SumSizes();
  bool ShowRows();
  Lent Lend(int index);
  void TakeBack(const Lent& cell);
  void Fill(Lent& cell, int index);
  void SetGaps(float start, float end);
  void MoveDecorations();

  std::vector<Ref<Object>> patterns_;
  std::vector<float> sizes_;      // guessed until a row is first shown
  std::vector<float> starts_{0};  // of each row in the content, and of one after the last
  std::map<int, Lent> shown_;
  std::vector<Lent> spare_;
  Vec2 arrangedFor_{0};  // the list's size
  bool arranging_ = false;

  float startGap_ = 0, endGap_ = 0;
  bool isPullDown_ = false, isPullUp_ = false;
  double wheelRestsAt_ = 0;  // unscaled time
  Tween closing_, glide_;
  int glideRow_ = 0;
};

}  // namespace engine
