// What makes an island pretty.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Half a fence: from the middle of its cell along x to the border, so that neighbours join.
void FenceArm(MeshBuilder& m, Color paint, bool pickets) {
  // The rails end at 0.5, the border of a cell of width 1. There they meet the rails of the
  // neighbour, whose arm comes from the other side.
  for (float y : {0.16f, 0.32f}) m.Beam({0, y, 0}, {0.5f, y, 0}, 0.03f, 0.06f, m.Vary(paint, 0.4f));
  if (!pickets) {
    // A post in the middle of the arm gives even steps of 0.5 along a row: 0.25, then 0.75 in the
    // next cell.
    auto post = m.Tilted({0.25f, 0, 0}, {m.dice.Around(2), 0, m.dice.Around(3)});
    m.Box(Vec3(0), {0.062f, 0.43f, 0.062f}, m.Vary(paint, 0.4f), 0.025f);
    return;
  }
  // Pickets at 0.125 and 0.375 keep steps of 0.25 across the border too, where the next one is at
  // 0.625. The same holds across the middle, from -0.125 to 0.125.
  for (float x : {0.125f, 0.375f}) {
    auto picket = m.Tilted({x, 0, 0.018f}, {m.dice.Around(2), 0, m.dice.Around(3)});
    const Vec2 shape[] = {{-0.06f, 0}, {0.06f, 0}, {0.06f, 0.4f}, {0, 0.48f}, {-0.06f, 0.4f}};
    m.Plate(shape, 0.035f, m.Vary(paint, 0.4f), 0.012f);
  }
}

void FencePost(MeshBuilder& m, Color paint) {
  m.Box(Vec3(0), {0.08f, 0.46f, 0.08f}, m.Vary(paint, 0.4f), 0.025f);
}

// The whole fence in one piece, running straight through its cell. ModelView takes its size from
// this model but draws the arm and post models, so a change of shape belongs in FenceArm, which
// both use.
void Fence(MeshBuilder& m, Color paint, bool pickets) {
  for (float turn : {0.f, 180.f}) {
    auto half = m.At(Vec3(0), turn);
    FenceArm(m, paint, pickets);
  }
}

void Hedge(MeshBuilder& m) {
  std::vector<Vec4> balls;
  // Two rows of balls, given as place and radius. The lower row reaches from -0.52 to 0.52, a
  // little over the borders of the cell, so that hedges side by side grow together.
  for (int i = 0; i < 4; i++)
    balls.push_back({float(i) * 0.22f - 0.33f, 0.19f, m.dice.Around(0.02f), 0.19f}),
        balls.push_back({float(i) * 0.22f - 0.3f, 0.36f, m.dice.Around(0.02f), 0.16f});
  Foliage(m, balls, Lerp(Leaf, Pine, 0.25f), 100);
}

void Bench(MeshBuilder& m) {
  for (float x : {-0.36f, 0.36f}) {
    m.Box({x, 0, -0.1f}, {0.06f, 0.24f, 0.06f}, Teal, 0.015f);
    // One beam is both the back leg and the post that holds the backrest.
    m.Beam({x, 0, 0.1f}, {x, 0.58f, 0.18f}, 0.06f, 0.06f, Teal);
    m.Beam({x, 0.23f, -0.14f}, {x, 0.23f, 0.14f}, 0.05f, 0.05f, Teal);
    m.Beam({x, 0.38f, -0.13f}, {x, 0.4f, 0.16f}, 0.06f, 0.04f, Teal);
  }
  for (float z : {-0.12f, -0.02f, 0.08f})
    m.Box({0, 0.25f, z}, {0.92f, 0.04f, 0.085f}, m.Vary(LightWood), 0.012f);
  for (float y : {0.37f, 0.47f}) {
    // The posts lean 0.08 over 0.58, about 8 degrees. The slats have the same tilt, and the higher
    // one sits further back: 0.126 at height 0.37, 0.142 at 0.47.
    auto slat = m.Tilted({0, y, 0.115f + (y - 0.3f) * 0.16f}, {8, 0, 0});
    m.Box(Vec3(0), {0.92f, 0.075f, 0.035f}, m.Vary(LightWood), 0.012f);
  }
}

// Everything is measured downwards from the hook at top, so a caller says where the lantern hangs
// and needs 0.3 of room below it. The light's point is 0.2 down, inside the glass, which reaches
// from 0.12 to 0.27.
void Lantern(MeshBuilder& m, Vec3 top) {
  m.Tube({Vec4(top, 0.01f), Vec4(top - Vec3(0, 0.06f, 0), 0.01f)}, Ink, 4);
  m.Lathe(top - Vec3(0, 0.12f, 0), {{0.1f, 0}, {0.1f, 0.015f}, {0.03f, 0.065f}}, Ink, 8);
  m.Lathe(top - Vec3(0, 0.27f, 0), {{0.055f, 0}, {0.075f, 0.15f}},
          {Lerp(LampLight, White, 0.45f), Surface::Glow}, 8);
  m.Lathe(top - Vec3(0, 0.3f, 0), {{0.05f, 0}, {0.075f, 0.01f}, {0.07f, 0.035f}}, Ink, 8);
  m.Point("Lamp", top - Vec3(0, 0.2f, 0));
}

void Lamp(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.08f, 0}, {0.075f, 0.05f}, {0.045f, 0.1f}}, DarkStone, 8);
  const Color post = Lerp(DarkWood, Wood, 0.1f);
  m.Tube({{0, 0, 0, 0.05f}, {0.02f, 1.2f, 0, 0.04f}}, post, 8);
  m.Beam({-0.06f, 1.12f, 0}, {0.27f, 1.12f, 0}, 0.05f, 0.05f, post);
  m.Beam({0.02f, 0.95f, 0}, {0.16f, 1.1f, 0}, 0.035f, 0.035f, post);
  // The hook is at 1.1, just inside the arm, whose underside lies at about 1.095.
  Lantern(m, {0.22f, 1.1f, 0});
}

// What shines has no shade of its own: the cup and the cap show that the glass is round.
void LampGlobe(MeshBuilder& m, Vec3 foot, float r) {
  // Every measure is a multiple of r, so the globes of 0.1 and 0.125 have the same shape. Cup,
  // glass and cap overlap by a tenth of r, and the whole is 2.25 r high.
  m.Lathe(foot, {{r * 0.3f, 0}, {r * 0.75f, r * 0.35f}}, Teal, 8);
  m.Lathe(foot + Vec3(0, r * 0.25f, 0),
          {{r * 0.7f, 0}, {r, r * 0.6f}, {r * 0.95f, r * 1.05f}, {r * 0.5f, r * 1.6f}},
          {LampLight, Lerp(LampLight, White, 0.6f), Surface::Glow}, 8);
  m.Lathe(foot + Vec3(0, r * 1.75f, 0), {{r * 0.65f, 0}, {r * 0.5f, r * 0.15f}, {r * 0.08f, r * 0.5f}}, Teal,
          8);
}

void ParkLamp(MeshBuilder& m) {
  m.Lathe(Vec3(0),
          {{0.11f, 0}, {0.1f, 0.06f}, {0.05f, 0.14f}, {0.035f, 0.2f}, {0.03f, 1.02f}, {0.06f, 1.06f}}, Teal,
          10);
  for (float x : {-1.f, 1.f}) {
    // The arm sags from the post and rises again to 1.04. The globe starts at 1.03 and so hides
    // its end.
    m.Tube(Curve<Vec4>({{0, 0.94f, 0, 0.02f}, {x * 0.15f, 0.9f, 0, 0.02f}, {x * 0.22f, 1.04f, 0, 0.02f}}, 3),
           Teal, 6);
    LampGlobe(m, {x * 0.22f, 1.03f, 0}, 0.1f);
  }
  LampGlobe(m, {0, 1.06f, 0}, 0.125f);
  // One light serves the three globes. It sits inside the middle one, whose glass reaches from
  // about 1.09 to 1.29.
  m.Point("Lamp", {0, 1.2f, 0});
}

