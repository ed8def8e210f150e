// What fields, animals and trees give.
#include "game/art/Catalogue.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Round.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Pairs of plump grains up the stalk, each with its bristle.
void BristlyEar(MeshBuilder& m) {
  constexpr int kPairs = 5;
  // The shade is drawn once for a whole ear, so its grains match, while Wheat's five calls give
  // five shades.
  const Color grain = m.Vary(Lerp(Gold, Orange, 0.3f), 0.6f), bristle = Lerp(Straw, Gold, 0.3f);
  for (int i = 0; i < kPairs; i++) {
    const float y = 0.075f * float(i);
    for (const float side : {-1.f, 1.f}) {
      auto tilt = m.Tilted({side * 0.04f, y, 0}, {0, 0, -side * 28});
      m.Ball(Vec3(0), {0.036f, 0.062f, 0.04f}, grain);
      m.Tube({{0, 0.05f, 0, 0.008f}, {0, 0.2f, 0, 0.003f}}, bristle, 3);
    }
  }
  // The last grain closes the top where a sixth pair would begin, at 0.075 * 5 = 0.375.
  m.Ball({0, 0.075f * kPairs, 0}, {0.034f, 0.065f, 0.036f}, grain);
  // The bristle starts at 0.42, inside the top grain, which reaches 0.44. These heights are fixed
  // for five pairs, so another kPairs needs new ones.
  m.Tube({{0, 0.42f, 0, 0.008f}, {0, 0.57f, 0, 0.003f}}, bristle, 3);
}

void Wheat(MeshBuilder& m) {
  for (int i = 0; i < 5; i++) {
    // The stalks fan out at -38, -19, 0, 19 and 38 degrees.
    const float lean = float(i - 2) * 19;
    // The pivot is at 0.3, where the sheaf is tied, so the stalks cross there and spread above and
    // below it. Odd and even ones lean to opposite sides in depth, which keeps neighbours from
    // running through each other.
    auto stalk = m.Tilted({0, 0.3f, i % 2 ? 0.05f : -0.05f}, {i % 2 ? 9.f : -9.f, 0, -lean});
    m.Tube({{0, -0.28f, 0, 0.022f}, {0, 0.38f, 0, 0.02f}}, {Straw * Color{0.9f, 0.82f, 0.75f}, Straw}, 5);
    // The ear starts at 0.34 and the stalk ends at 0.38, so the joint is hidden. The 1.25 enlarges
    // the ear alone.
    auto ear = m.Tilted({0, 0.34f, 0}, Vec3(0), Vec3(1.25f));
    BristlyEar(m);
  }
  // The band spans 0.25 to 0.36, round the pivot of the stalks, where the sheaf is at its
  // narrowest.
  m.Lathe({0, 0.25f, 0}, {{0.08f, 0}, {0.13f, 0.03f}, {0.13f, 0.08f}, {0.08f, 0.11f}}, Coral);
  for (float side : {-1.f, 1.f}) {
    auto loop = m.Tilted({side * 0.13f, 0.31f, -0.12f}, {0, 0, side * 18});
    m.Ball(Vec3(0), {0.12f, 0.075f, 0.05f}, Coral);
  }
  m.Ball({0, 0.3f, -0.15f}, Vec3(0.05f), Lerp(Coral, BarnRed, 0.5f));
}

void CornCob(MeshBuilder& m) {
  auto cob = m.Tilted(Vec3(0), {0, 0, -14});
  // The 110 single kernels are made only for the full model. The radius shrinks from 0.18 at the
  // bottom ring to 0.18 * sqrt(0.25) = 0.09 at the top one. The factor 0.75 keeps the value under
  // the root at 0.25 or more.
  for (int ring = 0; m.full && ring < 11; ring++) {
    const float t = float(ring) / 10, radius = 0.18f * std::sqrt(1 - 0.75f * t * t);
    // Odd rings are turned by half a step, 18 degrees, so their kernels sit in the gaps of the
    // rings next to them.
    for (int i = 0; i < 10; i++)
      m.Ball(Round(6.2832f * (float(i) + (ring % 2 ? 0.5f : 0)) / 10, radius, 0.25f + t * 0.68f),
             {0.058f, 0.045f, 0.058f}, Shiny(m.Vary(Grain, 0.6f)));
  }
  // With no kernels over it, the core has to stand for them: it grows from 0.17 to about 0.21 at
  // its widest and takes their colour. The tip keeps its 0.03 in both cases.
  const float core = m.full ? 1 : 1.25f;
  m.Lathe({0, 0.2f, 0}, {{0.13f * core, 0}, {0.17f * core, 0.1f}, {0.11f * core, 0.68f}, {0.03f, 0.76f}},
          m.full ? Gold : Grain);
  // Three husk leaves start at the foot and open outwards: the same direction is stretched by 1,
  // 1.6 and 2.3 while the height goes from 0.15 to 0.74. The fourth number of each point is the
  // thickness, which ends near nothing.
  for (float angle : {-2.6f, -0.5f, 1.5f}) {
    const Vec3 out = Round(angle, 0.13f, 0);
    m.Tube(Curve<Vec4>({{0, 0, 0, 0.05f},
                        Vec4(out + Vec3(0, 0.15f, 0), 0.13f),
                        Vec4(out * 1.6f + Vec3(0, 0.42f, 0), 0.105f),
                        Vec4(out * 2.3f + Vec3(0, 0.74f, 0), 0.01f)},
                       3),
           {Leaf, SunnyGrass});
  }
}

