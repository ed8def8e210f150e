// What players win, spend and collect.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Emblem.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Builds the meshes of coins, gems, chests, medals, tickets and shop packs, and ties each to a
// name in the table that Prizes hands out. Small builders are reused inside larger ones, so a coin
// can lie on a heap in front of a chest. Placements nest: what At or Tilted returns keeps its
// placement in force until its scope ends, so the order of those lines and the braces decide where
// later shapes land. The front is -z, and a Plate grows that way from where it is placed. A Box
// stands on its y and is centred on its x and z.
const Color Bronze = Lerp(Fawn, Orange, 0.25f);

// Upright on the ground, seen from the front.
std::vector<Vec2> StarShape(float outer, float inner) {
  // Ten corners, 36 degrees (0.62832) apart, start at the top (1.5708 is a quarter turn) and
  // alternate between tip and notch. Even corners take the outer radius, so the first is (0,
  // outer) and a tip points straight up.
  std::vector<Vec2> star;
  for (int i = 0; i < 10; i++) {
    const float a = 1.5708f + 0.62832f * float(i), out = i % 2 ? inner : outer;
    star.push_back({std::cos(a) * out, std::sin(a) * out});
  }
  return star;
}

// The disc behind coins, awards and badges. The mark is an outline around (0, 0) and should stay
// within 0.38, where the raised rim begins; the marks used here reach about 0.33 at most.
void Medal(MeshBuilder& m, Color metal, std::span<const Vec2> mark, Color markColor) {
  // A Lathe turns around y, so the coin is made lying down and tipped by -90 degrees until its top
  // faces the front.
  auto coin = m.Tilted({0, 0.5f, 0}, {-90, 0, 0});
  m.Lathe(
      {0, -0.09f, 0},
      {{0.44f, 0}, {0.5f, 0.05f}, {0.5f, 0.15f}, {0.45f, 0.2f}, {0.39f, 0.2f}, {0.38f, 0.16f}, {0, 0.16f}},
      Shiny(metal), 32);
  // Turns back by the same 90 degrees, so that the mark, drawn upright in x and y, is upright
  // again. The recess has its floor at -0.09 + 0.16 = 0.07, so the mark starts just above it at
  // 0.075 and stands out past the rim, which ends at 0.11.
  auto face = m.Tilted({0, 0.075f, 0}, {90, 0, 0});
  m.Plate(mark, 0.07f, Shiny(markColor), 0.035f);
}

void Coin(MeshBuilder& m, Color metal) {
  Medal(m, metal, StarShape(0.27f, 0.135f), Lerp(metal, White, 0.45f));
}

void MaterialCoin(MeshBuilder& m) {
  // Drawn from the tip of the roof down its left side and round, the same way as StarShape. The
  // eaves stick out 0.08 past the walls.
  constexpr Vec2 house[] = {{0, 0.27f},      {-0.27f, 0.02f}, {-0.19f, 0.02f}, {-0.19f, -0.22f},
                            {0.19f, -0.22f}, {0.19f, 0.02f},  {0.27f, 0.02f}};
  Medal(m, Coral, house, Lerp(Coral, White, 0.75f));
}

// An eight-sided cut stone, leaning 16 degrees to the front so that its flat top shows. It is made
// of three bands, from a near-point at the bottom to the girdle, then the crown, then the almost
// level top.
void Gem(MeshBuilder& m, Color color) {
  auto stone = m.Tilted({0, 0.04f, 0}, {-16, 0, 0});
  // Eight points, 45 degrees apart. The half step passed as turn puts them at 22.5, 67.5 and so
  // on, which leaves a flat side facing the front instead of an edge. Both rings of a band need
  // the same turn, or its sides would twist.
  auto ring = [](float out, float y, float turn) {
    std::vector<Vec3> points;
    for (int i = 0; i < 8; i++) {
      const float a = 0.785398f * (float(i) + turn);
      points.push_back({std::cos(a) * out, y, std::sin(a) * out});
    }
    return points;
  };
  // Each band is a Solid of its own because Add takes one paint per solid, and the bands get
  // lighter from bottom to top. Where two bands meet, they repeat the same ring, so a change to
  // one radius or height has to be made in both.
  auto facets = [&](std::vector<Vec3> low, std::vector<Vec3> high, Color shade) {
    Solid solid;
    solid.cut = true;
    solid.Loft(std::vector{std::move(low), std::move(high)});
    m.Add(solid, Shiny(shade));
  };
  facets(ring(0.01f, 0, 0.5f), ring(0.5f, 0.52f, 0.5f), Lerp(color, DeepWater, 0.6f));
  facets(ring(0.5f, 0.52f, 0.5f), ring(0.3f, 0.74f, 0.5f), Lerp(color, White, 0.12f));
  facets(ring(0.3f, 0.74f, 0.5f), ring(0.28f, 0.75f, 0.5f), Lerp(color, White, 0.55f));
}

// Centred at 0.46, the star has its lower tips at 0.46 - 0.54 * sin(54°), about 0.02 above the
// ground, and its top at 1. The plate is 0.24 thick and starts at 0.12, so it lies evenly around z
// = 0.
void Star(MeshBuilder& m, Color color) {
  auto middle = m.At({0, 0.46f, 0.12f});
  m.Plate(StarShape(0.54f, 0.31f), 0.24f, Shiny(color), 0.1f);
}

