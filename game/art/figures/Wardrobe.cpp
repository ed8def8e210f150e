// What people wear and hold, in their own size. The origin of each is the point of the figure that it hangs
// on.
#include "game/art/Catalogue.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// --- Hats ---

template <void (*Build)(MeshBuilder&)>
void Hat(MeshBuilder& m) {
  // The scale is tied to this local and ends when it leaves scope, so it needs a name: an unnamed
  // result would be gone before Build ran. Build can thus keep to plain head measures.
  auto large = m.At(Vec3(0), 0, LargeHead);
  Build(m);
}

void WreathHat(MeshBuilder& m) {
  auto tilted = m.Tilted({0, 0.025f, 0}, {8, 0, 4});
  m.Ring(Vec3(0), 0.128f, 0.018f, Leaf);
  const Color petals[] = {Blossom, White, Coral};
  // Nine flowers 40 degrees apart close the circle. Nine is a multiple of the three colours, so
  // the last flower, Coral, meets the first, Blossom, and no two neighbours match.
  for (int i = 0; i < 9; i++) {
    auto place = m.At(Vec3(0), float(i) * 40);
    m.Ball({0, 0.012f, -0.135f}, {0.036f, 0.032f, 0.02f}, petals[i % 3], 0.15f);
    m.Ball({0, 0.014f, -0.153f}, Vec3(0.012f), Gold);
    m.Ball({0.046f, 0.018f, -0.125f}, {0.022f, 0.012f, 0.016f}, SunnyGrass);
  }
}

void TopHat(MeshBuilder& m) {
  auto tilted = m.Tilted({0, 0.015f, 0}, {6, 0, -7});
  m.Lathe(Vec3(0),
          {{0.11f, 0}, {0.19f, 0.004f}, {0.195f, 0.02f}, {0.118f, 0.026f}, {0.13f, 0.19f}, {0.115f, 0.2f}},
          Plum, 16);
  // The band has to stand clear of the crown. At height 0.069 the crown is about 0.121 wide and
  // the band 0.128, which leaves 0.007 showing.
  m.Lathe({0, 0.024f, 0}, {{0.124f, 0}, {0.128f, 0.045f}, {0.11f, 0.048f}}, Shiny(Gold), 16);
}

void PartyHat(MeshBuilder& m) {
  auto tilted = m.Tilted({0.015f, 0.045f, 0}, {0, 0, -12});
  m.Lathe(Vec3(0), {{0.1f, 0}, {0.008f, 0.22f}}, {Coral, Gold}, 14);
  m.Ring({0, 0.01f, 0}, 0.1f, 0.016f, White);
  // Halfway up, the cone has narrowed from 0.1 to about 0.054, so this ring's radius follows from
  // its height. Move one and the other must change.
  m.Ring({0, 0.11f, 0}, 0.055f, 0.009f, White);
  m.Ball({0, 0.23f, 0}, Vec3(0.032f), Choose, 0.15f);
}

void BunnyEars(MeshBuilder& m) {
  m.Lathe({0, -0.01f, 0.005f}, {{0.148f, 0}, {0.14f, 0.045f}, {0.095f, 0.09f}, {0.02f, 0.105f}}, White, 14);
  for (float side : {-1.f, 1.f}) {
    auto ear = m.Tilted({side * 0.06f, 0.07f, 0}, {0, 0, side * -14});
    m.Ball({0, 0.11f, 0}, {0.045f, 0.125f, 0.026f}, White);
    // Set 0.014 forward, the inner ear reaches z -0.03 against the white ear's -0.026. It shows in
    // front and stays buried behind.
    m.Ball({0, 0.115f, -0.014f}, {0.026f, 0.09f, 0.016f}, Blossom);
  }
}

// --- Glasses ---

void Glasses(MeshBuilder& m, Color frame, std::optional<Color> lenses) {
  // Glasses scales itself, since its table entries do not pass through Hat.
  auto large = m.At(Vec3(0), 0, LargeHead);
  for (float side : {-1.f, 1.f}) {
    m.Tube({{side * 0.092f, 0.004f, -0.008f, 0.006f},
            {side * 0.14f, 0.01f, 0.07f, 0.006f},
            {side * 0.143f, 0.005f, 0.14f, 0.006f}},
           frame, 5);
    // These balls round off the open ends of the side piece, so their places repeat the first and
    // last points of the tube above.
    for (const Vec3 end : {Vec3(side * 0.092f, 0.004f, -0.008f), Vec3(side * 0.143f, 0.005f, 0.14f)})
      m.Ball(end, Vec3(0.009f), frame);
    // A ring is made lying flat. The quarter turn stands it up before the eye, and the lens, thin
    // along its own y, turns with it.
    auto rim = m.Tilted({side * 0.052f, 0, -0.012f}, {-90, 0, 0});
    m.Ring(Vec3(0), 0.04f, 0.008f, Shiny(frame));
    // Without a colour for the lenses the frame stays empty.
    if (lenses) m.Ball(Vec3(0), {0.04f, 0.007f, 0.04f}, Shiny(*lenses));
  }
  m.Tube({{-0.016f, 0.008f, -0.013f, 0.006f}, {0.016f, 0.008f, -0.013f, 0.006f}}, frame, 5);
}

// --- Bags ---

