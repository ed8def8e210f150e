// What wind and tide leave on the island overnight, and the fence round what nobody has tended for long.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Greenery.h"

namespace game {
namespace {

using namespace palette;

void SandPatch(MeshBuilder& m) { m.Ball(Vec3(0), {0.42f, 0.04f, 0.38f}, {Sand, SunnySand}, 0.1f); }

void Driftwood(MeshBuilder& m) {
  SandPatch(m);
  // Each stick lies 0.07 higher than the last and is turned 55 degrees further, so the three rest
  // crosswise: at heights 0.08, 0.15 and 0.22, with turns of 0, 55 and 110. The variable is held
  // to the end of the loop body, over both tubes, so that a twig shares the tilt of its stick.
  for (int i = 0; i < 3; i++) {
    auto stick = m.Tilted({0, 0.08f + 0.07f * float(i), 0}, {0, 55 * float(i), float(i) * 7});
    m.Tube({{-0.38f, 0, 0, 0.06f}, {0, 0.02f, 0.04f, 0.07f}, {0.36f, 0, -0.02f, 0.045f}},
           m.Vary(i == 1 ? Wood : LightWood), 7);
    m.Tube({{0.1f, 0.02f, 0.03f, 0.035f}, {0.22f, 0.13f, 0.12f, 0.02f}}, LightWood, 5);
  }
  m.Ball({-0.26f, 0.06f, -0.24f}, {0.09f, 0.05f, 0.08f}, Blossom);
}

void Toadstools(MeshBuilder& m) {
  m.Ball(Vec3(0), {0.4f, 0.05f, 0.36f}, Pine, 0.15f);
  // The y of a spot is a size, not a height: all three stand on the ground, and the last, at x
  // 0.22 and z -0.2, is built half as large as the first.
  for (const Vec3 spot : {Vec3(0.05f, 1, 0.08f), Vec3(-0.22f, 0.68f, -0.12f), Vec3(0.22f, 0.5f, -0.2f)}) {
    auto one = m.At({spot.x, 0, spot.z}, m.dice.Between(0, 360), spot.y);
    m.Lathe(Vec3(0), {{0.09f, 0}, {0.075f, 0.15f}, {0.06f, 0.32f}}, Cream);
    // The cap begins at 0.28, a little below the stem's end at 0.32, so that no gap opens between
    // them.
    m.Lathe({0, 0.28f, 0}, {{0.05f, 0}, {0.25f, 0.01f}, {0.23f, 0.09f}, {0.13f, 0.18f}, {0, 0.21f}},
            {Orange, Gold});
  }
}

void ShinyStones(MeshBuilder& m) {
  m.Ball({0, 0.07f, 0.06f}, {0.3f, 0.2f, 0.25f}, m.Vary(Stone), 0.2f);
  m.Ball({-0.26f, 0.04f, -0.16f}, {0.14f, 0.1f, 0.13f}, m.Vary(DarkStone), 0.2f);
  for (int i = 0; i < 4; i++) {
    // Steps of 0.1 aside and 19 degrees spread the shards like a fan: they lean by 26, 7, -12 and
    // -31, and the second is the large one.
    auto shard = m.Tilted({0.1f * float(i) - 0.12f, 0.14f, -0.04f}, {-14, 0, 26 - 19 * float(i)},
                          Vec3(i == 1 ? 1.3f : 0.85f));
    m.Lathe(Vec3(0), {{0.05f, 0}, {0.07f, 0.22f}, {0, 0.32f}}, {Lilac, Glass}, 5);
  }
}

void Bottle(MeshBuilder& m) {
  SandPatch(m);
  auto bottle = m.Tilted({0.18f, 0.04f, 0}, {0, 0, 48});
  m.Lathe(Vec3(0), {{0, 0}, {0.14f, 0.01f}, {0.15f, 0.34f}, {0.06f, 0.46f}, {0.055f, 0.6f}, {0, 0.6f}},
          {Teal, ShoreWater});
  // The glass has a radius of about 0.143 at this height, so 0.153 keeps the label just outside
  // it.
  m.Lathe({0, 0.12f, 0}, {{0.153f, 0}, {0.157f, 0.15f}}, Cream);
  m.Ring({0, 0.5f, 0}, 0.062f, 0.02f, Coral);
  m.Lathe({0, 0.58f, 0}, {{0.045f, 0}, {0.055f, 0.09f}, {0, 0.09f}}, Wood);
}

// One cell of it, along x.
void OldRailing(MeshBuilder& m) {
  const Color grey = Lerp(Wood, Stone, 0.45f);
  // There is no post at 0.5, since the next cell along x brings it as its own at -0.5.
  for (float x : {-0.5f, 0.f}) {
    auto post = m.Tilted({x, -0.02f, 0}, {m.dice.Around(9), 0, m.dice.Around(9)});
    m.Box(Vec3(0), {0.09f, m.dice.Between(0.38f, 0.52f), 0.09f}, m.Vary(grey));
  }
  m.Beam({-0.54f, 0.3f, -0.05f}, {0.54f, 0.3f + m.dice.Around(0.06f), -0.05f}, 0.03f, 0.08f, m.Vary(grey));
  m.Beam({-0.5f, 0.17f, -0.05f}, {0.1f, 0.03f, -0.08f}, 0.03f, 0.07f, m.Vary(grey));
  for (int i = 0; i < 5; i++)
    m.Blade({m.dice.Around(0.45f), 0, 0}, {m.dice.Around(0.12f), 0.34f, m.dice.Around(0.14f)}, 0.07f, 0.2f,
            m.Vary(Leaf));
}

// Before a house that nobody has looked after: boards across its front, fallen tiles and weeds.
void Litter(MeshBuilder& m) {
  const Color grey = Lerp(Wood, Stone, 0.45f);
  // The sign swaps the ends: one board rises from x -0.62 to 0.4, the other from 0.62 to -0.4, so
  // they cross.
  for (float side : {-1.f, 1.f})
    m.Beam({side * 0.62f, 0.02f, -0.12f}, {side * -0.4f, 1.0f, 0.1f}, 0.17f, 0.05f, m.Vary(grey), {0, 0, -1});
  m.Beam({-0.8f, 0.4f, -0.02f}, {0.76f, 0.52f, -0.02f}, 0.16f, 0.05f, m.Vary(grey), {0, 0, -1});
  for (int i = 0; i < 6; i++) {
    auto fallen = m.Tilted({m.dice.Around(0.9f), 0.02f, m.dice.Between(-0.45f, -0.15f)},
                           {m.dice.Around(16), m.dice.Between(0, 360), m.dice.Around(16)});
    m.Box(Vec3(0), {0.26f, 0.05f, 0.28f}, m.Vary(Lerp(Coral, Stone, 0.35f)), 0.014f);
  }
  for (int i = 0; i < 14; i++)
    m.Blade({m.dice.Around(0.95f), 0, m.dice.Around(0.3f) - 0.15f},
            {m.dice.Around(0.14f), m.dice.Between(0.25f, 0.5f), m.dice.Around(0.14f)}, 0.08f, 0.2f,
            {m.Vary(Leaf), Surface::Leaf});
}

constexpr ModelEntry kFindModels[] = {
    {"driftwood", Driftwood}, {"toadstools", Toadstools},  {"shiny_stones", ShinyStones},
    {"drift_bottle", Bottle}, {"old_railing", OldRailing}, {"litter", Litter},
};

}  // namespace

ModelList Finds() { return kFindModels; }

}  // namespace game
