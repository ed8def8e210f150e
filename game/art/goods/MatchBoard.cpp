// Boards of small games, and what stands on them. Tiles are white, and are tinted where they lie. One
// is two cells wide.
#include "game/art/Catalogue.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Each profile pair is a radius and a height, and six segments turn it into a hexagon. The last
// two points drop from 0.27 to 0.24, which leaves a shallow dish inside the rim.
void MatchTile(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{1.04f, 0}, {1.11f, 0.06f}, {1.11f, 0.2f}, {1.03f, 0.27f}, {0.9f, 0.27f}, {0.86f, 0.24f}},
          {Lerp(Stone, White, 0.5f), White}, 6);
}

void Slot(MeshBuilder& m, Color rim) {
  m.Box({0, -0.1f, 0}, {1.64f, 0.24f, 1.52f}, rim, 0.12f);
  // Ends at 0.16, just above the outer box at 0.14, so the lighter floor shows and a rim of 0.15
  // is left on each side.
  m.Box({0, -0.08f, 0}, {1.34f, 0.24f, 1.22f}, Lerp(Cream, rim, 0.1f), 0.05f);
}

void Carousel(MeshBuilder& m) {
  m.Lathe({0, 0.24f, 0}, {{0.78f, 0}, {0.84f, 0.06f}, {0.78f, 0.13f}}, Shiny(Coral), 28);
  // What follows belongs to the part "Plate", so the base above must be built before it.
  auto turning = m.Part("Plate", {0, 0.34f, 0});
  m.Lathe(Vec3(0), {{0.7f, 0}, {0.66f, 0.05f}}, White, 28);
  for (int i = 0; i < 3; i++) {
    auto arm = m.At(Vec3(0), 120.f * float(i));
    std::vector<Vec4> arc;
    for (int s = 0; s <= 6; s++) {
      // Runs from 8 to 74 degrees, which leaves room for the arrowhead before the next arm begins
      // at 120.
      const float angle = glm::radians(8.f + 11.f * float(s));
      arc.push_back({std::cos(angle) * 0.46f, 0.08f, std::sin(angle) * 0.46f, 0.055f});
    }
    m.Tube(arc, Shiny(Choose), 7);
    // The head starts where the arc does, as 0.14 radians are about 8 degrees, and narrows from
    // 0.13 to 0.01 towards smaller angles.
    m.Tube({{std::cos(0.14f) * 0.46f, 0.08f, std::sin(0.14f) * 0.46f, 0.13f}, {0.5f, 0.08f, -0.14f, 0.01f}},
           Shiny(Choose), 7);
  }
  m.Lathe(Vec3(0), {{0.12f, 0}, {0.12f, 0.22f}, {0.05f, 0.28f}}, Shiny(Gold), 12);
}

void Key(MeshBuilder& m) {
  m.snowless = true;  // who carries it is known by its gold
  auto lean = m.Tilted({0, 0.05f, 0}, {0, 0, 14});
  const Paint gold = Shiny(Gold);
  std::vector<Vec4> bow;
  // Fifteen points, the last upon the first, close the ring. Its lowest point is at 0.58, so the
  // shaft from 0.6 meets it.
  for (int i = 0; i <= 14; i++) {
    const float angle = 6.2832f * float(i) / 14;
    bow.push_back({std::cos(angle) * 0.16f, 0.74f + std::sin(angle) * 0.16f, 0, 0.055f});
  }
  m.Tube(bow, gold, 8);
  m.Tube({{0, 0.6f, 0, 0.05f}, {0, 0.04f, 0, 0.05f}}, gold, 8);
  m.Box({0.11f, 0.05f, 0}, {0.2f, 0.08f, 0.08f}, gold, 0.02f);
  m.Box({0.09f, 0.2f, 0}, {0.15f, 0.07f, 0.08f}, gold, 0.02f);
}

// One tile wide; `gate` has the lock.
void Wall(MeshBuilder& m, bool gate) {
  if (gate) {
    // Planks of 0.46 stand 0.48 apart from -0.95 to 0.95, the same 1.9 that the crossbars span.
    for (int i = 0; i < 4; i++)
      m.Box({-0.72f + 0.48f * float(i), 0, 0}, {0.46f, 1, 0.22f}, m.Vary(Wood), 0.05f);
    for (const float y : {0.18f, 0.7f}) m.Box({0, y, -0.1f}, {1.9f, 0.12f, 0.1f}, DarkWood, 0.02f);
    m.Box({0, 0.34f, -0.14f}, {0.34f, 0.3f, 0.14f}, Shiny(Gold), 0.05f);
    m.Ball({0, 0.5f, -0.215f}, {0.05f, 0.05f, 0.015f}, Ink);
    return;
  }
  for (int row = 0; row < 3; row++)
    for (int i = 0; i < 3; i++) {
      // The middle row is shifted by 0.16 against the others, so that the joints do not line up.
      const float x = -0.66f + 0.66f * float(i) + (row % 2 ? 0.12f : -0.04f);
      m.Box({x, 0.3f * float(row), 0}, {0.63f, 0.29f, 0.42f}, m.Vary(Stone, 2), 0.07f);
    }
}

