/*
 * Burst runs an age from 0 to 1, and Paint derives each spark's place and size from it alone; at 1
 * nothing is drawn.
 */
#include "game/ui/general/Sparkles.h"

#include "engine/render/Painter.h"
#include "engine/ui/Box.h"

namespace game {

WIDGET(Sparkles)

void PaintSpark(Painter& painter, Vec2 at, float ray, Color color) {
  constexpr float kThin = 0.3f;
  // A square turned by 45 degrees has its corners at a distance of `ray`. Squeezed once in width
  // and once in height, it gives the four points.
  const float half = ray / std::sqrt(2.f);
  for (const Vec2 shape : {Vec2(kThin, 1), Vec2(1, kThin)}) {
    const Painter::Scope keep(painter);
    painter.Transform(at, shape);
    painter.Transform(at, Vec2(1), 45);
    painter.Box({at.x - half, at.y - half, 2 * half, 2 * half}, 0, color);
  }
}

void Sparkles::Burst() {
  // Otherwise two tweens would write the same age.
  burst_.Kill();
  burst_ = Tween::Value<float>(this, 0, 1, seconds, [this](const float& age) { age_ = age; },
                               {.ease = Ease::Linear, .unscaled = true});
}

void Sparkles::Paint(Painter& painter) {
  // None flies down, where the numbers stand.
  constexpr int kSparks = 9;
  // Nine sparks from -120 to 120 degrees, 30 apart, with 0 straight up.
  constexpr float kFirst = -120, kStep = -2 * kFirst / (kSparks - 1);
  if (age_ >= 1) return;
  const Rect area = Area();
  constexpr float kGrown = 0.15f;  // they all begin in one place, where large ones would be a blot
  const float left = 1 - age_, way = 1 - left * left * left;
  // Grows until an age of about 0.13, then shrinks to nothing.
  const float ray = area.Size().y * 0.075f * std::min(left, age_ / kGrown);
  for (int i = 0; i < kSparks; ++i) {
    const bool inner = i % 2;
    const float angle = glm::radians(kFirst + kStep * float(i));
    const Vec2 at =
        area.Center() + Vec2(std::sin(angle), std::cos(angle)) * area.Size() * way * (inner ? 0.38f : 0.5f);
    PaintSpark(painter, at, inner ? ray * 0.75f : ray, inner ? palette::White : palette::Chosen);
  }
}

}  // namespace game
