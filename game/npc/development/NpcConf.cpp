/*
 * Binds the worker rules to the configuration table, which must be loaded before an NpcConf is
 * made, and turns items into work targets.
 */
#include "game/npc/development/NpcConf.h"

#include "game/config/ConfigModule.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"

namespace game {

NpcConf::NpcConf() : WorkerRules(*GameManager::ConfigModule().newConfigTable.npcConfigData) {}

ws::SkillInfo NpcConf::GetBaseSkillInfo(int npcId, int level) const {
  return MakeSkillInfo(SkillType::Base, GetBaseSkillLevel(npcId, level));
}

// Crops share one maker, the plowland, so the crop itself tells them apart. Anything but a
// building or product gives 0.
int NpcConf::GetUnitIdByItemId(int itemId) {
  if (TypeOfItem(itemId) == ItemType::Build) return BuildingInfo::GetBuildTypeIdByUnitId(itemId);
  if (TypeOfItem(itemId) != ItemType::Product) return 0;
  const int maker = BuildingInfo::GetBuildIdByItemId(itemId);
  return maker == kPlowland ? itemId : maker;
}

ws::SkillInfo MakeSkillInfo(SkillType skill, int level) {
  return ws::SkillInfo({.skillid = int(skill), .skilllevel = level});
}

}  // namespace game
