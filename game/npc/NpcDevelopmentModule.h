// The workers' levels, skills and targets: who can be hired or trained now, and what their work is worth.
#pragma once
#include "game/npc/development/NpcConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

struct Boosts;

struct NpcInfoAllData {
  int id = 0;  // also the avatar's
  std::string name, iconPath;
  NpcType jobId = NpcType::Normal;
  int unlockLevel = 0;             // the player's, from which they can be hired
  int currentLevel = 0;            // 0: not hired
  int targetId = 0;                // what they work for
  std::vector<int> buffTargetIds;  // what they could work for
  std::vector<ws::SkillInfo> skillInfos;
};

// Both in percent.
struct NpcBuffData {
  float rate = 0;               // added to each second of work
  float buffReduceTimeEff = 0;  // off the time of what is begun
};

// A product that the player knows, and the seconds that it takes without the worker and with them.
struct NpcHelp {
  int itemId = 0, alone = 0, together = 0;
};

enum class NpcInfoType { Info, Skin };

// --- Published on the event bus ---
// That worker has a new level or skill.
struct PushUpdataNpcInfoPanel {
  int npcId;
};
// Windows about workers draw themselves anew.
struct RefreshNpcInfoDialogEvent {};

class NpcDevelopmentModule : public BaseModule {
 public:
  NpcDevelopmentModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // --- Who there is. Somebody unknown is null, 0 or false ---
  const NpcInfoAllData* GetNpcInfoData(int npcId) const;
  std::vector<const NpcInfoAllData*> GetNpcInfoDatasByJobId(NpcType job) const;
  // Who can be hired, who can be trained, the others who are hired from the highest down, those to come.
  std::vector<const NpcInfoAllData*> GetNpcBuffDataList() const;
  int GetNpcLevel(int npcId) const;
  NpcType GetNpcType(int npcId) const;
  bool CheckNpcInit(int npcId) const { return GetNpcLevel(npcId) > 0; }
  bool PowerIsOpen() const;  // anybody is hired
  // How many workers of that job have reached the level.
  int CountNpcs(int job, int level) const;

  // --- The next level; the first is the hiring ---
  bool CheckNpcUnlock(int npcId) const;  // the player's level is high enough
  bool CheckNpcLevelUpByLevel(int npcId) const { return GetNpcLevel(npcId) >= WorkerRules::kMaxLevel; }
  const UpgradeCost* GetNpcNextLevelPiece(int npcId) const;
  bool CheckNpcLevelUpByItem(int npcId) const;
  // The first building that it takes and that isn't finished, or 0.
  int MissingBuilding(int npcId) const;
  int WhoNeeds(int unitId) const;         // a hired worker who lacks that building, or 0
  bool CheckNpcLevelup(int npcId) const;  // all of these
  // The cards that it takes to hire one more; 0 when nobody else would come.
  int CardsForNext() const;
  int GetRedPointNum() const;
  void GetNpcRedPointNum() const;  // lets the hints tell of them

  // --- Skills ---
  int GetSkillLevel(int npcId, SkillType skill) const;
  int GetNpcPowerBuff(int npcId) const { return SkillPercent(npcId, SkillType::PowerUp); }
  int GetProductReduceTime(int npcId) const { return SkillPercent(npcId, SkillType::ReduceTime); }
  int GetNpcSkillBuildId(int npcId) const;
  // To show: what it is worth now, and after the next step.
  static int GetSkillValue(const NpcInfoAllData& npc, const ws::SkillInfo& skill);
  static int GetNpcNextSkillDesc(const NpcInfoAllData& npc, const ws::SkillInfo& skill);

  // --- Work ---
  // Whose levels bring that target, or 0.
  int UnitIdToNpcId(int targetId) const;
  NpcBuffData GetNpcBuff(int targetId) const;
  // What their work does where the player has built, or would once they are hired. No item for building
  // sites.
  NpcHelp HelpOf(int npcId) const;
  // Somebody works for that target, or for the building that makes that product.
  bool CheckBuffObject(int itemId) const;
  bool CheckNpcToggleTarget(int npcId, int targetId) const;
  // Percent off everything, for beginners; 0 while there is no such buff.
  static int IfGetGlobalBuff();
  // Each hired worker under their target, and the buff for beginners as `everything`.
  void AddBoosts(Boosts& boosts) const;

  // --- What the player does. It counts at once; `missing` is what they pay for in crystals ---
  void LevelUp(int npcId, const std::vector<ItemConf>& missing);
  void UpNpcSkillLevel(int npcId, SkillType skill, const std::vector<ItemConf>& missing);
  void ChangeNpcTarget(int npcId, int targetId);
  void JumpNpcInfoPanel(int npcId, NpcInfoType type) const;

  // --- The server's word ---
  void PushNpcLevelUpResp(const ws::Resp& resp);

 private:
  NpcInfoAllData* Edit(int npcId);
  int SkillPercent(int npcId, SkillType skill) const;
  void OnGetNpcInfo(const ws::PushNpcInfo& push);
  void Apply(const ws::NpcInfo& info);

  std::vector<NpcInfoAllData> npcs_;  // as the configuration lists them
  std::map<int, int> targetToNpc_;
  bool hasServersData_ = false;  // the server has spoken
};

}  // namespace game
