// What is fished.
#include "game/art/Catalogue.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Draws what the sea gives as solid models, together with the fillet, the tackle and the flat
// outlines of what swims under water. Each function fills the MeshBuilder that it gets, and the
// table near the end pairs it with the name under which Fishes hands it out. Ordinary fish share
// Fish and differ only in the FishLook that their table entry passes, while the outlines share
// Shape, which draws each of them twice. Frames from At and Tilted hold as long as their local
// variable lives and build on one another, so the braces around some parts decide what is moved
// along.
struct FishLook {
  Color back, belly, fin;
  // The height also sets how high the fish hangs, and the ratio of width to height flattens its
  // stripes.
  float height, width;  // for a body 0.8 long
  // Colours the spots too, so it matters for a fish with no stripes that is spotted.
  Color stripe;
  // At most 4. With 5 the outermost would sit at 0.5 and -0.46, beyond the body's half length of
  // 0.4, and the root in Fish would be taken of a negative number.
  int stripes;
  bool isSpotted = false;
};

// Swims to the left, seen from its side.
void Fish(MeshBuilder& m, const FishLook& look) {
  // Half sizes. The 0.4 comes back below as 0.16, its square, wherever a point on the skin is
  // worked out, so the two must change together.
  const Vec3 radii(0.4f, look.height / 2, look.width / 2);
  // Keeps the belly at least 0.04 above the ground. A height of 0.62 lifts the middle to 0.35,
  // while one of 0.46 needs just 0.27 and stays at 0.3.
  const float y = std::max(0.3f, look.height / 2 + 0.04f);
  auto body = m.At({-0.06f, y, 0}, 14);
  m.Ball(Vec3(0), radii, {look.belly, look.back, Surface::Glossy});
  for (int i = 0; i < look.stripes; i++) {
    // Spreads the stripes evenly around x = 0.02: three of them stand at -0.22, 0.02 and 0.26. The
    // rim is the share of the full height that the body has left there, about 0.76 at 0.26.
    const float x = (float(i) - float(look.stripes - 1) / 2) * 0.24f + 0.02f,
                rim = std::sqrt(1 - x * x / 0.16f);
    // Stands the ring upright across the body and squeezes its circle to the oval of the body's
    // cross-section.
    auto stripe = m.Tilted({x, 0, 0}, {0, 0, 90}, {1, 1, look.width / look.height});
    // A hair smaller than the body, so that the ring is half sunk in the skin and only its outer
    // part shows.
    m.Ring(Vec3(0), radii.y * rim * 0.99f, 0.022f, look.stripe);
  }
  if (look.isSpotted) {
    // The first number is a distance along the body, the second a share of its half height, so the
    // spots keep their places on fish of other heights.
    for (const Vec2 spot : {Vec2(-0.1f, 0.6f), Vec2(0.12f, 0.35f), Vec2(-0.02f, -0.1f)}) {
      // Solves the ellipsoid for its depth: the spot at -0.1 and 0.6 gets the root of 1 - 0.0625 -
      // 0.36, or 0.76 of the half width. The sum must stay below 1.
      const float y = spot.y * radii.y, z = std::sqrt(1 - spot.x * spot.x / 0.16f - spot.y * spot.y);
      m.Ball({spot.x, y, -radii.z * z}, {0.085f, 0.06f, 0.03f}, look.stripe);
    }
  }
  const Vec2 tail[] = {{0.3f, 0.05f}, {0.56f, 0.27f}, {0.5f, 0}, {0.56f, -0.27f}, {0.3f, -0.05f}};
  // Its heights follow the body's half height, so that the fin stays rooted in flat and tall fish
  // alike.
  const Vec2 back[] = {{-0.16f, radii.y * 0.85f},
                       {-0.02f, radii.y + 0.15f},
                       {0.22f, radii.y + 0.08f},
                       {0.24f, radii.y * 0.7f}};
  {
    // Half of the plates' thickness, which centres them on the body. The block ends this shift
    // before the side fin sets its own frame.
    auto middle = m.At({0, 0, 0.025f});
    m.Plate(tail, 0.05f, look.fin);
    m.Plate(back, 0.05f, look.fin);
  }
  {
    // Only the side that faces the eye, at -z, gets a fin; it starts just outside the widest part
    // of the body.
    auto fin = m.Tilted({0.02f, -0.05f, -radii.z - 0.01f}, {0, -20, -30});
    m.Ball({0.08f, 0, 0}, {0.1f, 0.055f, 0.02f}, look.fin);
  }
  // The same ellipsoid again. The height of 0.2 would take away 0.04; taking 0.05 sets the eye
  // slightly deeper, so that it does not hang off a narrow head.
  const float eye = -0.255f, side = -radii.z * std::sqrt(1 - eye * eye / 0.16f - 0.05f);
  m.Ball({eye, radii.y * 0.2f, side}, {0.06f, 0.06f, 0.035f}, White);
  // Pushed further out than the white, which would otherwise swallow it.
  m.Ball({eye - 0.008f, radii.y * 0.2f, side - 0.025f}, {0.044f, 0.044f, 0.02f}, Shiny(Ink));
}

