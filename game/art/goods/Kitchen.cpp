// What is eaten and drunk.
#include "game/art/Catalogue.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Round.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// This is a compile-time constant, which holds only as long as Lerp can be evaluated by the
// compiler.
constexpr Color Butter = Lerp(Grain, White, 0.45f);
constexpr Color Rosy = Lerp(Coral, Blossom, 0.5f);

// Small things strewn over the top of a ball or a disc.
void Strew(MeshBuilder& m, Vec3 middle, Vec3 radii, int count, Vec3 size,
           std::initializer_list<Color> colors) {
  for (int i = 0; i < count; i++) {
    // The pieces turn by about the golden angle and spread evenly by area. With 13 of them the
    // radius goes from 0.17 to 0.83. The factor 0.85 keeps them off the edge and the next root
    // above zero. A count of 0 draws nothing.
    const float angle = float(i) * 2.4f, out = std::sqrt((float(i) + 0.5f) / float(count)) * 0.85f;
    // The height completes the flat part to a length of one, so this is a direction from the
    // middle, always in the upper half.
    const Vec3 way(std::cos(angle) * out, std::sqrt(1 - out * out), std::sin(angle) * out);
    // Multiplying by the radii puts the piece on the stretched ball. It leans outwards by up to
    // about 50 degrees, in step with its distance, and the 73 degree steps turn the pieces so that
    // they do not all lie the same way.
    auto place = m.Tilted(middle + way * radii, {way.z * 60, float(i) * 73, -way.x * 60});
    // The colours are taken in turn, so the list must hold at least one: the remainder by zero is
    // undefined. The cast keeps the sum in signed numbers.
    m.Ball(Vec3(0), size, Shiny(std::data(colors)[i % int(colors.size())]));
  }
}

void Loaf(MeshBuilder& m, Color crust) {
  auto loaf = m.Tilted({0, 0.24f, 0}, {0, -18, 10});
  // The cuts are computed from the same radii as the loaf, and in its tilted axes, so they keep to
  // its shape when it changes.
  const Vec3 radii(0.52f, 0.24f, 0.26f);
  m.Ball(Vec3(0), radii, {crust * Color{0.9f, 0.78f, 0.72f}, Lerp(crust, Grain, 0.25f)});
  for (float x : {-0.27f, 0.f, 0.27f}) {
    // Cuts run over the loaf's back.
    std::vector<Vec4> cut;
    for (int i = -3; i <= 3; i++) {
      // A cut advances 0.03 along the loaf for each step across, which makes it slant. The rim is
      // how much narrower the loaf is there: at along 0.36 it is sqrt(1 - 0.48), about 0.72. The
      // value along must stay below 0.52, or the root fails.
      const float across = float(i) * 0.24f, along = x + float(i) * 0.03f,
                  rim = std::sqrt(1 - along * along / (radii.x * radii.x));
      // The angle runs over the back from -0.72 to 0.72. The 0.5 taken from it in the depth moves
      // the cut to the front, where it is seen. The thickness falls from 0.036 to 0.009; dividing
      // by 4 and not 3 keeps the ends from vanishing.
      cut.push_back({along, std::cos(across) * radii.y * rim,
                     -0.02f + std::sin(across - 0.5f) * radii.z * rim,
                     0.036f * (1 - std::abs(float(i)) / 4)});
    }
    m.Tube(cut, Lerp(Cream, White, 0.3f));
  }
}

void CornBread(MeshBuilder& m) {
  // Pieces of a cake, with a cob that tells what is in them.
  for (Vec3 p : {Vec3(-0.24f, 0, 0.1f), Vec3(0.25f, 0, 0.06f)}) {
    // The angle comes from the place, about -2 and 18 degrees, so the two pieces do not stand in
    // line.
    auto piece = m.At(p, p.x * 40 + 8);
    m.Box(Vec3(0), {0.46f, 0.2f, 0.46f}, Lerp(Crust, DarkWood, 0.25f), 0.05f);
    // The yellow top begins 0.03 below the crust's upper face, so no gap can open between them.
    m.Box({0, 0.17f, 0}, {0.45f, 0.12f, 0.45f}, Grain, 0.05f);
  }
  auto cob = m.Tilted({0.02f, 0.3f, -0.08f}, {-12, 0, 62}, Vec3(0.62f));
  // The cob is the harvest's own model, drawn under the tilt and scale that are in force here.
  // This is how the kitchen borrows other models throughout.
  Build(m, "corn");
}

void Cookies(MeshBuilder& m) {
  // Darker at the rim, so that one shows before the other.
  for (Vec3 place : {Vec3(0.17f, 0.54f, 0.12f), Vec3(-0.14f, 0.34f, -0.14f)}) {
    // A cookie is built lying flat and then stood up to show its face. Both use the same steps and
    // differ only in place.
    auto cookie = m.Tilted(place, {-68, 0, 0});
    m.Lathe({0, -0.06f, 0}, {{0.28f, 0}, {0.35f, 0.04f}, {0.35f, 0.08f}, {0.3f, 0.12f}},
            Lerp(Crust, DarkWood, 0.45f));
    // The pale face is narrower than the dark disc, 0.31 against 0.35, and rises to 0.09 where the
    // disc ends at 0.06. The dark edge therefore stays visible all round.
    m.Lathe({0, 0.04f, 0}, {{0.31f, 0}, {0.27f, 0.04f}, {0.05f, 0.05f}}, Lerp(Crust, Straw, 0.6f));
    // The first chip is in the middle and the other five go round it, a fifth of a turn apart.
    for (int i = 0; i < 6; i++)
      m.Ball(i ? Round(1.257f * float(i), 0.17f, 0.09f) : Vec3(0, 0.09f, 0), {0.055f, 0.035f, 0.055f},
             Chocolate);
  }
}

// A slice with its point to the front, `height` thick.
void Wedge(MeshBuilder& m, float low, float height, Paint paint) {
  Solid body;
  std::vector<Vec3> foot{
      {0, low, -0.42f}, {0.33f, low, 0.36f}, {0.12f, low, 0.44f}, {-0.12f, low, 0.44f}, {-0.33f, low, 0.36f}};
  // The top is a copy of the foot, so the two outlines have the same number of points in the same
  // order, which is what lets the loft join them point by point. The three short edges at the back
  // stand for the round side of the cake.
  std::vector<Vec3> top = foot;
  for (Vec3& p : top) p.y += height;
  body.Loft(std::vector{foot, top});
  m.Add(body, paint);
}

