// Where goods are made. Each shows from afar what it makes.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Round an oven, whose fire's mouth they leave free. The bricks of a plain one are larger, and only their
// faces are there.
void Bricks(MeshBuilder& m, float height) {
  // How far the oven's wall is from its axis at a given height. It follows the profile turned in
  // Oven, so the two must change together. Halfway through the first taper, at 0.54, it gives
  // 0.46.
  const auto outside = [](float y) {
    return y < 0.38f   ? 0.5f
           : y < 0.7f  ? glm::mix(0.5f, 0.42f, (y - 0.38f) / 0.32f)
           : y < 1.05f ? glm::mix(0.42f, 0.22f, (y - 0.7f) / 0.35f)
                       : 0.2f;
  };
  const float step = m.full ? 0.12f : 0.175f, length = m.full ? 0.24f : 0.32f;
  // One row fewer than would fit keeps the bricks below the cap. A height of 2.25 in full has 18 -
  // 1 = 17 rows, whose top is at about 2.03, while the cap starts at 2.13.
  for (int row = 0; row < int(height / step) - 1; row++) {
    const float y = float(row) * step, out = outside(y);
    // Rounded down to whole bricks, yet never below six, so that the narrow chimney still looks
    // round: at 0.2 the full size would give only 5.
    const int count = std::max(6, int(6.283f * out / length));
    for (int i = 0; i < count; i++) {
      // Every other row is shifted by half a brick, so the joints do not line up.
      const float turn = (float(i) + (row % 2 ? 0.5f : 0)) * 360 / float(count);
      // The remainder brings the turn into -180 to 180, so that bricks on both sides of the front
      // are caught. With 13 bricks to a row the turns 0, 27.7 and 332.3, which becomes -27.7, are
      // left out. Higher rows close over the mouth.
      if (y < 0.4f && std::abs(std::remainder(turn, 360.f)) < 30) continue;
      auto place = m.Tilted({0, y, 0}, {0, turn, 0});
      // Recomputed from the rounded count, so the row closes exactly. Only 93 percent is filled,
      // and the darker body of the oven shows through as mortar.
      const float width = 6.283f * out / float(count);
      const Color brick = m.Vary(Lerp(Brick, Peach, m.full ? 0.12f : 0.3f), m.full ? 1.5f : 2.5f);
      if (m.full) {
        m.Box({0, 0, -out}, {width * 0.93f, 0.108f, 0.09f}, brick, 0.02f);
        continue;
      }
      const float inward = out - outside(y + step);  // the face leans with the wall
      // The pane tilts by the angle between this row's wall and the next one's. Where the wall
      // moves in by 0.1 over a step of 0.175 that is about 30 degrees; on the straight parts
      // inward is 0 and the pane stands upright.
      auto face = m.Tilted({0, 0, -out - 0.025f}, {glm::degrees(std::atan2(inward, step)), 0, 0});
      m.Pane({0, step / 2, 0}, {width * 0.93f, std::hypot(inward, step) * 0.86f}, brick);
    }
  }
}

// With an arch of stones.
void Fire(MeshBuilder& m) {
  m.Ball({0, 0.14f, -0.44f}, {0.2f, 0.22f, 0.12f}, {Gold, Surface::Glow});
  // Seven stones from 0.1 to 3.04 radians, nearly a half circle. Each is turned by its own angle
  // less 90 degrees, so its outer face points away from the fire and the one at the top lies
  // level.
  for (int i = 0; i <= 6; i++) {
    const float a = 0.1f + float(i) * 0.49f;
    auto stone =
        m.Tilted({std::cos(a) * 0.26f, 0.14f + std::sin(a) * 0.27f, -0.49f}, {0, 0, glm::degrees(a) - 90});
    m.Box({0, -0.05f, 0}, {0.13f, 0.1f, 0.14f}, m.Vary(Stone), 0.03f);
  }
}

// A round oven of bricks that narrows into a chimney, its fire to the front.
void Oven(MeshBuilder& m, float height) {
  // The last point of the profile must lie above the one at 1.05, so height has to be more than
  // 1.15.
  m.Lathe(Vec3(0), {{0.5f, 0}, {0.5f, 0.35f}, {0.42f, 0.68f}, {0.22f, 1.05f}, {0.16f, height - 0.1f}},
          Lerp(Brick, Ink, m.full ? 0.2f : 0.3f));
  Bricks(m, height);
  Fire(m);
  m.Box({0, height - 0.12f, 0}, {0.46f, 0.1f, 0.46f}, Stone, 0.03f);
  m.Box({0, height - 0.03f, 0}, {0.24f, 0.03f, 0.24f}, Ink, 0.01f);
  // Both points are set in the frame of the caller and move, turn and scale with the oven.
  m.Point("Smoke", {0, height, 0});
  m.Point("Lamp", {0, 0.5f, -1});
}

void Bakery(MeshBuilder& m) {
  const House house{{2.0f, 1.2f}, 2.25f, 1.11f, Teal};
  auto place = m.At({-0.28f, 0, 0.12f});
  // Place and width of the door, as used again below; keep them equal.
  Shell(m, house, {{0.62f, 0.38f}});
  {
    auto front = On(m, house, Side::Front);
    {
      // Closed before the door is placed, or the door would be measured from the counter.
      auto shop = m.At({-0.38f, 0.98f, 0});
      Counter(m, 1.05f, Coral, "bread");
    }
    auto door = m.At({0.62f, 0, 0});
    Door(m, {0.38f, 0.76f}, Coral);
    Step(m, 0.56f);
    // The door's frame is still in force, so the sign hangs at 0.62 - 0.12 = 0.5 along the wall
    // and would move with the door. The negative tilt brings its top forward.
    auto sign = m.Tilted({-0.12f, 1.08f, -0.3f}, {-18, 0, 0});
    m.Box(Vec3(0), {0.5f, 0.3f, 0.06f}, LightWood, 0.03f);
    Adorn(m, "bread", {0, 0.04f, -0.06f}, 0.36f);
  }
  {
    auto back = On(m, house, Side::Back);
    DressedWindow(m, {0.3f, 0.4f, 0}, Pane, Coral);
  }
  {
    auto left = On(m, house, Side::Left);
    DressedWindow(m, {0, 0.4f, 0}, Pane, Coral);
  }
  // The oven stands half in the right wall: the house ends at 1.0 and the oven reaches from 0.72
  // to 1.72. It covers the place where the other walls have their window.
  auto oven = m.At({1.22f, 0, -0.12f}, -12);
  Oven(m, 2.25f);
}

