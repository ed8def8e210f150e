/*
 * Looks up workers, their levels, skills and stamina in the configuration, and reckons prices in
 * crystals. Most look-ups start from GetDetail and pass a missing row on as null, 0 or an empty
 * list, so callers needn't check the worker first. The free functions at the end keep no state:
 * they get their tables, the player's level or the time from the caller.
 */
#include "game/rules/WorkerRules.h"

#include "game/rules/ItemIds.h"

namespace game {

const NpcDetail* WorkerRules::GetDetail(int npcId) const {
  return FindRow(config_.npcInfo.npcDetail, &NpcDetail::id, npcId);
}

NpcType WorkerRules::GetNpcType(int npcId) const {
  const NpcDetail* npc = GetDetail(npcId);
  return npc ? NpcType(npc->npcType) : NpcType::Normal;
}

const NpcFashionsData* WorkerRules::GetFashion(int fashionId) const {
  return FindRow(config_.npcFashion.fashionList, &NpcFashionsData::id, fashionId);
}

// --- Levels ---

const LevelConfig* WorkerRules::GetNpcLevelConfig(int npcId, int npcLevel) const {
  const NpcDetail* npc = GetDetail(npcId);
  return npc ? FindRow(npc->detail.levelConfig, &LevelConfig::level, npcLevel) : nullptr;
}

// Counts the rows, so it is the highest level only while the levels run from 1 without gaps.
int WorkerRules::GetNpcLevelMax(int npcId) const {
  const NpcDetail* npc = GetDetail(npcId);
  return npc ? int(npc->detail.levelConfig.size()) : 0;
}

const UpgradeCost* WorkerRules::GetUpgradeCost(int npcId, int npcLevel) const {
  const auto& jobs = config_.baseConfig.npcUpgradeConfig;
  const auto job = jobs.find(int(GetNpcType(npcId)));
  // GetNpcType calls an unknown worker Normal; without the check for details, he would get the
  // costs of that type.
  if (!GetDetail(npcId) || job == jobs.end() || npcLevel > kMaxLevel) return nullptr;
  return FindRow(job->second.upgradeCost, &UpgradeCost::level, npcLevel);
}

int WorkerRules::GetRate(int npcId, int npcLevel) const {
  const LevelConfig* row = GetNpcLevelConfig(npcId, npcLevel);
  return row ? row->productAccel : 0;
}

// --- Targets ---

std::vector<int> WorkerRules::GetNpcBuffIdsByIdAndLevel(int npcId, int level) const {
  // Targets add up over the levels: each row up to and including `level` gives its own, in the
  // order of the table.
  std::vector<int> targets;
  if (const NpcDetail* npc = GetDetail(npcId))
    for (const LevelConfig& row : npc->detail.levelConfig)
      if (row.level <= level)
        targets.insert(targets.end(), row.unlockProduct.begin(), row.unlockProduct.end());
  return targets;
}

// By level, the last target that its row unlocks. Levels that unlock nothing are left out, which
// GetBaseSkillLevel relies on.
std::map<int, int> WorkerRules::GetNpcBuffIdsAndLeveByIdAndLevel(int npcId) const {
  std::map<int, int> targets;
  if (const NpcDetail* npc = GetDetail(npcId))
    for (const LevelConfig& row : npc->detail.levelConfig)
      if (!row.unlockProduct.empty()) targets[row.level] = row.unlockProduct.back();
  return targets;
}

int WorkerRules::GetBaseSkillLevel(int npcId, int level) const {
  const std::map<int, int> targets = GetNpcBuffIdsAndLeveByIdAndLevel(npcId);
  // Counts the unlocking levels reached so far. If targets come at levels 1, 5 and 10, a worker of
  // level 7 gets 2, and one of level 10 gets 3.
  return int(std::distance(targets.begin(), targets.upper_bound(level)));
}

// --- Skills ---

const WorkerRules::Skill* WorkerRules::GetSkillInfo(int npcId, SkillType skill) const {
  const NpcDetail* npc = GetDetail(npcId);
  return npc ? FindRow(npc->detail.skillInfos, &Skill::skillId, int(skill)) : nullptr;
}

const LevelStageSkill* WorkerRules::GetSkillStage(int npcId, SkillType skill, int skillLevel) const {
  const Skill* info = GetSkillInfo(npcId, skill);
  return info ? FindRow(info->levelStages, &LevelStageSkill::level, skillLevel) : nullptr;
}

int WorkerRules::GetSkillPercent(int npcId, SkillType skill, int skillLevel) const {
  const LevelStageSkill* stage = GetSkillStage(npcId, skill, skillLevel);
  return stage ? stage->value : 0;
}

// The costs depend on the skill and its level alone, not on the worker.
const SkillUpgrade* WorkerRules::GetSkillUpgrade(SkillType skill, int skillLevel) const {
  const auto* costs = FindRow(config_.baseConfig.skillUpgradeCost, &SkillUpgradeCost::skillId, int(skill));
  return costs ? FindRow(costs->upgradeCost, &SkillUpgrade::level, skillLevel) : nullptr;
}

int WorkerRules::GetNpcSkillLevelMax(int npcId, SkillType skill) const {
  int highest = 0;
  if (const Skill* info = GetSkillInfo(npcId, skill))
    for (const LevelStageSkill& stage : info->levelStages) highest = std::max(highest, stage.level);
  return highest;
}

int WorkerRules::GetNpcSkillUnlockLevel(int npcId, SkillType skill, int skillLevel) const {
  const LevelStageSkill* stage = GetSkillStage(npcId, skill, skillLevel);
  return stage ? stage->unlockLevel : 0;
}

// The skill whose first stage opens at exactly this level, not one that was open before. If
// several do, the first in the table is taken.
const WorkerRules::Skill* WorkerRules::GetNpcSkillUnlockLevel(int npcId, int npcLevel) const {
  if (const NpcDetail* npc = GetDetail(npcId)) {
    for (const Skill& skill : npc->detail.skillInfos) {
      const LevelStageSkill* first = FindRow(skill.levelStages, &LevelStageSkill::level, 1);
      if (first && first->unlockLevel == npcLevel) return &skill;
    }
  }
  return nullptr;
}

// --- Stamina ---

const LevelStage* WorkerRules::GetNpcPowerLevelConfig(int level) const {
  return FindRow(config_.baseConfig.energyConfig.levelStages, &LevelStage::level, level);
}

int WorkerRules::MaxStamina(const LevelStage& stage, int powerUpPercent) {
  // The extra is rounded up: a capacity of 50 with 5 percent gives 50 + 349 / 100 = 53.
  return stage.capacity + (stage.capacity * powerUpPercent + 99) / 100;
}

// --- Prices ---

namespace {

std::optional<double> GetPriceByItem(const std::vector<ExchangeConfData>& exchanges, int playerLevel,
                                     ItemConf item) {
  std::vector<const ExchangeConfData*> rows;
  // Only rows that yield the item at this player's level and cost something count. The amount must
  // be above 0 because priceBy divides by it.
  for (const ExchangeConfData& row : exchanges)
    if (const ItemConf goods = row.GoodsAt(playerLevel);
        goods.id == item.id && row.CostItem() && goods.num > 0)
      rows.push_back(&row);
  if (rows.empty()) return {};
  const auto priceBy = [&](const ExchangeConfData* row) {
    // In proportion, with fractions kept: 5 wanted from a row that gives 2 for 3 cost 7.5.
    return double(item.num) * row->CostItem()->num / row->GoodsAt(playerLevel).num;
  };
  const ExchangeConfData* first = rows.front();
  // A price in diamonds is rounded up to whole ones, say 7.5 to 8, and those are priced in turn.
  // The check on the item's own id keeps diamonds from being looked up through themselves without
  // end.
  if (first->CostItem()->id == kDiamondKey && item.id != kDiamondKey)
    return GetPriceByItem(exchanges, playerLevel, {kDiamondKey, int(std::ceil(priceBy(first)))});
  // A first row of level 0 that is paid in crystals holds for players of any level.
  if (first->level == 0 && first->CostItem()->id == kCrystalKey) return priceBy(first);
  // Otherwise a row's level is the last one that it serves, so the rows must stand in rising
  // order. With 10, 20 and 30, a player of level 12 pays by the row of 20, and one of level 31 by
  // the last.
  const auto bracket = std::ranges::find_if(rows, [&](const auto* row) { return row->level >= playerLevel; });
  return priceBy(bracket == rows.end() ? rows.back() : *bracket);
}

}  // namespace

// Fractions are summed first and rounded up once, so 7.5 and 7.5 cost 15, not 16. One item without
// a price leaves the whole without one; an empty list costs 0.
std::optional<int> CrystalPrice(const std::vector<ExchangeConfData>& exchanges, int playerLevel,
                                const std::vector<ItemConf>& missing) {
  double sum = 0;
  for (const ItemConf& item : missing) {
    const std::optional<double> price = GetPriceByItem(exchanges, playerLevel, item);
    if (!price) return {};
    sum += *price;
  }
  return int(std::ceil(sum - 1e-6));  // thirds that make a whole cost no more than it
}

// Two zeros mean no time limit. Otherwise both ends are excluded: at `startTime` itself it isn't
// on sale yet.
bool IsOnSale(const NpcFashionsData& fashion, int64_t now) {
  return (fashion.startTime == 0 && fashion.endTime == 0) ||
         (fashion.startTime < now && now < fashion.endTime);
}

// Unlike in IsOnSale, both ends count here, for levels and times alike, and zeros don't stand for
// an open end.
int ProduceBuffPercent(const ProduceBuff& buff, int playerLevel, int64_t now) {
  const bool isOn = playerLevel >= buff.levelRange.min && playerLevel <= buff.levelRange.max &&
                    now >= buff.baseConfig.startTime && now <= buff.baseConfig.endTime;
  return isOn ? buff.buffValue : 0;
}

}  // namespace game
