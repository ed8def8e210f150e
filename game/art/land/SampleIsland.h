// An island as players build it: the look of models, light and ground is judged on it.
#pragma once
#include "engine/render/Eye.h"
#include "engine/render/RenderWorld.h"

namespace game {

// Fills an empty world.
void BuildSampleIsland(engine::RenderWorld& world);
// The same with an island as the expedition finds it.
void BuildWildSample(engine::RenderWorld& world);
// The usual view of an island; places and the distance are in cells.
engine::Eye IslandEye(engine::Vec2 middle = {0, 0}, float distance = 31);

}  // namespace game