void CakeSlice(MeshBuilder& m, Color dough, Color filling, Color icing) {
  auto turned = m.At(Vec3(0), -62);
  // A layer starts where the last one ended: 0.16, then 0.16 + 0.05 = 0.21, then 0.37, and the
  // icing ends at 0.46. A new height has to be carried through to all the layers above it.
  Wedge(m, 0, 0.16f, dough);
  Wedge(m, 0.16f, 0.05f, filling);
  Wedge(m, 0.21f, 0.16f, dough);
  Wedge(m, 0.37f, 0.09f, icing);
  // The swirl begins 0.02 inside the icing and stands over the broad end of the slice.
  m.Lathe({0, 0.44f, 0.2f}, Curve<Vec2>({{0.14f, 0}, {0.15f, 0.06f}, {0.08f, 0.13f}, {0.01f, 0.2f}}, 2),
          Lerp(icing, White, 0.6f));
}

void CarrotCake(MeshBuilder& m) {
  CakeSlice(m, Lerp(Crust, Orange, 0.3f), White, White);
  // The turn of the slice ended when CakeSlice returned, so this place is in the model's own axes,
  // not in those of the slice.
  auto carrot = m.Tilted({0.02f, 0.68f, 0}, {0, 0, 160});
  m.Lathe(Vec3(0), {{0.01f, -0.1f}, {0.055f, 0.05f}, {0.06f, 0.12f}, {0.02f, 0.15f}}, Shiny(Orange));
}

void CheeseCake(MeshBuilder& m) {
  auto turned = m.At(Vec3(0), -62);
  Wedge(m, 0, 0.09f, Crust);
  Wedge(m, 0.09f, 0.28f, Butter);
  Wedge(m, 0.37f, 0.06f, Shiny(Coral));
  // The berry inherits the slice's turn. Its foot is at 0.42, just under the glaze's 0.43, so it
  // does not hover.
  auto berry = m.At({0, 0.42f, 0.16f}, 0, 0.3f);
  Build(m, "strawberry");
}

void CreamCake(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.4f, 0}, {0.42f, 0.03f}, {0.42f, 0.32f}, {0.38f, 0.34f}}, Lerp(Crust, Cream, 0.4f));
  // The filling bulges to 0.435 past the wall's 0.42. At the same radius the two surfaces would
  // flicker.
  m.Lathe({0, 0.15f, 0}, {{0.42f, 0}, {0.435f, 0.02f}, {0.42f, 0.05f}}, Rosy);
  m.Lathe({0, 0.3f, 0}, {{0.42f, -0.06f}, {0.45f, -0.01f}, {0.43f, 0.08f}, {0.34f, 0.11f}}, White);
  // Seven steps of 0.8976 radians make a full turn. The blobs come no nearer than 0.22 to the
  // axis, which leaves room for a berry about 0.12 in radius.
  for (int i = 0; i < 7; i++) {
    const float angle = float(i) * 0.8976f;
    m.Lathe({std::cos(angle) * 0.3f, 0.39f, std::sin(angle) * 0.3f},
            {{0.08f, 0}, {0.075f, 0.05f}, {0.01f, 0.13f}}, White, 8);
  }
  auto berry = m.At({0, 0.4f, 0}, 0, 0.36f);
  Build(m, "strawberry");
}

void ChocolateCake(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.4f, 0}, {0.42f, 0.03f}, {0.42f, 0.34f}, {0.38f, 0.36f}}, Chocolate);
  m.Lathe({0, 0.16f, 0}, {{0.42f, 0}, {0.435f, 0.02f}, {0.42f, 0.05f}}, Cream);
  m.Lathe({0, 0.33f, 0}, {{0.42f, -0.08f}, {0.45f, -0.02f}, {0.43f, 0.06f}, {0.3f, 0.09f}},
          Shiny(Lerp(Chocolate, Ink, 0.35f)));
  for (int i = 0; i < 6; i++)
    m.Ball({std::cos(float(i) * 1.047f) * 0.29f, 0.44f, std::sin(float(i) * 1.047f) * 0.29f}, Vec3(0.065f),
           White);
  m.Ball({0, 0.47f, 0}, Vec3(0.1f), Shiny(BarnRed));
  // The stalk starts at 0.55, inside the cherry, whose top is at 0.57.
  m.Tube({{0, 0.55f, 0, 0.014f}, {0.06f, 0.68f, 0, 0.014f}}, Leaf, 5);
}

void PumpkinPie(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.34f, 0}, {0.47f, 0.16f}, {0.4f, 0.18f}}, Crust);
  // Sixteen balls at radius 0.44 are about 0.17 apart, as wide as one of them, so they form an
  // unbroken beaded edge. Another number needs another size.
  for (int i = 0; i < 16; i++) {
    const float angle = float(i) * 0.3927f;
    m.Ball({std::cos(angle) * 0.44f, 0.17f, std::sin(angle) * 0.44f}, {0.085f, 0.06f, 0.085f},
           Lerp(Crust, Grain, 0.3f));
  }
  // The filling's edge starts at 0.14, below the beads, and its middle is higher, so it looks
  // gently domed.
  m.Lathe({0, 0.14f, 0}, {{0.42f, 0}, {0.38f, 0.05f}, {0.1f, 0.065f}}, Shiny(Orange));
  m.Lathe({0, 0.2f, 0}, Curve<Vec2>({{0.14f, 0}, {0.15f, 0.07f}, {0.08f, 0.14f}, {0.01f, 0.22f}}, 2), White);
}

void Bun(MeshBuilder& m, float foot) {
  m.Lathe({0, foot, 0},
          Curve<Vec2>({{0.34f, 0}, {0.43f, 0.05f}, {0.37f, 0.21f}, {0.2f, 0.3f}, {0.02f, 0.32f}}, 3),
          {Crust, Lerp(Crust, Grain, 0.3f)});
  // The seeds are strewn over a ball whose top is 0.31 above the foot, just within the bun's 0.32.
  // They stay half sunk.
  Strew(m, {0, foot + 0.04f, 0}, {0.36f, 0.27f, 0.36f}, 13, {0.028f, 0.014f, 0.018f}, {Cream});
}

