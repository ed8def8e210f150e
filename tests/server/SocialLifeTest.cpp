// What the server lets players do to each other, and how often.
#include <gmock/gmock.h>
#include "game/protocol/Game.h"
#include "game/protocol/social/chat.pb.h"
#include "game/protocol/social/friend.pb.h"
#include "game/rules/Friendship.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Defences.h"
#include "server/features/Feed.h"
#include "server/features/Gifts.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Mail.h"
#include "server/features/Orders.h"
#include "server/features/Production.h"
#include "server/features/Raccoons.h"
#include "server/features/Rewards.h"
#include "server/features/Visits.h"
#include "server/neighbours/Habits.h"
#include "server/neighbours/Neighbour.h"
#include "server/neighbours/Strangers.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace game {
namespace {

// Anna and Ben are two players on one test server. Tests set up friendships, goods and time on the
// server's side and then act through the players' own requests, whose code is 0 when they succeed.
// What neighbours do by themselves would disturb exact counts, so several tests quieten them
// first.
class SocialLifeTest : public testing::Test, protected TestServer {
 protected:
  void Befriend(int other) {
    server.realm.Do([&] { server::Befriend(server.realm, anna.id, other); });
  }
  int Give(int to) { return anna.game.Ask("friend.gift.send", ws::FriendSendGiftReq({.friendid = to})).code; }
  // The calendar jumps in one step, and Play then gives the server a little over a second to act
  // on it. One long jump is therefore not the same as many short ones.
  void Pass(int seconds) {
    clock.SetUtc(clock.Utc() + seconds);
    Play(1.1);
  }

  std::vector<int64_t> AnnasFields() const {
    std::vector<int64_t> fields;
    for (const auto& [id, building] : anna.player.Get<server::Island>().buildings)
      if (building.unit == game::kPlowland) fields.push_back(id);
    return fields;
  }
  // Wheat.
  void Ripen(int64_t plot) {
    // Puts finished wheat into the plot's first output slot, without sowing or waiting. The plot
    // must already have products, as at() throws for an unknown id.
    server.realm.Do([&] {
      game::ProductSlot& crop = server::EditProducts(anna.player, server::Now()).at(plot).output[0];
      crop.productId = plot;
      crop.itemId = game::kWheat;
      crop.state = game::SlotStatus::Complete;
    });
  }
  // As a guest's game does every five seconds.
  void BenLooks() {
    const ws::GetFriendAssetReq look({.userid = std::to_string(anna.id)});
    EXPECT_EQ(ben.game.Ask("friend.asset.get", look).code, 0);
    Pass(5);
  }

  // What that deed would usually bring the two today.
  int Gain(SocialNotifyType deed, int before) const {
    // Works on a FriendlyDay of its own and leaves the realm alone. With before at 0 it returns
    // what the deed adds to an empty day, otherwise what it adds to a day that has it once
    // already. So 4 gives the same as 1: the worth of a repetition.
    const auto with = [&](const FriendlyDay& day) { return day.With(deed, anna.id, ben.id, server::Now()); };
    const FriendlyDay day = before > 0 ? with({}) : FriendlyDay();
    return with(day).Points() - day.Points();
  }

  static int LastHeart() {
    // Takes the last entry for the highest, so the sheet has to be sorted by intimacy.
    return engine::Run::Get<server::Content>().friendship.intimacyShowList.back().intimacy;
  }

