#include "game/scene/weather/LowSun.h"

#include <algorithm>
#include <array>

namespace game {
namespace {

struct Light {
  Vec3 sun, sky, ground, haze, zenith;
  float exposure, bloom, lamps;
};
constexpr Light kGold{.sun = Vec3(1, .62f, .25f) * 2.75f,
                      .sky = {.40f, .38f, .66f},
                      .ground = {.66f, .48f, .40f},
                      .haze = {1, .78f, .52f},
                      .zenith = {.40f, .42f, .66f},
                      .exposure = .59f,
                      .bloom = .05f,
                      .lamps = 0};
constexpr Light kRose{.sun = Vec3(1, .44f, .36f) * 1.9f,
                      .sky = {.42f, .31f, .66f},
                      .ground = {.52f, .36f, .42f},
                      .haze = {.92f, .50f, .56f},
                      .zenith = {.34f, .24f, .54f},
                      .exposure = .68f,
                      .bloom = .07f,
                      .lamps = .5f};
constexpr Light kBlue{.sun = Vec3(.46f, .50f, 1) * 1.05f,
                      .sky = {.13f, .16f, .44f},
                      .ground = {.15f, .13f, .26f},
                      .haze = {.16f, .18f, .42f},
                      .zenith = {.05f, .07f, .26f},
                      .exposure = .92f,
                      .bloom = .07f,
                      .lamps = .95f};

struct Hour {
  float hours;
  const Light* light;  // null: that of the stage
};
constexpr std::array kMoments{Hour{-0.8f, nullptr}, Hour{0, &kBlue},    Hour{1.1f, &kRose},
                              Hour{1.9f, &kGold},   Hour{2.9f, &kGold}, Hour{3.9f, nullptr}};

Ambience In(Ambience look, const Light* light) {
  if (!light) return look;
  look.sun = light->sun, look.sky = light->sky, look.ground = light->ground;
  look.haze = light->haze, look.zenith = light->zenith;
  look.exposure = light->exposure, look.bloom = light->bloom, look.lamps = light->lamps;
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
