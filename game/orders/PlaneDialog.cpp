/*
 * Shows a board of order cards beside a sheet with the chosen order, either the player's own or
 * those of a host who is being helped, as IsOwn tells. Events, the clock and a sent order lead to
 * Refresh, which copies the orders, lets NextAfter decide which is chosen and has Choose draw
 * cards and sheet. The choice is kept as an id that may outlive its order, so Chosen can be null.
 * Sending starts the animation before the request, and the sheet then waits for the plane to leave
 * before it moves on.
 */
#include "game/orders/PlaneDialog.h"

#include "engine/core/Clock.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/LeagueMatchModule.h"
#include "game/items/CommonItemBubble.h"
#include "game/items/ExtensionPopupDialog.h"
#include "game/net/Underway.h"
#include "game/orders/OrderBoard.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderShortfall.h"
#include "game/orders/OrderSigns.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/AwaitedPay.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/bubbles/CommonDownDescBubble.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(PlaneDialog, UI::Dialog, "plane")

namespace {

constexpr size_t kFew = 4;  // orders, whose cards are large

}  // namespace

// Does nothing while the window isn't open.
void PlaneDialog::GuideRefreshSelfOrder() {
  if (auto* board = GameManager::UIModule().FindDialog<PlaneDialog>()) board->Refresh();
}

void PlaneDialog::Awake() {
  // Both sizes are taken before SizeCards and ShowGoods scale and resize these boxes. Later they
  // would measure their own changes.
  boardSize_ = Box::Of(orderContent->object)->Size();
  goodsSize_ = Box::Of(orderInfoContent->object)->Size();
  Box::Of(sheet)->byHand = Vec2(0);
  orderContent->showGap = [](Object& cell) { cell.Get<OrderCell>()->ShowFree(); };
  sendSelfOrderBtn->onClick.Add([this] { OnClickSendOrderBtn(); });
  // The gray button shares the handler, which answers with a toast during the cooldown.
  sendSelfOrderBtnGray->onClick.Add([this] { OnClickSendOrderBtn(); });
  askForHelpBtn->onClick.Add([this] { AskHelp(); });
  refreshOrderBtn->onClick.Add([this] { OnClickOrderChangeBtn(); });
  helpOtherBtn->onClick.Add([this] { OnClickHelpOrderBtn(); });
  // Asks for the chosen order whenever it is called, so the same function serves whichever order
  // is on the sheet. With none chosen it is false.
  for (Button* button : std::initializer_list<Button*>{sendSelfOrderBtn, askForHelpBtn, refreshOrderBtn})
    button->busyWhile = [this] { return Chosen() && OrderManager::IsReplaced(Chosen()->orderid()); };
  promiseBtn->onClick.Add([this] { OrderHelpModule::PromiseHost(*Chosen()); });
  helpOtherBtn->busyWhile = [] { return Underway::Has("friend.help.submit"); };
  for (const auto& [icon, item] : {std::pair(coinIcon.Get(), kCoinKey),
                                   {expIcon.Get(), kExpKey},
                                   {powerIcon.Get(), kIsLandPowerKey},
                                   {leagueScoreIcon.Get(), kResidentLeagueMatchScoreKey}})
    icon->onClick.Add([icon, item] { CommonBaseBubble::Open<CommonItemBubble>(*icon->object, item); });
  meritBtn->onClick.Add([this] {
    CommonBaseBubble::Open<AchievementDescBubble>(
        *meritBtn->object,
        {.desc = LanguageHelper::Format("order_merits", kMoreForADearOrder), .widthLimit = 450});
  });
  // A countdown that ends changes what the sheet has to show, from waiting to goods.
  orderChange->onOver.Add([this] { Refresh(); });
  sendSelfOrderBtnGrayText->format = [](int seconds) {
    return LanguageHelper::Format("order_send_cooldown", seconds);
  };
}