void LightningBolt(MeshBuilder& m) {
  auto middle = m.At({0, 0, 0.1f});
  // Two plates make the zigzag. They overlap between heights 0.42 and 0.6, so the bolt reads as
  // one piece.
  const Vec2 upper[] = {{0.1f, 1}, {-0.3f, 0.45f}, {0.04f, 0.42f}, {0.12f, 0.56f}, {0.3f, 1}},
             lower[] = {{-0.14f, 0}, {0.32f, 0.58f}, {-0.04f, 0.6f}, {-0.12f, 0.46f}};
  m.Plate(upper, 0.2f, Shiny(Gold), 0.05f);
  m.Plate(lower, 0.2f, Shiny(Gold), 0.05f);
}

// Stacks nine heart-shaped rings from front to back, small at both ends and full size in the
// middle, and lofts them into a pillow. The tip is near y = 0, which Clover relies on to join its
// leaves.
void Heart(MeshBuilder& m, Color color) {
  auto flat = m.Tilted({0, 0.04f, 0}, Vec3(0), {1, 1, 0.55f});
  std::vector<std::vector<Vec3>> rings;
  for (int r = 0; r <= 8; r++) {
    // Runs from 4% to 96% of a half turn, which keeps the end rings from shrinking to a point. The
    // first one still has sin(t)^0.8, or about 0.19, of the full size. At r = 4 the outline is
    // full and z is 0.
    const float t = 3.1416f * (0.04f + 0.92f * float(r) / 8);
    std::vector<Vec3>& ring = rings.emplace_back();
    for (int i = 0; i < 36; i++) {
      const float a = float(i) * 0.17453f, s = std::sin(a);
      // The well-known heart curve, divided by 32 to be 1 wide. At the bottom, a = 180 degrees,
      // the sum is -17, and -17 / 32 + 0.53 puts the tip at about 0.
      const Vec2 p(
          s * s * s * 0.5f,
          (13 * std::cos(a) - 5 * std::cos(2 * a) - 2 * std::cos(3 * a) - std::cos(4 * a)) / 32 + 0.53f);
      // Shrinks the outline towards (0, 0.5), not the origin, so the front and back close over the
      // middle of the heart. The power below 1 makes it swell faster near the ends, for fuller
      // cheeks.
      const Vec2 rim = glm::mix(Vec2(0, 0.5f), p, std::pow(std::sin(t), 0.8f));
      ring.push_back({rim.x, rim.y, -std::cos(t) * 0.33f});
    }
  }
  Solid heart;
  heart.round = true;
  heart.Loft(rings);
  m.Add(heart, Shiny(color));
}

// For a ship's cargo: low and open, or nailed shut and tied.
void CargoCrate(MeshBuilder& m, bool isClosed) {
  // The posts, lid boards and straps take their heights from size.y, so they follow whichever of
  // the two heights is chosen.
  const Vec3 size(1, isClosed ? 0.66f : 0.46f, 0.8f);
  Crate(m, size);
  for (float x : {-0.48f, 0.48f})
    for (float z : {-0.38f, 0.38f}) m.Box({x, 0, z}, {0.12f, size.y + 0.03f, 0.12f}, m.Vary(Wood));
  // An open crate ends here, with a low mound inside that reaches 0.44, just under the 0.46 of its
  // walls. Crateful sets its pile into that.
  if (!isClosed) return m.Ball({0, 0.34f, 0}, {0.45f, 0.1f, 0.35f}, Lerp(Gold, Cream, 0.45f), 0.15f);
  for (float z : {-0.28f, 0.f, 0.28f}) m.Box({0, size.y, z}, {1.1f, 0.07f, 0.27f}, m.Vary(LightWood));
  // A strap is one box through the whole crate, of which the outside shows: it is 0.02 higher than
  // the lid boards and deeper than they are.
  for (float x : {-0.24f, 0.24f}) m.Box({x, 0, 0}, {0.09f, size.y + 0.09f, 0.88f}, Teal, 0.015f);
}

// Of dark boards, one across each side.
void NailedCrate(MeshBuilder& m) {
  const Vec3 size(0.96f, 0.68f, 0.78f);
  m.Box(Vec3(0), size, {Lerp(DarkWood, Crust, 0.35f), Lerp(Wood, Crust, 0.5f)}, 0.03f);
  // These two frames go all the way round, being larger than the body, and the upper one ends at
  // 0.7, level with the posts. The lid boards start at 0.69, so they sink in a little and leave no
  // gap.
  for (const float y : {0.f, 0.58f})
    m.Box({0, y, 0}, {1.04f, 0.12f, 0.86f}, Lerp(Wood, DarkWood, 0.35f), 0.02f);
  for (const float x : {-0.46f, 0.46f})
    for (const float z : {-0.37f, 0.37f}) m.Box({x, 0, z}, {0.13f, 0.7f, 0.13f}, Lerp(Wood, DarkWood, 0.35f));
  // The slanted boards are on the front and on the +x side. The last argument is the direction
  // that side faces, so it has to change along with the side.
  m.Beam({-0.42f, 0.15f, -0.4f}, {0.42f, 0.56f, -0.4f}, 0.12f, 0.05f, Coral, {0, 0, -1});
  m.Beam({0.49f, 0.15f, -0.32f}, {0.49f, 0.56f, 0.32f}, 0.12f, 0.05f, Coral, {1, 0, 0});
  for (const float z : {-0.26f, 0.f, 0.26f}) m.Box({0, 0.69f, z}, {1, 0.05f, 0.24f}, m.Vary(Wood), 0.02f);
}

