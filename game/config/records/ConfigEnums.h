// Numbers with a meaning in the configuration files and in the ids of items.
#pragma once

namespace game {

// The last two digits of an item's id.
enum class ItemType {
  // The values count up from 1 and are part of item ids, so inserting one in the middle would
  // change what later ids mean.
  Currency = 1,
  Population,
  Level,
  Exp,
  Build,
  Product,
  Buff,
  GameplayItem,
  Npc,
  Power,
  TreasureChest,
  IsLand,
  BuildType,
  Special,
  OptionalChestType,
  BpBuffType,
  IsLandCard,
};
// Doesn't check the result: 1201 gives Currency, but 100 gives 0, which has no name here.
constexpr ItemType TypeOfItem(int id) { return ItemType(id % 100); }

// What stands before those two digits, by type.
enum class CurrencyType {
  Coin = 1,
  Diamond,
  Crystal,
  // 4 is left out, so the names after this one run from 6 to 13, and Vitality's item is 1201.
  Clover = 5,
  CurrencyTypeNpcCard,
  CurrencyTypeNpcCurrency1,
  CurrencyTypeNpcCurrency2,
  CurrencyTypeNpcCurrency3,
  MaterialCoin,
  LuckyDrawCoupon,
  Vitality,
  LuckyDrawNpcCoupon,
};
enum class PopulationType { Population = 1, PopulationCeiling };
enum class LevelType {
  GameLevel = 1,
  CropStashLevel,
  ProductStashLevel,
  FishStashLevel,
  IsLandLevel,
  SpecialMatStashLevel,
};
enum class NumericType {
  Exp = 1,
  GoldenPassScore,
  // Skips 3 to 5; IsLandProgReward is therefore 9 and its item 904.
  IslandTaskScoreItemId = 6,
  IsLandLeagueMatch,
  HarborLeagueMatch,
  IsLandProgReward,
};
enum class PowerType { IsLand = 1 };

// The id of an item: ItemId(CurrencyType::Coin) is 101.
constexpr int ItemId(CurrencyType type) { return int(type) * 100 + int(ItemType::Currency); }
// The enum's type picks the overload and with it the last two digits: PopulationCeiling gives 202,
// IsLandLevel 503.
constexpr int ItemId(PopulationType type) { return int(type) * 100 + int(ItemType::Population); }
constexpr int ItemId(LevelType type) { return int(type) * 100 + int(ItemType::Level); }
constexpr int ItemId(NumericType type) { return int(type) * 100 + int(ItemType::Exp); }
constexpr int ItemId(PowerType type) { return int(type) * 100 + int(ItemType::Power); }

// Starts at 0, unlike the enums above, so Tenement's item is plain 13 and Community's is 113.
enum class BuildingType {
  Tenement,
  Community,
  Factory,
  Till,
  Garnish,
  Special,
  Plant,
  Collection,
  Other,
  IsLandFactory,
  Road,
  Floor,
  Terrain,
};
constexpr int ItemId(BuildingType type) { return int(type) * 100 + int(ItemType::BuildType); }

// The value is the number of quarter turns.
enum class BuildDir { Rotate0, Rotate90, Rotate180, Rotate270 };
enum class BuildOpenType { Close, Open };
enum class GarnishType { All, Owned, RoadFloor, Lawn, Trees, Activity };
enum class IslandGoodsType { Common = 1, TargetGoods, ProductBuilding, Plant };
enum class SoftGuideType { Build = 1, Plant, Collect, Product, NewGuide, Angel };

}  // namespace game
