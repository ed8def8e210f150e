#include "game/scene/weather/LowSun.h"

#include <algorithm>
#include <array>

namespace game {
namespace {

struct Light {
  Vec3 sun;
  Vec3 sunOnSnow;  // which would be sand in gold: it needs less light, and keeps a breath of its colour
  Vec3 sky, ground, haze, zenith;
  float exposure, bloom, lamps, moonlight;
  float height;  // of the sun, in degrees: long shadows are an evening's charm
};
// A low sun only grazes lawns and paths. Without far more of it than at noon, they would be dull.
constexpr Light kGold{.sun = Vec3(1, .60f, .18f) * 5.6f,
                      .sunOnSnow = Vec3(1, .80f, .48f) * 3.3f,
                      .sky = {.36f, .38f, .80f},
                      .ground = {.60f, .44f, .40f},
                      .haze = {1, .80f, .56f},
                      .zenith = {.40f, .42f, .66f},
                      .exposure = .54f,
                      .bloom = .06f,
                      .lamps = 0,
                      .moonlight = 0,
                      .height = 26};
constexpr Light kRose{.sun = Vec3(1, .47f, .41f) * 4.2f,
                      .sunOnSnow = Vec3(1, .62f, .56f) * 3.2f,
                      .sky = {.28f, .27f, .62f},
                      .ground = {.50f, .36f, .40f},
                      .haze = {.98f, .62f, .52f},
                      .zenith = {.34f, .24f, .54f},
                      .exposure = .68f,
                      .bloom = .07f,
                      .lamps = .6f,
                      .moonlight = 0,
                      .height = 21};
constexpr Light kBlue{.sun = Vec3(.46f, .50f, 1) * 1.05f,
                      .sunOnSnow = Vec3(.46f, .50f, 1) * 1.05f,
                      .sky = {.19f, .22f, .50f},
                      .ground = {.20f, .18f, .30f},
                      .haze = {.16f, .18f, .42f},
                      .zenith = {.05f, .07f, .26f},
                      .exposure = 1.16f,
                      .bloom = .07f,
                      .lamps = .95f,
                      .moonlight = .9f,
                      .height = 30};

constexpr Light kUnlit = [] {
  Light light = kBlue;
  light.sun = light.sunOnSnow = Vec3(0);
  return light;
}();

struct Hour {
  float hours;
  const Light* light;  // null: that of the stage
};
constexpr std::array kMoments{Hour{-1.4f, nullptr}, Hour{-kMoonrise, &kUnlit}, Hour{0, &kBlue},
                              Hour{1.1f, &kRose},   Hour{1.9f, &kGold},        Hour{2.9f, &kGold},
                              Hour{7.5f, nullptr}};

Ambience In(Ambience look, const Light* light) {
  if (!light) return look;
  look.sun = glm::mix(light->sun, light->sunOnSnow, look.snow);
  look.sky = light->sky, look.ground = light->ground;
  look.haze = light->haze, look.zenith = light->zenith;
  look.exposure = light->exposure, look.bloom = light->bloom, look.lamps = light->lamps;
  look.moonlight = light->moonlight;
  const Vec2 towards = glm::normalize(Vec2(look.sunDirection.x, look.sunDirection.z));
  const float up = glm::radians(light->height);
  look.sunDirection = {towards.x * std::cos(up), std::sin(up), towards.y * std::cos(up)};
  return look;
}

}  // namespace

Ambience InLowSun(const Ambience& stage, float hours) {
  const auto next = std::ranges::upper_bound(kMoments, hours, {}, &Hour::hours);
  if (next == kMoments.begin() || next == kMoments.end()) return stage;
  const auto last = next - 1;
  return Lerp(In(stage, last->light), In(stage, next->light),
              glm::smoothstep(last->hours, next->hours, hours));
}

}  // namespace game
