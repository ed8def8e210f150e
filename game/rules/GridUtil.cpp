#include "game/rules/GridUtil.h"

#include "game/config/records/ConfigRows.h"

namespace game {

std::string GridUtil::GetPosStr(IVec3 cell) { return fmt::format("{},{},{}", cell.x, cell.y, cell.z); }

IVec3 GridUtil::GetPos(std::string_view text) { return ParseCell(text); }

int GridUtil::GetBuildDir(int degrees) {
  return degrees >= 0 && degrees <= 360 && degrees % 90 == 0 ? degrees / 90 % 4 : 0;
}

}  // namespace game
