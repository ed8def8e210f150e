#include "game/events/achievements/MedalChangeDialog.h"

#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/AchievementConfig.h"
#include "game/events/AchievementsDataManager.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(MedalChangeDialog, UI::Dialog, "Achievements/MedalChangeDialog")

void MedalChangeDialog::ShowStart() {
  const AchievementsDataManager& medals = GameManager::AchievementsDataManager();
  const int id = dialogContext.medal.medalid(), stage = medals.GetMedalStage(dialogContext.medal);
  const MedalInfoConfData* row =
      GameManager::ConfigModule().newConfigTable.achievementConfig->GetMedalInfoConfData(id);
  if (!row) return Close();
  medalIcon->sprite = medals.GetMedalStageIcon(id, stage, true);
  if (stage > 0)
    medalText->Set(LanguageHelper::Format(row->languageKey, row->pointStage.at(size_t(stage) - 1)));
  effect->Burst();
}

}  // namespace game
