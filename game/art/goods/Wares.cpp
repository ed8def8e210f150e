// What workshops make that nobody eats: materials, clothes and tools.
#include "game/art/Catalogue.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Models the wares of the workshops, from cloth and building materials to toys and tools, one
// function for each shape. What several of them share is pulled out: Garment cuts the clothes,
// Tool sets a leaning handle and then calls back for its head, and Metal paints the steel parts.
// Frames from At and Tilted last until their variable leaves its scope, so parts drawn after a
// helper has returned are placed without its tilt. The front is at -z, where details are set
// slightly proud of the surface that carries them. The table at the end ties the functions to
// their names for Wares.
void ClothBolt(MeshBuilder& m) {
  const Color cloth = Choose;
  auto roll = m.Tilted({0, 0.28f, 0.08f}, {0, 18, 0});
  m.Tube({{-0.42f, 0, 0, 0.24f}, {0.42f, 0, 0, 0.24f}}, cloth, 16);
  for (float side : {-1.f, 1.f}) {
    // Pale ends that stand 0.015 out of the roll, so that they do not flicker against its flat
    // sides.
    m.Tube({{side * 0.42f, 0, 0, 0.17f}, {side * 0.435f, 0, 0, 0.16f}}, Lerp(cloth, White, 0.35f), 12);
    m.Tube({{side * 0.42f, 0, 0, 0.06f}, {side * 0.54f, 0, 0, 0.06f}}, LightWood, 8);
  }
  // Begins just inside the roll, whose radius is 0.24, falls down its front and runs out 0.02
  // above the ground, as the frame sits at 0.28.
  const Vec3 hanging[] = {{0, 0.12f, -0.2f}, {0, -0.12f, -0.25f}, {0, -0.25f, -0.33f}, {0, -0.26f, -0.56f}};
  m.Band(hanging, {0, 0.7f, -0.7f}, 0.84f, 0.035f, Lerp(cloth, White, 0.15f));
}

void Yarn(MeshBuilder& m) {
  const Color wool = Blossom;
  // A darker core that fills the gaps between the windings.
  m.Ball({0, 0.38f, 0}, Vec3(0.335f), wool * Color{0.88f, 0.84f, 0.87f});
  // Three sets of parallel coils, each turned another way, make the crossing threads.
  for (int turn = 0; turn < 3; turn++) {
    auto winding = m.Tilted({0, 0.38f, 0}, {float(turn) * 62 + 12, float(turn) * 58, float(turn) * 35});
    for (int i = -3; i <= 3; i++) {
      const float y = float(i) * 0.062f;
      // Follows a ball of 0.36: the outermost coils, at 0.186 from the middle, get a radius of
      // 0.31. Each further set is 0.004 tighter, so that crossing coils do not coincide.
      m.Ring({0, y, 0}, std::sqrt(0.36f * 0.36f - y * y) - 0.004f * float(turn), 0.032f, m.Vary(wool, 0.5f));
    }
  }
  // The loose end; its height of 0.03 is hardly more than its own radius, so it lies on the
  // ground.
  m.Tube(Curve<Vec4>({{0.2f, 0.06f, -0.14f, 0.028f},
                      {0.36f, 0.03f, -0.24f, 0.028f},
                      {0.5f, 0.03f, -0.12f, 0.028f},
                      {0.58f, 0.03f, -0.24f, 0.028f}}),
         wool, 6);
}

