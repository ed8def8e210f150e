// The yard of the sliding puzzle: what stands in the animals' way, and the faces that they make. Carts,
// lifts and boulders are as large as the cells that they take.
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

// Rises out of the ground and bars the way, in the colours of a road block. It reaches as far down into it,
// and never hangs in the air when a bump throws it up.
void Lift(MeshBuilder& m) {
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

// Beside the way out, and leaning back, so that it can be read from above.
void ExitArrow(MeshBuilder& m) {
  for (const float x : {-0.3f, 0.3f}) m.Box({x, 0, 0.06f}, {0.1f, 0.42f, 0.1f}, DarkWood, 0.03f);
  auto leaning = m.Tilted({0, 0.35f, 0}, {35, 0, 0});
  for (int i = 0; i < 3; ++i)
    m.Box({0, float(i) * 0.29f, 0}, {0.96f, 0.27f, 0.08f}, m.Vary(LightWood), 0.025f);
  m.Box({0, 0.1f, -0.05f}, {0.2f, 0.36f, 0.08f}, Coral, 0.02f);
  auto before = m.At({0, 0, -0.04f});
  const Vec2 head[] = {{-0.3f, 0.42f}, {0.3f, 0.42f}, {0, 0.78f}};
  m.Plate(head, 0.07f, Coral, 0.015f);
}

// The heads of those who play here, to see from afar: they look to -z and are one cell high.
constexpr Vec3 kHead{0, 0.5f, 0}, kHeadSize{0.4f, 0.38f, 0.26f};
void Head(MeshBuilder& m, Color skin) { m.Ball(kHead, kHeadSize, skin); }
// On such a head, so far aside of its middle and above.
Vec3 BeforeHead(float x, float y) {
  const Vec2 part = Vec2(x, y) / Vec2(kHeadSize);
  return kHead + Vec3(x, y, -kHeadSize.z * std::sqrt(std::max(0.f, 1 - glm::dot(part, part))));
}
void FlatEars(MeshBuilder& m, Vec3 at, float angle, Color color) {
  for (const float side : {-1.f, 1.f}) {
    auto ear = m.Tilted({side * at.x, at.y, at.z}, {0, 0, side * angle});
    m.Ball({side * 0.1f, 0, 0}, {0.15f, 0.08f, 0.06f}, color);
  }
}
// Each returns the colour in which its face is drawn.
Color SheepHead(MeshBuilder& m) {
  std::vector<Vec4> wool;
  for (int i = 0; i < 9; ++i) {
    const float angle = -0.5f + float(i) * 0.52f;
    wool.push_back({std::cos(angle) * 0.36f, 0.54f + std::sin(angle) * 0.36f, 0.06f, 0.17f});
  }
  wool.push_back({0, 0.86f, -0.14f, 0.15f});
  m.Puffs(wool, White, 0.05f);
  const Color skin = Lerp(Ink, Plum, 0.35f);
  Head(m, skin);
  FlatEars(m, {0.4f, 0.52f, 0}, -20, skin);
  return White;
}
Color PigHead(MeshBuilder& m) {
  const Color skin = Lerp(Blossom, Peach, 0.3f);
  Head(m, skin);
  FlatEars(m, {0.22f, 0.84f, 0}, 50, Lerp(skin, Coral, 0.25f));
  m.Ball({0, 0.46f, -0.28f}, {0.13f, 0.09f, 0.07f}, Lerp(skin, Coral, 0.25f));
  for (const float side : {-1.f, 1.f}) m.Ball({side * 0.045f, 0.46f, -0.345f}, Vec3(0.02f), Ink);
  return Ink;
}
Color CowHead(MeshBuilder& m) {
  Head(m, White);
  m.Ball({0.2f, 0.66f, -0.02f}, {0.2f, 0.2f, 0.25f}, Fawn);
  FlatEars(m, {0.36f, 0.66f, 0.02f}, 12, Fawn);
  for (const float side : {-1.f, 1.f})
    m.Tube(
        {{side * 0.16f, 0.82f, 0, 0.055f}, {side * 0.23f, 0.95f, 0, 0.04f}, {side * 0.2f, 1.04f, 0, 0.01f}},
        Lerp(Straw, White, 0.5f), 7);
  m.Ball({0, 0.46f, -0.16f}, {0.2f, 0.1f, 0.15f}, Blossom);
  for (const float side : {-1.f, 1.f}) m.Ball({side * 0.08f, 0.47f, -0.29f}, Vec3(0.025f), Ink);
  return Ink;
}
Color WalkerHead(MeshBuilder& m) {
  Head(m, LightSkin);
  m.Ball({0, 0.74f, 0.02f}, {0.56f, 0.07f, 0.4f}, Straw);
  m.Ball({0, 0.8f, 0.02f}, {0.32f, 0.22f, 0.26f}, Straw);
  return Ink;
}

enum class Mood { Laughing, Angry, Sick, Evil, Crying, Sweating };
template <Color (*head)(MeshBuilder&), Mood mood>
void Face(MeshBuilder& m) {
  const Color line = head(m);
  const auto bow = [&](Vec2 middle, float width, float height, float thick) {
    std::vector<Vec4> points;
    for (int i = -3; i <= 3; i++) {
      const float x = float(i) / 3;
      points.emplace_back(BeforeHead(middle.x + x * width, middle.y + height * (1 - x * x)), thick);
    }
    m.Tube(points, line, 6);
  };
  for (const float side : {-1.f, 1.f}) {
    if (mood == Mood::Laughing) {
      bow({side * 0.18f, 0.06f}, 0.08f, 0.09f, 0.028f);
      continue;
    }
    m.Ball(BeforeHead(side * 0.17f, 0.1f), {0.05f, mood == Mood::Sweating ? 0.03f : 0.07f, 0.04f},
           Shiny(line));
    m.Ball(BeforeHead(side * 0.16f, 0.09f) - Vec3(0, 0, 0.03f), Vec3(0.025f), Shiny(Ink));
    if (mood == Mood::Angry || mood == Mood::Evil)
      m.Beam(BeforeHead(side * 0.27f, 0.25f), BeforeHead(side * 0.08f, 0.18f), 0.06f, 0.06f, line,
             {0, 0, -1});
    if (mood == Mood::Crying)
      m.Tube({Vec4(BeforeHead(side * 0.21f, 0.03f), 0.035f), Vec4(BeforeHead(side * 0.26f, -0.2f), 0.07f)},
             Shiny(Glass), 8);
  }
  if (mood == Mood::Sweating) m.Ball(BeforeHead(0.3f, 0.2f), {0.07f, 0.12f, 0.06f}, Shiny(Glass));
  if (mood == Mood::Laughing) {
    auto open = m.At({0, 0.5f, -0.16f});
    const Vec2 mouth[] = {{-0.19f, -0.12f}, {0.19f, -0.12f}, {0.13f, -0.26f}, {0, -0.32f}, {-0.13f, -0.26f}};
    m.Plate(mouth, 0.12f, BarnRed, 0.02f);
    m.Ball({0, -0.26f, -0.1f}, {0.09f, 0.05f, 0.04f}, Blossom);
    return;
  }
  if (mood == Mood::Angry) return m.Ball(BeforeHead(0, -0.22f), {0.13f, 0.07f, 0.05f}, line);
  const bool isSad = mood == Mood::Sick || mood == Mood::Crying;
  bow({0, isSad ? -0.27f : -0.17f}, 0.16f, isSad ? 0.08f : -0.08f, 0.032f);
}

constexpr ModelEntry kPuzzleYardModels[] = {
    {"ChessboardBase", BoardSquare},
    {"Cart_2_2", [](MeshBuilder& m) { HayCart(m, 2); }, {2, 2}},
    {"Cart_2_3", [](MeshBuilder& m) { HayCart(m, 3); }, {2, 3}},
    {"Lift_2_2", Lift, {2, 2}},
    {"hoof", Hoof},
    {"Rock_2_2", Boulder, {2, 2}},
    {"exit_arrow", ExitArrow},
    {"sheep_cool", Face<SheepHead, Mood::Laughing>},
    {"sheep_angryscream", Face<SheepHead, Mood::Angry>},
    {"sheep_sick3", Face<SheepHead, Mood::Sick>},
    {"sheep_evil", Face<SheepHead, Mood::Evil>},
    {"sheep_cry", Face<SheepHead, Mood::Crying>},
    {"sheep_laughsweatdrop", Face<SheepHead, Mood::Sweating>},
    {"pig_cool", Face<PigHead, Mood::Laughing>},
    {"pig_angryscream", Face<PigHead, Mood::Angry>},
    {"pig_sick3", Face<PigHead, Mood::Sick>},
    {"pig_evil", Face<PigHead, Mood::Evil>},
    {"pig_cry", Face<PigHead, Mood::Crying>},
    {"pig_laughsweatdrop", Face<PigHead, Mood::Sweating>},
    {"cow_cool", Face<CowHead, Mood::Laughing>},
    {"cow_angryscream", Face<CowHead, Mood::Angry>},
    {"cow_sick3", Face<CowHead, Mood::Sick>},
    {"cow_evil", Face<CowHead, Mood::Evil>},
    {"cow_cry", Face<CowHead, Mood::Crying>},
    {"cow_laughsweatdrop", Face<CowHead, Mood::Sweating>},
    {"walker_cool", Face<WalkerHead, Mood::Laughing>},
    {"walker_angryscream", Face<WalkerHead, Mood::Angry>},
    {"walker_sick3", Face<WalkerHead, Mood::Sick>},
    {"walker_evil", Face<WalkerHead, Mood::Evil>},
    {"walker_cry", Face<WalkerHead, Mood::Crying>},
    {"walker_laughsweatdrop", Face<WalkerHead, Mood::Sweating>},
};

}  // namespace

ModelList PuzzleYard() { return kPuzzleYardModels; }

}  // namespace game
