// Evenings are golden, then orange, then blue, and mornings the other way round. The day's stages only change
// from one to the next within seconds, and weak machines skip dusk: so this light lies over theirs while the
// sun is low.
#pragma once
#include "engine/render/Ambience.h"

namespace game {

// Hours after sunset and before sunrise, when neither sun nor moon throws a shadow: there they change places.
constexpr float kMoonrise = 0.4f;

// `hours` of the island's day since the sun rose, or until it sets: below 0 at night.
Ambience InLowSun(const Ambience& stage, float hours);

}  // namespace game
