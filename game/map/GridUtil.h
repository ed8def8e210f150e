// Between places in the world and cells of the home map, which are 2 units wide.
#pragma once
#include "engine/core/Math.h"

namespace game {

// Pending
struct GridUtil {
  static IVec3 GetCellIndexFromWorldPosition(const Vec3& position) {
    return {static_cast<int>(std::floor((position.x + 152) * 0.5f)), 0,
            static_cast<int>(std::floor((position.z + 152) * 0.5f))};
  }
};

}  // namespace game