// Woven, with a lid that is tied down.
void Hamper(MeshBuilder& m) {
  const Color cane = Lerp(Straw, Wood, 0.4f);
  constexpr int kRows = 5;
  // Rows step by 0.112 but are 0.115 high, so each overlaps the next. They widen from 0.86 to 0.94
  // and change shade by turns, which gives the woven look. The fifth ends at 0.563, just inside
  // the lid that starts at 0.56; another row would need a higher lid.
  for (int row = 0; row < kRows; row++) {
    const float wide = 0.86f + 0.02f * float(row);
    m.Box({0, 0.112f * float(row), 0}, {wide, 0.115f, wide - 0.18f}, row % 2 ? cane : Lerp(cane, Cream, 0.3f),
          0.05f);
  }
  for (const float x : {-0.36f, 0.36f})
    m.Box({x, 0.02f, 0}, {0.07f, 0.54f, 0.8f}, Lerp(cane, DarkWood, 0.35f), 0.03f);
  m.Box({0, 0.56f, 0}, {1, 0.12f, 0.82f}, {cane, Lerp(cane, Cream, 0.35f)}, 0.05f);
  // The ribbon is a single box through hamper and lid. It shows because it is 0.02 higher and 0.04
  // deeper than the lid.
  m.Box({0, 0.01f, 0}, {0.13f, 0.69f, 0.86f}, Plum, 0.02f);
  for (const float side : {-1.f, 1.f}) {
    auto loop = m.Tilted({side * 0.13f, 0.74f, -0.1f}, {0, 0, side * 24});
    m.Ball(Vec3(0), {0.14f, 0.08f, 0.09f}, Lilac);
  }
  m.Ball({0, 0.72f, -0.1f}, Vec3(0.06f), Plum);
}

// Half a barrel, that stands on its cut side.
void ChestLid(MeshBuilder& m, Color wood, Color metal) {
  // Gives a half cylinder that covers x from `from` to `from + wide`. The half disc is an outline
  // in x and y, and the quarter turn lays its thickness along x.
  const auto shell = [&](float from, float wide, float radius, Paint paint) {
    std::vector<Vec2> halfDisc;
    for (int i = 0; i <= 16; ++i) {
      const float angle = float(i) * 3.1416f / 16;
      halfDisc.push_back({std::cos(angle) * radius, std::sin(angle) * radius});
    }
    auto side = m.At({from + wide, 0, 0}, 90);  // it grows to the left
    m.Plate(halfDisc, wide, paint, 0.01f);
  };
  shell(-0.45f, 0.9f, 0.28f, Lerp(wood, LightWood, 0.3f));
  // The bands are the same shape with a radius 0.02 larger, so they stand out from the wood.
  // Taking away half of 0.11 centres each on its x, in line with the straps of the chest below.
  for (float x : {-0.36f, 0.f, 0.36f}) shell(x - 0.055f, 0.11f, 0.3f, Shiny(metal));
}

// The lid leans back by so many degrees, and what is inside shines.
constexpr float kLean = 80, kHalfOpen = 32;
// The chest without its lid closed: body, gold mound, 24 loose coins, fittings, and then the lid,
// placed last because its tilt stays in force to the end. Callers that give no lean get the fully
// open one.
void OpenChest(MeshBuilder& m, Color wood, Color metal, float lean = kLean) {
  m.Box(Vec3(0), {0.9f, 0.4f, 0.58f}, {wood * Color{0.85f, 0.8f, 0.8f}, wood}, 0.03f);
  m.Ball({0, 0.36f, 0}, {0.38f, 0.11f, 0.22f}, Lerp(Gold, Wood, 0.5f));
  for (int i = 0; i < 24; ++i) {  // coins on the heap, lower towards its sides
    // Six columns by four rows, from i % 6 and i / 6. The columns run from -0.325 to 0.325 and the
    // rows from -0.18 to 0.18, which stays within the walls. In a corner the height falls from
    // 0.49 to about 0.37, before the dice shift it.
    const float x = (float(i % 6) - 2.5f) * 0.13f, z = (float(i / 6) - 1.5f) * 0.12f;
    auto coin = m.Tilted({x, 0.49f - x * x * 0.7f - z * z * 1.5f + m.dice.Around(0.015f), z},
                         {-28 + m.dice.Around(16), 0, m.dice.Around(18) - x * 40});
    m.Lathe(Vec3(0), {{0.088f, 0}, {0.1f, 0.01f}, {0.1f, 0.034f}, {0.088f, 0.044f}, {0.07f, 0.026f}},
            Shiny(Lerp(Gold, White, 0.35f)), 18);
    m.Lathe({0, 0.02f, 0}, {{0.074f, 0}, {0.074f, 0.009f}}, Shiny(Gold), 18);
  }
  for (float x : {-0.36f, 0.f, 0.36f}) m.Box({x, 0, 0}, {0.11f, 0.39f, 0.61f}, Shiny(metal), 0.02f);
  for (float z : {-0.27f, 0.27f}) m.Box({0, 0.35f, z}, {0.92f, 0.08f, 0.07f}, Shiny(metal), 0.02f);
  m.Box({0, 0.2f, -0.31f}, {0.2f, 0.16f, 0.07f}, Shiny(Lerp(metal, White, 0.2f)), 0.03f);
  const float angle = glm::radians(lean);
  // Keeps the hinge in place at any lean. The back edge is 0.28 behind the middle of the lid and
  // sinks by 0.28 * sin(angle) as it tips, which the same amount in y makes up for, so it stays at
  // 0.38. At 80 degrees the middle is at about y 0.66, z 0.30.
  auto lid = m.Tilted({0, 0.38f + 0.28f * std::sin(angle), 0.35f - 0.29f * std::cos(angle)}, {lean, 0, 0});
  // A dark board under the lid, for the inside that shows once it is tipped up.
  m.Box({0, -0.012f, 0}, {0.8f, 0.02f, 0.46f}, wood * Color{0.45f, 0.4f, 0.4f}, 0);
  ChestLid(m, wood, metal);
}

