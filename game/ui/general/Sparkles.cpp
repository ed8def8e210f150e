#include "game/ui/general/Sparkles.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/Box.h"

namespace game {

WIDGET(Sparkles)

void Sparkles::Burst() { began_ = Run::Get<Clock>().UnscaledTime(); }

void Sparkles::Paint(Painter& painter) {
  constexpr int kSparks = 10;
  const float age = float(Run::Get<Clock>().UnscaledTime() - began_) / seconds;
  if (age >= 1) return;
  const Rect area = GetBox().Local();
  constexpr float kGrown = 0.15f;  // they all begin in one place, where large ones would be a blot
  const float left = 1 - age, way = 1 - left * left * left;
  const float arm = area.Size().y * 0.055f * std::min(left, age / kGrown);
  for (int i = 0; i < kSparks; ++i) {
    const bool inner = i % 2;
    const float angle = glm::radians(360.f * float(i) / kSparks);
    const Vec2 at =
        area.Center() + Vec2(std::sin(angle), std::cos(angle)) * area.Size() * way * (inner ? 0.38f : 0.5f);
    for (const Vec2 reach : {Vec2(arm, 0), Vec2(0, arm)})
      painter.Line(at - reach, at + reach, arm * 0.6f, inner ? palette::White : palette::Chosen);
  }
}

}  // namespace game
