// What the server makes of orders, and what it refuses.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/Lookup.h"
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Gifts.h"
#include "server/features/Island.h"
#include "server/features/Leagues.h"
#include "server/features/OrderMaker.h"
#include "server/features/Workers.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"
#include "tests/Veteran.h"

namespace server {
namespace {

using game::kWheat;

// The reference leads into the loaded content, not to a copy, so a row can also be recognised by
// its address, as the tests do with the pointers from MakeableGoods and OrderableGoods. A
// TestServer must be alive first, because it brings the sheets that this reads.
const game::ItemConfData& Item(int id) { return *engine::Run::Get<Content>().items.GetOrDefault(id); }

// The orders lie in a map by id, so this is the one with the lowest id of its type. It comes as a
// copy that later changes on the board don't reach, which is why tests call this again after a
// request. Without such an order the result is an empty Order.
Order FirstOf(Player& player, OrderType type) {
  for (const auto& [id, order] : player.Get<Orders>().all)
    if (order.type == type) return order;
  return {};
}

// Works for any request that has an order id. Whatever else a request needs, such as a slot or the
// owner of the order, the caller sets afterwards.
template <class Request>
Request About(int64_t order) {
  Request request;
  request.set_orderid(order);
  return request;
}

// Each test gets a new server and a new Anna of level 14, so nothing that one test does to her
// board or barn is felt in the next. The server is declared before her because she is built with
// it, and so it also outlives her.
class OrderServerTest : public testing::Test {
 protected:
  // Changes to a player go through realm.Do here and in all tests below, while reads are made
  // directly. The ten wheat and hundred diamonds come on top of whatever a new player of this
  // level holds.
  OrderServerTest() {
    test.server.realm.Do([&] { GiveItems(anna.player, {{kWheat, 10}, {game::kDiamondKey, 100}}); });
  }
  // Swaps only the goods of the first order of that type. Its id, state and rewards stay, so a
  // test can name what is asked for and still compare the pay with what the order had before. Two
  // calls for the same type change the same order as long as it is still the first.
  int64_t Asking(OrderType type, std::vector<OrderGoods> goods) {
    const int64_t id = FirstOf(anna.player, type).id;
    test.server.realm.Do([&] { EditOrder(anna.player, id).goods = goods; });
    return id;
  }