void Fountain(MeshBuilder& m) {
  const Paint marble(Stone, Lerp(Stone, White, 0.5f)), wet(Lerp(Water, ShoreWater, 0.4f), Surface::Flowing);
  m.Lathe(Vec3(0), {{1.35f, 0}, {1.38f, 0.05f}, {1.28f, 0.12f}}, Stone, 24);
  m.Lathe({0, 0.08f, 0},
          {{1.1f, 0}, {1.16f, 0.06f}, {1.14f, 0.3f}, {1.2f, 0.34f}, {1.2f, 0.4f}, {1.02f, 0.41f}, {1, 0.3f}},
          marble, 24);
  // A ring for each step that the light takes outwards, even in the plain model.
  for (float out = 1.02f; out > 0.45f; out -= 0.1f) {
    // Six rings, from 1.02 inwards to 0.52. The water rises by 0.02 for each unit towards the
    // middle, which is 0.002 for a step of 0.1: the inner edge of a ring ends at the height where
    // the next begins. Rings are 0.11 wide, so they overlap by 0.01.
    const float top = 0.34f - out * 0.02f;
    m.Lathe({0, 0.08f, 0}, {{out, top - 0.1f}, {out, top}, {out - 0.11f, top + 0.002f}}, wet, 24);
  }
  m.Lathe({0, 0.3f, 0},
          Curve<Vec2>(
              {{0.26f, 0}, {0.14f, 0.15f}, {0.13f, 0.5f}, {0.5f, 0.72f}, {0.56f, 0.8f}, {0.46f, 0.8f}}, 3),
          marble, 18);
  m.Lathe({0, 0.3f, 0}, {{0.46f, 0.78f}, {0.44f, 0.815f}}, wet, 18);
  m.Lathe({0, 1.05f, 0},
          Curve<Vec2>({{0.14f, 0}, {0.08f, 0.12f}, {0.09f, 0.28f}, {0.27f, 0.42f}, {0.22f, 0.43f}}, 3),
          marble, 14);
  const Paint stream(Lerp(Water, White, 0.45f), Surface::Flowing);
  const Paint spray(Lerp(ShoreWater, White, 0.55f), Lerp(ShoreWater, White, 0.8f), Surface::Flowing);
  for (int i = 0; i < 8; i++) {
    auto turn = m.At(Vec3(0), float(i) * 45);
    m.Tube(Curve<Vec4>({{0.05f, 1.46f, 0, 0.03f},
                        {0.2f, 1.62f, 0, 0.032f},
                        {0.38f, 1.42f, 0, 0.03f},
                        {0.42f, 1.1f, 0, 0.02f}},
                       3),
           spray, 6);
    // Odd turns stop here. There are eight jets but only four falls from the upper basin, at 0,
    // 90, 180 and 270 degrees.
    if (i % 2) continue;
    // Piece by piece, for the same reason as the rings.
    const auto fall =
        Curve<Vec4>({{0.5f, 1.09f, 0, 0.035f}, {0.66f, 1.04f, 0, 0.045f}, {0.78f, 0.4f, 0, 0.05f}}, 3);
    // Each piece joins a point with the one before it, hence the start at 1. The last ends at 0.4,
    // just under the water of the large basin.
    for (size_t piece = 1; piece < fall.size(); piece++) m.Tube({fall[piece - 1], fall[piece]}, stream, 5);
  }
  m.Lathe({0, 1.46f, 0}, {{0.05f, 0}, {0.045f, 0.2f}, {0.01f, 0.36f}}, spray, 8);
}

void FlowerBed(MeshBuilder& m, std::initializer_list<Color> colors) {
  // Just the soil is laid between LayBlanket and EndBlanket. Stones and flowers come after it and
  // take no part in the blanket.
  m.LayBlanket([](Vec3) { return 1; });
  m.Box({0, -0.02f, 0}, {0.84f, 0.1f, 0.84f}, {Soil * Color{0.85f, 0.8f, 0.85f}, Soil}, 0.04f);
  m.EndBlanket();
  // Stones 0.24 wide in steps of 0.225 leave no gap in the edge. Four lie along each side.
  for (int side = 0; side < 4; side++) {
    auto edge = m.At(Vec3(0), float(side) * 90);
    for (int i = 0; i < 4; i++)
      m.Ball({(float(i) - 1.5f) * 0.225f, 0.04f, -0.43f}, {0.12f, 0.085f, 0.075f}, m.Vary(Stone), 0.12f);
  }
  // The 25 flowers stand in a grid from -0.296 to 0.296, shifted by up to 0.03 each. The colour is
  // number (2x + z) modulo the count: with two colours 2x drops out, so they change from row to
  // row along z. With three they would run aslant. The list must not be empty, or the modulo would
  // divide by zero.
  constexpr int kRows = 5;
  for (int x = 0; x < kRows; x++)
    for (int z = 0; z < kRows; z++)
      Flower(m,
             {((float(x) + 0.5f) / kRows - 0.5f) * 0.74f + m.dice.Around(0.03f), 0.06f,
              ((float(z) + 0.5f) / kRows - 0.5f) * 0.74f + m.dice.Around(0.03f)},
             m.dice.Between(0.15f, 0.23f), m.Vary(std::data(colors)[(x * 2 + z) % int(colors.size())], 0.5f));
}

// Four kinds of vegetables between boards, with room to walk.
void KitchenGarden(MeshBuilder& m) {
  constexpr std::string_view kinds[] = {"carrot/2", "corn/2", "tomato/2", "pumpkin/2"};
  // The dice choose where the list starts, not each bed's kind, so all four grow in every garden.
  // With 3 the beds hold pumpkin, carrot, corn and tomato.
  const int first = m.dice.Below(4);
  for (int i = 0; i < 4; i++) {
    // The lowest bit of i picks the side along x, the next one the side along z.
    const Vec3 middle(i % 2 ? 0.48f : -0.48f, 0, i / 2 ? 0.48f : -0.48f);
    auto bed = m.At(middle);
    m.Box({0, -0.02f, 0}, {0.82f, 0.13f, 0.82f}, {Soil * Color{0.7f, 0.65f, 0.75f}, Soil}, 0.03f);
    for (int side = 0; side < 4; side++) {
      auto edge = m.At(Vec3(0), float(side) * 90);
      m.Box({0, -0.02f, -0.41f}, {0.88f, 0.2f, 0.05f}, m.Vary(LightWood), 0.015f);
    }
    Adorn(m, kinds[(i + first) % 4], {0, -0.03f, 0}, 0.86f);
  }
}

void FlowerPot(MeshBuilder& m, Color pot, Color petals) {
  m.Lathe(Vec3(0),
          {{0.15f, 0}, {0.16f, 0.02f}, {0.22f, 0.24f}, {0.25f, 0.25f}, {0.25f, 0.32f}, {0.2f, 0.32f}}, pot,
          14);
  // Leaves and petals get the same balls, and so the petals hang where the leaves are. A new ball
  // has to go into this one list.
  const Vec4 bush[] = {{0, 0.44f, 0, 0.2f}, {-0.12f, 0.38f, 0.05f, 0.14f}, {0.12f, 0.38f, -0.04f, 0.14f}};
  Foliage(m, bush, Leaf, 30);
  Hang(m, bush, m.full ? 18 : 8, 0.045f, {petals, Surface::Leaf});
}

