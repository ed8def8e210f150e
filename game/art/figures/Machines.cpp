// What skilled workers send out.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// A dark visor with two shining eyes.
void Visor(MeshBuilder& m, Vec3 middle, float width) {
  // All measures are shares of the width, so a visor keeps its look at any size. The eyes reach
  // 0.22 of the width forward and the visor 0.2, so they stand out of it.
  m.Ball(middle, {width / 2, width * 0.3f, width * 0.2f}, Shiny(Ink));
  for (float side : {-1.f, 1.f})
    m.Ball(middle + Vec3(side * 0.18f, 0, -0.17f) * width, Vec3(0.07f, 0.11f, 0.05f) * width,
           {ShoreWater, Surface::Glow});
}

void Rotor(MeshBuilder& m, std::string name, Vec3 place, float radius) {
  // The part's origin is the hub, and the blade is centred on it, so that it turns in place.
  auto rotor = m.Part(std::move(name), place);
  m.Ball(Vec3(0), Vec3(0.025f), Gold);
  m.Box({0, -0.006f, 0}, {radius * 2, 0.012f, 0.045f}, White, 0.005f);
}

void Hay(MeshBuilder& m, Vec3 place) {
  auto hay = m.Part("Hay", place);
  // Shrinks the bale inside its part, so `place` itself is not scaled and stays in the carrier's
  // coordinates.
  auto small = m.At(Vec3(0), 0, 0.42f);
  HayBale(m);
}

void Drone(MeshBuilder& m) {
  m.Ball({0, 0.2f, 0}, {0.17f, 0.1f, 0.19f}, Shiny(White));
  m.Ball({0, 0.11f, 0}, {0.11f, 0.09f, 0.11f}, Shiny(Water));
  Visor(m, {0, 0.21f, -0.155f}, 0.2f);
  // The lowest bit of i picks the side and the next one front or back: RotorA is front left, B
  // front right, C back left and D back right.
  for (int i = 0; i < 4; i++) {
    const Vec3 tip(i % 2 ? 0.25f : -0.25f, 0.26f, i / 2 ? 0.25f : -0.25f);
    m.Tube({{0, 0.2f, 0, 0.028f}, Vec4(tip, 0.022f)}, Choose, 6);
    m.Tube({{tip.x * 0.8f, 0, tip.z * 0.8f, 0.014f}, {tip.x * 0.7f, 0.24f, tip.z * 0.7f, 0.014f}}, DarkStone,
           5);
    m.Ring(tip + Vec3(0, 0.03f, 0), 0.135f, 0.014f, Coral);
    Rotor(m, std::string("Rotor") + char('A' + i), tip + Vec3(0, 0.04f, 0), 0.115f);
  }
}

void FeedingRobot(MeshBuilder& m) {
  m.Ball({0, 0.28f, 0}, {0.2f, 0.19f, 0.19f}, {Orange, Gold, Surface::Glossy});
  m.Lathe(Vec3(0), {{0.07f, 0}, {0.11f, 0.12f}}, Steel, 10);
  Visor(m, {0, 0.32f, -0.15f}, 0.25f);
  for (float side : {-1.f, 1.f}) {
    m.Tube({{side * 0.17f, 0.25f, 0, 0.025f},
            {side * 0.24f, 0.14f, -0.08f, 0.022f},
            {side * 0.17f, 0.1f, -0.2f, 0.02f}},
           Steel, 6);
    m.Ball({side * 0.17f, 0.1f, -0.21f}, Vec3(0.04f), White);
  }
  m.Tube({{0, 0.45f, 0, 0.018f}, {0, 0.56f, 0, 0.015f}}, Steel, 6);
  Rotor(m, "Rotor", {0, 0.57f, 0}, 0.26f);
  // Set between the hands, which end at z = -0.21 and x = 0.17 on either side. Moving the arms
  // means moving the bale.
  Hay(m, {0, 0, -0.26f});
}

void WalkingRobot(MeshBuilder& m) {
  m.Box({0, 0.17f, 0}, {0.3f, 0.24f, 0.22f}, Shiny(Choose), 0.05f);
  m.Box({0, 0.42f, 0}, {0.34f, 0.23f, 0.26f}, Shiny(White), 0.07f);
  Visor(m, {0, 0.54f, -0.11f}, 0.27f);
  for (float side : {-1.f, 1.f}) {
    m.Tube({{side * 0.15f, 0.35f, 0, 0.03f},
            {side * 0.21f, 0.26f, -0.06f, 0.026f},
            {side * 0.16f, 0.24f, -0.19f, 0.026f}},
           Steel, 6);
    // The hip is 0.19 above the ground and the foot is placed 0.19 below it, so the two numbers go
    // together.
    auto leg = m.Part(side < 0 ? "LegLeft" : "LegRight", {side * 0.08f, 0.19f, 0});
    m.Tube({{0, 0, 0, 0.03f}, {0, -0.14f, 0, 0.03f}}, Steel, 6);
    m.Box({0, -0.19f, -0.02f}, {0.11f, 0.07f, 0.16f}, Coral, 0.025f);
  }
  Hay(m, {0, 0.19f, -0.24f});
  // A part of its own with its origin at the foot of the rod, just inside the top of the body, so
  // it can sway without coming loose.
  auto aerial = m.Part("Aerial", {0, 0.64f, 0});
  m.Tube({{0, 0, 0, 0.01f}, {0, 0.1f, 0, 0.01f}}, Steel, 5);
  m.Ball({0, 0.12f, 0}, Vec3(0.035f), Shiny(Coral));
}

void RainCloud(MeshBuilder& m) {
  // Each puff's radius about equals its height, so all of them end at y = 0 or 0.01 below and the
  // cloud gets a level underside: 0.27 - 0.27 = 0, 0.18 - 0.19 = -0.01.
  const Vec4 puffs[] = {{0, 0.27f, 0, 0.27f},          {-0.28f, 0.18f, 0.02f, 0.19f},
                        {0.28f, 0.19f, 0, 0.2f},       {0.05f, 0.17f, 0.22f, 0.18f},
                        {-0.1f, 0.16f, -0.18f, 0.17f}, {0.14f, 0.15f, -0.17f, 0.15f}};
  m.Puffs(puffs, {Lerp(Glass, White, 0.35f), White});
}

// On which windows show a worker.
void Turntable(MeshBuilder& m) {
  // The profile is given as pairs of radius and height. The grass starts at 0.07, a little below
  // the rim's top at 0.08, so no gap shows between them.
  m.Lathe(Vec3(0), {{0.4f, 0}, {0.43f, 0.02f}, {0.43f, 0.06f}, {0.41f, 0.08f}}, {Wood, LightWood}, 28);
  m.Lathe({0, 0.07f, 0}, {{0.39f, 0}, {0.37f, 0.03f}}, SunnyGrass, 28);
}

constexpr ModelEntry kMachineModels[] = {
    {"drone", Drone},          {"feeding_robot", FeedingRobot}, {"walking_robot", WalkingRobot},
    {"rain_cloud", RainCloud}, {"turntable", Turntable},
};

}  // namespace

ModelList Machines() { return kMachineModels; }

}  // namespace game
