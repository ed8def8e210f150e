// Help among friends for orders: asking and thanking at home, and the orders of the island that is visited.
#pragma once
#include <functional>
#include <string>
#include <utility>

#include "game/orders/OrderManager.h"

namespace game {

// --- Published on the event bus ---

// The server has changed these orders of the visited player.
struct RefreshOrderHelpDataEvent {
  OrderList userOrderInfos;
};
// Windows with orders have to show them anew.
struct OrderHelpPanelChange {};

class OrderHelpModule : public BaseModule {
 public:
  OrderHelpModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  static bool IsAnyAsking(const OrderList& orders);  // as a whole, or for a crate

  // --- The player's own orders. A plane's order has only the slot 0 ---

  void SetOrderHelpNumberConfig(int harborCount, int tradingCount);
  void PushFriendHelpGiftCount(const ws::AskFriendHelpGiftCount& message);
  // How often the player may still ask there, and the same as "left/all".
  std::pair<int, std::string> GetHarborHelpNumber() const;
  std::pair<int, std::string> GetTradingHelpNumber() const;

  // The player may ask for that. Whoever has all of it sends it instead: a helper would get part of the pay.
  static bool IsForHelpers(const std::vector<ItemConf>& goods);
  // Asks for that, and tells the player what it means. Null while they can't ask for it.
  std::function<void()> WayToAsk(const ws::UserOrderInfo& order, int slotId = 0);
  // Which friend has promised to make what it lacks. Empty without one.
  static Phrase PromisedBy(const ws::UserOrderInfo& order);
  // Nothing happens when no request is left.
  void SendAskFriendHelpOrder(int64_t orderId, int slotId, OrderType type);
  void SendHelpFriendSendGift(int64_t orderId, int slotId, OrderType type);
  // The same for the screen alone.
  void DealWithAskOrderHelpDataUpdate(int64_t orderId, int slotId, OrderType type);
  void DealWithThankfulOrderHelpDataUpdate(int64_t orderId, int slotId, OrderType type);

  // --- The visited player's ---

  void RefreshOrderHelpModule() { orders_ = {}; }
  void UpDataUserOrderDic(const Repeated<ws::UserOrderInfo>& orders);
  OrderList GetHelpOrderList(OrderType type) const { return orders_.Of(type); }
  // Null when they have none with that id.
  const ws::UserOrderInfo* GetHelpOrderById(int64_t orderId) const { return orders_.Find(orderId); }
  // They ask for help there.
  bool IsHelpWanted(OrderType type) const;
  // The order there that the player can fill now or, for a friend, promise to fill. Null without any.
  const ws::UserOrderInfo* OrderToHelpWith() const;
  // The goods for the first crate there that waits for help. Empty without any.
  std::vector<ItemConf> CrateToHelpWith() const;
  // Shows that over their trading post and their harbor.
  void RefreshOrderHelpBubble();

  // The reward comes with the server's balance.
  void SendHelpFriendFinishOrder(int64_t orderId, int slotId, int userId);
  // The player gives whoever is visited those goods for an order of theirs.
  void HelpHost(int64_t orderId, int slotId, const std::vector<ItemConf>& goods);
  void PushHelpFriendOrder(const ws::HelpFriendFinishOrderResp& reply, int errCode);
  // Writes to them, once for each order, that the player is going to make what it lacks.
  static void PromiseHost(const ws::UserOrderInfo& order);
  // What keeps the player from promising that; empty when nothing does.
  static Phrase WhyNotPromise(const ws::UserOrderInfo& order);

 private:
  OrderBook orders_;
  int harborHelpNumber_ = 0, harborHelpNumberMax_ = 3;
  int tradingHelpNumber_ = 0, tradingHelpNumberMax_ = 3;
};

}  // namespace game
