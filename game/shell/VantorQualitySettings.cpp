#include "game/shell/VantorQualitySettings.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"

namespace game {

namespace {
constexpr std::string_view kQualityLevelKey = "QualityLevel";
constexpr int kFewestForFine = 2;  // processors
constexpr float kCoarsest = 0.5f;  // for 60 frames a second on a machine without a graphics card
constexpr float kSwift = 0.1f;     // units from one picture to the next, in which nobody sees single pixels
}  // namespace

void VantorQualitySettings::Setup() {
  if (Run::Get<Window>().IsHeadless()) return Apply(CustomPerformanceLevel::VeryHigh);
  const auto stored = CustomPerformanceLevel(Run::Get<SettingsStore>().GetInt(kQualityLevelKey, -1));
  const bool isKnown = stored >= CustomPerformanceLevel::Low && stored <= CustomPerformanceLevel::VeryHigh;
  SetQualityLevel(isKnown ? stored : GetCustomPerformanceLevel(Device::Detect()));
}

void VantorQualitySettings::SetQualityLevel(CustomPerformanceLevel level) {
  Run::Get<SettingsStore>().SetInt(kQualityLevelKey, static_cast<int>(level));
  Apply(level);
}

void VantorQualitySettings::Apply(CustomPerformanceLevel level) {
  currentLevel_ = level;
  const IVec2 screen = Run::Get<Window>().Size();
  Quality quality = GetQuality(level);
  // A single one has enough to do with what moves.
  quality.growsFine = quality.growsFine && Device::Detect().processors >= kFewestForFine;
  // Nobody sees the frames of a game without a display. Who wants a picture of one asks for the best.
  if (Run::Get<Window>().IsHeadless()) quality = {Quality::Tier::Plain, true, 0.5f};
  LogInfo("CustomPerformanceLevel {} renderScale {} {} {}", EnumName(level), quality.ScaleFor(screen),
          screen.x, screen.y);
  scale_ = quality.scale;
  Run::Get<Renderer>().SetQuality(quality);
}

void VantorQualitySettings::KeepPace(double load) {
  const Stage& stage = Run::Get<Stage>();
  const Camera* camera = stage.MainCamera();
  if (currentLevel_ != CustomPerformanceLevel::Low || !camera) return;
  const Vec3 eye = camera->object->Position();
  const bool moves = glm::distance(std::exchange(eye_, eye), eye) > kSwift;
  Renderer& renderer = Run::Get<Renderer>();
  Quality quality = renderer.GetQuality();
  if (quality.scale != scale_) {
    if (!moves && !stage.blurred) return;
    quality.scale = scale_;
    renderer.SetQuality(quality);
  } else if (!stage.blurred && !renderer.HadBackdrop()) {
    // Behind a window, or once a view has rested, little is drawn: that tells nothing about the island.
    scale_ = fineness_.Next(load, kCoarsest);
  }
}

CustomPerformanceLevel VantorQualitySettings::GetCustomPerformanceLevel(const Device& device) {
  const bool isSlow = device.graphicsVendor.find("Intel") != std::string::npos || device.processors <= 4 ||
                      device.graphicsMegabytes < 2000 || device.megabytes < 4000;
  return isSlow ? CustomPerformanceLevel::Low : CustomPerformanceLevel::High;
}

Quality VantorQualitySettings::GetQuality(CustomPerformanceLevel level) {
  switch (level) {
    case CustomPerformanceLevel::Low:
      return {.tier = Quality::Tier::Plain, .scale = 0.5f, .mostPixels = 1280 * 720, .growsFine = true};
    case CustomPerformanceLevel::Medium:
      return {Quality::Tier::High, true, 0.8f, 1280 * 720};
    case CustomPerformanceLevel::High:
      return {Quality::Tier::High, true, 1, 1920 * 1080};
    default:
      return {};
  }
}

}  // namespace game