void Hamburger(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.34f, 0}, {0.41f, 0.04f}, {0.41f, 0.13f}, {0.38f, 0.15f}}, Crust);
  m.Lathe({0, 0.15f, 0}, {{0.4f, 0}, {0.44f, 0.04f}, {0.43f, 0.12f}, {0.38f, 0.15f}}, Chocolate);
  // This raise and turn last to the end of the method, so the heights below count from 0.29. The
  // leaves come to about 0.36 and the bun to 0.37, above the cheese.
  auto cheese = m.At({0, 0.29f, 0}, 20);
  m.Box(Vec3(0), {0.68f, 0.035f, 0.68f}, Grain, 0.01f);
  // The leaves alternate by 0.02 in height, which gives the edge its waves.
  for (int i = 0; i < 10; i++) {
    const float angle = float(i) * 0.6283f;
    m.Ball({std::cos(angle) * 0.37f, 0.065f + (i % 2) * 0.02f, std::sin(angle) * 0.37f},
           {0.13f, 0.035f, 0.13f}, m.Vary(Leaf));
  }
  Bun(m, 0.08f);
}

void Sandwich(MeshBuilder& m) {
  auto turned = m.At(Vec3(0), -34);
  const Vec2 slice[] = {{-0.46f, 0},    {0.46f, 0},      {0.42f, 0.1f},
                        {0.05f, 0.62f}, {-0.05f, 0.62f}, {-0.42f, 0.1f}};
  // The fillings are drawn slightly larger than the bread, 0.48 against 0.46 at the foot, so that
  // they peep out on all sides.
  const Vec2 inside[] = {{-0.48f, 0.02f}, {0.48f, 0.02f}, {0.03f, 0.64f}, {-0.03f, 0.64f}};
  auto layer = [&](float z, std::span<const Vec2> shape, float thick, Color color) {
    // The shift belongs to this one call and ends with it. Otherwise the layers' offsets would add
    // up.
    auto place = m.At({0, 0, z});
    m.Plate(shape, thick, color, 0.03f);
  };
  // The depths follow from the thicknesses: 0.28 - 0.14 = 0.14, less 0.05 is 0.09, less 0.06 is
  // 0.03, less 0.05 is -0.02. To make a layer thicker, shift all those after it.
  layer(0.28f, slice, 0.14f, Lerp(Cream, Crust, 0.15f));
  layer(0.14f, inside, 0.05f, Leaf);
  layer(0.09f, inside, 0.06f, Coral);
  layer(0.03f, inside, 0.05f, Grain);
  layer(-0.02f, slice, 0.14f, Lerp(Cream, Crust, 0.15f));
}

void Tub(MeshBuilder& m, Color color, Color content) {
  m.Lathe(Vec3(0), {{0.24f, 0}, {0.26f, 0.02f}, {0.35f, 0.48f}, {0.37f, 0.5f}, {0.37f, 0.54f}, {0.3f, 0.54f}},
          {color * Color{0.93f, 0.9f, 0.93f}, color});
  // The label widens with the tub and stays about 0.011 outside it: at height 0.18 the wall is at
  // 0.291 and the label at 0.302.
  m.Lathe({0, 0.17f, 0}, {{0.29f, 0}, {0.302f, 0.01f}, {0.332f, 0.16f}, {0.32f, 0.17f}}, White);
  m.Lathe({0, 0.5f, 0},
          Curve<Vec2>({{0.33f, 0}, {0.33f, 0.09f}, {0.2f, 0.14f}, {0.19f, 0.2f}, {0.02f, 0.33f}}, 3),
          content);
}

void FrozenYogurt(MeshBuilder& m) {
  Tub(m, Lilac, Lerp(White, Lilac, 0.2f));
  // Steps of 2.1 radians are close to a third of a turn, and the middle berry has a colour of its
  // own.
  for (int i = 0; i < 3; i++)
    m.Ball({std::cos(float(i) * 2.1f) * 0.2f, 0.67f, std::sin(float(i) * 2.1f) * 0.2f}, Vec3(0.06f),
           Shiny(i == 1 ? Plum : Coral));
}

void IceCream(MeshBuilder& m, Color scoop, Color sauce) {
  m.Lathe(Vec3(0), {{0.02f, 0}, {0.21f, 0.48f}, {0.23f, 0.52f}, {0.2f, 0.54f}},
          {Crust, Lerp(Crust, Grain, 0.35f)});
  for (int i = 0; i < 6; i++) {  // the waffle's pattern
    const float angle = float(i) * 1.047f;
    // Two lines leave each start and wind opposite ways, by one radian up to the rim, so that they
    // cross those of their neighbours. The distances from the axis, 0.06, 0.14 and 0.215, keep to
    // the cone's surface.
    for (float way : {-1.f, 1.f})
      m.Tube({{std::cos(angle) * 0.06f, 0.12f, std::sin(angle) * 0.06f, 0.009f},
              {std::cos(angle + way * 0.5f) * 0.14f, 0.3f, std::sin(angle + way * 0.5f) * 0.14f, 0.01f},
              {std::cos(angle + way) * 0.215f, 0.48f, std::sin(angle + way) * 0.215f, 0.01f}},
             Crust * Color{0.85f, 0.78f, 0.7f}, 4);
  }
  // The first ball is the scoop. The three small ones sit at its lower edge and look like ice
  // cream squeezed over the cone.
  const Vec4 balls[] = {{0, 0.66f, 0, 0.265f},
                        {-0.2f, 0.56f, 0.03f, 0.08f},
                        {0.17f, 0.56f, -0.12f, 0.09f},
                        {-0.04f, 0.55f, -0.22f, 0.075f}};
  m.Puffs(balls, {scoop * Color{0.93f, 0.9f, 0.92f}, scoop}, 0.03f);
  // The sauce must be a little larger than the scoop. At height 0.74 the scoop is 0.253 wide and
  // the sauce 0.255, and on top it ends at 0.945 over 0.925.
  m.Lathe({0, 0.72f, 0}, Curve<Vec2>({{0.255f, 0.02f}, {0.2f, 0.15f}, {0.02f, 0.225f}}, 3), Shiny(sauce));
  // Runs of sauce hang from its edge, every second one 0.05 lower.
  for (int i = 0; i < 5; i++)
    m.Ball(
        {std::cos(float(i) * 1.2566f) * 0.25f, 0.73f - (i % 2) * 0.05f, std::sin(float(i) * 1.2566f) * 0.25f},
        {0.05f, 0.09f, 0.05f}, Shiny(sauce));
  m.Ball({0, 0.98f, 0}, Vec3(0.07f), Shiny(BarnRed));
}

