// A long list or grid that only makes the cells that can be seen, and uses them again as it scrolls.
// Its columns stand in the middle. For rows of different kinds or heights there is RecyclingList.
#pragma once
#include "engine/ui/ScrollView.h"
#include "engine/ui/View.h"

namespace engine {

class ListView final : public ScrollView {
 public:
  int columns = 1;  // rows, where it scrolls sideways; 0: as many as fit
  Vec2 cell{0};     // the size of a cell; 0 takes the pattern's
  Vec2 spacing{0};
  float margin = 0;  // free room before the first and after the last cell
  FIELDS(columns, cell, spacing, margin, horizontal, vertical)

  // Shows that many cells; `fill` is told to fill each one when it comes into view. The cells
  // that are there stay, so a press on one goes on.
  void Show(int count, std::function<void(int index, Object& cell)> fill);
  int Count() const { return count_; }
  // Fills the visible cells again.
  void Refresh();
  // The cell that shows that element, or null while it is out of view.
  Object* Cell(int index) const;
  // Moves the element into view.
  void ScrollTo(int index);

  // The object that each cell is a copy of. It must lie below the list and gets hidden.
  void SetPattern(Object& pattern);

  void OnCopied(const Copies& copies) override;

 protected:
  void Scrolled() override;

 private:
  Vec2 Step() const;
  int Columns() const;
  void ShowVisible();
  void PlaceCell(Object& cell, int index);

  Ref<Object> pattern_;
  int count_ = 0, first_ = 0;
  bool stale_ = false;              // the cells show the elements of an earlier Show
  std::vector<Ref<Object>> cells_;  // of the elements from first_ on
  std::function<void(int, Object&)> fill_;
};

// A part of a view that repeats one cell class.
template <class T>
struct List : Ref<ListView> {
  using Ref<ListView>::Ref;

  // grid.Show(goods, [](StashItem& cell, const Goods& g) { cell.SetData(g); });
  template <class Items, class Fill>
  void Show(Items items, Fill fill) const {
    Show(
        std::move(items), [](const auto& item) { return TopicOf(item); }, std::move(fill));
  }
  // The same, for elements without an `id`.
  template <class Items, class IdOf, class Fill>
  void Show(Items items, IdOf idOf, Fill fill) const {
    const int count = static_cast<int>(items.size());
    (*this)->Show(count, [items = std::move(items), idOf, fill](int index, Object& cell) {
      const auto& item = items[static_cast<size_t>(index)];
      Box::Of(&cell)->about = std::invoke(idOf, item);
      fill(*cell.Get<T>(), item);
    });
  }
  // Null while it is out of view.
  T* operator[](int index) const {
    Object* cell = (*this)->Cell(index);
    return cell ? cell->Get<T>() : nullptr;
  }
};

template <class T>
struct FieldKind<List<T>> {
  static constexpr PartType type = [] {
    PartType t = PartKind<Part<ListView>, ListView>::type;
    t.className = "List";
    t.cell = [] { return TypeName<T>(); };
    return t;
  }();
};

}  // namespace engine
