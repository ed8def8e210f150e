/*
 * Builds animals out of balls, tubes and a few hand-made patches, and gives them out as a table of
 * string keys and build functions. Heads point towards negative z and y goes up. What is added
 * after a Part, At or Tilted call is placed relative to it for as long as the local variable
 * holding its result lives, so braces decide what hangs on what. Eyes, ears and legs come from
 * shared helpers, while Pet and Bird shape several animals from a few numbers. Some colours and
 * shapes are drawn from the builder's dice.
 */
#include "game/art/Catalogue.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// A blot of colour on an egg-shaped body, as seen from `way`.
void Patch(MeshBuilder& m, Vec3 middle, Vec3 radii, Vec3 way, float size, Color color) {
  // Only the direction counts, so callers may pass any length but zero. It must not run parallel
  // to the skew vector below either: their cross product would be zero and could not be
  // normalized.
  way = glm::normalize(way);
  const Vec3 side = glm::normalize(glm::cross(way, Vec3(0.1f, 0.9f, 0.3f))), other = glm::cross(way, side);
  const int corners = m.full ? 13 : 5;
  const float phase = m.dice.Between(0, 6);
  auto at = [&](int i, float out) {
    // Whole multiples of the angle keep the wobble closed, so corner number `corners` falls back
    // on corner 0. The reach stays between 0.66 and 1.34 times size * out.
    const float angle = 6.2832f * float(i) / float(corners),
                reach = size * out *
                        (1 + 0.22f * std::sin(angle * 2 + phase) + 0.12f * std::sin(angle * 3 - phase));
    // The point is found on a unit sphere and then stretched by the radii, which lays it on the
    // egg. The factor 1.015 lifts it just clear of the body, which would otherwise cover the patch
    // or flicker through it.
    return middle +
           glm::normalize(way + (side * std::cos(angle) + other * std::sin(angle)) * reach) * radii * 1.015f;
  };
  Solid patch;  // down to the body's middle, so that it has an inside
  for (int i = 0; i < corners; i++) {
    // With out = 0 the corners all coincide, so these triangles fan from one centre. The ring at
    // 0.55 keeps flat faces from cutting into the curved body: at size 0.5 and without wobble, one
    // straight run from centre to rim would sink to about 0.988 of the radius, while two stay
    // above 1.
    patch.Triangle(at(i, 0), at(i, 0.55f), at(i + 1, 0.55f));
    patch.Quad(at(i, 0.55f), at(i, 1), at(i + 1, 1), at(i + 1, 0.55f));
    // The rim is walked backwards here, against the direction of the quads, so that the sides of
    // the cone face outwards too.
    patch.Triangle(at(i + 1, 1), at(i, 1), middle);
  }
  m.Add(patch, color);
}

// `at` is the eye on the positive x side; the other one is its mirror image.
void Eyes(MeshBuilder& m, Vec3 at, float size) {
  for (float side : {-1.f, 1.f}) m.Ball({at.x * side, at.y, at.z}, Vec3(size), {Ink, Surface::Glossy});
}

// Clips press them flat to close them.
void BlinkingEyes(MeshBuilder& m, Vec3 at, float size) {
  // The part sits at the height and depth of the eyes, and just their x is left for the balls
  // inside. Pressed flat, they close where they are; with y kept in the balls they would slide
  // towards the part's origin as well.
  auto part = m.Part("Eyes", {0, at.y, at.z});
  Eyes(m, {at.x, 0, 0}, size);
}

// Four legs that swing from the hips, for a body `length` long.
void Legs(MeshBuilder& m, float length, float apart, float height, float width, Color leg, Color hoof) {
  constexpr std::string_view names[] = {"LegFrontLeft", "LegFrontRight", "LegBackLeft", "LegBackRight"};
  // Odd numbers stand at positive x and the first two at the front, which has to agree with the
  // order of the names: i = 1 is LegFrontRight, at x = apart and z = -length / 2.
  for (int i = 0; i < 4; i++) {
    // The origin is the hip, at `height` above the ground, so the hoof's end at -height stands on
    // y = 0. The leg stops 0.05 above that and the hoof takes over, slightly wider at the joint.
    // For the cow, with a height of 0.3, that is at -0.25.
    auto part =
        m.Part(std::string(names[i]), {i % 2 ? apart : -apart, height, i < 2 ? -length / 2 : length / 2});
    // Its top is round: from the front it can be seen beside the body.
    m.Tube({{0, 0.04f + width, 0, width * 0.2f},
            {0, 0.04f + width * 0.6f, 0, width * 0.8f},
            {0, 0.04f, 0, width},
            {0, 0.05f - height, 0, width * 0.8f}},
           leg, 7);
    m.Tube({{0, 0.05f - height, 0, width * 0.86f}, {0, -height, 0, width}}, hoof, 7);
  }
}

