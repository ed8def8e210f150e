// What grows in the mushroom bed, and who looks after it.
#include "game/art/Catalogue.h"
#include "game/art/kit/Round.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// A stem that is a little thicker at its foot.
void Stem(MeshBuilder& m, float radius, float height, Color color) {
  // The foot bulges at a fixed height of 0.06, whatever the stem's height. The next point is at
  // 0.45 of the height, so a stem much shorter than 0.14 would fold its profile back.
  m.Lathe(
      Vec3(0),
      Curve<Vec2>(
          {{radius * 0.7f, 0}, {radius * 1.25f, 0.06f}, {radius, height * 0.45f}, {radius * 0.9f, height}},
          3),
      {color * Color{0.9f, 0.86f, 0.84f}, color});
}

// A domed cap with its gills below.
void Cap(MeshBuilder& m, float y, float radius, float height, Paint paint, Color gills) {
  // `y` is the level of the rim. The gills rise to y + 0.03 around a hole of radius 0.05, so a
  // stem must be wider than that and end higher to close it; the callers let theirs end 0.04 to
  // 0.08 above `y`. The outer edge, at 0.94 of the radius, is tucked inside the dome.
  m.Lathe({0, y - 0.02f, 0}, {{0.05f, 0.05f}, {radius * 0.9f, 0}, {radius * 0.94f, 0.04f}}, gills);
  m.Lathe({0, y, 0},
          Curve<Vec2>({{radius * 0.92f, -0.015f},
                       {radius, height * 0.16f},
                       {radius * 0.84f, height * 0.6f},
                       {radius * 0.42f, height * 0.93f},
                       {0.01f, height}},
                      4),
          paint);
}

void Button(MeshBuilder& m) {
  // The first three numbers are the place, the last is the scale: a full-sized mushroom and one of
  // 0.62 beside it.
  for (const Vec4 p : {Vec4(-0.1f, 0, 0.04f, 1), Vec4(0.3f, 0, -0.14f, 0.62f)}) {
    auto one = m.At(Vec3(p), 0, p.w);
    Stem(m, 0.14f, 0.42f, White);
    Cap(m, 0.36f, 0.37f, 0.36f, Shiny(Lerp(Cream, White, 0.4f)), Lerp(Peach, Wood, 0.35f));
  }
}

// Bent, brown and shrunk.
void Withered(MeshBuilder& m) {
  const Color brown = Lerp(DarkWood, Stone, 0.35f);
  // The last number of each point is the tube's thickness. The stem ends at x 0.08, beside the
  // cap's origin, and the cap tips over further the same way.
  m.Tube(Curve<Vec4>({{-0.2f, 0, 0, 0.12f},
                      {-0.24f, 0.26f, 0, 0.075f},
                      {-0.12f, 0.55f, 0, 0.06f},
                      {0.08f, 0.64f, 0, 0.055f}}),
         {brown, Lerp(brown, Cream, 0.45f)});
  auto cap = m.Tilted({0.16f, 0.6f, 0}, {0, 0, -48});
  m.Lathe(Vec3(0),
          Curve<Vec2>({{0.2f, -0.2f}, {0.25f, -0.2f}, {0.25f, -0.06f}, {0.15f, 0.09f}, {0.01f, 0.13f}}, 3),
          {Lerp(brown, Ink, 0.35f), brown}, 11);
  for (int i = 0; i < 7; i++) {
    // 0.8976 is a seventh of a turn in radians. The folds run just outside the cap's surface, half
    // sunk into it, so a change to the cap's profile must be repeated here.
    const float a = float(i) * 0.8976f;
    m.Tube({Vec4(Round(a, 0.26f, -0.19f), 0.03f), Vec4(Round(a, 0.24f, -0.02f), 0.026f),
            Vec4(Round(a, 0.08f, 0.12f), 0.012f)},
           Lerp(brown, Ink, 0.2f), 5);
  }
}

