/*
 * Blends a model's opacity and wash to new values within 0.15 seconds, starting from whatever the
 * view shows at the moment.
 */
#include "game/scene/world/Fading.h"

#include "engine/animation/Tween.h"
#include "game/art/ModelView.h"

namespace game {

void FadeTo(ModelView& view, float alpha, Color wash) {
  constexpr float kSeconds = 0.15f;
  const Look before = view.GetLook();
  // A wash without alpha shows no colour, so the new colour only grows thicker and doesn't shift
  // from an unseen one.
  const Color from = before.wash.a > 0 ? before.wash : wash.WithAlpha(0);
  Tween::KillAll(&view);
  if (before.tint.a == alpha && from == wash) return;
  const auto show = [&view, solid = before.tint.a, alpha, from, wash](const float& part) {
    Look look = view.GetLook();  // its outline may change meanwhile
    look.tint.a = glm::mix(solid, alpha, part);
    look.wash = Lerp(from, wash, part);
    view.SetLook(look);
  };
  Tween::Value<float>(&view, 0, 1, kSeconds, show);
}

}  // namespace game
