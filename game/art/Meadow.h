// Grass, flowers and pebbles that nobody planted. A place always grows the same.
#pragma once
#include <functional>

#include "engine/render/RenderWorld.h"

namespace game {

// Sows the cells of `area` (x and z, in cells). `room` tells how far a place, in cells, is from anything that
// must stay free; along such edges, up to half a cell away, lie pebbles.
void SowMeadow(engine::RenderWorld& world, const engine::Rect& area,
               const std::function<float(engine::Vec2)>& room);

}  // namespace game