void Sails(MeshBuilder& m) {
  m.Tube({{0, 0, 0.5f, 0.07f}, {0, 0, -0.04f, 0.07f}}, DarkWood, 8);
  m.Ball({0, 0, -0.06f}, Vec3(0.11f), Shiny(Gold));
  for (int i = 0; i < 4; i++) {
    // The arms start 24 degrees off the upright, so the cross does not stand straight when at
    // rest.
    auto arm = m.Tilted(Vec3(0), {0, 0, float(i) * 90 + 24});
    m.Box({0, 0.05f, 0}, {0.07f, 1.38f, 0.06f}, DarkWood, 0.015f);
    m.Box({0.4f, 0.36f, -0.01f}, {0.035f, 1.06f, 0.035f}, LightWood, 0.01f);
    // Squares of cloth, between which one sees through.
    for (int k = 0; k < 10; k++) {
      // Two columns by k % 2 and five rows by k / 2. The rows are 0.207 apart and the squares
      // 0.188 high, which leaves gaps of 0.019.
      const Vec3 middle(k % 2 ? 0.305f : 0.125f, 0.475f + 0.207f * float(k / 2), -0.01f);
      const Color cloth = Lerp(White, Cream, k % 3 ? 0.2f : 0.7f);
      if (m.full) {
        // A box is placed by the middle of its foot, hence half the height of 0.188 is taken off.
        m.Box(middle - Vec3(0, 0.094f, 0), {0.165f, 0.188f, 0.02f}, cloth, 0.006f);
        continue;
      }
      // In plain pictures the gaps would be specks that come and go, so the squares touch.
      const Vec3 x(0.09f, 0, 0), y(0, 0.1035f, 0);
      Solid square;
      square.Quad(middle - x - y, middle - x + y, middle + x + y, middle + x - y);
      m.Add(square, cloth, true);
    }
  }
}

// Four sails before a round tower.
void Mill(MeshBuilder& m, Color roof, Color wall = Cream) {
  // The profile narrows from 0.78 at a height of 0.2 to 0.52 at 1.95. The rings, the leaning door
  // and the side windows below are all fitted to that slope and have to follow if it changes.
  m.Lathe(Vec3(0), {{0.82f, 0}, {0.78f, 0.2f}, {0.52f, 1.95f}, {0.5f, 2}},
          {wall * Color{0.96f, 0.93f, 0.92f}, wall});
  for (int i = 1; i < 12; i++) {  // none before the door
    auto stone = m.Tilted({0, 0, 0}, {0, float(i) * 30 + m.dice.Around(3), 0});
    m.Box({0, 0, -0.8f}, {0.4f, m.dice.Between(0.16f, 0.26f), 0.16f},
          m.Vary(m.dice.Chance(0.4f) ? DarkStone : Stone), 0.05f);
  }
  // The radius shrinks with the wall: 0.677 at 0.92 and 0.572 at 1.6, so half of each ring's
  // thickness shows.
  for (float y : {0.92f, 1.6f}) m.Ring({0, y, 0}, 0.82f - y * 0.155f, 0.045f, Wood);
  TiledCone(m, {0.68f, 1.95f}, {0.05f, 2.85f}, roof);
  m.Ball({0, 2.9f, 0}, Vec3(0.08f), Shiny(Gold));
  {
    // Eight degrees is close to the lean of the wall, 0.26 over 1.75. The window above shares this
    // frame and leans with the door.
    auto front = m.Tilted({0, 0, -0.82f}, {8, 0, 0});
    Door(m, {0.42f, 0.74f}, Teal);
    auto pane = m.At({0, 1.12f, 0.0f});
    Window(m, {0.26f, 0.3f});
  }
  {
    // In a block of its own after the leaning one has ended, so that the step stays level on the
    // ground.
    auto step = m.At({0, 0, -0.78f});
    Step(m, 0.6f);
  }
  for (float side : {-1.f, 1.f}) {
    // First the turn, then the move outwards: the window lands on the wall at 100 degrees to
    // either side. The other way round it would stay at the front and only face aside.
    auto turned = m.At(Vec3(0), side * 100);
    auto wall = m.Tilted({0, 1.04f, -0.66f}, {7.6f, 0, 0});
    Window(m, {0.26f, 0.32f});
  }
  // All that is drawn after this belongs to the part, so it has to be last. The arms reach 1.43
  // from the hub, which leaves their tips 0.52 above the ground.
  auto sails = m.Part("Sails", {0, 1.95f, -0.78f});
  Sails(m);
}

void FeedMill(MeshBuilder& m) {
  Mill(m, Coral);
  Adorn(m, "cow_feed", {0.72f, 0, -0.78f}, 0.46f, 20);
  Adorn(m, "chicken_feed", {1.08f, 0, -0.5f}, 0.4f, -15);
}

void Dairy(MeshBuilder& m) {
  const House house{{2.1f, 1.4f}, 2.20f, 1.15f, Lerp(DeepWater, Teal, 0.3f), White};
  auto place = m.At({-0.1f, 0, 0.35f});
  Shell(m, house, {{-0.45f, 0.46f}});
  {
    auto front = On(m, house, Side::Front);
    DressedWindow(m, {0.6f, 0.42f, 0}, Pane, Choose);
    auto door = m.At({-0.45f, 0, 0});
    Door(m, {0.46f, 0.78f}, Choose);
    Step(m, 0.7f);
  }
  // The frame of a wall ends with each pass, so every wall is reached from the middle of the
  // house.
  for (Side side : {Side::Left, Side::Back, Side::Right}) {
    auto wall = On(m, house, side);
    DressedWindow(m, {0, 0.42f, 0}, Pane, Choose);
  }
  // The bottle stands on a stage on the ridge.
  m.Box({0.35f, 1.78f, -0.05f}, {0.8f, 0.3f, 0.74f}, White, 0.04f);
  Adorn(m, "milk", {0.35f, 2.08f, -0.05f}, 1.15f, -35);
  // The house's frame still holds. Its front wall is at -0.7, so the churns stand before it, to
  // the right of the door.
  for (Vec3 p : {Vec3(0.2f, 0, -1.15f), Vec3(0.55f, 0, -1.3f), Vec3(0.9f, 0, -1.1f)}) {
    auto churn = m.At(p);
    m.Lathe(Vec3(0),
            {{0.13f, 0},
             {0.145f, 0.03f},
             {0.145f, 0.25f},
             {0.085f, 0.35f},
             {0.085f, 0.4f},
             {0.12f, 0.42f},
             {0.12f, 0.46f},
             {0.03f, 0.49f}},
            {Steel, Lerp(Steel, White, 0.4f), Surface::Glossy}, 12);
  }
}

