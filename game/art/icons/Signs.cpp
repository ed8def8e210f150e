// What a button does, shown by a thing.
#include "game/art/Catalogue.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Builds small models out of tubes, plates, balls, boxes and turned profiles, with a table at the
// end that ties names to the functions and is handed out by Signs(). The models stand about the
// middle of x, roughly from y 0 to 1, and their fronts look towards -z, so details that must be
// seen get the smaller z. A placement from Tilted or At lasts as long as the variable that holds
// it and adds to those still in force, which is why some of them sit in blocks of their own. Rain
// and Storm reuse Cloud, the digits share Stroke, and Book, Moon, Storm and Shield fetch a further
// model by name through Build.
void Search(MeshBuilder& m) {
  {
    // Turned by -90 about x, the heights of a profile run towards the viewer: the glass goes from
    // z 0.03 to -0.04. The block ends the tilt, so the handle below is placed upright again.
    auto lens = m.Tilted({-0.1f, 0.6f, 0}, {-90, 0, 0});
    m.Lathe({0, -0.03f, 0}, {{0.31f, 0}, {0.29f, 0.04f}, {0.1f, 0.07f}}, Shiny(Lerp(Glass, White, 0.4f)));
    m.Ring(Vec3(0), 0.32f, 0.06f, Shiny(Gold));
  }
  // The handle starts on the ring: from the lens' middle at (-0.1, 0.6) to (0.12, 0.37) it is
  // 0.318, and the ring's radius is 0.32. Whoever moves the lens must move these points too.
  m.Tube({{0.12f, 0.37f, 0, 0.06f}, {0.18f, 0.31f, 0, 0.075f}, {0.43f, 0.06f, 0, 0.085f}}, {DarkWood, Wood});
}

// `on` false: it is crossed out.
void Speaker(MeshBuilder& m, bool on) {
  m.Box({-0.34f, 0.34f, 0}, {0.22f, 0.32f, 0.24f}, Teal, 0.05f);
  {
    // Here -90 about z lays the profile along x, so the horn opens to the right, from x -0.26 to
    // 0.07. Its last point goes back from 0.33 to 0.31 and inwards, which gives the mouth a rim.
    auto horn = m.Tilted({-0.26f, 0.5f, 0}, {0, 0, -90});
    m.Lathe(Vec3(0), {{0.12f, 0}, {0.36f, 0.28f}, {0.37f, 0.33f}, {0.3f, 0.31f}}, {Choose, Teal});
  }
  if (on) {
    // `far` sets both the distance and the height of a sound wave: 0.18 gives an arc from (0.19,
    // 0.32) through (0.28, 0.5) to (0.19, 0.68), and 0.34 a larger one outside it.
    for (float far : {0.18f, 0.34f})
      m.Tube(Curve<Vec4>({{0.1f + far * 0.5f, 0.5f - far, -0.05f, 0.045f},
                          {0.1f + far, 0.5f, -0.05f, 0.045f},
                          {0.1f + far * 0.5f, 0.5f + far, -0.05f, 0.045f}}),
             Gold);
    return;
  }
  // The cross takes the room of the waves, with its middle at (0.3, 0.5), level with the horn. The
  // return above keeps the two from being drawn together.
  m.Beam({0.16f, 0.36f, -0.05f}, {0.44f, 0.64f, -0.05f}, 0.1f, 0.09f, Coral, {0, 0, -1}, 0.03f);
  m.Beam({0.16f, 0.64f, -0.05f}, {0.44f, 0.36f, -0.05f}, 0.1f, 0.09f, Coral, {0, 0, -1}, 0.03f);
}

void Music(MeshBuilder& m) {
  const Paint paint = Shiny(Plum);
  for (float x : {-0.28f, 0.26f}) {
    auto head = m.Tilted({x, x < 0 ? 0.14f : 0.22f, 0}, {0, 0, 20});
    m.Ball(Vec3(0), {0.17f, 0.125f, 0.1f}, paint);
  }
  // The stems start inside the heads, so no gap shows. The right head and stem stand 0.08 higher
  // than the left ones, and the bar on top climbs by the same 0.08.
  m.Beam({-0.14f, 0.16f, 0}, {-0.14f, 0.86f, 0}, 0.07f, 0.07f, paint);
  m.Beam({0.4f, 0.24f, 0}, {0.4f, 0.94f, 0}, 0.07f, 0.07f, paint);
  m.Beam({-0.17f, 0.8f, 0}, {0.43f, 0.88f, 0}, 0.09f, 0.18f, paint);
}

