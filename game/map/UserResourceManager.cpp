/*
 * Finds the island's constructions by cell and counts them by kind. Adding and removing an object
 * keeps both maps in step, moving changes only the cells, and ReconnectInitBuildLimitDic sets the
 * counts from the server's state without touching the objects. The build limits start from
 * GetBuildNum and take off the copies in closed areas. Scores, rewards and overlaps are worked out
 * from the objects themselves, by going through all of them.
 */
#include "game/map/UserResourceManager.h"

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/LayoutConfigConfig.h"
#include "game/items/BuildConditionDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapArea.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/GridUtil.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// Leads to the first worker of that job whose level is still too low.
void GoToWorkers(const NpcBuildingCondition& needed) {
  const auto workers = GameManager::NpcDevelopmentModule().GetNpcInfoDatasByJobId(NpcType(needed.npcType));
  // The list can hold enough trained workers and still be too short, or be empty; then no one is
  // found and the dialog gets id 0.
  const auto next =
      std::ranges::find_if(workers, [&](const auto* npc) { return npc->currentLevel < needed.npcLevel; });
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  NpcDevelopmentDialog::ShowDialog(NpcDevelopmentType::Npc, next == workers.end() ? 0 : (*next)->id);
}

}  // namespace

// --- Objects ---

void UserResourceManager::AddToConstructionAssets(IVec3 cell, Object& object, int unitId) {
  if (!assets_.try_emplace(cell, &object).second)
    LogError("there is something at {} already, beside {}", GridUtil::GetPosStr(cell), unitId);
  Count(unitId, 1);
}

void UserResourceManager::RemoveConstructionAsset(IVec3 cell) {
  const auto found = assets_.find(cell);
  if (found == assets_.end()) return;
  // The kind is read from the object, so this has to happen before the entry is erased.
  const auto* unit = found->second ? found->second->Get<Selectable>() : nullptr;
  if (unit) Count(unit->UnitId(), -1);
  assets_.erase(found);
}

Object* UserResourceManager::GetConstructionAsset(IVec3 cell) const { return ValueOr(assets_, cell); }

std::vector<Object*> UserResourceManager::GetConstructionAssets(int unitId) const {
  std::vector<Object*> objects;
  for (const auto& [cell, object] : assets_) {
    const auto* unit = object ? object->Get<Selectable>() : nullptr;
    if (unit && unit->UnitId() == unitId) objects.push_back(object);
  }
  return objects;
}

std::vector<Object*> UserResourceManager::InTheWayOf(const Craftable& held) const {
  const CellRect cells = Placement::GetCells(held.unitId, held.Cell(), held.Dir());
  std::vector<Object*> things;
  for (const auto& [place, object] : assets_) {
    const auto* unit = object ? object->Get<Craftable>() : nullptr;
    // The held unit may still be registered on its old cell and must not block itself.
    if (!unit || unit == &held) continue;
    // The footprint starts from the cell under which the object is registered, not from where the
    // object says it is.
    const CellRect taken = Placement::GetCells(unit->unitId, place, unit->Dir());
    for (const IVec3 cell : cells) {
      if (!taken.Contains(cell)) continue;
      things.push_back(object);
      // One shared cell is enough; going on would list the same object once for every further cell
      // they share.
      break;
    }
  }
  return things;
}

std::vector<Construction*> UserResourceManager::Unconfirmed() const {
  std::vector<Construction*> units;
  for (const auto& [cell, object] : assets_) {
    auto* unit = object ? object->Get<Construction>() : nullptr;
    // A uid of 0 marks a building that waits for the server's id; BatchEdit::Confirm sets it on
    // what it has just built. Locked buildings are left out even with a uid of 0.
    if (unit && unit->uid == 0 && object->Get<Selectable>()->IsBuildingState() != BuildState::BuildLock)
      units.push_back(unit);
  }
  return units;
}

void UserResourceManager::UpdateBatchData(const std::vector<Move>& moves) {
  // All leave before any arrives, since one may go where another was.
  std::vector<std::pair<IVec3, Ref<Object>>> arriving;
  for (const Move& move : moves) {
    // A move from a cell where nothing is registered is dropped. If two units swap cells, both are
    // out of the map before either is put back, so neither overwrites the other.
    if (const auto entry = assets_.extract(move.from)) arriving.emplace_back(move.to, entry.mapped());
  }
  for (const auto& [cell, object] : arriving) assets_[cell] = object;
}

void UserResourceManager::Clear() { assets_.clear(), counts_.clear(); }

// --- Counts ---

void UserResourceManager::Count(int unitId, int change) {
  // Only counts of 1 or more stay in the map. Taking one from a kind that isn't there gives -1 and
  // is erased again, so a count never goes below zero.
  if ((counts_[unitId] += change) < 1) counts_.erase(unitId);
}

int UserResourceManager::GetBuildNum(int unitId) const {
  // The player can open the store while the island still fills.
  if (!Run::Get<Situation>().isInitBuild && Run::Get<Situation>().isMainSceneLoaded)
    return static_cast<int>(Run::Get<BuildDataManager>().GetUnits(unitId).size());
  // In all other cases the kept counts hold, and a kind without an entry counts as 0.
  return ValueOr(counts_, unitId);
}

int UserResourceManager::GetBuildCompleteBuildNum(int unitId, BuildState state) const {
  const std::vector<Object*> units = GetConstructionAssets(unitId);
  return static_cast<int>(std::count_if(units.begin(), units.end(), [&](Object* unit) {
    return unit->Get<Selectable>()->IsBuildingState() == state;
  }));
}

