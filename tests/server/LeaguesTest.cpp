// Rankings, seasons and wheels as the server keeps them.
#include <gmock/gmock.h>

#include <memory>
#include <set>

#include "game/protocol/Game.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Gates.h"
#include "server/features/Leagues.h"
#include "server/features/Mail.h"
#include "server/features/OrderMaker.h"
#include "server/features/Rewards.h"
#include "server/features/Tracks.h"
#include "server/features/Wheel.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Groups.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace server {
namespace {

// Numbers by which the protocol names the leagues. Deliveries at the freight station score in the
// first and those at the harbor in the second; the third has its turn only in some weeks.
constexpr int kOrders = 1, kShips = 10, kRotating = 3;

// The tests do deeds directly in the realm and mostly read the outcome through the requests that a
// game would send, so both the bookkeeping and the answers are covered. Time passes by moving the
// shared clock, and Enter lets a player catch up with it.
class LeaguesServerTest : public testing::Test, protected TestServer {
 protected:
  // What wheat scores depends on its worth alone: one point a piece.
  void Deliver(SecondPlayer& who, int pieces, int where = game::kFreightStation) {
    // The place decides which of a player's own leagues scores, so the same wheat counts for
    // orders by default and for ships at the harbor.
    server.realm.Do([&] { Did(who.player, {Verb::Delivered, game::kWheat, pieces, where}); });
  }
  void FoundClan(SecondPlayer& leader, SecondPlayer* member = nullptr) {
    server.realm.Do([&] {
      Group clan = NewGroup(server.realm, game::GroupType::Clan);
      AddMember(server.realm, clan, leader.id, game::GroupRoleType::GroupOwner);
      if (member) AddMember(server.realm, clan, member->id);
    });
  }
  static ws::GetPersonalLeagueRankRespV2 Ask(SecondPlayer& who, int league) {
    const ws::GetPersonalLeagueRankReq request({.leaguetype = league});
    return who.game.Ask("activity.league.info", request).As<ws::GetPersonalLeagueRankRespV2>();
  }
  // Like Spin and Open, this returns the bare code of the reply: 0 means that it was granted,
  // anything else that it was refused.
  static int Claim(SecondPlayer& who, int league) {
    return who.game.Ask("activity.league.reward", ws::GetLeagueRewardReq({.leaguetype = league})).code;
  }
  static int Spin(SecondPlayer& who, int wheel, int count) {
    return who.game.Ask("activity.turn.draw", ws::TurnDrawReq({.spincount = count, .turntype = wheel})).code;
  }
  static int Open(SecondPlayer& who, int chest, std::vector<int> picks = {}) {
    ws::GetTurnBoxProgressReq request({.boxprogress = chest, .turntype = 1});
    // The picks are indexes into the rewards of the chest. With none given the field stays empty,
    // which suits a chest that offers no choice.
    request.mutable_boxrewardindex()->Add(picks.begin(), picks.end());
    return who.game.Ask("activity.turn.box", request).code;
  }

  // By the orders that fill forty minutes, as those tell that pay all in coins.
  double PointsOfAnEvening(int level) {
    // Many orders are drawn to learn how many points come with one coin, and that is scaled to
    // what forty minutes earn. If the orders brought 600 points and 3,000 coins, and a minute
    // earns 50, an evening is 0.2 * 40 * 50 = 400 points.
    constexpr int kMinutes = 40, kTried = 200;
    SecondPlayer who(server, level);
    double points = 0, coins = 0;
    server.realm.Do([&] {
      for (int i = 0; i < kTried; ++i) {
        // One after the other is sent.
        auto& board = who.player.Edit<Orders>().all;
        // The board must not be empty here. Taking one order off before the next is made keeps it
        // from filling up over the 200 rounds.
        board.erase(board.begin());
        const Order order = AddOrder(who.player, OrderMaker(who.player).Plane());
        // An order that pays in something else would add points without the coins that belong to
        // them, and the ratio would come out too high.
        if (order.rewards.front().id != game::kCoinKey) continue;
        coins += Sum(order.rewards)[game::kCoinKey];
        for (const OrderGoods& goods : order.goods)
          points += Data().items.GetOrDefault(goods.item)->leagueMatchRewards.front().num * goods.count;
      }
    });
    return points / coins * kMinutes * game::EarnedAMinute(level);
  }

