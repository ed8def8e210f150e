// "base_props_config": every item with its costs, times and prices, chests, buffs and cards.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

enum class ItemUseingType {
  Default,
  AgriculturalPdt,
  AnimalPdt,
  FactoryPdt,
  BuildingPdt,
  WarehouseUpgradesPdt,
  GraphicLockMaterial,
  FisheryPdt,
  NpcDevelopMaterial,
  MatchProps,
  IsLand,
  Collect,
  DecorativeMaterial,
  IsLandCard = 17,
};

struct ItemConfData {
  int id = 0;
  std::string name;  // the text key of its name, and what its icon is called; see IdNameDic
  ItemUseingType type = ItemUseingType::Default;
  int buildTime = 0;                         // seconds to make or grow, before buffs
  int diamondCost = 0;                       // gems for each missing unit
  std::vector<ItemConf> costList;            // for one run
  std::vector<ItemConf> sellList;            // for one unit sold; the first is the base price on the market
  std::vector<ItemConf> collectRewards;      // of one finished run; the first is the product shown
  std::vector<ItemConf> leagueMatchRewards;  // the first is the score shown
  std::vector<ItemConf> tradeSellList;       // for whoever helps the clan with it
  int stealTime = 0;                         // seconds that a thief needs for this crop
  int itemSpecialType = 0;                   // of decorative materials: their text "ItemSpecialTypeDesc_{0}"

  // What it is made of. Nothing makes a fish: the work that bears its name cuts it up, at the cost of the fish.
  std::vector<ItemConf> MadeOf() const {
    return FindRow(costList, &ItemConf::id, id) ? std::vector<ItemConf>() : costList;
  }

  FIELDS(id, name, type, buildTime, diamondCost, costList, sellList, collectRewards, leagueMatchRewards,
         tradeSellList, stealTime, itemSpecialType)
};
using ProductConfig = Details<ItemConfData>;
using ActIsland = Details<ItemConfData>;
using GameplayProps = Details<ItemConfData>;

// A chest from which the player picks some of the rewards.
struct OptionalChest {
  int chestId = 0;
  std::string desc;
  int selectCount = 0;
  std::vector<ItemConf> rewards;
  FIELDS(chestId, desc, selectCount, rewards)
};

struct ShowProbabilityItem {
  std::string key;      // the text of the row
  int item = 0;         // the card whose stars give the row its colour
  int probability = 0;  // hundredths of a percent
  FIELDS(key, item, probability)
};
struct ShowRule {
  int rewardCount = 0;
  std::vector<ShowProbabilityItem> showProbability;
  FIELDS(rewardCount, showProbability)
};
struct ChestItem {
  int chestId = 0;
  std::string desc;
  std::string icon;        // closed
  std::string rewardIcon;  // for its reward
  ShowRule showRule;       // what the odds dialog tells
  FIELDS(chestId, desc, icon, rewardIcon, showRule)
};
struct ItemChestConfig {
  std::vector<OptionalChest> optionalChest;
  std::vector<ChestItem> chestList;
  FIELDS(optionalChest, chestList)
};

// A buff, or a prop that defends crops.
struct BuffList {
  std::string desc;
  std::vector<int> targetIds;  // items or buildings
  int value = 0;               // of a prop: how many thefts it fends off
  int buffId = 0;
  int buffType = 0;  // 407: crops grow faster
  int duration = 0;  // seconds that a placed prop lasts
  std::string PropItemPath() const { return fmt::format("PropItemPath_{}", buffId); }
  FIELDS(desc, targetIds, value, buffId, buffType, duration)
};
struct BuffConfig {
  std::vector<BuffList> buffList;
  FIELDS(buffList)
};

struct CardConfig {
  int id = 0;
  int star = 0;  // 1 to 5
  int collectNeedCount = 0;
  std::string Name() const { return fmt::format("IsLandCardName_{}", id); }
  std::string IconPath() const { return fmt::format("IsLandCardPath_{}", id); }
  FIELDS(id, star, collectNeedCount)
};

// A buff of the season pass as the player sees it.
struct BuffConfData {
  int id = 0;
  std::string desc;
  std::string key;        // text
  std::string unlockKey;  // text with the value as {0}, once there is no further level
  FIELDS(id, desc, key, unlockKey)
};

struct ItemConfig {
  ProductConfig productConfig;
  ActIsland actIsland;
  GameplayProps gameplayProps;
  ItemChestConfig chestConfig;
  BuffConfig buffConfig;
  std::vector<CardConfig> cardInfo;
  std::vector<BuffConfData> buffShowConfig;
  FIELDS(productConfig, actIsland, gameplayProps, chestConfig, buffConfig, cardInfo, buffShowConfig)

  void Init();
  // Null for an item that isn't in the catalogue.
  const ItemConfData* GetOrDefault(int itemId) const;

  RowIndex<BuffConfData> buffConfDataDic;

 private:
  std::unordered_map<int, ItemConfData*> items_;
};

}  // namespace game
