#include "game/shop/packs/NewpieSlot.h"

#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/items/CommonItemBubble.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(NewpieSlot, View)

namespace {

bool HasRoomFor(const Layout& grid, int count) {
  const Vec2 lines = (Box::Of(grid.object)->Size() + grid.spacing) / (grid.cell + grid.spacing);
  return int(lines.x) * int(lines.y) >= count;
}

}  // namespace

void NewpieSlot::Fill(Layout& grid, const std::vector<ItemConf>& items) {
  constexpr float kStep = 0.95f, kSmallest = 60;
  UIUtil::DestroyChild(*grid.object);
  while (!HasRoomFor(grid, int(items.size())) && grid.cell.x > kSmallest) grid.cell *= kStep;
  for (const ItemConf& item : items)
    if (auto* slot = Run::Get<Views>().Open<NewpieSlot>(grid.object)) slot->SetInfo(item);
}

void NewpieSlot::SetInfo(ItemConf item) {
  resIcon->sprite = ItemArt::GetItemSprite(item.id);
  resNumber->object->SetActive(item.num > 0);
  resNumber->Set("x" + ItemInfo::GetItemCount(item.num));
  about->onClick.Set([this, item] { CommonBaseBubble::Open<PassRewardBubble>(*resIcon->object, item); });
}

}  // namespace game
