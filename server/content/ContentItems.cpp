// Everything that lies in warehouses, and the warehouses.
#include "server/content/Content.h"

#include "game/rules/ItemIds.h"
#include "server/Calendar.h"

namespace server {

using namespace game;

namespace {

constexpr int kCoin = ItemId(CurrencyType::Coin);

// One thing that a building makes. Here needs is the recipe, and makes is how many come out of one
// go.
struct ProductRow {
  int product = 0, building = 0, level = 0, time = 0;
  std::vector<ItemConf> needs;
  int makes = 1;
  int exp = 0, price = 0, gems = 0, steal = 0;
  FIELDS(product, building, level, time, needs, makes, exp, price, gems, steal)
};
// When fillets isn't 0, the material is a fish, and the fish farm gets a recipe for it.
struct MaterialRow {
  int item = 0;
  ItemUseingType use = ItemUseingType::Default;
  int price = 0, gems = 0, fillets = 0;
  FIELDS(item, use, price, gems, fillets)
};
struct BuffRow {
  int buffId = 0;
  std::string name;
  int buffType = 0, value = 0, duration = 0;
  std::vector<int> targetIds;
  FIELDS(buffId, name, buffType, value, duration, targetIds)
};
struct ChestRow {
  int chestId = 0;
  std::string desc, icon, rewardIcon;
  int rewardCount = 0;
  std::vector<ShowProbabilityItem> showProbability;
  FIELDS(chestId, desc, icon, rewardIcon, rewardCount, showProbability)
};
struct CardRow {
  int id = 0, star = 0, theme = 0;
  FIELDS(id, star, theme)
};
struct ThemeRow {
  int themeId = 0;
  ThemeType themeType = ThemeType::Main;
  std::vector<int> subThemeId;
  std::vector<ItemConf> reward;
  FIELDS(themeId, themeType, subThemeId, reward)
};
// Rows of one store have to stand together, as ReadWarehouses starts a new store whenever the
// number changes.
struct WarehouseRow {
  int store = 0, level = 0, capacity = 0;
  std::vector<ItemConf> cost;
  FIELDS(store, level, capacity, cost)
};
// A row without a cost is a slot that the player has from the start.
struct SlotRow {
  int slot = 0, level = 0;
  std::vector<ItemConf> cost;
  FIELDS(slot, level, cost)
};

// The farmland is told by its id, so it has to be asked about first. Any kind that isn't named
// here counts as a factory.
ItemUseingType UseOf(const BuildingConfData& building, int farmland) {
  if (building.id == farmland) return ItemUseingType::AgriculturalPdt;
  if (building.buildingType == BuildingType::IsLandFactory) return ItemUseingType::IsLand;
  return building.buildingType == BuildingType::Till ? ItemUseingType::AnimalPdt : ItemUseingType::FactoryPdt;
}

// What there is on the expedition's islands stands apart: nobody orders it or trades in it.
ItemConfData& Add(ItemConfig& items, int id, ItemUseingType use) {
  // The returned reference points into one of these two lists, so it holds only until the next
  // item is added there.
  auto& list = use == ItemUseingType::IsLand ? items.actIsland.detailList : items.productConfig.detailList;
  ItemConfData& item = list.emplace_back();
  item.id = id;
  item.type = use;
  return item;
}

// The rest comes with the order: see StarsOfWork in server/features/OrderMaker.h.
int StarsForMaking(int exp) { return (exp * 2 + 2) / 3; }

// Fills in everything that comes from the sheet's row. The price serves both for selling and for
// trading.
void Describe(ItemConfData& item, const ProductRow& row, int leaguePoints) {
  item.buildTime = row.time;
  item.diamondCost = row.gems;
  item.stealTime = row.steal;
  item.costList = row.needs;
  item.sellList = {{kCoin, row.price}};
  // Making gives two thirds of the exp, rounded up: 5 in the sheet give 4 here, and 1 gives 1.
  item.collectRewards = {{row.product, row.makes}, {kExpKey, StarsForMaking(row.exp)}};
  item.tradeSellList = {{kCoin, row.price}};
  // The league counts the full exp, not the two thirds.
  item.leagueMatchRewards = {{leaguePoints, row.exp}};
}

// A fish is work for the fish farm.
void CutUp(ItemConfData& fish, int fillets) {
  // The fish becomes its own recipe: one of it goes in, and fish meat comes out. With 3 fillets
  // that takes 2700 seconds and gives 3 meat and 6 stars.
  constexpr int kSecondsAFillet = 900;
  fish.buildTime = kSecondsAFillet * fillets;
  fish.costList = {{fish.id, 1}};
  fish.collectRewards = {{kFishMeat, fillets}, {kExpKey, 2 * fillets}};
}

// Adds each buff's name to the sheets, so it has to run before anything that refers to a buff by
// name.
void ReadBuffs(Sheets& sheets, ItemConfig& items) {
  for (const BuffRow& row : sheets.Read<BuffRow>("buffs")) {
    sheets.names.Add(row.name, row.buffId);
    items.buffConfig.buffList.push_back({fmt::format("ItemInfoDesc_{}", row.buffId), row.targetIds, row.value,
                                         row.buffId, row.buffType, row.duration});
  }
  items.buffShowConfig = sheets.Read<BuffConfData>("pass_buffs");
}

void ReadChests(Sheets& sheets, ItemConfig& items) {
  items.chestConfig.optionalChest = sheets.Read<OptionalChest>("pick_chests");
  for (const ChestRow& row : sheets.Read<ChestRow>("chests"))
    items.chestConfig.chestList.push_back(
        {row.chestId, row.desc, row.icon, row.rewardIcon, {row.rewardCount, row.showProbability}});
}

// What helps in the animal tiles.
void AddProps(Sheets& sheets, ItemConfig& items) {
  // These prices in gems stand here and not in a sheet. The names still have to be known to the
  // sheets.
  for (const auto& [name, gems] : {std::pair{"prop_balloon", 8},
                                   {"prop_hourGlass", 4},
                                   {"prop_robotArm", 10},
                                   {"prop_loudSpeaker", 6}}) {
    ItemConfData& prop = items.gameplayProps.detailList.emplace_back();
    prop.id = sheets.names.Get(name);
    prop.diamondCost = gems;
  }
}

void ReadWarehouses(Sheets& sheets, game::TmpStashConfig& warehouses) {
  for (const WarehouseRow& row : sheets.Read<WarehouseRow>("warehouses")) {
    auto& stores = warehouses.storeDetail.storeLevelInfos;
    // The first row of a store opens its entry, and the rows after it add their levels to that.
    if (stores.empty() || stores.back().storeType != row.store) stores.push_back({row.store, {}});
    stores.back().levels.push_back({row.level, row.capacity, row.cost});
  }
  warehouses.tmpStoreConfig.rotTimeConfigs = sheets.Read<RotTimeConfig>("rotting");
  warehouses.tmpStoreConfig.rotRateConfigs = sheets.Read<RotRateConfig>("rot_rates");
}

}  // namespace

// Each season stands there once for every time that it comes round, so that the game needs no news of it.
void Content::ReadCards() {
  constexpr int kSeasonsAhead = 260;  // twenty years
  const std::vector<CardRow> all = sheets.Read<CardRow>("cards");
  for (const CardRow& card : all) items.cardInfo.push_back({card.id, card.star, 1});

  // The main themes wait here to be repeated below. The others go straight into the config, once
  // and without times.
  std::vector<ThemeInfo> seasons;
  const std::vector<ThemeRow> themes = sheets.Read<ThemeRow>("themes");
  for (const ThemeRow& row : themes) {
    ThemeInfo theme{.themeId = row.themeId, .themeType = row.themeType, .subThemeId = row.subThemeId};
    int count = 0;
    for (const CardRow& card : all) {
      if (card.theme == row.themeId) theme.cardIds.push_back(card.id);
      // The player needs the cards of the theme itself and those of its sub-themes, so both count.
      // But cardIds lists only the theme's own.
      count += card.theme == row.themeId || std::ranges::count(row.subThemeId, card.theme) > 0;
    }
    theme.rewardList.push_back({count, row.reward});
    (row.themeType == ThemeType::Main ? seasons : cards.themeInfos).push_back(std::move(theme));
  }
  // Numbers start at 1 and the themes take turns: with four of them, number 5 is the first theme
  // again. The sheet needs at least one main theme, as the remainder is taken by their number.
  for (int number = 1; number <= kSeasonsAhead; ++number) {
    // A copy, as each round gets times of its own.
    ThemeInfo season = seasons[size_t(number - 1) % seasons.size()];
    season.startTime = kSeasons.Start(number) - 1;  // the game opens it after that second
    season.endTime = kSeasons.End(number);
    cards.themeInfos.push_back(std::move(season));
  }
}

// Needs the buildings to be read already: each product is added to the building that makes it, and
// that building also decides what kind of item it is. The cards, finds and slots are read from
// here too, so they need no call of their own.
void Content::ReadItems() {
  const int farmland = sheets.names.Get("farmland"), leaguePoints = sheets.names.Get("league_points");
  auto& all = buildings.buildingDetailV2.detailList;
  for (const ProductRow& row : sheets.Read<ProductRow>("products")) {
    const auto building = std::ranges::find(all, row.building, &BuildingConfData::id);
    if (building == all.end())
      throw std::runtime_error(fmt::format("products.csv: {} is no building", row.building));
    // ReadSlots later takes a building with an empty list here for one that produces nothing.
    building->productIdList.push_back(row.product);
    Unlock(row.product, row.level);
    Describe(Add(items, row.product, UseOf(*building, farmland)), row, leaguePoints);
  }
  for (const MaterialRow& row : sheets.Read<MaterialRow>("materials")) {
    ItemConfData& item = Add(items, row.item, row.use);
    item.diamondCost = row.gems;
    item.sellList = {{kCoin, row.price}};
    if (row.fillets == 0) continue;
    CutUp(item, row.fillets);
    // The fish farm has to be in the buildings sheet with at least one copy, as its record is used
    // without a further check.
    BuildingConfData& fishFarm = *std::ranges::find(all, kFishFarm, &BuildingConfData::id);
    fishFarm.productIdList.push_back(row.item);
    // A fish opens together with the first fish farm, whose level is the first condition of its
    // first copy.
    Unlock(row.item, fishFarm.buildConfig.front().unlockCondition.front().num);
  }

  ReadBuffs(sheets, items);
  ReadChests(sheets, items);
  ReadCards();
  AddProps(sheets, items);
  // Init comes when products, buffs, chests, cards and props are all in their lists.
  items.Init();
  ReadWarehouses(sheets, warehouses);
  ReadFinds();
  // After the products, since it goes by the productIdList that they fill.
  ReadSlots();
}

// The same for every production building.
void Content::ReadSlots() {
  // Writes the same rows first under building 0 and then for each copy of each producing building.
  // Three copies with eight rows make 24 entries.
  const std::vector<SlotRow> rows = sheets.Read<SlotRow>("slots");
  // Rows for no building are for all of them. The levels need a row for each building and each copy of it.
  ProductExpandSlotCostConfData& price = slots.slotCost.emplace_back();
  // The last row without a cost sets how many slots there are at the start, so the sheet has to go
  // upwards. Of a cost with several items only the first is used.
  for (const SlotRow& row : rows) {
    // The first value is a running number over all entries, from 1, and goes on in the loop below.
    slots.soltUnLockLevel.push_back({int(slots.soltUnLockLevel.size()) + 1, 0, 1, row.slot, row.level});
    if (row.cost.empty())
      price.initSlotCount = row.slot;
    else
      price.unlockCntCost.emplace_back(row.slot, row.cost.front());
  }
  for (const BuildingConfData& building : buildings.buildingDetailV2.detailList) {
    if (building.productIdList.empty() || building.id == sheets.names.Get("farmland")) continue;
    for (int copy = 1; copy <= building.count; ++copy)
      for (const SlotRow& row : rows)
        slots.soltUnLockLevel.push_back(
            {int(slots.soltUnLockLevel.size()) + 1, building.id, copy, row.slot, row.level});
  }
}

}  // namespace server
