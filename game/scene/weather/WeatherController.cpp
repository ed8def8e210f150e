/*
 * Shows rain and snow as particle sprays that travel with the view, and writes the light, as
 * clouds leave it, into the stage's ambience. A PushWeatherUpdate message starts or stops sprays
 * at once, but for clouds it only sets a target, which Update approaches frame by frame. A rain
 * ends through a timer that publishes CloseRain over the same bus. Init has to run before
 * SwitchWeather and Update, since both use the sprays it creates without checking them.
 */
#include "game/scene/weather/WeatherController.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/render/Palette.h"
#include "engine/render/Terrain.h"
#include "engine/stage/Stage.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"

namespace game {
namespace {

constexpr float kAcross = 70;                      // units that it rains on, round the middle of the view
constexpr float kCloudSeconds = 2.5f;              // until the sky is dark
constexpr float kSunStep = 0.1f, kSunSeconds = 1;  // how far the sun glides, and how slowly
constexpr std::string_view kThunder = "Assets/halcyraartresource/Sound/Weather/ray.mp3";
constexpr std::string_view kRain = "Assets/halcyraartresource/Sound/Weather/rain.mp3", kRainName = "rain";

// Drops a second, how dark it gets at noon, and after how long it ends by itself.
struct Rain {
  float rate, cover, seconds;
};
Rain HowItRains(WeatherType type) {
  switch (type) {
    case WeatherType::Spit:
      return {250, 0.65f, 20};
    case WeatherType::HeavyRain:
      return {1700, 1, 60};
    case WeatherType::RainContinue:
      return {800, 0.95f, 180};
    default:
      return {800, 0.9f, 40};
  }
}

constexpr float kFallSeconds = 0.8f, kFallSpeed = 28;

// It has no rate, because PlayRain sets that on the running spray for each kind of rain, as it
// does for the splashes.
const Spray kDrops{.shape = Dot::Shape::Rain,
                   .young = Color::Hex(0xEFF8FF, 0.9f),
                   .old = Color::Hex(0xEFF8FF, 0.7f),
                   .life = {kFallSeconds * 0.9f, kFallSeconds},
                   .size = {1.5f, 2.4f},
                   .area = {kAcross, 2, kAcross},
                   .velocity = {0, -kFallSpeed, 0},
                   .glow = 0.5f};
const Spray kSplashes{.shape = Dot::Shape::Ring,
                      .young = Color::Hex(0xEAF6FF, 0.75f),
                      .old = Color::Hex(0xEAF6FF, 0),
                      .life = {0.5f, 0.8f},
                      .size = {0.2f, 0.35f},
                      .growth = 4,
                      .area = {kAcross, 0, kAcross},
                      .velocity = Vec3(0),
                      .glow = 0.4f};
// The veil of spray that heavy rain drives over the ground.
const Spray kVeil{.young = Color::Hex(0xDCEBFA, 0.14f),
                  .old = Color::Hex(0xDCEBFA, 0),
                  .rate = 30,
                  .life = {1.5f, 2.5f},
                  .size = {4, 7},
                  .growth = 1.6f,
                  .area = {kAcross, 1, kAcross},
                  .velocity = {4, 0.4f, 0},
                  .glow = 0.4f};
// At 4 units a second for 5 to 6 s, before scatter, a flake sinks 20 to 24 units, which fits the
// 22 units that Init lifts the snow.
const Spray kFlakes{.young = Color::Hex(0xFFFFFF),
                    .old = Color::Hex(0xFFFFFF, 0.6f),
                    .rate = 60,
                    .life = {5, 6},
                    .size = {0.2f, 0.4f},
                    .area = {kAcross, 4, kAcross},
                    .velocity = {0.5f, -4, 0},
                    .scatter = {0.8f, 0.6f, 0.8f},
                    .glow = 0.5f};

// As the stage of the day has them.
void TintLawnAndSea() {
  using namespace palette;
  Terrain* ground = Run::Get<Stage>().world.terrain.get();
  if (!ground) return;
  const auto tint = [](std::string_view material) {
    // White is the fallback, so until a stage sets a colour the multiplications below leave the
    // palette as it is.
    const Vec4 of = GameManager::WeatherModule().materials.Get(material, "_Color", Vec4(1));
    return Color(of.x, of.y, of.z);
  };
  const Color lawn = tint(StageMaterials::kGrass), sea = tint(StageMaterials::kSea);
  ground->SetGrass(Grass * lawn, SunnyGrass * lawn);
  ground->SetWater(ShoreWater * sea, Water * sea, DeepWater * sea);
}

}  // namespace

void WeatherController::Init() {
  rain_ = Fall("Rain", kDrops);
  splashes_ = Fall("RainHit", kSplashes);
  rainAegis_ = Fall("RainAegis", kVeil);
  snow_ = Fall("Snow", kFlakes);
  rain_->object->SetLocalPosition({0, kFallSpeed * kFallSeconds, 0});
  snow_->object->SetLocalPosition({0, 22, 0});
  subscriptions_ += Subscribe<PushWeatherUpdate>([this](const PushWeatherUpdate& message) {
    // A repeated message is dropped, so it neither restarts the rain nor prolongs its timer.
    if (message.weatherType == weatherType_) return;
    SwitchWeather(message.weatherType);
    weatherType_ = message.weatherType;
  });
}

Particles* WeatherController::Fall(std::string_view name, const Spray& spray) {
  Object* child = Object::Create(name, object);
  child->SetLocalPosition(Vec3(0));
  return child->Add<Particles>(spray, false);
}

void WeatherController::SwitchWeather(WeatherType type) {
  switch (type) {
    case WeatherType::Empty:
      CloseRainWeather();
      snow_->Stop();
      break;
    case WeatherType::Spit:
    case WeatherType::ModerateRain:
    case WeatherType::HeavyRain:
    case WeatherType::RainContinue:
      PlayRain(type);
      break;
    case WeatherType::Snow:
      // Also set here for direct callers, who bypass the subscription. Without it Update would
      // stop the flakes in its next run, unless the module reports snow itself.
      weatherType_ = type;
      snow_->Play();
      break;
    case WeatherType::CloseRain:
      CloseRainWeather();
      break;
    case WeatherType::Init:
      break;
  }
}

void WeatherController::PlayRain(WeatherType type) {
  const Rain rain = HowItRains(type);
  rain_->spray.rate = rain.rate;
  // Fewer splashes than drops: heavy rain has 1700 drops and 1020 splashes a second.
  splashes_->spray.rate = rain.rate * 0.6f;
  rain_->Play();
  splashes_->Play();
  if (type == WeatherType::HeavyRain) rainAegis_->Play();
  // The other times of the day are dim enough. Where the day doesn't pass yet, it is noon.
  const EnvironmentType time = GameManager::WeatherModule().GetEnvironmentType();
  wantedCover_ = time == EnvironmentType::Noon || time == EnvironmentType::Empty ? rain.cover : 0;
  if (type == WeatherType::HeavyRain) GameManager::SoundModule().PlaySound(kThunder, 1);
  // The timer of an earlier rain must not end this one. Spit followed after 15 s by HeavyRain
  // would otherwise stop 5 s later.
  CancelInvokes();
  // Goes over the bus instead of calling CloseRainWeather, so that the subscription stores
  // CloseRain as the current type. Otherwise the next message for the same rain would count as a
  // repetition and be dropped.
  Invoke(rain.seconds, [] { Publish(PushWeatherUpdate{WeatherType::CloseRain}); });
}

void WeatherController::CloseRainWeather() {
  CancelInvokes();
  rain_->Stop();
  splashes_->Stop();
  rainAegis_->Stop();
  // Only the target changes; Update clears the sky over up to 2.5 s.
  wantedCover_ = 0;
}

// For as long as drops fall. The player may turn sounds off meanwhile, and somebody else's loop end this one.
void WeatherController::PlayRainSound() {
  SoundModule& sound = GameManager::SoundModule();
  if (!rain_->IsPlaying() || !sound.CanPlaySound())
    sound.StopLoopSound(kRainName);
  else if (!sound.IsLoopPlaying())
    sound.PlayLoopSound(kRain);
}

void WeatherController::OnDisable() {
  if (SoundModule* sound = Run::Find<SoundModule>()) sound->StopLoopSound(kRainName);
}

void WeatherController::Update() {
  // Two sources can ask for snow: the last message, and the module's own plan. A rain message
  // overwrites the first, so flakes then fall on only if the module has snow.
  const bool snows = weatherType_ == WeatherType::Snow || GameManager::WeatherModule().IsSnowing();
  if (snows != snow_->IsPlaying()) snows ? snow_->Play() : snow_->Stop();
  // The sprays are children of this object, so they move along and their 70 units stay round the
  // view.
  object->SetPosition(Run::Get<CameraPerspective>().FinalOffset());
  TintLawnAndSea();
  PlayRainSound();
  const float step = Run::Get<Clock>().FrameTime() / kCloudSeconds;
  // Clamping the target to one step either side moves the cover by at most that step and lands
  // exactly. From 0.2 towards 0.9 with a step of 0.01 gives 0.21.
  cover_ = std::clamp(wantedCover_, cover_ - step, cover_ + step);
  Ambience& seen = Run::Get<Stage>().ambience;
  // Kept before the whole ambience is replaced, as the glide starts from the sun last shown.
  // Changes below 0.1, about 5.7 degrees, are eased; larger ones, such as a jump to another stage
  // can bring, apply at once.
  const Vec3 before = seen.sunDirection;
  seen = GameManager::WeatherModule().Look().UnderClouds(cover_);
  wet_ = std::clamp(rain_->IsPlaying() ? 1.f : 0.f, wet_ - step, wet_ + step);
  // Has to follow the assignment of the new look, which would overwrite it.
  seen.rain = wet_;
  // The day's clock jumps from second to second, and all shadows would tick with it.
  if (glm::distance(before, seen.sunDirection) < kSunStep)
    seen.sunDirection = glm::normalize(
        glm::mix(before, seen.sunDirection, 1 - std::exp(-Run::Get<Clock>().FrameTime() / kSunSeconds)));
}

}  // namespace game
