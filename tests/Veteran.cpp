#include "tests/Veteran.h"

#include <ranges>

#include "engine/core/Run.h"
#include "game/rules/BuildRules.h"
#include "game/rules/ItemIds.h"
#include "game/rules/StashType.h"
#include "game/rules/Worth.h"
#include "server/Deeds.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/DailySign.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Leagues.h"
#include "server/features/LiveEvents.h"
#include "server/features/OrderMaker.h"
#include "server/features/Production.h"
#include "server/features/SeasonPass.h"
#include "server/features/Shop.h"
#include "server/features/Workers.h"
#include "server/neighbours/Neighbour.h"
#include "server/neighbours/Site.h"
#include "server/social/Friendships.h"
#include "tests/FeatureFixture.h"

namespace server {
namespace {

using namespace game;

constexpr int kCoinsPerLevel = 500, kGemsPerLevel = 25;
constexpr int kLevelsPerWarehouse = 2;
constexpr int kGoodsPerLevel = 15, kOrdersPerLevel = 10;

// What the settler of MonthTest has on the way.
constexpr int kIdleMinutes = 10;  // of work, in coins
constexpr int kIdleGemsPerLevel = 12, kLevelsPerPlayedWarehouse = 5, kLevelsPerTraining = 12,
              kLevelsPerWorker = 4;
constexpr int kLateLevel = 25, kLevelsToSaveFor = 3;  // what opens late takes days to save for
constexpr int kLevelsToOpenAnArea = 5;
constexpr int kFirstLand = 5;  // a plot for each level from there on

// --- Buildings ---

// Beside the last building of this kind, else where the store would put it, else among the other buildings.
IVec3 UsualPlace(const Island& island, const BuildingConfData& kind) {
  IVec3 sum(0);
  for (auto entry = island.buildings.rbegin(); entry != island.buildings.rend(); ++entry) {
    if (entry->second.unit == kind.id) return entry->second.cell;
    sum += entry->second.cell;
  }
  const BuildConfig* first = kind.Copy(1);
  if (first && !first->buildPos.empty()) return GridUtil::GetPos(first->buildPos);
  return sum / std::max(int(island.buildings.size()), 1);
}

// Leaves a way around the building, so that a finger can tell it from its neighbours. Only plots touch each
// other: they form fields.
std::optional<CellRect> FindRoom(Island& island, const BuildingConfData& kind) {
  Site site(island);
  const IVec3 size(kind.bounds), near = UsualPlace(island, kind);
  const std::optional<CellRect> apart = site.FindRoom(size, near, kind.id != kPlowland);
  return apart ? apart : site.FindRoom(size, near, false);
}

// Puts all that can be moved side by side, the largest first: a full land has room only between them.
void CloseGaps(Island& island) {
  std::vector<std::pair<int64_t, IVec3>> movable;  // with their sizes
  Island cleared = island;
  for (const auto& [id, building] : island.buildings) {
    if (BuildRules::IsFixed(building.unit)) continue;
    movable.emplace_back(id, Data().buildings.GetOrDefault(building.unit)->bounds);
    cleared.buildings.erase(id);
  }
  std::ranges::stable_sort(movable, std::greater(),
                           [](const auto& one) { return one.second.x * one.second.z; });
  Site site(cleared);
  for (const auto& [id, size] : movable) {
    Building& building = island.buildings.at(id);
    const auto room =
        site.FindRoom(size, UsualPlace(cleared, *Data().buildings.GetOrDefault(building.unit)), false);
    if (!room) throw std::runtime_error("the land is too small for what stands there");
    site.Put(building.unit, room->min);
    const Building& moved = cleared.buildings.rbegin()->second;
    building.cell = moved.cell;
    building.dir = moved.dir;
  }
}

void FellTrees(Island& island) {
  std::erase_if(island.buildings, [](const auto& entry) {
    return Data().buildings.GetOrDefault(entry.second.unit)->garnishType == GarnishType::Trees;
  });
}

CellRect MakeRoom(Island& island, const BuildingConfData& kind) {
  if (const auto room = FindRoom(island, kind)) return *room;
  for (const auto makeWay : {FellTrees, CloseGaps}) {
    makeWay(island);
    if (const auto room = FindRoom(island, kind)) return *room;
  }
  throw std::runtime_error("the island has no room for " + kind.name);
}

int LevelOf(const BuildConfig& copy) {
  const auto condition = std::ranges::find(copy.unlockCondition, kLevelKey, &UnlockCondition::id);
  return condition == copy.unlockCondition.end() ? 1 : condition->num;
}

void GiveBuildings(Player& player, int level) {
  for (const BuildingConfData& kind : Data().buildings.buildingDetailV2.detailList) {
    if (kind.isShow != BuildOpenType::Open || kind.buildingType == BuildingType::Garnish) continue;
    const auto standing = std::ranges::count_if(
        player.Get<Island>().buildings, [&](const auto& entry) { return entry.second.unit == kind.id; });
    for (const BuildConfig& copy : kind.buildConfig) {
      if (copy.cnt <= standing || LevelOf(copy) + (copy.cnt > 1) > level) continue;
      PutBuilding(player, kind.id);
      ItemCounts rewards = Sum(copy.rewardList);
      rewards.erase(kExpKey);  // the level is what it is
      GiveItems(player, rewards);
    }
  }
}

// --- Goods ---

// What no level opens can be found from the start.
bool IsKnown(int item, int level) {
  return std::ranges::none_of(Data().levels.growConfig.levelConfig, [&](const LevelConfData& later) {
    return later.level > level && std::ranges::count(later.unlockItems, item) > 0;
  });
}

void FillWarehouse(Player& player, StashType store, int level) {
  const int levelItem = GetStashKeyByStashType(store);
  int size = CountItem(player, levelItem);
  for (; size <= level / kLevelsPerWarehouse && Data().warehouses.Find(int(store), size + 1); ++size)
    GiveItems(player, {{levelItem, 1}});

  ItemCounts goods;
  for (const ItemConfData& item : Data().items.productConfig.detailList) {
    if (StashOf(item.id, item.type) == store && item.id != kRotItemKey && IsKnown(item.id, level))
      goods[item.id] = 0;
  }
  const int room = Data().warehouses.Find(int(store), size)->capacity / 2;
  for (auto& [item, count] : goods) count = std::max(room / int(goods.size()) - CountItem(player, item), 0);
  GiveItems(player, goods);
}

// --- What somebody who has played hasn't got yet ---

void SetCount(Player& player, int item, int count) {
  const int more = count - CountItem(player, item);
  more > 0 ? GiveItems(player, {{item, more}}) : PayItems(player, {{item, -more}});
}

void TakeBackWhatIsNew(Player& player, int level) {
  const int newest = level < kLateLevel ? level : level - kLevelsToSaveFor + 1;
  auto& buildings = player.Edit<Island>().buildings;
  for (const BuildingConfData& kind : Data().buildings.buildingDetailV2.detailList) {
    if (kind.buildingType == BuildingType::Garnish) continue;
    const auto given = std::ranges::count(Data().startUnits, kind.id, &StartUnit::unit);
    for (const BuildConfig& copy : kind.buildConfig | std::views::reverse) {
      const bool isNew = copy.cnt > given && LevelOf(copy) >= newest;
      if (!isNew || CountUnits(player.Get<Island>(), kind.id) < copy.cnt) continue;
      const auto last = std::find_if(buildings.rbegin(), buildings.rend(),
                                     [&](const auto& entry) { return entry.second.unit == kind.id; });
      buildings.erase(std::prev(last.base()));
      ItemCounts rewards = Sum(copy.rewardList);
      rewards.erase(kExpKey);
      PayItems(player, rewards);
    }
  }
}

// On as much land as they have bought by then: trees and flowers make way for buildings.
void MoveTogether(Player& player, int level) {
  Island& island = player.Edit<Island>();
  const int64_t first = Island().lastId;
  std::vector<int> units;
  for (const auto& [id, building] : island.buildings)
    if (id > first) units.push_back(building.unit);
  // Fields side by side, and the other kinds mixed: streets of one kind look like nobody's town.
  std::ranges::shuffle(units, Dice("town", level));
  std::ranges::stable_partition(units, [](int unit) { return unit == kPlowland; });
  std::erase_if(island.buildings, [&](const auto& entry) { return entry.first > first; });
  island.plots.clear();
  for (Site site(island); std::ssize(island.plots) < level - kFirstLand;)
    if (!site.ClearPlots(UsualPlace(island, *Data().buildings.GetOrDefault(kPlowland)))) break;

  const auto makesWay = [](const auto& entry) {
    const BuildingConfData& kind = *Data().buildings.GetOrDefault(entry.second.unit);
    return kind.buildingType == BuildingType::Garnish && !BuildRules::IsFixed(kind.id);
  };
  for (const int unit : units) {
    const BuildingConfData& kind = *Data().buildings.GetOrDefault(unit);
    Island open = island;
    std::erase_if(open.buildings, makesWay);
    for (const auto& plot : Data().layout.mapConfig.unlockedPlotDatas)
      open.plots[plot.id];  // no more of them
    const std::optional<CellRect> onGarden = FindRoom(open, kind);
    const CellRect room = onGarden ? *onGarden : MakeRoom(island, kind);
    std::erase_if(island.buildings, [&](const auto& entry) {
      const CellRect cells = Cells(entry.second);
      return makesWay(entry) && cells.min.x <= room.max.x && room.min.x <= cells.max.x &&
             cells.min.z <= room.max.z && room.min.z <= cells.max.z;
    });
    PutBuildingAt(island, unit, room.min);
    BeginProduction(player, island.lastId);
  }
}

// All but what the last levels have opened: repaired, with what stands in them.
void OpenAreas(Player& player, int level) {
  Island& island = player.Edit<Island>();
  for (const auto& area : Data().layout.lockRegionConfig.detailList) {
    const ItemConf* opens = FindRow(area.conditions, &ItemConf::id, kLevelKey);
    if (!opens || opens->num > level - kLevelsToOpenAnArea || island.areas.contains(area.regionId)) continue;
    island.areas[area.regionId].isLand = true;
    for (const auto& unit : area.detail.unitList) {
      // Their first workshop of that kind is the one that stood there in ruins.
      const bool isWorkshop = !Data().buildings.GetOrDefault(unit.unitId)->productIdList.empty();
      const auto own = std::ranges::find_if(
          island.buildings, [&](const auto& entry) { return entry.second.unit == unit.unitId; });
      Building& building =
          island.buildings[isWorkshop && own != island.buildings.end() ? own->first : ++island.lastId];
      building = {.unit = unit.unitId, .cell = unit.Pos(), .dir = unit.dir};
    }
  }
}

// Some of everything, and little of each: the rest went into orders.
void LeaveSomeGoods(Player& player, StashType store, int level) {
  constexpr int kRoomForEach = 3;  // times what there is
  const int levelItem = GetStashKeyByStashType(store);
  SetCount(player, levelItem, std::min(CountItem(player, levelItem), 1 + level / kLevelsPerPlayedWarehouse));
  std::vector<int> goods;
  for (const auto& [item, count] : AllItems(player))
    if (const ItemConfData* kind = Data().items.GetOrDefault(item); kind && count > 0)
      if (StashOf(item, kind->type) == store) goods.push_back(item);
  const int room = Data().warehouses.Find(int(store), CountItem(player, levelItem))->capacity / kRoomForEach;
  for (const int item : goods) SetCount(player, item, std::max(room / int(goods.size()), 1));
}

// One meal for each animal: they have learned not to come back to an empty trough.
void StoreFeed(Player& player) {
  const std::vector<int>& feeds = Data().buildings.GetOrDefault(kFeedMill)->productIdList;
  ItemCounts meals;
  const std::map<int64_t, UserProduct>& products = EditProducts(player, Now());
  for (const auto& [id, building] : player.Get<Island>().buildings) {
    const BuildingConfData* home = Data().buildings.GetOrDefault(building.unit);
    if (!home || home->productIdList.empty() || !products.contains(id)) continue;
    for (const ItemConf& meal : Data().items.GetOrDefault(home->productIdList.front())->costList)
      if (std::ranges::count(feeds, meal.id) > 0)
        meals[meal.id] += meal.num * int(products.at(id).output.size());
  }
  for (const auto& [feed, count] : meals) SetCount(player, feed, std::max(count, CountItem(player, feed)));
}

// Every other thing that the store sells for small change.
void Decorate(Player& player, int level) {
  constexpr int kSmallChange = 300;
  bool isLiked = false;
  for (const auto& [unit, about] : Data().buildings.buildingDetailV2.decorationExtInfo) {
    const BuildConfig& copy = Data().buildings.GetOrDefault(unit)->buildConfig.front();
    const ItemConf* coins = FindRow(copy.costBeforeList, &ItemConf::id, kCoinKey);
    if (about.themeType && coins && coins->num <= kSmallChange && LevelOf(copy) <= level &&
        (isLiked = !isLiked))
      PutBuilding(player, unit);
  }
}

// How many kinds of goods it lacks, though those that lie ready were fetched.
int LacksOf(Player& player, const Order& order, ItemCounts ready = {}) {
  int lacks = 0;
  for (const auto& [item, count] : order.Needs()) lacks += CountItem(player, item) + ready[item] < count;
  return lacks;
}

// They have sent all that they could: what is left on the board lacks something.
void SendOrders(Player& player) {
  auto& orders = player.Edit<Orders>().all;
  GiveItems(player, orders.begin()->second.Needs());  // the first of all, for bread, went long ago
  const auto canBeSent = [&player](const auto& entry) {
    return entry.second.type == OrderType::Plane && LacksOf(player, entry.second) == 0;
  };
  for (auto ready = orders.begin(); ready != orders.end(); ready = std::ranges::find_if(orders, canBeSent)) {
    PayItems(player, ready->second.Needs());
    orders.erase(ready);
    FillBoard(player);
  }
}

// One lies at each berth.
void FillBerths(Player& player, int level) {
  const auto& berths = Data().trade.orderConfDataDic;
  const auto isShip = [](const auto& entry) { return entry.second.type == OrderType::Train; };
  while (std::ranges::any_of(player.Get<Orders>().all, isShip)) {
    const auto* next = berths.Find(int(std::ranges::count_if(player.Get<Orders>().all, isShip)) + 1);
    if (!next || next->level > level) break;
    AddOrder(player, OrderMaker(player).Ship());
  }
}

}  // namespace

std::array<int, 3> BoardAtFirstSight(Player& player) {
  ItemCounts ready;
  for (const auto& [id, product] : EditProducts(player, Now()))
    for (const ProductSlot& slot : product.output)
      if (slot.state == SlotStatus::Complete)
        if (const ItemConfData* made = Data().items.GetOrDefault(slot.itemId))
          for (const ItemConf& yield : made->collectRewards) ready[yield.id] += yield.num;
  std::array<int, 3> orders{};
  for (const auto& [id, order] : player.Get<Orders>().all)
    if (order.type == OrderType::Plane) ++orders[size_t(std::min(LacksOf(player, order, ready), 2))];
  return orders;
}

int64_t PutBuilding(Player& player, int unit) {
  const BuildingConfData* kind = Data().buildings.GetOrDefault(unit);
  if (!kind) throw std::invalid_argument(fmt::format("there is no building {}", unit));
  Island& island = player.Edit<Island>();
  PutBuildingAt(island, unit, MakeRoom(island, *kind).min);
  const int64_t id = island.buildings.rbegin()->first;
  BeginProduction(player, id);
  return id;
}

void MakeVeteran(Player& player, int level) {
  const LevelConfData* reached = Data().levels.GetOrDefault(level);
  if (!reached) throw std::invalid_argument(fmt::format("there is no level {}", level));
  player.Edit<Profile>().name = fmt::format("Farmer_{}", player.id);
  GiveItems(player, {{kExpKey, reached->exp - CountItem(player, kExpKey)},
                     {kCoinKey, kCoinsPerLevel * level},
                     {kDiamondKey, kGemsPerLevel * level}});
  GiveBuildings(player, level);
  for (const StashType store : kGrowingStashes) FillWarehouse(player, store, level);
  FeatureFixture::Equip(player, level);
}

// Whoever plays on has something to come back to and to save for: what the newest levels have opened, land,
// and room in the warehouses is still to be had.
void GiveAPast(Player& player, int level) {
  TakeBackWhatIsNew(player, level);
  for (const StashType store : kGrowingStashes) LeaveSomeGoods(player, store, level);
  SetCount(player, kCoinKey, kIdleMinutes * EarnedAMinute(level));
  SetCount(player, kDiamondKey, kIdleGemsPerLevel * level);
  MoveTogether(player, level);
  OpenAreas(player, level);
  Decorate(player, level);
  StoreFeed(player);

  player.Edit<SignInCalendar>() = {.taken = level * 2 / 3, .lastTaken = Now()};
  player.Edit<TimedOffers>() = {};

  // Cards do for one more worker every few levels: first for those who can come first.
  const WorkerRules workers = RulesOfWorkers();
  std::multimap<int, int> byLevel;
  for (const NpcDetail& worker : workers.GetNpcAllInfo().npcInfo.npcDetail)
    byLevel.emplace(workers.GetNpcLevelConfig(worker.id, 1)->unlockLevel, worker.id);
  const int firstLevel = byLevel.begin()->first;
  for (const auto& [from, worker] :
       byLevel | std::views::take(std::max(0, level - firstLevel + kLevelsPerWorker) / kLevelsPerWorker)) {
    const int reached = 1 + (level - from) / kLevelsPerTraining;
    for (int i = 0; i < std::min(reached, workers.GetNpcLevelMax(worker)); ++i) Promote(player, worker);
  }
  SetCount(player, kNpcCardKey, 0);

  for (const Neighbour& neighbour : AllNeighbours() | std::views::take(level / 2))
    if (!HasFriend(player.realm, player.id, neighbour.id)) Befriend(player.realm, player.id, neighbour.id);

  std::map<int, int> built;
  for (const auto& [id, building] : player.Get<Island>().buildings) ++built[building.unit];
  for (const StartUnit& unit : Data().startUnits) --built[unit.unit];
  for (const auto& [unit, count] : built)
    if (count > 0) Did(player, {Verb::Built, unit, count});
  for (const ItemConfData* goods : MakeableGoods(player)) {
    const bool isCrop = StashOf(goods->id, goods->type) == StashType::Crop;
    Did(player, {isCrop ? Verb::Harvested : Verb::Collected, goods->id, kGoodsPerLevel * level});
  }
  Did(player, {Verb::FinishedOrder, kFreightStation, kOrdersPerLevel * level});

  // All that is long ago: the weeks that run now begin with what the player does next, and the orders that came
  // with each workshop are sent.
  player.realm.Afterwards([&player, level] {
    player.Edit<Orders>().all.clear();
    FillBoard(player);
    SendOrders(player);
    FillBerths(player, level);
    player.Edit<EventStandings>() = {};
    player.Edit<Leagues>() = {};
    player.Edit<SeasonPass>() = {.level = level};
    SetCount(player, kGoldenPassScoreKey, 0);
  });
}

}  // namespace server
