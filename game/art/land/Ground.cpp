// Tiles that pave a cell. Roads come in five pieces: I straight, L corner, T three ways, X four, End.
// Unturned they are open to +z and -z, to -z and -x, to both z and +x, to all sides, and to +z.
#include "game/art/Catalogue.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

constexpr float Top = 0.04f;

// The top is at 0.025, which is 0.015 below the paving, so the slab shows as the joints between
// stones, bricks or planks.
void Slab(MeshBuilder& m, Paint paint) { m.Box({0, -0.06f, 0}, {1, 0.06f + Top - 0.015f, 1}, paint, 0); }

void Stones(MeshBuilder& m, int across, Color color, float bevel) {
  Slab(m, Lerp(color, Soil, 0.45f));
  const float step = 1 / float(across);
  for (int x = 0; x < across; x++)
    for (int z = 0; z < across; z++) {
      // With two across, the centres are at -0.25 and 0.25 and each stone is 0.46 wide, which
      // leaves joints of 0.04. The last joint is halved at the cell's edge, so paving goes on
      // evenly into the next cell.
      auto stone =
          m.At({(float(x) + 0.5f) * step - 0.5f, 0, (float(z) + 0.5f) * step - 0.5f}, m.dice.Around(2));
      m.Box(Vec3(0), {step * 0.92f, Top + m.dice.Around(0.004f), step * 0.92f}, m.Vary(color, 0.8f), bevel);
    }
}

// Bricks side by side, every other row shifted by half a brick.
void Bricks(MeshBuilder& m, Color color) {
  Slab(m, Lerp(color, Soil, 0.45f));
  // Rows with an odd number have four pieces, of which the first and last are cut to the cell:
  // from -0.5 to -0.33 and from 0.33 to 0.5. Each half meets the half brick of the next cell. The
  // number of rows must stay even, or two like rows would meet where cells join.
  for (int row = 0; row < 6; row++)
    for (int i = 0; i < (row % 2 ? 4 : 3); i++) {
      const float left = std::max(-0.5f, -0.5f + (float(i) - (row % 2 ? 0.5f : 0)) / 3),
                  right = std::min(0.5f, -0.5f + (float(i) + (row % 2 ? 0.5f : 1)) / 3);
      m.Box({(left + right) / 2, 0, (float(row) + 0.5f) / 6 - 0.5f}, {(right - left) * 0.94f, Top, 0.155f},
            m.Vary(color), 0.012f);
    }
}

void Gravel(MeshBuilder& m, Color color) {
  Slab(m, color);
  // Builds far fewer pebbles when the full model isn't wanted. Even the flattest reach above the
  // slab: centred at 0.02, they rise at least 0.011 more, past its top at 0.025.
  for (int i = 0; i < (m.full ? 34 : 8); i++) {
    const float size = m.dice.Between(0.025f, 0.06f);
    m.Ball({m.dice.Around(0.45f), Top - 0.02f, m.dice.Around(0.45f)}, {size * 1.2f, size * 0.45f, size},
           m.Vary(m.dice.Chance(0.5f) ? Stone : Lerp(color, White, 0.3f)), 0.1f);
  }
}

void Planks(MeshBuilder& m, Color color) {
  Slab(m, Lerp(color, Ink, 0.4f));
  for (int i = 0; i < 5; i++)
    m.Box({0, 0, (float(i) + 0.5f) / 5 - 0.5f}, {0.99f, Top, 0.187f}, m.Vary(color, 1.2f), 0.012f);
}

void Earth(MeshBuilder& m, Color color, Color dots) {
  Slab(m, color);
  // The dots are centred 0.02 below the paving's height and are 0.02 high from their middle, so
  // they end level with it.
  for (int i = 0; i < (m.full ? 9 : 3); i++)
    m.Ball({m.dice.Around(0.44f), Top - 0.02f, m.dice.Around(0.44f)},
           {m.dice.Between(0.03f, 0.07f), 0.02f, 0.035f}, m.Vary(dots), 0.1f);
}

enum class Piece : uint8_t { I, L, T, X, End };

// Whether the piece is open to the right (0), away (1), to the left (2) and to the front (3).
bool IsOpen(Piece piece, int side) {
  switch (piece) {
    case Piece::I:
      return side % 2 == 1;
    case Piece::L:
      return side >= 2;
    case Piece::T:
      return side != 2;
    case Piece::X:
      return true;
    default:
      return side == 1;
  }
}

// What a road is paved with; its closed sides have a kerb.
void Road(MeshBuilder& m, Piece piece, void (*pave)(MeshBuilder&), Color kerb) {
  pave(m);
  for (int side = 0; side < 4; side++) {
    if (IsOpen(piece, side)) continue;
    // The kerb is always built at the front, z -0.455, and turned to its side: side 3 turns by
    // -360 degrees and stays there, side 0 by -90 and comes to the right. The numbers of the sides
    // in IsOpen must keep to this.
    auto edge = m.At(Vec3(0), -90 * float(side) - 90);
    for (int i = 0; i < 4; i++)
      m.Box({(float(i) + 0.5f) / 4 - 0.5f, 0, -0.455f}, {0.235f, Top + 0.035f + m.dice.Around(0.005f), 0.09f},
            m.Vary(kerb), 0.025f);
  }
}

