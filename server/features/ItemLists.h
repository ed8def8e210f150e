// Lists of items as the messages carry them.
#pragma once
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "server/features/Items.h"

namespace server {

// Adds to the end of the list and keeps what it already holds. The entry type is fixed, so the
// list must be one of CommonItemInfo.
template <class List>
void WriteItems(const std::vector<game::ItemConf>& items, List& list) {
  for (const game::ItemConf& item : items) {
    ws::CommonItemInfo& entry = *list.Add();
    entry.set_itemid(item.id);
    entry.set_itemcnt(item.num);
  }
}

// Passes each count on as a list of one.
template <class List>
void WriteItems(const ItemCounts& items, List& list) {
  for (const auto& [id, count] : items) WriteItems(std::vector<game::ItemConf>{{id, count}}, list);
}

}  // namespace server
