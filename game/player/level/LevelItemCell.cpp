#include "game/player/level/LevelItemCell.h"

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(LevelItemCell, View)

namespace {

// Nothing for a kind that there is nothing to say about.
std::optional<Phrase> LabelOf(const BuildingConfData& building) {
  const std::string name = BuildingInfo::GetBuildNameById(building.id);
  switch (building.buildingType) {
    case BuildingType::Tenement:
    case BuildingType::Community:
      return Phrase();
    case BuildingType::Factory:
      return LanguageHelper::Text("bubble_fac_" + name);
    case BuildingType::Till:
      return LanguageHelper::Text("bubble_agr_" + name);
    case BuildingType::Garnish:
      return LanguageHelper::Text("bubble_decorative");
    case BuildingType::Special:
      return LanguageHelper::Text("bubble_sp_" + name);
    case BuildingType::Plant:
      return LanguageHelper::Text("bubble_crop");
    default:
      return std::nullopt;
  }
}

Phrase SourceOf(int itemId) {
  const std::vector<int>& sources = Run::Get<ItemSources>().GetItemSourceIds(itemId);
  return sources.empty() ? Phrase()
                         : LanguageHelper::Format("produceby", ItemInfo::GetNameByUnitId(sources.front()));
}

}  // namespace

void LevelItemCell::SetData(int unitId) {
  icon->sprite = ItemArt::GetItemSprite(unitId);
  showAction.Set([this, unitId] { Explain(unitId); });
}

void LevelItemCell::Explain(int unitId) {
  const BuildingConfData* building = BuildingInfo::GetBuildConfById(unitId);
  const std::optional<Phrase> text = building ? LabelOf(*building) : SourceOf(unitId);
  if (!text) return;
  const bool bringsPeople = building && building->buildingType <= BuildingType::Community;
  nameText->Set(ItemInfo::GetNameByUnitId(unitId));
  label->Set(*text);
  buildInfo->SetActive(bringsPeople);
  if (bringsPeople) {
    const int next = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
    population->Set(std::to_string(BuildingInfo::GetBuildPopulation(unitId, next)));
  }
  itemInfo->SetActive(true);
}

}  // namespace game