void Globe(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.24f, 0}, {0.25f, 0.04f}, {0.06f, 0.09f}, {0.05f, 0.2f}}, Shiny(Gold));
  m.Ball({0, 0.54f, 0}, Vec3(0.37f), Shiny(Water));
  // Centre and radius of the patches of land. The centres lie inside the water's radius of 0.37
  // and only caps stick out: the first is 0.28 from the globe's middle and reaches 0.44. With z
  // below 0 throughout, the back stays bare.
  const Vec4 lands[] = {{-0.16f, 0.66f, -0.2f, 0.16f}, {-0.1f, 0.5f, -0.28f, 0.12f},
                        {0.2f, 0.6f, -0.22f, 0.13f},   {0.17f, 0.42f, -0.24f, 0.12f},
                        {0.02f, 0.83f, -0.08f, 0.12f}, {-0.25f, 0.4f, -0.15f, 0.1f}};
  m.Puffs(lands, Leaf, 0.1f);
  // Stands the ring upright, facing the viewer, and leans it by 18 degrees. At a radius of 0.43 it
  // keeps clear of the water.
  auto axis = m.Tilted({0, 0.54f, 0}, {90, 0, 18});
  m.Ring(Vec3(0), 0.43f, 0.032f, Shiny(Gold));
}

void Info(MeshBuilder& m) {
  const Paint paint = Shiny(Choose);
  m.Ball({0, 0.86f, 0}, Vec3(0.125f), paint);
  // The thickness jumps from 0.07 to 0.11 within 0.01 of height for a nearly flat foot, but takes
  // 0.04 at the top for a softer shoulder. The top at 0.6 leaves a gap below the dot, which begins
  // at 0.735.
  m.Tube({{0, 0.13f, 0, 0.07f}, {0, 0.14f, 0, 0.11f}, {0, 0.56f, 0, 0.11f}, {0, 0.6f, 0, 0.06f}}, paint);
}

void Pencil(MeshBuilder& m) {
  // All parts share this slanting axis and are stacked along it: point 0 to 0.08, wood to 0.25,
  // shaft to 0.81, metal to 0.89, rubber to 1.04. A change of one length moves the start of all
  // that follow.
  auto leaning = m.Tilted({-0.3f, 0.06f, 0}, {0, 0, -42});
  m.Lathe(Vec3(0), {{0.01f, 0}, {0.045f, 0.08f}}, Ink, 6);
  m.Lathe({0, 0.08f, 0}, {{0.045f, 0}, {0.13f, 0.17f}}, Cream, 6);
  m.Lathe({0, 0.25f, 0}, {{0.13f, 0}, {0.13f, 0.56f}}, {Gold, Grain}, 6);
  m.Lathe({0, 0.81f, 0}, {{0.14f, 0}, {0.14f, 0.08f}}, Shiny(Steel), 12);
  m.Lathe({0, 0.89f, 0}, {{0.13f, 0}, {0.13f, 0.11f}, {0.09f, 0.15f}}, Blossom, 12);
}

// An arrow that goes round.
void Turn(MeshBuilder& m) {
  std::vector<Vec4> arc;
  for (int i = 0; i <= 18; i++) {
    // The 19 points run anticlockwise from 60 to 339 degrees, which leaves 81 degrees open for the
    // arrow's head.
    const float a = glm::radians(60 + 15.5f * float(i));
    arc.push_back({std::cos(a) * 0.34f, 0.48f + std::sin(a) * 0.34f, 0, 0.085f});
  }
  m.Tube(arc, Shiny(Choose));
  const Vec4 end = arc.back();
  // At 339 degrees the arc is heading 21 degrees to the right of straight up, so the head, drawn
  // pointing up, is turned by about as much. Another end of the arc needs another angle here.
  auto head = m.Tilted(Vec3(end), {0, 0, -22});
  const Vec2 tip[] = {{-0.23f, -0.03f}, {0.23f, -0.03f}, {0, 0.28f}};
  // Half of the plate's thickness of 0.16, so that the head is centred on the arc's own depth.
  auto front = m.At({0, 0, 0.08f});
  m.Plate(tip, 0.16f, Shiny(Choose), 0.05f);
}

// Arrows to all sides.
void Move(MeshBuilder& m) {
  auto middle = m.At({0, 0.5f, 0.06f});
  for (int side = 0; side < 4; side++) {
    // `arrow` ends with each pass, so the quarter turns don't add up: up, left, down, right. The
    // shafts begin 0.05 beyond the middle and overlap there, which leaves no hole.
    auto arrow = m.Tilted(Vec3(0), {0, 0, float(side) * 90});
    const Vec2 shape[] = {{-0.07f, -0.05f}, {0.07f, -0.05f}, {0.07f, 0.34f}, {0.17f, 0.34f},
                          {0, 0.54f},       {-0.17f, 0.34f}, {-0.07f, 0.34f}};
    m.Plate(shape, 0.13f, Choose, 0.03f);
  }
}

