// The yard of the sliding puzzle: what stands in the animals' way, and what they feel about it. Carts,
// lifts and boulders are as large as the cells that they take.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// One cell of the yard's floor, white to be tinted. No grass shows between them, and no snow hides what their
// colours tell.
void BoardSquare(MeshBuilder& m) {
  m.snowless = true;
  m.Box({0, -0.08f, 0}, {1, 0.1f, 1}, White, 0);
}

void Wheel(MeshBuilder& m, Vec3 middle) {
  auto side = m.Tilted(middle, {0, 0, 90});
  m.Ring(Vec3(0), 0.3f, 0.05f, DarkWood);
  m.Lathe({0, -0.06f, 0}, {{0.08f, 0}, {0.08f, 0.12f}}, Wood, 10);
  for (int i = 0; i < 4; i++) {
    const float angle = 0.7854f * float(i);
    const Vec3 reach(std::cos(angle) * 0.28f, 0, std::sin(angle) * 0.28f);
    m.Beam(-reach, reach, 0.05f, 0.04f, LightWood);
  }
}

// A wagon full of hay, its shafts to the front.
void HayCart(MeshBuilder& m, float length) {
  m.snowless = true;
  const float half = length / 2 - 0.12f;
  for (const float x : {-0.78f, 0.78f})
    for (const float z : {-half + 0.42f, half - 0.42f}) Wheel(m, {x, 0.36f, z});
  m.Box({0, 0.42f, 0}, {1.4f, 0.12f, half * 2}, Wood, 0.03f);
  for (const float x : {-0.68f, 0.68f})
    for (const float y : {0.56f, 0.8f})
      m.Box({x, y, 0}, {0.07f, 0.17f, half * 2 - 0.06f}, m.Vary(Coral), 0.02f);
  for (const float z : {-half + 0.06f, half - 0.06f})
    for (const float y : {0.56f, 0.8f}) m.Box({0, y, z}, {1.4f, 0.17f, 0.07f}, m.Vary(Coral), 0.02f);
  std::vector<Vec4> hay;
  for (float z = -half + 0.4f; z < half - 0.3f; z += 0.42f)
    for (const float x : {-0.32f, 0.3f})
      hay.push_back({x + m.dice.Around(0.06f), 0.86f + m.dice.Around(0.06f), z, 0.4f});
  m.Puffs(hay, {m.Vary(Gold), Straw}, 0.12f);
  // From above nobody sees its wheels, so it says which ways it rolls.
  for (const float side : {-1.f, 1.f}) {
    auto flat = m.Tilted({0, 1.3f, side * (half - 0.62f)}, {side * 90, 0, 0});
    const Vec2 head[] = {{-0.46f, 0}, {0.46f, 0}, {0, 0.56f}};
    m.Plate(head, 0.08f, White, 0.02f);
  }
}

// Rises out of the ground and bars the way, in the colours of a road block. It reaches as far down into it,
// and never hangs in the air when a bump throws it up.
void Lift(MeshBuilder& m) {
  m.snowless = true;
  m.Box({0, -1.1f, 0}, {1.8f, 1.1f, 1.8f}, DarkStone, 0.04f);
  constexpr int kStripes = 5;
  constexpr float kWide = 1.84f / kStripes;
  for (int i = 0; i < kStripes; ++i)
    m.Box({(float(i) - kStripes / 2) * kWide, -0.1f, 0}, {kWide, 1.16f, 1.84f},
          i % 2 ? Gold : Lerp(Ink, DarkStone, 0.2f), 0.03f);
}

// A cloven print, for counted steps.
void Hoof(MeshBuilder& m) {
  for (const float side : {-1.f, 1.f}) {
    auto half = m.Tilted({side * 0.19f, 0.08f, 0}, {0, 0, side * -6});
    const Vec2 outline[] = {
        {-0.15f, 0.02f}, {0.15f, 0.02f}, {0.17f, 0.3f}, {side * 0.02f, 0.78f}, {-0.17f, 0.3f}};
    m.Plate(outline, 0.12f, {Lerp(DarkWood, Ink, 0.3f), DarkWood}, 0.04f);
  }
}

// A boulder that nobody moves, as large as the ground that it bars.
void Boulder(MeshBuilder& m) {
  m.Ball({-0.12f, 0.5f, 0.08f}, {0.8f, 0.54f, 0.82f}, {DarkStone, Stone}, 0.2f);
  m.Ball({0.5f, 0.3f, -0.46f}, {0.42f, 0.36f, 0.4f}, {DarkStone, m.Vary(Stone)}, 0.2f);
  for (const Vec4 moss : {Vec4(-0.2f, 0.98f, 0, 0.3f), Vec4(0.5f, 0.52f, -0.5f, 0.17f)})
    m.Ball(Vec3(moss), {moss.w, moss.w * 0.35f, moss.w}, {Leaf, SunnyGrass}, 0.15f);
}

