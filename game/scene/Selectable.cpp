/*
 * Carries out what a finger means to an object of the home scene, as PlayerControlsMouse reports
 * it. The base's entry points for taps and holds first check whether they count right now, then
 * hand over to virtual events. A long press has three steps: holding calls that start a ring, a
 * finish that may turn the press into a pick-up, and a cancel that takes the ring away. For a
 * building its state decides what a tap does, from unlocking its area to paying for its
 * completion.
 */
#include "game/scene/Selectable.h"

#include "engine/core/EnumNames.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Follow.h"
#include "engine/stage/MeetShape.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/MaterialDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/player/MissingResources.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/TapRouting.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/BuildCompleteEvent.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/FillLongState.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// The click type is 0 from a tap and 1 from a finished long press.
void LogClick(int unitId, int clickType) {
  FirebaseAnalyticsUtil::LogBuildOnClickEvent(EnumName(BuildDataManager::GetBuildTypeByUnitId(unitId)),
                                              BuildingInfo::GetBuildNameById(unitId), clickType);
}

void CompleteGuide(int unitId) {
  if (GameManager::GuideModule().IsInGuide()) Publish(NextGuide{});
  NewGuideModule& guides = GameManager::NewGuideModule();
  guides.AutoPlayGuide();
  if (unitId == kBakery) guides.EndGuide(GuideTypeForCompleteBuildBreadNew);
  if (unitId == kFarmhouse) guides.EndGuide(GuideTypeForComResidenceNew);
}

// A newcomer's first taps on the fields are slow ones, and are to lift nothing.
bool LearnsToFarm() { return GameManager::GuideModule().IsGuideUnDo(GuideTypeForSeedNew); }

}  // namespace

// --- SelectableBase ---

float SelectableBase::DistanceAlong(const Ray& ray, const RayHit& hit) const {
  // The steps of 1000 sort three kinds of hits in one number: a shape met at 30 stays 30, a gap
  // met at 12 becomes 1012, an edge at 12 becomes 2012. The nearer gap thus loses to the farther
  // shape. This holds while real distances stay below 1000.
  constexpr float kFinger = 0.3f, kBehindAll = 1000;  // units
  if (Rank() == TapRank::Figure) return hit.distance;
  if (const float nearest = MeetShape(*object, ray); nearest >= 0) return nearest;
  // Its gaps count where the finger meets nothing else, and its edge where that isn't in a gap either.
  if (MeetsOutline(*object, ray, 0)) return kBehindAll + hit.distance;
  return MeetsOutline(*object, ray, kFinger) ? 2 * kBehindAll + hit.distance : -1;
}

// A tap is dropped while the component is disabled or the tutorial hasn't loaded.
void SelectableBase::OnShortClick() {
  if (Enabled() && GameManager::GuideModule().IsLoad()) OnShortClickEvent();
}

// No ring starts during a lesson. PlayerControlsMouse doesn't complete a long press then either,
// so the press stays a tap.
void SelectableBase::OnLongClickHolding() {
  if (!GameManager::GuideModule().IsInGuide()) OnLongClickHoldingEvent();
}

void SelectableBase::OnShortClickEvent() { GameManager::SoundModule().PlayClickBuildSound(); }

// One of the two frames must be up and the fishing panel must not be active.
bool SelectableBase::IsCanShortClick() {
  const UIModule& ui = GameManager::UIModule();
  return (ui.IfPlantUIFrame() || ui.IfCollectUIFrame()) && !GoFishPanel::GetGoFishIsActive();
}

void SelectableBase::CreateLongPressFX() {
  // Holding calls come in each frame, so a ring that is there already must go on filling instead
  // of starting again.
  if (longPressFX_) return;
  Object& canvas = GameManager::UIModule().GetUIParent();
  longPressFX_ = Run::Get<Views>().Open("FillLongState", &canvas);
  const auto* body = object->Get<Collider>();
  // Two thirds of the collider's height: a body 3 units high gets its ring 2 units up.
  const float height = body ? body->GetBounds().Size().y / 1.5f : 0.5f;
  longPressFX_->Add<Follow>()->Set(*object, {0, height, 0});
  longPressFX_->Get<FillLongState>()->StartFill();
}

// May come twice for one press, from the finish and then from the release of the held object; the
// second call finds no ring.
void SelectableBase::DestroyLongPressFX() {
  if (longPressFX_) longPressFX_->Destroy();
  longPressFX_ = nullptr;
}

// The sides are asked before top and bottom, so a corner moves the view sideways only. In a window
// of 1920 by 1080, a finger at (60, 1050) is within 100 pixels of the left edge, and the camera is
// given (40, 1050).
void SelectableBase::UpdateCam() {
  constexpr float kEdge = 100, kStep = 20;  // pixels
  const Vec2 at = Run::Get<PlayerControlsMouse>().Position(), window = Run::Get<Canvases>().Window();
  Vec2 way(0);
  if (at.x <= kEdge)
    way = {-1, 0};
  else if (at.x >= window.x - kEdge)
    way = {1, 0};
  else if (at.y >= window.y - kEdge)
    way = {0, 1};
  else if (at.y <= kEdge)
    way = {0, -1};
  if (way != Vec2(0)) Run::Get<CameraPerspective>().MoveBoundCamera(at + way * kStep);
}