void Bubble(MeshBuilder& m) {
  m.Ball({0, 0.56f, 0}, {0.5f, 0.36f, 0.16f}, {Lerp(White, Cream, 0.6f), White});
  m.Tube({{-0.16f, 0.32f, 0, 0.12f}, {-0.3f, 0.08f, 0, 0.02f}}, Lerp(White, Cream, 0.5f));
  const Color colors[] = {Coral, Gold, Choose};
  // The dots must stand out of a curved front: it lies at z -0.16 in the middle but only at about
  // -0.14 where x is 0.23, while the dots reach -0.2.
  for (int i = 0; i < 3; i++) m.Ball({float(i - 1) * 0.23f, 0.56f, -0.15f}, {0.08f, 0.08f, 0.05f}, colors[i]);
}

void Calendar(MeshBuilder& m) {
  m.Box({0, 0.04f, 0}, {0.86f, 0.82f, 0.16f}, {Cream, White}, 0.05f);
  m.Box({0, 0.62f, -0.01f}, {0.88f, 0.26f, 0.18f}, Coral, 0.05f);
  for (float x : {-0.24f, 0.24f}) m.Tube({{x, 0.8f, -0.06f, 0.04f}, {x, 0.98f, -0.06f, 0.04f}}, Shiny(Steel));
  for (int i = 0; i < 6; i++) {
    // Columns come from i % 3 and rows from i < 3. Day 4, the golden one, is at x 0 in the lower
    // row.
    const Vec3 day(float(i % 3 - 1) * 0.24f, i < 3 ? 0.38f : 0.15f, -0.085f);
    m.Box(day, {0.16f, 0.15f, 0.03f}, i == 4 ? Gold : Stone, 0.02f);
  }
}

void Book(MeshBuilder& m) {
  auto leaning = m.Tilted({0, 0.03f, 0}, {0, 0, -6});
  m.Box({0, 0, 0.05f}, {0.7f, 0.94f, 0.2f}, Plum, 0.04f);
  // The pages are a block inside the purple one. Only their right edge shows, since they end at x
  // 0.37 and the cover at 0.35.
  m.Box({0.03f, 0.03f, 0.05f}, {0.68f, 0.88f, 0.14f}, White, 0.01f);
  m.Box({0, 0, -0.06f}, {0.7f, 0.94f, 0.05f}, {Plum, Lerp(Plum, Lilac, 0.3f)}, 0.02f);
  m.Box({-0.28f, 0, -0.07f}, {0.1f, 0.94f, 0.05f}, Gold, 0.02f);
  auto mark = m.At({0.06f, 0.24f, -0.1f}, 0, 0.42f);
  // This is the name under which Bloom stands in the table below, so a change to that model shows
  // on the cover as well.
  Build(m, "bloom");
}

// A bloom seen from the front.
void Bloom(MeshBuilder& m) {
  for (int i = 0; i < 5; i++) {
    // Starting at 90 degrees puts one petal straight up. Neighbours' middles are 0.32 apart and
    // the petals 0.44 wide, so they overlap.
    const float a = glm::radians(float(i) * 72 + 90);
    m.Ball({std::cos(a) * 0.27f, 0.5f + std::sin(a) * 0.27f, 0}, {0.22f, 0.22f, 0.1f}, Blossom);
  }
  m.Ball({0, 0.5f, -0.05f}, {0.16f, 0.16f, 0.1f}, Grain);
}

void PhotoCamera(MeshBuilder& m) {
  m.Box({0, 0.12f, 0}, {0.94f, 0.58f, 0.3f}, {Teal, Choose}, 0.08f);
  m.Box({0, 0.62f, 0}, {0.34f, 0.16f, 0.22f}, Choose, 0.05f);
  m.Box({-0.31f, 0.68f, 0}, {0.16f, 0.07f, 0.12f}, Coral, 0.03f);
  // A little wider than the body, and 0.01 further forward, so that the stripe's front doesn't
  // coincide with the body's.
  m.Box({0, 0.5f, -0.01f}, {0.95f, 0.08f, 0.3f}, White, 0.02f);
  auto lens = m.Tilted({0, 0.4f, -0.12f}, {-90, 0, 0});
  // The profile turns back from 0.15 to 0.1 to form a rim, and the glass below fills it and bulges
  // 0.01 beyond.
  m.Lathe(Vec3(0), {{0.25f, 0}, {0.25f, 0.12f}, {0.2f, 0.15f}, {0.18f, 0.1f}}, White);
  m.Lathe({0, 0.04f, 0}, {{0.19f, 0}, {0.17f, 0.08f}, {0.06f, 0.12f}}, Shiny(Lerp(DeepWater, Ink, 0.4f)));
}

