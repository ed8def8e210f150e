// Every request that the server answers, from a client that means harm. New requests are included by
// themselves.
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "server/Directory.h"
#include "server/Server.h"
#include "server/content/Content.h"
#include "server/features/Decorations.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/features/Snapshot.h"
#include "server/neighbours/Farming.h"
#include "server/neighbours/Growth.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Friendships.h"
#include "tests/CrashStack.h"
#include "tests/Fuzz.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

// A player of some standing on a server of their own, on both sockets. Their friend is away, and helps them
// with an island where all buildings are at work.
class Cheat {
 public:
  // The clock is set before anybody settles, since Settle looks up the decoration factory of the
  // current time. The two visits are for the same player, one at each service, and both write to
  // the one line_.
  Cheat() {
    clock.SetUtc(1'800'000'000);
    player = &Settle();
    accomplice = &Settle();
    server.realm.Do([&] { Befriend(server.realm, player->id, accomplice->id); });
    Give({{game::kCoinKey, 50'000}, {game::kDiamondKey, 5'000}});
    const int id = player->id;
    for (Service* service : {&server.game, &server.social}) {
      visits_[service] = service->Admit(id, ParseTarget("/"), line_);
      visits_[service]->Opened();
    }
  }

  // Empty when there is no reply. A request with an operation, "7|1", isn't done twice.
  ws::GeneralMsgData Ask(Service& service, const std::string& event, const std::string& data,
                         const std::string& operation = "asked") {
    // The operation is noted in line_ before the request goes out, because Line::Send compares
    // frames with it and drops those that differ.
    ws::Req request({.identifier = 1003, .operation = line_->operation = operation});
    request.mutable_sendmsgreq()->set_event(event);
    request.mutable_sendmsgreq()->set_data(data);
    // Without this, a request that gets no reply would seem to have the last one's. The reply is
    // read as soon as Received returns, so it has to be sent within that call.
    line_->reply.Clear();
    visits_.at(&service)->Received(request.SerializeAsString());
    return line_->reply;
  }
  void Give(const ItemCounts& items) {
    server.realm.Do([&] { GiveItems(*player, items); });
  }
  // Entries of zero are dropped, so that an item spent to nothing compares equal to one that was
  // never had. Negative counts stay in, for Try to find.
  ItemCounts Items() const {
    ItemCounts items = AllItems(*player);
    std::erase_if(items, [](const auto& item) { return item.second == 0; });
    return items;
  }
  ws::GetUserAssetResp StateOf(Player& who) {
    ws::GetUserAssetResp state;
    server.realm.Do([&] { state = TakeSnapshot(who); });
    return state;
  }
  // Teaches the cheat's program both players' names, and one building of each kind that either has.
  void Teach(Fuzz& fuzz) {
    // Both players are taught, so that made-up requests can also name the accomplice and what is
    // theirs.
    for (Player* who : {player, accomplice}) {
      ws::UserInfo name;
      GetPerson(server.realm, who->id).ToMessage(name);
      fuzz.Learn(name);
      ws::GetUserAssetResp state = StateOf(*who);
      std::set<int64_t> ids;
      std::set<int> kinds;
      // insert tells whether the kind is new: of three buildings of one unit, only the first one's
      // id is kept. Both lists of the state are then thinned to these ids.
      for (const auto& [id, building] : who->Get<Island>().buildings)
        if (kinds.insert(building.unit).second) ids.insert(id);
      // The two lists hold different messages with different names for the building's id, so the
      // getter is passed along.
      const auto thin = [&](auto& list, auto idOf) {
        const auto isOneMore = [&](const auto& one) { return !ids.contains((one.*idOf)()); };
        list.erase(std::remove_if(list.begin(), list.end(), isOneMore), list.end());
      };
      thin(*state.mutable_unitlist(), &ws::Unit::id);
      thin(*state.mutable_productlist(), &ws::UserProductInfo::uniqueunitid);
      fuzz.Learn(state);
    }
  }

  // Shows the cheat's program what a game asks for on the expedition, where random players never get far.
  // Nothing is had for the repairs, so they stay to be tried.
  void TeachRepairs(Fuzz& fuzz) {
    const game::ActivityLandConfig& islands = Data().islands;
    for (const auto& [island, places] : islands.islandInfo)
      for (const game::IslandLayoutConfData& place : places.layout) {
        const auto& goods = *game::FindRow(islands.islandGoods, &game::IslandGoodsData::goodId, place.goodId);
        // The first cost is read below, so places that cost nothing are passed over, as are those
        // outside area 0.
        if (goods.costs.empty() || place.areaId != 0) continue;
        ws::IslandMakeCollectReq repair({.islandid = island, .id = place.id, .multiply = 1});
        game::WriteItems(std::vector{ItemConf{goods.costs.front().id, 1}}, *repair.mutable_gemexchangeitem());
        fuzz.Keep(repair);
      }
  }

  // Members are made from top to bottom and go in reverse: the run has to be there before the
  // clock is taken from it, and the visits end before the server.
  engine::Run run;
  engine::LogCapture log;
  engine::Clock& clock = engine::Run::Get<engine::Clock>();
  Server server;
  Player *player = nullptr, *accomplice = nullptr;

 private:
  Player& Settle() {
    constexpr int kLevel = 20;
    int id = 0;
    server.realm.Do([&] {
      id = server.accounts.MakeGuest().player;
      Player& settler = server.realm.GetPlayer(id);
      GrowIsland(settler, kLevel);
      engine::Random dice = Dice("settler", id);
      TendFarm(server.game, settler, dice);
      // What RunningAt finds is used unchecked, so the constructor's time must be one at which a
      // factory runs.
      const game::ActivityProductDetailItem& decoration =
          Data().decorationFactory.RunningAt(Now())->detail.productConfig.front();
      GiveItems(settler, Sum(decoration.costs));
      for (auto& [building, product] : EditProducts(settler, Now()))
        if (GetBuilding(settler, building).unit == game::kDecorationFactory)
          BeginDecoration(settler, product, decoration.itemId);
    });
    return server.realm.GetPlayer(id);
  }

  // Other frames may arrive besides the answer. Only one that can be parsed and carries the
  // operation last asked becomes the reply.
  struct Line : Peer {
    std::string operation;
    ws::GeneralMsgData reply;
    void Send(std::string_view bytes) override {
      ws::Resp frame;
      if (frame.ParseFromString(std::string(bytes)) && frame.operation() == operation)
        reply = frame.pushdata();
    }
    void Close(int) override {}
  };
  const std::shared_ptr<Line> line_ = std::make_shared<Line>();
  std::map<Service*, std::unique_ptr<Visit>> visits_;
};

// The most by which the second list has more of any item.
int Gain(ItemCounts from, const ItemCounts& to) {
  // `from` is a copy, because from[item] adds what isn't there as 0. From 10 coins to 7 coins and
  // 4 wheat the differences are -3 and 4, so the gain is 4. A loss alone gives 0; with the lists
  // swapped, the result is the greatest loss.
  int most = 0;
  for (const auto& [item, count] : to) most = std::max(most, count - from[item]);
  return most;
}

// Sends a request until it gives nothing more. `said` becomes the message of the server's first answer.
void Try(Cheat& cheat, Service& service, const std::string& event, const std::string& data,
         std::string& said) {
  constexpr int kJackpot = 500'000, kMostGifts = 500;
  // What is for free has to run out.
  for (int gifts = 0; gifts < kMostGifts; ++gifts) {
    const ItemCounts before = cheat.Items();
    const ws::GeneralMsgData reply = cheat.Ask(service, event, data);
    const ItemCounts after = cheat.Items();
    // A failed ASSERT leaves only this function, so the caller needs ASSERT_NO_FATAL_FAILURE to
    // stop as well.
    ASSERT_EQ(reply.event(), event) << "no reply";
    // Later answers are not told: once a gift is taken, the same request may be refused for that.
    if (gifts == 0) said = reply.errmsg();
    if (reply.errcode() != 0) ASSERT_EQ(after, before) << "refused, and done all the same";
    // Items leaves out zeros, so a count that fails here on the low side is below zero.
    for (const auto& [item, count] : after) ASSERT_TRUE(count > 0 && count <= game::kMostCount) << item;
    ASSERT_LT(Gain(before, after), kJackpot);
    // Only a pure gift is asked for again. A request that costs some item is a trade, and one that
    // adds nothing has run out.
    if (Gain(before, after) == 0 || Gain(after, before) > 0) return;
  }
  FAIL() << "gives something for nothing, again and again";
}

TEST(RequestFuzzTest, NoRequestHarmsTheServerOrMakesAnybodyRich) {
  constexpr int kRounds = 6, kInARow = 15;
  for (int seed = 0; seed < Fuzz::Seeds(); ++seed) {
    Cheat cheat;
    Fuzz fuzz(seed);
    cheat.TeachRepairs(fuzz);
    int granted = 0;
    std::set<std::string> heard;  // by event
    // An error logged while this seed runs, also by Update, fails the test even if the reply looks
    // fine.
    const engine::LogListener failures([](const engine::LogLine& line) {
      if (line.level >= engine::LogLevel::Error) ADD_FAILURE() << line.text;
    });
    for (int round = 0; round < kRounds; ++round) {
      ws::GetUserAssetResp state = cheat.StateOf(*cheat.player);
      ASSERT_EQ(game::Bound(state), "") << "the game would get less than the player has";
      // Taught anew each round, since requests and the time that passes change what the players
      // have.
      cheat.Teach(fuzz);
      for (Service* service : {&cheat.server.game, &cheat.server.social}) {
        for (const std::string& event : service->Events()) {
          // Broken data makes the server name the message type that it expects. So neither events
          // nor types are listed here, and an event that accepts the broken data fails.
          const std::string type = Fuzz::TypeIn(cheat.Ask(*service, event, Fuzz::kBroken).errmsg());
          ASSERT_NE(type, "") << event << " takes what is no request";
          for (int i = 0; i < kInARow; ++i) {
            const std::string data = fuzz.Make(type);
            // SCOPED_TRACE speaks only when an assertion fails. triedLast has the same text before
            // the request is sent, so it is also there if the process dies.
            triedLast = fmt::format("seed {}, {}: {}", seed, event, fuzz.Last());
            SCOPED_TRACE(triedLast);
            const ItemCounts before = cheat.Items();
            std::string said;
            ASSERT_NO_FATAL_FAILURE(Try(cheat, *service, event, data, said));
            // Without digits, "needs 12" and "needs 15" are one message. A request is kept for
            // later ones to build on only if its event hasn't given that message before, so
            // numbers alone would keep far too many.
            std::erase_if(said, [](unsigned char sign) { return std::isdigit(sign); });
            if (heard.insert(event + said).second) fuzz.Keep();
            granted += cheat.Items() != before;
          }
        }
      }
      // Rounds 0, 2 and 4 end with 100 seconds, rounds 1, 3 and 5 with a day: both what is soon
      // ready and what comes daily gets its turn.
      cheat.clock.Sleep(round % 2 ? 86'400 : 100);
      cheat.server.Update();
    }
    EXPECT_GT(granted, 0) << "nothing got past the first checks";
  }
}

TEST(RequestFuzzTest, WhatComesAgainAfterALostLineIsNotDoneAgain) {
  Cheat cheat;
  Fuzz fuzz(1);
  cheat.Teach(fuzz);
  // `number` runs on over both services and all events, so that two different requests don't share
  // an operation.
  int number = 0, repeated = 0;
  for (Service* service : {&cheat.server.game, &cheat.server.social}) {
    for (const std::string& event : service->Events()) {
      if (event == "friend.asset.get") continue;  // a look: it is answered anew
      const std::string type = Fuzz::TypeIn(cheat.Ask(*service, event, Fuzz::kBroken).errmsg());
      for (int i = 0; i < 20; ++i) {
        const std::string data = fuzz.Make(type), operation = fmt::format("7|{}", ++number);
        SCOPED_TRACE(fmt::format("{}: {}", event, fuzz.Last()));
        const ws::GeneralMsgData first = cheat.Ask(*service, event, data, operation);
        // Read before the second request, as the same question is put again after it. Requests
        // that were refused or changed nothing are passed over below: nothing could be done twice.
        const bool hasChanged = first.errcode() == 0 && cheat.server.realm.HasChanges();
        const ws::GeneralMsgData second = cheat.Ask(*service, event, data, operation);
        if (!hasChanged) continue;
        ++repeated;
        ASSERT_FALSE(cheat.server.realm.HasChanges());
        ASSERT_EQ(second.SerializeAsString(), first.SerializeAsString());
      }
    }
  }
  // Guards against a test that passes because hardly any request changed something.
  EXPECT_GT(repeated, 100);
}

TEST(RequestBoundsTest, NoPriceRunsOverIntoAGain) {
  Cheat cheat;
  const ItemCounts before = cheat.Items();
  // 300,000 times 10,000 is 3,000,000,000, which in 32 bits would wrap to -1,294,967,296: a price
  // that pays the buyer. The others are a sum that fits, a negative number and the largest int,
  // and each has to be refused.
  for (const auto& [entries, each] : {std::pair{300'000, 10'000}, {2, 10'000}, {1, -5}, {1, INT32_MAX}}) {
    ws::ExchangeResourcesReq request;
    for (int i = 0; i < entries; ++i) {
      *request.add_itemlist() = ws::CommonItem({.itemid = game::kWheat, .itemnumber = each});
    }
    EXPECT_NE(cheat.Ask(cheat.server.game, "resource.props.exchange", request.SerializeAsString()).errcode(),
              0);
  }
  // Paying -1 would be a gain, and giving -1 a hidden price. In the Sum below, 65,536 times 65,536
  // is 2^32, which 32 bits would turn into 0.
  EXPECT_THROW(cheat.server.realm.Do([&] { PayItems(*cheat.player, {{game::kDiamondKey, -1}}); }), Refusal);
  EXPECT_THROW(cheat.Give({{game::kCoinKey, -1}}), Refusal);
  EXPECT_THROW(Sum({{game::kCoinKey, 1 << 16}}, 1 << 16), Refusal);
  EXPECT_EQ(cheat.Items(), before);

  // The cheat has coins already, so this goes over the limit: the count stops at kMostCount, and
  // what is too much is lost without a refusal.
  cheat.Give({{game::kCoinKey, game::kMostCount}});
  EXPECT_EQ(CountItem(*cheat.player, game::kCoinKey), game::kMostCount) << "a full purse refuses nothing";
}

TEST(RequestBoundsTest, NoFeatureSeesALongTextAndNoLogAWildName) {
  Cheat cheat;
  const ws::ReportProgressReq report({.finishevtname = std::string(game::kLongestText + 1, 'x')});
  EXPECT_EQ(cheat.Ask(cheat.server.game, "user.report.progress", report.SerializeAsString()).errcode(),
            NetWorkErrorCode::ParamError);

  // A name with a line break could pass for a log line of its own, and a huge one could flood the
  // log. Only the log is looked at here, not the replies.
  cheat.Ask(cheat.server.game, "a\nerror: forged", "");
  cheat.Ask(cheat.server.game, std::string(100'000, 'x'), "");
  EXPECT_FALSE(cheat.log.Has("forged") || cheat.log.Has("xxx"));
}

}  // namespace
}  // namespace server
