/*
 * Shows the player's level, the progress to the next one and a cell for each thing that the next
 * level unlocks. ShowDialog opens the window through UIModule, Awake wires the taps, and ShowStart
 * fills in the figures from the player's data and LevelInfo.
 */
#include "game/player/LevelDialog.h"

#include "game/config/LanguageHelper.h"
#include "game/player/ItemArt.h"
#include "game/player/ItemInfo.h"
#include "game/player/LevelInfo.h"
#include "game/player/LevelModule.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/ui/EventTipMessage.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(UnlockItem, View, "Level/UnlockItem")
VIEW(LevelDialog, UI::Dialog, "Level/LevelDialog")

void UnlockItem::SetData(int unitId) {
  // Kept for the tap, whose handler needs the unit long after this call.
  unitId_ = unitId;
  icon->sprite = ItemArt::GetItemSprite(unitId);
  itemName->Set(ItemInfo::GetNameByUnitId(unitId));
}
void UnlockItem::Awake() {
  // The handler reads unitId_ when the tap comes, so a cell that is given another unit describes
  // the new one.
  cell->onClick
      .Subscribe(
          [this] { EventTipMessage::ShowTipMessage(ItemInfo::GetItemInfoByUnitId(unitId_).description); })
      .Keep();
}

void LevelDialog::ShowDialog() { GameManager::UIModule().ShowDialog<LevelDialog>(); }

void LevelDialog::Awake() {
  close->onClick.Subscribe([this] { Close(); }).Keep();
}

void LevelDialog::ShowStart() {
  UI::Dialog::ShowStart();
  const int now = GameManager::PlayerData().Level();
  title->Set(LanguageHelper::Format("level_leveldetail_title", now));
  level->Set(std::to_string(now));
  exp->value = LevelInfo::GetExpProgress().Amount();
  exp->text = LevelInfo::GetExpProgressStr();
  // At level 7 this names level 8, and the cells below show what 8 unlocks. At the highest level
  // the text says that more is to come.
  nextLevel->Set(now < LevelInfo::GetMaxLevel() ? LanguageHelper::Format("level_leveldetail_content", now + 1)
                                                : LanguageHelper::Text("coming_soon"));
  unlocks.Show(LevelModule::GetUnlocks(now + 1), [](UnlockItem& cell, int id) { cell.SetData(id); });
}

}  // namespace game