// `reach` leads from the root of the ear to its tip and is not itself a position, so a negative y
// makes the ear hang. The ear is widest at 55 percent of the way.
void Ears(MeshBuilder& m, Vec3 at, Vec3 reach, float width, Color color) {
  for (float side : {-1.f, 1.f}) {
    const Vec3 from(at.x * side, at.y, at.z), to(reach.x * side, reach.y, reach.z);
    m.Tube({Vec4(from, width * 0.5f), Vec4(from + to * 0.55f, width), Vec4(from + to, width * 0.2f)}, color,
           6);
  }
}

void Cow(MeshBuilder& m) {
  const Color spots = m.dice.Chance(0.7f) ? Fawn : Lerp(DarkWood, Plum, 0.45f);
  // Kept in variables because the patches must use the same middle and radii as the ball they lie
  // on, or they would float above it or vanish inside.
  const Vec3 middle(0, 0.42f, 0.04f), radii(0.27f, 0.25f, 0.39f);
  m.Ball(middle, radii, {White * Color{0.94f, 0.93f, 0.95f}, White});
  for (Vec3 way : {Vec3(0.9f, 0.6f, -0.4f), Vec3(-0.9f, 0.5f, 0.1f), Vec3(0.5f, 0.6f, 0.9f)})
    Patch(m, middle, radii, way, m.dice.Between(0.36f, 0.5f), spots);
  m.Ball({0, 0.2f, 0.14f}, {0.09f, 0.06f, 0.09f}, Blossom);
  Legs(m, 0.42f, 0.145f, 0.3f, 0.08f, White, Lerp(Ink, DarkWood, 0.3f));
  {
    // The braces end the tail's part before the head begins; without them the head would hang on
    // the tail and swing with it.
    auto tail = m.Part("Tail", {0, 0.55f, 0.4f});
    m.Tube({{0, 0, 0, 0.018f}, {0, -0.06f, 0.05f, 0.016f}, {0, -0.24f, 0.05f, 0.015f}}, White, 5);
    m.Ball({0, -0.27f, 0.05f}, {0.03f, 0.05f, 0.03f}, spots);
  }
  // Carried low: a cow that looks up seems to have a llama's neck.
  auto head = m.Part("Head", {0, 0.53f, -0.28f});
  // In the head's own coordinates, and shared by the skull and its patch for the same reason as
  // the body's measures.
  const Vec3 brow(0, 0, -0.15f), skull(0.135f, 0.13f, 0.155f);
  m.Ball({0, -0.03f, 0}, {0.15f, 0.155f, 0.17f}, White);
  m.Ball(brow, skull, White);
  Patch(m, brow, skull, {0.9f, 0.6f, -0.4f}, 0.55f, spots);
  m.Ball({0, -0.065f, -0.265f}, {0.105f, 0.078f, 0.075f}, Blossom);
  for (float side : {-1.f, 1.f})
    m.Ball({side * 0.042f, -0.045f, -0.335f}, Vec3(0.014f), Blossom * Color{0.6f, 0.55f, 0.6f});
  // The eyes become a part within the head, so they follow it when it turns and can still close by
  // themselves.
  BlinkingEyes(m, {0.08f, 0.035f, -0.262f}, 0.023f);
  Ears(m, {0.115f, 0.07f, -0.1f}, {0.14f, 0.01f, 0.01f}, 0.042f, White);
  for (float side : {-1.f, 1.f})
    m.Tube({{side * 0.055f, 0.1f, -0.12f, 0.022f},
            {side * 0.085f, 0.16f, -0.12f, 0.017f},
            {side * 0.08f, 0.2f, -0.13f, 0.005f}},
           Lerp(Straw, White, 0.5f), 5);
}

