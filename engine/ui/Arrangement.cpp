/*
 * Sorts the parts of a view into body, lower buttons and popups, and lays the first two out in
 * centred rows. Finish has to come after the last Add, since the width and the row breaks depend
 * on all parts together. The ending of the view's name decides whether it counts as a window,
 * which gets wider margins, a least size and rows of its own for its buttons.
 */
#include "engine/ui/Arrangement.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace engine {
namespace {
constexpr float kGap = 20, kEdge = 40;
constexpr float kTop = 80;  // below a window's title
constexpr Vec2 kSmallest(720, 420);
}  // namespace

bool Arrangement::IsWindow() const {
  for (std::string_view end : {"Dialog", "Window", "Popup", "Panel", "Frame", "View"}) {
    if (view_.name.ends_with(end)) return true;
  }
  return false;
}

void Arrangement::Add(Object& part) {
  if (part.name.find("opup") != part.name.npos) {
    popups_.push_back(&part);
    return;
  }
  Box* box = Box::Of(&part);
  // Only the anchors tell whether a part has a place: one still anchored to the centre is
  // arranged, even if its position was set.
  if (box->AnchorMin() != Vec2(0.5f) || box->AnchorMax() != Vec2(0.5f)) return;
  // A button without a size gets a width of exactly 100 here, so it stays in the body.
  if (box->Size() == Vec2(0)) box->SetSize({100, 100});
  // Small buttons belong to something in the body.
  const bool below = IsWindow() && part.Get<Button>() && box->Size().x > 100;
  (below ? buttons_ : body_).push_back(box);
}

void Arrangement::AddBack() {
  Image* back = view_.GetOrAdd<Image>();
  if (back->skin.empty() && back->sprite.empty()) back->skin = IsWindow() ? "panel" : "cell";
}

float Arrangement::ChooseWidth() const {
  if (const float given = Box::Of(&view_)->Size().x; given > 0) return given - 2 * kEdge;
  float widest = 0, covered = 0;
  for (const Box* part : body_) {
    widest = std::max(widest, part->Size().x);
    covered += (part->Size().x + kGap) * (part->Size().y + kGap);
  }
  float below = 0;
  for (const Box* button : buttons_) below += button->Size().x + kGap;
  // The root gives a block about 2.2 times as wide as high in a window: four parts of 100 by 100
  // cover 4 * 120 * 120 = 57600, which makes 356. Buttons widen it to 1200 at most and then wrap.
  return std::max({widest, std::sqrt(covered * (IsWindow() ? 2.2f : 1.4f)), std::min(below, 1200.f)});
}

std::vector<Arrangement::Row> Arrangement::Flow(const std::vector<Box*>& parts, float width) const {
  std::vector<Row> rows;
  for (Box* part : parts) {
    const Vec2 size = part->Size();
    // A new row begins at -kGap, which cancels the gap before its first part. A part wider than
    // the whole width still gets a row to itself.
    if (rows.empty() || rows.back().size.x + kGap + size.x > width + 1) rows.push_back({{}, {-kGap, 0}});
    Row& row = rows.back();
    row.parts.push_back(part);
    row.size = {row.size.x + kGap + size.x, std::max(row.size.y, size.y)};
  }
  return rows;
}

void Arrangement::Finish() {
  const bool window = IsWindow();
  const float width = ChooseWidth();
  std::vector<Row> rows = Flow(body_, width), last = Flow(buttons_, width);
  rows.insert(rows.end(), last.begin(), last.end());

  const float top = window ? kTop : kGap;
  // Each row adds a gap below itself, so one is taken off in advance.
  float height = top - kGap;
  for (const Row& row : rows) height += row.size.y + kGap;
  height += window ? kEdge : kGap;
  Vec2 needed(width + 2 * (window ? kEdge : kGap), height);
  if (window) needed = glm::max(needed, kSmallest);
  Box& box = *Box::Of(&view_);
  if (box.Size() == Vec2(0)) box.SetSize(needed);

  // What the least size adds to the height is split evenly above and below the rows.
  float y = top + (needed.y - height) / 2;
  for (const Row& row : rows) {
    float x = -row.size.x / 2;
    for (Box* part : row.parts) {
      const Vec2 size = part->Size();
      // Hung by its upper middle, so y counts downwards as a negative number. A part 40 high in a
      // row of 100 sits 30 lower, in the row's middle.
      part->Hang({0.5f, 1}, {x + size.x / 2, -y - (row.size.y - size.y) / 2}, size);
      x += size.x + kGap;
    }
    y += row.size.y + kGap;
  }
  for (Object* popup : popups_) {
    popup->SetAsLastSibling();
    popup->SetActive(false);
  }
  // What is larger than the screen is shown whole, and smaller.
  const float fits = std::min({1.f, 1700 / box.Size().x, 940 / std::max(box.Size().y, needed.y)});
  if (window && fits < 1) view_.SetLocalScale(fits);
}

}  // namespace engine
