/*
 * Puts the player's orders in the sequence in which they are shown, and picks those to point at,
 * by whether an order has come, whether its goods are there and whether a friend has filled it.
 * Nothing is kept between calls: the managers are read anew, so an answer can change with the
 * player's goods. OwnOrders makes the list; Suggested and StartGuides take such a list, and an
 * index from Suggested is good for that same list only. The other half weighs goods: who else
 * wants them, and whether their pay is above the usual.
 */
#include "game/orders/OrderBoard.h"

#include <cmath>

#include "game/config/language/LanguageHelper.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {
namespace {

using Test = bool (*)(const ws::UserOrderInfo&);

bool AsksForHelp(const ws::UserOrderInfo& order) { return StateOf(order) == OrderCommonState::RequestedHelp; }

// Gives -1 when none passes. Test is a plain function pointer, so a lambda that is handed in can't
// capture anything.
int IndexOf(const OrderList& orders, Test test) {
  const auto found = std::ranges::find_if(orders, [test](const auto* order) { return test(*order); });
  return found == orders.end() ? -1 : int(found - orders.begin());
}

void AllToFront(OrderList& orders, Test test) {
  std::ranges::stable_partition(orders, [test](const auto* order) { return test(*order); });
}

bool WasHelped(const ws::UserOrderInfo& order) { return IsHelped(StateOf(order)); }

// The player would wait long for what it lacks, though they began at once.
bool IsOutOfReach(const ws::UserOrderInfo& order) {
  constexpr int kLong = 600;  // seconds
  // One that still waits is never short, and one whose help state has moved on is left out,
  // whatever it lacks. After that a single good of more than 600 seconds is enough; exactly 600 is
  // not.
  if (!OrderBoard::IsShort(order) || HelpStateOf(order) != OrderHelpState::NoRequestHelp) return false;
  return std::ranges::any_of(NeededItems({&order}).FindSourceData(), [](const ItemConf& lacking) {
    return ItemInfo::GetItemBuildTimeById(lacking.id) > kLong;
  });
}

std::vector<ItemConf> LackingFor(const ws::UserOrderInfo& order) {
  // An order that still waits counts as lacking nothing, so IsShort and IsForTomorrow are false
  // for it, however little the player has.
  return Waits(order) ? std::vector<ItemConf>() : MissingResources::Of(GoodsFor(order));
}

bool IsForTomorrow(const ws::UserOrderInfo& order) {
  return std::ranges::any_of(LackingFor(order), ItemInfo::TakesANight, &ItemConf::id);
}

// That lesson runs, or is due.
bool Teaches(GuideType lesson) {
  return GameManager::GuideModule().IsInGuide(lesson) || OrderBoard::GetIsPlayGuide(lesson);
}
bool TeachesToAsk() {
  // The lesson ends in a request, so it needs one that is left. Without it OfLesson can still go
  // on with the lesson about discarding.
  return Teaches(GuideTypeFriendAssistance) &&
         GameManager::OrderHelpModule().GetTradingHelpNumber().first > 0;
}

// What the lessons about help and about discarding are shown with, or -1. A helped order pays less, and a
// discarded one nothing, so they come when nothing else gets the player on.
int OfLesson(const OrderList& orders) {
  if (!TeachesToAsk() && !Teaches(GuideTypeDeleteOrderGuide)) return -1;
  // One for tomorrow is worth its wait.
  const Test isHopeless = [](const ws::UserOrderInfo& order) {
    return IsOutOfReach(order) && !IsForTomorrow(order);
  };
  // A single order that can be sent is enough to put off both lessons.
  return IndexOf(orders, OrderBoard::OrderIsSend) < 0 ? IndexOf(orders, isHopeless) : -1;
}

bool IsReadyForFinds(const ws::UserOrderInfo& order) {
  // Only the first good is looked at. The size is tested before it, because slots(0) needs a slot
  // to be there.
  return order.slots_size() > 0 && OrderBoard::OrderIsSend(order) &&
         ItemInfo::GetItemTypeById(order.slots(0).itemid()) == ItemUseingType::Collect;
}

std::set<int> ContestedGoods(const std::vector<ItemConf>& one, const std::vector<ItemConf>& other) {
  std::set<int> contested;
  for (const ItemConf& need : one) {
    const ItemConf* others = FindRow(other, &ItemConf::id, need.id);
    // Enough for each alone may be too little for both: with 5 held, needs of 3 and 4 contest the
    // good, since 5 < 7. With 7 held they don't.
    if (others && GameManager::PlayerData().GetItemNum(need.id) < need.num + others->num)
      contested.insert(need.id);
  }
  return contested;
}

bool HasJustLearnedToCollect() {
  // No flag is kept for this: it holds while the player is on the very level that unlocks
  // collecting, and ends with the next level.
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
  return !Waits(order) && OrderManager::IsMeetCondition(order);
}

bool OrderBoard::IsShort(const ws::UserOrderInfo& order) { return !LackingFor(order).empty(); }

std::set<int> OrderBoard::Contested(const ws::UserOrderInfo& one, const ws::UserOrderInfo& other) {
  if (Waits(one) || Waits(other)) return {};
  return ContestedGoods(GoodsFor(one), GoodsFor(other));
}

std::map<int, int> OrderBoard::RivalsOf(const ws::UserOrderInfo& order) {
  std::map<int, int> rivals;
  // Each wish is weighed against the order by itself, not added to the others, and counts once for
  // a good. Two wishes that contest item 5 make rivals[5] 2.
  for (const std::vector<ItemConf>& wish : NeededItems::Wishes(order.orderid()))
    for (const int item : ContestedGoods(GoodsFor(order), wish)) ++rivals[item];
  return rivals;
}

Phrase OrderBoard::MeritOf(const ws::UserOrderInfo& order) {
  if (IsForTomorrow(order)) return LanguageHelper::Text("order_for_tomorrow");
  const auto& today = order.orderreward();
  const auto& tomorrow = order.rewardslot();
  // The first pair that differs decides, and later ones aren't read: 20 today and 30 tomorrow
  // speak for tomorrow. What only one of the lists has is not compared.
  for (int i = 0; i < std::min(today.size(), tomorrow.size()); ++i)
    if (const int more = tomorrow[i].itemnum() - today[i].itemnum(); more != 0)
      return LanguageHelper::Text(more > 0 ? "order_more_tomorrow" : "order_more_today");
  return order.slots_size() < kKindsOfADearOrder ? Phrase()
                                                 : LanguageHelper::Format("order_dear", kMoreForADearOrder);
}

int OrderBoard::CoinsFor(int item) {
  int most = 0;
  // An order counts with its whole pay, even if this item is just one of several that it lacks.
  for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(OrderType::Plane))
    if (FindRow(LackingFor(*order), &ItemConf::id, item))
      most = std::max(most, CountOf(kCoinKey, order->orderreward()));
  return most;
}