void Sheep(MeshBuilder& m) {
  const Color wool = m.Vary(White, 0.5f);
  // Each entry is a centre and a radius. Three large puffs run along the spine, and the loop adds
  // three smaller ones on either side.
  std::vector<Vec4> puffs{{0, 0.37f, 0, 0.2f}, {0, 0.37f, -0.15f, 0.17f}, {0, 0.38f, 0.17f, 0.18f}};
  // The middle pair is raised by 0.05 to round the back. Comparing floats for equality works here
  // because z is a copy of the very same literal; change one and the other has to follow.
  for (float side : {-1.f, 1.f})
    for (float z : {-0.16f, 0.02f, 0.19f})
      puffs.push_back({side * 0.1f, 0.36f + (z == 0.02f ? 0.05f : 0), z, 0.125f});
  m.Puffs(puffs, {wool * Color{0.92f, 0.91f, 0.95f}, wool}, 0.05f);
  Legs(m, 0.28f, 0.09f, 0.22f, 0.035f, Ink, Ink);
  auto head = m.Part("Head", {0, 0.46f, -0.26f});
  const Color face = Lerp(Ink, Plum, 0.35f);
  m.Ball({0, 0.02f, -0.08f}, {0.085f, 0.1f, 0.105f}, face);
  const Vec4 tuft[] = {
      {0, 0.11f, -0.04f, 0.07f}, {-0.05f, 0.09f, -0.02f, 0.06f}, {0.05f, 0.09f, -0.02f, 0.06f}};
  m.Puffs(tuft, wool);
  Ears(m, {0.08f, 0.05f, -0.04f}, {0.1f, -0.04f, 0}, 0.028f, face);
  // Dark eyes would be lost on the dark face, so they get whites. Both belong in one part to close
  // together, which is why BlinkingEyes is not used. The pupils reach to z = -0.012 and the whites
  // to -0.005, so the pupils show in front.
  auto eyes = m.Part("Eyes", {0, 0.04f, -0.17f});
  for (float side : {-1.f, 1.f}) m.Ball({side * 0.055f, 0, 0.015f}, Vec3(0.02f), White);
  Eyes(m, {0.055f, 0, 0}, 0.012f);
}

void Pig(MeshBuilder& m) {
  const Color skin = m.Vary(Lerp(Blossom, Peach, 0.3f), 0.6f);
  m.Ball({0, 0.31f, 0}, {0.2f, 0.19f, 0.3f}, {skin * Color{0.94f, 0.9f, 0.93f}, skin});
  Legs(m, 0.3f, 0.11f, 0.2f, 0.05f, skin, Lerp(skin, Ink, 0.45f));
  // Curled up tight: a long tail looks like a horn from the front.
  m.Tube(Curve<Vec4>({{0, 0.34f, 0.27f, 0.018f},
                      {0.04f, 0.35f, 0.3f, 0.018f},
                      {0.02f, 0.395f, 0.315f, 0.017f},
                      {-0.03f, 0.385f, 0.32f, 0.016f},
                      {-0.025f, 0.345f, 0.325f, 0.015f},
                      {0.012f, 0.35f, 0.335f, 0.011f}}),
         skin, 6);
  auto head = m.Part("Head", {0, 0.37f, -0.22f});
  m.Ball({0, 0.02f, -0.09f}, {0.145f, 0.14f, 0.13f}, skin);
  // The snout ends at z = -0.255 and the nostrils are centred at -0.256, half sunk into it. Move
  // them together.
  m.Tube({{0, -0.005f, -0.2f, 0.065f}, {0, -0.005f, -0.255f, 0.06f}}, Blossom, 10);
  for (float side : {-1.f, 1.f})
    m.Ball({side * 0.022f, -0.003f, -0.256f}, {0.011f, 0.017f, 0.006f}, Blossom * Color{0.6f, 0.5f, 0.55f});
  BlinkingEyes(m, {0.065f, 0.065f, -0.195f}, 0.018f);
  Ears(m, {0.075f, 0.12f, -0.07f}, {0.035f, 0.09f, -0.04f}, 0.04f, Blossom);
}

void Goat(MeshBuilder& m) {
  const Color coat = m.dice.Chance(0.5f) ? White : Lerp(LightWood, White, 0.3f);
  m.Ball({0, 0.39f, 0}, {0.15f, 0.155f, 0.27f}, {coat * Color{0.92f, 0.9f, 0.93f}, coat});
  Legs(m, 0.3f, 0.085f, 0.28f, 0.036f, coat, DarkWood);
  m.Tube({{0, 0.47f, 0.24f, 0.03f}, {0, 0.56f, 0.3f, 0.012f}}, coat, 6);
  auto head = m.Part("Head", {0, 0.47f, -0.22f});
  // The neck belongs to the head's part. Its lower end lies inside the body, so that a nodding
  // head opens no gap.
  m.Tube({{0, -0.03f, 0.03f, 0.07f}, {0, 0.09f, -0.06f, 0.06f}}, coat, 8);
  m.Ball({0, 0.13f, -0.1f}, {0.075f, 0.08f, 0.11f}, coat);
  m.Ball({0, 0.1f, -0.18f}, {0.05f, 0.045f, 0.05f}, Lerp(coat, Blossom, 0.4f));
  m.Blade({0, 0.07f, -0.17f}, {0, -0.11f, 0.01f}, 0.05f, 0, coat);
  BlinkingEyes(m, {0.055f, 0.155f, -0.16f}, 0.015f);
  Ears(m, {0.06f, 0.16f, -0.06f}, {0.1f, -0.03f, 0.01f}, 0.022f, coat);
  for (float side : {-1.f, 1.f})
    m.Tube({{side * 0.035f, 0.19f, -0.08f, 0.02f},
            {side * 0.045f, 0.27f, -0.05f, 0.015f},
            {side * 0.06f, 0.31f, 0.02f, 0.004f}},
           Wood, 5);
}

