/*
 * Keeps the player's plane and ship orders in one book, which is changed from two sides. Server
 * messages are merged into it or replace it, and events then tell windows, bubbles and tasks to
 * look again. The player's own steps change it ahead of the server: goods are taken, rewards
 * given, the order removed or its crate marked, and a request is sent. A ship's crates go with one
 * request each, or all with one by OrderSlotOneSend when the caller has placed them without
 * sending.
 */
#include "game/orders/OrderManager.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/SettingsStore.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/ProgDataModule.h"
#include "game/guild/GuildModule.h"
#include "game/map/BuildDataManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderSigns.h"
#include "game/orders/TradingPostBuildAnim.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/production/ProductModule.h"
#include "game/protocol/Game.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/bubbles/BubbleStateEvent.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/reddot/RedPointUI.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// Setting with the number of the ship to announce; 0 means that there is no news.
constexpr const char* kTrainUnLockRedPoint = "TrainUnLockRedPoint";

// Slot numbers come from callers, and a ship's lists of crates and rewards may differ in length,
// so each list is checked on its own.
bool Has(const Repeated<ws::OrderSlotInfo>& slots, int index) { return index >= 0 && index < slots.size(); }

void Append(std::vector<ItemConf>& items, const std::vector<ItemConf>& more) {
  items.insert(items.end(), more.begin(), more.end());
}

}  // namespace

void OrderManager::Init() {
  OrderSigns::Bring();
  subscriptions_ +=
      Run::Get<GameManager>().onGetGameConfig.Subscribe([this](const auto&) { SetOrderCdTime(); });
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe([this](const auto& state) {
    // The book comes first: whoever hears the event may count the ships in it.
    orders_.Reset(state.orderinfolist());
    Publish(ShowUnlockedTrainCount());
  });
}

// --- The orders ---

OrderList OrderManager::OpenOrders(int64_t except) const {
  // The list holds pointers into the book, not copies, so it should be used before the book
  // changes. Orders that a friend has filled are left out too.
  OrderList open;
  for (const OrderType type : {OrderType::Plane, OrderType::Train})
    for (const ws::UserOrderInfo* order : GetOrderList(type))
      if (order->orderid() != except && !Waits(*order) && !IsHelped(StateOf(*order))) open.push_back(order);
  return open;
}

void OrderManager::TakeInFor(const OrderList& orders) {
  // The orders are taken together and compared with the stock once, so the same goods aren't
  // counted as there for each of them.
  GameManager::productModule().TakeInLacking(MissingResources::Of(AskedBy(orders)));
}

// On a visit the host's ships are searched, else the player's own. Only ships are counted, so the
// id of a plane's order gives -1.
int OrderManager::GetOrderIndexById(int64_t orderId) const {
  const OrderList ships = IsVisiting() ? GameManager::OrderHelpModule().GetHelpOrderList(OrderType::Train)
                                       : GetOrderList(OrderType::Train);
  const auto found = std::ranges::find(ships, orderId, &ws::UserOrderInfo::orderid);
  return found == ships.end() ? -1 : int(found - ships.begin());
}

bool OrderManager::IsMeetCondition(const ws::UserOrderInfo& order) {
  return MissingResources::Of(GoodsFor(order)).empty();
}

// One crate in any other help state bars the whole ship. An unknown id and a ship without crates
// both give true.
bool OrderManager::CheckOrderIsCanAskHelp(int64_t orderId) const {
  const ws::UserOrderInfo* ship = GetOrderById(orderId);
  return !ship || std::ranges::all_of(ship->slots(), [](const ws::OrderSlotInfo& crate) {
    return HelpStateOf(crate) == OrderHelpState::NoRequestHelp;
  });
}

// No event is published here, so a caller who wants the screen to follow has to see to it. For a
// plane the slot is ignored; a crate out of range changes nothing.
void OrderManager::UpdateOrderData(int64_t orderId, int slotIndex, OrderType type, OrderCommonState state) {
  ws::UserOrderInfo* order = orders_.Edit(orderId, type);
  if (!order) return;
  if (type == OrderType::Plane)
    order->set_state(int(state));
  else if (Has(order->slots(), slotIndex))
    order->mutable_slots(slotIndex)->set_state(int(state));
}

// --- The server's word ---

void OrderManager::PushRefreshOrderManagerData(const ws::PushForOrderInfo& message) {
  OrderList changed;
  for (const ws::UserOrderInfo& order : message.userorderinfolist()) changed.push_back(&order);
  OnPushForOrderInfo(changed);
}

// The limit error ends with a tip. Otherwise an order in a current reply is merged whatever the
// code says, but the guild hears of it only on success.
void OrderManager::PushAskFriendHelpOrder(const ws::AskFriendHelpOrderResp& reply, int errCode) {
  if (errCode == NetWorkErrorCode::ErrUnlock) return Toast("order_help_requests_limit_tip");
  if (reply.has_orderinfo() && Underway::IsCurrent()) OnPushForOrderInfo({&reply.orderinfo()});
  if (errCode == 0) GuildModule::PushOrderHelpInfo();
}

