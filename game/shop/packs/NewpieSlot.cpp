#include "game/shop/packs/NewpieSlot.h"

#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(NewpieSlot, View)

void NewpieSlot::Fill(Layout& grid, const std::vector<ItemConf>& items) {
  UIUtil::DestroyChild(*grid.object);
  for (const ItemConf& item : items)
    if (auto* slot = Run::Get<Views>().Open<NewpieSlot>(grid.object)) slot->SetInfo(item);
}

void NewpieSlot::SetInfo(ItemConf item) {
  resIcon->sprite = ItemArt::GetItemSprite(item.id);
  resNumber->object->SetActive(item.num > 0);
  resNumber->Set("x" + ItemInfo::GetItemCount(item.num));
}

}  // namespace game