void Horse(MeshBuilder& m) {
  const Color coats[] = {Fawn, LightWood, Lerp(Fawn, DarkWood, 0.5f)};
  // The mane and the blaze are mixed from the coat after it has been varied, so they suit
  // whichever coat was drawn. The coat must therefore be declared first.
  const Color coat = m.Vary(m.dice.Pick(coats)), mane = Lerp(coat, Ink, 0.6f),
              blaze = Lerp(coat, White, 0.7f);
  m.Ball({0, 0.45f, 0.03f}, {0.19f, 0.19f, 0.32f}, {coat * Color{0.92f, 0.9f, 0.9f}, coat});
  Legs(m, 0.38f, 0.1f, 0.32f, 0.047f, coat, mane);
  // The horse's tail is drawn straight onto the body and has no part of its own, unlike the cow's.
  m.Tube({{0, 0.56f, 0.3f, 0.035f}, {0, 0.5f, 0.4f, 0.058f}, {0, 0.2f, 0.42f, 0.02f}}, mane, 7);
  auto head = m.Part("Head", {0, 0.55f, -0.22f});
  m.Tube({{0, -0.06f, 0.06f, 0.14f}, {0, 0.2f, -0.07f, 0.1f}}, coat, 9);
  m.Tube({{0, 0.02f, 0.15f, 0.05f}, {0, 0.24f, 0.02f, 0.058f}, {0, 0.35f, -0.12f, 0.04f}}, mane, 7);
  m.Ball({0, 0.23f, -0.12f}, {0.1f, 0.11f, 0.13f}, coat);
  m.Ball({0, 0.16f, -0.24f}, {0.08f, 0.075f, 0.09f}, blaze);
  BlinkingEyes(m, {0.08f, 0.26f, -0.19f}, 0.02f);
  Ears(m, {0.06f, 0.3f, -0.08f}, {0.015f, 0.1f, -0.01f}, 0.03f, coat);
}

// Dogs, cats, rabbits and others are the same friend with other ears and tails.
constexpr Vec3 PetNeck{0, 0.25f, -0.1f};

// `ear` is the reach handed to Ears, and `tail` is how far the tail rises, with half as much going
// backwards: the cat's 0.2 ends 0.2 up and 0.1 back. The otter and the raccoon pass 0.02, which
// leaves a stub, and add their own tails afterwards.
void Pet(MeshBuilder& m, Color coat, Vec3 ear, float earWidth, float tail) {
  m.Ball({0, 0.17f, 0.03f}, {0.1f, 0.1f, 0.155f}, {Lerp(coat, White, 0.2f), coat});
  Legs(m, 0.18f, 0.06f, 0.11f, 0.034f, coat, Lerp(coat, White, 0.6f));
  {
    auto part = m.Part("Tail", {0, 0.22f, 0.16f});
    m.Tube({{0, 0, 0, 0.028f}, {0, tail * 0.5f, tail * 0.45f, 0.034f}, {0, tail, tail * 0.5f, 0.02f}}, coat,
           6);
  }
  auto head = m.Part("Head", PetNeck);
  m.Ball({0, 0.06f, -0.05f}, {0.135f, 0.118f, 0.115f}, coat);
  m.Ball({0, 0.025f, -0.145f}, {0.058f, 0.042f, 0.038f}, Lerp(coat, White, 0.75f));
  m.Ball({0, 0.05f, -0.178f}, {0.019f, 0.014f, 0.012f}, Ink);
  BlinkingEyes(m, {0.062f, 0.08f, -0.148f}, 0.017f);
  Ears(m, {0.08f, 0.135f, -0.04f}, ear, earWidth, Lerp(coat, Ink, 0.15f));
}

void Otter(MeshBuilder& m) {
  const Color coat = Lerp(Wood, DarkWood, 0.45f), fair = Lerp(Cream, Wood, 0.15f);
  Pet(m, coat, {0.015f, 0.012f, 0}, 0.026f, 0.02f);
  // The fair breast reaches to z = -0.15 and the body just to -0.125, so it shows at the front and
  // disappears into the coat behind.
  m.Ball({0, 0.14f, -0.06f}, {0.075f, 0.08f, 0.09f}, fair);
  m.Tube(Curve<Vec4>({{0, 0.17f, 0.14f, 0.065f},
                      {0, 0.11f, 0.3f, 0.055f},
                      {0, 0.08f, 0.44f, 0.035f},
                      {0, 0.11f, 0.54f, 0.012f}},
                     3),
         coat, 8);
  // Pet's own head scope ended when it returned. Starting again from PetNeck gives the same
  // coordinates, so the muzzle fits the head.
  auto head = m.At(PetNeck);
  m.Ball({0, 0.015f, -0.115f}, {0.085f, 0.055f, 0.06f}, fair);
}

