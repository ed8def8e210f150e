// The cards of the home screen and the trading post's board, by a player's taps.

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/ui/Text.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/orders/HomeOrderPanel.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TradingPostBuildAnim.h"
#include "game/player/bars/BarContents.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/player/bars/ResourceFlightNode.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/Weekday.h"
#include "game/scene/world/Construction.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIUtil.h"
#include "game/ui/Words.h"
#include "game/ui/general/ClearWay.h"
#include "server/content/Content.h"
#include "server/features/OrderMaker.h"
#include "server/features/SeasonPass.h"
#include "server/features/Warehouse.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

// Plays plane orders by taps against a server that runs in the same process, and checks what
// goods, coins and cards are left. A test usually sets its stock with Have and an order's goods
// with Asking, taps its way through the board or the cards at home, and then counts. Changes on
// the server's side run inside realm.Do and reach the client through TellOrder or a fresh fetch.
// The managers and windows are global, so helpers look them up anew. Times matter: many checks
// fall between a tap and the server's delayed answer.
class PlaneOrdersTest : public Trader {
 protected:
  static int Coins(const ws::UserOrderInfo& order) { return CountOf(kCoinKey, order.orderreward()); }
  static std::string Card(int place, std::string_view part = "card") {
    return fmt::format("PlaneDialog/orderContent/{}/{}", place, part);
  }
  // Nothing is checked on the way: the card has to be among those that the list shows, and nth has
  // to be one of its pay texts.
  std::string Pay(int place, size_t nth) const {
    return person.Find(fmt::format("PlaneDialog/orderContent/{}", place))
        ->Get<OrderCell>()
        ->payTexts[nth]
        ->text.Str();
  }
  // Opens the board and chooses its first card, which asks for these goods.
  ws::UserOrderInfo OpenOn(std::vector<server::OrderGoods> goods) {
    // The goods are set before the board opens, because the board picks its chosen card by what
    // can be sent at that moment. The returned order is a copy from then; later states are read
    // with Now.
    const ws::UserOrderInfo order = Asking(Order(OrderType::Plane, 0), goods);
    Tap("tradingBtn");
    // The board may open scrolled down to the card it has chosen, and then the first card could
    // not be tapped.
    GameManager::UIModule().FindDialog<PlaneDialog>()->orderContent->ScrollTo(0);
    Tap(Card(0));
    return order;
  }
  // Works on the order that is chosen on the open board, and confirms the question that follows.
  void Discard() {
    Tap("refreshOrderBtn");
    Tap("ExtensionPopupDialog/sureBtn");
  }
  // The row of cards closes up then.
  void LookAtAWindow() {
    Tap("tradingBtn");
    person.PressBack();
    test.Play(1);
  }
  static const Object& Post() {
    const int64_t uid = GameManager::OrderManager().GetOrderBuildingUid(OrderType::Plane);
    return *Run::Get<BuildDataManager>().GetConstruction(uid)->object;
  }
  // What the plane on its roof does.
  static std::string_view OnTheRoof() { return Post().Get<TradingPostBuildAnim>()->animator->Playing(); }
  // Counts by component, so other children of the panel don't matter.
  size_t HomeCards() const { return person.Find("homeOrderPanel")->GetAllInChildren<HomeOrderItem>().size(); }
};

// No further order waits for a place at home.
struct HomeCardsTest : PlaneOrdersTest {
  // Sends away the home orders that have no card yet. Otherwise one of them would move up as soon
  // as a card leaves, and the count of cards would stay at two.
  void SetUp() override {
    PlaneOrdersTest::SetUp();
    // Taken before the loop, so that each order is judged by what was shown at the start and not
    // by a list that the refreshes change.
    const OrderList atHome = HomeOrderPanel::ActiveOrders();
    for (const auto* order : GameManager::OrderManager().GetOrderList(OrderType::Plane))
      if (IsHomeOrder(order->diff()) && std::ranges::count(atHome, order) == 0)
        GameManager::OrderManager().RefreshPlaneOrder(order->orderid());
    test.Play(1);
  }
};

// One card goes through its whole life: folded while goods are missing, opened as a bubble,
// unfolded once it can be sent, sent, and followed by another.
TEST_F(HomeCardsTest, ACardAtHomeShowsWhatIsMissingAndThenDelivers) {
  Have(kWheat, 2);
  Have(kEgg, 4);
  // With 2 of 5 wheat and 4 of 1 egg, the egg is complete. The card therefore shows it first,
  // though the order names the wheat first.
  const ws::UserOrderInfo order = Asking(*HomeOrderPanel::ActiveOrders().front(), {{kWheat, 5}, {kEgg, 1}});
  ASSERT_EQ(HomeCards(), 2u);
  const auto* folded = person.Find("homeOrderPanel/0")->Get<HomeOrderItem>();
  EXPECT_EQ(folded->towItemIcon1->sprite, ItemArt::GetItemSprite(kEgg)) << "what is there comes first";
  EXPECT_EQ(folded->towItemIcon2->sprite, ItemArt::GetItemSprite(kWheat));
  EXPECT_FALSE(person.Sees("homeOrderPanel/0/coinCountText")) << "it unfolds when it can be sent";
  // The point is kept because the card changes its shape later, while the same spot is tapped
  // three times.
  const Vec2 card = Box::Of(person.Find("homeOrderPanel")->Children().First())->OnScreen().Center();
  test.Play(0.5);
  person.TapAt(card);
  Picture("orders-home");
  ASSERT_TRUE(person.Sees("HomeOrderBubble"));
  EXPECT_EQ(Count(kEgg), 4);
  Tap("HomeOrderBubble/orderSlotInfoParent/0/about");
  EXPECT_EQ(person.Read("CommonItemBubble/nameText"), "Wheat");
  Picture("orders-home-name");
  EXPECT_TRUE(person.Sees("HomeOrderBubble"));

  // The goods arrive with no time played before the tap, so the tap still counts for the view in
  // which wheat was missing. After a second the same tap sends, and 6 - 5 = 1 wheat is left.
  Have(kWheat, 6);
  const int coins = Count(kCoinKey);
  person.TapAt(card);
  EXPECT_EQ(Count(kWheat), 6) << "meant to see what is missing";
  test.Play(1);
  EXPECT_EQ(person.Read("homeOrderPanel/0/coinCountText"), std::to_string(Coins(order)));
  person.TapAt(card);
  test.Play(1.5);
  EXPECT_EQ(Count(kWheat), 1);
  EXPECT_EQ(Count(kCoinKey), coins + Coins(order));
  constexpr int kSendOrders = 102;
  EXPECT_EQ(ServerPlayer().Get<server::SeasonPass>().progress.at(kSendOrders), 1) << "an order as any other";
  EXPECT_EQ(OnTheRoof(), "TradingpostWork");
  // The sent card may still hold its place at this moment; without the look at a window the count
  // below could include it.
  LookAtAWindow();
  EXPECT_EQ(HomeCards(), 1u);
  Skip(600);
  EXPECT_EQ(HomeCards(), 2u) << "the next one comes by itself";
}

// Goods that found no room in the barn are fetched from the bubble of a home card. The store stays
// open until the thing that the player came for has been taken.
TEST_F(PlaneOrdersTest, WhatACardAtHomeLacksIsTakenOutOfTheTemporaryStore) {
  constexpr int kCorn = 406;
  // The order of the two counts: the wheat has to fill the barn first, so that the corn ends up in
  // the temporary store as well.
  for (const auto [id, num] : {ItemConf{kWheat, 5000}, ItemConf{kCorn, 4}})  // the barn is full by then
    test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{id, num}}); });
  Have(kWheat, 2);
  const int corn = Count(kCorn);
  // 2 of 5 wheat are there, so the store should offer 3, which it shows as "X3".
  Asking(*HomeOrderPanel::ActiveOrders().front(), {{kWheat, 5}});
  test.Play(0.5);
  Tap("homeOrderPanel/0/button");
  Tap("HomeOrderBubble/orderSlotInfoParent/0/getBtn");
  EXPECT_EQ(person.Read("stashHelp/count"), "X3");
  // The corn is taken first on purpose: it doesn't help the order, so the window must not close
  // after it.
  Tap("StashDialog/grid/1/cell");
  Tap("stashHelp/backButton");
  EXPECT_EQ(Count(kCorn), corn + 2);
  ASSERT_TRUE(person.Sees("StashDialog")) << "they came for the wheat";
  Tap("StashDialog/grid/0/cell");
  Tap("stashHelp/backButton");
  EXPECT_EQ(Count(kWheat), 5);
  EXPECT_FALSE(person.Sees("StashDialog"));
}

