// What sails, flies and rolls. Boats lie in the water: y = 0 is its surface.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// A boat's body, open above, with its upper edge swept up at both ends.
struct Hull {
  // The body runs along x with the bow at +x. Point gives the side with z of 0 or more, and the
  // other one is its mirror image.
  float length, width, depth, height;  // depth below, height above the water
  Color planks, stripe, inside;

  // `along` goes from the stern, -1, to the bow, 1; `up` from the keel, 0, to the edge, 1; `in` from the
  // outer side inwards.
  Vec3 Point(float along, float up, float in) const {
    // The half width is greatest a little behind the middle. At the stern nearly half of it is
    // left, which is why the back needs a wall, and from about t = 0.92 on nothing remains but the
    // 0.015 added at the end. The limit of 0 matters there: a power of a negative number would be
    // no number.
    const float t = along;
    // Round at the stern, pointed at the bow.
    const float narrowing = std::max(0.f, 1 - std::pow(std::abs(t * 0.98f + 0.1f), 2.6f)),
                wide = width / 2 * std::pow(narrowing, t > 0 ? 0.62f + 0.4f * t : 0.62f) + 0.015f;
    // Amidships the edge is at `height`, at the stern at 1.55 times and at the bow at 1.9 times
    // that.
    const float top = height * (1 + 0.55f * t * t + (t > 0 ? 0.35f * t * t * t : 0));
    // The width is 0 at the keel and already 73 percent half way up, which gives a full belly. A
    // negative `in` stands out from the planks.
    const float y = glm::mix(-depth, top, up), w = (wide - in) * std::pow(up, 0.45f);
    // The bow leans forward by up to 12 percent at the edge. Near it `in` can exceed the width;
    // the limit of 0 lets both sides meet in the middle instead of crossing.
    return {t * length / 2 + (t > 0 ? 0.12f * up * t * length / 2 : 0), y, std::max(w, 0.f)};
  }
};

constexpr int kFrames = 12, kRibs = 6, kPlainRibs = 2;
constexpr Vec3 kOtherSide(1, 1, -1);
// Twelve sections have thirteen frames: 0 is the stern at -1, 6 the middle and 12 the bow at 1.
float FrameAt(int i) { return 2 * float(i) / kFrames - 1; }

// Both sides of a hull, from one height to another.
void Planks(MeshBuilder& m, const Hull& hull, float low, float high, float in, Color color, bool inside) {
  const int ribs = m.full ? kRibs : kPlainRibs;
  Solid side;
  for (int i = 0; i < kFrames; i++) {
    const float a = FrameAt(i), b = FrameAt(i + 1);
    for (int k = 0; k < ribs; k++) {
      const float u = glm::mix(low, high, float(k) / float(ribs)),
                  v = glm::mix(low, high, float(k + 1) / float(ribs));
      // Mirroring a face reverses the order of its corners, and so does showing it from within.
      // Doing both cancels out, so the outer face on one side and the inner one on the other share
      // an order.
      for (float z : {-1.f, 1.f}) {
        const Vec3 s(1, 1, z), p = hull.Point(a, u, in) * s, q = hull.Point(b, u, in) * s,
                               r = hull.Point(b, v, in) * s, t = hull.Point(a, v, in) * s;
        (z > 0) != inside ? side.Quad(p, q, r, t) : side.Quad(t, r, q, p);
      }
    }
  }
  m.Add(side, color, true);
}

// The flat back of a boat.
void Stern(MeshBuilder& m, const Hull& hull) {
  Solid stern;
  for (int k = 0; k < kRibs; k++) {
    // At the keel both points coincide, so the lowest strip is really a triangle.
    const Vec3 low = hull.Point(-1, float(k) / kRibs, 0), high = hull.Point(-1, float(k + 1) / kRibs, 0);
    stern.Quad(low * kOtherSide, low, high, high * kOtherSide);
  }
  m.Add(stern, hull.planks, true);
  const Vec3 corner = hull.Point(-1, 1, 0) + Vec3(0, 0.02f, 0);
  m.Beam(corner * kOtherSide, corner, 0.09f, 0.06f, LightWood);
}

void Deck(MeshBuilder& m, const Hull& hull) {
  Solid deck;
  for (int i = 0; i < kFrames; i++) {
    // The deck reaches to 0.04 from the outer side and the inner planks lie at 0.05, beginning
    // lower at 0.5, so the joint between them is closed. On the ship this puts the deck at y =
    // 0.19 amidships.
    const Vec3 p = hull.Point(FrameAt(i), 0.62f, 0.04f), q = hull.Point(FrameAt(i + 1), 0.62f, 0.04f);
    deck.Quad(p, q, q * kOtherSide, p * kOtherSide);
  }
  m.Add(deck, hull.inside, true);
}