  TestServer test;
  SecondPlayer anna{test.server, 14};
};

TEST(OrderMakerTest, OrdersAskForWhatCanBeMadeEachKindOnceAndPayMoreThanTheWarehouse) {
  for (const int level : {2, 9, 28}) {
    TestServer test;
    SecondPlayer anna(test.server);
    test.server.realm.Do([&] {
      MakeVeteran(anna.player, level);
      std::set<int> open;
      // Gathers what all levels up to this one unlock, not just the last row, since goods of
      // earlier levels may still be asked for.
      for (const auto& row : engine::Run::Get<Content>().levels.growConfig.levelConfig)
        if (row.level <= level) open.insert(row.unlockItems.begin(), row.unlockItems.end());

      OrderMaker make(anna.player);
      for (int i = 0; i < 100; ++i) {
        // Odd turns draw a plane and even ones an order from home, fifty of each. They are only
        // drawn and not put on the board, so the board is the same for all hundred.
        const Order order = i % 2 ? make.Plane() : make.HomeOrder();
        int worth = 0;
        for (const OrderGoods& goods : order.goods) {
          EXPECT_TRUE(open.contains(goods.item)) << goods.item << " at level " << level;
          worth += Item(goods.item).sellList.front().num * goods.count;
        }
        // Needs() adds up the goods by item, so an item that was asked for twice would make it
        // shorter than the list of goods.
        EXPECT_EQ(order.Needs().size(), order.goods.size());
        // Coins and stars are added as equals here. Goods that sell for 40 at the warehouse must
        // bring at least 41 of both together.
        EXPECT_GT(Sum(order.rewards)[game::kCoinKey] + Sum(order.rewards)[game::kExpKey], worth);
      }
      const Order first = make.FirstShip();
      EXPECT_EQ(first.goods.size(), 3u);
      // PayItems throws when something is lacking, so this shows that the player holds all that
      // the first ship asks for. It really takes the goods, hence it comes last.
      EXPECT_NO_THROW(PayItems(anna.player, first.Needs()));
    });
  }
}

TEST(OrderMakerTest, OrdersBringTheStarsOfTheirWorkAgainAndShipsPayLikePlanes) {
  for (const int level : {9, 30}) {
    TestServer test;
    SecondPlayer anna(test.server);
    test.server.realm.Do([&] {
      MakeVeteran(anna.player, level);
      // A percentage: with a pay of 150, goods worth 80 in orders should bring 120 coins.
      const int pay = OrderRulesOf(anna.player).pay;
      OrderMaker make(anna.player);
      for (int i = 0; i < 100; ++i) {
        const Order order = i % 2 ? make.HomeOrder() : make.Ship();
        std::vector<game::ItemConf> asked;
        for (const OrderGoods& goods : order.goods) {
          const game::ItemConfData& item = Item(goods.item);
          asked.push_back({goods.item, goods.count});
          // How often the work has to be done for these goods. If one harvest yields 2 pieces, 6
          // pieces are 3 harvests, and the order must bring at least three times the stars of one.
          // The division is made in doubles, so half a harvest counts as half.
          const double made = double(goods.count) / item.collectRewards.front().num;
          EXPECT_GE(goods.exp, made * Sum(item.collectRewards)[game::kExpKey]) << goods.item;
        }
        // Ships and home orders are held to the same formula. The leeway of 2 coins is there
        // because rewards are whole numbers.
        EXPECT_NEAR(Sum(order.rewards)[game::kCoinKey], WorthInOrders(asked) * pay / 100, 2);
      }
    });
  }
}

TEST(OrderMakerTest, WhoeverAsksForMoreGoodsPaysNoLess) {
  int compared = 0;
  for (const int level : {4, 12, 30}) {
    TestServer test;
    SecondPlayer anna(test.server, level);
    std::vector<Order> drawn;
    test.server.realm.Do([&] {
      OrderMaker make(anna.player);
      // Planes and home orders go into one pool, so an order of one kind is also compared with
      // those of the other. The orders for news about each building on the island join them where
      // there is one.
      for (int i = 0; i < 150; ++i) drawn.insert(drawn.end(), {make.Plane(), make.HomeOrder()});
      for (const auto& [id, building] : anna.player.Get<Island>().buildings)
        if (auto news = make.PlaneForNews(building.unit)) drawn.push_back(*news);
    });
    // Tools and materials can't be compared with coins, but stars are worth as much.
    std::erase_if(drawn, [](const Order& order) {
      // One reward of another kind is enough to drop the order, even if it pays coins and stars as
      // well.
      return std::ranges::any_of(order.rewards, [](const game::ItemConf& reward) {
        return reward.id != game::kCoinKey && reward.id != game::kExpKey;
      });
    });
    const auto pay = [](const Order& order) {
      return Sum(order.rewards)[game::kCoinKey] + Sum(order.rewards)[game::kExpKey];
    };
    for (const Order& small : drawn)
      for (const Order& large : drawn) {
        // The pair counts only if the large order asks for at least as many of each item as the
        // small one. Small {wheat 2} fits into large {wheat 3, egg 1}, but {wheat 2, milk 1}
        // doesn't, as no milk counts as zero. The large order may ask for further items.
        const ItemCounts more = large.Needs();
        if (std::ranges::any_of(small.Needs(), [&](const auto& need) {
              return engine::ValueOr(more, need.first) < need.second;
            }))
          continue;
        ++compared;
        // Each pair is met in both directions, and two orders with the same needs must therefore
        // pay the same to within 2.
        EXPECT_LE(pay(small), pay(large) + 2) << small.goods.front().item << " at level " << level;
      }
  }
  // Without this the test would also pass if hardly any two orders could be compared.
  EXPECT_GT(compared, 1000);
}

TEST(OrderMakerTest, WhatTakesSeveralStepsPaysBetterThanABareHarvest) {
  TestServer test;
  // How many times the price at the warehouse an item brings in orders. The ratio makes cheap and
  // dear goods comparable, which their plain worth would not.
  const auto paysOverItsPrice = [](std::string_view name) {
    const int item = engine::Run::Get<Content>().sheets.names.Get(name);
    return WorthInOrders(item) / Item(item).sellList.front().num;
  };
  // The order of this list is the claim: each entry is compared with the one before it and must
  // pay strictly better, so a new item has to go where its ratio belongs.
  const std::string_view steps[] = {"pepper", "bread", "egg", "cheese", "hamburger", "spicy_popcorn"};
  for (size_t i = 1; i < std::size(steps); ++i)
    EXPECT_GT(paysOverItsPrice(steps[i]), paysOverItsPrice(steps[i - 1])) << steps[i];
}

TEST(OrderMakerTest, ABoardPaysInAllWaysAndNoOrderIsWorthManyTimesAnother) {
  for (const int level : {3, 6, 9, 14, 21, 30, 46}) {
    TestServer test;
    const SecondPlayer anna(test.server, level);
    const auto& orders = anna.player.Get<Orders>().all;
    // The kinds of first rewards on the board. PayOf puts what a sender gives at the front, so
    // this tells in how many ways the board pays. The beginner's order counts here too, though its
    // worth is left out below.
    std::set<int> gifts;
    std::vector<int> worth;
    for (const auto& [id, order] : orders) {
      if (order.type != OrderType::Plane) continue;
      if (!game::IsActivityOrder(order.diff)) gifts.insert(order.rewards.front().id);
      if (id == orders.begin()->first) continue;  // the first of all is for a beginner
      worth.push_back(0);
      for (const OrderGoods& goods : order.goods)
        worth.back() += Item(goods.item).sellList.front().num * goods.count;
    }
    // There must be at least as many kinds of pay as there are senders at this level, so no two of
    // them can share one unless another order adds a kind.
    EXPECT_GE(gifts.size(), SharesOfSenders(level).size()) << "at level " << level;
    // If the cheapest plane asks for goods worth 40 coins at the warehouse, the dearest may ask
    // for 120. Both calls need at least one plane besides the first order.
    EXPECT_LE(std::ranges::max(worth), 3 * std::ranges::min(worth)) << "at level " << level;
  }
}

TEST(OrderMakerTest, WhoPaysInSomethingElseGivesAQuarterOfTheCoins) {
  // The coins divide by four without a rest, so the expected values are exact: a quarter is 240,
  // and the other 720 turn into the gift.
  constexpr int kLevel = 30, kCoins = 960, kStars = 200;
  TestServer test;  // has the sheets
  engine::Random dice;
  for (int sender = 1; sender <= std::ssize(SharesOfSenders(kLevel)); ++sender) {
    // The lambda tells how many of an item the player holds. It says none for all of them, so no
    // gift is preferred because another is in good supply.
    std::vector<game::ItemConf> pay =
        PayOf(Sender(sender), kCoins, kStars, {kLevel, [](int) { return 0; }}, dice);
    const int gift = pay.front().id;
    // A sender who pays in coins gives the whole 960, all others 240.
    EXPECT_EQ(Sum(pay)[game::kCoinKey], gift == game::kCoinKey ? kCoins : kCoins / 4);
    // Where stars are the gift, the 720 coins become as many stars on top of the usual 200, which
    // makes 920. In all other cases the stars stay at 200.
    EXPECT_EQ(Sum(pay)[game::kExpKey], gift == game::kExpKey ? kStars + kCoins * 3 / 4 : kStars);
    // Diamonds are counted in minutes of earning: at 60 coins a minute, 720 coins would make 12
    // diamonds.
    if (gift == game::kDiamondKey) EXPECT_EQ(pay.front().num, kCoins * 3 / 4 / game::EarnedAMinute(kLevel));
  }
}

// Whoever lacks axes for the next land finds them where land is what an order pays for.
TEST(OrderMakerTest, ASenderGivesWhatThePlayerHasLeastOf) {
  TestServer test;
  engine::Random dice;
  const Names& names = engine::Run::Get<Content>().sheets.names;
  for (const char* lacking : {"shovel", "axe", "pickaxe"}) {
    // The player holds one of the tool in question and two of anything else, so a lead of a single
    // piece must already decide. The id is looked up once, when the lambda is made.
    const auto has = [item = names.Get(lacking)](int other) { return other == item ? 1 : 2; };
    EXPECT_EQ(PayOf(Sender::Gardeners, 960, 0, {30, has}, dice).front().id, names.Get(lacking));
  }
}

// Whoever comes by has made enough of each for one order. Each time that they take the goods from another
// order which they could have sent as well, and which pays in something else, they have chosen.
TEST(OrderMakerTest, ALateBoardMakesThePlayerChoose) {
  constexpr int kVisits = 20, kSentAtOnce = 4;
  for (const int level : {16, 30, 46}) {
    TestServer test;
    SecondPlayer anna(test.server, level);
    // An order can be sent if it is a plane, isn't waiting for its time to finish, and the barn
    // holds enough for it alone. The barn is read anew at each call, so the answer for the same
    // order may change once another has been sent.
    const auto canSend = [&](const Order& order) {
      return order.type == OrderType::Plane && order.finish == 0 &&
             std::ranges::all_of(order.Needs(), [&](const auto& need) {
               return CountItem(anna.player, need.first) >= need.second;
             });
    };
    int sent = 0, chosen = 0;
    for (int visit = 0; visit < kVisits; ++visit) {
      test.server.realm.Do([&] {
        // Fills the barn up to the largest single demand for each item, not to the sum. If two
        // orders want 3 and 5 eggs, there are 5 afterwards and not 8, so sending one of them takes
        // the eggs from the other.
        for (const auto& [id, order] : anna.player.Get<Orders>().all)
          for (const auto& [item, count] : order.Needs())
            GiveItems(anna.player, {{item, std::max(0, count - CountItem(anna.player, item))}});
      });
      for (int i = 0; i < kSentAtOnce; ++i) {
        // A copy, because sending changes the real board while the iterator and the pointers in
        // others must stay valid.
        const std::map<int64_t, Order> board = anna.player.Get<Orders>().all;
        // The start moves on with each visit and each order sent, so that the test doesn't favour
        // the lowest ids. On a board of 9, visit 7 begins with positions 7, 8, 0 and 1. If that
        // order can't go, the first one that can takes its turn.
        auto next = std::next(board.begin(), (visit + i) % std::ssize(board));
        if (!canSend(next->second))
          next = std::ranges::find_if(board, [&](const auto& entry) { return canSend(entry.second); });
        if (next == board.end()) break;
        std::vector<const Order*> others;
        // Remembers which orders could go at this moment and pay in another kind than the one
        // about to be sent. This must be done before the request, which takes goods out of the
        // barn.
        for (const auto& [id, order] : board)
          if (id != next->first && canSend(order) &&
              order.rewards.front().id != next->second.rewards.front().id)
            others.push_back(&order);
        ASSERT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(next->first)).code, 0);
        ++sent;
        // One lost alternative makes this a choice, and several still count once. The copies in
        // others haven't changed, so an order can fail now only for want of goods.
        chosen += std::ranges::any_of(others, [&](const Order* order) { return !canSend(*order); });
      }
    }
    // With RECKON set in the environment the figures are printed, which helps when the orders are
    // being balanced. The result of the test stays the same.
    if (std::getenv("RECKON")) fmt::print("level {}: {} of {} were chosen\n", level, chosen, sent);
    // Of 80 orders sent, more than 32 must have been choices. If none could be sent at all, this
    // fails as well, since 0 is not above 0.
    EXPECT_GT(chosen, sent * 2 / 5) << "at level " << level;
  }
}

TEST(OrderMakerTest, SomeOrdersCompeteForWhatIsScarceAndTheRestAskForManyThings) {
  for (const int level : {9, 21, 46}) {
    TestServer test;
    SecondPlayer anna(test.server, level);
    int contested = 0;
    constexpr int kSent = 30;
    for (int sent = 0; sent < kSent; ++sent) {
      const auto& board = anna.player.Get<Orders>().all;
      // For each item, asked counts how often planes want it and pieces how many they want
      // together.
      std::map<int, int> asked, pieces;
      for (const auto& [id, order] : board)
        for (const OrderGoods& goods : order.goods)
          if (order.type == OrderType::Plane) ++asked[goods.item], pieces[goods.item] += goods.count;
      // An item is contested when several orders want it and the barn can't serve them all. With
      // two orders for 3 and 4 eggs, 5 eggs in the barn make it contested and 7 don't. The sum
      // runs over all boards of the loop.
      for (const auto& [item, times] : asked)
        contested += times > 1 && CountItem(anna.player, item) < pieces[item];
      // The planes alone must ask for at least as many different things as there are orders on the
      // board, ships included.
      EXPECT_GE(asked.size(), board.size());
      const auto plane = std::ranges::find_if(board, [](const auto& entry) {
        return entry.second.type == OrderType::Plane && !game::IsHomeOrder(entry.second.diff);
      });
      test.server.realm.Do([&] { GiveItems(anna.player, plane->second.Needs()); });
      ASSERT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(plane->first)).code, 0);
    }
    // Over 30 boards the sum must lie between 16 and 119. That is more than one contested item on
    // every second board and fewer than four on each, on average.
    EXPECT_GT(contested, kSent / 2) << "at level " << level;
    EXPECT_LT(contested, 4 * kSent) << "at level " << level;
  }
}