void Fries(MeshBuilder& m) {
  for (int i = 0; i < 13; i++) {
    // The places fill a grid of five across: i / 5 is whole-number division and gives rows 0, 1
    // and 2, with three fries in the last. The cast to float has to come after it.
    const float x = (float(i % 5) - 2) * 0.1f, z = (float(i / 5) - 1) * 0.09f;
    // The feet are drawn together to 0.7 and the tops spread to 1.25. The dice choose the heights
    // from 0.78 up, so the fries stand out above the box, whose corners are at 0.6.
    m.Beam({x * 0.7f, 0.2f, z}, {x * 1.25f + m.dice.Around(0.03f), m.dice.Between(0.78f, 0.98f), z * 1.3f},
           0.075f, 0.075f, m.Vary(Grain, 0.8f));
  }
  const Vec2 box[] = {{-0.24f, 0}, {0.24f, 0},      {0.32f, 0.6f}, {0.16f, 0.54f},
                      {0, 0.51f},  {-0.16f, 0.54f}, {-0.32f, 0.6f}};
  for (float z : {0.2f, -0.12f}) {
    auto wall = m.At({0, 0, z});
    m.Plate(box, 0.05f, Coral);
  }
  // The side walls lean as the outline above does, from about 0.23 at the foot to 0.3, and are
  // deep enough to reach both plates.
  for (float x : {-1.f, 1.f})
    m.Beam({x * 0.23f, 0.02f, 0.02f}, {x * 0.3f, 0.57f, 0.02f}, 0.34f, 0.05f, Coral, {x, 0, 0});
  m.Ball({0, 0.27f, -0.175f}, {0.1f, 0.1f, 0.02f}, Grain);
}

void Chips(MeshBuilder& m) {
  const Vec2 bag[] = {{-0.34f, 0},    {0.34f, 0},      {0.32f, 0.1f},   {0.37f, 0.45f},  {0.32f, 0.82f},
                      {0.34f, 0.92f}, {-0.34f, 0.92f}, {-0.32f, 0.82f}, {-0.37f, 0.45f}, {-0.32f, 0.1f}};
  {
    // The inner block ends this shift, so the rest of the bag is not moved back with the plate.
    auto back = m.At({0, 0, 0.03f});
    m.Plate(bag, 0.06f, Gold);
  }
  // The swelling body covers the middle of the flat plate, whose crimped top and bottom stay
  // visible beyond it.
  m.Ball({0, 0.46f, 0}, {0.35f, 0.4f, 0.17f}, Shiny(Gold));
  m.Ball({0, 0.47f, -0.13f}, {0.2f, 0.2f, 0.06f}, Coral);
  for (float x : {-0.06f, 0.07f}) {
    // The offset from the middle also sets the height and the turn: -18 degrees for the left chip
    // and 21 for the right, which lies a little higher.
    auto chip = m.Tilted({x, 0.47f + x * 0.5f, -0.19f}, {0, 0, x * 300});
    m.Ball(Vec3(0), {0.1f, 0.075f, 0.02f}, Butter);
  }
}

void Popcorn(MeshBuilder& m, Color stripes, Color corn) {
  PaperBox(m, stripes);
  for (int i = 0; i < 22; i++) {
    // The first flake is on the axis. From there the heap slopes from 0.2 above the box to about
    // 0.055 at its edge, so it rises from the rim like a dome.
    const float angle = float(i) * 2.4f, out = 0.27f * std::sqrt(float(i) / 22),
                y = BoxTop + 0.2f - out * 0.55f;
    const Vec3 p(std::cos(angle) * out, y, std::sin(angle) * out);
    const Vec4 flake[] = {Vec4(p, 0.065f), Vec4(p + Vec3(0.05f, 0.03f, -0.02f), 0.05f),
                          Vec4(p + Vec3(-0.03f, 0.04f, -0.04f), 0.05f)};
    // Every fourth flake, beginning with the first, is Butter, and the shade is varied for the
    // whole flake, not ball by ball.
    m.Puffs(flake, m.Vary(i % 4 ? corn : Butter, 0.5f));
  }
}

void Drink(MeshBuilder& m, Color juice, std::string_view fruit) {
  Bottle(m, juice, Leaf, Lerp(juice, White, 0.75f));
  // The fruit is pressed to 0.08 of its depth while it keeps a quarter of its height and width, so
  // it becomes a relief on the bottle's front. The name has to be one that Build knows.
  auto sign = m.Tilted({0, 0.17f, -0.25f}, Vec3(0), {0.25f, 0.25f, 0.08f});
  Build(m, fruit);
}

void Preserve(MeshBuilder& m, Color inside, std::string_view fruit) {
  Jar(m, inside, inside);
  // The same relief as on the bottle, but larger and further forward, to suit the jar.
  auto sign = m.Tilted({0, 0.145f, -0.35f}, Vec3(0), {0.31f, 0.31f, 0.1f});
  Build(m, fruit);
}

