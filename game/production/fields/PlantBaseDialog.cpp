#include "game/production/fields/PlantBaseDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/Group.h"
#include "game/map/edit/BuildManager.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/audio/SoundModule.h"

namespace game {
namespace {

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

void PlantBaseDialog::Awake() {
  subscriptions_ += Run::Get<PlayerControlsMouse>().onClickNotDrag.Subscribe([this](Vec3) {
    if (!isPressed_) Close();
  });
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

// Once nothing else is on its way out there. It appears in its place: a finger that is quicker than the eye
// meets neither the island there nor another seed. Who is led here by a hint aims at the plots once the view
// rests.
Task<> PlantBaseDialog::ComeUp(std::stop_token stop) {
  Box* panel = Box::Of(maskBg);
  const Vec2 place = panel->Position();
  panel->SetPosition({place.x, -panel->Size().y});
  const Soil* soil = ClickedSoil();
  if (soil && !Run::Get<BubbleRoom>().Shows(soil->object->Position()))
    co_await WaitUntil([] { return !Run::Get<CameraPerspective>().GetCameraMove(); }, stop);
  while (WindowMotion::IsAnyLeaving()) co_await NextFrame(stop);
  panel->SetPosition(place);
  auto* group = panel->object->GetOrAdd<Group>();
  group->alpha = 0;
  Tween::To<&Group::alpha>(group, 1, 0.15f);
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
  drag_.Move(Run::Get<PlayerControlsMouse>().Way(), Run::Get<Clock>().FrameTime());
  // Its last stretch may have opened a window, in place of this one. The seed's cell may have been leafed out
  // of sight, so the window itself looks for the end of the touch.
  if (!Gone() && isPressed_ && Run::Get<PlayerControlsMouse>().WasReleased()) Release();
}

}  // namespace game
