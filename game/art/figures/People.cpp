/*
 * Builds the meshes of people, their hats and portraits and a few loose items, and lists them by
 * name for the catalogue. A look, which is colours, hat and a mark, is rolled from a role or
 * written out in a table; it then becomes a whole figure with named parts or an enlarged
 * half-length picture, and both finish with the same head. The dice belong to the builder and are
 * shared by these steps, so the number and order of draws decide how somebody looks. Whoever has
 * to look alike twice is seeded with the same text first. A frame held in a local variable applies
 * until its scope ends.
 */
#include "game/art/Catalogue.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// The angler's trousers and the bib laid over them both take this colour, so that they read as one
// garment.
const Color Waders = Lerp(Pine, DeepWater, 0.4f);

enum class Hat : uint8_t { None, Straw, Cap, Cook, Helmet };

// Hats are made round the origin, with the opening near y = 0 and the front towards -z; the caller
// places and tilts them. The accent colours the ribbon of the straw hat and the whole cap, while
// the cook's hat and the helmet keep colours of their own.
void HatOn(MeshBuilder& m, Hat hat, Color accent) {
  switch (hat) {
    case Hat::None:
      return;
    case Hat::Straw: {
      // Varied once and then used for both colours of the paint, so brim and crown stay the same
      // straw.
      const Color straw = m.Vary(Lerp(Straw, Cream, 0.45f), 0.6f);
      const Paint paint{straw * Color{0.94f, 0.9f, 0.86f}, straw};
      m.Lathe(Vec3(0),
              {{0.12f, -0.005f}, {0.25f, -0.035f}, {0.255f, -0.022f}, {0.2f, 0.002f}, {0.14f, 0.03f}}, paint,
              18);
      // At the height where the brim ends, 0.03, the crown is about 0.144 wide against the brim's
      // 0.14, so the inner edge of the brim is hidden inside it and no gap shows.
      m.Lathe(Vec3(0), {{0.147f, 0.015f}, {0.135f, 0.08f}, {0.1f, 0.13f}, {0.055f, 0.152f}, {0.01f, 0.158f}},
              paint, 14);
      // The ribbon has to stay wider than the crown beneath it: 0.151 against about 0.146 at its
      // lower edge.
      m.Lathe({0, 0.022f, 0}, {{0.151f, 0}, {0.148f, 0.028f}}, accent, 14);
      return;
    }
    case Hat::Cap:
      m.Lathe({0, -0.02f, 0}, {{0.145f, 0}, {0.147f, 0.04f}, {0.115f, 0.12f}, {0.03f, 0.15f}}, accent, 14);
      m.Ball({0, 0, -0.14f}, {0.1f, 0.014f, 0.08f}, accent * Color{0.88f, 0.88f, 0.9f});
      return;
    case Hat::Cook: {
      m.Lathe(Vec3(0), {{0.12f, -0.02f}, {0.125f, 0.08f}, {0.12f, 0.09f}}, White, 14);
      const Vec4 puffs[] = {{-0.06f, 0.13f, 0, 0.085f},
                            {0.06f, 0.13f, 0.02f, 0.085f},
                            {0, 0.14f, -0.06f, 0.08f},
                            {0, 0.16f, 0.04f, 0.085f}};
      m.Puffs(puffs, White);
      return;
    }
    case Hat::Helmet:
      m.Lathe({0, -0.01f, 0},
              {{0.17f, 0}, {0.17f, 0.015f}, {0.145f, 0.025f}, {0.12f, 0.11f}, {0.03f, 0.145f}},
              {Gold, Surface::Glossy}, 14);
      return;
  }
}

// Something in the face that a person is known by, in the frame of the head.
struct Look;
using Mark = void (*)(MeshBuilder&, const Look&);

// Several looks are filled in by position, here and in the table of townsfolk, so a new field
// belongs at the end, or those rows shift. Fields left out become zero, which for the hat means
// none.
struct Look {
  Color skin, hair, shirt, trousers, accent;
  Hat hat;
  // Called by the head after the face is made and before the hat; null means that there is nothing
  // special.
  Mark mark = nullptr;
  bool dress = false, longHair = false, apron = false;
  bool beams = false;  // a smile that is seen from afar
};

// Declared early because the angler's look names it, long before the marks are defined.
void Beard(MeshBuilder& m, const Look& look);

enum class Job : uint8_t { Any, Cook, Builder, Angler, Fairy };
enum class Gender : uint8_t { Any, Woman, Man };
enum class Held : uint8_t { Nothing, Basket, Hoe };

// What a figure has to look like. The dice choose the rest.
struct Role {
  // Rows such as {Job::Cook, Gender::Woman} fill these by position, so their order counts.
  Job job = Job::Any;
  Gender gender = Gender::Any;
  // Read for whole figures; a bust made from the same role leaves it out.
  Held held = Held::Nothing;
  bool isBareheaded = false;
};