void Gamepad(MeshBuilder& m) {
  const Vec4 shape[] = {{-0.32f, 0.44f, 0, 0.22f}, {0.32f, 0.44f, 0, 0.22f}, {-0.4f, 0.3f, 0, 0.17f},
                        {0.4f, 0.3f, 0, 0.17f},    {-0.12f, 0.5f, 0, 0.2f},  {0.12f, 0.5f, 0, 0.2f}};
  {
    // The scale of 0.6 along z flattens the round puffs: a radius of 0.22 becomes 0.13 in depth.
    // The block must end before the buttons, or they would be squashed and sink in.
    auto flat = m.Tilted({0, 0.04f, 0}, Vec3(0), {1, 1, 0.6f});
    m.Puffs(shape, {Plum, Lerp(Plum, Lilac, 0.5f), Surface::Glossy});
  }
  m.Box({-0.27f, 0.42f, -0.12f}, {0.07f, 0.21f, 0.07f}, White, 0.02f);
  m.Box({-0.27f, 0.49f, -0.12f}, {0.21f, 0.07f, 0.07f}, White, 0.02f);
  const Color colors[] = {Gold, Coral, Choose, Leaf};
  for (int i = 0; i < 4; i++) {
    // Quarter turns in radians, starting at the right: gold right, coral on top, then left and
    // below.
    const float a = float(i) * 1.5708f;
    m.Ball({0.28f + std::cos(a) * 0.1f, 0.52f + std::sin(a) * 0.1f, -0.13f}, {0.05f, 0.05f, 0.04f},
           Shiny(colors[i]));
  }
}

void Puzzle(MeshBuilder& m) {
  auto leaning = m.Tilted({-0.06f, 0.1f, 0}, {0, 0, 8});
  const Paint paint(Leaf, Lerp(Leaf, SunnyGrass, 0.6f));
  m.Box(Vec3(0), {0.64f, 0.64f, 0.18f}, paint, 0.05f);
  // The knobs are centred just outside the edges, so part of each is sunk into the piece: the
  // upper one spans y 0.56 to 0.84 and the box ends at 0.64. Their height of 0.18 is the piece's
  // thickness.
  for (Vec2 knob : {Vec2(0, 0.7f), Vec2(0.38f, 0.32f)}) {
    auto round = m.Tilted({knob.x, knob.y, 0.09f}, {-90, 0, 0});
    m.Lathe(Vec3(0), {{0.12f, 0}, {0.14f, 0.03f}, {0.14f, 0.15f}, {0.11f, 0.18f}}, paint);
  }
  // The gaps aren't cut out. They are dark discs that end at z -0.095, only 0.005 before the
  // piece's front; a thicker piece would swallow them.
  for (Vec2 gap : {Vec2(0, 0.1f), Vec2(-0.22f, 0.32f)}) {
    auto round = m.Tilted({gap.x, gap.y, -0.06f}, {-90, 0, 0});
    m.Lathe(Vec3(0), {{0.11f, 0}, {0.11f, 0.035f}}, Pine);
  }
}

void Bulb(MeshBuilder& m) {
  m.Lathe({0, 0.3f, 0},
          Curve<Vec2>({{0.15f, 0}, {0.18f, 0.1f}, {0.34f, 0.34f}, {0.26f, 0.62f}, {0.02f, 0.7f}}),
          {Gold, Lerp(Grain, White, 0.45f), Surface::Glossy});
  // Radii that go in and out, 0.16, 0.14, 0.17, make the thread. The top at 0.32 reaches into the
  // glass, which starts at 0.3, and so closes the seam.
  m.Lathe({0, 0.06f, 0},
          {{0.06f, 0}, {0.13f, 0.05f}, {0.16f, 0.09f}, {0.14f, 0.13f}, {0.17f, 0.17f}, {0.16f, 0.26f}},
          Shiny(Steel));
}

void Bin(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.26f, 0}, {0.28f, 0.02f}, {0.36f, 0.68f}}, {Teal, Choose});
  m.Lathe({0, 0.68f, 0}, {{0.38f, 0}, {0.4f, 0.04f}, {0.38f, 0.09f}, {0.1f, 0.15f}},
          Lerp(Choose, White, 0.2f));
  m.Box({0, 0.8f, 0}, {0.2f, 0.09f, 0.1f}, Teal, 0.03f);
  for (int i = 0; i < 8; i++) {
    auto side = m.At(Vec3(0), float(i) * 45 + 22);
    // The ribs follow the slanting wall, whose radius is 0.29 at a height of 0.1 and 0.35 at 0.6.
    // Change the bin's profile and these two ends together.
    m.Beam({0, 0.1f, -0.29f}, {0, 0.6f, -0.352f}, 0.05f, 0.03f, Teal, {0, 0, -1});
  }
}

