/*
 * Lays out the items of a pack in a grid, making the cells smaller until all fit or a lower bound
 * is reached, and has each slot open a bubble about its item.
 */
#include "game/shop/packs/NewpieSlot.h"

#include "game/items/CommonItemBubble.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"

namespace game {

VIEW(NewpieSlot, View)

namespace {

bool HasRoomFor(const Layout& grid, int count) {
  // A row of n cells has n - 1 gaps, so one spacing is added to the box: 430 wide with cells of
  // 100 and gaps of 10 gives 440 / 110 = 4.
  const Vec2 lines = (Box::Of(grid.object)->Size() + grid.spacing) / (grid.cell + grid.spacing);
  return int(lines.x) * int(lines.y) >= count;
}

}  // namespace

void NewpieSlot::Fill(const Cells<NewpieSlot>& grid, const std::vector<ItemConf>& items) {
  // Shrinking ends once a cell is no wider than 60, even if the items still don't fit.
  constexpr float kStep = 0.95f, kSmallest = 60;
  while (!HasRoomFor(*grid, int(items.size())) && grid->cell.x > kSmallest) grid->cell *= kStep;
  grid.Show(items, &NewpieSlot::SetInfo);
}

void NewpieSlot::SetInfo(ItemConf item) {
  resIcon->sprite = ItemArt::GetItemSprite(item.id);
  resNumber->object->SetActive(item.num > 0);
  resNumber->Set("x" + ItemInfo::GetItemCount(item.num));
  // Set rather than Add, so that filling a slot again doesn't pile up handlers for earlier items.
  about->onClick.Set([this, item] { CommonBaseBubble::Open<PassRewardBubble>(*resIcon->object, item); });
}

}  // namespace game
