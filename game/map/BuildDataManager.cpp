/*
 * Keeps the records of the buildings and crops on the player's island by server id, and answers
 * questions about them by searching those maps. The player's state enters through OnGetUserAssets,
 * which rebuilds the records or, in a running game, hands the message to MapReconnect; then the
 * modules are signalled, and after them the loading progress is reported. Spawned components are
 * in a second map under the same ids, so a record can exist without its component. The static
 * checks combine the type from the catalogue with limits and unlocked levels to tell whether more
 * can be built.
 */
#include "game/map/BuildDataManager.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Known.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/account/login/SplashPanel.h"
#include "game/base/inst/InstInstance.h"
#include "game/base/kits/CollectionKit.h"
#include "game/map/MapReconnect.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/net/Underway.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/EventModuleUnlock.h"
#include "game/player/level/LevelInfo.h"
#include "game/production/ProductModule.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/BuildRules.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/world/Construction.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/HalcyraLoadPipeLine.h"
#include "game/shell/MessageGate.h"
#include "game/shell/Reconnection.h"
#include "game/shell/Situation.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/dialogs/UpdateVersionDialog.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr int kPeakLoad = 5;  // objects made in one frame

// An empty list gives 0, the id that GetConstruction accepts without a warning.
Uid AnyOf(const std::vector<Uid>& uids) { return uids.empty() ? 0 : CollectionKit::GetRandomValue(uids); }

}  // namespace

BuildDataManager::BuildDataManager() { SetPeakLoad(kPeakLoad); }

void BuildDataManager::SetPeakLoad(int peakLoad) {
  // Init has to come first: the handler below belongs on the instance that exists after the new
  // start.
  InstInstance::Init(peakLoad, std::make_unique<HalcyraLoadPipeLine>());
  InstInstance::Instance().onAssetLoaded.Add([](const std::string& name, Object* object) {
    Publish(SpawnEvent{name, object});
  });
}

// --- The player's state ---

void BuildDataManager::OnGetUserAssets(const ws::GetUserAssetResp& state) {
  constexpr const char* kStage = "user.asset.get";
  // Leaves before the gate flag is set and before the signal is raised, so after SetUpdateVersion
  // neither records nor modules change.
  if (isUpdateVersion_) return LogInfo("进行版本更新，停止加载游戏");
  // Read once, so that the choice between merging and rebuilding agrees with the OnMerged call
  // further down.
  const bool isRunning = Run::Get<Situation>().reconnectType == ReconnectType::HeartBeat;
  FirebaseAnalyticsUtil::LogLoginEvent(0, kStage);
  // Opens the message gate.
  if (!std::exchange(Run::Get<Situation>().isOnGetUserAssets, true))
    GameManager::GuideModule().SetGuideUnDoneList(state);

  LogInfo("\"Start processing game resources\"");
  const double start = Run::Get<Clock>().Watch();
  if (isRunning)
    Run::Get<MapReconnect>().Reconnect(state);
  else
    GenerateAssetsData(state);

  if (state.has_levelinfo()) {
    // The records were rebuilt or merged above, so a handler may look buildings up. A state
    // without level info still reaches the records, but no handler.
    onGetUserAssetsAction.Raise(state);
    Publish(EventModuleUnlock{GameManager::PlayerData().Level()});
  } else {
    LogError("resp.LevelInfo is null ");
  }
  if (isRunning) Run::Get<Reconnection>().OnMerged();

  LogInfo("\"Game resources processed done\"");
  GameManager& game = Run::Get<GameManager>();
  game.SendEventFinish(kStage);
  Run::Get<Situation>().dataProcessed = true;
  Run::Get<SplashPanel>().SetProgressBar(ProgressType::FinishDataProcess);
  game.ResetConfigStatus();
  LogInfo("_configStatus ResetConfigStatus");
  LogInfo("Login Stage 3 :  ProcessGetUserAssets at {} cost time: {:.3f}", Run::Get<Clock>().RealTime(),
          Run::Get<Clock>().Watch() - start);
}

// Starts from empty maps, so nothing of an earlier state survives. Crops are cleared here but not
// refilled, as the loop makes building records.
void BuildDataManager::GenerateAssetsData(const ws::GetUserAssetResp& state) {
  sowedPlants.clear();
  builtConstructions.clear();
  LogInfo("AddConstruction GenerateAssetsData ");
  for (const ws::Unit& unit : state.unitlist()) {
    // A unit without a kind is skipped. When two units share an id, try_emplace keeps the first
    // record, and the second is logged and dropped.
    if (unit.unitid() == 0)
      LogError("unit.UnitId == 0");
    else if (!builtConstructions.try_emplace(unit.id(), SetBuiltConstructionData(unit)).second)
      LogError("building uid error uid:{}, unitId:{}", unit.id(), unit.unitid());
  }
}

// Drops the components and the objects by cell, but leaves the records; GenerateAssetsData clears
// those itself when the new state arrives.
void BuildDataManager::InitBuildDataManager() {
  Run::Get<Placement>().LoadConf();
  constructions.clear();
  GameManager::UserResourceManager().Clear();
}