void SugarMill(MeshBuilder& m) {
  const House house{{1.5f, 1.4f}, 2.10f, 1.13f, Teal};
  auto place = m.At({-0.6f, 0, 0.3f});
  Shell(m, house, {{0, 0.46f}});
  {
    auto front = On(m, house, Side::Front);
    Door(m, {0.46f, 0.78f}, Grain);
    Step(m, 0.7f);
  }
  // The right wall has no window, for the kettle stands on that side.
  for (Side side : {Side::Left, Side::Back}) {
    auto wall = On(m, house, side);
    DressedWindow(m, {0, 0.42f, 0}, Pane, Grain);
  }
  {  // the copper in which the juice boils
    auto kettle = m.At({1.42f, 0, 0.05f});
    for (int i = 0; i < 9; i++) {
      auto stone = m.At(Vec3(0), float(i) * 40 + 20);
      if (i == 8) continue;
      m.Box({0, 0, -0.46f}, {0.35f, 0.36f, 0.16f}, m.Vary(Brick, 1.4f), 0.04f);
    }
    m.Ball({0, 0.1f, -0.38f}, {0.14f, 0.16f, 0.1f}, {Gold, Surface::Glow});
    const Color copper = Lerp(Orange, Brick, 0.45f);
    // The belly starts at 0.3, below the top of the stones at 0.36, so no gap shows between the
    // copper and its hearth.
    m.Lathe(
        Vec3(0),
        Curve<Vec2>(
            {{0.4f, 0.3f}, {0.53f, 0.5f}, {0.5f, 0.86f}, {0.3f, 1.12f}, {0.14f, 1.22f}, {0.12f, 1.5f}}, 3),
        Shiny(copper));
    m.Ring({0, 0.8f, 0}, 0.515f, 0.035f, Grain);
    // The pipe starts at 1.45 inside the neck, which ends at 1.5. It comes down at 1.42 - 0.75 =
    // 0.67 from the middle of the house, whose half width is 0.75, and so ends within it.
    m.Tube(Curve<Vec4>({{0, 1.45f, 0, 0.1f},
                        {-0.05f, 1.72f, 0.02f, 0.1f},
                        {-0.35f, 1.78f, 0.05f, 0.09f},
                        {-0.75f, 1.5f, 0.08f, 0.08f}}),
           Shiny(copper), 10);
    // Set while the kettle's frame lives, as the smoke belongs over the kettle.
    m.Point("Smoke", {0, 1.7f, 0});
  }
  Adorn(m, "cane_sugar", {0.78f, 0, -0.92f}, 0.56f, 12);
  Adorn(m, "sugarcane", {1.5f, 0, -0.95f}, 0.85f, -10);
}

// A round booth below a striped tent.
void Booth(MeshBuilder& m, Color stripes, Color walls, std::string_view good, std::string_view giant,
           float size) {
  constexpr int Sides = 10;
  // The profile climbs the outside, crosses the rim and goes down the inside, which gives the wall
  // a thickness that can be seen over the counter.
  m.Lathe(Vec3(0), {{0.76f, 0}, {0.78f, 0.04f}, {0.74f, 0.42f}, {0.7f, 0.42f}, {0.66f, 0.05f}}, walls, Sides);
  m.Lathe({0, 0.4f, 0}, {{0.7f, 0}, {0.86f, 0.01f}, {0.86f, 0.07f}, {0.62f, 0.07f}, {0.62f, 0}}, LightWood,
          Sides);
  m.Lathe(Vec3(0), {{0.35f, 0}, {0.35f, 1.3f}}, DarkWood, 8);
  // Every second side gets a post: five of them, at 18, 90, 162, 234 and 306 degrees. The front is
  // at 270, midway between the last two, and stays open.
  for (int i = 0; i < Sides; i += 2) {
    const float a = 6.2832f * (float(i) + 0.5f) / Sides;
    m.Tube({{std::cos(a) * 0.73f, 0.4f, std::sin(a) * 0.73f, 0.035f},
            {std::cos(a) * 0.73f, 1.22f, std::sin(a) * 0.73f, 0.035f}},
           White, 6);
  }
  // Has to be even, or two stripes of one colour would meet where the circle closes.
  constexpr int Stripes = 16;
  // Must be in force before the panels are added, and be ended by EndBlanket after them.
  LaySnow(m, 1.04f, 2.3f);  // only on the tip, or there would be no stripes in winter
  for (int i = 0; i < Stripes; i++) {
    const float a = 6.2832f * float(i) / Stripes, b = 6.2832f * float(i + 1) / Stripes, mid = (a + b) / 2;
    auto at = [](float angle, float out, float y) {
      return Vec3(std::cos(angle) * out, y, std::sin(angle) * out);
    };
    Solid panel;
    std::vector<std::vector<Vec3>> rings;
    for (Vec2 p : {Vec2(1.02f, 1.04f), Vec2(1.04f, 1.2f), Vec2(0.62f, 1.5f), Vec2(0.12f, 1.92f)}) {
      // Only the lowest ring, at 1.04, has a hem: its two edges are lifted by 0.07 while the
      // middle stays down, so every stripe ends in a rounded flap.
      const float hem = p.y < 1.1f ? 0.07f : 0;
      // Six points make a closed section: three along the outside from a to b, then three back
      // along the inside. Every ring has to keep this number and order, since the loft joins equal
      // places.
      rings.push_back({at(a, p.x, p.y + hem), at(mid, p.x * 1.01f, p.y), at(b, p.x, p.y + hem),
                       at(b, p.x - 0.05f, p.y + hem - 0.03f), at(mid, p.x - 0.05f, p.y - 0.03f),
                       at(a, p.x - 0.05f, p.y + hem - 0.03f)});
    }
    panel.Loft(rings);
    m.Add(panel, i % 2 ? stripes : White);
  }
  // Ended here so that the goods and the giant below are no longer under the blanket made for the
  // tent.
  m.EndBlanket();
  // The goods stand on the counter: its top is at 0.4 + 0.07 = 0.47, and 0.74 lies midway between
  // its edges at 0.62 and 0.86.
  for (float turn : {-30.f, 0.f, 30.f, 60.f, 90.f, -60.f}) {
    auto place = m.At(Vec3(0), -turn);
    Adorn(m, good, {0, 0.47f, -0.74f}, 0.2f);
  }
  // Set at 1.82, a little below the tent's tip at 1.92, so the giant seems stuck on it and does
  // not float.
  Adorn(m, giant, {0, 1.82f, 0}, size, -30);
}

