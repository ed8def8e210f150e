// What signs, coins and pictures show of something else.
#pragma once
#include <string_view>

#include "game/art/kit/MeshBuilder.h"

namespace game {

// A model as a relief of that size, whatever its own.
void BuildEmblem(MeshBuilder& m, std::string_view model, engine::Vec3 middle, float size);

}  // namespace game
