/*
 * Shows over a building, a crop or a piece of land how long it still takes, and sells the player
 * that time. Each kind of CountdownBubble here makes a task from its target's finish time and
 * hands it to Count; from then on TaskProgress draws the bar, the time and the price, and
 * TaskComplete closes the bubble. The button goes through FinishNow to the BuyTheRest of the kind.
 * BubbleTime stands apart: it runs on CountDownCenter and has no button.
 */
#include "game/scene/bubbles/CountdownBubbles.h"

#include <cmath>

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "game/base/kits/TimeKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/AreaSelectable.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildCosts.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleCanvas.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/BubbleTasks.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/OpenThings.h"
#include "game/ui/Words.h"

namespace game {

VIEW(BubbleBuilding, View)
VIEW(BubblePlanting, View)
VIEW(BubbleMapUnLocking, View)
VIEW(BubbleAreaUnLocking, View)
VIEW(BubbleTime, View)

namespace {

// The task is completed only when the gems have been taken; otherwise the countdown goes on.
// Completing it leads through TaskComplete to OnTimeOver, as when the time simply runs out.
void BuyLandTime(BasicTask& task, TimePurchaseType type, Uid uid, int landId, int seconds) {
  if (GameManager::BuildTimeManager().ConsumeGemForTime(type, uid, float(seconds), 0, landId))
    Run::Get<EntityTaskManager>().CompleteTask(&task);
}

}  // namespace

// --- Counting down ---

int CountdownBubble::Now() { return DateUtil::NewDate(); }
std::string CountdownBubble::Key() const { return fmt::format("Bubble{}", InstanceId()); }

void CountdownBubble::Begin() {
  FinishNowBtn->onClick.Add([this] { FinishNow(); });
  const auto* thing = Target()->Get<Craftable>();
  costButton->buys = thing ? ItemArt::GetItemSprite(thing->unitId) : "map";  // or it is land
  // A nameplate takes for granted that the target has a Craftable, so a bubble over land has to do
  // without one.
  if (nameplate) nameplate->Show(thing->unitId);
  ShowFinishNowBtn(false);
}

void CountdownBubble::OnClickTarget(bool onIt) {
  if (!onIt) ShowFinishNowBtn(false);
}

void CountdownBubble::ShowFinishNowBtn(bool show) {
  // Asked before SetActive below changes the answer. Only the step from folded to unfolded notes
  // the press and registers for going back.
  const bool isNew = show && !FinishNowBtn->object->Active();
  FinishNowBtn->object->SetActive(show);
  if (nameplate) nameplate->object->SetActive(show);
  object->Get<Image>()->SetEnabled(show);
  if (isNew) tapped_ = Run::Get<PlayerControlsMouse>().PressPosition();
  SetOpened(show);
  if (isNew) Run::Get<OpenThings>().Add(*FinishNowBtn->object, {.onBack = [this] { OnClickTarget(false); }});
}

std::vector<Rect> CountdownBubble::Spared() const {
  if (!FinishNowBtn->object->Active()) return {};
  const Vec2 window = Run::Get<Canvases>().Window();
  const Rect finger = FingerAt(tapped_);
  // Only the button has to keep clear of the finger. So the finger is made smaller by what the bubble has
  // round its button: the whole bubble touches what is left just when the button touches the finger.
  const Rect whole = Place(), button = Box::Of(FinishNowBtn->object)->OnScreen();
  // Across, with numbers: the whole spans 100 to 300, its button 150 to 250, the finger 400 to
  // 520. What is left of the finger starts at 400 + 300 - 250 = 450 and is 120 - (200 - 100) = 20
  // wide. A whole that reaches 450 has moved by 150, and its button then ends at 400, where the
  // finger begins.
  const Rect forWhole{finger.x + whole.Right() - button.Right(), finger.y + whole.Top() - button.Top(),
                      finger.width - (whole.width - button.width),
                      finger.height - (whole.height - button.height)};
  const float bars = BubbleRoom::kBars * window.y / 1080;
  return {forWhole, {0, window.y - bars, window.x, bars}};
}

// Buying can complete the task, which closes the bubble and empties task_ by way of Cancel. The
// share taken here keeps the task alive until BuyTheRest has returned.
void CountdownBubble::FinishNow() {
  const std::shared_ptr<BasicTask> task = task_;  // it may end on the way
  if (!task) return;
  OnClickBubbleFirebaseEvent();
  BuyTheRest(*task);
}

// The old task goes first, because both have the same key. The monitor has to be in place before
// the update at the end, which brings the first TaskProgress: BubbleBuilding::Begin reads
// GetCountTime right after.
void CountdownBubble::Count(const std::shared_ptr<BasicTask>& task, float wholeTime) {
  Cancel();
  task_ = task;
  // At least 1, since TaskProgress divides by it.
  wholeTime_ = std::max(wholeTime, 1.f);
  auto& tasks = Run::Get<EntityTaskManager>();
  tasks.ExecuteTask(task);
  tasks.AddTaskMonitor(this, task->Key());
  task->Update();
}

void CountdownBubble::Cancel() {
  // task_ is empty before the manager hears of it, so whatever that sets off finds nothing left to
  // cancel. The exchanged pointer lives to the end of the statement.
  if (task_) Run::Get<EntityTaskManager>().CancelTask(std::exchange(task_, nullptr).get());
}

void CountdownBubble::TaskProgress(BasicTask& task) {
  if (!Target()) return Close();
  // With a task of 600 seconds, 100 elapsed and 50 saved, 450 are left; of a whole of 600 the bar
  // gets 25 + 10 = 35. The help is taken off here, so the task is also completed from here once
  // nothing is left.
  const float left = task.TaskTime() - task.ElapsedTime() - SecondsHelped();
  if (left <= 0) return Run::Get<EntityTaskManager>().CompleteTask(&task);
  // A tenth of the bar is always full: its round end has to be seen.
  slider->Set(std::nearbyint(100 * std::max(1 - left / wholeTime_, 0.f)) + 10);
  const int seconds = static_cast<int>(std::ceil(left));
  // The bar moves at each call, price and text only when the whole second changes.
  if (std::exchange(countTime_, seconds) == seconds) return;
  costButton->SetCostOf(seconds);
  timeAuto->Set(TimeKit::TimeFormatInHrsMinSec(seconds));
}

void CountdownBubble::TaskComplete(BasicTask&) {
  Close();
  if (Target()) OnTimeOver(*Target());
}

// --- Constructions ---

void BubbleBuilding::Begin() {
  CountdownBubble::Begin();
  const int unitId = Target()->Get<Craftable>()->unitId;
  costButton->note = [unitId] {
    return BuildingInfo::IsMaterialEnough(unitId)
               ? Phrase()
               : LanguageHelper::Format("building_then_needs", BuildCosts::ToFinish(unitId));
  };
  const Buildable& building = *Target()->Get<Buildable>();
  allTime_ = building.startTime != 0 ? int(building.finishTime - building.startTime)
                                     : BuildingInfo::GetBuildTimeById(unitId, 1);
  // Has to follow CountdownBubble::Begin, whose ShowFinishNowBtn(false) runs the override below
  // and sets the spot to Body.
  if (isFirstShow) SetSpot(BubbleSpot::Top);  // the player wants to see what has just been begun
  ShowFinishNowBtn(isFirstShow);
  CountAnew();
  if (GetCountTime() == 0) return;  // it was over already
  if (unitId == kFarmhouse) GameManager::NewGuideModule().TriggerGuide(GuideTypeForAcResidenceNew);
  if (unitId == kBakery) GameManager::NewGuideModule().TriggerGuide(GuideTypeForAcBreadBuildNew);
}

// allTime_ stays as Begin measured it, while the finish time is read anew. If only 150 of 600
// seconds are left after a change, the bar jumps to 75 + 10 = 85.
void BubbleBuilding::CountAnew() {
  auto* building = Target()->Get<Buildable>();
  const auto task = NewTask<BubbleBuildingTask>(building->finishTime);
  task->SetBuildingData(building);
  Count(task, float(allTime_));
}

void BubbleBuilding::FollowTime() {
  if (IsCounting()) CountAnew();
}

void BubbleBuilding::ShowFinishNowBtn(bool show) {
  if (!show) SetSpot(BubbleSpot::Body);
  CountdownBubble::ShowFinishNowBtn(show && !GameManager::GuideModule().IsInGuide(GuideTypeForBuild, 5));
}

// The building itself unfolds it on a tap, but not after a long press, which is for moving the building.
void BubbleBuilding::OnTap() {
  if (Run::Get<PlayerControlsMouse>().IsMouseOverUI()) ShowFinishNowBtn(true);
}

float BubbleBuilding::SecondsHelped() const {
  const auto* record = Run::Get<BuildDataManager>().GetBuiltConstructionData(Target()->Get<Craftable>()->uid);
  if (!record) return 0;
  return GameManager::BuildTimeManager().GetFinalRealAccelerateTime(record->buffTime, record->finishTime,
                                                                    record->unitId);
}

void BubbleBuilding::BuyTheRest(BasicTask& task) {
  if (Target()->Get<Craftable>()->unitId == kFarmhouse)
    GameManager::NewGuideModule().EndGuide(GuideTypeForAcResidenceNew);
  static_cast<BubbleBuildingTask&>(task).FinishTaskNow(float(GetCountTime()));
}

// --- Crops ---

void BubblePlanting::ShowPlantTime(Plant& plant, bool isOn, bool isUpdateShow) {
  BubbleModule& bubbles = GameManager::BubbleModule();
  auto* bubble = bubbles.Get<BubblePlanting>(*plant.object);
  const bool grows = plant.FinishTime() > DateUtil::NewDate();
  if (!bubble) {
    if (grows && isOn && isUpdateShow) bubbles.Create<BubblePlanting>(*plant.object);
  } else if (!grows || (isUpdateShow && !isOn)) {
    bubble->Close();
  } else if (bubble->IsCounting()) {
    // Before its Begin a bubble needs no new count: Begin reads the finish time itself.
    bubble->CountAnew();
  }
}

void BubblePlanting::Begin() {
  CountdownBubble::Begin();
  // One crop at a time.
  Publish(BubblePlantingEvent());
  // Subscribing after publishing keeps the bubble from hearing its own event and closing at once.
  // Those of other crops, subscribed earlier, do close.
  subscriptions_ += Subscribe<BubblePlantingEvent>([this](const auto&) { Close(); });
  soil_ = Target()->Get<Plant>()->soil;
  Run::Get<BuildManager>().SetClickSoil(*soil_);
  ShowFinishNowBtn(true);
  CountAnew();
}

void BubblePlanting::End() {
  CountdownBubble::End();
  auto& fields = Run::Get<BuildManager>();
  // The bubble of another crop may have set its own soil by now, and that one must stay.
  if (soil_ && fields.GetClickSoil() == soil_) fields.ReleaseClickSoil();
}

void BubblePlanting::CountAnew() {
  auto* plant = Target()->Get<Plant>();
  const auto task = NewTask<BubblePlantingTask>(plant->FinishTime());
  task->SetPlantProductData(plant->uid, plant);
  Count(task, float(GameManager::BuffModule().GetItemProductTime(plant->unitId)));
}

void BubblePlanting::OnClickTarget(bool onIt) {
  if (!onIt) Close();
}

std::vector<Rect> BubblePlanting::Spared() const {
  // Plots and opened bubbles are only a wish. When no free place clear of them all is found, they
  // are dropped together and just the rects of CountdownBubble count.
  const std::vector<Rect> finger = CountdownBubble::Spared();
  std::vector<Rect> all = BubbleCanvas::OpenedPlaces(this);
  std::ranges::copy(finger, std::back_inserter(all));
  for (const Soil* plot : Soil::GetSoils())
    if (const auto place = PlaceOfThing(plot->object)) all.push_back(*place);
  return Run::Get<BubbleRoom>().FreePlaceBeside(Place(), INFINITY, all) ? all : finger;
}

float BubblePlanting::SecondsHelped() const {
  const Plant& crop = *Target()->Get<Plant>();
  return GameManager::BuildTimeManager().GetFinalRealAccelerateTime(crop.GetAccelerateTime(),
                                                                    crop.FinishTime(), crop.unitId);
}

void BubblePlanting::BuyTheRest(BasicTask& task) {
  // Read first, as the purchase may complete the task and so close the bubble.
  const Vec3 place = Target()->Position();
  static_cast<BubblePlantingTask&>(task).FinishTaskNow(float(GetCountTime()));
  // The player is likely to want the next one too.
  constexpr float kRange = 999;
  if (Plant* next = Soil::GetNearestImmaturePlant(place, kRange)) next->ShowPlantInfo();
}

// --- Land ---

void BubbleMapUnLocking::Begin() {
  CountdownBubble::Begin();
  const auto task = NewTask<BubbleBuildingTask>(Target()->Get<MapConstruction>()->finishTime);
  // A finish time that is past gives a task of 0 seconds, which TaskProgress completes at once, so
  // OnTimeOver still ends the unlocking. What is left now serves as the whole.
  Count(task, task->TaskTime());
}

void BubbleMapUnLocking::BuyTheRest(BasicTask& task) {
  BuyLandTime(task, TimePurchaseType::Unlock, 0, Target()->Get<MapConstruction>()->mapId, GetCountTime());
}

void BubbleMapUnLocking::OnTimeOver(Object& target) {
  GameManager::MapLockModule().EndUnlocking(target.Get<MapConstruction>()->mapId);
}

void BubbleAreaUnLocking::Begin() {
  CountdownBubble::Begin();
  const auto task = NewTask<BubbleBuildingTask>(Target()->Get<AreaSelectable>()->mapArea.finishTime);
  Count(task, task->TaskTime());
}

void BubbleAreaUnLocking::OnTap() {
  CountdownBubble::OnTap();
  const auto* area = Target()->Get<AreaSelectable>();
  if (area->Holds(kBakery)) GameManager::NewGuideModule().TriggerGuide(GuideTypeAreaUnlockAcBread);
  if (area->Holds(kFarmhouse)) GameManager::NewGuideModule().TriggerGuide(GuideTypeAreaAcTenement);
}

void BubbleAreaUnLocking::BuyTheRest(BasicTask& task) {
  const int areaId = Target()->Get<AreaSelectable>()->mapArea.regionId;
  BuyLandTime(task, TimePurchaseType::UnlockArea, areaId, areaId, GetCountTime());
}

void BubbleAreaUnLocking::OnTimeOver(Object& target) {
  GameManager::AreaModule().SetAreaState(target.Get<AreaSelectable>()->mapArea.regionId,
                                         BuildState::BuildFinish);
}

// --- What guards a crop ---

void BubbleTime::ShowBubbleTime(int startTime, int endTime) {
  // From 1000 to 1100, at 1025: 75 are left, and the bar stands at 1 - 75 / 100 = 0.25. A span of
  // at least 1 keeps that division valid when both times are equal.
  const int left = endTime - DateUtil::NewDate(), span = std::max(endTime - startTime, 1);
  slider->object->SetActive(left > 0);
  const std::string key = std::to_string(InstanceId());
  // The key is the same at each call, so this ends a countdown started by an earlier one.
  if (left <= 0) return CountDownCenter::StopCountdown(key);
  CountDownCenter::StartCountdownWithMonoListener(left, key, this, [=, this](int rest) {
    if (rest == 0) return Close();
    slider->Set(1 - float(rest) / float(span));
    timeAuto->Set(DateUtil::GetDatelineString(endTime));
  });
}

}  // namespace game
