/*
 * Handles the things lying on the farm that can be collected. BuildDataManager knows them twice:
 * builtConstructions has the data of each, and constructions those that are shown on the map.
 * HideAll takes finds out of the second only, so that ShowAll can bring them back from the first,
 * or drop those whose cell has been taken meanwhile. The two belong together, around a
 * rearrangement of the island.
 */
#include "game/map/FarmCollectModule.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/game/island.pb.h"
#include "game/rules/Worth.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr float kVanishSeconds = 0.15f;

// Hands out a copy of the ids, so that callers may remove constructions while they go through
// them.
std::vector<Uid> Finds() {
  std::vector<Uid> uids;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    if (BuildDataManager::GetBuildTypeByUnitId(unit.unitId) == BuildingType::Collection) uids.push_back(uid);
  }
  return uids;
}

bool Yields(const ResourceBuilding& find, int itemId) {
  // One reward group with the item is enough, and each is judged at the player's present level.
  return std::ranges::any_of(find.collectRewards, [itemId](const CollectReward& group) {
    return FindRow(WorthAt(GameManager::PlayerData().Level(), group.rewards), &ItemConf::id, itemId) !=
           nullptr;
  });
}

}  // namespace

// The books are closed at once, so that nothing can come between the tap and the end of the show.
void FarmCollectModule::OnGoodsDestroy(Selectable& found) {
  // Taps during the vanishing end here, so a find is sent to the server once.
  if (!found.Enabled()) return;
  found.SetEnabled(false);
  Object* object = found.object;
  // Read while the object still stands at full size.
  animStartPosition = ResourceAnimController::GetScreenPosBy3D(object->Position());
  WebsocketClient::SendEvent("building.resource.collect",
                             ws::BuildingResourceCollect({.buildingid = uint64_t(found.UniqueID())}));
  object->Get<Construction>()->LeaveCells();
  Run::Get<BuildDataManager>().RemoveConstruction(found.UniqueID());

  // Ends whatever still moves the object, so that nothing competes with the two steps of 0.15
  // seconds each, after which it is destroyed.
  Tween::KillAll(object);
  Tween::Chain(object,
               {Tween::Scale(object, 1.1f, kVanishSeconds, {.ease = Ease::OutBack}),
                Tween::Scale(object, 0.7f, kVanishSeconds, {.ease = Ease::InBack})},
               {.onComplete = [object] { object->Destroy(); }});
}

void FarmCollectModule::JumpToCollect(int itemId) {
  const BuildingConfig& buildings = *GameManager::ConfigModule().newConfigTable.buildingConfigData;
  for (const ResourceBuilding& find : buildings.buildingDetailV2.resourceBuildings) {
    const std::vector<Object*> objects =
        GameManager::UserResourceManager().GetConstructionAssets(find.buildingId);
    // A kind of find counts only if one stands on the map and it yields the item. The first such
    // kind in the configuration is shown, not the nearest.
    if (objects.empty() || !Yields(find, itemId)) continue;
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(*objects.front());
    GameManager::BubbleModule().CreateGuideBubble(*objects.front());
    return;
  }
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("no_productive_collection", ItemInfo::GetNameByUnitId(itemId)));
}

void FarmCollectModule::HideAll() {
  for (const Uid uid : Finds()) {
    // Extracting removes the entry from the map of shown ones and hands it over, so ShowAll won't
    // take the find for one still there.
    const auto shown = Run::Get<BuildDataManager>().constructions.extract(uid);
    if (!shown || !shown.mapped()) continue;
    shown.mapped()->LeaveCells();
    shown.mapped()->object->Destroy();
  }
}

void FarmCollectModule::ShowAll() {
  auto& map = Run::Get<BuildDataManager>();
  CellSet& land = GameManager::MapLockModule().buildCells;
  for (const Uid uid : Finds()) {
    if (map.constructions.contains(uid)) continue;
    const IVec3 cell = map.GetBuildPos(uid);
    // The cell is tested before anything is spawned and taken right after. Of two finds on one
    // cell the second is therefore removed, as is one that fails to spawn.
    if (land.IsFree(cell) && Construction::Spawn(uid, GameManager::InitGameModule().spawnTransform))
      land.Set(cell, false);
    else
      map.RemoveConstruction(uid);
  }
}

}  // namespace game