// Under a parasol, with two stools.
void Table(MeshBuilder& m) {
  m.Tube({{0, 0, 0, 0.04f}, {0, 1.05f, 0, 0.03f}}, White, 7);
  m.Lathe({0, 0.36f, 0}, {{0.28f, 0}, {0.3f, 0.02f}, {0.28f, 0.05f}}, LightWood);
  // Eight panels of 45 degrees, 0.7854 in radians. The last one ends at k = 8, a full circle, and
  // meets the first.
  for (int i = 0; i < 8; i++) {
    auto at = [&](int k, float out, float y) {
      return Vec3(std::cos(float(k) * 0.7854f) * out, y, std::sin(float(k) * 0.7854f) * out);
    };
    Solid panel;
    // Two rings of four corners, the hem and the tip, each with its upper edge first and its lower
    // edge back. The pole ends at 1.05, under the inside of the tip at 1.08.
    panel.Loft(std::vector<std::vector<Vec3>>{
        {at(i, 0.58f, 0.84f), at(i + 1, 0.58f, 0.84f), at(i + 1, 0.56f, 0.8f), at(i, 0.56f, 0.8f)},
        {at(i, 0.03f, 1.12f), at(i + 1, 0.03f, 1.12f), at(i + 1, 0.03f, 1.08f), at(i, 0.03f, 1.08f)}});
    m.Add(panel, i % 2 ? Coral : White);
  }
  for (float side : {-1.f, 1.f})
    m.Lathe({side * 0.42f, 0, 0.05f}, {{0.11f, 0}, {0.09f, 0.2f}, {0.13f, 0.22f}, {0.12f, 0.26f}}, Wood, 10);
}

void Kitchen(MeshBuilder& m) {
  const House house{{2.1f, 1.35f}, 2.25f, 1.15f, Teal, Peach};
  auto place = m.At({-0.25f, 0, 0.45f});
  Shell(m, house, {{-0.6f, 0.42f}});
  {
    auto front = On(m, house, Side::Front);
    auto shop = m.At({0.42f, 1.02f, 0});
    Counter(m, 1.1f, Gold, "pumpkin_pie");
  }
  {
    // The front is entered a second time, because the counter's frame has to end before the door
    // can be measured from the middle of the wall.
    auto front = On(m, house, Side::Front);
    auto door = m.At({-0.6f, 0, 0});
    Door(m, {0.42f, 0.78f}, BarnRed);
    Step(m, 0.6f);
  }
  for (Side side : {Side::Left, Side::Back, Side::Right}) {
    auto wall = On(m, house, side);
    DressedWindow(m, {0, 0.42f, 0}, Pane, Coral);
  }
  m.Box({-0.35f, 1.92f, -0.05f}, {0.75f, 0.25f, 0.7f}, White, 0.04f);
  // Stands on the stage, 1.92 + 0.25 = 2.17.
  Adorn(m, "hamburger", {-0.35f, 2.17f, -0.05f}, 1.15f, -35);
  {
    auto chimney = m.At({0.75f, 1.3f, 0.35f});
    Chimney(m, 0.28f, 0.95f);
  }
  // With the house's frame the table is at 0.7 and -0.9. The parasol, 0.58 wide to each side, then
  // reaches to -1.48, just within three cells, and clears the front wall at -0.225 by about 0.1.
  auto table = m.At({0.95f, 0, -1.35f});
  Table(m);
}

void Loom(MeshBuilder& m) {
  const House house{{2.0f, 1.4f}, 2.25f, 1.15f, Lerp(Teal, Lilac, 0.35f)};
  auto place = m.At({-0.2f, 0, 0.4f});
  Shell(m, house, {{-0.5f, 0.44f}});
  {
    auto front = On(m, house, Side::Front);
    DressedWindow(m, {0.55f, 0.42f, 0}, Pane, Blossom);
    auto door = m.At({-0.5f, 0, 0});
    Door(m, {0.44f, 0.78f}, Lerp(Blossom, Coral, 0.4f));
    Step(m, 0.66f);
  }
  for (Side side : {Side::Left, Side::Back, Side::Right}) {
    auto wall = On(m, house, side);
    DressedWindow(m, {0, 0.42f, 0}, Pane, Blossom);
  }
  Adorn(m, "woolen_yarn", {0.3f, 1.86f, -0.05f}, 1.25f, -30);
  // Each needle starts on the side opposite to its knob, so the two cross over the yarn at a
  // height of about 2.4.
  for (float side : {-1.f, 1.f})  // knitting needles
    m.Tube({{0.3f - side * 0.35f, 2.0f, -0.1f, 0.035f}, {0.3f + side * 0.5f, 3.05f, 0.1f, 0.035f}}, LightWood,
           7);
  for (float side : {-1.f, 1.f}) m.Ball({0.3f + side * 0.5f, 3.07f, 0.1f}, Vec3(0.08f), Shiny(Gold));
  // Cloth on its frame.
  auto frame = m.At({0.72f, 0, -1.12f}, 10);
  // The loom's frame stays in force to the end, and the bars and bands are measured from it.
  for (float x : {-0.4f, 0.4f}) m.Box({x, 0, 0}, {0.08f, 0.86f, 0.08f}, Wood);
  for (float y : {0.1f, 0.8f}) m.Beam({-0.46f, y, 0}, {0.46f, y, 0}, 0.07f, 0.07f, LightWood);
  // One colour for each of the six bands. They are 0.106 apart but 0.108 high, so no gap shows,
  // and they fill the frame from 0.14 to 0.78, between its bars at 0.1 and 0.8.
  const Color bands[] = {Coral, White, Choose, White, Gold, White};
  for (int i = 0; i < 6; i++)
    m.Box({0, 0.14f + float(i) * 0.106f, 0}, {0.66f, 0.108f, 0.035f}, bands[i], 0.005f);
}