TEST(OrderMakerTest, FromTheFirstEveningOnTwoOrdersWantTheSameAndPayInDifferentWays) {
  constexpr int kSent = 20;
  for (int level = 2; level <= 9; ++level) {
    const int most = level > 2 ? 2 : 3;  // the first goods are few
    int withAChoice = 0;
    TestServer test;
    SecondPlayer anna(test.server, level);
    for (int sent = 0; sent < kSent; ++sent) {
      // For each item, the different senders who want it. Two orders from the same sender leave
      // one entry, as they offer no other kind of pay.
      std::map<int, std::set<int>> sendersOf;  // by what they want
      std::map<int, int> orders;
      std::vector<int64_t> planes;
      for (const auto& [id, order] : anna.player.Get<Orders>().all) {
        // Only planes that aren't from home are looked at and sent, so the limit for each item and
        // the choice hold among these alone.
        if (order.type != OrderType::Plane || game::IsHomeOrder(order.diff)) continue;
        planes.push_back(id);
        for (const OrderGoods& goods : order.goods) {
          sendersOf[goods.item].insert(order.diff);
          EXPECT_LE(++orders[goods.item], most) << Item(goods.item).name << " at level " << level;
        }
      }
      withAChoice +=
          std::ranges::any_of(sendersOf, [](const auto& entry) { return entry.second.size() > 1; });
      // Goes through the board in steps of two. With five planes the positions are 0, 2, 4, 1, 3,
      // with six they are 0, 2, 4 and again from 0, so that the orders sent aren't just the
      // oldest.
      const int64_t next = planes[size_t(sent) * 2 % planes.size()];
      test.server.realm.Do([&] { GiveItems(anna.player, anna.player.Get<Orders>().all.at(next).Needs()); });
      ASSERT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(next)).code, 0);
    }
    // None is left where all others want only what has just been sent.
    EXPECT_GE(withAChoice, kSent - 1) << "at level " << level;
  }
}

TEST(OrderMakerTest, SixOrdersInARowAskForDifferentGoods) {
  constexpr int kSent = 30;
  constexpr size_t kInARow = 6;
  // Pairs of a level and of how many of six orders in a row may ask for the same item there.
  for (const auto& [level, most] : {std::pair(4, 3), {6, 2}, {8, 3}, {12, 2}}) {
    TestServer test;
    SecondPlayer anna(test.server, level);
    // The goods of the latest new orders, oldest first. Once there are more than six, the oldest
    // is dropped, so each check sees a window that moves on by one order.
    std::vector<std::vector<OrderGoods>> row;
    for (int sent = 0; sent < kSent; ++sent) {
      const auto& board = anna.player.Get<Orders>().all;
      const auto plane = std::ranges::find_if(board, [](const auto& entry) {
        return entry.second.type == OrderType::Plane && !game::IsHomeOrder(entry.second.diff);
      });
      // The id that the next order will get. It has to be read before the request, as the new
      // order moves lastId on.
      const int64_t next = anna.player.Get<Orders>().lastId + 1;
      test.server.realm.Do([&] { GiveItems(anna.player, plane->second.Needs()); });
      ASSERT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(plane->first)).code, 0);
      // The board is a reference to the live one, so after the request it already shows the new
      // order. If nothing has come under this id, the order sent had no successor and the window
      // stays as it is.
      if (!board.contains(next)) continue;  // that one was on top of the others
      row.push_back(board.at(next).goods);
      if (row.size() > kInARow) row.erase(row.begin());
      std::map<int, int> asked;
      for (const std::vector<OrderGoods>& order : row)
        for (const OrderGoods& goods : order) ++asked[goods.item];
      for (const auto& [item, times] : asked)
        EXPECT_LE(times, most) << Item(item).name << " after " << sent << " at level " << level;
    }
  }
}

TEST(OrderMakerTest, TheNextOrderAsksForOtherGoodsAndSomeForMilk) {
  for (const int level : {2, 3, 4}) {
    TestServer test;
    SecondPlayer anna(test.server, level);
    const int milk = engine::Run::Get<Content>().sheets.names.Get("milk");
    test.server.realm.Do([&] { GiveItems(anna.player, {{milk, 3}}); });  // the first lesson's
    std::set<int> asked;
    for (int round = 0; round < 4; ++round) {
      // Loops over a copy, since each request takes an order from the real board and may add
      // others. Orders that arrive during a round have their turn in the next one.
      for (const auto& [id, sent] : std::map(anna.player.Get<Orders>().all)) {
        if (sent.finish != 0 || game::IsHomeOrder(sent.diff)) continue;  // the next one at home takes a while
        test.server.realm.Do([&] { GiveItems(anna.player, sent.Needs()); });
        const int64_t next = anna.player.Get<Orders>().lastId + 1;  // a new level may bring others after it
        ASSERT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(id)).code, 0);
        if (!anna.player.Get<Orders>().all.contains(next)) continue;  // that one was on top of the others
        for (const OrderGoods& goods : anna.player.Get<Orders>().all.at(next).goods) {
          // Only the direct successor is compared with the order just sent. The same item may
          // return later, or stand in an order that was there before.
          EXPECT_FALSE(sent.Needs().contains(goods.item)) << goods.item << " again at level " << level;
          asked.insert(goods.item);
        }
      }
    }
    // Orders that were there from the start and are still open count too, as milk may be asked for
    // by one that was never the next.
    for (const auto& [id, open] : anna.player.Get<Orders>().all)
      for (const OrderGoods& goods : open.goods) asked.insert(goods.item);
    EXPECT_TRUE(asked.contains(milk)) << "level " << level;
  }
}

TEST(OrderMakerTest, ALuckyCatchOfTheFirstEveningIsTooDearForAnyOrder) {
  TestServer test;
  SecondPlayer anna(test.server, 2);
  const int shark = engine::Run::Get<Content>().sheets.names.Get("fish_shark");
  test.server.realm.Do([&] {
    GiveItems(anna.player, {{shark, 1}});
    // The orders go straight into the map, past any limit of places, so the board grows by twenty.
    // The maker is built anew for each, after the one before has been stored.
    auto& all = anna.player.Edit<Orders>().all;
    for (int64_t id = 1001; id <= 1020; ++id) {  // until every other thing is asked for often
      const Order order = OrderMaker(anna.player).Plane();
      EXPECT_FALSE(order.Needs().contains(shark));
      all[id] = order;
    }
  });
}

TEST(OrderMakerTest, AFewDearPiesKeepNobodyFromAskingForFish) {
  for (const int level : {16, 20}) {
    TestServer test;
    SecondPlayer anna(test.server, level);
    const Names& names = engine::Run::Get<Content>().sheets.names;
    const int carp = names.Get("fish_carp");
    int wanted = 0;
    test.server.realm.Do([&] {
      GiveItems(anna.player, {{names.Get("pumpkin_pie"), 4}, {carp, 12}});
      // The board that Anna began with was drawn before she had pies and fish. Clearing it first
      // makes all orders counted below come from the barn as it is now.
      anna.player.Edit<Orders>().all.clear();
      FillBoard(anna.player);
      for (const auto& [id, order] : anna.player.Get<Orders>().all) wanted += order.Needs()[carp];
    });
    EXPECT_GT(wanted, 0) << "at level " << level;
  }
}

