/*
 * Turns the appearing or going of a part into one call to NewGuideModule. isShowTrigger decides
 * which of OnEnable and OnDisable fires, never both. Fire then looks up the two words from the
 * template, and a word that names no tutorial or no trigger is logged and starts nothing.
 */
#include "game/tasks/tutorial/GuideTrigger.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/View.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"

namespace game {

WIDGET(GuideTrigger)

void GuideTrigger::OnEnable() {
  if (isShowTrigger) Fire();
}
void GuideTrigger::OnDisable() {
  // Whoever leaves the game or loses the connection in the middle of a lesson finds it again.
  const bool isPlaying = Run::Get<Situation>().isInitModule && Run::Get<Situation>().areLessonsKnown;
  if (!isShowTrigger && isPlaying) Fire();
}

void GuideTrigger::Fire() const {
  const std::optional<GuideType> type = FindGuideType(guideType);
  if (!type) return LogError("there is no tutorial {}", guideType);
  NewGuideModule& guides = GameManager::NewGuideModule();
  // Matters for Trigger alone: an automatic tutorial isn't passed on by its id, AutoPlayGuide is
  // called without one. The other triggers name their tutorial either way.
  const bool isAuto = GuideModule::GetGuideIsAuto(*type);
  if (triggerType == EnumName(TriggerType::Trigger) && isAuto)
    guides.AutoPlayGuide();
  else if (triggerType == EnumName(TriggerType::Trigger))
    guides.TriggerGuide(*type);
  else if (triggerType == EnumName(TriggerType::TriggerUi))
    guides.TriggerUiGuide(*type);
  else if (triggerType == EnumName(TriggerType::TriggerNextUi))
    guides.TriggerNextUiGuide(*type);
  else if (triggerType == EnumName(TriggerType::Interrupt))
    guides.InterruptGuide(*type);
  else if (triggerType == EnumName(TriggerType::End))
    guides.EndGuide(*type);
  else
    LogError("a tutorial's trigger can't be '{}'", triggerType);
}

}  // namespace game