void Cheese(MeshBuilder& m) {
  auto turned = m.At(Vec3(0), 12);
  Solid body;
  // As with the cake's slice, top starts as a copy of foot, so the loft finds matching points.
  std::vector<Vec3> foot{
      {-0.5f, 0, 0.02f}, {0.36f, 0, -0.34f}, {0.44f, 0, -0.1f}, {0.44f, 0, 0.12f}, {0.36f, 0, 0.34f}},
      top = foot;
  for (Vec3& p : top) p.y += 0.46f;
  body.Loft(std::vector{foot, top});
  m.Add(body, {Gold, Lerp(Grain, Gold, 0.35f)});
  // Holes in the cut that is seen.
  const Vec3 along = glm::normalize(Vec3(0.86f, 0, -0.36f)), out = Vec3(along.z, 0, -along.x);
  // A hole is given as its distance from the tip along the cut, its height and its radius. The cut
  // is about 0.93 long, so distance and radius together have to stay below that.
  for (Vec3 hole : {Vec3(0.22f, 0.3f, 0.065f), Vec3(0.45f, 0.15f, 0.08f), Vec3(0.66f, 0.33f, 0.07f),
                    Vec3(0.78f, 0.1f, 0.045f)}) {
    // The point walks from the tip of the cheese along the cut, then 0.002 outwards so that the
    // disc is not lost in the face.
    const Vec3 middle = Vec3(-0.5f, hole.y, 0.02f) + along * hole.x + out * 0.002f;
    // 22.7 degrees is the slant of the cut, from 0.36 over 0.86. If the corners of the foot move,
    // this and the direction above must follow.
    auto disc = m.Tilted(middle, {0, 22.7f, 0});
    m.Ball(Vec3(0), {hole.z, hole.z, 0.012f}, Gold * Color{0.82f, 0.72f, 0.7f});
  }
}

void ButterPack(MeshBuilder& m) {
  auto turned = m.At(Vec3(0), 15);
  m.Box(Vec3(0), {0.95f, 0.07f, 0.6f}, White, 0.03f);
  m.Box({0.03f, 0.07f, 0}, {0.66f, 0.3f, 0.36f}, Shiny(Butter), 0.05f);
  // A slice cut off the block: the block begins at x -0.3 and the slice ends at -0.33, so a narrow
  // gap shows.
  m.Box({-0.38f, 0.07f, 0}, {0.1f, 0.3f, 0.36f}, Shiny(Butter), 0.03f);
}

void Cubes(MeshBuilder& m, Color color, float size) {
  // The fourth cube is placed one size up, so it rests on the other three whatever the size is.
  for (Vec3 p :
       {Vec3(-0.25f, 0, 0.12f), Vec3(0.27f, 0, 0.06f), Vec3(0.02f, 0, -0.27f), Vec3(0.02f, size, 0.02f)}) {
    // Place and height both enter the angle, so the cubes differ. For a size of 0.4 the top one
    // gets 1.8 + 24 + 10, about 36 degrees.
    auto cube = m.At(p, p.x * 90 + p.y * 60 + 10);
    m.Box(Vec3(0), Vec3(size), Shiny(m.Vary(color, 0.6f)), size * 0.17f);
  }
}

void Candy(MeshBuilder& m, Color color) {
  auto sweet = m.Tilted({0, 0.3f, 0}, {0, 0, 24});
  m.Ball(Vec3(0), {0.27f, 0.22f, 0.22f}, Shiny(color));
  for (int i = -1; i <= 1; i++) {
    // The ring lies flat at first, and the quarter turn makes it go round the sweet's long axis.
    auto stripe = m.Tilted({float(i) * 0.12f, 0, 0}, {0, 0, 90});
    // The outer stripes are smaller because the sweet narrows: at 0.12 from the middle it is 0.197
    // in radius, and the ring 0.196.
    m.Ring(Vec3(0), 0.218f - std::abs(float(i)) * 0.022f, 0.022f, White);
  }
  for (float side : {-1.f, 1.f}) {
    auto twist = m.Tilted({side * 0.24f, 0, 0}, {0, 0, -side * 90});
    // The profile turns back inwards at the end, from 0.22 to 0.1, which leaves the twist of paper
    // hollow like a funnel.
    m.Lathe(Vec3(0), {{0.05f, 0}, {0.17f, 0.2f}, {0.14f, 0.22f}, {0.05f, 0.1f}}, color, 8);
  }
}

void Lollipop(MeshBuilder& m) {
  m.Tube({{0, 0, 0, 0.03f}, {0, 0.5f, 0, 0.03f}}, White);
  m.Ball({0, 0.68f, 0}, {0.31f, 0.31f, 0.1f}, Shiny(Blossom));
  std::vector<Vec4> swirl;
  for (int i = 0; i < 34; i++) {
    // The swirl makes a little over two turns while its radius grows evenly from 0 to 0.275.
    const float angle = float(i) * 0.42f, out = 0.275f * float(i) / 33;
    // The depth follows the curved face of the sweet, with 10 standing for one over 0.31 squared,
    // and a further 0.005 lifts the line off it. At 0.275 the root is still of 0.24, but a radius
    // beyond 0.316 would make it negative.
    swirl.push_back({std::cos(angle) * out, 0.68f + std::sin(angle) * out,
                     -0.1f * std::sqrt(1 - out * out * 10) - 0.005f, 0.026f});
  }
  m.Tube(swirl, Coral, 5);
}

void Marshmallows(MeshBuilder& m) {
  const Color colors[] = {White, Lerp(Blossom, White, 0.4f), Lerp(Glass, White, 0.5f)};
  // The third one stands at 0.3 on two that are 0.33 high, so it is pressed into them slightly.
  const Vec3 places[] = {{-0.24f, 0, 0.08f}, {0.24f, 0, 0.05f}, {0, 0.3f, 0}};
  for (int i = 0; i < 3; i++)
    m.Lathe(places[i], Curve<Vec2>({{0.14f, 0}, {0.23f, 0.05f}, {0.235f, 0.27f}, {0.14f, 0.33f}}, 3),
            colors[i]);
}

void ChocolateBeans(MeshBuilder& m) {
  Bowl(m, Teal);
  const Color colors[] = {Chocolate, Coral, Grain, Chocolate, Leaf, Lilac};
  for (int i = 0; i < 24; i++) {
    // The beans are spread as the popcorn is, and the heap is flatter: it falls from 0.14 above
    // the bowl's edge to about 0.02.
    const float angle = float(i) * 2.4f, out = 0.34f * std::sqrt(float(i) / 24);
    m.Ball({std::cos(angle) * out, BowlTop + 0.14f - out * 0.35f, std::sin(angle) * out},
           {0.085f, 0.06f, 0.085f}, Shiny(colors[i % 6]));
  }
}

