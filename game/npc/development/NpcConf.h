// The workers' configuration as it is loaded now:  NpcConf().GetUpgradeCost(npcId, 2)
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/rules/WorkerRules.h"

namespace game {

struct NpcConf : WorkerRules {
  NpcConf();

  ws::SkillInfo GetBaseSkillInfo(int npcId, int level) const;
  // The target of who would work at it: a building's type, a crop itself, the maker of any other product.
  static int GetUnitIdByItemId(int itemId);
};

ws::SkillInfo MakeSkillInfo(SkillType skill, int level);
inline SkillType TypeOf(const ws::SkillInfo& skill) { return SkillType(skill.skillid()); }

}  // namespace game
