// What stands on the expedition's island: its jungle, what the sea and others have left there, and old works
// that wait to be repaired.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// The last number of Lerp is the share of the second colour: kJungle is 35 parts in 100 Pine,
// kMoss 55 parts Leaf.
const Color kJungle = Lerp(Leaf, Pine, 0.35f), kMoss = Lerp(Pine, Leaf, 0.55f),
            kOldStone = Lerp(Stone, Sand, 0.35f), kOldWood = Lerp(Wood, Stone, 0.3f);

void Tuft(MeshBuilder& m, Vec3 foot, float height, int blades) {
  // The number of draws below follows `blades`, which some callers set by m.full. OwnDice is there
  // to keep these draws apart from the caller's, whose later parts should fall in the same places.
  const OwnDice own(m.dice);
  for (int i = 0; i < blades; i++) {
    // The spread grows with the height: blades of a tuft of 0.3 reach 0.036 to 0.117 outwards.
    const float a = m.dice.Between(0, 6.283f), out = m.dice.Between(0.04f, 0.13f) * height * 3;
    m.Blade(foot + Vec3(m.dice.Around(0.05f), 0, m.dice.Around(0.05f)),
            {std::cos(a) * out, height * m.dice.Between(0.7f, 1.1f), std::sin(a) * out},
            m.full ? 0.05f : 0.09f, 0.16f, {Pine, m.Vary(i % 3 ? kMoss : Leaf), Surface::Leaf});
  }
}

// A spot is the place on the surface below and, in w, the size of the patch. The places are
// written by hand, so they have to follow when the stone or wood under them changes its height.
void MossCaps(MeshBuilder& m, std::initializer_list<Vec4> spots) {
  for (const Vec4 spot : spots)
    for (int i = 0; i < 4; i++) {  // a few cushions that grow into each other
      // The first cushion is in the middle, the other three lie half of w away. With a w of 0.24
      // they reach 0.12 + 0.10 = 0.22, just inside it. Adding spot.x * 9 turns each patch
      // differently without a throw of the dice.
      const float a = float(i) * 1.6f + spot.x * 9, out = i == 0 ? 0 : spot.w * 0.5f,
                  wide = spot.w * (i == 0 ? 0.62f : 0.42f);
      m.Ball(Vec3(spot) + Vec3(std::cos(a) * out, -0.01f * float(i), std::sin(a) * out * 0.8f),
             {wide, wide * 0.3f, wide * 0.85f}, {Lerp(Pine, kMoss, 0.4f), m.Vary(kMoss), Surface::Leaf},
             0.15f);
    }
}

// --- To clear away ---

// A broad crown on a trunk with wide roots.
void JungleTree(MeshBuilder& m) {
  const float height = m.dice.Between(2.1f, 2.4f), lean = m.dice.Around(0.08f);
  const Color bark = m.Vary(Lerp(DarkWood, Wood, 0.3f));
  // Points of a tube are x, y, z and thickness. The trunk ends at height - 0.75, inside the
  // crown's middle ball, which reaches down to height - 0.82.
  m.Tube({{0, -0.02f, 0, 0.17f}, {lean * 0.3f, 0.35f, 0, 0.115f}, {lean, height - 0.75f, 0, 0.085f}},
         {bark, Lerp(bark, LightWood, 0.2f)}, 9);
  for (int i = 0; i < 5; i++) {
    const float a = float(i) * 1.2566f + m.dice.Around(0.2f);
    const Vec3 out(std::cos(a), 0, std::sin(a));
    // A root rises from the ground to the trunk's axis at 0.42, where its thickness of 0.05
    // vanishes inside the trunk's 0.11.
    m.Tube({Vec4(out * 0.36f + Vec3(0, -0.02f, 0), 0.035f), Vec4(out * 0.16f + Vec3(0, 0.1f, 0), 0.06f),
            Vec4(0, 0.42f, 0, 0.05f)},
           bark, 6);
  }
  std::vector<Vec4> crown;
  for (int i = 0; i < 6; i++) {
    const float a = float(i) * 1.0472f + m.dice.Around(0.2f), out = m.dice.Between(0.36f, 0.46f);
    // The ring of leaves is shifted by `lean`, as the top of the trunk is, so a crooked tree keeps
    // its crown over its trunk.
    crown.push_back({lean + std::cos(a) * out, height - 0.62f + m.dice.Around(0.07f), std::sin(a) * out,
                     m.dice.Between(0.27f, 0.33f)});
  }
  crown.push_back({lean, height - 0.4f, 0, 0.42f});
  Foliage(m, crown, m.Vary(kJungle), 315);
}

void CoconutPalm(MeshBuilder& m) {
  // The tree itself is another model, found by its name; only the fallen nuts and the grass are
  // added here.
  Build(m, "palm");
  for (int i = 0; i < 4; i++)
    m.Ball({m.dice.Around(0.36f), 0.055f, m.dice.Around(0.36f)}, Vec3(0.075f), {DarkWood, m.Vary(Wood)});
  Tuft(m, {-0.1f, 0, 0.1f}, 0.3f, m.full ? 9 : 4);
}