void OctopusCatch(MeshBuilder& m) {
  const Color skin = Lerp(Lilac, Coral, 0.45f);
  m.Lathe({0, 0.26f, 0},
          Curve<Vec2>({{0.2f, 0}, {0.24f, 0.14f}, {0.3f, 0.36f}, {0.2f, 0.58f}, {0.02f, 0.66f}}, 3),
          Shiny(skin));
  for (int i = 0; i < 8; i++) {
    // Eighths of a turn in radians, begun half a step aside, so that no arm points straight ahead
    // and the face stays clear between two of them.
    const float a = float(i) * 0.785f + 0.39f;
    // The frame wants degrees. The arm is then drawn once along x and the turn carries it around.
    auto arm = m.At(Vec3(0), glm::degrees(a));
    m.Tube(Curve<Vec4>({{0.1f, 0.32f, 0, 0.09f},
                        {0.27f, 0.1f, 0, 0.07f},
                        {0.42f, 0.06f, 0.03f, 0.05f},
                        {0.5f, 0.16f, 0.06f, 0.02f}},
                       3),
           skin, 8);
  }
  for (float x : {-0.1f, 0.1f}) {
    m.Ball({x, 0.52f, -0.25f}, {0.06f, 0.07f, 0.04f}, White);
    m.Ball({x, 0.52f, -0.285f}, {0.033f, 0.042f, 0.02f}, Shiny(Ink));
  }
}

void Puffer(MeshBuilder& m) {
  m.Ball({0, 0.42f, 0}, Vec3(0.36f), {White, Grain, Surface::Glossy});
  for (int i = 0; i < 34; i++) {
    // Spreads the spines evenly: equal steps in height cut a ball into bands of equal area, and
    // 2.4 radians, nearly the golden angle, keeps neighbours from lining up. Heights run from 0.97
    // down to -0.97, never quite to the poles.
    const float y = 1 - 2 * (float(i) + 0.5f) / 34, out = std::sqrt(1 - y * y), a = float(i) * 2.4f;
    const Vec3 way(std::cos(a) * out, y, std::sin(a) * out);
    // Starts at 0.34, inside the ball of 0.36, so that no gap opens at the root, and tapers to a
    // point at 0.44.
    m.Tube({Vec4(Vec3(0, 0.42f, 0) + way * 0.34f, 0.03f), Vec4(Vec3(0, 0.42f, 0) + way * 0.44f, 0.004f)},
           Lerp(Gold, Wood, 0.3f), 5);
  }
  for (float x : {-0.15f, 0.15f}) {
    m.Ball({x, 0.52f, -0.31f}, {0.075f, 0.08f, 0.04f}, White);
    m.Ball({x, 0.52f, -0.345f}, {0.04f, 0.046f, 0.02f}, Shiny(Ink));
  }
  m.Ball({0, 0.38f, -0.36f}, {0.06f, 0.04f, 0.03f}, Coral);
  for (float x : {-1.f, 1.f}) m.Ball({x * 0.4f, 0.4f, 0}, {0.11f, 0.08f, 0.03f}, Orange);
}

