/*
 * Fills a row with an achievement's current stage and passes a claim on to the page around it. The
 * handlers are added once in Awake and read what Init last stored, so a row can be filled again
 * for another medal.
 */
#include "game/events/AchievementItem.h"

#include "engine/animation/Tween.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/achievements/AchievementDetailDialog.h"
#include "game/shell/GameManager.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

VIEW(AchievementItem, View)

void AchievementItem::Awake() {
  Tween::To<&Group::alpha>(flashObj.Get(), 0.2f, 0.6f, {.loops = Tween::kForever, .alternate = true});
  claimButton->isHarmless = true;
  claimButton->onClick.Add([this] { Claim(); });
  detailButton->onClick.Add([this] { UI::Show<AchievementDetailDialog>({medalId_}); });
}

void AchievementItem::Init(int medalId) {
  medalId_ = medalId;
  const std::vector<AchievementStage> stages = GameManager::AchievementsDataManager().StagesOf(medalId);
  // CurrentStage gives 0 even for an empty list, so this must come before the access.
  if (stages.empty()) return;
  const AchievementStage& stage = stages[AchievementsDataManager::CurrentStage(stages)];
  claimButton->SetAbout(stage.id);
  look->SetCurrentState(stage.State());
  icon->sprite = stage.conf.imagePathNew;
  nameText->Set(stage.Title());
  taskText->Set(stage.Description());
  finishText->Set(stage.FinishDate());
  progress->max = float(stage.conf.configNum);
  progress->value = float(stage.task.medaltaskprogress());
  progress->text = stage.Progress();
  reward->ShowFirst(stage.conf.taskReward);
  // The plus goes before the amount that ShowFirst has just written, so the order matters.
  reward->itemAmount->Set("+" + reward->itemAmount->text);
  // With two stages of which the first is claimed, the first star is coloured, the second grey and
  // the third hidden.
  for (size_t place = 0; place < star.size(); ++place) {
    star[place]->object->SetActive(place < stages.size());
    star[place]->grey = place < stages.size() && !stages[place].IsClaimed();
  }
}

// Relies on the state that Init has set, so it belongs after Init.
void AchievementItem::RefreshFlashObj(bool isShow) {
  flashObj->object->SetActive(isShow && look->CurrentStateName() == "Claimable");
}

void AchievementItem::Claim() {
  GameManager::GuideModule().PlayNextGuide();
  starEffect->Burst();
  // The dialog gets the button, which carries the stage's id from Init. The row must therefore sit
  // inside a UserHomeDialog.
  object->GetInParent<UserHomeDialog>()->Claim(*claimButton);
}

}  // namespace game
