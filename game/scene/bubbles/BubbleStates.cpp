/*
 * Turns the player's stock, orders and construction records into a list of tip states, one entry
 * per building that has a say. Collect runs through the warehouses, two feature buildings, the
 * constructions and the orders, and the helpers append to the one vector it hands them. Nothing is
 * kept between calls, so each call works everything out from the managers again. Besides filling
 * the list, the order part sends flash events to the home screen's buttons.
 */
#include "game/scene/bubbles/BubbleStates.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/events/ResourceWheelModule.h"
#include "game/map/BuildDataManager.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {
namespace {

using States = std::vector<BubbleState>;

bool Has(const ws::OrderSlotInfo& slot) {
  return GameManager::PlayerData().GetItemNum(slot.itemid()) >= slot.itemnum();
}

// For the first building of that kind. One that is still being built keeps the bubble that says so.
bool AddTip(States& states, int unitId, int tipState) {
  const auto units = Run::Get<BuildDataManager>().GetUnits(unitId);
  if (units.empty() || units.front()->buildState != BuildState::BuildComplete) return false;
  states.push_back({.uid = units.front()->uid, .tipState = tipState});
  return true;
}

void AddConstructions(States& states) {
  const auto& map = Run::Get<BuildDataManager>();
  for (const auto& [uid, record] : map.builtConstructions) {
    // Only records in BuildFinish get an entry, and it carries that state instead of the default
    // BuildComplete.
    if (record.buildState != BuildState::BuildFinish) continue;
    const bool canFinish = BuildingInfo::IsMaterialEnough(record.unitId);
    if (map.constructions.contains(uid))
      states.push_back({uid, record.buildState, canFinish ? BubbleTip::kReady : BubbleTip::kNone});
    else
      LogError("建筑 {} 未找到", uid);
  }
}

// The flash event goes out with false as well as true, but not at all while the building is absent
// or incomplete.
void AddOrders(States& states, int unitId, OrderType type, bool (*canSend)(const ws::UserOrderInfo&),
               PlayerUIButtonEffect flash) {
  const bool any = std::ranges::any_of(GameManager::OrderManager().GetOrderList(type),
                                       [&](const ws::UserOrderInfo* order) { return canSend(*order); });
  if (AddTip(states, unitId, any ? BubbleTip::kReady : BubbleTip::kNone))
    PlayerUI::SendPlayerButtonEffectEvent(flash, any);
}

// All are grown, or the player has never been there, where the first ones wait.
bool IsMushroomHouseReady() {
  // The loaded flag is tested first, so HasBed is not asked before it is set. Until then the
  // player's level decides, just as it does without a bed.
  const bool isKnown =
      GameManager::CollectModule().isMushroomLoaded && Run::Get<GameLogicController>().HasBed();
  return isKnown ? MushroomValues::HasMushroomReward()
                 : GameManager::PlayerData().Level() >= GuideModule::GetGuideUnlockLevel(GuideTypeMushroom);
}

}  // namespace

std::vector<BubbleState> BubbleStates::Collect() {
  States states;
  AddTip(states, kProductStash, OfStash(StashType::Product));
  AddTip(states, kCropStash, OfStash(StashType::Crop));
  AddTip(states, int(SpecialBuildingUnitId::Mushroom),
         IsMushroomHouseReady() ? BubbleTip::kReady : BubbleTip::kNone);
  AddTip(states, int(SpecialBuildingUnitId::Turntable),
         IsOpen(UnlockModuleType::ResourceWheel) && Wheels().HasFreeSpin() ? BubbleTip::kReady
                                                                           : BubbleTip::kNone);
  AddConstructions(states);
  AddOrders(states, kFreightStation, OrderType::Plane, IsCanSubmit, PlayerUIButtonEffect::TraderFlash);
  // While the harbor is locked, neither an entry nor a flash event comes from here.
  if (GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::Harbor))
    AddOrders(states, kHarbor, OrderType::Train, IsCanLoad, PlayerUIButtonEffect::HarborFlash);
  return states;
}

int BubbleStates::OfStash(StashType type) {
  const StashModule& stashes = GameManager::StashModule();
  const std::vector<ItemConf>& costs = stashes.GetUpgradeCost(type);
  // The test for empty is needed because all_of is true for an empty list, which would announce an
  // upgrade that has no costs listed.
  const bool canUpgrade = !costs.empty() && std::ranges::all_of(costs, [](const ItemConf& cost) {
    return cost.id != kMaterialCoinKey && GameManager::PlayerData().GetItemNum(cost.id) >= cost.num;
  });
  // An upgrade goes before a full warehouse: one that is full while canUpgrade holds gives 2, not
  // 3.
  if (canUpgrade) return BubbleTip::kCanUpgrade;
  return stashes.IsStashCanPlace(1, type) ? BubbleTip::kNone : BubbleTip::kFull;
}

bool BubbleStates::IsCanSubmit(const ws::UserOrderInfo& plane) {
  // A finish time of 0 counts as there. Otherwise it must lie strictly in the past: with 500, the
  // plane is not there at 500 but is at 501.
  const bool isThere = plane.finishtime() == 0 || plane.finishtime() < DateUtil::NewDate();
  return isThere && std::ranges::all_of(plane.slots(), Has);
}

bool BubbleStates::IsCanLoad(const ws::UserOrderInfo& ship) {
  enum { kOpen = 0, kHelpAskedFor = 3 };  // all others are loaded
  // Unlike in IsCanSubmit, the very moment of the finish time counts, and one slot that can be
  // filled is enough.
  return ship.finishtime() <= DateUtil::NewDate() &&
         std::ranges::any_of(ship.slots(), [](const ws::OrderSlotInfo& slot) {
           return (slot.state() == kOpen || slot.state() == kHelpAskedFor) && Has(slot);
         });
}

}  // namespace game
