#include "game/scene/weather/WeatherModule.h"

#include <filesystem>
#include <random>

#include "engine/core/EnumNames.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/core/SettingsStore.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/EnvironmentConfig.h"
#include "game/config/records/GameBaseConfig.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/Attention.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/weather/LowSun.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/VantorQualitySettings.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/VisitHomeModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr float kSwitchTime = 3;
constexpr int kOnlyDay = 1;  // the player's choice in the settings
constexpr std::string_view kEnvSetting = "EnvSetting", kTriggerWeatherKey = "TriggerWeatherKey";

// How the light falls at turning points of the day, in degrees: how steeply, and towards which compass
// direction.
constexpr Vec2 kMorningLight(50, 180), kNoonLight(50, 135), kNightLight(30, -50);
// Seen by the usual camera, the sun would pass behind the player's back, and all would look flat. So it only
// swings to and fro on the left, by a small part of that way, and always lights the fronts of the houses.
constexpr float kLeft = 35, kSwing = 0.15f;

// "r,g,b", as light.
Vec3 GetColor(const std::string& text) {
  Vec3 color(0);
  const char* at = text.c_str();
  for (int i = 0; i < 3; ++i) {
    char* end = nullptr;
    color[i] = std::strtof(at, &end);
    at = *end ? end + 1 : end;
  }
  return color;
}

// The skies that a stage can name.
constexpr std::pair<std::string_view, Ambience (*)()> kSkies[] = {{"MorningSky", Ambience::Morning},
                                                                  {"NoonSky", Ambience::Noon},
                                                                  {"NightfallSky", Ambience::Nightfall},
                                                                  {"NightSky", Ambience::Night}};

// Surfaces and skies are known by their file, without folder and ending.
std::string NameOf(const std::string& path) { return std::filesystem::path(path).stem().string(); }

// What the configuration says about a stage, on the ground of how the island is painted then.
Ambience ToAmbience(EnvironmentType type, const EnvironmentData& data) {
  Ambience look = type == EnvironmentType::EarlyMorning  ? Ambience::Morning()
                  : type == EnvironmentType::AtNightfall ? Ambience::Nightfall()
                  : type == EnvironmentType::Night       ? Ambience::Night()
                                                         : Ambience::Noon();
  look.sun = GetColor(data.lightColor) * data.lightIntensity;
  look.sky = GetColor(data.ambientSkyColor);
  look.haze = GetColor(data.ambientEquatorColor);
  look.ground = GetColor(data.ambientGroundColor);
  for (const auto& [name, sky] : kSkies) {
    if (name == NameOf(data.skyBoxMatPath)) look.zenith = sky().zenith;
  }
  look.lamps = data.isOpenLight == 1 ? std::max(look.lamps, 0.6f) : 0;
  // In percent: what of each colour goes into red and into blue.
  look.mixer[0][0] = float(data.redOutRedInValue) / 100;
  look.mixer[1][0] = float(data.redOutGreenInValue) / 100;
  look.mixer[2][0] = float(data.redOutBlueInValue) / 100;
  look.mixer[0][2] = float(data.blueOutRedInValue) / 100;
  look.mixer[1][2] = float(data.blueOutGreenInValue) / 100;
  look.mixer[2][2] = float(data.blueOutBlueInValue) / 100;
  return look;
}

const std::vector<EnvironmentConfData>& Stages() {
  return GameManager::ConfigModule().newConfigTable.gameBaseConfig->environmentTime.details;
}

}  // namespace

void WeatherModule::Init() {
  const int rate = ParseNumber<int>(Run::Get<GameManager>().ClientExCfg("envAccTime")).value_or(0);
  if (rate != 0) accRate_ = rate;
  subscriptions_ += Run::Get<GameManager>().onRestartModule.Subscribe(
      [this] { environmentType_ = EnvironmentType::Empty; });
}

void WeatherModule::SetWeatherList(const Repeated<ws::WeatherConfig>& list) {
  weatherList_.clear();
  for (const ws::WeatherConfig& row : list)
    weatherList_.push_back({row.weatherid(), row.starttime(), row.endtime()});
}

