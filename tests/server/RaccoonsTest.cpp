// What raccoons may do to whose crops, and what both sides have from it.
#include <gmock/gmock.h>

#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Feed.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/features/Raccoons.h"
#include "server/neighbours/Habits.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace game {
namespace {

using enum CropStealingState;

// The tests wait kSteal seconds for a theft to be over. Before that its reward is refused, and 90
// seconds later it is paid.
constexpr int kNet = 116, kSteal = 90;  // seconds for wheat

// Anna is the thief and Ben the victim. Requests go through the players' connections, as a client
// would send them, while crops and items are prepared and read directly in the realm, inside Do.
// Ripen fills plots, Send robs one of them, Pass lets the time go by, and Collect fetches what the
// raccoon brought.
class RaccoonsTest : public testing::Test, protected TestServer {
 protected:
  // Ben has to be away before a test begins: a stranger's raccoon is refused with ErrUserIsOnline
  // while the owner is there. His fields are ripened first, so that plots holds his when he
  // leaves.
  void SetUp() override {
    server::QuietenNeighbours(server.realm);
    Ripen(ben.player);
    ben.Leave();
    Pass(2);
  }
  // The clock jumps over the whole span in one step and Play comes after it, so a day costs a test
  // no more than a second does.
  void Pass(int seconds) {
    clock.SetUtc(clock.Utc() + seconds);
    Play(1.1);
  }
  // Wheat on all fields.
  void Ripen(server::Player& player) {
    // The list starts anew each time, so plots belongs to whoever was ripened last. After ripening
    // a neighbour's fields, its ids must not be used for Ben's.
    server.realm.Do([&] {
      plots.clear();
      for (auto& [id, product] : server::EditProducts(player, server::Now())) {
        // The products include those of workshops and other buildings, which are left as they are.
        if (server::GetBuilding(player, id).unit != kPlowland) continue;
        product.output[0].itemId = kWheat;
        product.output[0].state = SlotStatus::Complete;
        // The finish time is set along with the state, so that the crop is ripe now by both.
        product.output[0].finishTime = server::Now();
        plots.push_back(id);
      }
    });
  }
  // The crop on a plot of Ben's, or of another owner.
  const ProductSlot& Crop(int64_t plot, int owner = 0) {
    // Zero stands for Ben, here and in Send. A plot that the owner doesn't have makes at() throw,
    // which shows a wrong id at once.
    server::Player& player = owner ? server.realm.GetPlayer(owner) : ben.player;
    return server::EditProducts(player, server::Now()).at(plot).output[0];
  }
  Heard Send(int raccoon, int64_t plot, int to = 0) { return Send(anna, raccoon, plot, to); }
  // The request names wheat whatever grows on the plot. The product's id is read just before
  // sending, so it belongs to the crop that is there now, even after a new one has been sown.
  Heard Send(SecondPlayer& thief, int raccoon, int64_t plot, int to = 0) {
    ws::NpcStealReq request;
    request.set_npcid(raccoon);
    request.set_itemid(kWheat);
    request.set_targetid(plot);
    request.set_touserid(to ? to : ben.id);
    server.realm.Do([&] { request.set_productid(Crop(plot, to).productId); });
    return thief.game.Ask("npc.steal.apply", request);
  }
  Heard Collect(int raccoon) {
    return anna.game.Ask("npc.get.steal.reward", ws::NpcStealRewardReq({.npcid = raccoon}));
  }
  // The first thing that buildings of this kind make.
  static int Makes(int unit) {
    const auto& content = engine::Run::Get<server::Content>();
    // For decorations the choice is the list of buildings itself, and the last of it is taken.
    // Other kinds name their goods in productIdList, which must not be empty here.
    if (unit == kDecorationFactory) return content.buildings.buildingDetailV2.detailList.back().id;
    return content.buildings.GetOrDefault(unit)->productIdList.at(0);
  }
  int Has(int item) { return server::CountItem(anna.player, item); }
  // This is the latest push, so the player must have got one before. Reading doesn't use it up:
  // tests ask several times for the same one.
  ws::PushNpcStealData Told(SecondPlayer& player) {
    return player.game.Pushes<ws::PushNpcStealData>("game.npc.steal.data").back();
  }

