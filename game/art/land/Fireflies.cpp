/*
 * Scatters homes over the grass once, in the constructor, and adds a glowing dot near each of them
 * to the world whenever the lamps are lit. Where a dot is and how bright it is follow from the
 * time and its index alone, so nothing is kept between frames.
 */
#include "game/art/land/Fireflies.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/stage/Stage.h"
#include "game/art/kit/Dice.h"

namespace game {

namespace {

constexpr float kApart = 3.6f;   // units, on average
constexpr float kInland = 3.5f;  // units from the sea to where grass begins
constexpr float kFromPath = 0.5f;

}  // namespace

Fireflies::Fireflies(const Terrain& ground, const Rect& area) {
  Dice dice("fireflies");
  for (float x = area.x; x < area.Right(); x += kApart) {
    for (float z = area.y; z < area.Top(); z += kApart) {
      const Vec3 home = Vec3(x, 0, z) + Vec3(dice.Roll(), 0, dice.Roll()) * kApart;
      const Vec4 depths = ground.Depths({home.x, home.z});
      if (depths[Terrain::Land] > kInland && depths[Terrain::Path] < -kFromPath)
        homes_.push_back(home + Vec3(0, dice.Between(0.5f, 1.6f), 0));
    }
  }
}

void Fireflies::Show(RenderWorld& world) const {
  if (Run::Get<Stage>().ambience.lamps > 0) ShowAt(Run::Get<Clock>().Time(), world);
}

void Fireflies::ShowAt(double seconds, RenderWorld& world) const {
  // 628.3 is about 100 turns, which keeps the float small. The factors 1, 2, 1.7 and 0.8 below
  // make 100, 200, 170 and 80 whole turns of it, so no light jumps when the time wraps.
  for (size_t i = 0; i < homes_.size(); ++i) {
    // Each has a pace of its own, and is dark for a third of the time.
    const float own = float(i) * 2.4f,
                way = float(std::fmod(seconds * (0.3 + 0.02 * double(i % 7)), 628.3)) + own;
    const float glow = glm::smoothstep(-0.5f, 0.3f, std::sin(way * 2 + own));
    if (glow <= 0) continue;
    world.dots.push_back(
        {.position = homes_[i] + Vec3(std::sin(way), 0.3f * std::sin(way * 1.7f), std::cos(way * 0.8f)),
         .size = 0.17f,
         .color = Color::Hex(0xFFA838).WithAlpha(glow),
         .shape = Dot::Shape::Spark,
         .glow = 1});
  }
}

}  // namespace game
