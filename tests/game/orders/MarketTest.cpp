// A player at the market, by taps.
#include <gtest/gtest.h>

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/net/WebsocketClient.h"
#include "game/orders/TradeModule.h"
#include "game/orders/TradingDialog.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/features/waiting.pb.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/social/VisitHomeModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/content/Settings.h"
#include "server/features/Market.h"
#include "server/neighbours/Habits.h"
#include "tests/TempFolder.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

// Plays the market through taps and checks the outcome on both sides: what the client shows or
// counts, and the stall that the server keeps. A test either opens the player's own stall and
// offers goods there, or follows an advert to a neighbour's stall and buys. Neighbours' purchases
// are made on the server inside realm.Do, or come with the passing of time. Refusals, delays and
// cuts are set through the shared test object around the tap they concern. The restart test at the
// end does without the fixture, as it starts the farm twice over one folder.
class MarketTest : public Trader {
 protected:
  MarketTest() { server::QuietenNeighbours(test.server.realm); }

  // The view is moved to the building first, because OnScreen turns a place in the world into a
  // point that can be tapped only while it is in view. The height lifts that point above the
  // building's base. At least one building of this unit must stand on the farm, as the first one
  // is taken.
  void TapBuilding(int unit, float height = 0.6f) {
    const Vec3 place = GameManager::UserResourceManager().GetConstructionAssets(unit).front()->Position();
    LookAt(place);
    person.TapAt(OnScreen(place + Vec3(0, height, 0)));
    test.Play(1.3);
  }
  void OpenStall() {
    TapBuilding(kTradingPost);
    ASSERT_TRUE(person.WaitFor("TradingDialog"));
  }
  // Offers the goods in the first free place, and advertises them if that is possible.
  void Offer(int item) {
    // The free place is looked up anew on each call, so a second offer lands beside the first.
    Tap(fmt::format("TradingDialog/own/{}/onClickButton", FirstFree()));
    const auto goods = GameManager::PlayerData().GetProductList(StashType::Product);
    // The tile's number is the item's position in the product list. The item must therefore be in
    // stock as a product; a crop would not be found, and the index would be the size of the list.
    const auto index = std::ranges::find(goods, item, &ItemConf::id) - goods.begin();
    Tap(fmt::format("AddGoodsDialog/goods/{}/onClickButton", index));
  }
  // Offers them, and a neighbour buys them.
  void SellInTheFirstPlace(int item) {
    // Place 0 must be free beforehand: the goods go to the first free place, but what is sold
    // below is whatever lies in place 0.
    Offer(item);
    Tap("AddGoodsDialog/addGoodBtn");
    test.Play(0.5);
    test.server.realm.Do([&] {
      // Place gives only a copy, so the listing itself is found again by its id before it is sold.
      server::Sell(test.server.realm, *server::FindListing(test.server.realm, Place(0).id), 90002);
    });
    test.Play(0.5);
  }
  // Gives the number of places if none is free, which is no valid index.
  static int FirstFree() {
    const auto slots = Market().GetTradingPanelData();
    return int(std::ranges::find(slots, TradingItemState::EmptyState, &TradingData::state) - slots.begin());
  }
  // Arrives at the first of the adverts.
  void FollowAnAdvert() {
    TapBuilding(int(SpecialBuildingUnitId::AdvertisingCenter), 1.8f);
    test.Play(1);
    Picture("market-billboard");
    Tap("AdvertiseDialog/adverts/0/button");
    ASSERT_TRUE(person.WaitFor("TradingDialog/other"));
    test.Play(1);
  }
  // Asks the client's view of the visited stall. The answer moves on once a place has been bought
  // from, so a test that needs the same place twice must keep the number.
  static int FirstForSale() {
    const auto slots = Market().GetTradingOtherData();
    return int(std::ranges::find(slots, OtherTradingItemState::Purchasable, &TradingOtherData::state) -
               slots.begin());
  }
  // Reads the server's stall, whereas Market() is the client's side. The listing is a copy from
  // that moment, and at() throws if there is no such place.
  server::Listing Place(size_t number) { return ServerPlayer().Get<server::Stall>().places.at(number); }
  static TradeModule& Market() { return GameManager::TradeModule(); }
};

