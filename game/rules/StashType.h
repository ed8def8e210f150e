// The warehouses. Every item belongs to exactly one.
#pragma once
#include <array>
#include <string_view>

namespace game {

enum class ItemUseingType;

enum class StashType {
  Crop,
  Product,
  Fish,
  Other,  // what is no goods: currencies, levels, scores, props
  IsLand,
  TemporarilyStash,  // goods that found no room; see TemporaryStore.h
  SpecialMatStash
};

// Those that grow with the player. What finds no room there goes to the temporary store.
constexpr std::array kGrowingStashes = {StashType::Crop, StashType::Product, StashType::SpecialMatStash};

// Where an item of that use is kept.
StashType StashOf(int itemId, ItemUseingType use);
// The item whose count is the warehouse's level; 0 for those without levels.
int GetStashKeyByStashType(StashType type);
// Its picture.
std::string_view GetStashIcon(StashType type);
// The text key of its name.
std::string_view GetStashLanguageKeyByStashType(StashType type);

}  // namespace game
