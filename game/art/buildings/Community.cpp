// Where the people of an island meet, learn and play.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

constexpr Vec2 SmallPane(0.38f, 0.44f);

// Windows in every wall but the front.
void Windows(MeshBuilder& m, const House& house, Color shutters) {
  for (Side side : {Side::Left, Side::Right, Side::Back}) {
    // A frame holds for as long as its variable lives, here one turn of the loop, and then the one
    // before it is back. That is why frames that nothing reads have names, and why many stand in
    // blocks of their own.
    auto wall = On(m, house, side);
    // A quarter of the wall's length puts each pane halfway between the middle and a corner. For
    // the grocery that is 0.575 at the back, where the wall is 2.3 long, and about 0.34 at the
    // sides, where it is 1.35.
    const float apart = (side == Side::Back ? house.walls.x : house.walls.y) * 0.25f;
    for (float x : {-apart, apart}) DressedWindow(m, {x, 0.42f, 0}, SmallPane, shutters);
  }
}

void Pennant(MeshBuilder& m, Vec3 foot, Color color) {
  auto place = m.At(foot);
  m.Tube({{0, 0, 0, 0.025f}, {0, 0.62f, 0, 0.02f}}, DarkWood, 6);
  m.Ball({0, 0.64f, 0}, Vec3(0.035f), Shiny(Gold));
  // The cloth starts at 0.02, the radius of the pole at its top, so it touches the pole without a
  // gap.
  const Vec2 cloth[] = {{0.02f, 0.32f}, {0.42f, 0.45f}, {0.02f, 0.58f}};
  m.Plate(cloth, 0.025f, color, 0.005f);
}

// A dial on the wall, with light behind it.
void Dial(MeshBuilder& m, float radius) {
  // The clock is built lying down with a radius of 0.27, its face upwards. The tilt stands it up
  // to look along -z, and the scale brings it to the wanted size, about 1.41 times for a radius of
  // 0.38.
  auto clock = m.Tilted(Vec3(0), {-90, 0, 0}, Vec3(radius / 0.27f));
  // The layers rise in steps: the rim to 0.035, the glowing face to 0.045, the hands at 0.055. Two
  // of them at the same height would flicker.
  m.Lathe(Vec3(0), {{0.27f, 0}, {0.27f, 0.03f}, {0.23f, 0.035f}}, Gold);
  m.Lathe({0, 0.02f, 0}, {{0.22f, 0}, {0.21f, 0.025f}}, {White, Surface::Glow});
  m.Beam({0, 0.055f, 0}, {0, 0.055f, 0.15f}, 0.035f, 0.02f, Ink);
  m.Beam({0, 0.055f, 0}, {0.1f, 0.055f, 0.05f}, 0.035f, 0.02f, Ink);
}

void Grocery(MeshBuilder& m) {
  const House house{{2.3f, 1.35f}, 2.15f, 1.18f, Teal, Lerp(Cream, SunnyGrass, 0.2f)};
  // Moves the house back to make room for the crates. They stand at -1.38 in this same frame,
  // which is -0.96 in the model and so within its three cells.
  auto place = m.At({0, 0, 0.42f});
  // The pair repeats the door's place along the front and its width, as given to At and Door
  // below. Whoever moves or widens the door has to change both.
  Shell(m, house, {{0.74f, 0.4f}});
  Windows(m, house, Choose);
  {
    auto front = On(m, house, Side::Front);
    {
      auto shop = m.At({-0.36f, 1.02f, 0});
      Counter(m, 1.3f, Leaf, "tomato");
    }
    auto door = m.At({0.74f, 0, 0});
    Door(m, {0.4f, 0.78f}, Coral);
    Step(m, 0.6f);
  }
  Adorn(m, "island_fruit_basket", {0, 1.92f, -0.1f}, 0.72f, 12);
  const std::string_view goods[] = {"pumpkin", "apple", "corn"};
  for (int i = 0; i < 3; i++) {
    // Crates 0.48 wide in steps of 0.56 leave 0.08 between them for the random turn. The last ends
    // near 0.41, short of the door, which begins at 0.54.
    auto crate = m.At({-0.95f + float(i) * 0.56f, 0, -1.38f}, m.dice.Around(8));
    Crate(m, {0.48f, 0.24f, 0.38f}, goods[i]);
  }
}

