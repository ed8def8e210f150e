// Land that is still wild, the clouds over it, and buildings that are still going up.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Greenery.h"

namespace game {
namespace {

using namespace palette;

// Scaffolds are scaled to three quarters when they are set up.
constexpr float SetUp = 1 / 0.75f;

// Two scales cancel out: everything is drawn 4/3 too large here, and the later scaling to three
// quarters brings it back. For 3 cells size is 2.7, drawn as 3.6 and 2.7 again once set up, which
// leaves 0.15 free at each edge.
void Scaffold(MeshBuilder& m, Vec2 cells) {
  auto scaled = m.At(Vec3(0), 0, SetUp);
  const Vec2 size = cells - 0.3f;
  m.Box({0, -0.02f, 0}, {size.x, 0.09f, size.y}, {Path, SunnyPath}, 0.03f);
  StoneFoot(m, size - 0.35f);
  // Only the shorter side counts, so a long site grows no taller: 2 by 2 and 2 by 3 cells both
  // give 1.4, 3 by 4 gives 1.75.
  const float height = 0.7f + 0.35f * std::min(cells.x, cells.y);
  for (float x : {-1.f, 1.f})
    for (float z : {-1.f, 1.f})
      m.Box({x * (size.x / 2 - 0.12f), 0, z * (size.y / 2 - 0.12f)}, {0.1f, height, 0.1f}, m.Vary(Wood));
  // Each wall is drawn as if it were the front one, along x at z = -away, and the frame turns it
  // into place. Length and distance swap on odd sides: 2 by 3 cells have a size of 1.7 by 2.7, so
  // side 0 is 1.7 long and 1.23 from the middle, side 1 is 2.7 long and 0.73 from it.
  for (int side = 0; side < 4; side++) {
    auto wall = m.At(Vec3(0), float(side) * 90);
    const float length = side % 2 ? size.y : size.x, away = (side % 2 ? size.x : size.y) / 2 - 0.12f;
    for (float y : {0.45f, 0.95f})
      m.Beam({-length / 2, height * y, -away - 0.06f}, {length / 2, height * y, -away - 0.06f}, 0.06f, 0.08f,
             m.Vary(LightWood));
    m.Beam({-length / 2 + 0.15f, 0.1f, -away - 0.09f}, {length / 2 - 0.15f, height * 0.9f, -away - 0.09f},
           0.05f, 0.07f, m.Vary(LightWood));
    // Whole boards only: a length of 1.7 takes 5 and the rest stays bare. They lie just above the
    // lower rail, at 0.47 of the height against its 0.45.
    for (int i = 0; i < int(length / 0.3f); i++)
      m.Box({(float(i) + 0.7f) * 0.3f - length / 2, height * 0.47f, -away + 0.08f}, {0.27f, 0.05f, 0.3f},
            m.Vary(LightWood, 1.2f), 0.015f);
  }
  {
    // Integer division stacks the planks: i / 2 gives the layers 0, 0, 1, 1, 2, and i % 2 lays two
    // side by side.
    auto planks = m.At({0.1f, 0.06f, 0}, 25);
    for (int i = 0; i < 5; i++)
      m.Box({0, float(i / 2) * 0.08f, float(i % 2) * 0.18f - 0.1f}, {0.9f, 0.07f, 0.16f},
            m.Vary(LightWood, 1.3f), 0.012f);
  }
  // The foot stands 0.12 outside the slab, and the 14 degrees lean the top towards the wall.
  auto ladder = m.Tilted({size.x * 0.28f, 0, -size.y / 2 - 0.12f}, {14, 0, 0});
  for (float x : {-0.12f, 0.12f}) m.Box({x, 0, 0}, {0.045f, height * 1.05f, 0.045f}, Wood, 0.01f);
  for (int i = 1; i < int(height / 0.2f); i++)
    m.Box({0, float(i) * 0.2f, 0}, {0.26f, 0.035f, 0.035f}, LightWood, 0.01f);
}

// A sign with a lock on a plot of three by three cells that nobody has cleared yet.
void LockSign(MeshBuilder& m) {
  SignBoard(m, {0.66f, 0.52f}, 0.42f);
  auto lock = m.At({0, 0.5f, -0.1f}, 0, 0.36f);
  Build(m, "lock");
}

// Round a plot that is for sale, with the sign and a lantern at the corner that is seen best. It only glows:
// a whole wood of plots would lie in lamplight.
void Stakes(MeshBuilder& m) {
  constexpr float Half = 1.4f;
  // Each side sets a stake at its start and its middle but none at its end, where the next side's
  // first one stands. That makes eight stakes without doubles, and eight ropes that close the
  // ring.
  for (int side = 0; side < 4; side++) {
    auto edge = m.At(Vec3(0), float(side) * 90);
    for (float x : {-Half, 0.f}) {
      m.Tube({{x, -0.02f, -Half, 0.05f}, {x + m.dice.Around(0.02f), 0.46f, -Half, 0.045f}}, m.Vary(Wood), 6);
      m.Tube(Curve<Vec4>({{x, 0.38f, -Half, 0.022f},
                          {x + Half / 2, 0.24f, -Half, 0.022f},
                          {x + Half, 0.38f, -Half, 0.022f}},
                         m.full ? 4 : 2),
             Cream, 4);
    }
  }
  const Vec3 lantern(Half, 0.55f, -Half);
  m.Ball(lantern, {0.08f, 0.1f, 0.08f}, {Lerp(LampLight, White, 0.4f), Surface::Glow});
  auto sign = m.At({0.85f, 0, -1.15f}, -35);
  LockSign(m);
}

// Wide enough to meet those over the next plots. Round heads of all sizes pile up on a flat foot.
void LandCloud(MeshBuilder& m) {
  std::vector<Vec4> puffs{{0, 0.3f, 0, 1.02f}};
  // Each puff is a centre with its radius as the fourth value. One factor scales both height and
  // radius, so a larger head also sits higher. The angle is an even share of the circle, 72
  // degrees for five puffs, shifted by a random part of that share.
  const auto ring = [&](int count, float out, float height, float radius) {
    const float turn = m.dice.Around(1);
    for (int i = 0; i < count; i++) {
      const float angle =
          turn + (float(i) + m.dice.Around(0.2f)) * 2 * std::numbers::pi_v<float> / float(count);
      const float size = m.dice.Between(0.82f, 1.18f);
      puffs.push_back({std::cos(angle) * out, height * size, std::sin(angle) * out, radius * size});
    }
  };
  ring(5, 0.9f, 0.25f, 0.72f);
  ring(9, 1.38f, 0, 0.5f);
  // The frame must be in force before Puffs is called. It stretches the outer ring's usual reach
  // of 1.38 + 0.5 = 1.88 to about 2.1, well past the 1.5 at which a plot of three cells ends.
  auto flat = m.Tilted(Vec3(0), Vec3(0), {1.12f, 0.8f, 1.12f});
  m.Puffs(puffs, {Lerp(Paper, Glass, 0.6f), Paper}, 0, m.full ? 4 : 2);
}

// The turn is drawn after own is made, and Build runs while it still lives, so both fall under it.
void Put(MeshBuilder& m, std::string_view what, Vec2 place, float size = 1) {
  const OwnDice own(m.dice);
  auto frame = m.At({place.x, 0, place.y}, m.dice.Between(0, 360), size);
  Build(m, what);
}

// Tall grass, bushes and stones, and by the number trees or their stumps.
template <int Number>
void Wild(MeshBuilder& m) {
  // Number has to be from 1 to 11, as it picks the tree by Number - 1.
  constexpr std::string_view trees[] = {"tree",         "pine", "birch", "tree", "pine", "tree",
                                        "blossom_tree", "pine", "birch", "tree", "tree"};
  constexpr bool open = Number == 1 || Number == 9 || Number == 11;
  const std::string_view tree = trees[Number - 1];
  const Vec2 corners[] = {{-0.66f, 0.66f}, {0.66f, 0.66f}, {0.66f, -0.66f}, {-0.66f, -0.66f}};
  // One corner differs from the other three, and Number % 4 says which. Wild<7> has blossom trees
  // at corners 0, 1 and 2 and a bush at 3; the open Wild<9> has one stump, at corner 1, and bushes
  // elsewhere.
  for (int i = 0; i < 4; i++) {
    const Vec2 place = corners[i] + Vec2(m.dice.Around(0.1f), m.dice.Around(0.1f));
    if (open ? i == Number % 4 : i != Number % 4)
      Put(m, open ? (Number == 11 ? "rock" : "stump") : tree, place, m.dice.Between(0.85f, 1.05f));
    else
      Put(m, m.dice.Chance(0.5f) ? "bush" : "flower_bush", place);
  }
  Put(m, Number % 2 ? "pebbles" : "flowers", {m.dice.Around(0.5f), m.dice.Around(0.5f)});
  // The grass comes last, so the smaller number in a plain picture leaves the dice for everything
  // above unchanged.
  for (int i = 0; i < (m.full ? 6 : 4); i++)
    Put(m, "grass", {m.dice.Around(0.95f), m.dice.Around(0.95f)}, 1.2f);
}

// The pair beside each scaffold is its cells times 4/3, rounded up, to hold the enlarged drawing:
// 2 gives 3, 3 gives 4, and 4 gives 5.33 and so 6.
constexpr ModelEntry kSiteModels[] = {
    {"TempBuilding2X2",
     [](MeshBuilder& m) {
       Scaffold(m, {2, 2});
     },
     {3, 3}},
    {"TempBuilding2X3",
     [](MeshBuilder& m) {
       Scaffold(m, {2, 3});
     },
     {3, 4}},
    {"TempBuilding3X3",
     [](MeshBuilder& m) {
       Scaffold(m, {3, 3});
     },
     {4, 4}},
    {"TempBuilding3X4",
     [](MeshBuilder& m) {
       Scaffold(m, {3, 4});
     },
     {4, 6}},
    {"TempBuilding4X4",
     [](MeshBuilder& m) {
       Scaffold(m, {4, 4});
     },
     {6, 6}},
    {"lock_sign", LockSign},
    {"plot_stakes", Stakes, {3, 3}},
    {"land_cloud", LandCloud, {6, 6}},
    {"LockedGrid1", Wild<1>, {3, 3}},
    {"LockedGrid2", Wild<2>, {3, 3}},
    {"LockedGrid3", Wild<3>, {3, 3}},
    {"LockedGrid4", Wild<4>, {3, 3}},
    {"LockedGrid5", Wild<5>, {3, 3}},
    {"LockedGrid6", Wild<6>, {3, 3}},
    {"LockedGrid7", Wild<7>, {3, 3}},
    {"LockedGrid8", Wild<8>, {3, 3}},
    {"LockedGrid9", Wild<9>, {3, 3}},
    {"LockedGrid10", Wild<10>, {3, 3}},
    {"LockedGrid11", Wild<11>, {3, 3}},
};

}  // namespace

ModelList Sites() { return kSiteModels; }

}  // namespace game