void PennyBun(MeshBuilder& m) {
  // The belly is widest, 0.27, at a height of 0.1, a shape that Stem cannot give.
  m.Lathe(Vec3(0), Curve<Vec2>({{0.14f, 0}, {0.27f, 0.1f}, {0.25f, 0.28f}, {0.16f, 0.5f}}, 4),
          {Peach, Cream});
  Cap(m, 0.44f, 0.44f, 0.38f, {Lerp(Wood, DarkWood, 0.5f), Lerp(Wood, Crust, 0.5f), Surface::Glossy},
      Lerp(Straw, Cream, 0.4f));
}

// A trumpet with a wavy rim.
void Chanterelle(MeshBuilder& m) {
  // The turn comes from the place: -0.12 gives -24 degrees and 0.28 gives 56, so the two do not
  // show the same side.
  for (const Vec4 p : {Vec4(-0.12f, 0, 0.05f, 1), Vec4(0.28f, 0, -0.12f, 0.66f)}) {
    auto one = m.At(Vec3(p), p.x * 200, p.w);
    std::vector<std::vector<Vec3>> rings;
    // The rings go up the outside to the rim at 0.76 and then down the inside to 0.53, which makes
    // the trumpet hollow. Their order is the order in which the surface is joined.
    for (const Vec2 r :
         {Vec2(0.06f, 0), Vec2(0.1f, 0.12f), Vec2(0.11f, 0.34f), Vec2(0.22f, 0.56f), Vec2(0.4f, 0.72f),
          Vec2(0.41f, 0.76f), Vec2(0.24f, 0.68f), Vec2(0.06f, 0.54f), Vec2(0.01f, 0.53f)}) {
      std::vector<Vec3>& ring = rings.emplace_back();
      for (int i = 0; i < 36; i++) {
        // The wave starts beyond a radius of 0.15 and grows outwards: at 0.4 it is up to 0.065, at
        // 0.11 it is zero, so the stem stays round. Six waves over 36 points give six points each;
        // with 12 points each would fall on a zero of the sine and the rim would be flat.
        const float a = 6.28319f * float(i) / 36, wave = std::max(0.f, r.x - 0.15f) * 0.26f * std::sin(a * 6);
        ring.push_back({std::cos(a) * r.x, r.y + wave, std::sin(a) * r.x});
      }
    }
    Solid trumpet;
    trumpet.Loft(rings);
    m.Add(trumpet, {Orange, Grain, Surface::Glossy});
  }
}

void FlyCap(MeshBuilder& m) {
  Stem(m, 0.13f, 0.52f, White);
  m.Lathe({0, 0.33f, 0}, {{0.13f, 0.05f}, {0.21f, 0}, {0.2f, 0.03f}, {0.12f, 0.08f}}, White);
  Cap(m, 0.48f, 0.43f, 0.42f, Shiny(BarnRed), Cream);
  for (int i = 0; i < 10; i++) {
    // Dot 0 sits on the top. The other nine go once around, since 0.7 is about a ninth of a turn,
    // and alternate between a high, narrow circle and a low, wide one. These pairs follow the dome
    // that Cap draws for 0.43 and 0.42, so they must change with it.
    const float up = i == 0 ? 0.415f : i % 2 ? 0.3f : 0.14f, out = i == 0 ? 0 : i % 2 ? 0.29f : 0.4f;
    m.Ball(Round(float(i) * 0.7f - 2.2f, out, 0.48f + up), Vec3(i % 3 ? 0.05f : 0.068f), White);
  }
}

// Three slender bells.
void BlueBell(MeshBuilder& m) {
  // Here the second number is not a height but the lean in degrees. The side bells lean outwards,
  // away from the middle one.
  for (const Vec4 p : {Vec4(0, 0, 0, 1), Vec4(-0.27f, -8, 0.02f, 0.7f), Vec4(0.26f, 9, -0.05f, 0.6f)}) {
    auto lean = m.Tilted({p.x, 0, p.z}, {0, 0, -p.y}, Vec3(p.w));
    Stem(m, 0.065f, 0.68f, Lerp(White, Water, 0.15f));
    m.Lathe({0, 0.5f, 0},
            Curve<Vec2>(
                {{0.2f, 0}, {0.25f, -0.03f}, {0.23f, 0.1f}, {0.18f, 0.3f}, {0.08f, 0.46f}, {0.01f, 0.5f}}, 4),
            {Lerp(ShoreWater, White, 0.2f), DeepWater, Surface::Glossy});
  }
}