// A thief by his mask.
void Raccoon(MeshBuilder& m) {
  const Color coat = Lerp(DarkStone, Stone, 0.5f), fair = Lerp(coat, White, 0.75f);
  Pet(m, coat, {0.02f, 0.05f, 0}, 0.038f, 0.02f);
  {
    // The braces matter: the tail below is measured from the ground, not from the neck.
    auto head = m.At(PetNeck);
    for (float side : {-1.f, 1.f}) {
      m.Ball({side * 0.064f, 0.07f, -0.118f}, {0.06f, 0.036f, 0.042f}, Lerp(Ink, coat, 0.12f));
      // These lie slightly above and in front of the dark eyes that Pet made, reaching z = -0.170
      // against their -0.165, so the white shows on them.
      m.Ball({side * 0.066f, 0.086f, -0.156f}, Vec3(0.014f), {White, Surface::Glossy});
      if (m.full) m.Ball({side * 0.062f, 0.106f, -0.108f}, {0.058f, 0.017f, 0.038f}, fair);
    }
  }
  // The squared terms bend the row upwards: it starts at y = 0.19 and ends at 0.382, and goes back
  // less with every step. Neighbouring balls overlap all the way, so the tail has no gaps.
  for (int i = 0; i < 5; i++) {  // the ringed tail
    const float t = float(i);
    m.Ball({0, 0.19f + 0.012f * t * t, 0.19f + 0.058f * t - 0.006f * t * t}, Vec3(i < 4 ? 0.056f : 0.045f),
           i % 2 ? Lerp(Ink, coat, 0.12f) : coat);
  }
}

// The table below fills this by position, so reordering the fields would silently shift its
// numbers. A comb in the body's colour means no comb. The last three fields may be left out, as
// the goose does with skull and eye.
struct Plumage {
  Color body, wing, beak, comb;
  float neck;       // how high the head is carried
  float beakWidth;  // a duck's is broad
  float tail = 0.05f, skull = 0.068f, eye = 0.013f;
};

void Bird(MeshBuilder& m, const Plumage& look) {
  m.Ball({0, 0.17f, 0.01f}, {0.136f, 0.127f, 0.155f}, {look.body * Color{0.93f, 0.9f, 0.92f}, look.body});
  {
    auto raised = m.Tilted({0, 0.18f, 0.12f}, {32, 0, 0});
    // The middle rises with the length, so the lower end stays rooted in the body while the tip
    // moves: a tail of 0.09 reaches 0.174 along the tilt and one of 0.01 reaches 0.046.
    m.Ball({0, look.tail * 0.6f, 0}, {0.05f, look.tail + 0.03f, 0.045f}, look.wing);
  }
  for (float side : {-1.f, 1.f}) {
    auto wing = m.Part(side < 0 ? "WingLeft" : "WingRight", {side * 0.112f, 0.21f, -0.04f});
    // The resting tilt is kept apart from the wing's part, whose pivot stays at the shoulder and
    // unturned. The sideways angle changes sign with the side, to mirror the wings.
    auto folded = m.Tilted({side * 0.004f, -0.03f, 0.07f}, {-14, side * -10, 0});
    m.Ball(Vec3(0), {0.024f, 0.058f, 0.095f}, look.wing);
  }
  for (float side : {-1.f, 1.f}) {
    auto leg = m.Part(side < 0 ? "LegLeft" : "LegRight", {side * 0.05f, 0.1f, 0.01f});
    m.Tube({{0, 0, 0, 0.014f}, {0, -0.09f, 0, 0.012f}}, look.beak, 4);
    m.Box({0, -0.1f, -0.02f}, {0.055f, 0.015f, 0.07f}, look.beak, 0.005f);
  }
  auto head = m.Part("Head", {0, 0.21f, -0.08f});
  // `y` is the middle of the skull. `front` is the root of the beak, 0.018 inside the skull's
  // foremost point, so no gap shows: with a skull of 0.068 the root is at -0.080 and the face at
  // -0.098.
  const float y = look.neck + 0.03f, front = -0.012f - look.skull;
  m.Tube({{0, -0.04f, 0.02f, 0.08f}, {0, look.neck, -0.02f, look.skull * 0.8f}}, look.body, 8);
  m.Ball({0, y, -0.03f}, Vec3(look.skull), look.body);
  m.Tube(
      {{0, y, front, 0.02f + look.beakWidth * 0.4f}, {0, y - 0.012f, front - 0.06f, 0.006f + look.beakWidth}},
      look.beak, 5);
  // Deep in the head: from one side, the far one would stick out of it.
  BlinkingEyes(m, {look.skull * 0.53f, y + look.skull * 0.24f, -0.03f - look.skull * 0.66f}, look.eye);
  // Chick, duck and goose leave here. Whatever every bird should have must be added above this
  // line.
  if (look.comb == look.body) return;
  // Three lobes from front to back, the middle one 0.012 higher than its neighbours.
  for (int i = 0; i < 3; i++)
    m.Ball({0, y + 0.075f - 0.012f * float(std::abs(i - 1)), -0.065f + 0.035f * float(i)},
           {0.016f, 0.034f, 0.026f}, look.comb);
  if (m.full) m.Ball({0, y - 0.045f, -0.09f}, {0.012f, 0.026f, 0.014f}, look.comb);
}

