// Stores, markets, the harbour and other buildings that an island has once.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Two doors with white crosses, which slide aside on a rail.
void BarnDoors(MeshBuilder& m, float width, float height, Color color, bool areOpen = false) {
  // An open doorway gets a dark panel of its full size, since the leaves no longer cover it.
  if (areOpen) m.Box({0, 0, -0.01f}, {width, height, 0.05f}, DarkWood);
  for (float side : {-1.f, 1.f}) {
    // The frame that `At` sets holds while `door` lives, so each leaf is built round its own
    // middle. Shut leaves stand a quarter of the width from the middle, open ones 0.77 of it. For
    // a width of 0.98 an open leaf is 0.46 wide and starts at 0.755 - 0.23 = 0.525, just outside
    // the opening's edge at 0.49.
    auto door = m.At({side * width * (areOpen ? 0.77f : 0.25f), 0, 0});
    // Each leaf is 0.03 narrower than its half, which leaves a thin gap between the two when they
    // are shut.
    const float w = width / 2 - 0.03f;
    m.Box({0, 0, -0.01f}, {w, height, 0.05f}, m.Vary(color, 0.5f));
    for (float x : {-w / 2 + 0.045f, w / 2 - 0.045f})
      m.Box({x, 0, -0.05f}, {0.08f, height, 0.05f}, White, 0.015f);
    for (float y : {0.f, height - 0.08f}) m.Box({0, y, -0.05f}, {w, 0.08f, 0.05f}, White, 0.015f);
    m.Beam({-w / 2 + 0.05f, 0.05f, -0.045f}, {w / 2 - 0.05f, height - 0.05f, -0.045f}, 0.07f, 0.04f, White,
           {0, 0, -1});
    m.Beam({w / 2 - 0.05f, 0.05f, -0.045f}, {-w / 2 + 0.05f, height - 0.05f, -0.045f}, 0.07f, 0.04f, White,
           {0, 0, -1});
  }
  // The rail doubles in length for open doors, because the leaves then hang beside the opening.
  // For a width of 0.98 it reaches 1.1 to each side, past the leaves' outer edges at 0.985.
  m.Box({0, height + 0.02f, -0.05f}, {width * (areOpen ? 2 : 1) + 0.24f, 0.08f, 0.1f}, White);
  for (float x : {-1.f, 1.f})
    m.Box({x * (width / 2 + 0.05f), 0, -0.04f}, {0.08f, height + 0.03f, 0.08f}, White);
  WallLight(m, height);
}

// Upright boards over a wall, for the full model. Otherwise the count is 0, so the loop doesn't
// run and nothing is divided by it.
void Boards(MeshBuilder& m, float width, float height, Color color) {
  // Rounded down, and the boards then share the whole width. A wall of 2.9 gets 13 boards, one
  // every 0.223 and each 0.2 wide, so the gaps stay even. A wall narrower than 0.22 gets none.
  const int count = m.full ? int(width / 0.22f) : 0;
  for (int i = 0; i < count; i++)
    m.Box({((float(i) + 0.5f) / float(count) - 0.5f) * width, 0.1f, 0.005f},
          {width / float(count) * 0.9f, height - 0.1f, 0.05f}, m.Vary(color, 0.5f), 0.012f);
}

// Built with its doors in the gable ends and then turned by 90 degrees, so that the doors look
// along z and the long walls run along the deeper side of the 3 by 4 entry in the table.
void Barn(MeshBuilder& m, bool isOpen) {
  const House house{{2.9f, 2.1f}, 3.05f, 1.5f, Plum, BarnRed, true};
  auto place = m.At({0, 0, 0.05f}, 90);
  Shell(m, house, {{0, 1.3f, Side::Left}, {0, 1.3f, Side::Right}});
  // Each pass has its own wall frame, which ends with the pass. Windows and boards are thus placed
  // from the middle of whichever wall it is.
  for (Side side : {Side::Front, Side::Back}) {
    auto wall = On(m, house, side);
    Boards(m, house.walls.x, 1.36f, BarnRed);
    for (float x : {-0.9f, 0.f, 0.9f}) {
      auto pane = m.At({x, 0.55f, -0.03f});
      Window(m, {0.4f, 0.4f});
    }
  }
  for (Side side : {Side::Right, Side::Left}) {
    auto gable = On(m, house, side);
    Boards(m, house.walls.y, 1.5f, BarnRed);
    // The open doorway is narrower so that the leaves stay on the gable, which reaches 1.05 from
    // its middle. At a width of 0.98 they end at 0.985, but at 1.3 they would end at 1.31 and hang
    // in the air.
    BarnDoors(m, isOpen ? 0.98f : 1.3f, 1.16f, BarnRed, isOpen);
    m.Box({0, 1.42f, -0.04f}, {house.walls.y + 0.16f, 0.08f, 0.08f}, White);
    // The loft is full of hay.
    auto loft = m.At({0, 1.62f, -0.02f});
    // The outline of the loft's opening, gone round once: over the arch from right to left, then
    // along the foot from left to right. Swapping the two foot corners would make the outline
    // cross itself.
    std::vector<Vec2> arch;
    // Ten steps of 0.314 make half a turn, so the arch runs from (0.3, 0.28) over its top at 0.6
    // to (-0.3, 0.28).
    for (int i = 0; i <= 10; i++)
      arch.push_back({std::cos(float(i) * 0.314f) * 0.3f, 0.28f + std::sin(float(i) * 0.314f) * 0.32f});
    arch.push_back({-0.3f, 0});
    arch.push_back({0.3f, 0});
    m.Plate(arch, 0.03f, {DarkWood, Surface::Glow}, 0);
    for (float x : {-0.15f, 0.f, 0.15f}) m.Ball({x, 0.07f, -0.04f}, {0.11f, 0.1f, 0.07f}, Gold);
    std::vector<Vec3> rim;
    // Twelve steps of 0.2618 are half a turn again, with a radius 0.03 larger than the opening's,
    // so that the white band frames the dark plate.
    for (int i = 0; i <= 12; i++)
      rim.push_back(
          {std::cos(float(i) * 0.2618f) * 0.33f, 0.28f + std::sin(float(i) * 0.2618f) * 0.35f, -0.04f});
    // The arch starts on the right, so the right foot goes in front of the first point and the
    // left foot after the last. The band then runs up, over and down without a jump.
    rim.insert(rim.begin(), {0.33f, -0.02f, -0.04f});
    rim.push_back({-0.33f, -0.02f, -0.04f});
    m.Band(rim, {0, 0, -1}, 0.07f, 0.08f, White);
    m.Box({0, -0.06f, -0.04f}, {0.74f, 0.07f, 0.1f}, White);
  }
}