// Spread out as if on a line, its front to the eye.
void Garment(MeshBuilder& m, Color cloth, Color trim, bool longSleeves) {
  // How high the sleeve ends and how far out. Long ones hang down to 0.3, short ones stop at 0.5
  // and nearer to the body.
  const float hand = longSleeves ? 0.3f : 0.5f, out = longSleeves ? 0.52f : 0.46f;
  // Once around from the lower left; the dip to 0.84 between two points at 0.9 is the neck.
  const Vec2 trunk[] = {{-0.25f, 0}, {0.25f, 0},    {0.26f, 0.55f},  {0.21f, 0.86f}, {0.1f, 0.9f},
                        {0, 0.84f},  {-0.1f, 0.9f}, {-0.21f, 0.86f}, {-0.26f, 0.55f}};
  auto leaning = m.Tilted({0, 0.02f, 0.07f}, {-6, 0, 0});
  m.Plate(trunk, 0.16f, {cloth * Color{0.92f, 0.9f, 0.93f}, cloth}, 0.05f);
  for (float side : {-1.f, 1.f}) {
    // Set at -0.08, the middle of the trunk's thickness of 0.16, and begun inside the trunk, so
    // that the shoulder has no seam.
    const Vec4 sleeve[] = {{side * 0.17f, 0.78f, -0.08f, 0.1f},
                           {side * 0.33f, 0.66f, -0.08f, 0.1f},
                           {side * out, hand, -0.08f, 0.085f}};
    m.Tube(sleeve, cloth, 10);
    // The cuff reaches over the end of the sleeve on both sides and is thicker than it, 0.096
    // against 0.085, or it would be hidden.
    m.Tube({{side * (out - 0.01f), hand + 0.03f, -0.08f, 0.096f},
            {side * (out + 0.012f), hand - 0.035f, -0.08f, 0.093f}},
           trim, 10);
  }
  m.Box({0, -0.01f, -0.08f}, {0.53f, 0.08f, 0.19f}, trim, 0.03f);
  // Bulges forward in the middle, so that the collar lies over the front edge of the neck.
  const Vec3 collar[] = {{-0.12f, 0.9f, -0.1f},
                         {-0.06f, 0.84f, -0.16f},
                         {0, 0.81f, -0.175f},
                         {0.06f, 0.84f, -0.16f},
                         {0.12f, 0.9f, -0.1f}};
  m.Band(collar, {0, 0.5f, -0.8f}, 0.06f, 0.05f, trim);
}

void Pajamas(MeshBuilder& m) {
  const Color cloth = Lerp(Glass, White, 0.25f);
  Garment(m, cloth, DeepWater, true);
  for (float x : {-0.15f, 0.15f}) m.Box({x, 0.08f, -0.155f}, {0.035f, 0.66f, 0.02f}, DeepWater, 0.008f);
  for (float y : {0.2f, 0.42f, 0.64f}) m.Ball({0, y, -0.165f}, {0.035f, 0.035f, 0.02f}, Grain);
}

void Sweater(MeshBuilder& m) {
  Garment(m, Coral, White, true);
  for (int i = -2; i <= 2; i++) {  // a knitted zigzag
    // Each zigzag is 0.09 wide, the same as the step, so its right foot meets the left foot of the
    // next. All five span -0.225 to 0.225 and stay on the trunk.
    const float x = float(i) * 0.09f;
    m.Beam({x - 0.045f, 0.4f, -0.16f}, {x, 0.47f, -0.16f}, 0.03f, 0.03f, White, {0, 0, -1});
    m.Beam({x, 0.47f, -0.16f}, {x + 0.045f, 0.4f, -0.16f}, 0.03f, 0.03f, White, {0, 0, -1});
  }
}

void Shirt(MeshBuilder& m) {
  Garment(m, White, Teal, false);
  // Shrinks what follows to a third and presses it almost flat, so that a whole model serves as a
  // print on the chest.
  auto sign = m.Tilted({0, 0.3f, -0.17f}, Vec3(0), {0.34f, 0.34f, 0.08f});
  // Draws another model by its name into the current frame. "cotton" is not in the table below, so
  // this shirt depends on an entry elsewhere in the catalogue.
  Build(m, "cotton");
}

// Spread out as if on a line, thick and soft, in squares that are sewn together.
void Quilt(MeshBuilder& m) {
  const Color down = Lerp(Glass, White, 0.25f);
  auto leaning = m.Tilted({0, 0.02f, 0.07f}, {-6, 0, 0});
  // The dark backing, which shows as seams between the squares and as a border around them.
  m.Box(Vec3(0), {0.92f, 0.92f, 0.1f}, DeepWater, 0.045f);
  for (int i = 0; i < 16; i++) {
    // Four rows of four from the bottom up; the sum of row and column makes the chequers. Number 4
    // starts the second row in white, above a tinted square.
    const int column = i % 4, row = i / 4;
    // A step of 0.21 for squares of 0.2 leaves a seam of 0.01.
    const Vec3 corner{float(column) * 0.21f - 0.315f, float(row) * 0.21f + 0.04f, -0.07f};
    m.Box(corner, {0.2f, 0.2f, 0.11f}, (column + row) % 2 ? White : down, 0.05f);
  }
}