void Gull(MeshBuilder& m) {
  // The origin is the middle of the body, not the ground as for the animals that stand on legs.
  m.Ball({0, 0, 0}, {0.06f, 0.055f, 0.15f}, White);
  m.Ball({0, 0.03f, -0.14f}, Vec3(0.05f), White);
  m.Tube({{0, 0.025f, -0.18f, 0.015f}, {0, 0.015f, -0.23f, 0.004f}}, Orange, 5);
  Eyes(m, {0.035f, 0.045f, -0.165f}, 0.01f);
  for (float side : {-1.f, 1.f}) {
    auto wing = m.Part(side < 0 ? "WingLeft" : "WingRight", {side * 0.04f, 0.02f, -0.02f});
    const Vec3 line[] = {{0, 0, 0}, {side * 0.17f, 0.07f, -0.02f}, {side * 0.36f, 0.03f, 0.05f}};
    m.Band(line, {0, 1, 0}, 0.1f, 0.018f, White);
    // The dark tip begins at 0.35, just before the band ends at 0.36, so that the two overlap.
    m.Blade({side * 0.35f, 0.032f, 0.05f}, {side * 0.1f, -0.02f, 0.05f}, 0.08f, 0, DarkStone);
  }
}

void Bee(MeshBuilder& m) {
  auto above = m.At({0, 0.1f, 0});
  m.Ball(Vec3(0), {0.08f, 0.075f, 0.11f}, {Gold, Grain, Surface::Glossy});
  for (float z : {-0.02f, 0.045f}) {
    // A ring lies flat by itself; a quarter turn about x stands it upright around the body. Its
    // radius of 0.068 runs just under the surface, so the outer side shows as a stripe.
    auto stripe = m.Tilted({0, 0, z}, {90, 0, 0});
    m.Ring(Vec3(0), 0.068f, 0.016f, Ink);
  }
  m.Ball({0, 0.015f, -0.1f}, Vec3(0.06f), Lerp(Gold, White, 0.25f));
  Eyes(m, {0.03f, 0.03f, -0.148f}, 0.015f);
  for (float side : {-1.f, 1.f})
    m.Tube({{side * 0.02f, 0.06f, -0.12f, 0.006f}, {side * 0.045f, 0.11f, -0.15f, 0.01f}}, Ink, 5);
  for (float side : {-1.f, 1.f}) {
    auto wing = m.Part(side < 0 ? "WingLeft" : "WingRight", {side * 0.02f, 0.065f, 0.01f});
    m.Ball({side * 0.075f, 0.02f, 0.01f}, {0.075f, 0.01f, 0.045f}, Lerp(Glass, White, 0.75f));
  }
}

void Frog(MeshBuilder& m) {
  m.Ball({0, 0.2f, 0.04f}, {0.25f, 0.2f, 0.24f}, {Lerp(Leaf, White, 0.3f), Leaf});
  m.Ball({0, 0.17f, -0.08f}, {0.18f, 0.15f, 0.15f}, SunnyGrass);
  for (float side : {-1.f, 1.f}) {
    m.Ball({side * 0.23f, 0.11f, 0.1f}, {0.1f, 0.12f, 0.17f}, Pine);
    m.Ball({side * 0.24f, 0.03f, -0.08f}, {0.09f, 0.03f, 0.1f}, Leaf);
  }
  auto head = m.Part("Head", {0, 0.34f, -0.06f});
  m.Ball({0, 0.03f, 0}, {0.23f, 0.14f, 0.19f}, Leaf);
  // The corners of the mouth lie 0.05 higher than its middle, which makes the smile. The depths
  // follow the curve of the head; flatter ones would sink into it.
  m.Tube(Curve<Vec4>(
             {{-0.14f, 0.02f, -0.15f, 0.012f}, {0, -0.03f, -0.19f, 0.012f}, {0.14f, 0.02f, -0.15f, 0.012f}}),
         Pine, 5);
  for (float side : {-1.f, 1.f}) m.Ball({side * 0.12f, 0.16f, -0.03f}, Vec3(0.08f), White);
  Eyes(m, {0.12f, 0.17f, -0.095f}, 0.04f);
}

