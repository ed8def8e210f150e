/*
 * Shapes goods from lathed profiles, tubes, balls and boxes, mostly one function per shape, each
 * adding to the MeshBuilder it is given. What m.At and m.Tilted return is kept in a local
 * variable, because the shift or turn holds until that variable leaves its scope; later points are
 * measured from the moved origin. Heights are y, and details such as labels, eyes and marks sit at
 * -z. List binds names to these functions, some through lambdas that choose the colours, and
 * Goods() hands it out.
 */
#include "game/art/Catalogue.h"
#include "game/art/Greenery.h"

namespace game {
namespace {

using namespace palette;

// The first colour is a slightly darker shade of the second, so callers give one colour and still
// get a gradient.
Paint Shiny(Color color) { return {color * Color{0.9f, 0.88f, 0.9f}, color, Surface::Glossy}; }

// A sheaf: each stalk turns about a point 0.3 up, inside the band, so the heads fan out one way
// and the feet the other. The lean runs from -34 to 34 degrees (i - 4 is -4 to 4, times 8.5),
// while odd and even stalks tip to opposite sides and don't run through each other.
void Wheat(MeshBuilder& m) {
  for (int i = 0; i < 9; i++) {
    const float lean = float(i - 4) * 8.5f;
    auto stalk = m.Tilted({0, 0.3f, i % 2 ? 0.05f : -0.05f}, {i % 2 ? 7.f : -7.f, 0, -lean});
    m.Tube({{0, 0, 0, 0.022f}, {0, 0.38f, 0, 0.018f}}, Straw, 5);
    m.Tube({{0, -0.28f, 0, 0.02f}, {0, 0, 0, 0.022f}}, Straw * Color{0.92f, 0.85f, 0.8f}, 5);
    auto ear = m.At({0, 0.34f, 0});
    GrainEar(m, 0.4f, m.Vary(Grain, 0.6f));
  }
  // Spans heights 0.25 to 0.36 and so hides the crossing of the stalks at 0.3. Move one and the
  // other has to follow.
  m.Lathe({0, 0.25f, 0}, {{0.08f, 0}, {0.13f, 0.03f}, {0.13f, 0.08f}, {0.08f, 0.11f}}, Coral);
  for (float side : {-1.f, 1.f}) m.Ball({side * 0.11f, 0.3f, -0.13f}, {0.1f, 0.06f, 0.04f}, Coral);
}

void CornCob(MeshBuilder& m) {
  auto cob = m.Tilted(Vec3(0), {0, 0, -14});
  for (int ring = 0; ring < 11; ring++) {
    // Narrows slowly at first and fast near the tip: 0.17 at t = 0, 0.153 at t = 0.5 and 0.085 at
    // t = 1.
    const float t = float(ring) / 10, radius = 0.17f * std::sqrt(1 - 0.75f * t * t);
    for (int i = 0; i < 10; i++) {
      // Odd rings are turned by half a step, 18 degrees, so their kernels sit over the gaps of the
      // ring below.
      const float angle = 6.2832f * (float(i) + (ring % 2 ? 0.5f : 0)) / 10;
      m.Ball({std::cos(angle) * radius, 0.25f + t * 0.68f, std::sin(angle) * radius},
             {0.055f, 0.045f, 0.055f}, Shiny(m.Vary(Grain, 0.6f)));
    }
  }
  // A core within the kernels, or one could look through between them.
  m.Lathe({0, 0.2f, 0}, {{0.13f, 0}, {0.16f, 0.1f}, {0.11f, 0.68f}, {0.03f, 0.76f}}, Gold);
  // Three husks about a third of a turn apart. The fourth number of each point is the tube's
  // radius there: it swells to 0.12, then runs out to a point as the husk bends away from the cob.
  for (float angle : {-2.6f, -0.5f, 1.5f}) {
    const Vec3 out(std::cos(angle) * 0.13f, 0, std::sin(angle) * 0.13f);
    m.Tube({{0, 0, 0, 0.05f},
            Vec4(out + Vec3(0, 0.15f, 0), 0.12f),
            Vec4(out * 1.5f + Vec3(0, 0.42f, 0), 0.1f),
            Vec4(out * 2.1f + Vec3(0, 0.72f, 0), 0.01f)},
           {Leaf, SunnyGrass});
  }
}

// The root stands on its tip: the profile starts almost at a point and is widest at 0.58. Root and
// leaves share one tilt, so they stay joined.
void Carrot(MeshBuilder& m) {
  auto root = m.Tilted({0.08f, 0, 0}, {0, 0, -28});
  m.Lathe(Vec3(0),
          {{0.01f, 0}, {0.07f, 0.14f}, {0.125f, 0.4f}, {0.15f, 0.58f}, {0.12f, 0.66f}, {0.04f, 0.68f}},
          Shiny(Orange));
  // The grooves follow the widening root: z is -0.106 at height 0.28 and -0.133 at 0.53, close to
  // the surface, so each shows as a thin line.
  for (float y : {0.28f, 0.42f, 0.53f})
    m.Box({0.02f, y, -0.075f - y * 0.11f}, {0.1f, 0.012f, 0.02f}, Orange * Color{0.85f, 0.8f, 0.8f}, 0.005f);
  for (int i = 0; i < 5; i++) {
    const float lean = float(i - 2) * 0.09f;
    m.Tube({{lean * 0.3f, 0.64f, 0, 0.02f},
            {lean, 0.85f, i % 2 * 0.05f, 0.05f},
            {lean * 1.9f, 1.02f, i % 2 * 0.07f, 0.01f}},
           {Leaf, SunnyGrass});
  }
}

// The profile turns inward at both ends, which makes the hollows below and above. The upper one
// ends at 0.62, just where the stalk begins. The lemon uses this shape too, so changes here show
// in both.
void Apple(MeshBuilder& m, Color skin) {
  m.Lathe(Vec3(0),
          {{0.08f, 0.03f},
           {0.16f, 0},
           {0.3f, 0.14f},
           {0.39f, 0.38f},
           {0.36f, 0.6f},
           {0.24f, 0.71f},
           {0.1f, 0.69f},
           {0.03f, 0.62f}},
          Shiny(skin), 20);
  m.Tube({{0, 0.62f, 0, 0.025f}, {0.03f, 0.75f, 0, 0.025f}, {0.08f, 0.86f, 0, 0.03f}}, DarkWood);
  m.Ball({0.2f, 0.83f, 0}, {0.14f, 0.05f, 0.07f}, {Leaf, SunnyGrass});
}

// The outer eggs lean 16 degrees, to opposite sides, and the middle one stands upright and a
// little nearer to the front.
void Eggs(MeshBuilder& m) {
  const Color shells[] = {White, Peach, Lerp(Peach, Fawn, 0.25f)};
  for (int i = 0; i < 3; i++) {
    auto egg = m.Tilted({float(i - 1) * 0.3f, 0, i == 1 ? -0.12f : 0.1f}, {0, 0, float(1 - i) * 16});
    m.Lathe(Vec3(0),
            {{0.06f, 0.01f},
             {0.15f, 0.06f},
             {0.21f, 0.2f},
             {0.2f, 0.32f},
             {0.14f, 0.45f},
             {0.07f, 0.52f},
             {0.01f, 0.54f}},
            {shells[i] * Color{0.93f, 0.9f, 0.9f}, shells[i]}, 16);
  }
}

// The cap's colour also tints the label, so two colours are enough to tell one drink from another.
void Bottle(MeshBuilder& m, Color inside, Color cap) {
  m.Lathe(Vec3(0),
          {{0.2f, 0},
           {0.23f, 0.03f},
           {0.23f, 0.52f},
           {0.2f, 0.62f},
           {0.12f, 0.74f},
           {0.12f, 0.86f},
           {0.1f, 0.87f}},
          Shiny(inside), 18);
  m.Lathe({0, 0.84f, 0}, {{0.13f, 0}, {0.15f, 0.02f}, {0.15f, 0.12f}, {0.12f, 0.15f}}, cap, 14);
  // The label is a ring 0.01 wider than the glass, whose radius is 0.23 here; at equal radii the
  // two surfaces would flicker. Its edges, at 0.225, dip into the glass and leave no gap.
  m.Lathe({0, 0.16f, 0}, {{0.225f, 0}, {0.24f, 0.01f}, {0.24f, 0.25f}, {0.225f, 0.26f}},
          Lerp(cap, White, 0.55f), 18);
}

void Jar(MeshBuilder& m, Color inside, Color cap) {
  m.Lathe(Vec3(0), {{0.26f, 0}, {0.32f, 0.05f}, {0.33f, 0.5f}, {0.26f, 0.6f}, {0.25f, 0.62f}}, Shiny(inside),
          18);
  m.Lathe({0, 0.13f, 0}, {{0.32f, 0}, {0.34f, 0.01f}, {0.34f, 0.29f}, {0.32f, 0.3f}}, White, 18);
  // Reaches z = -0.36, past the white label at 0.34, so a spot of the content's colour shows on
  // it.
  m.Ball({0, 0.28f, -0.33f}, {0.09f, 0.09f, 0.03f}, inside);
  m.Lathe({0, 0.59f, 0}, {{0.3f, 0}, {0.33f, 0.03f}, {0.31f, 0.13f}, {0.22f, 0.16f}}, cap, 18);
}

void Loaf(MeshBuilder& m) {
  auto loaf = m.Tilted({0, 0.1f, 0}, {0, 0, 14});
  m.Ball({0, 0.16f, 0}, {0.48f, 0.22f, 0.24f}, {Lerp(Orange, Fawn, 0.55f), Lerp(Orange, Straw, 0.55f)});
  for (float x : {-0.24f, 0.f, 0.24f}) {
    // The outer cuts lie lower, at 0.30 instead of 0.33, as the crust falls away towards the ends.
    auto cut = m.Tilted({x, 0.33f - std::abs(x) * 0.12f, -0.09f}, {-25, 25, 0});
    m.Ball(Vec3(0), {0.035f, 0.03f, 0.13f}, Peach);
  }
}

void Cheese(MeshBuilder& m) {
  const Vec2 wedge[] = {{-0.45f, 0}, {0.45f, 0}, {0.45f, 0.3f}, {-0.45f, 0.3f}};
  auto turned = m.At({0, 0.05f, 0}, 18);
  Solid body;
  // Loft joins the outlines point by point, so both need the same number of corners in the same
  // order. Making the upper one from the lower keeps that true.
  std::vector<Vec3> low{{-0.45f, 0, 0.12f}, {0.42f, 0, -0.3f}, {0.42f, 0, 0.34f}}, high;
  for (Vec3 p : low) high.push_back(p + Vec3(0, 0.42f, 0));
  body.Loft(std::vector{low, high});
  m.Add(body, {Gold, Lerp(Gold, Straw, 0.4f)});
  (void)wedge;
  // The holes lie on the side that runs from (-0.45, 0.12) to (0.42, -0.3) in x and z. It moves
  // 0.42 in z over 0.87 in x, an angle of about 26 degrees, hence the turn that lays them flat. At
  // x = 0.2 the side is at z = -0.194 and the hole at -0.2, just proud of it. Whoever moves those
  // corners must move the holes too.
  for (Vec3 p : {Vec3(-0.1f, 0.22f, -0.055f), Vec3(0.2f, 0.13f, -0.2f), Vec3(0.26f, 0.32f, -0.23f)}) {
    auto hole = m.At(p, 26);
    m.Ball(Vec3(0), {0.07f, 0.06f, 0.015f}, Gold * Color{0.8f, 0.72f, 0.7f});
  }
}

// The profile draws in to 0.13 at the neck, where the cord goes round, and flares again into an
// open mouth.
void Sack(MeshBuilder& m, Color cloth, Color mark) {
  m.Lathe(Vec3(0),
          {{0.26f, 0},
           {0.34f, 0.06f},
           {0.36f, 0.3f},
           {0.28f, 0.54f},
           {0.14f, 0.66f},
           {0.13f, 0.7f},
           {0.22f, 0.82f},
           {0.16f, 0.8f}},
          {cloth * Color{0.9f, 0.88f, 0.88f}, cloth}, 16);
  m.Lathe({0, 0.64f, 0}, {{0.13f, 0}, {0.17f, 0.03f}, {0.13f, 0.07f}}, Coral, 14);
  // Scaled to 0.55 and placed at the belly's radius, so that the ear lies on the cloth. Its colour
  // tells the sacks apart.
  auto ear = m.At({0, 0.18f, -0.35f}, 0, 0.55f);
  GrainEar(m, 0.45f, mark);
}

void Logs(MeshBuilder& m) {
  // Turned by 35 degrees, the lower logs are 0.4 * cos 35 = 0.33 apart across their length, just
  // over twice their radius of 0.16. A larger turn would push them into each other.
  for (Vec2 p : {Vec2(-0.2f, 0.16f), Vec2(0.2f, 0.16f), Vec2(0, 0.47f)}) {
    auto log = m.At({p.x, p.y, 0}, 35);
    m.Tube({{0, 0, -0.42f, 0.16f}, {0, 0, 0.42f, 0.16f}}, m.Vary(Wood * Color{0.85f, 0.8f, 0.8f}), 12);
    // Each disc of the cut end stands a little further out than the one around it, at 0.43 and
    // 0.437 against 0.42, or the bark would cover it.
    m.Tube({{0, 0, -0.43f, 0.13f}, {0, 0, -0.4f, 0.14f}}, LightWood, 12);
    m.Tube({{0, 0, -0.437f, 0.06f}, {0, 0, -0.4f, 0.07f}}, Wood, 8);
  }
}

void Planks(MeshBuilder& m) {
  for (int i = 0; i < 5; i++) {
    // Whole-number division makes the layers: i / 2 is 0, 0, 1, 1, 2. They are 0.14 apart for
    // planks 0.12 thick, and the fifth lies askew on top.
    auto plank =
        m.At({m.dice.Around(0.05f), float(i / 2) * 0.14f, i % 2 ? 0.14f : -0.14f}, i == 4 ? 38.f : 12.f);
    m.Box(Vec3(0), {0.95f, 0.12f, 0.24f}, m.Vary(LightWood, 1.4f));
  }
}

void Stones(MeshBuilder& m) {
  m.Ball({-0.14f, 0.22f, 0.05f}, {0.32f, 0.24f, 0.25f}, {DarkStone, Stone}, 0.16f);
  m.Ball({0.26f, 0.16f, -0.1f}, {0.22f, 0.18f, 0.2f}, {DarkStone, Stone}, 0.18f);
  m.Ball({0, 0.09f, -0.27f}, {0.13f, 0.1f, 0.12f}, Stone, 0.16f);
}

void Yarn(MeshBuilder& m, Color wool) {
  m.Ball({0, 0.38f, 0}, Vec3(0.34f), wool * Color{0.85f, 0.82f, 0.85f});
  for (int turn = 0; turn < 3; turn++) {
    auto winding = m.Tilted({0, 0.38f, 0}, {float(turn) * 60 + 10, float(turn) * 60, float(turn) * 35});
    for (int i = -2; i <= 2; i++) {
      // Keeps every ring on a sphere of radius 0.36, just outside the ball of 0.34: the middle
      // ring has radius 0.36, the outermost, at z = 0.18, only 0.31.
      const float z = float(i) * 0.09f, radius = std::sqrt(0.36f * 0.36f - z * z);
      std::vector<Vec4> line;
      // Fourteen steps of 0.449 make 6.286, a full turn, so the last point meets the first and the
      // ring closes.
      for (int k = 0; k <= 14; k++)
        line.push_back(
            {std::cos(float(k) * 0.449f) * radius, std::sin(float(k) * 0.449f) * radius, z, 0.035f});
      m.Tube(line, m.Vary(wool, 0.5f), 5);
    }
  }
  m.Tube({{0.2f, 0.06f, -0.1f, 0.03f}, {0.36f, 0.03f, -0.2f, 0.03f}, {0.46f, 0.05f, -0.1f, 0.03f}}, wool, 6);
}

void Fish(MeshBuilder& m) {
  m.Ball({-0.06f, 0.3f, 0}, {0.36f, 0.2f, 0.1f}, Shiny(Lerp(Water, Stone, 0.3f)));
  // The third point is drawn in to 0.44, which notches the fin.
  const Vec2 tail[] = {{0.24f, 0.3f}, {0.5f, 0.08f}, {0.44f, 0.3f}, {0.5f, 0.52f}};
  m.Plate(tail, 0.05f, DeepWater);
  m.Ball({-0.27f, 0.34f, -0.075f}, Vec3(0.035f), Ink);
  m.Blade({0, 0.27f, -0.1f}, {0.15f, -0.06f, -0.03f}, 0.1f, 0, DeepWater);
}

void Bolt(MeshBuilder& m, Color cloth) {
  auto roll = m.Tilted({0, 0.24f, 0}, {0, 24, 0});
  m.Tube({{-0.42f, 0, 0, 0.2f}, {0.42f, 0, 0, 0.2f}}, cloth, 16);
  m.Tube({{-0.5f, 0, 0, 0.06f}, {0.5f, 0, 0, 0.06f}}, LightWood, 8);
  // The loose end lies at height 0.02, since the origin is now the roll's middle at 0.24, and it
  // comes out from under the roll.
  m.Box({0, -0.22f, -0.24f}, {0.8f, 0.03f, 0.3f}, Lerp(cloth, White, 0.2f), 0.01f);
}

void Cotton(MeshBuilder& m) {
  m.Tube({{0, 0, 0, 0.03f}, {0.02f, 0.3f, 0, 0.035f}}, DarkWood);
  const Vec4 balls[] = {{-0.17f, 0.48f, -0.05f, 0.2f},
                        {0.17f, 0.48f, -0.05f, 0.2f},
                        {0, 0.68f, 0, 0.2f},
                        {0, 0.48f, 0.15f, 0.18f}};
  m.Puffs(balls, White, 0.06f);
  // All three angles have a negative sine, so the husks open towards the front.
  for (float a : {-2.6f, -1.57f, -0.5f})
    m.Blade({0, 0.27f, 0}, {std::cos(a) * 0.3f, 0.1f, std::sin(a) * 0.3f}, 0.15f, -0.4f, Wood);
}

void Cane(MeshBuilder& m) {
  for (float x : {-0.14f, 0.f, 0.14f}) {
    auto cane = m.Tilted({x, 0, x ? 0 : -0.08f}, {0, 0, -x * 60});
    // The pieces are 0.2 long but only 0.19 apart, so they overlap, and their thicker ends form
    // the knots.
    for (int i = 0; i < 4; i++)
      m.Tube({{0, float(i) * 0.19f, 0, 0.07f},
              {0, float(i) * 0.19f + 0.02f, 0, 0.062f},
              {0, float(i) * 0.19f + 0.18f, 0, 0.062f},
              {0, float(i) * 0.19f + 0.2f, 0, 0.07f}},
             m.Vary(Lerp(Leaf, Straw, 0.45f)), 8);
    m.Blade({0, 0.74f, 0}, {x + 0.12f, 0.26f, 0}, 0.1f, 0.3f, Leaf);
    m.Blade({0, 0.74f, 0}, {x - 0.14f, 0.24f, -0.05f}, 0.1f, 0.3f, Leaf);
  }
}

void Beans(MeshBuilder& m) {
  for (int i = 0; i < 2; i++) {
    auto pod = m.Tilted({i ? 0.14f : -0.14f, 0.08f, i ? 0.05f : -0.08f}, {0, 0, i ? -38.f : -10.f});
    m.Tube({{0, 0, 0, 0.01f},
            {-0.05f, 0.12f, 0, 0.08f},
            {-0.08f, 0.4f, 0, 0.09f},
            {-0.03f, 0.68f, 0, 0.07f},
            {0.02f, 0.8f, 0, 0.01f}},
           {Leaf, SunnyGrass});
    // The beans are set forward of the pod's middle, so they bulge out of its front.
    for (float y : {0.18f, 0.38f, 0.58f}) m.Ball({-0.07f, y, -0.05f}, Vec3(0.075f), SunnyGrass);
  }
}

void Berry(MeshBuilder& m) {
  m.Lathe({0, 0.05f, 0},
          {{0.02f, 0}, {0.15f, 0.1f}, {0.3f, 0.36f}, {0.31f, 0.52f}, {0.2f, 0.64f}, {0.05f, 0.66f}},
          Shiny(Coral), 16);
  for (int i = 0; i < 14; i++) {
    // Steps of 2.4 radians are close to the golden angle, so the seeds spread round the fruit
    // without lining up in columns.
    const float angle = float(i) * 2.4f, y = 0.2f + float(i) * 0.03f, r = 0.1f + y * 0.42f;
    m.Ball({std::cos(angle) * r, y, std::sin(angle) * r}, {0.018f, 0.026f, 0.018f}, Straw);
  }
  for (int i = 0; i < 6; i++)
    m.Blade({0, 0.71f, 0}, {std::cos(float(i) * 1.05f) * 0.26f, 0.02f, std::sin(float(i) * 1.05f) * 0.26f},
            0.14f, 0.25f, Leaf);
  m.Tube({{0, 0.7f, 0, 0.025f}, {0.03f, 0.85f, 0, 0.03f}}, Leaf);
}

void Potato(MeshBuilder& m) {
  m.Ball({-0.12f, 0.2f, 0.04f}, {0.31f, 0.21f, 0.22f}, {Wood, LightWood}, 0.08f);
  m.Ball({0.24f, 0.15f, -0.13f}, {0.21f, 0.16f, 0.17f}, {Wood, Lerp(LightWood, Straw, 0.3f)}, 0.08f);
}

void Cake(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.38f, 0}, {0.4f, 0.03f}, {0.4f, 0.3f}, {0.36f, 0.33f}}, Peach, 20);
  // The icing starts at 0.26, below the cake's upper edge, and is wider than the cake's 0.4, so it
  // hangs over the side.
  m.Lathe({0, 0.3f, 0}, {{0.41f, -0.04f}, {0.43f, 0}, {0.41f, 0.08f}, {0.34f, 0.1f}}, Blossom, 20);
  for (int i = 0; i < 6; i++)
    m.Ball({std::cos(float(i) * 1.047f) * 0.28f, 0.42f, std::sin(float(i) * 1.047f) * 0.28f}, Vec3(0.06f),
           White);
  m.Ball({0, 0.48f, 0}, Vec3(0.1f), Shiny(Coral));
}