void School(MeshBuilder& m) {
  const House house{{3.2f, 1.5f}, 2.3f, 1.25f, Coral, Peach};
  auto place = m.At({0, 0, 0.42f});
  Shell(m, house, {{0, 0.54f}});
  Windows(m, house, Teal);
  {
    auto front = On(m, house, Side::Front);
    for (float x : {-1.2f, -0.72f, 0.72f, 1.2f}) {
      auto pane = m.At({x, 0.45f, 0});
      Window(m, {0.34f, 0.5f});
    }
    Door(m, {0.54f, 0.82f}, Teal);
    Step(m, 0.9f);
    // Two pencils hold up the porch.
    for (float x : {-0.45f, 0.45f}) {
      auto pencil = m.At({x, 0, -0.34f});
      // The pieces are stacked, each starting where the one below ends: 0, 0.1, 0.17, 0.95 and
      // 1.09. A change to one height moves those above it. The point ends at 1.16, hidden in the
      // gable, which starts at 1.06.
      m.Lathe(Vec3(0), {{0.1f, 0}, {0.1f, 0.1f}}, Blossom, 8);
      m.Lathe({0, 0.1f, 0}, {{0.105f, 0}, {0.105f, 0.07f}}, Shiny(Steel), 8);
      m.Lathe({0, 0.17f, 0}, {{0.1f, 0}, {0.1f, 0.78f}}, {Gold, Grain}, 6);
      m.Lathe({0, 0.95f, 0}, {{0.1f, 0}, {0.035f, 0.14f}}, Cream, 6);
      m.Lathe({0, 1.09f, 0}, {{0.035f, 0}, {0.005f, 0.07f}}, Ink, 6);
    }
    const Vec2 gable[] = {{-0.6f, 0}, {0.6f, 0}, {0, 0.38f}};
    auto porch = m.At({0, 1.06f, 0});
    m.Plate(gable, 0.42f, Peach, 0.03f);
    // Turned by 90 so that the roof falls to the left and right as the gable does. It lies a
    // little above the gable's edge: 0.46 over 0.38 in the middle, about 0.07 over 0 at the
    // corners.
    auto roof = m.At({0, 0, -0.2f}, 90);
    TiledRoof(m, {{0, 0.46f}, {0.74f, -0.02f}}, 0.66f, Coral);
  }
  // The bell in its tower.
  m.Box({0, 2.0f, 0}, {0.56f, 0.42f, 0.56f}, White, 0.03f);
  // The posts start 0.02 inside the box and end 0.02 inside the roof, at 2.82 against 2.8, so that
  // no slit shows. The bell stands on the box's top at 2.42.
  for (float x : {-0.23f, 0.23f})
    for (float z : {-0.23f, 0.23f}) m.Box({x, 2.4f, z}, {0.08f, 0.42f, 0.08f}, White, 0.02f);
  Adorn(m, "bell", {0, 2.42f, 0}, 0.34f);
  auto top = m.At({0, 2.8f, 0});
  TiledCone(m, {0.48f, 0}, {0.04f, 0.55f}, Teal);
}

void Clinic(MeshBuilder& m) {
  const House house{{2.3f, 1.6f}, 2.35f, 1.25f, Lerp(Teal, DeepWater, 0.25f), White};
  auto place = m.At({0, 0, 0.35f});
  Shell(m, house, {{0, 0.5f}});
  Windows(m, house, Coral);
  {
    auto front = On(m, house, Side::Front);
    for (float x : {-0.78f, 0.78f}) DressedWindow(m, {x, 0.42f, 0}, SmallPane, Coral);
    Door(m, {0.5f, 0.8f}, Coral);
    Step(m, 0.8f);
    auto shade = m.At({0, 1.08f, 0});
    Awning(m, 0.9f, 0.4f, Coral);
  }
  // The front's frame has ended, so this counts from the middle of the house again. The wall is at
  // -0.8 and the board's back at -0.81.
  auto sign = m.At({0, 1.48f, -0.86f});
  m.Box(Vec3(0), {0.66f, 0.62f, 0.1f}, Lerp(White, Cream, 0.3f), 0.06f);
  Adorn(m, "heart", {0, 0.08f, -0.09f}, 0.46f);
}

