/*
 * Keeps a queue of the tutorials that the player's level has unlocked and that are still undone,
 * and starts them one at a time, one for each call of AutoUpdate.
 */
#include "game/tasks/tutorial/LevelGuides.h"

#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/Guide9AutoUpdate.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {
namespace {

// Their order here is the order in which they start.
constexpr int kLevelGuides[] = {12, 3, 7, 14, 15, 17};
constexpr int kGuide9Level = 4;

}  // namespace

std::vector<int> LevelGuides::Due() {
  std::vector<int> due;
  for (const int id : kLevelGuides) {
    if (GameManager::PlayerData().Level() >= GuideModule::GetGuideUnlockLevel(id) &&
        GameManager::GuideModule().IsGuideUnDo(id))
      due.push_back(id);
  }
  return due;
}

void LevelGuides::StartForNewLevel() {
  if (GameManager::PlayerData().Level() == kGuide9Level) Run::Get<Guide9AutoUpdate>().CountAdd();
  Run::Get<LevelGuides>().waiting_.emplace(Due());
}

bool LevelGuides::AutoUpdate() {
  // An emptied queue still counts as one, so it isn't filled again here, only by StartForNewLevel.
  if (!waiting_) waiting_ = Due();
  if (waiting_->empty()) return false;
  const int id = waiting_->front();
  waiting_->erase(waiting_->begin());
  // It may have been done while it waited.
  if (GameManager::GuideModule().IsGuideUnDo(id)) GameManager::GuideModule().PlayGuide(id, true);
  return true;
}

}  // namespace game