void Carrot(MeshBuilder& m) {
  auto root = m.Tilted({0.1f, 0, 0}, {0, 0, -28});
  m.Lathe(
      Vec3(0),
      Curve<Vec2>(
          {{0.01f, 0}, {0.08f, 0.16f}, {0.14f, 0.42f}, {0.165f, 0.58f}, {0.11f, 0.68f}, {0.03f, 0.69f}}, 3),
      Shiny(Orange));
  for (float y : {0.24f, 0.4f, 0.53f}) {
    // Comparing floats with == holds here because y is an unchanged copy of the same literal. The
    // middle mark goes to one side and the two others to the opposite one.
    const float side = y == 0.4f ? 0.05f : -0.03f;
    // The depth grows with y as the root does: about -0.11 at height 0.24 and -0.15 at 0.53. A
    // fixed depth would bury the upper marks or leave the lower ones hanging in front.
    m.Ball({side, y, -0.075f - y * 0.145f}, {0.055f, 0.012f, 0.015f}, Orange * Color{0.82f, 0.75f, 0.7f});
  }
  for (int i = 0; i < 5; i++) {
    // The leaves lean from -0.2 to 0.2. The lean is scaled by 0.3 at the root, 1 in the middle and
    // 2.1 at the tip, so they leave one spot and spread. The outermost tips end at 0.96, the
    // middle one at 1.04.
    const float lean = float(i - 2) * 0.1f;
    m.Tube(Curve<Vec4>({{lean * 0.3f, 0.64f, 0, 0.022f},
                        {lean, 0.84f, float(i % 2) * 0.05f, 0.055f},
                        {lean * 2.1f, 1.04f - std::abs(lean) * 0.4f, float(i % 2) * 0.07f, 0.01f}},
                       3),
           {Leaf, SunnyGrass});
  }
}

void Tomato(MeshBuilder& m) {
  // The profile lists radius and height from the bottom up. It climbs to 0.68 and then drops to
  // 0.63 at the axis, which makes the hollow that the stalk stands in.
  m.Lathe(
      Vec3(0),
      Curve<Vec2>(
          {{0.1f, 0.02f}, {0.3f, 0.06f}, {0.44f, 0.32f}, {0.34f, 0.62f}, {0.12f, 0.68f}, {0.02f, 0.63f}}, 3),
      Shiny(Coral));
  for (int i = 0; i < 5; i++) {
    // 1.2566 is a fifth of a full turn in radians.
    const float angle = float(i) * 1.2566f + 0.3f;
    // Each sepal rises from 0.67 to 0.7 and falls back to 0.66 further out, so that it arches over
    // the shoulder of the fruit.
    m.Tube({Vec4(0, 0.67f, 0, 0.03f), Vec4(Round(angle, 0.15f, 0.7f), 0.045f),
            Vec4(Round(angle, 0.29f, 0.66f), 0.01f)},
           Leaf, 6);
  }
  m.Tube({{0, 0.66f, 0, 0.03f}, {0.03f, 0.8f, 0, 0.035f}}, Leaf);
}

void Apple(MeshBuilder& m) {
  // Both ends of the profile are drawn in: the lowest point is 0.2 out, not at the middle, and the
  // top sinks from 0.7 to 0.62. The stalk begins at that same 0.62.
  m.Lathe(Vec3(0),
          Curve<Vec2>({{0.1f, 0.03f},
                       {0.2f, 0.01f},
                       {0.34f, 0.2f},
                       {0.4f, 0.46f},
                       {0.3f, 0.69f},
                       {0.12f, 0.7f},
                       {0.02f, 0.62f}},
                      3),
          Shiny(Coral));
  m.Tube({{0, 0.62f, 0, 0.025f}, {0.03f, 0.75f, 0, 0.025f}, {0.08f, 0.86f, 0, 0.03f}}, DarkWood);
  // The leaf turns about its middle. Its near end, some 0.14 back towards the axis, lands on the
  // bent stalk, so moving one means moving the other.
  auto leaf = m.Tilted({0.2f, 0.83f, 0}, {0, 0, 18});
  m.Ball(Vec3(0), {0.15f, 0.045f, 0.08f}, {Leaf, SunnyGrass});
}