void Chest(MeshBuilder& m, Color wood, Color metal) {
  m.Box(Vec3(0), {0.9f, 0.4f, 0.58f}, {wood * Color{0.85f, 0.8f, 0.8f}, wood}, 0.03f);
  for (float x : {-0.36f, 0.f, 0.36f}) m.Box({x, 0, 0}, {0.11f, 0.42f, 0.61f}, Shiny(metal), 0.02f);
  m.Box({0, 0.28f, -0.31f}, {0.2f, 0.22f, 0.07f}, Shiny(Lerp(metal, White, 0.2f)), 0.03f);
  m.Ball({0, 0.4f, -0.35f}, Vec3(0.035f), Ink);
  // The lid starts at 0.39 while the body ends at 0.4, so the two overlap and no slit is left
  // between them.
  auto lid = m.At({0, 0.39f, 0});
  ChestLid(m, wood, metal);
}

void Trophy(MeshBuilder& m, Color metal) {
  m.Lathe(Vec3(0), {{0.25f, 0}, {0.27f, 0.03f}, {0.25f, 0.14f}, {0.2f, 0.16f}}, DarkWood);
  m.Lathe({0, 0.15f, 0},
          Curve<Vec2>(
              {{0.16f, 0}, {0.06f, 0.1f}, {0.08f, 0.2f}, {0.3f, 0.42f}, {0.35f, 0.78f}, {0.36f, 0.82f}}, 3),
          Shiny(metal));
  // One handle on each side, mirrored by the sign. Its upper end starts inside the cup's wall, so
  // no open end of the tube shows.
  for (float side : {-1.f, 1.f})
    m.Tube(Curve<Vec4>({{side * 0.3f, 0.88f, 0, 0.035f},
                        {side * 0.52f, 0.86f, 0, 0.035f},
                        {side * 0.5f, 0.6f, 0, 0.035f},
                        {side * 0.25f, 0.5f, 0, 0.035f}}),
           Shiny(metal), 8);
  auto star = m.At({0, 0.72f, -0.33f});
  m.Plate(StarShape(0.15f, 0.075f), 0.05f, White, 0.02f);
}

// What scores in a contest is pictured on it, so that nobody takes a point for the thing itself.
void ScoreToken(MeshBuilder& m) {
  // Starts at the top and runs clockwise, the other way round from StarShape; Plate is given
  // outlines of both kinds.
  const auto round = [](float radius) {
    std::vector<Vec2> shape;
    for (int i = 0; i < 28; ++i) {
      const float angle = float(i) * 6.2832f / 28;
      shape.push_back({std::sin(angle) * radius, std::cos(angle) * radius});
    }
    return shape;
  };
  auto middle = m.At({0, 0.5f, 0.1f});
  m.Plate(round(0.56f), 0.12f, Shiny(Gold), 0.04f);
  // Adds to the placement before it: 0.1 - 0.1 is z = 0, and the inner disc grows from there to
  // -0.05. The gold one ends at -0.02, so the inner one stands out by 0.03 and leaves a gold rim.
  auto face = m.At({0, 0, -0.1f});
  m.Plate(round(0.46f), 0.05f, Lerp(Plum, White, 0.2f), 0.02f);
}

void Clover(MeshBuilder& m) {
  auto upright = m.Tilted({0, 0.56f, 0}, {0, 0, 10});
  for (int i = 0; i < 4; i++) {
    // Four hearts, turned to 45, 135, 225 and 315 degrees around one point, where their tips meet.
    // Heart flattens itself as well, so a leaf has 0.4 * 0.55 = 0.22 of the full depth.
    auto leaf = m.Tilted(Vec3(0), {-7, 0, float(i) * 90 + 45}, {0.52f, 0.5f, 0.4f});
    Heart(m, m.Vary(Lerp(Leaf, SunnyGrass, 0.2f), 0.6f));
  }
  m.Tube(Curve<Vec4>({{0, 0, 0.05f, 0.03f}, {0.04f, -0.3f, 0.05f, 0.035f}, {0.17f, -0.55f, 0.05f, 0.045f}}),
         Leaf);
}

// Hangs on a ribbon.
void Award(MeshBuilder& m, Color metal) {
  for (float side : {-1.f, 1.f}) {
    auto ribbon = m.Tilted({side * 0.13f, 0.62f, 0.1f}, {0, 0, side * -16});
    m.Box({0, -0.05f, 0}, {0.23f, 0.45f, 0.05f}, side < 0 ? Coral : Lerp(Coral, BarnRed, 0.35f), 0.015f);
  }
  // Comes after the ribbons so that its scale of 0.74 shrinks the medal alone.
  auto disc = m.At({0, -0.02f, 0}, 0, 0.74f);
  Medal(m, metal, StarShape(0.27f, 0.135f), Lerp(metal, White, 0.55f));
}

