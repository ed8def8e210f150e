/*
 * Rebuilds the plot rows from mapPos, replacing those already there.
 */
#include "game/config/records/LayoutConfigConfig.h"

namespace game {

void MapConfig::Init() {
  unlockedPlotDatas.clear();
  for (const auto& [id, pos] : mapPos) unlockedPlotDatas.push_back({id, pos});
}

}  // namespace game