void Body(MeshBuilder& m, const Hull& hull) {
  Planks(m, hull, 0, 0.62f, 0, hull.planks, false);
  // The stripe stands out by 0.012 between two runs of planks. The limits 0.62 and 0.8 have to
  // agree with its neighbours, or a slit opens.
  Planks(m, hull, 0.62f, 0.8f, -0.012f, hull.stripe, false);
  Planks(m, hull, 0.8f, 1, 0, hull.planks, false);
  Planks(m, hull, 0.5f, 1, 0.05f, hull.inside, true);
  Stern(m, hull);
  Deck(m, hull);
  // The strip goes from 0.025 outside to 0.065 inside, which is 0.09 wide with its middle at 0.02:
  // the same place and width as the band used with full detail.
  const auto edge = [&](int i, float in) { return hull.Point(FrameAt(i), 1, in) + Vec3(0, 0.03f, 0); };
  Solid flat;  // a plain band would leave out every other bend, and give a small boat corners
  for (int i = 0; i < kFrames; i++)
    for (const Vec3 side : {Vec3(1), kOtherSide})
      flat.Quad(edge(i, -0.025f) * side, edge(i + 1, -0.025f) * side, edge(i + 1, 0.065f) * side,
                edge(i, 0.065f) * side);
  if (!m.full) return m.Add(flat, LightWood, true);
  for (float z : {-1.f, 1.f}) {
    std::vector<Vec3> line;
    for (int i = 0; i <= kFrames; i++)
      line.push_back(hull.Point(FrameAt(i), 1, 0.02f) * Vec3(1, 1, z) + Vec3(0, 0.02f, 0));
    m.Band(line, {0, 1, 0}, 0.09f, 0.06f, LightWood);
  }
}

void HullFoam(MeshBuilder& m, const Hull& hull) {
  // The share of the height at which the planks cross y = 0 amidships, about 0.31 for the ship.
  // Only the outline seen from above is taken from there.
  const float waterline = hull.depth / (hull.depth + hull.height);
  std::vector<Vec2> edge;
  for (const float side : {-1.f, 1.f}) {
    for (int i = 0; i <= kFrames; i++) {
      // The first side runs from stern to bow and the second one back, so the points make a single
      // loop round the boat.
      const Vec3 planks = hull.Point(FrameAt(i) * -side, waterline, 0);
      edge.push_back({planks.x * 1.05f, side * (planks.z + m.dice.Between(0.05f, 0.13f))});
    }
  }
  Foam(m, edge);
}

void Cabin(MeshBuilder& m, Color trim) {
  m.Box(Vec3(0), {0.78f, 0.62f, 0.7f}, Cream, 0.03f);
  for (float turn : {0.f, -90.f, 180.f, 90.f}) {
    auto side = m.At(Vec3(0), turn);
    // The cabin is 0.78 long and 0.7 wide, so windows in the end walls lie further out, at 0.39
    // instead of 0.35.
    auto wall = m.At({0, 0.2f, std::abs(turn) == 90 ? -0.39f : -0.35f});
    Window(m, {0.3f, 0.28f});
  }
  auto roof = m.Tilted({0, 0.62f, 0}, {0, 0, -4});
  m.Box(Vec3(0), {1.0f, 0.1f, 0.9f}, trim, 0.04f);
  // Four boards with their middles 0.25 apart and 0.23 wide, which leaves a narrow groove between
  // them.
  for (int i = 0; i < 4; i++)
    m.Box({0.375f - 0.25f * float(i), 0.08f, 0}, {0.23f, 0.05f, 0.88f}, m.Vary(trim, 0.7f), 0.02f);
}

// Striped, and blown out to one side.
void Sail(MeshBuilder& m, Color trim) {
  constexpr int kStripes = 7;
  // The sail narrows to a point at up = 1. Its belly follows a sine, so it is deepest in the
  // middle and flat at both edges, and it fades towards the top.
  const auto at = [](float up, float along) {
    const float y = 0.95f + up * 1.65f, reach = (1 - up) * 1.2f;
    return Vec3(0.45f + along * reach, y + along * (1 - up) * 0.08f,
                -0.28f * std::sin(along * 3.1416f) * (1 - up));
  };
  for (int i = 0; i < kStripes; i++) {
    const float low = float(i) / kStripes, high = float(i + 1) / kStripes;
    Solid cloth;
    for (int k = 0; k < 6; k++)
      cloth.Quad(at(low, float(k) / 6), at(low, float(k + 1) / 6), at(high, float(k + 1) / 6),
                 at(high, float(k) / 6));
    // With seven stripes both the lowest and the topmost are white.
    m.Add(cloth, i % 2 ? trim : White, true);
  }
}

