/*
 * Builds the farmhouse out of shared carpentry and offers it by name through Homes(). Places nest:
 * each m.At counts from those still in scope, so the braces decide what moves along with what.
 */
#include "game/art/Carpentry.h"
#include "game/art/Catalogue.h"

namespace game {
namespace {

void Farmhouse(MeshBuilder& m) {
  const Vec2 walls(2.5f, 1.9f), window(0.36f, 0.46f);
  const Slope slope = SweptSlope(2.7f, 1.08f, 1.25f);
  // Set back because the porch reaches 0.72 before the front wall: the ground floor then runs from
  // z = -1.37 to 1.25, nearly centred.
  auto house = m.At({0, 0, 0.3f});
  StoneFoot(m, walls);
  GabledWalls(m, slope, walls.x, walls.y / 2, palette::Cream);
  TiledRoof(m, slope, 2.85f, palette::Coral);
  for (float x : {-1.f, 1.f})
    for (float z : {-1.f, 1.f})
      m.Box({x * walls.x / 2, 0, z * walls.y / 2}, {0.11f, 1.25f, 0.11f}, m.Vary(palette::Wood));

  {
    auto front = m.At({0, 0, -walls.y / 2});
    {
      auto place = m.At({0.6f, 0.5f, 0});
      Window(m, window);
      Shutters(m, window, palette::Teal);
      FlowerBox(m, 0.55f);
    }
    auto porch = m.At({-0.55f, 0, 0});
    m.Box({0, 0, -0.36f}, {1.15f, 0.12f, 0.72f}, palette::LightWood);
    m.Box({0, 0.12f, -0.14f}, {0.6f, 0.04f, 0.3f}, palette::Stone);
    auto door = m.At({0, 0.12f, 0});
    Door(m, {0.4f, 0.78f}, palette::Teal);
    // Still within the door's place, 0.12 up, so the posts stand on the porch floor.
    for (float x : {-0.5f, 0.5f}) m.Box({x, 0, -0.64f}, {0.07f, 0.85f, 0.07f}, palette::White);
  }
  for (float side : {-90.f, 90.f}) {
    // Turn first, then step out by half the length: the other way round, both gables would land at
    // the front.
    auto gable = m.At(Vec3(0), side);
    auto wall = m.At({0, 0, -walls.x / 2});
    for (float x : {-0.45f, 0.45f}) {
      auto place = m.At({x, 0.5f, 0});
      Window(m, window);
      Shutters(m, window, palette::Teal);
      FlowerBox(m, 0.5f);
    }
    auto attic = m.At({0, 1.5f, 0});
    Window(m, {0.26f, 0.36f});
  }
  auto chimney = m.At({0.75f, 1.6f, 0.45f});
  Chimney(m, 0.3f, 1.1f);
}

constexpr ModelEntry List[] = {{"farmhouse", Farmhouse}};

}  // namespace

ModelList Homes() { return List; }

}  // namespace game
