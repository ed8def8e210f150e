/*
 * Presents a medal at the stage that its progress has reached, with its picture, its text and a
 * burst of sparkles.
 */
#include "game/events/achievements/MedalChangeDialog.h"

#include "game/events/AchievementsDataManager.h"

namespace game {

VIEW(MedalChangeDialog, UI::Dialog)

void MedalChangeDialog::ShowStart() {
  const int id = dialogContext.medal.medalid(),
            stage = AchievementsDataManager::GetMedalStage(dialogContext.medal);
  const MedalInfoConfData* row = NewMedalModel::GetMedalInfoConfData(id);
  if (!row) return Close();
  medalIcon->sprite = NewMedalModel::GetMedalStageIcon(id, stage, true);
  // At stage 0 nothing has been reached that the text could tell of.
  if (stage > 0) medalText->Set(NewMedalModel::TextOf(*row, stage));
  effect->Burst();
}

}  // namespace game
