/*
 * Lists the kinds of buildings that bring people and sends the player to one of them. ShowStart
 * keeps just the kinds that may still be built and gives each a row. A tap on a row or on the
 * window's own button ends in JumpStore, which is static, so a row needs no pointer to its dialog.
 */
#include "game/items/PeopleConditionDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(PeopleSourceItem, View)
VIEW(PeopleConditionDialog, UI::Dialog)

// --- A row ---

void PeopleSourceItem::Awake() {
  jumpButton->onClick.Add([this] { PeopleConditionDialog::JumpStore(type_); });
}

void PeopleSourceItem::SetData(BuildingType type) {
  type_ = type;
  const bool isHome = type == BuildingType::Tenement;
  sourceImage->sprite = ItemArt::GetItemSprite(isHome ? kFarmhouse : kGrocery);
  sourceDescText->Set(LanguageHelper::Text(isHome ? "buildcondition_tenement" : "buildcondition_community"));
}

// --- The dialog ---

void PeopleConditionDialog::JumpStore(BuildingType type) {
  // The bubble module decides first: on false this stops, neither closing the window nor opening
  // the build store.
  if (!GameManager::BubbleModule().GetJumpBuildFromBubble(type, true)) return;
  GameManager::UIModule().CloseDialog("PeopleConditionDialog");
  GameManager::TaskModule().JumpToBuildUI(type);
}

void PeopleConditionDialog::Awake() {
  go->onClick.Add([] {
    // Tenement is the fallback: it is chosen when both kinds may be built and also when neither
    // may. Community is chosen just when it alone is open.
    const bool onlyCommunity = BuildDataManager::GetBuildingTypeCanBuildNoLimit(BuildingType::Community) &&
                               !BuildDataManager::GetBuildingTypeCanBuildNoLimit(BuildingType::Tenement);
    JumpStore(onlyCommunity ? BuildingType::Community : BuildingType::Tenement);
  });
}

void PeopleConditionDialog::ShowStart() {
  title->Set(LanguageHelper::Text("building_nep_title"));
  description->Set(LanguageHelper::Text("building_nep_content1"));
  std::vector<BuildingType> types{BuildingType::Community, BuildingType::Tenement};
  std::erase_if(types,
                [](BuildingType type) { return !BuildDataManager::GetBuildingTypeCanBuildNoLimit(type); });
  look->SetCurrentState(types.empty() ? "None" : "Ways");
  sources.Show(types, [](PeopleSourceItem& row, BuildingType type) { row.SetData(type); });
}

}  // namespace game
