// What the server lets players do on the market.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/Lookup.h"
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/rules/ListingPrice.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Calendar.h"
#include "server/content/Settings.h"
#include "server/features/Items.h"
#include "server/features/Market.h"
#include "server/features/MarketTraders.h"
#include "server/features/OrderMaker.h"
#include "server/features/Warehouse.h"
#include "server/neighbours/Habits.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"
#include "tests/TestServer.h"

namespace server {
namespace {

using game::kCoinKey, game::kDiamondKey, game::kEgg, game::NetWorkErrorCode;

// That is 12 for an egg, inside the limits: for five eggs the tests below see 24 and 101 refused.
constexpr int kEggs = 5, kPrice = 60;

// Gives each test a server and three players of level 12. The server is declared before the
// players because they are built from it and must be destroyed before it.
class MarketServerTest : public testing::Test {
 protected:
  // The players start with equal goods, and later tests count from these numbers: 60 eggs in all,
  // 1000 coins and 50 gems each.
  MarketServerTest() {
    QuietenNeighbours(test.server.realm);
    for (SecondPlayer* player : {&anna, &ben, &cleo})
      Set(*player, {{kEgg, 20}, {kCoinKey, 1000}, {kDiamondKey, 50}});
  }
  void Set(SecondPlayer& player, const ItemCounts& counts) {
    test.server.realm.Do([&] {
      for (const auto& [item, count] : counts) {
        // Everything held of the item is paid away first, so the player ends with exactly the
        // count given, whatever a new player starts with. Items that aren't listed keep their
        // number.
        PayItems(player.player, {{item, CountItem(player.player, item)}});
        GiveItems(player.player, {{item, count}});
      }
    });
  }
  // Returns a copy, so a test has to call it again after each request to see the new state. A
  // number beyond the stall's places throws.
  static Listing PlaceOf(SecondPlayer& player, size_t number = 0) {
    return player.player.Get<Stall>().places.at(number);
  }
  // Builds an offer that the server accepts as it stands: no advert, and goods from the ordinary
  // store. Tests change single fields of it, so a refusal can be traced to that change.
  static ws::UserTradeShelveReq Eggs(SecondPlayer& seller, size_t place = 0) {
    ws::UserTradeShelveReq request;
    ws::TradeData& offer = *request.mutable_data();
    offer.set_id(PlaceOf(seller, place).id);
    offer.set_itemid(kEgg);
    offer.set_itemcnt(kEggs);
    offer.set_expenseitemid(kCoinKey);
    offer.set_price(kPrice);
    return request;
  }
  // The request names only the place and not the price, which is why the server has to know which
  // price the buyer has seen.
  static int Buy(SecondPlayer& buyer, int place) {
    return buyer.game.Ask("trade.buy", ws::UserTradeBuy({.slotid = place})).code;
  }
  static int CashIn(SecondPlayer& seller, int place) {
    return seller.game.Ask("trade.sell.reward", ws::GetTradeRwdReq({.id = place})).code;
  }
  static ws::WorldTradeResp Adverts(SecondPlayer& player, bool refresh = false) {
    return player.game.Ask("trade.world", ws::WorldTradeReq({.refresh = refresh})).As<ws::WorldTradeResp>();
  }
  static int Has(SecondPlayer& player, int item) { return CountItem(player.player, item); }

