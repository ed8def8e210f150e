/*
 * Holds the four fixed moods of the day and the arithmetic that blends them. Morning and Nightfall
 * start as copies of Noon, so a change to Noon reaches whatever they don't set themselves.
 * UnderClouds builds a fully overcast version of its own light and lets Lerp go part of the way
 * there.
 */
#include "engine/render/Ambience.h"

namespace engine {

namespace {

// `bearing` turns from straight ahead (0) to the right, for a camera that looks at the island as it usually
// does.
Vec3 SunAt(float height, float bearing) {
  // Both angles are in degrees, and the result has length 1. Noon's 39 and -90 give about (-0.64,
  // 0.63, -0.45).
  const float up = glm::radians(height), round = glm::radians(bearing - 35);
  return {std::sin(round) * std::cos(up), std::sin(up), std::cos(round) * std::cos(up)};
}

}  // namespace

// Undoes the sRGB curve for each channel, so 0.5 becomes about 0.21; alpha is dropped.
Vec3 ToLinear(Color color) {
  auto linear = [](float c) { return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f); };
  return {linear(color.r), linear(color.g), linear(color.b)};
}

Ambience Ambience::Noon() {
  return {.sunDirection = SunAt(39, -90),
          .sun = Vec3(1, .87f, .65f) * 2.55f,
          .sky = Vec3(.52f, .66f, 1) * .78f,
          .ground = Vec3(.50f, .42f, .35f),
          .haze = {.66f, .82f, .93f},
          .hazeDensity = .011f,
          .zenith = {.12f, .32f, .74f},
          .exposure = .55f,
          .bloom = .025f};
}

Ambience Ambience::Night() {
  return {.sunDirection = SunAt(43, -20),
          .sun = Vec3(.33f, .50f, 1) * 1.02f,
          .sky = Vec3(.10f, .16f, .42f) * .42f,
          .ground = {.075f, .07f, .12f},
          .haze = {.03f, .07f, .16f},
          .hazeDensity = .011f,
          .zenith = {.006f, .014f, .06f},
          .exposure = 1.05f,
          .bloom = .07f,
          .moonlight = 1,
          .lamps = 1};
}

Ambience Ambience::Morning() {
  Ambience a = Noon();
  a.sunDirection = SunAt(24, -60);
  a.sun = Vec3(1, .78f, .55f) * 2.3f;
  a.sky = Vec3(.62f, .66f, 1) * .72f;
  a.haze = {.93f, .82f, .76f};
  a.zenith = {.36f, .50f, .78f};
  return a;
}

Ambience Ambience::Nightfall() {
  Ambience a = Noon();
  a.sunDirection = SunAt(22, 75);
  a.sun = Vec3(1, .56f, .30f) * 2.2f;
  a.sky = Vec3(.55f, .45f, .85f) * .62f;
  a.haze = {.85f, .55f, .48f};
  a.zenith = {.20f, .17f, .42f};
  a.exposure = .68f;
  a.bloom = .10f;
  a.lamps = .6f;
  return a;
}

Ambience Ambience::UnderClouds(float cover) const {
  // Dim and cool, most of it from the whole sky: lamps and windows are a warm place in it.
  Ambience dull = *this;
  // The old colour counts only by its brightness, 0.4 times the sum of its channels. Noon's sun of
  // (2.55, 2.22, 1.66) falls to about (0.45, 0.49, 0.57), while its sky loses little below.
  dull.sun = Vec3(.80f, .86f, 1) * (.22f * glm::dot(sun, Vec3(.4f)));
  dull.sky = Vec3(.50f, .64f, 1) * (1.1f * glm::dot(sky, Vec3(.4f)));
  dull.ground = ground * Vec3(.8f, .8f, 1);
  dull.haze = {.36f, .47f, .63f};
  dull.hazeDensity = hazeDensity * 1.8f;
  // Taken from the new haze, so that has to be set first.
  dull.zenith = dull.haze * .7f;
  dull.exposure = exposure * .78f;
  // Lamps that are already brighter stay so: noon rises to 0.9, night keeps 1.
  dull.lamps = std::max(lamps, .9f);
  return Lerp(*this, dull, cover);
}

// Each field has to be named here, or a blend would fall back to its default. t is not clamped.
Ambience Lerp(const Ambience& a, const Ambience& b, float t) {
  const Vec3 direction = glm::mix(a.sunDirection, b.sunDirection, t);
  // Opposite directions cancel out halfway, and a zero vector can't be normalized, so a's
  // direction stands in.
  return {.sunDirection = glm::length(direction) > 1e-3f ? glm::normalize(direction) : a.sunDirection,
          .sun = glm::mix(a.sun, b.sun, t),
          .sky = glm::mix(a.sky, b.sky, t),
          .ground = glm::mix(a.ground, b.ground, t),
          .haze = glm::mix(a.haze, b.haze, t),
          .hazeDensity = glm::mix(a.hazeDensity, b.hazeDensity, t),
          .zenith = glm::mix(a.zenith, b.zenith, t),
          .exposure = glm::mix(a.exposure, b.exposure, t),
          .bloom = glm::mix(a.bloom, b.bloom, t),
          .moonlight = glm::mix(a.moonlight, b.moonlight, t),
          .lamps = glm::mix(a.lamps, b.lamps, t),
          .lampLight = glm::mix(a.lampLight, b.lampLight, t),
          .snow = glm::mix(a.snow, b.snow, t),
          .rain = glm::mix(a.rain, b.rain, t),
          .mixer = a.mixer * (1 - t) + b.mixer * t};
}

}  // namespace engine