void Strawberry(MeshBuilder& m) {
  m.Lathe(Vec3(0),
          Curve<Vec2>(
              {{0.03f, 0}, {0.2f, 0.16f}, {0.34f, 0.44f}, {0.31f, 0.6f}, {0.12f, 0.69f}, {0.02f, 0.69f}}, 3),
          Shiny(Coral));
  // The seeds are left out of the simpler model. The full one has rows of 5, 6, 7 and 8, 26 in
  // all, since the fruit widens upwards.
  for (int row = 0; m.full && row < 4; row++) {
    // The four radii are read off the body's profile at heights 0.14, 0.27, 0.4 and 0.53, so that
    // the seeds lie on its skin. The array is indexed by row without a check, so another row needs
    // another radius.
    const float y = 0.14f + 0.13f * float(row), out = std::array{0.185f, 0.28f, 0.337f, 0.34f}[row];
    for (int i = 0; i < 5 + row; i++)
      m.Ball(Round(6.283f * (float(i) + (row % 2 ? 0.5f : 0)) / float(5 + row), out, y),
             {0.016f, 0.026f, 0.016f}, Grain);
  }
  for (int i = 0; i < 6; i++)
    m.Tube({Vec4(0, 0.7f, 0, 0.04f), Vec4(Round(float(i) * 1.05f, 0.16f, 0.72f), 0.05f),
            Vec4(Round(float(i) * 1.05f, 0.3f, 0.65f), 0.01f)},
           {Leaf, SunnyGrass}, 6);
  m.Tube({{0, 0.7f, 0, 0.025f}, {0.04f, 0.86f, 0, 0.03f}}, Leaf);
}

void Potatoes(MeshBuilder& m) {
  const Color skin = Lerp(LightWood, Straw, 0.25f);
  m.Ball({-0.13f, 0.22f, 0.06f}, {0.33f, 0.22f, 0.23f}, {skin * Color{0.9f, 0.85f, 0.82f}, skin}, 0.07f);
  m.Ball({0.25f, 0.16f, -0.14f}, {0.23f, 0.165f, 0.18f},
         {skin * Color{0.9f, 0.85f, 0.82f}, Lerp(skin, Cream, 0.25f)}, 0.07f);
  // The eyes lie on the skins of the two balls above, the first two on the large potato and the
  // others on the small one. For the first, the squared offsets over the squared radii add up to
  // about 0.97, where 1 is the surface. They have to move with their potato.
  for (Vec3 p : {Vec3(-0.2f, 0.3f, -0.145f), Vec3(0.02f, 0.2f, -0.15f), Vec3(0.22f, 0.2f, -0.315f),
                 Vec3(0.36f, 0.13f, -0.29f)})
    m.Ball(p, {0.026f, 0.018f, 0.02f}, Wood);
}

void Cotton(MeshBuilder& m) {
  m.Tube({{0.06f, 0, 0, 0.03f}, {0, 0.3f, 0, 0.035f}}, DarkWood);
  // Each entry is a middle and, last, a radius. The balls overlap deeply so that they read as one
  // boll.
  const Vec4 balls[] = {{-0.19f, 0.5f, -0.05f, 0.22f},
                        {0.19f, 0.5f, -0.05f, 0.22f},
                        {0, 0.71f, 0, 0.22f},
                        {0, 0.5f, 0.15f, 0.19f},
                        {0, 0.5f, -0.13f, 0.18f}};
  m.Puffs(balls, White, 0.05f);
  // The dry husk reaches from below the boll out to 0.36 at height 0.44, so its points show past
  // the white. The angles are uneven on purpose of look only and carry no other rule.
  for (float a : {-2.7f, -2.f, -1.15f, -0.4f, 1.5f})
    m.Tube({{0, 0.25f, 0, 0.03f}, Vec4(Round(a, 0.2f, 0.3f), 0.055f), Vec4(Round(a, 0.36f, 0.44f), 0.01f)},
           Wood, 6);
}

void Cane(MeshBuilder& m) {
  for (float x : {-0.17f, 0.f, 0.17f}) {
    // The outer canes lean by about 10 degrees to opposite sides, and the middle one stands
    // upright, 0.1 in front. Testing x against 0 is exact, as x comes straight from the list.
    auto cane = m.Tilted({x, 0, x == 0 ? -0.1f : 0}, {0, 0, -x * 60});
    for (int i = 0; i < 4; i++) {
      const float y = float(i) * 0.19f;
      // One joint ends at y + 0.19, where the next begins, and both are 0.088 wide there against
      // 0.075 between. That makes the knuckles. The shade is varied joint by joint.
      m.Tube({{0, y, 0, 0.088f},
              {0, y + 0.025f, 0, 0.075f},
              {0, y + 0.165f, 0, 0.075f},
              {0, y + 0.19f, 0, 0.088f}},
             m.Vary(Lerp(Leaf, Straw, 0.5f), 0.7f), 10);
    }
    // The topmost joint ends at 0.76. The disc goes from 0.755 to 0.767, so the pale cut shows
    // just above it.
    m.Lathe({0, 0.755f, 0}, {{0.07f, 0}, {0.06f, 0.012f}}, Cream);
    // The x * side term lifts the leaf on the outer side and lowers the one on the inner side. For
    // the cane at 0.17 their tips are at 1.1 and 0.76; the middle cane has both at 0.93.
    for (float side : {-1.f, 1.f})
      m.Tube(Curve<Vec4>({{side * 0.05f, 0.7f, 0, 0.02f},
                          {side * 0.15f, 0.92f, 0, 0.04f},
                          {side * 0.33f, 0.93f + x * side, 0, 0.008f}},
                         3),
             {Leaf, SunnyGrass}, 6);
  }
}