void Starfish(MeshBuilder& m) {
  // Built flat with its top at +y, then tipped up so that the top turns to the eye.
  auto lying = m.Tilted({0, 0.46f, 0}, {-68, 0, 0});
  std::vector<std::vector<Vec3>> rings;
  // Share of the outline and height for each ring, from the underside over the rim to the middle.
  // The last one shrinks to 0.02, which all but closes the top.
  for (Vec2 step :
       {Vec2(0.9f, -0.05f), Vec2(1, 0), Vec2(0.85f, 0.06f), Vec2(0.45f, 0.12f), Vec2(0.02f, 0.15f)}) {
    std::vector<Vec3>& ring = rings.emplace_back();
    for (int i = 0; i < 30; i++) {
      // Steps of 12 degrees, so the fivefold cosine peaks at every sixth point and makes five
      // arms. Its base stays between 0 and 1, as the broken power needs, and the power narrows the
      // arms.
      const float a = float(i) * 0.2094f, tip = std::pow(0.5f + 0.5f * std::cos(a * 5), 1.4f);
      // At the rim this gives 0.48 at a tip and 0.17 between two arms.
      const float out = (0.17f + 0.31f * tip) * step.x;
      // Arms get up to 30 percent flatter towards their tips.
      ring.push_back({std::sin(a) * out, step.y * (1 - 0.3f * tip), std::cos(a) * out});
    }
  }
  Solid star;
  star.round = true;
  star.Loft(rings);
  m.Add(star, Shiny(Lerp(Coral, Orange, 0.35f)));
  for (int arm = 0; arm < 5; arm++)
    for (int i = 1; i < 4; i++) {
      // Steps of 72 degrees match the peaks of the outline, so the dots run along the arms. They
      // sink and shrink on the way out, from 0.131 high at 0.1 to 0.083 at 0.3.
      const float a = float(arm) * 1.2566f, out = float(i) * 0.1f;
      m.Ball({std::sin(a) * out, 0.155f - out * 0.24f, std::cos(a) * out}, Vec3(0.03f - 0.004f * float(i)),
             Peach);
    }
}

void Crab(MeshBuilder& m) {
  const Paint shell = Shiny(Lerp(Coral, BarnRed, 0.3f));
  m.Ball({0, 0.27f, 0}, {0.31f, 0.18f, 0.23f}, shell);
  // Everything that is multiplied by the side is mirrored, tilts included.
  for (float side : {-1.f, 1.f}) {
    for (int i = 0; i < 3; i++)
      m.Tube({{side * 0.24f, 0.24f, 0.12f * float(i) - 0.08f, 0.045f},
              {side * 0.42f, 0.27f, 0.15f * float(i) - 0.06f, 0.04f},
              {side * 0.5f, 0.02f, 0.17f * float(i) - 0.05f, 0.015f}},
             shell, 6);
    m.Tube({{side * 0.22f, 0.26f, -0.14f, 0.05f}, {side * 0.36f, 0.36f, -0.26f, 0.05f}}, shell, 7);
    m.Tube({{side * 0.08f, 0.4f, -0.13f, 0.02f}, {side * 0.09f, 0.52f, -0.15f, 0.02f}}, shell, 6);
    m.Ball({side * 0.09f, 0.55f, -0.155f}, Vec3(0.045f), Shiny(Ink));
    // Only the lean is mirrored. Inside this frame both claws have the same shape, with the thick
    // finger at +x.
    auto claw = m.Tilted({side * 0.37f, 0.42f, -0.28f}, {0, 0, -side * 18});
    m.Ball({0, 0.06f, 0}, {0.13f, 0.14f, 0.08f}, shell);
    m.Tube({{-0.08f, 0.13f, 0, 0.055f}, {-0.09f, 0.27f, 0, 0.012f}}, shell, 7);
    m.Tube({{0.07f, 0.13f, 0, 0.065f}, {0.08f, 0.24f, 0, 0.05f}, {0.02f, 0.31f, 0, 0.012f}}, shell, 7);
  }
}

