/*
 * Refuses an empty building list, then indexes it by id; of rows sharing an id, the first counts.
 */
#include "game/config/records/BuildingConfig.h"

namespace game {

void BuildingConfig::Init() {
  if (buildingDetailV2.detailList.empty()) throw std::runtime_error("there are no buildings");
  buildings_.Build(buildingDetailV2.detailList, &BuildingConfData::id,
                   RowIndex<BuildingConfData>::Twice::FirstCounts);
}

}  // namespace game
