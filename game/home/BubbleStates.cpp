/*
 * Turns stocks and orders into the few answers that BubbleModule's tips are built on, reading the
 * player's items anew at each call and keeping nothing.
 */
#include "game/home/BubbleStates.h"

#include <algorithm>

#include "game/player/ItemIds.h"
#include "game/player/NewPlayerData.h"
#include "game/player/StashModule.h"
#include "game/protocol/Game.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

bool Has(const ws::OrderSlotInfo& slot) {
  return GameManager::PlayerData().GetItemNum(slot.itemid()) >= slot.itemnum();
}

}  // namespace

int BubbleStates::OfStash(StashType type) {
  const StashModule& stashes = GameManager::StashModule();
  // An empty cost list is ruled out first, since all_of would accept it and offer an upgrade that
  // has no price.
  const std::vector<ItemConf>& costs = stashes.GetUpgradeCost(type);
  const bool canUpgrade = !costs.empty() && std::ranges::all_of(costs, [](const ItemConf& cost) {
    return cost.id != kMaterialCoinKey && GameManager::PlayerData().GetItemNum(cost.id) >= cost.num;
  });
  // An upgrade outranks a full stash; 3 means that not even one more item fits.
  return canUpgrade ? 2 : stashes.IsStashCanPlace(1, type) ? 0 : 3;
}

bool BubbleStates::IsCanSubmit(const ws::UserOrderInfo& plane) {
  // A finish time of 0 counts as there, with no wait.
  const bool isThere = plane.finishtime() == 0 || plane.finishtime() < DateUtil::NewDate();
  return isThere && std::ranges::all_of(plane.slots(), Has);
}

bool BubbleStates::IsCanLoad(const ws::UserOrderInfo& ship) {
  enum { kOpen = 0, kThanked = 5 };
  return ship.finishtime() <= DateUtil::NewDate() &&
         std::ranges::any_of(ship.slots(), [](const ws::OrderSlotInfo& slot) {
           return (slot.state() == kOpen || slot.state() == kThanked) && Has(slot);
         });
}

}  // namespace game