void PlaneDialog::ShowStart() {
  // The id may name no order on the board. NextAfter then finds another.
  chosen_ = dialogContext.orderId;
  if (IsOwn()) OrderManager::TakeInFor(GameManager::OrderManager().OpenOrders());
  page->SetCurrentState(dialogContext.panelType);
  buffPlane->SetActive(IsOwn() && IsOpen(UnlockModuleType::GoldenPassModule));
  Listen<OrderHelpPanelChange>([this] { Refresh(); });
  // A ship that comes back is no reason to leave the chosen order.
  Listen<ws::UserOrderInfo>([this](const ws::UserOrderInfo& order) {
    if (OrderType(order.ordertype()) != OrderType::Train) Refresh();
  });
  // This event is also published when a building's sign is drawn, often with the orders unchanged,
  // so they are compared before anything is redrawn.
  if (IsOwn()) Listen<RefreshOrderInfoForAssetUpdata>([this] { RefreshIfOutdated(); });
  Listen<PlayerDataChangeEvent>([this] { Refresh(); });
  if (IsOwn()) OrderBoard::StartGuides(OrderBoard::OwnOrders());
  Refresh();
}

// --- Which order is chosen ---

void PlaneDialog::Refresh() {
  // A lesson that has just begun chooses by itself.
  const bool isTaught = GameManager::GuideModule().IsInGuide();
  // Has to come before productList_ is replaced: Chosen still searches the list on show. The 0
  // matches no order, so NextAfter goes on to a suggestion instead of waiting at the place of a
  // sent one.
  const int64_t before = isTaught && !Chosen() ? 0 : chosen_;
  productList_ = OrdersNow();
  const bool isOpening = orderContent->Count() == 0;
  // A list that shrinks from 5 orders to 4 while the window is open keeps its small cards. They
  // grow at the next opening.
  if (isOpening || productList_.size() > kFew) SizeCards();  // a new level brings more while it is open
  const int64_t next = NextAfter(before);
  Choose(next);
  // An order without a place gives a negative index, which becomes the top of the list.
  if (isOpening || isTaught) orderContent->ScrollTo(std::max(orderContent->Find(next), 0));
  PointAtHelped();
}

// Tries in turn: the same order, the newcomer at the place of a sent one, a suggestion, the
// nearest order. Gives 0 when there are no orders. A helper stays with an order only while it
// still asks for help, so a filled one lets them move on.
int64_t PlaneDialog::NextAfter(int64_t chosen) const {
  OrderList orders;
  for (const ws::UserOrderInfo& order : productList_) orders.push_back(&order);
  const auto same = std::ranges::find(orders, chosen, &ws::UserOrderInfo::orderid);
  // News from the server must not slip another order under the buttons.
  if (same != orders.end() && (IsOwn() || StateOf(**same) == OrderCommonState::RequestedHelp)) return chosen;
  // Whoever sends an order stays at its place, and reads the next one there if that can be sent, too.
  if (IsOwn() && same == orders.end() && orderContent->Find(chosen) >= 0) {
    // The cards are still those from before the new list, so an order that the board can't find is
    // a new one.
    const auto next = std::ranges::find(
        orders, -1, [this](const auto* order) { return orderContent->Find(order->orderid()); });
    // Returning the id of the sent order leaves Chosen null, and the sheet says that the next one
    // is coming.
    if (next == orders.end() && AwaitsNext()) return chosen;
    // A newcomer that can't be sent yet isn't forced on the player, and the search goes on below.
    if (next != orders.end() && OrderBoard::OrderIsSend(**next)) return (*next)->orderid();
  }
  // The stable partition after it keeps this order within the visible cards and within the hidden
  // ones.
  OrderBoard::ReadyFirst(orders);
  // Rather one that the player sees: the list stays where they have scrolled it.
  std::ranges::stable_partition(orders,
                                [this](const auto* order) { return CardOf(order->orderid()) != nullptr; });
  // An index into the list as it is sorted now, so nothing may move between here and its use.
  // Below zero there is no suggestion.
  const int suggested = IsOwn() ? OrderBoard::Suggested(orders) : OrderBoard::SuggestedToHelper(orders);
  if (suggested >= 0) return orders[size_t(suggested)]->orderid();
  // With one that is yet to come there is nothing to do.
  const auto distance = [&, place = orderContent->Find(chosen)](const ws::UserOrderInfo* order) {
    // Pairs compare the waiting first, then the distance. With the old order at place 3, a ready
    // one at 1 gives (false, 2) and beats a waiting one at 4 with (true, 1).
    return std::pair(Waits(*order), std::abs(orderContent->Find(order->orderid()) - place));
  };
  const auto nearest = std::ranges::min_element(orders, {}, distance);
  return nearest == orders.end() ? 0 : (*nearest)->orderid();
}

