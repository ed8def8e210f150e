// What buildings are put together from. Walls look to -z in the frame of whoever calls.
#pragma once
#include "engine/render/Terrain.h"
#include "game/art/kit/MeshBuilder.h"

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
// One of those that walls and ovens are piled up from. It has few faces where nobody sees its edges.
void Cobble(MeshBuilder& m, engine::Vec3 size, engine::Color color);
enum class Side : uint8_t { Front, Left, Back, Right };
// Where one walks in: its middle along that wall, and how wide it is.
struct Doorway {
  float middle = 0, width = 0;
  Side side = Side::Front;
};
// Stones round the foot of a wall that encloses the given size. None lies before a door.
void StoneFoot(MeshBuilder& m, engine::Vec2 size, std::initializer_list<Doorway> doors = {});

// A round roof of tiles: radius and height of its eave, and of its top.
void TiledCone(MeshBuilder& m, engine::Vec2 eave, engine::Vec2 top, engine::Color tiles);

// Four walls under a tiled roof whose ridge runs along x.
struct House {
  engine::Vec2 walls;  // along x and z
  float ridge, eave;   // heights
  engine::Color roof, wall = palette::Cream;
  bool bent = false;  // a barn's roof
};
void Shell(MeshBuilder& m, const House& house, std::initializer_list<Doorway> doors);
// The frame of a wall, seen from outside: its origin is the middle of the wall's foot.
[[nodiscard]] MeshBuilder::Frame On(MeshBuilder& m, const House& house, Side side);

// These stand on the frame's origin, on a wall at z = 0.
void Window(MeshBuilder& m, engine::Vec2 size);
inline constexpr engine::Vec2 Pane(0.4f, 0.46f);  // the size of most windows
void Shutters(MeshBuilder& m, engine::Vec2 window, engine::Color color);
void FlowerBox(MeshBuilder& m, float width);
// A window with shutters and, below it, flowers.
void DressedWindow(MeshBuilder& m, engine::Vec3 place, engine::Vec2 size, engine::Color shutters);
void Door(MeshBuilder& m, engine::Vec2 size, engine::Color color);
// A lantern that warms a wall and the ground before it at night. A door brings its own.
void WallLight(MeshBuilder& m, float height);
void Awning(MeshBuilder& m, float width, float reach, engine::Color color);

// A stone before a door.
void Step(MeshBuilder& m, float width);
// A counter below an awning, with goods on it. The frame's origin is where the awning hangs.
void Counter(MeshBuilder& m, float width, engine::Color awning, std::string_view good);

// Another model as an ornament: a good as large as a person, for roofs and doors.
void Adorn(MeshBuilder& m, std::string_view model, engine::Vec3 place, float size, float turn = 0);

// What is built until EndBlanket is a roof in winter. Snow slides off its lower part, here farther up, there
// less.
void LaySnow(MeshBuilder& m, float eaves, float ridge);
// Free-standing, on the frame's origin.
void Chimney(MeshBuilder& m, float width, float height);
void Barrel(MeshBuilder& m, float height, engine::Color hoops = palette::Ink);
// Open above, filled with as many as fit of a good.
void Crate(MeshBuilder& m, engine::Vec3 size, std::string_view good = {});
void HayBale(MeshBuilder& m);
// Still water that is `size` wide from its middle: pale at the bank and dark where it is deep.
void PondWater(MeshBuilder& m, engine::Vec3 middle, engine::Vec2 size);
// White water round what stands or floats there. The frame's origin lies on the surface, and `edge` goes
// round that, from x to z.
void Foam(MeshBuilder& m, std::span<const engine::Vec2> edge);
void FoamRing(MeshBuilder& m, float radius);
// The sea's height in cells, for what stands on dry land.
inline constexpr float kSeaHeight = engine::Terrain::kSeaLevel / UnitsPerCell;
// A board on two posts.
void SignBoard(MeshBuilder& m, engine::Vec2 size, float height);

}  // namespace game