void Sun(MeshBuilder& m) {
  m.Ball({0, 0.5f, 0}, {0.28f, 0.28f, 0.16f}, Shiny(Lerp(Gold, Grain, 0.6f)));
  for (int i = 0; i < 10; i++) {
    auto ray = m.Tilted({0, 0.5f, 0}, {0, 0, float(i) * 36});
    // Long and short rays take turns, which closes evenly only with an even number of them. They
    // start at 0.32, a gap of 0.04 from the disc.
    const Vec2 shape[] = {{-0.08f, 0.32f}, {0.08f, 0.32f}, {0, i % 2 ? 0.46f : 0.52f}};
    m.Plate(shape, 0.07f, Gold, 0.025f);
  }
}

void Moon(MeshBuilder& m) {
  std::vector<Vec4> arc;
  for (int i = 0; i <= 16; i++) {
    // From 75 to 315 degrees, round the left side. The sine makes the crescent: 0.015 thick at
    // both ends and 0.165 halfway, at 195 degrees. The star then sits in the opening.
    const float t = float(i) / 16, a = glm::radians(75 + 240 * t);
    arc.push_back(
        {0.1f + std::cos(a) * 0.33f, 0.5f + std::sin(a) * 0.36f, 0, 0.015f + 0.15f * std::sin(3.1416f * t)});
  }
  m.Tube(arc, {Gold, Lerp(Grain, White, 0.3f)}, 14);
  auto star = m.At({0.26f, 0.54f, 0}, 0, 0.3f);
  Build(m, "star");
}

void Cloud(MeshBuilder& m) {
  const Vec4 puffs[] = {{-0.26f, 0.44f, 0, 0.2f},
                        {0, 0.58f, 0.02f, 0.27f},
                        {0.27f, 0.46f, 0, 0.21f},
                        {0.02f, 0.42f, -0.06f, 0.2f}};
  m.Puffs(puffs, {Lerp(Glass, White, 0.45f), White});
}

void Rain(MeshBuilder& m) {
  {
    // Only the cloud is lifted. Without the block the drops would rise with it.
    auto above = m.At({0, 0.16f, 0});
    Cloud(m);
  }
  // The middle drop hangs 0.08 lower than the others, and the highest tip, at 0.34, stays under
  // the cloud.
  for (int i = 0; i < 3; i++)
    m.Lathe({float(i - 1) * 0.24f, i == 1 ? 0.02f : 0.1f, 0},
            Curve<Vec2>({{0.01f, 0}, {0.065f, 0.06f}, {0.05f, 0.13f}, {0.008f, 0.24f}}, 3), Shiny(DeepWater));
}

void Storm(MeshBuilder& m) {
  {
    auto above = m.At({0, 0.2f, 0});
    Cloud(m);
  }
  // Placed after the lift has ended, so its y of 0 is the ground and not the cloud's 0.2.
  auto bolt = m.At({0.02f, 0, -0.16f}, 0, 0.52f);
  Build(m, "energy");
}

// A gloved hand that points up, and to the left.
void Pointing(MeshBuilder& m) {
  auto leaning = m.Tilted({0.1f, 0.02f, 0}, {0, 0, 24});
  const Paint glove(Lerp(White, Stone, 0.2f), White);
  m.Lathe(Vec3(0), {{0.17f, 0}, {0.2f, 0.02f}, {0.2f, 0.13f}, {0.17f, 0.15f}}, Coral);
  m.Ball({0, 0.34f, 0}, {0.25f, 0.23f, 0.15f}, glove);
  m.Tube({{-0.13f, 0.4f, -0.02f, 0.085f}, {-0.13f, 0.82f, -0.04f, 0.08f}, {-0.13f, 0.87f, -0.04f, 0.03f}},
         glove);
  // The bent fingers are only knuckles, stepping right and down from (0.02, 0.47) to (0.22, 0.4)
  // in the hand's own slanting frame.
  for (int i = 0; i < 3; i++)
    m.Ball({0.02f + float(i) * 0.1f, 0.47f - float(i) * 0.035f, -0.07f}, {0.075f, 0.1f, 0.1f}, glove);
  m.Tube({{-0.16f, 0.28f, -0.06f, 0.075f}, {-0.34f, 0.4f, -0.08f, 0.065f}, {-0.37f, 0.44f, -0.08f, 0.03f}},
         glove);
}