int WeatherModule::GetCurrentWeather() const {
  const int64_t now = DateUtil::NewDate();
  for (const Planned& weather : weatherList_)
    if (weather.startTime <= now && now <= weather.endTime) return weather.id;
  return 0;
}

// --- The day ---

void WeatherModule::WeatherSystemDetection() {
  if (Run::Get<SettingsStore>().GetInt(kEnvSetting, 0) == kOnlyDay || !followsClock_) return;
  if (!GameSceneManager::IfInMainScene()) return;
  const auto& features = GameManager::UnlockControlModule();
  // Until then the sun is high, and what follows comes slowly and is told of.
  if (!features.IfModuleUnlocked(UnlockModuleType::Weather)) {
    environmentType_ = EnvironmentType::Noon;
    return;
  }
  if (!Run::Get<GamePlayScenes>().GetIsMainGamePlay()) return;
  const int showTime = GetShowTime();
  if (showTime == 0) return;
  const int second =
      int(int64_t(DateUtil::GetSecondsSinceMidnight(showTime)) * accRate_ % DateUtil::OneDateTime);
  SwitchSnow(GetCurrentWeather() == int(WeatherType::Snow));
  SwitchEnvironment(second);
  SwitchLightAngle(second);
  const Times times = GetTimes();
  daylight_ = std::min(float(second) - times.morning, times.night - float(second)) / float(DateUtil::OneHour);
}

Ambience WeatherModule::Look() const { return daylight_ ? InLowSun(look_, *daylight_) : look_; }

void WeatherModule::SwitchSnow(bool on) {
  if (IsSnowing() == on) return;
  // During play it begins before the player's eyes, not behind the window of the level that brings it.
  if (on && environmentType_ != EnvironmentType::Empty) {
    auto& attention = Run::Get<Attention>();
    if (!attention.IsFreeFor(Interruption::News)) return;
    attention.HaveMetNews();
    Toast("weather_snow");
  }
  environmentModuleType_ = on ? EnvironmentModuleType::Snow : EnvironmentModuleType::Default;
  SetEnvironmentMode(environmentType_);
}

int WeatherModule::GetShowTime() const {
  const VisitHomeModule& visit = GameManager::VisitHomeModule();
  return visit.IsVisitingFriend() ? Low32(visit.TimeZoneTime()) : DateUtil::NewDate();
}

EnvironmentType WeatherModule::GetEnvironmentIdByTime(int second) const {
  for (const EnvironmentConfData& stage : Stages())
    if (stage.startTime <= second && second < stage.endTime) return EnvironmentType(stage.id);
  return EnvironmentType::Noon;
}

void WeatherModule::SwitchEnvironment(int second) {
  EnvironmentType type = GetEnvironmentIdByTime(second);
  if (type == EnvironmentType::AtNightfall &&
      Run::Get<VantorQualitySettings>().CurrentLevel() == CustomPerformanceLevel::Low)
    type = EnvironmentType::Noon;
  if (type == environmentType_) return;
  LogInfo("切换环境为{}", EnumName(type));
  SetEnvironmentMode(type);
  environmentType_ = type;
  Publish(PushEnvironment{type});
}

const EnvironmentData* WeatherModule::GetEnvironment(EnvironmentType type) const {
  const EnvironmentConfig& config = *GameManager::ConfigModule().newConfigTable.environmentConfig;
  // Where nothing is said about snow, it lies in the light of other days.
  for (const EnvironmentModuleType mode : {environmentModuleType_, EnvironmentModuleType::Default}) {
    for (const EnvironmentMode& row : config.modeConfig.detailList)
      if (row.modeId == int(mode) && row.environments.environmentType == int(type))
        return &row.environments.environmentData;
  }
  return nullptr;
}