void Beer(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.26f, 0}, {0.3f, 0.04f}, {0.28f, 0.62f}}, Shiny(Gold));
  for (int i = 0; i < 8; i++) {
    const float angle = float(i) * 0.7854f;
    // The ribs lean in with the glass, from 0.285 to 0.272, and are sunk so far that only about
    // 0.012 stands out.
    m.Tube({{std::cos(angle) * 0.285f, 0.08f, std::sin(angle) * 0.285f, 0.025f},
            {std::cos(angle) * 0.272f, 0.5f, std::sin(angle) * 0.272f, 0.025f}},
           Lerp(Gold, White, 0.4f), 5);
  }
  // Both ends of the handle are at x 0.24, inside the glass, so the joints are hidden.
  m.Tube(Curve<Vec4>({{0.24f, 0.14f, 0, 0.045f},
                      {0.46f, 0.18f, 0, 0.045f},
                      {0.48f, 0.44f, 0, 0.045f},
                      {0.24f, 0.5f, 0, 0.045f}}),
         Lerp(Gold, White, 0.35f));
  // Most of the foam lies round the rim at about 0.66. The last ball is at 0.54, on the outside,
  // where some has run over.
  const Vec4 foam[] = {{0, 0.68f, 0, 0.2f},           {-0.18f, 0.66f, -0.08f, 0.13f},
                       {0.16f, 0.66f, -0.12f, 0.13f}, {0.12f, 0.67f, 0.15f, 0.13f},
                       {-0.14f, 0.67f, 0.14f, 0.13f}, {0, 0.66f, -0.22f, 0.1f},
                       {-0.2f, 0.54f, -0.16f, 0.08f}};
  m.Puffs(foam, White);
}

void Wine(MeshBuilder& m) {
  m.Lathe(Vec3(0),
          Curve<Vec2>(
              {{0.17f, 0}, {0.2f, 0.03f}, {0.2f, 0.5f}, {0.17f, 0.62f}, {0.075f, 0.74f}, {0.07f, 0.98f}}, 3),
          Shiny(Lerp(Plum, Ink, 0.2f)));
  m.Lathe({0, 0.84f, 0}, {{0.075f, 0}, {0.085f, 0.01f}, {0.085f, 0.16f}, {0.05f, 0.17f}}, Coral);
  // The label needs a straight wall behind it. The bottle keeps its 0.2 from height 0.03 to 0.5,
  // and the label spans 0.16 to 0.45.
  m.Lathe({0, 0.16f, 0}, {{0.2f, 0}, {0.214f, 0.01f}, {0.214f, 0.28f}, {0.2f, 0.29f}}, Cream);
  auto sign = m.Tilted({0, 0.2f, -0.21f}, Vec3(0), {0.2f, 0.2f, 0.06f});
  Build(m, "grape");
}

void Mash(MeshBuilder& m) {
  Bowl(m, Coral);
  const Vec4 heap[] = {{0, 0.36f, 0, 0.27f},
                       {-0.2f, 0.37f, -0.08f, 0.17f},
                       {0.2f, 0.36f, -0.06f, 0.18f},
                       {0, 0.36f, 0.2f, 0.18f},
                       {0, 0.38f, -0.2f, 0.16f}};
  m.Puffs(heap, Lerp(Butter, White, 0.2f), 0.06f);
  {
    // The block around the butter ends its turn and shift before the herbs are strewn, which are
    // placed from the bowl's own middle.
    auto pat = m.At({0.02f, 0.6f, -0.04f}, 25);
    m.Box(Vec3(0), {0.16f, 0.07f, 0.14f}, Shiny(Gold), 0.02f);
  }
  // The herbs follow a ball that roughly matches the heap, as the heap itself is too lumpy to be
  // followed exactly.
  Strew(m, {0, 0.42f, 0}, {0.3f, 0.2f, 0.3f}, 9, {0.025f, 0.012f, 0.02f}, {Leaf});
}

void Bacon(MeshBuilder& m, float low) {
  for (int strip = 0; strip < 2; strip++) {
    // The second strip lies 0.24 further back and 0.03 higher than the first.
    auto place = m.At({0, low + float(strip) * 0.03f, float(strip) * 0.24f - 0.12f}, 8);
    for (int band = 0; band < 3; band++) {
      std::vector<Vec3> line;
      for (int i = 0; i <= 10; i++) {
        const float x = float(i) / 10 - 0.5f;
        // The strip number shifts the wave, so the two do not ripple alike. The height stays
        // between 0.025 and 0.115 above low.
        line.push_back(
            {x * 0.86f, 0.07f + 0.045f * std::sin(x * 15 + float(strip)), (float(band) - 1) * 0.07f});
      }
      // The bands are 0.072 wide but only 0.07 apart, so they overlap and no slit opens between
      // fat and meat.
      m.Band(line, {0, 1, 0}, 0.072f, 0.05f,
             band == 1 ? Lerp(Cream, Meat, 0.25f) : Lerp(Meat, BarnRed, 0.45f));
    }
  }
}

void Ham(MeshBuilder& m) {
  auto turned = m.Tilted({-0.06f, 0.3f, 0}, {0, 12, 14});
  m.Ball(Vec3(0), {0.4f, 0.29f, 0.28f}, Shiny(Lerp(Meat, BarnRed, 0.25f)));
  // The quarter turn points y out of the cut end. The discs rise along it, and the bone, with its
  // negative y, comes out at the far end of the ham.
  auto cut = m.Tilted({-0.3f, 0.02f, -0.02f}, {0, 0, 90});
  m.Lathe(Vec3(0), {{0.235f, -0.02f}, {0.245f, 0.06f}, {0.2f, 0.12f}}, Cream);
  // Fat, meat and bone end at 0.12, 0.135 and 0.155. The narrower one always stands further out,
  // so it is not hidden by the wider.
  m.Lathe({0, 0.1f, 0}, {{0.2f, 0}, {0.17f, 0.035f}}, Meat);
  m.Lathe({0, 0.125f, 0}, {{0.06f, 0}, {0.045f, 0.03f}}, White);
  m.Tube({{0, -0.6f, 0, 0.05f}, {0, -0.85f, 0, 0.045f}}, White);
  for (float z : {-0.05f, 0.05f}) m.Ball({0, -0.87f, z}, Vec3(0.06f), White);
}

