/*
 * Builds the models of trees, bushes, rocks, flowers and grasses from balls, tubes, blades and a
 * few hand-made solids. The table at the end gives each builder a name and is what the rest of the
 * game gets. All builders work on the mesh builder they are handed: its dice vary size, lean and
 * colour, and its full flag chooses between the near model and a plainer one for afar. A snow
 * blanket has to be laid before the shapes it covers and ended after them, and a placement holds
 * while its variable lives.
 */
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Round.h"

namespace game {
namespace {

// Seven balls, wide below and narrow above, as no other tree has them. The large one inside keeps the dents
// between the others shallow.
std::array<Vec4, 7> Crown(MeshBuilder& m, float height) {
  std::array<Vec4, 7> balls;
  const float turn = m.dice.Between(0, 6.28f);
  // Five balls in a ring, a fifth of a turn apart. Their centres are 0.29 from the axis and their
  // radii at least 0.31, so they overlap in the middle and leave no hole.
  for (int i = 0; i < 5; i++) {
    const float angle = turn + 6.283f * float(i) / 5 + m.dice.Around(0.25f);
    balls[i] = {std::cos(angle) * 0.29f, height - 0.74f + m.dice.Around(0.07f), std::sin(angle) * 0.29f,
                m.dice.Between(0.31f, 0.4f)};
  }
  balls[5] = {m.dice.Around(0.04f), height - 0.57f, m.dice.Around(0.04f), 0.44f};
  // The top ball ends at height - 0.31 + 0.33, so the tree is about as high as asked.
  balls[6] = {m.dice.Around(0.09f), height - 0.31f, m.dice.Around(0.09f), 0.33f};
  return balls;
}

void Trunk(MeshBuilder& m, float height) {
  // The callers pass the tree's height less 0.6, which ends the trunk just below the middle of the
  // crown's large ball, at height - 0.57, where nobody sees its end. The foot starts a little
  // under the ground.
  const float lean = m.dice.Around(0.05f);
  m.Tube(
      {{0, -0.02f, 0, 0.13f},
       {0, 0.1f, 0, 0.095f},
       {lean, height * 0.6f, 0, 0.075f},
       {lean * 1.5f, height, 0, 0.06f}},
      {m.Vary(Lerp(palette::DarkWood, palette::Wood, 0.3f)), Lerp(palette::DarkWood, palette::Wood, 0.45f)},
      m.full ? 9 : 5);
}

void Tree(MeshBuilder& m, Color leaves) {
  const float height = m.dice.Between(1.75f, 2.f);
  Trunk(m, height - 0.6f);
  Foliage(m, Crown(m, height), m.Vary(leaves), 210);
}

void FruitTree(MeshBuilder& m, Color leaves, Color fruit) {
  const float height = m.dice.Between(1.6f, 1.8f);
  Trunk(m, height - 0.6f);
  // Kept, because leaves and fruit need the same balls: a second call would throw the dice again
  // and hang the fruit on another crown.
  const std::array<Vec4, 7> crown = Crown(m, height);
  Foliage(m, crown, m.Vary(leaves), 150);
  Hang(m, crown, 18, 0.064f, {m.Vary(fruit), Surface::Glossy});
}

// One of a pine's skirts, whose hem waves softly. From afar a cone does, smooth all round.
void Skirt(MeshBuilder& m, float foot, float radius, float rise, bool isTop, const Paint& needles) {
  const int sides = m.full ? 24 : 14;
  // One throw for the whole skirt, so that the waves of all its rings lie above each other.
  const float wave = m.dice.Between(0, 6.28f);
  const auto ring = [&](float out, float up) {
    std::vector<Vec3> points;
    for (int i = 0; i < sides; i++) {
      // The wave has 3 and 5 whole periods in a turn, so it closes where the ring does. The swing
      // stays within 2 either way, which moves the hem by at most 5% of its radius and 0.024 in
      // height.
      const float angle = 6.2832f * float(i) / float(sides),
                  swing = std::sin(3 * angle + wave) + std::sin(5 * angle - wave);
      points.push_back(Round(angle, radius * out * (1 + 0.025f * swing), foot + rise * up - 0.012f * swing));
    }
    return points;
  };
  // A straight cone would be 0.6 wide at 0.4 of its rise; the ring of 0.66 there makes the skirt
  // bulge a little, and the one at 0.985 rounds the hem. From afar only the top skirt, which no
  // other hides, keeps its bulge.
  std::vector<std::vector<Vec3>> rings{ring(1, 0)};
  if (m.full) rings.push_back(ring(0.985f, 0.035f));
  if (m.full || isTop) rings.push_back(ring(0.66f, 0.4f));
  const Vec3 tip(0, foot + rise, 0);
  Solid cone;
  cone.round = true;
  for (size_t r = 0; r < rings.size(); r++) {
    for (int i = 0; i < sides; i++) {
      const int next = (i + 1) % sides;
      // Quads join each ring to the next, and the last ring closes to the tip, so any number of
      // rings from one up works.
      if (r + 1 < rings.size())
        cone.Quad(rings[r][i], rings[r][next], rings[r + 1][next], rings[r + 1][i]);
      else
        cone.Triangle(rings[r][i], rings[r][next], tip);
    }
  }
  m.Add(cone, needles);
  if (!m.full) return;  // nobody looks under a pine from afar
  Solid below;
  const Vec3 middle(0, foot + 0.1f, 0);
  // The corners run the other way round than in the cone, so that these faces look down. Their
  // middle is 0.1 above the foot, which makes the underside hollow.
  for (int i = 0; i < sides; i++) below.Triangle(rings[0][(i + 1) % sides], rings[0][i], middle);
  below.wound = true;
  m.Add(below, needles.color * Color{0.6f, 0.65f, 0.75f});
}

void PineTree(MeshBuilder& m) {
  // Has a name so that it lasts to the end of the function and scales the whole tree.
  auto grown = m.At(Vec3(0), 0, m.dice.Between(0.92f, 1.08f));
  m.Tube({{0, 0, 0, 0.11f}, {0, 0.5f, 0, 0.08f}}, palette::DarkWood, m.full ? 8 : 5);
  const Color green = m.Vary(palette::Pine * Color{1, 1.1f, 1.1f});
  const Color light = Lerp(green, palette::Leaf, 0.12f);
  // Snow lies on the tip.
  m.LayBlanket([](Vec3 place) { return std::clamp(0.5f + 1.1f * (place.y - 1.85f), 0.f, 1.f); });
  // Each hem reaches a little over the skirt below, and shades it.
  for (int skirt = 0; skirt < 4; skirt++) {
    // From the lowest skirt to the top one, the foot goes from 0.2 to 1.58, the radius from 0.64
    // to 0.33 and the rise from 1.35 to 0.72. So the lowest ends at 1.55, well inside those above,
    // and the tip is at 2.3, where the snow value laid above comes to about 1.
    const float up = float(skirt) / 3;
    const bool isTop = skirt == 3;
    Skirt(m, 0.2f + 1.38f * up, 0.64f - 0.31f * up, 1.35f - 0.63f * up, isTop,
          {green, isTop ? light : green * Color{0.4f, 0.58f, 0.75f}});
  }
  m.EndBlanket();
}

void Bush(MeshBuilder& m, Color leaves, std::optional<Color> dots, float size = 0.036f) {
  std::vector<Vec4> balls;
  const int count = 3 + m.dice.Below(2);
  const float turn = m.dice.Between(0, 6.28f);
  for (int i = 0; i < count; i++) {
    const float radius = m.dice.Between(0.13f, 0.2f), angle = turn + 6.283f * float(i) / float(count);
    // The centre lies at 0.7 of the radius, so each ball dips into the ground: one of 0.2 reaches
    // 0.06 below it, and no gap shows under the bush.
    balls.push_back({std::cos(angle) * 0.15f, radius * 0.7f, std::sin(angle) * 0.15f, radius});
  }
  balls.push_back({0, 0.19f, 0, 0.24f});  // keeps the dents between the others shallow
  Foliage(m, balls, m.Vary(leaves), 45);
  if (dots) Hang(m, balls, 18, size, {*dots, Surface::Leaf});
}

void Rock(MeshBuilder& m, float least, float most) {
  // All other measures are shares of this size, so wild, sea and planted rocks keep the same build
  // whatever their range.
  const float size = m.dice.Between(least, most);
  const Color stone = m.Vary(Lerp(palette::Stone, palette::DarkStone, m.dice.Between(0, 0.5f)));
  m.Ball({0, size * 0.4f, 0}, {size * m.dice.Between(1, 1.4f), size * 0.75f, size},
         {stone * Color{0.93f, 0.92f, 0.96f}, stone}, 0.15f);
  if (m.dice.Chance(0.5f))
    m.Ball({size * 1.25f, size * 0.2f, -size * 0.5f}, Vec3(size * 0.45f), m.Vary(stone), 0.16f);
}

// Its origin lies on the water.
void SeaRock(MeshBuilder& m) {
  Rock(m, 0.24f, 0.3f);
  // Comes after the rock, so that only the foam is stretched. The widest rock has 0.3 * 1.4 = 0.42
  // to the side, and the foam 0.33 * 1.3 = 0.43.
  auto wide = m.Tilted(Vec3(0), Vec3(0), {1.3f, 1, 1});
  FoamRing(m, 0.33f);
}

void Pebble(MeshBuilder& m, Vec3 foot, float size) {
  const Color stone = m.Vary(Lerp(palette::Stone, palette::White, 0.45f));
  m.Ball(foot + Vec3(0, size * 0.35f, 0), {size * 1.25f, size * 0.85f, size},
         {stone * Color{0.85f, 0.84f, 0.9f}, stone}, 0.15f);
}

// One or two.
void Pebbles(MeshBuilder& m) {
  Pebble(m, Vec3(0), m.dice.Between(0.05f, 0.07f));
  // The second is smaller than the first can be, which is at least 0.05.
  if (m.dice.Chance(0.5f)) Pebble(m, Round(m.dice.Between(0, 6.28f), 0.14f, 0), 0.045f);
}

// Above the 0 to 1 that the blankets with a slope are clamped to.
constexpr float kBuried = 2;  // a blanket of snow that hides all below it

void Flowers(MeshBuilder& m, Color petals) {
  m.LayBlanket([](Vec3) { return kBuried; });
  const int count = 4 + m.dice.Below(3);
  // Each flower stands 2.4 radians on from the last, about the golden angle, and a step further
  // out. So no two line up, however many there are; the sixth is 0.335 from the middle. Other
  // plants here use the same turn.
  const float turn = m.dice.Between(0, 6.28f);
  for (int i = 0; i < count; i++)
    Flower(m, Round(turn + 2.4f * float(i), 0.06f + 0.055f * float(i), 0), m.dice.Between(0.14f, 0.24f),
           m.Vary(petals, 0.5f));
  m.EndBlanket();
}

// Three tufts a step apart: a lawn needs many, and one model for each would hold up the picture.
void GrassTufts(MeshBuilder& m) {
  const Color dark = Lerp(palette::Leaf, palette::Pine, 0.15f);
  const int blades = m.full ? 5 : 3;
  for (int tuft = 0; tuft < 3; tuft++) {
    // Deep snow is calm: one of them shows, as blue as the ground.
    m.LayBlanket([tuft](Vec3) { return tuft == 1 ? 0.57f : kBuried; });
    // The first tuft stands in the middle at full size, the others about a third of a turn apart
    // round it and smaller.
    auto place =
        m.At(Round(2.1f * float(tuft) + m.dice.Around(0.6f), tuft ? m.dice.Between(0.2f, 0.3f) : 0, 0),
             m.dice.Between(0, 360), tuft ? m.dice.Between(0.6f, 0.9f) : 1);
    const Paint green(dark, m.Vary(Lerp(palette::Leaf, palette::SunnyGrass, tuft == 1 ? 0.3f : 0.9f)),
                      Surface::Leaf);
    const OwnDice own(m.dice);
    Solid plain;
    for (int i = 0; i < blades; i++) {
      // The tallest in the middle.
      const float angle = 2.4f * float(i) + m.dice.Around(0.4f), out = float(i) / float(blades);
      // The blade leans out more and gets lower with its number: the first is 0.16 to 0.2 high,
      // the fifth, with out at 0.8, about 0.1 to 0.14. Half points a quarter turn aside and gives
      // the plain triangle its width.
      const Vec3 foot = Round(angle, 0.03f * out, 0),
                 reach = Round(angle, 0.03f + 0.12f * out, m.dice.Between(0.16f, 0.2f) - 0.08f * out),
                 half = Round(angle + 1.57f, 0.035f, 0);
      if (m.full) m.Blade(foot, reach, 0.036f, 0.1f, green);
      plain.Triangle(foot - half, foot + half, foot + reach);
    }
    // From afar, the whole tuft goes in as one solid of three triangles.
    if (!m.full) m.Add(plain, green, true);
  }
  m.EndBlanket();
}

// What is built until EndBlanket is blades that high, which are white from the middle on.
void LaySnowOnBlades(MeshBuilder& m, float height) {
  // Half way up this gives 0.5 and at the full height 0.95; the clamp is for blades that are
  // taller than that. The caller has to end the blanket.
  m.LayBlanket([height](Vec3 place) { return std::clamp(0.9f * place.y / height + 0.05f, 0.f, 1.f); });
}

// Stands in the shallows.
void Reeds(MeshBuilder& m) {
  LaySnowOnBlades(m, 0.6f);
  // Fewer blades from afar, but about twice as wide: 9 of 0.108 cover roughly what 16 of 0.055 do.
  const int count = m.full ? 16 : 9;
  for (int i = 0; i < count; i++) {
    // The distance grows with the root of the number, which spreads the blades evenly over a disc
    // instead of crowding its middle. The foot is 0.1 under the water, so that no lower end shows.
    const Vec3 foot = Round(2.4f * float(i), 0.05f * std::sqrt(float(i)), -0.1f);
    const Vec3 reach = Round(2.4f * float(i), m.dice.Between(0.04f, 0.14f), m.dice.Between(0.45f, 0.85f));
    m.Blade(foot, reach, m.full ? 0.055f : 0.108f, 0.06f,
            {Lerp(palette::Pine, palette::Leaf, 0.4f), m.Vary(Lerp(palette::Leaf, palette::SunnyGrass, 0.6f)),
             Surface::Leaf});
    // Every fourth blade bears an ear: four of them near, three from afar.
    if (i % 4) continue;
    // Low enough to sit where its leaf is still wide.
    const float thick = m.full ? 0.026f : 0.036f;
    auto ear = m.At(Vec3(0));
    m.snowless = true;
    m.Tube({Vec4(foot + reach * 0.68f, thick), Vec4(foot + reach * 0.98f, thick)},
           {palette::DarkWood, Surface::Leaf}, 5);
  }
  m.EndBlanket();
}

void Stump(MeshBuilder& m) {
  // Starts below the ground and flares at the foot like roots.
  m.Lathe(Vec3(0), {{0.2f, -0.02f}, {0.15f, 0.08f}, {0.14f, 0.2f}, {0.125f, 0.22f}}, palette::DarkWood);
  // The cut face ends at 0.227, over the bark's 0.22, and the ring on it at 0.232. Surfaces at one
  // height would flicker.
  m.Lathe({0, 0.215f, 0}, {{0.12f, 0}, {0.11f, 0.012f}}, palette::LightWood);
  if (m.full) m.Lathe({0, 0.222f, 0}, {{0.07f, 0}, {0.06f, 0.01f}}, palette::Wood);
}

void Birch(MeshBuilder& m) {
  const float height = m.dice.Between(2.0f, 2.3f), lean = m.dice.Around(0.06f);
  // The trunk ends at height - 0.5, inside the crown ball that is centred there.
  m.Tube({{0, -0.02f, 0, 0.085f}, {lean * 0.5f, 0.7f, 0, 0.065f}, {lean, height - 0.5f, 0, 0.045f}},
         Lerp(palette::White, palette::Stone, 0.15f), 9);
  for (int i = 0; i < (m.full ? 6 : 2); i++) {
    const float y = 0.2f + float(i) * 0.16f, a = float(i) * 2.4f;
    // The marks follow the lean of the trunk: at 0.7 up they are moved by 0.49 of it, and the
    // trunk by 0.5.
    m.Ball({lean * y * 0.7f + std::cos(a) * 0.058f, y, std::sin(a) * 0.058f}, {0.035f, 0.014f, 0.035f},
           palette::Ink);
  }
  // All balls move with the lean, or the crown would sit beside its trunk. The highest one ends
  // exactly at height.
  const Vec4 crown[] = {{lean - 0.14f, height - 0.85f, 0.05f, 0.3f},
                        {lean + 0.16f, height - 0.75f, -0.06f, 0.28f},
                        {lean, height - 0.5f, 0.08f, 0.3f},
                        {lean - 0.05f, height - 0.22f, 0, 0.22f},
                        {lean + 0.02f, height - 0.8f, -0.2f, 0.22f}};
  Foliage(m, crown, m.Vary(Lerp(palette::SunnyGrass, palette::Grain, 0.12f)), 225);
}

void Palm(MeshBuilder& m) {
  const float lean = m.dice.Between(0.15f, 0.35f);
  // The fourth number is the radius, so the curve smooths the thickness together with the bend.
  const std::vector<Vec4> trunk = Curve<Vec4>({{0, -0.03f, 0, 0.12f},
                                               {lean * 0.2f, 0.55f, 0, 0.09f},
                                               {lean * 0.65f, 1.15f, 0, 0.075f},
                                               {lean, 1.65f, 0, 0.07f}});
  m.Tube(trunk, {palette::Wood, palette::LightWood}, 9);
  // Rings only at the inner points of the curve, not at the foot or under the fronds. Writing i +
  // 1 keeps the unsigned comparison from wrapping.
  for (size_t i = 1; m.full && i + 1 < trunk.size(); i++)
    m.Lathe(Vec3(trunk[i]), {{trunk[i].w * 0.9f, 0}, {trunk[i].w * 1.15f, 0.03f}, {trunk[i].w * 0.9f, 0.05f}},
            palette::Wood, 9);
  // Puts the fronds and nuts at the end of the leaning trunk; everything below is measured from
  // there.
  auto top = m.At({lean, 1.66f, 0});
  for (int i = 0; i < 8; i++) {
    auto frond = m.At(Vec3(0), float(i) * 45 + m.dice.Around(9));
    // Every second frond hangs lower and is darker, which makes two layers of four.
    const float droop = i % 2 ? 0.14f : 0;
    const Color green = m.Vary(Lerp(palette::Leaf, palette::Pine, i % 2 ? 0.35f : 0.1f));
    const std::vector<Vec3> spine = Curve<Vec3>({{0, 0, 0},
                                                 {0, 0.16f - droop, -0.35f},
                                                 {0, 0.02f - droop * 1.6f, -0.72f},
                                                 {0, -0.3f - droop * 1.6f, -0.98f}},
                                                3);
    Solid leaf;  // two halves that hang from the spine, cut into fingers
    for (size_t k = 0; k + 1 < spine.size(); k++) {
      const float t = float(k) / float(spine.size() - 1), u = float(k + 1) / float(spine.size() - 1);
      // A piece ends narrower than the next one starts, and these steps are the fingers. Half way
      // along, one ends at about 0.15 and the next starts at 0.22.
      const float wide = 0.2f * std::sin(3.1416f * (0.12f + 0.8f * t)) + 0.02f,
                  next = 0.2f * std::sin(3.1416f * (0.12f + 0.8f * u)) * 0.72f + 0.01f;
      for (float side : {-1.f, 1.f})
        leaf.Quad(spine[k], spine[k] + Vec3(side * wide, -wide * 0.55f, -0.05f),
                  spine[k + 1] + Vec3(side * next, -next * 0.55f, -0.03f), spine[k + 1]);
    }
    // Snow lies in the fold, where it leaves the fingers whole.
    m.LayBlanket([](Vec3 place) { return std::clamp(0.8f - 4 * std::abs(place.x), 0.f, 1.f); });
    m.Add(leaf, {green * Color{0.92f, 0.95f, 0.9f}, green, Surface::Leaf}, true);
    m.EndBlanket();
  }
  for (float a : {0.3f, 2.4f, 4.5f})
    m.Ball({std::cos(a) * 0.1f, -0.06f, std::sin(a) * 0.1f}, Vec3(0.075f), palette::DarkWood);
}

// --- Bought ones, which fill their cell ---

// Broad blades close together, darker than the lawn; the tallest stand in the middle.
void Clump(MeshBuilder& m, int blades, float height) {
  const int count = m.full ? blades : blades / 2;
  // Divided by the root of the count, so that the clump stays just under 0.24 in radius near and
  // from afar, though the number of blades halves.
  const float spread = 0.24f / std::sqrt(float(count));
  LaySnowOnBlades(m, height);
  for (int i = 0; i < count; i++) {
    const float angle = 2.4f * float(i) + m.dice.Around(0.3f), out = spread * std::sqrt(float(i));
    const Paint green(Lerp(palette::Leaf, palette::Pine, 0.6f),
                      m.Vary(Lerp(palette::Leaf, palette::SunnyGrass, m.dice.Between(0, 0.4f))),
                      Surface::Leaf);
    // The height falls from 1.1 of what was asked in the middle to about 0.62 at the rim: for 0.5,
    // from 0.55 to 0.31.
    m.Blade(Round(angle, out, 0), Round(angle, 0.04f + 0.7f * out, height * (1.1f - 2 * out)),
            m.full ? 0.07f : 0.115f, 0.12f, green);
  }
  m.EndBlanket();
}

void PlantedGrass(MeshBuilder& m) { Clump(m, 44, 0.5f); }

void PlantedFlowers(MeshBuilder& m) {
  // Clump ends its own blanket, so unlike the wild flowers these are not buried by one. The grass
  // is at most 0.22 high in the middle and much lower at the rim, so the heads stay above the
  // blades round them.
  Clump(m, 24, 0.2f);
  for (int i = 0; i < 12; i++)
    Flower(m, Round(2.4f * float(i), 0.11f * std::sqrt(float(i)), 0),
           m.dice.Between(0.32f, 0.4f) - 0.01f * float(i), m.Vary(palette::White, 0.5f));
}

void PlantedPebbles(MeshBuilder& m) {
  Pebble(m, {0, 0.04f, 0}, 0.17f);
  // Starts at 1 to leave the middle to the large pebble: the nearest small one is 0.14 + 0.11 =
  // 0.25 away, the last about 0.43.
  for (int i = 1; i < 8; i++)
    Pebble(m, Round(2.4f * float(i) + m.dice.Around(0.2f), 0.14f + 0.11f * std::sqrt(float(i)), 0),
           m.dice.Between(0.06f, 0.1f));
}

void PlantedStump(MeshBuilder& m) {
  // Must outlive the call below, which it scales.
  auto large = m.At(Vec3(0), 0, 1.7f);
  Stump(m);
}

// Models are found by these names: Meadow::Grow asks for the grass, the pebbles and the three wild
// flowers, so a name has to change in both places.
constexpr ModelEntry kPlantModels[] = {
    {"tree", [](MeshBuilder& m) { Tree(m, palette::Leaf); }},
    {"blossom_tree",
     [](MeshBuilder& m) {
       // In winter, little of the blossom shows.
       m.LayBlanket([](Vec3 place) { return std::clamp(0.5f + 0.4f * (place.y - 1.2f), 0.f, 1.f); });
       // Tree lays no blanket of its own, so the one above holds for trunk and crown. Its value is
       // 0.5 at a height of 1.2 and about 0.8 at the top.
       Tree(m, palette::Blossom);
       m.EndBlanket();
     }},
    {"apple_tree",
     [](MeshBuilder& m) { FruitTree(m, palette::Leaf, Lerp(palette::BarnRed, palette::Coral, 0.3f)); }},
    {"orange_tree",
     [](MeshBuilder& m) {
       FruitTree(m, Lerp(palette::Leaf, palette::Pine, 0.55f), Lerp(palette::Orange, palette::Gold, 0.4f));
     }},
    {"golden_tree", [](MeshBuilder& m) { Tree(m, Lerp(palette::Gold, palette::Grain, 0.5f)); }},
    {"pine", PineTree},
    {"birch", Birch},
    {"palm", Palm},
    {"bush", [](MeshBuilder& m) { Bush(m, palette::Leaf, {}); }},
    {"flower_bush", [](MeshBuilder& m) { Bush(m, palette::Leaf, palette::White); }},
    {"berry_bush", [](MeshBuilder& m) { Bush(m, palette::Leaf, palette::Coral, 0.052f); }},
    {"rock", [](MeshBuilder& m) { Rock(m, 0.16f, 0.3f); }},
    {"sea_rock", SeaRock},
    {"pebbles", Pebbles},
    {"flowers", [](MeshBuilder& m) { Flowers(m, palette::White); }},
    {"pink_flowers", [](MeshBuilder& m) { Flowers(m, palette::Blossom); }},
    {"lilac_flowers", [](MeshBuilder& m) { Flowers(m, Lerp(palette::Lilac, palette::DeepWater, 0.2f)); }},
    {"grass", GrassTufts},
    {"stump", Stump},
    {"reeds", Reeds},
    {"planted_grass", PlantedGrass},
    {"planted_flowers", PlantedFlowers},
    {"planted_pebbles", PlantedPebbles},
    {"planted_stump", PlantedStump},
    {"planted_rock", [](MeshBuilder& m) { Rock(m, 0.3f, 0.34f); }},
};

}  // namespace

// The table lives as long as the program, so the list may refer to it.
ModelList Plants() { return kPlantModels; }

}  // namespace game