  // The numbers are levels. Ben's 8 matters to the test in which a harvest lifts him to 9.
  SecondPlayer anna{server, 12}, ben{server, 8};
  std::vector<int64_t> plots;
};

TEST_F(RaccoonsTest, ATheftPaysOnceAndCostsItsVictimTime) {
  const int wheat = Has(kWheat), coins = Has(kCoinKey);
  ASSERT_EQ(Send(1, plots[0]).code, 0);
  EXPECT_NE(Send(1, plots[1]).code, 0) << "it is out";
  // Another raccoon is tried on the same plot, so the refusal comes from the plot and not from the
  // raccoon.
  EXPECT_EQ(Send(2, plots[0]).code, NetWorkErrorCode::ErrRepeatSteal);
  EXPECT_NE(Collect(1).code, 0) << "not yet";
  Pass(kSteal);
  server.realm.Do([&] {
    // The stolen crop isn't gone but growing again: time is what the victim loses. The plot whose
    // theft was refused stays ripe.
    EXPECT_EQ(Crop(plots[0]).state, SlotStatus::InProduct);
    EXPECT_EQ(Crop(plots[1]).state, SlotStatus::Complete);
  });
  EXPECT_EQ(Collect(1).code, 0);
  EXPECT_NE(Collect(1).code, 0);
  EXPECT_EQ(Has(kWheat), wheat + 1);
  EXPECT_EQ(Has(kCoinKey), coins) << "those would say that it was driven away";
  // This leaves the crop time to grow again. The refusal still holds, since nobody has harvested
  // in between.
  Pass(kSteal);
  EXPECT_EQ(Send(1, plots[0]).code, NetWorkErrorCode::ErrRepeatSteal) << "once before the harvest";

  ben.Enter();
  ASSERT_EQ(Told(ben).othernpcstealdatalist_size(), 1);
  EXPECT_EQ(Told(ben).othernpcstealdatalist(0).state(), int(Success));
  // Plot 1 is ripe and was never robbed, and raccoon 1 is free since Collect, so Ben's presence is
  // the one reason left. Friendship lifts it two lines on.
  EXPECT_EQ(Send(1, plots[1]).code, NetWorkErrorCode::ErrUserIsOnline);
  server.realm.Do([&] { server::Befriend(server.realm, anna.id, ben.id); });
  EXPECT_EQ(Send(1, plots[1]).code, 0) << "friends may, and are seen";
  EXPECT_EQ(Told(ben).othernpcstealdatalist_size(), 2);
}

TEST_F(RaccoonsTest, OneThatIsDrivenAwayHasAFewCoins) {
  ASSERT_EQ(Send(1, plots[0]).code, 0);
  ben.Enter();
  const ws::NpcStealDriveReq drive({.userid = anna.id, .npcid = 1});
  // One chase need not be enough, so Ben goes on until no theft is left with him. Anna is still
  // told once, however many it took.
  while (!ben.player.Get<server::Intruders>().thefts.empty())
    EXPECT_EQ(ben.game.Ask("npc.steal.drive", drive).code, 0);
  const auto told = anna.game.Pushes<ws::PushSelfNpcStealDriveResp>("game.npc.steal.drive");
  ASSERT_EQ(told.size(), 1u);
  EXPECT_EQ(told[0].selfnpcstealdata().state(), int(Failure));

  const int coins = Has(kCoinKey), wheat = Has(kWheat);
  EXPECT_NE(anna.game.Ask("npc.steal.drive", drive).code, 0) << "nobody chases their own for what it drops";
  EXPECT_EQ(Collect(1).code, 0);
  EXPECT_GT(Has(kCoinKey), coins);
  EXPECT_EQ(Has(kWheat), wheat);
  // The time that the theft would have taken is over now, and the crop is still ripe: nothing is
  // taken belatedly.
  Pass(kSteal);
  server.realm.Do([&] { EXPECT_EQ(Crop(plots[0]).state, SlotStatus::Complete); });
}

TEST_F(RaccoonsTest, HarvestAndRecallEndATheftOnBothSides) {
  ASSERT_EQ(Send(1, plots[0]).code, 0);
  ASSERT_EQ(Send(2, plots[1]).code, 0);
  ben.Enter();
  EXPECT_EQ(anna.game.Ask("npc.steal.recall", ws::NpcStealRecallReq({.npcid = 2})).code, 0);
  EXPECT_EQ(ben.game.Pushes<ws::PushOtherNpcStealRecallResp>("game.npc.steal.recall").size(), 1u);

  // The harvest brings the next level, and with it the player is told of all raccoons.
  const int nextLevel = engine::Run::Get<server::Content>().levels.GetOrDefault(9)->exp;
  // Ben is brought to one star below level 9, so that any harvest lifts him. If that level took
  // 500 stars and he had 420, he would get 500 - 1 - 420 = 79.
  server.realm.Do([&] {
    server::GiveItems(ben.player, {{kExpKey, nextLevel - 1 - server::CountItem(ben.player, kExpKey)}});
  });
  ws::MultiCollectProductReq harvest;
  harvest.add_list()->set_uniqueunitid(plots[0]);
  EXPECT_EQ(ben.game.Ask("produce.multi.collect", harvest).code, 0);
  EXPECT_EQ(server::CountItem(ben.player, kLevelKey), 9);
  EXPECT_TRUE(ben.player.Get<server::Intruders>().thefts.empty());
  EXPECT_EQ(Told(ben).othernpcstealdatalist_size(), 0);
  // The harvest came before the raccoon's time was up, so it comes back with Failure rather than
  // with wheat.
  EXPECT_EQ(anna.player.Get<server::Raccoons>().out.at(1).state, Failure);

  // The plot's next crop has the same id, and is free again.
  ben.Leave();
  Ripen(ben.player);
  Pass(2);
  // Raccoon 2 goes because it was recalled, while raccoon 1 is still out until its reward is
  // collected.
  EXPECT_EQ(Send(2, plots[0]).code, 0);
}

TEST_F(RaccoonsTest, AHarvestThatEndsAChasePaysWhoeverWasAtIt) {
  SecondPlayer guest(server, 8);
  // Both rounds are the same but for the chase. Each has to end with Collect, Leave and Ripen, or
  // the next theft would be refused.
  for (const bool isChased : {false, true}) {
    ASSERT_EQ(Send(1, plots[0]).code, 0);
    ben.Enter();
    server.realm.Do([&] { server::Befriend(server.realm, guest.id, ben.id); });
    guest.game.Ask("friend.asset.get", ws::GetFriendAssetReq({.userid = std::to_string(ben.id)}));
    const ws::NpcStealDriveReq drive({.userid = anna.id, .npcid = 1});
    if (isChased) EXPECT_EQ(guest.game.Ask("npc.steal.drive", drive).code, 0);
    // Counted after the chase, so that what is added comes from the harvest. As a number isChased
    // is 0 or 1: a guest with 5 wheat keeps 5 in the first round and has 6 in the second.
    const int before = server::CountItem(guest.player, kWheat);
    ws::MultiCollectProductReq harvest;
    harvest.add_list()->set_uniqueunitid(plots[0]);
    EXPECT_EQ(ben.game.Ask("produce.multi.collect", harvest).code, 0);
    EXPECT_EQ(server::CountItem(guest.player, kWheat), before + isChased);
    EXPECT_EQ(anna.player.Get<server::Raccoons>().out.at(1).state, Failure);
    EXPECT_EQ(Collect(1).code, 0);
    ben.Leave();
    Ripen(ben.player);
    Pass(2);
  }
}

TEST_F(RaccoonsTest, ANetStopsOneAndIsGone) {
  ws::MultiOperateUnitReq mount;
  *mount.add_operatelist() = ws::OperateUnitList({.id = uint64_t(plots[0]), .optype = 5, .mountid = kNet});
  ben.Enter();
  EXPECT_NE(ben.game.Ask("resource.unit.multi.operate", mount).code, 0) << "there is none in stock";
  // Two are given, so that the next refusal can't be for want of a net. One is then mounted and
  // the refused request takes none: 2 - 1 = 1.
  server.realm.Do([&] { server::GiveItems(ben.player, {{kNet, 2}}); });
  const auto reply = ben.game.Ask("resource.unit.multi.operate", mount).As<ws::MultiOperateUnitResp>();
  EXPECT_EQ(reply.unitmountlist().at(plots[0]).propslist(0).leftdefense(), 1);
  EXPECT_NE(ben.game.Ask("resource.unit.multi.operate", mount).code, 0) << "guarded already";
  EXPECT_EQ(server::CountItem(ben.player, kNet), 1);
  ben.Leave();
  Pass(2);

  const auto caught = Send(1, plots[0]).As<ws::NpcStealRsp>();
  EXPECT_EQ(caught.failtype(), int(BeDefencedType::TriggerPropItem));
  EXPECT_EQ(caught.propsid(), kNet);
  // A try that ends in a net counts for the day as well: of five, four are left.
  EXPECT_EQ(caught.stealremaincount(), 4);
  // The same raccoon goes to the same plot at once. Being caught neither keeps it out nor marks
  // the plot as robbed.
  EXPECT_EQ(Send(1, plots[0]).As<ws::NpcStealRsp>().failtype(), 0)
      << "the raccoon is free, the net is used up";
}

TEST_F(RaccoonsTest, OnlyCropsOnFieldsCanBeRobbed) {
  const int decoration = Makes(kDecorationFactory);
  std::set<int> robbed;
  server.realm.Do([&] {
    for (auto& [id, product] : server::EditProducts(ben.player, server::Now())) {
      const int unit = server::GetBuilding(ben.player, id).unit;
      if (unit == kPlowland) continue;
      ProductSlot& slot = product.output[0];
      // The new slot is complete before it is assigned, so productId is still read from the old
      // one. With real goods that are ready, nothing but the kind of building is left to refuse.
      slot = {
          .itemId = Makes(unit), .state = SlotStatus::Complete, .finishTime = 1, .productId = slot.productId};
      robbed.insert(slot.itemId);
      // Steal is called directly because Send would ask for wheat. The exception is caught within
      // Do, so the loop goes on to the next building.
      EXPECT_THROW(server::Steal(anna.player, 1, ben.player, id, server::Now()), server::Refusal) << unit;
    }
  });
  EXPECT_THAT(robbed, testing::Contains(decoration));
  // Without these two checks the test would pass even if Ben had no other buildings.
  EXPECT_GT(robbed.size(), 3u);

  constexpr int kNoLongerSold = 987654;
  server.realm.Do(
      [&] { server::EditProducts(ben.player, server::Now()).at(plots[0]).output[0].itemId = kNoLongerSold; });
  EXPECT_NE(Send(1, plots[0]).code, 0);
}

TEST_F(RaccoonsTest, FiveADayAndNoMoreThanFiveAtOnce) {
  for (int round = 0; round < 5; ++round) {
    // A fresh plot each time, as none may be robbed twice before its harvest. Plot 5 is kept for
    // the sixth try, which then can fail only for the day's limit.
    ASSERT_EQ(Send(1, plots[size_t(round)]).code, 0);
    Pass(kSteal);
    ASSERT_EQ(Collect(1).code, 0);
  }
  EXPECT_NE(Send(1, plots[5]).code, 0);
  Pass(server::kDay);
  // The count is back at five.
  EXPECT_EQ(Told(anna).stealremaincount(), 5);
  EXPECT_EQ(Send(1, plots[5]).code, 0);
}

TEST_F(RaccoonsTest, ATheftEndsInTheAbsenceOfBoth) {
  ASSERT_EQ(Send(1, plots[0]).code, 0);
  anna.Leave();
  // Ben has been away since SetUp, so neither of them is there when the theft ends. Anna learns of
  // it on entering.
  Pass(server::kHour);
  anna.Enter();
  EXPECT_EQ(Told(anna).selfnpcstealdatalist(0).selfnpcstealdata().state(), int(Success));
  EXPECT_EQ(Collect(1).code, 0);
}

// Neighbours aren't quietened here, and no fields are ripe: plots is empty until a test calls
// Ripen.
struct WatchedRaccoonsTest : RaccoonsTest {
  void SetUp() override {}
};

TEST_F(WatchedRaccoonsTest, NeighboursComeHomeForSomeOfThem) {
  constexpr int kNeighbour = 90004, kDays = 6, kTheftsADay = 5;
  std::map<CropStealingState, int> ends;
  for (int day = 0; day < kDays; ++day) {
    Ripen(server.realm.GetPlayer(kNeighbour));
    for (int theft = 0; theft < kTheftsADay; ++theft) {
      ASSERT_EQ(Send(1, plots[size_t(theft)], kNeighbour).code, 0);
      Pass(kSteal);
      // The state is read before Collect, while the raccoon is still listed as out.
      ++ends[anna.player.Get<server::Raccoons>().out.at(1).state];
      ASSERT_EQ(Collect(1).code, 0);
    }
    // The neighbour's thefts are emptied, as a harvest would do, so that the same five plots can
    // be robbed the next day.
    server.realm.Do([&] { server.realm.GetPlayer(kNeighbour).Edit<server::Intruders>().thefts.clear(); });
    Pass(server::kDay);
  }
  EXPECT_GT(ends[Failure], 0);
  // Of 30 thefts at least one must fail, and more must succeed than fail. Which ones is left to
  // the neighbour's habits.
  EXPECT_GT(ends[Success], ends[Failure]);
}

TEST_F(WatchedRaccoonsTest, TheFirstOfAnybodyIsLetOffEvenWhileTheNeighbourIsAtHome) {
  constexpr int kNeighbour = 90004, kBeginners = 15;
  const auto isAtHome = [&] {
    bool is = false;
    server.realm.Do([&] { is = server::FindPerson(server.realm, kNeighbour)->isOnline; });
    return is;
  };
  // The neighbour comes and goes by their own hours, so the clock goes on by the hour until they
  // are in, for two days at most.
  for (int hours = 0; !isAtHome(); ++hours) {
    ASSERT_LT(hours, 48);
    Pass(server::kHour);
  }
  // Fifteen newcomers in a row, since one success could be luck.
  for (int i = 0; i < kBeginners; ++i) {
    Ripen(server.realm.GetPlayer(kNeighbour));
    SecondPlayer beginner{server, 12};
    ASSERT_EQ(Send(beginner, 1, plots[0], kNeighbour).code, 0);
    // The neighbour really is at home: a second raccoon of the same beginner is refused, though
    // the first was let through.
    if (i == 0) EXPECT_EQ(Send(beginner, 2, plots[1], kNeighbour).code, NetWorkErrorCode::ErrUserIsOnline);
    Pass(kSteal);
    EXPECT_EQ(beginner.player.Get<server::Raccoons>().out.at(1).state, Success);
    // The next beginner robs the same plot, which would otherwise count as robbed already.
    server.realm.Do([&] { server.realm.GetPlayer(kNeighbour).Edit<server::Intruders>().thefts.clear(); });
  }
}

}  // namespace
}  // namespace game