TEST(OrderMakerTest, TheFirstOrdersAskForNoMoreThanALoafAndABottleOfMilkAndTheNextOnesAreWorthATap) {
  constexpr int kLoafAndMilk = 26, kWorthATap = 10;  // coins at the warehouse
  for (const int level : {2, 3, 4}) {
    TestServer test;
    SecondPlayer anna(test.server, level);
    test.server.realm.Do([&] {
      // How many different goods an order may have, starting with the board that the player finds
      // and then adding each one drawn. It needs to contain 2, so that not all orders are for a
      // single thing.
      std::set<size_t> kinds;
      for (const auto& [id, order] : anna.player.Get<Orders>().all) kinds.insert(order.goods.size());
      for (int i = 0; i < 100; ++i) {
        OrderMaker make(anna.player);
        const Order order = i % 2 ? make.Plane() : make.HomeOrder();
        kinds.insert(order.goods.size());
        int worth = 0;
        for (const OrderGoods& goods : order.goods)
          worth += Item(goods.item).sellList.front().num * goods.count;
        // At level 2 there is only a ceiling, at levels 3 and 4 only a floor, both in coins at the
        // warehouse: at most 26 for the first orders, at least 10 for the later ones.
        if (level == 2) EXPECT_LE(worth, kLoafAndMilk);
        if (level > 2) EXPECT_GE(worth, kWorthATap) << "at level " << level;
      }
      EXPECT_TRUE(kinds.contains(2)) << "at level " << level;
    });
  }
}

TEST(OrderMakerTest, WhoSendsTheSmallestOrdersFirstGoesOnFindingSmallOnes) {
  TestServer test;
  SecondPlayer anna(test.server, 30);
  // Ships and home orders count as 99 goods, so the search for the smallest passes them over as
  // long as there is any other plane. If there were none, the check against 2 would fail.
  const auto sizeOf = [](const auto& entry) {
    const Order& order = entry.second;
    return order.type == OrderType::Plane && !game::IsHomeOrder(order.diff) ? order.goods.size() : 99;
  };
  for (int sent = 0; sent < 60; ++sent) {
    // Copies the entry, because the order is gone from the board once it has been sent and its
    // needs and id are still used. Among orders of the same size the one with the lowest id goes
    // first.
    const auto smallest = *std::ranges::min_element(anna.player.Get<Orders>().all, {}, sizeOf);
    EXPECT_LE(sizeOf(smallest), 2u) << "after " << sent;
    test.server.realm.Do([&] { GiveItems(anna.player, smallest.second.Needs()); });
    ASSERT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(smallest.first)).code, 0);
  }
}

TEST(OrderMakerTest, WhoHasALittleOfEverythingFindsOrdersToSendWithinMinutes) {
  // The limit is in seconds, like the build times: 15 minutes are 900.
  constexpr int kWanted = 3, kMinutes = 15 * 60;
  constexpr int kForFish = 2;  // they wait until some are caught
  for (const int level : {12, 21, 30})
    for (const int ofEach : {1, 2, 3}) {
      TestServer test;
      SecondPlayer anna(test.server, level);
      const int sardine = engine::Run::Get<Content>().sheets.names.Get("fish_sardine");
      test.server.realm.Do([&] {
        anna.player.Edit<Orders>().all.clear();
        // These orders are added before the board is filled, so they are there as it chooses the
        // rest. Each wants nine sardines, far more than the one to three that the player gets of
        // each thing.
        for (int i = 0; i < kForFish; ++i) AddOrder(anna.player, {.goods = {{.item = sardine, .count = 9}}});
        // Brings each of the goods up to the wanted number. Whoever starts with more keeps it, so
        // this is the least and not the exact stock.
        for (const game::ItemConfData* item : MakeableGoods(anna.player))
          if (const int more = ofEach - CountItem(anna.player, item->id); more > 0)
            GiveItems(anna.player, {{item->id, more}});
        FillBoard(anna.player);
      });
      const auto& orders = anna.player.Get<Orders>().all;
      const auto ready = std::ranges::count_if(orders, [&](const auto& entry) {
        const auto& [id, order] = entry;
        return order.type == OrderType::Plane && !game::IsHomeOrder(order.diff) &&
               std::ranges::all_of(order.Needs(), [&](const auto& need) {
                 // Only what is missing has to be made, and each good is timed by itself. Two
                 // missing pieces of 300 seconds take 600 and pass, four take 1200 and don't.
                 // Different goods of one order aren't added up.
                 const int lacking = std::max(0, need.second - CountItem(anna.player, need.first));
                 return Item(need.first).buildTime * lacking <= kMinutes;
               });
      });
      EXPECT_GE(ready, kWanted) << "at level " << level << " with " << ofEach << " of each";
    }
}

TEST(OrderMakerTest, EachOrderOfTheFirstBoardIsWorthItsPlace) {
  for (const int level : {2, 12, 30}) {
    TestServer test;
    SecondPlayer anna(test.server);
    test.server.realm.Do([&] {
      MakeVeteran(anna.player, level);
      anna.player.Edit<Orders>().all.clear();
      FillBoard(anna.player);
      // Holds for ships and home orders as well. With a worth of 100 in the rules for this player,
      // each order has to bring 50 coins or more.
      for (const auto& [id, order] : anna.player.Get<Orders>().all)
        EXPECT_GE(Sum(order.rewards)[game::kCoinKey], OrderRulesOf(anna.player).worth / 2) << level;
    });
  }
}

TEST(OrderMakerTest, NoWorkshopIsWantedForLongerThanAPlayerWaits) {
  constexpr int kSent = 20;
  constexpr double kRival = 1.2;  // it asks for as many as the other order does
  for (const int level : {9, 12, 21, 30}) {
    TestServer test;
    SecondPlayer anna(test.server, level);
    for (int sent = 0; sent < kSent; ++sent) {
      // The goods are taken away again before each check, so what the orders want is work still to
      // be done. The board is made anew only in the first round; later it is what sending orders
      // has left.
      test.server.realm.Do([&] {  // the barns are bare
        for (const game::ItemConfData* item : MakeableGoods(anna.player))
          if (const int held = CountItem(anna.player, item->id)) PayItems(anna.player, {{item->id, held}});
        if (sent == 0) {
          anna.player.Edit<Orders>().all.clear();
          FillBoard(anna.player);
        }
      });
      const auto& orders = anna.player.Get<Orders>().all;
      for (const auto& kind : Data().buildings.buildingDetailV2.detailList) {
        if (kind.buildingType != game::BuildingType::Factory) continue;
        // The time one workshop would need for all that the whole board wants of its goods: 3
        // pieces of 600 seconds and 2 of 300 make 2400.
        int seconds = 0;
        for (const auto& [id, order] : orders)
          for (const auto& [item, count] : order.Needs())
            if (std::ranges::count(kind.productIdList, item) > 0) seconds += count * Item(item).buildTime;
        // A kind of which the player has none is measured like a single one. Otherwise its limit
        // would be zero.
        const int workshops = std::max(1, CountUnits(anna.player.Get<Island>(), kind.id));
        EXPECT_LE(seconds, kRival * OrderRulesOf(anna.player).work * workshops)
            << kind.name << " at level " << level << " after " << sent;
      }
      // Steps over the first five places of the board in turn. If a ship or a waiting plane stands
      // there, nothing is sent in this round, but the next one still checks the board.
      const int64_t next = std::next(orders.begin(), sent % 5)->first;
      if (orders.at(next).type != OrderType::Plane || orders.at(next).finish != 0) continue;
      test.server.realm.Do([&] { GiveItems(anna.player, orders.at(next).Needs()); });
      ASSERT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(next)).code, 0);
    }
  }
}

TEST(OrderMakerTest, OrdersLikeWhatTheBarnsAreFullOf) {
  for (const char* name : {"carrot", "cream"}) {
    std::map<bool, int> wanted;  // with and without plenty of it
    for (const bool isFull : {false, true}) {
      TestServer test;
      SecondPlayer anna(test.server, 12);
      const int item = engine::Run::Get<Content>().sheets.names.Get(name);
      test.server.realm.Do([&] {
        // Both runs take the same path and differ only in the fifty pieces. Giving zero leaves the
        // barn as it was.
        GiveItems(anna.player, {{item, isFull ? 50 : 0}});
        anna.player.Edit<Orders>().all.clear();
        FillBoard(anna.player);
        for (const auto& [id, order] : anna.player.Get<Orders>().all) wanted[isFull] += order.Needs()[item];
      });
    }
    EXPECT_GT(wanted[true], wanted[false]) << name;
  }
}