void Sunflower(MeshBuilder& m) {
  m.Tube(Curve<Vec4>({{0.08f, 0, 0.05f, 0.04f}, {-0.02f, 0.25f, 0.05f, 0.04f}, {0, 0.6f, 0.04f, 0.04f}}),
         Leaf);
  for (float side : {-1.f, 1.f}) {
    // The leaves sit at different heights, 0.13 and 0.19, so the plant is not a mirror image of
    // itself.
    auto leaf = m.Tilted({side * 0.18f, 0.16f + side * 0.03f, 0}, {0, 0, side * 30});
    m.Ball(Vec3(0), {0.17f, 0.03f, 0.09f}, {Leaf, SunnyGrass});
  }
  // The flower is built lying flat, with its face up, and this tilt turns the face to the front.
  // What follows in this method is in the head's own axes.
  auto head = m.Tilted({0, 0.62f, 0}, {-78, 0, 0});
  for (int ring = 0; ring < 2; ring++)
    for (int i = 0; i < 13; i++) {
      // Thirteen steps of 27.7 degrees make a full turn. The second ring is shifted by half a step
      // and raised by 4 degrees instead of 14, so its petals fill the gaps at another level.
      auto petal = m.Tilted(Vec3(0), {0, (float(i) + float(ring) * 0.5f) * 27.7f, ring ? 4.f : 14.f});
      m.Ball({0.29f, 0.01f, 0}, {0.13f, 0.02f, 0.06f}, ring ? Grain : Gold);
    }
  m.Lathe(Vec3(0), Curve<Vec2>({{0.2f, -0.03f}, {0.23f, 0.03f}, {0.15f, 0.08f}, {0.02f, 0.09f}}, 3),
          Chocolate);
  for (int i = 0; i < 22; i++) {
    // Turning by 2.4 radians, close to the golden angle, keeps the seeds from lining up in spokes.
    // The square root gives equal areas equal numbers: without it they would crowd in the middle.
    // The radius runs from about 0.03 to 0.19.
    const float out = 0.19f * std::sqrt((float(i) + 0.5f) / 22);
    // The height falls by 0.15 of the radius, to follow the domed disc.
    m.Ball(Round(float(i) * 2.4f, out, 0.09f - out * 0.15f), Vec3(0.022f), Lerp(Chocolate, Gold, 0.35f));
  }
}

void Grapes(MeshBuilder& m) {
  // A row holds the height, the radius and the number of grapes, which is a float only to share
  // the array. The lowest has one grape at radius 0, on the axis.
  const float rings[][3] = {
      {0.66f, 0.24f, 7}, {0.52f, 0.23f, 7}, {0.38f, 0.17f, 5}, {0.24f, 0.09f, 3}, {0.11f, 0, 1}};
  // The five rows give 7 + 7 + 5 + 3 + 1 = 23 grapes, with the odd rows turned by half a step. The
  // limit of 5 has to match the table.
  for (int r = 0; r < 5; r++)
    for (int i = 0; i < int(rings[r][2]); i++)
      m.Ball(Round(6.283f * (float(i) + (r % 2 ? 0.5f : 0)) / rings[r][2], rings[r][1], rings[r][0]),
             Vec3(0.115f), Shiny(m.Vary(Lerp(Plum, Lilac, 0.25f), 0.8f)));
  // A dark core behind the grapes, so that nobody looks through the gaps between them.
  m.Ball({0, 0.55f, 0}, {0.2f, 0.25f, 0.2f}, Plum);
  m.Tube({{0, 0.7f, 0, 0.03f}, {0, 0.88f, 0, 0.03f}, {0.08f, 1, 0, 0.035f}}, DarkWood);
  auto leaf = m.Tilted({-0.17f, 0.84f, -0.08f}, {-30, 0, -16});
  const Vec4 lobes[] = {{-0.1f, 0, 0, 0.11f}, {0.05f, 0, -0.07f, 0.1f}, {0.04f, 0, 0.09f, 0.1f}};
  // The lobes are round balls, squashed to 0.3 of their height. This comes after the tilt so that
  // it acts along the leaf's own axes and flattens the leaf in its own plane.
  auto flat = m.Tilted(Vec3(0), Vec3(0), {1.2f, 0.3f, 1.2f});
  m.Puffs(lobes, {Leaf, SunnyGrass});
}