std::vector<ws::UserOrderInfo> PlaneDialog::OrdersNow() const {
  // Copies, because the pointers in an OrderList are good only until the server speaks again,
  // while the window shows these for longer.
  std::vector<ws::UserOrderInfo> orders;
  for (const ws::UserOrderInfo* order :
       IsOwn() ? OrderBoard::OwnOrders() : GameManager::OrderHelpModule().GetHelpOrderList(OrderType::Plane))
    orders.push_back(*order);
  // New ones have no place yet, and come last.
  std::ranges::stable_sort(orders, {}, [this](const ws::UserOrderInfo& order) {
    // The cast turns -1 into the largest unsigned number, which sorts behind the real places.
    return unsigned(orderContent->Find(order.orderid()));
  });
  return orders;
}

// The server's state may have brought others.
void PlaneDialog::RefreshIfOutdated() {
  const auto isSame = [](const ws::UserOrderInfo& order, const ws::UserOrderInfo& shown) {
    // Comparing the serialized records notices a change in state, goods or time without naming the
    // fields. A different length or sequence of the lists counts as a change, too.
    return order.SerializeAsString() == shown.SerializeAsString();
  };
  if (!std::ranges::equal(OrdersNow(), productList_, isSame)) Refresh();
}

// Points into productList_ and is good until the next Refresh replaces that. What runs later has
// to keep the id.
const ws::UserOrderInfo* PlaneDialog::Chosen() const {
  const auto chosen = std::ranges::find(productList_, chosen_, &ws::UserOrderInfo::orderid);
  return chosen == productList_.end() ? nullptr : &*chosen;
}

// Null when the order has no card at the moment, as when it is scrolled out of view.
OrderCell* PlaneDialog::CardOf(int64_t orderId) const { return orderContent[orderContent->Find(orderId)]; }

void PlaneDialog::Choose(int64_t orderId) {
  // Set before the drawing, since both cards and sheet read it.
  chosen_ = orderId;
  Box::Of(sheet)->about = orderId;
  ShowCards();
  ShowDetails();
}

std::set<int> PlaneDialog::ContestedBy(const ws::UserOrderInfo& other) const {
  const ws::UserOrderInfo* chosen = Chosen();
  // An order isn't its own rival, and a host's orders don't compete for the helper's goods here.
  const bool isRival = IsOwn() && chosen && other.orderid() != chosen->orderid();
  return isRival ? OrderBoard::Contested(other, *chosen) : std::set<int>();
}

// --- What is shown ---

// The few orders of a newcomer fill the board, too.
void PlaneDialog::SizeCards() {
  constexpr float kLarge = 1.46f;
  // Four orders give a scale of 1.46 in two columns, five give 1 in three.
  const float scale = productList_.size() <= kFew ? kLarge : 1;
  orderContent->columns = scale > 1 ? 2 : 3;
  orderContent->object->SetLocalScale(scale);
  // Dividing by the scale keeps the area on the screen the same: a board 1460 wide becomes 1000
  // wide, and scaled by 1.46 it covers 1460 again.
  Box::Of(orderContent->object)->SetSize(boardSize_ / scale);
}

void PlaneDialog::ShowCards() {
  orderContent.Show(
      productList_, &ws::UserOrderInfo::orderid, [this](OrderCell& cell, const ws::UserOrderInfo& order) {
        const int64_t id = order.orderid();
        cell.RefreshOrderSlotinfo(order, dialogContext.panelType);
        // That of the chosen one stands on the sheet.
        cell.MarkGoods(ContestedBy(order), id == chosen_ ? Phrase() : OrderBoard::MeritOf(order));
        // Cards are drawn again and again, so the handler is replaced, not added. It holds the id
        // because the order itself goes with the next list.
        cell.card->onClick.Set([this, id] { OnClickOrderCell(id); });
        // Picks first, as the letter goes to whoever helped with the chosen order.
        cell.mailTag->onClick.Set([this, id] { Pick(id), SendMailTagForFriend(); });
      });
}

// The plane and the server's answer may finish in either order, and the wait lasts until both
// have.
bool PlaneDialog::AwaitsNext() const {
  return Run::Get<Clock>().Time() < planeLeaves_ || Underway::Has("order.plane.submit");
}