void GameRoom(MeshBuilder& m) {
  const House house{{2.3f, 1.6f}, 2.3f, 1.25f, Plum, Lerp(Lilac, White, 0.5f)};
  auto place = m.At({0, 0, 0.3f});
  Shell(m, house, {{0, 0.5f}});
  Windows(m, house, Gold);
  {
    auto front = On(m, house, Side::Front);
    Door(m, {0.5f, 0.82f}, Choose);
    Step(m, 0.8f);
    for (float x : {-0.74f, 0.74f}) {  // a machine to play at on each side
      auto machine = m.At({x, 0, -0.22f});
      m.Box(Vec3(0), {0.44f, 0.9f, 0.36f}, x < 0 ? Coral : Choose, 0.05f);
      // The screen's face is at -0.19, just before the cabinet's at -0.18. Level with it, the two
      // would flicker.
      m.Box({0, 0.5f, -0.17f}, {0.34f, 0.28f, 0.04f}, {Lerp(Glass, White, 0.3f), Surface::Glow}, 0.02f);
      m.Box({0, 0.38f, -0.22f}, {0.36f, 0.07f, 0.14f}, Ink, 0.02f);
      m.Ball({-0.08f, 0.49f, -0.23f}, Vec3(0.04f), Shiny(Gold));
    }
    const Color lights[] = {Gold, Coral, Choose, White};
    // Nine lights from -1.04 to 1.04 along a wall 2.3 wide. Odd ones hang 0.03 lower, which makes
    // the chain wavy.
    for (int i = 0; i < 9; i++)
      m.Ball({float(i - 4) * 0.26f, 1.08f + (i % 2 ? -0.03f : 0), -0.06f}, Vec3(0.05f),
             {lights[i % 4], Surface::Glow});
  }
  // On a sign of its own: on tiles of its colour nobody would know it.
  auto sign = m.Tilted({0, 1.5f, -0.56f}, {16, 0, 0});
  m.Box(Vec3(0), {1.3f, 0.86f, 0.1f}, Gold, 0.05f);
  m.Box({0, 0.06f, -0.04f}, {1.18f, 0.74f, 0.06f}, White, 0.03f);
  Adorn(m, "gamepad", {0, 0.1f, -0.11f}, 0.95f);
}

// Columns under a flat roof with a trophy.
void LeagueHall(MeshBuilder& m) {
  // All three blocks stand on the ground, and each is 0.1 higher and 0.24 narrower than the last:
  // 2.8, 2.56 and 2.32 wide. What shows is a step 0.12 deep on every side.
  for (int i = 0; i < 3; i++)
    m.Box({0, 0, 0.1f}, {2.8f - 0.24f * float(i), 0.1f * float(i + 1), 2.5f - 0.24f * float(i)},
          {Stone, Lerp(Stone, White, 0.5f)}, 0.03f);
  m.Box({0, 0.28f, 0.3f}, {1.75f, 1.15f, 1.4f}, Cream, 0.03f);
  {
    auto front = m.At({0, 0.3f, -0.4f});
    Door(m, {0.56f, 0.84f}, Plum);
  }
  // No column stands at the middle, where the door is. They reach from 0.28 to 1.44, sunk 0.02
  // into the top step and into the slab above.
  for (float x : {-0.95f, -0.5f, 0.5f, 0.95f})
    for (float z : {-0.72f, 0.96f})
      m.Lathe({x, 0.28f, z}, {{0.13f, 0}, {0.09f, 0.07f}, {0.08f, 1.08f}, {0.13f, 1.16f}}, White, 12);
  // From here up each slab starts 0.02 below the top of the last: this one ends at 1.58 and the
  // next begins at 1.56. The trophy is sunk by as much.
  m.Box({0, 1.42f, 0.12f}, {2.3f, 0.16f, 2.1f}, White, 0.04f);
  m.Box({0, 1.56f, 0.12f}, {2.05f, 0.12f, 1.85f}, Plum, 0.04f);
  m.Box({0, 1.66f, 0.12f}, {0.9f, 0.16f, 0.8f}, Lerp(Plum, White, 0.15f), 0.04f);
  Adorn(m, "trophy", {0, 1.8f, 0.12f}, 1.05f);
  for (float x : {-0.95f, 0.95f}) Pennant(m, {x, 1.66f, -0.62f}, x < 0 ? Coral : Choose);
  // ModelView has no special case for these two names and makes empty objects of them. They stand
  // on the top step, in front of the columns.
  m.Point("Pig", {-0.75f, 0.3f, -1.0f});
  m.Point("Cat", {0.75f, 0.3f, -1.0f});
}