void Ship(MeshBuilder& m, Color trim) {
  const Hull hull{3.4f, 1.35f, 0.19f, 0.42f, LightWood, trim, Lerp(LightWood, Wood, 0.5f)};
  Body(m, hull);
  HullFoam(m, hull);
  {
    auto cabin = m.At({-0.75f, 0.24f, 0});
    Cabin(m, trim);
  }
  m.Point("Lamp", {-0.1f, 0.8f, 0});
  m.Tube({{0.4f, 0.2f, 0, 0.06f}, {0.4f, 2.75f, 0, 0.04f}}, DarkWood, 9);
  m.Beam({0.45f, 0.85f, 0}, {1.72f, 0.95f, 0}, 0.06f, 0.06f, DarkWood);
  Sail(m, trim);
  {
    const Vec2 flag[] = {{0, 0}, {0.45f, 0.1f}, {0, 0.24f}};
    // Turned half round, so the flag flies towards the stern, away from the sail. Its upper end,
    // 2.74, stays just below the top of the mast.
    auto top = m.Tilted({0.4f, 2.5f, 0}, {0, 180, 0});
    m.Plate(flag, 0.025f, {Gold, Surface::Cloth}, 0.005f);
  }
  {
    auto crate = m.At({0.95f, 0.22f, 0.12f}, 8);
    Crate(m, {0.4f, 0.22f, 0.32f}, "tomato");
  }
  auto barrel = m.At({0.05f, 0.2f, 0.3f});
  Barrel(m, 0.4f);
}

void RowBoat(MeshBuilder& m) {
  Body(m, {1.3f, 0.56f, 0.06f, 0.17f, Wood, LightWood, Wood});
  for (float x : {-0.25f, 0.2f}) m.Box({x, 0.13f, 0}, {0.14f, 0.04f, 0.46f}, LightWood, 0.01f);
  m.Beam({-0.35f, 0.24f, 0.12f}, {0.55f, 0.22f, 0.3f}, 0.035f, 0.035f, LightWood);
  m.Box({0.6f, 0.2f, 0.31f}, {0.2f, 0.03f, 0.1f}, LightWood, 0.01f);
}

void Buoy(MeshBuilder& m) {
  FoamRing(m, 0.36f);
  // Sunk so that the widest part, 0.08 to 0.14, lies at the surface, inside the ring of foam. The
  // coloured pieces share their radius where they meet, so there is no step between them.
  auto floating = m.At({0, -0.12f, 0});
  m.Lathe(Vec3(0), {{0.2f, 0}, {0.28f, 0.08f}, {0.28f, 0.14f}, {0.24f, 0.2f}}, Shiny(White));
  m.Lathe(Vec3(0), {{0.24f, 0.2f}, {0.16f, 0.34f}}, Shiny(Coral));
  m.Lathe(Vec3(0), {{0.16f, 0.34f}, {0.09f, 0.5f}, {0.07f, 0.56f}}, Shiny(White));
  m.Ball({0, 0.61f, 0}, Vec3(0.08f), {Gold, Surface::Glow});
}