void Cocoa(MeshBuilder& m) {
  auto pod = m.Tilted({0.05f, 0.32f, 0}, {0, 0, 32});
  for (int i = 0; i < 8; i++) {  // ribs
    const float angle = float(i) * 0.785f;
    // The pod has no body of its own: the ribs close it by overlapping. Where they are 0.17 from
    // the axis, neighbours lie 0.13 apart but are 0.09 thick on either side. Thinner ribs or fewer
    // of them would open slits.
    m.Tube(Curve<Vec4>({Vec4(-0.5f, 0, 0, 0.02f),
                        {-0.28f, std::cos(angle) * 0.15f, std::sin(angle) * 0.15f, 0.08f},
                        {0.1f, std::cos(angle) * 0.17f, std::sin(angle) * 0.17f, 0.09f},
                        {0.44f, std::cos(angle) * 0.04f, std::sin(angle) * 0.04f, 0.04f}},
                       3),
           Shiny(i % 2 ? Lerp(Orange, Coral, 0.4f) : Lerp(Orange, Chocolate, 0.35f)), 8);
  }
  m.Tube({{0.42f, 0, 0, 0.04f}, {0.56f, 0.03f, 0, 0.035f}}, DarkWood);
  for (Vec3 p : {Vec3(-0.24f, -0.26f, -0.22f), Vec3(0, -0.29f, -0.26f), Vec3(0.17f, -0.42f, -0.2f)})
    m.Ball(p, {0.1f, 0.065f, 0.07f}, Shiny(Chocolate));
}

void Pepper(MeshBuilder& m) {
  m.Tube(Curve<Vec4>({{-0.4f, 0.09f, 0, 0.015f},
                      {-0.2f, 0.12f, 0, 0.075f},
                      {0.06f, 0.36f, 0, 0.13f},
                      {0.16f, 0.66f, 0, 0.15f},
                      {0.17f, 0.74f, 0, 0.09f}}),
         Shiny(Lerp(Coral, BarnRed, 0.6f)));
  // The cap is centred on the upper end of the fruit, at x 0.17, and is wider than that end, 0.13
  // against 0.09, so it covers where the tube stops.
  m.Lathe({0.17f, 0.7f, 0}, {{0.13f, -0.02f}, {0.13f, 0.03f}, {0.05f, 0.08f}}, Leaf);
  m.Tube({{0.17f, 0.75f, 0, 0.035f}, {0.19f, 0.88f, 0, 0.03f}, {0.27f, 0.97f, 0, 0.035f}}, Leaf);
}

void Eggs(MeshBuilder& m) {
  const Color shells[] = {White, Lerp(Peach, Fawn, 0.2f), Peach};
  const Vec3 places[] = {{-0.26f, 0, 0.1f}, {0.05f, 0, -0.17f}, {0.33f, 0, 0.12f}};
  for (int i = 0; i < 3; i++) {
    // The eggs lean by 13, 0 and -13 degrees about their feet.
    auto egg = m.Tilted(places[i], {0, 0, float(1 - i) * 13});
    // The widest point is at 0.23 of a height of 0.6, below the middle, which gives the blunt and
    // the pointed end.
    m.Lathe(Vec3(0),
            Curve<Vec2>({{0.02f, 0}, {0.16f, 0.05f}, {0.235f, 0.23f}, {0.17f, 0.46f}, {0.02f, 0.6f}}, 4),
            {shells[i] * Color{0.93f, 0.89f, 0.88f}, shells[i]});
  }
}

void Wool(MeshBuilder& m) {
  // The string below is worked out from these same balls, so a change here carries over to it.
  const Vec4 fleece[] = {{-0.24f, 0.22f, 0, 0.22f}, {0.24f, 0.22f, 0, 0.22f},       {0, 0.22f, -0.17f, 0.22f},
                         {0, 0.22f, 0.18f, 0.22f},  {-0.13f, 0.45f, -0.02f, 0.22f}, {0.15f, 0.45f, 0, 0.21f},
                         {0, 0.6f, 0, 0.16f}};
  m.Puffs(fleece, {White * Color{0.93f, 0.9f, 0.92f}, White}, 0.05f);
  // The string round it, without which it would be taken for cotton, hugs the fleece.
  constexpr float kHeight = 0.33f;
  std::vector<Vec4> string;
  // Both 0 and 40 are included: the last point falls on the first again and closes the loop.
  for (int i = 0; i <= 40; i++) {
    const float turn = 2 * glm::pi<float>() * float(i) / 40;
    const Vec2 way(std::cos(turn), std::sin(turn));
    float reach = 0;
    for (const Vec4& ball : fleece) {
      // This splits the ball's middle, seen from above, into the part along the ray from the axis
      // and the part beside it.
      const float along = ball.x * way.x + ball.z * way.y, beside = ball.x * way.y - ball.z * way.x;
      // What is left of the squared radius after the height and the sideways offset is the square
      // of half the ray's path through the ball. Zero or less means that the ray misses it, and
      // the root must not be taken.
      const float left = ball.w * ball.w - (ball.y - kHeight) * (ball.y - kHeight) - beside * beside;
      // The far crossing counts, and the furthest of all balls wins. Along +x the ball at 0.24
      // gives 0.24 + sqrt(0.0484 - 0.0121), about 0.43. The axis at this height lies inside one of
      // the upper balls, so a ray always finds something and reach does not stay 0.
      if (left > 0) reach = std::max(reach, along + std::sqrt(left));
    }
    // The string's middle is right on the surface, so half of its 0.04 is sunk in the wool.
    string.push_back({reach * way.x, kHeight, reach * way.y, 0.04f});
  }
  m.Tube(string, Coral, 8);
  for (Vec3 p : {Vec3(-0.16f, 0.5f, -0.2f), Vec3(0.2f, 0.3f, -0.2f), Vec3(-0.02f, 0.25f, -0.38f)}) {
    std::vector<Vec4> curl;
    // Nine points at 0.7 radians go round a little less than once, while the radius grows from
    // 0.02 to 0.076. That is the curl.
    for (int i = 0; i < 9; i++)
      curl.push_back(Vec4(
          p + Vec3(std::cos(float(i) * 0.7f), std::sin(float(i) * 0.7f), 0) * (0.02f + 0.007f * float(i)),
          0.017f));
    m.Tube(curl, White * Color{0.86f, 0.82f, 0.86f}, 5);
  }
}

