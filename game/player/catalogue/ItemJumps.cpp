/*
 * Works out what to do first about lacking items and takes the player there. GetItemJump prefers
 * what waits in the temporary store and otherwise goes where FirstStep points; JumpToTar then
 * picks the place by the type of the item. JumpLabel for several items makes the same choice in
 * the same order, so a change to one has to be made in the other, or the button promises something
 * else than it does.
 */
#include "game/player/catalogue/ItemJumps.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/base/kits/CollectionKit.h"
#include "game/map/BuildDataManager.h"
#include "game/map/FarmCollectModule.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/TaskType.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

bool IsRipe(int crop) {
  return std::ranges::any_of(Soil::GetMellowPlantList(),
                             [&](const Plant* plant) { return plant->unitId == crop; });
}

int OnItsWay(int itemId) {
  const std::vector<int>& makers = Run::Get<ItemSources>().GetItemSourceIds(itemId);
  return GameManager::BuildTimeManager().GetProductNumDic(makers, false)[itemId];
}

// Any amount in the temporary store counts, even one smaller than what is lacking.
bool Waits(const ItemConf& item) { return GameManager::StashModule().GetTemporarilyItemNum(item.id) > 0; }

}  // namespace

ItemJumps::Step ItemJumps::FirstStep(const std::vector<ItemConf>& missing) {
  // The order is the ranking: the smallest value wins below, and those up to kBegin count as
  // possible now. A new step has to go in at its proper rank.
  enum Step { kCollect, kBegin, kPrepare, kWait };
  const NeededItems now;
  const auto finished = GameManager::BuildTimeManager().FinishedGoods();
  const auto stepFor = [&](const ItemConf& item) {
    // Asked first, so that finished goods are collected even when enough others are still being
    // made.
    if (IsRipe(item.id) ||
        std::ranges::count(finished, item.id, &BuildTimeQueries::ProductCompleteInfo::itemId))
      return kCollect;
    // What is on its way has to cover the whole lack: with 2 coming and 3 lacking there is still
    // something to begin or prepare.
    if (OnItsWay(item.id) >= item.num) return kWait;
    return now.IfCanProduct(item.id) ? kBegin : kPrepare;
  };
  std::vector<ItemConf> items = missing;
  // Goes by index because the list grows inside the loop, which could invalidate iterators. Added
  // ingredients get their turn as well, so for missing bread the flour is added, and then the
  // wheat if the flour can't be begun either.
  for (size_t i = 0; i < items.size(); ++i) {
    if (stepFor(items[i]) != kPrepare) continue;
    for (const ItemConf& lacking : MissingResources::Of(ItemInfo::GetItemCostList(items[i].id)))
      if (lacking.id != kCoinKey && !FindRow(items, &ItemConf::id, lacking.id)) items.push_back(lacking);
  }
  // The list mustn't be empty, since the result is dereferenced; both callers see to that. Among
  // equals the first one wins, so the items asked for come before their ingredients.
  const ItemConf& first = *std::ranges::min_element(items, {}, stepFor);
  return {first.id, stepFor(first) <= kBegin};
}

int ItemJumps::GetItemInfoUID(int itemId) {
  switch (ItemInfo::GetItemTypeById(itemId)) {
    case ItemUseingType::AgriculturalPdt:
    case ItemUseingType::AnimalPdt:
    case ItemUseingType::FactoryPdt: {
      const std::vector<int>& sources = Run::Get<ItemSources>().GetItemSourceIds(itemId);
      // Of several makers the first is taken, the same one that the item's description names.
      return sources.empty() ? itemId : sources[0];
    }
    case ItemUseingType::BuildingPdt:
    case ItemUseingType::WarehouseUpgradesPdt:
    case ItemUseingType::GraphicLockMaterial:
      return kHarbor;
    default:
      return itemId;
  }
}