// Looks at the stars.
void Institute(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{1.2f, 0}, {1.2f, 0.14f}, {1.1f, 0.18f}}, Stone, 24);
  m.Lathe({0, 0.12f, 0}, {{1.0f, 0}, {1.0f, 1.22f}}, {Cream * Color{0.95f, 0.92f, 0.92f}, Cream}, 24);
  m.Lathe({0, 1.3f, 0}, {{1.08f, 0}, {1.1f, 0.05f}, {1.1f, 0.13f}, {1.02f, 0.16f}}, White, 24);
  m.Lathe({0, 1.44f, 0},
          Curve<Vec2>({{1.0f, 0}, {0.95f, 0.36f}, {0.68f, 0.74f}, {0.3f, 0.95f}, {0.02f, 1.0f}}),
          {Teal * Color{0.92f, 0.92f, 0.95f}, Choose}, 24);
  {  // the telescope looks out of a slit
    // In this frame y is the barrel's axis, so the pieces are simply stacked along it. The tilt
    // leans it 48 degrees from upright towards the front.
    auto opened = m.Tilted({0, 1.62f, 0}, {-48, 0, 0});
    m.Box({0, 0.3f, 0}, {0.34f, 0.68f, 0.3f}, Ink, 0.03f);
    m.Lathe({0, 0.5f, 0}, {{0.14f, 0}, {0.14f, 0.62f}, {0.17f, 0.64f}, {0.17f, 0.8f}}, White, 14);
    m.Lathe({0, 1.22f, 0}, {{0.15f, 0}, {0.15f, 0.09f}}, Shiny(Gold), 14);
  }
  for (int i = 0; i < 6; i++) {
    // The turn about the axis comes first and the step outwards second, which puts the six faces
    // at the same distance, 60 degrees apart. Number 0 looks to the front and has the door.
    auto wall = m.At({0, 0.12f, 0}, float(i) * 60);
    auto face = m.At({0, 0, -0.99f});
    if (i == 0) {
      Door(m, {0.46f, 0.8f}, Plum);
      Step(m, 0.66f);
      continue;
    }
    auto pane = m.At({0, 0.42f, 0});
    Window(m, {0.32f, 0.52f});
  }
}

// Somebody has something to learn: it is lit up and flags fly.
void ReadyInstitute(MeshBuilder& m) {
  Institute(m);
  Adorn(m, "star", {0, 2.42f, 0}, 0.55f);
  for (int i = 0; i < 5; i++) {
    // A fifth of a circle is 1.2566. The half step puts the third flag at 2.5 * 1.2566 = 3.1415,
    // where the sine is about 0 and the cosine -1: straight above the door.
    const float angle = (0.5f + float(i)) * 1.2566f;
    Pennant(m, {std::sin(angle) * 1.02f, 1.36f, std::cos(angle) * 1.02f}, i % 2 == 0 ? Coral : Gold);
  }
}

void ClanHouse(MeshBuilder& m) {
  const House house{{2.2f, 1.7f}, 2.85f, 1.15f, Lerp(BarnRed, Plum, 0.35f), Lerp(LightWood, Wood, 0.3f)};
  // The quarter turn brings the right wall to the front. So the door, its gap in Shell and the
  // shield all name Side::Right, and the windows on Front and Back end up at the sides.
  auto place = m.At({0, 0, 0.14f}, 90);
  Shell(m, house, {{0, 0.62f, Side::Right}});
  for (Side side : {Side::Front, Side::Back}) {
    auto wall = On(m, house, side);
    for (float x : {-0.6f, 0.6f}) DressedWindow(m, {x, 0.42f, 0}, SmallPane, Choose);
  }
  auto front = On(m, house, Side::Right);
  Door(m, {0.62f, 0.9f}, Choose);
  Step(m, 1.0f);
  Adorn(m, "shield", {0, 1.18f, -0.02f}, 0.72f);
  for (float x : {-0.66f, 0.66f}) {  // banners
    m.Box({x, 0.42f, -0.06f}, {0.28f, 0.66f, 0.03f}, x < 0 ? Coral : Gold, 0.01f);
    m.Box({x, 1.06f, -0.08f}, {0.36f, 0.05f, 0.06f}, DarkWood, 0.01f);
  }
}