// Of a league's room, between two wings, with a star for each step up. Six-sided, and round for a clan.
void RoomMedal(MeshBuilder& m, Color metal, int level, bool isOfClan) {
  const auto sided = [](float radius, int corners) {
    std::vector<Vec2> shape;
    for (int i = 0; i < corners; ++i) {
      // The half step puts a flat side at the top and bottom: six corners fall at 30, 90, 150
      // degrees and so on from the top.
      const float angle = (float(i) + 0.5f) * 6.2832f / float(corners);
      shape.push_back({std::sin(angle) * radius, std::cos(angle) * radius});
    }
    return shape;
  };
  // A clan's medal is round, as 16 corners, when m.full is set. Otherwise it has six corners too,
  // and the Teal front is what sets it apart from a league's.
  const int corners = isOfClan && m.full ? 16 : 6;
  for (float side : {-1.f, 1.f})
    for (int feather = 0; feather < 3; ++feather) {
      // Three feathers fan out at 62, 86 and 110 degrees from upright, each shorter than the one
      // before.
      auto wing = m.Tilted({side * 0.3f, 0.6f, 0.08f}, {0, 0, side * (-62 - 24 * float(feather))});
      m.Ball({0, 0.2f, 0}, {0.09f, 0.27f - 0.04f * float(feather), 0.04f}, Lerp(metal, White, 0.6f));
    }
  auto middle = m.At({0, 0.52f, 0});
  m.Plate(sided(0.5f, corners), 0.16f, Shiny(metal), 0.04f);
  auto front = m.At({0, 0, -0.15f});
  m.Plate(sided(0.39f, corners), 0.05f, Shiny(Lerp(metal, isOfClan ? Teal : Plum, 0.55f)), 0.02f);
  const float size = level == 1 ? 0.26f : level < 4 ? 0.15f : 0.13f;
  // The upper row gets the odd star: level 5 gives 3 above and 2 below, level 3 gives 2 and 1.
  // Level 1 leaves the lower row empty, and its single star is larger and in the middle.
  const int below = level / 2, above = level - below;  // in two rows
  for (int star = 0; star < level; ++star) {
    const int row = star < above ? above : below, column = star < above ? star : star - above;
    const float y = level == 1 ? 0 : star < above ? 0.12f : -0.14f;
    // Centres each row on x = 0. For level 5 the step is 0.13 * 1.7 = 0.221, so the upper stars
    // are at -0.221, 0 and 0.221 and the lower two at about -0.11 and 0.11.
    auto place = m.At({(float(column) - float(row - 1) / 2) * size * 1.7f, y, -0.05f});
    m.Plate(StarShape(size, size / 2), 0.04f, Shiny(Grain), 0.01f);
  }
}
// Fixes level and kind at compile time, which leaves a function of the builder alone, as the table
// needs. The level must be from 1 to 5, since it picks the metal from five.
template <int level, bool isOfClan>
void RoomMedal(MeshBuilder& m) {
  const Color metals[] = {Wood, Bronze, Steel, Gold, Choose};
  RoomMedal(m, metals[level - 1], level, isOfClan);
}

// What closes a bag.
void Bow(MeshBuilder& m) {
  for (float side : {-1.f, 1.f}) {
    auto loop = m.Tilted({side * 0.3f, 0.24f, 0}, {0, 0, side * 18});
    m.Ball(Vec3(0), {0.3f, 0.22f, 0.14f}, Coral);
  }
  m.Ball({0, 0.22f, -0.06f}, Vec3(0.13f), Gold);
}

void StarMark(MeshBuilder& m) { m.Plate(StarShape(0.19f, 0.095f), 0.05f, White, 0.02f); }
void WheelMark(MeshBuilder& m) {
  // A Ring lies flat around y, so it is tipped up to face the front, and the spokes turn with it.
  auto face = m.Tilted(Vec3(0), {90, 0, 0});
  m.Ring(Vec3(0), 0.15f, 0.03f, White);
  // Three bars, each as long as the ring is wide and 60 degrees apart, make six spokes.
  for (int i = 0; i < 3; i++) {
    auto spoke = m.At(Vec3(0), 60 * float(i));
    m.Box({0, -0.02f, 0}, {0.3f, 0.04f, 0.045f}, White);
  }
}
void WorkerMark(MeshBuilder& m) {
  m.Ball({0, 0.09f, 0}, {0.085f, 0.085f, 0.04f}, White);
  std::vector<Vec2> shoulders;
  for (int i = 0; i <= 8; i++) {
    // Half an ellipse, flat side down at -0.17 and top at -0.02, which leaves a narrow gap below
    // the head.
    const float a = 3.1416f * float(i) / 8;
    shoulders.push_back({std::cos(a) * 0.16f, std::sin(a) * 0.15f - 0.17f});
  }
  m.Plate(shoulders, 0.05f, White, 0.02f);
}

// The mark is drawn around its own origin, and the ticket moves it to its front, so one function
// serves for any ticket colour.
void Ticket(MeshBuilder& m, Color color, void (*drawMark)(MeshBuilder&)) {
  auto leaning = m.Tilted({0, 0.5f, 0.05f}, {0, 0, 24});
  std::vector<Vec2> outline;
  for (float side : {-1.f, 1.f}) {  // a bite is missing in the middle of both short sides
    // With side at -1 this goes down the left edge, and at 1 up the right one, so both halves join
    // into one outline without crossing. Each bite is a half circle that cuts in from 0.52 to
    // 0.43.
    outline.push_back({side * 0.52f, side * -0.28f});
    for (int i = 0; i <= 6; i++) {
      const float a = 3.1416f * (float(i) / 6 - 0.5f);
      outline.push_back({side * (0.52f - 0.09f * std::cos(a)), side * 0.09f * std::sin(a)});
    }
    outline.push_back({side * 0.52f, side * 0.28f});
  }
  m.Plate(outline, 0.1f, {color * Color{0.9f, 0.86f, 0.88f}, color}, 0.03f);
  auto face = m.At({0.08f, 0, -0.1f});
  drawMark(m);
  for (int i = 0; i < 4; i++)
    m.Box({-0.24f, -0.2f + float(i) * 0.115f, -0.1f}, {0.035f, 0.06f, 0.03f}, White);
}