// A tap on a card takes finished goods out of the workshop when the order lacks them, and a second
// tap sends the order. Opening the harbor does the same for a ship.
TEST_F(PlaneOrdersTest, WhatLiesFinishedInAWorkshopIsTakenInForTheOrderThatLacksIt) {
  Have(kWheat, 20);
  const Uid bakery = Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid;
  for (int i = 0; i < 3; ++i) UnattendedWork::ProductByUidAndItemId(bakery, kBread);
  test.Play(1);
  Skip(3600);
  ASSERT_EQ(GameManager::BuildTimeManager().FinishedGoods().size(), 3u);
  // Leaves the barn without bread, so whatever is counted below can have come from the bakery
  // alone.
  Have(kBread, 0);
  Asking(*HomeOrderPanel::ActiveOrders().front(), {{kBread, 1}});
  test.Play(0.5);
  Tap("homeOrderPanel/0/button", 0.5);
  EXPECT_EQ(Count(kBread), 1);
  EXPECT_FALSE(Run::Get<ResourceAnimController>().IsCounting()) << "it would fly over the orders";
  EXPECT_FALSE(person.Sees("HomeOrderBubble")) << "nothing is missing";
  test.Play(1);
  Tap("homeOrderPanel/0/button");
  EXPECT_EQ(Count(kBread), 0) << "it was sent";

  // Three breads were baked and one went with the plane, so exactly the two that the ship asks for
  // are left.
  Asking(Order(OrderType::Train, 0), {{kBread, 2}});
  Tap("harborBtn");
  EXPECT_EQ(Count(kBread), 2);
  Picture("orders-taken-in");
}

// The note depends on what is lacking: a crop that takes a night puts the order off until
// tomorrow, while bread doesn't.
TEST_F(PlaneOrdersTest, AnOrderIsForTomorrowWhileWhatItLacksGrowsOverNight) {
  const int pumpkin = Run::Get<server::Content>().sheets.names.Get("pumpkin");
  const ws::UserOrderInfo order = Order(OrderType::Plane, 0);
  Have(kBread, 0);
  // Reads the order and its note anew at each call, since the answer changes with the stock.
  const auto isForTomorrow = [&] {
    return OrderBoard::MeritOf(Now(order)).Str() == LanguageHelper::Text("order_for_tomorrow").Str();
  };
  Have(pumpkin, 2);
  // 2 of 3 pumpkins and no bread are there. With 100 pumpkins further down, the bread alone is
  // lacking.
  Asking(order, {{pumpkin, 3}, {kBread, 1}});
  EXPECT_TRUE(isForTomorrow());
  // At least this order's coins, because other orders on the board may ask for pumpkins as well.
  EXPECT_GE(OrderBoard::CoinsFor(pumpkin), Coins(order));
  Have(pumpkin, 100);
  EXPECT_FALSE(isForTomorrow()) << "bread is made at once";
  EXPECT_EQ(OrderBoard::CoinsFor(pumpkin), 0) << "nobody has to sow any";
}

// Follows the cards by what they stand for, not by their looks. A sent order empties its own
// place, the next one fills that same place, and the rest don't move.
TEST_F(PlaneOrdersTest, OneOrderAfterTheOtherIsSentAndTheOthersKeepTheirPlaces) {
  Have(kWheat, 9);
  // An inactive card counts as an empty Topic instead of being skipped, so that the index in the
  // vector stays the place on the board.
  const auto places = [] {
    std::vector<Topic> orders;
    const ListView& cards = *GameManager::UIModule().FindDialog<PlaneDialog>()->orderContent;
    for (int i = 0; const Object* card = cards.Cell(i); ++i)
      orders.push_back(card->ActiveSelf() ? Box::Of(card)->about : Topic());
    return orders;
  };
  Asking(Order(OrderType::Plane, 1), {{kWheat, 3}});
  const ws::UserOrderInfo order = OpenOn({{kWheat, 4}});
  const int coins = Count(kCoinKey);
  std::vector<Topic> before = places();
  // The answer takes 2 seconds and the tap plays 1.5, so the checks fall into the gap: wheat is
  // already down to 9 - 4 = 5 and the coins are paid, but no next order has come.
  test.web.faults.delay = 2;
  Tap("sendSelfOrderBtn", 1.5);
  album.Add("orders-board-sent");
  EXPECT_EQ(Count(kWheat), 5);
  EXPECT_EQ(Count(kCoinKey), coins + Coins(order));
  before[0] = {};
  EXPECT_EQ(places(), before) << "the next one is on its way";
  test.Play(3);
  // Takes over whatever order has arrived in the first place, so the comparisons from here on are
  // about the other places.
  before[0] = places()[0];
  EXPECT_NE(before[0], Topic());
  EXPECT_EQ(places(), before);
  test.web.faults.delay = 0;
  Tap("PlaneDialog/CloseButton");
  PlaneDialog::ShowDialog(OrderPanelType::Self);
  test.Play(1);
  EXPECT_EQ(places(), before) << "also when the board is opened anew";

  Tap(Card(1));
  Tap("sendSelfOrderBtn");
  EXPECT_EQ(Count(kWheat), 2);
  EXPECT_EQ(Differences(), "");
}

// An order beyond the usual number is added, so the place of the sent one isn't filled again. It
// has to remain as a visible empty place rather than vanish or shrink.
TEST_F(PlaneOrdersTest, APlaceStaysFreeWhereNoOrderFollows) {
  test.server.realm.Do([&] {
    const server::Order extra = server::OrderMaker(ServerPlayer()).Plane();
    // Adding changes the server's side; telling is what brings the order to the client.
    server::TellOrder(ServerPlayer(), server::AddOrder(ServerPlayer(), extra));
  });
  test.Play(0.5);
  Have(kWheat, 9);
  OpenOn({{kWheat, 4}});
  Tap("sendSelfOrderBtn", 0);
  test.Play(4);
  const OrderCell& place = *GameManager::UIModule().FindDialog<PlaneDialog>()->orderContent[0];
  EXPECT_EQ(place.look->CurrentStateName(), "Free");
  EXPECT_TRUE(place.object->Active() && place.object->LocalScale() == Vec3(1));
  EXPECT_FALSE(person.Sees(Card(0)));
  album.Add("orders-board-free");
}

// Goes through the farewell of an order in its sequence: the goods fly to the plane, the pay
// follows, the plane leaves, and then the place changes its order and stays the chosen one.
TEST_F(PlaneOrdersTest, TheNextOrderComesInThePlaceOfASentOneAsSoonAsItsPlaneHasLeft) {
  auto& screen = Run::Get<engine::Window>();
  ASSERT_TRUE(screen.IsOpen() || screen.Open({.size = {640, 360}, .headless = true}));
  Have(kWheat, 9);
  // Puts each order out of reach first, so that just the two set next can be sent. After the first
  // has gone, 9 - 4 = 5 wheat would do for the second one's 3, and still the choice must not jump
  // there.
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 999}});
  Asking(Order(OrderType::Plane, 1), {{kWheat, 3}});
  OpenOn({{kWheat, 4}});
  const auto& board = *GameManager::UIModule().FindDialog<PlaneDialog>();
  const Object& place = *board.orderContent[0]->object;
  const Topic sent = Box::Of(&place)->about;
  const auto isChosen = [&](int card) {
    return board.orderContent[card]->choice->CurrentStateName() == "Chosen";
  };
  Tap("sendSelfOrderBtn", 0);
  ASSERT_TRUE(person.Sees("good"));
  // Checked frame by frame while the goods are on their way: the old order stays in place at full
  // size, and no pay is seen yet.
  while (person.Sees("good")) {
    EXPECT_TRUE(isChosen(0) && !isChosen(1) && Box::Of(&place)->about == sent &&
                place.LocalScale() == Vec3(1));
    EXPECT_FALSE(person.Sees("ResourceFlightNode"));
    test.Frame();
  }
  EXPECT_TRUE(test.PlayUntil([&] { return person.Sees("ResourceFlightNode"); }, 0.1)) << "it is paid";
  album.Add("orders-board-pay");
  const Vec2 window = Run::Get<Canvases>().Window();
  ASSERT_TRUE(test.PlayUntil([&] { return Box::Of(&place)->about != sent; }, 1));
  // The new order may appear once the plane's rectangle begins beyond the window's height.
  EXPECT_GT(Box::Of(board.airplane->object)->OnScreen().y, window.y) << "the plane has left";
  EXPECT_TRUE(test.PlayUntil([&] { return isChosen(0) && !isChosen(1); }, 0.1));
}

// Quick taps after a send must not reach the order that comes next. Choosing a card by hand lifts
// this, even if the tap on send follows a tenth of a second later.
TEST_F(PlaneOrdersTest, ASecondTapSendsNoOrderThatNobodyHasRead) {
  Have(kWheat, 9);
  Asking(Order(OrderType::Plane, 1), {{kWheat, 3}});
  OpenOn({{kWheat, 4}});
  Tap("sendSelfOrderBtn", 0.2);
  for (int tap = 0; tap < 2; ++tap) {
    person.TapAgain();
    test.Play(0.2);
  }
  album.Add("orders-board-unread");
  // The 5 wheat left would have been enough for the card that asks for 3, so it isn't want of
  // goods that stops the taps.
  EXPECT_EQ(Count(kWheat), 5);
  EXPECT_EQ(test.server.game.answered["order.plane.submit"], 1);
  // The card asks for 3, which leaves 5 - 3 = 2.
  Tap(Card(1), 0.1);
  EXPECT_TRUE(person.Tap("sendSelfOrderBtn")) << "the player has picked it";
  test.Play(0.5);
  EXPECT_EQ(Count(kWheat), 2);
}

