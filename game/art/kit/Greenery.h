// What plants are put together from.
#pragma once
#include "game/art/kit/MeshBuilder.h"

namespace game {

// Leafy balls (x, y, z, radius) with loose leaves over them, or with petals, by their colour.
void Foliage(MeshBuilder& m, std::span<const engine::Vec4> balls, engine::Color color, int leaves);
// Puts `fruit` on places all over the outside of such balls.
void Hang(MeshBuilder& m, std::span<const engine::Vec4> balls, int count, float radius, Paint fruit);
// A single bloom on its stem.
void Flower(MeshBuilder& m, engine::Vec3 foot, float height, engine::Color petals);

// A ribbed fruit with a stalk, `radius` wide.
void Gourd(MeshBuilder& m, float radius, Paint paint);
// An ear of grain along y from the frame's origin.
void GrainEar(MeshBuilder& m, float length, engine::Color color);
// A grain, bud or berry of few triangles, for plain models. `size` is its radius and half its height.
void PlainBead(MeshBuilder& m, engine::Vec3 middle, engine::Vec2 size, const Paint& paint, int sides = 3);
// A heap of small round things in the given square.
void Heap(MeshBuilder& m, engine::Vec2 size, float radius, Paint paint);

}  // namespace game
