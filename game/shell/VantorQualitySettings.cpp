#include "game/shell/VantorQualitySettings.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"

namespace game {

namespace {
constexpr std::string_view kQualityLevelKey = "QualityLevel";
}  // namespace

void VantorQualitySettings::Setup() {
  if (Run::Get<Window>().IsHeadless()) return Apply(CustomPerformanceLevel::VeryHigh);
  const auto stored = CustomPerformanceLevel(Run::Get<SettingsStore>().GetInt(kQualityLevelKey, -1));
  const bool isKnown = stored >= CustomPerformanceLevel::Low && stored <= CustomPerformanceLevel::VeryHigh;
  SetQualityLevel(isKnown ? stored : GetCustomPerformanceLevel(Device::ThisOne()));
}

void VantorQualitySettings::SetQualityLevel(CustomPerformanceLevel level) {
  Run::Get<SettingsStore>().SetInt(kQualityLevelKey, static_cast<int>(level));
  Apply(level);
}

void VantorQualitySettings::Apply(CustomPerformanceLevel level) {
  currentLevel_ = level;
  const IVec2 screen = Run::Get<Window>().Size();
  Quality quality = GetQuality(level, screen);
  // Nobody sees the frames of a game without a display. Who wants a picture of one asks for the best.
  if (Run::Get<Window>().IsHeadless()) quality = {Quality::Tier::Plain, true, 0.5f};
  LogInfo("CustomPerformanceLevel {} renderScale {} {} {}", EnumName(level), quality.scale, screen.x,
          screen.y);
  Run::Get<Renderer>().SetQuality(quality);
}

CustomPerformanceLevel VantorQualitySettings::GetCustomPerformanceLevel(const Device& device) {
  const bool isSlow = device.graphicsVendor.find("Intel") != std::string::npos || device.processors <= 4 ||
                      device.megabytes < 4000;
  return isSlow ? CustomPerformanceLevel::Low : CustomPerformanceLevel::High;
}

Quality VantorQualitySettings::GetQuality(CustomPerformanceLevel level, IVec2 screen) {
  // As many pixels as a picture of that size has, at most.
  const auto within = [screen](float width, float height) {
    return std::sqrt(width * height / (float(screen.x) * float(screen.y)));
  };
  switch (level) {
    case CustomPerformanceLevel::Low:
      return {Quality::Tier::Plain, true, std::min(within(1280, 720), 0.6f)};
    case CustomPerformanceLevel::Medium:
      return {Quality::Tier::High, true, std::min(within(1280, 720), 0.8f)};
    case CustomPerformanceLevel::High:
      return {Quality::Tier::High, true, std::min(within(1920, 1080), 1.f)};
    default:
      return {};
  }
}

}  // namespace game
