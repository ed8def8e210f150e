/*
 * Shows a long list with objects for only the rows in view, and lends those that leave it to
 * others of their kind. sizes_ has the length of each row, guessed from its pattern until it is
 * measured, and starts_ is summed from that. Changes, scrolling and jumps take one path: an Anchor
 * names a row and its place in the view, and Arrange then sums, scrolls, fills and measures until
 * the sizes hold. An anchor of the current view must be taken before sizes or gaps change, because
 * it is read from the old starts_.
 */
#include "engine/ui/RecyclingList.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace engine {
namespace {

constexpr float kPullDistance = 50;  // beyond an end, from which letting go asks for more
constexpr double kWheelPause = 0.5;  // seconds without a turn, after which the wheel can ask again
constexpr float kGapClosing = 0.3f;  // seconds
constexpr float kSmallestRow = 1;    // else endlessly many would be in view
constexpr int kMostRounds = 32;      // of measuring rows and finding others in view

// Texts follow the width that layouts give them, and layouts the height that texts then have.
void Settle(Object& row) {
  // The first round gives the texts their width, and the second fits them to it and lays out the
  // row with the new heights.
  for (int round = 0; round < 2; ++round) {
    row.ForEach<Text>([](Text* text) { return text->Fit(), true; }, true);
    Run::Get<LayoutQueue>().Run();
  }
}

}  // namespace

WIDGET(ConstraintInfo)

void RecyclingList::AddKind(Object& pattern) {
  // The order of these calls gives the kinds their numbers, from 0, which KindOfRow answers with.
  // The pattern itself stays hidden and serves for copies and for guessing sizes.
  patterns_.emplace_back(&pattern);
  pattern.SetActive(false);
}

void RecyclingList::OnCopied(const Copies& copies) {
  ScrollView::OnCopied(copies);
  // A copied list still refers to the objects of the list it came from, and would fill and hide
  // rows there.
  for (Ref<Object>& pattern : patterns_) pattern = copies.Of(pattern.Get());
  for (auto& [index, cell] : shown_) cell.object = copies.Of(cell.object.Get());
  for (Lent& cell : spare_) cell.object = copies.Of(cell.object.Get());
}

void RecyclingList::Awake() {
  for (Object* child : object->Children()) {
    if (auto* info = child->GetExact<ConstraintInfo>()) info->origin = Box::Of(child)->Position();
  }
}

// --- The rows ---

Object* RecyclingList::Row(int index) const {
  const auto found = shown_.find(index);
  return found == shown_.end() ? nullptr : found->second.object.Get();
}

std::vector<int> RecyclingList::VisibleRows() const {
  std::vector<int> rows;
  for (const auto& [index, cell] : shown_) rows.push_back(index);
  return rows;
}

// The one pixel of slack lets an offset that falls short by rounding still count as the end.
bool RecyclingList::IsAtEnd() { return Offset()[Along()] >= Range()[Along()] - 1; }

void RecyclingList::Refresh() {
  for (auto& [index, cell] : shown_) cell.filled = false;
  Arrange(AnchorInView());
}

void RecyclingList::Refresh(int index) {
  // A row out of view needs nothing, as it is filled anyway when it comes into view.
  if (!shown_.contains(index)) return;
  shown_[index].filled = false;
  Arrange(AnchorInView());
}

void RecyclingList::RowsReset(int count, bool keepEnd) {
  const bool toEnd = keepEnd && IsAtEnd();
  const Anchor anchor = AnchorInView();
  for (auto& [index, cell] : shown_) cell.filled = false;
  // Rows that both lists have keep their objects and measured sizes. From 10 rows to 7, three are
  // removed at 7; from 7 to 10, three are added there.
  const int kept = std::min(count, Count());
  Renumber(kept, Count() - kept, count - kept);
  Arrange(toEnd ? AnchorAtEnd() : anchor);
}

void RecyclingList::RowsInserted(int index, int count, bool keepEnd) {
  const bool toEnd = keepEnd && IsAtEnd();
  Anchor anchor = AnchorInView();
  // The anchored row keeps its place in the view under its new number: with 3 rows inserted at 2,
  // row 5 becomes row 8. An empty list has no row to follow, so its anchor stays at 0.
  if (anchor.row >= index && Count() > 0) anchor.row += count;
  Renumber(index, 0, count);
  Arrange(toEnd ? AnchorAtEnd() : anchor);
}

void RecyclingList::RowsRemoved(int index, int count, bool keepEnd) {
  const bool toEnd = keepEnd && IsAtEnd();
  Anchor anchor = AnchorInView();
  // With 2 rows removed at 2, anchor row 5 becomes 3. If it is among the removed ones, the row
  // that moves up to `index` takes its place.
  if (anchor.row >= index) anchor.row = std::max(index, anchor.row - count);
  Renumber(index, count, 0);
  Arrange(toEnd ? AnchorAtEnd() : anchor);
}