// More of something, or something that does more.
void Boost(MeshBuilder& m, std::string_view model) {
  BuildEmblem(m, model, {-0.06f, 0.5f, 0.1f}, 0.84f);
  // A plus sign of two crossed bars. Since a Box stands on its y, half its height is taken off,
  // which centres both bars on 0.22.
  for (const Vec2 bar : {Vec2(0.4f, 0.14f), Vec2(0.14f, 0.4f)})
    m.Box({0.34f, 0.22f - bar.y / 2, -0.3f}, {bar.x, bar.y, 0.1f}, Shiny(Gold), 0.03f);
}

void IslandTasks(MeshBuilder& m) {
  // The base and the sign on it are other models, looked up by name, so renaming either of them
  // has to be followed here.
  Build(m, "tasks");
  BuildEmblem(m, "palm", {0.2f, 0.36f, -0.24f}, 0.62f);
}

void Cards(MeshBuilder& m) {
  {
    // The braces end this tilt before the front card is placed; without them the front card would
    // lean along with the one behind.
    auto behind = m.Tilted({0.14f, 0.06f, 0.12f}, {0, 0, -14});
    m.Box(Vec3(0), {0.6f, 0.84f, 0.05f}, Lilac, 0.02f);
  }
  auto front = m.Tilted({-0.1f, 0.04f, 0}, {0, 0, 7});
  m.Box(Vec3(0), {0.62f, 0.88f, 0.06f}, White, 0.025f);
  m.Box({0, 0.06f, -0.03f}, {0.5f, 0.76f, 0.02f}, {Choose, Lerp(Choose, ShoreWater, 0.5f)}, 0.01f);
  auto mark = m.At({0, 0.44f, -0.045f});
  m.Plate(StarShape(0.2f, 0.105f), 0.05f, Grain, 0.025f);
}

void Crown(MeshBuilder& m) {
  const Paint gold = Shiny(Gold);
  m.Lathe({0, 0.06f, 0}, {{0.4f, 0}, {0.43f, 0.03f}, {0.43f, 0.17f}, {0.4f, 0.2f}}, gold, 24);
  for (int i = 0; i < 5; i++) {
    auto side = m.At(Vec3(0), float(i) * 72);
    // Moves from the middle out to the band after the turn of 72 degrees per point, then leans the
    // spike inwards by 10. The foot at 0.22 is sunk into the band, which ends at 0.26.
    auto point = m.Tilted({0, 0.22f, -0.385f}, {10, 0, 0});
    const Vec2 spike[] = {{-0.23f, 0}, {0.23f, 0}, {0.2f, 0.13f}, {0, 0.44f}, {-0.2f, 0.13f}};
    m.Plate(spike, 0.06f, gold, 0.02f);
    m.Ball({0, 0.47f, -0.02f}, Vec3(0.065f), gold);
  }
  for (int i = 0; i < 5; i++) {
    // The 90 degrees and the minus sign put the first jewel at the front, under the first spike,
    // and the others under theirs. As five is odd, the first and the last are neighbours of the
    // same colour.
    const float a = glm::radians(float(i) * 72 + 90);
    m.Ball({std::cos(a) * 0.43f, 0.16f, -std::sin(a) * 0.43f}, Vec3(0.055f), Shiny(i % 2 ? Choose : Coral));
  }
}

void Potion(MeshBuilder& m, Color color) {
  m.Lathe(Vec3(0), Curve<Vec2>({{0.2f, 0}, {0.37f, 0.14f}, {0.36f, 0.4f}, {0.15f, 0.6f}, {0.13f, 0.74f}}, 4),
          {Lerp(color, Ink, 0.12f), Lerp(color, White, 0.25f), Surface::Glossy});
  m.Lathe({0, 0.7f, 0}, {{0.15f, 0}, {0.18f, 0.03f}, {0.15f, 0.07f}}, Lerp(Glass, White, 0.5f));
  m.Lathe({0, 0.75f, 0}, {{0.11f, 0}, {0.13f, 0.14f}, {0.1f, 0.17f}}, LightWood);
  auto mark = m.At({0, 0.28f, -0.34f});
  m.Plate(StarShape(0.15f, 0.08f), 0.06f, White, 0.03f);
}

// Stands for whatever has no sign of its own.
void Badge(MeshBuilder& m) {
  const Color colors[] = {Coral, Choose, Gold, Plum, Leaf, Water, Lilac};
  // Colour first, then the number of lobes: both come from the same dice, so swapping the draws or
  // adding one before them would change the badges.
  const Color color = m.dice.Pick(colors);
  constexpr int Corners = 24;
  std::vector<Vec2> mark;
  const int points = 3 + m.dice.Below(4);
  for (int i = 0; i < Corners * 2; i++) {
    const float a = 3.1416f * float(i) / Corners;
    // A wave around a circle, between 0.13 and 0.27 from the middle. The number of lobes is whole,
    // so the outline closes smoothly after its 48 points.
    const float out = 0.2f + 0.07f * std::cos(a * float(points));
    mark.push_back({std::sin(a) * out, std::cos(a) * out});
  }
  Medal(m, color, mark, Lerp(color, White, 0.8f));
}

