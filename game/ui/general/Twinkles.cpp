/*
 * Works out each star's place and size from the clock alone, so nothing is kept between frames.
 */
#include "game/ui/general/Twinkles.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/Box.h"
#include "game/ui/general/Sparkles.h"

namespace game {

WIDGET(Twinkles)

void Twinkles::Paint(Painter& painter) {
  constexpr double kLife = 1.5;                          // seconds
  constexpr Vec2 kStride{0.7548776662f, 0.5698402910f};  // such steps cover a square evenly
  const Rect area = GetBox().Local();
  for (int i = 0; i < count; ++i) {
    // The stars are spread evenly over one life: of 7, star 3 runs 3/7 of a life ahead of star 0.
    const double lives = Run::Get<Clock>().UnscaledTime() / kLife + double(i) / count;
    // Each life of each star has a number of its own: life 2 of star 3 among 7 is 17. It changes
    // when the sine below is zero, so the jump to a new place isn't seen.
    const auto place = float(int64_t(lives) * count + i);
    // Half a size is kept free on each side, so that a star at its largest stays within the box.
    const Vec2 center = Vec2(area.x, area.y) + size / 2 + (area.Size() - size) * glm::fract(kStride * place);
    const float arm = size / 2 * std::sin(glm::pi<float>() * float(lives - std::floor(lives)));
    PaintSpark(painter, center, arm, palette::Chosen);
    PaintSpark(painter, center, arm * 0.6f, palette::White);
  }
}

}  // namespace game
