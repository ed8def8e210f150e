#include "game/ui/general/Twinkles.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/Box.h"

namespace game {

WIDGET(Twinkles)

void Twinkles::Paint(Painter& painter) {
  constexpr double kLife = 1.5;                          // seconds
  constexpr Vec2 kStride{0.7548776662f, 0.5698402910f};  // such steps cover a square evenly
  const Rect area = GetBox().Local();
  for (int i = 0; i < count; ++i) {
    const double lives = Run::Get<Clock>().UnscaledTime() / kLife + double(i) / count;
    const auto place = float(int64_t(lives) * count + i);
    const Vec2 center = Vec2(area.x, area.y) + area.Size() * glm::fract(kStride * place);
    const float arm = size / 2 * std::sin(glm::pi<float>() * float(lives - std::floor(lives)));
    for (const auto& [reach, width, color] :
         {std::tuple(arm, 0.36f, palette::Chosen), {arm * 0.7f, 0.16f, palette::White}}) {
      painter.Line(center - Vec2(reach, 0), center + Vec2(reach, 0), arm * width, color);
      painter.Line(center - Vec2(0, reach), center + Vec2(0, reach), arm * width, color);
    }
  }
}

}  // namespace game