void RecyclingList::Renumber(int from, int removed, int added) {
  const auto at = sizes_.erase(sizes_.begin() + from, sizes_.begin() + from + removed);
  sizes_.insert(at, size_t(added), 0);
  // Guess asks for the kind of the new row, so the data must have changed before this is called.
  for (int i = from; i < from + added; ++i) sizes_[size_t(i)] = Guess(i);
  // The map is built anew because its keys change: with one row removed and three added at 2, the
  // object of row 4 goes on as row 6.
  for (const auto& [index, cell] : std::exchange(shown_, {})) {
    if (index >= from && index < from + removed)
      TakeBack(cell);
    else
      shown_[index < from ? index : index + added - removed] = cell;
  }
  // A glide under way follows its row to the new number, too.
  if (glideRow_ >= from) glideRow_ = std::max(from, glideRow_ + added - removed);
}

float RecyclingList::Guess(int index) const {
  const Object* pattern = patterns_.at(size_t(KindOfRow(index)));
  return std::max(Box::Of(pattern)->Size()[Along()], kSmallestRow);
}

// --- Where they stand ---

std::pair<int, int> RecyclingList::RowsInView() const {
  const float start = Offset()[Along()];
  // starts_ has one entry more than there are rows, and the search leaves it out. With rows of
  // 100, no gaps, offset 250 and a view of 300, the result is 2 and 6: rows 2 to 5, the second
  // number being exclusive.
  const auto last = starts_.end() - 1;
  const auto first =
      std::max(std::upper_bound(starts_.begin(), last, start) - starts_.begin() - 1, ptrdiff_t(0));
  return {int(first), int(std::lower_bound(starts_.begin(), last, start + ViewSize()) - starts_.begin())};
}

// A row that is on the screen already, where there is one: rows that come into view may prove larger than
// guessed.
RecyclingList::Anchor RecyclingList::AnchorInView() const {
  const auto [first, end] = RowsInView();
  const auto shown = shown_.lower_bound(first);
  const int row = shown != shown_.end() && shown->first < end ? shown->first : first;
  // This is where a first row would start, so an empty list that gets rows begins at offset 0.
  if (Count() == 0) return {0, 0, margin + startGap_};
  return {row, 0, starts_[size_t(row)] - Offset()[Along()]};
}

float RecyclingList::OffsetFor(const Anchor& anchor) const {
  if (Count() == 0) return 0;
  const auto row = size_t(std::clamp(anchor.row, 0, Count() - 1));
  // `pivot` is the point within the row, as a share of its size, that comes to stand `at` pixels
  // into the view. A row of 100 that starts at 400, with pivot 0.5 and at 150, needs offset 300.
  return starts_[row] + anchor.pivot * sizes_[row] - anchor.at;
}

void RecyclingList::SumSizes() {
  const float between = spacing[Along()];
  starts_.assign(1, margin + startGap_);
  for (const float size : sizes_) starts_.push_back(starts_.back() + size + between);
  Vec2 size(0);
  // The last row has no spacing after it. With margin 10, spacing 5 and rows of 100 and 200, the
  // starts are 10, 115 and 320, and the content is 325 long.
  size[Along()] = starts_.back() - (Count() > 0 ? between : 0) + margin + endGap_;
  Content().SetSizeDelta(size);
}

void RecyclingList::Arrange(Anchor anchor) {
  // A call from within, such as a Refresh while a row is being filled, returns at once instead of
  // placing the content inside the placing.
  if (std::exchange(arranging_, true)) return;
  // The list may stay as far beyond its end as the player has pulled it.
  const float before = Offset()[Along()];
  // An offset of -30 allows -30 again, and one 20 beyond the range allows 20 beyond the new range.
  // Otherwise neither end can be passed.
  const float early = std::min(before, 0.f), late = std::max(before - Range()[Along()], 0.f);
  arrangedFor_ = GetBox().Size();
  // Measured rows shift those after them, which can bring others into view, so this repeats until
  // a round finds no new size. The limit ends it for rows whose sizes never come to rest.
  for (int round = 0; round < kMostRounds; ++round) {
    SumSizes();
    Vec2 offset(0);
    offset[Along()] = std::clamp(OffsetFor(anchor), early, Range()[Along()] + late);
    Place(offset);
    if (!ShowRows()) break;
  }
  for (const auto& [index, cell] : shown_) {
    const float start = starts_[size_t(index)];
    Box::Of(cell.object)->SetPosition(horizontal ? Vec2(start, 0) : Vec2(0, -start));
    cell.object->name = std::to_string(index);
  }
  arranging_ = false;
  MoveDecorations();
  if (Offset()[Along()] != before) ScrollView::Scrolled();
}

