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
constexpr Light kGold{.sun = Vec3(1, .60f, .18f) * 6.6f,
                      .sunOnSnow = Vec3(1, .80f, .48f) * 3.9f,
                      .sky = {.34f, .38f, .80f},
                      .ground = {.60f, .44f, .40f},
                      .haze = {1, .80f, .56f},
                      .zenith = {.40f, .42f, .66f},
                      .exposure = .54f,
                      .bloom = .06f,
                      .lamps = 0,
                      .moonlight = 0,
                      .height = 21};
constexpr Light kEmber{.sun = Vec3(1, .48f, .15f) * 6.8f,
                       .sunOnSnow = Vec3(1, .80f, .42f) * 4.6f,
                       .sky = {.20f, .26f, .58f},
                       .ground = {.42f, .32f, .36f},
                       .haze = {.98f, .64f, .42f},
                       .zenith = {.30f, .28f, .56f},
                       .exposure = .56f,
                       .bloom = .08f,
                       .lamps = 1,
                       .moonlight = 0,
                       .height = 16};
// Without a sun. A blue one would turn lilac as it becomes golden, and all would look flat.
constexpr Light kBlue{.sun = Vec3(0),
                      .sunOnSnow = Vec3(0),
                      .sky = {.19f, .25f, .56f},
                      .ground = {.20f, .18f, .30f},
                      .haze = {.16f, .18f, .42f},
                      .zenith = {.05f, .07f, .26f},
                      .exposure = 1.16f,
                      .bloom = .07f,
                      .lamps = .95f,
                      .moonlight = .9f,
                      .height = 16};

struct Hour {
  float hours;
  const Light* light;  // null: that of the stage
};
constexpr std::array kMoments{Hour{-1.4f, nullptr}, Hour{-kMoonrise, &kBlue}, Hour{0.7f, &kEmber},
                              Hour{1.9f, &kGold},   Hour{2.9f, &kGold},       Hour{7.5f, nullptr}};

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