// A honeycomb on a pale stem.
void Morel(MeshBuilder& m) {
  Stem(m, 0.17f, 0.4f, Cream);
  // The half-width of the honeycomb at `t`, from 0 at its foot to 1 at its tip. The lower bound
  // keeps the root valid and leaves a tip of 0.032. The profile and the pits both use it, so they
  // stay together.
  const auto radius = [](float t) { return 0.32f * std::sqrt(std::max(0.01f, 1 - std::pow(t, 2.4f))); };
  std::vector<Vec2> profile{{0.12f, 0.02f}, {0.28f, -0.02f}};
  for (int i = 0; i <= 10; i++) profile.push_back({radius(float(i) / 10), float(i) / 10 * 0.66f});
  m.Lathe({0, 0.34f, 0}, profile, {Lerp(Crust, Wood, 0.4f), Crust}, 24);
  for (int ring = 0; ring < 5; ring++) {
    // Dividing by 5.6 instead of 5 keeps the pits off the tip: the highest ring is at about 0.8.
    const float t = (float(ring) + 0.5f) / 5.6f, out = radius(t);
    // Fewer pits where it is narrower: the lowest ring gets 8, the highest 5. Odd rings are turned
    // by half a step, so their pits lie between those below.
    const int count = std::max(4, int(out * 28));
    for (int i = 0; i < count; i++)
      m.Ball(
          Round(6.28319f * (float(i) + (ring % 2 ? 0.5f : 0)) / float(count), out * 0.97f, 0.34f + t * 0.66f),
          {0.052f, 0.056f, 0.052f}, Lerp(DarkWood, Ink, 0.25f));
  }
}

// This mushroom shines by itself, and drops of light hang from its rim.
void MoonLantern(MeshBuilder& m) {
  Stem(m, 0.09f, 0.6f, Lerp(ShoreWater, White, 0.55f));
  Cap(m, 0.52f, 0.42f, 0.34f, {Lerp(Lilac, Plum, 0.35f), Lilac, Surface::Glossy},
      Lerp(ShoreWater, White, 0.3f));
  // Nine drops, 0.698 radians apart, fill the turn. Long and short threads alternate, but as nine
  // is odd, the last and the first are both long. Only the drops and the spots below have the
  // glowing surface; the cap is just glossy.
  for (int i = 0; i < 9; i++) {
    const float a = float(i) * 0.698f;
    const float low = i % 2 ? 0.4f : 0.33f;
    m.Tube({Vec4(Round(a, 0.36f, 0.52f), 0.01f), Vec4(Round(a, 0.36f, low), 0.01f)}, White, 4);
    // Centred 0.02 below the thread's end, so the drop swallows it.
    m.Ball(Round(a, 0.36f, low - 0.02f), Vec3(0.042f), {Lerp(ShoreWater, White, 0.35f), Surface::Glow});
  }
  for (int i = 0; i < 6; i++)
    m.Ball(Round(float(i) * 1.05f + 0.4f, 0.27f, 0.52f + 0.225f), {0.05f, 0.035f, 0.05f},
           {Lerp(ShoreWater, White, 0.3f), Surface::Glow});
}

// Striped like a sweet.
void CandyCap(MeshBuilder& m) {
  Stem(m, 0.12f, 0.5f, Lerp(White, Blossom, 0.2f));
  Cap(m, 0.45f, 0.4f, 0.45f, Shiny(White), Blossom);
  for (int i = 0; i < 7; i++) {
    std::vector<Vec4> stripe;
    for (int k = 0; k <= 10; k++) {
      // Each stripe climbs from rim to top while it turns by 1.5 radians, about 86 degrees.
      const float t = float(k) / 10, a = float(i) * 0.8976f + t * 1.5f;
      // Approximates the dome of Cap and lies 0.006 outside it: at a height of 0.72 the cap is
      // 0.336 wide and the stripe runs at about 0.342. Change it together with the cap's size. The
      // bound keeps rounding from giving the root a negative number.
      const float out = 0.4f * std::sqrt(std::max(0.f, 1 - std::pow(t, 2.3f))) + 0.006f;
      stripe.push_back(Vec4(Round(a, out, 0.47f + t * 0.425f), 0.055f * (1 - 0.75f * t)));
    }
    m.Tube(stripe, Shiny(i % 2 ? Coral : Lerp(Blossom, Coral, 0.35f)), 6);
  }
}