void Silo(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.62f, 0}, {0.62f, 0.14f}, {0.56f, 0.16f}}, Stone);
  // Nine rings, one every 0.27. A full ring is 0.28 high and so overlaps the next by 0.01, which
  // leaves no slit. The topmost ends at 2.58, inside the roof, which begins at 2.55. Changing the
  // count or the step means moving the roof too.
  for (int i = 0; i < 9; i++) {
    const float y = 0.14f + float(i) * 0.27f;
    const Color band = m.Vary(Lerp(White, Stone, 0.06f), 0.5f);
    // In the full model each ring swells from 0.53 to 0.57 and back, which gives the wall its
    // ribs. The plain one keeps a radius of 0.56 and tells the rings apart by a slightly darker
    // tone on every second one.
    if (m.full)
      m.Lathe({0, y, 0}, {{0.53f, 0}, {0.57f, 0.03f}, {0.57f, 0.24f}, {0.53f, 0.28f}}, band, 20);
    else  // bulges that few triangles can't show would leave a saw's edge
      m.Lathe({0, y, 0}, {{0.56f, 0}, {0.56f, 0.27f}}, i % 2 ? Lerp(band, Stone, 0.15f) : band, 20);
  }
  m.Lathe({0, 2.55f, 0},
          Curve<Vec2>({{0.6f, 0}, {0.62f, 0.07f}, {0.5f, 0.36f}, {0.25f, 0.55f}, {0.02f, 0.6f}}),
          {Plum * Color{0.94f, 0.92f, 0.95f}, Plum}, 20);
  m.Ball({0, 3.18f, 0}, Vec3(0.07f), Shiny(Gold));
  // Rungs with the same step as the rings, so each sits 0.11 above the foot of its ring. At z =
  // -0.58 they lie just outside the wall's widest radius of 0.57.
  for (int i = 0; i < 9; i++)
    m.Box({0, 0.25f + float(i) * 0.27f, -0.58f}, {0.24f, 0.05f, 0.06f}, Wood, 0.01f);
}

// For what workshops make: crates before wide doors.
void Warehouse(MeshBuilder& m) {
  const House house{{2.5f, 1.8f}, 2.5f, 1.35f, Plum, Lerp(LightWood, Cream, 0.45f)};
  // The house moves back by 0.28 to make room for the goods. This frame lasts to the end of the
  // function, so crates and barrel are placed from the house's middle too, with the front wall at
  // z = -0.9.
  auto place = m.At({0, 0, 0.28f});
  Shell(m, house, {{0, 1.15f}});
  {
    // The braces end this wall's frame before the next walls are set up. Without them the other
    // walls would be placed from the front one.
    auto front = On(m, house, Side::Front);
    BarnDoors(m, 1.15f, 1.0f, Teal);
    for (float x : {-0.95f, 0.95f}) {
      auto pane = m.At({x, 0.52f, 0});
      Window(m, {0.3f, 0.4f});
    }
  }
  for (Side side : {Side::Left, Side::Right, Side::Back}) {
    auto wall = On(m, house, side);
    for (float x : {-0.42f, 0.42f}) {
      auto pane = m.At({x, 0.52f, 0});
      Window(m, {0.34f, 0.4f});
    }
  }
  // Its frame ends when the call returns, so one crate's place and turn don't carry over to the
  // next.
  auto crate = [&](Vec3 at, float turn, std::string_view good) {
    auto frame = m.At(at, turn);
    Crate(m, {0.5f, 0.3f, 0.4f}, good);
  };
  crate({0.9f, 0, -1.17f}, 8, "bread");
  crate({0.95f, 0, -1.52f}, -12, "tomato");
  auto barrel = m.At({-1.05f, 0, -1.25f});
  Barrel(m, 0.55f);
}

