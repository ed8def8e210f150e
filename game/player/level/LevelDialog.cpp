#include "game/player/level/LevelDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/CommonItemBubble.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/LevelModule.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(UnlockItem, View, "Level/UnlockItem")
VIEW(LevelDialog, UI::Dialog, "Level/LevelDialog")

void UnlockItem::SetData(int unitId) {
  unitId_ = unitId;
  icon->sprite = ItemArt::GetItemSprite(unitId);
  itemName->Set(ItemInfo::GetNameByUnitId(unitId));
}
void UnlockItem::Awake() {
  cell->onClick.Add([this] { CommonBaseBubble::Open<CommonItemBubble>(*cell->object, unitId_); });
}

void LevelDialog::ShowStart() {
  const int now = GameManager::PlayerData().Level();
  title->Set(LanguageHelper::Format("level_leveldetail_title", now));
  level->Set(std::to_string(now));
  exp->value = LevelInfo::GetExpProgress().Amount();
  exp->text = LevelInfo::GetExpProgressStr();
  nextLevel->Set(now < LevelInfo::GetMaxLevel() ? LanguageHelper::Format("level_leveldetail_content", now + 1)
                                                : LanguageHelper::Text("coming_soon"));
  std::vector<int> ids;
  LevelModule::AddGridItems(ids, now + 1);
  if (std::ssize(ids) <= unlocks->columns) {  // the second row isn't needed
    const Vec2 row(0, unlocks->cell.y + unlocks->spacing.y);
    for (Box* box : {Box::Of(object), &unlocks->GetBox()}) box->SetSizeDelta(box->SizeDelta() - row);
  }
  unlocks.Show(std::move(ids), [](UnlockItem& cell, int id) { cell.SetData(id); });
}

}  // namespace game
