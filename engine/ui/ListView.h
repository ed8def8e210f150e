// A long list or grid that only makes the cells that can be seen, and uses them again as it scrolls.
// Its columns stand in the middle. For rows of different kinds or heights there is RecyclingList.
#pragma once
#include <optional>

#include "engine/ui/ScrollView.h"
#include "engine/ui/View.h"

namespace engine {

class ListView final : public ScrollView {
 public:
  int columns = 1;  // rows, where it scrolls sideways; 0: as many as fit
  Vec2 cell{0};     // the size of a cell; 0 takes the pattern's
  Vec2 spacing{0};
  float margin = 0;  // free room before the first and after the last cell
  // For cells that one stroke works: nothing is out of sight. What doesn't fit gets smaller, in more columns.
  bool fits = false;
  // As a shelf shows how much more it would hold: places stand ready up to the end of what is in sight.
  bool isShelf = false;
  // For a list that changes while the player taps in it: each tick answers somebody, a friend takes goods off
  // the stall, or a task goes behind the others as its reward is claimed. Rows keep their places, whatever
  // they are sorted by. Whatever goes leaves its place to the next new one. The others don't close up as long
  // as one of them is in sight.
  bool keepsPlaces = false;
  std::function<void(Object& cell)> showGap;  // in the place of a row that has gone; else that is bare
  FIELDS(columns, cell, spacing, margin, fits, isShelf, keepsPlaces, horizontal, vertical)

  // Shows rows about those; `fill` is told to fill the cell of each one when it comes into view. The cells
  // that are there stay, so a press on one goes on.
  void Show(const std::vector<Topic>& rows, std::function<void(int row, Object& cell)> fill);
  // The same, where nobody needs to know what they are about.
  void Show(int count, std::function<void(int row, Object& cell)> fill) {
    Show(std::vector<Topic>(static_cast<size_t>(std::max(count, 0))), std::move(fill));
  }
  // Something comes out of that part of a row, for so many seconds. Until then the row stays as it was, even
  // if it has gone, and no other comes in its place. Returns the row, or null outside a list.
  static Object* HandsOver(const Object& part, float seconds);
  // The next rows stand as they come.
  void SortAnew() { isNew_ = true; }
  // Where the row about that stands, or -1.
  int Find(Topic about) const;
  int Count() const { return static_cast<int>(places_.size()); }
  // Fills the visible cells again.
  void Refresh();
  // The cell that shows that element, or null while it is out of view.
  Object* Cell(int index) const;
  // Moves the element into view.
  void ScrollTo(int index);

  // The object that each cell is a copy of. It must lie below the list and gets hidden.
  void SetPattern(Object& pattern);

  void Paint(Painter& painter) override;
  void OnCopied(const Copies& copies) override;
  void OnDisable() override { SortAnew(); }

 protected:
  void Scrolled() override;
  Vec4 Beyond() override;

 private:
  struct RowPlace {
    Topic about;
    std::optional<int> row;  // none once it is gone
    double handsOver = 0;    // until that moment
    Topic gives;             // who does that
    Vec2 behind{0};          // from where it belongs to where it is while the rows close up
    bool IsEmpty() const { return !row; }
  };
  Vec2 WholeCell() const;
  Vec2 Step() const;
  int Columns() const;
  Vec2 PlaceOf(int index) const;
  void Fit();
  void ShowPlaces();
  void CloseUp();
  void ShowVisible();
  void Fill(int index);
  void PlaceCell(Object& cell, int index);

  Ref<Object> pattern_;
  std::vector<RowPlace> places_;
  bool isNew_ = true;
  float scale_ = 1;  // of the cells that have to fit
  int first_ = 0;
  bool stale_ = false;              // the cells show the elements of an earlier Show
  std::vector<Ref<Object>> cells_;  // of the elements from first_ on
  std::function<void(int, Object&)> fill_;
};

// A part of a view that repeats one cell class.
template <class T>
struct List : Ref<ListView> {
  using Ref<ListView>::Ref;

  // grid.Show(goods, [](StashItem& cell, const Goods& g) { cell.SetData(g); });
  // `fill` is kept for cells that come into view later: it must own whatever it uses.
  template <class Items, class Fill>
  void Show(Items items, Fill fill) const {
    Show(
        std::move(items), [](const auto& item) { return TopicOf(item); }, std::move(fill));
  }
  // The same, for elements without an `id`.
  template <class Items, class IdOf, class Fill>
  void Show(Items items, IdOf idOf, Fill fill) const {
    std::vector<Topic> rows;
    for (const auto& item : items) rows.emplace_back(std::invoke(idOf, item));
    (*this)->Show(rows, [items = std::move(items), fill](int row, Object& cell) {
      std::invoke(fill, *cell.Get<T>(), items[static_cast<size_t>(row)]);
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