void GoldenCrown(MeshBuilder& m) {
  m.Lathe(Vec3(0), Curve<Vec2>({{0.12f, 0}, {0.21f, 0.08f}, {0.14f, 0.3f}, {0.13f, 0.5f}}, 3),
          {Peach, White});
  Cap(m, 0.42f, 0.42f, 0.32f, Shiny(Gold), Lerp(Cream, Gold, 0.3f));
  // Eight jewels at an eighth of a turn each; the even count lets the two colours alternate all
  // the way round.
  for (int i = 0; i < 8; i++)
    m.Ball(Round(float(i) * 0.7854f + 0.2f, 0.395f, 0.49f), Vec3(0.045f), Shiny(i % 2 ? Coral : ShoreWater));
  // The cap ends at 0.74, so the crown's band starts a little inside the dome and its top pokes up
  // within.
  auto crown = m.At({0, 0.68f, 0});
  m.Lathe(Vec3(0), {{0.19f, 0}, {0.2f, 0.06f}, {0.17f, 0.07f}}, Shiny(Grain));
  for (int i = 0; i < 7; i++) {
    const float a = float(i) * 0.8976f;
    m.Tube({Vec4(Round(a, 0.18f, 0.03f), 0.05f), Vec4(Round(a, 0.2f, 0.2f), 0.012f)}, Shiny(Grain), 6);
    m.Ball(Round(a, 0.2f, 0.22f), Vec3(0.028f), Shiny(White));
  }
}

void Seedling(MeshBuilder& m) {
  m.Lathe(Vec3(0), Curve<Vec2>({{0.4f, 0}, {0.34f, 0.07f}, {0.16f, 0.13f}, {0.02f, 0.14f}}, 3),
          {Lerp(Soil, Ink, 0.2f), Soil});
  // The heights lie below the surface of the mound, so the stems come out of the soil with no gap.
  for (const Vec4 p : {Vec4(0, 0.08f, -0.04f, 1), Vec4(0.2f, 0.05f, 0.03f, 0.6f)}) {
    auto one = m.At(Vec3(p), 0, p.w);
    m.Lathe(Vec3(0), {{0.09f, 0}, {0.08f, 0.22f}}, White);
    m.Lathe({0, 0.18f, 0}, Curve<Vec2>({{0.08f, 0.02f}, {0.17f, 0}, {0.16f, 0.1f}, {0.01f, 0.2f}}, 3),
            Shiny(Lerp(Peach, Coral, 0.25f)));
  }
}

// Open above, with a handle.
void Bucket(MeshBuilder& m) {
  // Up the outside, over the rim and down again to a floor at 0.2, well above the real bottom.
  m.Lathe(Vec3(0), {{0.3f, 0}, {0.34f, 0.02f}, {0.42f, 0.56f}, {0.38f, 0.57f}, {0.33f, 0.2f}, {0.01f, 0.2f}},
          {Wood, LightWood}, 24);
  // The radius follows the slant of the wall: 0.352 at a height of 0.12, 0.399 at 0.44. A bucket
  // with another slant needs other numbers here.
  for (const float y : {0.12f, 0.44f}) m.Ring({0, y, 0}, 0.335f + y * 0.145f, 0.022f, Shiny(Steel));
  m.Tube(Curve<Vec4>({{-0.42f, 0.52f, 0, 0.02f},
                      {-0.34f, 0.86f, 0, 0.02f},
                      {0, 0.98f, 0, 0.028f},
                      {0.34f, 0.86f, 0, 0.02f},
                      {0.42f, 0.52f, 0, 0.02f}}),
         Shiny(Steel));
  for (const Vec3 p : {Vec3(-0.17f, 0.5f, -0.08f), Vec3(0.16f, 0.52f, -0.1f), Vec3(0, 0.55f, 0.14f)}) {
    // Each cap tips away from the middle by its own offset: x -0.17 gives 17 degrees to the left.
    // They have no stems, being heaped close to the rim.
    auto one = m.Tilted(p, {p.z * 100, 0, -p.x * 100}, Vec3(0.5f));
    Cap(m, 0, 0.37f, 0.34f, Shiny(p.x < 0 ? Coral : p.x > 0 ? Gold : Lerp(Cream, White, 0.4f)), Cream);
  }
}

