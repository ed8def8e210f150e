#include "game/minigames/hub/fishing/Tension.h"

#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/NewConfigTable.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/FishShadow.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(BubbleFish, View)
VIEW(BubbleFishTension, View)

FishShadow& Tension::Fish() const { return *object->Get<FishShadow>(); }

void Tension::Begin() {
  line_ = {.speed = CollectModule::GetTotalTime()};
  SetEnabled(true);
  GameManager::BubbleModule().Create<BubbleFishTension>(*Fish().Shown(), BubblePlace::Guide);
  NextMove();
}

void Tension::CloseOn() {
  SetEnabled(false);
  GameManager::BubbleModule().Remove<BubbleFishTension>(*Fish().Shown());
}

void Tension::Turn(LineTension::TensionState state) {
  line_.tensionState = state;
  NextMove();
}

void Tension::NextMove() {
  const FishShowConfig& config = GameManager::ConfigModule().newConfigTable.gamePlayConfig->fishShowConfig;
  const BaitInfoConfData* bait = config.GetBaitInfoConfData(CollectModule::kBaitItemId);
  if (!bait) return;
  const int move = line_.GetType(*bait, Run::Get<Random>().Range(1, 100));
  const FishInfo* fish = FindRow(config.fishInfo, &FishInfo::fishId, GameManager::CollectModule().hookedFish);
  const BehaviorInfoConfData* row = LineTension::MoveOf(fish, move, config);
  if (!row) return;
  line_.speed = row->growthRate;
  moveLeft_ = row->duration;
  Fish().PerformFishBehavior(move, row->fishSpeed);
}

void Tension::Update() {
  const float seconds = Run::Get<Clock>().FrameTime();
  if ((moveLeft_ -= seconds) <= 0) NextMove();
  CollectModule& rules = GameManager::CollectModule();
  const LineTension::Outcome outcome = line_.Step(seconds, rules.IsUnhook());
  if (auto* bar = GameManager::BubbleModule().Get<BubbleFishTension>(*Fish().Shown())) {
    bar->slider->value = line_.value / LineTension::kBreaks;
    bar->hand->SwitchTo(ShouldHold() ? 0 : 1);
    bar->slider->text = LanguageHelper::Text(ShouldHold() ? "fish_hint_hold" : "fish_hint_release");
    bar->look->SetCurrentState(line_.value < 50 ? "Calm" : line_.value < 80 ? "Tight" : "Breaking");
  }
  if (outcome == LineTension::Outcome::Won) rules.GoFishing();
  if (outcome == LineTension::Outcome::Lost) rules.Unhook();
}

}  // namespace game