// Whether a row has proved to have another size than guessed.
bool RecyclingList::ShowRows() {
  const auto [first, end] = RowsInView();
  std::erase_if(shown_, [&, first = first, end = end](const auto& entry) {
    const auto& [index, cell] = entry;
    // The kind is asked only of rows within the view, and only of those about to be filled again:
    // their data may now need another pattern.
    const bool goes = index < first || index >= end || (!cell.filled && cell.kind != KindOfRow(index));
    if (goes) TakeBack(cell);
    return goes;
  });
  bool changed = false;
  for (int index = first; index < end; ++index) {
    auto found = shown_.find(index);
    if (found == shown_.end()) found = shown_.emplace(index, Lend(index)).first;
    Lent& cell = found->second;
    if (!cell.filled) Fill(cell, index);
    const float size = std::max(Box::Of(cell.object)->Size()[Along()], kSmallestRow);
    // The size is stored even when it differs, so the next round sums with it: a row guessed at
    // 100 that proves to be 160 moves all later ones by 60.
    changed |= std::exchange(sizes_[size_t(index)], size) != size;
  }
  return changed;
}

RecyclingList::Lent RecyclingList::Lend(int index) {
  const int kind = KindOfRow(index);
  if (const auto spare = std::ranges::find(spare_, kind, &Lent::kind); spare != spare_.end()) {
    // Only object and kind are taken over, not the whole entry: its `filled` is still set from the
    // row it showed before.
    const Lent cell{spare->object, kind};
    spare_.erase(spare);
    cell.object->SetActive(true);
    return cell;
  }
  const Lent cell{Object::Instantiate(*patterns_.at(size_t(kind)), Content().object), kind};
  Box& box = *Box::Of(cell.object);
  box.Hang({0, 1}, Vec2(0), box.Size());
  cell.object->SetActive(true);
  RowCreated(*cell.object, index);
  return cell;
}

void RecyclingList::TakeBack(const Lent& cell) {
  cell.object->SetActive(false);
  cell.object->name = "spare";
  spare_.push_back(cell);
}

void RecyclingList::Fill(Lent& cell, int index) {
  // Set before the filling, so that a row that fails is not tried again in each round.
  cell.filled = true;
  Box& box = *Box::Of(cell.object);
  Vec2 size = GetBox().Size();
  // Across the list the row takes the list's size; along it, it keeps its own until Settle.
  size[Along()] = box.Size()[Along()];
  box.SetSize(size);
  // One row that can't be shown doesn't take the list with it.
  Guard([&] { FillRow(*cell.object, index); },
        [&](const Failure& failure) { LogError("row {} of '{}': {}", index, object->name, failure); });
  Settle(*cell.object);
}

void RecyclingList::Scrolled() {
  if (arranging_) return;
  Arrange(AnchorInView());
  ScrollView::Scrolled();
}

void RecyclingList::LateUpdate() {
  // Rows take their width across from the list in Fill, so a new size of the list means filling
  // them all again.
  if (GetBox().Size() != arrangedFor_) return Refresh();
  const bool resized = std::ranges::any_of(shown_, [&](const auto& entry) {
    // The same lower limit as in ShowRows, or an empty row would differ from its stored size in
    // every frame.
    return std::max(Box::Of(entry.second.object)->Size()[Along()], kSmallestRow) !=
           sizes_[size_t(entry.first)];
  });
  if (resized) Arrange(AnchorInView());
}

void RecyclingList::MoveDecorations() {
  const float fromStart = -Offset()[Along()];
  // Zero when the content's end meets the end of the view: with a view of 600 and content of 1000,
  // that is at offset 400. At offset 100 it is -300.
  const float fromEnd = ViewSize() - Content().Size()[Along()] - fromStart;
  for (Object* child : object->Children()) {
    const auto* info = child->GetExact<ConstraintInfo>();
    if (!info || !child->Active()) continue;
    const auto moved = [&](int axis) {
      return info->origin[axis] + info->constraint[axis] * (info->constraint[axis] > 0 ? fromEnd : fromStart);
    };
    Box::Of(child)->SetPosition({-moved(0), moved(1)});
  }
}

// --- Going to a row ---

void RecyclingList::ScrollTo(int index, float place, float pivot) {
  glide_.Kill();
  SetOffset(Offset());  // ends a throw
  // `place` is a share of the view as `pivot` is one of the row: 0.5 for both puts the row's
  // middle in the middle of the view.
  Arrange({index, pivot, place * ViewSize()});
}