// Orders come by the clock, also those that aren't chosen.
void PlaneDialog::Update() {
  // The test for 0 keeps an empty board from being refreshed in each frame.
  if (chosen_ != 0 && !Chosen() && !AwaitsNext()) Refresh();  // none has followed the sent one
  const auto waiting = std::ranges::count_if(productList_, Waits);
  // An order that has come changes the number of waiting ones, and only then are the cards drawn
  // again.
  if (std::exchange(waiting_, waiting) != waiting) ShowCards();
  // The mark leaves a sent one together with its page.
  const int64_t marked = WindowMotion::ShowsOldPage(*sheet) ? marked_ : chosen_;
  const bool isOther = std::exchange(marked_, marked) != marked;
  for (int row = 0; row < orderContent->Count(); ++row) {
    OrderCell* card = orderContent[row];
    if (!card) continue;
    const bool isMarked = Box::Of(card->object)->about == Topic(marked);
    card->choice->SwitchTo(isMarked);
    // isOther is true just in the frame in which the mark moves, so the card shakes once and not
    // for as long as it is marked.
    if (isMarked && isOther) card->Shake();
  }
}

// The lesson about help speaks of the letter, then of sending: both are there once a friend has helped.
void PlaneDialog::PointAtHelped() const {
  GuideModule& guide = GameManager::GuideModule();
  if (!guide.IsInGuide(GuideTypeFriendAssistance) || !Chosen() || !IsHelped(StateOf(*Chosen()))) return;
  if (guide.IsInGuide(GuideTypeFriendAssistance, 3)) guide.UpgradeLevel(*CardOf(chosen_)->object);
  // Asked anew after step 3 was handled, so that one call can serve both steps.
  if (!guide.IsInGuide(GuideTypeFriendAssistance, 4)) return;
  guide.AddUIFocusAnim("PlaneDialog/sendSelfOrderBtn");
  guide.AgainPlayUIFocusAnim();
}

void PlaneDialog::ShowDetails() {
  const ws::UserOrderInfo* order = Chosen();
  // An id without an order means that its successor is awaited, while 0 means that there was
  // nothing to choose.
  if (!order) return ShowTip(chosen_ != 0 ? "order_next_one" : "order_board_empty");
  if (!IsOwn() && IsHelped(StateOf(*order))) return ShowTip("order_help_request_helped_tip");
  if (!IsOwn() && HelpStateOf(*order) == OrderHelpState::NoRequestHelp)
    return ShowTip("order_help_no_request_tip");
  if (Waits(*order)) {
    // A waiting order has no goods on the sheet yet, so its buttons aren't set up either.
    details->SetCurrentState("Waiting");
    return orderChange->SetTimeNum(*order);
  }
  details->SetCurrentState("Goods");
  ShowOrder(*order);
}

void PlaneDialog::ShowTip(std::string_view key) {
  details->SetCurrentState("Tip");
  orderTipText->Set(LanguageHelper::Text(key));
}

void PlaneDialog::ShowOrder(const ws::UserOrderInfo& order) {
  ShowGoods(order);
  ShowRewards(order);
  ShowSendButton();
  ShowAskButton(order);
  // A promise is for a helper who can't fill the order now and is a friend of the host.
  promiseBtn->object->SetActive(!IsOwn() && !OrderManager::IsMeetCondition(order) &&
                                FriendDB::IsFriend(GameManager::VisitHomeModule().visitPersonInfo.userid()));
  // The reason is also the switch: an empty one enables the button, another is shown as its
  // explanation.
  const Phrase whyNot = OrderHelpModule::WhyNotPromise(order);
  promiseBtn->SetInteractable(whyNot.empty(), whyNot);
  refreshOrderBtn->SetInteractable(!IsHelped(StateOf(order)),
                                   LanguageHelper::Text("order_help_request_helped_tip"));
  // Empty once a friend has filled the order, so the buttons then have nothing to mark as missing.
  const std::vector<ItemConf> goods = GoodsFor(order);
  for (Button* button : {sendSelfOrderBtn.Get(), helpOtherBtn.Get()})
    MissingResources::ShowOn(*button, goods);
  claim->Show(goods, {.order = order.orderid()});
}

