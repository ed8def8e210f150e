#include "game/ui/general/UGMLayouts.h"

#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

WIDGET(UGMGridLayoutGroup)
WIDGET(UGMLayoutMaxController)

int UGMGridLayoutGroup::LineLength(int count) const {
  const int along = columnsFirst ? fixedRows : fixedColumns, across = columnsFirst ? fixedColumns : fixedRows;
  if (along > 0) return std::min(along, count);
  if (across > 0) return (count + across - 1) / across;
  const Vec2 fitting = (Box::Of(object)->Size() + spacing + 0.001f) / glm::max(cellSize + spacing, Vec2(1));
  return std::clamp(int(fitting[columnsFirst]), 1, count);
}

void UGMGridLayoutGroup::LateUpdate() {
  std::vector<Box*> cells;
  for (Object* child : object->Children()) {
    if (Box* box = Box::Of(child); box && child->ActiveSelf()) cells.push_back(box);
  }
  if (cells.empty()) return;
  const int count = int(cells.size()), length = LineLength(count), lines = (count + length - 1) / length;
  const auto oriented = [this](int along, int across) {
    return columnsFirst ? Vec2(across, along) : Vec2(along, across);
  };
  const Vec2 step = cellSize + spacing;
  for (int i = 0; i < count; ++i) {
    const int line = i / length;
    const Vec2 block = oriented(centred ? std::min(length, count - line * length) : length, lines);
    Vec2 place = oriented(i % length, line);
    if (fromRight) place.x = block.x - 1 - place.x;
    if (fromBottom) place.y = block.y - 1 - place.y;
    place *= step;
    if (centred) place += (Box::Of(object)->Size() - (block * step - spacing)) / 2.f;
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
  const auto set = [&](auto* content) {
    if (content && width) content->fitWidth = fits;
    if (content && height) content->fitHeight = fits;
  };
  set(object->Get<Text>());
  set(object->Get<Layout>());
}

}  // namespace game
