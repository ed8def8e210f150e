// So many of one item: what things cost, need and yield.
#pragma once
#include "engine/core/Fields.h"

namespace game {

struct ItemConf {
  int id = 0;
  int num = 0;
  friend bool operator==(const ItemConf&, const ItemConf&) = default;
  FIELDS(id, num)
};

}  // namespace game