void PlaneDialog::ShowGoods(const ws::UserOrderInfo& order) {
  constexpr int kNeighbour = 0, kExpedition = 6;
  // Home and activity orders have a customer of their own, and for others the number is used as it
  // is: 3 gives order_customer_3.
  const int customer = IsHomeOrder(order.diff())       ? kNeighbour
                       : IsActivityOrder(order.diff()) ? kExpedition
                                                       : order.diff();
  customerText->Set(IsHelped(StateOf(order)) && order.has_userinfo()
                        ? LanguageHelper::Format("order_filled_by", NicknameOf(order.userinfo()))
                        : LanguageHelper::Text(fmt::format("order_customer_{}", customer)));
  std::vector<std::pair<ItemConf, int>> goods;  // with how many there are for it
  std::map<int, int> claimed;                   // by the cells before
  for (const ItemConf& need : ToItemConfs(order.slots())) {
    // Goods promised to earlier cells are taken off. With 10 in stock and two slots that need 7
    // each, the first shows 10 and the second 3. A third would show 0, not -4.
    const int left = std::max(0, GameManager::PlayerData().GetItemNum(need.id) - claimed[need.id]);
    // A friend's goods don't come from the stock, so a filled order shows the full amount.
    goods.emplace_back(need, IsHelped(StateOf(order)) ? need.num : left);
    claimed[need.id] += need.num;
  }
  const std::map<int, int> rivals = IsOwn() ? OrderBoard::RivalsOf(order) : std::map<int, int>();
  // A few are shown large, in the middle.
  constexpr int kInARow = 3;
  constexpr float kLarge[] = {1, 1.9f, 1.5f, 1};
  // The number of goods is the index: one good is shown at 1.9, two at 1.5, three at 1. The size
  // check keeps larger orders from reading past the end.
  const float scale = goods.size() <= kInARow ? kLarge[goods.size()] : 1;
  // At least one column, even for an order without goods.
  orderInfoContent->columns = std::clamp(int(goods.size()), 1, kInARow);
  // Centres a single row. With a height of 300, a scale of 1.5 and cells 120 high, the margin is
  // (200 - 120) / 2 = 40.
  orderInfoContent->margin =
      goods.size() <= kInARow ? (goodsSize_.y / scale - orderInfoContent->cell.y) / 2 : 0;
  orderInfoContent->object->SetLocalScale(scale);
  Box::Of(orderInfoContent->object)->SetSize(goodsSize_ / scale);
  orderInfoContent.Show(
      goods, [](const auto& one) { return one.first.id; },
      [this, rivals, scale](OrderCellItem& cell, const std::pair<ItemConf, int>& one) {
        // Each cell also learns whether the order has rivals for another item, not just for its
        // own.
        cell.ShowRivals(ValueOr(rivals, one.first.id), !rivals.empty(), scale);
        cell.RefreshCellItem(one.first, one.second, dialogContext.panelType);
      });
}

void PlaneDialog::ShowRewards(const ws::UserOrderInfo& order) {
  const LeagueMatchModule& leagues = GameManager::LeagueMatchModule();
  const int power = CountOf(kIsLandPowerKey, order.orderreward());
  coinText->Set(std::to_string(CountOf(kCoinKey, order.orderreward())));
  const int stars = CountOf(kExpKey, order.orderreward());
  expText->Set(std::to_string(stars));
  expObj->SetActive(stars > 0);
  isLandPowerObj->SetActive(power > 0);
  isLandPowerText->Set(std::to_string(power));
  // The league score is shown only when the order brings no power.
  leagueScoreObj->SetActive(power == 0 && leagues.CheckShowResidentLeagueMatchScore());
  const ItemConf score = leagues.GetScoreRewardByItem(LeagueMatchType::Order, ToItemConfs(order.slots()));
  leagueScoreIcon->sprite = ItemArt::GetItemSprite(score.id);
  leagueScoreText->Set(std::to_string(score.num));
  const ItemConf extra = ExtraOf(order);
  // Without an extra reward the id is 0, and the icon set below stays hidden.
  extraObj->SetActive(extra.id != 0);
  extraIcon->sprite = ItemArt::GetItemSprite(extra.id);
  extraIcon->onClick.Set(
      [this, item = extra.id] { CommonBaseBubble::Open<CommonItemBubble>(*extraIcon->object, item); });
  extraText->Set(std::to_string(extra.num));
  const Phrase merit = OrderBoard::MeritOf(order);
  meritBtn->object->SetActive(!merit.empty());
  meritText->Set(merit);
}

void PlaneDialog::ShowSendButton() {
  const OrderManager& orders = GameManager::OrderManager();
  const bool canSend = orders.IsCanSendOrder();
  sendSelfOrderBtn->object->SetActive(canSend);
  sendSelfOrderBtnGray->object->SetActive(!canSend);
  if (!canSend) {
    // The end of the countdown calls this method again, which swaps the gray button for the live
    // one without a refresh of the window.
    sendSelfOrderBtnGrayText->Until(orders.GetOrderSendCdTime(), [this] { ShowSendButton(); });
  } else if (IsOwn() && GameManager::TaskModule().isTask) {
    GameManager::TaskModule().AddArrow(*sendSelfOrderBtn->object);
  }
}