TEST_F(MarketTest, GoodsAreOfferedAdvertisedSoldAndPaid) {
  Have(kEgg, 12);
  OpenStall();
  Picture("market-stall");
  Offer(kEgg);
  EXPECT_EQ(person.Read("AddGoodsDialog/countText"), "X6");
  Tap("AddGoodsDialog/countAdd");
  EXPECT_EQ(person.Read("AddGoodsDialog/priceText"), "105");
  // The price falls at 1.1, 1.2, 1.3 and 1.4 s, four steps, so 105 becomes 101. The extra 0.02 s
  // keeps the release clear of the last step.
  ASSERT_TRUE(person.Hold("AddGoodsDialog/priceSub", 1.42));
  EXPECT_EQ(person.Read("AddGoodsDialog/priceText"), "101") << "from 1.1 s on, each 0.1 s";
  Picture("market-offer");
  Tap("AddGoodsDialog/addGoodBtn");
  EXPECT_EQ(Place(0).price, 101);
  EXPECT_GT(Place(0).adEnds, server::Now());
  // Six were proposed and one was added, so 7 of the 12 eggs have left the barn.
  EXPECT_EQ(Count(kEgg), 5);
  Tap("TradingDialog/own/0/onClickButton");
  Picture("market-listing");
  person.PressBack();
  test.Play(0.5);

  // A neighbour buys the eggs while the player does something else.
  GameManager::UIModule().CloseAllDialogs();
  // No sale is forced here, unlike in the other tests: the buyer has to come by himself as time
  // passes.
  Skip(1200);
  ASSERT_TRUE(person.WaitFor("WorldTradeBubble"));
  Picture("market-bubble");
  // Counted before the bubble is tapped, so the sum below would also show coins paid for merely
  // opening the stall.
  const int coins = Count(kCoinKey);
  Tap("WorldTradeBubble/onClickBtn");
  ASSERT_TRUE(person.WaitFor("TradingDialog"));
  EXPECT_NE(person.Read("TradingDialog/own/0/patronNameText"), "");
  Picture("market-sold");
  Tap("TradingDialog/own/0/onClickButton");
  test.Play(2);
  EXPECT_EQ(Count(kCoinKey), coins + 101);
  EXPECT_FALSE(Market().GetTradeIsBubble());
}

TEST_F(MarketTest, TheFirstGoodsOfTheFirstStoreThatHasSomeAreOffered) {
  OpenStall();
  const auto expectFirstOf = [&](StashType type) {
    Tap(fmt::format("TradingDialog/own/{}/onClickButton", FirstFree()));
    const int first = GameManager::PlayerData().GetProductList(type).front().id;
    EXPECT_EQ(person.Read("AddGoodsDialog/goodName"), ItemInfo::GetNameByUnitId(first).Str());
  };
  Have(kEgg, 12);
  Have(kBread, 9);
  expectFirstOf(StashType::Product);
  // Offers the second product, to show that the next offer starts from the first one again and not
  // from the last choice.
  Tap("AddGoodsDialog/goods/1/onClickButton");
  Tap("AddGoodsDialog/addGoodBtn");
  test.Play(0.5);
  expectFirstOf(StashType::Product);
  person.PressBack();
  test.Play(0.5);
  // With no products left, the dialog has to fall back on the crops.
  for (const ItemConf& goods : GameManager::PlayerData().GetProductList(StashType::Product))
    Have(goods.id, 0);
  expectFirstOf(StashType::Crop);
  person.PressBack();
  test.Play(0.5);
  // That fallback was not the player's choice, so products come first again as soon as there are
  // some.
  Have(kBread, 9);
  expectFirstOf(StashType::Product);
  Tap("AddGoodsDialog/tab/0");
  person.PressBack();
  test.Play(0.5);
  expectFirstOf(StashType::Crop);  // where the player has looked last
}

