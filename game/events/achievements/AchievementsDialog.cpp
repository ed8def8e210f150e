/*
 * Pages through the stages of one achievement, lists the tasks of each, and asks for a stage's
 * medal as soon as its page is shown and the medal can be had. ShowStart settles which stages get
 * a page. When new data is announced, the stages in the dialog's context are replaced and the same
 * page is drawn again. That may reach WinMedal repeatedly, so won_ remembers what has been asked
 * for.
 */
#include "game/events/achievements/AchievementsDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "game/config/ConfigModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

VIEW(AchievementsListItem, View)
VIEW(AchievementsDialog, UI::Dialog)

void AchievementsListItem::RefreshData(int medalId, const AchievementStage& task) {
  look->SetCurrentState(task.State());
  taskIcon->sprite = task.conf.imagePathNew;
  description->Set(task.Description());
  // A claimed task shows the day it was finished instead of its progress.
  drawProgress->Set(task.IsClaimed() ? task.FinishDate() : Phrase(task.Progress()));
  reward->ShowFirst(task.conf.taskReward);
  drawButton->isHarmless = true;
  // Set and not Add: a row is filled again at each refresh and must not gather a handler each
  // time. The task is captured by value, as the list it comes from is local to ShowPage.
  drawButton->onClick.Set([this, medalId, task] {
    GameManager::GuideModule().PlayNextGuide();
    GameManager::AchievementsDataManager().GetMedalTaskReward(medalId, task, reward->object);
  });
}

void AchievementsDialog::ShowStart() {
  constexpr double kWatched = 2;  // seconds before the medal can be put away
  int first = -1;
  // The copy into a std::map makes the pages run by ascending id, whatever order the message has.
  for (const auto& [id, stage] : std::map<int, ws::MedalStageInfo>(
           dialogContext.stages.medalstageinfo().begin(), dialogContext.stages.medalstageinfo().end())) {
    // A stage without tasks gets no page.
    if (stage.medaltaskinfo().empty()) continue;
    // Remembers the page of the first stage whose medal is not yet to be had. With stages 1, 2, 3
    // and the first one done, that is index 1.
    if (first < 0 && stage.medalstagestatus() == ws::Status_NotGet) first = int(stageIds_.size());
    stageIds_.push_back(id);
  }
  // ShowPage would throw on an empty list.
  if (stageIds_.empty()) return Close();
  leftArrow->onClick.Add([this] { ShowPage(place_ - 1); });
  rightArrow->onClick.Add([this] { ShowPage(place_ + 1); });
  maskBg->onClick.Add([this] {
    // A tap that comes too early is ignored, so a hasty one doesn't hide the medal at once.
    if (Run::Get<Clock>().Time() - wonAt_ >= kWatched) medalAction->SetActive(false);
  });
  Listen<RefreshAchievementPanelData>([this] {
    // Only the content is exchanged. stageIds_ stays as it was, so place_ still points to the same
    // stage.
    for (const auto& [id, stages] : GameManager::AchievementsDataManager().GetSortedAchievementInfoList())
      if (id == dialogContext.medalId) dialogContext.stages = stages;
    ShowPage(place_);
  });
  // When no stage is left to work for, the last page opens.
  ShowPage(first < 0 ? int(stageIds_.size()) - 1 : first);
}

std::vector<AchievementStage> AchievementsDialog::TasksOf(int stageId) const {
  const AchievementConfig& config = *GameManager::ConfigModule().newConfigTable.achievementConfig;
  std::vector<AchievementStage> tasks;
  const auto stage = dialogContext.stages.medalstageinfo().find(stageId);
  // A stage that the data doesn't have gives an empty list, which ShowPage copes with.
  if (stage == dialogContext.stages.medalstageinfo().end()) return tasks;
  // Tasks that the configuration doesn't know are left out.
  for (const auto& [id, task] : stage->second.medaltaskinfo())
    if (const AchievementConfData* conf = config.GetAchievementConfData(id))
      tasks.push_back({stageId, task, *conf});
  // Gives the rows a fixed order by the configured id, independent of the message's.
  std::ranges::sort(tasks, {}, [](const AchievementStage& task) { return task.conf.medalTaskId; });
  return tasks;
}

void AchievementsDialog::ShowPage(int place) {
  place_ = place;
  leftArrow->interactable = place > 0;
  rightArrow->interactable = place + 1 < std::ssize(stageIds_);
  const int stageId = stageIds_.at(size_t(place));
  const std::vector<AchievementStage> ofStage = TasksOf(stageId);
  tasks.Show(ofStage,
             [medalId = dialogContext.medalId](AchievementsListItem& row, const AchievementStage& task) {
               row.RefreshData(medalId, task);
             });
  // Title and picture are taken from the first task, so there has to be one.
  if (ofStage.empty()) return;
  titleText->Set(ofStage.front().Title());
  achievementIcon->sprite = ofStage.front().conf.imagePathNew + "_02";
  // at() finds the stage here: TasksOf would have returned nothing without it.
  const int status = dialogContext.stages.medalstageinfo().at(stageId).medalstagestatus();
  achievementIcon->grey = status == ws::Status_NotGet;
  // Comes last, because WinMedal copies the picture that was set above.
  if (status == ws::Status_CanGet) WinMedal(stageId);
}

void AchievementsDialog::WinMedal(int stageId) {
  if (!won_.insert(stageId).second) return;  // the answer is still on its way
  GameManager::AchievementsDataManager().GetMedal(dialogContext.medalId, stageId);
  medalActionIcon->sprite = achievementIcon->sprite;
  medalAction->SetActive(true);
  // From here the time counts during which a tap on the mask is ignored.
  wonAt_ = Run::Get<Clock>().Time();
  Tween::PunchScale(medalActionIcon->object, Vec3(0.4f), 0.5f);
  effect->Burst();
}

}  // namespace game