void Plane(MeshBuilder& m) {
  auto body = m.At({0, 0.62f, 0});
  const Paint red = Shiny(Coral), cream = Shiny(White);
  m.Tube(Curve<Vec4>({{0, 0, -1.0f, 0.22f},
                      {0, 0.02f, -0.7f, 0.33f},
                      {0, 0.04f, 0, 0.34f},
                      {0, 0.12f, 0.8f, 0.17f},
                      {0, 0.18f, 1.2f, 0.07f}}),
         red, 16);
  m.Tube({{0, 0, -1.02f, 0.2f}, {0, 0, -1.1f, 0.2f}, {0, 0, -1.16f, 0.08f}}, Gold, 12);
  m.Ball({0, 0.3f, -0.12f}, {0.2f, 0.2f, 0.32f},
         {Lerp(Glass, Water, 0.2f), Lerp(Glass, White, 0.5f), Surface::Glossy});
  for (float y : {-0.16f, 0.56f}) {
    m.Box({0, y, -0.28f}, {2.7f, 0.08f, 0.56f}, cream, 0.035f);
    // The red tips enclose the ends of the wing and are slightly larger on every side, so the two
    // surfaces never coincide and flicker.
    for (float x : {-1.f, 1.f}) m.Box({x * 1.16f, y - 0.005f, -0.28f}, {0.42f, 0.09f, 0.57f}, red, 0.035f);
  }
  for (float x : {-1.05f, -0.42f, 0.42f, 1.05f})
    for (float z : {-0.45f, -0.1f}) m.Tube({{x, -0.12f, z, 0.025f}, {x, 0.58f, z, 0.025f}}, LightWood, 6);
  m.Box({0, 0.16f, 1.05f}, {0.95f, 0.05f, 0.3f}, cream, 0.02f);
  {
    // A plate is drawn in x and y; the turn makes its x run towards the tail. The shift is half
    // its thickness and centres the fin.
    auto fin = m.At({0.025f, 0, 0}, -90);
    const Vec2 tail[] = {{0.85f, 0.18f}, {1.25f, 0.18f}, {1.32f, 0.62f}, {1.12f, 0.64f}};
    m.Plate(tail, 0.05f, red, 0.015f);
  }
  for (float x : {-0.3f, 0.3f}) {
    m.Tube({{x * 0.6f, -0.2f, -0.4f, 0.03f}, {x, -0.45f, -0.45f, 0.03f}}, DarkWood, 6);
    // The tyres reach 0.62 below the body's frame, which stands at 0.62, so the plane rests on the
    // ground.
    m.Tube({{x - 0.05f, -0.46f, -0.45f, 0.16f}, {x + 0.05f, -0.46f, -0.45f, 0.16f}}, Ink, 12);
    m.Tube({{x - 0.06f, -0.46f, -0.45f, 0.06f}, {x + 0.06f, -0.46f, -0.45f, 0.06f}}, Gold, 8);
  }
  // A part with its origin on the shaft, so that turning it spins the blades in place.
  auto propeller = m.Part("Propeller", {0, 0, -1.18f});
  m.Ball(Vec3(0), {0.07f, 0.07f, 0.08f}, Shiny(Gold));
  for (float side : {-1.f, 1.f}) m.Ball({0, side * 0.28f, 0}, {0.065f, 0.26f, 0.022f}, LightWood);
}

void Wheel(MeshBuilder& m, Vec3 middle, float radius) {
  // Stands the flat ring up, with its axle along x.
  auto wheel = m.Tilted(middle, {0, 0, 90});
  m.Ring(Vec3(0), radius, radius * 0.16f, DarkWood);
  // Each beam crosses the whole wheel, so three of them, 60 degrees apart, make six spokes.
  for (int i = 0; i < 3; i++)
    m.Beam(Vec3(std::cos(float(i) * 1.047f), 0, std::sin(float(i) * 1.047f)) * radius,
           Vec3(std::cos(float(i) * 1.047f), 0, std::sin(float(i) * 1.047f)) * -radius, 0.03f, 0.03f, Wood);
  m.Ball(Vec3(0), {radius * 0.26f, 0.04f, radius * 0.26f}, Gold);
}

// A handcart with the harvest.
void Cart(MeshBuilder& m) {
  {
    auto box = m.At({0, 0.2f, 0});
    Crate(m, {0.52f, 0.22f, 0.74f}, "pumpkin");
    for (float side : {-1.f, 1.f}) {  // painted boards round it
      m.Box({side * 0.283f, 0.01f, 0}, {0.02f, 0.2f, 0.79f}, Choose, 0.006f);
      m.Box({0, 0.01f, side * 0.393f}, {0.58f, 0.2f, 0.02f}, Choose, 0.006f);
    }
  }
  for (float x : {-0.33f, 0.33f}) {
    Wheel(m, {x, 0.19f, 0.05f}, 0.17f);
    // The shafts draw together towards the front, to x = 0.198, and end within the crossbar that
    // reaches to 0.22.
    m.Beam({x * 0.7f, 0.3f, -0.3f}, {x * 0.6f, 0.42f, -0.85f}, 0.04f, 0.04f, Wood);
  }
  m.Beam({-0.22f, 0.42f, -0.83f}, {0.22f, 0.42f, -0.83f}, 0.045f, 0.045f, LightWood);
  // A leg from the ground into the crate, which holds the cart level on its two wheels.
  m.Box({0, 0, -0.3f}, {0.06f, 0.24f, 0.06f}, Wood);
}

constexpr ModelEntry kVehicleModels[] = {
    {"ship", [](MeshBuilder& m) { Ship(m, Teal); }, {4, 2}},
    {"sailboat", [](MeshBuilder& m) { Ship(m, Coral); }, {4, 2}},
    {"rowboat", RowBoat, {2, 1}},
    {"buoy", Buoy},
    {"plane", Plane, {3, 3}},
    {"cart", Cart, {1, 2}},
};

}  // namespace

ModelList Vehicles() { return kVehicleModels; }

}  // namespace game