// A gate between two towers.
void ClanLeagueHall(MeshBuilder& m) {
  const Color wall = Lerp(Stone, Cream, 0.45f);
  StoneFoot(m, {2.3f, 1.7f}, {{0, 0.66f}});
  m.Box({0, 0, 0.15f}, {2.1f, 1.35f, 1.3f}, {wall * Color{0.93f, 0.92f, 0.94f}, wall}, 0.03f);
  // Battlements 0.18 wide in steps of 0.3 leave gaps of 0.12. At -0.42 and 0.72 they are flush
  // with the wall's faces, which are at -0.5 and 0.8.
  for (int i = 0; i < 5; i++)
    for (float z : {-0.42f, 0.72f})
      m.Box({float(i - 2) * 0.3f, 1.33f, z}, {0.18f, 0.17f, 0.16f}, m.Vary(wall, 0.6f), 0.03f);
  for (float x : {-1.f, 1.f}) {
    auto tower = m.At({x * 0.94f, 0, -0.4f});
    m.Lathe(Vec3(0), {{0.44f, 0}, {0.4f, 0.14f}, {0.38f, 1.75f}, {0.46f, 1.84f}, {0.46f, 2.0f}},
            {wall * Color{0.93f, 0.92f, 0.94f}, wall}, 16);
    {
      auto pane = m.At({0, 1.1f, -0.38f});
      Window(m, {0.2f, 0.34f});
    }
    auto roof = m.At({0, 1.98f, 0});
    TiledCone(m, {0.54f, 0}, {0.03f, 0.85f}, x < 0 ? Coral : Choose);
    // Counted from the roof's foot at 1.98, so the pole starts at 2.78, inside the tip, which ends
    // at 2.83.
    Pennant(m, {0, 0.8f, 0}, Gold);
  }
  {
    auto front = m.At({0, 0, -0.5f});
    Door(m, {0.66f, 0.86f}, Wood);
    Step(m, 0.9f);
  }
  Adorn(m, "shield", {0, 1.0f, -0.56f}, 0.62f);
}

// Makes what makes an island pretty.
void DecorationFactory(MeshBuilder& m) {
  const House house{{2.2f, 1.5f}, 2.2f, 1.2f, Blossom * Color{0.95f, 0.85f, 0.88f}, White};
  auto place = m.At({-0.1f, 0, 0.4f});
  Shell(m, house, {{0.6f, 0.46f}});
  Windows(m, house, Lilac);
  {
    auto front = On(m, house, Side::Front);
    auto door = m.At({0.6f, 0, 0});
    Door(m, {0.46f, 0.8f}, Choose);
    Step(m, 0.7f);
  }
  {
    // Opens the front afresh, because the door's frame had moved by 0.6 and the window is measured
    // from the middle of the wall.
    auto front = On(m, house, Side::Front);
    DressedWindow(m, {-0.45f, 0.42f, 0}, {0.6f, 0.48f}, Lilac);
  }
  Adorn(m, "bloom", {0, 1.75f, -0.42f}, 0.95f);
  {
    auto chimney = m.At({0.75f, 1.35f, 0.35f});
    Chimney(m, 0.3f, 1.0f);
  }
  Adorn(m, "blue_pot", {-0.85f, 0, -1.25f}, 0.85f);
  Adorn(m, "brush", {0.15f, 0, -1.3f}, 0.5f, 20);
}