void Teddy(MeshBuilder& m) {
  const Color fur = Lerp(LightWood, Crust, 0.3f), light = Lerp(fur, Cream, 0.65f);
  m.Ball({0, 0.28f, 0}, {0.23f, 0.25f, 0.2f}, fur);
  // Smaller than the body but moved forward: it reaches -0.22 where the fur ends at -0.2, so only
  // a patch on the belly shows. Muzzle, inner ears and soles work alike.
  m.Ball({0, 0.27f, -0.09f}, {0.15f, 0.17f, 0.13f}, light);
  m.Ball({0, 0.65f, -0.02f}, {0.24f, 0.22f, 0.2f}, fur);
  m.Ball({0, 0.6f, -0.18f}, {0.1f, 0.08f, 0.07f}, light);
  // Must reach beyond the muzzle, which ends at -0.25.
  m.Ball({0, 0.64f, -0.245f}, {0.035f, 0.027f, 0.02f}, Ink);
  for (float x : {-1.f, 1.f}) {
    m.Ball({x * 0.19f, 0.84f, 0}, {0.09f, 0.09f, 0.06f}, fur);
    m.Ball({x * 0.19f, 0.84f, -0.04f}, {0.05f, 0.05f, 0.03f}, light);
    m.Ball({x * 0.1f, 0.7f, -0.2f}, Vec3(0.026f), Shiny(Ink));
    // The arm comes forward a little and the ball on its end rounds it off as a paw.
    m.Tube({{x * 0.18f, 0.44f, -0.02f, 0.08f}, {x * 0.32f, 0.28f, -0.1f, 0.085f}}, fur, 10);
    m.Ball({x * 0.32f, 0.26f, -0.11f}, Vec3(0.085f), fur);
    // Legs lie along the ground towards the eye, so that the bear sits and shows its soles.
    m.Tube({{x * 0.12f, 0.1f, -0.05f, 0.1f}, {x * 0.2f, 0.1f, -0.27f, 0.095f}}, fur, 10);
    m.Ball({x * 0.2f, 0.1f, -0.3f}, {0.09f, 0.1f, 0.05f}, light);
    m.Ball({x * 0.07f, 0.44f, -0.2f}, {0.07f, 0.05f, 0.03f}, Coral);
  }
}

void GlassPane(MeshBuilder& m) {
  auto pane = m.Tilted({0, 0, 0.05f}, {-9, 0, 0});
  for (int i = 0; i < 2; i++) {
    // The second sheet stands to the right and 0.14 behind the first, so that its edge is seen.
    auto sheet = m.At({float(i) * 0.12f - 0.06f, 0, float(i) * 0.14f});
    m.Box(Vec3(0), {0.72f, 0.84f, 0.06f},
          {Lerp(Glass, Water, 0.2f), Lerp(Glass, White, 0.35f), Surface::Glossy}, 0.02f);
    // Streaks of light belong to the front sheet only; on the one behind they would be mostly
    // covered.
    if (i) continue;
    // The sheet's face is at -0.03 and the streak is centred at -0.035, so it is rooted in the
    // glass and stands out by about 0.01.
    m.Beam({-0.22f, 0.42f, -0.035f}, {0.06f, 0.72f, -0.035f}, 0.07f, 0.012f, White, {0, 0, -1}, 0.004f);
    m.Beam({-0.06f, 0.36f, -0.035f}, {0.16f, 0.6f, -0.035f}, 0.035f, 0.012f, White, {0, 0, -1}, 0.004f);
  }
}

void Bricks(MeshBuilder& m) {
  // Four below, two on them and one on top. Layers rise by 0.22 for bricks of 0.2, which leaves a
  // thin joint.
  const Vec3 places[] = {{-0.24f, 0, 0.14f},   {0.26f, 0, 0.14f},  {-0.2f, 0, -0.17f},    {0.3f, 0, -0.17f},
                         {0.02f, 0.22f, 0.1f}, {0, 0.22f, -0.19f}, {0.03f, 0.44f, -0.03f}};
  for (Vec3 p : places) {
    // A small random turn about its own middle keeps the pile from looking ruled.
    auto brick = m.At(p, m.dice.Around(6));
    m.Box(Vec3(0), {0.46f, 0.2f, 0.27f}, m.Vary(Lerp(Brick, Coral, 0.35f), 1.3f), 0.03f);
  }
}