// With a slow answer the send button disappears until the next order is there. That order is then
// chosen, and later changes to the goods of either card don't move the choice.
TEST_F(PlaneOrdersTest, TheNextOrderIsChosenAlsoOverASlowLineAndNewsLeaveItChosen) {
  Have(kWheat, 20);
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 3}});
  OpenOn({{kWheat, 4}});
  const auto& board = *GameManager::UIModule().FindDialog<PlaneDialog>();
  // Lists each marked card rather than the first, so two marks at the same time fail as well.
  const auto chosen = [&] {
    std::vector<int> places;
    for (int i = 0; const OrderCell* card = board.orderContent[i]; ++i)
      if (card->choice->CurrentStateName() == "Chosen") places.push_back(i);
    return places;
  };
  test.web.faults.delay = 2;
  // Stops a tenth of a second short of the answer, which takes 2.
  Tap("sendSelfOrderBtn", 1.9);
  EXPECT_FALSE(person.Sees("sendSelfOrderBtn")) << "there is nothing to send before the server has answered";
  test.web.faults.delay = 0;
  test.Play(2);
  EXPECT_THAT(chosen(), testing::ElementsAre(0));
  // 20 - 4 = 16 wheat are left, enough for both cards. Sending the first leaves 16 - 9 = 7; the
  // second would have left 14.
  Asking(board.Orders()[0], {{kWheat, 9}});
  Asking(board.Orders()[1], {{kWheat, 2}});
  EXPECT_THAT(chosen(), testing::ElementsAre(0));
  Tap("sendSelfOrderBtn");
  EXPECT_EQ(Count(kWheat), 7);
}

// Sending the last card of a scrolled board must neither jump back to the top nor choose a card
// out of sight.
TEST_F(PlaneOrdersTest, TheCardsStayWhereThePlayerHasScrolledThemWhenOneIsSent) {
  Have(kWheat, 20);
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 4}});
  Tap("tradingBtn");
  const auto& board = *GameManager::UIModule().FindDialog<PlaneDialog>();
  const int last = int(board.Orders().size()) - 1;
  board.orderContent->SetOffset(board.orderContent->Range());
  const Vec2 place = board.orderContent->Offset();
  // Makes sure that there is something to scroll; with all cards in view the comparison below
  // would prove nothing.
  ASSERT_GT(place.y, 0);
  test.Play(1);
  Tap(Card(last));
  Tap("sendSelfOrderBtn");
  test.Play(1);
  EXPECT_EQ(Count(kWheat), 16);
  EXPECT_EQ(board.orderContent->Offset(), place);
  // Looks among the cards that the list holds, and exactly one of them has to be marked.
  const auto cards = board.orderContent->object->GetAllInChildren<OrderCell>();
  EXPECT_EQ(std::ranges::count(cards, "Chosen", [](const auto* c) { return c->choice->CurrentStateName(); }),
            1)
      << "the next one is in sight";
}

// The board must find the one order that can be sent, even at the very end of the list, scroll to
// it and choose it.
TEST_F(PlaneOrdersTest, TheBoardOpensOnWhatCanBeSentAndTellsHowMuchItTakes) {
  Have(kWheat, 5);
  const int64_t last = OrderBoard::OwnOrders().back()->orderid();
  // With 5 wheat, 3 can be met and 999 cannot, so the last order alone is ready.
  for (const auto* order : OrderBoard::OwnOrders())
    Asking(*order, {{kWheat, order->orderid() == last ? 3 : 999}});
  Tap("tradingBtn");
  const ListView& cards = *GameManager::UIModule().FindDialog<PlaneDialog>()->orderContent;
  // Cell gives nothing for a place that isn't shown, so the check after it tells whether the board
  // has scrolled.
  const Object* card = cards.Cell(cards.Find(last));
  ASSERT_TRUE(card) << "it is in sight";
  EXPECT_EQ(card->Get<OrderCell>()->choice->CurrentStateName(), "Chosen");
  EXPECT_EQ(card->Get<OrderCell>()->goodsCounts[0]->text.Str(), "3");
  Tap("sendSelfOrderBtn");
  EXPECT_EQ(Count(kWheat), 2);
}

// The orders all ask for the same 4 wheat, so the pay is the one thing left to decide between
// them.
TEST_F(PlaneOrdersTest, TheBoardOpensOnTheBestPaidOfAllThatCanBeSent) {
  Have(kWheat, 99);
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 4}});
  Tap("tradingBtn");
  const auto& board = *GameManager::UIModule().FindDialog<PlaneDialog>();
  // Stays at -1 if no shown card is marked, and the comparison then fails. Coins are compared
  // instead of places, so two orders with equal pay are both right.
  int most = 0, chosen = -1;
  for (const ws::UserOrderInfo& order : board.Orders()) {
    most = std::max(most, Coins(order));
    const OrderCell* card = board.orderContent[board.orderContent->Find(order.orderid())];
    if (card && card->choice->CurrentStateName() == "Chosen") chosen = Coins(order);
  }
  EXPECT_EQ(chosen, most);
}

// Nothing can be sent when the board opens, so it rests on the first card. The second becoming
// ready, with 3 of 5 wheat, must not pull the choice away.
TEST_F(PlaneOrdersTest, NewsLeaveChosenWhatCannotBeSentYet) {
  Have(kWheat, 5);
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 999}});
  Tap("tradingBtn");
  const auto& board = *GameManager::UIModule().FindDialog<PlaneDialog>();
  Asking(board.Orders()[1], {{kWheat, 3}});
  test.Play(1);
  EXPECT_EQ(board.orderContent[0]->choice->CurrentStateName(), "Chosen") << "they may be about to discard it";
}

// The guard against hasty taps has to end by itself: whoever keeps tapping gets the next order
// sent and isn't scolded for tapping too often.
TEST_F(PlaneOrdersTest, BriskTapsDoNotHoldUpTheNextOrder) {
  Have(kWheat, 99);
  OpenOn({{kWheat, 4}});
  Tap("sendSelfOrderBtn", 0.2);
  const std::vector<ws::UserOrderInfo> orders = GameManager::UIModule().FindDialog<PlaneDialog>()->Orders();
  // Takes the highest order id for the order that has just come, and makes it one that can be
  // sent.
  Asking(*std::ranges::max_element(orders, {}, &ws::UserOrderInfo::orderid), {{kWheat, 4}});
  // Twelve taps at 0.3 seconds give it 3.6 seconds at most; the loop ends early once the second
  // order is answered.
  for (int tap = 0; tap < 12 && test.server.game.answered["order.plane.submit"] < 2; ++tap) {
    person.TapAgain();
    test.Play(0.3);
    // Read is reached only when the tip is in sight.
    EXPECT_FALSE(person.Sees("TipManager/textDescrip") &&
                 person.Read("TipManager/textDescrip") == LanguageHelper::Text("frequent_operation").Str());
  }
  EXPECT_EQ(test.server.game.answered["order.plane.submit"], 2);
}

// Its plane takes off before that, however soon the last order follows the one before.
TEST_F(PlaneOrdersTest, NoFarewellLiesOverTheLevelThatAnOrderBrings) {
  Have(kWheat, 99);
  // Once with a single order and once with two sent shortly after each other, where the second
  // farewell comes late.
  for (const int orders : {1, 2}) {
    const int level = GameManager::PlayerData().Level();
    // One point short of the next level. Each order brings 3, so the first one already crosses the
    // line.
    Have(kExpKey, LevelInfo::GetLevelDataList()[size_t(level)].exp - 1);
    for (const size_t place : {0, 1}) {
      const int64_t id = Order(OrderType::Plane, place).orderid();
      test.server.realm.Do([&] {
        server::EditOrder(ServerPlayer(), id).rewards = {{kCoinKey, 5}, {kExpKey, 3}};
      });
      Asking(Order(OrderType::Plane, place), {{kWheat, 4}});
    }
    OpenOn({{kWheat, 4}});
    for (int sent = 0; sent < orders; ++sent) {
      Tap(Card(sent), 0.1);
      Tap("sendSelfOrderBtn", 0.2);
    }
    int farewells = 0, titles = 0;
    // Ten seconds at 60 frames each, looked at one by one, because an overlap could last for a
    // moment only.
    for (int frame = 0; frame < 60 * 10; ++frame, test.Frame()) {
      const bool isTold = person.Sees("TipManager/textDescrip"), isNew = person.Sees("UpgradeLevelDialog");
      farewells += isTold;
      titles += isNew;
      ASSERT_FALSE(isTold && isNew) << orders << " orders, frame " << frame;
    }
    // Without these two counts the loop would also pass if neither the tip nor the new level had
    // shown up.
    EXPECT_GT(farewells, 0);
    EXPECT_GT(titles, 0) << orders;
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
  }
}

// A sent card vanishes at once, but its place goes on catching taps until the row has closed up.
// Then the next card stands where the first one was.
TEST_F(HomeCardsTest, TheOrdersAtHomeCloseUpOnceOneHasLeft) {
  Have(kWheat, 9);
  Asking(*HomeOrderPanel::ActiveOrders().front(), {{kWheat, 5}});
  test.Play(1);
  const auto place = [&](size_t card) {
    return Box::Of(person.Find("homeOrderPanel")->GetAllInChildren<HomeOrderItem>()[card]->object)
        ->OnScreen()
        .x;
  };
  const size_t cards = HomeCards();
  ASSERT_GE(cards, 2);
  const float first = place(0);
  const Vec2 sent = Box::Of(person.Find("homeOrderPanel/0/button"))->OnScreen().Center();
  person.TapAt(sent);
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("homeOrderPanel/0/button")) << "it looks sent at once";
  // These taps come 0.5 and 0.9 seconds after the send. Each has to be caught by something on the
  // screen, and neither may send a second order.
  for (const double wait : {0.4, 1.}) {
    EXPECT_TRUE(engine::Run::Get<Canvases>().Touched(sent)) << "what lies behind isn't meant";
    person.TapAt(sent);
    test.Play(wait);
  }
  // 9 - 5 = 4: one order and no more.
  EXPECT_EQ(Count(kWheat), 4);
  test.Play(1);
  ASSERT_EQ(HomeCards(), cards - 1);
  EXPECT_NEAR(place(0), first, 1);
}