void Statue(MeshBuilder& m, std::string_view who, float size) {
  m.Box(Vec3(0), {0.8f, 0.12f, 0.8f}, DarkStone, 0.04f);
  m.Box({0, 0.12f, 0}, {0.62f, 0.38f, 0.62f}, {Stone, Lerp(Stone, White, 0.3f)}, 0.05f);
  m.Box({0, 0.5f, 0}, {0.72f, 0.08f, 0.72f}, Lerp(Stone, White, 0.3f), 0.03f);
  m.Box({0, 0.24f, -0.31f}, {0.3f, 0.14f, 0.03f}, Shiny(Gold), 0.015f);
  // The frame starts at 0.58, the top of the plinth, and its scale changes the figure alone.
  auto figure = m.At({0, 0.58f, 0}, 0, size);
  // Is set after the plinth has its own colours and taken back after the figure. Without the
  // reset, whatever is built next with this builder would be marble too.
  m.marble = Shiny(Lerp(Stone, White, 0.55f));
  Build(m, who);
  m.marble.reset();
}

// An arch over a path, overgrown with roses.
void RoseArch(MeshBuilder& m) {
  for (float z : {-0.16f, 0.16f}) {
    std::vector<Vec3> line{{-0.42f, 0, z}, {-0.42f, 0.5f, z}};
    // Nine points in steps of an eighth of a half circle, from left to right. Together with the
    // points before and after them they give one line, up one side, over the top at 1.31 and down
    // the other, so their order matters.
    for (int i = 0; i <= 8; i++)
      line.push_back(
          {-std::cos(float(i) * 0.3927f) * 0.42f, 0.95f + std::sin(float(i) * 0.3927f) * 0.36f, z});
    line.push_back({0.42f, 0.5f, z});
    line.push_back({0.42f, 0, z});
    m.Band(line, {0, 0, 1}, 0.05f, 0.05f, White);
  }
  std::vector<Vec4> leaves;
  // The leaves follow the same arch as the frame, a little further out: 0.44 and 0.38 against 0.42
  // and 0.36. The rows of balls after this cover the straight sides up to where the arch begins.
  for (int i = 0; i <= 12; i++) {
    const float a = float(i) / 12 * 3.1416f;
    leaves.push_back({-std::cos(a) * 0.44f, 0.95f + std::sin(a) * 0.38f, m.dice.Around(0.05f),
                      m.dice.Between(0.12f, 0.17f)});
  }
  for (float y : {0.12f, 0.34f, 0.56f, 0.76f})
    for (float x : {-0.43f, 0.43f})
      leaves.push_back({x, y, m.dice.Around(0.06f), m.dice.Between(0.1f, 0.14f)});
  Foliage(m, leaves, Leaf, 90);
  Hang(m, leaves, m.full ? 40 : 16, 0.045f, {Coral, Surface::Leaf});
}

void Well(MeshBuilder& m) {
  // The wall is 0.42 high either way, since the height of a row is divided by their number. The
  // plain model has two rows of larger stones.
  const int rows = m.full ? 3 : 2;
  for (int row = 0; row < rows; row++)
    for (int i = 0; i < 11; i++) {
      // Eleven steps of 32.7 degrees make 359.7, close enough to a circle. Odd rows are turned by
      // half a stone, so that the joints don't lie above each other.
      auto stone = m.Tilted({0, float(row) * 0.42f / float(rows), 0},
                            {0, (float(i) + (row % 2 ? 0.5f : 0)) * 32.7f, 0});
      auto outside = m.At({0, 0, -0.4f});
      Cobble(m, {0.24f, 0.4f / float(rows), 0.16f}, m.Vary(m.dice.Chance(0.4f) ? DarkStone : palette::Stone));
    }
  m.Lathe({0, 0.2f, 0}, {{0.35f, 0}, {0.34f, 0.1f}}, Shiny(DeepWater), 14);
  m.Ring({0, 0.42f, 0}, 0.4f, 0.06f, Lerp(Stone, White, 0.2f));
  for (float x : {-0.42f, 0.42f}) m.Box({x, 0.2f, 0}, {0.08f, 1.28f, 0.08f}, m.Vary(Wood));
  m.Tube({{-0.46f, 0.92f, 0, 0.04f}, {0.46f, 0.92f, 0, 0.04f}}, LightWood, 8);
  m.Tube({{0.08f, 0.9f, 0, 0.012f}, {0.08f, 0.6f, 0, 0.012f}}, Cream, 4);
  m.Lathe({0.08f, 0.45f, 0}, {{0.07f, 0}, {0.09f, 0.14f}, {0.07f, 0.14f}}, Wood, 10);
  const Slope slope = SweptSlope(1.55f, 1.08f, 0.5f);
  TiledRoof(m, slope, 1.1f, Coral);
}

void Scarecrow(MeshBuilder& m) {
  m.Box(Vec3(0), {0.06f, 0.85f, 0.06f}, Wood);
  m.Beam({-0.4f, 0.62f, 0}, {0.4f, 0.62f, 0}, 0.05f, 0.05f, Wood);
  Lantern(m, {0.41f, 0.6f, 0});  // for the crops round it, which are to be seen at night
  m.Lathe({0, 0.3f, 0}, {{0.17f, 0}, {0.15f, 0.2f}, {0.11f, 0.38f}}, Choose, 10);
  for (float x : {-1.f, 1.f}) {
    m.Tube({{x * 0.08f, 0.62f, 0, 0.08f}, {x * 0.32f, 0.62f, 0, 0.085f}}, Choose, 8);
    // The straws start where the sleeve ends and stick out a further 0.14.
    for (int i = 0; i < 4; i++)
      m.Blade({x * 0.32f, 0.62f, 0}, {x * 0.14f, m.dice.Around(0.08f), m.dice.Around(0.08f)}, 0.03f, 0.2f,
              Straw);
  }
  m.Box({0.05f, 0.4f, -0.15f}, {0.11f, 0.11f, 0.02f}, Coral, 0.008f);
  m.Ball({0, 0.84f, 0}, {0.15f, 0.15f, 0.14f}, Lerp(Straw, Cream, 0.5f));
  for (float x : {-0.055f, 0.055f}) m.Ball({x, 0.86f, -0.132f}, {0.022f, 0.022f, 0.01f}, Ink);
  m.Tube({{0, 0.82f, -0.13f, 0.025f}, {0, 0.81f, -0.22f, 0.004f}}, Orange, 6);
  // Leaning back by 20 degrees lifts the front of the wide brim off the face. The ribbon is built
  // in this frame too and so leans with the hat.
  auto pushedBack = m.Tilted({0, 0.94f, 0.02f}, {20, 0, 0});
  m.Lathe(Vec3(0), {{0.26f, -0.02f}, {0.26f, 0}, {0.15f, 0.03f}, {0.12f, 0.15f}, {0.03f, 0.2f}},
          {Wood, Straw}, 14);
  m.Ring({0, 0.045f, 0}, 0.14f, 0.02f, Coral);
}