void Feathers(MeshBuilder& m) {
  for (int i = 0; i < 3; i++) {
    // The feathers share a foot and fan out by 34, 0 and -34 degrees. The middle one is moved 0.12
    // forward, so that it lies over the others and does not cut through them.
    auto feather = m.Tilted({float(i - 1) * 0.1f, 0, float(i % 2) * -0.12f}, {0, 0, float(1 - i) * 34});
    m.Tube(Curve<Vec4>({{0, 0, 0, 0.014f}, {0, 0.4f, 0, 0.018f}, {0.05f, 0.9f, 0, 0.008f}}, 3), LightWood, 5);
    // The vane begins at 0.24 and leaves the quill bare below. It is lopsided because the shaft
    // bends to x 0.05 near the top.
    const Vec2 vane[] = {{0, 0.24f},     {0.13f, 0.34f},  {0.17f, 0.6f},  {0.12f, 0.84f},
                         {0.05f, 0.96f}, {-0.06f, 0.84f}, {-0.13f, 0.6f}, {-0.11f, 0.36f}};
    m.Plate(vane, 0.03f, i == 1 ? White : Lerp(White, Glass, 0.35f), 0.015f);
  }
}

void FelledLog(MeshBuilder& m) {
  // The cut end is made of nested tubes. The bark starts at z -0.4, and the ones that follow are
  // thinner and start a little further out, at -0.415, -0.425 and -0.433. Each therefore shows as
  // a ring round the next; equal starts would make the faces fight.
  m.Tube({{0, 0, -0.4f, 0.18f}, {0, 0, 0.42f, 0.18f}}, m.Vary(Wood * Color{0.88f, 0.82f, 0.8f}), 12);
  m.Tube({{0, 0, -0.415f, 0.15f}, {0, 0, -0.38f, 0.155f}}, Lerp(LightWood, Cream, 0.25f), 12);
  m.Tube({{0, 0, -0.425f, 0.085f}, {0, 0, -0.38f, 0.09f}}, Wood, 10);
  m.Tube({{0, 0, -0.433f, 0.05f}, {0, 0, -0.38f, 0.055f}}, Lerp(LightWood, Cream, 0.25f), 10);
}

void Logs(MeshBuilder& m) {
  // The lower two logs lie at height 0.18, which is their radius, so they touch the ground.
  for (Vec2 p : {Vec2(-0.22f, 0.18f), Vec2(0.22f, 0.18f), Vec2(0, 0.53f)}) {
    auto log = m.At({p.x, p.y, 0}, -12);
    FelledLog(m);
  }
}

void Stones(MeshBuilder& m) {
  // The two large stones reach 0.01 below the ground, so that their round undersides do not seem
  // to balance on a point.
  m.Ball({-0.14f, 0.24f, 0.05f}, {0.34f, 0.25f, 0.26f}, {DarkStone, Lerp(Stone, White, 0.2f)}, 0.14f);
  m.Ball({0.28f, 0.17f, -0.1f}, {0.23f, 0.18f, 0.2f}, {DarkStone, Stone}, 0.16f);
  m.Ball({0, 0.1f, -0.3f}, {0.14f, 0.1f, 0.12f}, Lerp(Stone, White, 0.2f), 0.14f);
}

