// The warehouses. Every item belongs to exactly one.
#pragma once
#include <string_view>

namespace game {

enum class StashType {
  Crop,
  Product,
  Fish,
  Other,  // what is no goods: currencies, levels, scores, props
  IsLand,
  TemporarilyStash,  // goods that found no room; see TemporaryStore.h
  SpecialMatStash
};

StashType GetItemStashType(int itemId);
// The item whose count is the warehouse's level; 0 for those without levels.
int GetStashKeyByStashType(StashType type);
// The text key of its name.
std::string_view GetStashLanguageKeyByStashType(StashType type);

}  // namespace game
