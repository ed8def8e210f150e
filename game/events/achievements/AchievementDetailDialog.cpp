/*
 * Shows one achievement's current stage in detail above the row of all its stages, and pages
 * through the other achievements. ShowStart notes the ids in their sorted order once and finds the
 * place of the wanted one. ShowPage then fetches the stages anew for the id at a place, so the
 * order of pages holds while their content may change.
 */
#include "game/events/achievements/AchievementDetailDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/achievements/AchievementsDialog.h"
#include "game/shell/GameManager.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/bubbles/CommonDownDescBubble.h"

namespace game {

VIEW(AchievementStageItem, View)
VIEW(AchievementDetailDialog, UI::Dialog)

void AchievementStageItem::Awake() {
  // The handler reads description_ when tapped, so this one registration serves whatever Init sets
  // later.
  button->onClick.Add([this] {
    CommonBaseBubble::Open<AchievementDescBubble>(*object, {.desc = description_, .widthLimit = 450});
  });
}

void AchievementStageItem::Init(const AchievementStage& stage) {
  description_ = stage.Description();
  look->SetCurrentState(stage.IsClaimed() ? "Claimed" : "Open");
  icon->sprite = stage.conf.imagePathNew;
  goalText->Set(std::to_string(stage.conf.configNum));
  dateText->Set(stage.FinishDate());
}

void AchievementDetailDialog::ShowStart() {
  for (const auto& [id, stages] : GameManager::AchievementsDataManager().GetSortedAchievementInfoList()) {
    // The size before the push is the index that this id gets. An id that isn't listed leaves
    // place_ at 0, the first page.
    if (id == dialogContext.achievementId) place_ = int(medals_.size());
    medals_.push_back(id);
  }
  // ShowPage takes its id with at(), which would throw on an empty list.
  if (medals_.empty()) return Close();
  leftArrow->onClick.Add([this] { ShowPage(place_ - 1); });
  rightArrow->onClick.Add([this] { ShowPage(place_ + 1); });
  medalButton->onClick.Add([this] {
    // The id is looked up again in the present list, which may differ from the one noted at the
    // start. If it is gone, the tap does nothing.
    const int shown = medals_.at(size_t(place_));
    for (const auto& [id, stages] : GameManager::AchievementsDataManager().GetSortedAchievementInfoList())
      if (id == shown) return AchievementsDialog::ShowDialog(id, stages);
  });
  ShowPage(place_);
}

void AchievementDetailDialog::ShowPage(int place) {
  place_ = place;
  // The arrows keep `place` within the list: of 3 medals, place 2 is the last, as 3 < 3 fails.
  leftArrow->interactable = place > 0;
  rightArrow->interactable = place + 1 < std::ssize(medals_);
  const std::vector<AchievementStage> stages =
      GameManager::AchievementsDataManager().StagesOf(medals_.at(size_t(place)));
  stageItems.Show(stages,
                  [](AchievementStageItem& cell, const AchievementStage& stage) { cell.Init(stage); });
  // What follows indexes into the stages and divides by their number.
  if (stages.empty()) return;

  const size_t current = AchievementsDataManager::CurrentStage(stages);
  const AchievementStage& stage = stages[current];
  look->SetCurrentState(stage.IsClaimed() ? "Finished" : "Open");
  titleText->Set(LanguageHelper::Text(stage.conf.name));
  taskText->Set(stage.Description());
  icon->sprite = stage.conf.imagePathNew;
  // The goal counts as at least 1, against a division by zero, and progress beyond the goal is cut
  // to a full share.
  const float share =
      std::clamp(float(stage.task.medaltaskprogress()) / float(std::max(stage.conf.configNum, 1)), 0.f, 1.f);
  progress->shares = int(stages.size());
  // Each stage takes an equal part of the bar. With 4 stages, the second one current (index 1) and
  // 5 of 10 done, it is (1 + 0.5) / 4 = 0.375.
  progress->value = (float(current) + share) / float(stages.size());
  progressText->Set(Phrase::Colored("#D0370E", std::to_string(stage.task.medaltaskprogress())) +
                    Phrase::Colored("#69421B", fmt::format("/{}", stage.conf.configNum)));
  Box& atItsEnd = progressText->GetBox();
  // The number moves along with the end of the bar, counted from the middle: at 0.375 of a bar 400
  // wide, x is -0.125 * 400 = -50. Its height stays.
  atItsEnd.SetPosition({(progress->value - 0.5f) * progress->GetBox().Size().x, atItsEnd.Position().y});
  reward->ShowFirst(stage.conf.taskReward);
}

}  // namespace game
