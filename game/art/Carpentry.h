// What buildings are put together from. Walls look to -z in the frame of whoever calls.
#pragma once
#include "game/art/MeshBuilder.h"

namespace game {

// One side of a roof, from the ridge down to the eave: distance from the middle and height.
using Slope = std::vector<engine::Vec2>;
// A slope that is steep above and flatter at the eave.
Slope SweptSlope(float ridge, float eave, float halfWidth);
// The barn's: flat above, steep below.
Slope BentSlope(float ridge, float eave, float halfWidth);

// Both sides of a tiled roof over the current frame, its ridge along x.
void TiledRoof(MeshBuilder& m, const Slope& slope, float length, engine::Color tiles);
// A body of walls that fits under such a roof.
void GabledWalls(MeshBuilder& m, const Slope& slope, float length, float halfWidth, Paint paint);
// Stones round the foot of a wall that encloses the given size.
void StoneFoot(MeshBuilder& m, engine::Vec2 size);

// These stand on the frame's origin, on a wall at z = 0.
void Window(MeshBuilder& m, engine::Vec2 size);
void Shutters(MeshBuilder& m, engine::Vec2 window, engine::Color color);
void FlowerBox(MeshBuilder& m, float width);
void Door(MeshBuilder& m, engine::Vec2 size, engine::Color color);
void Awning(MeshBuilder& m, float width, float reach, engine::Color color);

// Free-standing, on the frame's origin.
void Chimney(MeshBuilder& m, float width, float height);

}  // namespace game