  SecondPlayer anna_{server, 14}, ben_{server, 14};
};

TEST_F(LeaguesServerTest, APlaceIsAmongAllWhoPlayAndRivalsGainWithTheClock) {
  Deliver(anna_, 500);
  Deliver(ben_, 900);
  const auto first = Ask(anna_, kOrders);
  // The first board is the player's room, the second the long ranking with at least a hundred
  // rows.
  ASSERT_EQ(first.rankinfolist_size(), 2);
  for (const ws::LeagueRankInfo& board : first.rankinfolist()) {
    std::set<std::string> names;
    // INT_MAX lets the first row pass, and after it no score may exceed the one above. The
    // player's own rank stays 0 unless she is found in the list, so the comparison below also
    // shows that she is in it.
    int last = INT_MAX, own = 0;
    for (const ws::PersonalLeagueRankInfo& row : board.ranklist()) {
      EXPECT_LE(row.score(), last);
      last = row.score();
      EXPECT_TRUE(names.insert(row.userinfo().userid()).second) << "nobody is there twice";
      if (row.userinfo().userid() == std::to_string(anna_.id)) own = row.rank();
    }
    EXPECT_EQ(own, board.selfrankinfo().rank());
  }
  EXPECT_GE(first.rankinfolist(1).ranklist_size(), 100);
  clock.Sleep(2 * kDay);
  // A higher number is a worse place: she has done nothing for two days while the others went on.
  EXPECT_GT(Ask(anna_, kOrders).rankinfolist(0).selfrankinfo().rank(),
            first.rankinfolist(0).selfrankinfo().rank());

  // Everybody in the ranking can be visited, and has an island of their own.
  const auto room = Ask(anna_, kOrders).rankinfolist(0);
  const auto answer = anna_.game.Ask(
      "friend.visit.user", ws::VisitUserSelfInfoReq({.userid = room.ranklist(3).userinfo().userid()}));
  ASSERT_EQ(answer.code, 0);
  const auto page = answer.As<ws::VisitUserSelfInfoResp>();
  EXPECT_EQ(page.leaguematchscore(), room.ranklist(3).score());
  EXPECT_EQ(page.leaguematchroomlevel(), room.roomlevel());
}

TEST_F(LeaguesServerTest, TheFirstPlaceTakesAGoodPartOfTheWeekAtEachLevel) {
  for (const int level : {8, 11, 14, 18, 22, 26, 30}) {
    // A week is seven evenings. If an evening brings 300 points, the week has 2,100, and the best
    // rival must end between 700 and 1,400: out of reach for a casual player, but not for a steady
    // one.
    const double week = 7 * PointsOfAnEvening(level);
    EXPECT_GT(BestRival(kOrders, level), week / 3) << "at level " << level;
    EXPECT_LT(BestRival(kOrders, level), week * 2 / 3) << "at level " << level;
  }
}

TEST_F(LeaguesServerTest, ANewLevelMakesNoRivalStrongerBeforeTheNextSeason) {
  // Three days into the week leave enough time for the whole first part to stay within one season.
  clock.SetUtc(double(kWeeks.Start(kWeeks.Current()) + 3 * kDay));
  // A first point puts her into the league, and the level she has now is kept for the season.
  Deliver(anna_, 1);
  const auto best = [&] { return Ask(anna_, kOrders).rankinfolist(0).ranklist(0).score(); };
  const int before = best();
  server.realm.Do([&] { GiveReward(anna_.player, game::kExpKey, 100'000); });
  // If she hadn't risen, the unchanged rival below would show nothing.
  ASSERT_GT(CountItem(anna_.player, game::kLevelKey), 14);
  EXPECT_EQ(best(), before);
  clock.Sleep(7 * kDay);
  anna_.Enter();
  // The new season takes up her new level, which is read from the entry that this delivery makes
  // sure of.
  Deliver(anna_, 1);
  EXPECT_EQ(anna_.player.Get<Leagues>().byLeague.at(kOrders).level, CountItem(anna_.player, game::kLevelKey));
}

TEST_F(LeaguesServerTest, ACardNamesTheRoomAlsoBeforeAnythingHasScored) {
  ASSERT_FALSE(ben_.player.Get<Leagues>().byLeague.contains(kOrders));
  const ws::VisitUserSelfInfoReq visit({.userid = std::to_string(ben_.id)});
  // The card is asked for before ben_ asks for his own ranking, so the room on it can't stem from
  // that request.
  const auto page = anna_.game.Ask("friend.visit.user", visit).As<ws::VisitUserSelfInfoResp>();
  EXPECT_EQ(page.leaguematchroomlevel(), Ask(ben_, kOrders).rankinfolist(0).roomlevel());
}

TEST_F(LeaguesServerTest, EachLeagueCountsItsOwnDeeds) {
  Deliver(anna_, 7, game::kHarbor);
  EXPECT_EQ(anna_.player.Get<Leagues>().byLeague.at(kShips).score, 7);
  EXPECT_FALSE(anna_.player.Get<Leagues>().byLeague.contains(kOrders));
  // At level 5 the leagues aren't open yet, so the deed must leave no entry at all.
  SecondPlayer beginner(server, 5);
  Deliver(beginner, 50);
  EXPECT_TRUE(beginner.player.Get<Leagues>().byLeague.empty());

  // Asking for this league is answered with the type that has its turn, so weeks pass until the
  // answer matches the question. The loop ends only if the turn comes round.
  while (Ask(anna_, kRotating).leaguetype() != kRotating) {
    clock.Sleep(7 * kDay);
    anna_.Enter();
  }
  server.realm.Do([&] {
    Did(anna_.player, {Verb::Harvested, game::kWheat, 10, game::kPlowland});
    Did(anna_.player, {Verb::Collected, game::kEgg, 10});
  });
  // Ten pieces of wheat make 10 / 2 = 5, and the eggs add nothing.
  EXPECT_EQ(anna_.player.Get<Leagues>().byLeague.at(kRotating).score, 5) << "two pieces are one harvest";
}

TEST_F(LeaguesServerTest, AnEndedSeasonWaitsForWeeksAndPaysOnce) {
  // Far more than the rivals reach, so that the first place is certain.
  Deliver(anna_, 90'000);
  EXPECT_NE(Claim(anna_, kOrders), 0);
  anna_.Leave();
  // More than five weeks pass, and the season she played in is still the one that is reported,
  // since its result hasn't been claimed.
  clock.Sleep(40 * kDay);
  anna_.Enter();
  const auto report = Ask(anna_, kOrders);
  EXPECT_LT(report.rankinfolist(0).seasonendtime(), Now());
  EXPECT_EQ(report.rankinfolist(0).selfrankinfo().rank(), 1);
  EXPECT_GT(report.rankinfolist(0).seasonrwdlist(0).rewards_size(), 2);
  const int gems = CountItem(anna_.player, game::kDiamondKey);
  EXPECT_EQ(Claim(anna_, kOrders), 0);
  const int paid = CountItem(anna_.player, game::kDiamondKey);
  EXPECT_GT(paid, gems);
  EXPECT_NE(Claim(anna_, kOrders), 0);
  EXPECT_EQ(CountItem(anna_.player, game::kDiamondKey), paid);
  // Once the reward is taken, the same request tells of the running season, and the first place
  // has moved her up a room.
  EXPECT_EQ(Ask(anna_, kOrders).rankinfolist(0).roomlevel(), 2);
  EXPECT_GT(Ask(anna_, kOrders).rankinfolist(0).seasonendtime(), Now());
}

TEST_F(LeaguesServerTest, InTheFirstSecondOfAWeekTheLastOneIsOverForAClockThatLags) {
  Deliver(anna_, 90'000);
  clock.SetUtc(double(kWeeks.End(kWeeks.Current())));
  // The end that is told lies more than three seconds back although the week has just turned, so a
  // game whose clock is up to three seconds slow also sees it as over. Nobody enters here: the
  // request alone has to close the season.
  EXPECT_LT(Ask(anna_, kOrders).rankinfolist(0).seasonendtime(), Now() - 3);
}

TEST_F(LeaguesServerTest, AClockThatIsSetBackOverMidnightLeavesTheNewSeasonAsItWas) {
  Deliver(anna_, 90'000);
  clock.SetUtc(double(kWeeks.End(kWeeks.Current()) + 10 * kMinute));
  anna_.Enter();
  // The league of orders now has an ended season that waits, and the league of ships a new one
  // with 349 points. The two must stay apart while the clock moves.
  Deliver(anna_, 349, game::kHarbor);
  // From ten minutes past the turn of the week the clock goes to ten minutes before it, and then
  // back again.
  for (const int shift : {-20 * kMinute, 20 * kMinute}) {
    clock.Sleep(shift);
    anna_.Enter();
    EXPECT_LE(Ask(anna_, kOrders).rankinfolist(0).seasonendtime(), Now()) << "its rewards wait";
    const auto ships = Ask(anna_, kShips).rankinfolist(0);
    EXPECT_EQ(ships.selfrankinfo().score(), 349);
    EXPECT_GT(ships.seasonendtime(), Now());
    EXPECT_FALSE(anna_.player.Get<Leagues>().Waiting(kShips));
  }
}

TEST_F(LeaguesServerTest, ASeasonThatOnlyAWrongClockHadEndedIsRankedAnew) {
  const auto now = double(Now());
  Deliver(anna_, 500);
  clock.SetUtc(now + 30 * kDay);
  // Entering a month ahead closes the season for her, though the week isn't over for anybody else.
  anna_.Enter();
  clock.SetUtc(now);
  server.Update();
  ben_.Enter();
  // These points come after the false end. A ranking kept from that moment couldn't contain them,
  // so ben_ is first only if it is made again when the week really ends.
  Deliver(ben_, 1'000'000);
  clock.Sleep(7 * kDay);
  ben_.Enter();
  EXPECT_EQ(Ask(ben_, kOrders).rankinfolist(1).ranklist(0).userinfo().userid(), std::to_string(ben_.id));
}

TEST_F(LeaguesServerTest, TheFinalPlacesAreThoseOfTheSeasonHoweverLateSomebodyAsks) {
  // Without rivals the ranking consists of the three players alone, and their places are exactly
  // 1, 2 and 3.
  server.realm.Shared<LeagueCrowd>().rivals = 0;
  SecondPlayer cara(server, 14);
  Deliver(anna_, 500);
  Deliver(ben_, 900);
  Deliver(cara, 700);
  // The result is read without a check, so this may be called only while an ended season of that
  // player is still unclaimed.
  const auto place = [](SecondPlayer& who) {
    who.Enter();
    return who.player.Get<Leagues>().Waiting(kOrders)->globalRank;
  };
  // They leave before the week ends, so each of them learns the result only on entering again, the
  // last two five weeks after the deeds.
  anna_.Leave(), ben_.Leave(), cara.Leave();
  clock.Sleep(7 * kDay);
  EXPECT_EQ(place(ben_), 1);
  Deliver(ben_, 5);  // a new season
  clock.Sleep(28 * kDay);
  Deliver(ben_, 5);  // and a season in which the first one is long gone
  EXPECT_EQ(place(cara), 2);
  EXPECT_EQ(place(anna_), 3);
}

TEST_F(LeaguesServerTest, WhoeverDeletesTheirAccountLeavesTheBoardToTheOthers) {
  Deliver(anna_, 500);
  Deliver(ben_, 900);
  ben_.Leave();
  // The score of the removed player was part of this season's ranking, and asking for the board
  // must still work without the person behind it.
  server.realm.Do([&] { server.realm.RemovePlayer(ben_.player); });
  const auto board = Ask(anna_, kOrders);
  ASSERT_EQ(board.rankinfolist_size(), 2);
  EXPECT_GT(board.rankinfolist(1).ranklist_size(), 50);
}

TEST_F(LeaguesServerTest, AClanMeetsClansOfItsStrengthWhoeverScoresFirst) {
  SecondPlayer veteran(server, game::kLastLevel), chris(server, 10);
  clock.SetUtc(double(kWeeks.Start(kWeeks.Current()) + 3 * kDay));
  std::vector<double> best;
  // In both clans it is the weaker member who scores first. Rivals made to fit the scorer would
  // give a ratio of 14 / 10; made to fit the strongest member they give kLastLevel / 14, as is
  // expected below.
  for (const auto& [leader, member] : {std::pair(&anna_, &chris), {&veteran, &ben_}}) {
    FoundClan(*leader, member);
    Deliver(*member, 1);
    // With a single point the own clan can't lead, so the first row is a rival.
    best.push_back(leader->game.Ask("guild.league.info", ws::GetGuildLeagueReq())
                       .As<ws::GetGuildLeagueRankResp>()
                       .rankinfolist(0)
                       .ranklist(0)
                       .score());
  }
  EXPECT_NEAR(best[1] / best[0], game::kLastLevel / 14., 0.02);
}

TEST_F(LeaguesServerTest, AClanOfAnySizeIsInTheMiddleAfterAnEveningAndFirstAfterMostOfAWeek) {
  constexpr int kLevel = 8;
  const int anEvening = int(PointsOfAnEvening(kLevel));               // by each of them
  clock.SetUtc(double(kWeeks.End(kWeeks.Current()) - kDay - kHour));  // then they rest
  for (const size_t size : {2, 8, 20}) {
    std::vector<std::unique_ptr<SecondPlayer>> members;
    while (members.size() < size) members.push_back(std::make_unique<SecondPlayer>(server, kLevel));
    server.realm.Do([&] {
      Group clan = NewGroup(server.realm, game::GroupType::Clan);
      // The clan counts as founded when the week began, so its rivals are those of a full week.
      // The test of a clan that is founded late leaves this out.
      clan.founded = kWeeks.Start(kWeeks.Current());
      for (const auto& member : members) AddMember(server.realm, clan, member->id);
    });
    // Each call plays one more evening for every member before it looks, so it can't be used just
    // to read the board.
    const auto placeAfterAnEvening = [&] {
      for (const auto& member : members) Deliver(*member, anEvening);
      return members[0]
          ->game.Ask("guild.league.info", ws::GetGuildLeagueReq())
          .As<ws::GetGuildLeagueRankResp>()
          .rankinfolist(0);
    };
    const auto first = placeAfterAnEvening();
    // The middle means between 0.35 and 0.65 of the way down: on a board of 20 rows, the places 7
    // to 13.
    EXPECT_NEAR(double(first.selfrankinfo().rank()) / first.ranklist_size(), 0.5, 0.15) << size;
    // The condition of the loop plays the second evening before the body first runs, so the count
    // has to begin at 2. If that evening were enough, it would stay 2.
    int evenings = 2;
    while (placeAfterAnEvening().selfrankinfo().rank() > 1) ++evenings;
    EXPECT_GE(evenings, 4) << size;
    EXPECT_LE(evenings, 6) << size;
  }
}

TEST_F(LeaguesServerTest, AClanThatIsFoundedLateIsFirstAfterMostOfTheDaysThatAreLeft) {
  constexpr int kLevel = 8;
  const int halfAnEvening = int(PointsOfAnEvening(kLevel) / 2);
  // With two days and an hour left there is time for two evenings, which is four halves.
  clock.SetUtc(double(kWeeks.End(kWeeks.Current()) - 2 * kDay - kHour));  // they play on the next day, too
  SecondPlayer chris(server, kLevel), dana(server, kLevel);
  FoundClan(chris, &dana);
  const auto board = [&] {
    return chris.game.Ask("guild.league.info", ws::GetGuildLeagueReq())
        .As<ws::GetGuildLeagueRankResp>()
        .rankinfolist(0);
  };
  // Taken before the clan has scored, to be compared with the best rival once the clan has passed
  // it.
  const int first = board().ranklist(0).score();
  int halves = 0;
  do {
    for (SecondPlayer* member : {&chris, &dana}) Deliver(*member, halfAnEvening);
    ++halves;
  } while (board().selfrankinfo().rank() > 1);
  // The clock stands still in the loop, so only the clan's own deliveries move it up. Three halves
  // are one and a half of the two evenings.
  EXPECT_EQ(halves, 3) << "of the four that are left";
  // The clan itself is now in row 0, so the best rival has moved to row 1.
  EXPECT_EQ(board().ranklist(1).score(), first) << "they don't grow with the friends' own clan";

  const auto ofAll = [&] {
    const ws::GuildLeagueInfo now = board();
    int points = 0;
    for (const ws::GuildLeagueRankInfo& clan : now.ranklist()) points += clan.score();
    return points;
  };
  for (int look = 0; look < 6; ++look) {
    const int before = ofAll();
    clock.Sleep(10 * kMinute);
    // The members do nothing meanwhile, so what the sum gains comes from the rivals. More than
    // four points must be added in each of the six spans of ten minutes.
    EXPECT_GT(ofAll(), before + 4) << "whoever watches sees somebody gain";
  }
}

TEST_F(LeaguesServerTest, TheFirstClanIsTheSameWhoeverLooksFirst) {
  for (SecondPlayer* leader : {&anna_, &ben_}) FoundClan(*leader);
  clock.SetUtc(double(kWeeks.Start(kWeeks.Current()) + kDay));
  // Both scores are far beyond the rivals, so the two clans hold the first two places between
  // them, and each leader must find the same order.
  Deliver(anna_, 500'000);
  Deliver(ben_, 400'000);
  anna_.Leave(), ben_.Leave();
  clock.Sleep(7 * kDay);
  for (SecondPlayer* leader : {&anna_, &ben_}) leader->Enter();
  EXPECT_EQ(anna_.player.Get<Leagues>().Waiting(kClanLeague)->globalRank, 1);
  EXPECT_EQ(ben_.player.Get<Leagues>().Waiting(kClanLeague)->globalRank, 2);
}

TEST_F(LeaguesServerTest, WhoeverMayJoinAClanScoresForItAndIsPaid) {
  // This level opens clans but not yet the player's own leagues, so the deeds can count only for
  // the clan.
  SecondPlayer beginner(server, UnlockLevel(Gate::LaborUnion));
  FoundClan(beginner);
  clock.SetUtc(double(kWeeks.Start(kWeeks.Current()) + kDay));
  for (const int where : {game::kFreightStation, game::kHarbor}) Deliver(beginner, 100'000, where);
  EXPECT_TRUE(beginner.player.Get<Leagues>().byLeague.empty()) << "the player's own leagues come later";
  beginner.Leave();
  clock.Sleep(7 * kDay);
  beginner.Enter();
  const Leagues::Result* result = beginner.player.Get<Leagues>().Waiting(kClanLeague);
  ASSERT_TRUE(result);
  // Deliveries at both places count for the clan: 2 * 100,000. The result is read before Claim,
  // which settles it.
  EXPECT_EQ(result->score, 200'000);
  EXPECT_EQ(Claim(beginner, kClanLeague), 0);
}

TEST_F(LeaguesServerTest, WhatEachMemberDeliversFillsTheChestsOfAll) {
  SecondPlayer chris(server, 10);
  FoundClan(anna_, &chris);
  clock.SetUtc(double(kWeeks.Start(kWeeks.Current()) + kDay));
  for (SecondPlayer* player : {&anna_, &ben_, &chris}) player->Enter();
  // The first chest takes what one minute earns at level 14, that of anna_, although chris with
  // level 10 does most of the work.
  constexpr int kFirst = game::EarnedAMinute(14);  // for the strongest of them
  // chris stops ten points short, so it is anna_ who fills the chest and whose name the others are
  // told.
  Deliver(chris, kFirst - 10);
  Deliver(anna_, 10);
  const auto open = [&](SecondPlayer& member, int points) {
    const ws::ProgClaimReq claim({.claimpg = points, .sid = kWeeks.Current(), .progkey = "guildLeague"});
    return member.game.Ask("activity.prog.claim", claim).code;
  };
  // The last progress that was pushed must be the given one, and the chest at that threshold must
  // open. Each member has a claim of their own, so several can open the same chest.
  const auto expectAChest = [&](SecondPlayer& member, int points) {
    int told = 0;
    for (const auto& tracks : member.game.Pushes<ws::GameUserProg>("game.user.prog"))
      if (tracks.progs().contains("guildLeague")) told = tracks.progs().at("guildLeague").prog();
    EXPECT_EQ(told, points);
    EXPECT_EQ(open(member, points), 0);
  };
  const auto fillersToldTo = [](SecondPlayer& member) {
    std::vector<int> fillers;
    for (const auto& news : member.game.Pushes<ws::PushNewSocialNotify>("game.social.notify.new"))
      if (news.notifyinfo().notifytype() == int(game::SocialNotifyType::FilledClanChest))
        fillers.push_back(PlayerId(news.notifyinfo().fromuser().userid()));
    return fillers;
  };
  expectAChest(anna_, kFirst);
  expectAChest(chris, kFirst);
  EXPECT_EQ(fillersToldTo(chris), std::vector{anna_.id});
  // Whoever fills a chest isn't told of it.
  EXPECT_EQ(fillersToldTo(anna_), std::vector<int>());
  EXPECT_NE(open(ben_, kFirst), 0) << "who is in no clan";
  server.realm.Do([&] {
    Group clan = *FindGroup(server.realm, anna_.player.Get<Profile>().clan);
    Admit(server.realm, clan, ben_.id);
  });
  EXPECT_NE(open(ben_, kFirst), 0) << "others have filled it before";
  // The clan now stands at 2 * kFirst. That fills the second chest after ben_ has joined, so this
  // one is his to open.
  Deliver(chris, kFirst);
  expectAChest(ben_, 2 * kFirst);
  EXPECT_EQ(fillersToldTo(ben_), std::vector{chris.id});
}

TEST_F(LeaguesServerTest, NobodyIsSentAChestThatWasFullBeforeTheyJoined) {
  FoundClan(anna_);
  clock.SetUtc(double(kWeeks.Start(kWeeks.Current()) + kDay));
  anna_.Enter();
  // The first chest is full before ben_ is admitted. When the week ends, unopened chests are sent
  // by letter, and this one may go to anna_ only.
  Deliver(anna_, game::EarnedAMinute(14));
  server.realm.Do([&] {
    Group clan = *FindGroup(server.realm, anna_.player.Get<Profile>().clan);
    Admit(server.realm, clan, ben_.id);
  });
  clock.Sleep(7 * kDay);
  for (SecondPlayer* member : {&anna_, &ben_}) {
    member->Enter();
    // The letter is recognized by its title, so this count depends on the exact text.
    EXPECT_EQ(std::ranges::count(MailOf(member->player), "Your chests", &ws::MailInfo::mailtitle),
              member == &anna_ ? 1 : 0);
  }
}

TEST_F(LeaguesServerTest, AChestThatWaitsIsToldOfUntilItIsOpened) {
  FoundClan(anna_);
  clock.SetUtc(double(kWeeks.Start(kWeeks.Current()) + kDay));
  anna_.Enter();
  // The last status told for the league decides, and a league that was never told of counts as not
  // waiting.
  const auto waits = [&](int league) {
    bool isWaiting = false;
    for (const auto& told : anna_.game.Pushes<ws::PushLeagueStatusInfo>("game.league.status.info"))
      for (const ws::LeagueStatusInfo& info : told.leaguestatusinfo())
        if (info.leaguetype() == league) isWaiting = info.status() == 1;
    return isWaiting;
  };
  // One delivery fills the first chest of both tracks, her own and the clan's. The loop opens them
  // one after the other and expects the notice to go out only for the one opened.
  Deliver(anna_, game::EarnedAMinute(14));
  for (const auto& [league, track] : {std::pair(kOrders, "deliverLeague"), {kClanLeague, "guildLeague"}}) {
    EXPECT_TRUE(waits(league)) << track;
    const ws::ProgClaimReq claim(
        {.claimpg = game::EarnedAMinute(14), .sid = kWeeks.Current(), .progkey = track});
    ASSERT_EQ(anna_.game.Ask("activity.prog.claim", claim).code, 0) << track;
    EXPECT_FALSE(waits(league)) << track;
  }
}

// The stored list of claimed chests is altered as if the chest had been claimed when its threshold
// was 100. Whoever looked only for today's number wouldn't find it and would pay a second time.
TEST_F(LeaguesServerTest, AChestStaysClaimedWhenItsThresholdChanges) {
  constexpr int kThreshold = game::EarnedAMinute(14);
  Deliver(anna_, kThreshold);
  const ws::ProgClaimReq claim({.claimpg = kThreshold, .sid = kWeeks.Current(), .progkey = "deliverLeague"});
  ASSERT_EQ(anna_.game.Ask("activity.prog.claim", claim).code, 0);
  int changed = 0;
  server.realm.Rewrite([&](std::string_view list, std::string value) {
    const std::string now = fmt::format("[{}]", kThreshold);
    // The brackets make the search match a list that holds this threshold alone, so the number
    // isn't found inside a longer one.
    const size_t found = list.starts_with("TrackStandings") ? value.find(now) : std::string::npos;
    if (found != std::string::npos) value.replace(found, now.size(), "[100]"), ++changed;
    return value;
  });
  // If nothing had been replaced, the refusal below would only show that a chest can't be claimed
  // twice.
  ASSERT_EQ(changed, 1);
  EXPECT_NE(anna_.game.Ask("activity.prog.claim", claim).code, 0);
}

TEST_F(LeaguesServerTest, WhatSimulatedMembersFillIsOpenedOnceAndSent) {
  server.realm.Do([&] {
    Group clan = *FindGroup(server.realm, AllNeighbours().front().clan);
    AddMember(server.realm, clan, anna_.id);
  });
  const int week = kWeeks.Current();
  // One day before the end the simulated members have filled several chests, and the two days
  // slept below carry the test into the next week.
  clock.SetUtc(double(kWeeks.End(week) - kDay));
  anna_.Enter();
  // Chests are told in minutes of work at the clan's level, which changes until a player has scored.
  const int start = ClanProgress(anna_.player, week).start;
  const auto open = [&](int minutes) {
    // The threshold is worked out anew from her level at each call. With 50 a minute five minutes
    // are 250 above the start; at 60 after a rise they are 300, though it is the same chest.
    const int threshold = start + minutes * game::EarnedAMinute(CountItem(anna_.player, game::kLevelKey));
    const ws::ProgClaimReq claim({.claimpg = threshold, .sid = week, .progkey = "guildLeague"});
    return anna_.game.Ask("activity.prog.claim", claim).code;
  };
  ASSERT_EQ(open(5), 0);
  server.realm.Do([&] { GiveReward(anna_.player, game::kExpKey, 10'000); });
  ASSERT_GT(CountItem(anna_.player, game::kLevelKey), 14);
  // The chest of five minutes was opened at the old level and stays opened under its new number,
  // while the chest of one minute is still there to be taken.
  EXPECT_NE(open(5), 0);
  EXPECT_EQ(open(1), 0);

  clock.Sleep(2 * kDay);
  anna_.Enter();
  // The week is over, but the claim still names the old one by its sid, and a chest that wasn't
  // opened in time is still paid.
  EXPECT_EQ(open(15), 0) << "it is taken out of its letter";
}

TEST_F(LeaguesServerTest, ClansOfOtherIslandsCanBeLookedUp) {
  const auto league =
      anna_.game.Ask("guild.league.info", ws::GetGuildLeagueReq()).As<ws::GetGuildLeagueRankResp>();
  ASSERT_EQ(league.rankinfolist_size(), 2);
  EXPECT_GE(league.rankinfolist(1).ranklist_size(), 100);
  // Each row has to lead to a group of the same name, whose owner in turn belongs to that clan.
  for (const ws::GuildLeagueRankInfo& row : league.rankinfolist(1).ranklist()) {
    const Group clan = GetGroup(server.realm, row.guildinfo().guildid());
    EXPECT_EQ(clan.name, row.guildinfo().guildname());
    EXPECT_EQ(GetPerson(server.realm, clan.owner).clan, clan.id);
  }
}

TEST_F(LeaguesServerTest, AWheelTakesTheFreeSpinThenTicketsThenGemsAndOpensItsChestsInOrder) {
  // Without gems nothing but the free spin can be paid, so each refusal and each payment below has
  // a single cause.
  server.realm.Do([&] {
    const int gems = CountItem(anna_.player, game::kDiamondKey);
    if (gems > 0) PayItems(anna_.player, {{game::kDiamondKey, gems}});
  });
  // An unknown wheel and the counts 0, 2 and -1 are refused. Five is a valid count, as is seen
  // below, but can't be paid yet.
  for (const auto& [wheel, count] : {std::pair(9, 1), {1, 0}, {1, 2}, {1, -1}, {1, 5}})
    EXPECT_NE(Spin(anna_, wheel, count), 0) << wheel << " " << count;
  EXPECT_EQ(Spin(anna_, 1, 1), 0);
  server.realm.Do([&] { GiveReward(anna_.player, game::kLuckyDrawCouponKey, 10); });
  const int tickets = CountItem(anna_.player, game::kLuckyDrawCouponKey);
  EXPECT_EQ(Spin(anna_, 1, 5), 0);
  // At most five tickets are gone; there may be more left, since the wheel can give tickets back.
  EXPECT_GE(CountItem(anna_.player, game::kLuckyDrawCouponKey), tickets - 5);
  // The free spin and the five make 6: the refused ones haven't been counted.
  EXPECT_EQ(anna_.player.Get<WheelTurns>().Of(1).spun, 6);

  // The second chest is refused while the first is closed, and the first opens only once.
  EXPECT_NE(Open(anna_, 2), 0);
  EXPECT_EQ(Open(anna_, 1), 0);
  EXPECT_NE(Open(anna_, 1), 0);
  // The pick is valid, so it is the number of spins that is refused: 6 of the 8 needed.
  EXPECT_NE(Open(anna_, 2, {0}), 0) << "two spins are missing";
  server.realm.Do([&] { GiveReward(anna_.player, game::kLuckyDrawCouponKey, 5); });
  EXPECT_EQ(Spin(anna_, 1, 5), 0);
  // With 11 spins the chest is due, but it wants exactly one pick within its range: none, two, 3
  // and -1 are refused, and no refusal uses the chest up.
  for (const std::vector<int>& picks : {std::vector<int>{}, {0, 1}, {3}, {-1}})
    EXPECT_NE(Open(anna_, 2, picks), 0);
  EXPECT_EQ(Open(anna_, 2, {1}), 0);
  clock.Sleep(7 * kDay);
  // The new week begins at 0 when the turns are read, without the player entering again.
  EXPECT_EQ(anna_.player.Get<WheelTurns>().Of(1).spun, 0);
}

}  // namespace
}  // namespace server
