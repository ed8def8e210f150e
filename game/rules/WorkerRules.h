// What a worker's levels and skills are worth, and what they cost: the same for game and server.
#pragma once
#include "game/config/records/ActivityConfig.h"
#include "game/config/records/NpcConfig.h"
#include "game/config/records/PaymentConfig.h"

namespace game {

enum class NpcType { Normal, Peasantry, Factory, Farmers, Worker };
// Only ReduceTime and PowerUp are learnt. The others show what comes with a level: targets, stamina, speed.
enum class SkillType { ComingSoon = -1, Base, ReduceTime, PowerUp, PowerCount, Rate };

// Whatever the configuration lacks is null, 0 or empty.
class WorkerRules {
 public:
  static constexpr int kMaxLevel = 10;
  using Skill = NpcDetailInner::SkillInfo;

  explicit WorkerRules(const NpcConfig& config) : config_(config) {}

  const NpcConfig& GetNpcAllInfo() const { return config_; }
  const NpcDetail* GetDetail(int npcId) const;
  NpcType GetNpcType(int npcId) const;
  int GetStealFailStamina() const { return config_.npcAction.npcStealInfo.stealFailStamina; }
  const NpcFashionsData* GetFashion(int fashionId) const;

  // --- Levels ---
  const LevelConfig* GetNpcLevelConfig(int npcId, int npcLevel) const;
  int GetNpcLevelMax(int npcId) const;
  const UpgradeCost* GetUpgradeCost(int npcId, int npcLevel) const;
  // Percent that their work adds to each second.
  int GetRate(int npcId, int npcLevel) const;

  // --- Targets: a crop, a building that makes something, or a type of buildings to put up ---
  std::vector<int> GetNpcBuffIdsByIdAndLevel(int npcId, int level) const;
  // By the level that brings it; of several, the last.
  std::map<int, int> GetNpcBuffIdsAndLeveByIdAndLevel(int npcId) const;
  // How many levels that bring one they have reached.
  int GetBaseSkillLevel(int npcId, int level) const;
  int GetNpcSkillBaseLevelMax(int npcId) const { return int(GetNpcBuffIdsAndLeveByIdAndLevel(npcId).size()); }

  // --- Skills ---
  const Skill* GetSkillInfo(int npcId, SkillType skill) const;
  const LevelStageSkill* GetSkillStage(int npcId, SkillType skill, int skillLevel) const;
  int GetSkillPercent(int npcId, SkillType skill, int skillLevel) const;
  const SkillUpgrade* GetSkillUpgrade(SkillType skill, int skillLevel) const;
  int GetNpcSkillLevelMax(int npcId, SkillType skill) const;
  // The worker's level that it takes.
  int GetNpcSkillUnlockLevel(int npcId, SkillType skill, int skillLevel) const;
  // The skill that can be learnt from that level of the worker on.
  const Skill* GetNpcSkillUnlockLevel(int npcId, int npcLevel) const;

  // --- Stamina ---
  const LevelStage* GetNpcPowerLevelConfig(int level) const;
  // A worker with less doesn't get up.
  int LeastStamina() const { return std::max(config_.baseConfig.energyConfig.workMinEnergy, 1); }
  static int MaxStamina(const LevelStage& stage, int powerUpPercent);
  // What a refill is priced by, at work too.
  static int SecondsToFull(const LevelStage& stage, int current, int maximum, int secondsToNextPoint) {
    return secondsToNextPoint + stage.recoverTime * (maximum - current - 1);
  }

 private:
  const NpcConfig& config_;
};

// Crystals for what is missing of a level's or a skill's costs. None when one of them isn't for sale.
std::optional<int> CrystalPrice(const std::vector<ExchangeConfData>& exchanges, int playerLevel,
                                const std::vector<ItemConf>& missing);

// Those without dates always are; others strictly between theirs.
bool IsOnSale(const NpcFashionsData& fashion, int64_t now);

// Percent off everything for a player of that level, tutorials aside; 0 while there is no such buff.
int ProduceBuffPercent(const ProduceBuff& buff, int playerLevel, int64_t now);

}  // namespace game