void Door(MeshBuilder& m) {
  m.Box(Vec3(0), {0.62f, 0.8f, 0.07f}, Teal, 0.05f);
  m.Box({0, 0.08f, -0.03f}, {0.46f, 0.64f, 0.05f}, {Glass, Lerp(Glass, White, 0.5f), Surface::Glossy}, 0.03f);
  m.Box({0, 0.38f, -0.04f}, {0.5f, 0.05f, 0.05f}, Teal, 0.01f);
}

// A present with a ribbon: nobody sees who is inside.
void Box(MeshBuilder& m) {
  m.Box(Vec3(0), {0.86f, 0.62f, 0.86f}, {Lerp(Lilac, White, 0.15f), Lilac}, 0.08f);
  m.Box({0, 0.56f, 0}, {0.98f, 0.2f, 0.98f}, Lerp(Lilac, White, 0.45f), 0.07f);
  // Both ribbon pieces are slightly larger than the box or lid they wrap, or their faces would
  // coincide. They lie off centre, at 0.24, to leave the lid free for its mark.
  m.Box({0, 0.01f, 0.24f}, {0.88f, 0.77f, 0.16f}, Coral, 0.02f);
  m.Box({0, 0.55f, 0.24f}, {1.01f, 0.225f, 0.16f}, Coral, 0.03f);
  for (const float side : {-1.f, 1.f}) {
    auto loop = m.Tilted({side * 0.15f, 0.87f, 0.24f}, {0, 0, side * 24});
    m.Ball(Vec3(0), {0.17f, 0.1f, 0.09f}, Shiny(Coral));
  }
  m.Ball({0, 0.83f, 0.24f}, Vec3(0.075f), Shiny(Gold));
  {
    // The braces end this frame before the lid's begins; otherwise the second mark would be placed
    // relative to the first.
    auto front = m.At({0, 0.06f, -0.46f}, 0, 0.5f);
    Build(m, "question");
  }
  auto lid = m.Tilted({0, 0.78f, -0.42f}, {90, 0, 0}, Vec3(0.54f));
  Build(m, "question");
}

// Along one side of a tile.
void Fence(MeshBuilder& m) {
  for (const float x : {-0.42f, 0.f, 0.42f}) {
    m.Box({x, 0, 0}, {0.17f, 0.68f, 0.12f}, White, 0.03f);
    m.Ball({x, 0.7f, 0}, Vec3(0.08f), Coral);
  }
  // A hexagon's side is as long as its corner radius, so rails of 1.1 fit the tile's 1.11.
  for (const float y : {0.18f, 0.45f}) m.Box({0, y, 0.02f}, {1.1f, 0.11f, 0.08f}, White, 0.02f);
}

void Hat(MeshBuilder& m) {
  m.Lathe(Vec3(0), {{0.15f, 0}, {0.11f, 0.1f}, {0.01f, 0.32f}}, {Coral, Gold}, 14);
  m.Ball({0, 0.33f, 0}, Vec3(0.05f), White);
}

// For the merge garden, to a scale of 1:3: as large as its board, which lies on the planks.
void GardenTable(MeshBuilder& m) {
  auto small = m.At(Vec3(0), 0, 1 / 3.f);
  constexpr float kWidth = 12.7f, kDepth = 12.5f, kHeight = 0.3f;
  constexpr int kPlanks = 9;
  // Its top, at 0.32, reaches into the planks, which start at 0.3, so dark wood shows through
  // their gaps. The planks jut out 0.1 on each side, which hides their small random shifts.
  m.Box({0, 0, 0}, {kWidth - 0.2f, kHeight + 0.02f, kDepth - 0.2f}, DarkWood, 0.05f);
  for (int i = 0; i < kPlanks; i++)
    m.Box({m.dice.Around(0.04f), kHeight, kDepth * ((float(i) + 0.5f) / kPlanks - 0.5f)},
          {kWidth, 0.14f, kDepth / kPlanks - 0.05f}, m.Vary(Lerp(Wood, LightWood, 0.3f), 1.5f), 0.05f);
}

constexpr ModelEntry kMatchBoardModels[] = {
    {"garden_table", GardenTable},
    {"match_tile", MatchTile},
    {"match_slot", [](MeshBuilder& m) { Slot(m, Wood); }},
    {"match_slot_revive", [](MeshBuilder& m) { Slot(m, Gold); }},
    {"match_carousel", Carousel},
    {"match_key", Key},
    {"match_wall", [](MeshBuilder& m) { Wall(m, false); }},
    {"match_gate", [](MeshBuilder& m) { Wall(m, true); }},
    {"match_door", Door},
    {"match_box", Box},
    {"match_fence", Fence},
    {"match_hat", Hat},
};

}  // namespace

ModelList MatchBoard() { return kMatchBoardModels; }

}  // namespace game
