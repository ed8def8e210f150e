#include "game/tasks/tutorial/LevelGuides.h"

#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/Guide9AutoUpdate.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr int kLevelGuides[] = {12, 3, 7, 14, 15, 17};
constexpr int kGuide9Level = 4;

}  // namespace

void LevelGuides::StartForNewLevel() {
  GuideModule& guide = GameManager::GuideModule();
  if (GameManager::PlayerData().Level() == kGuide9Level) Run::Get<Guide9AutoUpdate>().CountAdd();
  for (const int id : kLevelGuides) {
    if (GameManager::PlayerData().Level() != GuideModule::GetGuideUnlockLevel(id) || !guide.IsGuideUnDo(id))
      continue;
    guide.PlayGuide(id, true);
    if (!IsVisiting()) GameManager::UIModule().CloseAllUIDialogAndFrame();
  }
}

bool LevelGuides::AutoUpdate() {
  GuideModule& guide = GameManager::GuideModule();
  if (!missed_) {
    missed_.emplace();
    for (const int id : kLevelGuides) {
      if (GameManager::PlayerData().Level() >= GuideModule::GetGuideUnlockLevel(id) && guide.IsGuideUnDo(id))
        missed_->push_back(id);
    }
  }
  if (missed_->empty()) return false;
  const int id = missed_->front();
  missed_->erase(missed_->begin());
  if (guide.IsGuideUnDo(id)) guide.PlayGuide(id, true);
  return true;
}

}  // namespace game