// A stall where neighbours trade.
void Stall(MeshBuilder& m, Color stripes, std::initializer_list<std::string_view> goods) {
  // The posts at z = -0.1 are 1.3 high and those at 0.42 are 1.62, because the awning comes down
  // towards the customer.
  for (float x : {-0.82f, 0.82f})
    for (float z : {-0.1f, 0.42f}) m.Box({x, 0, z}, {0.08f, z < 0 ? 1.3f : 1.62f, 0.08f}, m.Vary(Wood));
  m.Box({0, 0, -0.5f}, {1.72f, 0.42f, 0.08f}, m.Vary(LightWood));
  m.Box({0, 0.42f, -0.24f}, {1.84f, 0.07f, 0.74f}, Wood);
  {
    auto roof = m.At({0, 1.72f, 0.5f});
    Awning(m, 1.95f, 0.72f, stripes);
  }
  // Crates stand 0.58 apart from the left, so three goods fill the counter at -0.58, 0 and 0.58. A
  // fourth would stand at 1.16, beyond the counter's end at 0.92.
  int i = 0;
  for (std::string_view good : goods) {
    auto crate = m.Tilted({-0.58f + 0.58f * float(i++), 0.48f, -0.34f}, {-16, 0, 0});
    Crate(m, {0.52f, 0.15f, 0.44f}, good);
  }
}

void TradingPost(MeshBuilder& m) {
  {
    auto stall = m.At({-0.3f, 0, 0.1f});
    Stall(m, Coral, {"tomato", "corn", "egg"});
    // Points are placed in the current frame like shapes. This one moves with the stall and ends
    // up at (-0.3, 1.7, 0.4) in the model.
    m.Point("Plane", {0, 1.7f, 0.3f});
  }
  {
    auto sign = m.At({0.88f, 0, -0.55f}, -10);
    SignBoard(m, {0.6f, 0.42f}, 0.5f);
    // Set inside the sign's frame, so the coin shares its turn of -10 degrees and stays flat
    // before the board.
    auto coin = m.At({0, 0.56f, -0.09f}, 0, 0.32f);
    Build(m, "coin");
  }
  auto barrel = m.At({0.95f, 0, 0.35f});
  Barrel(m, 0.5f);
}

// Orders hang on it as sheets.
void OrderBoard(MeshBuilder& m) {
  for (float x : {-0.72f, 0.72f}) m.Box({x, 0, 0.04f}, {0.12f, 1.75f, 0.12f}, m.Vary(DarkWood));
  m.Box({0, 0.42f, 0}, {1.5f, 0.96f, 0.09f}, m.Vary(Wood), 0.03f);
  m.Box({0, 0.49f, -0.04f}, {1.36f, 0.82f, 0.05f}, Lerp(LightWood, Cream, 0.2f), 0.02f);
  const Color pins[] = {Coral, Choose, Gold};
  // Two rows of three: `i % 3` picks the column and the pin's colour, `i < 3` the row. Sheet 4,
  // for example, hangs in the middle of the lower row. The sheets are 0.02 thick round z = -0.075,
  // so their backs touch the board's face at -0.065.
  for (int i = 0; i < 6; i++) {
    auto sheet =
        m.Tilted({float(i % 3 - 1) * 0.43f, i < 3 ? 0.93f : 0.54f, -0.075f}, {0, 0, m.dice.Around(5)});
    m.Box(Vec3(0), {0.33f, 0.32f, 0.02f}, White, 0.005f);
    for (float y : {0.08f, 0.14f}) m.Box({0.03f, y, -0.015f}, {0.16f, 0.025f, 0.01f}, Stone, 0.002f);
    m.Ball({0, 0.28f, -0.02f}, Vec3(0.032f), Shiny(pins[i % 3]));
  }
  const Slope slope = SweptSlope(1.86f, 1.52f, 0.42f);
  TiledRoof(m, slope, 1.8f, Teal);
}

// Steps, and columns under a gable, before the door.
void Portico(MeshBuilder& m) {
  // Blocks inside one another, from the lowest and widest to the highest. Each next one is 0.08
  // higher and ends 0.14 further back, with fronts at -1.23, -1.09 and -0.95. The top one is 0.24
  // high, which is the floor for the door and the columns.
  for (int i = 0; i < 3; i++)
    m.Box({0, 0, -0.5f - 0.14f * float(2 - i)}, {1.5f - 0.1f * float(i), 0.08f * float(i + 1), 0.9f}, Stone,
          0.03f);
  {
    auto door = m.At({0, 0.24f, 0});
    Door(m, {0.56f, 0.86f}, Teal);
  }
  // The heights build on one another: columns from 0.24 to 1.26, the beam on them up to 1.38, and
  // the gable from there. Change one and those above it must follow.
  for (float x : {-0.58f, -0.3f, 0.3f, 0.58f})
    m.Lathe({x, 0.24f, -0.62f}, {{0.1f, 0}, {0.07f, 0.07f}, {0.065f, 0.95f}, {0.1f, 1.02f}}, White, 10);
  m.Box({0, 1.26f, -0.42f}, {1.5f, 0.12f, 0.66f}, White, 0.03f);
  const Vec2 gable[] = {{-0.78f, 0}, {0.78f, 0}, {0, 0.44f}};
  auto face = m.At({0, 1.38f, -0.1f});
  m.Plate(gable, 0.62f, Coral, 0.03f);
  const Vec2 inside[] = {{-0.58f, 0.05f}, {0.58f, 0.05f}, {0, 0.37f}};
  // Counted from the gable's own frame, which still holds. The gable is 0.62 deep, so this is its
  // front face, where the white field and the gold knob go.
  auto front = m.At({0, 0, -0.62f});
  m.Plate(inside, 0.03f, White, 0.01f);
  m.Ball({0, 0.15f, -0.03f}, {0.09f, 0.09f, 0.03f}, Shiny(Gold));
}