void Ingots(MeshBuilder& m) {
  // Two bars side by side and a third across the gap, lifted to 0.24 because a bar is 0.23 high.
  for (Vec3 p : {Vec3(-0.22f, 0, 0.02f), Vec3(0.22f, 0, 0.02f), Vec3(0, 0.24f, 0)}) {
    auto bar = m.At(p, 10);
    Solid shape;
    // A rectangle at a height, given by its half sizes. The corners come in the same order each
    // time, so that the loft joins each to the one above it and does not twist.
    auto ring = [](float y, float w, float l) {
      return std::vector<Vec3>{{-w, y, -l}, {w, y, -l}, {w, y, l}, {-w, y, l}};
    };
    // The last ring draws in quickly over 0.03, which bevels the upper edge.
    shape.Loft(std::vector{ring(0, 0.2f, 0.38f), ring(0.2f, 0.14f, 0.32f), ring(0.23f, 0.11f, 0.29f)});
    m.Add(shape, {Steel * Color{0.85f, 0.85f, 0.9f}, Lerp(Steel, White, 0.3f), Surface::Glossy});
  }
}

void Paper(MeshBuilder& m) {
  auto turned = m.At(Vec3(0), 14);
  for (int i = 0; i < 5; i++) {
    // Each sheet slips and turns a little by chance, so that the edges of the stack show.
    auto sheet = m.At({m.dice.Around(0.03f), float(i) * 0.055f, m.dice.Around(0.03f)}, m.dice.Around(5));
    m.Box(Vec3(0), {0.66f, 0.05f, 0.84f}, i % 2 ? Lerp(White, Cream, 0.5f) : White, 0.012f);
  }
  // Rests on the stack: the top sheet ends at 0.27, and the roll's lower side is at 0.36 - 0.085 =
  // 0.275.
  m.Tube({{-0.3f, 0.36f, -0.28f, 0.085f}, {0.3f, 0.36f, 0.2f, 0.085f}}, White, 12);
  // A ribbon on the same axis as the roll, around its middle at x = 0 and z = -0.04, and 0.009
  // thicker so that it shows. If the roll moves, these points have to follow.
  m.Tube({{-0.03f, 0.36f, -0.064f, 0.094f}, {0.03f, 0.36f, -0.016f, 0.094f}}, Coral, 12);
}

void Napkins(MeshBuilder& m) {
  m.Box(Vec3(0), {0.84f, 0.36f, 0.52f}, Lerp(Glass, White, 0.2f), 0.06f);
  // A dark flat oval on the lid stands for the opening.
  m.Ball({0, 0.36f, 0}, {0.27f, 0.015f, 0.1f}, DeepWater);
  for (float side : {-1.f, 1.f}) {
    // Starts 0.04 below the lid, so that the lower edge of the tissue is hidden in the box. The
    // two lean apart.
    auto sheet = m.Tilted({side * 0.03f, 0.32f, side * 0.02f}, {0, side * 12, side * 14});
    const Vec2 tissue[] = {{-0.2f, 0},     {0.2f, 0},       {0.28f, 0.3f},
                           {0.05f, 0.42f}, {-0.13f, 0.34f}, {-0.27f, 0.36f}};
    m.Plate(tissue, 0.03f, White, 0.012f);
  }
  m.Ball({0, 0.17f, -0.26f}, {0.11f, 0.11f, 0.02f}, Blossom);
}

// A handle that leans across the picture, and what it carries at its upper end.
template <class Head>
void Tool(MeshBuilder& m, Color color, float length, Head head) {
  // The foot stands right of the middle and the top leans to the left: a handle 0.88 long ends
  // near x = -0.21 and y = 0.77.
  auto lean = m.Tilted({0.27f, 0.03f, 0}, {0, 0, 33});
  m.Tube(Curve<Vec4>({{0, 0, 0, 0.05f}, {0, 0.1f, 0, 0.06f}, {0, 0.3f, 0, 0.046f}, {0, length, 0, 0.05f}}, 3),
         {color * Color{0.9f, 0.86f, 0.85f}, color});
  // Has to live until head returns. Everything that a tool draws in there is measured from the
  // upper end of the handle and leans with it.
  auto end = m.At({0, length, 0});
  head();
}

// One paint for the steel of all tools, so that a change here reaches them all.
constexpr Paint Metal{Steel * Color{0.86f, 0.86f, 0.92f}, Lerp(Steel, White, 0.35f), Surface::Glossy};