void Tailor(MeshBuilder& m) {
  const House house{{1.9f, 1.4f}, 2.20f, 1.15f, Teal, Peach};
  auto place = m.At({-0.2f, 0, 0.42f});
  Shell(m, house, {{-0.42f, 0.42f}});
  {
    auto front = On(m, house, Side::Front);
    {
      // Awning and window each get a block, as both are placed from the middle of the wall.
      auto shop = m.At({0.45f, 0.98f, 0});
      Awning(m, 0.8f, 0.42f, Lilac);
    }
    {
      auto pane = m.At({0.45f, 0.28f, 0});
      Window(m, {0.66f, 0.56f});
      // Placed in the window's own frame and a little before it, so the clothes follow when the
      // window moves.
      Adorn(m, "cotton_clothes", {0, 0.04f, -0.06f}, 0.48f);
    }
    auto door = m.At({-0.42f, 0, 0});
    Door(m, {0.42f, 0.78f}, Plum);
    Step(m, 0.62f);
  }
  for (Side side : {Side::Left, Side::Back, Side::Right}) {
    auto wall = On(m, house, side);
    DressedWindow(m, {0, 0.42f, 0}, Pane, Plum);
  }
  {  // a giant reel of thread with its needle
    auto reel = m.Tilted({-0.25f, 1.9f, -0.05f}, {0, -35, 0});
    for (float y : {0.f, 0.66f})
      m.Lathe({0, y, 0}, {{0.34f, 0}, {0.38f, 0.03f}, {0.38f, 0.1f}, {0.3f, 0.14f}}, LightWood);
    // Rings 0.08 apart and 0.05 thick to each side overlap, so the thread looks wound without
    // gaps. They reach out to 0.3, past the core at 0.26.
    for (int i = 0; i < 7; i++) m.Ring({0, 0.16f + float(i) * 0.08f, 0}, 0.25f, 0.05f, m.Vary(Coral, 0.6f));
    m.Lathe({0, 0.1f, 0}, {{0.26f, 0}, {0.26f, 0.6f}}, Coral);
    // The fourth value is the radius, and it falls from 0.035 to 0.008 to give the needle its
    // point.
    m.Tube({{-0.35f, 0.9f, -0.4f, 0.035f}, {0.4f, 0.25f, -0.42f, 0.008f}}, Shiny(Steel), 7);
  }
  for (float x : {-0.75f, 0.75f}) m.Box({0.3f + x, 0, -1.35f}, {0.07f, 0.84f, 0.07f}, Wood);
  // The ends meet the posts at 0.3 - 0.75 and 0.3 + 0.75, and the middle sags to 0.74.
  m.Tube({{-0.45f, 0.8f, -1.35f, 0.012f}, {0.3f, 0.74f, -1.35f, 0.012f}, {1.05f, 0.8f, -1.35f, 0.012f}},
         White, 4);
  // Both pieces hang 0.3 from the middle of the line, where it has the same height of 0.764, so
  // one height serves both.
  for (float x : {0.f, 0.6f}) Adorn(m, x == 0 ? "sweater" : "pajamas", {x, 0.27f, -1.33f}, 0.5f);
}

// A jar as large as a house.
void JamWorkshop(MeshBuilder& m) {
  const Paint jam = Shiny(Coral);
  m.Lathe(Vec3(0), Curve<Vec2>({{0.8f, 0}, {0.95f, 0.14f}, {0.96f, 1.25f}, {0.8f, 1.55f}, {0.74f, 1.64f}}, 4),
          jam);
  // The label is a band round the whole jar. At 0.985 it lies just outside the glass, whose widest
  // point is 0.96.
  m.Lathe({0, 0.95f, 0}, {{0.95f, 0}, {0.985f, 0.01f}, {0.985f, 0.4f}, {0.95f, 0.41f}}, White);
  m.Lathe({0, 1.6f, 0}, {{0.86f, 0}, {0.98f, 0.05f}, {0.98f, 0.26f}, {0.9f, 0.36f}, {0.3f, 0.42f}}, Teal);
  // Eighteen steps of 20 degrees make the full circle. The notches stand on the lid's side at 0.98
  // and give it a grip.
  for (int i = 0; i < 18; i++) {
    auto notch = m.At(Vec3(0), float(i) * 20);
    m.Box({0, 1.66f, -0.975f}, {0.13f, 0.18f, 0.06f}, Lerp(Teal, White, 0.12f), 0.02f);
  }
  Adorn(m, "strawberry", {0, 1.98f, 0}, 0.75f, -30);
  {
    auto front = m.At({0, 0, -0.95f});
    Door(m, {0.44f, 0.78f}, Wood);
    Step(m, 0.64f);
    // At 1.0 it is on the label, which starts at 0.95, and the 0.03 brings it out to the label's
    // surface.
    Adorn(m, "strawberry", {0, 1.0f, -0.03f}, 0.36f);
  }
  for (float turn : {-90.f, 90.f, 180.f}) {
    // Turn first and move second, so each window is pushed out in the direction it faces. The
    // front is left out, since the door is there.
    auto side = m.At(Vec3(0), turn);
    auto wall = m.At({0, 0.36f, -0.95f});
    Window(m, {0.34f, 0.4f});
  }
  auto crate = m.At({1.0f, 0, -0.95f}, 20);
  Crate(m, {0.5f, 0.26f, 0.36f}, "strawberry");
}