// Expects the frame of the house it rises from, and starts at 2.3 so that its foot is hidden in
// the roof, whose ridge is at 2.75.
void CityHallTower(MeshBuilder& m) {
  m.Box({0, 2.3f, 0}, {0.8f, 1.15f, 0.8f}, White, 0.04f);
  m.Box({0, 3.4f, 0}, {0.95f, 0.1f, 0.95f}, LightWood, 0.03f);
  for (int side = 0; side < 4; side++) {
    auto wall = m.At({0, 3.02f, 0}, float(side) * 90);
    // A lathe turns round the y axis, so the tilt by -90 degrees points that axis out of the wall.
    // Inside this frame y is the distance from the wall and z points up, which is why the hands
    // lie at one y. The longer hand, 0.15, stands upright.
    auto clock = m.Tilted({0, 0, -0.4f}, {-90, 0, 0});
    m.Lathe(Vec3(0), {{0.27f, 0}, {0.27f, 0.03f}, {0.23f, 0.035f}}, Gold);
    m.Lathe({0, 0.02f, 0}, {{0.22f, 0}, {0.21f, 0.025f}}, {White, Surface::Glow});
    m.Beam({0, 0.055f, 0}, {0, 0.055f, 0.15f}, 0.035f, 0.02f, Ink);
    m.Beam({0, 0.055f, 0}, {0.1f, 0.055f, 0.05f}, 0.035f, 0.02f, Ink);
  }
  auto top = m.At({0, 3.5f, 0});
  TiledCone(m, {0.62f, 0}, {0.05f, 0.85f}, Coral);
  m.Tube({{0, 0.8f, 0, 0.025f}, {0, 1.35f, 0, 0.02f}}, DarkWood, 6);
  // The third point pulls the free edge in from 0.45 to 0.36, which cuts the notch between the
  // flag's two tips.
  const Vec2 flag[] = {{0, 1.05f}, {0.45f, 1.12f}, {0.36f, 1.2f}, {0.45f, 1.3f}, {0, 1.33f}};
  m.Plate(flag, 0.025f, {Gold, Surface::Cloth}, 0.005f);
}

void CityHall(MeshBuilder& m) {
  const House house{{2.9f, 1.9f}, 2.75f, 1.5f, Coral, White};
  // Leaves room for the steps. The front wall comes to z = -0.4 and the lowest step reaches 1.23
  // further, to -1.63, still inside the 4 by 4 entry, which ends at -2.
  auto place = m.At({0, 0, 0.55f});
  Shell(m, house, {{0, 0.56f}});
  for (Side side : {Side::Front, Side::Left, Side::Right, Side::Back}) {
    auto wall = On(m, house, side);
    // The long walls have their windows at 1.02, so these begin at 0.82, clear of the portico,
    // which is 0.75 wide to each side. The short walls reach just 0.95 and take theirs at 0.46.
    for (float x : {-1.f, 1.f})
      DressedWindow(m, {x * (side == Side::Front || side == Side::Back ? 1.02f : 0.46f), 0.55f, 0},
                    {0.4f, 0.6f}, Teal);
  }
  {
    auto front = On(m, house, Side::Front);
    Portico(m);
  }
  CityHallTower(m);
}

void PostBox(MeshBuilder& m) {
  m.Box(Vec3(0), {0.1f, 0.5f, 0.1f}, m.Vary(DarkWood));
  // The upper half of this tube is the box's round top. The block below it is as wide as the tube,
  // 0.3, and ends at the tube's middle, 0.62, which makes the sides straight and the bottom flat.
  m.Tube({{0, 0.62f, -0.24f, 0.15f}, {0, 0.62f, 0.24f, 0.15f}}, Shiny(Coral), 16);
  m.Box({0, 0.47f, 0}, {0.3f, 0.15f, 0.48f}, Shiny(Coral), 0.03f);
  m.Tube({{0, 0.62f, -0.255f, 0.12f}, {0, 0.62f, -0.24f, 0.125f}}, White, 14);
  m.Box({0, 0.5f, -0.247f}, {0.24f, 0.12f, 0.02f}, White, 0.005f);
  m.Box({0.17f, 0.6f, 0.02f}, {0.03f, 0.26f, 0.04f}, Wood, 0.01f);
  m.Box({0.17f, 0.78f, -0.04f}, {0.03f, 0.1f, 0.14f}, Gold, 0.01f);
}

// A function of its own so that its frame ends before the post above is drawn. The ring is a
// little wider than the post, 0.125 against 0.1.
void PostFoam(MeshBuilder& m, Vec3 place) {
  auto surface = m.At(place);
  FoamRing(m, 0.125f);
}

