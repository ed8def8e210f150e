/*
 * Keeps a label above a building, with a bar and the remaining time during construction. A
 * positive allTime_ marks a running countdown and lets Update move the bar; when time is up, the
 * building is marked finished and the label hides.
 */
#include "game/scene/world/BuildInfoShow.h"

#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/stage/Follow.h"
#include "engine/ui/ViewBuilder.h"
#include "game/scene/Selectable.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(BuildInfoShow, View)

BuildInfoShow* BuildInfoShow::Create(Selectable& building) {
  auto* label = Run::Get<Views>().Open<BuildInfoShow>(&GameManager::UIModule().GetUIParent());
  label->building_ = &building;
  const auto* body = building.object->Get<Collider>();
  label->object->Add<Follow>()->Set(*building.object, {0, body ? body->GetBounds().Size().y : 0.5f, 0});
  return label;
}

void BuildInfoShow::SetShowStr(Phrase name) {
  allTime_ = 0;
  objectName->Set(std::move(name));
  timeText->Stop();
  slider->object->SetActive(false);
  object->SetActive(true);
}

void BuildInfoShow::SetCountdown(int seconds, Phrase name, int64_t finishTime) {
  // Comes first because it also stops the old countdown and zeroes allTime_. Without seconds or a
  // building, just the name remains.
  SetShowStr(std::move(name));
  if (seconds <= 0 || !building_) return;
  allTime_ = seconds;
  // A finish time that has already passed is replaced by one counted from now.
  finishTime_ = finishTime > DateUtil::NewDate() ? finishTime : DateUtil::NewDate() + seconds;
  building_->SetIsBuildingState(BuildState::InBuilding);
  slider->object->SetActive(true);
  timeText->Until(finishTime_, [this] {
    if (building_) building_->SetIsBuildingState(BuildState::BuildFinish);
    FnishShowStr();
  });
}

void BuildInfoShow::FnishShowStr() {
  allTime_ = 0;
  object->SetActive(false);
}

void BuildInfoShow::Update() {
  constexpr float kHeadStart = 0.1f;  // so that the bar is seen from the first second on
  // The check also keeps allTime_ from dividing by zero. With 50 of 100 seconds left the bar gets
  // 0.1 + 1 - 0.5 = 0.6.
  if (BuildingState())
    slider->Set(kHeadStart + 1 - float(finishTime_ - DateUtil::NewDate()) / float(allTime_));
}

}  // namespace game