// Two ways for an order to leave are compared on the same row: a discarded one goes without a
// sign, a sent one shows a tick that is gone after two seconds.
TEST_F(HomeCardsTest, OnlyASentOrderLeavesATickAtHome) {
  Have(kWheat, 9);
  const size_t cards = HomeCards();
  OrderManager& orders = GameManager::OrderManager();
  for (const bool isSent : {false, true}) {
    const int64_t first = Asking(*HomeOrderPanel::ActiveOrders().front(), {{kWheat, 5}}).orderid();
    test.Play(1);
    isSent ? orders.SubmitPlaneOrder(first, {}, nullptr) : orders.RefreshPlaneOrder(first);
    test.Play(1);
    EXPECT_EQ(person.Sees("homeOrderPanel/0/sent"), isSent);
    // Checked for the discarded order alone, since a sent card keeps its place while the tick is
    // shown.
    if (!isSent) EXPECT_EQ(HomeCards(), cards - 1) << "the others close up at once";
    test.Play(1);
    EXPECT_FALSE(person.Sees("homeOrderPanel/0/sent")) << "it has been read";
    // Closes the row up again, so that the second round starts with a proper first card.
    LookAtAWindow();
  }
}

// Uses the plain fixture on purpose, so the home orders without a card are still waiting. One of
// them takes the free place after the tick, which keeps the count at two.
TEST_F(PlaneOrdersTest, AnOrderThatHadNoRoomAtHomeComesOnceTheTickHasBeenRead) {
  Have(kWheat, 9);
  const int64_t first = Asking(*HomeOrderPanel::ActiveOrders().front(), {{kWheat, 5}}).orderid();
  test.Play(1);
  ASSERT_EQ(HomeCards(), 2u);
  GameManager::OrderManager().SubmitPlaneOrder(first, {}, nullptr);
  test.Play(1);
  EXPECT_TRUE(person.Sees("homeOrderPanel/0/sent"));
  test.Play(1.5);
  EXPECT_TRUE(person.Sees("homeOrderPanel/0/animNode"));
  EXPECT_EQ(HomeCards(), 2u);
}

// Sends the first card and taps again after different waits, to find out whether the second tap
// hits what the player saw there. It must send either the next order or, while the row is moving,
// nothing.
TEST_F(HomeCardsTest, ATapSendsTheOrderThatWasSeenThere) {
  // Gives the first two home orders 3 and 6 wheat and ends their waiting time; the others are left
  // as they are. The sum serves as the counter, so it stops at 6.
  const auto fill = [&] {
    int wheat = 0;
    test.server.realm.Do([&] {
      for (const auto* order : GameManager::OrderManager().GetOrderList(OrderType::Plane)) {
        if (!IsHomeOrder(order->diff()) || wheat == 6) continue;
        server::Order& own = server::EditOrder(ServerPlayer(), order->orderid());
        own.finish = 0;
        own.goods = {{kWheat, wheat += 3}};
        server::TellOrder(ServerPlayer(), own);
      }
    });
  };
  // The number as written on the card, because the test is about what the player has seen and not
  // about what the managers hold.
  const auto asked = [&](int card) {
    const Object* shown = person.Find(fmt::format("homeOrderPanel/{}", card));
    return std::stoi(shown->Get<HomeOrderItem>()->oneCount->text.Str());
  };
  constexpr double kClosesUp = 2;
  // Before 2 seconds the second card is tapped in its old place. After that the row has closed up,
  // and the place of the first card is tapped instead.
  for (const double wait : {0.45, 0.5, 0.55, 0.65, 0.95, kClosesUp, 3.1, 3.3, 5.}) {
    SCOPED_TRACE(wait);
    // Filled up again in each round, so that the difference to 90 is what this round has spent.
    Have(kWheat, 90);
    fill();
    test.Play(4);
    ASSERT_EQ(HomeCards(), 2u);
    const int first = asked(0), next = asked(1);
    const Rect place =
        Box::Of(person.Find(fmt::format("homeOrderPanel/{}/button", wait < kClosesUp ? 1 : 0)))->OnScreen();
    person.Tap("homeOrderPanel/0");
    test.Play(wait);
    person.TapAt({place.Right() - 5, place.Center().y});
    test.Play(1);
    const int spent = 90 - Count(kWheat);
    // Usually 3 + 6 = 9 wheat are spent. At exactly 2 seconds the row is closing up, and the
    // second tap may not count, so just the first card's share is gone.
    EXPECT_EQ(spent, first + (wait == kClosesUp ? 0 : next));
  }
}

// Who waits for the last piece taps what asks for it.
TEST_F(PlaneOrdersTest, AnOrderWhoseGoodsHaveJustComeIsntSent) {
  Have(kWheat, 4);
  OpenOn({{kWheat, 5}});
  test.Play(1);
  const Vec2 send = Box::Of(person.Find("sendSelfOrderBtn"))->OnScreen().Center();
  // No time passes between the last wheat and the tap. The same tap a second later does send, and
  // takes all 5.
  Have(kWheat, 5);
  person.TapAt(send);
  test.Play(1);
  EXPECT_EQ(Count(kWheat), 5);
  person.TapAt(send);
  test.Play(1);
  EXPECT_EQ(Count(kWheat), 0);
}

// Taps that were meant for a window can arrive after it has closed. For a short while the card
// below ignores them, and a second later it works again.
TEST_F(PlaneOrdersTest, ATapForAWindowSendsNoOrderThatLayBelow) {
  Have(kWheat, 9);
  Asking(*HomeOrderPanel::ActiveOrders().front(), {{kWheat, 5}});
  // Measured before the window covers the card.
  const Vec2 card = Box::Of(person.Find("homeOrderPanel")->Children().First())->OnScreen().Center();
  PlaneDialog::ShowDialog(OrderPanelType::Self);
  test.Play(1);
  GameManager::UIModule().CloseAllDialogs();
  // These taps come 0, 0.1 and 0.2 seconds after the closing.
  for (int tap = 0; tap < 3; ++tap) {
    person.TapAt(card);
    test.Play(0.1);
  }
  test.Play(1);
  EXPECT_EQ(Count(kWheat), 9);
  person.TapAt(card);
  test.Play(1);
  EXPECT_EQ(Count(kWheat), 4);
}

TEST_F(PlaneOrdersTest, WhoHasClosedAWindowMaySendAnOrderAtOnce) {
  Have(kWheat, 9);
  const Vec2 beside(20, 500);
  const std::function<void()> ways[] = {
      [&] { EXPECT_TRUE(person.Tap("PlaneDialog/CloseButton")); },
      [&] { person.PressBack(); },
      [&] { person.TapAt(beside); },
  };
  for (int way = 0; way < 3; ++way) {
    // Repeated in each round, because a sent order makes room for one with other goods.
    for (const auto* order : HomeOrderPanel::ActiveOrders()) Asking(*order, {{kWheat, 3}});
    LookAtAWindow();
    test.Play(1);
    const Vec2 card = Box::Of(person.Find("homeOrderPanel/0"))->OnScreen().Center();
    PlaneDialog::ShowDialog(OrderPanelType::Self);
    test.Play(1);
    ways[way]();
    EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
    test.Play(0.8);
    person.TapAt(card);
    test.Play(1);
    // Each way sends one order of 3, so 6, 3 and 0 wheat are left in turn.
    EXPECT_EQ(Count(kWheat), 6 - 3 * way) << way;
  }
}

// While another window covers the board, the chosen order leaves and a new one takes over. The
// first tap after the closing must not send it, the second may.
TEST_F(PlaneOrdersTest, AnOrderThatHasComeBehindAWindowHasToBeRead) {
  Have(kWheat, 50);
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 3}});
  Tap("tradingBtn");
  const Vec2 send = Box::Of(person.Find("sendSelfOrderBtn"))->OnScreen().Center();
  const auto& board = *GameManager::UIModule().FindDialog<PlaneDialog>();
  // Closes the covering window once by its button and once by the back key, as both have to start
  // the pause.
  for (const bool isKey : {false, true}) {
    StashDialog::ShowDialog(StashType::Crop);
    test.Play(1);
    // The sheet knows which order it shows, so the chosen order is found through it and not
    // through the marks on the cards. The value is copied when the lambda is made and stays the
    // same while it searches.
    const auto isChosen = [about = Box::Of(board.sheet)->about](const ws::UserOrderInfo& order) {
      return about == Topic(order.orderid());
    };
    GameManager::OrderManager().SubmitPlaneOrder(std::ranges::find_if(board.Orders(), isChosen)->orderid());
    test.Play(3);
    // Counted after the first send has been answered, so only the taps below can add to it.
    const int sent = test.server.game.answered["order.plane.submit"];
    isKey ? person.PressBack() : void(person.Tap("StashDialog/CloseButton"));
    for (const int more : {0, 1}) {
      person.TapAt(send);
      test.Play(1);
      EXPECT_EQ(test.server.game.answered["order.plane.submit"], sent + more) << isKey;
    }
  }
}