void ItemJumps::JumpToTar(int itemId) {
  // Open windows are closed before the type is looked at, so this happens even where only a tip
  // follows.
  Run::Get<TheUI>().CloseAllUI();
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  TaskModule& tasks = GameManager::TaskModule();
  switch (ItemInfo::GetItemTypeById(itemId)) {
    case ItemUseingType::FisheryPdt:
      // Fish meat is the exception among fishery goods: it goes on to the fish farm below.
      if (itemId != kFishMeat) return tasks.JumpFish();
      break;
    case ItemUseingType::Collect:
      return GameManager::FarmCollectModule().JumpToCollect(itemId);
    case ItemUseingType::IsLand:
      return GameManager::IslandModule().JumpByItemGoodId(itemId);
    case ItemUseingType::DecorativeMaterial:
      return EventTipMessage::ShowTipMessage(
          ItemInfo::GetItemInfoByUnitId(itemId, ShowItemInfoType::Usage).description);
    default:
      break;
  }
  // These two items have a fixed destination, which their type wouldn't lead to in GetItemInfoUID.
  const int target = itemId == kFishMeat          ? kFishFarm
                     : itemId == kMaterialCoinKey ? kHarbor
                                                  : GetItemInfoUID(itemId);
  const auto units = Run::Get<BuildDataManager>().GetUnits(target);
  // With none on the map the jump is to building one. Past this line there is at least one unit,
  // which units[0] and the random choice rely on.
  if (units.empty()) return tasks.JumpToBuildUnit(target);
  // The harbor can stand on the map before it is unlocked; then the player is only taken to the
  // building.
  const bool isClosed =
      target == kHarbor && !GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::Harbor);
  if (isClosed) return tasks.JumpToBuilding(units[0]->pos, false);

  // Borrows the way in which tasks lead the player, with a task made up for one piece of the item.
  // If there are several suitable buildings, chance picks one.
  tasks.PerformTask(ws::TaskConditionInfo(
      {.condtype = int(target == kHarbor ? TaskType::FillHarborSlot : TaskType::ForPlaneNeed),
       .condneedid = itemId,
       .condneednum = 1,
       .unitid = target,
       .uniqueunitid = CollectionKit::GetRandomValue(units)->uid}));
}

void ItemJumps::JumpToTar(ItemConf lacking) {
  // Without a real lack, or with nothing in the store, this is the ordinary jump, which closes all
  // windows. The way below leaves them open except for one popup.
  if (!Waits(lacking) || lacking.num <= 0) return JumpToTar(lacking.id);
  GameManager::UIModule().CloseDialog("OrderMaterialPopup");  // it would still ask for gems
  StashDialog::ShowDialog(StashType::TemporarilyStash, lacking);
}

void ItemJumps::GetItemJump(const std::vector<ItemConf>& items) {
  // FirstStep can't deal with an empty list.
  if (items.empty()) return;
  const auto waiting = std::ranges::find_if(items, Waits);
  // The argument chooses the overload: an id goes straight to the place, while the whole entry
  // goes by the temporary store and keeps the number lacking.
  waiting == items.end() ? JumpToTar(FirstStep(items).itemId) : JumpToTar(*waiting);
}

std::string_view ItemJumps::JumpLabel(int itemId) {
  // Asked before the type, just as JumpToTar gives this item a destination of its own.
  if (itemId == kMaterialCoinKey) return "material_popup_jump_obtain";
  switch (ItemInfo::GetItemTypeById(itemId)) {
    case ItemUseingType::AgriculturalPdt:
      // The same item gets another label as soon as one of its plants is ripe.
      return IsRipe(itemId) ? "material_popup_jump_harvest" : "material_popup_jump_planting";
    case ItemUseingType::AnimalPdt:
    case ItemUseingType::FactoryPdt:
      return "material_popup_jump_productive";
    case ItemUseingType::BuildingPdt:
    case ItemUseingType::WarehouseUpgradesPdt:
    case ItemUseingType::GraphicLockMaterial:
      return "material_popup_jump_obtain";
    case ItemUseingType::IsLand:
    case ItemUseingType::Collect: {
      // On the island itself the item can be had at once; from elsewhere the label speaks of going
      // there.
      const bool isThere = Run::Get<GamePlayScenes>().GetCurrentModuleType() == ModuleType::Island;
      return isThere ? "material_popup_jump_obtain" : "material_popup_jump_isLandGet";
    }
    default:
      return "";
  }
}

std::string_view ItemJumps::JumpLabel(const std::vector<ItemConf>& items) {
  // The store comes first as in GetItemJump, and the check for an empty list keeps FirstStep from
  // being called without items.
  if (std::ranges::any_of(items, Waits)) return "TemporarilyStashMoveOut";
  return items.empty() ? "" : JumpLabel(FirstStep(items).itemId);
}

}  // namespace game