void BirdBath(MeshBuilder& m) {
  m.Lathe(Vec3(0),
          Curve<Vec2>({{0.22f, 0},
                       {0.16f, 0.06f},
                       {0.07f, 0.2f},
                       {0.08f, 0.42f},
                       {0.3f, 0.54f},
                       {0.33f, 0.6f},
                       {0.26f, 0.6f}},
                      3),
          {Stone, Lerp(Stone, White, 0.5f)}, 16);
  m.Lathe({0, 0.58f, 0}, {{0.27f, 0}, {0.26f, 0.03f}}, Shiny(ShoreWater), 16);
  // Puts the whole chick into this mesh at half its size. Its feet are at 0.58 and the water's
  // surface at 0.61, so it stands in the bath.
  auto bird = m.At({0.17f, 0.58f, -0.08f}, 50, 0.5f);
  Build(m, "chick");
}

void Swing(MeshBuilder& m, float seat, std::span<const std::string_view> sitters = {}) {
  for (float x : {-0.72f, 0.72f})
    for (float z : {-0.32f, 0.32f}) m.Beam({x * 1.06f, 0, z}, {x, 1.42f, 0}, 0.08f, 0.08f, m.Vary(Wood));
  m.Beam({-0.82f, 1.42f, 0}, {0.82f, 1.42f, 0}, 0.1f, 0.1f, LightWood);
  // Its pivot is at the beam, and what is built from here on belongs to it: ropes, seat and
  // sitters swing together while the frame stands still. Heights count from 1.4, which puts the
  // seat at 0.4 above the ground. ModelView's table of clips looks for this name.
  auto swinging = m.Part("Seat", {0, 1.4f, 0});
  for (float x : {0.06f - seat / 2, seat / 2 - 0.06f})
    m.Tube({{x, 0, 0, 0.015f}, {x, -0.98f, 0, 0.015f}}, Cream, 5);
  m.Box({0, -1.0f, 0}, {seat, 0.06f, 0.24f}, Coral, 0.02f);
  float x = -0.25f;
  for (const std::string_view sitter : sitters) {
    // The exchange hands out -0.25 and then 0.25 and so on by turns, which means that a third
    // sitter would land on the first. Each is a part of its own below the seat.
    auto seated = m.Part("Sitter", {std::exchange(x, -x), -0.98f, -0.06f});
    auto leaning = m.Tilted(Vec3(0), {35, 0, 0}, Vec3(1.05f));
    Build(m, sitter);
  }
}

// A cloth on the grass with a meal on it.
void Picnic(MeshBuilder& m) {
  // Squares of 0.255 in steps of 0.25 overlap by 0.005, so no grass shows between them. An odd sum
  // of row and column is white.
  for (int x = 0; x < 6; x++)
    for (int z = 0; z < 6; z++)
      m.Box({(float(x) - 2.5f) * 0.25f, 0, (float(z) - 2.5f) * 0.25f}, {0.255f, 0.025f, 0.255f},
            (x + z) % 2 ? White : Coral, 0.005f);
  auto put = [&](std::string_view good, Vec2 place, float size, float turn) {
    // The frame ends with the call, so every dish is placed from the middle of the cloth. 0.025 is
    // the thickness of the cloth.
    auto frame = m.At({place.x, 0.025f, place.y}, turn, size);
    Build(m, good);
  };
  put("island_fruit_basket", {0.35f, 0.35f}, 0.5f, 20);
  put("bread", {-0.35f, 0.25f}, 0.4f, 30);
  put("cheese", {-0.3f, -0.35f}, 0.3f, -20);
  put("carrot_juice", {0.3f, -0.25f}, 0.32f, 0);
}

void Parasol(MeshBuilder& m) {
  m.Tube({{0, 0, 0, 0.035f}, {0.06f, 1.5f, 0, 0.03f}}, White, 7);
  {
    auto top = m.Tilted({0.055f, 1.32f, 0}, {0, 0, -4});
    // A panel spans the corners i and i + 1, a tenth of a circle apart, and the last one closes at
    // the first corner. The number has to stay even, or two panels of one colour would meet there.
    for (int i = 0; i < 10; i++) {
      auto at = [&](int k, float out, float y) {
        return Vec3(std::cos(float(k) * 0.62832f) * out, y, std::sin(float(k) * 0.62832f) * out);
      };
      Solid panel;
      std::vector<std::vector<Vec3>> rings;
      // Four outlines from the rim to the tip. Each has two corners on top and two 0.035 lower and
      // slightly further in, which gives the cloth its thickness.
      for (Vec2 p : {Vec2(0.8f, -0.1f), Vec2(0.62f, 0.1f), Vec2(0.35f, 0.24f), Vec2(0.03f, 0.31f)})
        rings.push_back({at(i, p.x, p.y), at(i + 1, p.x, p.y), at(i + 1, p.x * 0.97f, p.y - 0.035f),
                         at(i, p.x * 0.97f, p.y - 0.035f)});
      panel.Loft(rings);
      m.Add(panel, i % 2 ? White : Choose);
    }
    m.Ball({0, 0.34f, 0}, Vec3(0.05f), Shiny(Gold));
  }
  // The block has ended, so the chair stands level and doesn't share the tilt of the shade.
  auto chair = m.At({0.45f, 0, -0.3f}, 25);
  m.Beam({0, 0.1f, -0.35f}, {0, 0.2f, 0.1f}, 0.34f, 0.05f, Coral);
  m.Beam({0, 0.2f, 0.1f}, {0, 0.48f, 0.36f}, 0.34f, 0.05f, White);
  for (float x : {-0.16f, 0.16f})
    m.Beam({x, 0, 0.22f}, {x, 0.3f, 0.02f}, 0.04f, 0.04f, Wood),
        m.Beam({x, 0, -0.28f}, {x, 0.22f, 0.06f}, 0.04f, 0.04f, Wood);
}

void Campfire(MeshBuilder& m) {
  for (int i = 0; i < 9; i++)
    m.Ball({std::cos(float(i) * 0.698f) * 0.34f, 0.05f, std::sin(float(i) * 0.698f) * 0.34f},
           {0.11f, 0.085f, 0.1f}, m.Vary(i % 3 ? Stone : DarkStone), 0.12f);
  for (int i = 0; i < 4; i++) {
    auto log = m.At({0, 0.05f, 0}, float(i) * 45);
    m.Tube({{-0.26f, 0, 0, 0.05f}, {0.02f, 0.12f, 0, 0.045f}}, m.Vary(DarkWood), 7);
  }
  struct Tongue {
    Vec3 foot;
    float size;
    Color color;
  };
  // The smaller flames stand around the large one, the palest in front where it can be seen. All
  // measures are multiples of size: the large one is 0.56 high, the smallest 0.34.
  for (const Tongue& t :
       {Tongue{{0, 0.08f, 0.04f}, 1, Coral}, Tongue{{-0.1f, 0.08f, 0}, 0.7f, Orange},
        Tongue{{0.11f, 0.08f, -0.02f}, 0.75f, Orange}, Tongue{{0.01f, 0.08f, -0.1f}, 0.6f, Grain}})
    m.Lathe(t.foot,
            Curve<Vec2>({{0.08f * t.size, 0},
                         {0.14f * t.size, 0.12f * t.size},
                         {0.07f * t.size, 0.34f * t.size},
                         {0.005f, 0.56f * t.size}},
                        3),
            {t.color, Surface::Glow}, 9);
  m.Point("Lamp", {0, 0.3f, 0});
}