TEST(OrderMakerTest, WhatIsMadeOfMakeableGoodsIsMakeable) {
  for (const int level : {4, 28}) {
    TestServer test;
    SecondPlayer anna(test.server, level);
    const auto makeable = MakeableGoods(anna.player);
    // Coins count as makeable because they stand among the costs of some things without being
    // goods. For the rest the address must be in the list exactly once, so a duplicate would also
    // be noticed.
    const auto canMake = [&](int item) {
      return item == game::kCoinKey || std::ranges::count(makeable, &Item(item)) == 1;
    };
    // The rule is tested in both directions. An item is makeable if its level is reached and all
    // its ingredients are makeable, and otherwise it must not be. Something without costs needs
    // only the level.
    for (const auto& row : engine::Run::Get<Content>().levels.growConfig.levelConfig)
      for (const int item : row.unlockItems)
        EXPECT_EQ(canMake(item), row.level <= level &&
                                     std::ranges::all_of(Item(item).costList, canMake, &game::ItemConf::id))
            << item << " at level " << level;
  }
}

TEST(OrderMakerTest, WhatAWorkerHelpsWithIsWantedMoreOften) {
  constexpr int kBrock = 1030110, kSent = 40;
  std::map<bool, int> wanted;  // with and without his help
  for (const bool helps : {false, true}) {
    TestServer test;
    SecondPlayer anna(test.server, 6);
    if (helps) test.server.realm.Do([&] { Promote(anna.player, kBrock); });
    const int milk = engine::Run::Get<Content>().sheets.names.Get("milk");
    for (int sent = 0; sent < kSent; ++sent) {
      const auto& board = anna.player.Get<Orders>().all;
      const auto isThere = [](const auto& entry) {
        return entry.second.type == OrderType::Plane && !game::IsHomeOrder(entry.second.diff);
      };
      // A copy, since the order leaves the board with the request.
      const Order order = std::ranges::find_if(board, isThere)->second;
      // Counts orders that want milk, not bottles, so one large order weighs no more than a small
      // one.
      wanted[helps] += order.Needs()[milk] > 0;
      test.server.realm.Do([&] { GiveItems(anna.player, order.Needs()); });
      ASSERT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(order.id)).code, 0);
    }
  }
  // The help has to raise the number by more than a quarter, in whole numbers: 8 orders without it
  // call for at least 11 with it.
  EXPECT_GT(wanted[true], wanted[false] * 5 / 4) << wanted[false];
}

TEST(OrderMakerTest, WhoeverOpensAWorkshopOrPenFindsAnOrderForItsGoods) {
  TestServer test;
  SecondPlayer anna(test.server, 32);
  const auto& orders = anna.player.Get<Orders>().all;
  int opened = 0;
  for (const auto& kind : engine::Run::Get<Content>().buildings.buildingDetailV2.detailList) {
    // Passed over are the fields, the feed mill, kinds without a first copy, and those whose goods
    // all take a night.
    if (kind.id == game::kPlowland || kind.id == game::kFeedMill || !kind.Copy(1) ||
        std::ranges::all_of(kind.productIdList, TakesANight))
      continue;
    int64_t workshop = 0;
    test.server.realm.Do([&] {
      auto& buildings = anna.player.Edit<Island>().buildings;
      for (const auto& [id, building] : buildings)
        if (building.unit == kind.id) workshop = id;
      // Keeps one building of the kind at most, so that finishing it is the opening of the first.
      // If the island has none, there is nothing to erase and the kind is skipped below.
      std::erase_if(buildings, [&](const auto& entry) {
        return entry.second.unit == kind.id && entry.first != workshop;
      });
      if (!workshop) return;
      // Puts the finished building back to where it waits for its last costs. They are handed to
      // the player right after, so the request can complete it as in the game.
      buildings.at(workshop).state = game::BuildState::InBuilding;
      GiveItems(anna.player, Sum(kind.Copy(1)->costAfterList));
    });
    if (!workshop) continue;
    const size_t before = orders.size();
    ws::CollectUnitReq finish;
    finish.add_idlist(workshop);
    ASSERT_EQ(anna.game.Ask("resource.unit.collect", finish).code, 0) << kind.name;
    ASSERT_EQ(orders.size(), before + 1) << kind.name;
    // The newest order has the highest id and is therefore the last in the map. It is copied
    // because it is sent a few lines further on.
    const Order news = orders.rbegin()->second;
    const OrderGoods& goods = news.goods.front();
    EXPECT_TRUE(std::ranges::count(kind.productIdList, goods.item)) << kind.name << " for " << goods.item;
    EXPECT_GT(Sum(news.rewards)[game::kCoinKey], 1.6 * Item(goods.item).sellList.front().num * goods.count);

    test.server.realm.Do([&] { GiveItems(anna.player, news.Needs()); });
    ASSERT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(news.id)).code, 0);
    // An order for news isn't replaced when it leaves, so the board shrinks to its former size.
    // That also keeps the count right for the next kind.
    EXPECT_EQ(orders.size(), before) << "it was on top of the others";
    ++opened;
  }
  EXPECT_GT(opened, 10);
}

TEST(OrderMakerTest, TheEveningThatBringsACropOfTheNightHasAnOrderForTomorrow) {
  TestServer test;
  SecondPlayer anna(test.server, 3);
  const auto& orders = anna.player.Get<Orders>().all;
  const int pumpkin = engine::Run::Get<Content>().sheets.names.Get("pumpkin");
  // Gives ten stars at a time until the level is there, so the levels are reached as in play and
  // not by one large gift. Ben gets exactly such a gift below.
  const auto reach = [&](int level) {
    test.server.realm.Do([&] {
      while (CountItem(anna.player, game::kLevelKey) < level) GiveItems(anna.player, {{game::kExpKey, 10}});
    });
  };
  const auto wanted = [&] {
    return std::ranges::count_if(orders, [&](const auto& one) { return one.second.Needs()[pumpkin] > 0; });
  };
  EXPECT_EQ(wanted(), 0);
  reach(4);
  ASSERT_EQ(wanted(), 1);
  const Order promise = orders.rbegin()->second;
  // What one field yields. If that is 2 pumpkins, the order may ask for 6, which is three fields.
  const int perField = Data().items.GetOrDefault(pumpkin)->collectRewards.front().num;
  EXPECT_LE(promise.Needs()[pumpkin], 3 * perField) << "the other fields are for this evening";
  const size_t board = orders.size();
  // The promise must bring more than twice the coins of each other order, as it is waited for
  // until the next day.
  for (const auto& [id, order] : orders)
    if (id != promise.id)
      EXPECT_GT(Sum(promise.rewards)[game::kCoinKey], 2 * Sum(order.rewards)[game::kCoinKey]);

  const auto send = [&](const Order& order) {
    test.server.realm.Do([&] { GiveItems(anna.player, order.Needs()); });
    EXPECT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(order.id)).code, 0);
    return orders.size();
  };
  // The order is copied out of the map first, because send gets a reference and the entry goes
  // away with the request. The size stays the same, as this order is replaced by a new one.
  EXPECT_EQ(send(Order(orders.begin()->second)), board) << "it keeps no place from the others";
  EXPECT_EQ(send(promise), board - 1) << "it was on top of them";
  reach(5);
  EXPECT_EQ(wanted(), 0) << "it is no news any more";

  SecondPlayer ben(test.server, 3);
  test.server.realm.Do([&] {
    const int stars = engine::Run::Get<Content>().levels.GetOrDefault(5)->exp;
    // The stars that are missing up to level 5, all in one gift, so that level 4 is passed without
    // a stop. Its news must arrive all the same.
    GiveItems(ben.player, {{game::kExpKey, stars - CountItem(ben.player, game::kExpKey)}});
  });
  ASSERT_EQ(CountItem(ben.player, game::kLevelKey), 5);
  EXPECT_TRUE(std::ranges::any_of(ben.player.Get<Orders>().all, [&](const auto& one) {
    return one.second.Needs()[pumpkin] > 0;
  })) << "two levels at once";
}

TEST_F(OrderServerTest, OneOrderAfterTheOtherIsSentWithoutAWait) {
  for (int sent = 0; sent < 9; ++sent) {
    // Finds the first plane anew each time, because the one before has left. Nine orders for one
    // wheat each are covered by the ten that Anna was given.
    const auto request = About<ws::SubmitPlaneOrderReq>(Asking(OrderType::Plane, {{kWheat, 1}}));
    EXPECT_EQ(anna.game.Ask("order.plane.submit", request).code, 0) << sent;
  }
}