void Bamboo(MeshBuilder& m) {
  for (int i = 0; i < 9; i++) {
    // A cane draws more often when m.full is set, as it then has seven leaves instead of three.
    // Its own dice keep that from moving the canes after it.
    const OwnDice own(m.dice);
    const Vec3 foot(m.dice.Around(0.32f), 0, m.dice.Around(0.32f));
    // Canes lean away from the middle of the clump, the more the farther out they stand.
    const float height = m.dice.Between(1.2f, 2.1f), lean = foot.x * 0.35f, side = foot.z * 0.35f;
    const Color cane = m.Vary(Lerp(Leaf, SunnyGrass, m.dice.Between(0.2f, 0.9f)), 1.2f);
    // A point on the cane from 0 at the foot to 1 at the tip. The lean grows with the square: a
    // cane that leans 0.112 in all is only 0.028 aside at half its height. Knots and leaves use
    // this too, so they stay on the bend.
    const auto at = [&](float up) { return foot + Vec3(lean * up * up, height * up, side * up * up); };
    m.Tube({Vec4(at(0), 0.055f), Vec4(at(0.5f), 0.05f), Vec4(at(1), 0.03f)}, cane, 7);
    for (int ring = 1; ring < (m.full ? 6 : 3); ring++) {
      // Rings sit at sixths of the cane, or at thirds when plain; the foot and the tip get none.
      const Vec3 knot = at(float(ring) / (m.full ? 6 : 3));
      m.Lathe(knot, {{0.052f, -0.014f}, {0.064f, 0}, {0.052f, 0.014f}}, Lerp(cane, Pine, 0.4f), 7);
    }
    for (int leaf = 0; leaf < (m.full ? 7 : 3); leaf++) {
      const float a = m.dice.Between(0, 6.283f);
      m.Blade(at(m.dice.Between(0.55f, 1)), {std::cos(a) * 0.27f, 0.03f, std::sin(a) * 0.27f}, 0.06f, 0.35f,
              {m.Vary(Leaf), m.Vary(SunnyGrass), Surface::Leaf});
    }
  }
}

void FallenTrunk(MeshBuilder& m) {
  const Color bark = m.Vary(Lerp(DarkWood, Wood, 0.25f));
  // The trunk lies along x, with its axis slightly lower than it is thick, so that it is pressed
  // into the ground.
  m.Tube({{-0.86f, 0.19f, 0.02f, 0.2f}, {-0.1f, 0.2f, -0.02f, 0.19f}, {0.72f, 0.2f, 0.05f, 0.155f}}, bark,
         12);
  for (float side : {-1.f, 1.f}) {  // where it broke, one sees its rings
    // The turn by side * -90 points the frame's up axis out of the trunk at either end, so one
    // pair of lathes serves for both.
    auto end = m.Tilted({side < 0 ? -0.865f : 0.725f, 0.195f, side < 0 ? 0.02f : 0.05f}, {0, 0, side * -90});
    const float r = side < 0 ? 0.17f : 0.13f;
    m.Lathe(Vec3(0), {{r, 0}, {r * 0.95f, 0.02f}, {0, 0.02f}}, LightWood, 12);
    m.Lathe({0, 0.015f, 0}, {{r * 0.6f, 0}, {r * 0.52f, 0.012f}, {0, 0.012f}}, Wood, 12);
  }
  // Both stumps of branches begin inside the trunk, which hides their open ends.
  m.Tube({{0.25f, 0.3f, 0, 0.07f}, {0.38f, 0.52f, -0.12f, 0.05f}, {0.42f, 0.62f, -0.2f, 0.02f}}, bark, 7);
  m.Tube({{-0.35f, 0.2f, -0.1f, 0.06f}, {-0.42f, 0.24f, -0.34f, 0.035f}}, bark, 6);
  MossCaps(m, {{-0.45f, 0.37f, 0.02f, 0.24f}, {0.05f, 0.37f, 0, 0.16f}, {0.5f, 0.33f, 0.03f, 0.12f}});
  for (const Vec3 spot : {Vec3(-0.12f, 0.27f, -0.19f), Vec3(0.02f, 0.18f, -0.2f), Vec3(0.12f, 0.3f, -0.18f)})
    m.Ball(spot, {0.09f, 0.03f, 0.07f}, {Orange, Peach});
  Tuft(m, {-0.6f, 0, -0.3f}, 0.28f, 6);
  Tuft(m, {0.55f, 0, -0.28f}, 0.22f, 5);
}

