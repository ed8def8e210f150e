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

namespace {

const FishShowConfig& FishConfig() {
  return GameManager::ConfigModule().newConfigTable.gamePlayConfig->fishShowConfig;
}
const BaitInfoConfData& Bait() { return GameManager::CollectModule().Bait(); }

}  // namespace

bool Tension::Teaches() { return GameManager::CollectModule().hooked.longest == 0; }

FishShadow& Tension::Fish() const { return *object->Get<FishShadow>(); }

void Tension::Begin() {
  constexpr float kFirstRest = 1.2f;  // seconds, in which the player finds the button
  const bool isFirstFish = GameManager::CollectModule().hooked.kinds == 0;
  line_ = {.speed = CollectModule::GetTotalTime(), .redLasts = isFirstFish ? 1.8f : 0.9f};
  SetEnabled(true);
  GameManager::BubbleModule().Create<BubbleFishTension>(*Fish().Shown(), BubblePlace::Guide);
  moodLeft_ = kFirstRest;
}

void Tension::CloseOn() {
  SetEnabled(false);
  GameManager::BubbleModule().Remove<BubbleFishTension>(*Fish().Shown());
}

void Tension::Turn(LineTension::TensionState state) {
  line_.tensionState = state;
  Move();
}

const BehaviorInfoConfData* Tension::MoveOf(int type) const {
  return LineTension::MoveOf(GameManager::CollectModule().HookedKind(), type, FishConfig());
}

void Tension::NextMood() {
  line_.ChangeMood(Bait(), Run::Get<Random>().Range(1, 100));
  const BehaviorInfoConfData* row = MoveOf(line_.GetType(Bait(), LineTension::Down));
  moodLeft_ = row ? row->duration : 1;
  Move();
}

void Tension::Move() {
  line_.move = line_.GetType(Bait(), line_.tensionState);
  const BehaviorInfoConfData* row = MoveOf(line_.move);
  if (!row) return;
  line_.speed = row->growthRate;
  Fish().PerformFishBehavior(line_.move, row->fishSpeed);
}

void Tension::Update() {
  const float seconds = Run::Get<Clock>().FrameTime();
  if ((moodLeft_ -= seconds) <= 0) NextMood();
  CollectModule& rules = GameManager::CollectModule();
  const LineTension::Outcome outcome = line_.Step(seconds, rules.IsUnhook());
  if (auto* bar = GameManager::BubbleModule().Get<BubbleFishTension>(*Fish().Shown())) {
    bar->slider->value = line_.value / LineTension::kBreaks;
    bar->hand->SwitchTo(ShouldHold() || !Teaches() ? 0 : 1);
    bar->slider->text =
        !Teaches() ? Phrase() : LanguageHelper::Text(ShouldHold() ? "fish_hint_hold" : "fish_hint_release");
    bar->look->SetCurrentState(line_.Look());
  }
  if (outcome == LineTension::Outcome::Won) rules.GoFishing();
  if (outcome == LineTension::Outcome::Lost) rules.Unhook();
}

}  // namespace game