// Rolls a complete look first and then lets the role overrule it, in this order: job, bare head,
// gender, and last the corrections of colours that don't go together. A later step wins, so a
// builder loses her dress by her job and gets it back by Gender::Woman.
Look ChooseLook(MeshBuilder& m, const Role& role) {
  // The light skin is listed twice to come up more often than either of the others.
  const Color skins[] = {LightSkin, LightSkin, Skin, DarkSkin};
  const Color hairs[] = {Ink, DarkWood, Fawn, Lerp(Straw, Gold, 0.4f), Lerp(Coral, Wood, 0.5f)};
  const Color shirts[] = {Teal, Plum, Coral, White, Gold, Choose, BarnRed, Lilac};
  const Color trousers[] = {Lerp(DeepWater, Plum, 0.5f), Coral, Wood, DarkWood, Teal};
  // Braces evaluate their values from left to right, so the dice are drawn in the order of the
  // fields. Another order, or one more draw, would give different faces to people who are seeded
  // by name or number.
  Look look{m.dice.Pick(skins),
            m.dice.Pick(hairs),
            m.dice.Pick(shirts),
            m.dice.Pick(trousers),
            m.dice.Pick(shirts),
            Hat::Straw,
            nullptr,
            m.dice.Chance(0.4f)};
  // Whoever wears a dress has long hair without a draw, so the draws that follow depend on the one
  // for the dress.
  look.longHair = look.dress || m.dice.Chance(0.2f);
  if (role.job == Job::Cook) {
    look.hat = Hat::Cook;
    look.apron = true;
    look.shirt = White;
  } else if (role.job == Job::Builder) {
    look.hat = Hat::Helmet;
    look.dress = false;
  } else if (m.dice.Chance(0.25f)) {
    // Of those without a hat from their job, three in four keep the straw hat, one in eight gets a
    // cap and one in eight goes bareheaded.
    look.hat = m.dice.Chance(0.5f) ? Hat::Cap : Hat::None;
  }
  // This replaces the whole look, so nothing rolled above survives for the angler, and neither
  // does it for the fairy below.
  if (role.job == Job::Angler)
    look = {Skin, Lerp(Stone, White, 0.55f), Gold, Waders, BarnRed, Hat::Straw, Beard};
  if (role.job == Job::Fairy)
    look = {LightSkin, Grain, Lerp(Blossom, White, 0.3f), Blossom, Gold, Hat::None, nullptr, true, true,
            false,     true};
  if (role.isBareheaded) look.hat = Hat::None;
  // Dress and long hair are set together in both cases, whatever the dice or the job said.
  if (role.gender == Gender::Woman) look.dress = look.longHair = true;
  if (role.gender == Gender::Man) look.dress = look.longHair = false;
  // Comes after the jobs, since they may have replaced skin and hair.
  if (look.skin == DarkSkin && look.hair != Ink) look.hair = Lerp(Ink, DarkWood, 0.4f);
  // Shirt and trousers of one colour would run into each other. The cook's white shirt is already
  // in place here, so it is compared too.
  if (look.shirt == look.trousers) look.trousers = DarkWood;
  return look;
}

// Where the head is joined on, in the frame of the figure. What is built inside the head counts
// from here.
constexpr Vec3 Neck{0, 0.47f, 0};
// Half the size of the skull along each axis. Its middle lies as high as its half height, 0.13, so
// its lowest point touches the neck at y = 0.
constexpr Vec3 Skull{0.138f, 0.13f, 0.132f}, SkullMiddle{0, 0.13f, 0};

// On the skin of the face, as seen from the front. Things are built there with their back to the skin.
Vec3 OnFace(float x, float y, float out = 0) {
  // Solves the ellipsoid of the skull for its front, which faces -z. An eye at x = 0.05, y = 0.135
  // comes to lie at z = -0.123. A place outside the outline would need the root of a negative
  // number; the limit of 0 puts it at z = 0 instead. A positive `out` lifts a point off the skin,
  // a negative one sinks it in.
  const float across = x / Skull.x, up = (y - SkullMiddle.y) / Skull.y;
  return {x, y, -Skull.z * std::sqrt(std::max(0.f, 1 - across * across - up * up)) - out};
}
MeshBuilder::Frame AtFace(MeshBuilder& m, float x, float y) {
  // Dividing by the squared half sizes gives the normal of an ellipsoid; the plain direction from
  // the middle would be slightly off, as the three sizes differ. The angles turn the frame so that
  // its -z points along that normal, and at the very front both are 0.
  const Vec3 place = OnFace(x, y), out = glm::normalize((place - SkullMiddle) / (Skull * Skull));
  return m.Tilted(place, {glm::degrees(std::asin(out.y)), glm::degrees(std::atan2(-out.x, -out.z)), 0});
}

// An open mouth, its corners high up.
void Beam(MeshBuilder& m) {
  // The upper edge, from the corner at +x to the one at -x. The loop below has to carry on from
  // there and lead back, so that the outline closes without crossing itself.
  std::vector<Vec2> mouth{
      {0.037f, 0.009f}, {0.018f, 0.003f}, {0, 0.001f}, {-0.018f, 0.003f}, {-0.037f, 0.009f}};
  for (int i = 1; i < 6; i++) {
    // Five points at 210 to 330 degrees make the lower lip, lowest at y = -0.021. The ends at 180
    // and 360 are left out, because the corners are there already.
    const float a = glm::radians(180 + 30 * float(i));
    mouth.push_back({std::cos(a) * 0.033f, std::sin(a) * 0.024f + 0.003f});
  }
  auto lips = AtFace(m, 0, 0.086f);
  m.Plate(mouth, 0.006f, Lerp(BarnRed, Ink, 0.35f), 0.0015f);
  m.Ball({0, -0.0125f, -0.0045f}, {0.014f, 0.006f, 0.003f}, Lerp(Coral, Blossom, 0.4f));
}