// A block with a flat top and broken sides.
void Crag(MeshBuilder& m, Vec3 foot, Vec3 size, Color stone) {
  // `size` holds the half widths along x and z, but the whole height in y. A `foot` in the ground
  // or water lowers the top as well.
  constexpr int kSides = 8;
  const float turn = m.dice.Between(0, 6.283f);
  std::vector<float> outline;
  // The outline is drawn once and shared by all rings, so a bulge or a notch runs from the bottom
  // to the top. A new one for each ring would crumple the sides.
  for (int i = 0; i < kSides; i++) outline.push_back(m.dice.Between(0.82f, 1.08f));
  const auto ring = [&](float wide, float up) {
    std::vector<Vec3> points;
    for (int i = 0; i < kSides; i++) {
      const float a = turn + 6.2832f * float(i) / kSides, out = outline[size_t(i)] * wide;
      // Only the height is shaken anew at each point, by up to 0.03 of the crag's own height.
      points.push_back(foot + Vec3(std::cos(a) * out, up + m.dice.Around(0.03f), std::sin(a) * out) * size);
    }
    return points;
  };
  Solid block;
  // Rings from bottom to top. The first starts below the foot, so no gap shows on uneven ground,
  // and the last, 0.3 wide, leaves a flat top.
  block.Loft(
      std::vector{ring(0.96f, -0.03f), ring(1, 0.3f), ring(0.92f, 0.68f), ring(0.72f, 0.93f), ring(0.3f, 1)});
  m.Add(block, {stone * Color{0.86f, 0.85f, 0.93f}, Lerp(stone, White, 0.12f)});
}

void Boulder(MeshBuilder& m) {
  const Color stone = m.Vary(Lerp(Stone, DarkStone, m.dice.Between(0, 0.4f)));
  // The crag is 0.66 high, and so is the first spot of moss below; the second has the 0.32 of the
  // next stone.
  Crag(m, {-0.04f, 0, 0.06f}, {0.36f, 0.66f, 0.33f}, stone);
  Crag(m, {0.28f, 0, -0.16f}, {0.19f, 0.32f, 0.18f}, m.Vary(stone));
  Crag(m, {-0.3f, 0, -0.22f}, {0.13f, 0.17f, 0.13f}, m.Vary(stone));
  MossCaps(m, {{-0.08f, 0.66f, 0.08f, 0.2f}, {0.29f, 0.32f, -0.15f, 0.1f}});
  Tuft(m, {0.05f, 0, -0.36f}, 0.2f, 6);
}

// Shut in between others, with something that glitters in its cracks.
void GreatRock(MeshBuilder& m) {
  const Color stone = m.Vary(Lerp(Stone, DarkStone, 0.3f));
  Crag(m, {0.12f, 0, 0.22f}, {0.62f, 1.5f, 0.56f}, stone);
  Crag(m, {-0.52f, 0, 0.1f}, {0.36f, 0.95f, 0.4f}, m.Vary(stone));
  Crag(m, {0.6f, 0, -0.34f}, {0.3f, 0.55f, 0.3f}, m.Vary(stone));
  Crag(m, {-0.2f, 0, -0.58f}, {0.3f, 0.4f, 0.24f}, m.Vary(stone));
  MossCaps(m, {{0.1f, 1.5f, 0.22f, 0.36f}, {-0.55f, 0.96f, 0.1f, 0.24f}, {0.62f, 0.56f, -0.34f, 0.18f}});
  for (int i = 0; i < 4; i++) {
    // The four shards fan out: their lean about z goes 24, 7, -10 and -27 degrees from left to
    // right, while -24 about x tips them all to the front. Every other one is half as large again.
    auto shard = m.Tilted({0.02f + 0.09f * float(i), 0.36f, -0.42f}, {-24, 0, 24 - 17 * float(i)},
                          Vec3(i % 2 ? 1.5f : 1.05f));
    m.Lathe(Vec3(0), {{0.05f, 0}, {0.07f, 0.2f}, {0, 0.3f}}, {Lilac, Glass}, 5);
  }
  Tuft(m, {-0.75f, 0, -0.5f}, 0.3f, 7);
  Tuft(m, {0.3f, 0, -0.82f}, 0.24f, 6);
}

void TallGrass(MeshBuilder& m) {
  // The stalks come first, since the number of tufts after them depends on m.full and would shift
  // what is drawn later.
  for (int i = 0; i < 5; i++) {  // some has gone to seed
    const Vec3 foot(m.dice.Around(0.26f), 0, m.dice.Around(0.26f));
    auto stalk = m.Tilted(foot, {m.dice.Around(9), 0, m.dice.Around(9)});
    m.Tube({{0, 0, 0, 0.012f}, {0, 0.66f, 0, 0.01f}}, SunnyGrass, 4);
    // The ear goes down to 0.74 - 0.11 = 0.63 and so covers the stalk's end at 0.66.
    m.Ball({0, 0.74f, 0}, {0.035f, 0.11f, 0.035f}, {Grain, Straw}, 0.1f);
  }
  for (int i = 0; i < (m.full ? 8 : 4); i++)
    Tuft(m, {m.dice.Around(0.3f), 0, m.dice.Around(0.3f)}, m.dice.Between(0.4f, 0.65f), m.full ? 7 : 5);
}

