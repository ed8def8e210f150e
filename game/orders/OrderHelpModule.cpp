/*
 * Lets players fill each other's orders. For the player's own it counts the requests that are left
 * and marks an order as asked or thanked before the message goes out. For the visited player's it
 * merges what arrives into orders_, from which bubbles and suggestions follow, and the helper
 * delivers the goods or promises them. A promise exists twice: as a chat message, whose id tells
 * who gave it for which order, and as an entry in OrderPromises, which goes when the order no
 * longer awaits it or the help has succeeded. Views hear of changes through OrderHelpPanelChange.
 */
#include "game/orders/OrderHelpModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/items/ItemCells.h"
#include "game/map/UserResourceManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/orders/OrderPromises.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/game/orders.pb.h"
#include "game/rules/ChatConst.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Pace.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/visit/FriendUI.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

std::pair<int, std::string> LeftOf(int left, int all) { return {left, fmt::format("{}/{}", left, all)}; }

// What a player gets who has just helped with the order.
std::vector<ItemConf> HelperReward(const ws::UserOrderInfo& order) {
  if (order.ordertype() == int(OrderType::Plane)) return ToItemConfs(order.orderreward());
  // A ship pays by the crate: the first slot in state ReapHelp gets the reward with the same
  // index. The shorter list sets the bound, and without such a slot the reward is empty.
  for (int i = 0; i < std::min(order.slots_size(), order.placerewardslot_size()); ++i)
    if (StateOf(order.slots(i)) == OrderCommonState::ReapHelp) return {ToItemConf(order.placerewardslot(i))};
  return {};
}

// The player has the buildings for it, and for all that goes into it, and knows how.
bool CanMake(int itemId) {
  const std::vector<int>& makers = Run::Get<ItemSources>().GetItemSourceIds(itemId);
  const auto isBuilt = [](int unitId) {
    return GameManager::UserResourceManager().GetOwnBuildNum(unitId) > 0;
  };
  // Calls itself for each ingredient. One that is made of nothing ends the descent, because all_of
  // is true for an empty list. Coins pass without level or maker.
  return itemId == kCoinKey || (LevelInfo::IsUnLock(itemId) && std::ranges::any_of(makers, isBuilt) &&
                                std::ranges::all_of(ItemInfo::MadeOf(itemId), CanMake, &ItemConf::id));
}

// The start time belongs in the id because order numbers are used again: without it a promise for
// a discarded order would count for the next one.
std::string PromiseId(const std::string& helper, const std::string& host, const ws::UserOrderInfo& order) {
  return game::PromiseId(helper, host, order.orderid(), order.starttime());
}
// Asks the stored chat and not OrderPromises, so it serves both sides: PromisedBy looks for
// friends' promises to the player, WhyNotPromise for the player's own to the host.
bool HasPromised(const std::string& helper, const std::string& host, const ws::UserOrderInfo& order) {
  return ChatDbUtil::GetCommonMessage(PromiseId(helper, host, order)).has_value();
}

}  // namespace

void OrderHelpModule::Init() {
  // A successful help comes back this way, too: PushHelpFriendOrder publishes the changed order.
  // It is merged first, since the bubbles are worked out from orders_.
  subscriptions_ += Subscribe<RefreshOrderHelpDataEvent>([this](const RefreshOrderHelpDataEvent& event) {
    LogInfo("订单有更新");
    for (const ws::UserOrderInfo* order : event.userOrderInfos) orders_.Merge(*order);
    RefreshOrderHelpBubble();
    Publish(OrderHelpPanelChange());
  });
}

// --- The player's own orders ---

Phrase OrderHelpModule::PromisedBy(const ws::UserOrderInfo& order) {
  const std::string me = FriendsDataManager::MyInfo().userid();
  // The first friend in the list with a promise is named, even if several have made one.
  for (const LocalFriend& one : FriendDB::GetFriendList())
    if (HasPromised(one.friendUserID, me, order)) return UserDB::GetUserInfo(one.friendUserID).DisplayName();
  return {};
}

void OrderHelpModule::SetOrderHelpNumberConfig(int harborCount, int tradingCount) {
  harborHelpNumberMax_ = harborCount;
  tradingHelpNumberMax_ = tradingCount;
}

