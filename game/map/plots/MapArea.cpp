/*
 * Answers questions about a closed area from the layout configuration, looked up anew by region id
 * at each call. Layout gives the row or null, DetailList puts an empty row in place of null, and
 * the other methods read through DetailList. An unknown region therefore needs no check of its
 * own: it has level 0, no materials and kFarmhouse as its building.
 */
#include "game/map/plots/MapArea.h"

#include "game/config/ConfigModule.h"
#include "game/map/BuildDataManager.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

BuildState MapArea::GetStateByTime(int serverState, int64_t finishTime) {
  if (serverState < 1) return BuildState::Default;
  // A finish time equal to now is already over: at time 100, finishTime 100 gives BuildFinish and
  // 101 gives InBuilding.
  return finishTime > DateUtil::NewDate() ? BuildState::InBuilding : BuildState::BuildFinish;
}

const LayoutConfigConfig::DetailList* MapArea::Layout(int regionId) {
  return GameManager::ConfigModule().newConfigTable.layoutConfigConfig->GetAreaConfig(regionId);
}

const LayoutConfigConfig::DetailList& MapArea::DetailList() const {
  // Static, because the caller gets a reference that has to outlive the call.
  static const LayoutConfigConfig::DetailList kNone;
  const LayoutConfigConfig::DetailList* row = Layout(regionId);
  return row ? *row : kNone;
}

bool MapArea::Has(int unitId) const {
  return FindRow(DetailList().detail.unitList, &LayoutConfigConfig::UnitData::unitId, unitId);
}

int MapArea::BuildId() const {
  const auto& units = DetailList().detail.unitList;
  for (const auto& unit : units) {
    const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unit.unitId);
    // The first unit that fits wins, so the order of the configured list decides.
    if (type <= BuildingType::Till || type == BuildingType::Special) return unit.unitId;
  }
  // A garden promises no house.
  return units.empty() ? kFarmhouse : units.front().unitId;
}

int MapArea::Level() const {
  const ItemConf* level = FindRow(DetailList().conditions, &ItemConf::id, kLevelKey);
  return level ? level->num : 0;
}

std::vector<ItemConf> MapArea::Materials() const {
  std::vector<ItemConf> materials = DetailList().costs;
  // The level is left out here because Level() reports it.
  std::ranges::copy_if(DetailList().conditions, std::back_inserter(materials),
                       [](const ItemConf& condition) { return condition.id != kLevelKey; });
  return materials;
}

}  // namespace game