void OrderManager::OnPushForOrderInfo(const OrderList& changed) {
  LogInfo("接收到服务器消息推送");
  // All orders are merged before the first event, so a listener to one of them already finds the
  // others up to date.
  for (const ws::UserOrderInfo* order : changed) orders_.Merge(*order);
  for (const ws::UserOrderInfo* order : changed) Publish(*order);
  Publish(RefreshOrderManagerDataEvent{changed});
  Publish(ShowUnlockedTrainCount());
  RefreshOrderEvent();
}

void OrderManager::OnPushAllOrderInfo(const ws::PushForOrderInfo& message) {
  LogInfo("接收到服务器消息推送");
  const auto& orders = message.userorderinfolist();
  orders_.Reset(orders);
  // One event stands for the whole list: its first order, or an empty one with id 0 when the list
  // is empty.
  Publish(orders.empty() ? ws::UserOrderInfo() : orders[0]);
  RefreshOrderEvent();
}

void OrderManager::RefreshOrderEvent() {
  using enum TaskType;
  // Bubbles and these three tasks depend on the orders, so both kinds of server message end here.
  Publish(BubbleStateEvent());
  Publish(PushUpdateTask{{NewOrderComplete, FreightStationSendNote, PortSendNote}});
}

// --- Planes ---

void OrderManager::SetOrderCdTime() {
  // Text that is no number leaves the pause as it was, 0 at first. A number is held within its
  // bounds: -5 becomes 0.
  if (const auto seconds = ParseNumber<int>(Run::Get<GameManager>().ClientExCfg("OrderCdTime")))
    orderSendCd_ = std::clamp(*seconds, 0, DateUtil::OneDateTime);
}

bool OrderManager::IsCanSendOrder() const { return DateUtil::NewDate() >= orderSendCdTime_; }

// The end of the pause is kept, not its start: with a pause of 10, a call at 1000 bars the next
// plane until 1010. SubmitPlaneOrder neither checks nor starts the pause; that is up to its
// caller.
void OrderManager::UpdateOrderSendCdTime() { orderSendCdTime_ = DateUtil::NewDate() + orderSendCd_; }

void OrderManager::SubmitPlaneOrder(int64_t orderId, const std::vector<ItemConf>& bought, Object* from) {
  const ws::UserOrderInfo* found = orders_.Edit(orderId, OrderType::Plane);
  if (!found) return FirebaseAnalyticsUtil::LogErrorEvent("order.plane.submit", "");
  // A copy, because the pointer into the book can't be relied on after the removal, while goods
  // and rewards are still needed.
  const ws::UserOrderInfo order = *found;
  orders_.Remove(orderId);  // first: else it would be seen to lack the goods that go with it
  std::vector<ItemConf> rewards = ToItemConfs(order.orderreward());
  MissingResources::PayWhatIsThere(GoodsFor(order));
  // League points are added only when the order's own rewards don't hold this item, so such an
  // order brings none on top.
  if (std::ranges::count(rewards, kIsLandPowerKey, &ItemConf::id) == 0)
    Append(rewards, GameManager::LeagueMatchModule().AddResidentLeagueMatchScore(ToItemConfs(order.slots())));

  GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .startObject = from});
  ws::SubmitPlaneOrderReq request({.orderid = orderId});
  WriteItems(bought, *request.mutable_gemexchangeitem());
  WebsocketClient::SendEvent("order.plane.submit", request);
  TradingPostBuildAnim::SendTradingPostBuildWorkAnimEvent(true);
}

// Nothing is marked in the order itself: the answer is true as long as a refresh request with its
// id is under way.
bool OrderManager::IsReplaced(int64_t orderId) {
  return Underway::Has("order.plane.refresh", &ws::RefreshPlaneOrderReq::orderid, orderId);
}

void OrderManager::RefreshPlaneOrder(int64_t orderId) {
  WebsocketClient::SendEvent("order.plane.refresh", ws::RefreshPlaneOrderReq({.orderid = orderId}));
}

// --- Ships ---

void OrderManager::OrderSlotPlace(int64_t orderId, int slotIndex, bool isSend, Object* from) {
  const ws::UserOrderInfo* ship = orders_.Edit(orderId, OrderType::Train);
  // A crate that is filled already takes no goods and gives no reward again.
  if (!ship || !Has(ship->slots(), slotIndex) || IsFilled(StateOf(ship->slots(slotIndex)))) return;
  const ItemConf goods = ToItemConf(ship->slots(slotIndex));
  std::vector<ItemConf> rewards = GameManager::LeagueMatchModule().AddHarborLeagueMatchScore({goods});
  if (Has(ship->placerewardslot(), slotIndex)) {
    // The crate's own reward goes before the league points. A crate without one still gives those
    // points.
    rewards.insert(rewards.begin(), ToItemConf(ship->placerewardslot(slotIndex)));
    LogInfo("添加奖励 {} {} {}", rewards.front().id, rewards.front().num, slotIndex);
  }
  MissingResources::PayWhatIsThere({goods});
  RefreshTrainOrder(orderId, slotIndex);

  GameManager::ProgDataModule().AddProg(ProgKey::planeTask, 1);
  GameManager::ProgDataModule().OnProgChange.Raise();
  GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .startObject = from});
  // Goods, reward and mark are done by now. Without isSend the caller still owes OrderSlotOneSend,
  // or the server doesn't hear of this crate.
  if (!isSend) return;
  WebsocketClient::SendEvent("order.slot.place",
                             ws::OrderSlotPlaceRequest({.orderid = orderId, .slotindex = slotIndex}));
}