void Lobster(MeshBuilder& m) {
  const Color shell = Lerp(Coral, BarnRed, 0.35f);
  auto turned = m.Tilted({0, 0.12f, 0.02f}, {-28, 24, 0});
  m.Ball({0, 0.06f, -0.05f}, {0.15f, 0.13f, 0.22f}, Shiny(shell));
  // Four rings of the tail, each smaller than the one before and close enough to overlap: they are
  // 0.1 apart and reach 0.08 to either side.
  for (int i = 0; i < 4; i++)
    m.Ball({0, 0.05f, 0.14f + 0.1f * float(i)}, {0.13f - 0.013f * float(i), 0.1f - 0.01f * float(i), 0.08f},
           Shiny(m.Vary(shell, 0.7f)));
  for (float x : {-0.11f, 0.f, 0.11f}) {
    // Turns the outer blades by about 24 degrees. As each lies 0.04 ahead of its own pivot, they
    // spread from the end of the tail like a fan.
    auto fan = m.At({x, 0.04f, 0.54f}, x * 220);
    m.Ball({0, 0, 0.04f}, {0.07f, 0.025f, 0.11f}, Shiny(shell));
  }
  for (float side : {-1.f, 1.f}) {
    for (int i = 0; i < 3; i++)
      m.Tube({{side * 0.1f, 0.03f, 0.1f * float(i) - 0.08f, 0.025f},
              {side * 0.26f, 0.05f, 0.12f * float(i) - 0.08f, 0.022f},
              {side * 0.32f, -0.05f, 0.12f * float(i) - 0.08f, 0.01f}},
             shell, 5);
    m.Tube({{side * 0.1f, 0.06f, -0.2f, 0.035f}, {side * 0.26f, 0.09f, -0.32f, 0.04f}}, shell, 7);
    m.Ball({side * 0.27f, 0.1f, -0.44f}, {0.1f, 0.06f, 0.13f}, Shiny(shell));
    m.Tube({{side * 0.33f, 0.1f, -0.5f, 0.045f}, {side * 0.27f, 0.1f, -0.64f, 0.01f}}, shell, 6);
    m.Tube({{side * 0.22f, 0.1f, -0.5f, 0.035f}, {side * 0.2f, 0.1f, -0.61f, 0.01f}}, shell, 6);
    m.Tube(Curve<Vec4>({{side * 0.04f, 0.13f, -0.22f, 0.012f},
                        {side * 0.1f, 0.3f, -0.3f, 0.01f},
                        {side * 0.22f, 0.36f, -0.2f, 0.006f}},
                       3),
           shell, 4);
    m.Ball({side * 0.07f, 0.16f, -0.2f}, Vec3(0.035f), Shiny(Ink));
  }
}

void Shark(MeshBuilder& m) {
  const Color back = Lerp(DarkStone, DeepWater, 0.3f);
  auto body = m.At({-0.04f, 0.36f, 0}, 14);
  m.Ball(Vec3(0), {0.46f, 0.17f, 0.15f}, {White, back, Surface::Glossy});
  // The snout, in the same paint as the body that it sinks into, so that both read as one shape.
  m.Ball({-0.3f, 0.03f, 0}, {0.22f, 0.1f, 0.1f}, {White, back, Surface::Glossy});
  const Vec2 tail[] = {{0.36f, 0.05f}, {0.66f, 0.38f}, {0.53f, 0.02f}, {0.6f, -0.2f}, {0.36f, -0.05f}};
  const Vec2 sail[] = {{-0.14f, 0.13f}, {0.1f, 0.47f}, {0.14f, 0.12f}};
  const Vec2 flipper[] = {{-0.14f, -0.08f}, {0.1f, -0.36f}, {0.06f, -0.08f}};
  {
    auto middle = m.At({0, 0, 0.025f});
    m.Plate(tail, 0.05f, back);
    m.Plate(sail, 0.06f, back);
  }
  {
    // Nearer to the eye than the tail and the sail, so the flipper stands before the body instead
    // of in its middle.
    auto side = m.At({0, 0, -0.1f});
    m.Plate(flipper, 0.04f, back);
  }
  for (const float x : {-0.16f, -0.11f, -0.06f})
    m.Tube({{x, 0.06f, -0.145f, 0.008f}, {x + 0.01f, -0.04f, -0.15f, 0.008f}}, Ink, 4);
  m.Ball({-0.32f, 0.05f, -0.115f}, {0.03f, 0.034f, 0.02f}, Shiny(Ink));
  for (const float x : {-0.38f, -0.33f, -0.28f})
    m.Tube({{x, -0.045f, -0.1f, 0.018f}, {x, -0.09f, -0.1f, 0.003f}}, White, 4);
}