void ClockTower(MeshBuilder& m) {
  m.Box(Vec3(0), {2.1f, 0.14f, 2.1f}, Stone, 0.04f);
  m.Box({0, 0.12f, 0}, {1.7f, 0.14f, 1.7f}, Lerp(Stone, White, 0.4f), 0.04f);
  const Color wall = Lerp(Peach, White, 0.3f);
  {
    auto foot = m.At({0, 0.24f, 0});
    StoneFoot(m, Vec2(1.12f), {{0, 0.44f}});
    m.Box(Vec3(0), {1.1f, 2.25f, 1.1f}, {wall * Color{0.94f, 0.92f, 0.92f}, wall}, 0.04f);
    for (float x : {-0.54f, 0.54f})
      for (float z : {-0.54f, 0.54f}) m.Box({x, 0, z}, {0.14f, 2.3f, 0.14f}, White, 0.03f);
    m.Box({0, 1.3f, 0}, {1.24f, 0.1f, 1.24f}, White, 0.03f);
    m.Box({0, 2.25f, 0}, {1.36f, 0.12f, 1.36f}, White, 0.03f);
  }
  for (int side = 0; side < 4; side++) {
    auto wallFrame = m.At({0, 0.24f, 0}, float(side) * 90);
    // The wall's face is at -0.55. Dial, door and windows start 0.01 before it.
    auto face = m.At({0, 0, -0.56f});
    {
      auto dial = m.At({0, 1.83f, -0.02f});
      // A radius of 0.38 around 1.83 fills the field from 1.45 to 2.21, between the white bands
      // that end at 1.4 and start at 2.25.
      Dial(m, 0.38f);
    }
    if (side == 0) {
      Door(m, {0.44f, 0.8f}, Teal);
    } else {
      auto pane = m.At({0, 0.55f, 0});
      Window(m, {0.3f, 0.46f});
    }
  }
  auto roof = m.At({0, 2.6f, 0});
  TiledCone(m, {0.9f, 0}, {0.04f, 1.15f}, Coral);
  m.Ball({0, 1.2f, 0}, Vec3(0.08f), Shiny(Gold));
}

void Lighthouse(MeshBuilder& m) {
  // Thirteen steps of 0.4833 close the circle. The dice vary how far out a rock lies and how large
  // it is.
  for (int i = 0; i < 13; i++) {
    const float a = float(i) * 0.4833f, out = m.dice.Between(0.95f, 1.15f);
    m.Ball({std::cos(a) * out, 0.09f, std::sin(a) * out}, Vec3(m.dice.Between(0.2f, 0.34f), 0.2f, 0.26f),
           m.Vary(m.dice.Chance(0.4f) ? DarkStone : Stone), 0.15f);
  }
  m.Lathe(Vec3(0), {{1.05f, 0}, {0.95f, 0.24f}, {0.8f, 0.26f}}, Lerp(Stone, White, 0.2f), 20);
  constexpr int Bands = 6;
  for (int i = 0; i < Bands; i++) {
    // A band's upper radius is the lower one of the next, so the tower narrows evenly from 0.72 to
    // about 0.41. Bands are 0.442 high on steps of 0.44, and the 0.002 between closes the seams.
    const float low = 0.72f - 0.052f * float(i), high = 0.72f - 0.052f * float(i + 1);
    m.Lathe({0, 0.24f + float(i) * 0.44f, 0}, {{low, 0}, {high, 0.442f}}, i % 2 ? Coral : White, 20);
  }
  m.Lathe({0, 2.86f, 0}, {{0.42f, 0}, {0.58f, 0.06f}, {0.58f, 0.14f}, {0.4f, 0.15f}}, Lerp(Ink, Plum, 0.3f),
          20);
  for (int i = 0; i < 10; i++) {
    const float a = float(i) * 0.62832f;
    m.Tube({{std::cos(a) * 0.54f, 2.98f, std::sin(a) * 0.54f, 0.02f},
            {std::cos(a) * 0.54f, 3.2f, std::sin(a) * 0.54f, 0.02f}},
           White, 5);
  }
  m.Ring({0, 3.2f, 0}, 0.54f, 0.025f, White);
  m.Lathe({0, 2.98f, 0}, {{0.3f, 0}, {0.3f, 0.5f}}, {Lerp(LampLight, White, 0.55f), Surface::Glow}, 12);
  auto roof = m.At({0, 3.46f, 0});
  TiledCone(m, {0.44f, 0}, {0.03f, 0.48f}, Coral);
  m.Ball({0, 0.52f, 0}, Vec3(0.06f), Shiny(Gold));
  m.Point("Lamp", {0, -0.25f, 0});
  // The roof's frame still holds, so heights count from 3.46 and the door's foot lies at 0.24,
  // where the bands begin. The wall leans in by 0.052 on 0.44, nearly 7 degrees. The tilt follows
  // it, which keeps the upper windows on the wall.
  auto front = m.Tilted({0, -3.22f, -0.72f}, {6.5f, 0, 0});
  Door(m, {0.4f, 0.72f}, Teal);
  for (float y : {1.25f, 2.0f}) {
    auto pane = m.At({0, y, 0});
    Window(m, {0.2f, 0.28f});
  }
}

