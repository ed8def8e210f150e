/*
 * Fills in names and types for the items of three lists and makes them findable by id. The lookup
 * holds pointers into those lists, so Init has to run again after a list is changed, and
 * GetOrDefault finds nothing before it.
 */
#include "game/config/records/ItemConfig.h"

#include "engine/core/Lookup.h"
#include "game/config/records/IdNameDic.h"

namespace game {

void ItemConfig::Init() {
  if (productConfig.detailList.empty()) throw std::runtime_error("there are no products");
  buffConfDataDic.Build(buffShowConfig, &BuffConfData::id);
  items_.clear();
  // When an id comes twice, try_emplace keeps the first entry and returns that one. An unnamed
  // item 106 in the first list becomes "Product_106".
  const auto add = [&](ItemConfData& item, const char* list) {
    const std::string_view name = IdNameDic::Find(item.id);
    item.name = name.empty() ? fmt::format("{}_{}", list, item.id) : std::string(name);
    return items_.try_emplace(item.id, &item).first->second;
  };
  for (ItemConfData& item : productConfig.detailList) add(item, "Product");
  // A product that the island uses too stays the product, but counts as the island's.
  for (ItemConfData& item : actIsland.detailList) add(item, "Island")->type = ItemUseingType::IsLand;
  for (ItemConfData& item : gameplayProps.detailList) {
    item.type = ItemUseingType::MatchProps;
    add(item, "GamePlay");
  }
}

const ItemConfData* ItemConfig::GetOrDefault(int itemId) const { return ValueOr(items_, itemId); }

}  // namespace game