// High enough to be seen from above. From afar two dark eyes are all that a face needs.
void Face(MeshBuilder& m, Color skin, bool beams) {
  // With little detail the face keeps its eyes, made thicker, 0.012 instead of 0.0075, so that
  // they still stand out from the skin, and loses the glints, cheeks, nose and closed mouth.
  for (float side : {-1.f, 1.f}) {
    {
      auto eye = AtFace(m, side * 0.05f, 0.135f);
      m.Ball(Vec3(0), {0.023f, 0.031f, m.full ? 0.0075f : 0.012f}, {Ink, Surface::Glossy});
      if (!m.full) continue;
      // The offset isn't multiplied by `side`: both eyes catch the light on the same side, as from
      // one lamp.
      m.Ball({0.005f, 0.009f, -0.005f}, {0.0052f, 0.0058f, 0.003f}, White);
    }
    auto cheek = AtFace(m, side * 0.084f, 0.101f);
    m.Ball(Vec3(0), {0.027f, 0.019f, 0.0035f}, Lerp(skin, Lerp(Coral, Blossom, 0.4f), 0.65f));
  }
  // Stands before the check for detail, so the open mouth is built from afar too. It takes the
  // place of the line drawn further down, which is why there is a second return after the nose.
  if (beams) Beam(m);
  if (!m.full) return;
  m.Ball(OnFace(0, 0.115f), {0.014f, 0.011f, 0.011f}, Lerp(skin, Coral, 0.16f));
  if (beams) return;
  // The fourth number is the radius. The middle of the line lies 0.001 under the skin, so a tube
  // of 0.0045 rises 0.0035 above it and has no gap behind. The middle point is 0.015 lower than
  // the corners, which makes the smile.
  const auto lip = [](float x, float y) { return Vec4(OnFace(x, y, -0.001f), 0.0045f); };
  m.Tube(Curve<Vec4>({lip(-0.034f, 0.088f), lip(0, 0.073f), lip(0.034f, 0.088f)}, 3),
         Lerp(BarnRed, Ink, 0.55f), 4);
}

// Hair lies round the skull, high over the forehead and low in the neck.
void Hair(MeshBuilder& m, const Look& look) {
  const Paint paint{look.hair * Color{0.9f, 0.9f, 0.9f}, look.hair};
  {
    // A brim would darken a fringe so much that it looked like a mask.
    auto leaning = m.Tilted({0, 0.14f, 0.01f}, {look.hat == Hat::Straw ? 44 : 30, 0, 0});
    // A bowl a little wider than the skull, 0.146 against 0.138, or the skin would come through.
    // Its tilt lifts the edge in front and lowers it at the back.
    m.Lathe(Vec3(0),
            {{0.132f, -0.012f},
             {0.1435f, -0.004f},
             {0.146f, 0.03f},
             {0.131f, 0.078f},
             {0.09f, 0.118f},
             {0.04f, 0.134f},
             {0.005f, 0.137f}},
            paint, 14);
  }
  if (look.hat == Hat::None && m.full) {
    // A lock is a flattened ball laid on the skin and then turned by its slope. They are made for
    // bare heads with full detail, as a hat would sit in the same place.
    const auto lock = [&](float x, float y, float length, float slope) {
      auto skin = AtFace(m, x, y);
      auto combed = m.Tilted(Vec3(0), {0, 0, slope});
      m.Ball(Vec3(0), {length, 0.036f, 0.02f}, paint);
    };
    // The two locks slope opposite ways and differ in length, which gives the hair a parting off
    // the middle.
    lock(0.05f, 0.203f, 0.078f, look.longHair ? 30 : 16);
    lock(-0.062f, 0.203f, 0.06f, -34);
  }
  if (!look.longHair) return;
  for (float side : {-1.f, 1.f}) {
    // The frame stands where the bunch is tied. The bunch hangs below it and still reaches 0.01
    // above, so the band closes round hair and not round air.
    auto bunch = m.Tilted({side * 0.14f, 0.1f, 0.047f}, {0, 0, side * 8});
    m.Ball({side * 0.012f, -0.085f, 0}, {0.047f, 0.095f, 0.047f}, paint);
    if (m.full) m.Ball(Vec3(0), {0.026f, 0.02f, 0.03f}, look.accent);
  }
}

// The part has its origin at the neck and the scaling comes inside it, so a larger head grows
// upwards from the same joint.
void Head(MeshBuilder& m, const Look& look, float size = 1) {
  auto neck = m.Part("Head", Neck);
  auto head = m.At(Vec3(0), 0, size);
  m.Ball(SkullMiddle, Skull, look.skin);
  Hair(m, look);
  Face(m, look.skin, look.beams);
  if (look.mark) look.mark(m, look);
  // Set before the return for bare heads, so they have these points as well. The first two have
  // the same coordinates as the wreath and the glasses in Portrait; move them together.
  m.Point("Hat_root", {0, 0.21f, 0.01f});
  m.Point("Glass_root", {0, 0.14f, -0.135f});
  m.Point("Mouth_root", {0, 0.075f, -0.13f});
  if (look.hat == Hat::None) return;
  auto hat = m.Part("Hat", {0, 0.208f, 0.03f});
  // Pushed back as far as its brim is wide, or nobody above would see the face.
  const float back = look.hat == Hat::Straw ? 34 : look.hat == Hat::Cook ? 7 : 13;
  // The sideways tilt is one more draw from the dice, made for those who wear a hat.
  auto tilted = m.Tilted(Vec3(0), {back, 0, m.dice.Around(7)});
  HatOn(m, look.hat, look.accent);
}

