// Where workers' skills are at home. A robot waits on the point "Dock"; workers stand or sit on "Saddle".
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Thickness of the deck, and so the floor height for whatever stands on one.
constexpr float kDeck = 0.09f;

// The width is fitted to a whole number of boards: 1.86 takes 8 of 0.2325 each, of which 0.015 is
// left as a gap. A size.x below 0.23 lays none.
void Deck(MeshBuilder& m, Vec2 size) {
  const int boards = int(size.x / 0.23f);
  const float width = size.x / float(boards);
  for (int i = 0; i < boards; i++)
    m.Box({(float(i) + 0.5f) * width - size.x / 2, 0, 0}, {width - 0.015f, kDeck, size.y}, m.Vary(LightWood),
          0.02f);
}

// The robot's point lies 0.01 above the top of the stone, which ends at 0.11. Place is read in the
// caller's frame.
void Pad(MeshBuilder& m, Vec3 place, Color ring) {
  m.Lathe(place, {{0.46f, 0}, {0.46f, 0.08f}, {0.42f, 0.11f}}, Stone, 20);
  m.Ring(place + Vec3(0, 0.11f, 0), 0.34f, 0.025f, ring);
  m.Point("Dock", place + Vec3(0, 0.12f, 0));
}

void Hut(MeshBuilder& m, Vec3 place, Color roof, Color wall, bool isBarn) {
  const House house{{1.0f, 0.62f}, 1.3f, 0.74f, roof, wall, isBarn};
  auto frame = m.At(place);
  Shell(m, house, {{-0.2f, 0.32f}});
  auto front = On(m, house, Side::Front);
  {
    // The block ends the door's frame, so that the window after it is measured from the middle of
    // the wall again.
    auto door = m.At({-0.2f, 0, 0});
    Door(m, {0.32f, 0.56f}, isBarn ? White : roof);
  }
  auto window = m.At({0.25f, 0.3f, 0});
  Window(m, {0.22f, 0.24f});
}

void DroneCenter(MeshBuilder& m) {
  Hut(m, {-0.25f, 0, 0.37f}, Teal, Cream, false);
  Pad(m, {0.25f, 0, -0.47f}, Choose);
  // This frame holds to the end of the function, so all that follows belongs to the tank. The legs
  // are 0.7 high and the tub starts at 0.66, which hides their ends in it.
  auto tank = m.At({0.65f, 0, 0.5f});
  for (float x : {-0.16f, 0.16f})
    for (float z : {-0.16f, 0.16f}) m.Box({x, 0, z}, {0.06f, 0.7f, 0.06f}, DarkWood, 0.01f);
  m.Lathe({0, 0.66f, 0}, {{0.25f, 0}, {0.27f, 0.22f}, {0.25f, 0.44f}}, {Wood, LightWood}, 14);
  for (float y : {0.76f, 1.0f}) m.Ring({0, y, 0}, 0.265f, 0.018f, DarkStone);
  // The water's top is at 1.11, just over the rim at 0.66 + 0.44 = 1.1; any lower and the tub
  // would cover it.
  m.Lathe({0, 1.09f, 0}, {{0.22f, 0}, {0.21f, 0.02f}}, Shiny(Water), 14);
  m.Tube(Curve<Vec4>({{0, 0.72f, -0.24f, 0.025f}, {0, 0.6f, -0.42f, 0.025f}, {-0.1f, 0.1f, -0.56f, 0.025f}}),
         Coral, 6);
}