void Hammer(MeshBuilder& m) {
  Tool(m, LightWood, 0.82f, [&] {
    m.Box({0, -0.1f, 0}, {0.34f, 0.18f, 0.18f}, Metal, 0.04f);
    // Two points only 0.01 apart, with radii of 0.08 and 0.12, make the sharp shoulder behind the
    // striking face.
    m.Tube({{0.16f, -0.01f, 0, 0.08f},
            {0.24f, -0.01f, 0, 0.08f},
            {0.25f, -0.01f, 0, 0.12f},
            {0.33f, -0.01f, 0, 0.11f}},
           Metal, 12);
    // Two prongs that drift apart as they thin out, from 0.03 off the middle to 0.06, which leaves
    // the slot of the claw.
    for (float z : {-0.05f, 0.05f})
      m.Tube(
          {{-0.14f, 0.01f, z * 0.6f, 0.06f}, {-0.28f, -0.02f, z, 0.04f}, {-0.38f, -0.11f, z * 1.2f, 0.012f}},
          Metal, 7);
  });
}

void Wrench(MeshBuilder& m) {
  auto lean = m.Tilted({0.24f, 0.06f, 0.05f}, {0, 0, 33});
  m.Box({0, 0.08f, -0.05f}, {0.14f, 0.7f, 0.1f}, Metal, 0.03f);
  // The dip to 0.13 between the two horns at 0.33 is the open mouth.
  const Vec2 jaw[] = {{-0.07f, -0.1f}, {0.07f, -0.1f},  {0.2f, 0.06f},   {0.21f, 0.3f},  {0.11f, 0.33f},
                      {0.08f, 0.13f},  {-0.08f, 0.13f}, {-0.11f, 0.33f}, {-0.21f, 0.3f}, {-0.2f, 0.06f}};
  auto head = m.At({0, 0.78f, 0});
  m.Plate(jaw, 0.13f, Metal, 0.03f);
  // Adds to the head's frame, which is still in force: 0.78 - 0.76 puts the ring at 0.02, the
  // lower end of the shaft. The quarter turn makes its hole face the front.
  auto foot = m.Tilted({0, -0.76f, -0.05f}, {-90, 0, 0});
  m.Ring(Vec3(0), 0.1f, 0.055f, Metal);
}

void Screwdriver(MeshBuilder& m) {
  auto lean = m.Tilted({0.26f, 0.03f, 0}, {0, 0, 33});
  m.Lathe(Vec3(0), Curve<Vec2>({{0.08f, 0}, {0.13f, 0.06f}, {0.12f, 0.3f}, {0.08f, 0.4f}, {0.1f, 0.46f}}, 3),
          Shiny(Coral), 8);
  // A band just wider than the grip at this height, so that it lies around it.
  m.Lathe({0, 0.1f, 0}, {{0.125f, 0}, {0.137f, 0.01f}, {0.135f, 0.07f}, {0.125f, 0.08f}}, Grain);
  // Begins 0.02 inside the grip, whose top is at 0.46.
  m.Tube({{0, 0.44f, 0, 0.045f}, {0, 0.94f, 0, 0.045f}}, Metal, 10);
  // Wide but as thin as the shaft's radius, for the flat tip of the blade.
  m.Box({0, 0.92f, 0}, {0.13f, 0.13f, 0.045f}, Metal, 0.02f);
}

void Shovel(MeshBuilder& m) {
  Tool(m, LightWood, 0.62f, [&] {
    const Vec2 blade[] = {{-0.17f, 0}, {0.17f, 0},      {0.19f, 0.2f}, {0.12f, 0.39f},
                          {0, 0.47f},  {-0.12f, 0.39f}, {-0.19f, 0.2f}};
    auto front = m.At({0, -0.03f, -0.02f});
    m.Plate(blade, 0.06f, Metal, 0.025f);
    // The socket grips the end of the handle from 0.12 below it and thins out as a ridge on the
    // blade.
    m.Tube({{0, -0.12f, 0, 0.07f}, {0, 0.06f, -0.03f, 0.055f}, {0, 0.26f, -0.05f, 0.01f}}, Metal, 9);
  });
  // Tool has returned and its lean is over, so this crossbar is given in upright coordinates,
  // sloped by hand and centred near the foot of the handle at x = 0.27.
  m.Tube({{0.14f, 0, 0, 0.05f}, {0.4f, 0.12f, 0, 0.05f}}, Coral, 10);
}

void Pickaxe(MeshBuilder& m) {
  Tool(m, LightWood, 0.86f, [&] {
    // Thick in the middle where the handle enters, with both ends drooping to a point.
    m.Tube(Curve<Vec4>({{-0.46f, -0.17f, 0, 0.01f},
                        {-0.22f, -0.02f, 0, 0.065f},
                        {0, 0.01f, 0, 0.085f},
                        {0.22f, -0.02f, 0, 0.065f},
                        {0.46f, -0.17f, 0, 0.01f}},
                       3),
           Metal, 8);
    m.Box({0, -0.1f, 0}, {0.14f, 0.2f, 0.2f}, Coral, 0.03f);
  });
}

