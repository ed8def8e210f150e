// Lists of items as the messages carry them.
#pragma once
#include <google/protobuf/repeated_ptr_field.h>

namespace game {

// From ItemConfs, or from a map of counts. The messages have three names for a count.
template <class Items, class Entry>
void WriteItems(const Items& items, google::protobuf::RepeatedPtrField<Entry>& list) {
  for (const auto& [id, count] : items) {
    Entry& entry = *list.Add();
    entry.set_itemid(id);
    if constexpr (requires(Entry& e) { e.set_itemcnt(0); })
      entry.set_itemcnt(count);
    else if constexpr (requires(Entry& e) { e.set_itemnum(0); })
      entry.set_itemnum(count);
    else
      entry.set_itemnumber(count);
  }
}

}  // namespace game
