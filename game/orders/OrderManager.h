// The player's orders of the trading post and the harbor, and all that they can do with them. Each order that
// the server changes is published on the event bus as a ws::UserOrderInfo.
#pragma once
#include <vector>

#include "engine/scene/Object.h"
#include "game/orders/Orders.h"
#include "game/shell/BaseModule.h"

namespace game {

struct Waiting;

// --- Published on the event bus ---

// The server has changed these orders.
struct RefreshOrderManagerDataEvent {
  OrderList userOrderInfos;
};
// The ships may have changed.
struct ShowUnlockedTrainCount {};

class OrderManager : public BaseModule {
 public:
  static constexpr int kMostShips = 3;

  OrderManager() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // --- The orders ---

  OrderList GetOrderList(OrderType type) const { return orders_.Of(type); }
  // Planes and ships that are there and wait for goods, but for that one.
  OrderList OpenOrders(int64_t except = 0) const;
  // What those lack and lies finished in workshops and pens is taken in.
  static void TakeInFor(const OrderList& orders);
  // Null when there is none.
  const ws::UserOrderInfo* GetOrderById(int64_t orderId) const { return orders_.Find(orderId); }
  // Its place among the ships of the island that the player is on, or -1.
  int GetOrderIndexById(int64_t orderId) const;
  // The player has all that it takes.
  static bool IsMeetCondition(const ws::UserOrderInfo& order);
  // Each ship may ask once.
  bool CheckOrderIsCanAskHelp(int64_t orderId) const;
  // Changes a plane's order, or that crate of a ship, ahead of the server.
  void UpdateOrderData(int64_t orderId, int slotIndex, OrderType type, OrderCommonState state);

  // 0 until it stands.
  int64_t GetOrderBuildingUid(OrderType type) const {
    return buildings_.contains(type) ? buildings_.at(type) : 0;
  }
  void SetOrderBuildingUid(OrderType type, int64_t uid) { buildings_[type] = uid; }

  // --- The server's word ---

  void PushRefreshOrderManagerData(const ws::PushForOrderInfo& message);
  void OnPushAllOrderInfo(const ws::PushForOrderInfo& message);
  void PushAskFriendHelpOrder(const ws::AskFriendHelpOrderResp& reply, int errCode);

  // --- Planes ---

  // After each order of the board the next one has to wait until then.
  int GetOrderSendCdTime() const { return orderSendCdTime_; }
  bool IsCanSendOrder() const;
  void UpdateOrderSendCdTime();
  // Takes its goods, but for those that were `bought` with gems, and gives its rewards, which fly from
  // there. Of an order that a friend has filled the server's balance brings them.
  void SubmitPlaneOrder(int64_t orderId, const std::vector<ItemConf>& bought = {}, Object* from = nullptr);
  // Asks for another one in its place. Until that comes, nothing can be done with the old one.
  void RefreshPlaneOrder(int64_t orderId);
  static bool IsReplaced(int64_t orderId);

  // --- Ships ---

  // Takes the crate's goods, as far as the player has them, and gives its reward. Without `isSend` the
  // caller tells the server, by OrderSlotOneSend.
  void OrderSlotPlace(int64_t orderId, int slotIndex, bool isSend, Object* from = nullptr);
  // Has the server load all open crates.
  void OrderSlotOneSend(int64_t orderId, const std::vector<ItemConf>& bought);
  // The server gives what a ship brings, and lets it sail, as soon as it hears of the last crate.
  static bool IsBeingLoaded(int64_t ship);
  // One of the rewards of a ship that is finished.
  void OrderSlotCollect(int64_t orderId, int slotIndex);
  // The ship's time is over, or bought. The ship has no cargo until the server names the new one.
  void EndVoyage(int64_t orderId);

  struct ShipPrice {
    int coins = 0, level = 0;
  };
  // What the next ship costs.
  ShipPrice GetUnlockCostAndLevel() const;
  void UnlockNextOrder(int64_t harborUid);

  // --- The badge of the harbor ---

  Waiting CheckOrderForRedPoint() const;
  // A new level has opened the next ship.
  void CheckOrderUnLockRedPointToSave();
  // The player has seen the ship that they may buy.
  void CancelUnlockRedPoint();

 private:
  void OnPushForOrderInfo(const OrderList& changed);
  void RefreshOrderEvent();
  void SetOrderCdTime();
  void RefreshTrainOrder(int64_t orderId, int slotIndex);
  static void SaveUnlockRedPoint(int ship);

  OrderBook orders_;
  std::map<OrderType, int64_t> buildings_;
  int orderSendCdTime_ = 0, orderSendCd_ = 0;
};

}  // namespace game
