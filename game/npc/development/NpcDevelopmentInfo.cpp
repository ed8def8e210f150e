/*
 * Turns ids of workers, jobs, skills and targets into text keys, phrases and sprite names. Two
 * constant tables hold what is fixed for people and jobs, and both lookups fall back to an entry
 * with empty texts. Skills and targets are worked out from a worker's record: their job picks the
 * key or picture, and their target fills in the name.
 */
#include "game/npc/development/NpcDevelopmentInfo.h"

#include "game/config/language/LanguageHelper.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// One row serves both ways: from the id to name and model, and from the name back to the id for
// the face.
struct Somebody {
  int id;
  std::string_view name, model;
};
// The first two have a model but no name, so they get no face and no name of their own.
constexpr Somebody kPeople[] = {
    {1, "", "Normal01"},
    {10, "", "ThanksgivingFarm_Chicken"},
    {1010110, "grace_cora", "Grace"},
    {1010210, "jake_carrot", "JakeCarrot"},
    {1010310, "oliver_berryfield", "OliverBerryfield"},
    {1020110, "bella_cookie", "Bella"},
    {1020210, "leo_frost", "LeoFrost"},
    {1020310, "max_stitch", "MaxStitch"},
    {1030110, "brock_milk", "Brock"},
    {1030210, "lily_henley", "LilyHenley"},
    {1030310, "ethan_shepherd", "EthanShepherd"},
    {1040110, "bruno_factoryson", "Maxwell"},
    {1040210, "miles_pubrick", "MilesPubrick"},
    {1040310, "evan_fox", "EvanFox"},
    {1040410, "megan_walker", "MeganWalker"},
};

// Somebody unknown comes back with empty texts, which callers pass on as "".
Somebody Find(int id) {
  const auto found = std::ranges::find(kPeople, id, &Somebody::id);
  return found == std::end(kPeople) ? Somebody{} : *found;
}

struct Job {
  NpcType type;
  std::string_view expertKey, efficiencyKey, icon;
  std::string_view skillIcons[2];  // of ReduceTime, by its level
};
// The first row must stay first: it is the fallback for a job that isn't listed, and its texts are
// empty.
constexpr Job kJobs[] = {
    {NpcType::Normal},
    {NpcType::Peasantry, "npc_foster_plant", "crop_growth_efficiency", "wheat", {"drone", "rain_cloud"}},
    {NpcType::Factory,
     "npc_foster_product",
     "factory_production_efficiency",
     "bread",
     {"wind_station", "bicycle_station"}},
    {NpcType::Farmers,
     "npc_foster_cultivate",
     "farm_production_efficiency",
     "cow",
     {"feeding_robot", "walking_robot"}},
    {NpcType::Worker, "npc_foster_building", "construction_efficiency", "hammer", {"bricks", "helmet"}},
};

const Job& Find(NpcType type) {
  const auto job = std::ranges::find(kJobs, type, &Job::type);
  return job == std::end(kJobs) ? kJobs[0] : *job;
}

}  // namespace

std::string NpcDevelopmentInfo::GetNpcNameById(int npcId) { return std::string(Find(npcId).name); }
// Goes from id to name to key: 1010110 gives "grace_cora" and then "npc_grace_cora".
Phrase NpcDevelopmentInfo::GetNpcName(int npcId) {
  return LanguageHelper::Text(GetNpcNameLanguageKeyById(npcId));
}
Phrase NpcDevelopmentInfo::GetProfession(int npcId) {
  return LanguageHelper::Text(fmt::format("Profession_{}", npcId));
}
// The view points to a literal in the table, so it stays good.
std::string_view NpcDevelopmentInfo::GetNpcModel(int avatarId) { return Find(avatarId).model; }

// "bella_cookie" gives "face_1020110". An empty name is turned away, or it would match the first
// row and give the face of id 1.
std::string NpcDevelopmentInfo::GetNpcIcon(std::string_view npcName) {
  const auto found = std::ranges::find(kPeople, npcName, &Somebody::name);
  return npcName.empty() || found == std::end(kPeople) ? "" : fmt::format("face_{}", found->id);
}