// All fingers spread: it holds nothing.
void OpenHand(MeshBuilder& m) {
  const Paint glove(Lerp(White, Stone, 0.2f), White);
  m.Lathe(Vec3(0), {{0.17f, 0}, {0.2f, 0.02f}, {0.2f, 0.13f}, {0.17f, 0.15f}}, Gold);
  m.Ball({0, 0.34f, 0}, {0.25f, 0.24f, 0.13f}, glove);
  // Nearly full thickness up to 92% of the way, then down to 0.03: the tip comes out rounded
  // whatever the finger's length.
  const auto finger = [&](Vec2 from, Vec2 to) {
    m.Tube({{from, 0, 0.075f}, {glm::mix(from, to, 0.92f), 0, 0.07f}, {to, 0, 0.03f}}, glove);
  };
  finger({-0.16f, 0.42f}, {-0.34f, 0.78f});
  finger({-0.06f, 0.46f}, {-0.12f, 0.92f});
  finger({0.06f, 0.46f}, {0.1f, 0.9f});
  finger({0.16f, 0.42f}, {0.31f, 0.76f});
  finger({-0.16f, 0.26f}, {-0.48f, 0.46f});
}

void ThumbUp(MeshBuilder& m) {
  const Paint glove(Gold, Lerp(Grain, White, 0.2f));
  m.Box({-0.34f, 0.06f, 0}, {0.2f, 0.5f, 0.3f}, Choose, 0.05f);
  // The fingers are 0.125 apart and about 0.17 thick, so they press together. i % 3 ends them at
  // 0.3, 0.28, 0.26 and again 0.3, for uneven knuckles.
  for (int i = 0; i < 4; i++)
    m.Tube({{-0.16f, 0.14f + float(i) * 0.125f, 0, 0.06f},
            {-0.1f, 0.14f + float(i) * 0.125f, -0.02f, 0.09f},
            {0.3f - float(i % 3) * 0.02f, 0.14f + float(i) * 0.125f, -0.02f, 0.085f},
            {0.36f, 0.14f + float(i) * 0.125f, -0.02f, 0.04f}},
           glove);
  m.Tube(Curve<Vec4>({{-0.14f, 0.48f, 0, 0.13f},
                      {0, 0.66f, 0, 0.12f},
                      {0.05f, 0.86f, 0, 0.095f},
                      {0.05f, 0.93f, 0, 0.04f}}),
         glove);
}

void Key(MeshBuilder& m) {
  // The origin is near the key's middle, so that it turns in place: the shaft reaches down to -0.5
  // and the bow lies above.
  auto leaning = m.Tilted({-0.02f, 0.48f, 0}, {0, 0, -42});
  const Paint metal = Shiny(Gold);
  {
    auto bow = m.Tilted({0, 0.32f, 0}, {-90, 0, 0});
    m.Ring(Vec3(0), 0.17f, 0.065f, metal);
  }
  // Starts at 0.14, where the ring's lower edge passes at 0.15, so shaft and bow are joined.
  m.Tube({{0, 0.14f, 0, 0.055f}, {0, -0.5f, 0, 0.055f}}, metal);
  for (float y : {-0.46f, -0.3f}) m.Box({0.1f, y, 0}, {0.17f, 0.09f, 0.08f}, metal, 0.02f);
}

void Film(MeshBuilder& m) {
  const Color dark = Lerp(Ink, Plum, 0.35f);
  m.Box({0, 0.03f, 0}, {0.92f, 0.6f, 0.14f}, dark, 0.05f);
  for (int layer = 0; layer < 2; layer++) {
    // The origin is the left end and the bar is shifted by 0.45 from it, so the upper bar swings
    // open by 13 degrees as on a hinge.
    auto slate = m.Tilted({-0.44f, 0.65f + float(layer) * 0.1f, 0}, {0, 0, layer ? 13.f : 0.f});
    m.Box({0.45f, 0, 0}, {0.92f, 0.12f, 0.15f}, dark, 0.02f);
    for (int i = 0; i < 4; i++)
      m.Box({0.12f + float(i) * 0.23f, 0.012f, -0.01f}, {0.11f, 0.096f, 0.15f}, White, 0.01f);
  }
  auto play = m.At({0, 0.33f, -0.07f});
  const Vec2 triangle[] = {{-0.13f, -0.18f}, {0.19f, 0}, {-0.13f, 0.18f}};
  m.Plate(triangle, 0.05f, Gold, 0.025f);
}

void Rod(MeshBuilder& m) {
  m.Tube(Curve<Vec4>({{-0.42f, 0.02f, 0, 0.04f},
                      {-0.1f, 0.56f, 0, 0.03f},
                      {0.14f, 0.86f, 0, 0.022f},
                      {0.36f, 0.93f, 0, 0.015f}}),
         Wood);
  m.Tube({{-0.44f, -0.02f, 0, 0.05f}, {-0.32f, 0.18f, 0, 0.055f}}, DarkWood);
  m.Ball({-0.2f, 0.3f, -0.07f}, Vec3(0.085f), Shiny(Coral));
  m.Tube({{0.36f, 0.93f, 0, 0.012f}, {0.37f, 0.44f, 0, 0.012f}}, Steel);
  m.Ball({0.37f, 0.36f, 0}, Vec3(0.1f), Shiny(Coral));
  // Slightly wider than the red ball but lower, so that it hides the red below and leaves it
  // showing on top.
  m.Ball({0.37f, 0.33f, 0}, {0.103f, 0.08f, 0.103f}, White);
  m.Tube(Curve<Vec4>({{0.37f, 0.24f, 0, 0.02f},
                      {0.37f, 0.1f, 0, 0.02f},
                      {0.29f, 0.05f, 0, 0.02f},
                      {0.25f, 0.13f, 0, 0.012f}}),
         Shiny(Steel));
}