// ModelLibrary asks for models by these names, and one that no list knows becomes a crate. A
// lambda fixes size or colours where several goods share a shape.
constexpr ModelEntry List[] = {
    {"wheat", Wheat},
    {"corn", CornCob},
    {"carrot", Carrot},
    {"pumpkin", [](MeshBuilder& m) { Gourd(m, 0.46f, Shiny(Orange)); }},
    {"soybean", Beans},
    {"sugarcane", Cane},
    {"cotton", Cotton},
    {"strawberry", Berry},
    {"tomato", [](MeshBuilder& m) { Gourd(m, 0.42f, Shiny(Coral)); }},
    {"potato", Potato},
    {"apple", [](MeshBuilder& m) { Apple(m, Coral); }},
    {"lemon", [](MeshBuilder& m) { Apple(m, Gold); }},
    {"egg", Eggs},
    {"milk", [](MeshBuilder& m) { Bottle(m, White, Teal); }},
    {"cream", [](MeshBuilder& m) { Bottle(m, Peach, Coral); }},
    {"juice", [](MeshBuilder& m) { Bottle(m, Orange, Leaf); }},
    {"honey", [](MeshBuilder& m) { Jar(m, Gold, Gold); }},
    {"jam", [](MeshBuilder& m) { Jar(m, Coral, Coral); }},
    {"bread", Loaf},
    {"cake", Cake},
    {"cheese", Cheese},
    {"flour", [](MeshBuilder& m) { Sack(m, Cream, Gold); }},
    {"feed", [](MeshBuilder& m) { Sack(m, LightWood, Coral); }},
    {"sugar", [](MeshBuilder& m) { Sack(m, White, Teal); }},
    {"wood", Logs},
    {"plank", Planks},
    {"stone", Stones},
    {"wool", [](MeshBuilder& m) { Yarn(m, Blossom); }},
    {"cloth", [](MeshBuilder& m) { Bolt(m, Teal); }},
    {"fish", Fish},
};

}  // namespace

ModelList Goods() { return List; }

}  // namespace game