void OrderHelpModule::PushFriendHelpGiftCount(const ws::AskFriendHelpGiftCount& message) {
  // These replace the counts that SendAskFriendHelpOrder has lowered by itself.
  harborHelpNumber_ = message.harboraskremaincount();
  tradingHelpNumber_ = message.tradeaskremaincount();
}

bool OrderHelpModule::IsForHelpers(const std::vector<ItemConf>& goods) {
  return IsOpen(UnlockModuleType::OrderHelp) && !MissingResources::Of(goods).empty();
}

std::pair<int, std::string> OrderHelpModule::GetHarborHelpNumber() const {
  return LeftOf(harborHelpNumber_, harborHelpNumberMax_);
}

std::pair<int, std::string> OrderHelpModule::GetTradingHelpNumber() const {
  // The pass raises the maximum that is shown, not the number left: 2 left of 3 with a bonus of 1
  // reads 2/4.
  const int fromPass = GameManager::GoldenPassModule().GetBuffValue(int(BuffType::OrderHelpCount));
  return LeftOf(tradingHelpNumber_, tradingHelpNumberMax_ + fromPass);
}

// An empty function means that the player can't ask, so test it before calling. For a plane the
// request covers the whole order and all its goods; for a ship it covers the crate in slotId
// alone.
std::function<void()> OrderHelpModule::WayToAsk(const ws::UserOrderInfo& order, int slotId) {
  const bool isPlane = order.ordertype() != int(OrderType::Train);
  const int left = isPlane ? tradingHelpNumber_ : harborHelpNumber_;
  const bool hasAsked = isPlane ? HelpStateOf(order) != OrderHelpState::NoRequestHelp
                                : !GameManager::OrderManager().CheckOrderIsCanAskHelp(order.orderid());
  if (!IsOpen(UnlockModuleType::OrderHelp) || left <= 0 || hasAsked) return {};
  const std::vector<ItemConf> needs =
      isPlane ? ToItemConfs(order.slots()) : std::vector{ToItemConf(order.slots(slotId))};
  // The missing goods are worked out now, not at the tap, and the order's number is copied, so the
  // function doesn't need the order any more.
  return [this, id = order.orderid(), slotId, isPlane, missing = MissingResources::Of(needs)] {
    SendAskFriendHelpOrder(id, slotId, isPlane ? OrderType::Plane : OrderType::Train);
    EventTipMessage::ShowTipMessage(LanguageHelper::Format("ask_friends_told", ListOf(missing)));
  };
}

void OrderHelpModule::SendAskFriendHelpOrder(int64_t orderId, int slotId, OrderType type) {
  // A reference, so that the decrement reaches the member. Planes and ships have a count each.
  int& left = type == OrderType::Plane ? tradingHelpNumber_ : harborHelpNumber_;
  if (left <= 0) return;
  --left;
  // The order is marked without waiting for an answer, and before the panel is told, so that
  // whoever listens finds the new state.
  DealWithAskOrderHelpDataUpdate(orderId, slotId, type);
  WebsocketClient::SendEvent("friend.help.launch",
                             ws::AskFriendHelpOrderReq({.orderid = orderId, .slotid = slotId}));
  Publish(OrderHelpPanelChange());
}

void OrderHelpModule::SendHelpFriendSendGift(int64_t orderId, int slotId, OrderType type) {
  DealWithThankfulOrderHelpDataUpdate(orderId, slotId, type);
  WebsocketClient::SendEvent("friend.help.gift",
                             ws::HelpFriendSendGiftReq({.orderid = orderId, .slotid = slotId}));
}

void OrderHelpModule::DealWithAskOrderHelpDataUpdate(int64_t orderId, int slotId, OrderType type) {
  GameManager::OrderManager().UpdateOrderData(orderId, slotId, type, OrderCommonState::RequestedHelp);
}

void OrderHelpModule::DealWithThankfulOrderHelpDataUpdate(int64_t orderId, int slotId, OrderType type) {
  GameManager::OrderManager().UpdateOrderData(orderId, slotId, type, OrderCommonState::Thankful);
}

// --- The visited player's ---