TEST_F(MarketTest, APlaceIsBoughtAListingTakenBackAndTheWaitSkipped) {
  Have(kEgg, 12);
  OpenStall();
  const int gems = Count(kDiamondKey);
  // Places count from 0, so this is the fifth, the first that is still locked.
  Tap("TradingDialog/own/4/onClickButton");
  Picture("market-unlock");
  Tap("SlotExpansionDialog/ok");
  EXPECT_EQ(ServerPlayer().Get<server::Stall>().places.size(), 5u);
  EXPECT_EQ(Count(kDiamondKey), gems - 5);
  EXPECT_TRUE(person.Sees("TradingDialog/own/5/unLockCostText"));

  Offer(kEgg);
  Tap("AddGoodsDialog/addGoodBtn");
  EXPECT_EQ(Count(kEgg), 6);
  Tap("TradingDialog/own/0/onClickButton");
  Tap("SellingEditDialog/deleteGood");
  Picture("market-take-back");
  Tap("SlotExpansionDialog/ok");
  EXPECT_EQ(Count(kEgg), 12);
  // Five gems went for the place and one for taking the goods back.
  EXPECT_EQ(Count(kDiamondKey), gems - 6);
  EXPECT_FALSE(person.Sees("SellingEditDialog"));

  // The wait that the advert of the deleted goods began still goes on.
  Offer(kEgg);
  Picture("market-wait");
  Tap("AddGoodsDialog/advert/speedAd");
  Tap("SlotExpansionDialog/ok");
  EXPECT_TRUE(person.Sees("AddGoodsDialog/advert/advertise"));
  Tap("AddGoodsDialog/addGoodBtn");
  EXPECT_GT(Place(0).adEnds, server::Now());
  EXPECT_LT(Count(kDiamondKey), gems - 6);
}

TEST_F(MarketTest, AnAdvertLeadsToAStallWhereThePlayerBuys) {
  FollowAnAdvert();
  Picture("market-visit");
  // Copied before the purchase, since the price and the amount are needed after the place has
  // changed.
  const TradingOtherData wanted = Market().GetTradingOtherData()[size_t(FirstForSale())];
  const int coins = Count(kCoinKey), had = Count(wanted.itemId);
  Tap(fmt::format("TradingDialog/other/{}/buyButton", FirstForSale()));
  test.Play(1);
  EXPECT_EQ(Count(kCoinKey), coins - wanted.sellPrice);
  EXPECT_EQ(Count(wanted.itemId), had + wanted.sellSum);
  Picture("market-bought");

  // Buys as much as the day's limit permits, and then something more.
  test.server.realm.Do([&] {
    // Starts at 1 because the purchase above already counts. With a limit of 10, say, nine more
    // are added.
    for (int i = 1; i < Market().GetTradeBuyLimit(); ++i) server::CountPurchase(ServerPlayer());
    // The purchases were counted on the server alone, and the client must hear of them before the
    // next tap.
    server::TellStall(ServerPlayer());
  });
  test.Play(0.5);
  const int next = FirstForSale(), gems = Count(kDiamondKey);
  Tap(fmt::format("TradingDialog/other/{}/buyButton", next));
  Picture("market-permit");
  // The gems buy only the permit; the goods need a second tap on the same place.
  Tap("SlotExpansionDialog/ok");
  EXPECT_EQ(Count(kDiamondKey), gems - 2);
  Tap(fmt::format("TradingDialog/other/{}/buyButton", next));
  test.Play(1);
  EXPECT_LT(Count(kCoinKey), coins - wanted.sellPrice);
  EXPECT_TRUE(Market().IsBuyLimitReached());
}

