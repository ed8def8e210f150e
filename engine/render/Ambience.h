// The light and air of a moment. Day and night are two of these, and any time between them a blend.
#pragma once
#include "engine/core/Math.h"

namespace engine {

// A painter's colour as light.
Vec3 ToLinear(Color color);

// Light is linear: 1 is what a white sheet throws back in plain light.
struct Ambience {
  Vec3 sunDirection{0, 1, 0};  // towards the sun, or the moon
  Vec3 sun{1};
  Vec3 sky{0.5f}, ground{0.3f};   // the light that fills the shade, from above and from below
  Vec3 haze{0.8f};                // what the distance fades into
  float hazeDensity = 0;          // for each unit beyond the view's middle
  Vec3 zenith{.27f, .42f, .73f};  // the sky high up
  float exposure = 1;
  float bloom = 0;      // the part of the light that spreads
  float moonlight = 0;  // 1 at night: colours are deep and blue
  float lamps = 0;      // 0 by day, 1 when lamps and windows are lit
  Vec3 lampLight{1.09f, 0.38f, 0.125f};
  float snow = 0;      // 0 to 1, on the ground and on what stands still
  float rain = 0;      // 0 to 1, how wet it is: paths are dark, the water has rings, and windows are lit
  glm::mat3 mixer{1};  // applied to the whole picture; each column is what red, green and blue become

  static Ambience Morning();
  static Ambience Noon();
  static Ambience Nightfall();
  static Ambience Night();

  // With that much of the sun behind clouds, from 0 to 1.
  Ambience UnderClouds(float cover) const;
};

Ambience Lerp(const Ambience& a, const Ambience& b, float t);

}  // namespace engine
