/*
 * Shows the new level, pops up what it unlocks and then starts the guides that belong to it.
 * ShowStart sets the texts and launches PopUnlocks, which sets `isShown_` at its end; until then
 * the confirm button does nothing. Confirming closes the dialog before StartGuides runs.
 */
#include "game/player/UpgradeLevelDialog.h"

#include "engine/anim/Tween.h"
#include "engine/core/Run.h"
#include "engine/core/TaskSource.h"
#include "game/config/LanguageHelper.h"
#include "game/map/BuildEdit.h"
#include "game/player/LevelInfo.h"
#include "game/player/LevelModule.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/AutoUpdateModule.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/GuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(UpgradeLevelDialog, UI::Dialog, "Level/UpgradeLevelDialog")

namespace {

// Those that begin with a level of the player.
constexpr int kLevelGuides[] = {12, 3, 7, 14, 15, 17};
constexpr int kGuide9Level = 4;

void StartGuides() {
  GuideModule& guide = GameManager::GuideModule();
  if (GameManager::PlayerData().Level() == kGuide9Level) Run::Get<Guide9AutoUpdate>().CountAdd();
  for (const int id : kLevelGuides) {
    // The level must match exactly, so a guide whose level was passed isn't started here later.
    if (GameManager::PlayerData().Level() != guide.GetGuideUnlockLevel(id) || !guide.IsGuideUnDo(id))
      continue;
    guide.PlayGuide(id, true);
    if (!GameManager::VisitHomeModule().IsVisitingFriend())
      GameManager::UIModule().CloseAllUIDialogAndFrame();
  }
  guide.PlayGuide3DArrow();
}

}  // namespace

void UpgradeLevelDialog::ShowDialog() {
  GameManager::UIModule().CloseDialog("PlaneDialog");
  GameManager::UIModule().ShowDialog<UpgradeLevelDialog>();
}

void UpgradeLevelDialog::Awake() {
  confirm->onClick
      .Subscribe([this] {
        if (!isShown_) return;
        Close();
        StartGuides();
      })
      .Keep();
}

void UpgradeLevelDialog::ShowStart() {
  UI::Dialog::ShowStart();
  // Beyond the highest configured level the title stops there: level 61 with a maximum of 60 reads
  // 59 to 60. The unlocks below are still asked for the real level.
  const int level = GameManager::PlayerData().Level(), shown = std::min(level, LevelInfo::GetMaxLevel());
  title->Set(LanguageHelper::Format("level_levelup_title", shown));
  oldLevel->Set(std::to_string(shown - 1));
  newLevel->Set(std::to_string(shown));
  Forget(PopUnlocks(LevelModule::GetUnlocks(level), Life()));
}

Task<> UpgradeLevelDialog::PopUnlocks(std::vector<int> ids, std::stop_token stop) {
  constexpr float kBefore = 0.5f, kBetween = 0.06f;
  co_await Delay(kBefore, stop);
  // Counted now, because the next line moves the list away.
  int count = static_cast<int>(ids.size());
  unlocks.Show(std::move(ids), [](UnlockItem& cell, int id) { cell.SetData(id); });
  for (int i = 0; i < count; ++i) {
    if (UnlockItem* cell = unlocks[i]) {
      cell->object->SetLocalScale(0);
      // Each cell starts 0.06 seconds after the one before, so the fourth waits 0.18.
      Tween::Scale(cell->object, 1, 0.3f, {.ease = Ease::OutBack, .delay = kBetween * float(i)});
    }
  }
  // With 10 unlocks the button works 0.5 + 0.6 = 1.1 seconds after the start, and with none after
  // the first half second.
  co_await Delay(kBetween * float(count), stop);
  isShown_ = true;
}

}  // namespace game
