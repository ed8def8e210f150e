// What workers, their jobs, skills and targets are called, and their pictures as Image::sprite takes them.
#pragma once
#include "engine/core/Phrase.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/WorkerRules.h"

namespace game {

struct NpcInfoAllData;

struct NpcDevelopmentInfo {
  // --- People. "" for somebody unknown ---
  static std::string GetNpcNameById(int npcId);
  static std::string GetNpcNameLanguageKey(std::string_view name) { return "npc_" + std::string(name); }
  static std::string GetNpcNameLanguageKeyById(int npcId) {
    return GetNpcNameLanguageKey(GetNpcNameById(npcId));
  }
  static Phrase GetNpcName(int npcId);
  static Phrase GetProfession(int npcId);
  static std::string GetNpcIcon(std::string_view npcName);
  static std::string GetGrayNpcIcon(std::string_view npcName);
  static std::string GetCardNpcIcon(std::string_view npcName) { return GetNpcIcon(npcName); }
  // The figure, by the avatar's id: of the two who are there from the start too.
  static std::string_view GetNpcModel(int avatarId);

  // --- Jobs. "" for who has none ---
  static std::string_view GetNpcExpertLanguageKey(NpcType job);
  static std::string_view GetNpcEfficiencyKey(NpcType job);
  static std::string GetNpcTypeIcon(NpcType job);

  // --- Skills ---
  static Phrase GetSkillName(const NpcInfoAllData& npc, SkillType skill);
  static std::string GetSkillDescriptionKey(const NpcInfoAllData& npc, SkillType skill);
  // One that isn't learnt yet has the picture of its first level.
  static std::string GetSkillNpcIcon(int npcId, const ws::SkillInfo& skill);

  // --- Targets ---
  // The present one; of somebody who isn't hired, their first.
  static int GetTargetId(const NpcInfoAllData& npc);
  static std::string GetTargetIdSprite(int targetId);
  static Phrase GetTargetName(int targetId);
  static Phrase GetNpcParam(const NpcInfoAllData& npc) { return GetTargetName(GetTargetId(npc)); }
};

}  // namespace game