// The answer may take hours in a tunnel.
TEST_F(PlaneOrdersTest, AnOrderThatIsBeingReplacedIsNotDelivered) {
  Have(kWheat, 9);
  const ws::UserOrderInfo order = Asking(*HomeOrderPanel::ActiveOrders()[0], {{kWheat, 5}});
  test.Play(1);
  // Keeps the request to replace the order unanswered while the card is tapped. The card is still
  // there to be hit, but its order is on the way out.
  test.web.faults.delay = 3;
  GameManager::OrderManager().RefreshPlaneOrder(order.orderid());
  EXPECT_TRUE(person.Tap("homeOrderPanel/0"));
  // Longer than the delay of 3 seconds, so a delivery that was merely late would show up too.
  test.Play(8);
  EXPECT_EQ(Count(kWheat), 9);
}

// Four orders are sent in quick succession, and each has to be answered before the next. The plane
// has to get from one departure to the next without a visible jump.
TEST_F(PlaneOrdersTest, WhoSendsOneOrderAfterTheOtherIsServedAsFastAsTheyTap) {
  Have(kWheat, 99);
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 4}});
  OpenOn({{kWheat, 4}});
  const Box& plane = *Box::Of(GameManager::UIModule().FindDialog<PlaneDialog>()->airplane->object);
  const Vec2 window = Run::Get<Canvases>().Window();
  for (const int sent : {1, 2, 3, 4}) {
    if (sent > 1) Tap(Card(sent - 1), 0.1);
    Tap("sendSelfOrderBtn", 0);
    // The pauses alternate between 1 and 1.4 seconds, so that the next send meets the plane at
    // different points of its flight.
    for (const double next = Run::Get<Clock>().Time() + (sent % 2 ? 1 : 1.4);
         Run::Get<Clock>().Time() < next;) {
      const Rect before = plane.OnScreen();
      test.Frame();
      // Compared only if the plane was within the window before the frame. Outside, it may be put
      // back to its start at once; inside, a tenth of the window's height per frame is the limit.
      if (before.y < window.y)
        EXPECT_LT(glm::distance(plane.OnScreen().Center(), before.Center()), window.y / 10) << "it leaps";
    }
    EXPECT_EQ(test.server.game.answered["order.plane.submit"], sent);
  }
}

// Lets wheat fly off from the middle of the plane and then looks where its counter appears: it
// must not cover the plane.
TEST_F(PlaneOrdersTest, APlaneTakesOffBesideTheCountersOfWhatWasPaid) {
  OpenOn({{kWheat, 4}});
  const Rect plane = Box::Of(GameManager::UIModule().FindDialog<PlaneDialog>()->airplane->object)->OnScreen();
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kWheat, 2}}, .addData = AddData::Done, .startPos = plane.Center()});
  test.Play(0.5);
  const auto* counter = Run::Get<ResourceAnimController>().GetResourceBar(BarContents::KindFor(kWheat));
  // A counter that isn't shown would pass the next check for no reason.
  ASSERT_TRUE(counter->object->Active());
  EXPECT_FALSE(Box::Of(counter->object)->OnScreen().Overlaps(plane));
}

// The hand has to go as well as come: 3 wheat are too few for an order of 4, then it is ready,
// then it isn't again.
TEST_F(PlaneOrdersTest, ATasksHandPointsAtSendOnlyWhileTheGoodsAreThere) {
  OpenOn({{kWheat, 4}});
  GameManager::TaskModule().AddArrow(*person.Find("sendSelfOrderBtn"));
  for (const int wheat : {3, 4, 3}) {
    Have(kWheat, wheat);
    test.Play(0.5);
    EXPECT_EQ(person.Sees("TaskArrow/anim"), wheat == 4);
  }
}

// Keeps tapping the same spot of the screen while a new level is due. The dialog must still be
// there to confirm afterwards, not closed by a tap meant for an order.
TEST_F(PlaneOrdersTest, ATapForTheNextOrderClosesNoNewLevelUnseen) {
  Have(kWheat, 99);
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 4}});
  OpenOn({{kWheat, 4}});
  const Vec2 send = Box::Of(person.Find("sendSelfOrderBtn"))->OnScreen().Center();
  const int exp = LevelInfo::GetLevelDataList()[size_t(GameManager::PlayerData().Level())].exp;
  // Gives exactly the experience that is lacking for the next level, whatever the player has by
  // now.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, exp - Count(kExpKey)}}); });
  for (int tap = 0; tap < 12; ++tap) {
    person.TapAt(send);
    test.Play(0.7);
  }
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog/confirm", 5)) << "it comes after the last order";
}

// The second card is chosen though it can't be sent without eggs, while the first could. A change
// to a ship's order must not bring the choice back to the first.
TEST_F(PlaneOrdersTest, TheChosenOrderShowsItsGoodsAndNewsOfAShipLeaveItChosen) {
  Have(kWheat, 9);
  Have(kEgg, 0);
  OpenOn({{kWheat, 4}});
  Asking(Order(OrderType::Plane, 1), {{kEgg, 7}});
  Tap(Card(1));
  Asking(Order(OrderType::Train, 0), {{kWheat, 1}});
  test.Play(0.5);
  EXPECT_EQ(person.Find("orderInfoContent/0")->Get<OrderCellItem>()->icon->sprite,
            ItemArt::GetItemSprite(kEgg));
}

// Goods that several orders want are marked on the cards that would come off badly. The panel also
// follows a tap on another card while a plane is still leaving.
TEST_F(PlaneOrdersTest, ThePanelTellsOfTheChosenOrderAtOnceAndTheCardsWhoElseWantsItsGoods) {
  Have(kWheat, 9);
  Have(kEgg, 9);
  // The chosen order takes 4 of the 9 wheat, and the 5 that are left are too few for this card's
  // 6.
  Asking(Order(OrderType::Plane, 1), {{kWheat, 6}, {kEgg, 7}});
  Asking(Order(OrderType::Train, 0), {{kWheat, 6}});
  OpenOn({{kWheat, 4}});
  EXPECT_TRUE(person.Sees(Card(1, "goodsMarks"))) << "there is wheat for only one of them";
  EXPECT_FALSE(person.Sees(Card(0, "goodsMarks")));
  EXPECT_EQ(person.Read(Card(1, "noteText")), "Wants this too");
  EXPECT_EQ(person.Read("orderInfoContent/0/rivalsText"), "3 want it") << "one is a ship";
  Picture("orders-board-rivals");
  Tap("sendSelfOrderBtn", 0);
  EXPECT_TRUE(person.Tap(Card(1)));
  // One frame has to be enough; the panel doesn't wait for the flight to end.
  test.Frame();
  EXPECT_EQ(person.Find("orderInfoContent/1")->Get<OrderCellItem>()->icon->sprite,
            ItemArt::GetItemSprite(kEgg));
}

// An order of the builders is worth three times its gift on their day. The board announces this a
// day ahead with the plain amount, and shows the tripled one on the day.
TEST_F(PlaneOrdersTest, TheBoardTellsTheDayBeforeWhoGivesThreeTimesAsMuch) {
  const int64_t id = Asking(Order(OrderType::Plane, 1), {{kWheat, 1}}).orderid();
  test.server.realm.Do([&] {
    // Makes an ordinary order one of the builders: the sender is kept in diff, and the material
    // coins come first, so they are the first pay text.
    server::Order& order = server::EditOrder(ServerPlayer(), id);
    order.diff = int(server::Sender::Builders);
    order.rewards = {{kMaterialCoinKey, 4}, {kCoinKey, 10}};
    server::TellOrder(ServerPlayer(), order);
  });
  Have(kWheat, 1);
  const int before = Count(kMaterialCoinKey);
  const auto open = [&] {
    Tap("tradingBtn");
    Tap(Card(1));
    Picture("orders-board-day");
    return person.Read("PlaneDialog/meritText") + " " + Pay(1, 0);
  };
  EXPECT_EQ(open(), "Send tomorrow: ×3 4");
  Tap("meritBtn");
  // The weekday is worked out for two hours ahead, the same span that is skipped below. The
  // pattern leaves room for other words before the day, but not for a comma.
  EXPECT_THAT(
      person.Read("AchievementDescBubble/desText"),
      testing::ContainsRegex(
          "the builders on [^,]*" +
          LanguageHelper::Text(fmt::format("weekday_{}", WeekdayAt(DateUtil::NewDate() + 2 * 3600))).Str()));
  Picture("orders-board-days");
  GameManager::UIModule().CloseAllDialogs();
  Skip(2 * 3600);  // the builders' day has begun
  GameManager::UIModule().CloseAllDialogs();
  EXPECT_EQ(open(), "Triple gift today 12");
  Tap("sendSelfOrderBtn");
  // 3 × 4 = 12 are really paid, as the card has promised.
  EXPECT_EQ(Count(kMaterialCoinKey), before + 12);
}

