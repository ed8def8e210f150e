/*
 * Two components that do their work in LateUpdate, each frame. The grid gathers its active
 * children, asks LineLength how many stand in a line, fits its own box if it should, and then
 * hangs each cell. The other cuts its box down to a limit and stops the text or layout beside it
 * from fitting that side.
 */
#include "game/ui/general/UGMLayouts.h"

#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

WIDGET(UGMGridLayoutGroup)
WIDGET(UGMLayoutMaxController)

int UGMGridLayoutGroup::LineLength(int count) const {
  // `along` counts the cells within a line and `across` the lines; when both are fixed, `along`
  // wins.
  const int along = columnsFirst ? fixedRows : fixedColumns, across = columnsFirst ? fixedColumns : fixedRows;
  if (along > 0) return std::min(along, count);
  // Rounded up, so that the lines suffice: 7 cells in 3 lines make 3 to a line.
  if (across > 0) return (count + across - 1) / across;
  // The width follows from the cells here and can't limit them, so the grid is made about square:
  // 7 cells give lines of 3.
  if (fitWidth) return int(std::ceil(std::sqrt(float(count))));
  const Vec2 room = Box::Of(object)->Size() - Vec2(left + right, bottom + top);
  // A line has one gap fewer than cells, so one spacing is added to the room: 320 wide, with cells
  // of 100 and gaps of 10, gives 330 / 110 = 3. The small addition keeps rounding from losing a
  // cell, and the 1 prevents a division by zero.
  const Vec2 fitting = (room + spacing + 0.001f) / glm::max(cellSize + spacing, Vec2(1));
  return std::clamp(int(fitting[columnsFirst]), 1, count);
}

void UGMGridLayoutGroup::LateUpdate() {
  std::vector<Box*> cells;
  for (Object* child : object->Children()) {
    if (Box* box = Box::Of(child); box && child->ActiveSelf()) cells.push_back(box);
  }
  // LineLength needs at least one cell; it then returns at least 1, which the divisions below rely
  // on.
  if (cells.empty()) return;
  const int count = int(cells.size()), length = LineLength(count), lines = (count + length - 1) / length;
  const auto oriented = [this](int along, int across) {
    return columnsFirst ? Vec2(across, along) : Vec2(along, across);
  };
  const Vec2 step = cellSize + spacing, block = oriented(length, lines);
  const Vec2 needed = block * step - spacing + Vec2(left + right, bottom + top);
  Box& own = *Box::Of(object);
  const Vec2 size(fitWidth ? needed.x : own.Size().x, fitHeight ? needed.y : own.Size().y);
  if (size != own.Size()) own.SetSize(size);

  // `align` counts upwards, but places are counted down from the top, hence 1 - align.y. When the
  // cells need more than there is, the difference is negative and they stick out.
  const Vec2 start = Vec2(left, top) + (size - needed) * Vec2(align.x, 1 - align.y);
  // With 7 cells in rows of 3 the last row lacks 2, so its single cell moves right by 1 and stands
  // in the middle.
  const float missing = columnsFirst || align.x != 0.5f ? 0 : float(lines * length - count);
  for (int i = 0; i < count; ++i) {
    Vec2 place = oriented(i % length, i / length);
    if (i / length == lines - 1) place.x += missing / 2;
    if (fromRight) place.x = block.x - 1 - place.x;
    if (fromBottom) place.y = block.y - 1 - place.y;
    place = start + place * step;
    cells[size_t(i)]->Hang({0, 1}, {place.x, -place.y}, cellSize);
  }
}

void UGMLayoutMaxController::UpdateLayout() {
  Box& box = *Box::Of(object);
  const Vec2 size = box.Size();
  const bool tooWide = maxWidth > 0 && size.x > maxWidth, tooHigh = maxHeight > 0 && size.y > maxHeight;
  if (!tooWide && !tooHigh) return;
  SetFits(tooWide, tooHigh, false);  // else it would grow again at once
  box.SetSize({tooWide ? maxWidth : size.x, tooHigh ? maxHeight : size.y});
}

void UGMLayoutMaxController::SetFits(bool width, bool height, bool fits) {
  // Text and Layout both have these two fields, and the object may lack either. A side that isn't
  // asked for keeps its setting.
  const auto set = [&](auto* content) {
    if (content && width) content->fitWidth = fits;
    if (content && height) content->fitHeight = fits;
  };
  set(object->Get<Text>());
  set(object->Get<Layout>());
}

}  // namespace game