// Changes nothing in the book: goods, rewards and marks are the work of OrderSlotPlace, called for
// each crate without isSend.
void OrderManager::OrderSlotOneSend(int64_t orderId, const std::vector<ItemConf>& bought) {
  ws::SlotMuiltPlaceReq request({.orderid = orderId});
  WriteItems(bought, *request.mutable_exchangeitem());
  WebsocketClient::SendEvent("order.slot.multi.place", request);
}

bool OrderManager::IsBeingLoaded(int64_t ship) {
  // Crates may be under way singly or all at once, so both kinds of request are looked for.
  return Underway::Has("order.slot.place", &ws::OrderSlotPlaceRequest::orderid, ship) ||
         Underway::Has("order.slot.multi.place", &ws::SlotMuiltPlaceReq::orderid, ship);
}

void OrderManager::OrderSlotCollect(int64_t orderId, int slotIndex) {
  WebsocketClient::SendEvent("order.slot.collect",
                             ws::OrderSlotCollectRequest({.orderid = orderId, .slotindex = slotIndex}));
  // Only the mark is set here; the reward isn't added to the player's goods.
  RefreshTrainOrder(orderId, slotIndex);
}

// The slot's meaning depends on the ship's state: on a finished ship it is one of the rewards
// brought home, on an idle one a crate and the reward for it. In other states nothing is marked.
// On an idle ship with three crates and two such rewards, slot 2 marks the crate alone.
void OrderManager::RefreshTrainOrder(int64_t orderId, int slotIndex) {
  ws::UserOrderInfo* ship = orders_.Edit(orderId, OrderType::Train);
  if (!ship) return;
  const auto mark = [slotIndex](Repeated<ws::OrderSlotInfo>& slots) {
    if (Has(slots, slotIndex)) slots[slotIndex].set_state(int(OrderCommonState::Product));
  };
  if (StateOf(*ship) == OrderCommonState::Finish) mark(*ship->mutable_rewardslot());
  if (StateOf(*ship) != OrderCommonState::Idle) return;
  mark(*ship->mutable_slots());
  mark(*ship->mutable_placerewardslot());
}

void OrderManager::EndVoyage(int64_t orderId) {
  ws::UserOrderInfo* ship = orders_.Edit(orderId, OrderType::Train);
  if (!ship) return;
  // Only a full cargo is cleared; a ship with crates still open keeps them all.
  if (IsFull(*ship)) ship->clear_slots();
  ship->set_state(int(OrderCommonState::Idle));
  ship->set_finishtime(DateUtil::NewDate());
}

OrderManager::ShipPrice OrderManager::GetUnlockCostAndLevel() const {
  // With 1 ship the row for 2 is read; with all 3 the row for 3 is read again, as no fourth can be
  // had.
  const int ships = int(GetOrderList(OrderType::Train).size());
  const UnlockOrderConfData* next = Prices::GetUnlockOrderByCount(ships == kMostShips ? ships : ships + 1);
  // Without a row the level is beyond any player's reach, so the 0 coins can't pass for a free
  // ship.
  if (!next) return {.level = INT32_MAX};
  return {next->cost.empty() ? 0 : next->cost.front().num, next->level};
}

void OrderManager::UnlockNextOrder(int64_t harborUid) {
  WebsocketClient::SendEvent("order.unlock", ws::UnlockOrderReq({.uniqueunitid = harborUid}));
}

// --- The badge of the harbor ---

Waiting OrderManager::CheckOrderForRedPoint() const {
  // Finished ships are counted in the book, but news of a ship for sale comes from the settings
  // and so outlasts a restart.
  const auto finished = std::ranges::count(GetOrderList(OrderType::Train), int(OrderCommonState::Finish),
                                           &ws::UserOrderInfo::state);
  const bool isShipForSale = Run::Get<SettingsStore>().GetInt(kTrainUnLockRedPoint) != 0;
  return {.toCollect = int(finished), .toKnow = isShipForSale, .isDot = isShipForSale};
}

// Stores the number of the next ship, 3 for a player who has 2. The badge asks only whether it is
// 0.
void OrderManager::CheckOrderUnLockRedPointToSave() {
  SaveUnlockRedPoint(int(GetOrderList(OrderType::Train).size()) + 1);
}

void OrderManager::CancelUnlockRedPoint() {
  // When it is 0 already, the settings needn't be saved again.
  if (Run::Get<SettingsStore>().GetInt(kTrainUnLockRedPoint) != 0) SaveUnlockRedPoint(0);
}

void OrderManager::SaveUnlockRedPoint(int ship) {
  Run::Get<SettingsStore>().SetInt(kTrainUnLockRedPoint, ship);
  Run::Get<SettingsStore>().Save();
}

}  // namespace game