// In the shell that it grew in.
void Pearl(MeshBuilder& m) {
  const Paint shell(Lerp(Lilac, White, 0.25f), Lerp(Blossom, White, 0.35f), Surface::Glossy);
  // Draws one half of the shell as a fan of ribs. Its frame ends with each call, so both halves
  // lean from the same hinge.
  const auto half = [&](float lean) {
    auto leaning = m.Tilted({0, 0.08f, 0.12f}, {lean, 0, 0});
    for (int rib = -4; rib <= 4; ++rib) {
      // Outer ribs turn up to 66 degrees aside and get shorter, from 0.62 in the middle to 0.33 at
      // the edge, which rounds the fan.
      const float turn = float(rib) * 0.29f, reach = 0.62f - 0.018f * float(rib * rib);
      const Vec3 way(std::sin(turn), std::cos(turn), 0);
      // Ribs are thickest where they merge into a closed bowl. Near the rim they stand about 0.18
      // apart but are just 0.136 thick, which leaves the scallops.
      m.Tube({Vec4(way * 0.06f, 0.03f), Vec4(way * reach * 0.6f + Vec3(0, 0, 0.05f), 0.08f),
              Vec4(way * reach, 0.068f), Vec4(way * reach * 1.09f, 0.025f)},
             shell, 9);
    }
  };
  half(14);
  // Nearly flat, as the lower half on which the pearl rests.
  half(-82);
  m.Ball({0, 0.27f, -0.14f}, Vec3(0.15f), Shiny(Lerp(Cream, White, 0.7f)));
}

// On a board, with a slice of lemon.
void Fillet(MeshBuilder& m) {
  m.Box(Vec3(0), {1, 0.07f, 0.64f}, LightWood, 0.03f);
  m.Ball({0, 0.15f, 0.03f}, {0.43f, 0.13f, 0.23f}, {Coral, Meat});
  for (int i = -2; i <= 2; i++) {
    // Shrinks each pale line with the meat beneath: at 0.26 from the middle 0.8 of the size is
    // left. The full radii are slightly larger than the meat's, so that the lines show on its
    // surface.
    const float x = 0.13f * float(i), share = std::sqrt(1 - x * x / (0.43f * 0.43f));
    m.Ball({x, 0.15f, 0.03f}, {0.022f, 0.136f * share, 0.238f * share}, Cream);
  }
  m.Ball({0.32f, 0.1f, -0.21f}, {0.13f, 0.04f, 0.1f}, Grain);
}

// What the angler needs. The rod lies in a hand that is stretched out.
void AnglingRod(MeshBuilder& m) {
  m.Tube(Curve<Vec4>({{0, 0.02f, 0.12f, 0.026f},
                      {0, 0, -0.25f, 0.024f},
                      {0, 0.02f, -0.6f, 0.02f},
                      {0, 0.1f, -0.95f, 0.014f}}),
         LightWood, 6);
  m.Tube({{0, 0.02f, 0.13f, 0.034f}, {0, 0.01f, -0.06f, 0.034f}}, DarkWood, 6);
  m.Ball({0, -0.04f, -0.1f}, Vec3(0.045f), Shiny(Coral));
  // Must stay equal to the last point of the rod's curve, or whatever is fastened to "Top" parts
  // from the tip.
  m.Point("Top", {0, 0.1f, -0.95f});
}

