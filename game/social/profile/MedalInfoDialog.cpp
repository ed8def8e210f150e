#include "game/social/profile/MedalInfoDialog.h"
#include "engine/animation/Ease.h"
#include "engine/animation/Tween.h"
#include "engine/ui/View.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/AchievementConfig.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/ui/Dialog.h"

namespace game {

VIEW(AchievementMedal, View, "UserHomeUI/AchievementMedal")
VIEW(MedalInfoDialog, UI::Dialog, "UserHomeUI/MedalInfoDialog")
VIEW(SwitchMedalDialog, UI::Dialog, "UserHomeUI/SwitchMedalDialog")

namespace {

const MedalInfoConfData* ConfigOf(const ws::MedalInfoV2& medal) {
  const MedalInfoConfData* config =
      GameManager::ConfigModule().newConfigTable.achievementConfig->GetMedalInfoConfData(medal.medalid());
  return config && !config->pointStage.empty() ? config : nullptr;
}

// Progress has to reach a stage's threshold, a rank to stay within it.
int StageOf(const MedalInfoConfData& config, int progress) {
  int reached = 0;
  for (int stage = 1; progress != 0 && stage <= std::ssize(config.pointStage); ++stage) {
    const int threshold = config.pointStage[size_t(stage - 1)];
    if (config.medalType == MedalType::RankCount ? threshold >= progress : progress >= threshold)
      reached = stage;
  }
  return reached;
}

std::string IconOf(const MedalInfoConfData& config, int stage) {
  return fmt::format("{}_{}", config.imageName, stage);
}

}  // namespace

void AchievementMedal::SetMedalData(const ws::MedalInfoV2& medal) {
  const MedalInfoConfData* config = ConfigOf(medal);
  look->SetCurrentState(config ? "Won" : "Empty");
  if (!config) return;
  const int stage = StageOf(*config, medal.medalprogress());
  medalIcon->sprite = IconOf(*config, std::max(stage, 1));
  medalIcon->grey = stage == 0;
  medalBtn->onClick.Set([medal] { MedalInfoDialog::ShowDialog(medal); });
}

void MedalInfoDialog::ShowStart() {
  const MedalInfoConfData* config = ConfigOf(dialogContext);
  if (!config) return Close();
  config_ = *config;
  curStage_ = StageOf(config_, dialogContext.medalprogress());
  curViewStage_ = std::max(curStage_, 1);
  addArrow->onClick.Add([this] { Turn(1); });
  subArrow->onClick.Add([this] { Turn(-1); });
  swipe->onSwipe.Add([this](int direction) { Turn(-direction); });
  ShowMedalInfo();
}

void MedalInfoDialog::Turn(int step) {
  if (curViewStage_ + step < 1 || curViewStage_ + step > std::ssize(config_.pointStage)) return;
  curViewStage_ += step;
  ShowMedalInfo();
  Tween::KillAll(medalIcon->object);
  medalIcon->object->SetLocalPosition({float(step) * 200, 0, 0});
  Tween::Move(medalIcon->object, Vec3(0), 0.3f, {.ease = Ease::OutCubic});
}

void MedalInfoDialog::ShowMedalInfo() {
  const int threshold = config_.pointStage[size_t(curViewStage_ - 1)];
  const bool isComplete = curStage_ >= curViewStage_;
  medalIcon->sprite = IconOf(config_, curViewStage_);
  medalIcon->grey = !isComplete;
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