void Tent(MeshBuilder& m) {
  const Color cloth = Lerp(Gold, Cream, 0.2f);
  for (float side : {-1.f, 1.f}) {
    Solid wall;
    // The wall runs from its foot, a to b, up to the ridge, d to c. The vector in moves the same
    // edges inwards and down for the inner face, as a sheet without thickness would be no solid.
    const Vec3 a(side * 0.78f, 0, -0.75f), b(side * 0.78f, 0, 0.75f), c(0, 1.15f, 0.72f), d(0, 1.15f, -0.72f),
        in(-side * 0.05f, -0.03f, 0);
    wall.Loft(std::vector<std::vector<Vec3>>{{a, b, b + in, a + in}, {d, c, c + in, d + in}});
    m.Add(wall, {cloth * Color{0.95f, 0.92f, 0.9f}, cloth});
    // The two poles of the front lean past the middle and cross at a height of about 1.17, just
    // above the ridge at 1.15.
    m.Beam({side * 0.8f, 0.02f, -0.77f}, {-side * 0.07f, 1.27f, -0.75f}, 0.05f, 0.05f, Wood);
    m.Tube({{side * 0.6f, 0.32f, -0.78f, 0.06f}, {side * 0.2f, 0.85f, -0.77f, 0.05f}}, White,
           7);  // the open flaps
  }
  const Vec2 back[] = {{-0.76f, 0}, {0.76f, 0}, {0, 1.12f}};
  {
    // Closes the back alone. The front stays open between its flaps.
    auto end = m.At({0, 0, 0.7f});
    m.Plate(back, 0.03f, cloth, 0);
  }
  m.Tube({{0, 1.15f, -0.78f, 0.03f}, {0, 1.15f, 0.76f, 0.03f}}, Wood, 6);
  m.Box({0, 0, 0.1f}, {0.75f, 0.09f, 0.95f}, Choose, 0.04f);
  m.Box({0, 0.08f, 0.42f}, {0.4f, 0.08f, 0.22f}, White, 0.035f);
}

void Gazebo(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{1.3f, 0}, {1.3f, 0.16f}, {1.24f, 0.18f}}, Lerp(LightWood, White, 0.3f), 8);
  for (int i = 0; i < 8; i++) {
    // Posts stand at half steps, 22.5 degrees and then every 45. That leaves a side, not a post,
    // facing the front.
    const float a = (float(i) + 0.5f) * 0.7854f;
    m.Lathe({std::cos(a) * 1.15f, 0.16f, std::sin(a) * 1.15f},
            {{0.09f, 0}, {0.06f, 0.06f}, {0.055f, 1.25f}, {0.1f, 1.32f}}, White, 8);
    const float b = a + 0.7854f;
    // Side 5 lies between the posts at 247.5 and 292.5 degrees, so its middle is at 270, which is
    // -z, the front. The post is already built by now and just the railing is left out.
    if (i == 5) continue;  // the way in
    for (float y : {0.3f, 0.56f})
      m.Beam({std::cos(a) * 1.15f, y, std::sin(a) * 1.15f}, {std::cos(b) * 1.15f, y, std::sin(b) * 1.15f},
             0.05f, 0.05f, White);
    for (float t : {0.25f, 0.5f, 0.75f}) {
      // Mixes the two posts' places instead of their angles, which keeps the bars on the straight
      // line of the rails. On the circle the middle one would stand 0.09 outside them.
      const Vec3 p =
          glm::mix(Vec3(std::cos(a), 0, std::sin(a)), Vec3(std::cos(b), 0, std::sin(b)), t) * 1.15f;
      m.Box(p + Vec3(0, 0.3f, 0), {0.04f, 0.27f, 0.04f}, White, 0.01f);
    }
  }
  auto roof = m.At({0, 1.42f, 0});
  TiledCone(m, {1.42f, 0}, {0.08f, 0.95f}, Teal);
  m.Ball({0, 1.0f, 0}, Vec3(0.1f), Shiny(Gold));
}

void MerryGoRound(MeshBuilder& m, std::span<const std::string_view> riders = {}) {
  constexpr int kHorses = 6;
  m.Lathe(Vec3(0), {{1.36f, 0}, {1.36f, 0.12f}, {1.3f, 0.15f}}, Coral, 24);
  m.Lathe({0, 0.14f, 0}, {{0.36f, 0}, {0.3f, 0.1f}, {0.26f, 1.75f}}, White, 12);
  {
    // The pivot lies on the axis, so the part can turn on the spot. Floor, poles, horses and
    // riders belong to it, while base, column and roof stay still. ModelView's table of clips
    // looks for this name.
    auto ride = m.Part("Horses", {0, 0.14f, 0});
    m.Lathe(Vec3(0), {{1.26f, 0}, {1.24f, 0.05f}, {0.3f, 0.06f}}, LightWood, 24);
    for (int i = 0; i < kHorses; ++i) {
      auto place = m.At(Vec3(0), 360.f / kHorses * float(i));
      m.Tube({{0.92f, 0, 0, 0.025f}, {0.92f, 1.68f, 0, 0.025f}}, Shiny(Gold), 7);
      // High and low horses take turns, 0.26 and 0.1. With an even number of them this also works
      // out between the last and the first.
      auto horse = m.At({0.92f, i % 2 ? 0.1f : 0.26f, 0}, 0, 0.85f);
      Build(m, "horse");
      // There may be fewer riders than horses: with two, horses 0 and 1 carry them and the others
      // stay free. A rider is placed in the horse's frame and so shares its height and its scale
      // of 0.85.
      if (size_t(i) >= riders.size()) continue;
      auto seated = m.Part("Sitter", {0, 0.62f, 0});
      Build(m, riders[size_t(i)]);
    }
  }
  auto roof = m.At({0, 1.82f, 0});
  TiledCone(m, {1.2f, 0}, {0.08f, 0.62f}, Teal);
  for (int i = 0; i < 12; ++i) {
    const float angle = float(i) * 0.5236f;
    m.Ball({std::cos(angle) * 1.24f, -0.06f, std::sin(angle) * 1.24f}, Vec3(0.06f), {Gold, Surface::Glow});
  }
  m.Ball({0, 0.7f, 0}, Vec3(0.12f), Shiny(Gold));
}

void Topiary(MeshBuilder& m) {
  m.Box(Vec3(0), {0.42f, 0.3f, 0.42f}, {Coral * Color{0.92f, 0.9f, 0.9f}, Coral}, 0.05f);
  m.Tube({{0, 0.28f, 0, 0.04f}, {0, 1.2f, 0, 0.035f}}, DarkWood, 7);
  const Vec4 low[] = {{0, 0.6f, 0, 0.27f}}, middle[] = {{0, 0.98f, 0, 0.2f}}, top[] = {{0, 1.27f, 0, 0.13f}};
  Foliage(m, low, Leaf, 52);
  Foliage(m, middle, Leaf, 34);
  Foliage(m, top, Leaf, 19);
}

void Signpost(MeshBuilder& m) {
  m.Box(Vec3(0), {0.08f, 1.05f, 0.08f}, DarkWood);
  const Color boards[] = {LightWood, Choose, Coral};
  for (int i = 0; i < 3; i++) {
    // The turns are -22, 180 and 22 degrees, so the middle board points the other way. Each hangs
    // 0.2 below the last.
    auto turned = m.Tilted({0, 0.92f - float(i) * 0.2f, -0.03f},
                           {0, float(i - 1) * 22 + (i % 2 ? 180.f : 0.f), m.dice.Around(4)});
    const Vec2 arrow[] = {{-0.14f, -0.075f}, {0.33f, -0.075f}, {0.44f, 0}, {0.33f, 0.075f}, {-0.14f, 0.075f}};
    m.Plate(arrow, 0.05f, m.Vary(boards[i], 0.5f), 0.015f);
  }
}