// Five orders ask for one to five goods, and each card must show its own in the given order, with
// no spare icon left on.
TEST_F(PlaneOrdersTest, ACardOnTheBoardShowsEachOfTheGoodsThatItsOrderWants) {
  // Wheat comes twice, so the last card has to show it twice instead of merging the two.
  const std::vector<int> goods{kWheat, kEgg, kBread, kMilk, kWheat};
  for (size_t kinds = 1; kinds <= goods.size(); ++kinds) {
    std::vector<server::OrderGoods> asked;
    for (size_t i = 0; i < kinds; ++i) asked.push_back({goods[i], 3});
    Asking(Order(OrderType::Plane, kinds - 1), asked);
  }
  Tap("tradingBtn");
  Picture("orders-board-kinds");
  for (size_t kinds = 1; kinds <= goods.size(); ++kinds) {
    std::vector<std::string> shown, wanted;
    const auto* card = person.Find(fmt::format("PlaneDialog/orderContent/{}", kinds - 1))->Get<OrderCell>();
    for (const Part<Image>& icon : card->goodsIcons)
      if (icon->object->Active()) shown.push_back(icon->sprite);
    for (size_t i = 0; i < kinds; ++i) wanted.push_back(ItemArt::GetItemSprite(goods[i]));
    EXPECT_EQ(shown, wanted);
  }
}

// The order is changed on the server without telling the client. The fetch that follows has to
// bring the new goods to the board that is already open.
TEST_F(PlaneOrdersTest, TheOpenBoardFollowsTheServersState) {
  const ws::UserOrderInfo order = OpenOn({{kWheat, 4}});
  test.server.realm.Do(
      [&] { server::EditOrder(ServerPlayer(), order.orderid()).goods = {{.item = kEgg, .count = 7}}; });
  GameManager::BuildDataModule().GetUserAssetRespData();
  test.Play(1);
  EXPECT_EQ(person.Find("orderInfoContent/0")->Get<OrderCellItem>()->icon->sprite,
            ItemArt::GetItemSprite(kEgg));
}

// Sending starts the flight on the roof, which is seen after the board has been closed. Four
// seconds later another animation has to play.
TEST_F(PlaneOrdersTest, ThePlaneOnTheRoofFliesOffWithEachOrderAndThenIdlesAgain) {
  LookAt(Post().Position());
  album.Add("orders-post");
  Have(kWheat, 9);
  OpenOn({{kWheat, 4}});
  Tap("sendSelfOrderBtn");
  Tap("PlaneDialog/CloseButton");
  test.Play(0.4);
  album.Add("orders-post-flight");
  EXPECT_EQ(OnTheRoof(), "TradingpostWork");
  test.Play(4);
  EXPECT_NE(OnTheRoof(), "TradingpostWork");
}

// The stock is shared out among the slots in turn, and the popup sums up what is lacking. Closing
// the popup keeps the order, buying sends it.
TEST_F(PlaneOrdersTest, AShortfallIsBoughtOnceAlsoOfGoodsThatComeTwice) {
  Have(kWheat, 2);
  Have(kEgg, 3);
  Have(kMilk, 1);
  // Wheat is asked for twice, 3 + 4 = 7, with 2 there. The first slot uses up both, so the later
  // one shows 0 of 4, and 5 have to be bought.
  const ws::UserOrderInfo order = OpenOn({{kWheat, 3}, {kEgg, 2}, {kWheat, 4}, {kMilk, 1}});
  EXPECT_EQ(person.Read("orderInfoContent/2/itemNumText"), "<color=#D0370E>0</color>/4");
  Picture("orders-board");
  Tap("orderInfoContent/1/cell");
  Picture("orders-board-bubble");
  EXPECT_TRUE(person.Sees("TradingItemBubble/sourceJumpBtn"));
  Tap("sendSelfOrderBtn");
  Tap("OrderMaterialPopup/CloseButton");
  EXPECT_EQ(Now(order).orderid(), order.orderid());

  Tap("sendSelfOrderBtn");
  EXPECT_EQ(person.Read("OrderMaterialPopup/items/0/count"), "5");
  Tap("OrderMaterialPopup/buy");
  EXPECT_EQ(Now(order).orderid(), 0);
  // 200 gems less 5 for the wheat make 195; the wheat is used up, and 3 - 2 = 1 egg is left.
  EXPECT_EQ(std::vector({Count(kDiamondKey), Count(kWheat), Count(kEgg)}), std::vector({195, 0, 1}));
}

// The order is added last and still has to stand on the first card, with power as the first thing
// it pays.
TEST_F(PlaneOrdersTest, AnOrderOfAnExpeditionComesFirstAndPaysPower) {
  test.server.realm.Do([&] {
    const server::Order plane = server::OrderMaker(ServerPlayer()).PlaneForPower();
    server::TellOrder(ServerPlayer(), server::AddOrder(ServerPlayer(), plane));
  });
  Tap("tradingBtn");
  Tap(Card(0));
  Picture("orders-board-event");
  EXPECT_TRUE(person.Sees(Card(0, "activityTag")));
  EXPECT_TRUE(person.Sees("isLandPowerText"));
  EXPECT_EQ(person.Read("isLandPowerText"), Pay(0, 0)) << "what it is sent for stands first";
}

// A discarded order can come back in two ways, by waiting out its time or by paying gems, and both
// are gone through on the same place.
TEST_F(PlaneOrdersTest, ADiscardedOrderComesAnewByTimeOrForGems) {
  const ws::UserOrderInfo order = OpenOn({{kWheat, 999}});
  Discard();
  ASSERT_TRUE(person.Sees("orderChange"));
  Picture("orders-board-waiting");
  Skip(SecondsLeft(Now(order)));
  EXPECT_TRUE(person.Sees("sendSelfOrderBtn"));
  // The goods are new as well: the 999 belonged to the order that was thrown away.
  EXPECT_LT(Now(order).slots(0).itemnum(), 999);

  Discard();
  // Read before the purchase, because the text goes away with the waiting order.
  const int price = std::stoi(person.Read("orderChange/costText"));
  Tap("orderChange/finishBtn");
  EXPECT_EQ(person.Find("SlotExpansionDialog/icon")->Get<Image>()->sprite, "plane");
  Tap("SlotExpansionDialog/ok");
  EXPECT_FALSE(Waits(Now(order)));
  EXPECT_EQ(Count(kDiamondKey), 200 - price);
}

TEST_F(PlaneOrdersTest, ATapTooManyOnSendBuysNoTime) {
  OpenOn({{kWheat, 999}});
  // Measured before the discard, since the button gives way to the one that costs gems. The middle
  // of that one must lie elsewhere, or a repeated tap would buy.
  const Rect send = Box::Of(person.Find("sendSelfOrderBtn"))->OnScreen();
  Discard();
  EXPECT_FALSE(send.Contains(Box::Of(person.Find("orderChange/finishBtn"))->OnScreen().Center()));
}

// The next order has to be on its card the moment the time is up, even if any answer from then on
// takes 5 seconds and the player is looking at another card.
TEST_F(PlaneOrdersTest, ANewOrderIsThereInTimeThoughAnotherIsChosenAndTheLineIsSlow) {
  const ws::UserOrderInfo order = OpenOn({{kWheat, 999}});
  Discard();
  Tap(Card(1));
  EXPECT_FALSE(person.Sees(Card(0, "payTexts")));
  test.web.faults.delay = 5;
  Skip(SecondsLeft(Now(order)));
  EXPECT_TRUE(person.Sees(Card(0, "payTexts")));
  test.web.faults.delay = 0;
  // Lets answers that were held up by the delay arrive before the test ends.
  test.Play(6);
}

// Between the discard and its answer the buttons can still be tapped, but they must not send the
// old order, though 9 wheat would be enough for its 4.
TEST_F(PlaneOrdersTest, ADiscardedOrderIsNotSentBeforeTheNextOneComes) {
  Have(kWheat, 9);
  const ws::UserOrderInfo order = OpenOn({{kWheat, 4}});
  test.web.faults.delay = 3;
  Discard();
  for (const char* button : {"refreshOrderBtn", "sendSelfOrderBtn"}) {
    ASSERT_TRUE(person.Tap(button));
    test.Play(0.5);
  }
  EXPECT_EQ(Count(kWheat), 9);
  test.web.faults.delay = 0;
  test.Play(4);
  // The discard itself has gone through once its answer has come.
  EXPECT_TRUE(Waits(Now(order)));
}

// Counts, over 100 frames, how often an icon that flies in lies with its middle on the written
// title. Fewer than 9 such sightings are allowed.
TEST_F(PlaneOrdersTest, GainsStayOverTheTitleOnlyForAMoment) {
  Have(kWheat, 4);
  OpenOn({{kWheat, 4}});
  const auto texts = person.Find("PlaneDialog")->GetAllInChildren<Text>();
  const auto title = std::ranges::find(texts, "title", &Text::skin);
  ASSERT_NE(title, texts.end());
  // The part that is really written, not the whole box of the text, which may be wider.
  const Rect name = UIUtil::WrittenPart(**title);
  Tap("sendSelfOrderBtn");
  int seen = 0, hidden = 0;
  for (int frame = 0; frame < 100; ++frame) {
    test.Frame();
    for (const Object* icon : ClearWay::Sky().Children()) {
      if (!icon->Active()) continue;
      ++seen;
      hidden += name.Contains(Box::Of(icon)->OnScreen().Center());
    }
  }
  EXPECT_LT(hidden, 9);
  // Shows that something did fly; otherwise nothing hidden would mean nothing at all.
  EXPECT_GT(seen, 0);
}

