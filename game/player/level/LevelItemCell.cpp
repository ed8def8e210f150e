#include "game/player/level/LevelItemCell.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"

namespace game {

VIEW(LevelItemCell, View, "Level/LevelItemCell")

void LevelItemCell::SetData(int unitId) {
  icon->sprite = ItemArt::GetItemSprite(unitId);
  showAction.Set([this, unitId] {
    const ItemInfo::Texts texts = ItemInfo::GetItemInfoByUnitId(unitId, ShowItemInfoType::Usage);
    nameText->Set(texts.title);
    label->Set(texts.description);
    itemInfo->SetActive(true);
  });
}

}  // namespace game
