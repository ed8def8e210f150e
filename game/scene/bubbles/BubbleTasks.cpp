/*
 * Ends the countdowns of constructions and crops, either when the task completes or when the
 * player buys the rest of the time. Complete passes the result on to the building, or to the plant
 * and its production record. FinishTaskNow takes the payment first and then hands the task to
 * EntityTaskManager.
 */
#include "game/scene/bubbles/BubbleTasks.h"

#include "engine/core/Run.h"
#include "game/production/BuildTimeManager.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Plant.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shell/time/EntityTaskManager.h"

namespace game {

void BubbleBuildingTask::SetBuildingData(Buildable* buildable) { buildable_ = buildable; }

void BubbleBuildingTask::Complete() {
  BasicTask::Complete();
  if (buildable_) buildable_->SetBuildingComplete();
}

void BubbleBuildingTask::FinishTaskNow(float secondsLeft) {
  if (!buildable_) return;
  const Uid uid = buildable_->object->Get<Craftable>()->uid;
  // When the purchase returns false, neither the finish time nor the task is touched, so the
  // countdown goes on.
  if (!GameManager::BuildTimeManager().ConsumeGemForTime(TimePurchaseType::Construction, uid, secondsLeft, 0,
                                                         0))
    return;
  buildable_->SetBuildFinishTime(DateUtil::NewDate(), 0);
  Run::Get<EntityTaskManager>().CompleteTask(this);
}

void BubblePlantingTask::SetPlantProductData(Uid soilUID, Plant* plant) {
  soilUID_ = soilUID;
  plant_ = plant;
}

void BubblePlantingTask::Complete() {
  BasicTask::Complete();
  if (plant_) plant_->SetPlantCanHarvest();
  BuildTimeManager& production = GameManager::BuildTimeManager();
  // Production is finished by the plot's uid even when plant_ is null; the product is the one in
  // slot 0.
  production.Finish(soilUID_, production.GetProductIdBySlotId(soilUID_, 0));
}

void BubblePlantingTask::FinishTaskNow(float secondsLeft) {
  if (GameManager::BuildTimeManager().ConsumeGemForTime(TimePurchaseType::Product, soilUID_, secondsLeft, 0,
                                                        0))
    Run::Get<EntityTaskManager>().CompleteTask(this);
}

}  // namespace game
