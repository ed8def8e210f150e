// Where people live.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"

namespace game {
namespace {

using namespace palette;

// A small roof over the door, on two posts, with a step below.
void Porch(MeshBuilder& m, float width, Color roof) {
  // Applied once, up front, so that the tiles and the darker board beneath them take the same
  // weathering; roof is the function's own copy, so the caller's colour stays as it was.
  roof = roof * m.weather;
  m.Box({0, 0, -0.36f}, {width, 0.12f, 0.72f}, LightWood);
  m.Box({0, 0, -0.82f}, {width * 0.55f, 0.07f, 0.22f}, Stone);
  for (float x : {-1.f, 1.f}) m.Box({x * (width / 2 - 0.07f), 0.1f, -0.64f}, {0.08f, 0.78f, 0.08f}, White);
  m.Box({0, 0.84f, -0.64f}, {width, 0.07f, 0.08f}, White);
  // From here on, positions are in the tilted frame: negative z runs outward and down the slope.
  auto slope = m.Tilted({0, 1.2f, -0.06f}, {-26, 0, 0});
  m.snowless = true;  // under the eaves
  // The cast rounds down: a width of 1.2 gives 5 columns in full detail and 4 otherwise.
  const int columns = int(width / (m.full ? 0.24f : 0.28f)), rows = 3;
  m.Box({0, -0.05f, -0.38f}, {width + 0.08f, 0.05f, 0.76f}, Lerp(roof, Ink, 0.5f), 0.01f);
  for (int row = 0; row < rows; row++)
    for (int i = 0; i < columns; i++) {
      // Stretches the columns to fill the width plus a 0.06 overhang at each end: 1.32 / 5 = 0.264
      // per tile.
      const float step = (width + 0.12f) / float(columns), deep = 0.78f / float(rows);
      const Vec3 foot((float(i) + 0.5f) * step - width / 2 - 0.06f, 0.005f + 0.012f * float(row),
                      -deep * (float(row) + 0.5f) - m.dice.Between(0, 0.02f));
      // Each tile is 0.281 deep on a 0.26 pitch, and that 0.021 overlap just covers the random
      // shift of up to 0.02, so rows don't part.
      m.Box(foot, {step * (m.full ? 0.94f : 0.88f), 0.05f, deep * 1.08f}, m.Vary(roof), 0.014f);
    }
}

void Farmhouse(MeshBuilder& m) {
  const House house{{2.5f, 1.8f}, 2.7f, 1.22f, Coral};
  const Vec2 window(0.4f, 0.5f);
  auto place = m.At({0, 0, 0.3f});
  // The pair repeats the porch offset and door width used below; change them together.
  Shell(m, house, {{-0.5f, 0.42f}});
  {
    auto front = On(m, house, Side::Front);
    DressedWindow(m, {0.68f, 0.48f, 0}, window, Teal);
    auto porch = m.At({-0.5f, 0, 0});
    Porch(m, 1.2f, Coral);
    // Placed inside the porch's frame, so it needs no x offset, and raised by the thickness of the
    // porch floor.
    auto door = m.At({0, 0.12f, 0});
    Door(m, {0.42f, 0.78f}, Teal);
  }
  for (Side side : {Side::Left, Side::Right}) {
    auto gable = On(m, house, side);
    for (float x : {-0.47f, 0.47f}) DressedWindow(m, {x, 0.48f, 0}, window, Teal);
    WallLight(m, 1);
    auto attic = m.At({0, 1.5f, 0});
    Window(m, {0.28f, 0.4f});
  }
  {
    auto back = On(m, house, Side::Back);
    for (float x : {-0.7f, 0.7f}) DressedWindow(m, {x, 0.48f, 0}, window, Teal);
  }
  auto chimney = m.At({0.72f, 1.7f, 0.42f});
  Chimney(m, 0.32f, 1.1f);
}

// Small, with a round window above its door.
void Cottage(MeshBuilder& m) {
  const House house{{1.4f, 1.3f}, 2.15f, 1.08f, Coral, Peach};
  auto place = m.At({0, 0, 0.03f}, 90);
  Shell(m, house, {{0, 0.4f, Side::Right}});
  {
    auto front = On(m, house, Side::Right);
    // The door is on the right wall, and the quarter turn above applies to the whole house.
    Door(m, {0.4f, 0.74f}, Wood);
    m.Box({0, 0, -0.16f}, {0.6f, 0.07f, 0.26f}, Stone);
    // Tips local y out of the wall, so the ring and the disc lie flat against it.
    auto eye = m.Tilted({0, 1.28f, 0}, {-90, 0, 0});
    m.Ring({0, 0.03f, 0}, 0.15f, 0.035f, White);
    m.Lathe({0, 0, 0}, {{0.15f, 0}, {0.14f, 0.015f}}, {Lerp(Glass, White, 0.25f), Surface::Glow});
  }
  for (Side side : {Side::Front, Side::Back}) {
    auto wall = On(m, house, side);
    DressedWindow(m, {0, 0.42f, 0}, {0.42f, 0.42f}, Choose);
  }
  auto chimney = m.At({-0.35f, 1.35f, 0.32f});
  Chimney(m, 0.26f, 0.85f);
}

// Two floors, the upper one of timber.
void TownHouse(MeshBuilder& m) {
  const House house{{2.3f, 1.6f}, 3.1f, 1.75f, Lerp(Coral, BarnRed, 0.4f)};
  auto place = m.At({0, 0, 0.2f});
  Shell(m, house, {{0, 0.42f}});
  for (Side side : {Side::Front, Side::Left, Side::Back, Side::Right}) {
    auto wall = On(m, house, side);
    const bool gable = side == Side::Left || side == Side::Right;
    const float width = gable ? house.walls.y : house.walls.x;
    // Runs 0.05 past each end of the wall, so the bands meet round the corners.
    m.Box({0, 0.95f, -0.01f}, {width + 0.1f, 0.1f, 0.1f}, m.Vary(Wood));
    for (float x :
         gable ? std::initializer_list<float>{0.f} : std::initializer_list<float>{-0.68f, 0.f, 0.68f}) {
      DressedWindow(m, {x, 1.2f, 0}, {0.34f, 0.42f}, Teal);
      // The door takes the middle of the front wall, so only the upper window is made there.
      if (side == Side::Front && x == 0) continue;
      auto low = m.At({x, 0.36f, 0});
      Window(m, {0.36f, 0.42f});
    }
    if (gable) {
      auto attic = m.At({0, 2.1f, 0});
      Window(m, {0.26f, 0.34f});
    }
    if (side != Side::Front) continue;
    Door(m, {0.42f, 0.76f}, Coral);
    m.Box({0, 0, -0.18f}, {0.7f, 0.08f, 0.3f}, Stone);
  }
  for (float x : {-0.7f, 0.7f}) {
    auto chimney = m.At({x, 2.35f, 0.35f});
    Chimney(m, 0.28f, 0.8f);
  }
}

// The builders are local to this file and reached through this table, so a new one needs a row
// here.
constexpr ModelEntry kHomeModels[] = {
    {"farmhouse", Farmhouse, {3, 3}},
    {"cottage", Cottage, {2, 2}},
    {"townhouse", TownHouse, {3, 3}},
};

}  // namespace

ModelList Homes() { return kHomeModels; }

}  // namespace game