void FruitBush(MeshBuilder& m) {
  std::vector<Vec4> balls{{0, 0.42f, 0, 0.3f}};
  for (int i = 0; i < 5; i++) {
    const float a = float(i) * 1.2566f + m.dice.Around(0.2f);
    balls.push_back({std::cos(a) * 0.24f, 0.24f + m.dice.Around(0.04f), std::sin(a) * 0.24f, 0.22f});
  }
  // Leaves and fruit get the same balls, so the fruit hangs on the surface that the leaves make.
  Foliage(m, balls, m.Vary(Leaf), 112);
  Hang(m, balls, m.full ? 18 : 8, 0.055f, {m.Vary(m.dice.Chance(0.5f) ? Orange : Coral), Surface::Glossy});
}

void WashedBarrels(MeshBuilder& m) {
  m.Ball(Vec3(0), {0.46f, 0.05f, 0.42f}, {Sand, SunnySand}, 0.1f);
  {
    // The braces end this barrel's frame; without them the next would be placed inside its tilt.
    auto standing = m.Tilted({0.14f, 0, 0.14f}, {4, 0, -5});
    Barrel(m, 0.55f);
  }
  {
    auto lying = m.Tilted({-0.36f, 0.17f, -0.12f}, {0, 25, -90}, Vec3(0.85f));
    Barrel(m, 0.5f);
  }
  m.Beam({0.1f, 0.04f, -0.34f}, {0.45f, 0.05f, -0.2f}, 0.1f, 0.03f, kOldWood);
  m.Ball({-0.05f, 0.05f, -0.36f}, {0.09f, 0.05f, 0.08f}, Blossom);  // a shell
  Tuft(m, {-0.3f, 0, 0.3f}, 0.22f, 5);
}

void SunkenChest(MeshBuilder& m) {
  m.Ball(Vec3(0), {0.48f, 0.09f, 0.42f}, {Sand, SunnySand}, 0.12f);
  {
    // Tipped on two axes and sunk by 0.03, so that the sand swallows one corner more than the
    // others.
    auto chest = m.Tilted({0, -0.03f, 0.02f}, {7, 14, -9}, Vec3(0.82f));
    Build(m, "golden_chest");
  }
  for (int i = 0; i < 6; i++)
    m.Ball({m.dice.Around(0.38f), 0.075f, -0.3f + m.dice.Around(0.08f)}, {0.05f, 0.018f, 0.05f}, Shiny(Gold));
}

// Stands in a ring of stones and hums.
void PowerCrystal(MeshBuilder& m) {
  for (int i = 0; i < 7; i++) {
    // A seventh of a full turn, for seven stones.
    const float a = float(i) * 0.8976f;
    m.Ball({std::cos(a) * 0.34f, 0.06f, std::sin(a) * 0.34f}, Vec3(m.dice.Between(0.08f, 0.12f)),
           m.Vary(kOldStone), 0.18f);
  }
  for (int i = 0; i < 5; i++) {
    const bool isTall = i == 0;
    const float a = float(i) * 1.57f;
    // The tall shard stands upright in the middle. The other four are a quarter turn apart and
    // lean outwards by 20 degrees: for a = 0 the turn is -20 about z, which tips the shard towards
    // +x.
    auto shard = m.Tilted({isTall ? 0 : std::cos(a) * 0.14f, 0, isTall ? 0 : std::sin(a) * 0.14f},
                          {isTall ? 0 : std::sin(a) * 20, 0, isTall ? 0 : -std::cos(a) * 20},
                          Vec3(isTall ? 1 : m.dice.Between(0.5f, 0.66f)));
    Solid facets;
    facets.cut = true;
    const auto ring = [](float out, float y) {
      std::vector<Vec3> points;
      for (int k = 0; k < 6; k++)
        points.push_back({std::cos(float(k) * 1.0472f) * out, y, std::sin(float(k) * 1.0472f) * out});
      return points;
    };
    // The tip is 0.005 wide instead of a point, so this ring has six corners like the others it is
    // joined to.
    facets.Loft(std::vector{ring(0.09f, 0), ring(0.14f, 0.62f), ring(0.005f, 0.92f)});
    m.Add(facets, {Choose, Lerp(ShoreWater, White, 0.5f), Surface::Glow});
  }
  // A named point inside the tall shard, which is 0.92 high. It is set after the loop, when no
  // shard's frame is left to move it.
  m.Point("Lamp", {0, 0.6f, 0});
}

// --- What grows again ---

void WildFlowers(MeshBuilder& m) {
  constexpr Color kPetals[] = {Blossom, Lilac, Gold, Coral, White};
  // Its blades differ in number with m.full, but Tuft throws its own dice, so the flowers after it
  // need not move.
  Tuft(m, Vec3(0), 0.24f, m.full ? 14 : 6);
  // Ten flowers over five colours: two of each, whatever the dice say.
  for (int i = 0; i < 10; i++)
    Flower(m, {m.dice.Around(0.34f), 0, m.dice.Around(0.34f)}, m.dice.Between(0.24f, 0.44f),
           m.Vary(kPetals[i % 5], 0.5f));
}

