#include "game/social/profile/MedalInfoDialog.h"
#include "engine/animation/Ease.h"
#include "engine/animation/Tween.h"
#include "engine/ui/View.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/AchievementConfig.h"
#include "game/events/AchievementsDataManager.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/Dialog.h"

namespace game {

VIEW(AchievementMedal, View)
VIEW(MedalStage, View)
VIEW(MedalInfoDialog, UI::Dialog)
VIEW(SwitchMedalDialog, UI::Dialog)

namespace {

constexpr float kBetweenStages = 240;

const MedalInfoConfData* ConfigOf(const ws::MedalInfoV2& medal) {
  const MedalInfoConfData* config = NewMedalModel::GetMedalInfoConfData(medal.medalid());
  return config && !config->pointStage.empty() ? config : nullptr;
}

int StageOf(const ws::MedalInfoV2& medal) { return AchievementsDataManager::GetMedalStage(medal); }

std::string IconOf(const ws::MedalInfoV2& medal, int stage) {
  return NewMedalModel::GetMedalStageIcon(medal.medalid(), stage, true);
}

}  // namespace

void AchievementMedal::SetMedalData(const ws::MedalInfoV2& medal) {
  const MedalInfoConfData* config = ConfigOf(medal);
  look->SetCurrentState(config ? "Won" : "Empty");
  if (!config) return;
  const int stage = StageOf(medal);
  medalIcon->sprite = IconOf(medal, std::max(stage, 1));
  medalIcon->grey = stage == 0;
  const bool isCounted = config->medalType == MedalType::RankCount && medal.medalcount() > 0 &&
                         stage == std::ssize(config->pointStage);
  countNum->object->SetActive(isCounted);
  countNum->Set(fmt::format("x{}", medal.medalcount()));
  medalBtn->onClick.Set([medal] { MedalInfoDialog::ShowDialog(medal); });
}

void MedalInfoDialog::ShowStart() {
  const MedalInfoConfData* config = ConfigOf(dialogContext);
  if (!config) return Close();
  config_ = *config;
  curStage_ = StageOf(dialogContext);
  for (int stage = 1; stage <= std::ssize(config_.pointStage); ++stage) {
    auto* page = Run::Get<Views>().Open<MedalStage>(medalAdapter);
    stages_.emplace_back(page);
    page->medalIcon->sprite = IconOf(dialogContext, stage);
    page->medalIcon->grey = stage > curStage_;
    page->object->SetLocalPosition({float(stage - 1) * kBetweenStages, 0, 0});
  }
  ShowStage(std::max(curStage_, 1), 0);
  addArrow->onClick.Add([this] { Turn(1); });
  subArrow->onClick.Add([this] { Turn(-1); });
  swipe->onSwipe.Add([this](int direction) { Turn(-direction); });
}

void MedalInfoDialog::Turn(int step) {
  if (curViewStage_ + step < 1 || curViewStage_ + step > std::ssize(config_.pointStage)) return;
  ShowStage(curViewStage_ + step, 0.3f);
}

// The strip moves that one to the middle, where it is the largest.
void MedalInfoDialog::ShowStage(int stage, float seconds) {
  constexpr float kAside = 0.7f;
  curViewStage_ = stage;
  Tween::KillAll(medalAdapter);
  Tween::Move(medalAdapter, {-float(stage - 1) * kBetweenStages, 0, 0}, seconds, {.ease = Ease::OutCubic});
  for (int i = 0; i < std::ssize(stages_); ++i) {
    Tween::KillAll(stages_[size_t(i)]->object);
    Tween::Scale(stages_[size_t(i)]->object, i == stage - 1 ? 1 : kAside, seconds, {.ease = Ease::OutCubic});
  }
  ShowMedalInfo();
}

void MedalInfoDialog::ShowMedalInfo() {
  const int threshold = config_.pointStage[size_t(curViewStage_ - 1)];
  const bool isComplete = curStage_ >= curViewStage_;
  const std::string ofStage = fmt::format("{}_{}_des", config_.languageKey, curViewStage_);
  medalDesText->Set(LanguageHelper::Format(
      LanguageHelper::TextIsExist(ofStage) ? ofStage : config_.languageKey, threshold));
  completeObj->SetActive(isComplete);
  medalProgressText->object->SetActive(!isComplete && config_.medalType != MedalType::RankCount);
  medalProgressText->Set(fmt::format("{}/{}", dialogContext.medalprogress(), threshold));
  subArrow->object->SetActive(curViewStage_ > 1);
  addArrow->object->SetActive(curViewStage_ < std::ssize(config_.pointStage));
}

}  // namespace game
