#include "game/production/fields/PlantBaseDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/Canvas.h"
#include "game/map/edit/BuildManager.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"
#include "game/ui/audio/SoundModule.h"

namespace game {
namespace {

constexpr float kPathStep = 10;  // pixels
constexpr size_t kPathPoints = 10;

void SetRate(float& rate, float value, const char* key) {
  if (value == 0) value = float(std::atof(Run::Get<GameManager>().ClientExCfg(key).c_str()));
  if (value != 0) rate = value;
}

// What the first lessons of harvesting and sowing say while the window is open, and while it isn't.
void UpdateGuideText(bool isOpen) {
  GuideModule& guide = GameManager::GuideModule();
  if (!guide.IsInGuide()) return;
  std::string_view key;
  if (guide.IsInGuide(GuideTypeForHarvest, 2)) key = isOpen ? "guide_a_2_3" : "guide_a_2_2";
  if (guide.IsInGuide(GuideTypeForSeed, 2)) key = isOpen ? "guide_b_2_3" : "guide_b_2_2";
  guide.UpdateGuideText(key);
}

}  // namespace

void PlantBaseDialog::ShowFrame(std::string_view frame, Soil* soil) {
  UIModule& ui = GameManager::UIModule();
  if (ui.HasShowMainUiFrameOpen()) return;
  auto& camera = Run::Get<CameraPerspective>();
  if (GameManager::GuideModule().IsInGuide())
    camera.FocusCameraOnGameObjectNoDistance(*soil->object);
  else
    camera.FocusOnPlot(*soil->object);
  ui.ShowUIFrameByName(frame, Ref<Soil>(soil));
  GameManager::SoundModule().PlayClick();
}

bool PlantBaseDialog::IfButDown() {
  const auto* open = dynamic_cast<const PlantBaseDialog*>(GameManager::UIModule().GetTopUIFrame());
  return open && open->isPressed_;
}

std::vector<const Object*> PlantBaseDialog::PlotsAtWork() {
  const auto* open = dynamic_cast<const PlantBaseDialog*>(GameManager::UIModule().GetTopUIFrame());
  std::vector<const Object*> plots;
  if (!open) return plots;
  for (const Soil* plot : Soil::GetSoils())
    if (open->IsFor(*plot)) plots.push_back(plot->object);
  return plots;
}

void PlantBaseDialog::SetLengthRate(float rate) {
  SetRate(Run::Get<SweepRates>().length, rate, "plantLengthRate");
}
void PlantBaseDialog::SetCircleThreshold(float rate) {
  SetRate(Run::Get<SweepRates>().turning, rate, "plantDirectionRate");
}

void PlantBaseDialog::Awake() {
  subscriptions_ += Run::Get<PlayerControlsMouse>().onClickNotDrag.Subscribe([this](Vec3) { Close(); });
}

void PlantBaseDialog::ShowStart() {
  Soil* soil = ClickedSoil();
  if (soil) Run::Get<BuildManager>().SetClickSoil(*soil);
  subscriptions_ += Run::Get<TheUI>().DisableClick();
  GuideModule& guide = GameManager::GuideModule();
  guide.UpdateSoilArrow(Name() == "HarvestDialog", soil, false);
  // The hand that shows it begins there as well: the other plots wait for that one.
  if (soil) guide.NewGuideUpdateArrow(Name() == "HarvestDialog", soil, false);
  UpdateGuideText(true);
  guide.AgainPlayUIFocusAnim();

  constexpr float kLook = 0.2f;  // seconds between two looks at what stands before the fields
  Invoke(
      kLook, [this] { ShowFields(); }, kLook);

  Forget(ComeUp(Life()));
}

// From below the screen. Who is led here by a hint aims at the plots once the view rests.
Task<> PlantBaseDialog::ComeUp(std::stop_token stop) {
  Box* panel = Box::Of(maskBg);
  const Vec2 place = panel->Position();
  panel->SetPosition({place.x, -panel->Size().y});
  const Soil* soil = ClickedSoil();
  if (soil && !Run::Get<BubbleRoom>().Shows(soil->object->Position()))
    co_await WaitUntil([] { return !Run::Get<CameraPerspective>().GetCameraMove(); }, stop);
  Tween::To<&Box::Position, &Box::SetPosition>(panel, place, 0.2f, {.ease = Ease::OutBack});
}

void PlantBaseDialog::ShowFields() {
  std::vector<const Object*> plots;
  for (const Soil* soil : Soil::GetSoils()) plots.push_back(soil->object);
  seeThrough_.Reveal(plots);
}

void PlantBaseDialog::CloseComplete() {
  drag_.End();
  Run::Get<BuildManager>().ReleaseClickSoil();
  GameManager::GuideModule().UpdateSoilArrow(Name() == "HarvestDialog", nullptr, true);
  UpdateGuideText(false);
  if (GameManager::GuideModule().IsInGuide()) GameManager::GuideModule().HideGuideAnimation();
}

void PlantBaseDialog::Update() {
  if (drag_.IsActive()) {
    const std::vector<Vec2>& way = Run::Get<PlayerControlsMouse>().Way();
    drag_.Move(way, Run::Get<Clock>().FrameTime());
    WatchPath(way);
  } else {
    path_.clear();
  }
  // Its last stretch may have opened a window, in place of this one. The seed's cell may have been leafed out
  // of sight, so the window itself looks for the end of the touch.
  if (!Gone() && isPressed_ && Run::Get<PlayerControlsMouse>().WasReleased()) Release();
}

void PlantBaseDialog::WatchPath(std::span<const Vec2> way) {
  for (const Vec2 at : way) {
    if (path_.empty() || glm::distance(path_.back(), at) > kPathStep) path_.push_back(at);
  }
  if (path_.size() < kPathPoints || !Run::Get<BuildManager>().GetClickSoil()) return;
  float length = 0;
  for (size_t i = 1; i + 1 < path_.size(); ++i) length += glm::distance(path_[i - 1], path_[i]);
  const Vec2 window = Run::Get<Canvases>().Window(), middle = path_[path_.size() / 2];
  const auto along = [](Vec2 way) { return way == Vec2(0) ? way : glm::normalize(way); };
  const bool turns = glm::dot(along(middle - path_.front()), along(path_.back() - middle)) < 0.5f;
  const SweepRates& rates = Run::Get<SweepRates>();
  if (length > (turns ? std::min(rates.turning, rates.length) : rates.length) * (window.x + window.y))
    Run::Get<BuildManager>().ReleaseClickSoil();
}

}  // namespace game