void WildMushrooms(MeshBuilder& m) {
  MossCaps(m, {{0, 0, 0, 0.42f}});
  for (const Vec4 spot : {Vec4(0.04f, 0.05f, 0.06f, 1), Vec4(-0.24f, 0.05f, -0.08f, 0.72f),
                          Vec4(0.24f, 0.05f, -0.14f, 0.6f), Vec4(-0.02f, 0.05f, -0.28f, 0.42f)}) {
    // The fourth number of a spot is the scale of the whole mushroom, from 1 down to 0.42.
    auto one = m.Tilted(Vec3(spot), {m.dice.Around(7), 0, m.dice.Around(7)}, Vec3(spot.w));
    m.Lathe(Vec3(0), {{0.1f, 0}, {0.08f, 0.16f}, {0.065f, 0.36f}}, Cream);
    // The cap begins at 0.31, below the stem's end at 0.36, so the stem runs up into it.
    m.Lathe({0, 0.31f, 0}, {{0.05f, 0}, {0.28f, 0.01f}, {0.26f, 0.1f}, {0.15f, 0.2f}, {0, 0.24f}}, Coral);
    for (int i = 0; i < 6; i++) {
      const float a = float(i) * 1.0472f + 0.3f;
      // At 0.45 the cap is about 0.216 wide. Dots 0.032 wide, set 0.19 out, therefore stick out of
      // it only a little.
      m.Ball({std::cos(a) * 0.19f, 0.45f, std::sin(a) * 0.19f}, {0.032f, 0.014f, 0.032f}, White);
    }
    m.Ball({0, 0.545f, 0}, {0.045f, 0.014f, 0.045f}, White);
  }
}

// --- To repair ---

// Over a brook that comes out of the ground here, and goes back into it.
void RopeBridge(MeshBuilder& m) {
  m.Ball(Vec3(0), {1.5f, 0.035f, 1.16f}, {Sand, SunnySand}, 0.06f);
  // Smaller than the sand and a little higher, so the water shows with a bank all round it.
  m.Ball({0, 0.012f, 0}, {1.34f, 0.035f, 1}, Shiny(Water), 0.05f);
  // The sag of the bridge for t from -1 to 1: 0.16 in the middle and 0.38 at the ends. Planks,
  // hangers and hand ropes all start from it.
  const auto height = [](float t) { return 0.16f + 0.22f * t * t; };
  for (int i = 0; i < 13; i++) {
    const float t = (float(i) + 0.5f) / 6.5f - 1;
    // The plank follows the slope of that curve, 0.44 * t over a half length of 1.32. Planks are
    // 0.203 apart and 0.16 wide, which leaves gaps of about 0.04.
    auto plank = m.Tilted({0, height(t), t * 1.32f},
                          {-glm::degrees(std::atan(0.44f * t / 1.32f)), m.dice.Around(3), 0});
    m.Box(Vec3(0), {0.78f, 0.05f, 0.16f}, m.Vary(Lerp(Wood, LightWood, 0.5f), 1.3f), 0.012f);
  }
  for (float x : {-0.42f, 0.42f}) {
    for (float z : {-1.4f, 1.4f}) {
      m.Tube({{x, -0.05f, z, 0.07f}, {x, 0.86f, z, 0.06f}}, m.Vary(DarkWood), 8);
      m.Lathe({x, 0.66f, z}, {{0.072f, 0}, {0.08f, 0.03f}, {0.072f, 0.06f}}, Straw, 8);
    }
    std::vector<Vec4> rope;
    for (int i = 0; i <= 10; i++) {
      const float t = float(i) / 5 - 1;
      // The rope ends at 0.38 + 0.36 + 0.06 = 0.8, just below the top of the posts at 0.86.
      rope.push_back({x, height(t) + 0.36f + 0.06f * t * t, t * 1.4f, 0.02f});
      // Hangers at every second point, without the two ends, where the posts are: four to a side.
      if (i % 2 == 0 && i != 0 && i != 10)
        m.Tube({Vec4(x, height(t) + 0.04f, t * 1.36f, 0.012f), Vec4(x, height(t) + 0.4f, t * 1.38f, 0.012f)},
               Straw, 4);
    }
    m.Tube(rope, Straw, 6);
  }
}