void Watchtower(MeshBuilder& m) {
  const float top = 1.75f;
  for (float x : {-1.f, 1.f})
    for (float z : {-1.f, 1.f})
      m.Beam({x * 0.66f, 0, z * 0.66f}, {x * 0.46f, top, z * 0.46f}, 0.12f, 0.12f, m.Vary(Wood));
  // One side carries one brace, its rails and one corner post. Four quarter turns make the tower
  // complete without a post being built twice.
  for (int side = 0; side < 4; side++) {
    auto wall = m.At(Vec3(0), float(side) * 90);
    m.Beam({-0.62f, 0.3f, -0.64f}, {0.54f, 1.2f, -0.55f}, 0.07f, 0.07f, m.Vary(LightWood));
    for (float y : {top + 0.12f, top + 0.42f})
      m.Beam({-0.62f, y, -0.62f}, {0.62f, y, -0.62f}, 0.06f, 0.06f, m.Vary(LightWood));
    for (float x : {-0.3f, 0.f, 0.3f}) m.Box({x, top, -0.62f}, {0.07f, 0.45f, 0.05f}, m.Vary(LightWood));
    m.Box({-0.6f, top, -0.6f}, {0.1f, 1.0f, 0.1f}, m.Vary(Wood));
  }
  m.Box({0, top - 0.05f, 0}, {1.34f, 0.08f, 1.34f}, LightWood, 0.02f);
  for (float x : {-0.13f, 0.13f}) m.Beam({x, 0, -0.98f}, {x, top + 0.1f, -0.7f}, 0.05f, 0.05f, DarkWood);
  // The ladder leans 0.28 over a height of 1.85, which is 0.033 for the 0.22 from rung to rung. A
  // different lean or spacing needs a new number here.
  for (int i = 1; i < 8; i++)
    m.Box({0, float(i) * 0.22f, -0.98f + float(i) * 0.033f}, {0.3f, 0.04f, 0.04f}, LightWood, 0.01f);
  // Stays in force to the end, so the lamp's point takes the height back off: 0.9 - 1.75 - 0.95 in
  // here is 0.9 above the ground.
  auto roof = m.At({0, top + 0.95f, 0});
  const Slope slope = SweptSlope(0.62f, 0, 0.88f);
  TiledRoof(m, slope, 1.6f, Coral);
  m.Tube({{0, 0.5f, 0, 0.015f}, {0, 0.1f, 0, 0.015f}}, Ink, 4);
  m.Ball({0, 0.03f, 0}, Vec3(0.1f), {Lerp(LampLight, White, 0.45f), Surface::Glow});
  // Light counts as falling on whatever lies below a roof. From up here it would paint the roof's outline on
  // the grass between the legs, so it comes from before the ladder.
  m.Point("Lamp", {0, 0.9f - top - 0.95f, -1.25f});
}

constexpr ModelEntry kCommunityModels[] = {
    {"grocery", Grocery, {3, 3}},
    {"school", School, {4, 3}},
    {"clinic", Clinic, {3, 3}},
    {"game_room", GameRoom, {3, 3}},
    {"league_hall", LeagueHall, {3, 3}},
    {"institute", Institute, {3, 3}},
    {"institute_ready", ReadyInstitute, {3, 3}},
    {"clan_house", ClanHouse, {3, 3}},
    {"clan_league_hall", ClanLeagueHall, {3, 3}},
    {"decoration_factory", DecorationFactory, {3, 3}},
    {"clock_tower", ClockTower, {3, 3}},
    {"lighthouse", Lighthouse, {3, 3}},
    {"watchtower", Watchtower, {2, 2}},
};

}  // namespace

// The table lasts for the whole run, so a list that points into it stays valid.
ModelList Community() { return kCommunityModels; }

}  // namespace game
