#include "game/rules/GridUtil.h"

#include "game/config/records/ConfigRows.h"

namespace game {

std::string GridUtil::GetPosStr(IVec3 cell) { return fmt::format("{},{},{}", cell.x, cell.y, cell.z); }

IVec3 GridUtil::GetPos(std::string_view text) {
  constexpr int kFarAway = 10'000;  // off the map, and small enough to reckon with
  return glm::clamp(ParseCell(text), -kFarAway, kFarAway);
}

int GridUtil::GetBuildDir(int degrees) {
  return degrees >= 0 && degrees <= 360 && degrees % 90 == 0 ? degrees / 90 % 4 : 0;
}

}  // namespace game
