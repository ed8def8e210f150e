/*
 * Builds the shapes of farm crops as Sprout, Leafy or Ripe, and the bed of earth they grow from. A
 * table pairs crop names with builders, and related crops share one builder that gets its colours
 * and sizes from the entry. Apart from the vine, which has four fixed hills, the builders go
 * through Rows: it moves to a plant's place and lets a callback draw one plant round its own foot.
 * Heights are tied to the soil, as Foot and OnRidge have to fit the ridges that Clods makes. Where
 * m.full is false, fewer but larger parts stand in for many.
 */
#include "game/art/Catalogue.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Round.h"

namespace game {
namespace {

using namespace palette;

// The slab is this wide and its crumbly top 0.06 less. Rows spreads plants over 0.94 of it: with
// seven to a side the outermost is 0.359 from the middle, still inside the soil's 0.415.
constexpr float Bed = 0.89f;
// Clods puts a ridge's back at 0.125 to 0.17 and a furrow at 0.06 to 0.105. Foot + OnRidge is
// 0.149, about the middle of the ridge's range, so a change to those heights concerns both
// constants.
constexpr float Foot = 0.104f;     // of plants: some stand between ridges, so the others are in them a little
constexpr float OnRidge = 0.045f;  // from there to a ridge's back, where the smallest stand
// What grows on dark soil is fresh green at its tips, and bluer at its foot.
constexpr Color ShadyGreen = Lerp(Leaf, Pine, 0.5f), CropGreen = Leaf * Color{0.98f, 1.08f, 0.85f};

// Plants in rows, none quite like the next. `turn`: how far each may be turned to either side.
template <class Plant>
void Rows(MeshBuilder& m, int columns, int rows, Plant plant, float turn = 180) {
  // A plant gets the middle of its cell. With three rows v is -0.279, 0 and 0.279, which falls on
  // the three ridges of Clods at -0.277, 0 and 0.277; other counts, such as the cereals' seven,
  // also stand in furrows.
  for (int x = 0; x < columns; x++) {
    for (int z = 0; z < rows; z++) {
      const float u = ((float(x) + 0.5f) / float(columns) - 0.5f) * Bed * 0.94f,
                  v = ((float(z) + 0.5f) / float(rows) - 0.5f) * Bed * 0.94f;
      // The frame lasts as long as `place` does, so plant() draws round the origin and the next
      // cell starts afresh.
      auto place = m.Tilted({u + m.dice.Around(0.02f), Foot, v + m.dice.Around(0.02f)},
                            {m.dice.Around(6), m.dice.Around(turn), m.dice.Around(6)},
                            Vec3(m.dice.Between(0.9f, 1.1f)));
      plant();
    }
  }
}

// Lifts itself by OnRidge, so callers inside Rows give only a size. With three leaves instead of
// four, each is 1.2 times as long and also wider, to cover about the same ground.
void Seedling(MeshBuilder& m, float size) {
  const Paint green(ShadyGreen, m.Vary(CropGreen), Surface::Leaf);
  const int leaves = m.full ? 4 : 3;
  auto raised = m.At({0, OnRidge, 0});
  for (int i = 0; i < leaves; i++)
    m.Blade(Vec3(0), Round(6.28f * float(i) / float(leaves), size * 0.6f, size) * (m.full ? 1 : 1.2f),
            size * (m.full ? 0.45f : 0.6f), 0.25f, green);
}

// With a leaf at its foot. Its top is hidden in the ear, so it may end in a point.
void PlainStalk(MeshBuilder& m, float height, const Paint& paint) {
  const Vec3 foot(0, -0.03f, 0), half(0.02f, 0, 0);
  Solid strip;
  // The tip is at 1.1 of the height: for a ripe wheat stalk of 0.36 that is 0.396, well above the
  // ear's foot at 0.34.
  strip.Triangle(foot - half, foot + half, {0, height * 1.1f, 0});
  strip.Triangle(foot - half, foot + half, {0.14f, height * 0.55f, 0});
  m.Add(strip, paint, true);
}

void Cereal(MeshBuilder& m, Growth growth, float height, Color ripe) {
  m.sway = 1.1f;  // long stalks bend further than a bush
  const bool gold = growth == Growth::Ripe;
  if (growth == Growth::Sprout) return Rows(m, 6, 3, [&] { Seedling(m, 0.09f); });
  Rows(m, 7, 7, [&] {
    // `height` sets the stalk and the ear, which comes on top. Wheat with 0.5 has a stalk of 0.36
    // when gold and 0.275 when green.
    const float top = height * (gold ? 0.72f : 0.55f);
    const Color straw = gold ? m.Vary(Lerp(ripe, Straw, 0.5f)) : m.Vary(Leaf);
    const Paint stalk(Lerp(straw, Lerp(Soil, Orange, 0.3f), gold ? 0.75f : 0.5f), straw,
                      Surface::Leaf);  // in the others' shade at its foot
    if (m.full) {
      m.Tube({{0, -0.03f, 0, 0.013f}, {0, top, 0, 0.011f}}, stalk, 3);
      m.Blade({0, top * 0.25f, 0}, {0.09f, top * 0.4f, 0}, 0.025f, 0.5f, {straw, Surface::Leaf});
    } else {
      PlainStalk(m, top, stalk);
    }
    // The ear starts 0.02 below the stalk's end, so no gap shows between them. All three ways to
    // draw it below rely on this frame, which also stretches them: the green ear of 0.1 becomes
    // 0.135 high.
    auto ear = m.Tilted({0, top - 0.02f, 0}, Vec3(0), {1.9f, 1.35f, 1.9f});
    const Color lime = m.Vary(Lerp(Leaf, Grain, 0.35f));
    if (gold) return GrainEar(m, height * 0.32f, m.Vary(ripe, 1.2f));
    if (!m.full) return PlainBead(m, {0, 0.05f, 0}, {0.026f, 0.062f}, {lime, Surface::Leaf});
    m.Lathe(Vec3(0), {{0.006f, 0}, {0.02f, 0.03f}, {0.017f, 0.07f}, {0, 0.1f}}, {lime, Surface::Leaf}, 5);
  });
}

// Tall stalks with long hanging leaves, and small cobs between them.
void Maize(MeshBuilder& m, Growth growth) {
  m.sway = 0.8f;
  if (growth == Growth::Sprout) return Rows(m, 3, 3, [&] { Seedling(m, 0.19f); });
  const bool ripe = growth == Growth::Ripe;
  const float height = ripe ? 0.8f : 0.55f;
  Rows(m, 3, 3, [&] {
    // Its leaves fade as the cobs get their colour.
    const Color tips = m.Vary(Lerp(ShadyGreen, CropGreen, 0.8f));
    const Paint green(Lerp(ShadyGreen, CropGreen, 0.2f), ripe ? Lerp(tips, Grain, 0.35f) : tips,
                      Surface::Leaf);
    m.Tube({{0, -0.03f, 0, 0.026f}, {0, height * 0.95f, 0, 0.02f}}, green, m.full ? 5 : 3);
    const int leaves = m.full ? 8 : 6;
    for (int i = 0; i < leaves; i++) {
      // A step of 2.6 radians is about 149 degrees, so a leaf hangs nearly opposite the one before
      // it. Eight leaves start between 0.1 and 0.67 of the height.
      const float y = height * (0.1f + 0.65f * float(i) / float(leaves)), angle = float(i) * 2.6f;
      m.Blade({0, y, 0}, Round(angle, 0.27f, 0.23f), m.full ? 0.085f : 0.09f, 0.8f, green);
    }
    if (!ripe) return;
    for (float angle : {0.4f, 3.3f}) {
      // The angle also picks the height: 0.4 gives a cob at half of 0.8, 3.3 one at 0.56. The turn
      // by -angle points the lean of -22 degrees away from the stalk on either side.
      auto cob =
          m.Tilted(Round(angle, 0.06f, height * (angle < 1 ? 0.5f : 0.7f)), {0, glm::degrees(-angle), -22});
      const Paint grains(m.Vary(Lerp(Grain, Gold, 0.3f), 0.6f), Surface::Leaf);
      if (!m.full) {
        PlainBead(m, {0, 0.11f, 0}, {0.075f, 0.15f}, grains, 4);
        continue;
      }
      m.Lathe(Vec3(0), {{0.035f, 0}, {0.075f, 0.05f}, {0.068f, 0.17f}, {0, 0.27f}}, grains, 7);
    }
    // The tassel springs from 0.88 of the height, inside the stalk, which goes on to 0.95.
    for (float angle : {0.f, 2.1f, 4.2f})
      m.Blade({0, height * 0.88f, 0}, Round(angle, 0.05f, 0.12f), m.full ? 0.02f : 0.04f, 0.1f,
              {Lerp(Straw, Cream, 0.4f), Surface::Leaf});
  });
}

// Leaves with blunt ends that spread like the fingers of a hand.
void Tuft(MeshBuilder& m, Vec3 root, float size, int leaves, const Paint& green) {
  Solid tuft;
  for (int i = 0; i < leaves; i++) {
    const float angle = 6.2832f * float(i) / float(leaves);
    // Odd leaves spread wide and low, even ones stand steep. An even number of leaves keeps this
    // alternation unbroken round the circle; `half` points a quarter turn aside and gives the leaf
    // its width.
    const Vec3 reach = i % 2 ? Round(angle, 0.85f, 0.75f) : Round(angle, 0.4f, 1.15f),
               half = Round(angle + 1.5708f, m.full ? 0.17f : 0.2f, 0);
    // Leaf coordinates: `along` goes from 0 at the root to 1 at the tip, `across` from -1 to 1
    // between the edges.
    const auto at = [&](float along, float across) { return root + (reach * along + half * across) * size; };
    if (m.full) {
      // The two halves share the line from root to tip and run round in the same direction, as the
      // single quad below does, so that they face the same way.
      tuft.Quad(root, at(0.5f, -0.85f), at(0.8f, -0.8f), at(1, 0));
      tuft.Quad(root, at(1, 0), at(0.8f, 0.8f), at(0.5f, 0.85f));
    } else {
      tuft.Quad(at(0.68f, -1), at(1, 0), at(0.68f, 1), root);
    }
  }
  m.Add(tuft, green, true);
}

// Tufts over a root. When it is ripe it has pushed itself out of the earth, and wears them as a small crown:
// what is dug up is told from afar by its own colour.
void Root(MeshBuilder& m, Growth growth, Color root) {
  Rows(m, 4, 3, [&] {
    // The leaves are largest in the middle stage and shrink to a crown once the root shows.
    const float size = growth == Growth::Sprout ? 0.11f : growth == Growth::Leafy ? 0.19f : 0.1f;
    const Paint green(ShadyGreen, m.Vary(CropGreen), Surface::Leaf);
    // The ripe root's top is at -0.02 + 0.23 = 0.21, so a crown at 0.2 grows out of it without a
    // gap.
    Tuft(m, {0, growth == Growth::Ripe ? 0.2f : OnRidge, 0}, size, growth == Growth::Sprout ? 4 : 6, green);
    if (growth == Growth::Ripe)
      m.Lathe({0, -0.02f, 0}, {{0.05f, 0}, {0.095f, 0.1f}, {0.1f, 0.17f}, {0.03f, 0.23f}},
              {m.Vary(root), Surface::Glossy}, m.full ? 10 : 5);
  });
}

void Vine(MeshBuilder& m, Growth growth, Color fruit) {
  struct Hill {
    // `fruit` is the size handed to Gourd before chance alters it: 0.22 becomes 0.205 to 0.235.
    // Unequal hills keep the bed from looking stamped.
    float x, z, fruit;
  };
  constexpr Hill kHills[] = {
      {-0.19f, -0.18f, 0.22f}, {0.23f, -0.21f, 0.13f}, {-0.22f, 0.22f, 0.14f}, {0.19f, 0.18f, 0.2f}};
  for (const Hill& hill : kHills) {
    const float size = (growth == Growth::Sprout  ? 0.065f
                        : growth == Growth::Leafy ? 0.12f
                                                  : 0.105f) *
                       m.dice.Between(0.9f, 1.1f);
    const int leaves = growth == Growth::Sprout ? 2 : m.full ? 6 : 3;
    // The hills lie on the flanks of the ridges: a z of 0.18 is between the furrow at 0.138 and
    // the back at 0.277. Hence a sprout is raised by only half of OnRidge.
    const float foot = growth == Growth::Sprout ? Foot + OnRidge / 2 : Foot;
    auto place =
        m.At({hill.x + m.dice.Around(0.02f), foot, hill.z + m.dice.Around(0.02f)}, m.dice.Between(0, 360));
    for (int i = 0; i < leaves; i++) {
      // Round leaves like little umbrellas.
      const float angle = 6.28f * float(i) / float(leaves),
                  out = growth == Growth::Ripe ? 0.2f : size * 0.95f;
      // Young leaves keep within their own width of the middle and cover it; round a ripe fruit
      // they move out to 0.2 to leave it in view.
      const Vec3 top = Round(angle, out, 0.03f + m.dice.Between(0.01f, 0.05f));
      auto leaf = m.Tilted(top, {m.dice.Around(16), 0, m.dice.Around(16)});
      m.Lathe(Vec3(0), {{size, 0}, {size * 0.6f, 0.018f}, {0, 0.022f}},
              {ShadyGreen, m.Vary(CropGreen), Surface::Leaf}, m.full ? 7 : 5);
    }
    if (growth == Growth::Leafy) m.Ball({0.02f, 0.08f, 0}, Vec3(0.03f), {Gold, Surface::Leaf});
    if (growth == Growth::Ripe)
      Gourd(m, hill.fruit * m.dice.Between(0.93f, 1.07f),
            {fruit * Color{0.97f, 0.92f, 0.85f}, m.Vary(fruit, 0.6f)});
  }
}

// Low or high bushes with many small fruits.
struct Shrub {
  // The size of the grid that Rows gets; the larger number also limits how wide a bush may be.
  int columns, rows;
  // `height` is that of the ripe bush, of which a leafy one has 0.75. `berry` is enlarged by 1.25
  // or, where fewer are drawn, by 1.45.
  float height, berry;
  int berries;
};

void Shrubs(MeshBuilder& m, Growth growth, const Shrub& kind, Color fruit) {
  Rows(m, kind.columns, kind.rows, [&] {
    if (growth == Growth::Sprout) return Seedling(m, 0.08f);
    // Half a cell is the limit for `wide`: 0.4 / 3 = 0.133 where plants stand 0.279 apart, and 0.1
    // for four columns at 0.209. Otherwise neighbours would grow into one hedge.
    const float height = kind.height * (growth == Growth::Ripe ? 1 : 0.75f),
                wide = 0.4f / float(std::max(kind.columns, kind.rows));
    // Low bushes hide their stem. Pepper, at 0.36, gets one when ripe but not at 0.27 when leafy.
    if (height > 0.3f)
      m.Tube({{0, -0.02f, 0, 0.016f}, {0, height * 0.9f, 0, 0.012f}}, {Wood, Surface::Leaf}, 5);
    const int leaves = m.full ? 12 : 5;
    for (int i = 0; i < leaves; i++) {
      // Leaves climb in a spiral as t grows, and the higher they start, the shorter their reach
      // and the steeper their rise.
      const float t = float(i) / float(leaves);
      m.Blade({0, height * 0.6f * t, 0},
              Round(float(i) * 2.4f, wide * ((m.full ? 1.1f : 1.5f) - 0.5f * t), height * (0.25f + 0.2f * t)),
              wide * (m.full ? 0.75f : 1.2f), 0.35f,
              {m.Vary(Leaf * Color{0.9f, 0.95f, 0.9f}), m.Vary(Lerp(Leaf, SunnyGrass, 0.4f)), Surface::Leaf});
    }
    if (growth != Growth::Ripe) return;
    // Halving rounds up: 5 berries become 3, 7 become 4 and 14 become 7.
    const int berries = m.full ? kind.berries : (kind.berries + 1) / 2;
    for (int i = 0; i < berries; i++) {
      const float t = (float(i) + 0.6f) / float(berries);
      // The added 1 turns the berries away from the leaves, which use the same step of 2.4. Seven
      // berries go from 1.01 of `wide` near the foot to 0.63 near the top. Gloss hangs on the
      // colour: a fruit with blue above 0.8 is drawn Plain.
      m.Ball(Round(float(i) * 2.4f + 1, wide * (1.05f - 0.45f * t), height * (0.2f + 0.72f * t)),
             Vec3(kind.berry * (m.full ? 1.25f : 1.45f)),
             {m.Vary(fruit, 0.5f), fruit.b > 0.8f ? Surface::Plain : Surface::Glossy});
    }
  });
}

void Canes(MeshBuilder& m, Growth growth, Color cane) {
  if (growth == Growth::Sprout) return Rows(m, 5, 3, [&] { Seedling(m, 0.14f); });
  const bool ripe = growth == Growth::Ripe;
  const int lines = m.full ? 4 : 3;
  Rows(m, lines, lines, [&] {
    const float height = ripe ? 0.78f : 0.45f;
    const int joints = m.full ? 4 : 1;
    const Color color = ripe ? m.Vary(cane) : m.Vary(Leaf);
    for (int i = 0; i < joints; i++) {
      const float low = height * 0.75f * float(i) / float(joints),
                  high = height * 0.75f * float(i + 1) / float(joints);
      // A joint begins 0.01 below the end of the last and is 0.028 thick there against 0.023 at
      // its top, which makes the knot. Four joints of a ripe cane are 0.78 * 0.75 / 4 = 0.146 long
      // each.
      m.Tube({{0, low - 0.01f, 0, 0.028f}, {0, low + 0.012f, 0, 0.022f}, {0, high, 0, 0.023f}},
             {color, Surface::Leaf}, 6);
    }
    // Ripe canes keep a green crown, broad enough to be seen from above, and flower over it.
    if (ripe)
      PlainBead(m, {0, height * 1.02f, 0}, {0.075f, 0.17f},
                {m.Vary(Lerp(cane, Blossom, 0.6f)), Surface::Leaf}, m.full ? 7 : 4);
    const float reach = ripe ? 0.21f : 0.13f, width = ripe ? 0.075f : 0.04f;
    for (int i = 0; i < (m.full ? 6 : 4); i++)
      m.Blade({0, height * (0.55f + 0.07f * float(i % 3)), 0}, Round(float(i) * 2.1f, reach, 0.24f), width,
              0.55f, {Leaf, m.Vary(SunnyGrass), Surface::Leaf});
  });
}

void Sunflowers(MeshBuilder& m, Growth growth) {
  if (growth == Growth::Sprout) return Rows(m, 4, 3, [&] { Seedling(m, 0.09f); });
  // kTurn limits what Rows may turn a plant to 30 degrees either way; its usual 180 would scatter
  // the heads.
  constexpr float kPetal = 0.15f, kTurn = 30;  // all look the same way
  const auto plant = [&] {
    const float top = growth == Growth::Ripe ? 0.62f : 0.43f;
    const Color green = m.Vary(Leaf);
    m.Tube({{0, -0.02f, 0, 0.012f}, {0, top, 0, 0.01f}}, {green, Surface::Leaf}, 4);
    for (int i = 0; i < (m.full ? 4 : 2); i++)
      m.Blade({0, top * (0.2f + 0.13f * float(i)), 0}, Round(float(i) * 2.4f, 0.1f, 0.05f), 0.09f, 0.3f,
              {green, Surface::Leaf});
    if (growth != Growth::Ripe) return m.Ball({0, top, 0}, Vec3(0.025f), {SunnyGrass, Surface::Leaf});
    // Leans the flower's face towards -z; petals and disc are then laid out flat in this frame.
    auto head = m.Tilted({0, top, 0}, {-35, 0, 0});
    const int petals = m.full ? 10 : 5;
    for (int i = 0; i < petals; i++)
      m.Blade(Vec3(0), Round(6.283f * float(i) / float(petals), kPetal, 0.02f), kPetal * 0.7f, 0,
              {m.Vary(Gold, 0.5f), Surface::Leaf});
    m.Ball({0, 0.01f, 0}, {kPetal / 2, kPetal / 4, kPetal / 2}, {DarkWood, Surface::Leaf});
  };
  Rows(m, 3, 3, plant, kTurn);
}

// The lambdas capture nothing, so they can become plain function pointers in a constexpr table.
// Builders that need no extra values, such as Maize, stand in it directly.
constexpr CropEntry kCropModels[] = {
    {"wheat", [](MeshBuilder& m, Growth g) { Cereal(m, g, 0.5f, Lerp(Grain, Gold, 0.25f)); }},
    {"corn", Maize},
    {"carrot", [](MeshBuilder& m, Growth g) { Root(m, g, Orange); }},
    {"potato", [](MeshBuilder& m, Growth g) { Root(m, g, Lerp(LightWood, Straw, 0.6f)); }},
    {"pumpkin", [](MeshBuilder& m, Growth g) { Vine(m, g, Orange); }},
    {"strawberry",
     [](MeshBuilder& m, Growth g) {
       // In the order of Shrub: columns, rows, height, berry, berries. At 0.17 this one stays
       // below the 0.3 from which a stem is drawn.
       Shrubs(m, g, {4, 3, 0.17f, 0.036f, 5}, Coral);
     }},
    {"tomato",
     [](MeshBuilder& m, Growth g) {
       Shrubs(m, g, {3, 3, 0.46f, 0.046f, 7}, Coral);
     }},
    {"pepper",
     [](MeshBuilder& m, Growth g) {
       Shrubs(m, g, {3, 3, 0.36f, 0.04f, 7}, Lerp(BarnRed, Coral, 0.7f));
     }},
    {"cotton",
     [](MeshBuilder& m, Growth g) {
       Shrubs(m, g, {3, 3, 0.4f, 0.05f, 7}, White);
     }},
    {"cocoa",
     [](MeshBuilder& m, Growth g) {
       Shrubs(m, g, {3, 3, 0.55f, 0.042f, 6}, Lerp(Coral, Chocolate, 0.6f));
     }},
    {"grape",
     [](MeshBuilder& m, Growth g) {
       Shrubs(m, g, {3, 3, 0.5f, 0.034f, 14}, Plum);
     }},
    {"sugarcane", [](MeshBuilder& m, Growth g) { Canes(m, g, Lerp(Plum, Coral, 0.35f)); }},
    {"sunflower", Sunflowers},
};

// A slab of earth with round corners, whose upper edge is worn and catches the light.
void Slab(MeshBuilder& m, float height, const Paint& earth) {
  constexpr float kCorner = 0.07f, kWorn = 0.025f;
  const int steps = m.full ? 4 : 2;  // round each corner
  auto ring = [&](float inset, float y) {
    std::vector<Vec3> points;
    for (int corner = 0; corner < 4; corner++) {
      const float quarter = 1.5708f * float(corner);
      // The centre of the corner's arc, on the diagonal: 0.445 - 0.07 = 0.375 along both axes,
      // hence the factor of root two.
      const Vec3 middle = Round(quarter + 0.7854f, (Bed / 2 - kCorner) * 1.4142f, y);
      for (int i = 0; i <= steps; i++)
        points.push_back(middle + Round(quarter + 1.5708f * float(i) / float(steps), kCorner - inset, 0));
    }
    return points;
  };
  // The rings must have equally many points to be joined: 20 with four steps, 12 with two. The
  // lowest is sunk 0.03 into the ground, and the last inset, 0.025, has to stay below kCorner.
  const std::vector<Vec3> rings[] = {ring(0, -0.03f), ring(0, height - kWorn), ring(kWorn, height)};
  Solid slab;
  slab.Loft(rings);
  m.Add(slab, earth);
}

constexpr float kPlotHeight = 0.07f;  // low enough for the sun to reach the grass between two beds

// Crumbly earth in three ridges: smooth ones would be planks from afar. All beds have the same clods, and so
// what is sown can lie `over` them.
void Clods(MeshBuilder& m, const Paint& earth, float over) {
  constexpr int kAlong = 8, kAcross = 6;
  constexpr float kTop = Bed - 0.06f;
  // A fixed seed, apart from m.dice, is what makes the clods alike. The draws below must not
  // depend on `earth` or `over`, or the sown layer would cut through the bed.
  Dice dice("clods");
  std::array<std::array<Vec3, kAcross + 1>, kAlong + 1> clods;
  for (int x = 0; x <= kAlong; x++) {
    for (int z = 0; z <= kAcross; z++) {
      const bool isEdge = x % kAlong == 0 || z % kAcross == 0, isRidge = z % 2;
      // The rim isn't shifted aside, so it stays straight, and at 0.065 it lies just under the
      // slab's top of 0.07. An odd z is a ridge: 1, 3 and 5 of the six strips.
      const float high = dice.Between(0, 0.045f), aside = isEdge ? 0 : 0.025f;
      clods[size_t(x)][size_t(z)] = {
          (float(x) / kAlong - 0.5f) * kTop + dice.Around(aside),
          over + (isEdge ? kPlotHeight - 0.005f : (isRidge ? 0.125f : 0.06f) + high),
          (float(z) / kAcross - 0.5f) * kTop + dice.Around(aside)};
    }
  }
  // The 96 triangles are dealt out at random to three solids of slightly different colour, so the
  // soil looks mottled with only three calls to Add.
  std::array<Solid, 3> shades;
  for (size_t x = 0; x < kAlong; x++) {
    for (size_t z = 0; z < kAcross; z++) {
      // Corners in the order a, b, c, d make both triangles face upwards.
      const Vec3 a = clods[x][z], b = clods[x][z + 1], c = clods[x + 1][z + 1], d = clods[x + 1][z];
      shades[size_t(dice.Below(3))].Triangle(a, b, c);
      shades[size_t(dice.Below(3))].Triangle(a, c, d);
    }
  }
  for (const Solid& shade : shades) m.Add(shade, {earth.color, m.Vary(earth.top, 1.5f)});
}

void Plot(MeshBuilder& m) {
  Slab(m, kPlotHeight, Color::Hex(0x553626));
  Clods(m, {Color::Hex(0x4C2F22), Color::Hex(0x94603C)}, 0);
}

}  // namespace

// The span refers to the table, which lasts as long as the program.
std::span<const CropEntry> Crops() { return kCropModels; }

void SownEarth(MeshBuilder& m) {
  // Only a darker skin, 0.01 over the clods of Plot; it has no slab of its own and needs that bed
  // beneath it.
  Clods(m, {Color::Hex(0x36211B), Color::Hex(0x5C3A2C)}, 0.01f);
  // Large enough to be seen from afar.
  Rows(m, 5, 3, [&] {
    // The seed lies 0.07 off its place, and as Rows turns that place at random, the seeds scatter
    // to all sides of it.
    auto seed = m.At({0.07f, OnRidge + 0.015f, 0});
    PlainBead(m, Vec3(0), {0.036f, 0.024f}, m.Vary(Straw));
  });
}

ModelList Fields() {
  static constexpr ModelEntry Plots[] = {{"farmland", Plot}};
  return Plots;
}

}  // namespace game