// An orange with a straw in it.
void JuiceBar(MeshBuilder& m) {
  m.Lathe(Vec3(0),
          Curve<Vec2>({{0.75f, 0}, {1.02f, 0.45f}, {0.98f, 1.05f}, {0.6f, 1.55f}, {0.02f, 1.68f}}, 5),
          Shiny(Orange));
  // Steps of 2.4 radians, close to the golden angle, spread the pores evenly without rows. They
  // climb from 0.25 to 1.375, and above 1.05 they move inwards with the skin: the last is at about
  // 0.73.
  for (int i = 0; i < 26; i++) {
    const float a = float(i) * 2.4f, y = 0.25f + float(i) * 0.045f,
                out = y < 1.05f ? 1.0f : glm::mix(0.98f, 0.66f, (y - 1.05f) / 0.42f);
    m.Ball({std::cos(a) * out, y, std::sin(a) * out}, Vec3(0.035f), Orange * Color{0.9f, 0.84f, 0.8f});
  }
  for (float turn : {20.f, 150.f, 265.f}) {
    auto leaf = m.Tilted({0, 1.66f, 0}, {0, turn, 12});
    // The leaf's middle is as far out as it is long to each side, so its inner end stays at the
    // stem for every turn.
    m.Ball({0.34f, 0, 0}, {0.34f, 0.06f, 0.17f}, {Leaf, SunnyGrass});
  }
  m.Tube(Curve<Vec4>({{0.1f, 1.5f, 0.1f, 0.08f},
                      {0.18f, 2.2f, 0.1f, 0.08f},
                      {0.2f, 2.38f, 0.08f, 0.08f},
                      {0.55f, 2.55f, 0.0f, 0.08f}},
                     3),
         White, 10);
  // The bands are 0.086 thick against the straw's 0.08, enough to lie over it.
  for (float y : {1.8f, 2.05f, 2.28f})
    m.Tube({{0.1f + y * 0.04f, y, 0.1f, 0.086f}, {0.105f + y * 0.04f, y + 0.1f, 0.1f, 0.086f}}, Coral, 10);
  {
    auto shop = m.At({0, 1.02f, -0.86f});
    Counter(m, 1.15f, Leaf, "carrot_juice");
    // Measured from the counter, so it starts at 1.02 - 0.96 = 0.06 above the ground and fills the
    // space below, where the orange draws in towards its foot.
    m.Box({0, -0.96f, 0.1f}, {1.1f, 0.45f, 0.3f}, LightWood, 0.03f);
  }
  for (float turn : {90.f, 180.f, 270.f}) {
    auto side = m.At(Vec3(0), turn);
    auto wall = m.At({0, 0.4f, -0.99f});
    Window(m, {0.36f, 0.4f});
  }
  auto crate = m.At({-0.95f, 0, -0.95f}, -20);
  Crate(m, {0.46f, 0.26f, 0.36f}, "tomato");
}

// A house of gingerbread.
void CandyShop(MeshBuilder& m) {
  const House house{{1.9f, 1.4f}, 2.30f, 1.13f, Chocolate, Crust};
  auto place = m.At({0, 0, 0.3f});
  Shell(m, house, {{0, 0.44f}});
  {
    auto front = On(m, house, Side::Front);
    // The windows and the drops below are measured from this frame too. That works only because
    // the door is in the middle of the wall; moved aside, it would take them along.
    auto door = m.At({0, 0, 0});
    Door(m, {0.44f, 0.76f}, Lerp(Chocolate, Ink, 0.2f));
    Step(m, 0.64f);
    for (float x : {-0.62f, 0.62f}) {
      auto pane = m.At({x, 0.42f, 0});
      Window(m, {0.36f, 0.4f});
    }
    const Color drops[] = {Coral, Grain, Choose, Blossom, Leaf};
    // Counting from -4 to 4 puts the drops evenly about the middle, out to 0.94, where the house
    // has a half width of 0.95.
    for (int i = 0; i < 9; i++)
      m.Ball({(float(i) - 4) * 0.235f, 1.02f, -0.3f}, Vec3(0.085f), Shiny(drops[i % 5]));
  }
  for (Side side : {Side::Left, Side::Right}) {
    auto wall = On(m, house, side);
    auto pane = m.At({0, 0.42f, 0});
    Window(m, Pane);
    Adorn(m, "candy", {0, 0.86f, -0.08f}, 0.5f);
  }
  for (float x : {-0.75f, 0.75f}) Adorn(m, "lollipop", {x, 0, -0.98f}, 1.15f);
  Adorn(m, "candy", {0, 1.95f, 0}, 1.2f, 20);
}

// A cake of two floors.
void CakeShop(MeshBuilder& m) {
  const Color dough = Lerp(Crust, Cream, 0.45f);
  m.Lathe(Vec3(0), {{0.96f, 0}, {1, 0.06f}, {1, 0.92f}, {0.9f, 1}}, dough);
  m.Lathe({0, 0.92f, 0}, {{0.62f, 0}, {0.64f, 0.05f}, {0.64f, 0.66f}, {0.56f, 0.72f}},
          Lerp(Blossom, White, 0.15f));
  // Shared by both floors: a rounded rim, then drops that run down from it. Long and short ones
  // alternate, so drops should be even, or two alike would meet where the circle closes.
  auto icing = [&](float radius, float y, Color color, int drops) {
    m.Lathe({0, y, 0},
            {{radius, -0.05f}, {radius + 0.06f, 0}, {radius + 0.02f, 0.1f}, {radius * 0.7f, 0.13f}}, color);
    for (int i = 0; i < drops; i++) {
      const float a = 6.2832f * float(i) / float(drops), low = i % 2 ? 0.2f : 0.12f;
      // Radius and distance both shrink on the way down, so a drop thins out and clings to the
      // cake. The longest ends 0.25 below the rim.
      m.Tube({{std::cos(a) * (radius + 0.02f), y, std::sin(a) * (radius + 0.02f), 0.065f},
              {std::cos(a) * (radius + 0.015f), y - low, std::sin(a) * (radius + 0.015f), 0.06f},
              {std::cos(a) * radius, y - low - 0.05f, std::sin(a) * radius, 0.02f}},
             color, 7);
    }
  };
  icing(0.98f, 0.96f, White, 24);
  icing(0.62f, 1.6f, Lerp(Chocolate, Fawn, 0.2f), 16);
  // Eight berries 45 degrees apart, on the ledge between the upper floor at 0.64 and the lower
  // edge at 1. The start of 0.39 is about half a step, so none stands straight above the door.
  for (int i = 0; i < 8; i++) {
    const float a = float(i) * 0.7854f + 0.39f;
    Adorn(m, "strawberry", {std::cos(a) * 0.83f, 1.04f, std::sin(a) * 0.83f}, 0.24f);
  }
  m.Ball({0, 1.9f, 0}, Vec3(0.2f), Shiny(BarnRed));
  m.Tube({{0, 2.05f, 0, 0.022f}, {0.12f, 2.36f, 0, 0.022f}}, Leaf, 6);
  {
    auto front = m.At({0, 0, -0.98f});
    // The door is lower than elsewhere: the longest icing ends at 0.96 - 0.25 = 0.71, just over
    // its 0.66.
    Door(m, {0.44f, 0.66f}, Coral);
    Step(m, 0.64f);
  }
  for (float turn : {-55.f, 55.f, 125.f, -125.f}) {
    auto side = m.At(Vec3(0), turn);
    auto wall = m.At({0, 0.3f, -0.99f});
    Window(m, {0.32f, 0.34f});
  }
}