void Penguin(MeshBuilder& m) {
  const Color coat = Lerp(Ink, DeepWater, 0.45f);
  m.Ball({0, 0.28f, 0}, {0.21f, 0.27f, 0.19f}, coat);
  // White over dark works by a shifted ball: this one comes out 0.03 in front of the coat and
  // stays hidden inside it at the back. The face below is made in the same way.
  m.Ball({0, 0.25f, -0.07f}, {0.16f, 0.21f, 0.15f}, White);
  for (float side : {-1.f, 1.f}) {
    m.Ball({side * 0.09f, 0.03f, -0.08f}, {0.08f, 0.03f, 0.11f}, Orange);
    // The pivot is at the shoulder and the flipper hangs below it, so it swings from its top.
    auto wing = m.Part(side < 0 ? "FlipperLeft" : "FlipperRight", {side * 0.2f, 0.4f, 0});
    m.Ball({side * 0.03f, -0.13f, 0}, {0.04f, 0.15f, 0.09f}, coat);
  }
  auto head = m.Part("Head", {0, 0.5f, 0});
  m.Ball({0, 0.08f, 0}, Vec3(0.17f), coat);
  for (float side : {-1.f, 1.f}) m.Ball({side * 0.06f, 0.08f, -0.08f}, {0.075f, 0.09f, 0.09f}, White);
  m.Tube({{0, 0.05f, -0.14f, 0.045f}, {0, 0.03f, -0.25f, 0.008f}}, Orange, 7);
  Eyes(m, {0.07f, 0.11f, -0.155f}, 0.024f);
}

void Octopus(MeshBuilder& m) {
  const Color skin = Lerp(Lilac, Plum, 0.15f);
  for (int i = 0; i < 8; i++) {
    // Half a step of offset puts the first arm at 22.5 degrees, so that none points straight ahead
    // and the face looks out between two of them.
    const float angle = 6.2832f * (float(i) + 0.5f) / 8;
    const Vec3 way(std::cos(angle), 0, std::sin(angle));
    m.Tube(Curve<Vec4>({Vec4(way * 0.1f + Vec3(0, 0.16f, 0), 0.07f),
                        Vec4(way * 0.24f + Vec3(0, 0.05f, 0), 0.055f),
                        Vec4(way * 0.36f + Vec3(0, 0.08f, 0), 0.025f)}),
           Lerp(skin, Blossom, i % 2 ? 0.5f : 0.f), 7);
  }
  auto head = m.Part("Head", {0, 0.18f, 0});
  m.Ball({0, 0.2f, 0.02f}, {0.23f, 0.25f, 0.22f}, {skin, Lerp(skin, White, 0.2f)});
  for (float side : {-1.f, 1.f}) {
    m.Ball({side * 0.085f, 0.16f, -0.17f}, Vec3(0.065f), White);
    m.Ball({side * 0.16f, 0.07f, -0.15f}, {0.04f, 0.025f, 0.02f}, Coral);
  }
  Eyes(m, {0.08f, 0.16f, -0.222f}, 0.034f);
}