void BuildDataManager::HandleVersionUpdates(const ws::PushUpgradeCvc& message) {
  LogInfo("最新版本号: {}", message.cvc());
  UpdateVersionDialog::ShowDialog(message.cvc());
}

// --- Constructions ---

BuiltConstructionData* BuildDataManager::GetBuiltConstructionData(Uid uid) {
  return FindValue(builtConstructions, uid);
}

// A missing entry and an entry whose Ref is empty both give null, but the log tells of the missing
// one alone.
Construction* BuildDataManager::GetConstruction(Uid uid) const {
  const Ref<Construction>* found = FindValue(constructions, uid);
  if (!found && uid != 0) LogWarning("UID {} not found.", uid);  // 0: the player has no such building
  return found ? found->Get() : nullptr;
}

// Makes a record without touching the maps. The mask keeps the two lowest bits of the direction,
// so 5 becomes 1 and -1 becomes 3. BuildComplete is the fallback for the build state.
BuiltConstructionData BuildDataManager::SetBuiltConstructionData(const ws::Unit& unit) {
  return {.uid = unit.id(),
          .unitId = unit.unitid(),
          .pos = GridUtil::GetPos(unit.gridpos()),
          .dir = unit.dir() & 3,  // whatever a server sends, the building can be shown
          .buildState = Known(unit.state(), BuildState::BuildComplete),
          .startTime = unit.buildstarttime(),
          .finishTime = unit.buildfinishtime(),
          .tipState = unit.tipstate(),
          .buffTime = unit.bufftime()};
}

int BuildDataManager::UniqueIdToUnitId(Uid uid) const {
  const BuiltConstructionData* unit = FindValue(builtConstructions, uid);
  return unit ? unit->unitId : -1;
}

IVec3 BuildDataManager::GetBuildPos(Uid uid) const {
  const BuiltConstructionData* unit = FindValue(builtConstructions, uid);
  return unit ? unit->pos : IVec3(0);
}

// The given cell and direction win over those in the message, and the direction is stored without
// a mask. Unlike GenerateAssetsData, this overwrites a record that has the same id.
void BuildDataManager::AddConstruction(IVec3 cell, int dir, const ws::Unit& unit) {
  BuiltConstructionData& record = builtConstructions[unit.id()] = SetBuiltConstructionData(unit);
  record.pos = cell;
  record.dir = dir;
  LogInfo("AddConstruction uid {} unitId {} pos {} rot {}", unit.id(), unit.unitid(),
          GridUtil::GetPosStr(cell), dir);
}

// An unknown id does nothing. A crop under the same id and the object in the scene are left alone,
// so the caller has to see to them.
void BuildDataManager::RemoveConstruction(Uid uid) {
  builtConstructions.erase(uid);
  constructions.erase(uid);
}

// A crop has the id of its plot, so both lookups are made and one call moves the two together. Ids
// found in neither map are ignored.
void BuildDataManager::UpdateMapInfo(Uid uid, IVec3 cell, int dir) {
  if (BuiltConstructionData* unit = GetBuiltConstructionData(uid)) {
    unit->pos = cell;
    unit->dir = dir;
  }
  if (SowedPlantData* plant = GetSowedPlant(uid)) plant->pos = cell;
}

// The pointers lead into builtConstructions. A std::map keeps them valid while other records come
// and go, but not once their own is erased or the map is cleared. They are in ascending order of
// id.
std::vector<const BuiltConstructionData*> BuildDataManager::GetUnits(int unitId) const {
  std::vector<const BuiltConstructionData*> units;
  for (const auto& [uid, unit] : builtConstructions) {
    if (unit.unitId == unitId) units.push_back(&unit);
  }
  return units;
}

// Workshops and pens come first, by id, then what the island module adds. The list as a whole is
// therefore not sorted, and duplicates aren't removed.
std::vector<Uid> BuildDataManager::GetAllFactoryUid() const {
  std::vector<Uid> uids;
  for (const auto& [uid, unit] : builtConstructions) {
    const BuildingType type = GetBuildTypeByUnitId(unit.unitId);
    if (type == BuildingType::Factory || type == BuildingType::Till) uids.push_back(uid);
  }
  std::ranges::copy(GameManager::IslandModule().GetIsLandProductUids(), std::back_inserter(uids));
  return uids;
}

// Counts in the order of ids: with copies 4, 9 and 12, id 9 gives 2. When copy 4 is removed, 9
// becomes the first.
int BuildDataManager::GetCurrentBuildCount(int unitId, Uid uid) const {
  int number = 0;
  for (const BuiltConstructionData* unit : GetUnits(unitId)) {
    ++number;
    if (unit->uid == uid) return number;
  }
  return 0;
}

