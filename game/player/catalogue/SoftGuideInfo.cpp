/*
 * Looks up hints in the config table and leads the player to what a hint is about. The lookups
 * pass over the whole table and store nothing. The object's own state is the rates that replace
 * the configured ones, by item, and the stop scope of a hint's delayed removal. GuideJumpTask
 * writes such a rate for a building, and GetSoftGuideAppearRate prefers it to the table until
 * Reset clears it.
 */
#include "game/player/catalogue/SoftGuideInfo.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/core/TaskSource.h"
#include "game/config/ConfigModule.h"
#include "game/map/BuildDataManager.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Plant.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/SoftGuideModule.h"

namespace game {

namespace {

const std::vector<SoftGuideData>& All() {
  return GameManager::ConfigModule().newConfigTable.userBaseConfigData->softGuideConfig;
}
const SoftGuideData* Find(int level, int itemId, SoftGuideType type) {
  for (const SoftGuideData& guide : All()) {
    if (guide.level == level && guide.itemId == itemId && guide.confType == type) return &guide;
  }
  return nullptr;
}
// A level's first hint has the times of all.
int TimeOf(int level, int SoftGuideData::*time) {
  // The member pointer chooses which time is read, so the three getters below share one search.
  const SoftGuideData* first = FindRow(All(), &SoftGuideData::level, level);
  return first ? first->*time : 0;
}

// The first one whose crop, or null, is as asked for.
void JumpToPlot(const std::function<bool(const SowedPlantData*)>& fits) {
  BuildDataManager& map = Run::Get<BuildDataManager>();
  for (const BuiltConstructionData* plot : map.GetUnits(kPlowland)) {
    // Returning ends the search at the first match; without it every later plot that fits would
    // cause a jump too. When none fits, nothing happens.
    if (fits(map.GetSowedPlant(plot->uid))) return GameManager::TaskModule().JumpToBuilding(plot->pos, true);
  }
}

Task<> EndHintSoon(std::stop_token stop) {
  co_await Delay(0.5, stop);
  GameManager::SoftGuideModule().DestroyCurrentSoftGuide();
}

}  // namespace

int SoftGuideInfo::GetSoftGuideAppearRate(int level, int itemId, SoftGuideType type) const {
  // The replaced rate is kept by item alone, so it holds at every level and for every type, even
  // where the table has no hint: after SetMinRate(5), any query for item 5 gives 1.
  if (const auto* changed = FindValue(changeRate_, itemId)) return *changed;
  const SoftGuideData* guide = Find(level, itemId, type);
  return guide ? guide->appearRate : 0;
}
std::string SoftGuideInfo::GetSoftGuideKey(int level, int itemId, SoftGuideType type) {
  const SoftGuideData* guide = Find(level, itemId, type);
  return guide ? guide->key : "";
}
std::vector<SoftGuideData> SoftGuideInfo::GetSoftGuides(int level) {
  std::vector<SoftGuideData> guides;
  std::ranges::copy_if(All(), std::back_inserter(guides),
                       [&](const auto& guide) { return guide.level == level; });
  return guides;
}
std::vector<int> SoftGuideInfo::GetAllSoftGuideLevel() {
  std::vector<int> levels;
  // Levels repeat, since each hint adds its own: three hints at level 4 give 4 three times.
  for (const SoftGuideData& guide : All()) levels.push_back(guide.level);
  return levels;
}
int SoftGuideInfo::GetSoftGuideChangeTime(int level) { return TimeOf(level, &SoftGuideData::changeTime); }
int SoftGuideInfo::GetSoftGuideAppearTime(int level) { return TimeOf(level, &SoftGuideData::appearTime); }
int SoftGuideInfo::GetSoftGuideAddTime(int level) { return TimeOf(level, &SoftGuideData::addTime); }

void SoftGuideInfo::GuideJumpTask(int unitId, SoftGuideType type) {
  TaskModule& tasks = GameManager::TaskModule();
  TaskModule::FollowOnly();
  switch (type) {
    case SoftGuideType::Build:
      SetMinRate(unitId);
      // Nothing waits for this task, so the jump below doesn't have to sit out the half second.
      // Its token comes from wait_, which Reset stops.
      Forget(EndHintSoon(wait_.Token()));
      return tasks.JumpToBuildUI(unitId);
    case SoftGuideType::Plant:
      return JumpToPlot([](const SowedPlantData* plant) { return !plant; });
    case SoftGuideType::Collect:
      return JumpToPlot([unitId](const SowedPlantData* plant) {
        // kPlowland stands for any crop here, while another id must match the planted one. The
        // null check comes first because a plot may be empty, and Plant::On is asked only about a
        // crop that is meant.
        const bool isMeant = plant && (unitId == kPlowland || plant->unitId == unitId);
        Plant* crop = isMeant ? Plant::On(plant->uid) : nullptr;
        return crop && crop->CanHarvest(true);
      });
    case SoftGuideType::Product:
      // The id is tried as a unit first. Only when that jump reports false is it taken for an
      // item, and the unit that ItemJumps names for it is tried.
      if (!tasks.JumpToUnit(unitId, true)) tasks.JumpToUnit(ItemJumps::GetItemInfoUID(unitId), true);
      return;
    default:
      return;
  }
}

}  // namespace game