// A small person below a large hat.
void Gnome(MeshBuilder& m) {
  for (const float x : {-0.1f, 0.1f}) m.Ball({x, 0.04f, -0.03f}, {0.085f, 0.05f, 0.12f}, DarkWood);
  m.Lathe({0, 0.05f, 0}, Curve<Vec2>({{0.14f, 0}, {0.22f, 0.04f}, {0.2f, 0.2f}, {0.12f, 0.33f}}, 3), Teal);
  m.Ring({0, 0.16f, 0}, 0.215f, 0.025f, DarkWood);
  m.Ball({0, 0.16f, -0.225f}, {0.04f, 0.035f, 0.02f}, Shiny(Gold));
  for (const float side : {-1.f, 1.f}) {
    m.Tube({{side * 0.15f, 0.31f, 0, 0.055f}, {side * 0.28f, 0.24f, -0.06f, 0.05f}}, Teal);
    m.Ball({side * 0.31f, 0.22f, -0.08f}, Vec3(0.055f), LightSkin);
  }
  m.Ball({0, 0.47f, 0}, {0.2f, 0.185f, 0.185f}, LightSkin);
  for (const float side : {-1.f, 1.f}) {
    m.Ball({side * 0.075f, 0.485f, -0.175f}, {0.022f, 0.032f, 0.014f}, {Ink, Surface::Glossy});
    m.Ball({side * 0.13f, 0.43f, -0.15f}, {0.034f, 0.022f, 0.014f}, Lerp(LightSkin, Coral, 0.45f));
  }
  m.Ball({0, 0.44f, -0.195f}, {0.04f, 0.034f, 0.034f}, Lerp(LightSkin, Coral, 0.3f));
  const Vec4 beard[] = {{0, 0.32f, -0.13f, 0.1f},
                        {-0.1f, 0.37f, -0.11f, 0.07f},
                        {0.1f, 0.37f, -0.11f, 0.07f},
                        {-0.04f, 0.26f, -0.15f, 0.07f},
                        {0.05f, 0.25f, -0.15f, 0.06f}};
  m.Puffs(beard, White);
  // Tipped forward, the front of the brim comes down to about 0.55, still above the eyes at 0.485.
  auto hat = m.Tilted({0, 0.64f, 0.06f}, {-17, 0, 0});
  Cap(m, 0, 0.31f, 0.32f, Shiny(Coral), Cream);
  for (int i = 0; i < 8; i++) {
    // Placed like the dots of FlyCap: one on top, then seven around, 0.9 radians apart,
    // alternately high and low.
    const float up = i == 0 ? 0.315f : i % 2 ? 0.22f : 0.1f, out = i == 0 ? 0 : i % 2 ? 0.21f : 0.29f;
    m.Ball(Round(float(i) * 0.9f - 2, out, up), Vec3(0.045f), White);
  }
}