TEST_F(MarketTest, NothingIsLostOrPaidTwiceWhenTheServerRefuses) {
  Have(kEgg, 12);
  OpenStall();
  const auto refuse = [&](const char* event) {
    // Replaces the whole set, so only the latest event is refused.
    test.server.game.refused = {{event, NetWorkErrorCode::StateError}};
    test.critic.Expect(event);
  };
  refuse("trade.shelve");
  Offer(kEgg);
  Tap("AddGoodsDialog/addGoodBtn");
  test.Play(1);
  EXPECT_EQ(Count(kEgg), 12);
  EXPECT_EQ(Differences(), "");

  test.server.game.refused.clear();
  SellInTheFirstPlace(kEgg);
  // The sold goods are not paid for yet, so a refused reward must leave this count as it is, and
  // the second try must add the price just once.
  const int coins = Count(kCoinKey), price = Place(0).price;
  refuse("trade.sell.reward");
  Tap("TradingDialog/own/0/onClickButton");
  test.Play(2);
  EXPECT_EQ(Count(kCoinKey), coins);
  EXPECT_EQ(Differences(), "");
  test.server.game.refused.clear();
  Tap("TradingDialog/own/0/onClickButton");
  test.Play(2);
  EXPECT_EQ(Count(kCoinKey), coins + price);

  person.PressBack();
  test.Play(1);
  refuse("trade.buy");
  FollowAnAdvert();
  const int goods = FirstForSale();
  Tap(fmt::format("TradingDialog/other/{}/buyButton", goods));
  test.Play(1);
  EXPECT_EQ(FirstForSale(), goods) << "it is still there to buy";
  EXPECT_EQ(Market().GetBuyNum(), 0);
  EXPECT_EQ(Count(kCoinKey), coins + price);

  test.server.game.refused.clear();
  test.Play(3);  // the stall was looked at a moment ago
  Tap(fmt::format("TradingDialog/other/{}/buyButton", goods));
  const int next = FirstForSale();
  refuse("trade.buy");
  Tap(fmt::format("TradingDialog/other/{}/buyButton", next));
  // Only the refused purchase may be undone. If the whole stall went back to an earlier state, the
  // first place for sale would be the one bought just before.
  EXPECT_EQ(FirstForSale(), next) << "what was bought before stays sold";
}

TEST_F(MarketTest, PlacesKeepStillWhileSalesAreCashedIn) {
  Have(kEgg, 12);
  OpenStall();
  for (int i = 0; i < 2; ++i) {
    Offer(kEgg);
    Tap("AddGoodsDialog/addGoodBtn");
  }
  test.server.realm.Do([&] {
    // Two offers of six use up the 12 eggs and fill places 0 and 1, and both are sold before
    // either is cashed in.
    for (size_t i = 0; i < 2; ++i)
      server::Sell(test.server.realm, *server::FindListing(test.server.realm, Place(i).id), 90002);
  });
  test.Play(0.5);
  const int coins = Count(kCoinKey), both = Place(0).price + Place(1).price;
  Tap("TradingDialog/own/0/onClickButton");
  Tap("TradingDialog/own/1/onClickButton");
  // Had the list moved up after the first payment, the second tap would have met an empty place
  // and opened this dialog.
  EXPECT_FALSE(person.Sees("AddGoodsDialog"));
  test.Play(2);
  EXPECT_EQ(Count(kCoinKey), coins + both);
}

TEST_F(MarketTest, AListThatLeftBeforeTheCoinsWereTakenDoesNotFillThePlaceAgain) {
  Have(kEgg, 12);
  OpenStall();
  SellInTheFirstPlace(kEgg);
  ws::TellAgainReq list;
  list.add_events("game.user.trade.info");

  test.web.faults.delay = 1;
  WebsocketClient::SendEvent(kTellAgain, list);
  test.Play(1.5);  // the list is on its way back
  ASSERT_TRUE(person.Tap("TradingDialog/own/0/onClickButton"));
  const auto state = Market().GetTradingPanelData()[0].state;
  // Looks at every frame, because a late list could fill the place for a moment and a check at the
  // end would miss it.
  for (int frame = 0; frame < 20; ++frame) {
    test.Frame();
    EXPECT_EQ(Market().GetTradingPanelData()[0].state, state);
  }
  test.Play(4);
  EXPECT_EQ(Differences(), "");
}