  // Members are made after the base class, so the server is there when the two are created and
  // still there when they go.
  SecondPlayer anna{server, 8}, ben{server, 8};
};

TEST_F(SocialLifeTest, BothFriendsGetALetterForEachHeart) {
  // Goes by the whole title, which names the other friend and so differs between the two
  // mailboxes.
  const auto letters = [&](SecondPlayer& one, const SecondPlayer& other) {
    const std::string title = "You and " + server::GetPerson(server.realm, other.id).name + " are closer now";
    return std::ranges::count(server::MailOf(one.player), title, &ws::MailInfo::mailtitle);
  };
  server::QuietenNeighbours(server.realm);
  Befriend(ben.id);
  Pass(3 * server::kHour);
  for (int day = 0; day < 5; ++day) {
    EXPECT_EQ(Give(ben.id), 0);
    Pass(server::kDay);
    // True becomes 1, so the checks ask for exactly one letter from 15 points on and none before.
    // The day on which 15 is reached may vary, but the first is too early and the fifth must be
    // late enough.
    const int hearts = server::IntimacyOf(server.realm, anna.id, ben.id) >= 15;
    EXPECT_EQ(letters(anna, ben), hearts);
    EXPECT_EQ(letters(ben, anna), hearts);
    if (day == 0 || day == 4) EXPECT_EQ(hearts, day == 4);
  }
}

TEST_F(SocialLifeTest, AHeartThatIsFullStaysSoThoughANewSheetAsksForMore) {
  server::QuietenNeighbours(server.realm);
  Befriend(ben.id);
  const auto closeness = [&] { return server::IntimacyOf(server.realm, anna.id, ben.id); };
  // A reference into the sheet that the server reads too, so raising it is like getting a new
  // sheet while the friendship exists.
  int& enough = engine::Run::Get<server::Content>().friendship.intimacyShowList.front().intimacy;
  server.realm.Do([&] {
    // Each visit is dated a day before the previous one, so that no limit for a single day can
    // keep the loop from ending.
    for (int day = 0; closeness() < enough; ++day)
      server::Notify(anna.player, ben.id, SocialNotifyType::VisitFarm, {},
                     server::Now() - day * server::kDay);
  });
  enough += 30;
  // If the heart took 15 before, the sheet now asks for 45 and the closeness must read 45 as well.
  EXPECT_EQ(closeness(), enough);
  // EXPECT goes on after a failure, so the sheet is put back for later readers even then.
  enough -= 30;
}

TEST_F(SocialLifeTest, WhatCostsNothingBringsFriendsCloserOnceADayAndAllElseEachTime) {
  server::QuietenNeighbours(server.realm);
  Befriend(ben.id);
  const auto growth = [&](SocialNotifyType deed) {
    const int before = server::IntimacyOf(server.realm, anna.id, ben.id);
    server.realm.Do([&] { server::Notify(anna.player, ben.id, deed); });
    return server::IntimacyOf(server.realm, anna.id, ben.id) - before;
  };
  using enum SocialNotifyType;
  std::set<SocialNotifyType> bestOfDays;
  for (int day = 0; day < 3; ++day) {
    for (const SocialNotifyType deed : {VisitFarm, LikeFarm, BuyItem, SendGift, HelpOrder, ProductHelpNotice,
                                        DriveAwayThief, SitTogether, ChaseTogether}) {
      const FriendlyDeed usual = FriendshipFor(deed);
      const int first = growth(deed);
      // Each day starts empty, so the first deed must bring what Gain computes for that. More than
      // the usual points means that the day favours this deed; repetitions then bring the higher
      // value too, unless the deed counts once a day.
      EXPECT_EQ(first, Gain(deed, 0)) << int(deed);
      if (first > usual.points) bestOfDays.insert(deed);
      for (int more = 0; more < 4; ++more) EXPECT_EQ(growth(deed), usual.isOnceADay ? 0 : first) << int(deed);
    }
    Pass(server::kDay);
  }
  EXPECT_THAT(bestOfDays, testing::UnorderedElementsAre(SendGift, HelpOrder)) << "each on its day";
}

TEST_F(SocialLifeTest, FriendshipGrowsWithTheWorkThatGoodsSave) {
  using enum SocialNotifyType;
  constexpr int kBread = 206;
  server::QuietenNeighbours(server.realm);
  Befriend(ben.id);
  const auto growth = [&](SocialNotifyType deed, int item, int count, int times = 1) {
    const int before = server::IntimacyOf(server.realm, anna.id, ben.id);
    // All repetitions fall on one day. The two days that pass afterwards keep the next measurement
    // from sharing that day and its limit.
    server.realm.Do([&] {
      for (int time = 0; time < times; ++time) server::Notify(anna.player, ben.id, deed, {{item, count}});
    });
    const int after = server::IntimacyOf(server.realm, anna.id, ben.id);
    Pass(2 * server::kDay);  // the same deed counts more
    return after - before;
  };
  const int wheat = growth(HelpOrder, kWheat, 10), bread = growth(HelpOrder, kBread, 10);
  EXPECT_LE(wheat, 2);
  // With max() the demand keeps its meaning when wheat brings nothing: bread must then still bring
  // 5.
  EXPECT_GE(bread, 5 * std::max(wheat, 1));
  EXPECT_NEAR(growth(HelpOrder, kBread, 1, 10), bread, 1) << "one by one they are as much work";
  EXPECT_LT(2 * growth(BuyItem, kBread, 10), bread) << "what is paid for is a trade";
  // A thousand loaves reach the limit of a day, since seven thousand bring no more.
  const int most = growth(HelpOrder, kBread, 10, 100);
  EXPECT_GT(most, 60) << "all goals of a day can be reached by that";
  EXPECT_EQ(growth(HelpOrder, kBread, 10, 700), most) << "no heart is filled by handing goods to and fro";
}

TEST_F(SocialLifeTest, EachGoalOfADayTakesBothAndBringsBothAPresent) {
  server::QuietenNeighbours(server.realm);
  Befriend(ben.id);
  const auto presents = [](SecondPlayer& one) {
    return std::ranges::count_if(server::MailOf(one.player), [](const ws::MailInfo& mail) {
      // Strings stand unchanged in a serialised message, so this finds the words whichever field
      // holds them.
      return mail.SerializeAsString().find("good day with") != std::string::npos;
    });
  };
  const auto& goals = engine::Run::Get<server::Content>().friendship.goalsOfDay;
  ASSERT_EQ(goals.size(), 3u);
  for (int day = 1; day <= 2; ++day) {
    int byAnna = 0, byBen = 0;
    // The second argument of Notify did the deed and the first is told of it. The points belong to
    // the one who did it.
    const auto chase = [&](server::Player& to, int from, int& points) {
      server.realm.Do([&] { server::Notify(to, from, SocialNotifyType::ChaseTogether); });
      points += FriendshipFor(SocialNotifyType::ChaseTogether).points;
    };
    while (byAnna < goals.back().points) chase(ben.player, anna.id, byAnna);
    EXPECT_EQ(presents(anna), 3 * (day - 1)) << "Ben hasn't done anything today";
    while (byBen < goals.back().points) {
      // A goal is reached when the one who has done less gets there. Anna has enough for all three
      // already, so Ben's points decide: with goals at 10, 20 and 30 and byBen at 20, two presents
      // have come today.
      const auto reached =
          std::ranges::count_if(goals, [&](const auto& goal) { return goal.points <= byBen; });
      for (SecondPlayer* each : {&anna, &ben}) EXPECT_EQ(presents(*each), 3 * (day - 1) + reached) << byBen;
      chase(anna.player, ben.id, byBen);
    }
    for (SecondPlayer* each : {&anna, &ben}) EXPECT_EQ(presents(*each), 3 * day);
    Pass(server::kDay);
  }
}

// As two strangers did it who played together for the first time, each for the other.
TEST_F(SocialLifeTest, TheGoalsOfADayAndTheFirstHeartsAreSpreadOverAnEvening) {
  using enum SocialNotifyType;
  // Minute and deed. Both players do each deed, so one sum of points serves for either.
  const std::multimap<int, SocialNotifyType> evening{
      {1, VisitFarm},       {2, SendGift},       {3, HelpOrder},      {5, SitTogether}, {7, ChaseTogether},
      {8, BuyItem},         {10, HelpOrder},     {12, ChaseTogether}, {13, BuyItem},    {15, HelpOrder},
      {16, DriveAwayThief}, {18, ChaseTogether}, {20, BuyItem},       {21, HelpOrder},  {23, ChaseTogether},
      {25, DriveAwayThief}, {26, HelpOrder},     {28, ChaseTogether}, {30, BuyItem},    {32, HelpOrder}};
  server::QuietenNeighbours(server.realm);
  Befriend(ben.id);
  const auto& sheet = engine::Run::Get<server::Content>().friendship;
  for (int day = 0; day < 3; ++day) {  // with each deed of the day
    std::vector<int> goals, hearts;    // the minutes in which they are reached
    int each = 0;
    std::multiset<SocialNotifyType> done;
    for (int minute = 1; minute <= 34; ++minute) {
      const int before = server::IntimacyOf(server.realm, anna.id, ben.id);
      for (auto [deed, end] = evening.equal_range(minute); deed != end; ++deed) {
        // The first deed of its kind today is worth what it adds to an empty day, a later one the
        // value of a repetition. The count therefore has to be taken before the deed is inserted.
        each += Gain(deed->second, int(done.count(deed->second)));
        done.insert(deed->second);
        server.realm.Do([&] {
          server::Notify(anna.player, ben.id, deed->second);
          server::Notify(ben.player, anna.id, deed->second);
        });
      }
      // A loop, since the points of one minute may pass more than one goal.
      while (goals.size() < sheet.goalsOfDay.size() && sheet.goalsOfDay[goals.size()].points <= each)
        goals.push_back(minute);
      const int after = server::IntimacyOf(server.realm, anna.id, ben.id);
      // A heart fills in the minute in which the closeness crosses its threshold: going from 13 to
      // 16 fills one at 15, going from 15 to 16 doesn't.
      for (const auto& heart : sheet.intimacyShowList)
        if (before < heart.intimacy && heart.intimacy <= after) hearts.push_back(minute);
    }
    const auto around = [](int minute, int most) {
      return testing::AllOf(testing::Ge(minute), testing::Le(most));
    };
    // These bounds guard the pace of the evening, so a change to points, goals or hearts in the
    // sheet can break them. The third goal may come at minute 33 at the latest, which is why the
    // loop runs past the last deed.
    EXPECT_THAT(goals, testing::ElementsAre(around(3, 5), around(10, 15), around(24, 33))) << day;
    if (day == 0)
      EXPECT_THAT(hearts, testing::ElementsAre(around(2, 5), around(8, 14), around(24, 33)));
    else
      EXPECT_LE(hearts.size(), 1u);
    Pass(server::kDay);
  }
}

TEST_F(SocialLifeTest, AWeekOfEveryDeedLeavesHeartsToFill) {
  server::QuietenNeighbours(server.realm);
  Befriend(ben.id);
  for (int day = 0; day < 7; ++day) {
    server.realm.Do([&] {
      // Counts through the numbers of the enum up to ChaseTogether. A deed with a higher number
      // would be left out here.
      for (int type = 1; type <= int(SocialNotifyType::ChaseTogether); ++type)
        for (int time = 0; time < 5; ++time) {
          // Notify is called directly, past the request that refuses a second like within the
          // week, so the loop has to keep to that itself.
          if (SocialNotifyType(type) == SocialNotifyType::LikeFarm && day > 0) continue;  // once a week
          server::Notify(anna.player, ben.id, SocialNotifyType(type));
          server::Notify(ben.player, anna.id, SocialNotifyType(type));
        }
    });
    Pass(server::kDay);
  }
  const auto& hearts = engine::Run::Get<server::Content>().friendship.intimacyShowList;
  // Neither of the last two hearts may be full, though both players did nearly everything five
  // times a day.
  EXPECT_LT(server::IntimacyOf(server.realm, anna.id, ben.id), hearts[hearts.size() - 2].intimacy);
}

TEST_F(SocialLifeTest, RaccoonsComeToWhereTwoFriendsAreWhoGrowCloserByHelpingAgainstThem) {
  Befriend(ben.id);
  const auto thefts = [&]() -> auto& { return anna.player.Get<server::Intruders>().thefts; };
  // Whose finger it was on Anna's field makes no difference.
  for (const std::vector<SecondPlayer*>& by :
       {std::vector{&anna, &ben, &anna, &ben}, {&ben, &ben, &ben, &ben}, {&anna, &anna, &anna, &anna}}) {
    // Waits for at most 60 looks, which is at least five minutes, and stops at the first theft.
    // The fields are made ripe before each look, so there is something to steal all the time.
    for (int time = 0; time < 60 && thefts().empty(); ++time) {
      for (const int64_t plot : AnnasFields()) Ripen(plot);
      BenLooks();
    }
    ASSERT_EQ(thefts().size(), 1u);
    const server::Theft theft = thefts().begin()->second;
    const int before = server::IntimacyOf(server.realm, anna.id, ben.id);
    const ws::NpcStealDriveReq drive({.userid = theft.thief, .npcid = theft.raccoon});
    // Four touches drive the raccoon away, whoever they come from. The friendship grows by twice
    // the points of a chase, even if one of the two did all four.
    for (SecondPlayer* each : by) EXPECT_EQ(each->game.Ask("npc.steal.drive", drive).code, 0);
    EXPECT_TRUE(thefts().empty());
    EXPECT_EQ(server::IntimacyOf(server.realm, anna.id, ben.id),
              before + 2 * FriendshipFor(SocialNotifyType::ChaseTogether).points);
  }
}

TEST_F(SocialLifeTest, RaccoonsLeaveTwoFriendsMinutesOfRestAlsoWhereTheyGetIntoTraps) {
  constexpr int kNet = 116;
  Befriend(ben.id);
  server.realm.Do([&] {
    server::MountMessages nobodyIsTold;
    for (const int64_t plot : AnnasFields()) {
      server::GiveItems(anna.player, {{kNet, 1}});
      server::MountProp(anna.player, plot, kNet, nobodyIsTold);
    }
  });
  for (const int64_t plot : AnnasFields()) Ripen(plot);
  // With a single field, one theft would prove nothing. With more, the others must stay untouched
  // for 30 looks, at least two and a half minutes, although the raccoon in the net was stopped at
  // once.
  ASSERT_GT(AnnasFields().size(), 1u);
  for (int time = 0; time < 30; ++time) BenLooks();
  EXPECT_EQ(anna.player.Get<server::Intruders>().thefts.size(), 1u);
}

TEST_F(SocialLifeTest, FriendsMayHelpEachOtherWithOrdersAllEvening) {
  Befriend(ben.id);
  for (int time = 0; time < 6; ++time) {
    int64_t id = 0;
    server.realm.Do([&] {
      // Opens the same kind of order again in each round. It asks for one wheat more than Anna
      // has, for example 8 when she has 7, so that she can't fill it alone. Ben gets the one that
      // is missing.
      auto& [known, order] = *std::ranges::find_if(
          anna.player.Edit<server::Orders>().all,
          [](const auto& entry) { return entry.second.type == game::OrderType::Plane; });
      id = known;
      order.state = game::OrderCommonState::Idle;
      order.helper = 0;
      order.goods = {{.item = game::kWheat, .count = server::CountItem(anna.player, game::kWheat) + 1}};
      server::GiveItems(ben.player, {{game::kWheat, 1}});
    });
    EXPECT_EQ(anna.game.Ask("friend.help.launch", ws::AskFriendHelpOrderReq({.orderid = id})).code, 0)
        << time;
    ben.game.Ask("friend.asset.get", ws::GetFriendAssetReq({.userid = std::to_string(anna.id)}));
    EXPECT_EQ(
        ben.game.Ask("friend.help.submit", ws::HelpFriendFinishOrderReq({.orderid = id, .userid = anna.id}))
            .code,
        0);
  }
}

TEST_F(SocialLifeTest, NeighboursLeaveAFriendADayForWhatTheyHavePromised) {
  Befriend(ben.id);
  std::map<int64_t, server::Order>& orders = anna.player.Edit<server::Orders>().all;
  // Only planes stay, so the first and the last order are of one kind and differ in the promise.
  std::erase_if(orders, [](const auto& entry) { return entry.second.type != OrderType::Plane; });
  ASSERT_GT(orders.size(), 1u);
  const int64_t promised = orders.begin()->first, other = orders.rbegin()->first;
  for (const int64_t id : {promised, other})
    ASSERT_EQ(anna.game.Ask("friend.help.launch", ws::AskFriendHelpOrderReq({.orderid = id})).code, 0);
  social_sdk_ws::MsgData promise;
  // The id ties the message to its order: it is made from both players, the order's number and its
  // start. The text doesn't say which order is meant.
  promise.set_clientmsgid(
      PromiseId(std::to_string(ben.id), std::to_string(anna.id), promised, orders.at(promised).start));
  promise.set_recvid(std::to_string(anna.id));
  promise.set_content("I'll make it");
  promise.set_sessiontype(ChatConst::SingleChatType);
  promise.set_contenttype(social_sdk_ws::Text);
  EXPECT_EQ(ben.social.Ask("chat.send", promise).code, 0);
  const auto isFilled = [&](int64_t id) {
    return IsFilled(anna.player.Get<server::Orders>().all.at(id).state);
  };
  // After 12 hours the neighbours have filled the order without a promise and left the other one
  // alone. After 36 hours the promise no longer holds them back.
  Pass(server::kDay / 2);
  EXPECT_TRUE(isFilled(other));
  EXPECT_FALSE(isFilled(promised));
  Pass(server::kDay);
  EXPECT_TRUE(isFilled(promised));
}

TEST_F(SocialLifeTest, PresentsOfTheClosestFriendsHoldFourTimesAsMuch) {
  Befriend(ben.id);
  server.realm.Do([&] {
    ben.player.Edit<server::Orders>().all.clear();  // nothing is missing there
    // Dating the gifts back day by day fills the hearts at once and leaves the calendar where it
    // is.
    for (int day = 0; server::IntimacyOf(server.realm, anna.id, ben.id) < LastHeart(); ++day)
      server::Notify(anna.player, ben.id, SocialNotifyType::SendGift, {}, server::Now() - day * server::kDay);
    for (int i = 0; i < 5; ++i) server::DeliverGift(ben.player, anna.id);
  });
  // What is in a present may differ, so five were delivered and each amount has to be a multiple
  // of four.
  for (const auto& [id, box] : ben.player.Get<server::Presents>().boxes)
    for (const ItemConf& item : box.items) EXPECT_EQ(item.num % 4, 0) << item.id;
}

TEST_F(SocialLifeTest, HeartsBringBothWhatOnlyFriendsHave) {
  Befriend(ben.id);
  server.realm.Do([&] {
    for (int day = 0; server::IntimacyOf(server.realm, anna.id, ben.id) < LastHeart(); ++day)
      server::Notify(anna.player, ben.id, SocialNotifyType::SendGift, {}, server::Now() - day * server::kDay);
  });
  for (SecondPlayer* each : {&anna, &ben}) {
    // The things come with the letters for the hearts, so every letter's reward is claimed before
    // the store is looked at.
    for (const ws::MailInfo& letter : server::MailOf(each->player))
      each->game.Ask("mail.reward.get", ws::GetMailRewardReq({.mailid = letter.mailid()}));
    for (const int only : {55605, 55105, 55205, 55305, 55405, 55505})
      EXPECT_EQ(each->player.Get<server::Island>().store.count(only), 1u) << only;
  }
}

TEST_F(SocialLifeTest, ANewMemberOfAClanIsSoonAskedForGoodsWhichCountForTheFriendship) {
  std::vector<int> members;
  server.realm.Do([&] {
    server::Group clan = *server::FindGroup(server.realm, server::AllNeighbours().front().clan);
    // The members are listed before Anna joins, so she isn't made a friend of herself.
    members = clan.MemberIds();
    for (const int member : members) server::Befriend(server.realm, anna.id, member);
    server::Admit(server.realm, clan, anna.id);
    server::GiveItems(anna.player, {{kWheat, 50}});
  });
  const auto workSaved = [&] {
    int seconds = 0;  // for one of them
    // The test can't know which member will ask, so it looks at the history with each of them and
    // keeps the largest work of a single deed.
    for (const int member : members) {
      const ws::GetSocialNotifyListReq between({.userid = member});
      const auto list = anna.game.Ask("social.list", between).As<ws::GetSocialNotifyListResp>();
      for (const ws::SocialNotifyInfo& deed : list.notifylist()) seconds = std::max(seconds, deed.work());
    }
    return seconds;
  };
  ws::HelpClickReq gift;
  gift.mutable_helpinitiate()->set_helpid("1");
  // Gives the clan half a minute to ask for something; without a request there would be nothing
  // for the click to answer.
  Pass(30);
  const int before = workSaved();
  ASSERT_EQ(anna.game.Ask("help.click", gift).code, 0) << "nobody has asked";
  EXPECT_GT(workSaved(), before);
}

TEST_F(SocialLifeTest, GiftsAreForFriendsOnceADayAndPaidOnce) {
  server::QuietenNeighbours(server.realm);
  EXPECT_NE(Give(ben.id), 0);
  Befriend(ben.id);
  Pass(3 * server::kHour);
  // Computed after the wait, since some days favour gifts and a new day may have begun in those
  // three hours.
  const int gain = Gain(SocialNotifyType::SendGift, 0);
  EXPECT_EQ(Give(ben.id), 0);
  EXPECT_NE(Give(ben.id), 0);
  // Ben's gift was the first, so 90002 to 90005 make it five and 90006 is refused, although a
  // friend by then.
  for (int id = 90002; id <= 90006; ++id) {
    Befriend(id);
    EXPECT_EQ(Give(id) == 0, id < 90006) << "five a day";
  }
  // The closeness is the same from Ben's side, and the refused second gift has added nothing.
  EXPECT_EQ(server::IntimacyOf(server.realm, ben.id, anna.id), gain);

  constexpr int kMoreGifts = 507;  // of the season pass
  // The five gifts of the day are used up, so two more leave exactly 2.
  server.realm.Do([&] { server::GiveRewards(anna.player, server::ItemCounts{{kMoreGifts, 2}}); });
  EXPECT_EQ(
      anna.game.Pushes<ws::SendFriendGiftCount>("game.friend.gift.count").back().sendfriendgiftremaincount(),
      2);

  const ws::GetFriendSendGiftReq claim(
      {.giftid =
           ben.game.Pushes<ws::SendFriendGiftInfo>("game.friend.gift.change").at(0).giftinfo().giftid()});
  // Only the receiver can open the gift, and a second attempt is refused.
  EXPECT_NE(anna.game.Ask("friend.gift.get", claim).code, 0);
  EXPECT_EQ(ben.game.Ask("friend.gift.get", claim).code, 0);
  EXPECT_NE(ben.game.Ask("friend.gift.get", claim).code, 0);
  Pass(server::kDay);
  EXPECT_EQ(Give(ben.id), 0);
}

TEST_F(SocialLifeTest, APresentHoldsWhatAnOrderOfTheFriendWaitsFor) {
  server.realm.Do([&] {
    server::Order& order = ben.player.Edit<server::Orders>().all.begin()->second;
    order.goods = {{.item = kEgg, .count = 2}};
    // The first present is made while two eggs are missing, the second when they are in the store.
    // The boxes come in the order of their ids, hence 2 and then 0.
    server::DeliverGift(ben.player, anna.id);
    server::GiveItems(ben.player, {{kEgg, 2}});
    server::DeliverGift(ben.player, anna.id);
  });
  std::vector<int> eggs;
  for (const auto& [id, box] : ben.player.Get<server::Presents>().boxes)
    eggs.push_back(server::Sum(box.items)[kEgg]);
  EXPECT_THAT(eggs, testing::ElementsAre(2, 0)) << "later nothing is missing there";
}

TEST_F(SocialLifeTest, NewFriendsGiftsComeAtOnceUnlessTheFriendsAreMadeForThem) {
  const auto arrived = [&] {
    return ben.game.Pushes<ws::SendFriendGiftInfo>("game.friend.gift.change").size();
  };
  SecondPlayer carl(server, 8), dora(server, 8), finn(server, 8), eve(server, 8);
  // All five givers get the answer 0, but only the gifts of Carl, Dora and Finn arrive at once.
  // Anna's and Eve's are held back without telling them.
  for (SecondPlayer* giver : {&carl, &dora, &finn, &anna, &eve}) {
    server.realm.Do([&] { server::Befriend(server.realm, giver->id, ben.id); });
    EXPECT_EQ(giver->game.Ask("friend.gift.send", ws::FriendSendGiftReq({.friendid = ben.id})).code, 0);
  }
  social_sdk_ws::DeleteFriendReq end;
  end.mutable_commid()->set_touserid(std::to_string(ben.id));
  EXPECT_EQ(eve.social.Ask("friend.delete", end).code, 0);
  EXPECT_EQ(arrived(), 3u);
  Pass(3 * server::kHour);
  // The pushes are counted from the beginning, so 4 means one more. A gift that still waits is
  // dropped when the friendship ends, as Eve's was.
  EXPECT_EQ(arrived(), 4u) << "Anna's too, but not Eve's";
}

TEST_F(SocialLifeTest, SomebodyFromARankingCanBeVisited) {
  const ws::GetFriendAssetReq visit({.userid = std::to_string(server::kFirstStranger)});
  const Heard island = anna.game.Ask("friend.asset.get", visit);
  EXPECT_EQ(island.code, 0);
  EXPECT_GT(island.As<ws::GetFriendAssetResp>().unitlist_size(), 0);

  const Heard board =
      anna.game.Ask("social.message.info", ws::GetUserMessageInfoReq({.userid = visit.userid()}));
  EXPECT_EQ(board.code, 0);
  EXPECT_EQ(board.As<ws::GetUserMessageInfoResp>().messages_size(), 1) << "a greeting";
}

TEST_F(SocialLifeTest, WhoeverHasJustBegunIsRecommendedToOthersWhoHaveThenWhoeverPlaysOrDidToday) {
  SecondPlayer newcomer(server), gone(server, 20);
  gone.Leave();
  server.realm.Do([&] { server::GiveItems(newcomer.player, {{game::kLevelKey, 7}}); });
  SecondPlayer expert(server, 30);
  EXPECT_EQ(anna.game.Ask("friend.recommend.list").code, 0);
  std::vector<int> found;
  const auto list = anna.game.Pushes<ws::PushRecommendFriend>("game.recommend.friend").back().userinfolist();
  for (const ws::UserInfo& user : list) found.push_back(server::PlayerId(user.userid()));
  ASSERT_GE(found.size(), 5u);
  // Ben and the newcomer may come in either order. The expert, who is online, follows them, then
  // the one who has left today, and a neighbour only after all of these.
  EXPECT_THAT(std::span(found).first(2), testing::UnorderedElementsAre(ben.id, newcomer.id));
  EXPECT_EQ(found[2], expert.id);
  EXPECT_EQ(found[3], gone.id);
  EXPECT_TRUE(server::FindNeighbour(found[4]));
}

TEST_F(SocialLifeTest, AListOfStrangersMakesNobodyMoveIn) {
  ws::QueryUserInfoReq list;
  for (const auto type : {ws::QueryType_Base, ws::QueryType_OrderIsHelp}) list.add_querytypelist(type);
  for (int i = 0; i < 30; ++i) list.add_useridlist(std::to_string(server::kFirstStranger + i));
  EXPECT_EQ(anna.game.Ask("user.info.get", list).As<ws::QueryUserInfoResp>().userinfolist_size(), 30);
  // The cards must be made without adding players to the realm, or each look at a ranking would
  // fill it with strangers.
  for (int i = 0; i < 30; ++i) EXPECT_FALSE(server.realm.HasPlayer(server::kFirstStranger + i));
}

TEST_F(SocialLifeTest, NeighboursLeaveItToFriendsToAskForHelp) {
  const int neighbour = server::AllNeighbours()[1].id;
  const auto set = [&](int id, OrderCommonState state) {
    server.realm.Do([&] {
      for (auto& [number, order] : server.realm.GetPlayer(id).Edit<server::Orders>().all) order.state = state;
    });
  };
  const auto whoAsks = [&] {
    ws::QueryUserInfoReq list;
    list.add_querytypelist(ws::QueryType_OrderIsHelp);
    for (const int id : {neighbour, ben.id}) list.add_useridlist(std::to_string(id));
    const auto reply = anna.game.Ask("user.info.get", list).As<ws::QueryUserInfoResp>();
    std::vector<int> asking;
    for (const ws::UserInfoEx& card : reply.userinfolist())
      if (card.orderishelp()) asking.push_back(server::PlayerId(card.userinfo().userid()));
    return asking;
  };
  for (const int id : {neighbour, ben.id}) {
    Befriend(id);
    set(id, OrderCommonState::RequestedHelp);
  }
  // Both have orders waiting for help, but only Ben's show. When he stops asking, the neighbour
  // still stays hidden until he has left, so it is his presence that decides and not his request.
  EXPECT_EQ(whoAsks(), std::vector{ben.id});
  set(ben.id, OrderCommonState::Idle);
  EXPECT_EQ(whoAsks(), std::vector<int>()) << "he is here, and would stand below the neighbour";
  ben.Leave();
  EXPECT_EQ(whoAsks(), std::vector{neighbour});
}

TEST_F(SocialLifeTest, TheClanOfAFriendIsRecommendedFirstWithTheFriendsName) {
  server.realm.Do([&] {
    server::Group clan = server::NewGroup(server.realm, game::GroupType::Clan);
    server::AddMember(server.realm, clan, ben.id, game::GroupRoleType::GroupOwner);
  });
  const auto first = [&] {
    return anna.social.Ask("group.recommend.clan").As<server::sdk::RecommendGroupsResp>().groupinfolist(0);
  };
  // The field ex carries the name of the friend in the clan, so it is empty while Anna has none
  // there.
  EXPECT_EQ(first().ex(), "");
  Befriend(ben.id);
  EXPECT_EQ(first().owneruserid(), std::to_string(ben.id));
  EXPECT_EQ(first().ex(), server::GetPerson(server.realm, ben.id).name);
}

TEST_F(SocialLifeTest, AnIslandIsLikedOnceAWeekAndNeverByItsOwner) {
  const ws::FriendLikeReq like({.touserid = std::to_string(ben.id)});
  EXPECT_NE(ben.game.Ask("friend.like", like).code, 0);
  EXPECT_EQ(anna.game.Ask("friend.like", like).code, 0);
  EXPECT_NE(anna.game.Ask("friend.like", like).code, 0);
  EXPECT_EQ(server::LikesOf(server.realm, ben.id), 1);
  EXPECT_EQ(ben.game.Pushes<ws::GetUserInfoResp>("rpc.user.info.get").back().likecount(), 1);
  // One notice after three attempts: the refused likes tell the owner nothing.
  EXPECT_EQ(ben.game.Pushes<ws::PushNewSocialNotify>("game.social.notify.new").size(), 1u);
  clock.Sleep(7 * server::kDay);
  // The week was slept through without playing, so Anna enters anew before she likes again.
  anna.Enter();
  EXPECT_EQ(anna.game.Ask("friend.like", like).code, 0);
  EXPECT_EQ(server::LikesOf(server.realm, ben.id), 2);
}

TEST_F(SocialLifeTest, LikesOfGuestsMadeForThePurposeScoreLittle) {
  // Each guest goes at the end of its round and leaves only the like. All six show in the number,
  // but just three count for the score.
  for (int i = 0; i < 6; ++i) {
    SecondPlayer guest(server, 6);
    EXPECT_EQ(guest.game.Ask("friend.like", ws::FriendLikeReq({.touserid = std::to_string(ben.id)})).code, 0);
  }
  EXPECT_EQ(server::LikesOf(server.realm, ben.id), 6);
  EXPECT_EQ(server::LikesThatScore(ben.player), 3);
}

TEST_F(SocialLifeTest, ANeighbourThanksForAPresent) {
  const server::Neighbour& maple = server::AllNeighbours().front();
  Befriend(maple.id);
  anna.social.Pushes<social_sdk_ws::MsgData>("im.msg.receive");
  ASSERT_EQ(Give(maple.id), 0);
  Pass(2 * server::kMinute);
  const auto said = anna.social.Pushes<social_sdk_ws::MsgData>("im.msg.receive");
  // Checks the sender as well as the type, since others may write too and not every message need
  // be text.
  EXPECT_TRUE(std::ranges::any_of(said, [&](const social_sdk_ws::MsgData& message) {
    return message.sendid() == std::to_string(maple.id) && message.contenttype() == social_sdk_ws::Text;
  }));
}

TEST_F(SocialLifeTest, PostsAreKeptAsWrittenOrRefusedAndOnlyTheOwnerDeletes) {
  // Quotes and tags must come back unchanged, not escaped or cut. A post that is too long or blank
  // is refused as a whole, not shortened.
  const std::pair<std::string, bool> posts[] = {{"'); DROP TABLE rows; <b>", true},
                                                {std::string(200, 'a'), true},
                                                {std::string(10'000, 'a'), false},
                                                {" \n", false}};
  ws::SendUserMessageReq post;
  post.set_receiveid(std::to_string(ben.id));
  for (const auto& [text, isTaken] : posts) {
    post.set_content(text);
    EXPECT_EQ(anna.game.Ask("social.add.message", post).code == 0, isTaken) << text.substr(0, 30);
  }
  // Anna wrote the posts but the board is Ben's, so this must delete nothing. The two posts found
  // below show it.
  anna.game.Ask("social.change.message",
                ws::UserChangeMessageReq({.optype = int(MsgBoardOpType::Delete), .id = 1}));

  const ws::GetUserMessageInfoReq read({.userid = post.receiveid()});
  const auto board = anna.game.Ask("social.message.info", read).As<ws::GetUserMessageInfoResp>();
  ASSERT_EQ(board.messages_size(), 2);
  // The board lists the newest post first, so the first of the two accepted ones stands at 1.
  EXPECT_EQ(board.messages(1).content(), posts[0].first);
  EXPECT_EQ(board.messages(1).sender().userid(), std::to_string(anna.id));
}

TEST_F(SocialLifeTest, MailPaysOnceAndIsWithdrawnAfterTwoWeeks) {
  server::QuietenNeighbours(server.realm);  // whoever gives presents becomes a closer friend, with a letter
  const int gems = server::CountItem(anna.player, kDiamondKey);
  ws::MailQuickOpt all;
  // The same letter twice in one request must pay once: 5 gems, not 10.
  all.add_mailid(1);
  all.add_mailid(1);
  EXPECT_EQ(anna.game.Ask("mail.quick.operation", all).code, 0);
  EXPECT_NE(anna.game.Ask("mail.reward.get", ws::GetMailRewardReq({.mailid = 1})).code, 0);
  EXPECT_EQ(server::CountItem(anna.player, kDiamondKey), gems + 5);

  // One second past the lifetime. The game is told which mail has lapsed, and the mailbox is empty
  // when Anna enters again.
  Pass(kMailLifetime + 1);
  EXPECT_FALSE(anna.game.Pushes<ws::PushFailureMailId>("mail.add").empty());
  anna.Enter();
  EXPECT_TRUE(server::MailOf(anna.player).empty());
  EXPECT_NE(anna.game.Ask("mail.quick.operation", all).code, 0);
}

TEST_F(SocialLifeTest, TheMysteriousChestOpensOnceInATurn) {
  server.realm.Do([&] { server::GiveItems(anna.player, {{kCloverKey, 100}}); });
  const auto open = [&] {
    // The chest's id is read from the latest push each time, so the test also works if another
    // turn brings other chests.
    const ws::CloverExchangeBoxReq request(
        {.chestid = anna.game.Pushes<ws::PushCloverChestInfo>("game.clover.chest.info")
                        .back()
                        .cloverchestinfolist(3)
                        .chestid()});
    return anna.game.Ask("resource.clover.box", request).code;
  };
  const int clovers = server::CountItem(anna.player, kCloverKey);
  EXPECT_EQ(open(), 0);
  EXPECT_NE(open(), 0);
  // Two attempts cost 25 clovers together, so the refused one took nothing.
  EXPECT_EQ(server::CountItem(anna.player, kCloverKey), clovers - 25);
  Pass(2 * server::kDay);
  EXPECT_EQ(open(), 0);
}

TEST_F(SocialLifeTest, NeighboursCallWhileThePlayerIsAway) {
  Pass(1);
  anna.Leave();
  // Anna is away for three days, and what the neighbours did meanwhile must be there when she
  // enters: presents, messages and exactly one follower.
  Pass(3 * server::kDay);
  anna.Enter();
  EXPECT_FALSE(anna.player.Get<server::Presents>().boxes.empty());
  EXPECT_GT(anna.player.RowsOf<ws::MsgInfo>().Count(), 0);
  const ws::GetFollowInfoReq fans({.querytype = int(FollowReqType::Fans)});
  EXPECT_EQ(anna.game.Ask("social.follow.info", fans).As<ws::GetFollowInfoResp>().userinfo_size(), 1);
}

}  // namespace

}  // namespace game