void Axe(MeshBuilder& m) {
  Tool(m, LightWood, 0.88f, [&] {
    const Vec2 blade[] = {{0.08f, 0.06f},   {-0.1f, 0.09f},  {-0.34f, 0.2f}, {-0.4f, 0},
                          {-0.36f, -0.24f}, {-0.1f, -0.12f}, {0.08f, -0.1f}};
    // Half of the blade's thickness, which centres it on the handle.
    auto front = m.At({0, -0.05f, 0.06f});
    m.Plate(blade, 0.12f, Metal, 0.045f);
    m.Box({0.04f, -0.12f, -0.06f}, {0.16f, 0.22f, 0.15f}, Coral, 0.03f);
  });
}

void Nails(MeshBuilder& m) {
  for (float x : {-0.2f, 0.02f, 0.24f}) {
    // Leans the nails by 36, 23 and 10 degrees, so that they spread towards their heads, and sets
    // each at another depth.
    auto nail = m.Tilted({x + 0.08f, 0, x * 0.3f}, {0, 0, 24 - x * 60});
    m.Lathe(Vec3(0), {{0.005f, 0}, {0.045f, 0.12f}, {0.045f, 0.76f}}, Metal, 10);
    m.Lathe({0, 0.75f, 0}, {{0.1f, 0}, {0.13f, 0.02f}, {0.12f, 0.07f}, {0.05f, 0.08f}}, Metal, 12);
  }
}

void Saw(MeshBuilder& m) {
  auto lean = m.Tilted({0, 0.36f, 0}, {0, 0, 24});
  // Starts with the tall rear edge. The outline then runs forward along the teeth, up the nose and
  // back over the straight top, so the order of the points matters.
  std::vector<Vec2> blade{{-0.12f, 0.16f}, {-0.12f, -0.16f}};
  for (int i = 0; i < 9; i++) {
    // A notch and then the tip of a tooth, 0.05 deeper. The whole row climbs by 0.008 a tooth,
    // which narrows the blade from 0.32 at the grip to 0.11 at the nose.
    blade.push_back({-0.08f + 0.07f * float(i), -0.13f + 0.008f * float(i)});
    blade.push_back({-0.045f + 0.07f * float(i), -0.18f + 0.008f * float(i)});
  }
  blade.push_back({0.6f, -0.05f});
  blade.push_back({0.6f, 0.06f});
  m.Plate(blade, 0.035f, Metal, 0.01f);
  m.Tube(Curve<Vec4>({{-0.13f, 0.15f, -0.02f, 0.055f},
                      {-0.36f, 0.15f, -0.02f, 0.055f},
                      {-0.44f, -0.03f, -0.02f, 0.06f},
                      {-0.33f, -0.17f, -0.02f, 0.055f},
                      {-0.13f, -0.13f, -0.02f, 0.055f}}),
         Coral, 9);
}

void Brush(MeshBuilder& m) {
  Tool(m, Coral, 0.52f, [&] {
    m.Box({0, 0, 0}, {0.32f, 0.16f, 0.13f}, Metal, 0.03f);
    m.Box({0, 0.15f, 0}, {0.3f, 0.24f, 0.12f}, {Lerp(LightWood, Cream, 0.4f), LightWood}, 0.04f);
    // Wet paint over the ends of the bristles, a little thicker than they are from front to back,
    // so that it covers them.
    m.Box({0, 0.28f, 0}, {0.29f, 0.13f, 0.13f}, Shiny(Choose), 0.05f);
  });
}

