#include "tests/Veteran.h"

#include "engine/core/Run.h"
#include "game/rules/ItemIds.h"
#include "game/rules/StashType.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/neighbours/Site.h"
#include "tests/FeatureFixture.h"

namespace server {
namespace {

using namespace game;

constexpr int kCoinsPerLevel = 500, kGemsPerLevel = 25;
constexpr int kLevelsPerWarehouse = 2;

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
  Site site(island);
  // Leaves a way around the building, so that a finger can tell it from its neighbours. Only plots touch each
  // other: they form fields.
  const IVec3 size(kind->bounds), near = UsualPlace(island, *kind);
  std::optional<CellRect> room = site.FindRoom(size, near, unit != kPlowland);
  if (!room) room = site.FindRoom(size, near, false);
  if (!room) throw std::runtime_error("the island has no room for " + kind->name);
  site.Put(unit, room->min);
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

}  // namespace server