void AnglingFloat(MeshBuilder& m) {
  m.Ball({0, 0.07f, 0}, Vec3(0.16f), Shiny(Coral));
  // Slightly wider than the red ball and set lower, so that it covers the lower part and leaves a
  // red cap.
  m.Ball({0, 0.03f, 0}, {0.164f, 0.13f, 0.164f}, White);
  m.Tube({{0, 0.16f, 0, 0.025f}, {0, 0.4f, 0, 0.016f}}, Shiny(Gold), 6);
}

// What swims as it shows through the water, from above, with its head at +z.
class Shape {
 public:
  // Dark for the day, on a paler one that shows as a rim of light when the water is dark.
  template <class Draw>
  static void Make(MeshBuilder& m, Draw draw) {
    // Runs the same drawing twice, so a draw function must give the same parts both times. The
    // pale one is 0.028 larger all round; the dark one lies 0.015 higher and hides all of it but
    // that rim.
    draw(Shape(m, Lerp(ShoreWater, White, 0.25f), 0.028f, 0));
    draw(Shape(m, Lerp(DeepWater, Color{0, 0, 0}, 0.85f), 0, 0.015f));
  }
  // As long and as wide as that to each side of its middle, turned by so many degrees.
  void Part(Vec2 middle, float wide, float along, float turn = 0) const {
    auto turned = m_.At({middle.x, 0, middle.y}, turn);
    // Widened by an equal amount on both axes, which keeps the rim about as broad on thin parts as
    // on thick ones.
    m_.Ball({0, height_, 0}, {wide + rim_, 0.015f, along + rim_}, color_);
  }
  // Mirrors a part across the length of the animal; the turn changes its sign along with x. A
  // negative turn sweeps the rear end outwards, as in the fins of the shark.
  void Pair(Vec2 middle, float wide, float along, float turn) const {
    for (const float side : {-1.f, 1.f}) Part({side * middle.x, middle.y}, wide, along, side * turn);
  }
  // All round a middle, with the first one to the front.
  void Arms(Vec2 middle, int count, float wide, float along) const {
    for (int i = 0; i < count; ++i) {
      const float turn = 360 * float(i) / float(count), a = glm::radians(turn);
      // Moved out by its own half length, so that an arm begins at the middle and ends at twice
      // that length: 0.54 for the starfish.
      Part(middle + along * Vec2(std::sin(a), std::cos(a)), wide, along, turn);
    }
  }

 private:
  Shape(MeshBuilder& m, const Color& color, float rim, float height)
      : m_(m), color_(color), rim_(rim), height_(height) {}
  // Borrowed from Make, where a Shape lives no longer than one call of the draw function.
  MeshBuilder& m_;
  Color color_;
  float rim_, height_;
};

void FishShape(MeshBuilder& m) {
  Shape::Make(m, [](const Shape& fish) {
    fish.Part({0, 0.16f}, 0.19f, 0.46f);
    fish.Part({0, -0.26f}, 0.07f, 0.26f);
    fish.Pair({0.08f, -0.52f}, 0.07f, 0.18f, 38);
    fish.Pair({0.2f, 0.16f}, 0.06f, 0.14f, 55);
  });
}

void SharkShape(MeshBuilder& m) {
  Shape::Make(m, [](const Shape& shark) {
    shark.Part({0, 0.1f}, 0.15f, 0.6f);
    shark.Part({0, -0.42f}, 0.05f, 0.34f);
    shark.Pair({0.14f, -0.78f}, 0.05f, 0.2f, -55);
    shark.Pair({0.27f, 0.1f}, 0.08f, 0.26f, -55);
  });
}

void OctopusShape(MeshBuilder& m) {
  Shape::Make(m, [](const Shape& octopus) {
    octopus.Part({0, 0.34f}, 0.23f, 0.3f);
    // Four mirrored pairs make eight arms. Each centre lies 0.36 behind the origin, as far as the
    // arm's half length, so all arms start at one point at the back of the head.
    for (const float turn : {8.f, 27.f, 48.f, 72.f})
      octopus.Pair(0.36f * Vec2(std::sin(glm::radians(turn)), -std::cos(glm::radians(turn))), 0.045f, 0.36f,
                   -turn);
  });
}