// The flying goods have to look like those on the panel, within a quarter of their width, and to
// be drawn above the sheet.
TEST_F(PlaneOrdersTest, GoodsAreSeenOverTheirCardOnTheWayToThePlane) {
  Have(kWheat, 4);
  OpenOn({{kWheat, 4}});
  const float shown = Box::Of(person.Find("orderInfoContent/0/icon"))->OnScreen().width;
  ASSERT_TRUE(person.Tap("sendSelfOrderBtn"));
  ASSERT_TRUE(person.Sees("good"));
  const Object& good = *person.Find("good");
  EXPECT_NEAR(Box::Of(&good)->OnScreen().width, shown, shown / 4);
  const auto layers = engine::Run::Get<engine::Canvases>().InOrder(false);
  // The place of a thing's canvas in the drawing order; the higher number lies on top.
  const auto layerOf = [&](const Object& thing) {
    return std::ranges::find(layers, thing.GetInParent<engine::Canvas>()) - layers.begin();
  };
  EXPECT_GT(layerOf(good), layerOf(*person.Find("PlaneDialog/sheet")));
}

// The popup that sells the lacking goods also offers to ask friends, but no longer once the order
// is marked as asked.
TEST_F(PlaneOrdersTest, WhoLacksGoodsCanAskFriendsWhereTheyAreSold) {
  const ws::UserOrderInfo order = OpenOn({{kWheat, 99}});
  Tap("sendSelfOrderBtn");
  Picture("orders-shortfall");
  Tap("OrderMaterialPopup/ask");
  EXPECT_EQ(StateOf(Now(order)), OrderCommonState::RequestedHelp);
  Tap("sendSelfOrderBtn");
  EXPECT_FALSE(person.Sees("OrderMaterialPopup/ask")) << "they have been asked";
}

// The request for help and the delivery leave one right after the other, with no frame between.
// Whatever order the answers come in, client and server must agree in the end.
TEST_F(PlaneOrdersTest, AnOrderThatIsSentRightAfterAskingForHelpIsGone) {
  const ws::UserOrderInfo order = OpenOn({{kWheat, 1}});
  GameManager::OrderHelpModule().SendAskFriendHelpOrder(order.orderid(), 0, OrderType::Plane);
  GameManager::OrderManager().SubmitPlaneOrder(order.orderid(), {}, nullptr);
  test.Play(2);
  EXPECT_EQ(Differences(), "");
}

// Choosing the first card again and tapping a tenth of a second later must not use up a second
// request for an order that already waits for help.
TEST_F(PlaneOrdersTest, WhoChoosesAndAsksQuicklyAsksNotTwiceForAnOrder) {
  Asking(Order(OrderType::Plane, 1), {{kWheat, 99}});
  OpenOn({{kWheat, 99}});
  Tap("askForHelpBtn");
  Tap(Card(1));
  const int requests = GameManager::OrderHelpModule().GetTradingHelpNumber().first;
  Tap(Card(0), 0.1);
  Tap("askForHelpBtn");
  EXPECT_EQ(GameManager::OrderHelpModule().GetTradingHelpNumber().first, requests);
  EXPECT_EQ(Differences(), "");
}

// Follows a helped order to its end: asking, being filled, thanking and sending. The player's own
// wheat stays untouched, and the order pays half.
TEST_F(PlaneOrdersTest, ANeighbourFillsAnOrderAndIsThanked) {
  Have(kWheat, 1);
  const ws::UserOrderInfo order = OpenOn({{kWheat, 5}});
  const int requests = GameManager::OrderHelpModule().GetTradingHelpNumber().first, coins = Count(kCoinKey);
  Tap("askForHelpBtn");
  // A second tap for the same order costs nothing, so the number of requests falls by one and not
  // by two.
  Tap("askForHelpBtn");
  EXPECT_EQ(GameManager::OrderHelpModule().GetTradingHelpNumber().first, requests - 1);

  Skip(kNeighbourComes);
  ASSERT_TRUE(person.WaitFor(Card(0, "mailTag")));
  Picture("orders-board-helped");
  const std::string helper = NicknameOf(Now(order).userinfo());
  EXPECT_EQ(person.Read(Card(0, "personNameText")), helper);
  EXPECT_EQ(person.Read("PlaneDialog/customerText"), "Filled by " + helper);
  Tap(Card(0, "mailTag"));
  EXPECT_EQ(StateOf(Now(order)), OrderCommonState::Thankful);
  Tap("sendSelfOrderBtn");
  EXPECT_EQ(Count(kWheat), 1);
  // Halved in whole numbers: an order of 25 coins would pay 12.
  const int paid = coins + Coins(order) / 2;
  EXPECT_EQ(Count(kCoinKey), paid);
  EXPECT_TRUE(person.WaitUntil([&] { return person.Read("coin/number") == std::to_string(paid); }, 4))
      << "the open window keeps no pay back";
}

// Thanks and delivery are both under way when their answers come back a second later. Neither
// answer may bring the order back to life.
TEST_F(PlaneOrdersTest, AnOrderThatWasSentStaysAwayWhateverComesLate) {
  Have(kWheat, 1);
  const ws::UserOrderInfo order = OpenOn({{kWheat, 5}});
  Tap("askForHelpBtn");
  Skip(kNeighbourComes);
  ASSERT_TRUE(person.WaitFor(Card(0, "mailTag")));
  test.web.faults.delay = 1;
  EXPECT_TRUE(person.Tap(Card(0, "mailTag")));
  EXPECT_TRUE(person.Tap("sendSelfOrderBtn"));
  test.Play(4);
  EXPECT_EQ(GameManager::OrderManager().GetOrderById(order.orderid()), nullptr);
  EXPECT_EQ(Differences(), "");
}

// The news of a filled order and the departure of another meet without a frame between them.
// Taking the one away must not lose the other's new state.
TEST_F(PlaneOrdersTest, ANeighboursHelpIsSeenThoughAnotherOrderLeavesAtThatMoment) {
  Have(kWheat, 1);
  const int64_t leaving = Asking(Order(OrderType::Plane, 1), {{kWheat, 1}}).orderid();
  const int64_t helped = Order(OrderType::Plane, 2).orderid();
  test.server.realm.Do([&] {
    server::Order& order = server::EditOrder(ServerPlayer(), helped);
    order.state = OrderCommonState::ReapHelp;
    server::TellOrder(ServerPlayer(), order);
  });
  GameManager::OrderManager().SubmitPlaneOrder(leaving, {}, nullptr);
  test.Play(2);
  EXPECT_EQ(Differences(), "");
}

// When a neighbour fills the first order, that one and the third can be sent, while the second,
// which the player has chosen, can't. The choice must stay on the second all the same.
TEST_F(PlaneOrdersTest, TheChosenOrderStaysChosenWhenANeighbourFillsAnother) {
  Have(kWheat, 1);
  OpenOn({{kWheat, 5}});
  const auto& board = *GameManager::UIModule().FindDialog<PlaneDialog>();
  const ws::UserOrderInfo unwanted = Asking(board.Orders()[1], {{kWheat, 999}});
  const ws::UserOrderInfo ready = Asking(board.Orders()[2], {{kWheat, 1}});
  Tap("askForHelpBtn");
  Tap(Card(1));
  ASSERT_FALSE(person.Sees(Card(0, "mailTag")));
  Skip(kNeighbourComes);
  ASSERT_TRUE(person.WaitFor(Card(0, "mailTag")));
  test.Play(0.5);
  Album::Add("order-filled-by-a-neighbour");
  for (const char* part : {"finishIcon", "payTexts"})
    EXPECT_TRUE(person.Sees(Card(0, part))) << "it can be sent like any other: " << part;
  // Discards whatever is chosen, so the two checks that follow show which order that was.
  Discard();
  EXPECT_TRUE(Waits(Now(unwanted)));
  EXPECT_FALSE(Waits(Now(ready)));
}

// All orders but the last are discarded and wait for their successors. Opened anew, the board must
// choose the one that is there, even though it can't be sent either.
TEST_F(PlaneOrdersTest, TheBoardOpensOnAnOrderThatHasComeThoughNoneCanBeSent) {
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 999}});
  Tap("tradingBtn");
  for (int i = 0; i + 1 < std::ssize(OrderBoard::OwnOrders()); ++i) {
    Tap(Card(i));
    Discard();
    test.Play(1);
  }
  // Confirms the starting point: exactly one order isn't waiting.
  EXPECT_EQ(
      std::ranges::count(OrderBoard::OwnOrders(), false, [](const auto* order) { return Waits(*order); }), 1);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  Tap("tradingBtn");
  const auto& board = *GameManager::UIModule().FindDialog<PlaneDialog>();
  for (int i = 0; const ws::UserOrderInfo& order : board.Orders())
    if (board.orderContent[i++]->choice->CurrentStateName() == "Chosen") EXPECT_FALSE(Waits(order));
}