// Water that nobody crosses, from bank to bank of the ground that it takes.
void Pool(MeshBuilder& m) {
  m.snowless = true;
  m.Box(Vec3(0), {3.9f, 0.06f, 3.9f}, Lerp(SunnyGrass, Sand, 0.5f), 0.03f);
  PondWater(m, {0, 0.06f, 0}, {1.72f, 1.72f});
  constexpr int kStones = 26;
  for (int i = 0; i < kStones; ++i) {
    const float angle = 6.283f / kStones * float(i);
    m.Ball({std::cos(angle) * 1.72f, 0.1f, std::sin(angle) * 1.72f},
           {m.dice.Between(0.16f, 0.25f), 0.14f, m.dice.Between(0.16f, 0.25f)}, m.Vary(Stone), 0.15f);
  }
  for (const Vec2 leaf : {Vec2(0.6f, 0.5f), Vec2(0.25f, 0.85f), Vec2(-0.75f, -0.4f)})
    m.Lathe({leaf.x, 0.11f, leaf.y}, {{0.26f, 0}, {0.24f, 0.02f}}, Leaf, 10);
  m.Ball({0.6f, 0.17f, 0.5f}, {0.12f, 0.09f, 0.12f}, Blossom);
}

// Clipped, and too thick for anybody.
void TallHedge(MeshBuilder& m) {
  m.Box(Vec3(0), {1.6f, 0.5f, 3.6f}, Pine, 0.15f);
  std::vector<Vec4> balls;
  for (int i = 0; i < 6; ++i)
    for (const float x : {-0.46f, 0.46f})
      balls.push_back({x + m.dice.Around(0.03f), 0.44f, (float(i) - 2.5f) * 0.56f, 0.47f});
  Foliage(m, balls, Lerp(Leaf, Pine, 0.4f), 260);
}

// Beside the way out, and leaning back, so that it can be read from above.
void ExitArrow(MeshBuilder& m) {
  m.snowless = true;
  for (const float x : {-0.3f, 0.3f}) m.Box({x, 0, 0.06f}, {0.1f, 0.42f, 0.1f}, DarkWood, 0.03f);
  auto leaning = m.Tilted({0, 0.35f, 0}, {35, 0, 0});
  for (int i = 0; i < 3; ++i)
    m.Box({0, float(i) * 0.29f, 0}, {0.96f, 0.27f, 0.08f}, m.Vary(LightWood), 0.025f);
  m.Box({0, 0.1f, -0.05f}, {0.2f, 0.36f, 0.08f}, Coral, 0.02f);
  auto before = m.At({0, 0, -0.04f});
  const Vec2 head[] = {{-0.3f, 0.42f}, {0.3f, 0.42f}, {0, 0.78f}};
  m.Plate(head, 0.07f, Coral, 0.015f);
}

// What rises over somebody's head: a burst of anger, and drops that fly off both sides.
void Anger(MeshBuilder& m) {
  auto middle = m.At({0, 0.5f, 0});
  std::vector<Vec2> outline;
  for (int i = 0; i < 16; ++i) {
    const float angle = 0.3927f * float(i), reach = i % 2 ? 0.26f : 0.5f;
    outline.push_back(Vec2(std::sin(angle), std::cos(angle)) * reach);
  }
  m.Plate(outline, 0.16f, Shiny(Coral), 0.04f);
  auto before = m.At({0, 0, -0.14f});
  m.Box({0, -0.05f, 0}, {0.1f, 0.3f, 0.06f}, White, 0.03f);
  m.Ball({0, -0.15f, 0}, Vec3(0.06f), White);
}
void Drops(MeshBuilder& m) {
  for (const float side : {-1.f, 1.f}) {
    auto drop = m.Tilted({side * 0.16f, 0.17f, 0}, {0, 0, side * 28});
    m.Lathe(Vec3(0), {{0, 0}, {0.12f, 0.04f}, {0.16f, 0.15f}, {0.13f, 0.28f}, {0.06f, 0.45f}, {0, 0.62f}},
            Shiny(Water), 14);
  }
}

constexpr ModelEntry kPuzzleYardModels[] = {
    {"ChessboardBase", BoardSquare},
    {"Cart_2_2", [](MeshBuilder& m) { HayCart(m, 2); }, {2, 2}},
    {"Cart_2_3", [](MeshBuilder& m) { HayCart(m, 3); }, {2, 3}},
    {"Cart_2_5", [](MeshBuilder& m) { HayCart(m, 5); }, {2, 5}},
    {"Lift_2_2", Lift, {2, 2}},
    {"hoof", Hoof},
    {"Rock_2_2", Boulder, {2, 2}},
    {"Pond_4_4", Pool, {4, 4}},
    {"Hedge_2_4", TallHedge, {2, 4}},
    {"exit_arrow", ExitArrow},
    {"anger", Anger},
    {"drops", Drops},
};

}  // namespace

ModelList PuzzleYard() { return kPuzzleYardModels; }

}  // namespace game
