// The yard of the sliding puzzle: what stands in the animals' way, and the faces that they make. Carts and
// lifts are as large as the cells that they take.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// One cell of the yard's floor, white to be tinted.
// No grass shows between them.
void BoardSquare(MeshBuilder& m) { m.Box({0, -0.08f, 0}, {1, 0.1f, 1}, White, 0); }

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
}

// Rises out of the ground and bars the way. It reaches as far down into it, and never hangs in the air when a
// bump throws it up.
void Lift(MeshBuilder& m) {
  m.Box({0, -1.1f, 0}, {1.8f, 1.1f, 1.8f}, DarkStone, 0.04f);
  m.Box({0, -0.1f, 0}, {1.9f, 1.05f, 1.9f}, {DarkStone, Stone}, 0.08f);
  m.Box({0, 0.92f, 0}, {1.7f, 0.1f, 1.7f}, White, 0.05f);
  for (const float x : {-0.55f, 0.f, 0.55f}) m.Box({x, 0.97f, 0}, {0.26f, 0.08f, 1.66f}, Coral, 0.02f);
  for (const float x : {-0.8f, 0.8f})
    for (const float z : {-0.8f, 0.8f}) m.Ball({x, 1.04f, z}, Vec3(0.12f), Shiny(Gold));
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

// A round face that looks to -z, one cell high.
enum class Mood { Cool, Angry, Sick, Evil, Crying, Sweating };
template <Mood mood>
void Emoji(MeshBuilder& m) {
  const Color skin = mood == Mood::Angry  ? Coral
                     : mood == Mood::Sick ? Lerp(Leaf, Grain, 0.4f)
                     : mood == Mood::Evil ? Lerp(Lilac, Plum, 0.35f)
                                          : Grain;
  m.Ball({0, 0.5f, 0}, {0.5f, 0.5f, 0.3f}, {skin * Color{0.93f, 0.86f, 0.8f}, skin});
  auto face = m.At({0, 0.5f, -0.26f});
  for (const float side : {-1.f, 1.f}) {
    if (mood == Mood::Cool) {
      m.Box({side * 0.17f, 0.03f, 0}, {0.3f, 0.19f, 0.08f}, Shiny(Ink), 0.06f);
      continue;
    }
    m.Ball({side * 0.17f, 0.1f, 0}, {0.055f, mood == Mood::Sweating ? 0.03f : 0.08f, 0.05f}, Ink);
    if (mood == Mood::Angry || mood == Mood::Evil)
      m.Beam({side * 0.3f, 0.29f, -0.02f}, {side * 0.08f, 0.19f, -0.04f}, 0.06f, 0.05f, Ink, {0, 0, -1});
    if (mood == Mood::Crying)
      m.Tube({{side * 0.19f, 0.03f, -0.03f, 0.035f}, {side * 0.24f, -0.26f, 0, 0.06f}}, Shiny(Glass), 8);
  }
  if (mood == Mood::Cool) m.Box({0, 0.14f, 0.01f}, {0.62f, 0.05f, 0.06f}, Ink, 0.02f);
  if (mood == Mood::Sweating) m.Ball({0.36f, 0.2f, 0.02f}, {0.07f, 0.11f, 0.05f}, Shiny(Glass));
  if (mood == Mood::Angry) return m.Ball({0, -0.18f, -0.01f}, {0.16f, 0.12f, 0.05f}, Ink);
  const float smile = mood == Mood::Sick || mood == Mood::Crying ? 0.09f : -0.09f;
  std::vector<Vec4> mouth;
  for (int i = -3; i <= 3; i++) {
    const float x = float(i) / 3;
    mouth.push_back({x * 0.2f, -0.2f + smile * (1 - x * x), 0.01f - 0.02f * (1 - x * x), 0.035f});
  }
  m.Tube(mouth, Ink, 6);
}

constexpr ModelEntry kPuzzleYardModels[] = {
    {"ChessboardBase", BoardSquare},
    {"Cart_2_2", [](MeshBuilder& m) { HayCart(m, 2); }, {2, 2}},
    {"Cart_2_3", [](MeshBuilder& m) { HayCart(m, 3); }, {2, 3}},
    {"Lift_2_2", Lift, {2, 2}},
    {"hoof", Hoof},
    {"cool", Emoji<Mood::Cool>},
    {"angryscream", Emoji<Mood::Angry>},
    {"sick3", Emoji<Mood::Sick>},
    {"evil", Emoji<Mood::Evil>},
    {"cry", Emoji<Mood::Crying>},
    {"laughsweatdrop", Emoji<Mood::Sweating>},
};

}  // namespace

ModelList PuzzleYard() { return kPuzzleYardModels; }

}  // namespace game