// A shed with open sides.
void Shed(MeshBuilder& m, Vec2 size, float ridge, Color roof) {
  // The eaves are 0.85 below the ridge and reach 0.2 past the posts. For a ridge of 2 and a depth
  // of 1.4 that is a height of 1.15 at 0.9 from the middle.
  const Slope slope = SweptSlope(ridge, ridge - 0.85f, size.y / 2 + 0.2f);
  TiledRoof(m, slope, size.x + 0.3f, roof);
  for (float x : {-1.f, 1.f}) {
    for (float z : {-1.f, 1.f}) {
      m.Box({x * size.x / 2, 0, z * size.y / 2}, {0.13f, ridge - 0.72f, 0.13f}, m.Vary(Wood));
      m.Box({x * size.x / 2, 0, z * size.y / 2}, {0.24f, 0.12f, 0.24f}, m.Vary(Stone), 0.04f);
    }
    m.Beam({x * size.x / 2, ridge - 0.75f, -size.y / 2}, {x * size.x / 2, ridge - 0.75f, size.y / 2}, 0.1f,
           0.1f, Wood);
    // Stands on the cross beam in the middle of each end and carries the ridge, ending 0.05 below
    // it.
    m.Box({x * size.x / 2, ridge - 0.75f, 0}, {0.1f, 0.7f, 0.1f}, Wood);
  }
}

void Sawmill(MeshBuilder& m) {
  auto place = m.At({-0.11f, 0, 0});
  {
    // In a block, so that the table, the log and the blade below are measured from the sawmill's
    // frame and not from the shed's.
    auto shed = m.At({-0.25f, 0, 0.3f});
    Shed(m, {1.9f, 1.4f}, 2, Teal);
  }
  m.Box({-0.25f, 0.3f, 0.2f}, {1.9f, 0.1f, 0.6f}, LightWood);
  for (float x : {-1.f, 0.5f}) m.Box({x, 0, 0.2f}, {0.1f, 0.32f, 0.5f}, DarkWood);
  // The log comes from the left and ends at -0.1; the sawn planks begin at 0.15. The blade at 0.02
  // stands between, so a change to one of the three concerns the others.
  m.Tube({{-1.1f, 0.5f, 0.2f, 0.12f}, {-0.1f, 0.5f, 0.2f, 0.12f}}, Wood, 10);
  for (float z : {-0.1f, 0.06f, 0.22f})
    m.Box({0.55f, 0.4f, 0.25f + z}, {0.8f, 0.06f, 0.13f}, m.Vary(LightWood));
  {
    auto pile = m.At({1.1f, 0, -0.35f}, 90, 1.15f);
    Build(m, "oak");
  }
  {
    auto planks = m.At({-0.6f, 0, -0.95f}, 5);
    // Three layers of three: i / 3 is the layer, and i % 3 - 1 runs from -1 to 1 across.
    for (int i = 0; i < 9; i++)
      m.Box({0, float(i / 3) * 0.09f, float(i % 3 - 1) * 0.19f}, {1.2f, 0.08f, 0.17f},
            m.Vary(LightWood, 1.4f), 0.015f);
  }
  // Everything after this goes into the part, so the blade has to stay last.
  auto blade = m.Part("Saw", {0.02f, 0.52f, 0.2f});
  std::vector<Vec2> teeth;
  for (int i = 0; i < 32; i++) {
    // Points near and far by turns give 16 teeth. The number of points must be even for the
    // outline to close on a whole tooth.
    const float a = 6.2832f * float(i) / 32, out = i % 2 ? 0.36f : 0.43f;
    teeth.push_back({std::cos(a) * out, std::sin(a) * out});
  }
  m.Plate(teeth, 0.03f, {Steel, Lerp(Steel, White, 0.4f), Surface::Glossy}, 0.008f);
  m.Tube({{0, 0, -0.06f, 0.08f}, {0, 0, 0.04f, 0.08f}}, Coral, 10);
}

void Smithy(MeshBuilder& m) {
  const House house{{1.9f, 1.4f}, 2.15f, 1.18f, Lerp(Teal, Ink, 0.25f), Lerp(Stone, White, 0.2f)};
  auto place = m.At({-0.25f, 0, 0.35f});
  Shell(m, house, {{-0.45f, 0.44f}});
  {
    auto front = On(m, house, Side::Front);
    {  // the forge's fire
      auto forge = m.At({0.42f, 0, 0});
      m.Ball({0, 0.36f, 0}, {0.3f, 0.38f, 0.06f}, {Orange, Gold, Surface::Glow});
      // Nine stones from -0.25 to 3.39 radians, a little more than a half circle, so the arch also
      // draws in below the fire's middle.
      for (int i = 0; i <= 8; i++) {
        const float a = -0.25f + float(i) * 0.455f;
        auto stone = m.Tilted({std::cos(a) * 0.36f, 0.36f + std::sin(a) * 0.42f, -0.03f},
                              {0, 0, glm::degrees(a) - 90});
        m.Box({0, -0.06f, 0}, {0.17f, 0.13f, 0.18f}, m.Vary(DarkStone), 0.04f);
      }
    }
    auto door = m.At({-0.45f, 0, 0});
    Door(m, {0.44f, 0.78f}, DarkWood);
    Step(m, 0.64f);
  }
  // No window on the right, where the chimney goes up against the wall: the house ends at 0.95 and
  // the chimney stands at 1.12.
  for (Side side : {Side::Left, Side::Back}) {
    auto wall = On(m, house, side);
    DressedWindow(m, {0, 0.42f, 0}, Pane, Wood);
  }
  {
    auto chimney = m.At({1.12f, 0, 0.15f});
    Chimney(m, 0.56f, 2.5f);
  }
  {
    auto anvil = m.At({0.35f, 0, -1.2f}, 20);
    m.Lathe(Vec3(0), {{0.2f, 0}, {0.18f, 0.26f}}, DarkWood, 10);
    m.Box({0, 0.26f, 0}, {0.2f, 0.1f, 0.16f}, Ink);
    m.Box({0, 0.35f, 0}, {0.46f, 0.11f, 0.19f}, Lerp(Ink, Steel, 0.4f), 0.03f);
    // The horn starts at 0.41 with a radius of 0.05, so its top is level with the anvil's at 0.46,
    // and then runs to a point.
    m.Tube({{0.22f, 0.41f, 0, 0.05f}, {0.38f, 0.43f, 0, 0.01f}}, Lerp(Ink, Steel, 0.4f), 7);
  }
  auto hammer = m.Tilted({-0.35f, 1.95f, -0.1f}, {0, -30, 8}, Vec3(1.15f));
  Build(m, "hammer");
}

