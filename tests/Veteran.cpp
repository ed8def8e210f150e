#include "tests/Veteran.h"

#include <ranges>

#include "engine/core/Run.h"
#include "game/rules/ItemIds.h"
#include "game/rules/StashType.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/DailySign.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/OrderMaker.h"
#include "server/features/Production.h"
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
constexpr int kLevelsPerWarehouse = 2, kLevelsPerTraining = 4;
constexpr int kGoodsPerLevel = 15, kOrdersPerLevel = 10;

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

}  // namespace

int64_t PutBuilding(Player& player, int unit) {
  const BuildingConfData* kind = Data().buildings.GetOrDefault(unit);
  if (!kind) throw std::invalid_argument(fmt::format("there is no building {}", unit));
  Island& island = player.Edit<Island>();
  std::optional<CellRect> room = FindRoom(island, *kind);
  if (!room) {  // trees make way
    std::erase_if(island.buildings, [](const auto& entry) {
      return Data().buildings.GetOrDefault(entry.second.unit)->garnishType == GarnishType::Trees;
    });
    room = FindRoom(island, *kind);
  }
  if (!room) throw std::runtime_error("the island has no room for " + kind->name);
  Site(island).Put(unit, room->min);
  const int64_t id = island.buildings.rbegin()->first;
  BeginProduction(player, id);
  return id;
}

void MakeVeteran(Player& player, int level) {
  const LevelConfData* reached = Data().levels.GetOrDefault(level);
  if (!reached) throw std::invalid_argument(fmt::format("there is no level {}", level));
  GiveItems(player, {{kExpKey, reached->exp - CountItem(player, kExpKey)},
                     {kCoinKey, kCoinsPerLevel * level},
                     {kDiamondKey, kGemsPerLevel * level}});
  GiveBuildings(player, level);
  for (const StashType store : kGrowingStashes) FillWarehouse(player, store, level);
  FeatureFixture::Equip(player, level);
}

void GiveAPast(Player& player, int level) {
  player.Edit<SignInCalendar>() = {.taken = 2 * level, .lastTaken = Now()};
  player.Edit<TimedOffers>() = {};

  const WorkerRules workers = RulesOfWorkers();
  for (const NpcDetail& worker : workers.GetNpcAllInfo().npcInfo.npcDetail) {
    const LevelConfig* first = workers.GetNpcLevelConfig(worker.id, 1);
    if (!first || first->unlockLevel > level) continue;
    const int reached = 1 + (level - first->unlockLevel) / kLevelsPerTraining;
    for (int i = 0; i < std::min(reached, workers.GetNpcLevelMax(worker.id)); ++i) Promote(player, worker.id);
  }

  const auto& berths = Data().trade.orderConfDataDic;
  const auto isShip = [](const auto& entry) { return entry.second.type == OrderType::Train; };
  while (std::ranges::any_of(player.Get<Orders>().all, isShip)) {
    const auto* next = berths.Find(int(std::ranges::count_if(player.Get<Orders>().all, isShip)) + 1);
    if (!next || next->level > level) break;
    AddOrder(player, OrderMaker(player).Ship());
  }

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
}

}  // namespace server
