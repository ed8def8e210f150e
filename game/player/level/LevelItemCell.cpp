/*
 * Shows the picture of one building or item and, when its bubble opens, fills in the title and the
 * description, which goes to one of two text fields depending on the kind of building.
 */
#include "game/player/level/LevelItemCell.h"

#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"

namespace game {

VIEW(LevelItemCell, View)

void LevelItemCell::SetData(int unitId) {
  icon->sprite = ItemArt::GetItemSprite(unitId);
  showAction.Set([this, unitId] { Explain(unitId); });
}

void LevelItemCell::Explain(int unitId) {
  const ItemInfo::Texts texts = ItemInfo::GetItemInfoByUnitId(unitId);
  // Without a description nothing is touched, so the panel isn't opened by this call.
  if (texts.description.empty()) return;
  const BuildingConfData* building = BuildingInfo::GetBuildConfById(unitId);
  const bool bringsPeople = building && building->buildingType <= BuildingType::Community;
  nameText->Set(texts.title);
  label->object->SetActive(!bringsPeople);
  buildInfo->SetActive(bringsPeople);
  (bringsPeople ? population : label)->Set(texts.description);
  itemInfo->SetActive(true);
}

}  // namespace game