void Shield(MeshBuilder& m) {
  const Vec2 shape[] = {{-0.4f, 0.86f}, {0, 0.95f}, {0.4f, 0.86f},  {0.39f, 0.45f},
                        {0.25f, 0.2f},  {0, 0.02f}, {-0.25f, 0.2f}, {-0.39f, 0.45f}};
  m.Plate(shape, 0.14f, Shiny(Gold), 0.04f);
  std::vector<Vec2> inner;
  // Shrinks the outline towards (0, 0.52): the tip at 0.95 comes to 0.855 and the lowest point
  // from 0.02 to 0.13, which leaves a golden border.
  for (Vec2 p : shape) inner.push_back((p - Vec2(0, 0.52f)) * 0.78f + Vec2(0, 0.52f));
  auto front = m.At({0, 0, -0.13f});
  m.Plate(inner, 0.05f, {Teal, Choose}, 0.02f);
  // Still inside `front`, so the star stands at z -0.22 in all.
  auto mark = m.At({0, 0.3f, -0.09f}, 0, 0.42f);
  Build(m, "star");
}

void Smile(MeshBuilder& m) {
  m.Ball({0, 0.5f, 0}, {0.48f, 0.48f, 0.3f}, {Gold, Grain, Surface::Glossy});
  for (float x : {-0.16f, 0.16f}) m.Ball({x, 0.6f, -0.26f}, {0.05f, 0.08f, 0.03f}, Ink);
  // The depth follows the face, whose surface here lies at about z -0.27. Nearer to 0, the mouth
  // would vanish inside the ball.
  m.Tube(Curve<Vec4>({{-0.2f, 0.42f, -0.27f, 0.03f},
                      {-0.1f, 0.32f, -0.28f, 0.035f},
                      {0.1f, 0.32f, -0.28f, 0.035f},
                      {0.2f, 0.42f, -0.27f, 0.03f}}),
         Ink);
}

void Exit(MeshBuilder& m) {
  m.Box({-0.08f, 0, 0.06f}, {0.66f, 0.96f, 0.1f}, Wood, 0.03f);
  m.Box({-0.08f, 0, 0}, {0.5f, 0.87f, 0.06f}, Lerp(Ink, Plum, 0.4f), 0.02f);
  // The turn makes "up" point right, so the arrow runs from x -0.04, in the dark opening, to 0.5,
  // well past the frame's edge at 0.25.
  auto middle = m.Tilted({0.16f, 0.42f, -0.06f}, {0, 0, -90});
  const Vec2 tip[] = {{-0.22f, 0.06f}, {0.22f, 0.06f}, {0, 0.34f}};
  m.Plate(tip, 0.1f, Coral, 0.03f);
  m.Box({0, -0.2f, -0.05f}, {0.17f, 0.28f, 0.1f}, Coral, 0.03f);
}