void MossGate(MeshBuilder& m) {
  for (float x : {-1.05f, 1.05f}) {
    for (int i = 0; i < 4; i++) {
      auto block = m.At({x, float(i) * 0.42f, 0}, m.dice.Around(5));
      // Blocks are 0.43 high but stacked at 0.42, so they overlap by 0.01 even when turned. The
      // top of the fourth, 1.69, likewise reaches into the lintel at 1.66.
      m.Box(Vec3(0), {0.56f - 0.03f * float(i), 0.43f, 0.54f}, m.Vary(kOldStone), 0.05f);
    }
    auto sign = m.At({x, 1.0f, -0.28f}, 0, 0.28f);
    Build(m, "sun");
  }
  m.Box({0, 1.66f, 0}, {2.8f, 0.32f, 0.64f}, kOldStone, 0.06f);
  m.Box({0, 1.96f, 0}, {1.9f, 0.22f, 0.52f}, m.Vary(kOldStone), 0.05f);
  {
    // Turned by -90 about x, the disc faces -z, the side that also bears the two suns.
    auto face = m.Tilted({0, 1.82f, -0.34f}, {-90, 0, 0});
    m.Lathe(Vec3(0), {{0.25f, 0}, {0.25f, 0.05f}, {0.2f, 0.06f}, {0, 0.06f}}, Shiny(Teal), 16);
  }
  MossCaps(m, {{-0.75f, 2.0f, 0, 0.3f}, {0.5f, 2.2f, 0.05f, 0.32f}, {1.22f, 1.99f, 0, 0.2f}});
  for (float x : {-1.2f, -0.5f, 0.62f, 1.25f}) {
    // How far the vine hangs down from 1.7. The longest ends at 0.95, in the upper half of the
    // gateway; its leaves sit at fixed shares of this length.
    const float long_ = m.dice.Between(0.3f, 0.75f);
    m.Tube({{x, 1.7f, -0.34f, 0.018f}, {x + 0.04f, 1.7f - long_, -0.36f, 0.012f}}, kMoss, 4);
    for (float part : {0.3f, 0.65f, 1.f})
      m.Blade({x, 1.7f - long_ * part, -0.35f}, {0.07f, -0.05f, -0.07f}, 0.08f, 0.2f, m.Vary(Leaf));
  }
  Tuft(m, {-1.3f, 0, -0.3f}, 0.3f, 7);
  Tuft(m, {1.32f, 0, -0.28f}, 0.26f, 6);
}

void Shipwreck(MeshBuilder& m) {
  m.Ball({0, -0.02f, 0}, {1.85f, 0.14f, 0.85f}, {Sand, SunnySand}, 0.06f);
  {
    // The hull is another model, tipped and made smaller; the bank of sand, 0.12 at its highest,
    // lies round its lower part.
    auto hull = m.Tilted({-0.05f, 0.2f, 0.04f}, {9, 0, -6}, Vec3(0.95f));
    Build(m, "ship");
  }
  for (int i = 0; i < 5; i++) {
    // Boards lie in a line before the wreck, from x = -1.2 to 1.0, and chance turns them by up to
    // 50 degrees.
    auto board =
        m.Tilted({-1.2f + 0.55f * float(i), 0.06f, -0.72f + m.dice.Around(0.08f)}, {0, m.dice.Around(50), 0});
    m.Box(Vec3(0), {0.5f, 0.04f, 0.11f}, m.Vary(kOldWood), 0.012f);
  }
  Tuft(m, {1.5f, 0.05f, -0.5f}, 0.3f, 6);
  Tuft(m, {-1.6f, 0.05f, 0.4f}, 0.26f, 5);
}

// A round old face that has seen many ships. It points along x, to the area that it opens.
void StoneIdol(MeshBuilder& m) {
  // Each layer starts 0.02 below the top of the last: 0.2 on a base of 0.22, then 0.38 on a step
  // that ends at 0.4.
  m.Box(Vec3(0), {1.5f, 0.22f, 1.4f}, m.Vary(kOldStone), 0.05f);
  m.Box({0, 0.2f, 0}, {1.2f, 0.2f, 1.1f}, m.Vary(kOldStone), 0.05f);
  m.Lathe({0, 0.38f, 0}, {{0.46f, 0}, {0.54f, 0.35f}, {0.5f, 0.95f}, {0.4f, 1.22f}, {0, 1.3f}},
          {kOldStone, Lerp(kOldStone, White, 0.25f)}, 14);
  m.Box({0, 1.15f, -0.4f}, {0.74f, 0.12f, 0.2f}, kOldStone, 0.05f);  // the brow
  m.Box({0, 0.8f, -0.5f}, {0.2f, 0.36f, 0.2f}, kOldStone, 0.06f);
  for (float x : {-1.f, 1.f}) {
    m.Ball({x * 0.22f, 1.06f, -0.46f}, {0.09f, 0.06f, 0.04f}, Shiny(Teal));
  }
  m.Box({-0.56f, 0.72f, -0.02f}, {0.12f, 0.46f, 0.26f}, m.Vary(kOldStone), 0.05f);
  // The arm and its hand reach along +x to about 1.04, while the face looks to -z. Whoever turns
  // the idol has to go by the arm.
  m.Box({0.7f, 0.98f, -0.02f}, {0.42f, 0.2f, 0.24f}, m.Vary(kOldStone), 0.05f);
  m.Box({0.95f, 1.06f, -0.02f}, {0.18f, 0.09f, 0.1f}, m.Vary(kOldStone), 0.03f);
  m.Box({0, 0.6f, -0.48f}, {0.4f, 0.07f, 0.1f}, DarkStone, 0.03f);
  m.Lathe({0, 1.62f, 0}, {{0.36f, 0}, {0.4f, 0.06f}, {0.3f, 0.18f}, {0, 0.2f}}, Lerp(Brick, Coral, 0.4f), 12);
  MossCaps(m, {{-0.3f, 1.62f, 0.1f, 0.2f}, {0.6f, 0.22f, -0.5f, 0.2f}, {-0.62f, 0.22f, 0.3f, 0.24f}});
  Tuft(m, {0.74f, 0, -0.62f}, 0.26f, 6);
}