void Chop(MeshBuilder& m, bool grilled) {
  const Color meat = grilled ? Lerp(Chocolate, Crust, 0.35f) : Meat;
  if (grilled) Dish(m);
  // The raw chop is stood up, tilted by 58 degrees, to show its face. The grilled one lies flat on
  // its dish, turned by 20.
  auto steak = m.Tilted({0, grilled ? 0.13f : 0.34f, grilled ? 0.f : 0.05f},
                        {grilled ? 0.f : -58.f, grilled ? 20.f : 0.f, 0});
  m.Ball({0.03f, 0, 0}, {0.4f, 0.1f, 0.28f}, Cream);
  // The meat is smaller than the fat beneath it but 0.025 higher, so the fat shows as a rim round
  // it.
  m.Ball({0.03f, 0.025f, -0.01f}, {0.345f, 0.1f, 0.23f}, Shiny(meat), 0.05f);
  m.Tube({{-0.25f, 0.03f, 0.05f, 0.055f}, {-0.5f, 0.05f, 0.14f, 0.05f}}, White);
  for (float z : {0.1f, 0.18f}) m.Ball({-0.51f, 0.05f, z}, Vec3(0.06f), White);
  // Only the grilled chop gets the dark bars that follow.
  if (!grilled) return;
  for (float x : {-0.12f, 0.04f, 0.2f})
    m.Beam({x - 0.06f, 0.12f, -0.16f}, {x + 0.06f, 0.12f, 0.14f}, 0.035f, 0.03f, Ink);
}

void Pizza(MeshBuilder& m) {
  auto slice = m.Tilted({0, 0.42f, 0}, {-48, 0, 0}, Vec3(1.15f));
  Wedge(m, 0, 0.07f, Crust);
  {
    // The cheese is the same wedge, shrunk to about 0.9, so that the crust shows along its edges.
    // The block ends the shrinking before the toppings are placed.
    auto top = m.Tilted({0, 0.07f, -0.01f}, Vec3(0), {0.9f, 1, 0.92f});
    Wedge(m, 0, 0.035f, Lerp(Grain, Gold, 0.3f));
  }
  // The rolled edge follows the four back corners of the wedge, set slightly wider.
  m.Tube({{-0.36f, 0.07f, 0.36f, 0.075f},
          {-0.13f, 0.07f, 0.44f, 0.085f},
          {0.13f, 0.07f, 0.44f, 0.085f},
          {0.36f, 0.07f, 0.36f, 0.075f}},
         {Crust, Lerp(Crust, Grain, 0.3f)});
  for (Vec2 p : {Vec2(-0.12f, 0.2f), Vec2(0.12f, 0.1f), Vec2(-0.02f, -0.13f)})
    m.Lathe({p.x, 0.08f, p.y}, {{0.09f, 0}, {0.09f, 0.04f}, {0.07f, 0.05f}}, Shiny(Coral));
  for (Vec2 p : {Vec2(0.06f, 0.28f), Vec2(-0.07f, 0.02f)})
    m.Ball({p.x, 0.115f, p.y}, {0.05f, 0.02f, 0.03f}, Leaf);
}

void Omelette(MeshBuilder& m) {
  Dish(m);
  m.Ball({0, DishTop, 0.05f}, {0.36f, 0.05f, 0.3f}, White, 0.12f);
  m.Ball({0.02f, DishTop + 0.05f, 0.06f}, {0.13f, 0.08f, 0.13f}, Shiny(Gold));
  // The scale acts on the height passed to Bacon too, so its 0.08 becomes 0.064 here.
  auto bacon = m.At({0, 0, -0.24f}, 0, 0.8f);
  Bacon(m, 0.08f);
}

void Pancakes(MeshBuilder& m) {
  Dish(m);
  // The pancakes are 0.1 high and 0.1 apart, so they lie on one another. The small random shifts
  // keep the stack from looking turned on a lathe, and the two shades tell the layers apart.
  for (int i = 0; i < 4; i++)
    m.Lathe({m.dice.Around(0.03f), DishTop + float(i) * 0.1f, m.dice.Around(0.03f)},
            {{0.32f, 0}, {0.37f, 0.03f}, {0.36f, 0.08f}, {0.31f, 0.1f}},
            i % 2 ? Crust : Lerp(Crust, Grain, 0.35f));
  m.Lathe({0, DishTop + 0.39f, 0}, {{0.27f, 0}, {0.24f, 0.03f}}, Shiny(Lerp(Crust, Chocolate, 0.45f)));
  // The runs of syrup start within the pool, bend over the edge and hang down outside the stack.
  // Their heights count from the ground and not from DishTop, so they must be adjusted if the dish
  // changes.
  for (float angle : {-1.7f, -0.6f, 0.6f, 2.6f})
    m.Tube({{std::cos(angle) * 0.24f, 0.475f, std::sin(angle) * 0.24f, 0.05f},
            {std::cos(angle) * 0.37f, 0.43f, std::sin(angle) * 0.37f, 0.045f},
            {std::cos(angle) * 0.38f, 0.26f, std::sin(angle) * 0.38f, 0.045f}},
           Shiny(Lerp(Crust, Chocolate, 0.45f)), 7);
  auto pat = m.At({0, DishTop + 0.41f, 0}, 30);
  m.Box(Vec3(0), {0.17f, 0.08f, 0.17f}, Shiny(Butter), 0.025f);
}

// A darker shade of the cloth, used for the sack's band and, for some animals, for the patch
// behind them as well.
Color BandOf(Color cloth) { return Lerp(cloth, Ink, 0.35f); }

// Who eats it stands on the front of the sack, before a colour that lets them stand out.
void Feed(MeshBuilder& m, Color cloth, std::string_view animal, float size, Color behind) {
  Sack(m, Lerp(cloth, Cream, 0.3f), BandOf(cloth));
  m.Ball({0, 0.3f, -0.3f}, {0.3f, 0.27f, 0.1f}, behind);
  // The animal is turned by 30 degrees to be seen half from the side, and flattened to about a
  // third of its depth. It starts just in front of the patch, which reaches z -0.4. The size is
  // chosen per animal, because their models differ.
  auto sign = m.Tilted({0, 0.1f, -0.41f}, {-7, -30, 0}, {size, size, size * 0.35f});
  Build(m, animal);
}