void WeatherTree(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.72f, 0}, {0.7f, 0.05f}}, Shiny(Water), 18);
  // Fourteen steps of 25.7 degrees come to 359.8, which closes the ring of stones.
  for (int i = 0; i < 14; i++) {
    auto place = m.At(Vec3(0), float(i) * 25.7f);
    m.Ball({0, 0.05f, -0.74f}, {0.16f, 0.1f, 0.12f}, m.Vary(Stone), 0.15f);
  }
  m.Tube(Curve<Vec4>({{0, 0, 0, 0.2f}, {0.06f, 0.5f, 0, 0.12f}, {-0.04f, 1.2f, 0, 0.1f}}), {DarkWood, Wood},
         9);
  const Vec4 crown[] = {{0, 1.62f, 0, 0.5f},           {-0.48f, 1.35f, 0.05f, 0.36f},
                        {0.48f, 1.38f, -0.03f, 0.38f}, {0.05f, 1.32f, 0.42f, 0.34f},
                        {-0.05f, 1.3f, -0.42f, 0.34f}, {0.22f, 1.95f, 0.1f, 0.28f}};
  m.Puffs(crown, {Lerp(Glass, Lilac, 0.3f), White});
  for (int i = 0; i < 7; i++) {
    auto place = m.At(Vec3(0), float(i) * 51.4f + 10);
    // The thread starts at y, and the drop reaches from y - 0.1 to y + 0.06, so the thread's end
    // is always hidden inside it.
    const float y = m.dice.Between(0.62f, 0.85f);
    m.Tube({{0, y, -0.55f, 0.006f}, {0, 1.25f, -0.55f, 0.006f}}, White, 4);
    m.Lathe({0, y - 0.1f, -0.55f}, {{0.02f, 0}, {0.055f, 0.04f}, {0.04f, 0.09f}, {0.005f, 0.16f}},
            Shiny(Water), 8);
  }
}

// While the part's frame lives, all that is drawn goes into it and is measured from the hub, so
// only what turns may be drawn here. Four colours repeat over the blades; with 8 or 12 of them the
// pattern closes without two equal neighbours.
void Fan(MeshBuilder& m, Vec3 hub, float radius, int blades) {
  auto fan = m.Part("Fan", hub);
  m.Ball(Vec3(0), Vec3(0.09f), Shiny(Gold));
  const Color colors[] = {Coral, White, Choose, White};
  for (int i = 0; i < blades; i++) {
    auto spoke = m.Tilted(Vec3(0), {0, 0, float(i) * 360 / float(blades)});
    const Vec2 blade[] = {{-0.03f, 0.06f},
                          {0.03f, 0.06f},
                          {radius * 0.3f, radius * 0.9f},
                          {0, radius},
                          {-radius * 0.2f, radius * 0.9f}};
    m.Plate(blade, 0.03f, colors[i % 4], 0.01f);
  }
}

void WindStation(MeshBuilder& m) {
  Deck(m, {1.86f, 1.8f});
  for (float x : {-1.f, 1.f}) {
    for (float z : {-1.f, 1.f})
      m.Beam({x * 0.36f, kDeck, 0.45f + z * 0.32f}, {x * 0.09f, 1.85f, 0.45f + z * 0.09f}, 0.08f, 0.08f,
             m.Vary(Wood), {0, 0, 1});
  }
  // The bars shorten as the legs lean in. At 0.6 the legs are 0.56 apart and the bar is 0.62 wide,
  // at 1.15 it is 0.4 and 0.455, so the ends stick out by 0.03 at both heights.
  for (float y : {0.6f, 1.15f}) m.Box({0, y, 0.45f}, {0.8f - y * 0.3f, 0.06f, 0.74f - y * 0.28f}, White);
  m.Box({0, 1.75f, 0.45f}, {0.3f, 0.28f, 0.55f}, Teal, 0.06f);
  // The hub sits at half the height of the housing, 1.75 + 0.14, and 0.075 before its front. The
  // blades reach down to 1.21.
  Fan(m, {0, 1.89f, 0.1f}, 0.68f, 8);
  // The same point name is given once per place, so three workers fit.
  for (float x : {-0.6f, 0.f, 0.6f}) {
    m.Box({x, kDeck, -0.68f}, {0.2f, 0.3f, 0.14f}, Teal, 0.03f);
    m.Tube({{x - 0.15f, 0.42f, -0.62f, 0.018f}, {x + 0.15f, 0.42f, -0.62f, 0.018f}}, Shiny(Gold), 6);
    m.Point("Saddle", {x, kDeck, -0.4f});
  }
}