// A channel between banks.
void Channel(MeshBuilder& m, Piece piece) {
  // The water ends at 0.015 and the banks at 0.05, so the stream lies lower than its edges and
  // than any paving beside it.
  m.Box({0, -0.06f, 0}, {1, 0.075f, 1}, Shiny(Lerp(Water, ShoreWater, 0.35f)), 0);
  for (int side = 0; side < 4; side++) {
    if (IsOpen(piece, side)) continue;
    auto edge = m.At(Vec3(0), -90 * float(side) - 90);
    m.Box({0, -0.06f, -0.45f}, {1, 0.11f, 0.1f}, Sand, 0.02f);
    for (int i = 0; i < 5; i++)
      m.Ball({(float(i) - 2) * 0.2f, 0.03f, -0.43f}, {0.1f, 0.07f, 0.075f}, m.Vary(Stone), 0.12f);
  }
}

// The builders in the table take nothing but the MeshBuilder, so the piece is a template argument
// and each one becomes a function of its own.
template <Piece P>
void BrickRoad1(MeshBuilder& m) {
  // Road takes a plain function pointer, so a paving given as a lambda can't capture anything.
  Road(
      m, P, [](MeshBuilder& m) { Bricks(m, Lerp(Brick, Coral, 0.3f)); }, Cream);
}
template <Piece P>
void BrickRoad2(MeshBuilder& m) {
  Road(
      m, P, [](MeshBuilder& m) { Bricks(m, Lerp(Stone, White, 0.2f)); }, DarkStone);
}
template <Piece P>
void BrickRoad3(MeshBuilder& m) {
  Road(
      m, P, [](MeshBuilder& m) { Bricks(m, SunnyPath); }, Wood);
}
template <Piece P>
void GravelRoad(MeshBuilder& m) {
  Road(
      m, P, [](MeshBuilder& m) { Gravel(m, Lerp(SunnySand, Stone, 0.3f)); }, Stone);
}
template <Piece P>
void EarthRoad(MeshBuilder& m) {
  Road(
      m, P, [](MeshBuilder& m) { Earth(m, SunnyPath, Path); }, Lerp(Path, Stone, 0.5f));
}
template <Piece P>
void Stream(MeshBuilder& m) {
  Channel(m, P);
}

// Makes five entries, such as "Road_Brick_01_I" to "Road_Brick_01_End". The name must be a string
// literal, because the endings are joined to it at compile time.
#define ROAD(name, build)                                                                   \
  {name "_I", build<Piece::I>}, {name "_L", build<Piece::L>}, {name "_T", build<Piece::T>}, \
      {name "_X", build<Piece::X>}, {                                                       \
    name "_End", build<Piece::End>                                                          \
  }

// Some names share one look, as "floor" and "Floor_Cement_01" do, or "terrain" and "Terrain_01".
// Their builders are written out twice, so a change to one has to be made to the other as well.
constexpr ModelEntry kGroundModels[] = {
    {"road", BrickRoad1<Piece::X>},
    {"floor", [](MeshBuilder& m) { Stones(m, 2, Lerp(Stone, White, 0.35f), 0.015f); }},
    {"terrain", [](MeshBuilder& m) { Earth(m, SunnyGrass, Grass); }},
    {"Floor_Cement_01", [](MeshBuilder& m) { Stones(m, 2, Lerp(Stone, White, 0.35f), 0.015f); }},
    {"Floor_Macadam_01", [](MeshBuilder& m) { Gravel(m, Lerp(Stone, White, 0.2f)); }},
    {"Floor_Macadam_02", [](MeshBuilder& m) { Gravel(m, SunnySand); }},
    {"Floor_Brick_01", [](MeshBuilder& m) { Bricks(m, Lerp(Brick, Coral, 0.3f)); }},
    {"Yellow_Road", [](MeshBuilder& m) { Bricks(m, Grain); }},
    {"Street_Straight", [](MeshBuilder& m) { Stones(m, 3, Lerp(DarkStone, Stone, 0.5f), 0.012f); }},
    {"Road_01", [](MeshBuilder& m) { Earth(m, SunnyPath, Path); }},
    {"Road_02", [](MeshBuilder& m) { Stones(m, 3, SunnyPath, 0.02f); }},
    {"Road_04", [](MeshBuilder& m) { Planks(m, LightWood); }},
    {"Road_05", [](MeshBuilder& m) { Stones(m, 2, Lerp(Blossom, Cream, 0.5f), 0.02f); }},
    ROAD("Road_Brick_01", BrickRoad1),
    ROAD("Road_Brick_02", BrickRoad2),
    ROAD("Road_Brick_03", BrickRoad3),
    ROAD("Road_Macadam_01", GravelRoad),
    ROAD("Road_Soil_01", EarthRoad),
    {"Terrain_Soil", [](MeshBuilder& m) { Earth(m, Soil, Lerp(Soil, Wood, 0.5f)); }},
    {"Terrain_01", [](MeshBuilder& m) { Earth(m, SunnyGrass, Grass); }},
    {"Terrain_03", [](MeshBuilder& m) { Earth(m, SunnySand, Sand); }},
    ROAD("Terrain_Water_01", Stream),
};

#undef ROAD

}  // namespace

ModelList Ground() { return kGroundModels; }

}  // namespace game
