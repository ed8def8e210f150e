// Areas of a map as their editor knows and stores them: a rectangle of cells, what opens it, and what stands
// inside.
#pragma once
#include <string>
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/rules/GridUtil.h"

namespace game {

struct UnitPosAndId {
  int unitId = 0;
  std::string pos;  // "x,0,z"
  FIELDS(unitId, pos)
};
struct DetailData {
  std::vector<UnitPosAndId> unitList;
  FIELDS(unitList)
};

struct IsLandArea {
  int regionId = 0;
  int cvc = 0;       // its version
  std::string pos;   // of the cell in its middle: "x,y,z"
  std::string size;  // in cells, likewise
  std::vector<ItemConf> conditions, costs;
  DetailData detail;
  FIELDS(regionId, cvc, pos, size, conditions, costs, detail)

  CellRect Cells() const { return GridUtil::GetCells(GridUtil::GetPos(pos), GridUtil::GetPos(size)); }
};

// The same as the game's sheets have it.
struct ExportIsLandArea {
  int regionId = 0, cvc = 0;
  std::string pos, size, conditions, costs;
  DetailData detail;
  FIELDS(regionId, cvc, pos, size, conditions, costs, detail)
};

// "1001,2;101,50". An empty list where any of it can't be read.
std::vector<ItemConf> GetItemsByString(std::string_view text);
std::string GetStringByItems(const std::vector<ItemConf>& items);

// The cells that something of that size covers around the center, announced in the log.
std::vector<IVec3> GetVector2Ints(IVec3 center, IVec3 size);

struct AreaSeveData {
  static constexpr std::string_view FilePath = "AreaJson.json", InitFilePath = "InitAreaJson.json";

  std::vector<IsLandArea> isLandAreas;
  // Null when there is none.
  IsLandArea* Find(int regionId);

  // Into that folder, and from there. False when that fails; then nothing has changed.
  bool ExportToJson(const std::string& folder) const;
  bool ImportJsonData(const std::string& folder);
};

}  // namespace game