void WeatherModule::SetEnvironmentMode(EnvironmentType type) {
  const EnvironmentData* data = GetEnvironment(type);
  if (!data) return;
  // Who comes home finds the hour as it is.
  const float seconds = environmentType_ == EnvironmentType::Empty ? 0 : kSwitchTime;
  const Ambience from = look_;
  Ambience to = ToAmbience(type, *data);
  to.snow = IsSnowing() ? 1 : 0;
  for (const MatData& material : data->matDatas) {
    const std::string name = NameOf(material.key);
    const bool isStepped = seconds > 0 && name == StageMaterials::kGrass;
    for (const MapValue& value : material.matValues) materials.SwitchShader(name, value, seconds, isStepped);
  }
  blend_.Kill();
  blend_ = Tween::Value(nullptr, 0.f, 1.f, seconds, [this, from, to](float part) {
    const Vec3 sun = look_.sunDirection;  // goes its own way
    look_ = Lerp(from, to, part);
    look_.sunDirection = sun;
  });
}

WeatherModule::Times WeatherModule::GetTimes() const {
  const auto find = [](EnvironmentType type) {
    return std::ranges::find(Stages(), int(type), &EnvironmentConfData::id);
  };
  const auto morning = find(EnvironmentType::EarlyMorning), noon = find(EnvironmentType::Noon),
             nightfall = find(EnvironmentType::AtNightfall), none = Stages().end();
  return {morning == none ? 0 : float(morning->startTime),
          noon == none ? float(DateUtil::OneDateTime) : float(noon->startTime),
          nightfall == none ? float(DateUtil::OneDateTime) : float(nightfall->endTime)};
}

void WeatherModule::SwitchLightAngle(int second) {
  const auto [morning, noon, night] = GetTimes();
  const float now = float(second), dark = kMoonrise * float(DateUtil::OneHour);
  if (now < morning - dark || now > night + dark) {
    // From behind the island it lights the lawns, and leaves the houses to their lamps.
    look_.sunDirection = Ambience::Night().sunDirection;
    return;
  }
  const auto between = [&](float from, float to) { return glm::clamp((now - from) / (to - from), 0.f, 1.f); };
  const Vec2 light = now < noon ? glm::mix(kMorningLight, kNoonLight, between(morning, noon))
                                : glm::mix(kNoonLight, kNightLight, between(noon, night));
  look_.sunDirection = -(FromEuler({light.x, kLeft + light.y * kSwing, 0}) * Vec3(0, 0, 1));
}

void WeatherModule::OpenSwitchWeather(EnvironmentType type) {
  followsClock_ = false;
  daylight_.reset();
  const auto [morning, noon, night] = GetTimes();
  const int second = type == EnvironmentType::EarlyMorning  ? int(morning) + 2
                     : type == EnvironmentType::Noon        ? int(noon) + 2
                     : type == EnvironmentType::AtNightfall ? int(night) - 2
                     : type == EnvironmentType::Night       ? int(night) + DateUtil::OneHour
                                                            : 0;
  SwitchEnvironment(second);
  SwitchLightAngle(second);
}

// --- Rain ---

void WeatherModule::TriggerWeather() {
  if (GetCurrentWeather() == int(WeatherType::Snow)) return;
  if (!GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::Weather)) return;
  LocalDataModule& data = GameManager::LocalDataModule();
  const auto& game = Run::Get<GameManager>();
  const auto hours = ParseNumber<int>(game.ClientExCfg("RainIntervalHours"));
  const auto probability = ParseNumber<int>(game.ClientExCfg("RainTriggerProbability"));
  if (!hours || !probability) return;
  const int wait = data.GetUserIntLocalData(kTriggerWeatherKey) - DateUtil::NewDate();
  // A longer one was kept while the device's clock was wrong.
  if (wait > 0 && wait <= *hours * DateUtil::OneHour) return;
  if (std::uniform_int_distribution(0, 100)(Run::Get<Random>()) >= *probability) return;
  data.SetUserIntLocalData(kTriggerWeatherKey, DateUtil::NewDate() + *hours * DateUtil::OneHour);
  Publish(PushWeatherUpdate{WeatherType::RainContinue});
  WebsocketClient::SendEvent("task.idle", ws::TaskIdleReq());  // crops grow faster after a rain
}

void WeatherModule::HeavyRain() { Publish(PushWeatherUpdate{WeatherType::RainContinue}); }

void WeatherModule::SwitchWeatherButton(WeatherType type) { Publish(PushWeatherUpdate{type}); }

}  // namespace game