// An order filled by a friend is chosen when nothing else can be sent. One that the player can
// meet themselves goes before it, unless a hint about giving thanks has opened the board.
TEST_F(PlaneOrdersTest, AnOrderThatAFriendHasFilledIsChosenWhenThePlayerComesForIt) {
  // Returns the id of the marked order and closes the board, so that each part of the test opens
  // it afresh. Some card has to be marked, or the search wouldn't end.
  const auto chosen = [] {
    const auto& board = *GameManager::UIModule().FindDialog<PlaneDialog>();
    size_t place = 0;
    while (board.orderContent[int(place)]->choice->CurrentStateName() != "Chosen") ++place;
    const int64_t id = board.Orders()[place].orderid();
    GameManager::UIModule().CloseAllDialogs();
    return id;
  };
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 999}});
  const int64_t helped = Order(OrderType::Plane, 2).orderid();
  test.server.realm.Do([&] {
    server::Order& order = server::EditOrder(ServerPlayer(), helped);
    order.state = OrderCommonState::ReapHelp;
    server::TellOrder(ServerPlayer(), order);
  });
  test.Play(0.5);
  Tap("tradingBtn");
  EXPECT_EQ(chosen(), helped) << "it is the only one that can be sent";
  EXPECT_EQ(OrderBoard::BestPaid(), helped) << "hints lead there, too";

  Have(kWheat, 9);
  // 3 of 9 wheat make this one ready too, so now there are two to choose from.
  const int64_t ready = Asking(Order(OrderType::Plane, 1), {{kWheat, 3}}).orderid();
  Tap("tradingBtn");
  EXPECT_EQ(chosen(), ready);
  TaskCondition hint;
  hint.set_condtype(int(TaskType::FreightStationSendNote));
  GameManager::TaskModule().PerformTask(hint);
  test.Play(1);
  EXPECT_EQ(chosen(), helped) << "the hint speaks of thanks";
}

// An empty count of requests stands for none left, and the client then must not mark the order as
// asked on its own.
TEST_F(PlaneOrdersTest, WithoutARequestLeftTheOrderIsNotMarked) {
  GameManager::OrderHelpModule().PushFriendHelpGiftCount({});
  const ws::UserOrderInfo order = Order(OrderType::Plane, 0);
  GameManager::OrderHelpModule().SendAskFriendHelpOrder(order.orderid(), 0, OrderType::Plane);
  EXPECT_EQ(StateOf(Now(order)), OrderCommonState::Idle);
}

// The player fills an order on another player's board, buys what is lacking and is paid for it.
// Only the order with a request for help can be tapped there.
TEST_F(PlaneOrdersTest, AFriendsOrderIsFilledOnTheirBoard) {
  SecondPlayer anna(test.server, 12);
  Repeated<ws::UserOrderInfo> hers;
  test.server.realm.Do([&] {
    // The second of her orders; the others ask for no help, which is why their cards are grey.
    server::Order& order = std::next(anna.player.Edit<server::Orders>().all.begin())->second;
    order.goods = {{kWheat, 5}};
    order.state = OrderCommonState::RequestedHelp;
    server::ListOrders(anna.player, hers);
  });
  GameManager::VisitHomeModule().visitPersonInfo.set_userid(std::to_string(anna.id));
  GameManager::OrderHelpModule().UpDataUserOrderDic(hers);
  Have(kWheat, 3);
  const int coins = Count(kCoinKey);

  PlaneDialog::ShowDialog(OrderPanelType::Other);
  test.Play(1);
  EXPECT_FALSE(person.Sees(Card(1, "finishIcon")));
  Have(kWheat, 5);
  EXPECT_TRUE(person.Sees(Card(1, "finishIcon"))) << "the player can fill it";
  Picture("orders-board-friend");
  for (int i = 0; const Object* card = person.Find(Card(i)); ++i)
    EXPECT_EQ(card->Get<Button>()->grey, i != 1) << "she asks for help with one";
  Have(kWheat, 3);
  test.web.faults.delay = 3;  // the board is back before the answer
  Tap("helpOtherBtn");
  Tap("OrderMaterialPopup/buy");
  // The answer is still 3 seconds away, so the board looks as it did before. This tap must not
  // offer the same wheat for sale again.
  Tap("helpOtherBtn");
  EXPECT_FALSE(person.Sees("OrderMaterialPopup")) << "the same goods aren't sold again";
  test.Play(4);
  test.web.faults = {};
  // 3 of 5 wheat are there, so 2 are bought: 200 - 2 = 198 gems. All the wheat is used, and the
  // full pay of her order comes in.
  EXPECT_EQ(std::vector({Count(kDiamondKey), Count(kWheat), Count(kCoinKey)}),
            std::vector({198, 0, coins + Coins(hers[1])}));
  EXPECT_TRUE(person.Sees("orderTipText"));
  EXPECT_EQ(anna.game.Pushes<ws::PushForOrderInfo>("game.order.info").back().userorderinfolist(0).state(), 4);
}

// More requests arrive while the board of a friend is open. The order chosen first stays chosen,
// and the others take their turn after it.
TEST_F(PlaneOrdersTest, NewsOfAFriendsOrdersLeaveTheOneChosenThatIsToBeFilled) {
  SecondPlayer anna(test.server, 12);
  const auto ask = [&](int place) {
    Repeated<ws::UserOrderInfo> hers;
    test.server.realm.Do([&] {
      server::Order& order = std::next(anna.player.Edit<server::Orders>().all.begin(), place)->second;
      // Each place asks for a different amount, 1, 2 or 3, so the wheat that is left tells which
      // order was filled: 9 - 3 = 6, then 4, then 3.
      order.goods = {{kWheat, 1 + place}};
      order.state = OrderCommonState::RequestedHelp;
      server::ListOrders(anna.player, hers);
    });
    GameManager::OrderHelpModule().UpDataUserOrderDic(hers);
  };
  GameManager::VisitHomeModule().visitPersonInfo.set_userid(std::to_string(anna.id));
  Have(kWheat, 9);
  ask(2);
  PlaneDialog::ShowDialog(OrderPanelType::Other);
  test.Play(1);
  ask(1);
  Tap("helpOtherBtn", 2);
  EXPECT_EQ(Count(kWheat), 6);
  Tap("helpOtherBtn", 2);
  EXPECT_EQ(Count(kWheat), 4) << "the other one is next";
  ask(0);
  Tap("helpOtherBtn", 2);
  EXPECT_EQ(Count(kWheat), 3) << "it came after all were filled";
}

// The client takes the goods away before the server has answered. If the server refuses, goods,
// coins and order all have to be as they were.
TEST_F(PlaneOrdersTest, ARefusedOrderComesBackWithItsGoods) {
  Have(kWheat, 9);
  const ws::UserOrderInfo order = OpenOn({{kWheat, 4}});
  // The whole account of the client, taken with the board open and just before the tap.
  const std::string before = OfClient();
  test.server.game.refused["order.plane.submit"] = 317;
  Tap("sendSelfOrderBtn");
  test.Play(2);
  EXPECT_EQ(OfClient(), before);
}

// When the line breaks, it is open whether the server got the order. Both outcomes are allowed,
// but goods and pay must match: 5 wheat and the coins, or 9 wheat and none.
TEST_F(PlaneOrdersTest, AnOrderSentOverACutLineIsPaidAtMostOnce) {
  Have(kWheat, 9);
  const ws::UserOrderInfo order = OpenOn({{kWheat, 4}});
  const int coins = Count(kCoinKey);
  test.Play(0.5);
  test.web.Cut();
  person.Tap("sendSelfOrderBtn");
  if (person.WaitFor("ReConnectDialog", 3)) Tap("ReConnectDialog/confirmButton");
  test.Play(5);
  const bool isSent = Now(order).orderid() == 0;
  EXPECT_EQ(Count(kWheat), isSent ? 5 : 9);
  EXPECT_EQ(Count(kCoinKey), coins + (isSent ? Coins(order) : 0));
}

// Plays the game twice out of one folder, to see that a delivery survives a restart and isn't
// undone or repeated.
TEST(PlaneOrdersRestartTest, TheFirstBreadIsDeliveredAndStaysSo) {
  // Starts a farm and gets past the opening dialogs. The names from Farm are made public here,
  // because this test isn't a member of the class.
  struct Game : Farm {
    explicit Game(const std::string& folder, double time) : Farm(folder, time) {
      EXPECT_TRUE(test.PlayToHome());
      test.Play(2);
      GameManager::UIModule().CloseAllDialogs();
    }
    using Farm::Differences, Farm::kBread, Farm::kStart, Farm::OfClient, Farm::person, Farm::test;
  };
  const TempFolder folder;
  std::string before;
  {
    Game game(folder, Game::kStart);
    // A copy, since the order itself is gone from the list once it has been sent.
    const ws::UserOrderInfo first = *GameManager::OrderManager().GetOrderList(OrderType::Plane).at(0);
    EXPECT_EQ(first.slots(0).itemid(), Game::kBread);
    PlaneDialog::ShowDialog(OrderPanelType::Self);
    for (const char* path : {"orderContent/0/card", "sendSelfOrderBtn", "OrderMaterialPopup/buy"}) {
      game.test.Play(0.6);
      ASSERT_TRUE(game.person.Tap(path));
    }
    game.test.Play(1);
    EXPECT_FALSE(GameManager::OrderManager().GetOrderById(first.orderid()));
    // Taken while the first game is still running; it ends with this block, before the second one
    // opens the same folder.
    before = Game::OfClient();
  }
  {
    Game game(folder, Game::kStart + 20);
    EXPECT_EQ(Game::OfClient(), before);
    EXPECT_EQ(game.Differences(), "");
  }
}

}  // namespace
}  // namespace game