// The large ones of the sliding puzzle fill two cells by three, four or five. The longer ones pull a trailer.
template <void (*animal)(MeshBuilder&)>
void LargeBeast(MeshBuilder& m, float scale, float length) {
  constexpr float kOwn = 3;
  // The animal has three cells to itself and the trailer gets the rest: 0, 1 or 2.
  const float trailer = length - kOwn;
  {
    // Moves the animal forward to the middle of its own three cells, and a little further: with a
    // length of 5 it goes to z = -1.05. The scope closes before the trailer, whose measures are in
    // cells and must not be scaled.
    auto large = m.Tilted({0, 0, -trailer / 2 - 0.05f}, Vec3(0), {scale, scale * 0.8f, scale});
    animal(m);
  }
  if (trailer <= 0) return;
  // A length of 5 gives a bed from 0.56 to 2.44, a length of 4 one from 1.06 to 1.94. Both have
  // their middle at 1.5, and the end stays 0.06 inside the last cell.
  const float end = length / 2 - 0.06f, front = end - trailer + 0.12f, middle = (front + end) / 2;
  m.Beam({0, 0.42f, front - 0.5f}, {0, 0.42f, front}, 0.12f, 0.08f, DarkWood);
  for (const float x : {-0.76f, 0.76f}) {
    // A lathe turns about the upright axis; the quarter turn about z lays that axis across the
    // trailer. The wheel's radius equals its height of 0.3, so it touches the ground.
    auto side = m.Tilted({x, 0.3f, middle}, {0, 0, 90});
    m.Lathe({0, -0.06f, 0}, {{0.3f, 0}, {0.3f, 0.12f}}, DarkWood, 16);
    m.Lathe({0, -0.08f, 0}, {{0.12f, 0}, {0.12f, 0.16f}}, Gold, 10);
  }
  const float bed = end - front;
  m.Box({0, 0.34f, middle}, {1.36f, 0.36f, bed}, {Lerp(Teal, Ink, 0.2f), Teal}, 0.06f);
  m.Box({0, 0.66f, middle}, {1.46f, 0.08f, bed + 0.04f}, White, 0.03f);
  // The number of cans follows from the bed: a length of 4 has room for one in each row, at z =
  // 1.42, and a length of 5 for three, at 0.92, 1.54 and 2.16.
  for (const float x : {-0.36f, 0.36f})
    for (float z = front + 0.36f; z < end - 0.2f; z += 0.62f) {
      m.Lathe({x, 0.7f, z}, {{0.24f, 0}, {0.27f, 0.22f}, {0.25f, 0.4f}, {0.14f, 0.5f}, {0.14f, 0.6f}},
              {Lerp(Steel, Ink, 0.15f), Steel, Surface::Glossy}, 12);
      // The lid starts 0.02 below the top of the can and is wider than its neck, so it closes over
      // it.
      m.Lathe({x, 1.28f, z}, {{0.17f, 0}, {0.15f, 0.06f}}, Coral, 12);
    }
}

// The keys of the first three name their footprint, which the last member repeats as numbers, and
// the length passed to LargeBeast has to agree with it. The smaller the animal, the larger its
// scale.
constexpr ModelEntry kAnimalModels[] = {
    {"2_3", [](MeshBuilder& m) { LargeBeast<Sheep>(m, 3.8f, 3); }, {2, 3}},
    {"2_4", [](MeshBuilder& m) { LargeBeast<Pig>(m, 3.5f, 4); }, {2, 4}},
    {"2_5", [](MeshBuilder& m) { LargeBeast<Cow>(m, 3, 5); }, {2, 5}},
    {"bee", Bee},
    {"cow", Cow},
    {"sheep", Sheep},
    {"pig", Pig},
    {"goat", Goat},
    {"horse", Horse},
    {"hen",
     [](MeshBuilder& m) {
       Bird(m, m.dice.Chance(0.5f)
                   ? Plumage{White, Lerp(White, Gold, 0.45f), Gold, Coral, 0.07f, 0, 0.09f, 0.076f}
                   : Plumage{Lerp(Orange, Wood, 0.5f), Wood, Gold, Coral, 0.07f, 0, 0.09f, 0.076f});
     }},
    {"chick",
     [](MeshBuilder& m) {
       // Has to stay in a named variable until Bird is done, since the scale ends with it.
       auto small = m.At(Vec3(0), 0, 0.55f);
       // A large skull and large eyes on a small body make it a chick.
       Bird(m, {Grain, Lerp(Grain, Gold, 0.5f), Orange, Grain, 0.075f, 0, 0.01f, 0.095f, 0.019f});
     }},
    {"duck",
     [](MeshBuilder& m) {
       Bird(m, {White, Lerp(White, Stone, 0.5f), Orange, White, 0.1f, 0.02f, 0.04f, 0.075f});
     }},
    {"goose",
     [](MeshBuilder& m) {
       auto big = m.At(Vec3(0), 0, 1.2f);
       Bird(m, {White, Lerp(White, Stone, 0.5f), Orange, White, 0.2f, 0.015f, 0.04f});
     }},
    {"ThanksgivingFarm_Chicken",  // runs about the farm as a person does
     [](MeshBuilder& m) {
       Bird(m, {White, Lerp(White, Gold, 0.3f), Gold, Coral, 0.1f, 0, 0.09f});
     }},
    {"raccoon", Raccoon},
    {"dog",
     [](MeshBuilder& m) {
       Pet(m, LightWood, {0.075f, -0.085f, 0}, 0.04f, 0.12f);
     }},
    {"cat",
     [](MeshBuilder& m) {
       Pet(m, Lerp(Orange, LightWood, 0.4f), {0.01f, 0.06f, 0}, 0.032f, 0.2f);
     }},
    {"rabbit",
     [](MeshBuilder& m) {
       Pet(m, White, {0.01f, 0.17f, 0.02f}, 0.026f, 0.04f);
     }},
    {"otter", Otter},
    {"gull", Gull},
    {"frog", Frog},
    {"penguin", Penguin},
    {"octopus", Octopus},
};

}  // namespace

ModelList Animals() { return kAnimalModels; }

}  // namespace game