void Basket(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.07f, 0}, {0.115f, 0.085f}, {0.12f, 0.1f}, {0.1f, 0.095f}}, {Wood, LightWood}, 10);
  auto fruit = m.At({0, 0.08f, 0});
  Heap(m, {0.16f, 0.14f}, 0.038f, {m.dice.Chance(0.5f) ? Coral : Orange, Surface::Glossy});
}

void Chest(MeshBuilder& m, Color shirt) {
  // Reaches from y = 0.23 to 0.49, a little past the neck at 0.47, so no opening shows under the
  // head. Its lower end is covered by skirt or trousers, which go up to about 0.28.
  m.Lathe({0, 0.2f, 0}, {{0.1f, 0.03f}, {0.128f, 0.06f}, {0.118f, 0.18f}, {0.075f, 0.275f}, {0.04f, 0.29f}},
          shirt, 12);
}

// A box stands on its position, so the upper edge stays at 0.38 wherever the foot is. The bust
// asks for 0.24, as it has no body further down.
void Pinafore(MeshBuilder& m, float foot = 0.18f) {
  m.Box({0, foot, -0.115f}, {0.15f, 0.38f - foot, 0.03f}, White, 0.012f);
}

// The shirt, what is worn below it, and the legs.
void Trunk(MeshBuilder& m, const Look& look) {
  // Figures and outfits both come through here, so changed clothes sit exactly where the old ones
  // were.
  Chest(m, look.shirt);
  if (look.dress)
    m.Lathe({0, 0.14f, 0}, {{0.15f, 0}, {0.155f, 0.015f}, {0.122f, 0.13f}, {0.08f, 0.14f}}, look.trousers,
            12);
  else
    m.Lathe({0, 0.165f, 0}, {{0.09f, 0}, {0.122f, 0.03f}, {0.126f, 0.1f}, {0.1f, 0.11f}}, look.trousers, 12);
  if (look.apron) Pinafore(m);
  // The visitor's rucksack is placed at these same coordinates.
  m.Point("Back Point", {0, 0.38f, 0.11f});
  for (float side : {-1.f, 1.f}) {
    // The origin is at the hip, so the leg swings from there. The shoe ends at 0.2 - 0.165 -
    // 0.038, which is about 0: the figure stands on the ground.
    auto leg = m.Part(side < 0 ? "LegLeft" : "LegRight", {side * 0.058f, 0.2f, 0});
    m.Tube({{0, 0.02f, 0, 0.055f}, {0, -0.13f, 0, 0.045f}}, look.dress ? look.skin : look.trousers, 7);
    m.Ball({0, -0.165f, -0.018f}, {0.05f, 0.038f, 0.07f}, DarkWood);
  }
}

// Elbow and hand are given from the shoulder. The tube starts thin on the inner side of the
// shoulder, hidden in the chest, and stops at four fifths of the way from elbow to hand, so that
// the hand looks out of it.
void Sleeve(MeshBuilder& m, Vec3 elbow, Vec3 hand, Color shirt) {
  const Vec3 shoulder(elbow.x * 0.15f, -0.012f, 0);
  m.Tube({{elbow.x * -0.35f, 0.012f, 0, 0.018f},
          Vec4(shoulder, 0.05f),
          Vec4(elbow, 0.051f),
          Vec4(glm::mix(elbow, hand, 0.8f), 0.043f)},
         shirt, 8);
}

// Trousers that reach to the chest, on straps.
void Bib(MeshBuilder& m, Color cloth, Color buttons) {
  for (float side : {-1.f, 1.f}) {
    // Each strap runs from the chest over the shoulder, highest at 0.478, and down the back. It
    // starts at 0.33, behind the panel that ends at 0.37, so its end can't be seen.
    m.Tube(Curve<Vec4>({{side * 0.05f, 0.33f, -0.115f, 0.014f},
                        {side * 0.055f, 0.44f, -0.08f, 0.014f},
                        {side * 0.06f, 0.478f, 0, 0.014f},
                        {side * 0.055f, 0.44f, 0.08f, 0.014f},
                        {side * 0.05f, 0.27f, 0.12f, 0.014f}}),
           cloth, 5);
    m.Ball({side * 0.05f, 0.36f, -0.124f}, Vec3(0.014f), Shiny(buttons));
  }
  m.Box({0, 0.25f, -0.117f}, {0.13f, 0.12f, 0.035f}, cloth, 0.012f);
}

// The parts of a figure that clothes take the place of, with straps or a scarf and buttons.
void Outfit(MeshBuilder& m, Color shirt, Color trousers, Color trim, bool hasStraps) {
  // Skin may stay unset because no dress is asked for: the legs then take the colour of the
  // trousers.
  Trunk(m, {.shirt = shirt, .trousers = trousers});
  for (float side : {-1.f, 1.f}) {
    // Here `side` means down and up, for two buttons at 0.31 and 0.37.
    if (!hasStraps) m.Ball({0, 0.34f + side * 0.03f, -0.124f}, Vec3(0.014f), Shiny(trim));
    auto arm = m.Part(side < 0 ? "ArmLeft" : "ArmRight", {side * 0.085f, 0.44f, 0});
    // The same elbow and hand as an empty-handed Figure has. Change both, or the hands, which
    // belong to the figure, no longer meet the sleeves.
    Sleeve(m, {side * 0.065f, -0.08f, 0}, {side * 0.1f, -0.175f, -0.02f}, shirt);
  }
  if (hasStraps) return Bib(m, trousers, trim);
  m.Ring({0, 0.465f, 0}, 0.075f, 0.022f, trim);
  m.Ring({0, 0.27f, 0}, 0.124f, 0.012f, trim);
}