void Grass(MeshBuilder& m) {
  for (int i = 0; i < 13; i++) {
    // The angle step keeps the blades from lining up, as in the sunflower. Later blades go further
    // out and end lower: the first tip is at radius 0.09 and height 0.87, the last at about 0.48
    // and 0.72.
    const float angle = float(i) * 2.4f, out = 0.07f + 0.025f * float(i);
    m.Tube(Curve<Vec4>({{0, 0, 0, 0.035f},
                        Vec4(Round(angle, out * 0.5f, 0.45f), 0.045f),
                        Vec4(Round(angle, out * 1.3f, 0.9f - out * 0.5f), 0.006f)},
                       3),
           {Leaf, SunnyGrass}, 6);
  }
  // The tie sits low, at 0.2, where the blades are still close together.
  m.Ring({0, 0.2f, 0}, 0.1f, 0.035f, Straw);
}

void Bloom(MeshBuilder& m) {
  m.Tube(Curve<Vec4>({{0.06f, 0, 0.03f, 0.03f}, {0, 0.3f, 0.02f, 0.03f}, {0, 0.6f, 0.02f, 0.03f}}), Leaf);
  auto leaf = m.Tilted({0.16f, 0.2f, 0}, {0, 0, 30});
  m.Ball(Vec3(0), {0.15f, 0.03f, 0.07f}, {Leaf, SunnyGrass});
  auto head = m.Tilted({0, 0.64f, 0}, {-70, 0, 0});
  for (int i = 0; i < 6; i++) {
    auto petal = m.Tilted(Vec3(0), {0, float(i) * 60, 12});
    m.Ball({0.19f, 0, 0}, {0.15f, 0.04f, 0.11f}, {Blossom, Lerp(Blossom, White, 0.2f)});
  }
  m.Ball({0, 0.04f, 0}, {0.1f, 0.06f, 0.1f}, Grain);
}

void Mushrooms(MeshBuilder& m) {
  for (Vec3 p : {Vec3(-0.1f, 0, 0.05f), Vec3(0.27f, 0, -0.12f)}) {
    // One builder serves both: the mushroom on the right is the same at 0.6 of the size.
    auto one = m.At(p, 0, p.x < 0 ? 1 : 0.6f);
    m.Lathe(Vec3(0), Curve<Vec2>({{0.13f, 0}, {0.12f, 0.2f}, {0.1f, 0.42f}}, 3), Cream);
    m.Lathe({0, 0.36f, 0},
            Curve<Vec2>({{0.12f, 0.05f}, {0.34f, 0}, {0.36f, 0.08f}, {0.22f, 0.3f}, {0.02f, 0.36f}}, 3),
            Shiny(Coral));
    for (int i = 0; i < 7; i++) {
      // The first spot is on the very top, 0.36 above the cap's foot. The other six alternate
      // between an upper and a lower row. The radii below, 0.255 and 0.335, belong to these
      // heights on the cap's profile and must be changed together with them.
      const float up = i == 0 ? 0.36f : i % 2 ? 0.24f : 0.13f;
      m.Ball(Round(float(i) * 1.05f - 2,
                   i == 0  ? 0
                   : i % 2 ? 0.255f
                           : 0.335f,
                   0.36f + up),
             {0.05f, 0.035f, 0.05f}, White);
    }
  }
}

void Vine(MeshBuilder& m) {
  std::vector<Vec4> line;
  for (int i = 0; i <= 40; i++) {
    // 12.6 radians are two turns. Meanwhile the radius shrinks from 0.36 to 0.28 and the height
    // climbs from 0.1 to 0.5, so the coils do not meet.
    const float t = float(i) / 40, angle = t * 12.6f;
    line.push_back({std::cos(angle) * (0.36f - 0.08f * t), 0.1f + t * 0.4f,
                    std::sin(angle) * (0.36f - 0.08f * t), 0.045f});
  }
  m.Tube(line, {Lerp(Leaf, Wood, 0.5f), Leaf}, 7);
  for (int i = 0; i < 7; i++) {
    // The points used are 2, 8 and so on to 38, within the 41 of the line. More leaves or a wider
    // step have to stay inside it.
    const Vec4 p = line[i * 6 + 2];
    // Only x and z are stretched, which pushes the leaf out from the coil and keeps it at its
    // height. The dice give the tilt, so leaves differ.
    auto leaf = m.Tilted(Vec3(p) * Vec3(1.15f, 1, 1.15f), {m.dice.Around(30), float(i) * 70, 25});
    m.Ball(Vec3(0), {0.12f, 0.025f, 0.08f}, {Leaf, SunnyGrass});
  }
}

void Wreath(MeshBuilder& m) {
  // The wreath is made lying flat and then stood up almost straight, so y below means towards the
  // viewer.
  auto ring = m.Tilted({0, 0.5f, 0}, {-80, 0, 0});
  m.Ring(Vec3(0), 0.34f, 0.085f, Leaf);
  const Color petals[] = {Blossom, White, Grain, Coral, Lilac};
  for (int i = 0; i < 10; i++) {
    // Ten flowers at 36 degrees sit on the ring's own radius of 0.34. The 0.07 lifts them to the
    // face of the ring, which is 0.085 thick.
    const Vec3 p = Round(float(i) * 0.6283f, 0.34f, 0.07f);
    for (int k = 0; k < 5; k++)
      m.Ball(p + Round(float(k) * 1.2566f, 0.055f, 0), {0.045f, 0.025f, 0.045f}, petals[i % 5]);
    // The two flowers with Grain petals, 2 and 7, get an Orange middle where the others have Gold.
    m.Ball(p + Vec3(0, 0.02f, 0), Vec3(0.03f), i % 5 == 2 ? Orange : Gold);
  }
}

