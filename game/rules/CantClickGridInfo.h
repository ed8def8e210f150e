// The cells of a map on which nothing ever stands, as a file that comes with the game. MapGridEditor writes
// such files.
#pragma once
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"

namespace game {

struct UnplacedCell {
  int x = -1, z = -1;
  FIELDS(x, z)
};

struct CantClickGridInfo {
  static constexpr std::string_view kOfHome = "CantClickGridInfo.json", kOfIsland = "IslandGridInfo.json";

  std::vector<UnplacedCell> list;
  FIELDS(list)
};

}  // namespace game