// In a portrait, who stands on the island is seen from the waist up.
auto CloseUp(MeshBuilder& m) { return m.At({0, -0.62f, 0}, 0, 2.1f); }

void Bust(MeshBuilder& m, const Look& look) {
  // Ends with this function. Whoever adds something to a bust has to open the same frame again
  // afterwards; opening it before would enlarge the bust twice, 2.1 times 2.1.
  auto close = CloseUp(m);
  Chest(m, look.shirt);
  // Finishes the open lower edge of the chest, where no trousers follow.
  m.Ring({0, 0.245f, 0}, 0.115f, 0.016f, look.shirt * Color{0.85f, 0.83f, 0.86f});
  if (look.apron) Pinafore(m, 0.24f);
  for (float side : {-1.f, 1.f}) {
    auto arm = m.At({side * 0.085f, 0.44f, 0});
    const Vec3 hand(side * 0.1f, -0.165f, -0.04f);
    Sleeve(m, {side * 0.075f, -0.08f, 0}, hand, look.shirt);
    m.Ball(hand, Vec3(0.041f), look.skin);
  }
  Head(m, look, LargeHead);
}

void Figure(MeshBuilder& m, const Look& look, Held held = Held::Nothing) {
  Trunk(m, look);
  const bool carries = held == Held::Basket;
  for (float side : {-1.f, 1.f}) {
    auto arm = m.Part(side < 0 ? "ArmLeft" : "ArmRight", {side * 0.085f, 0.44f, 0});
    // With a basket the hands are at x = 0.105 on either side, y = 0.3 and z = -0.15, which is at
    // the basket's sides. The basket itself belongs to neither arm.
    const Vec3 elbow(side * 0.065f, -0.08f, carries ? -0.03f : 0),
        hand = carries ? Vec3(side * 0.02f, -0.14f, -0.15f) : Vec3(side * 0.1f, -0.175f, -0.02f);
    Sleeve(m, elbow, hand, look.shirt);
    {
      auto own = m.Part(side < 0 ? "HandLeft" : "HandRight", hand);  // stays when the clothes change
      m.Ball(Vec3(0), Vec3(0.041f), look.skin);
    }
    m.Point(side < 0 ? "Hand_L_root" : "Hand_R_root", hand);
    // The hoe is built inside the right arm's frame and so moves with it. Its handle goes from
    // 0.025 to 0.525 above the ground for a hanging hand.
    if (side < 0 || held != Held::Hoe) continue;
    m.Tube({Vec4(hand + Vec3(0, -0.24f, -0.05f), 0.012f), Vec4(hand + Vec3(0, 0.26f, 0.05f), 0.012f)},
           LightWood, 5);
    m.Box(hand + Vec3(0, -0.27f, -0.09f), {0.08f, 0.02f, 0.1f}, Stone, 0.008f);
  }
  if (carries) {
    auto basket = m.At({0, 0.25f, -0.2f});
    Basket(m);
  }
  Head(m, look, LargeHead);
}

void Person(MeshBuilder& m, const Role& role) { Figure(m, ChooseLook(m, role), role.held); }
void Bust(MeshBuilder& m, const Role& role) { Bust(m, ChooseLook(m, role)); }

// --- What people are known by ---

void Spectacles(MeshBuilder& m, const Look&) {
  for (float side : {-1.f, 1.f}) {
    // A ring lies flat, like a belt, so it has to be turned upright to look forward.
    auto lens = m.Tilted({side * 0.05f, 0.14f, -0.136f}, {-90, 0, 0});
    m.Ring(Vec3(0), 0.037f, 0.006f, Shiny(Gold));
  }
}

void Moustache(MeshBuilder& m, const Look& look) {
  for (float side : {-1.f, 1.f})
    m.Tube({{side * 0.006f, 0.096f, -0.134f, 0.012f},
            {side * 0.04f, 0.084f, -0.126f, 0.016f},
            {side * 0.075f, 0.096f, -0.116f, 0.005f}},
           look.hair, 6);
}

void Beard(MeshBuilder& m, const Look& look) {
  const Vec4 tufts[] = {{-0.085f, 0.05f, -0.06f, 0.045f},
                        {-0.045f, 0.02f, -0.085f, 0.048f},
                        {0, 0, -0.095f, 0.052f},
                        {0.045f, 0.02f, -0.085f, 0.048f},
                        {0.085f, 0.05f, -0.06f, 0.045f}};
  m.Puffs(tufts, look.hair);
  Moustache(m, look);
}

void Bun(MeshBuilder& m, const Look& look) {
  m.Ball({0, 0.31f, 0.03f}, {0.07f, 0.06f, 0.07f}, look.hair);
  m.Ring({0, 0.278f, 0.03f}, 0.058f, 0.014f, look.accent);
  Spectacles(m, look);
}

void Curls(MeshBuilder& m, const Look& look) {
  // Seven balls, both ends included, go from one ear at 0 degrees over the crown at 90 to the
  // other ear at 180. They are about 0.07 apart and 0.116 thick, so they run together.
  for (int i = 0; i <= 6; i++) {
    const float a = glm::radians(float(i) * 30);
    m.Ball({std::cos(a) * 0.135f, 0.15f + std::sin(a) * 0.13f, -0.01f}, Vec3(0.058f),
           m.Vary(look.hair, 0.5f));
  }
}