void RecyclingList::SmoothScrollTo(int index, float seconds, float place, float pivot,
                                   std::function<void()> onArrival) {
  glide_.Kill();
  glideRow_ = index;
  // Each step covers its share of what is left, since rows on the way are only measured when they show.
  const auto step = [this, place, pivot, done = 0.f](float now) mutable {
    const Anchor goal{glideRow_, pivot, place * ViewSize()};
    // From 0.25 to 0.5 it covers a third of what is left, 0.25 of 0.75. At the end the share is 1
    // outright, which also avoids dividing by zero.
    const float share = now < 1 ? (now - done) / (1 - done) : 1;
    Vec2 offset = Offset();
    offset[Along()] = glm::mix(offset[Along()], std::clamp(OffsetFor(goal), 0.f, Range()[Along()]), share);
    SetOffset(offset);
    // Rows that came into view with the last step may have changed the sizes, so the goal is set
    // once more with those.
    if (now >= 1) Arrange(goal);
    done = now;
  };
  glide_ =
      Tween::Value<float>(this, 0, 1, seconds, step, {.unscaled = true, .onComplete = std::move(onArrival)});
}

// --- Pulling ---

void RecyclingList::OnBeginDrag(const PointerEvent& event) {
  if (draggable) glide_.Kill();
  ScrollView::OnBeginDrag(event);
}

void RecyclingList::OnEndDrag(const PointerEvent& event) {
  ScrollView::OnEndDrag(event);
  const float offset = Offset()[Along()];
  if (!draggable) return;
  if (offset <= -kPullDistance)
    OnPullReleased(1);
  else if (offset >= Range()[Along()] + kPullDistance)
    OnPullReleased(-1);
}

void RecyclingList::OnScroll(const PointerEvent& event) {
  if (!draggable || event.scroll.y == 0) return;
  glide_.Kill();
  const int sign = event.scroll.y > 0 ? 1 : -1;
  // Asked before the list moves, so the turn that first brings it to its end doesn't ask for more
  // yet.
  const bool isAtThatEnd = sign > 0 ? Offset()[Along()] <= 0 : IsAtEnd();
  ScrollView::OnScroll(event);
  if (!isAtThatEnd) {
    wheelRestsAt_ = 0;
    return;
  }
  // One long turn asks once.
  const double now = Run::Get<Clock>().UnscaledTime();
  // Each turn at the end puts the next asking off: of turns at 10.0, 10.3 and 10.6 seconds only
  // the first asks, and one at 11.2 asks again.
  if (now >= std::exchange(wheelRestsAt_, now + kWheelPause)) OnPullReleased(sign);
}

void RecyclingList::SetGaps(float start, float end) {
  Anchor anchor = AnchorInView();
  // The rows move along with the gap: when it grows by 100, the anchor's start and its place both
  // do, and the offset stays the same.
  anchor.at += start - startGap_;
  startGap_ = start;
  endGap_ = end;
  Arrange(anchor);
}

void RecyclingList::PullDown() {
  isPullDown_ = true;
  closing_.Kill();
  SetGaps(DistanceOffsetY, endGap_);
}

void RecyclingList::PullUp() {
  // Read before the gap opens, since the longer content puts the end out of reach. A list that was
  // there then scrolls on to show the gap.
  const bool wasAtEnd = IsAtEnd();
  isPullUp_ = true;
  SetGaps(startGap_, DistanceOffsetY);
  if (wasAtEnd) Arrange(AnchorAtEnd());
}

void RecyclingList::PullComplete() {
  // The gap at the start closes gradually, since all rows move with it. Each step reads endGap_
  // afresh, so a change of that gap in the meantime isn't undone.
  if (std::exchange(isPullDown_, false))
    closing_ =
        Tween::Value<float>(this, startGap_, 0, kGapClosing, [this](float gap) { SetGaps(gap, endGap_); });
  else if (std::exchange(isPullUp_, false))
    SetGaps(startGap_, 0);
  draggable = true;
  FinishPullToRefresh();
}

void RecyclingList::Paint(Painter& painter) {
  ScrollView::Paint(painter);
  const Rect view = GetBox().Local();
  const auto spinner = [&](float inContent) {
    // From a place in the content to one in the view; the callers pass the middle of the open gap.
    const float at = inContent - Offset()[Along()], radius = DistanceOffsetY * 0.3f;
    const Vec2 center =
        horizontal ? Vec2(view.x + at, view.Center().y) : Vec2(view.Center().x, view.Top() - at);
    const auto turned = float(std::fmod(Run::Get<Clock>().UnscaledTime(), 1.0));
    painter.Ring(center, radius, radius * 0.3f, palette::Ink.WithAlpha(0.5f), turned, 0.7f);
  };
  if (isPullDown_) spinner(startGap_ / 2);
  if (isPullUp_) spinner(Content().Size()[Along()] - endGap_ / 2);
}

}  // namespace engine