void Sickle(MeshBuilder& m) {
  Tool(m, LightWood, 0.4f, [&] {
    std::vector<Vec2> blade;
    // The outer edge: eleven points on an arc of 3 radians, from -0.5 to 2.5.
    for (int i = 0; i <= 10; i++) {
      const float a = -0.5f + float(i) * 0.3f;
      blade.push_back({0.38f * std::cos(a) - 0.33f, 0.38f * std::sin(a) + 0.16f});
    }
    // The inner edge, run backwards. Its sine makes the blade 0.03 wide at the handle and 0.15 in
    // the middle; it stops before the tip, where the outer point alone remains.
    for (int i = 9; i >= 0; i--) {
      const float a = -0.5f + float(i) * 0.3f, r = 0.38f - 0.12f * std::sin(float(i) / 10 * 3.1416f) - 0.03f;
      blade.push_back({r * std::cos(a) - 0.33f, r * std::sin(a) + 0.16f});
    }
    auto front = m.At({0, 0, 0.03f});
    std::vector<std::vector<Vec3>> rings;  // the outline bends too far for a plate
    for (int i = 0; i <= 10; i++) {
      // The list holds 0 to 10 outside and 11 to 20 inside in reverse, so the partner of point i
      // is 20 - i. For the last one that is point 10 itself, and the blade closes in a tip.
      // Changing either count breaks this pairing.
      const Vec2 out = blade[i], in = i == 0 ? blade[20 - 0] : i == 10 ? blade[10] : blade[20 - i];
      // A cross-section of four corners, 0.04 thick on the outside and 0.02 inside, where the
      // cutting edge is.
      rings.push_back({Vec3(out, -0.03f), Vec3(out, 0.01f), Vec3(in, 0), Vec3(in, -0.02f)});
    }
    Solid steel;
    steel.Loft(rings);
    m.Add(steel, Metal);
  });
}

void WateringCan(MeshBuilder& m) {
  const Paint tin = Shiny(Choose);
  m.Lathe(Vec3(0), {{0.25f, 0}, {0.28f, 0.04f}, {0.24f, 0.42f}, {0.2f, 0.46f}}, tin);
  // The radius shrinks with the height about as the wall does: 0.279 at the lower hoop and 0.247
  // at the upper.
  for (float y : {0.06f, 0.38f}) m.Ring({0, y, 0}, 0.285f - y * 0.1f, 0.022f, Gold);
  m.Tube(Curve<Vec4>({{-0.2f, 0.12f, 0, 0.07f}, {-0.38f, 0.3f, 0, 0.05f}, {-0.5f, 0.52f, 0, 0.045f}}, 3), tin,
         9);
  {
    // Sits on the end of the spout and tips with it. The block ends the tilt before the handle is
    // drawn.
    auto rose = m.Tilted({-0.49f, 0.5f, 0}, {0, 0, 42});
    m.Lathe(Vec3(0), {{0.05f, 0}, {0.13f, 0.1f}, {0.12f, 0.13f}, {0, 0.15f}}, Gold);
  }
  m.Tube(Curve<Vec4>({{-0.16f, 0.44f, 0, 0.035f},
                      {0.05f, 0.68f, 0, 0.035f},
                      {0.36f, 0.6f, 0, 0.035f},
                      {0.4f, 0.3f, 0, 0.035f},
                      {0.25f, 0.14f, 0, 0.035f}}),
         Gold, 8);
}

void Balloon(MeshBuilder& m) {
  const Vec3 places[] = {{-0.2f, 0.68f, 0.04f}, {0.2f, 0.74f, 0.02f}, {0.02f, 0.55f, -0.14f}};
  const Color colors[] = {Coral, Choose, Grain};
  for (int i = 0; i < 3; i++) {
    m.Ball(places[i], {0.2f, 0.235f, 0.2f}, Shiny(colors[i]));
    // A knot whose narrow top, at 0.22 below the middle, ends inside the balloon, which reaches
    // down to 0.235.
    m.Lathe(places[i] - Vec3(0, 0.28f, 0), {{0.045f, 0}, {0.02f, 0.06f}}, colors[i], 8);
    // Strings are drawn in to 0.3 of their sideways distance before they all meet at the origin,
    // where a hand would hold them.
    m.Tube(
        {Vec4(places[i] - Vec3(0, 0.26f, 0), 0.01f), {places[i].x * 0.3f, 0.16f, 0, 0.01f}, {0, 0, 0, 0.01f}},
        Ink, 5);
  }
}