void HairBow(MeshBuilder& m, const Look& look) {
  auto bow = m.Tilted({0.07f, 0.275f, -0.05f}, {0, 0, -24});
  for (float side : {-1.f, 1.f}) m.Ball({side * 0.048f, 0, 0}, {0.045f, 0.036f, 0.022f}, look.accent);
  m.Ball({0, 0, -0.012f}, Vec3(0.02f), Gold);
}

void HairFlower(MeshBuilder& m, const Look&) {
  auto pinned = m.At({-0.1f, 0.17f, -0.11f}, 0, 0.13f);
  Build(m, "bloom");
}

void Earrings(MeshBuilder& m, const Look&) {
  for (float side : {-1.f, 1.f}) m.Ball({side * 0.142f, 0.085f, -0.03f}, Vec3(0.02f), Shiny(Gold));
}

void Scarf(MeshBuilder& m, const Look& look) { m.Ring(Vec3(0), 0.068f, 0.026f, look.accent); }

// --- People ---

// Neighbours, and players who haven't chosen a face, have one of these by a number. Two friends often sign up
// one after the other, so each differs from the next at first sight. No two have the same hat, mark,
// gender and shirt.
Look NewcomerLook(MeshBuilder& m, int number) {
  // The number is taken by 3, 5, 2 and 4, so neighbouring numbers differ in all four things, and
  // the same set comes back after 60. Number 7 is a man without a hat, with a moustache and a plum
  // shirt.
  constexpr Hat kHats[] = {Hat::Straw, Hat::None, Hat::Cap};
  constexpr Mark kOfWomen[] = {nullptr, Spectacles, HairFlower, Earrings, Scarf},
                 kOfMen[] = {nullptr, Spectacles, Moustache, Beard, Scarf};
  const Color shirts[] = {Teal, Coral, Gold, Plum};
  const bool isMan = number % 2;
  // Seeding comes before the look is rolled, so a number gives the same skin, hair and trousers to
  // its face and to its islander.
  m.dice = Dice(fmt::format("newcomer {}", number));
  Look look = ChooseLook(m, {.gender = isMan ? Gender::Man : Gender::Woman});
  look.hat = kHats[number % 3];
  look.mark = (isMan ? kOfMen : kOfWomen)[number % 5];
  look.shirt = shirts[number % 4];
  return look;
}

// A catalogue entry builds with nothing but the builder, so the number has to be part of the
// function's type.
template <int Number>
void Newcomer(MeshBuilder& m) {
  Bust(m, NewcomerLook(m, Number));
}

// The same people on an island.
template <int Number>
void Islander(MeshBuilder& m) {
  Figure(m, NewcomerLook(m, Number));
}

// The workers who can be hired. They look the same on the island and in their pictures.
constexpr Role Workers[] = {
    {.gender = Gender::Woman},    {.gender = Gender::Man},     {.gender = Gender::Man},
    {Job::Cook, Gender::Woman},   {Job::Cook, Gender::Man},    {.gender = Gender::Man, .isBareheaded = true},
    {.gender = Gender::Man},      {.gender = Gender::Woman},   {.gender = Gender::Man},
    {Job::Builder, Gender::Man},  {Job::Builder, Gender::Man}, {Job::Builder, Gender::Man},
    {Job::Builder, Gender::Woman}};
template <int Number>
void Worker(MeshBuilder& m) {
  // Portrait uses this very text and draws nothing before the look either; that is what makes the
  // picture match the figure.
  m.dice = Dice(fmt::format("worker {}", Number));
  Person(m, Workers[Number]);
}

// Three of them come to be hired in something of the wardrobe, as "npcLockSkinList" of the server's settings
// has it. Their pictures show that, too.
constexpr int InOveralls = 1, WithGlasses = 5, WithWreath = 7;

void Hang(MeshBuilder& m, std::string_view piece, Vec3 point) {
  // Portrait has already enlarged its frame by LargeHead. Dividing by it here keeps the place on
  // the enlarged head but not the size, or the piece would grow twice. A name that the wardrobe
  // doesn't have adds nothing.
  auto head = m.At(point, 0, 1 / LargeHead);  // the wardrobe is made for the island's large heads
  for (const ModelEntry& entry : Wardrobe())
    if (entry.name == piece) entry.build(m);
}

template <int Number>
void Portrait(MeshBuilder& m) {
  m.dice = Dice(fmt::format("worker {}", Number));
  Look look = ChooseLook(m, Workers[Number]);
  // Changed after the look is rolled, so the dice and the rest of the look stay as they are in
  // Worker.
  if (Number == InOveralls) look.shirt = Grain;
  Bust(m, look);
  auto close = CloseUp(m);
  if (Number == InOveralls) Bib(m, DeepWater, White);
  // Opened after the bib, which belongs to the body and mustn't grow with the head.
  auto neck = m.At(Neck, 0, LargeHead);
  if (Number == WithGlasses) Hang(m, "glasses_round", {0, 0.14f, -0.135f});
  if (Number == WithWreath) Hang(m, "hat_wreath", {0, 0.21f, 0.01f});
}