// --- What the shop sells ---

using Piece = void (*)(MeshBuilder&);
// A Piece takes nothing but the builder, so these fix the colour. They have names so that the
// templates below can take them as arguments.
void GoldCoin(MeshBuilder& m) { Coin(m, Gold); }
void BlueGem(MeshBuilder& m) { Gem(m, Water); }
void LilacGem(MeshBuilder& m) { Gem(m, Lilac); }

// A pyramid of so many rows, leaning back.
void Pile(MeshBuilder& m, Piece piece, int rows, Vec3 foot = Vec3(0), float scale = 0.5f) {
  auto pile = m.At(foot, 0, scale);
  for (int row = 0; row < rows; row++) {
    for (int i = 0; i < rows - row; i++) {
      // Centres the row, so three pieces are at -0.78, 0 and 0.78 before scaling. Each row is 0.28
      // further back, and every second piece another 0.14, so that neighbours overlap instead of
      // cutting through each other in one plane.
      const Vec3 place((float(i) - float(rows - row - 1) / 2) * 0.78f, float(row) * 0.5f,
                       float(row) * 0.28f + float(i % 2) * 0.14f);
      // Turns the pieces by -12, 0 or 12 degrees in a fixed pattern, without dice, so a pile looks
      // the same each time.
      auto one = m.Tilted(place, {0, 0, float((i + row) % 3 - 1) * 12});
      piece(m);
    }
  }
}

template <Piece piece, int rows>
void Heap(MeshBuilder& m) {
  Pile(m, piece, rows);
}

// Six pieces on the mound of an open crate. Their foot at 0.38 is below the walls' 0.46, so the
// lowest row looks sunk in.
template <Piece piece>
void Crateful(MeshBuilder& m) {
  CargoCrate(m, false);
  Pile(m, piece, 3, {0, 0.38f, -0.2f}, 0.36f);
}

// A closed chest with three pieces before each front corner. Their z of -0.62 is well clear of its
// front at about -0.35.
template <Piece piece>
void Hoard(MeshBuilder& m) {
  Chest(m, Wood, Gold);
  Pile(m, piece, 2, {-0.36f, 0, -0.62f}, 0.3f);
  Pile(m, piece, 2, {0.36f, 0, -0.62f}, 0.3f);
}

// Like Hoard, but with gold on one side and gems on the other, and a chest that can be open. The
// piles are the same either way, so a pack changes in nothing but its chest when opened.
void Pack(MeshBuilder& m, Color wood, Color metal, bool isOpen = false) {
  isOpen ? OpenChest(m, wood, metal) : Chest(m, wood, metal);
  Pile(m, GoldCoin, 2, {-0.36f, 0, -0.62f}, 0.3f);
  Pile(m, BlueGem, 2, {0.36f, 0, -0.62f}, 0.3f);
}