std::vector<Object*> BuildDataManager::GetBuildsByBuildingType(BuildingType type) const {
  std::vector<Object*> objects;
  for (const auto& [uid, unit] : builtConstructions) {
    // The object is looked up by cell, so it may not be the one the record means. That is why its
    // own kind is checked too. A record whose cell has no selectable object is left out.
    Object* object = GameManager::UserResourceManager().GetConstructionAsset(unit.pos);
    const auto* there = object ? object->Get<Selectable>() : nullptr;
    if (there && GetBuildTypeByUnitId(unit.unitId) == type && GetBuildTypeByUnitId(there->UnitId()) == type)
      objects.push_back(object);
  }
  return objects;
}

std::vector<Uid> BuildDataManager::GetFactoriesUniqueID(int unitId) const {
  std::vector<Uid> uids;
  for (const BuiltConstructionData* unit : GetUnits(unitId)) uids.push_back(unit->uid);
  return uids;
}

Uid BuildDataManager::GetRandomUniqueIdByUnitId(int unitId) const {
  return AnyOf(GetFactoriesUniqueID(unitId));
}

Uid BuildDataManager::GetRandomUniqueId(bool removeGarnishAndPlant) const {
  std::vector<Uid> uids;
  for (const auto& [uid, unit] : builtConstructions) {
    // Relies on the order of BuildingType: whatever comes up to Till counts as a house here. Plots
    // are excluded by their unit id, whatever their type is.
    const bool isHouse = unit.unitId != kPlowland && GetBuildTypeByUnitId(unit.unitId) <= BuildingType::Till;
    if (isHouse || !removeGarnishAndPlant) uids.push_back(uid);
  }
  return AnyOf(uids);
}

SowedPlantData* BuildDataManager::GetSowedPlant(Uid uid) { return FindValue(sowedPlants, uid); }

// --- Kinds ---

BuildingType BuildDataManager::GetBuildTypeByUnitId(int unitId) {
  // Crops are told by their item type first, so they don't depend on an entry in the building
  // catalogue.
  if (TypeOfItem(unitId) == ItemType::Product) return BuildingType::Plant;
  const BuildingConfData* unit = BuildingInfo::GetBuildConfById(unitId);
  return unit ? unit->buildingType : BuildingType::Community;
}

bool BuildDataManager::IsTypeIsRoad(BuildingType type, int unitId) {
  return BuildRules::IsFlat(type, unitId);
}

bool BuildDataManager::IsPlowland(Uid uid) const { return UniqueIdToUnitId(uid) == kPlowland; }

// --- May the player build it? ---

bool BuildDataManager::CheckByUnitId(int unitId) {
  const UserResourceManager& units = GameManager::UserResourceManager();
  // The checks end at the first one that fails, so the later ones aren't made and don't add their
  // own messages.
  if (!units.BuildNpcRestrict(unitId, true)) return false;
  if (units.IsBuildExceedsNumLimit(unitId)) {
    Toast("building_toast_bdlimit");
    return false;
  }
  const BuildingType type = GetBuildTypeByUnitId(unitId);
  const bool takesPeople = type == BuildingType::Factory || type == BuildingType::Till;
  return !takesPeople || !BuildingInfo::IsTillAndFactoryExceedsNumLimit(unitId, true);
}

std::vector<int> BuildDataManager::GetUnLockAllBuildEx(BuildingType type) {
  std::vector<int> units = LevelInfo::GetUnLockAllBuild();
  std::erase_if(units, [&](int unitId) {
    const BuildingConfData* unit = BuildingInfo::GetBuildConfById(unitId);
    // An unlocked unit that the catalogue doesn't know is dropped as well, whatever type was asked
    // for.
    return !unit || unit->buildingType != type;
  });
  return units;
}

bool BuildDataManager::GetBuildingTypeCanBuildNoLimit(BuildingType type) {
  // False from GetJumpBuildFromBubble means that a building of this kind is waiting, hence the
  // negation.
  if (!GameManager::BubbleModule().GetJumpBuildFromBubble(type, false)) return true;
  const UserResourceManager& units = GameManager::UserResourceManager();
  return std::ranges::any_of(GetUnLockAllBuildEx(type), [&](int unitId) {
    // One unit below its limit is enough: with 2 owned and 3 allowed at this level the answer is
    // true.
    return units.GetOwnBuildNum(unitId) < BuildingInfo::GetBuildNumberForLevel(unitId);
  });
}

bool BuildDataManager::JumpBuild(BuildingType type) {
  BubbleModule& bubbles = GameManager::BubbleModule();
  const bool waits = !bubbles.GetJumpBuildFromBubble(type, false);
  const bool canBuild = waits || !BuildingInfo::GetCanBuildAllBuildList(GetUnLockAllBuildEx(type)).empty();
  // The first call, with false, merely asks. This one, with true, leads the player to a waiting
  // building; if it returns true none was waiting, and the build store opens instead.
  if (canBuild && bubbles.GetJumpBuildFromBubble(type, true)) GameManager::TaskModule().JumpToBuildUI(type);
  return canBuild;
}

bool BuildDataManager::IsTypeIsPlant(int itemId) {
  return ItemInfo::GetItemTypeById(itemId) == ItemUseingType::AgriculturalPdt;
}

}  // namespace game