// The townsfolk who offer tasks.
template <int Number>
void Townsperson(MeshBuilder& m) {
  const Color grey = Lerp(Stone, White, 0.55f), ginger = Lerp(Orange, Wood, 0.35f);
  // The columns follow the fields of Look. The trousers are teal throughout, since a bust doesn't
  // show them.
  const Look folk[] = {
      {LightSkin, DarkWood, White, Teal, Coral, Hat::Cook, nullptr, true, true},
      {Skin, Ink, DeepWater, Teal, Coral, Hat::Cap, Moustache},
      {DarkSkin, Ink, Gold, Teal, Coral, Hat::None, Curls},
      {LightSkin, grey, Pine, Teal, BarnRed, Hat::Straw, Beard},
      {LightSkin, Straw, Teal, Teal, Gold, Hat::None, HairFlower, true, true},
      {Skin, DarkWood, Coral, Teal, Teal, Hat::None, Spectacles},
      {LightSkin, grey, Plum, Teal, Lilac, Hat::None, Bun},
      {DarkSkin, Ink, White, Teal, DeepWater, Hat::Cap, Beard},
      {LightSkin, ginger, Blossom, Teal, Teal, Hat::None, HairBow, true, true},
      {LightSkin, ginger, BarnRed, Teal, Teal, Hat::Helmet, Moustache},
      {Skin, Ink, Leaf, Teal, Plum, Hat::Straw, Spectacles, true, true},
  };
  // Townsfolk count from 1 and rows from 0, so Number has to be 1 to 11.
  const Look& look = folk[Number - 1];
  Bust(m, look);
  auto close = CloseUp(m);
  m.Ring({0, 0.465f, 0}, 0.075f, 0.022f, look.accent);
}

// A visitor with an order, who has come a long way and carries a rucksack.
void Visitor(MeshBuilder& m) {
  Person(m, {});
  auto back = m.At({0, 0.38f, 0.11f});
  Build(m, "bag_rucksack");
}

// Expects the frame of the body, not of the head, and so scales the height itself: the skull ends
// at 0.26 times LargeHead above the neck, and the ring floats at 0.33 times.
void Halo(MeshBuilder& m) { m.Ring(Neck + Vec3(0, 0.33f * LargeHead, 0), 0.09f, 0.014f, Shiny(Gold)); }

void Fairy(MeshBuilder& m) {
  Bust(m, ChooseLook(m, {.job = Job::Fairy}));
  auto close = CloseUp(m);
  Halo(m);
  auto back = m.At({0, 0.4f, 0.09f}, 0, 1.25f);
  Build(m, "bag_wings");
}

// As she flies over the island.
void FlyingFairy(MeshBuilder& m) {
  Person(m, {.job = Job::Fairy});
  Halo(m);
  for (const float side : {-1.f, 1.f}) {
    // Parts of their own, unlike the ready-made wings of the portrait, so each wing can be turned
    // about its root at the back.
    auto wing = m.Part(side < 0 ? "WingLeft" : "WingRight", {side * 0.02f, 0.4f, 0.13f});
    m.Ball({side * 0.22f, 0.1f, 0.02f}, {0.21f, 0.16f, 0.014f}, {Blossom, Lilac});
    m.Ball({side * 0.16f, -0.12f, 0.02f}, {0.14f, 0.11f, 0.013f}, {Gold, Blossom});
    m.Ball({side * 0.27f, 0.12f, 0.02f}, {0.07f, 0.055f, 0.018f}, White);
  }
}

// A hat for itself, as large as a good.
template <Hat H>
void HatAlone(MeshBuilder& m) {
  auto large = m.At({0, 0.1f, 0}, 0, 2.4f);
  HatOn(m, H, Coral);
}

void Apron(MeshBuilder& m) {
  m.Box({0, 0.04f, 0}, {0.66f, 0.52f, 0.06f}, {Lerp(White, Cream, 0.5f), White}, 0.03f);
  m.Box({0, 0.5f, 0}, {0.42f, 0.34f, 0.06f}, White, 0.03f);
  m.Box({0, 0.5f, -0.01f}, {0.7f, 0.06f, 0.07f}, Coral, 0.02f);
  m.Box({0, 0.14f, -0.03f}, {0.34f, 0.22f, 0.04f}, Coral, 0.02f);
  m.Tube(Curve<Vec4>({{-0.17f, 0.8f, 0, 0.025f}, {0, 0.99f, 0, 0.025f}, {0.17f, 0.8f, 0, 0.025f}}), Coral);
}

void Goggles(MeshBuilder& m) {
  auto low = m.At({0, -0.15f, 0});
  m.Tube(Curve<Vec4>({{-0.42f, 0.4f, 0.1f, 0.05f}, {0, 0.5f, 0.3f, 0.05f}, {0.42f, 0.4f, 0.1f, 0.05f}}),
         Wood);
  for (float x : {-0.23f, 0.23f}) {
    // Turns the axis of the lathe forward, so rim and glass are built from back to front. The
    // glass starts at 0.1, just within the rim's end at 0.11.
    auto lens = m.Tilted({x, 0.4f, 0}, {-90, 0, 0});
    m.Lathe({0, -0.05f, 0}, {{0.22f, 0}, {0.23f, 0.14f}, {0.18f, 0.16f}}, Shiny(Gold));
    m.Lathe({0, 0.1f, 0}, {{0.18f, 0}, {0.08f, 0.04f}}, Shiny(Glass));
  }
}

