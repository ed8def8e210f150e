/*
 * Works out where the active children of an object go. Refresh only puts the layout into the
 * queue; the queue's Run then applies those that wait, the deepest first, since a parent needs its
 * children's sizes to place them. Apply can also be called directly, and clears the flag that Run
 * looks at. A line or a grid adds up its content, fits the object to it and only then shares out
 * the room that is left.
 */
#include "engine/ui/Layout.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(Layout)

void Layout::Refresh() {
  // Until Apply clears the flag, further calls add nothing to the queue.
  if (std::exchange(queued_, true)) return;
  engine::Run::Get<LayoutQueue>().Add(*this);
}

void Layout::Apply() {
  std::vector<Box*> children;
  for (Object* child : object->Children()) {
    if (Box* box = Box::Of(child); box && child->ActiveSelf()) children.push_back(box);
  }
  direction == Direction::Grid ? PlaceGrid(children) : PlaceLine(children);
  queued_ = false;  // what the children told meanwhile was our own doing
}

void Layout::PlaceLine(const std::vector<Box*>& children) {
  const int along = direction == Direction::Row ? 0 : 1, across = 1 - along;
  Vec2 content(0);
  for (const Box* child : children) {
    content[along] += child->Size()[along] + spacing[along];
    content[across] = std::max(content[across], child->Size()[across]);
  }
  if (!children.empty()) content[along] -= spacing[along];
  Fit(content);

  const Rect area = Box::Of(object)->Local();
  const Vec2 room(area.width - left - right, area.height - bottom - top);
  // With 300 of room for 400 of content, all become 0.75 of their size, gaps included.
  const float scale = shrinks && content[along] > room[along] ? room[along] / content[along] : 1;
  // Rows grow to the right, columns downwards.
  float free = room[along] - content[along] * scale;
  const auto filling =
      std::ranges::find(children, fills, [](const Box* child) { return child->object->name; });
  if (!fills.empty() && filling != children.end()) {
    Vec2 size = (*filling)->Size();
    // Free room can be negative: with 300 of room for 340 of content and no shrinking, this child
    // loses 40.
    size[along] += std::exchange(free, 0.f);
    (*filling)->SetSize(size);
  }
  float at = along == 0 ? left + free * align.x : top + free * (1 - align.y);
  for (Box* child : children) {
    Vec2 size = child->Size();
    if (stretch) size[across] = room[across];
    const Vec2 shown = size * scale;
    const float side = (room[across] - shown[across]) * (across == 0 ? align.x : 1 - align.y);
    const Vec2 corner = along == 0 ? Vec2(at, -top - side) : Vec2(left + side, -at);
    const Vec2 pivot = child->Pivot();
    child->SetAnchors({0, 1}, {0, 1});
    child->SetSizeDelta(size);
    // The position is that of the pivot, with y upwards: a child 40 high whose corner is at -10
    // and whose pivot is at 0.5 gets -30.
    child->SetPosition(corner + Vec2(pivot.x * shown.x, (pivot.y - 1) * shown.y));
    if (shrinks) child->object->SetLocalScale({scale, scale, 1});
    at += shown[along] + spacing[along] * scale;
  }
}

void Layout::PlaceGrid(const std::vector<Box*>& children) {
  const int count = static_cast<int>(children.size());
  const float width = Box::Of(object)->Size().x - left - right;
  // The last cell has no gap after it, so one is added to the width: 320 with cells of 100 and
  // gaps of 10 gives 330 / 110 = 3.
  int across = columns > 0 ? columns : static_cast<int>((width + spacing.x) / (cell.x + spacing.x));
  across = std::max(across, 1);
  const int rows = (count + across - 1) / across, used = std::min(across, count);
  const Vec2 step = cell + spacing;
  const Vec2 content = glm::max(Vec2(0), Vec2(float(used), float(rows)) * step - spacing);
  Fit(content);

  const Vec2 size = Box::Of(object)->Size();
  const Vec2 free = size - Vec2(left + right, bottom + top) - content;
  const Vec2 start(left + free.x * align.x, -top - free.y * (1 - align.y));
  for (int i = 0; i < count; ++i) {
    Box* child = children[i];
    const Vec2 pivot = child->Pivot();
    Vec2 corner = start + Vec2(float(i % across) * step.x, -float(i / across) * step.y);
    // A last line with fewer children is aligned, too.
    if (i / across == rows - 1) corner.x += float(rows * across - count) * (rows > 1 ? step.x * align.x : 0);
    child->SetAnchors({0, 1}, {0, 1});
    child->SetSizeDelta(cell);
    child->SetPosition(corner + Vec2(pivot.x * cell.x, (pivot.y - 1) * cell.y));
  }
}

void Layout::Fit(Vec2 content) {
  Box& box = *Box::Of(object);
  Vec2 size = box.Size();
  if (fitWidth) size.x = content.x + left + right;
  if (fitHeight) size.y = content.y + bottom + top;
  // Only a real change is set, or layouts that wake each other would not come to rest.
  if (size != box.Size()) box.SetSize(size);
}

void LayoutQueue::Run() {
  auto depth = [](const Object* object) {
    int parents = 0;
    while ((object = object->Parent())) ++parents;
    return parents;
  };
  // A layout that changes its own size wakes its parent's. Two that keep waking each other are cut off.
  for (int round = 0; !waiting_.empty(); ++round) {
    if (round == 32) {
      LogError("the layout of '{}' never comes to rest",
               waiting_.front() ? waiting_.front()->object->name : "");
      waiting_.clear();
      return;
    }
    std::vector<std::pair<int, Ref<Layout>>> now;
    for (const Ref<Layout>& layout : waiting_) {
      if (layout) now.emplace_back(-depth(layout->object), layout);
    }
    // Emptied before anything is applied, as Apply may queue others for the next round.
    waiting_.clear();
    std::stable_sort(now.begin(), now.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    for (const auto& [order, layout] : now) {
      // It may have gone since, or been placed by a direct Apply.
      if (layout && layout->queued_) layout->Apply();
    }
  }
}

}  // namespace engine