// The names are what other code asks for, and Boost and IslandTasks reach their own parts by such
// names too. The lambdas capture nothing, so they can stand beside plain functions in a constant
// table; colours and lean are fixed inside them.
constexpr ModelEntry kPrizeModels[] = {
    {"coin", [](MeshBuilder& m) { Coin(m, Gold); }},
    {"blue_coin", [](MeshBuilder& m) { Coin(m, Water); }},
    {"purple_coin", [](MeshBuilder& m) { Coin(m, Lilac); }},
    {"material_coin", MaterialCoin},
    {"gem", [](MeshBuilder& m) { Gem(m, Water); }},
    {"crystal", [](MeshBuilder& m) { Gem(m, Lilac); }},
    {"clover", Clover},
    {"star", [](MeshBuilder& m) { Star(m, Gold); }},
    {"energy", LightningBolt},
    {"heart", [](MeshBuilder& m) { Heart(m, Coral); }},
    {"chest", [](MeshBuilder& m) { Chest(m, Wood, Gold); }},
    {"silver_chest", [](MeshBuilder& m) { Chest(m, Teal, Steel); }},
    {"golden_chest", [](MeshBuilder& m) { Chest(m, Plum, Gold); }},
    {"chest_opening", [](MeshBuilder& m) { OpenChest(m, Wood, Gold, kHalfOpen); }},
    {"chest_opened", [](MeshBuilder& m) { OpenChest(m, Wood, Gold); }},
    {"silver_chest_opening", [](MeshBuilder& m) { OpenChest(m, Teal, Steel, kHalfOpen); }},
    {"silver_chest_opened", [](MeshBuilder& m) { OpenChest(m, Teal, Steel); }},
    {"golden_chest_opening", [](MeshBuilder& m) { OpenChest(m, Plum, Gold, kHalfOpen); }},
    {"golden_chest_opened", [](MeshBuilder& m) { OpenChest(m, Plum, Gold); }},
    {"moonlit_chest_opening", [](MeshBuilder& m) { OpenChest(m, Lilac, White, kHalfOpen); }},
    {"moonlit_chest_opened", [](MeshBuilder& m) { OpenChest(m, Lilac, White); }},
    {"sunlit_chest_opening", [](MeshBuilder& m) { OpenChest(m, Coral, Gold, kHalfOpen); }},
    {"sunlit_chest_opened", [](MeshBuilder& m) { OpenChest(m, Coral, Gold); }},
    {"bow", Bow},
    {"open_crate", [](MeshBuilder& m) { CargoCrate(m, false); }},
    {"closed_crate", [](MeshBuilder& m) { CargoCrate(m, true); }},
    {"nailed_crate", NailedCrate},
    {"hamper", Hamper},
    {"moonlit_chest", [](MeshBuilder& m) { Chest(m, Lilac, White); }},
    {"sunlit_chest", [](MeshBuilder& m) { Chest(m, Coral, Gold); }},
    {"intimacy_1", [](MeshBuilder& m) { Heart(m, SunnyGrass); }},
    {"intimacy_2", [](MeshBuilder& m) { Heart(m, Water); }},
    {"intimacy_3", [](MeshBuilder& m) { Heart(m, Lilac); }},
    {"intimacy_4", [](MeshBuilder& m) { Heart(m, Coral); }},
    {"intimacy_5", [](MeshBuilder& m) { Heart(m, Gold); }},
    {"intimacy_6", [](MeshBuilder& m) { Heart(m, Plum); }},
    {"trophy", [](MeshBuilder& m) { Trophy(m, Gold); }},
    {"silver_trophy", [](MeshBuilder& m) { Trophy(m, Steel); }},
    {"bronze_trophy", [](MeshBuilder& m) { Trophy(m, Bronze); }},
    {"score_token", ScoreToken},
    {"medal", [](MeshBuilder& m) { Award(m, Gold); }},
    {"silver_medal", [](MeshBuilder& m) { Award(m, Steel); }},
    {"bronze_medal", [](MeshBuilder& m) { Award(m, Bronze); }},
    {"league_medal_1", RoomMedal<1, false>},
    {"league_medal_2", RoomMedal<2, false>},
    {"league_medal_3", RoomMedal<3, false>},
    {"league_medal_4", RoomMedal<4, false>},
    {"league_medal_5", RoomMedal<5, false>},
    {"clan_medal_1", RoomMedal<1, true>},
    {"clan_medal_2", RoomMedal<2, true>},
    {"clan_medal_3", RoomMedal<3, true>},
    {"clan_medal_4", RoomMedal<4, true>},
    {"clan_medal_5", RoomMedal<5, true>},
    {"ticket", [](MeshBuilder& m) { Ticket(m, Choose, StarMark); }},
    {"golden_ticket", [](MeshBuilder& m) { Ticket(m, Gold, StarMark); }},
    {"lucky_ticket", [](MeshBuilder& m) { Ticket(m, Lerp(Water, DeepWater, 0.6f), WheelMark); }},
    {"worker_ticket", [](MeshBuilder& m) { Ticket(m, Plum, WorkerMark); }},
    {"more_warehouse", [](MeshBuilder& m) { Boost(m, "warehouse"); }},
    {"more_plane", [](MeshBuilder& m) { Boost(m, "plane"); }},
    {"more_ship", [](MeshBuilder& m) { Boost(m, "ship"); }},
    {"more_wheat", [](MeshBuilder& m) { Boost(m, "wheat"); }},
    {"more_friends", [](MeshBuilder& m) { Boost(m, "friends"); }},
    {"more_hammer", [](MeshBuilder& m) { Boost(m, "hammer"); }},
    {"more_thumb_up", [](MeshBuilder& m) { Boost(m, "thumb_up"); }},
    {"more_bakery", [](MeshBuilder& m) { Boost(m, "bakery"); }},
    {"more_feed_mill", [](MeshBuilder& m) { Boost(m, "feed_mill"); }},
    {"more_dairy", [](MeshBuilder& m) { Boost(m, "dairy"); }},
    {"more_cottage", [](MeshBuilder& m) { Boost(m, "cottage"); }},
    {"island_tasks", IslandTasks},
    {"cards", Cards},
    {"crown", Crown},
    {"potion", [](MeshBuilder& m) { Potion(m, Lilac); }},
    {"coin_handful", Heap<GoldCoin, 2>},
    {"coin_heap", Heap<GoldCoin, 3>},
    {"coin_crateful", Crateful<GoldCoin>},
    {"coin_hoard", Hoard<GoldCoin>},
    {"gem_handful", Heap<BlueGem, 2>},
    {"gem_heap", Heap<BlueGem, 3>},
    {"gem_crateful", Crateful<BlueGem>},
    {"gem_hoard", Hoard<BlueGem>},
    {"crystal_handful", Heap<LilacGem, 2>},
    {"crystal_heap", Heap<LilacGem, 3>},
    {"crystal_crateful", Crateful<LilacGem>},
    {"crystal_hoard", Hoard<LilacGem>},
    {"pack_welcome", [](MeshBuilder& m) { Pack(m, Coral, Gold); }},
    {"pack_basic", [](MeshBuilder& m) { Pack(m, Wood, Steel); }},
    {"pack_extra", [](MeshBuilder& m) { Pack(m, Teal, Steel); }},
    {"pack_premium", [](MeshBuilder& m) { Pack(m, Plum, Gold); }},
    {"pack_welcome_opened", [](MeshBuilder& m) { Pack(m, Coral, Gold, true); }},
    {"pack_basic_opened", [](MeshBuilder& m) { Pack(m, Wood, Steel, true); }},
    {"pack_extra_opened", [](MeshBuilder& m) { Pack(m, Teal, Steel, true); }},
    {"pack_premium_opened", [](MeshBuilder& m) { Pack(m, Plum, Gold, true); }},
    {"badge", Badge},
};

}  // namespace

// The table lives as long as the program, so a list that merely points into it stays valid.
ModelList Prizes() { return kPrizeModels; }

}  // namespace game