void PlaneDialog::ShowAskButton(const ws::UserOrderInfo& order) {
  const auto [remaining, label] = GameManager::OrderHelpModule().GetTradingHelpNumber();
  const bool hasAsked = HelpStateOf(order) != OrderHelpState::NoRequestHelp;
  askForHelp->SetActive(IsOwn() && !IsHelped(StateOf(order)) &&
                        OrderHelpModule::IsForHelpers(ToItemConfs(order.slots())));
  // A friend's promise matters only after a request. Its name then replaces the number of requests
  // on the button.
  const Phrase helper = hasAsked ? OrderHelpModule::PromisedBy(order) : Phrase();
  askForHelpBtn->text = helper.empty() ? LanguageHelper::Format("order_request_help_number", label)
                                       : LanguageHelper::Format("order_promised_by", helper);
  // The button stays in view when it can't be used. An order already asked for is explained as
  // such, even if the limit is reached as well.
  askForHelpBtn->SetInteractable(!hasAsked && remaining > 0,
                                 LanguageHelper::Text(hasAsked ? "order_help_tradingpost_asked_toast"
                                                               : "order_help_tradingpost_limit_toast"));
}

// --- What the player does ---

void PlaneDialog::Pick(int64_t orderId) {
  WindowMotion::EndTurn(*sheet);   // it may wait for the goods of the order before
  Box::Of(sheet)->byHand->x += 1;  // who chooses another order may send it at once
  Choose(orderId);
}

void PlaneDialog::OnClickOrderCell(int64_t orderId) {
  // Compared before Pick changes the choice. The first tap chooses an order, a second one on the
  // same card sends the thanks.
  const bool isAgain = orderId == chosen_;
  Pick(orderId);
  if (isAgain && IsOwn()) SendMailTagForFriend();
}

void PlaneDialog::OnClickSendOrderBtn() {
  if (!GameManager::OrderManager().IsCanSendOrder()) return Toast("frequent_operation");
  const ws::UserOrderInfo& order = *Chosen();
  // Paying for missing goods may take a while, so the action holds the id and a reference that
  // tells whether the window still exists. A helped order needs no goods, and the action runs at
  // once.
  const auto send = [self = Ref(this), id = order.orderid()](const auto& bought) {
    if (self) self->SendOrder(id, bought);
  };
  OrderShortfall::BuyWithRequest(GoodsFor(order), send, GameManager::OrderHelpModule().WayToAsk(order));
}

void PlaneDialog::SendOrder(int64_t orderId, const std::vector<ItemConf>& bought) {
  OrderManager& orders = GameManager::OrderManager();
  // Looked up again by id, since the order may have gone before the payment was done. Nothing is
  // sent then.
  const ws::UserOrderInfo* order = orders.GetOrderById(orderId);
  if (!order) return;
  const Phrase farewell = IsHelped(StateOf(*order)) ? LanguageHelper::Format("order_help_send_order_tip",
                                                                             NicknameOf(order->userinfo()))
                                                    : LanguageHelper::Text("tradingpost_sent_toast");
  OrderCell* card = CardOf(orderId);
  // With the card out of view, the airplane stands in as the place that the pay comes from.
  Object& payer = card ? *card->object : *airplane->object;
  EventTipMessage::ShowTipMessage(farewell);
  // Comes before the request and the refresh: it sets planeLeaves_, by which Refresh knows that it
  // should wait with the next order.
  LoadPlane(payer);
  if (card) card->ShowSent();
  orders.UpdateOrderSendCdTime();
  // Has to follow the update of the cooldown, which decides which of the two buttons is shown.
  ShowSendButton();
  orders.SubmitPlaneOrder(orderId, bought, &payer);
  Refresh();

  GuideModule& guide = GameManager::GuideModule();
  if (guide.IsInGuide(GuideTypeForTrading, 2) || guide.IsInGuide(GuideTypeFriendAssistance, 4))
    guide.PlayNextGuide();
  GameManager::NewGuideModule().EndGuide(GuideTypeForTradingNew);
}

