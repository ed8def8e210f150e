/*
 * Keeps the player's promises to friends as one list in the local data. Lookups go through All,
 * which leaves out what has run out of time; Add and Forget change that list and write it back
 * whole. Each write also renews the tasks that depend on it.
 */
#include "game/orders/OrderPromises.h"

#include "engine/core/Lookup.h"
#include "game/protocol/game/orders.pb.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/tasks/TaskModule.h"

namespace game {
namespace {

constexpr auto kPromises = "OrderPromises";

void KeepPromises(const std::vector<OrderPromise>& promises) {
  // Written first, so that the tasks are worked out from the new list.
  GameManager::LocalDataModule().Write(kPromises, promises);
  GameManager::TaskModule().AsyncCreateTaskByType({TaskType::NewProduct, TaskType::HelpFriend});
}

}  // namespace

std::string OrderPromise::FriendName() const {
  return NicknameOf(GameManager::FriendsDataManager().GetUserInfoEx(friendId).userinfo());
}

std::vector<OrderPromise> OrderPromises::All() {
  auto promises = GameManager::LocalDataModule().Read<std::vector<OrderPromise>>(kPromises);
  // A promise with until 1000 is gone at 1000 sharp. It leaves only the copy; the stored list
  // loses it at the next write.
  std::erase_if(promises, [](const OrderPromise& one) { return one.until <= DateUtil::NewDate(); });
  return promises;
}

std::vector<ws::UserOrderInfo> OrderPromises::AsOrders() {
  std::vector<ws::UserOrderInfo> orders;
  for (const OrderPromise& promise : All()) {
    // Only the id and the goods are set; all other fields keep their defaults.
    ws::UserOrderInfo& order = orders.emplace_back();
    order.set_orderid(promise.order);
    for (const ItemConf& good : promise.goods) {
      ws::OrderSlotInfo& slot = *order.add_slots();
      slot.set_itemid(good.id);
      slot.set_itemnum(good.num);
    }
  }
  return orders;
}

std::vector<ItemConf> OrderPromises::GoodsFor(const std::string& friendId) {
  std::vector<ItemConf> goods;
  for (const OrderPromise& promise : All())
    if (promise.friendId == friendId) goods.insert(goods.end(), promise.goods.begin(), promise.goods.end());
  return MergeItem(goods);
}

Phrase OrderPromises::NameFor(int item) {
  // When several promises hold the item, the first in the list gives the name.
  for (const OrderPromise& promise : All())
    if (FindRow(promise.goods, &ItemConf::id, item)) return promise.FriendName();
  return {};
}

void OrderPromises::Add(OrderPromise promise) {
  std::vector<OrderPromise> promises = All();
  // A second promise for the same order stands beside the first; Forget drops both.
  promises.push_back(std::move(promise));
  KeepPromises(promises);
}

void OrderPromises::Forget(const std::string& friendId, int64_t order) {
  std::vector<OrderPromise> promises = All();
  const auto isIt = [&](const OrderPromise& one) { return one.friendId == friendId && one.order == order; };
  if (std::erase_if(promises, isIt) > 0) KeepPromises(promises);
}

}  // namespace game