Phrase OrderBoard::MeritOf(ItemConf goods, int coins) {
  int paid = 0, worth = 0;
  for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(OrderType::Plane)) {
    // Helped orders pay less and would pull the usual rate down.
    if (Waits(*order) || WasHelped(*order)) continue;
    paid += CountOf(kCoinKey, order->orderreward());
    for (const ItemConf& need : ToItemConfs(order->slots()))
      worth += ItemInfo::GetSellPrice(need.id) * need.num;
  }
  // What the open orders pay for each coin of sell price, applied to these goods: 300 paid for a
  // worth of 200 makes 60 usual for goods that sell for 40. No worth means no rate, and no
  // division by zero.
  const double usual = worth ? double(paid) / worth * ItemInfo::GetSellPrice(goods.id) * goods.num : 0;
  if (usual == 0) return {};
  // Rounded to steps of ten: against a usual 60, 72 coins give 20, while 62 give 0 and therefore
  // no phrase.
  const int more = int(std::lround(10 * (coins / usual - 1))) * 10;  // percent
  if (more == 0) return {};
  return LanguageHelper::Format(more > 0 ? "order_pay_above" : "order_pay_below", std::abs(more));
}

OrderList OrderBoard::OwnOrders() {
  OrderList orders = GameManager::OrderManager().GetOrderList(OrderType::Plane);
  // The partitions are stable, and the later one has the last word: orders ready for finds come
  // before those of events, and within each group the sequence stays. During a guide neither moves
  // a card.
  if (!GameManager::GuideModule().IsInGuide()) {
    AllToFront(orders, [](const ws::UserOrderInfo& order) { return IsActivityOrder(order.diff()); });
    if (HasJustLearnedToCollect()) AllToFront(orders, IsReadyForFinds);
  }
  // Moves one card to the front and the ones before it back by one: A B C D with first 2 becomes C
  // A B D. At 0 it is there already, and -1 means that no lesson suits.
  if (const int first = OfLesson(orders); first > 0)
    std::rotate(orders.begin(), orders.begin() + first, orders.begin() + first + 1);
  return orders;
}

int OrderBoard::Suggested(const OrderList& own) {
  if (const int index = OfLesson(own); index >= 0) return index;
  const int ready =
      IndexOf(own, [](const ws::UserOrderInfo& order) { return OrderIsSend(order) && !WasHelped(order); });
  return ready >= 0 ? ready : IndexOf(own, WasHelped);
}

void OrderBoard::ReadyFirst(OrderList& orders) {
  // Those that friends have filled pay half.
  std::ranges::stable_sort(orders, std::greater(), [](const ws::UserOrderInfo* order) {
    // Compared from left to right, the greater first: ready, then not filled by friends, then
    // coins. All that aren't ready get the same tuple, so the stable sort leaves them as they
    // were.
    const bool isReady = OrderIsSend(*order);
    return std::tuple(isReady, isReady && !WasHelped(*order),
                      isReady ? CountOf(kCoinKey, order->orderreward()) : 0);
  });
}

int64_t OrderBoard::BestPaid() {
  // What has come and can be made soon follows on what is ready. All bring gifts of about the same worth
  // besides.
  const auto worth = [](const ws::UserOrderInfo* order) {
    // One that has come and lacks goods beats one that still waits, then one within reach beats
    // one that isn't, and only between equals do the coins decide.
    return std::tuple(IsShort(*order), !IsOutOfReach(*order), CountOf(kCoinKey, order->orderreward()));
  };
  OrderList own = OwnOrders();
  ReadyFirst(own);
  if (own.empty()) return 0;
  // Looking at the front is enough, because ReadyFirst has put a ready order there if there is
  // one.
  const auto best = OrderIsSend(*own.front()) ? own.begin() : std::ranges::max_element(own, {}, worth);
  return (*best)->orderid();
}

int OrderBoard::SuggestedToHelper(const OrderList& others) {
  // One that the helper can fill now beats an earlier one that they can't. Orders that don't ask
  // are passed over even if their goods are there, so the result can be -1.
  const int ready = IndexOf(others, [](const ws::UserOrderInfo& order) {
    return AsksForHelp(order) && OrderManager::IsMeetCondition(order);
  });
  return ready >= 0 ? ready : IndexOf(others, AsksForHelp);
}

void OrderBoard::StartGuides(const OrderList& orders) {
  // The second would break off the first; it comes another time.
  if (OfLesson(orders) >= 0)
    GameManager::GuideModule().PlayGuide(
        TeachesToAsk() ? GuideTypeFriendAssistance : GuideTypeDeleteOrderGuide, true);
}

}  // namespace game