void Birdhouse(MeshBuilder& m) {
  m.Tube({{0, 0, 0, 0.045f}, {0, 0.9f, 0, 0.035f}}, DarkWood, 7);
  auto house = m.At({0, 0.88f, 0});
  const Vec2 shape[] = {{-0.15f, 0}, {0.15f, 0}, {0.15f, 0.2f}, {0, 0.37f}, {-0.15f, 0.2f}};
  {
    // A plate reaches from its frame towards -z. Starting at 0.13 with a thickness of 0.26, the
    // house is centred on its pole and its front, with the hole, is at -0.13.
    auto body = m.At({0, 0, 0.13f});
    m.Plate(shape, 0.26f, Choose, 0.02f);
  }
  // The boards go 0.015 past the middle, so that no slit is left at the ridge. The last vector
  // lays their flat side along the slope.
  for (float side : {-1.f, 1.f})
    m.Beam({side * 0.23f, 0.13f, 0}, {-side * 0.015f, 0.4f, 0}, 0.4f, 0.045f, Coral, {side, 1, 0});
  m.Ball({0, 0.17f, -0.13f}, {0.055f, 0.055f, 0.015f}, Ink);
  m.Tube({{0, 0.08f, -0.13f, 0.012f}, {0, 0.08f, -0.2f, 0.012f}}, Wood, 5);
}

void Flag(MeshBuilder& m) {
  m.Tube({{0, 0, 0, 0.045f}, {0, 1.7f, 0, 0.03f}}, White, 8);
  m.Ball({0, 1.73f, 0}, Vec3(0.055f), Shiny(Gold));
  for (int band = 0; band < 3; band++) {
    std::vector<Vec3> line;
    // The wave is multiplied by i / 8: the cloth doesn't move at the pole and swings most at the
    // free end, which also hangs 0.048 lower. The three stripes use the same wave and are 0.165
    // wide in steps of 0.16, so they stay joined.
    for (int i = 0; i <= 8; i++)
      line.push_back({0.03f + float(i) * 0.095f, 1.57f - float(band) * 0.16f - 0.006f * float(i),
                      std::sin(float(i) * 0.9f) * 0.04f * float(i) / 8});
    m.Band(line, {0, 0, 1}, 0.165f, 0.02f, {band == 1 ? White : Coral, Surface::Cloth});
  }
}

void Pond(MeshBuilder& m) {
  {
    // The flattening is for the sand alone and ends with the block. The water gets both radii
    // instead, and 0.73 is about 0.86 * 0.85, so a change to one oval needs the other changed too.
    auto oval = m.Tilted(Vec3(0), Vec3(0), {1, 1, 0.85f});
    m.Lathe(Vec3(0), {{0.97f, -0.01f}, {0.95f, 0.012f}}, Sand, 20);
  }
  PondWater(m, Vec3(0), {0.86f, 0.73f});
  for (int i = 0; i < 7; i++) {
    const Vec3 foot(-0.55f + m.dice.Around(0.12f), 0, 0.38f + m.dice.Around(0.1f));
    m.Blade(foot, {m.dice.Around(0.08f), m.dice.Between(0.25f, 0.42f), m.dice.Around(0.08f)}, 0.04f, 0.1f,
            {Pine, Leaf, Surface::Leaf});
  }
  for (int i = 0; i < 15; i++) {
    const float a = float(i) * 0.4189f;
    m.Ball({std::cos(a) * 0.86f, 0.03f, std::sin(a) * 0.74f},
           Vec3(m.dice.Between(0.1f, 0.16f), 0.09f, m.dice.Between(0.1f, 0.14f)), m.Vary(Stone), 0.15f);
  }
  for (Vec2 p : {Vec2(0.3f, 0.15f), Vec2(0.1f, 0.32f), Vec2(-0.35f, -0.2f)})
    m.Lathe({p.x, 0.04f, p.y}, {{0.13f, 0}, {0.12f, 0.015f}}, Leaf, 9);
  // Six petals in steps of 60 degrees make the flower. It stands on the first of the leaves above,
  // whose top is at 0.055, and has to move with it.
  for (int i = 0; i < 6; i++)
    m.Blade({0.3f, 0.055f, 0.15f},
            {std::cos(float(i) * 1.047f) * 0.09f, 0.06f, std::sin(float(i) * 1.047f) * 0.09f}, 0.07f, 0,
            Blossom);
  m.Ball({0.3f, 0.075f, 0.15f}, Vec3(0.03f), Gold);
}

void Bridge(MeshBuilder& m) {
  // An arch over t from -1 to 1: 0.1 high at the ends, 0.52 in the middle. Planks, beams, rails
  // and posts all take their height from it and so stay together when it changes.
  auto height = [](float t) { return 0.1f + 0.42f * (1 - t * t); };
  for (int i = 0; i < 15; i++) {
    const float t = (float(i) + 0.5f) / 7.5f - 1;
    // The tilt is the slope of the arch. Its height falls by 0.84 t for each unit of t, twice the
    // 0.42 above, and one unit of t is 1.45 long. The last plank, at t = 0.933, leans by about 28
    // degrees. Changing the height or the length of the bridge means changing these numbers.
    auto plank = m.Tilted({0, height(t) - 0.04f, t * 1.45f},
                          {glm::degrees(std::atan(0.84f * t / 1.45f)), m.dice.Around(1.5f), 0});
    m.Box(Vec3(0), {1.0f, 0.06f, 0.18f}, m.Vary(LightWood, 1.2f), 0.015f);
  }
  for (float x : {-0.47f, 0.47f}) {
    // The posts start 0.1 below the arch and are 0.5 high, so they pass the rail, which runs at
    // 0.36 above it.
    std::vector<Vec3> beam, rail;
    for (int i = 0; i <= 10; i++) {
      const float t = float(i) / 5 - 1;
      beam.push_back({x, height(t) - 0.07f, t * 1.45f});
      rail.push_back({x, height(t) + 0.36f, t * 1.4f});
    }
    m.Band(beam, {0, 1, 0}, 0.09f, 0.12f, DarkWood);
    m.Band(rail, {0, 1, 0}, 0.07f, 0.06f, Coral);
    for (float t : {-0.95f, -0.48f, 0.f, 0.48f, 0.95f})
      m.Box({x, height(t) - 0.1f, t * 1.42f}, {0.08f, 0.5f, 0.08f}, Coral, 0.02f);
  }
}

void Snowman(MeshBuilder& m) {
  // The balls overlap so that they look pressed together, and this one is sunk 0.03 into the
  // ground.
  m.Ball({0, 0.27f, 0}, Vec3(0.3f), White);
  m.Ball({0, 0.67f, 0}, Vec3(0.22f), White);
  m.Ball({0, 0.98f, 0}, Vec3(0.165f), White);
  m.Tube({{0, 0.97f, -0.14f, 0.03f}, {0, 0.95f, -0.3f, 0.005f}}, Orange, 7);
  // The eyes lie on the surface of the head: 0.06, 0.05 and 0.145 from its centre make a distance
  // of 0.165, its radius. Moving one value alone would bury them or let them float.
  for (float x : {-0.06f, 0.06f}) m.Ball({x, 1.03f, -0.145f}, Vec3(0.02f), Ink);
  for (float y : {0.6f, 0.72f}) m.Ball({0, y, -0.21f}, Vec3(0.025f), Ink);
  m.Ring({0, 0.83f, 0}, 0.14f, 0.05f, Coral);
  m.Tube({{0.08f, 0.82f, -0.14f, 0.05f}, {0.1f, 0.62f, -0.23f, 0.045f}}, Coral, 8);
  for (float x : {-1.f, 1.f})
    m.Tube({{x * 0.18f, 0.7f, 0, 0.016f}, {x * 0.42f, 0.86f, 0, 0.012f}}, DarkWood, 5);
  auto pushedBack = m.Tilted({0, 1.1f, 0.03f}, {18, 0, 0});
  m.Lathe(Vec3(0), {{0.18f, 0}, {0.18f, 0.03f}, {0.13f, 0.035f}, {0.14f, 0.24f}, {0.12f, 0.25f}}, Ink, 14);
}