void OrderHelpModule::UpDataUserOrderDic(const Repeated<ws::UserOrderInfo>& orders) {
  for (const ws::UserOrderInfo& order : orders) orders_.Merge(order);
  const std::string& host = GameManager::VisitHomeModule().visitPersonInfo.userid();
  // An order that was discarded leaves its number to the next one. One that still waits may lack more by now.
  for (OrderPromise promise : OrderPromises::All()) {
    // These orders say nothing about promises to other hosts, which stay as they are.
    if (promise.friendId != host) continue;
    const ws::UserOrderInfo* order = orders_.Find(promise.order);
    // The number alone isn't enough: the start time shows whether it is still the same order.
    const bool isAwaited =
        order && StateOf(*order) == OrderCommonState::RequestedHelp && order->starttime() == promise.start;
    const std::vector<ItemConf> goods = isAwaited ? ToItemConfs(order->slots()) : std::vector<ItemConf>();
    // Equal goods mean that the promise stands as it was given. An order that is no longer awaited
    // has an empty list here, which differs from any goods promised.
    if (goods == promise.goods) continue;
    OrderPromises::Forget(host, promise.order);
    promise.goods = goods;
    // A promise of 3 pieces for an order that now asks for 5 is stored again with 5, the rest of
    // it unchanged. If the order is gone or no longer asks, the promise stays forgotten and the
    // player is told.
    if (isAwaited)
      OrderPromises::Add(std::move(promise));
    else
      EventTipMessage::ShowTipMessage(LanguageHelper::Format("order_promise_over", promise.FriendName()));
  }
  RefreshOrderHelpBubble();
  Publish(OrderHelpPanelChange());
}

bool OrderHelpModule::IsHelpWanted(OrderType type) const {
  // What the player can't use yet doesn't call them.
  if (!IsOpen(UnlockModuleType::OrderHelp)) return false;
  if (type == OrderType::Train && !IsOpen(UnlockModuleType::Harbor)) return false;
  return IsAnyAsking(orders_.Of(type));
}

bool OrderHelpModule::IsAnyAsking(const OrderList& orders) {
  const auto asks = [](const auto& orderOrCrate) {
    return StateOf(orderOrCrate) == OrderCommonState::RequestedHelp;
  };
  // Either level is enough: the order asks as a whole, or one of its crates does. The generic
  // lambda takes both types.
  return std::ranges::any_of(orders, [&](const ws::UserOrderInfo* order) {
    return asks(*order) || std::ranges::any_of(order->slots(), asks);
  });
}

const ws::UserOrderInfo* OrderHelpModule::OrderToHelpWith() const {
  const bool isFriend = FriendDB::IsFriend(GameManager::VisitHomeModule().visitPersonInfo.userid());
  // Only a fallback, for friends: an order that can be filled now is returned at once, even if it
  // comes after this one. Null when there is neither.
  const ws::UserOrderInfo* toPromise = nullptr;
  for (const ws::UserOrderInfo* order : orders_.Of(OrderType::Plane)) {
    if (StateOf(*order) != OrderCommonState::RequestedHelp) continue;
    if (OrderManager::IsMeetCondition(*order)) return order;
    // WhyNotPromise searches the chat and the recipes, so it comes last and isn't asked again once
    // an order is found.
    if (!toPromise && isFriend && WhyNotPromise(*order).empty()) toPromise = order;
  }
  return toPromise;
}

std::vector<ItemConf> OrderHelpModule::CrateToHelpWith() const {
  // Whether the player has the goods plays no part here, unlike in OrderToHelpWith: the first
  // crate that asks is returned, as a list of one.
  for (const ws::UserOrderInfo* ship : orders_.Of(OrderType::Train))
    for (const ws::OrderSlotInfo& crate : ship->slots())
      if (StateOf(crate) == OrderCommonState::RequestedHelp) return {ToItemConf(crate)};
  return {};
}

void OrderHelpModule::RefreshOrderHelpBubble() {
  if (!GameManager::VisitHomeModule().IsVisitingFriend()) return;
  if (FriendUI* panel = Run::Get<TheUI>().GetPanel<FriendUI>())
    panel->SetOrderHelpBuildPos(IsHelpWanted(OrderType::Plane), IsHelpWanted(OrderType::Train));
}

