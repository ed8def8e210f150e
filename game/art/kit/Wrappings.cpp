/*
 * Builds small vessels and packaging in the builder's current frame, standing on y = 0, so a
 * caller places them by opening a frame first. The round ones are outlines turned on a lathe, some
 * smoothed by Curve, with caps, labels and frills as further turned pieces. The square one is
 * lofted stripe by stripe.
 */
#include "game/art/kit/Wrappings.h"

namespace game {

using namespace palette;

Paint Shiny(Color color) { return {color * Color{0.92f, 0.88f, 0.9f}, color, Surface::Glossy}; }

void Bottle(MeshBuilder& m, Color inside, Color cap, Color label) {
  m.Lathe(
      Vec3(0),
      Curve<Vec2>(
          {{0.17f, 0}, {0.235f, 0.05f}, {0.24f, 0.5f}, {0.2f, 0.64f}, {0.115f, 0.77f}, {0.11f, 0.88f}}, 3),
      Shiny(inside));
  m.Lathe({0, 0.85f, 0}, {{0.14f, 0}, {0.155f, 0.02f}, {0.155f, 0.13f}, {0.12f, 0.16f}}, cap);
  // The first and last rings, at 0.236, lie just inside the bottle's wall and the middle ones, at
  // 0.252, just outside, so the label's edges leave no gap.
  m.Lathe({0, 0.15f, 0}, {{0.236f, 0}, {0.252f, 0.01f}, {0.252f, 0.27f}, {0.236f, 0.28f}}, label);
}

void Jar(MeshBuilder& m, Color inside, Color lid) {
  m.Lathe(Vec3(0),
          Curve<Vec2>({{0.26f, 0}, {0.33f, 0.07f}, {0.34f, 0.46f}, {0.28f, 0.6f}, {0.26f, 0.64f}}, 3),
          Shiny(inside));
  m.Lathe({0, 0.14f, 0}, {{0.338f, 0}, {0.352f, 0.01f}, {0.352f, 0.29f}, {0.338f, 0.3f}}, White);
  m.Lathe({0, 0.6f, 0}, {{0.3f, 0}, {0.345f, 0.02f}, {0.345f, 0.1f}, {0.31f, 0.15f}, {0.15f, 0.17f}}, lid);
}

void Sack(MeshBuilder& m, Color cloth, Color ribbon) {
  m.Lathe(Vec3(0),
          Curve<Vec2>({{0.28f, 0}, {0.38f, 0.1f}, {0.39f, 0.34f}, {0.27f, 0.58f}, {0.14f, 0.68f}}, 3),
          {cloth * Color{0.9f, 0.87f, 0.87f}, cloth});
  m.Lathe({0, 0.72f, 0}, {{0.13f, 0}, {0.25f, 0.13f}, {0.2f, 0.14f}, {0.08f, 0.05f}}, cloth);
  m.Ring({0, 0.71f, 0}, 0.145f, 0.04f, ribbon);
}

void Dish(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.28f, 0}, {0.32f, 0.025f}, {0.5f, 0.08f}, {0.49f, 0.1f}, {0.36f, 0.065f}, {0, 0.06f}},
          {White * Color{0.93f, 0.92f, 0.95f}, White});
}

void Bowl(MeshBuilder& m, Color color) {
  m.Lathe(
      Vec3(0),
      {{0.2f, 0}, {0.22f, 0.04f}, {0.36f, 0.16f}, {0.44f, 0.36f}, {0.45f, 0.4f}, {0.41f, 0.4f}, {0.3f, 0.3f}},
      {color * Color{0.9f, 0.88f, 0.9f}, color, Surface::Glossy});
}

void PaperBox(MeshBuilder& m, Color stripes) {
  constexpr int Stripes = 5;
  constexpr float Foot = 0.22f, Rim = 0.31f, Thick = 0.03f;  // half the box's width below and above
  for (int side = 0; side < 4; side++) {
    // The frame ends with each pass, so the turns of 0 to 270 degrees don't add up.
    auto wall = m.At(Vec3(0), float(side) * 90);
    for (int i = 0; i < Stripes; i++) {
      auto at = [&](float share, float y, float in) {
        // Walls lean outwards, and the taller odd stripes go on leaning above BoxTop. Across the
        // wall, `share` 0 to 5 becomes -1 to 1 half widths: stripe 2 spans -0.2 to 0.2.
        const float half = Foot + (Rim - Foot) * y / BoxTop;
        return Vec3((share * 2 / Stripes - 1) * half, y, -half + in);
      };
      const float a = float(i), b = a + 1, top = BoxTop + (i % 2 ? 0.04f : 0);
      Solid stripe;
      stripe.Loft(std::vector<std::vector<Vec3>>{
          {at(a, 0, 0), at(b, 0, 0), at(b, 0, Thick), at(a, 0, Thick)},
          {at(a, top, 0), at(b, top, 0), at(b, top, Thick), at(a, top, Thick)}});
      m.Add(stripe, i % 2 ? stripes : White);
    }
  }
}

}  // namespace game