// Sends the goods on the sheet to the airplane, turns the page when the slowest has landed and the
// plane has had time to leave, and releases the pay at takeoff.
void PlaneDialog::LoadPlane(Object& payer) {
  constexpr float kAboard = 0.4f;  // their size
  constexpr float kLeaves = 0.6f;  // seconds
  payer.GetOrAdd<AwaitedPay>();
  airplane->Play("Loads", {.fade = 0.3f});  // it may be away with the goods of the order before
  const Vec2 plane = Box::Of(airplane->object)->OnScreen().Center();
  std::vector<Tween> flights;
  float seconds = 0;
  customerText->object->SetActive(false);  // the goods fly over it
  for (int i = 0; const OrderCellItem* cell = orderInfoContent[i]; ++i) {
    // The longest flight sets the time. Flights of 0.5 and 0.8 seconds let the page turn after 0.8
    // + 0.6 = 1.4.
    seconds = std::max(seconds, ClearWay::Seconds(cell->icon->GetBox().OnScreen().Center(), plane));
    flights.push_back(ClearWay::Send(*cell->icon, *airplane->object, kAboard));
    cell->icon->object->SetActive(false);
  }
  // The next order comes once the plane has left. Who wants to send another one sooner taps its card.
  planeLeaves_ = Run::Get<Clock>().Time() + seconds + kLeaves;
  WindowMotion::Turn(*sheet, seconds + kLeaves);
  // Name and icons were hidden just for the page that turns away. The same cells serve the next
  // order, which would otherwise lack them.
  customerText->object->SetActive(true);
  for (int i = 0; const OrderCellItem* cell = orderInfoContent[i]; ++i) cell->icon->object->SetActive(true);
  ListView::HandsOver(payer, seconds + kLeaves);
  // The window or the card may be gone when the flights end, so both are checked before use.
  const auto takeOff = [plane = Ref(airplane.Get()), payer = Ref(&payer)] {
    if (plane) plane->Play("TakesOff");
    if (auto* pay = payer ? payer->Get<AwaitedPay>() : nullptr) pay->Arrive();
  };
  Tween::Together(&ClearWay::Sky(), std::move(flights), {.onComplete = takeOff});
}

void PlaneDialog::AskHelp() {
  GameManager::OrderHelpModule().SendAskFriendHelpOrder(Chosen()->orderid(), 0, OrderType::Plane);
  GameManager::GuideModule().PlayNextGuide();
}

void PlaneDialog::SendMailTagForFriend() {
  const ws::UserOrderInfo& order = *Chosen();
  // A second tap on a card reaches this for whatever order is chosen, and one without a friend's
  // help to thank for is passed over.
  if (HelpStateOf(order) != OrderHelpState::ReapHelp) return;
  GameManager::OrderHelpModule().SendHelpFriendSendGift(order.orderid(), 0, OrderType::Plane);
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("order_help_send_thank_letter_tip", NicknameOf(order.userinfo())));
  Refresh();
  GameManager::GuideModule().PlayNextGuide();
}

void PlaneDialog::OnClickOrderChangeBtn() {
  // In a lesson the order is discarded without the question, so that the guide can go on at once.
  if (GameManager::GuideModule().IsInGuide()) {
    Discard();
    return GameManager::GuideModule().PlayNextGuide();
  }
  const auto discard = [self = Ref(this), order = Chosen()->orderid()](int, bool agreed) {
    // The answer counts only for the order that the question was about. By then the window may be
    // closed or another order chosen.
    if (!agreed || !self || !self->Chosen() || self->Chosen()->orderid() != order) return;
    // A friend may have filled it while the player thought about the question.
    if (IsHelped(StateOf(*self->Chosen())))
      return EventTipMessage::ShowTipMessage(self->refreshOrderBtn->DisActiveTipInteractLabel);
    self->Discard();
  };
  ExtensionPopupDialog::ShowDialog(LanguageHelper::Text("order_discard_question"), 0, discard,
                                   LanguageHelper::Text("order_discard_title"));
}

void PlaneDialog::Discard() {
  GameManager::OrderManager().RefreshPlaneOrder(Chosen()->orderid());
  ShowDetails();
}

void PlaneDialog::OnClickHelpOrderBtn() {
  // Goods and id are copied into the action, as another order may be chosen by the time it is
  // paid.
  const std::vector<ItemConf> goods = ToItemConfs(Chosen()->slots());
  OrderShortfall::BuyFirst(
      goods, [goods, id = Chosen()->orderid()] { GameManager::OrderHelpModule().HelpHost(id, 0, goods); });
}

}  // namespace game
