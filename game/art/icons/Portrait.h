// Pictures of models, drawn without a graphics card: the icons of goods and buildings.
#pragma once
#include "engine/render/Bitmap.h"
#include "engine/render/MeshData.h"

namespace game {

struct PortraitView {
  float turn = 35;  // degrees from the model's front to its right side
  float down = 24;  // how far above it the eye stands, in degrees
};

// The model in warm light from the upper left, as large as the square allows, over nothing.
engine::Bitmap Portrait(const engine::MeshData& model, int size, const PortraitView& view = {});

}  // namespace game