void OrderHelpModule::SendHelpFriendFinishOrder(int64_t orderId, int slotId, int userId) {
  WebsocketClient::SendEvent(
      "friend.help.submit",
      ws::HelpFriendFinishOrderReq({.orderid = orderId, .slotid = slotId, .userid = userId}));
}

void OrderHelpModule::HelpHost(int64_t orderId, int slotId, const std::vector<ItemConf>& goods) {
  // The goods are taken before the request goes out, and if SubItems refuses, nothing is sent.
  if (!GameManager::PlayerData().SubItems(goods)) return;
  const std::string& host = GameManager::VisitHomeModule().visitPersonInfo.userid();
  // The request carries the host's id as a number. PushHelpFriendOrder turns it back into text to
  // compare it with the visited player's.
  SendHelpFriendFinishOrder(orderId, slotId, std::atoi(host.c_str()));
}

Phrase OrderHelpModule::WhyNotPromise(const ws::UserOrderInfo& order) {
  const std::string& host = GameManager::VisitHomeModule().visitPersonInfo.userid();
  if (HasPromised(FriendsDataManager::MyInfo().userid(), host, order))
    return LanguageHelper::Text("order_promise_made");
  const std::vector<ItemConf> missing = MissingResources::Of(ToItemConfs(order.slots()));
  // Only missing goods are tested, so one that the player already holds needs no maker. The first
  // that is beyond them gives the reason; an empty phrase means that nothing stands in the way,
  // and OrderToHelpWith relies on that.
  const auto beyond = std::ranges::find_if_not(missing, CanMake, &ItemConf::id);
  return beyond == missing.end()
             ? Phrase()
             : LanguageHelper::Format("order_promise_beyond", ItemInfo::GetNameByUnitId(beyond->id));
}

void OrderHelpModule::PromiseHost(const ws::UserOrderInfo& order) {
  const ws::UserInfo& host = GameManager::VisitHomeModule().visitPersonInfo;
  // The id follows from helper, host and order and isn't random, so a repeated call finds the
  // first message and stops.
  MsgStruct message{.clientMsgID = PromiseId(FriendsDataManager::MyInfo().userid(), host.userid(), order)};
  if (ChatDbUtil::GetCommonMessage(message.clientMsgID)) return;
  const std::vector<ItemConf> goods = ToItemConfs(order.slots());
  message.content = LanguageHelper::Format("order_promise", ListOf(MissingResources::Of(goods))).Str();
  SocialController::Instance().integration.SendNormalMessage(std::move(message), host.userid(),
                                                             ChatConst::SingleChatType);
  // The message names just what is missing, but all goods are stored, because UpDataUserOrderDic
  // compares them with the order's whole list.
  OrderPromises::Add(
      {host.userid(), order.orderid(), order.starttime(), DateUtil::NewDate() + kPromiseHolds, goods});
  EventTipMessage::ShowTipMessage(LanguageHelper::Format("order_promise_told", NicknameOf(host)));
  Publish(OrderHelpPanelChange());
}

void OrderHelpModule::PushHelpFriendOrder(const ws::HelpFriendFinishOrderResp& reply, int errCode) {
  // The host is taken from the request that is answered here, since the visit may have changed in
  // the meantime.
  const auto& help = Underway::Answered<ws::HelpFriendFinishOrderReq>();
  const std::string host = std::to_string(help.userid());
  // The host's orders as shown here no longer hold, so they are looked up again before the player
  // is told.
  if (errCode == NetWorkErrorCode::ErrOrderHelp) {
    GameManager::VisitHomeModule().LookAgain();
    Publish(OrderHelpPanelChange());
    Toast("order_help_failures_tip");
  } else if (errCode == 0 && reply.has_orderinfo()) {
    OrderPromises::Forget(host, help.orderid());
    // The player may be with somebody else by now, whose orders have the same numbers.
    if (host == GameManager::VisitHomeModule().visitPersonInfo.userid())
      Publish(RefreshOrderHelpDataEvent{{&reply.orderinfo()}});
    // Outside the test for the host: the helper gets the reward even if they are visiting somebody
    // else by now.
    const std::vector<ItemConf> reward = HelperReward(reply.orderinfo());
    GameManager::PlayerData().AddPlayerResources({.itemList = reward, .addData = AddData::Done});
    Intimacy::TellHelper(reward, host);
  }
}

}  // namespace game
