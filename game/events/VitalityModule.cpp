/*
 * Keeps the latest life info that was pushed and works out from the configuration which crops the
 * tree's stages speed up, and by how much. The percentage and the list of crops pass through the
 * same filter, CropBuffs, so they agree on which buffs count. Nothing derived is stored: each call
 * reads the configuration again.
 */
#include "game/events/VitalityModule.h"

#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConfig.h"
#include "game/events/BuffModule.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/LifeStages.h"
#include "game/rules/Pace.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// Ids without a row and buffs of another type are dropped, so callers need no null check.
std::vector<const BuffList*> CropBuffs(const LifeStageItem& stage) {
  std::vector<const BuffList*> rows;
  for (const int id : BuffsOf(stage))
    if (const BuffList* row = BuffModule::GetBuffList(id); row && row->buffType == int(BuffType::CropSpeedUp))
      rows.push_back(row);
  return rows;
}

}  // namespace

void VitalityModule::EventPushLifeInfo(const ws::LifeInfo& message) {
  // Stored before the signal is raised, so that listeners already read the new state.
  lifeInfo = message;
  RefreshLifeInfo.Raise();
}

const LifeSystemConfig& VitalityModule::Config() {
  return *GameManager::ConfigModule().newConfigTable.lifeSystemConfig;
}

int VitalityModule::GetCropSpeedUpBuff(const LifeStageItem& stage) {
  int percent = 0;
  // Buffs add up: 10 and 15 make 25 percent. A stage without such buffs gives 0.
  for (const BuffList* buff : CropBuffs(stage)) percent += buff->value;
  return percent;
}

std::vector<int> VitalityModule::GetTargetIds() {
  std::vector<int> crops;
  for (const LifeStageItem& stage : Config().lifeStage)
    for (const BuffList* buff : CropBuffs(stage))
      for (const int crop : buff->targetIds)
        if (std::ranges::count(crops, crop) == 0) crops.push_back(crop);
  return crops;
}

Phrase VitalityModule::GetTargetString() {
  Phrase names;
  for (const int crop : GetTargetIds())
    names += (names.empty() ? "" : ", ") + ItemInfo::GetNameByUnitId(crop);
  // Without any named crop the text speaks of all of them.
  return names.empty() ? LanguageHelper::Text("Rain_Blessing_Desc_All") : names;
}

std::string VitalityModule::TreeOf(const LifeStageItem& stage) {
  // Stages 0 and 1 share the young tree, 2 is green, and from 3 on it is the full one.
  return stage.modelStage <= 1 ? "life_tree_young" : stage.modelStage == 2 ? "life_tree_green" : "life_tree";
}

}  // namespace game