void ExplorerCamp(MeshBuilder& m) {
  m.Ball({0, 0, 0}, {1.42f, 0.03f, 1.36f}, {Path, SunnyPath}, 0.05f);
  {
    auto tent = m.At({0.1f, 0, 0.5f});
    Build(m, "tent");
  }
  {
    auto fire = m.At({-0.85f, 0, -0.7f}, 0, 0.9f);
    Build(m, "campfire");
  }
  {
    // Crate, table, fire and tent have braces of their own, so their places are all counted from
    // the middle of the camp.
    auto crate = m.At({0.95f, 0, -0.55f}, 18);
    Crate(m, {0.5f, 0.32f, 0.4f}, "island_fruit");
  }
  {  // what they explore with
    auto table = m.At({0.15f, 0, -0.85f}, -12);
    m.Box({0, 0.32f, 0}, {0.62f, 0.05f, 0.42f}, LightWood, 0.015f);
    // Legs of 0.33 under a top at 0.32 end inside it, so no light shows between them.
    for (float x : {-0.26f, 0.26f})
      for (float z : {-0.16f, 0.16f}) m.Box({x, 0, z}, {0.045f, 0.33f, 0.045f}, Wood);
    m.Box({0.03f, 0.365f, 0}, {0.44f, 0.012f, 0.3f}, Cream, 0.004f);
    m.Tube({{-0.12f, 0.385f, 0.06f, 0.01f}, {0.04f, 0.385f, -0.04f, 0.01f}, {0.16f, 0.385f, 0.05f, 0.01f}},
           Coral, 4);
  }
  // This frame may last to the end of the function, as nothing is drawn after the flag.
  auto flag = m.At({-1.15f, 0, 0.9f}, 0, 0.85f);
  Build(m, "flag");
}

// --- Finds for the albums ---

void BranchedCoral(MeshBuilder& m) {
  m.Ball(Vec3(0), {0.4f, 0.09f, 0.34f}, {Sand, SunnySand}, 0.1f);
  // A lambda can't call itself by name, so it is handed itself as `self`, and the recursion needs
  // the written return type. With `left` at 3 a stem gives 1 + 2 + 4 + 8 = 15 tubes and eight
  // round tips.
  const auto branch = [&](auto& self, Vec3 from, Vec3 way, float size, int left, Color color) -> void {
    const Vec3 to = from + way * size;
    // A child begins at 0.74 * 0.2 = 0.148 of its parent's size, a little thicker than the
    // parent's end of 0.14, and so covers the joint.
    m.Tube({Vec4(from, size * 0.2f), Vec4(to, size * 0.14f)}, {color, Lerp(color, White, 0.25f)}, 7);
    if (left == 0) return m.Ball(to, Vec3(size * 0.2f), Lerp(color, White, 0.35f));
    for (float side : {-1.f, 1.f})
      self(self, to, glm::normalize(way + Vec3(side * 0.55f, 0.1f, m.dice.Around(0.5f))), size * 0.74f,
           left - 1, color);
  };
  branch(branch, {-0.08f, 0.03f, 0.06f}, {-0.1f, 1, 0}, 0.32f, 3, palette::Coral);
  branch(branch, {0.22f, 0.03f, -0.12f}, {0.25f, 1, -0.1f}, 0.2f, 2, Blossom);
  branch(branch, {-0.28f, 0.03f, -0.14f}, {-0.4f, 1, -0.1f}, 0.16f, 2, Lilac);
}