// `water`: the height of its surface.
void Pier(MeshBuilder& m, float length, float water) {
  // Rounded down, and the planks then share the length. A pier of 1.4 gets 7 planks, one every
  // 0.2, with the first centred at -0.6.
  const int planks = int(length / 0.19f);
  for (int i = 0; i < planks; i++) {
    const float z = (float(i) + 0.5f) * length / float(planks) - length / 2;
    auto plank = m.Tilted({m.dice.Around(0.03f), 0.3f + m.dice.Around(0.01f), z},
                          {m.dice.Around(1.5f), m.dice.Around(2), m.dice.Around(1)});
    m.Box(Vec3(0), {1.1f, 0.06f, length / float(planks) * (m.full ? 0.86f : 0.8f)},
          m.Vary(i % 2 ? LightWood : Lerp(LightWood, Wood, 0.4f)), 0.015f);
  }
  for (float x : {-0.4f, 0.4f})
    m.Beam({x, 0.26f, -length / 2}, {x, 0.26f, length / 2}, 0.09f, 0.09f, DarkWood);
  // At least two pairs, because the spacing below divides by one less than their number. A length
  // of 1.4 gives 2 pairs and 7.8 gives 8. The outermost stand 0.08 inside the pier's ends.
  const int pairs = std::max(2, int(length / 1.1f) + 1);
  for (int i = 0; i < pairs; i++) {
    const float z = (float(i) / float(pairs - 1) - 0.5f) * (length - 0.16f);
    for (float x : {-0.56f, 0.56f}) {
      // The lower part of a post is upright, so the level foam ring fits round it. The leaning
      // upper part starts at -0.15, which is 0.05 inside the lower one, and so hides the joint.
      m.Tube({{x, -0.6f, z, 0.1f}, {x, -0.1f, z, 0.1f}}, DarkWood, 9);
      PostFoam(m, {x, water, z});
      auto post = m.Tilted({x, -0.15f, z}, {m.dice.Around(3), 0, m.dice.Around(3)});
      m.Tube({{0, 0, 0, 0.1f}, {0, 0.66f, 0, 0.09f}}, m.Vary(DarkWood), 9);
      m.Tube({{0, 0.52f, 0, 0.098f}, {0, 0.62f, 0, 0.098f}}, White, 9);
    }
  }
}

// Lies flat, with its axis along y, so whoever hangs it on a wall must tilt it. The coloured bands
// are slightly thicker than the ring, 0.05 against 0.045, and so wrap round it.
void LifeBelt(MeshBuilder& m) {
  m.Ring(Vec3(0), 0.13f, 0.045f, White);
  for (int i = 0; i < 4; i++) {
    auto band = m.At(Vec3(0), float(i) * 90 + 45);
    m.Tube({{-0.04f, 0, 0.13f, 0.05f}, {0.04f, 0, 0.13f, 0.05f}}, Coral, 8);
  }
}

// A boathouse with its goods before it. It may stand anywhere on the island, so it has no deck of its own. On
// the beach, the island's pier begins at its front right corner.
void Harbor(MeshBuilder& m) {
  Adorn(m, "lamp", {0.45f, 0, 0}, 1, 90);
  m.Point("Lamp", {0.4f, 0.92f, -0.25f});
  const House house{{1.5f, 1.3f}, 2.1f, 1.05f, Teal, Lerp(Glass, White, 0.6f)};
  {
    auto place = m.At({-0.8f, 0, 0.85f}, 0, 1.1f);
    Shell(m, house, {{0, 0.42f}});
    {
      auto front = On(m, house, Side::Front);
      Door(m, {0.42f, 0.76f}, Coral);
      auto hook = m.Tilted({0.5f, 0.6f, -0.05f}, {-90, 0, 0});
      LifeBelt(m);
    }
    for (Side side : {Side::Left, Side::Right, Side::Back}) {
      auto wall = On(m, house, side);
      auto pane = m.At({0, 0.45f, 0});
      Window(m, Pane);
    }
  }
  {
    auto barrel = m.At({0.35f, 0, 0.6f});
    Barrel(m, 0.5f);
  }
  // `std::pair` turns both names into plain character pointers. The two entries thus have one
  // type, as the list needs, though the names differ in length.
  for (const auto& [place, good] :
       {std::pair(Vec3(-1.5f, 0, -0.5f), "pumpkin"), std::pair(Vec3(-1.4f, 0, -1.1f), "apple")}) {
    auto crate = m.At(place, m.dice.Around(14));
    Crate(m, {0.5f, 0.3f, 0.4f}, good);
  }
}

// Stands on the water's surface, but for its first planks, which lie on the beach.
void LongPier(MeshBuilder& m) {
  Pier(m, 7.8f, 0);
  // The deck's top is at 0.36: planks laid at 0.3 and 0.06 thick. Whatever stands on a pier is
  // placed at that height.
  Adorn(m, "lamp", {-0.4f, 0.36f, 3.35f}, 1);
  m.Point("Lamp", {-0.2f, 1.25f, 3.35f});
  auto barrel = m.At({0.28f, 0.36f, 1.45f});
  Barrel(m, 0.42f);
}

// Short and low, with the catch of the day. Stands on the beach.
void FishingPier(MeshBuilder& m) {
  Pier(m, 1.4f, kSeaHeight);
  auto pail = m.At({0.34f, 0.36f, -0.3f});
  Barrel(m, 0.3f);
}