void Kiln(MeshBuilder& m) {
  {
    // The frame enlarges the whole oven, its bricks and its points as well: a height of 1.6
    // becomes 2.8. The block ends it before the goods are set down.
    auto oven = m.At({-0.3f, 0, 0.25f}, 0, 1.75f);
    Oven(m, 1.6f);
  }
  {
    auto stack = m.At({0.9f, 0, -0.55f}, -10, 0.9f);
    Build(m, "bricks");
  }
  auto panes = m.At({0.95f, 0, 0.45f}, -20, 0.8f);
  Build(m, "glass");
}

// A barrel on its side, as large as a house.
void Winery(MeshBuilder& m) {
  auto place = m.At({0, 0, 0.15f});
  for (float z : {-0.6f, 0.6f}) m.Box({0, 0, z}, {1.7f, 0.42f, 0.24f}, Stone, 0.06f);
  constexpr int Staves = 18;
  // Each stave is drawn as the topmost one and then turned about the barrel's axis, which runs
  // along z at a height of 1.12.
  for (int i = 0; i < Staves; i++) {
    auto stave = m.Tilted({0, 1.12f, 0}, {0, 0, float(i) * 360 / Staves});
    std::vector<Vec3> line;
    for (int k = 0; k <= 6; k++) {
      // Runs from -1 to 1 over seven points. The square makes the belly: 0.98 from the axis in the
      // middle and 0.83 at both ends.
      const float t = float(k) / 3 - 1;
      line.push_back({0, 0.98f - 0.15f * t * t, t * 1.05f});
    }
    // Eighteen staves share a circle of 0.98, about 0.342 each, so a width of 0.35 lets them
    // overlap slightly and closes the barrel.
    m.Band(line, {0, 1, 0}, 0.35f, 0.09f, m.Vary(Wood, 1.2f));
  }
  for (float z : {-0.85f, -0.35f, 0.35f, 0.85f}) {
    auto hoop = m.Tilted({0, 1.12f, z}, {90, 0, 0});
    // Falls off with z almost as the staves do, so every hoop lies about 0.055 outside their line.
    // A new curve for the staves needs a new one here.
    m.Ring(Vec3(0), 1.035f - 0.14f * z * z, 0.045f, DarkStone);
  }
  for (float z : {-1.f, 1.f}) {
    // The sign of the turn points each lid outwards, the front one to -z and the back one to +z.
    auto lid = m.Tilted({0, 1.12f, z * 0.96f}, {z < 0 ? -90.f : 90.f, 0, 0});
    m.Lathe(Vec3(0), {{0.88f, -0.02f}, {0.86f, 0.03f}}, LightWood);
  }
  {
    // The door starts 0.2 above the ground, and the stone below it goes down by the same 0.2 to
    // serve as its step.
    auto front = m.At({0, 0.2f, -1.0f});
    Door(m, {0.46f, 0.8f}, Plum);
    m.Box({0, -0.2f, -0.2f}, {0.8f, 0.2f, 0.4f}, Stone, 0.05f);
    Adorn(m, "grape", {0, 1.0f, -0.08f}, 0.62f);
  }
  auto barrel = m.At({1.1f, 0, -0.95f});
  Barrel(m, 0.5f);
}

// Booth and Mill make two models each with other colours and goods; Mill's wall colour falls back
// to Cream for the feed mill. The booths take the smallest ground, 2 by 2, and the sugar mill with
// its kettle the widest, 4 by 3.
constexpr ModelEntry kWorkshopModels[] = {
    {"bakery", Bakery, {3, 2}},
    {"feed_mill", FeedMill, {3, 3}},
    // A landmark, and no workshop: its tower is blue from afar.
    {"windmill", [](MeshBuilder& m) { Mill(m, White, Lerp(DeepWater, White, 0.25f)); }, {3, 3}},
    {"dairy", Dairy, {3, 3}},
    {"sugar_mill", SugarMill, {4, 3}},
    {"snack_bar", [](MeshBuilder& m) { Booth(m, Coral, Cream, "french_fries", "popcorn", 0.95f); }, {2, 2}},
    {"ice_cream_parlor",
     [](MeshBuilder& m) {
       Booth(m, Blossom, Lerp(Blossom, White, 0.6f), "ice_cream", "strawberry_ice_cream", 1.15f);
     },
     {2, 2}},
    {"kitchen", Kitchen, {3, 3}},
    {"loom", Loom, {3, 3}},
    {"tailor", Tailor, {3, 3}},
    {"jam_workshop", JamWorkshop, {3, 3}},
    {"juice_bar", JuiceBar, {3, 3}},
    {"candy_shop", CandyShop, {3, 3}},
    {"cake_shop", CakeShop, {3, 3}},
    {"sawmill", Sawmill, {3, 3}},
    {"smithy", Smithy, {3, 3}},
    {"kiln", Kiln, {3, 3}},
    {"winery", Winery, {3, 3}},
};

}  // namespace

ModelList Workshops() { return kWorkshopModels; }

}  // namespace game