void Rucksack(MeshBuilder& m) {
  m.Box({0, -0.15f, 0.045f}, {0.19f, 0.21f, 0.11f}, Teal, 0.035f);
  // The flap is a little wider and deeper than the body, so that their faces never share a plane.
  m.Box({0, -0.02f, 0.045f}, {0.2f, 0.085f, 0.13f}, Wood, 0.025f);
  for (float z : {-0.012f, 0.105f}) m.Box({0, -0.13f, z}, {0.11f, 0.075f, 0.03f}, LightWood, 0.012f);
  m.Ball({0, -0.015f, 0.112f}, Vec3(0.015f), Shiny(Gold));
  m.Tube({{-0.12f, 0.09f, 0.06f, 0.036f}, {0.12f, 0.09f, 0.06f, 0.036f}}, Coral, 9);
}

void Wings(MeshBuilder& m) {
  for (float side : {-1.f, 1.f}) {
    auto wing = m.Tilted({0, 0, 0.03f}, {0, side * -20, 0});
    m.Ball({side * 0.13f, 0.06f, 0}, {0.125f, 0.1f, 0.014f}, {Blossom, Lilac});
    m.Ball({side * 0.095f, -0.085f, 0}, {0.085f, 0.07f, 0.013f}, {Gold, Blossom});
    // Thicker than the wing it sits in, the spot shows on both faces.
    m.Ball({side * 0.16f, 0.07f, 0}, {0.04f, 0.035f, 0.018f}, White);
  }
  m.Ball({0, 0, 0.025f}, {0.022f, 0.08f, 0.025f}, Plum);
}

// --- Tools. They stand right while the arm is raised for their work ---

void Can(MeshBuilder& m) {
  auto pouring = m.Tilted({0, -0.03f, 0}, {-82, 0, 0});
  m.Lathe({0, -0.09f, -0.02f}, {{0.058f, 0}, {0.06f, 0.01f}, {0.052f, 0.11f}, {0.035f, 0.12f}}, Shiny(Choose),
          10);
  m.Tube({{0, -0.06f, -0.05f, 0.016f}, {0, 0.02f, -0.125f, 0.011f}, {0, 0.035f, -0.145f, 0.028f}},
         Shiny(Steel), 7);
}

void Mallet(MeshBuilder& m) {
  m.Tube({{0, 0, 0.04f, 0.013f}, {0, -0.03f, -0.17f, 0.013f}}, LightWood, 6);
  // The handle ends inside this box, at y -0.03 where the box spans -0.095 to 0.025.
  m.Box({0, -0.095f, -0.17f}, {0.06f, 0.12f, 0.06f}, Shiny(Steel), 0.012f);
}

void Hatchet(MeshBuilder& m) {
  m.Tube({{0, 0, 0.1f, 0.019f}, {0, -0.06f, -0.42f, 0.019f}}, LightWood, 6);
  const Vec2 blade[] = {{0.05f, 0.05f}, {-0.05f, 0.05f}, {-0.06f, -0.07f}, {-0.12f, -0.19f},
                        {0, -0.22f},    {0.12f, -0.19f}, {0.06f, -0.07f}};
  // The outline is drawn in x and y. Turned 90 degrees, its width runs along the handle, and y
  // -0.05 puts it on the handle's sloping line.
  auto across = m.Tilted({-0.02f, -0.05f, -0.36f}, {0, 90, 0});
  m.Plate(blade, 0.04f, Shiny(Steel), 0.01f);
}

void HandSaw(MeshBuilder& m) {
  m.Box({0, -0.04f, 0}, {0.025f, 0.06f, 0.08f}, Coral, 0.01f);
  m.Beam({0, -0.03f, 0}, {0, -0.18f, -0.05f}, 0.008f, 0.07f, Shiny(Steel), {0, 0, 1}, 0.002f);
}

void Pail(MeshBuilder& m) {
  auto upright = m.Tilted({0, -0.02f, 0}, {-55, 0, 0});
  m.Lathe({0, -0.11f, 0}, {{0.045f, 0}, {0.065f, 0.1f}, {0.058f, 0.1f}}, Wood, 10);
  // The feed rises to 0.01 while the rim is at -0.01, so it looks heaped.
  m.Ball({0, -0.012f, 0}, {0.056f, 0.022f, 0.056f}, Grain);
}

void Remote(MeshBuilder& m) {
  m.Box({-0.03f, -0.07f, 0}, {0.12f, 0.08f, 0.03f}, Coral, 0.01f);
  m.Tube({{0, -0.05f, 0, 0.005f}, {0, -0.1f, -0.14f, 0.005f}}, Steel, 5);
  m.Ball({0, -0.1f, -0.14f}, Vec3(0.014f), {Gold, Surface::Glow});
}

// Hats go in through Hat, or they would miss the head's scale. Lambdas without captures fit the
// same plain function type as the named builders.
constexpr ModelEntry kWardrobeModels[] = {
    {"hat_wreath", Hat<WreathHat>},
    {"hat_top", Hat<TopHat>},
    {"hat_party", Hat<PartyHat>},
    {"hat_bunny", Hat<BunnyEars>},
    {"glasses_round", [](MeshBuilder& m) { Glasses(m, DarkWood, Glass); }},
    {"glasses_sun", [](MeshBuilder& m) { Glasses(m, Coral, Ink); }},
    {"bag_rucksack", Rucksack},
    {"bag_wings", Wings},
    {"tool_can", Can},
    {"tool_hammer", Mallet},
    {"tool_axe", Hatchet},
    {"tool_saw", HandSaw},
    {"tool_pail", Pail},
    {"tool_remote", Remote},
};

}  // namespace

ModelList Wardrobe() { return kWardrobeModels; }

}  // namespace game
