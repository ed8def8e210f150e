// Baked occlusion for models: corners that see little of the sky come out darker.
#pragma once
#include "game/art/kit/ModelParts.h"

namespace game {

// Sets `shade` of every vertex, the ground and the other parts included.
void BakeShade(ModelParts& model);

}  // namespace game