  TestServer test;
  SecondPlayer anna{test.server, 12}, ben{test.server, 12}, cleo{test.server, 12};
};

TEST_F(MarketServerTest, OfTwoWhoBuyAtTheSameMomentOneGetsIt) {
  ASSERT_EQ(anna.game.Ask("trade.shelve", Eggs(anna)).code, 0);
  const int place = PlaceOf(anna).id;
  // The seller's own attempt must leave the listing on sale, or Ben's purchase on the next line
  // would fail.
  EXPECT_EQ(Buy(anna, place), NetWorkErrorCode::ParamError);
  EXPECT_EQ(Buy(ben, place), 0);
  // The requests go out one after the other, so Cleo's finds the place already sold.
  EXPECT_EQ(Buy(cleo, place), NetWorkErrorCode::BuyError);
  const auto told = anna.game.Pushes<ws::PushUserTradeChange>("game.user.trade.change");
  ASSERT_EQ(told.size(), 1u);
  EXPECT_EQ(told[0].data().userinfo().userid(), std::to_string(ben.id));

  // The sale alone doesn't pay the seller: the coins are fetched with this request, and a second
  // one must not pay again.
  EXPECT_EQ(CashIn(anna, place), 0);
  EXPECT_EQ(CashIn(anna, place), NetWorkErrorCode::StateError) << "coins come once";
  EXPECT_EQ(Has(anna, kCoinKey), 1000 + kPrice);
  EXPECT_EQ(Has(ben, kCoinKey), 1000 - kPrice);
  EXPECT_EQ(Has(cleo, kCoinKey), 1000);
  // Eggs only change hands: Anna has 15, Ben 25 and Cleo 20, which is 60 as at the start.
  EXPECT_EQ(Has(anna, kEgg) + Has(ben, kEgg) + Has(cleo, kEgg), 60);
  EXPECT_EQ(Has(ben, kEgg), 20 + kEggs);
}

TEST_F(MarketServerTest, NobodyPaysAnotherPriceThanTheyHaveSeen) {
  const auto offer = [&](int price) {
    ws::UserTradeShelveReq request = Eggs(anna);
    request.mutable_data()->set_price(price);
    EXPECT_EQ(anna.game.Ask("trade.shelve", request).code, 0);
  };
  // Looking at Anna's stall is what tells the server which price Ben has seen.
  const auto visit = [&] {
    const ws::GetFriendAssetReq request({.userid = std::to_string(anna.id)});
    return ben.game.Ask("friend.asset.get", request).As<ws::GetFriendAssetResp>();
  };
  offer(kPrice);
  EXPECT_EQ(visit().tradedatalist(0).usertradedata().price(), kPrice);
  const ws::UserTradeUnshelveReq back({.slotid = PlaceOf(anna).id});
  EXPECT_EQ(anna.game.Ask("trade.unshelve", back).code, 0);
  offer(kPrice + 10);
  // The place keeps its id while its price goes from 60 to 70. Ben has seen only 60, so he is
  // refused and keeps all his coins.
  EXPECT_EQ(Buy(ben, back.slotid()), NetWorkErrorCode::BuyError);
  EXPECT_EQ(Has(ben, kCoinKey), 1000);
  visit();
  // Right after the visit a purchase may still have been sent with the old price in view, so it is
  // refused until some time has passed.
  EXPECT_EQ(Buy(ben, back.slotid()), NetWorkErrorCode::BuyError) << "sent before the new price was seen";
  test.Play(4);
  EXPECT_EQ(Buy(ben, back.slotid()), 0);
  // 1000 - 60 - 10 leaves 930: he pays the new price, and the two refused attempts cost nothing.
  EXPECT_EQ(Has(ben, kCoinKey), 1000 - kPrice - 10);
}

TEST_F(MarketServerTest, WhatNobodyMayOfferIsRefusedAndStaysWithThePlayer) {
  struct Case {
    const char* what;
    std::function<void(ws::TradeData&)> change;
  };
  // Each case spoils one thing in a good offer. Eleven eggs for 110 are 10 each, an allowed price,
  // so only their number can be the reason for the refusal.
  for (const Case& c : {
           Case{"none", [](auto& offer) { offer.set_itemcnt(0); }},
           Case{"fewer than none", [](auto& offer) { offer.set_itemcnt(-5); }},
           Case{"too many at once", [](auto& offer) { offer.set_itemcnt(11), offer.set_price(110); }},
           Case{"too dear", [](auto& offer) { offer.set_price(101); }},
           Case{"too cheap", [](auto& offer) { offer.set_price(24); }},
           Case{"for gems", [](auto& offer) { offer.set_expenseitemid(kDiamondKey); }},
           Case{"gems", [](auto& offer) { offer.set_itemid(kDiamondKey); }},
           Case{"what they don't have",
                [](auto& offer) { offer.set_itemid(game::kPork), offer.set_price(200); }},
           Case{"what isn't in the temporary store", [](auto& offer) { offer.set_fromtmpstore(true); }},
           Case{"at another's stall", [this](auto& offer) { offer.set_id(PlaceOf(ben).id); }},
           Case{"at no stall", [](auto& offer) { offer.set_id(7); }},
       }) {
    SCOPED_TRACE(c.what);
    ws::UserTradeShelveReq request = Eggs(anna);
    c.change(*request.mutable_data());
    EXPECT_NE(anna.game.Ask("trade.shelve", request).code, 0);
    // A refusal must change nothing: neither may the place be filled nor the eggs be taken.
    EXPECT_EQ(PlaceOf(anna).state, ListingState::Empty);
    EXPECT_EQ(Has(anna, kEgg), 20);
  }
  // The unchanged offer goes through, which shows that the refusals above came from the changes
  // and not from the offer itself.
  ASSERT_EQ(anna.game.Ask("trade.shelve", Eggs(anna)).code, 0);
  EXPECT_NE(anna.game.Ask("trade.shelve", Eggs(anna)).code, 0) << "the place is taken";
}

TEST_F(MarketServerTest, GoodsFromTheTemporaryStoreAreTakenFromThere) {
  Set(anna, {{kEgg, 0}});
  // So many eggs don't all fit the ordinary store, and the rest goes to the temporary one. If none
  // went there, the lookup below would throw.
  test.server.realm.Do([&] { StoreGoods(anna.player, {{kEgg, 9999}}); });
  const int stored = TemporaryGoods(anna.player).at(kEgg), held = Has(anna, kEgg);
  ws::UserTradeShelveReq request = Eggs(anna);
  request.mutable_data()->set_fromtmpstore(true);
  ASSERT_EQ(anna.game.Ask("trade.shelve", request).code, 0);
  EXPECT_EQ(TemporaryGoods(anna.player).at(kEgg), stored - kEggs);
  // The ordinary store also has eggs, so this would show if they had been taken from the wrong
  // one.
  EXPECT_EQ(Has(anna, kEgg), held);
}

TEST_F(MarketServerTest, NeighboursBuyAlsoWhileThePlayerIsAwayAndSoonerWhatIsCheapOrAdvertised) {
  // Sells five eggs while Anna is away and returns the time it took, in steps of 30 seconds. If
  // nobody buys, it gives up after a day, and the result then breaks the limits below.
  const auto secondsUntilSold = [&](int price, bool advertised) {
    test.clock.Step(server::kHour);
    test.server.Update();
    ws::UserTradeShelveReq request = Eggs(anna);
    request.mutable_data()->set_price(price);
    request.set_openad(advertised);
    EXPECT_EQ(anna.game.Ask("trade.shelve", request).code, 0);
    anna.Leave();
    int seconds = 0;
    for (; PlaceOf(anna).state == ListingState::OnSale && seconds < kDay; seconds += 30) {
      test.clock.Step(30);
      test.server.Update();
    }
    anna.Enter();
    // On her return the stall is sent to her, and the last such message names the buyer.
    const auto stall = anna.game.Pushes<ws::PushUserTradeInfo>("game.user.trade.info").back();
    EXPECT_NE(stall.data(0).userinfo().nickname(), "");
    // Cashing in empties the place for the next run. The three runs use 15 of Anna's 20 eggs.
    EXPECT_EQ(CashIn(anna, PlaceOf(anna).id), 0);
    return seconds;
  };
  // The totals are 50 and 75 coins, so 10 and 15 for an egg.
  const int cheap = secondsUntilSold(kEggs * 10, false), dear = secondsUntilSold(kEggs * 15, false);
  EXPECT_LT(cheap, 10 * kMinute);
  EXPECT_GT(dear, 30 * kMinute);
  EXPECT_LT(dear, kHour);
  // With dear between 30 and 60 minutes, the same offer with an advert has to go in less than 15
  // to 30 minutes.
  EXPECT_LT(secondsUntilSold(kEggs * 15, true), dear / 2);
}

// They buy at any price that may be asked: whoever took less would only lose.
TEST_F(MarketServerTest, TheStallProposesTheMostThatNeighboursPay) {
  // Compared with the largest value of the range, wherever it stands in the list.
  EXPECT_EQ(GameSettings().tradeslotdefaultprice(),
            *std::ranges::max_element(GameSettings().tradeslotpricerange()));
}

TEST_F(MarketServerTest, WhatIsForAFriendLiesOnTheirBillboardAndWaitsForThem) {
  test.server.realm.Do([&] { Befriend(test.server.realm, anna.id, ben.id); });
  ws::UserTradeShelveReq request = Eggs(anna);
  // At 10 an egg, the test of the neighbours above sees such an offer sold within ten minutes.
  // Here it has to last nine minutes and more.
  request.mutable_data()->set_price(kEggs * 10);
  ASSERT_EQ(anna.game.Ask("trade.shelve", request).code, 0);
  test.clock.Step(9 * kMinute);
  test.Play(2);
  ASSERT_EQ(PlaceOf(anna).state, ListingState::OnSale) << "while a friend is there";
  const int place = PlaceOf(anna).id;
  // The offer has no advert of its own, yet it comes first for a friend. Cleo is no friend and
  // must not see it at all.
  EXPECT_EQ(Adverts(ben).data(0).usertradedata().usertradedata().id(), place);
  const ws::WorldTradeResp ofOthers = Adverts(cleo);
  for (const auto& advert : ofOthers.data()) EXPECT_NE(advert.usertradedata().usertradedata().id(), place);
  EXPECT_EQ(Buy(ben, place), 0);
}

TEST_F(MarketServerTest, NobodyPaysMoreThanTheNeighboursAsk) {
  const int highest = *std::ranges::max_element(GameSettings().tradeslotpricerange());
  std::map<int, double> asked;  // for one piece
  test.server.realm.Do([&] {
    for (const auto& [owner, stall] : NeighbourStalls(test.server.realm))
      for (const Listing& place : stall.places) {
        asked[place.item] = double(place.price) / place.count;
        // A neighbour asks at least the highest price that a player may ask for the same goods.
        // The lower limit is 0 because only the highest is used.
        EXPECT_GE(place.price,
                  game::ListingPrice({MarketValue(place.item), 0, highest}).Highest(place.count));
      }
  });

  int bought = 0;
  // 200 orders at each of four levels, plane and home orders in turn, make 800.
  for (const int level : {8, 12, 20, 32}) {
    SecondPlayer buyer(test.server, level);
    test.server.realm.Do([&] {
      OrderMaker make(buyer.player);
      for (int i = 0; i < 200; ++i) {
        const Order order = i % 2 ? make.Plane() : make.HomeOrder();
        double price = 0;
        bool isSold = true;
        for (const OrderGoods& goods : order.goods) {
          // One item that no neighbour sells rules out the whole order, since its cost can't be
          // known. The sum then lacks that item and is thrown away below.
          isSold = isSold && asked.contains(goods.item);
          price += engine::ValueOr(asked, goods.item) * goods.count;
        }
        if (!isSold) continue;
        ++bought;
        // If the goods cost less than the coins an order brings, a player could earn without end
        // by buying and delivering.
        EXPECT_GE(price, Sum(order.rewards)[kCoinKey]) << order.goods.front().item << " at level " << level;
      }
    });
  }
  // Without this the test would also pass if nearly all orders had been skipped.
  EXPECT_GT(bought, 100);
}

TEST_F(MarketServerTest, AdvertsAreOfOthersAndOfWhatThePlayerKnows) {
  ws::UserTradeShelveReq request = Eggs(anna);
  request.set_openad(true);
  ASSERT_EQ(anna.game.Ask("trade.shelve", request).code, 0);
  // The second place is free, so it is the advert still running for the first one that stands in
  // the way.
  request = Eggs(anna, 1);
  request.set_openad(true);
  EXPECT_NE(anna.game.Ask("trade.shelve", request).code, 0) << "one advert after the other";

  // A multiset keeps repeats, so a count of 1 also means that the seller isn't shown twice.
  const auto sellers = [](const ws::WorldTradeResp& adverts) {
    std::multiset<std::string> found;
    for (const auto& advert : adverts.data()) found.insert(advert.usertradedata().userinfo().userid());
    return found;
  };
  EXPECT_EQ(sellers(Adverts(ben)).count(std::to_string(anna.id)), 1u);
  EXPECT_EQ(sellers(Adverts(anna)).count(std::to_string(anna.id)), 0u);
  EXPECT_GT(Adverts(anna).data_size(), 10);
  const ws::WorldTradeResp shown = Adverts(ben);
  for (const auto& advert : shown.data())
    EXPECT_NE(advert.usertradedata().usertradedata().itemid(), game::kPork);

  // The first few refreshes of a day are free.
  int paid = 0;
  for (int i = 0; i < 6; ++i) {
    // The list names the cost of the next refresh. The gems are counted after that first request,
    // so the difference below is the cost of the refresh alone, 0 while it is free.
    const int price = int(Adverts(ben).cost().itemcnt()), gems = Has(ben, kDiamondKey);
    Adverts(ben, true);
    EXPECT_EQ(Has(ben, kDiamondKey), gems - price);
    paid += price;
  }
  // At least one of the six refreshes has to cost something, or the loop would have checked free
  // ones only.
  EXPECT_GT(paid, 0);

  ASSERT_EQ(Buy(ben, PlaceOf(anna).id), 0);
  EXPECT_EQ(sellers(Adverts(cleo)).count(std::to_string(anna.id)), 0u) << "it is sold";
}

TEST_F(MarketServerTest, EverybodysAdvertHasItsTurn) {
  constexpr int kTimes = 40;
  test.server.realm.Do([&] {
    for (int i = 1; i <= 300; ++i) {  // which have ended
      // A place's id holds its owner: the owner's id times kPlacesOfAnOwner, plus a number. Half
      // of these ended adverts belong to Ben and half to the id just below Anna's, so they crowd
      // around the two that run. If choosing an ended one simply led to the next that runs, one
      // seller could come first far too often.
      Listing listing{.id = (i % 2 ? anna.id - 1 : ben.id) * game::kPlacesOfAnOwner + 500 + i};
      PutAdvert(test.server.realm, listing, Now());
    }
  });
  for (SecondPlayer* seller : {&anna, &ben}) {
    ws::UserTradeShelveReq request = Eggs(*seller);
    request.set_openad(true);
    ASSERT_EQ(seller->game.Ask("trade.shelve", request).code, 0);
  }
  std::map<std::string, int> first;
  // Time moves on between requests, and what counts is who comes first in each answer.
  for (int i = 0; i < kTimes; ++i, test.Play(1))
    ++first[Adverts(cleo).data(0).usertradedata().userinfo().userid()];
  const int annas = first[std::to_string(anna.id)];
  // Each has to come first more than 8 times out of 40.
  EXPECT_GT(annas, kTimes / 5);
  EXPECT_GT(first[std::to_string(ben.id)], kTimes / 5);
  // Together they make up all 40, so no ended advert and no other seller ever came first.
  EXPECT_EQ(annas + first[std::to_string(ben.id)], kTimes);
}

TEST_F(MarketServerTest, NoFriendsStallHidesThatOfAnother) {
  test.server.realm.Do([&] {
    for (SecondPlayer* seller : {&anna, &ben}) {
      Befriend(test.server.realm, cleo.id, seller->id);
      for (int i = 0; i < 20; ++i)
        seller->player.Edit<Stall>().places.push_back({.id = seller->id * game::kPlacesOfAnOwner + 500 + i,
                                                       .state = ListingState::OnSale,
                                                       .item = kEgg,
                                                       .count = kEggs,
                                                       .price = kPrice});
    }
  });
  std::set<std::string> first;
  for (int i = 0; i < 20; ++i, test.Play(1))
    first.insert(Adverts(cleo).data(0).usertradedata().userinfo().userid());
  // Both must have come first at least once in 20 requests, and nobody else may have.
  EXPECT_EQ(first, (std::set{std::to_string(anna.id), std::to_string(ben.id)}));
}

TEST(MarketUpdateTest, AdvertsOfAnOlderVersionRunOn) {
  // Declared first so that the folder outlives both servers that use the file in it.
  const TempFolder folder;
  const std::string file = std::string(folder) + "/server.db";
  int seller = 0;
  {
    // This server ends with the block, before the next one opens the same file. Only the seller's
    // id is kept.
    TestServer before(file);
    seller = SecondPlayer(before.server, 12).id;
    before.server.realm.Do([&] {
      const Listing advert{.id = seller * game::kPlacesOfAnOwner + 1,
                           .state = ListingState::OnSale,
                           .item = kEgg,
                           .count = kEggs,
                           .price = kPrice,
                           .adEnds = Now() + kHour};
      // The row is written directly, with the time at which the advert ends as its key, instead of
      // through PutAdvert. A server started on this file must still find it.
      before.server.realm.World().RowsOf<Listing>("adverts").Put(advert.adEnds, advert);
    });
  }
  TestServer now(file);
  SecondPlayer ben(now.server, 12);
  const auto adverts = ben.game.Ask("trade.world", ws::WorldTradeReq()).As<ws::WorldTradeResp>();
  EXPECT_EQ(adverts.data(0).usertradedata().userinfo().userid(), std::to_string(seller));
}

TEST_F(MarketServerTest, TheDaysPurchasesEndAndCanBeBought) {
  test.server.realm.Do([&] {
    // Uses up the day's purchases without buying anything, so the refusal below comes from the
    // limit alone.
    for (int i = 0; i < GameSettings().tradebuylimit(); ++i) CountPurchase(ben.player);
  });
  ASSERT_EQ(anna.game.Ask("trade.shelve", Eggs(anna)).code, 0);
  const int place = PlaceOf(anna).id;
  EXPECT_EQ(Buy(ben, place), NetWorkErrorCode::ErrUnlock);
  const Heard reply = ben.game.Ask("trade.buy.permit.cnt", ws::TradeBuyPermitCntReq({.cnt = 1}));
  EXPECT_EQ(reply.As<ws::TradeBuyPermitCntResp>().permitbuycnt(), 1);
  // One more purchase costs 2 of the 50 gems.
  EXPECT_EQ(Has(ben, kDiamondKey), 48);
  EXPECT_EQ(Buy(ben, place), 0);

  // Older messages are dropped, so what is read below was sent after the day had passed.
  ben.game.Pushes().clear();
  test.clock.Step(kDay);
  test.server.Update();
  const auto told = ben.game.Pushes<ws::PushUserTradeInfo>("game.user.trade.info");
  ASSERT_FALSE(told.empty());
  EXPECT_EQ(told.back().buynum(), 0);
  // Purchases that were paid for end with the day too, and aren't carried over.
  EXPECT_EQ(told.back().permitbuyinfo().permitbuycnt(), 0);
}

TEST_F(MarketServerTest, OnlyTheFirstFriendSellsToBeginners) {
  SecondPlayer dora(test.server, 5);
  Set(dora, {{kCoinKey, 1000}});
  // Looks up the place where this neighbour sells wheat and lets Dora, at level 5, try to buy it.
  // Both neighbours are asked for the same item, so the answers differ by seller and not by goods.
  const auto buyFrom = [&](int neighbour) {
    int place = 0;
    test.server.realm.Do([&] {
      const auto& places = NeighbourStalls(test.server.realm).at(neighbour).places;
      place = std::ranges::find(places, game::kWheat, &Listing::item)->id;
    });
    return Buy(dora, place);
  };
  EXPECT_EQ(buyFrom(90001), 0);
  EXPECT_NE(buyFrom(90003), 0);
  ws::UserTradeShelveReq request = Eggs(anna);
  // Eggs fills in Anna's place, so it is replaced by one of Dora's own.
  request.mutable_data()->set_id(PlaceOf(dora).id);
  EXPECT_NE(dora.game.Ask("trade.shelve", request).code, 0);
}

}  // namespace
}  // namespace server
