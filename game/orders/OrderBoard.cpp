#include "game/orders/OrderBoard.h"

#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {
namespace {

using Test = bool (*)(const ws::UserOrderInfo&);

int IndexOf(const OrderList& orders, Test test) {
  const auto found = std::ranges::find_if(orders, [test](const auto* order) { return test(*order); });
  return found == orders.end() ? -1 : int(found - orders.begin());
}

void FirstToFront(OrderList& orders, Test test) {
  if (const int index = IndexOf(orders, test); index > 0)
    std::rotate(orders.begin(), orders.begin() + index, orders.begin() + index + 1);
}

void AllToFront(OrderList& orders, Test test) {
  std::ranges::stable_partition(orders, [test](const auto* order) { return test(*order); });
}

bool WasHelped(const ws::UserOrderInfo& order) { return IsHelped(StateOf(order)); }

// What the lesson about help can be shown with.
bool CanAskFor(const ws::UserOrderInfo& order) {
  return OrderBoard::IsShort(order) && HelpStateOf(order) == OrderHelpState::NoRequestHelp &&
         GameManager::OrderHelpModule().GetTradingHelpNumber().first > 0;
}

bool TeachesToAsk() {
  return GameManager::GuideModule().IsInGuide(GuideTypeFriendAssistance) ||
         OrderBoard::GetIsPlayGuide(GuideTypeFriendAssistance);
}

bool IsReadyForFinds(const ws::UserOrderInfo& order) {
  return order.slots_size() > 0 && OrderBoard::OrderIsSend(order) &&
         ItemInfo::GetItemTypeById(order.slots(0).itemid()) == ItemUseingType::Collect;
}

bool HasJustLearnedToCollect() {
  const UnlockControlModule& features = GameManager::UnlockControlModule();
  return features.IfModuleUnlocked(UnlockModuleType::Collect) &&
         features.UnlockLevel(UnlockModuleType::Collect) == GameManager::PlayerData().Level();
}

}  // namespace

bool OrderBoard::GetIsPlayGuide(int guideId) {
  const GuideModule& guide = GameManager::GuideModule();
  return guide.IsGuideUnDo(guideId) &&
         GameManager::PlayerData().Level() >= guide.GetGuideUnlockLevel(guideId);
}

bool OrderBoard::OrderIsSend(const ws::UserOrderInfo& order) {
  return !Waits(order) && OrderManager::IsMeetCondition(order.slots());
}

bool OrderBoard::IsShort(const ws::UserOrderInfo& order) {
  return !Waits(order) && !OrderManager::IsMeetCondition(order.slots());
}

OrderList OrderBoard::OwnOrders() {
  OrderList orders = GameManager::OrderManager().GetOrderList(OrderType::Plane);
  if (!GameManager::GuideModule().IsInGuide()) {
    AllToFront(orders, [](const ws::UserOrderInfo& order) { return IsActivityOrder(order.diff()); });
    if (HasJustLearnedToCollect()) AllToFront(orders, IsReadyForFinds);
  }
  if (TeachesToAsk()) FirstToFront(orders, CanAskFor);
  return orders;
}

int OrderBoard::Suggested(const OrderList& own) {
  if (const int index = IndexOf(own, CanAskFor); index >= 0 && TeachesToAsk()) return index;
  const int ready =
      IndexOf(own, [](const ws::UserOrderInfo& order) { return OrderIsSend(order) && !WasHelped(order); });
  return ready >= 0 ? ready : IndexOf(own, WasHelped);
}

int OrderBoard::SuggestedToHelper(const OrderList& others) {
  return IndexOf(others, [](const ws::UserOrderInfo& order) {
    return StateOf(order) == OrderCommonState::RequestedHelp;
  });
}

void OrderBoard::StartGuides(const OrderList& orders) {
  const bool canFillAny = std::ranges::any_of(
      orders, [](const auto* order) { return OrderManager::IsMeetCondition(order->slots()); });
  // The second would break off the first; it comes another time.
  if (IndexOf(orders, CanAskFor) >= 0 && GetIsPlayGuide(GuideTypeFriendAssistance))
    GameManager::GuideModule().PlayGuide(GuideTypeFriendAssistance, true);
  else if (!canFillAny && GetIsPlayGuide(GuideTypeDeleteOrderGuide))
    GameManager::GuideModule().PlayGuide(GuideTypeDeleteOrderGuide, true);
}

}  // namespace game