TEST_F(OrderServerTest, WhoeverEntersIsToldOfTheOrderThatFillsAFreePlace) {
  const int64_t last = FirstOf(anna.player, OrderType::Plane).id;
  // Erasing it directly leaves the place free, whereas sending the order would bring the next one
  // at once. Only entering fills it, and the player must be told of exactly the orders that the
  // server then holds.
  test.server.realm.Do([&] { anna.player.Edit<Orders>().all.erase(last); });
  anna.Enter();
  std::set<int64_t> told, known;
  for (const auto& state : anna.game.Pushes<ws::GetUserAssetResp>("user.asset.get"))
    for (const ws::UserOrderInfo& order : state.orderinfolist()) told.insert(order.orderid());
  for (const auto& [id, order] : anna.player.Get<Orders>().all) known.insert(id);
  EXPECT_EQ(told, known);
  EXPECT_GT(*known.rbegin(), last);
}

TEST_F(OrderServerTest, OrdersAskForManyThingsAndNoneForFeed) {
  std::map<int, int> asked;
  test.server.realm.Do([&] {
    anna.player.Edit<Orders>().all.clear();
    FillBoard(anna.player);
    // All goods that could be asked for start at zero, so those that no order wants still count in
    // the average. It also means that feed is missing only if it can't be asked for at all.
    for (const game::ItemConfData* goods : OrderableGoods(anna.player)) asked[goods->id] = 0;
    // Ships add zero, so their goods are listed but only planes are counted.
    for (const auto& [id, order] : anna.player.Get<Orders>().all)
      for (const OrderGoods& goods : order.goods) asked[goods.item] += order.type == OrderType::Plane;
  });
  for (const int feed : engine::Run::Get<Content>().buildings.GetOrDefault(game::kFeedMill)->productIdList)
    EXPECT_FALSE(asked.contains(feed)) << "the animals need it";
  int total = 0, most = 0;
  for (const auto& [goods, times] : asked) total += times, most = std::max(most, times);
  constexpr int kRivals = 3;
  // No item may be wanted much more often than the average, though three times is always fine.
  // With 20 goods and 30 requests the limit is max(3, 2) = 3, with 90 requests it is 5.
  EXPECT_LE(most, std::max(kRivals, total / int(asked.size()) + 1));
}

TEST_F(OrderServerTest, OrdersAskForFishAndWhatTakesANightOnceThePlayerHasSomeAndForNoMoreOfIt) {
  constexpr int kHeld = 3;
  for (const char* name : {"fish_carp", "pumpkin"}) {
    const int item = engine::Run::Get<Content>().sheets.names.Get(name);
    // By all orders of a long board together.
    const auto asked = [&] {
      int pieces = 0;
      // Each order is stored before the next one is drawn, so the maker sees what the others want
      // already. The sixty together show whether the stock is promised more than once.
      test.server.realm.Do([&] {
        anna.player.Edit<Orders>().all.clear();
        for (int i = 0; i < 60; ++i)
          pieces += AddOrder(anna.player, OrderMaker(anna.player).Plane()).Needs()[item];
      });
      return pieces;
    };
    // The first run needs a barn without any of it, as fish and crops of the night are asked for
    // only when some are held.
    test.server.realm.Do([&] { PayItems(anna.player, {{item, CountItem(anna.player, item)}}); });
    EXPECT_EQ(asked(), 0) << name;
    test.server.realm.Do([&] { GiveItems(anna.player, {{item, kHeld}}); });
    const int pieces = asked();
    EXPECT_GT(pieces, 0) << name;
    // The limit is for all sixty orders together: three fish in the barn may be wanted three times
    // in all, not three by each order.
    EXPECT_LE(pieces, kHeld) << name;
    test.server.realm.Do([&] { PayItems(anna.player, {{item, kHeld}}); });
  }
}

TEST_F(OrderServerTest, OrdersWantMuchOfWhatHasFilledTheBarnInOneNight) {
  constexpr int kHeld = 40;
  const int pumpkin = engine::Run::Get<Content>().sheets.names.Get("pumpkin");
  int wanted = 0;
  test.server.realm.Do([&] {
    // Fills up to exactly 40, whatever Anna had. The board is then made anew, and its orders
    // together must want more than 10.
    GiveItems(anna.player, {{pumpkin, kHeld - CountItem(anna.player, pumpkin)}});
    anna.player.Edit<Orders>().all.clear();
    FillBoard(anna.player);
    for (const auto& [id, order] : anna.player.Get<Orders>().all) wanted += order.Needs()[pumpkin];
  });
  EXPECT_GT(wanted, kHeld / 4);
}

TEST_F(OrderServerTest, ShipsSeldomBringWhatThePlayerHasPlentyOf) {
  const int shovel = engine::Run::Get<Content>().sheets.names.Get("shovel");
  const auto shipsWithShovels = [&] {
    int ships = 0;
    test.server.realm.Do([&] {
      OrderMaker make(anna.player);
      // The ships are only drawn, so the two hundred don't influence each other through the board.
      // What counts is how many bring shovels, not how many shovels they bring.
      for (int i = 0; i < 200; ++i) ships += int(Sum(make.Ship().rewards).contains(shovel));
    });
    return ships;
  };
  const int before = shipsWithShovels();
  test.server.realm.Do([&] { GiveItems(anna.player, {{shovel, 20}}); });
  EXPECT_LT(shipsWithShovels(), before / 2);
}

TEST_F(OrderServerTest, TheFirstShipCanBeLoadedAlsoFromBareBarns) {
  test.server.realm.Do([&] {
    for (const game::ItemConfData* item : MakeableGoods(anna.player))
      if (const int held = CountItem(anna.player, item->id)) PayItems(anna.player, {{item->id, held}});
    anna.player.Edit<Orders>().all.clear();
    // Must come after the barn has been emptied, as the first ship is meant to fit what the player
    // has at this moment.
    FillBoard(anna.player);
    EXPECT_NO_THROW(PayItems(anna.player, FirstOf(anna.player, OrderType::Train).Needs()));
  });
}

TEST_F(OrderServerTest, AShipPaysForTheCrateThatHasComeInPlaceOfAnother) {
  const int64_t id = Asking(OrderType::Train, {{kWheat, 1}});
  // Two coins are less than the new crate should bring, so the last check can pass only if the
  // change of the crate has also raised the reward.
  test.server.realm.Do([&] { EditOrder(anna.player, id).rewards = {{game::kCoinKey, 2}}; });
  ws::RefreshOrderSlotReq change = About<ws::RefreshOrderSlotReq>(id);
  change.set_slotid(0);
  ASSERT_EQ(anna.game.Ask("order.slot.refresh", change).code, 0);
  const Order& ship = anna.player.Get<Orders>().all.at(id);
  const OrderGoods& crate = ship.goods.front();
  EXPECT_GT(ship.rewards.front().num, crate.count * Item(crate.item).sellList.front().num);
}

TEST_F(OrderServerTest, AnOrderIsPaidOnceAndOnlyForAllItsGoods) {
  // Asks for two more than Anna holds: with 12 wheat it wants 14. Only an offer to buy exactly the
  // two missing ones may succeed.
  auto submit = About<ws::SubmitPlaneOrderReq>(
      Asking(OrderType::Plane, {{kWheat, CountItem(anna.player, kWheat) + 2}}));
  const ItemCounts before = AllItems(anna.player);
  // One piece is too few and leaves the order short, which is code 312. Too many, none, or an item
  // that the order doesn't want are wrong requests with code 209.
  const struct {
    int item, count, code;
  } refused[] = {{kWheat, 1, 312}, {kWheat, 999, 209}, {kWheat, 0, 209}, {game::kEgg, 2, 209}};
  // Refers to the entry inside the request, so each change below alters what is sent next.
  ws::CommonItemInfo& bought = *submit.add_gemexchangeitem();
  for (const auto [item, count, code] : refused) {
    bought.set_itemid(item);
    bought.set_itemcnt(count);
    EXPECT_EQ(anna.game.Ask("order.plane.submit", submit).code, code) << count << " of " << item;
  }
  // Refused requests must leave everything as it was, including the diamonds offered and the wheat
  // already there.
  EXPECT_EQ(AllItems(anna.player), before);

  bought.set_itemid(kWheat);
  bought.set_itemcnt(2);
  EXPECT_EQ(anna.game.Ask("order.plane.submit", submit).code, 0);
  EXPECT_EQ(anna.game.Ask("order.plane.submit", submit).code, 209);
  // The second, refused request must not cost anything either, so just two pieces have been paid
  // for.
  EXPECT_EQ(CountItem(anna.player, game::kDiamondKey),
            before.at(game::kDiamondKey) - 2 * Item(kWheat).diamondCost);
}