// With it a worker is hired or trained.
void WorkerCard(MeshBuilder& m) {
  auto leaning = m.Tilted(Vec3(0), {0, 0, 7});
  m.Box({0, 0, 0.16f}, {0.86f, 1.08f, 0.08f}, {Lerp(Cream, Grain, 0.3f), White}, 0.05f);
  m.Box({0, 0.07f, 0.12f}, {0.72f, 0.94f, 0.05f}, {Lerp(Gold, Wood, 0.25f), Lerp(Gold, White, 0.25f)}, 0.04f);
  auto low = m.At({0, 0.12f, -0.02f}, 0, 0.8f);
  // A fixed seed, so that the card shows the same man each time.
  m.dice = Dice("worker card");
  Bust(m, Role{.gender = Gender::Man});
}

// Entries whose function sets no seed take the dice as the builder brings them.
constexpr ModelEntry kPeopleModels[] = {
    {"Image_Task_Npc_1", Townsperson<1>},
    {"Image_Task_Npc_2", Townsperson<2>},
    {"Image_Task_Npc_3", Townsperson<3>},
    {"Image_Task_Npc_4", Townsperson<4>},
    {"Image_Task_Npc_5", Townsperson<5>},
    {"Image_Task_Npc_6", Townsperson<6>},
    {"Image_Task_Npc_7", Townsperson<7>},
    {"Image_Task_Npc_8", Townsperson<8>},
    {"Image_Task_Npc_9", Townsperson<9>},
    {"Image_Task_Npc_10", Townsperson<10>},
    {"Image_Task_Npc_11", Townsperson<11>},
    {"straw_hat", HatAlone<Hat::Straw>},
    {"chef_hat", HatAlone<Hat::Cook>},
    {"cap", HatAlone<Hat::Cap>},
    {"helmet", HatAlone<Hat::Helmet>},
    {"apron", Apron},
    {"goggles", Goggles},
    {"person", [](MeshBuilder& m) { Bust(m, Role()); }},
    {"worker",
     [](MeshBuilder& m) {
       Bust(m, Role{Job::Builder, Gender::Man});
     }},
    {"Normal01", [](MeshBuilder& m) { Person(m, {.held = Held::Basket}); }},
    {"Grace", Worker<0>},
    {"JakeCarrot", Worker<1>},
    {"OliverBerryfield", Worker<2>},
    {"Bella", Worker<3>},
    {"LeoFrost", Worker<4>},
    {"MaxStitch", Worker<5>},
    {"Brock", Worker<6>},
    {"LilyHenley", Worker<7>},
    {"EthanShepherd", Worker<8>},
    {"Maxwell", Worker<9>},
    {"MilesPubrick", Worker<10>},
    {"EvanFox", Worker<11>},
    {"MeganWalker", Worker<12>},
    {"face_1010110", Portrait<0>},
    {"face_1010210", Portrait<1>},
    {"face_1010310", Portrait<2>},
    {"face_1020110", Portrait<3>},
    {"face_1020210", Portrait<4>},
    {"face_1020310", Portrait<5>},
    {"face_1030110", Portrait<6>},
    {"face_1030210", Portrait<7>},
    {"face_1030310", Portrait<8>},
    {"face_1040110", Portrait<9>},
    {"face_1040210", Portrait<10>},
    {"face_1040310", Portrait<11>},
    {"face_1040410", Portrait<12>},
    {"NormalTask", Visitor},
    {"face_visitor", [](MeshBuilder& m) { Bust(m, Role()); }},
    {"fairy", Fairy},
    {"flying_fairy", FlyingFairy},
    {"npc_shard", WorkerCard},
    {"outfit_overalls", [](MeshBuilder& m) { Outfit(m, Grain, DeepWater, White, true); }},
    {"outfit_sailor", [](MeshBuilder& m) { Outfit(m, White, Lerp(DeepWater, Ink, 0.3f), DeepWater, false); }},
    {"outfit_festive", [](MeshBuilder& m) { Outfit(m, BarnRed, Plum, Gold, false); }},
    {"angler",
     [](MeshBuilder& m) {
       Person(m, {Job::Angler, Gender::Man});
       // Laid over the finished figure, in the same frame, with its panel in front of the chest.
       Bib(m, Waders, Gold);
     }},
    {"villager", [](MeshBuilder& m) { Person(m, {}); }},
    {"baker", [](MeshBuilder& m) { Person(m, {.job = Job::Cook}); }},
    {"builder", [](MeshBuilder& m) { Person(m, {.job = Job::Builder}); }},
    {"farmer", [](MeshBuilder& m) { Person(m, {.held = Held::Hoe}); }},
    {"harvester", [](MeshBuilder& m) { Person(m, {.held = Held::Basket}); }},
};

// For each number its face, "avatar_7", and who has it, "islander_7".
template <size_t... Number>
void AddNewcomers(std::vector<ModelEntry>& models, std::index_sequence<Number...>) {
  // Static because the entries refer to these strings and don't own them; they have to live as
  // long as the list does.
  static const auto names =
      std::to_array({std::pair(fmt::format("avatar_{}", Number), fmt::format("islander_{}", Number))...});
  (models.insert(models.end(), {{names[Number].first, Newcomer<int(Number)>},
                                {names[Number].second, Islander<int(Number)>}}),
   ...);
}

}  // namespace

ModelList People() {
  // Put together on the first call and then kept, so later calls hand out the same entries.
  static const auto all = [] {
    std::vector<ModelEntry> models(std::begin(kPeopleModels), std::end(kPeopleModels));
    AddNewcomers(models, std::make_index_sequence<kPlainFaces>());
    return models;
  }();
  return all;
}

}  // namespace game