void FruitBasket(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.3f, 0}, {0.36f, 0.08f}, {0.43f, 0.32f}, {0.38f, 0.33f}}, {Wood, LightWood});
  // The hoops widen with height as the basket does: at 0.32 the radius is 0.345 + 0.09, about
  // 0.43, the same as the wall there.
  for (float y : {0.06f, 0.19f, 0.32f}) m.Ring({0, y, 0}, 0.345f + y * 0.28f, 0.035f, m.Vary(LightWood));
  const Color fruit[] = {Coral, Orange, Leaf, Coral, Grain, Orange};
  // The fruits are 0.2 from their neighbours and 0.14 in radius, so they run into each other and
  // leave no view of the empty basket.
  for (int i = 0; i < 6; i++) m.Ball(Round(float(i) * 1.047f, 0.2f, 0.37f), Vec3(0.14f), Shiny(fruit[i]));
  m.Ball({0, 0.48f, 0}, Vec3(0.14f), Shiny(Plum));
  // The handle's ends lie at the wall, just below the rim, so no open tube end shows.
  m.Tube(Curve<Vec4>({{-0.42f, 0.3f, 0, 0.03f},
                      {-0.3f, 0.72f, 0, 0.03f},
                      {0, 0.88f, 0, 0.03f},
                      {0.3f, 0.72f, 0, 0.03f},
                      {0.42f, 0.3f, 0, 0.03f}}),
         LightWood);
}

void Rotten(MeshBuilder& m) {
  const Color brown = Lerp(DarkWood, Leaf, 0.25f);
  m.Lathe(Vec3(0), Curve<Vec2>({{0.1f, 0}, {0.36f, 0.08f}, {0.4f, 0.32f}, {0.28f, 0.52f}, {0.02f, 0.5f}}, 3),
          {brown * Color{0.85f, 0.85f, 0.9f}, brown});
  m.Tube({{0, 0.46f, 0, 0.025f}, {0.06f, 0.62f, 0, 0.03f}}, DarkWood);
  for (Vec3 p : {Vec3(-0.2f, 0.32f, -0.28f), Vec3(0.12f, 0.2f, -0.35f), Vec3(0.2f, 0.42f, -0.2f)})
    m.Ball(p, {0.08f, 0.07f, 0.05f}, Lerp(Leaf, Straw, 0.5f));
  // The wisps begin at 0.6, above the fruit's 0.52, and do not touch it. They sway to 0.06 and
  // back to -0.04 and thin out to 0.005.
  for (float x : {-0.24f, 0.05f, 0.3f})
    m.Tube(Curve<Vec4>({{x, 0.6f, 0, 0.02f},
                        {x + 0.06f, 0.72f, 0, 0.025f},
                        {x - 0.04f, 0.84f, 0, 0.02f},
                        {x + 0.03f, 0.97f, 0, 0.005f}}),
           Lerp(Leaf, Stone, 0.5f), 6);
}

// Several names may share one builder, as oak and island_log do. Some names are also asked for by
// the food models, which place a carrot, a grape or a strawberry on top of their own, so renaming
// an entry here affects them too.
constexpr ModelEntry kHarvestModels[] = {
    {"wheat", Wheat},
    {"corn", CornCob},
    {"carrot", Carrot},
    {"pumpkin", [](MeshBuilder& m) { Gourd(m, 0.46f, Shiny(Orange)); }},
    {"tomato", Tomato},
    {"sugarcane", Cane},
    {"cotton", Cotton},
    {"strawberry", Strawberry},
    {"potato", Potatoes},
    {"sunflower", Sunflower},
    {"grape", Grapes},
    {"cocoa", Cocoa},
    {"pepper", Pepper},
    {"apple", Apple},
    {"milk", [](MeshBuilder& m) { Bottle(m, White, Teal, Lerp(Glass, White, 0.3f)); }},
    {"egg", Eggs},
    {"wool", Wool},
    {"duck_down", Feathers},
    {"oak", Logs},
    {"island_log", Logs},
    {"felled_log", FelledLog},
    {"island_stone", Stones},
    {"island_grass", Grass},
    {"island_fruit", Apple},
    {"island_flower", Bloom},
    {"island_mushroom", Mushrooms},
    {"island_vine", Vine},
    {"island_floral_wreath", Wreath},
    {"island_fruit_basket", FruitBasket},
    {"putrefaction", Rotten},
};

}  // namespace

// The table has static storage, so a list that merely points into it stays good after the return.
ModelList Harvest() { return kHarvestModels; }

}  // namespace game