// Numbers that stand on things, one cell high and drawn in one line or two.
void Stroke(MeshBuilder& m, std::span<const Vec2> points) {
  std::vector<Vec4> line;
  // From the cell, 0.6 wide and 1 high, to the model: (0.3, 1) becomes (0, 0.92) and (0.3, 0)
  // becomes (0, 0.08).
  for (const Vec2 point : points) line.push_back({point.x - 0.3f, point.y * 0.84f + 0.08f, 0, 0.125f});
  m.Tube(line, {White, Surface::Glow}, 8);
}
void Digit(MeshBuilder& m, char digit) {
  // `stroke` rounds the way through its points, while `line` takes them as they are and keeps the
  // corners.
  const auto stroke = [&](std::initializer_list<Vec2> points) { Stroke(m, Curve<Vec2>(points, 3)); };
  const auto line = [&](std::initializer_list<Vec2> points) {
    Stroke(m, std::span(points.begin(), points.size()));
  };
  switch (digit) {
    case '0':
      return stroke({{0.3f, 1},
                     {0.08f, 0.8f},
                     {0.04f, 0.5f},
                     {0.08f, 0.2f},
                     {0.3f, 0},
                     {0.52f, 0.2f},
                     {0.56f, 0.5f},
                     {0.52f, 0.8f},
                     {0.3f, 1}});
    case '1':
      return line({{0.1f, 0.78f}, {0.34f, 1}, {0.34f, 0}});
    case '2':
      // The curve ends at (0.06, 0), where the straight foot begins, so the two join with a sharp
      // corner.
      stroke({{0.06f, 0.78f}, {0.2f, 0.98f}, {0.46f, 0.94f}, {0.5f, 0.66f}, {0.28f, 0.32f}, {0.06f, 0}});
      return line({{0.06f, 0}, {0.56f, 0}});
    case '3':
      // Two curves that meet at (0.24, 0.54). A single one would round off the notch between them.
      stroke({{0.06f, 0.9f}, {0.3f, 1}, {0.5f, 0.78f}, {0.24f, 0.54f}});
      return stroke({{0.24f, 0.54f}, {0.54f, 0.32f}, {0.32f, 0}, {0.04f, 0.1f}});
    case '4':
      return line({{0.42f, 0}, {0.42f, 1}, {0.03f, 0.3f}, {0.58f, 0.3f}});
    case '5':
      line({{0.52f, 1}, {0.12f, 1}, {0.09f, 0.58f}});
      return stroke({{0.09f, 0.58f}, {0.38f, 0.62f}, {0.55f, 0.32f}, {0.34f, 0}, {0.04f, 0.08f}});
    case '6':
      return stroke({{0.46f, 1},
                     {0.15f, 0.7f},
                     {0.05f, 0.3f},
                     {0.28f, 0},
                     {0.54f, 0.28f},
                     {0.3f, 0.54f},
                     {0.07f, 0.34f}});
    case '7':
      return line({{0.04f, 1}, {0.55f, 1}, {0.2f, 0}});
    case '8':
      return stroke({{0.3f, 0.54f},
                     {0.1f, 0.76f},
                     {0.3f, 1},
                     {0.5f, 0.76f},
                     {0.3f, 0.54f},
                     {0.05f, 0.27f},
                     {0.3f, 0},
                     {0.55f, 0.27f},
                     {0.3f, 0.54f}});
    case '9':
      return stroke({{0.14f, 0},
                     {0.45f, 0.3f},
                     {0.55f, 0.7f},
                     {0.32f, 1},
                     {0.06f, 0.72f},
                     {0.3f, 0.46f},
                     {0.53f, 0.66f}});
    case 'k':
      line({{0.1f, 1}, {0.1f, 0}});
      return line({{0.52f, 1}, {0.14f, 0.46f}, {0.54f, 0}});
    default:
      // Whatever has no case of its own becomes a dot on the ground, and "digit_dot" relies on
      // that.
      return m.Ball({0, 0.1f, 0}, Vec3(0.1f), {White, Surface::Glow});
  }
}
// Puts the character into the type, which leaves a function of the builder alone, as the table
// needs.
template <char digit>
void Digit(MeshBuilder& m) {
  Digit(m, digit);
}

// The names are what other code asks for. Speaker takes a second argument, so lambdas without
// captures wrap it for the table.
constexpr ModelEntry kSignModels[] = {
    {"digit_0", Digit<'0'>},
    {"digit_1", Digit<'1'>},
    {"digit_2", Digit<'2'>},
    {"digit_3", Digit<'3'>},
    {"digit_4", Digit<'4'>},
    {"digit_5", Digit<'5'>},
    {"digit_6", Digit<'6'>},
    {"digit_7", Digit<'7'>},
    {"digit_8", Digit<'8'>},
    {"digit_9", Digit<'9'>},
    {"digit_k", Digit<'k'>},
    {"digit_dot", Digit<'.'>},
    {"search", Search},
    {"speaker", [](MeshBuilder& m) { Speaker(m, true); }},
    {"muted", [](MeshBuilder& m) { Speaker(m, false); }},
    {"music", Music},
    {"globe", Globe},
    {"info", Info},
    {"pencil", Pencil},
    {"turn", Turn},
    {"move", Move},
    {"bubble", Bubble},
    {"calendar", Calendar},
    {"book", Book},
    {"bloom", Bloom},
    {"camera", PhotoCamera},
    {"gamepad", Gamepad},
    {"puzzle", Puzzle},
    {"bulb", Bulb},
    {"bin", Bin},
    {"sun", Sun},
    {"moon", Moon},
    {"cloud", Cloud},
    {"rain", Rain},
    {"storm", Storm},
    {"hand", Pointing},
    {"hand_open", OpenHand},
    {"thumb_up", ThumbUp},
    {"key", Key},
    {"film", Film},
    {"fishing_rod", Rod},
    {"shield", Shield},
    {"smile", Smile},
    {"exit", Exit},
};

}  // namespace

ModelList Signs() { return kSignModels; }

}  // namespace game