TEST_F(OrderServerTest, WhatAFriendHasFilledInTheMeantimeCostsNothing) {
  const ItemCounts before = AllItems(anna.player);
  auto submit = About<ws::SubmitPlaneOrderReq>(Asking(OrderType::Plane, {{kWheat, 999}}));
  auto load = About<ws::SlotMuiltPlaceReq>(Asking(OrderType::Train, {{kWheat, 999, 1}, {game::kEgg, 2, 1}}));
  // Both requests still offer to buy 900 wheat for diamonds, as they would if they had been
  // written before the friend helped. Nothing of it may be charged.
  for (auto* items : {submit.mutable_gemexchangeitem(), load.mutable_exchangeitem()}) {
    *items->Add() = ws::CommonItemInfo({.itemid = kWheat, .itemcnt = 900});
  }
  test.server.realm.Do([&] {
    GiveItems(anna.player, {{game::kEgg, 2}});
    // A plane is filled as a whole and has the state on the order, while a ship has it on each
    // crate. The eggs are left for Anna to pay, which is why she is given two.
    EditOrder(anna.player, submit.orderid()).state = OrderCommonState::ReapHelp;
    EditOrder(anna.player, load.orderid()).goods[0].state = OrderCommonState::ReapHelp;
  });
  EXPECT_EQ(anna.game.Ask("order.plane.submit", submit).code, 0);
  EXPECT_EQ(anna.game.Ask("order.slot.multi.place", load).code, 0);
  for (const int item : {kWheat, game::kEgg, game::kDiamondKey})
    EXPECT_EQ(CountItem(anna.player, item), before.contains(item) ? before.at(item) : 0) << item;
}

TEST_F(OrderServerTest, WhoHasHelpedIsThankedOnceAtTheLatestWhenTheOrderLeaves) {
  const SecondPlayer ben(test.server, 12);
  const auto letters = [&] { return ben.player.Get<Presents>().letters.size(); };
  const int64_t plane = Asking(OrderType::Plane, {{kWheat, 1}});
  const int64_t ship = Asking(OrderType::Train, {{kWheat, 1, 1}, {kWheat, 1, 1}, {kWheat, 1, 1}});
  test.server.realm.Do([&] {
    Order& filled = EditOrder(anna.player, plane);
    std::tie(filled.state, filled.helper) = std::pair(OrderCommonState::ReapHelp, ben.id);
    // Ben has filled two of three crates, and the third is Anna's own. So the ship owes him two
    // letters and the plane one.
    for (const size_t crate : {0, 1}) {
      OrderGoods& goods = EditOrder(anna.player, ship).goods[crate];
      std::tie(goods.state, goods.helper) = std::pair(OrderCommonState::ReapHelp, ben.id);
    }
  });
  EXPECT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(plane)).code, 0);
  EXPECT_EQ(letters(), 1u);
  EXPECT_EQ(anna.game.Ask("friend.help.gift", About<ws::HelpFriendSendGiftReq>(ship)).code, 0);
  EXPECT_EQ(letters(), 2u);
  // Leaving sends the thanks that are still due. The crate thanked for a moment ago gets no second
  // letter, so only one is added.
  EXPECT_EQ(anna.game.Ask("order.slot.multi.place", About<ws::SlotMuiltPlaceReq>(ship)).code, 0);
  EXPECT_EQ(letters(), 3u);
  const ws::HelpFriendSendGiftReq again({.orderid = ship, .slotid = 1});
  // The late request is answered as a success but must not send a letter, as the count below
  // shows.
  EXPECT_EQ(anna.game.Ask("friend.help.gift", again).code, 0) << "tapped while the ship was leaving";
  EXPECT_EQ(letters(), 3u);
}

TEST_F(OrderServerTest, WhatWaitsOrIsAtSeaTakesNothingAndAChestPaysOnce) {
  const int64_t plane = Asking(OrderType::Plane, {{kWheat, 1}});
  // The refresh sends the order away and lets the place wait. The plane can't be submitted
  // meanwhile and the answer is 317.
  ASSERT_EQ(anna.game.Ask("order.plane.refresh", About<ws::RefreshPlaneOrderReq>(plane)).code, 0);
  EXPECT_EQ(anna.game.Ask("order.plane.submit", About<ws::SubmitPlaneOrderReq>(plane)).code, 317);

  const ws::ProgClaimReq claim({.claimpg = 3, .sid = kDays.Current(), .progkey = "planeTask"});
  EXPECT_EQ(anna.game.Ask("activity.prog.claim", claim).code, 317);
  const auto load = About<ws::SlotMuiltPlaceReq>(
      Asking(OrderType::Train, {{kWheat, 1, 1}, {kWheat, 1, 1}, {kWheat, 1, 1}}));
  // In the first round the ship leaves and the chest can be claimed, in the second both are
  // refused: the ship is at sea and the chest has paid. Before the ship left, the chest was
  // refused as well.
  for (const int code : {0, 317}) {
    EXPECT_EQ(anna.game.Ask("order.slot.multi.place", load).code, code);
    EXPECT_EQ(anna.game.Ask("activity.prog.claim", claim).code, code);
  }
  EXPECT_EQ(anna.game.Ask("order.slot.collect", About<ws::OrderSlotCollectRequest>(load.orderid())).code, 317)
      << "its rewards were paid as it left";
  // The last message must name the same time of return that the server keeps in the order.
  const auto returns = anna.game.Pushes<ws::PushHarborOrderRefreshTime>("game.harbor.refresh.time").back();
  EXPECT_EQ(returns.orderrefreshlist(0).refreshtime(), FirstOf(anna.player, OrderType::Train).finish);
}

TEST_F(OrderServerTest, RequestsForHelpRunOutAndComeBackTheNextDay) {
  std::vector<int> codes;
  // Loops over a copy because each request changes an order. It stops after four, one more than a
  // day allows.
  for (const auto& [id, order] : std::map(anna.player.Get<Orders>().all))
    if (order.type == OrderType::Plane && codes.size() < 4)
      codes.push_back(anna.game.Ask("friend.help.launch", About<ws::AskFriendHelpOrderReq>(id)).code);
  EXPECT_EQ(codes, std::vector({0, 0, 0, 1012}));
  // Moving the clock alone does nothing for the player. Play lets the server run on, and only then
  // is the new count sent.
  test.clock.Step(kDay);
  test.Play(2);
  EXPECT_EQ(
      anna.game.Pushes<ws::AskFriendHelpGiftCount>("game.friend.help.info").back().tradeaskremaincount(), 3);
}

TEST_F(OrderServerTest, NeighboursLeaveARequestToFriendsForAWhile) {
  const auto& orders = anna.player.Get<Orders>().all;
  // Points into the live board, so its helper can be read again after time has passed.
  const auto plane =
      std::ranges::find(orders, OrderType::Plane, [](const auto& row) { return row.second.type; });
  EXPECT_EQ(anna.game.Ask("friend.help.launch", About<ws::AskFriendHelpOrderReq>(plane->first)).code, 0);
  const auto helperAfter = [&](double seconds) {
    test.clock.Step(seconds);
    test.Play(2);
    return plane->second.helper;
  };
  EXPECT_EQ(helperAfter(9 * kMinute), 0) << "though it is the first request of all";
  // The steps add up: nobody has come after 9 minutes, and somebody must have come after 20.
  EXPECT_NE(helperAfter(11 * kMinute), 0);
}

TEST(OrderHelpTest, OnTheFirstEveningANeighbourComesWithinThreeMinutes) {
  TestServer test;
  SecondPlayer anna(test.server, 6);
  const int64_t plane = FirstOf(anna.player, OrderType::Plane).id;
  EXPECT_EQ(anna.game.Ask("friend.help.launch", About<ws::AskFriendHelpOrderReq>(plane)).code, 0);
  // At level 14 even nine minutes pass without a neighbour, as another test shows. Here, at level
  // 6, three must be enough.
  test.clock.Step(3 * kMinute);
  test.Play(2);
  EXPECT_NE(anna.player.Get<Orders>().all.at(plane).helper, 0);
}

TEST_F(OrderServerTest, TheTutorialNeedNotWaitForFriends) {
  SecondPlayer ben(test.server, 12);
  // With a friend who could help, a request would normally be left to friends for some minutes.
  // The lesson started next must shorten that to seconds.
  test.server.realm.Do([&] { Befriend(test.server.realm, anna.id, ben.id); });
  EXPECT_EQ(anna.game.Ask("user.guide.start", ws::GuideUserReq({.module = 18})).code, 0);
  const auto& orders = anna.player.Get<Orders>().all;
  const auto plane =
      std::ranges::find(orders, OrderType::Plane, [](const auto& row) { return row.second.type; });
  EXPECT_EQ(anna.game.Ask("friend.help.launch", About<ws::AskFriendHelpOrderReq>(plane->first)).code, 0);
  test.clock.Step(4);
  test.Play(2);
  EXPECT_NE(plane->second.helper, 0);
}

