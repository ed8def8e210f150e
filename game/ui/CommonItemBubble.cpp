/*
 * Fills the bubble with an item's title and description, and picks the layout by whether the item
 * is a home.
 */
#include "game/ui/CommonItemBubble.h"

#include "game/config/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/player/ItemInfo.h"

namespace game {

VIEW(CommonItemBubble, View, "GloldenPassUI/Prefabs/CommonItemBubble")

void CommonItemBubble::SetBubbleData(int unitId) {
  ItemInfo::Texts texts = ItemInfo::GetItemInfoByUnitId(unitId, ShowItemInfoType::Source);
  // Rests on the order of BuildingType: every value up to Community counts as a home. The building
  // type is looked up only for items of type Build.
  const bool isHome = TypeOfItem(unitId) == ItemType::Build &&
                      BuildDataManager::GetBuildTypeByUnitId(unitId) <= BuildingType::Community;
  buildInfo->SetActive(isHome);
  desText->object->SetActive(!isHome);
  // For a buff both texts are replaced, so the title is a general one and the buff's own goes into
  // the description.
  if (ItemInfo::IsBuffUnitId(unitId))
    texts = {LanguageHelper::Text("bp_buff_ui_title"), ItemInfo::GetBuffTitleInfo(unitId)};
  nameText->Set(texts.title);
  (isHome ? peopleText : desText)->Set(texts.description);
}

}  // namespace game