int UserResourceManager::GetUnlockAreaBuildNum(int unitId) const {
  // Decorations are left out here and in ReconnectInitBuildLimitDic alike; the two have to agree,
  // or the subtraction in the limits would go wrong.
  if (BuildDataManager::IsGarnishId(unitId)) return 0;
  int count = 0;
  for (const int areaId : GameManager::AreaModule().ClosedAreas()) {
    const LayoutConfigConfig::DetailList* area = MapArea::Layout(areaId);
    if (!area) continue;
    for (const auto& unit : area->detail.unitList) count += unit.unitId == unitId;
  }
  return count;
}

bool UserResourceManager::IsBuildExceedsNumLimit(int unitId) const {
  const int count = GetBuildNum(unitId);
  if (count == 0 || BuildDataManager::IsGarnishId(unitId)) return false;
  const BuildingConfData* unit = BuildingInfo::GetBuildConfById(unitId);
  // With 5 copies, 2 of them in closed areas, and a limit of 3, this is 5 - 2 >= 3 and the limit
  // is reached. A kind without a configuration has a limit of 0, so its first own copy reaches it.
  return count - GetUnlockAreaBuildNum(unitId) >= (unit ? unit->count : 0);
}

int UserResourceManager::GetNextBuildNumOrMax(int unitId) const {
  const BuildingConfData* unit = BuildingInfo::GetBuildConfById(unitId);
  const int count = GetBuildNum(unitId);
  // A kind that exists but has no limit set, or no configuration, stays at number 1.
  if (count > 0 && (!unit || unit->count == 0)) return 1;
  // The last term adds 1 while another copy is allowed. Three own copies give 4 under a limit of
  // 4, and stay at 3 under a limit of 3.
  return count - GetUnlockAreaBuildNum(unitId) + !IsBuildExceedsNumLimit(unitId);
}

std::optional<NpcBuildingCondition> UserResourceManager::MissingNpcs(int unitId) const {
  // The conditions are those of the next copy, hence the 1 added to the present number. The search
  // ends at the first one that isn't met, so the player hears of one lack at a time.
  for (const NpcBuildingCondition& condition :
       BuildingInfo::GetNpcBuildingCondition(unitId, GetBuildNum(unitId) + 1)) {
    if (GameManager::NpcDevelopmentModule().CountNpcs(condition.npcType, condition.npcLevel) <
        condition.npcNum)
      return condition;
  }
  return {};
}

bool UserResourceManager::BuildNpcRestrict(int unitId, bool showDialog) const {
  const std::optional<NpcBuildingCondition> missing = MissingNpcs(unitId);
  // The callback runs when the player answers, after this function has returned, so it takes its
  // own copy of the condition.
  if (missing && showDialog)
    BuildConditionDialog::ShowDialog({.type = OperationType::NpcCondition,
                                      .need = missing->npcLevel,
                                      .onSure = [needed = *missing] { GoToWorkers(needed); },
                                      .npcs = missing});
  return !missing;
}

int UserResourceManager::ScoreOf(int unitId) {
  const auto& scores =
      GameManager::ConfigModule().newConfigTable.buildingConfigData->buildingDetailV2.decorationExtInfo;
  const auto found = scores.find(unitId);
  return found == scores.end() ? 0 : found->second.scores;
}

int UserResourceManager::GetDecorScore() const {
  int score = 0;
  for (const auto& [cell, object] : assets_) {
    const auto* unit = object ? object->Get<Selectable>() : nullptr;
    // A locked decoration scores nothing.
    if (unit && unit->IsBuildingState() != BuildState::BuildLock &&
        BuildDataManager::IsGarnishId(unit->UnitId()))
      score += ScoreOf(unit->UnitId());
  }
  // What is being moved stands nowhere meanwhile. What is new counts once it stands.
  const auto* edit = GameManager::UIModule().FindFrame<BuildEdit>();
  if (edit && edit->selectObject && !edit->IsFirstBuild()) score += ScoreOf(edit->selectObject->UnitId());
  return score;
}

void UserResourceManager::ReconnectInitBuildLimitDic(const ws::GetUserAssetResp& state) {
  counts_.clear();
  for (const ws::Unit& unit : state.unitlist()) Count(unit.unitid(), 1);
  // The units of locked regions are added from the layouts, because GetOwnBuildNum and the limits
  // subtract them again: 3 own copies and 2 in a locked region count as 5 here and come out as 3
  // there.
  for (const ws::LockRegion& region : state.lockregion()) {
    const LayoutConfigConfig::DetailList* area = MapArea::Layout(region.regionid());
    if (!area) continue;
    for (const auto& unit : area->detail.unitList) {
      if (!BuildDataManager::IsGarnishId(unit.unitId)) Count(unit.unitId, 1);
    }
  }
}

void UserResourceManager::ResourceChangeOnBuild(Uid uid, int unitId, Object& building) {
  // The number picks the reward, and it comes from the objects on the map. The building has to be
  // registered and in the state BuildComplete by now to be counted itself; the third finished copy
  // then gets the reward for number 3.
  const int number = GetBuildCompleteBuildNum(unitId, BuildState::BuildComplete);
  LogInfo("添加第 {} 个奖励", number);
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = BuildingInfo::GetBuildRewardById(unitId, number), .startObject = &building});
  GameManager::BuildDataModule().CollectUnit({uid});
}

}  // namespace game