void Hourglass(MeshBuilder& m) {
  for (float y : {0.f, 0.88f})
    m.Lathe({0, y, 0}, {{0.3f, 0}, {0.33f, 0.03f}, {0.33f, 0.09f}, {0.28f, 0.12f}}, Wood);
  m.Lathe(Vec3(0), Curve<Vec2>({{0.2f, 0.12f}, {0.24f, 0.3f}, {0.06f, 0.5f}, {0.24f, 0.7f}, {0.2f, 0.88f}}),
          Shiny(Lerp(Glass, White, 0.45f)));
  // Sand is drawn slightly wider than the glass, 0.215 against 0.2 at the bottom, so that it shows
  // on the outside of a wall that would hide it.
  m.Lathe(Vec3(0), Curve<Vec2>({{0.215f, 0.12f}, {0.25f, 0.26f}, {0.15f, 0.39f}}, 3), Grain);
  m.Lathe(Vec3(0), Curve<Vec2>({{0.075f, 0.52f}, {0.22f, 0.65f}, {0.25f, 0.7f}}, 3), Grain);
  for (int i = 0; i < 3; i++) {
    // Three posts, a third of a turn apart. They begin and end inside the two plates, so that no
    // gap can show.
    const float a = float(i) * 2.094f + 0.5f;
    m.Tube({{std::cos(a) * 0.28f, 0.1f, std::sin(a) * 0.28f, 0.03f},
            {std::cos(a) * 0.28f, 0.9f, std::sin(a) * 0.28f, 0.03f}},
           LightWood, 8);
  }
}

void RobotArm(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.26f, 0}, {0.3f, 0.05f}, {0.22f, 0.16f}}, Choose);
  m.Tube({{0, 0.12f, 0, 0.09f}, {0.16f, 0.46f, 0, 0.08f}}, Grain, 10);
  // Joints are wider than the tubes that meet there and hide their open ends.
  m.Ball({0.17f, 0.5f, 0}, Vec3(0.13f), Metal);
  m.Tube({{0.16f, 0.5f, 0, 0.08f}, {-0.2f, 0.78f, 0, 0.07f}}, Grain, 10);
  m.Ball({-0.22f, 0.8f, 0}, Vec3(0.1f), Metal);
  // Two fingers that bow apart and close again towards their tips, like a gripper.
  for (float side : {-1.f, 1.f})
    m.Tube(Curve<Vec4>({{-0.24f, 0.76f, side * 0.05f, 0.04f},
                        {-0.34f + side * 0.1f, 0.66f, side * 0.04f, 0.045f},
                        {-0.3f + side * 0.07f, 0.48f, 0, 0.02f}},
                       3),
           Metal, 7);
}

void Megaphone(MeshBuilder& m) {
  auto lean = m.Tilted({0.2f, 0.36f, 0.05f}, {0, 20, 68});
  m.Lathe(Vec3(0), Curve<Vec2>({{0.1f, 0}, {0.13f, 0.3f}, {0.33f, 0.62f}}, 4), Shiny(Coral));
  // The profile turns back inside after the rim, down to a radius of 0.1, so the mouth looks
  // hollow and not cut off.
  m.Lathe({0, 0.59f, 0}, {{0.3f, 0}, {0.36f, 0.02f}, {0.35f, 0.08f}, {0.28f, 0.08f}, {0.1f, 0}}, White);
  m.Lathe({0, -0.08f, 0}, {{0.1f, 0}, {0.14f, 0.02f}, {0.13f, 0.12f}}, White);
  m.Tube(Curve<Vec4>({{-0.1f, 0.06f, 0, 0.04f},
                      {-0.3f, 0.1f, 0, 0.045f},
                      {-0.3f, 0.3f, 0, 0.04f},
                      {-0.13f, 0.34f, 0, 0.04f}}),
         Ink, 8);
}

// Two names share Balloon, so a change to it shows under both. The strings are the keys of the
// models and keep their spelling.
constexpr ModelEntry kWareModels[] = {
    {"cotton_fabric", ClothBolt},
    {"woolen_yarn", Yarn},
    {"pajamas", Pajamas},
    {"sweater", Sweater},
    {"cotton_clothes", Shirt},
    {"quilt", Quilt},
    {"stuffed_toys", Teddy},
    {"glass", GlassPane},
    {"bricks", Bricks},
    {"steel", Ingots},
    {"paper", Paper},
    {"paper_napkin", Napkins},
    {"hammer", Hammer},
    {"wrench", Wrench},
    {"screwdriver", Screwdriver},
    {"shovel", Shovel},
    {"pickaxe", Pickaxe},
    {"axe", Axe},
    {"nail", Nails},
    {"saw", Saw},
    {"brush", Brush},
    {"sickle", Sickle},
    {"watering_can", WateringCan},
    {"island_ballon", Balloon},
    {"prop_balloon", Balloon},
    {"prop_hourGlass", Hourglass},
    {"prop_robotArm", RobotArm},
    {"prop_loudSpeaker", Megaphone},
};

}  // namespace

ModelList Wares() { return kWareModels; }

}  // namespace game