// An unknown name must stay "", without the folder in front, so that callers can still tell.
std::string NpcDevelopmentInfo::GetGrayNpcIcon(std::string_view npcName) {
  const std::string icon = GetNpcIcon(npcName);
  return icon.empty() ? icon : "Gray/" + icon;
}

std::string_view NpcDevelopmentInfo::GetNpcExpertLanguageKey(NpcType job) { return Find(job).expertKey; }
std::string_view NpcDevelopmentInfo::GetNpcEfficiencyKey(NpcType job) { return Find(job).efficiencyKey; }
std::string NpcDevelopmentInfo::GetNpcTypeIcon(NpcType job) { return std::string(Find(job).icon); }

// The numbers of both enums are part of the key, skill first and then job, so renumbering either
// would lose the texts. The target's name is put into the phrase.
Phrase NpcDevelopmentInfo::GetSkillName(const NpcInfoAllData& npc, SkillType skill) {
  return LanguageHelper::Format(fmt::format("Skill_{}_{}", int(skill), int(npc.jobId)), GetNpcParam(npc));
}

std::string NpcDevelopmentInfo::GetSkillDescriptionKey(const NpcInfoAllData& npc, SkillType skill) {
  return fmt::format("Skill_Desc_{}_{}", int(skill), int(npc.jobId));
}

// The worker is needed as well as the skill, since two of the pictures depend on their target or
// job.
std::string NpcDevelopmentInfo::GetSkillNpcIcon(int npcId, const ws::SkillInfo& skill) {
  const NpcInfoAllData* npc = GameManager::NpcDevelopmentModule().GetNpcInfoData(npcId);
  if (!npc) return std::string(ItemArt::kUnknown);
  switch (TypeOf(skill)) {
    case SkillType::Base:
      return GetTargetIdSprite(GetTargetId(*npc));
    case SkillType::ReduceTime:
      // The comparison serves as index 0 or 1: for Peasantry, levels 0 and 1 show "drone", 2 and
      // above "rain_cloud". A higher level can't run past the array.
      return std::string(Find(npc->jobId).skillIcons[skill.skilllevel() > 1]);
    case SkillType::PowerUp:
      return "heart";
    case SkillType::PowerCount:
      return "energy";
    case SkillType::Rate:
      return "clock";
    default:
      return std::string(ItemArt::kUnknown);
  }
}

// With no target of their own, the entry with the lowest key in the map is taken; if the map is
// empty too, the result is 0.
int NpcDevelopmentInfo::GetTargetId(const NpcInfoAllData& npc) {
  const std::map<int, int> targets = NpcConf().GetNpcBuffIdsAndLeveByIdAndLevel(npc.id);
  return npc.targetId != 0 || targets.empty() ? npc.targetId : targets.begin()->second;
}

// A building type has no picture itself, so a unit of that type lends its own. The type is the id
// divided by 100.
std::string NpcDevelopmentInfo::GetTargetIdSprite(int targetId) {
  const bool isType = TypeOfItem(targetId) == ItemType::BuildType;
  return ItemArt::GetItemSprite(isType ? BuildingInfo::GetBuildTypeToUnitId(BuildingType(targetId / 100))
                                       : targetId);
}

// The titles count from one more than the type: a type target of 300 is type 3 and reads
// "building_2title4". Target 0 gives an empty phrase.
Phrase NpcDevelopmentInfo::GetTargetName(int targetId) {
  switch (TypeOfItem(targetId)) {
    case ItemType::BuildType:
      return LanguageHelper::Text(fmt::format("building_2title{}", targetId / 100 + 1));
    case ItemType::Build:
      return LanguageHelper::Text(BuildingInfo::GetBuildNameById(targetId));
    default:
      return targetId == 0 ? Phrase() : LanguageHelper::Text(ItemInfo::GetItemNameById(targetId));
  }
}

}  // namespace game