void TreasureMap(MeshBuilder& m) {
  auto map = m.Tilted({0, 0.5f, 0.1f}, {-14, 0, 6});
  std::vector<Vec3> sheet;
  for (int i = 0; i <= 10; i++) {
    const float t = float(i) / 5 - 1;
    // The paper bends in one shallow wave: x goes from -0.5 to 0.5 while z swings by 0.05 to
    // either side.
    sheet.push_back({t * 0.5f, 0, 0.05f * std::sin(t * 3.1f)});
  }
  m.Band(sheet, {0, 0, 1}, 0.72f, 0.02f, {Peach, Cream});
  for (float x : {-0.52f, 0.52f})
    m.Tube({{x, -0.38f, 0, 0.055f}, {x, 0.38f, 0, 0.055f}}, {Lerp(Peach, Wood, 0.3f), Cream}, 10);
  for (int i = 0; i < 6; i++) {  // the way to the cross
    const float t = float(i) / 5;
    // The marks lie at z = -0.05, in front of most of the sheet. The last is at 0.2, 0.12, just
    // short of the cross at 0.23, 0.2.
    m.Ball({-0.36f + 0.56f * t, -0.2f + 0.34f * t + 0.07f * std::sin(t * 6), -0.05f}, {0.03f, 0.03f, 0.012f},
           Wood);
  }
  // Both strokes go from left to right; `turn` makes one rise and the other fall.
  for (float turn : {-1.f, 1.f})
    m.Beam({0.23f - 0.07f, 0.2f - turn * 0.07f, -0.05f}, {0.23f + 0.07f, 0.2f + turn * 0.07f, -0.05f}, 0.035f,
           0.02f, BarnRed, {0, 0, 1});
}

void GoldenShell(MeshBuilder& m) {
  auto shell = m.Tilted({0, 0.12f, 0.06f}, {-12, 0, 0});
  for (int i = 0; i < 9; i++) {
    // Nine ribs from -1.08 to 1.08 radians, about 62 degrees to either side of upright. The outer
    // ones are shorter, 0.66 against 0.74.
    const float a = (float(i) - 4) * 0.27f;
    const Vec3 way(std::sin(a), std::cos(a), 0);
    const float long_ = 0.74f - 0.02f * std::abs(float(i) - 4);
    // At 0.6 of their length neighbours are 0.12 apart but 0.085 thick to each side, so they merge
    // into one shell. Near the rim they are 0.2 apart and 0.075 thick, which leaves it scalloped.
    m.Tube({Vec4(way * 0.08f, 0.03f), Vec4(way * long_ * 0.6f + Vec3(0, 0, -0.06f), 0.085f),
            Vec4(way * long_, 0.075f), Vec4(way * long_ * 1.09f, 0.025f)},
           {Lerp(Gold, Wood, 0.2f), Lerp(Grain, White, 0.3f), Surface::Glossy}, 9);
  }
  m.Ball({0, 0.03f, 0}, {0.17f, 0.09f, 0.09f}, Shiny(Gold));
}

// The boat in which the player came, at anchor between two rocks. In the water: y = 0 is its surface.
void Landing(MeshBuilder& m) {
  {
    auto boat = m.At({0, 0, 0}, 14);
    Build(m, "sailboat");
  }
  // The feet are at -0.15, under the water. A rock of 0.7 thus rises to 0.55, where the moss below
  // is set.
  Crag(m, {2.3f, -0.15f, 0.7f}, {0.5f, 0.7f, 0.45f}, m.Vary(DarkStone));
  Crag(m, {2.75f, -0.15f, 0.2f}, {0.28f, 0.42f, 0.28f}, m.Vary(Stone));
  Crag(m, {-2.4f, -0.15f, 0.3f}, {0.4f, 0.5f, 0.36f}, m.Vary(DarkStone));
  MossCaps(m, {{2.3f, 0.54f, 0.7f, 0.24f}});
  auto buoy = m.At({-1.7f, 0, -0.9f});
  Build(m, "buoy");
}

constexpr ModelEntry kExpeditionModels[] = {
    {"Decoration_1", Landing, {6, 3}},  // at each of the islands, by its number
    {"Decoration_2", Landing, {6, 3}},
    {"Decoration_3", Landing, {6, 3}},
    {"jungle_tree", JungleTree},
    {"coconut_palm", CoconutPalm},
    {"bamboo", Bamboo},
    {"fallen_trunk", FallenTrunk, {2, 1}},
    {"boulder", Boulder},
    {"great_rock", GreatRock, {2, 2}},
    {"tall_grass", TallGrass},
    {"fruit_bush", FruitBush},
    {"washed_barrels", WashedBarrels},
    {"sunken_chest", SunkenChest},
    {"power_crystal", PowerCrystal},
    {"wild_flowers", WildFlowers},
    {"wild_mushrooms", WildMushrooms},
    {"old_pier", [](MeshBuilder& m) { Build(m, "pier"); }, {2, 4}},
    {"rope_bridge", RopeBridge, {1, 3}},
    {"moss_gate", MossGate, {3, 1}},
    {"shipwreck", Shipwreck, {4, 2}},
    {"stone_idol", StoneIdol, {2, 2}},
    {"explorer_camp", ExplorerCamp, {3, 3}},
    {"coral", BranchedCoral},
    {"treasure_map", TreasureMap},
    {"golden_shell", GoldenShell},
};

}  // namespace

// The table has static storage, so it is still there after the call.
ModelList Expedition() { return kExpeditionModels; }

}  // namespace game