TEST_F(MarketTest, NothingIsLostOrPaidTwiceWhenTheConnectionIsCut) {
  Have(kEgg, 12);
  // The lost request comes first, since it leaves all 12 eggs for the second round, where six are
  // really offered.
  for (const bool arrives : {false, true}) {
    SCOPED_TRACE(arrives ? "only the answer is lost" : "the request is lost");
    OpenStall();
    Offer(kEgg);
    test.web.faults.delay = 5;
    if (!arrives) test.web.Cut();
    ASSERT_TRUE(person.Tap("AddGoodsDialog/addGoodBtn"));
    test.Play(0.2);
    if (arrives) test.web.Cut();
    // Lifted before reconnecting, or the new connection would be slowed as well.
    test.web.faults.delay = 0;
    Tap("ReConnectDialog/confirmButton");
    test.Play(9);
    EXPECT_EQ(Count(kEgg), arrives ? 6 : 12);
    EXPECT_EQ(Differences(), "");
  }
}

TEST_F(MarketTest, APurchaseCountsOnceThoughItsAnswerComesAfterTheCount) {
  FollowAnAdvert();
  std::vector<std::string> said;
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said.push_back(tip.Message.Str()); });
  test.web.faults.delay = 5;
  ASSERT_TRUE(person.Tap(fmt::format("TradingDialog/other/{}/buyButton", FirstForSale())));
  test.Play(0.2);
  test.web.Cut();
  test.web.faults.delay = 0;
  Tap("ReConnectDialog/confirmButton");
  test.Play(9);
  // The expected words are built with the final count, so a message with another count does not
  // match and a repeated one makes 2.
  EXPECT_EQ(
      std::ranges::count(said, LanguageHelper::Format("purchase_success", Market().BuyCountText()).Str()), 1);
  EXPECT_EQ(Market().GetBuyNum(), 1);
}

// The farm of a young player, whose level has just opened the market.
struct Shopkeeper : Farm {
  explicit Shopkeeper(const std::string& folder, double time = kStart) : Farm(folder, time) {
    server::QuietenNeighbours(test.server.realm);
    // A constructor cannot hold a fatal ASSERT of GoogleTest, hence EXPECT.
    EXPECT_TRUE(test.PlayToHome());
    test.Play(1);
  }
  using Farm::Differences, Farm::kStart, Farm::person, Farm::ServerPlayer, Farm::test;
};

TEST(MarketRestartTest, GoodsAreSoldWhileTheGameIsClosed) {
  const TempFolder folder;
  {
    // The inner scope closes this farm before the next one opens the same folder, which outlives
    // both.
    Shopkeeper farm(folder);
    farm.test.server.realm.Do([&] { server::GiveItems(farm.ServerPlayer(), {{kLevelKey, 6}, {kEgg, 5}}); });
    farm.test.Play(1);
    TradingDialog::ShowAddDialog(StashType::Product);
    farm.test.Play(0.6);
    ASSERT_TRUE(farm.person.Tap("AddGoodsDialog/addGoodBtn"));
    farm.test.Play(1);
    EXPECT_EQ(farm.ServerPlayer().Get<server::Stall>().places[0].state, server::ListingState::OnSale);
    EXPECT_EQ(farm.Differences(), "");
  }
  {
    // Starts an hour after the first farm did. Nothing sells the eggs by hand, so the sale must be
    // made up for the time away.
    Shopkeeper farm(folder, Shopkeeper::kStart + 3600);
    EXPECT_TRUE(GameManager::TradeModule().GetTradeIsBubble());
    EXPECT_TRUE(farm.person.Sees("WorldTradeBubble"));
    EXPECT_EQ(farm.Differences(), "");
  }
}

}  // namespace
}  // namespace game