TEST_F(OrderServerTest, HelpPaysTheHelperInFullAndTheOwnerHalf) {
  SecondPlayer ben(test.server, 12);
  const int64_t order = Asking(OrderType::Plane, {{kWheat, 1}});
  // Reads the live order at each call, so it gives the full coins before the help and what is left
  // for the owner after it.
  const auto coinsOf = [&] { return Sum(anna.player.Get<Orders>().all.at(order).rewards)[game::kCoinKey]; };
  const int coins = coinsOf();
  ASSERT_EQ(anna.game.Ask("friend.help.launch", About<ws::AskFriendHelpOrderReq>(order)).code, 0);
  test.server.realm.Do([&] { GiveItems(ben.player, {{kWheat, 1}}); });
  auto help = About<ws::HelpFriendFinishOrderReq>(order);
  help.set_userid(anna.id);
  const int before = CountItem(ben.player, game::kCoinKey);
  const auto reply = ben.game.Ask("friend.help.submit", help);
  ASSERT_EQ(reply.code, 0);
  EXPECT_EQ(CountItem(ben.player, game::kCoinKey), before + coins);
  EXPECT_EQ(reply.As<ws::HelpFriendFinishOrderResp>().orderinfo().orderreward(0).itemnum(), coins);
  // Halves are rounded down: of 101 coins the owner keeps 50, while the helper has received all
  // 101.
  EXPECT_EQ(coinsOf(), coins / 2);
}

TEST_F(OrderServerTest, AFriendBringsWhatIsMissingAndWhoeverBringsMoreIsPaidInFull) {
  SecondPlayer ben(test.server, 12);
  test.server.realm.Do([&] { GiveItems(anna.player, {{kWheat, 4}}); });
  const int own = CountItem(anna.player, kWheat);
  // Anna lacks exactly one piece. If she has 14 wheat, the order wants 15, and a friend should be
  // shown a request for 1 and half of the coins.
  const int64_t order = Asking(OrderType::Plane, {{kWheat, own + 1}});
  const auto coinsOf = [&] { return Sum(anna.player.Get<Orders>().all.at(order).rewards)[game::kCoinKey]; };
  const int coins = coinsOf();
  ASSERT_EQ(anna.game.Ask("friend.help.launch", About<ws::AskFriendHelpOrderReq>(order)).code, 0);
  const auto island =
      ben.game.Ask("friend.asset.get", ws::GetFriendAssetReq({.userid = std::to_string(anna.id)}))
          .As<ws::GetFriendAssetResp>();
  const auto& orders = island.orderinfolist();
  const auto seen = std::ranges::find(orders, order, &ws::UserOrderInfo::orderid);
  ASSERT_NE(seen, orders.end());
  EXPECT_EQ(seen->slots(0).itemnum(), 1);
  EXPECT_EQ(seen->orderreward(0).itemnum(), coins / 2);

  test.server.realm.Do([&] {
    // Takes one from Anna after Ben has looked, so two are missing now while his offer covers one.
    // Ben holds two, so the refusal isn't due to a lack on his side.
    PayItems(anna.player, {{kWheat, 1}});
    GiveItems(ben.player, {{kWheat, 2}});
  });
  const int before = CountItem(ben.player, game::kCoinKey), wheat = CountItem(ben.player, kWheat);
  auto help = About<ws::HelpFriendFinishOrderReq>(order);
  help.set_userid(anna.id);
  EXPECT_EQ(ben.game.Ask("friend.help.submit", help).code, 10005) << "it pays for no wheat that nobody gives";
  // Anna now has all that the order wants: 14 - 1 + 2 = 15. Ben still brings the one that he was
  // shown, so she gives 14 and keeps 1.
  test.server.realm.Do([&] { GiveItems(anna.player, {{kWheat, 2}}); });  // what Ben has seen still holds
  ASSERT_EQ(ben.game.Ask("friend.help.submit", help).code, 0);
  EXPECT_EQ(CountItem(ben.player, kWheat), wheat - 1);
  EXPECT_EQ(CountItem(anna.player, kWheat), 1);
  EXPECT_EQ(CountItem(ben.player, game::kCoinKey), before + coins / 2);
  // Whoever brings the larger part isn't paid less for the help: Ben has half of the coins, and
  // the order still holds the full sum for Anna.
  EXPECT_EQ(coinsOf(), coins);
}

TEST_F(OrderServerTest, ANeighboursRequestIsFilledOnce) {
  ws::HelpFriendFinishOrderReq help;
  test.server.realm.Do([&] {
    for (const Neighbour& neighbour : AllNeighbours()) {
      for (const auto& [id, order] : test.server.realm.GetPlayer(neighbour.id).Get<Orders>().all) {
        // Takes the first neighbour's order that asks for help as a whole. Anna gets the goods for
        // it, and the return ends the search.
        if (order.state != OrderCommonState::RequestedHelp) continue;
        help.set_userid(neighbour.id);
        help.set_orderid(id);
        return GiveItems(anna.player, order.Needs());
      }
    }
  });
  EXPECT_EQ(anna.game.Ask("friend.help.submit", help).code, 0);
  EXPECT_GT(anna.player.Get<Leagues>().byLeague.at(1).score, 0) << "the league's points that the order shows";
  EXPECT_EQ(anna.game.Ask("friend.help.submit", help).code, 10005);
}

TEST_F(OrderServerTest, NeighboursAskForHelpWithWhatThePlayerCanMake) {
  test.clock.Step(5 * kHour);  // all have new boards
  int requests = 0;
  test.server.realm.Do([&] {
    const auto known = OrderableGoods(anna.player);
    for (const Neighbour& neighbour : AllNeighbours()) {
      for (const auto& [id, order] : test.server.realm.GetPlayer(neighbour.id).Get<Orders>().all) {
        for (const OrderGoods& goods : order.goods) {
          using enum OrderCommonState;
          // A request may stand on the whole order or on a single crate, so both are looked at. If
          // the whole order asks, each of its goods counts as a request.
          if (order.state != RequestedHelp && goods.state != RequestedHelp) continue;
          ++requests;
          EXPECT_EQ(std::ranges::count(known, &Item(goods.item)), 1)
              << neighbour.name << " asks for " << goods.item;
        }
      }
    }
  });
  // Makes sure that the loop above has really seen requests.
  EXPECT_GT(requests, 10);
}

TEST(OrderRestartTest, AShipComesBackThoughTheServerHasSlept) {
  // The process id in the name keeps test runs at the same time from sharing a database.
  const std::string file = testing::TempDir() + fmt::format("orders-{}.db", getpid());
  int player = 0;
  Order sent;
  {
    // The first server lives only in this block. It has to be gone before the second one opens the
    // same file, so the ids and the order that are needed later are kept outside.
    TestServer test(file);
    SecondPlayer anna(test.server, 12);
    player = anna.id;
    const Order ship = FirstOf(anna.player, OrderType::Train);
    test.server.realm.Do([&] { GiveItems(anna.player, ship.Needs()); });
    ASSERT_EQ(anna.game.Ask("order.slot.multi.place", About<ws::SlotMuiltPlaceReq>(ship.id)).code, 0);
    // Read again after the request, because only the ship that has left knows when it returns.
    sent = FirstOf(anna.player, OrderType::Train);
  }
  {
    TestServer test(file);
    // Looks the ship up afresh at each call, so the checks below see it first at sea and then
    // back.
    const auto ship = [&] { return FirstOf(test.server.realm.GetPlayer(player), OrderType::Train); };
    EXPECT_EQ(ship().finish, sent.finish);
    // Sets the clock to the very second of the return, which must already be enough. The ship
    // keeps its id and comes back with new wishes.
    test.clock.SetUtc(double(sent.finish));
    test.Play(2);
    EXPECT_EQ(ship().id, sent.id);
    EXPECT_EQ(ship().finish, 0);
    EXPECT_FALSE(ship().Needs().empty());
  }
  // Besides the database itself, SQLite may leave its log and its shared memory under these
  // endings.
  for (const char* ending : {"", "-wal", "-shm"}) std::filesystem::remove(file + ending);
}

}  // namespace
}  // namespace server
