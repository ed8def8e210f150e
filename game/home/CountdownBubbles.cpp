/*
 * Runs the bubbles that count down to the end of a construction, a crop or the unlocking of land,
 * with a button to finish at once. The shared part owns one task at a time: Count starts it,
 * TaskProgress refreshes price, time and bar, and TaskComplete closes the bubble. Each kind adds
 * where its finish time comes from, what finishing early means and what else happens at the end.
 * Start relies on Target, so a bubble must be attached before it runs.
 */
#include "game/home/CountdownBubbles.h"

#include <cmath>

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "game/base/kits/TimeKit.h"
#include "game/config/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/home/BubbleModule.h"
#include "game/home/BubbleTasks.h"
#include "game/home/Buildable.h"
#include "game/home/Plant.h"
#include "game/home/Soil.h"
#include "game/map/BuildDataManager.h"
#include "game/map/BuildManager.h"
#include "game/map/MapConstruction.h"
#include "game/map/MapLockModule.h"
#include "game/map/UserResourceManager.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemInfo.h"
#include "game/player/Prices.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Game.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/GuideModule.h"

namespace game {

VIEW(BubbleBuilding, View, "Bubble/BubbleBuilding")
VIEW(BubblePlanting, View, "Bubble/BubblePlanting")
VIEW(BubbleMapUnLocking, View, "Bubble/BubbleMapUnLocking")

// --- Counting down ---

int CountdownBubble::Now() { return DateUtil::NewDate(); }
// The instance id sets apart the bubbles that are open at the same time.
std::string CountdownBubble::Key() const { return fmt::format("Bubble{}", InstanceId()); }

void CountdownBubble::Start() {
  FinishNowBtn->onClick.Add([this] {
    OnClickBubbleFirebaseEvent();
    FinishNow();
  });
}

// Replaces a running count, so it may be called again with a new finish time. wholeTime is stored
// before the task runs, since TaskProgress divides by it, and must not be 0.
void CountdownBubble::Count(const std::shared_ptr<BasicTask>& task, float wholeTime) {
  Cancel();
  task_ = task;
  wholeTime_ = wholeTime;
  auto& tasks = Run::Get<EntityTaskManager>();
  tasks.ExecuteTask(task);
  tasks.AddTaskMonitor(this, task->Key());
  task->Update();
}

void CountdownBubble::Cancel() {
  // task_ is emptied before the manager is called, so a call back into this bubble finds no task.
  // The exchanged pointer keeps the task alive until CancelTask returns.
  if (task_) Run::Get<EntityTaskManager>().CancelTask(std::exchange(task_, nullptr).get());
}

void CountdownBubble::TaskProgress(BasicTask& task) {
  // With a task of 100 s, 40 elapsed and 20 helped, 40 remain; of a whole of 100 the bar then gets
  // 60 + 10 = 70.
  const float left = task.TaskTime() - task.ElapsedTime() - SecondsHelped();
  // Help can use up the rest before the task's own time is over, so the end is decided here as
  // well.
  if (left <= 0) return Run::Get<EntityTaskManager>().CompleteTask(&task);
  // Rounded up, so the label and the price do not reach 0 while something is left: 0.4 s counts as
  // 1.
  countTime_ = static_cast<int>(std::ceil(left));
  costButton->SetBtnCostLabel(Prices::GetTimeDiamondCost(countTime_));
  timeAuto->Set(TimeKit::TimeFormatInHrsMinSec(countTime_));
  // A tenth of the bar is always full: its round end has to be seen.
  slider->Set(std::nearbyint(100 * (1 - left / wholeTime_)) + 10);
}

void CountdownBubble::TaskComplete(BasicTask& task) {
  // Forgotten before closing, so that a later Cancel does not touch a finished task.
  task_ = nullptr;
  Close();
}

// --- Constructions ---

void BubbleBuilding::Start() {
  CountdownBubble::Start();
  const Craftable& unit = *Target()->Get<Craftable>();
  // Depends on the order of the enum: the types up to Community are those with residents.
  const bool isHome = BuildDataManager::GetBuildTypeByUnitId(unit.unitId) <= BuildingType::Community;
  const int number = GameManager::UserResourceManager().GetNextBuildNumOrMax(unit.unitId);
  NameAuto->Set(ItemInfo::GetNameByUnitId(unit.unitId));
  people->SetActive(isHome);
  if (isHome) PeopleAuto->Set(std::to_string(BuildingInfo::GetBuildPopulation(unit.unitId, number)));
  subscriptions_ +=
      Subscribe<ws::PushBuildTimeChange>([this](const ws::PushBuildTimeChange& change) { Restart(change); });
  ShowFinishNowBtn(isFirstShow);
  CountTo(Target()->Get<Buildable>()->finishTime);
}

void BubbleBuilding::CountTo(int64_t finishTime) {
  Buildable& building = *Target()->Get<Buildable>();
  const int64_t begun = building.startTime;
  // Start 1000 and finish 1600 give 600 s. Without a start time the configured build time stands
  // in.
  const int whole = begun != 0 ? int(building.finishTime - begun)
                               : BuildingInfo::GetBuildTimeById(Target()->Get<Craftable>()->unitId, 1);
  // Nothing to count, and a whole of 0 would be divided by later.
  if (whole <= 0) return Close();
  const auto task = NewTask<BubbleBuildingTask>(finishTime);
  task->SetBuildingData(&building);
  Count(task, float(whole));
}

void BubbleBuilding::Restart(const ws::PushBuildTimeChange& change) {
  // An id of 0 stands in when the target is gone.
  const Uid uid = Target() ? Target()->Get<Craftable>()->uid : 0;
  for (const ws::BuildTime& building : change.buildfinishlist()) {
    // The message may list many buildings. An entry whose time has already passed is ignored, and
    // the running count goes on.
    if (building.uniqueunitid() == uid && building.buildfinishtime() > DateUtil::NewDate())
      return CountTo(building.buildfinishtime());
  }
}

void BubbleBuilding::ShowFinishNowBtn(bool show) {
  const bool mayShow = show && !GameManager::GuideModule().IsInGuide(3, 5);
  CountdownBubble::ShowFinishNowBtn(mayShow);
  NameAuto->object->SetActive(mayShow);
}

void BubbleBuilding::FinishNow() {
  // The cast holds because CountTo is the only place here that starts a count, and a task must
  // still be running.
  static_cast<BubbleBuildingTask*>(Current())->FinishTaskNow(float(GetCountTime()));
}

// --- Crops ---

void BubblePlanting::ShowPlantTime(Plant& plant, bool isOn, bool isUpdateShow) {
  BubbleModule& bubbles = GameManager::BubbleModule();
  auto* bubble = bubbles.Get<BubblePlanting>(*plant.object);
  const bool grows = plant.object->Get<Buildable>()->finishTime > DateUtil::NewDate();
  // Goes when the crop is ripe or when it is told to hide. With isUpdateShow false, a bubble over
  // a growing crop is only recounted, and a missing one is not created.
  if (bubble && (!grows || (isUpdateShow && !isOn))) return bubbles.Remove(*bubble);
  if (bubble)
    bubble->CountAnew();
  else if (grows && isOn && isUpdateShow)
    bubbles.Create<BubblePlanting>(*plant.object);
}

void BubblePlanting::Start() {
  CountdownBubble::Start();
  NameAuto->Set(ItemInfo::GetNameByUnitId(Target()->Get<Plant>()->unitId));
  Highlight(true);
  CountAnew();
}

void BubblePlanting::CountAnew() {
  auto* plant = Target()->Get<Plant>();
  const auto task = NewTask<BubblePlantingTask>(Target()->Get<Buildable>()->finishTime);
  task->SetPlantProductData(plant->uid, plant);
  // The whole comes from the buffs as they are now, so a recount also picks up a changed growing
  // time.
  Count(task, float(GameManager::BuffModule().GetItemProductTime(plant->unitId)));
}

float BubblePlanting::SecondsHelped() const {
  const auto* plant = Target() ? Target()->Get<Plant>() : nullptr;
  if (!plant) return 0;
  const int64_t finish = Target()->Get<Buildable>()->finishTime;
  // The gain is the plain time left minus the accelerated one: 300 s against 240 s gives 60, which
  // TaskProgress then takes off.
  return float(finish - DateUtil::NewDate()) - GameManager::BuildTimeManager().GetSecondsBetweenUtcNowAnd(
                                                   finish, plant->GetAccelerateTime(), plant->unitId);
}

void BubblePlanting::OnDestroy() {
  CountdownBubble::OnDestroy();
  Highlight(false);
}

// Switching off releases the plot only if it is still the chosen one, so a closing bubble does not
// undo a choice made since.
void BubblePlanting::Highlight(bool on) const {
  const auto* plant = Target() ? Target()->Get<Plant>() : nullptr;
  if (!plant || !plant->soil) return;
  auto& fields = Run::Get<BuildManager>();
  if (on)
    fields.SetClickSoil(*plant->soil);
  else if (fields.GetClickSoil() == plant->soil)
    fields.ReleaseClickSoil();
}

void BubblePlanting::ShowFinishNowBtn(bool show) {
  // This bubble has no state without its button: hiding the button closes it, and showing changes
  // nothing.
  if (!show) Close();
}

void BubblePlanting::FinishNow() {
  // Copied first, as finishing may change or remove the target before the search below.
  const Vec3 place = Target()->Position();
  static_cast<BubblePlantingTask*>(Current())->FinishTaskNow(float(GetCountTime()));
  // The player is likely to want the next one too.
  constexpr float kRange = 999;
  if (Plant* next = Soil::GetNearestImmaturePlant(place, kRange)) next->ShowPlantInfo();
}

// --- Land ---

void BubbleMapUnLocking::Start() {
  CountdownBubble::Start();
  const int finish = Target()->Get<MapConstruction>()->finishTime;
  const auto task = NewTask<BubbleBuildingTask>(finish);
  // The bar is measured against the task's own time, with at least 1 s so that the division holds.
  Count(task, std::max(task->TaskTime(), 1.f));
  ShowFinishNowBtn(false);
}

void BubbleMapUnLocking::TaskComplete(BasicTask& task) {
  // Fetched before the base call, which closes the bubble; the plot still has to be told.
  Object* plot = Target();
  CountdownBubble::TaskComplete(task);
  if (plot) plot->Get<MapConstruction>()->UpdateMapData(int(MapUnLockState::ToBeConfirmed), 0);
}

void BubbleMapUnLocking::FinishNow() {
  // The count ends early only if the gems were really spent; otherwise it runs on.
  if (GameManager::BuildTimeManager().ConsumeGemForTime(TimePurchaseType::Unlock, 0, float(GetCountTime()), 0,
                                                        Target()->Get<MapConstruction>()->mapId))
    Run::Get<EntityTaskManager>().CompleteTask(Current());
}

}  // namespace game