void PufferShape(MeshBuilder& m) {
  Shape::Make(m, [](const Shape& puffer) {
    puffer.Part({0, 0.1f}, 0.34f, 0.36f);
    puffer.Arms({0, 0.1f}, 14, 0.025f, 0.23f);
    puffer.Part({0, -0.42f}, 0.1f, 0.16f);
  });
}

void StarfishShape(MeshBuilder& m) {
  Shape::Make(m, [](const Shape& star) {
    star.Part({0, 0}, 0.2f, 0.2f);
    star.Arms({0, 0}, 5, 0.11f, 0.27f);
  });
}

void CrabShape(MeshBuilder& m) {
  Shape::Make(m, [](const Shape& crab) {
    crab.Part({0, 0}, 0.34f, 0.24f);
    // Also moves the legs backwards as they turn: 0.1, -0.04 and -0.18 along the body.
    for (const float turn : {62.f, 90.f, 118.f})
      crab.Pair({0.4f, 0.1f - (turn - 62) / 200}, 0.035f, 0.26f, turn);
    crab.Pair({0.34f, 0.26f}, 0.05f, 0.18f, 35);
    crab.Pair({0.36f, 0.48f}, 0.11f, 0.17f, -20);
  });
}

void LobsterShape(MeshBuilder& m) {
  Shape::Make(m, [](const Shape& lobster) {
    lobster.Part({0, 0.1f}, 0.14f, 0.28f);
    lobster.Part({0, -0.3f}, 0.1f, 0.34f);
    lobster.Pair({0.1f, -0.66f}, 0.07f, 0.14f, -35);
    lobster.Pair({0.2f, 0.05f}, 0.025f, 0.2f, 75);
    lobster.Pair({0.2f, 0.36f}, 0.04f, 0.18f, 40);
    lobster.Pair({0.27f, 0.64f}, 0.1f, 0.2f, -8);
  });
}

// The strings are the keys by which models are asked for, so their spelling has to stay as it is.
// Numbers in the fish entries follow the order of the fields in FishLook.
constexpr ModelEntry kFishModels[] = {
    {"angling_rod", AnglingRod},
    {"angling_float", AnglingFloat},
    {"fish_shape", FishShape},
    {"fish_shark_shape", SharkShape},
    {"fish_octopus_shape", OctopusShape},
    {"fish_pufferfish_shape", PufferShape},
    {"fish_starfish_shape", StarfishShape},
    {"fish_kingcrab_shape", CrabShape},
    {"fish_lobste_shape", LobsterShape},
    {"fillet", Fillet},
    {"fish_sardine",
     [](MeshBuilder& m) {
       Fish(m, {DeepWater, White, Steel, 0.24f, 0.15f, White, 0});
     }},
    {"fish_carp",
     [](MeshBuilder& m) {
       // No stripes, but spots in the stripe colour.
       Fish(m, {White, White, Lerp(Coral, White, 0.35f), 0.34f, 0.22f, Coral, 0, true});
     }},
    {"fish_stonefish",
     [](MeshBuilder& m) {
       Fish(m, {DarkStone, Wood, DarkWood, 0.46f, 0.34f, DarkWood, 2});
     }},
    {"fish_butterflyfish",
     [](MeshBuilder& m) {
       Fish(m, {Grain, White, Gold, 0.62f, 0.14f, Ink, 2});
     }},
    {"fish_octopus", OctopusCatch},
    {"fish_clownfish",
     [](MeshBuilder& m) {
       Fish(m, {Orange, Orange, Coral, 0.42f, 0.22f, White, 3});
     }},
    {"fish_dragonfish",
     [](MeshBuilder& m) {
       Fish(m, {Plum, Lilac, Gold, 0.32f, 0.2f, Gold, 2});
     }},
    {"fish_pufferfish", Puffer},
    {"fish_starfish", Starfish},
    {"fish_shark", Shark},
    {"pearl", Pearl},
    {"fish_kingcrab", Crab},
    {"fish_lobste", Lobster},
};

}  // namespace

ModelList Fishes() { return kFishModels; }

}  // namespace game