// A fallen trunk on which a row of mushrooms grows, to a scale of 1:3. It lies along x, its front free of
// moss.
void Log(MeshBuilder& m) {
  auto small = m.At(Vec3(0), 0, 1 / 3.f);
  constexpr float kHalf = 8.1f, kRadius = 0.5f, kBend = 0.05f;
  const Color bark = m.Vary(Lerp(DarkWood, Wood, 0.45f)), dark = Lerp(DarkWood, Ink, 0.2f);
  // The trunk's axis at `x`, slightly bent both up and sideways. Cracks, moss and ends are placed
  // by this and by `radius`, so they follow when the trunk is reshaped.
  const auto middle = [&](float x) {
    return Vec3(x, kRadius * 0.9f + kBend * std::sin(x * 1.3f), kBend * std::sin(x * 0.8f));
  };
  // Wavy, and thinner towards positive x: from about 0.56 at one end to 0.44 at the other.
  const auto radius = [&](float x) { return kRadius * (1 + 0.05f * std::sin(x * 2.1f) - 0.008f * x); };
  std::vector<Vec4> trunk;
  for (float x = -kHalf; x <= kHalf; x += 0.45f) trunk.push_back(Vec4(middle(x), radius(x)));
  m.Tube(trunk, {dark, bark}, 16);
  // The bark is torn along the trunk.
  for (int i = 0; i < 90; i++) {
    // The upper limit leaves room for the longest crack: 7 + 0.8 is 7.8, which stays 0.3 short of
    // the end.
    const float x = m.dice.Between(-kHalf + 0.3f, kHalf - 1.1f), length = m.dice.Between(0.25f, 0.8f);
    // Zero degrees points to the front and 90 straight up, so the cracks run from just under the
    // front to just past the top.
    const float up = glm::radians(m.dice.Between(-25, 100));
    std::vector<Vec4> crack;
    for (int k = 0; k <= 3; k++) {
      const float at = x + length * float(k) / 3, a = up + 0.03f * std::sin(at * 9);
      crack.push_back(Vec4(middle(at) + Vec3(0, std::sin(a), -std::cos(a)) * radius(at),
                           k == 0 || k == 3 ? 0.004f : 0.02f));
    }
    m.Tube(crack, i % 3 ? dark : Lerp(bark, LightWood, 0.4f), 4);
  }
  for (int i = 0; i < 26; i++) {
    const float x = m.dice.Between(-kHalf + 0.3f, kHalf - 0.3f), wide = m.dice.Between(0.16f, 0.34f);
    // From 70 degrees on, the moss lies on top and behind, which keeps the front bare for the
    // mushrooms.
    const float up = glm::radians(m.dice.Between(70, 150));
    m.Ball(middle(x) + Vec3(0, std::sin(up), -std::cos(up)) * (radius(x) * 0.96f), {wide * 1.5f, 0.08f, wide},
           {Lerp(Pine, Leaf, 0.5f), m.Vary(Leaf), Surface::Leaf}, 0.12f);
  }
  // Sawn off aslant: one sees the rings.
  for (const float side : {-1.f, 1.f}) {
    // Lays the turning axis along the trunk, pointing out of it, then swings both cut faces
    // towards the front.
    auto end = m.Tilted(middle(side * kHalf), {0, side * 38, -side * 90});
    const float r = radius(side * kHalf);
    m.Lathe(Vec3(0), {{r * 1.06f, -0.12f}, {r * 1.06f, 0.05f}, {r * 0.98f, 0.09f}}, bark, 20);
    // Each smaller disc lies 0.01 further out than the one around it, or it would be hidden. The
    // colour below is chosen by comparing these very heights, so whoever changes one must change
    // it there too.
    for (const Vec2 ring : {Vec2(0.94f, 0.08f), Vec2(0.66f, 0.09f), Vec2(0.4f, 0.1f), Vec2(0.16f, 0.11f)})
      m.Lathe(Vec3(0), {{r * ring.x, ring.y - 0.05f}, {r * ring.x * 0.97f, ring.y}, {0.001f, ring.y}},
              ring.y == 0.08f || ring.y == 0.1f ? LightWood : Lerp(LightWood, Wood, 0.55f), 20);
  }
}

constexpr ModelEntry kMushroomModels[] = {
    {"shroom_1", Button},       {"shroom_2", Withered},        {"shroom_3", PennyBun},
    {"shroom_4", Chanterelle},  {"shroom_5", FlyCap},          {"shroom_6", BlueBell},
    {"shroom_7", Morel},        {"shroom_8", MoonLantern},     {"shroom_9", CandyCap},
    {"shroom_10", GoldenCrown}, {"shroom_seedling", Seedling}, {"shroom_bucket", Bucket},
    {"shroom_gnome", Gnome},    {"mushroom_log", Log},
};

}  // namespace

ModelList MushroomBed() { return kMushroomModels; }

}  // namespace game