void PicnicTable(MeshBuilder& m) {
  for (int i = 0; i < 4; i++)
    m.Box({0, 0.5f, (float(i) - 1.5f) * 0.19f}, {1.5f, 0.06f, 0.18f}, m.Vary(LightWood, 1.2f), 0.015f);
  for (float z : {-0.62f, 0.62f}) m.Box({0, 0.28f, z}, {1.5f, 0.06f, 0.24f}, m.Vary(LightWood), 0.015f);
  for (float x : {-0.52f, 0.52f}) {
    for (float z : {-1.f, 1.f}) m.Beam({x, 0, z * 0.6f}, {x, 0.52f, z * 0.16f}, 0.08f, 0.08f, Wood);
    m.Beam({x, 0.27f, -0.72f}, {x, 0.27f, 0.72f}, 0.07f, 0.07f, Wood);
  }
  // The table's top is at 0.56: the boards start at 0.5 and are 0.06 thick.
  Adorn(m, "island_fruit_basket", {0.35f, 0.56f, 0}, 0.42f, 20);
  Adorn(m, "bread", {-0.3f, 0.56f, 0.08f}, 0.34f, 30);
}

// A small light among the flowers.
void StoneLantern(MeshBuilder& m) {
  const Color stone = Lerp(Stone, White, 0.2f);
  m.Lathe(Vec3(0),
          {{0.24f, 0}, {0.25f, 0.05f}, {0.12f, 0.12f}, {0.09f, 0.36f}, {0.2f, 0.42f}, {0.22f, 0.48f}}, stone,
          8);
  // The glass reaches from 0.47 to 0.69, just into foot and roof. The lamp's point lies in its
  // middle at 0.58.
  m.Lathe({0, 0.47f, 0}, {{0.14f, 0}, {0.15f, 0.22f}}, {Lerp(LampLight, White, 0.5f), Surface::Glow}, 8);
  m.Lathe({0, 0.68f, 0}, {{0.3f, 0}, {0.31f, 0.04f}, {0.1f, 0.18f}, {0.04f, 0.2f}}, Teal, 8);
  m.Ball({0, 0.9f, 0}, Vec3(0.05f), Shiny(Gold));
  m.Point("Lamp", {0, 0.58f, 0});
}

void BalloonStand(MeshBuilder& m) {
  {
    auto stall = m.At({0.1f, 0, 0.1f});
    m.Box({0, 0.16f, 0}, {0.9f, 0.42f, 0.55f}, Choose, 0.05f);
    m.Box({0, 0.56f, 0}, {1.0f, 0.07f, 0.65f}, LightWood, 0.02f);
    // Tubes that are thicker than long, 0.05 against a radius of 0.15, serve as wheels.
    for (float x : {-0.3f, 0.3f}) m.Tube({{x, 0.16f, -0.31f, 0.15f}, {x, 0.16f, -0.36f, 0.15f}}, Gold, 12);
    for (float x : {-0.42f, 0.42f}) m.Box({x, 0.6f, 0.22f}, {0.05f, 0.75f, 0.05f}, Wood);
    auto shade = m.At({0, 1.4f, 0.3f});
    Awning(m, 1.1f, 0.7f, Coral);
  }
  Adorn(m, "island_ballon", {-0.55f, 0.62f, 0.1f}, 1.05f);
  Adorn(m, "island_ballon", {0.68f, 0.55f, -0.15f}, 0.85f, 40);
}

// Keeps thieves off a crop.
void CropNet(MeshBuilder& m) {
  for (float x : {-0.46f, 0.46f})
    for (float z : {-0.46f, 0.46f}) m.Box({x, 0, z}, {0.06f, 0.92f, 0.06f}, m.Vary(Wood));
  // A part of its own, so that it can move while the posts stay. Its heights count from 0.88.
  auto net = m.Part("Net", {0, 0.88f, 0});  // which falls on whoever comes
  for (int i = 0; i <= 5; i++) {
    // Six cords each way, 0.184 apart. The sine is 0 for the first and about 0 for the last, so
    // the edges are straight between the posts, and the inner cords hang lowest, by nearly 0.05.
    const float at = -0.46f + 0.184f * float(i), sag = -0.05f * std::sin(float(i) * 0.628f);
    m.Tube({{at, 0, -0.46f, 0.012f}, {at, sag, 0, 0.012f}, {at, 0, 0.46f, 0.012f}}, White, 4);
    m.Tube({{-0.46f, 0, at, 0.012f}, {0, sag, at, 0.012f}, {0.46f, 0, at, 0.012f}}, White, 4);
  }
}

// High enough for the dog to be seen over ripe corn.
void DogsLookout(MeshBuilder& m) {
  constexpr float kHeight = 0.56f;
  for (float x : {-1.f, 1.f})
    for (float z : {-1.f, 1.f})
      m.Beam({x * 0.21f, 0, z * 0.21f}, {x * 0.16f, kHeight, z * 0.16f}, 0.05f, 0.05f, Wood);
  for (float x : {-0.16f, 0.f, 0.16f})
    m.Box({x, kHeight, 0}, {0.15f, 0.05f, 0.5f}, m.Vary(LightWood), 0.015f);
  // For a point of this name ModelView puts a live animal on the boards, whose tops are at this
  // height. Which one it is depends on the model's name: AnimalOf gives "dog" for this one.
  m.Point("Animal", {0, kHeight + 0.05f, 0});
}

// Hangs above what the player should look at. Under snow such marks would be as white as the ground behind
// them.
void Marker(MeshBuilder& m) {
  m.snowless = true;
  const Vec2 arrow[] = {{0, 0},          {0.36f, 0.42f},  {0.16f, 0.42f}, {0.16f, 0.85f},
                        {-0.16f, 0.85f}, {-0.16f, 0.42f}, {-0.36f, 0.42f}};
  // The plate reaches from its frame towards -z, so half its thickness of 0.18 centres it. The
  // arrow's tip is near the origin, which means that the object's place is what it points at.
  auto middle = m.At({0, 0.05f, 0.09f});
  m.Plate(arrow, 0.18f, Shiny(Gold), 0.05f);
}

// Sleeps: a workshop without work. It can wait, and doesn't shine.
void IdleMark(MeshBuilder& m) {
  m.snowless = true;
  // The same letter twice: a large one at a scale of 0.65 and a small one at 0.39, up and to the
  // side. The test for size 1 is exact, because it compares the very value from the list.
  for (float size : {1.f, 0.6f}) {
    auto letter =
        m.Tilted(size == 1 ? Vec3(-0.12f, 0, 0) : Vec3(0.25f, 0.45f, 0), {0, 0, -8}, Vec3(size * 0.65f));
    for (float y : {0.1f, 0.66f})
      m.Beam({-0.26f, y, 0}, {0.26f, y, 0}, 0.14f, 0.15f, White, {0, 0, -1}, 0.04f);
    m.Beam({-0.22f, 0.12f, 0}, {0.22f, 0.64f, 0}, 0.14f, 0.14f, White, {0, 0, -1}, 0.04f);
  }
}

// Where friends sit down on what they have built, animals keep their seats until then.
constexpr std::array<std::string_view, 2> kSitters{"cat", "rabbit"};

