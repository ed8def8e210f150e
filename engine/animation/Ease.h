// The usual easing curves: how a movement spreads over its time.
#pragma once
#include <cstdint>
#include <string_view>

namespace engine {

// clang-format off
enum class Ease : uint8_t {
  Linear,
  InSine, OutSine, InOutSine,
  InQuad, OutQuad, InOutQuad,
  InCubic, OutCubic, InOutCubic,
  InQuart, OutQuart, InOutQuart,
  InQuint, OutQuint, InOutQuint,
  InExpo, OutExpo, InOutExpo,
  InCirc, OutCirc, InOutCirc,
  InBack, OutBack, InOutBack,           // swing beyond the ends
  InElastic, OutElastic, InOutElastic,  // swing around the ends
  InBounce, OutBounce, InOutBounce,
};
// clang-format on

// From 0 at t = 0 to 1 at t = 1. Outside of that each curve goes on as its formula does.
float Eased(Ease ease, float t);

// "OutBack" as in the list above. False, and out unchanged, for anything else.
bool ParseEase(std::string_view name, Ease& out);

}  // namespace engine