// The tree's crown is as full as `fullness` says, from 0 to 1, and bears so many golden fruits.
void GrowLifeTree(MeshBuilder& m, float fullness, int fruits) {
  // In these points the fourth number is the radius, so the trunk narrows from 0.5 at the ground
  // to 0.2 under the crown.
  m.Tube(Curve<Vec4>({{0.05f, -0.05f, 0, 0.5f},
                      {0, 0.3f, 0, 0.33f},
                      {0.08f, 1.1f, 0.02f, 0.27f},
                      {-0.02f, 1.9f, 0, 0.2f}}),
         {DarkWood, Lerp(DarkWood, Wood, 0.4f)}, 12);
  // Six roots, 1.05 apart, go once round. The start at 1.04 puts two of them at 4.19 and 5.24, and
  // the door faces -z, at 4.71, halfway between.
  for (int i = 0; i < 6; i++) {
    const float a = float(i) * 1.05f + 1.04f;  // the door stands between two
    m.Tube({{std::cos(a) * 0.25f, 0.18f, std::sin(a) * 0.25f, 0.15f},
            {std::cos(a) * 0.62f, 0.04f, std::sin(a) * 0.62f, 0.1f},
            {std::cos(a) * 0.95f, -0.04f, std::sin(a) * 0.95f, 0.04f}},
           DarkWood, 8);
  }
  Vec4 crown[] = {{-0.75f, 2.1f, -0.1f, 0.62f}, {0.72f, 2.05f, -0.2f, 0.6f},  {0, 2.0f, -0.75f, 0.58f},
                  {0.05f, 2.1f, 0.72f, 0.6f},   {-0.35f, 2.65f, 0.1f, 0.64f}, {0.4f, 2.6f, 0.05f, 0.6f},
                  {0, 3.05f, 0, 0.52f}};
  // Shrinks the crown towards the trunk's top at 1.8. The centre's fourth number is 0, so the
  // radii shrink by the same factor. At 0.68 the top ball moves from a height of 3.05 to 2.65 and
  // its radius from 0.52 to 0.35. The number of leaves follows as well, 316 instead of 465.
  for (Vec4& ball : crown) ball = Vec4(0, 1.8f, 0, 0) + (ball - Vec4(0, 1.8f, 0, 0)) * fullness;
  Foliage(m, crown, Leaf, int(465 * fullness));
  if (fruits > 0) Hang(m, crown, fruits, 0.1f, {Gold, Surface::Glow});
  auto front = m.Tilted({0.03f, 0.1f, -0.43f}, {10, 0, 0});
  Door(m, {0.28f, 0.44f}, Teal);
}

// Trunk, roots and door are the same at each stage of growth. The stages differ in crown and
// fruits, so the tree can change in place.
void YoungLifeTree(MeshBuilder& m) { GrowLifeTree(m, 0.68f, 0); }
void GreenLifeTree(MeshBuilder& m) { GrowLifeTree(m, 0.86f, 5); }
void LifeTree(MeshBuilder& m) { GrowLifeTree(m, 1, 18); }

// Lived in: its cap is the roof.
void MushroomHouse(MeshBuilder& m) {
  m.Lathe(Vec3(0), Curve<Vec2>({{0.5f, 0}, {0.58f, 0.12f}, {0.47f, 0.5f}, {0.44f, 1.0f}}, 4), {Peach, Cream},
          28);
  m.Lathe({0, 0.86f, 0}, {{0.4f, 0.1f}, {0.82f, 0}, {0.86f, 0.05f}}, Lerp(Cream, White, 0.4f), 28);
  m.Lathe({0, 0.9f, 0},
          Curve<Vec2>({{0.85f, -0.02f}, {0.93f, 0.13f}, {0.8f, 0.52f}, {0.42f, 0.85f}, {0.01f, 0.93f}}, 5),
          {Coral, Surface::Glossy}, 32);
  // Spots spread like seeds in a sunflower: 2.4 radians is about the golden angle, so they don't
  // line up. `up` grows from the cap's top to its edge, and the root spaces them evenly. The first
  // lies 0.36 out at a height of 1.8. Every third spot is larger.
  for (int i = 0; i < 13; i++) {
    const float a = float(i) * 2.4f, up = std::sqrt((float(i) + 0.4f) / 13);
    const float out = 0.9f * std::sqrt(up) * 0.96f, y = 0.9f + 0.93f * std::sqrt(std::max(0.f, 1 - up * up));
    m.Ball({std::cos(a) * out, std::max(1.02f, y - 0.02f), std::sin(a) * out}, Vec3(i % 3 ? 0.08f : 0.12f),
           White);
  }
  {
    auto front = m.At({0, 0, -0.53f});
    Door(m, {0.34f, 0.58f}, Teal);
    Step(m, 0.46f);
  }
  // The first frame turns round the stem's axis and the second steps out from there, so each
  // window faces straight away from the round wall.
  for (const float turn : {-78.f, 78.f}) {
    auto side = m.At(Vec3(0), turn);
    auto wall = m.At({0, 0.4f, -0.49f});
    Window(m, {0.26f, 0.3f});
  }
  auto chimney = m.At({0.42f, 1.42f, 0.28f});
  Chimney(m, 0.2f, 0.5f);
  // Still in the chimney's frame, so the smoke leaves from its top, at 1.92 above the ground.
  m.Point("Smoke", {0, 0.5f, 0});
}

// What stands round the house, by how it goes in the bed.
void ShroomGarden(MeshBuilder& m, std::initializer_list<std::string_view> kinds, float size) {
  constexpr Vec3 kPlaces[] = {{-0.74f, 0, -0.74f}, {0.76f, 0, -0.7f},  {-0.46f, 0, -0.86f}, {0.8f, 0, 0.74f},
                              {-0.82f, 0, 0.7f},   {0.48f, 0, -0.88f}, {-0.86f, 0, 0.1f}};
  size_t next = 0;
  // Goes through the kinds again from the start when they run out: with five kinds, the sixth and
  // seventh places repeat the first two. `kinds` must not be empty, since the remainder is taken
  // by its size.
  for (const Vec3 place : kPlaces) {
    auto one = m.At(place * 0.88f, m.dice.Around(40), size * (1 + m.dice.Around(0.12f)));
    Build(m, kinds.begin()[next++ % kinds.size()]);
  }
}