void Sugar(MeshBuilder& m) {
  Sack(m, White, Teal);
  // The third cube is at 0.18 on cubes of 0.19, so it rests on the other two without a gap.
  for (Vec3 p : {Vec3(-0.14f, 0, 0), Vec3(0.1f, 0, 0.02f), Vec3(-0.02f, 0.18f, 0)}) {
    auto cube = m.At(p + Vec3(0.02f, 0, -0.46f), p.x * 60);
    m.Box(Vec3(0), Vec3(0.19f), White, 0.03f);
  }
}

void Seeds(MeshBuilder& m) {
  Sack(m, Lerp(LightWood, Cream, 0.35f), Gold);
  auto sign = m.Tilted({0, 0.04f, -0.44f}, {-4, 0, 0}, Vec3(0.56f));
  Build(m, "sunflower");
}

// Builders that need colours or sizes are wrapped in lambdas that capture nothing. Variants of a
// dish are made here, by their arguments, and not as builders of their own.
constexpr ModelEntry kFoodModels[] = {
    {"bread", [](MeshBuilder& m) { Loaf(m, Crust); }},
    {"cornbread", CornBread},
    {"carrot_bread",
     [](MeshBuilder& m) {
       Loaf(m, Lerp(Crust, Orange, 0.5f));
       // The loaf's tilt ended with Loaf, so the carrot is placed in the model's axes, in front of
       // the crust.
       auto carrot = m.Tilted({0.1f, 0.3f, -0.22f}, {0, 0, 20}, Vec3(0.45f));
       Build(m, "carrot");
     }},
    {"cookies", Cookies},
    {"pumpkin_pie", PumpkinPie},
    {"hamburger", Hamburger},
    {"sandwich", Sandwich},
    {"pizza", Pizza},
    {"pancakes", Pancakes},
    {"cream", [](MeshBuilder& m) { Tub(m, Teal, White); }},
    {"yogurt", [](MeshBuilder& m) { Tub(m, Blossom, Lerp(White, Blossom, 0.3f)); }},
    {"frozen_yogurt", FrozenYogurt},
    {"cheese", Cheese},
    {"butter", ButterPack},
    {"ice_cream", [](MeshBuilder& m) { IceCream(m, Lerp(White, Grain, 0.15f), Gold); }},
    {"strawberry_ice_cream", [](MeshBuilder& m) { IceCream(m, Blossom, Coral); }},
    {"chocolate_ice_cream", [](MeshBuilder& m) { IceCream(m, Lerp(Chocolate, Fawn, 0.4f), Chocolate); }},
    {"french_fries", Fries},
    {"potato_chips", Chips},
    {"mashed_potatoes", Mash},
    {"popcorn", [](MeshBuilder& m) { Popcorn(m, Coral, White); }},
    {"spicy_popcorn",
     [](MeshBuilder& m) {
       Popcorn(m, Ink, Lerp(Coral, Gold, 0.4f));
       // The sign is added after the popcorn and is flattened like the fruit on the bottles.
       auto pepper = m.Tilted({0, 0.14f, -0.3f}, Vec3(0), {0.34f, 0.34f, 0.12f});
       Build(m, "pepper");
     }},
    {"carrot_juice", [](MeshBuilder& m) { Drink(m, Orange, "carrot"); }},
    {"tomato_juice", [](MeshBuilder& m) { Drink(m, Coral, "tomato"); }},
    {"syrup", [](MeshBuilder& m) { Bottle(m, Lerp(Crust, Chocolate, 0.6f), Gold, Butter); }},
    {"beer", Beer},
    {"wine", Wine},
    {"strawberry_jam", [](MeshBuilder& m) { Preserve(m, Coral, "strawberry"); }},
    {"grape_jam", [](MeshBuilder& m) { Preserve(m, Plum, "grape"); }},
    {"honey", [](MeshBuilder& m) { Jar(m, Gold, Grain); }},
    {"cake_cream", CreamCake},
    {"carrot_cake", CarrotCake},
    {"chocolate_cake", ChocolateCake},
    {"cheesecake", CheeseCake},
    {"caramel", [](MeshBuilder& m) { Cubes(m, Lerp(Crust, Chocolate, 0.3f), 0.4f); }},
    {"candy", [](MeshBuilder& m) { Candy(m, Coral); }},
    {"pumpkin_candy", [](MeshBuilder& m) { Candy(m, Orange); }},
    {"lollipop", Lollipop},
    {"marshmallow", Marshmallows},
    {"chocolate_beans", ChocolateBeans},
    {"bacon", [](MeshBuilder& m) { Bacon(m, 0); }},
    {"bacon_omelette", Omelette},
    {"ham", Ham},
    {"pork", [](MeshBuilder& m) { Chop(m, false); }},
    {"pork_chops",
     [](MeshBuilder& m) {
       // Chop brings no dish for raw meat, so it is laid here first. The chop is then raised by
       // 0.06 and shrunk to 0.85 to fit on it.
       Dish(m);
       auto chop = m.At({0, 0.06f, 0}, 0, 0.85f);
       Chop(m, false);
     }},
    {"grilled_pork_chops", [](MeshBuilder& m) { Chop(m, true); }},
    {"cow_feed", [](MeshBuilder& m) { Feed(m, Coral, "cow", 0.58f, BandOf(Coral)); }},
    {"chicken_feed", [](MeshBuilder& m) { Feed(m, Gold, "hen", 1.06f, White); }},
    {"sheep_feed", [](MeshBuilder& m) { Feed(m, Teal, "sheep", 0.7f, BandOf(Teal)); }},
    {"duck_feed", [](MeshBuilder& m) { Feed(m, DeepWater, "duck", 1.06f, BandOf(DeepWater)); }},
    {"food_for_pig", [](MeshBuilder& m) { Feed(m, Blossom, "pig", 0.78f, White); }},
    {"cane_sugar", Sugar},
    {"sunflower_seeds", Seeds},
};

}  // namespace

ModelList Food() { return kFoodModels; }

}  // namespace game