// --- Selectable ---

TapRank Selectable::Rank() const {
  // GetCurSelectObject compares ranks before it looks at the order along the ray, so a gift box
  // wins over a building in front of it, and an object with unit 0 is taken only when nothing
  // better was met.
  return UnitId() == kGiftBox ? TapRank::GiftBox : UnitId() != 0 ? TapRank::Unit : TapRank::Nameless;
}

void Selectable::SetIsBuildingState(BuildState state) {
  // The new state is stored before the Buildable is told, and setting the same state again tells
  // it nothing.
  if (std::exchange(state_, state) == state) return;
  Buildable* buildable = object->Get<Buildable>();
  if (buildable && TypeOfItem(UnitId()) == ItemType::Build) buildable->IsChangeBuildState();
}

void Selectable::OnShortClickEvent() {
  SelectableBase::OnShortClickEvent();
  const int unitId = UnitId();
  if (unitId == 0) return;
  // A locked building stands for its area, so the tap goes there before BuildManager or the check
  // for windows has a say.
  if (state_ == BuildState::BuildLock) return GameManager::AreaModule().OnClockUnLockBuild(Craft().areaId);
  Run::Get<BuildManager>().OnShortClick(*this);
  if (!IsCanShortClick()) return;
  LogInfo("点击的 {}", unitId);
  LogClick(unitId, 0);
  // Items that aren't buildings are routed whatever their state. A building is routed only when
  // complete; in a state that isn't named here, the tap ends with the log entry.
  if (TypeOfItem(unitId) != ItemType::Build || state_ == BuildState::BuildComplete)
    TapRouting::OnShortClick(*this);
  else if (state_ == BuildState::InBuilding)
    ShowBubbleFinishBtn(true);
  else if (state_ == BuildState::BuildFinish)
    DealWithBuildingFinishMode();
}

bool Selectable::MayBePickedUp() const {
  return UniqueID() != 0 && UnitId() != 0 && !IsVisiting() && !GameManager::UIModule().HasFrameOpen() &&
         !LearnsToFarm();
}

// Null for whatever isn't a plant, and for a plant without soil.
Selectable* Selectable::Plot() const {
  const auto* plant = object->Get<Plant>();
  return plant && plant->soil ? plant->soil->object->Get<Selectable>() : nullptr;
}

// A crop hands the hold on to its plot, which then owns the ring. LongClickCanceled has to take
// the same way, or that ring would stay.
void Selectable::OnLongClickHoldingEvent() {
  if (Selectable* plot = Plot())
    plot->OnLongClickHoldingEvent();
  else if (MayBePickedUp() && !BuildManager::CheckIsNotMoveBuild(UnitId()))
    CreateLongPressFX();
}

void Selectable::LongClickCanceled() {
  if (Selectable* plot = Plot())
    plot->LongClickCanceled();
  else
    DestroyLongPressFX();
}

// True makes the press a long one, so its release is no tap. After false, PlayerControlsMouse asks
// again in the next frame while the finger stays, and letting go is still a tap.
bool Selectable::LongClickFinishEvent() {
  if (!MayBePickedUp()) return false;
  // True although nothing is lifted: false would repeat the toast in each frame and end in a tap.
  if (BuildManager::CheckIsNotMoveBuild(UnitId())) {
    Toast("building_immobile_toast");
    return true;
  }
  Run::Get<BuildManager>().OnLongClick(*this);
  LongClickCanceled();
  LogClick(UnitId(), 1);
  return true;
}

void Selectable::ShowBubbleFinishBtn(bool show) {
  GameManager::BubbleModule().ShowFinishNowBtn(UniqueID(), show);
}

void Selectable::DealWithBuildingFinishMode() {
  const std::vector<ItemConf>& costs = BuildingInfo::GetBuildCostAfterById(UnitId(), 1);
  if (costs.empty()) return CompleteBuild();
  // The dialog may still be open when the building is gone, hence the check of self. The costs are
  // copied, so what is paid is what was shown. If the payment fails, the building stays unfinished
  // and can be tapped again.
  const auto complete = [self = Ref(this), costs] {
    if (self && MissingResources::Pay(costs)) self->CompleteBuild();
  };
  MaterialDialog::ShowDialog({.unitId = UnitId(), .costs = costs, .onSure = complete});
}

// The state changes first, so that whoever hears of the completion finds the building complete.
// The event goes out last, after the resources and the tutorial have been dealt with.
void Selectable::CompleteBuild() {
  const int unitId = UnitId();
  SetIsBuildingState(BuildState::BuildComplete);
  object->Get<Buildable>()->HandleFirshBuildAction();
  object->Get<Buildable>()->Celebrate(LanguageHelper::Text("complete"));
  GameManager::UserResourceManager().ResourceChangeOnBuild(UniqueID(), unitId, *object);
  CompleteGuide(unitId);
  Publish(BuildCompleteEvent{unitId});
}

}  // namespace game