// What somebody sells, and for how much, in a shop window among bulbs.
void Billboard(MeshBuilder& m) {
  for (float x : {-0.78f, 0.78f}) m.Box({x, 0, 0.1f}, {0.13f, 1.95f, 0.13f}, DarkWood);
  m.Box({0, 0.72f, 0.05f}, {1.9f, 1.2f, 0.06f}, {Cream, White}, 0.01f);
  for (float x : {-0.97f, 0.97f}) m.Box({x, 0.7f, -0.07f}, {0.12f, 1.24f, 0.32f}, Gold, 0.03f);
  m.Box({0, 0.66f, -0.1f}, {2.06f, 0.13f, 0.4f}, Gold, 0.03f);
  m.Box({0, 1.86f, -0.07f}, {2.06f, 0.16f, 0.34f}, Coral, 0.04f);
  // The shelf starts at 0.66 and is 0.13 thick, so the goods stand at 0.79. The three flat coins
  // beside the apple end at 0.99, and the upright coin stands on them at 1.0.
  Adorn(m, "apple", {-0.4f, 0.79f, -0.1f}, 0.74f);
  for (int i = 0; i < 3; i++)
    m.Lathe({0.42f, 0.79f + float(i) * 0.07f, -0.12f}, {{0.24f, 0}, {0.24f, 0.06f}}, Gold);
  Adorn(m, "coin", {0.42f, 1.0f, -0.06f}, 0.52f);
  // Must stay above 1, because the spacing divides by one less. Nine bulbs stand 0.23 apart.
  const int bulbs = m.full ? 9 : 5;
  for (int i = 0; i < bulbs; i++)
    m.Ball({(float(i) / float(bulbs - 1) - 0.5f) * 1.84f, 1.94f, -0.25f}, Vec3(0.06f),
           {LampLight, Surface::Glow});
}

constexpr int kWheelSlots = 12;
constexpr float kWheelStep = 6.28319f / kWheelSlots, kWheelRadius = 0.8f;

// Of a wheel of fortune, in four colours by turns. It stands on its edge.
void WheelFace(MeshBuilder& m, std::array<Color, 4> slices) {
  // Lifts the middle by the radius, so that the lowest edge is at the origin when the face stands
  // alone as a model.
  auto middle = m.At({0, kWheelRadius, 0});
  for (int i = 0; i < kWheelSlots; i++) {
    std::vector<Vec2> slice{{0, 0}};
    for (int k = 0; k <= 4; k++) {
      // Half a step is taken off so that slot 0 lies centred at the top, from -15 to 15 degrees.
      // Sine gives x and cosine y, so angles count from straight up.
      const float angle = (float(i) + float(k) / 4 - 0.5f) * kWheelStep;
      slice.push_back(Vec2(std::sin(angle), std::cos(angle)) * kWheelRadius);
    }
    // Four colours go evenly into twelve slots, so the last slice and the first differ as well.
    m.Plate(slice, 0.1f, slices[size_t(i % 4)], 0.008f);
  }
}
void ResourceWheelFace(MeshBuilder& m) { WheelFace(m, {Coral, Gold, Choose, Lerp(Lilac, Plum, 0.6f)}); }
void WorkerWheelFace(MeshBuilder& m) { WheelFace(m, {Plum, Water, Coral, Teal}); }

void WheelBoat(MeshBuilder& m) {
  std::vector<Vec4> hull;
  // `t` runs from -1 at one end to 1 at the other. The hull is thickest in the middle, 0.29 at a
  // height of 0.2, and thins to 0.05 at the ends, which rise to 0.36.
  for (int i = 0; i <= 12; i++) {
    const float t = float(i) / 6 - 1;
    hull.push_back({t * 0.95f, 0.2f + 0.16f * t * t, 0, 0.05f + 0.24f * (1 - t * t)});
  }
  m.Tube(hull, {Plum, Lerp(Plum, White, 0.15f)}, 16);
  m.Beam({-0.9f, 0.42f, -0.02f}, {0.9f, 0.42f, -0.02f}, 0.4f, 0.05f, Wood);
  m.Ball({-0.93f, 0.44f, 0}, Vec3(0.07f), Shiny(Gold));
  m.Ball({0.93f, 0.44f, 0}, Vec3(0.07f), Shiny(Gold));
  for (float x : {-0.4f, 0.4f}) m.Beam({x, 0.4f, 0.16f}, {x * 0.15f, 1.25f, 0.12f}, 0.12f, 0.12f, Gold);
  {  // the hand that shows the prize
    // The wheel's hub is at 1.25 and its radius 0.8, so its top is at 2.05. The arrow's tip points
    // down to 2.01 and so overlaps the edge of the winning slot.
    auto hand = m.At({0, 2.13f, -0.14f});
    const Vec2 arrow[] = {{0, -0.12f}, {0.09f, 0.08f}, {-0.09f, 0.08f}};
    m.Plate(arrow, 0.05f, Shiny(Coral), 0.015f);
  }
  m.Point("Top", {0, 2.05f, -0.2f});
  m.Point("Cat", {0.72f, 0.44f, -0.1f});
  for (float x : {-0.55f, 0.55f}) m.Point("Lamp", {x, 0.5f, -0.8f});
}