void SeatTwo(MeshBuilder& m, Vec3 place, float apart, float size, float turn = 0) {
  for (const std::string_view sitter : kSitters) {
    // Half of apart to each side, the cat towards -x. The pivot of the part is the seat itself.
    auto seated = m.Part("Sitter", place + Vec3(sitter == kSitters[0] ? -apart : apart, 0, 0) / 2.f);
    // The turns are opposite, so that with 90 the two look at each other.
    Adorn(m, sitter, Vec3(0), size, sitter == kSitters[0] ? -turn : turn);
  }
}

// ModelView::BuildFence makes names by adding "_arm" and "_post" to that of a fence. A new fence
// therefore needs all three entries, spelt like that.
constexpr ModelEntry kGardenModels[] = {
    {"idle_mark", IdleMark},
    {"PropItemPath_116", CropNet},
    {"PropItemPath_216", DogsLookout},
    {"fence", [](MeshBuilder& m) { Fence(m, White, false); }},
    {"picket_fence", [](MeshBuilder& m) { Fence(m, White, true); }},
    {"wooden_fence", [](MeshBuilder& m) { Fence(m, LightWood, false); }},
    // What a fence is put together from where it meets others
    {"fence_arm", [](MeshBuilder& m) { FenceArm(m, White, false); }},
    {"picket_fence_arm", [](MeshBuilder& m) { FenceArm(m, White, true); }},
    {"wooden_fence_arm", [](MeshBuilder& m) { FenceArm(m, LightWood, false); }},
    {"fence_post", [](MeshBuilder& m) { FencePost(m, White); }},
    {"picket_fence_post", [](MeshBuilder& m) { FencePost(m, White); }},
    {"wooden_fence_post", [](MeshBuilder& m) { FencePost(m, LightWood); }},
    {"hedge", Hedge},
    {"bench", Bench},
    {"lamp", Lamp},
    {"fountain", Fountain, {3, 3}},
    {"flower_bed",
     [](MeshBuilder& m) {
       FlowerBed(m, {Coral, White});
     }},
    {"tulip_bed",
     [](MeshBuilder& m) {
       FlowerBed(m, {Blossom, Lilac});
     }},
    {"sunny_bed",
     [](MeshBuilder& m) {
       FlowerBed(m, {Gold, Orange});
     }},
    {"kitchen_garden", KitchenGarden, {2, 2}},
    {"flower_pot", [](MeshBuilder& m) { FlowerPot(m, Lerp(Coral, Brick, 0.4f), Blossom); }},
    {"blue_pot", [](MeshBuilder& m) { FlowerPot(m, Choose, White); }},
    {"hen_statue", [](MeshBuilder& m) { Statue(m, "hen", 1.4f); }},
    {"cow_statue", [](MeshBuilder& m) { Statue(m, "cow", 0.75f); }},
    {"statue",
     [](MeshBuilder& m) {
       // Scales plinth and horse together, the horse to 1.7 * 0.75 = 1.275 and the plinth to 1.36
       // in width, hence the two cells each way.
       auto large = m.At(Vec3(0), 0, 1.7f);
       Statue(m, "horse", 0.75f);
     },
     {2, 2}},
    {"rose_arch", RoseArch, {2, 1}},
    {"flower_arch", RoseArch, {2, 1}},
    {"picnic_table", PicnicTable, {2, 2}},
    {"lantern", ParkLamp},
    {"stone_lantern", StoneLantern},
    {"balloon_stand", BalloonStand, {2, 2}},
    {"gift_box", [](MeshBuilder& m) { Adorn(m, "gift", Vec3(0), 0.85f); }},
    {"guide_marker", Marker},
    {"angle_model", Marker},
    {"well", Well, {2, 2}},
    {"scarecrow", Scarecrow},
    {"bird_bath", BirdBath},
    {"swing", [](MeshBuilder& m) { Swing(m, 0.62f); }, {2, 1}},
    // What friends get for the hearts that they fill
    {"friends_bench",
     [](MeshBuilder& m) {
       auto wide = m.At(Vec3(0), 0, 1.4f);
       Bench(m);
       // The top of the seat is at 0.25 + 0.04 = 0.29. Bench and sitters are scaled by the same
       // frame, so the number is the bench's own.
       SeatTwo(m, {0, 0.29f, 0}, 0.44f, 0.75f);
       Adorn(m, "heart", {0, 0.56f, 0.16f}, 0.2f);
     },
     {2, 1}},
    {"friends_swing",
     [](MeshBuilder& m) {
       Swing(m, 1.1f, kSitters);
       Adorn(m, "heart", {0, 1.46f, 0}, 0.42f);
     },
     {2, 1}},
    {"heart_arch",
     [](MeshBuilder& m) {
       auto wide = m.At(Vec3(0), 0, 1.5f);
       RoseArch(m);
       Adorn(m, "heart", {0, 1.4f, 0}, 0.35f);
       // Lies within the frame above, so the bench ends up at 1.5 * 0.8 = 1.2 times its size under
       // the larger arch.
       auto low = m.At(Vec3(0), 0, 0.8f);
       Bench(m);
       SeatTwo(m, {0, 0.29f, 0}, 0.44f, 0.75f);
     },
     {2, 1}},
    {"friends_fountain",
     [](MeshBuilder& m) {
       Fountain(m);
       // The rim's top is at 0.08 + 0.41 = 0.49. The two are 0.35 to the side and 1.05 to the
       // front, about 1.11 from the middle, and so on the rim, which reaches from 1.02 to 1.2.
       SeatTwo(m, {0, 0.49f, -1.05f}, 0.7f, 1);
       Adorn(m, "heart", {0, 1.7f, 0}, 0.6f);
     },
     {3, 3}},
    {"friends_carousel",
     [](MeshBuilder& m) {
       MerryGoRound(m, kSitters);
       Adorn(m, "heart", {0, 2.5f, 0}, 0.6f);
     },
     {3, 3}},
    {"friends_picnic",
     [](MeshBuilder& m) {
       Picnic(m);
       // They sit 0.63 to each side, on the outer squares of a cloth that reaches to 0.75, and
       // look at each other across the heart.
       SeatTwo(m, {0.01f, 0.02f, -0.01f}, 1.26f, 1.1f, 90);
       Adorn(m, "heart", {0, 0.03f, 0}, 0.4f);
     },
     {2, 2}},
    {"picnic", Picnic, {2, 2}},
    {"parasol", Parasol, {2, 2}},
    {"campfire", Campfire},
    {"tent", Tent, {2, 2}},
    {"gazebo", Gazebo, {3, 3}},
    {"merry_go_round", [](MeshBuilder& m) { MerryGoRound(m); }, {3, 3}},
    {"topiary", Topiary},
    {"signpost", Signpost},
    {"birdhouse", Birdhouse},
    {"flag", Flag, {2, 1}},
    {"pond",
     [](MeshBuilder& m) {
       // The bank's radius of 0.97 becomes about 1.47, which nearly fills the three cells.
       auto wide = m.At(Vec3(0), 0, 1.52f);
       Pond(m);
     },
     {3, 3}},
    {"bridge", Bridge, {1, 3}},
    {"snowman", Snowman},
    {"barrel", [](MeshBuilder& m) { Barrel(m, 0.55f); }},
    {"crate",
     [](MeshBuilder& m) {
       // The dice decide between the two fruits, one time in two.
       Crate(m, {0.6f, 0.32f, 0.48f}, m.dice.Chance(0.5f) ? "apple" : "pumpkin");
     }},
    {"hay_bale", HayBale},
};

}  // namespace

ModelList Garden() { return kGardenModels; }

}  // namespace game