void Bicycle(MeshBuilder& m, Color paint) {
  m.Box({0, 0, -0.08f}, {0.26f, 0.035f, 0.66f}, DarkWood, 0.012f);
  m.Tube({{0, 0.02f, 0.12f, 0.022f}, {0, 0.3f, 0.04f, 0.02f}}, paint, 6);
  m.Tube({{0, 0.1f, 0.1f, 0.02f}, {0, 0.34f, -0.22f, 0.02f}}, paint, 6);
  m.Tube({{0, 0.17f, -0.3f, 0.02f}, {0, 0.52f, -0.19f, 0.018f}}, paint, 6);
  m.Tube({{-0.15f, 0.52f, -0.19f, 0.016f}, {0.15f, 0.52f, -0.19f, 0.016f}}, Shiny(Steel), 6);
  m.Ball({0, 0.31f, 0.03f}, {0.06f, 0.025f, 0.085f}, DarkWood);
  m.Point("Saddle", {0, 0.16f, 0.02f});
  // The ring lies flat by nature, and 90 degrees about z stand it up to roll along z. It comes
  // last because whatever followed would be turned too. Its lowest point, 0.18 - 0.125 - 0.022 =
  // 0.033, meets the top of the board at 0.035.
  auto wheel = m.Tilted({0, 0.18f, -0.3f}, {0, 0, 90});
  m.Ring(Vec3(0), 0.125f, 0.022f, Ink);
  m.Ball(Vec3(0), {0.11f, 0.008f, 0.11f}, White);
}

void BicycleStation(MeshBuilder& m) {
  Deck(m, {2.84f, 1.8f});
  Hut(m, {-0.65f, kDeck, 0.37f}, Plum, Peach, false);
  m.Box({0.72f, kDeck, 0.55f}, {0.7f, 0.75f, 0.45f}, Teal, 0.06f);
  m.Tube({{0.72f, 0.8f, 0.55f, 0.07f}, {0.72f, 1.22f, 0.55f, 0.07f}}, Shiny(Steel), 8);
  m.Ball({0.72f, 1.38f, 0.55f}, {0.19f, 0.22f, 0.19f}, {LampLight, Surface::Glow});
  // The hub height leaves room below: 0.54 - 0.38 = 0.16, above the deck's 0.09.
  Fan(m, {0.72f, 0.54f, 0.28f}, 0.38f, 12);
  const Color paints[] = {Coral, Gold, Choose};
  for (int i = 0; i < 3; i++) {
    auto place = m.At({float(i - 1) * 0.85f, kDeck, -0.4f});
    Bicycle(m, paints[i]);
  }
}

// What its robots carry lies beside it.
void Stable(MeshBuilder& m, Color roof, Color wall, Color ring, std::string_view load, float size) {
  Hut(m, {-0.25f, 0, 0.37f}, roof, wall, true);
  Pad(m, {-0.3f, 0, -0.47f}, ring);
  // The third piece rests on the first two, halfway between them at a height of 0.36; the fourth
  // lies alone by the pad. The heights are the same for every load, so a new load needs a size
  // that suits 0.36.
  for (Vec3 p :
       {Vec3(0.66f, 0, 0.5f), Vec3(0.64f, 0, 0.02f), Vec3(0.65f, 0.36f, 0.27f), Vec3(0.58f, 0, -0.6f)}) {
    auto piece = m.At(p, m.dice.Around(10), size);
    Build(m, load);
  }
}

// Lambdas without captures stand in where a model needs arguments. The pair matches the ground
// covered: a deck 1.86 wide goes with 2, one 2.84 wide with 3.
constexpr ModelEntry kStationModels[] = {
    {"drone_center", DroneCenter, {2, 2}},
    {"weather_tree", WeatherTree, {2, 2}},
    {"wind_station", WindStation, {2, 2}},
    {"bicycle_station", BicycleStation, {3, 2}},
    {"feeding_center", [](MeshBuilder& m) { Stable(m, Gold, Teal, Gold, "cow_feed", 0.5f); }, {2, 2}},
    {"robot_stable",
     [](MeshBuilder& m) { Stable(m, Coral, Lerp(Teal, White, 0.45f), Coral, "hay_bale", 0.8f); },
     {2, 2}},
};

}  // namespace

ModelList Stations() { return kStationModels; }

}  // namespace game
