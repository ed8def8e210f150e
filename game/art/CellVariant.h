// Trees and houses differ from their neighbours, and stay as they are from day to day.
#pragma once
#include "engine/core/Math.h"

namespace game {

// The variant of a model that stands on that cell.
inline int VariantAt(engine::IVec3 cell) { return cell.x * 31 + cell.z * 17; }

}  // namespace game
