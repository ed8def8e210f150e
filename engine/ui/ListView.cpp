/*
 * Shows rows through a few cells that are lent on as the list scrolls. Show first arranges the
 * rows into places, which may keep old positions or stay empty; from then on an index means a
 * place, and only its row number goes to the fill function. ShowPlaces sets the length of the
 * content, and ShowVisible moves, makes or destroys cells until they cover what is in view, from
 * first_ on. While the time of HandsOver runs, the cell of a row that has gone is left as it was.
 * CloseUp later removes the empty places and lets the others glide together.
 */
#include "engine/ui/ListView.h"

#include <numeric>

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Group.h"
#include "engine/ui/KeepPlaces.h"
#include "engine/ui/Skin.h"

namespace engine {

WIDGET(ListView)

void ListView::SetPattern(Object& pattern) {
  pattern_ = &pattern;
  pattern.SetActive(false);
}

void ListView::OnCopied(const Copies& copies) {
  ScrollView::OnCopied(copies);
  pattern_ = copies.Of(pattern_.Get());
  for (Ref<Object>& cell : cells_) cell = copies.Of(cell.Get());
}

void ListView::Show(const std::vector<Topic>& rows, std::function<void(int, Object&)> fill) {
  fill_ = std::move(fill);
  const double now = Run::Get<Clock>().Time();
  const bool handsOver =
      std::ranges::any_of(places_, [now](const RowPlace& place) { return place.handsOver > now; });
  const bool hasGaps = std::ranges::any_of(places_, &RowPlace::IsEmpty);
  const bool glides =
      std::ranges::any_of(places_, [](const RowPlace& place) { return place.behind != Vec2(0); });
  // The old places matter only if rows keep theirs, something is being handed over, or a gap or a
  // glide is left from before. Otherwise the rows simply stand in the order given.
  if (std::exchange(isNew_, false) || !(keepsPlaces || handsOver || hasGaps || glides)) places_.clear();
  const auto isLeft = [&rows](const RowPlace& place) { return std::ranges::count(rows, place.about) > 0; };
  if (std::ranges::none_of(places_, isLeft) && !handsOver) places_.clear();
  const std::vector<RowPlace> before = places_;
  std::vector<int> indices(rows.size());
  std::iota(indices.begin(), indices.end(), 0);
  // With A, B, C shown and A, C, D to come, A and C stay and D takes the place of B. While B still
  // hands something over and keepsPlaces is off, D goes to the end instead.
  const std::vector<std::optional<int>> arranged = KeepPlaces(
      before, std::move(indices),
      [&](const RowPlace& place, int row) { return place.about == rows[size_t(row)]; },
      [&](const RowPlace& place) { return keepsPlaces || place.handsOver <= now; });
  places_.resize(arranged.size());
  for (size_t i = 0; i < arranged.size(); ++i) {
    // An empty place still remembers what it was about, so the same row gets it back if it returns
    // while the place is free.
    places_[i].row = arranged[i];
    if (arranged[i]) places_[i].about = rows[size_t(*arranged[i])];
  }
  ShowPlaces();
  bool hasGone = false;
  for (size_t i = 0; i < before.size(); ++i) hasGone |= !before[i].IsEmpty() && places_[i].IsEmpty();
  if (!hasGone) return;
  double wait = 0;
  for (const RowPlace& place : places_) wait = std::max(wait, place.handsOver - now);
  // One closing up after the longest handover does for all; a call left from before could come too
  // early.
  CancelInvokes();
  Invoke(float(wait), [this] { CloseUp(); });
}

void ListView::CloseUp() {
  constexpr float kGlide = 0.25f;  // seconds
  if (keepsPlaces && std::ranges::any_of(cells_, &Object::ActiveSelf, &Ref<Object>::Get)) return;
  const Vec2 before = Offset();
  // Together with the sum below this becomes the old place minus the new one: a row that moves up
  // from 220 to 110 below the top starts 110 under its new place.
  for (int i = 0; i < Count(); ++i) places_[size_t(i)].behind += PlaceOf(i);
  std::erase_if(places_, std::mem_fn(&RowPlace::IsEmpty));
  ShowPlaces();
  const Vec2 scrolled = Offset() - before;  // the list may have become too short for where it was
  for (int i = 0; i < Count(); ++i) places_[size_t(i)].behind += Vec2(scrolled.x, -scrolled.y) - PlaceOf(i);
  // Multiplying by the ratio of two steps needs no record of where each row began: going from 1 to
  // 0.6 to 0.3 gives factors of 0.6 and 0.5.
  const auto glide = [this, before = 1.f](float left) mutable {
    for (RowPlace& place : places_) place.behind *= before > 0 ? left / before : 0;
    before = left;
    for (int i = first_; Object* cell = Cell(i); ++i) PlaceCell(*cell, i);
  };
  // ShowPlaces placed cells while behind was only half worked out, so they are placed again.
  for (int i = first_; Object* cell = Cell(i); ++i) PlaceCell(*cell, i);
  Tween::Value<float>(this, 1, 0, kGlide, glide, {.ease = Ease::OutCubic});
}

Object* ListView::HandsOver(const Object& part, float seconds) {
  seconds = std::max(seconds, 0.01f);  // at least until the list is shown without it
  auto* list = part.GetInParent<ListView>();
  if (!list) return nullptr;
  const auto cell =
      std::ranges::find_if(list->cells_, [&](const Ref<Object>& row) { return part.IsChildOf(row.Get()); });
  if (cell == list->cells_.end()) return nullptr;
  const auto index = static_cast<size_t>(list->first_ + (cell - list->cells_.begin()));
  RowPlace& place = list->places_[index];
  place.gives = place.about;
  place.handsOver = Run::Get<Clock>().Time() + seconds;
  Object* rows = list->Content().object;
  // Fills the cells again when the time is up, since until then Fill leaves this one alone once
  // its row has gone.
  Tween::Chain(rows, {Tween::Pause(seconds), Tween::Call([list] { list->Refresh(); })});
  return *cell;
}

int ListView::Find(Topic about) const {
  const auto found = std::ranges::find(places_, about, &RowPlace::about);
  return found == places_.end() ? -1 : static_cast<int>(found - places_.begin());
}

void ListView::Fit() {
  const int along = horizontal ? 0 : 1;
  Vec2 room = GetBox().Size() + spacing;
  room[along] -= 2 * margin;
  scale_ = 0;
  // Tries each number of columns and keeps the one with the largest cells. For 12 cells of 100 in
  // 300 by 200 without gaps, 3 columns give a scale of 0.5, 4 give 0.67 and 5 give 0.6, so 4 wins.
  // Equal scales leave the fewer columns.
  for (int across = 1; across <= std::max(Count(), 1); ++across) {
    Vec2 lines(static_cast<float>(across));
    lines[along] = std::ceil(float(Count()) / float(across));
    const Vec2 part = (room / lines - spacing) / WholeCell();
    const float scale = std::min({part.x, part.y, 1.f});
    if (scale > scale_) scale_ = scale, columns = across;
  }
}

void ListView::ShowPlaces() {
  if (fits) Fit();
  const int lines = (Count() + Columns() - 1) / Columns();
  const int along = horizontal ? 0 : 1;
  Vec2 size = Content().SizeDelta();
  size[along] = lines > 0 ? float(lines) * Step()[along] - spacing[along] + 2 * margin : 0;
  Content().SetSizeDelta(size);
  // Makes ShowVisible fill all its cells again, even if the same places are in view.
  stale_ = true;
  // It keeps its place, and a throw goes on, unless it has become too short for that.
  if (const Vec2 range = Range(); Offset().x > range.x || Offset().y > range.y) SetOffset(Offset());
  ShowVisible();
}

void ListView::Refresh() {
  for (size_t i = 0; i < cells_.size(); ++i) Fill(first_ + static_cast<int>(i));
}

void ListView::Fill(int index) {
  Object& cell = *Cell(index);
  const RowPlace place = places_[static_cast<size_t>(index)];
  // Where the others close up right after that moment, it leaves no hole before they do.
  const double gone = keepsPlaces ? Run::Get<Clock>().Time() : 0;
  const bool hasGone = place.IsEmpty() || place.about != place.gives;
  // Only a cell that still shows the giver can be left as it is; one lent from another place has
  // to be filled.
  const bool stays = hasGone && place.handsOver > gone && Box::Of(&cell)->about == place.gives;
  // What is left standing takes no touches, as its row is no longer there; a cell that is filled
  // again gets them back.
  if (auto* group = stays ? cell.GetOrAdd<Group>() : cell.GetExact<Group>()) group->takesTouches = !stays;
  if (stays) return;
  cell.SetActive(!place.IsEmpty() || showGap);
  Box::Of(&cell)->about = place.row ? place.about : Topic();
  if (place.row)
    fill_(*place.row, cell);
  else if (showGap)
    showGap(cell);
}

Object* ListView::Cell(int index) const {
  const int place = index - first_;
  return place >= 0 && place < static_cast<int>(cells_.size()) ? cells_[static_cast<size_t>(place)].Get()
                                                               : nullptr;
}

void ListView::ScrollTo(int index) {
  const int along = horizontal ? 0 : 1;
  const float start = margin + float(index / Columns()) * Step()[along];
  Vec2 offset = Offset();
  // Moves no further than needed: in one column with a view of 300, steps of 100 and no margin,
  // index 5 allows offsets from 300 to 500, so 0 becomes 300 and 400 stays.
  offset[along] = std::clamp(offset[along], start + Step()[along] - GetBox().Size()[along], start);
  SetOffset(offset);
}

Vec2 ListView::WholeCell() const { return cell.x > 0 ? cell : Box::Of(pattern_.Get())->Size(); }

Vec2 ListView::Step() const { return WholeCell() * scale_ + spacing; }

int ListView::Columns() const {
  if (columns > 0) return columns;
  const int across = horizontal ? 1 : 0;
  return std::max(1, int((GetBox().Size()[across] + spacing[across]) / Step()[across]));
}

void ListView::Scrolled() {
  ShowVisible();
  ScrollView::Scrolled();
}

// A strip is leafed through by whole cells, and those are seen clearly up to their ends: only what the edge
// cuts is soft. The fading end of a column tells that there is more.
Vec4 ListView::Beyond() {
  const Vec4 beyond = ScrollView::Beyond();
  if (!horizontal) return beyond;
  // The distance from the edge to the nearer end of the cell it cuts, or 0 in a gap: with steps of
  // 110, gaps of 10 and no margin, 230 gives 10 and 215 gives 0.
  const auto cut = [this](float edge) {
    const float step = Step().x, seen = std::fmod(std::max(edge - margin, 0.f), step);
    return std::max(std::min(step - spacing.x - seen, seen), 0.f);
  };
  return glm::min(beyond, Vec4(cut(Offset().x), 0, cut(Offset().x + GetBox().Size().x), 0));
}

void ListView::ShowVisible() {
  if (!fill_) return;
  const int along = horizontal ? 0 : 1;
  const float step = Step()[along], start = Offset()[along] - margin;
  const int firstLine = std::max(0, static_cast<int>(std::floor(start / step)));
  const int lastLine = static_cast<int>(std::floor((start + GetBox().Size()[along]) / step));
  int first = std::min(firstLine * Columns(), Count());
  int end = std::clamp((lastLine + 1) * Columns(), first, Count());
  if (IsHeld() && !cells_.empty()) {
    // The finger may have come down on any of the cells, and that one hears the whole drag.
    first = std::min(first, first_);
    end = std::max(end, std::min(first_ + static_cast<int>(cells_.size()), Count()));
  }
  const bool stale = std::exchange(stale_, false);
  if (!stale && first == first_ && end - first == static_cast<int>(cells_.size())) return;

  // Cells that stay in view keep their element; the others are lent to those that come into view.
  std::vector<Ref<Object>> cells(static_cast<size_t>(end - first)), spare;
  for (size_t i = 0; i < cells_.size(); ++i) {
    const int index = first_ + static_cast<int>(i);
    if (index >= first && index < end)
      cells[static_cast<size_t>(index - first)] = cells_[i];
    else
      spare.push_back(cells_[i]);
  }
  // Both are set before the loop, as Fill finds its cell through Cell, which reads them.
  first_ = first;
  cells_ = std::move(cells);
  for (int index = first; index < end; ++index) {
    Ref<Object>& cell = cells_[static_cast<size_t>(index - first)];
    if (cell && !stale) continue;
    if (!cell && !spare.empty()) {
      cell = spare.back();
      spare.pop_back();
    } else if (!cell) {
      cell = Object::Instantiate(*pattern_, Content().object);
    }
    PlaceCell(*cell, index);
    Fill(index);
  }
  for (const Ref<Object>& unused : spare) unused->DestroyNow();
}

void ListView::Paint(Painter& painter) {
  ScrollView::Paint(painter);
  if (!isShelf) return;
  const Rect seen = GetBox().Local();
  const Vec2 size = Step() - spacing;
  // No count bounds this: it ends at the first place that begins a line and reaches past the lower
  // or right edge.
  for (int index = Count();; ++index) {
    const Vec2 corner = PlaceOf(index) + Vec2(-Offset().x, Offset().y);
    const Rect place{seen.x + corner.x, seen.Top() + corner.y - size.y, size.x, size.y};
    const bool fits = place.y >= seen.y && place.Right() <= seen.Right();
    if (!fits && index % Columns() == 0) break;  // a row that was begun goes on to its end
    Run::Get<Skin>().Draw(painter, "cell/empty", place);
  }
}

Vec2 ListView::PlaceOf(int index) const {
  const int line = index / Columns(), place = index % Columns();
  const Vec2 step = Step();
  const int across = horizontal ? 1 : 0;
  // One gap is added, as the last column has none after it: a width of 320 with two steps of 110
  // and gaps of 10 leaves 110, so 55 on each side.
  const float spare = GetBox().Size()[across] + spacing[across] - float(Columns()) * step[across];
  const float side = std::max(0.f, spare / 2);
  return horizontal ? Vec2(margin + float(line) * step.x, -side - float(place) * step.y)
                    : Vec2(side + float(place) * step.x, -margin - float(line) * step.y);
}

void ListView::PlaceCell(Object& made, int index) {
  const Vec2 size = Step() - spacing;
  Box& box = *Box::Of(&made);
  box.Hang({0, 1}, PlaceOf(index) + places_[size_t(index)].behind + Vec2(size.x, -size.y) / 2.f, size);
  box.SetPivot(Vec2(0.5f));  // it grows and shrinks round its middle
  made.name = std::to_string(index);
}

}  // namespace engine