// Every other one round the wheel.
void Bulbs(MeshBuilder& m, int first, float size, Paint paint) {
  for (int i = first; i < kWheelSlots; i += 2) {
    // Slots are centred on whole steps, so the half step puts each bulb on the border between two
    // slots.
    const float angle = (float(i) + 0.5f) * kWheelStep;
    m.Ball({std::sin(angle) * 0.82f, std::cos(angle) * 0.82f, -0.11f}, Vec3(size), paint);
  }
}

// A wheel with twelve prizes in a boat, which rocks, with two sets of lights that take turns.
// ResourceWheel3DController moves it and gives it its face.
void FortuneWheel(MeshBuilder& m) {
  m.Box(Vec3(0), {1.9f, 0.07f, 0.94f}, {Water, Choose}, 0.03f);
  auto boat = m.Part("SpinBoat", {0, 0.2f, 0});
  {
    // Undoes the part's height, so that `WheelBoat` can use heights from the ground while the boat
    // rocks about a point 0.2 above it.
    auto ground = m.At({0, -0.2f, 0});
    WheelBoat(m);
  }
  // Begun while the boat's part is still open, so the wheel rocks with it. Its origin is the hub,
  // 0.2 + 1.05 = 1.25 high, and so it turns about its middle.
  auto wheel = m.Part("Wheel", {0, 1.05f, 0});
  {
    // Takes back the radius that `WheelFace` adds, which brings the middle of the face onto the
    // hub. Any other face put here needs the same shift.
    auto face = m.Part("Face", {0, -kWheelRadius, 0});
    ResourceWheelFace(m);
  }
  {
    auto rim = m.Tilted({0, 0, -0.05f}, {90, 0, 0});
    m.Ring(Vec3(0), 0.82f, 0.06f, Shiny(Gold));
    m.Ball({0, -0.07f, 0}, {0.14f, 0.09f, 0.14f}, Shiny(Gold));
  }
  for (const int first : {0, 1}) {
    // The dim bulbs belong to the wheel itself and stay. The lit ones are larger, 0.045 against
    // 0.035, so they cover the dim ones when shown.
    Bulbs(m, first, 0.035f, Lerp(Gold, Ink, 0.45f));
    auto lit = m.Part(first == 0 ? "LightsA" : "LightsB", Vec3(0));
    Bulbs(m, first, 0.045f, {LampLight, Surface::Glow});
  }
}

// One of those that shine out behind a wheel of fortune. It ends softly.
void WheelRay(MeshBuilder& m) {
  constexpr float kReach = 1.8f, kHalfWidth = 0.19f;
  constexpr Vec2 ray[] = {{0, 0}, {-kHalfWidth, kReach}, {kHalfWidth, kReach}};
  const Color light = Lerp(Gold, White, 0.6f);
  // Both colours are the same light and differ just in their alpha, from 0.9 to 0, so the ray
  // fades without changing its tint.
  m.Plate(ray, 0.02f, {light.WithAlpha(0.9f), light.WithAlpha(0), Surface::Glow}, 0.001f);
}

// Name, builder and size on the ground, which some entries leave at its default. A builder takes
// the mesh builder alone, so functions with more parameters are wrapped in lambdas that fix the
// rest. These capture nothing, which lets them stand in a constant table.
constexpr ModelEntry kLandmarkModels[] = {
    {"barn", [](MeshBuilder& m) { Barn(m, false); }, {3, 4}},
    {"open_barn", [](MeshBuilder& m) { Barn(m, true); }, {3, 4}},
    {"silo", Silo, {2, 2}},
    {"warehouse", Warehouse, {3, 3}},
    {"market_stall",
     [](MeshBuilder& m) {
       Stall(m, Teal, {"apple", "corn", "pumpkin"});
     },
     {2, 2}},
    {"trading_post", TradingPost, {3, 2}},
    {"order_board", OrderBoard, {2, 1}},
    {"city_hall", CityHall, {4, 4}},
    {"post_box", PostBox},
    {"pier", [](MeshBuilder& m) { Pier(m, 3.8f, kSeaHeight); }, {2, 4}},
    {"long_pier", LongPier, {2, 8}},
    {"fishing_pier", FishingPier, {2, 3}},
    {"harbor", Harbor, {4, 4}},
    {"life_tree_young", YoungLifeTree, {3, 3}},
    {"life_tree_green", GreenLifeTree, {3, 3}},
    {"life_tree", LifeTree, {3, 3}},
    {"mushroom", MushroomHouse, {2, 2}},
    {"mushroom_sprouts", [](MeshBuilder& m) { ShroomGarden(m, {"shroom_seedling"}, 0.34f); }, {2, 2}},
    {"mushroom_harvest",
     [](MeshBuilder& m) {
       ShroomGarden(m, {"shroom_5", "shroom_6", "shroom_4", "shroom_3", "shroom_9"}, 0.46f);
     },
     {2, 2}},
    {"billboard", Billboard, {2, 1}},
    {"fortune_wheel", FortuneWheel, {2, 1}},
    {"wheel_ray", WheelRay},
    {"wheel_face_1", ResourceWheelFace, {2, 1}},
    {"wheel_face_2", WorkerWheelFace, {2, 1}},
};

}  // namespace

ModelList Landmarks() { return kLandmarkModels; }

}  // namespace game
