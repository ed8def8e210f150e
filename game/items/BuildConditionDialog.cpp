/*
 * Shows one condition that isn't met yet as a title, a sentence, a picture and a button, all
 * chosen by the condition's type. ShowDialog passes the context on, and ShowStart fills the parts
 * from it, with the table for title and button and the two helpers for picture and words. The
 * button itself only runs the caller's function, so closing the window is up to that function.
 */
#include "game/items/BuildConditionDialog.h"

#include "engine/core/Log.h"
#include "game/config/language/LanguageHelper.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(BuildConditionDialog, UI::Dialog)

namespace {

struct Texts {
  OperationType of;
  std::string_view title, button;
};
// Each OperationType needs a row here, because ShowStart relies on finding one.
constexpr Texts kTexts[] = {
    {OperationType::PopulationNumber, "building_nep_title", "building_nep_button"},
    {OperationType::PopulationCeiling, "building_pl_title", "building_pl_button"},
    {OperationType::NpcCondition, "building_npc_title", "go"},
    {OperationType::BuildCondition, "building_build_title", "go"},
};

std::string PictureOf(const BuildConditionDialogContext& condition) {
  switch (condition.type) {
    case OperationType::PopulationNumber:
      return ItemArt::GetItemSprite(kPopulationKey);
    case OperationType::PopulationCeiling:
      return ItemArt::GetItemSprite(kPopulationCeilingKey);
    case OperationType::NpcCondition:
      // Without npcs there is no worker type to look up, so the picture stays empty, just as the
      // description does.
      return condition.npcs ? NpcDevelopmentInfo::GetNpcTypeIcon(NpcType(condition.npcs->npcType)) : "";
    case OperationType::BuildCondition:
      return ItemArt::GetItemSprite(condition.need);
  }
  return "";
}

// "Farmer: 2 of level 3 or higher (1/2)"
Phrase Describe(const NpcBuildingCondition& npcs) {
  const Phrase job = LanguageHelper::Text(NpcDevelopmentInfo::GetNpcExpertLanguageKey(NpcType(npcs.npcType)));
  // Counted when the dialog opens, and shown as it comes: the number isn't capped at npcNum and
  // doesn't follow later changes.
  const int ready = GameManager::NpcDevelopmentModule().CountNpcs(npcs.npcType, npcs.npcLevel);
  return LanguageHelper::Format("building_npc_content1", npcs.npcNum, npcs.npcLevel, job) +
         fmt::format(" ({}/{})", ready, npcs.npcNum);
}

Phrase Describe(const BuildConditionDialogContext& condition) {
  switch (condition.type) {
    case OperationType::PopulationNumber:
      return LanguageHelper::Text("building_nep_content1");
    case OperationType::PopulationCeiling:
      return LanguageHelper::Text("building_pl_content1");
    case OperationType::NpcCondition:
      return condition.npcs ? Describe(*condition.npcs) : "";
    case OperationType::BuildCondition:
      return LanguageHelper::Format("building_build_content1",
                                    LanguageHelper::Text(BuildingInfo::GetBuildNameById(condition.need)));
  }
  return "";
}

}  // namespace

void BuildConditionDialog::ShowDialog(BuildConditionDialogContext context) {
  LogInfo("唤起弹窗");
  UI::Show<BuildConditionDialog>(std::move(context));
}

void BuildConditionDialog::Awake() {
  confirm->onClick.Add([this] {
    // The function is copied first because it may close this window, and its own captures must
    // last until it returns. Without a function the tap does nothing.
    if (const auto onSure = dialogContext.onSure) onSure();
  });
}

void BuildConditionDialog::ShowStart() {
  const OperationType type = dialogContext.type;
  const Texts& texts = *std::ranges::find(kTexts, type, &Texts::of);
  title->Set(LanguageHelper::Text(texts.title));
  confirm->text = LanguageHelper::Text(texts.button);
  description->Set(Describe(dialogContext));
  icon->sprite = PictureOf(dialogContext);
  // Only for these two types is need a number of people. For a building it is an id, which must
  // not appear as an amount, so the line is emptied for the other types.
  const bool isAboutPeople =
      type == OperationType::PopulationNumber || type == OperationType::PopulationCeiling;
  population->Set(isAboutPeople ? LanguageHelper::Text("need") + " " +
                                      LanguageHelper::Format("number", dialogContext.need)
                                : Phrase());
}

}  // namespace game
