// A week in the leagues, by a player's taps.
#include <gmock/gmock.h>

#include "engine/core/Numbers.h"
#include "engine/ui/Canvas.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/leagues/GuildLeagueDialogs.h"
#include "game/events/leagues/LeagueEntranceDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Worth.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/Words.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/features/Leagues.h"
#include "server/features/Rewards.h"
#include "server/features/Tracks.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "tests/SecondPlayer.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

// The server keys its leagues by plain numbers, so the enum is turned into one here.
constexpr int kOrders = int(LeagueMatchType::Order);

// A player who starts at level 14 and trades for points. The helpers change the server's state
// inside realm.Do and then play for a while, so that the news reaches the client before a test
// looks at it.
class LeaguesTest : public Trader {
 protected:
  LeaguesTest() : Trader(14) {}
  static LeagueMatchModule& League() { return GameManager::LeagueMatchModule(); }
  static std::string Row(int place, std::string_view part) {
    return fmt::format("leagueMatchBase/rankList/{}/{}", place, part);
  }
  // Group "1" is there already, with points of its own; the player becomes an ordinary member.
  // TellGroups is needed because adding a member on the server does not by itself tell the client
  // here.
  void JoinAClan() {
    test.server.realm.Do([&] {
      server::Group clan = server::GetGroup(test.server.realm, "1");
      server::AddMember(test.server.realm, clan, ServerPlayer().id);
      server::TellGroups(ServerPlayer());
    });
    test.Play(2);
  }
  // Unlike in JoinAClan, the clan is new and has no points, and the player owns it.
  void FoundAClan() {
    test.server.realm.Do([&] {
      server::Group clan = server::NewGroup(test.server.realm, GroupType::Clan);
      server::AddMember(test.server.realm, clan, ServerPlayer().id, GroupRoleType::GroupOwner);
      server::TellGroups(ServerPlayer());
    });
    test.Play(2);
  }
  // Fills the first plane order with 60 wheat and sends it, which earns 60 points in the league of
  // orders and, for a member, 60 for the clan.
  void SendAnOrder() {
    Have(kWheat, 99);
    Asking(Order(OrderType::Plane, 0), {{kWheat, 60}});
    Tap("tradingBtn");
    Tap("PlaneDialog/orderContent/0/card");
    Tap("sendSelfOrderBtn");
    GameManager::UIModule().CloseAllDialogs();
    test.Play(1);
  }
  // Closes all windows, and those that open after them.
  void CloseAll() {
    // Closing one window can let a waiting one open, so this plays on after each round and looks
    // again. It ends only when a round leaves nothing open.
    do {
      GameManager::UIModule().CloseAllDialogs();
      test.Play(1.5);
    } while (GameManager::UIModule().HasDialogOpen());
  }
  void OpenLeagueOfOrders() {
    Tap("rankingBtn");
    Tap("mainLeagueSelectParent/tab0");
    test.Play(1);
  }
  void EndTheWeek() {
    // Moves to five seconds after the end of the current week, so that the season is surely over.
    test.clock.Step(double(server::kWeeks.End(server::kWeeks.Current()) - server::Now() + 5));
    // Windows tell of the new season and of the medal that the place has won.
    for (int told = 0; told < 3; ++told) {
      test.Play(3);
      CloseAll();
    }
  }
  const server::Leagues& OnServer() { return ServerPlayer().Get<server::Leagues>(); }
};

// Follows a whole season: one order gives a first rank, more deliveries raise it, the week ends,
// and the prizes are claimed from the chest. Client and server must agree on rank, rewards and
// gems along the way.
TEST_F(LeaguesTest, OrdersMoveThePlayerUpAndTheSeasonPaysByRank) {
  SendAnOrder();
  const int score = League().GetOrderLeagueMatchScore();
  EXPECT_EQ(score, 60);
  OpenLeagueOfOrders();
  EXPECT_EQ(person.Read("leagueMatchBase/selfItem/txt_score"), std::to_string(score));
  // Kept for the comparison with the global ranking, where more players compete and the place
  // can't be better than in the room.
  const int early = std::stoi(person.Read("leagueMatchBase/selfItem/txt_rank"));
  Picture("league-room");
  const auto placeOf = [&](const char* part) { return Box::Of(person.Find(part))->OnScreen(); };
  // y is the lower edge of a box and grows upwards, so the list has to end above the top of the
  // chests.
  EXPECT_GE(placeOf("leagueMatchBase/rankList").y, placeOf("leagueMatchBase/progRewardPanel").Top())
      << "the chests hide a player";
  Tap("tabGlobalLeague");
  Picture("league-global");
  EXPECT_GE(std::stoi(person.Read("leagueMatchBase/selfItem/txt_rank")), early);
  GameManager::UIModule().CloseAllDialogs();

  for (int more = 0; more < 3; ++more) {
    Skip(60);
    SendAnOrder();
  }
  // Adds a large delivery straight on the server, so that the season ends with a rank that wins
  // gems without sending hundreds of orders.
  test.server.realm.Do([&] {
    server::Did(ServerPlayer(), {server::Verb::Delivered, kWheat, 9000, kFreightStation});
  });
  EndTheWeek();
  ASSERT_TRUE(OnServer().Waiting(kOrders));
  EXPECT_EQ(League().GetAllLeagueReaCount(), 1);
  // A copy, because claiming removes the waiting result on the server while its ranks and rewards
  // are still compared afterwards.
  const server::Leagues::Result result = *OnServer().Waiting(kOrders);
  constexpr int kChampion = 4;
  EXPECT_EQ(GameManager::AchievementsDataManager().medals.MedalDataDic[kChampion].medalprogress(),
            result.roomRank);
  const int gems = Count(kDiamondKey);
  int won = 0;
  // Only the gems among the prizes are added up; other items would not show in the count that is
  // checked below.
  for (const ItemConf& prize : result.prizes) won += prize.id == kDiamondKey ? prize.num : 0;
  OpenLeagueOfOrders();
  EXPECT_EQ(person.Read("leagueMatchBase/selfItem/txt_rank"), std::to_string(result.roomRank));
  // The client works out the rewards from the two ranks by itself, and must show what the server
  // will pay.
  EXPECT_EQ(League().GetAllRewardListByRank(LeagueMatchType::Order, result.roomRank, result.globalRank),
            result.rewards);
  Picture("league-over");
  Tap("leagueMatchBase/currentBut");
  Picture("league-rewards");
  Tap("LeagueRewardDialog/CloseButton");
  test.Play(3);
  album.Add("league-chest");
  GameManager::UIModule().CloseAllDialogs();
  test.Play(2);
  // Without this the next check would also hold if nothing had been won and nothing paid.
  EXPECT_GT(won, 0);
  EXPECT_EQ(Count(kDiamondKey), gems + won);
  // The good place has also moved the player up to the second level of rooms.
  EXPECT_EQ(League().GetResidentRoomLevel(), 2);
  EXPECT_EQ(League().GetAllLeagueReaCount(), 0);
}

TEST_F(LeaguesTest, FriendsAreMarkedInTheRanking) {
  const SecondPlayer anna(test.server, 14);
  test.server.realm.Do([&] {
    server::Befriend(test.server.realm, anna.id, ServerPlayer().id);
    // 90,000 against the 60 of one order puts Anna first, so row 0 is hers and row 1 belongs to
    // somebody who is no friend.
    server::Did(anna.player, {server::Verb::Delivered, kWheat, 90'000, kFreightStation});
  });
  SendAnOrder();
  OpenLeagueOfOrders();
  Picture("league-friend");
  EXPECT_TRUE(person.Sees(Row(0, "friendMark")));
  EXPECT_FALSE(person.Sees(Row(1, "friendMark")));
}

TEST_F(LeaguesTest, ItsHelpComesByItselfAndLeavesTheTabsAndWordsInSight) {
  Tap("rankingBtn");
  test.Play(1.5);
  Picture("league-first-help");
  const Object* help = person.Find("LeagueMatchInfoBubble");
  ASSERT_TRUE(help);
  std::vector<Rect> words;
  // Collects the boxes of the words on the page, then counts those that the bubble covers.
  AddWords(*person.Find("LeagueEntranceDialog/leagueMatchBase"), words);
  EXPECT_EQ(HiddenWords(Box::Of(help)->OnScreen(), words), 0);
}

TEST_F(LeaguesTest, ItsHelpLeavesThePlacesInSight) {
  SendAnOrder();
  OpenLeagueOfOrders();
  // The bubble opens by itself the first time in a season, so the button is tapped only if it is
  // not there yet.
  if (!person.Sees("LeagueMatchInfoBubble")) Tap("leagueInfoBase/infoBtn");
  test.Play(0.5);
  Picture("league-help");
  const Object* help = person.Find("LeagueMatchInfoBubble");
  const Object* prizes = person.Find(Row(0, "rewardItemParent"));
  ASSERT_TRUE(help && prizes);
  // The lower edge of the help must not reach below the top of the first row's prizes, and its
  // left edge must start right of the countdown.
  EXPECT_GE(Box::Of(help)->OnScreen().y, Box::Of(prizes)->OnScreen().Top());
  const Rect heading = Box::Of(person.Find("leagueInfoBase/timeCountDown"))->OnScreen();
  EXPECT_GE(Box::Of(help)->OnScreen().x, heading.Right());
}

TEST_F(LeaguesTest, ItsHelpOpensByItselfOnceASeason) {
  // The same window is opened twice within one season: the help comes with the first and stays
  // away with the second.
  for (const bool isFirst : {true, false}) {
    League().ShowLeagueMatchDialog(LeagueMatchType::Match);
    test.Play(1.5);
    EXPECT_EQ(person.Sees("LeagueMatchInfoBubble"), isFirst);
    CloseAll();
  }
}

TEST_F(LeaguesTest, ShipsScoreOnlyWhileTheirLeagueIsOffered) {
  // Even an amount of 0 gives an entry while the league is offered, so the emptiness below comes
  // from the missing league and not from the goods.
  const std::vector<ItemConf> goods{{kWheat, 0}};
  EXPECT_FALSE(League().AddHarborLeagueMatchScore(goods).empty());
  // An empty push takes all leagues off the client's offer.
  League().AcceptPushUserLeagueInfos({});
  EXPECT_TRUE(League().AddHarborLeagueMatchScore(goods).empty());
}

// The same trader at level 7, before the leagues are open.
struct EarlyLeaguesTest : Trader {
  EarlyLeaguesTest() : Trader(7) {}
};

TEST_F(EarlyLeaguesTest, NothingScoresBeforeTheLeaguesOpen) {
  LeagueMatchModule& leagues = GameManager::LeagueMatchModule();
  const std::vector<ItemConf> goods{{kWheat, 5}};
  EXPECT_TRUE(leagues.AddResidentLeagueMatchScore(goods).empty());
  EXPECT_TRUE(leagues.AddHarborLeagueMatchScore(goods).empty());
  EXPECT_TRUE(leagues.AddIslandLeagueMatchScore(5).empty());
  // The rotating league may count different goods by turns, so an egg, wheat and bread are all
  // tried.
  for (const int good : {kEgg, kWheat, kBread})
    EXPECT_TRUE(leagues.AddRotationLeagueMatchScore(good).empty()) << good;
}

TEST_F(LeaguesTest, TheLeagueWhoseTurnItIsOpensByItself) {
  const LeagueMatchType last = League().CurRotationType();
  test.clock.Step(double(server::kWeeks.End(server::kWeeks.Current()) - server::Now() + 5));
  // Nobody taps here: the window has to come up within 8 seconds of the new week, and on the page
  // of the new league.
  ASSERT_TRUE(person.WaitFor("LeagueEntranceDialog", 8));
  test.Play(1);
  const LeagueMatchType next = League().CurRotationType();
  EXPECT_NE(next, last);
  EXPECT_EQ(person.Read("leagueInfoBase/leagueTitle"),
            LeagueMatchModule::GetLeagueMatchNameByMatchType(next).Str());
}

// Claims the prize first with the server refusing and then with the connection cut. In both cases
// the result must stay waiting until it is paid.
TEST_F(LeaguesTest, ARefusedOrCutClaimLosesNothingAndPaysOnce) {
  test.server.realm.Do([&] {
    server::Did(ServerPlayer(), {server::Verb::Delivered, kWheat, 9000, kFreightStation});
  });
  EndTheWeek();
  const int gems = Count(kDiamondKey);
  // The server answers this one request with an error until the list is cleared again.
  test.server.game.refused["activity.league.reward"] = NetWorkErrorCode::StateError;
  OpenLeagueOfOrders();
  Tap("leagueMatchBase/currentBut");
  test.Play(2);
  CloseAll();
  EXPECT_EQ(Count(kDiamondKey), gems);
  EXPECT_TRUE(OnServer().Waiting(kOrders));

  test.server.game.refused.clear();
  OpenLeagueOfOrders();
  // The line is cut before the tap, so the claim may or may not get through after reconnecting.
  // Both outcomes are allowed below.
  test.web.Cut();
  person.Tap("leagueMatchBase/currentBut");
  if (person.WaitFor("ReConnectDialog", 3)) Tap("ReConnectDialog/confirmButton");
  test.Play(5);
  CloseAll();
  // If the result still waits, nothing may have been paid yet, and a second claim has to work. If
  // it is gone, the first claim went through and no other is made.
  if (OnServer().Waiting(kOrders)) {
    EXPECT_EQ(Count(kDiamondKey), gems);
    OpenLeagueOfOrders();
    Tap("leagueMatchBase/currentBut");
    test.Play(2);
    CloseAll();
  }
  test.Play(2);
  EXPECT_FALSE(OnServer().Waiting(kOrders));
  EXPECT_GT(Count(kDiamondKey), gems);
}

TEST_F(LeaguesTest, EveryLeagueHasAPage) {
  const int hall = int(SpecialBuildingUnitId::LeagueMatch);
  LookAt(GameManager::UserResourceManager().GetConstructionAssets(hall).at(0)->Position());
  album.Add("league-hall");
  Tap("rankingBtn");
  // Tabs are numbered from 0 to 6, and a missing one fails the tap.
  for (int tab = 0; tab < 7; ++tab) {
    Tap(fmt::format("LeagueEntranceDialog/tab{}", tab));
    test.Play(0.5);
    album.Add(fmt::format("league-tab{}", tab));
  }
  Tap("LeagueEntranceDialog/tab1");
  Tap("leagueMatchBase/infoBtn");
  Picture("league-info");
}

// As the page of each league promises to who has none yet.
TEST_F(LeaguesTest, TheFirstPointBringsThePlayerIntoEveryLeague) {
  // Relies on the enum running without gaps from Order to Harbor. A threshold of 1 or less means
  // that a single point is enough.
  for (int id = kOrders; id <= int(LeagueMatchType::Harbor); ++id)
    EXPECT_LE(LeagueMatchModule::GetLeagueMatchScore(LeagueMatchType(id)), 1) << id;
}

// A clan that has just been founded has no points, so a tip stands in place of the ranking. One
// point must be enough to remove it.
TEST_F(LeaguesTest, AClanWithoutPointsIsToldWhatOpensItsRanking) {
  FoundAClan();
  Tap("rankingBtn", 2);
  EXPECT_EQ(person.Read("leagueMatchBase/lockTip"), LanguageHelper::Text("guideLeague_join"));
  test.server.realm.Do([&] { server::ScoreForClan(ServerPlayer(), 1); });
  CloseAll();
  Tap("rankingBtn", 2);
  EXPECT_FALSE(person.Sees("leagueMatchBase/lockTip"));
}

TEST_F(LeaguesTest, AClanThatIsFoundedOnTheDayOfRestIsToldWhenTheNextSeasonBegins) {
  const int64_t end = Run::Get<GameManager>().GameConfigResp().gameconfig().guildendtime();
  // One hour after the end falls within the day on which the clans rest.
  test.clock.Step(double(end - server::Now() + server::kHour));
  test.Play(3);
  CloseAll();
  FoundAClan();
  GameManager::GuildLeagueModule().ShowGuildLeagueMatchDialog();
  test.Play(1);
  Picture("league-clan-day-of-rest");
  // The next season starts a day after the end. An hour of that has passed, so about 23 hours are
  // left, less the time played since.
  const Phrase left = DateUtil::Duration(int(end + server::kDay - server::Now()));
  EXPECT_EQ(person.Read("leagueMatchBase/lockTip"), LanguageHelper::Format("next_season_will_begin", left));
  EXPECT_FALSE(person.Sees("leagueInfoBase/timeCountDown")) << "nothing is over for them";
}

TEST_F(LeaguesTest, TheChestOverTheOrdersLeadsToTheirLeague) {
  Tap("tradingBtn");
  Tap("PlaneDialog/LeagueChestBar/button");
  test.Play(1);
  EXPECT_EQ(person.Read("leagueInfoBase/leagueTitle"),
            LeagueMatchModule::GetLeagueMatchNameByMatchType(LeagueMatchType::Order).Str());
}

TEST_F(LeaguesTest, LongScreensMakeTheWindowWider) {
  // Opens the window on a screen of the given size, measures one part of it and closes it again. A
  // part that is not found has width 0, which the first check below catches.
  const auto widthOn = [&](Vec2 screen, std::string_view part) {
    Run::Get<Canvases>().SetWindow(screen);
    LeagueEntranceDialog::ShowDialog();
    test.Play(0.5);
    const Object* found = person.Find(part);
    const float width = found ? Box::Of(found)->Size().x : 0;
    GameManager::UIModule().CloseAllDialogs();
    test.Play(0.5);
    return width;
  };
  for (const char* part : {"LeagueEntranceDialog", "leagueMatchBase/selfItem", "LeagueEntranceDialog/tab0"}) {
    const float usual = widthOn({1920, 1080}, part);
    EXPECT_GT(usual, 0) << part;
    // The usual screen is about 1.78 times as wide as high. At 1.87 nothing changes yet, and at
    // 1.88 the parts grow, so the limit lies between these two.
    EXPECT_EQ(widthOn({1870, 1000}, part), usual) << part;
    EXPECT_GT(widthOn({1880, 1000}, part), usual) << part;
  }
  Run::Get<Canvases>().SetWindow({1920, 1080});
}

TEST_F(LeaguesTest, AGameThatStaysOpenKnowsOfTheClansNewWeek) {
  // A reference, so that the checks at the end read the settings as the game has updated them. The
  // old end is kept as a number for comparison.
  const auto& settings = Run::Get<GameManager>().GameConfigResp().gameconfig();
  const int64_t end = settings.guildendtime();
  test.clock.Step(double(end - server::Now() + server::kHour));
  test.Play(1);
  EXPECT_EQ(settings.guildendtime(), end) << "the clans rest, and the game tells of what has ended";
  // The clans' season ends before the week does, so the new times arrive only once the week is
  // over as well.
  EndTheWeek();
  EXPECT_LE(settings.guildstarttime(), server::Now());
  EXPECT_GT(settings.guildendtime(), server::Now());
}

TEST_F(LeaguesTest, TheClansTrackHasRoomForLargeNumbers) {
  JoinAClan();
  test.server.realm.Do([&] {
    server::GiveReward(ServerPlayer(), kExpKey, 39'252);  // level 20
    // Large enough that the track writes its numbers short, with a K.
    server::ScoreForClan(ServerPlayer(), 12'870);
  });
  test.Play(4);
  CloseAll();
  Tap("rankingBtn", 2);
  const auto text = [&] { return person.Read("leagueMatchBase/progRewardPanel/sliderText"); };
  EXPECT_THAT(text(), testing::MatchesRegex(R"([0-9.]+K/[0-9.]+K)"));
  const auto points = [&] {
    // The score is read as a number from the row; text that is no number counts as 0.
    return ParseNumber<int>(person.Read("leagueMatchBase/selfItem/txt_score")).value_or(0);
  };
  const int before = points();
  // The track must begin with the clan's points in the same short form that ItemInfo gives them.
  EXPECT_TRUE(text().starts_with(ItemInfo::GetItemCount(before) + "/")) << "as in the clan's own row";
  test.server.realm.Do([&] { server::ScoreForClan(ServerPlayer(), 3'000); });
  test.Play(2);
  // At least 3,000 more, since the row must follow while the window stays open; the track is then
  // compared with the new number.
  EXPECT_GE(points(), before + 3'000);
  EXPECT_TRUE(text().starts_with(ItemInfo::GetItemCount(points()) + "/")) << "also while the player looks";
}

TEST_F(LeaguesTest, AnOpenTrackShowsTheChestsOfAClanThatHasGrown) {
  JoinAClan();
  Tap("rankingBtn", 2);
  // A chest is named after the points it needs: the season's start plus what the given level earns
  // in a minute. So a chest found under that name shows which level the track was built for.
  const auto shows = [&](int level) {
    const int season = ProgressTracks().GetProgDataItem(ProgKey::guildLeague).sid;
    const int first = server::ClanProgress(ServerPlayer(), season).start + EarnedAMinute(level);
    return person.Find(fmt::format("progRewardPanel/chest{}", first)) != nullptr;
  };
  ASSERT_TRUE(shows(14));
  test.server.realm.Do([&] {
    server::GiveReward(ServerPlayer(), kExpKey, 39'252);  // level 20
    // Giving experience raises the level, but the open window learns of the new track only when it
    // is told.
    server::TellTrack(ServerPlayer(), "guildLeague");
  });
  test.Play(1);
  EXPECT_TRUE(shows(20));
  // The old chests have to go, and not just be joined by the new ones.
  EXPECT_FALSE(shows(14));
}

TEST_F(LeaguesTest, EachMemberHearsOfAChestWhoeverHasFilledIt) {
  server::Realm& realm = test.server.realm;
  JoinAClan();
  // She enters the clan after the player, so the points below come from somebody else and the
  // player still has to hear of the chest.
  const SecondPlayer anna(test.server, 14);
  realm.Do([&] {
    server::Group clan = server::GetGroup(realm, "1");
    server::Admit(realm, clan, anna.id);
  });
  // Clears whatever joining has opened, so that the checks below see only news that comes later.
  CloseAll();
  EXPECT_FALSE(person.Sees("TipManager/textDescrip")) << "its earlier chests are no news to who joins";
  // Enough points to fill a chest, scored on the server in Anna's name.
  realm.Do([&] { server::ScoreForClan(anna.player, 5'000); });
  ASSERT_TRUE(person.WaitFor("productHelp", 3)) << "with her face";
  EXPECT_EQ(person.Read("productHelp/fromUserTip"), LanguageHelper::Text("Received_chest_from").Str());
  EXPECT_FALSE(person.Sees("TipManager/textDescrip")) << "that would say it again";
  Picture("league-clan-chest");
  EXPECT_EQ(League().GetAllLeagueReaCount(), 1) << "the league's button has a mark";
}

TEST_F(LeaguesTest, WhoeverWantsPointsForTheClanIsLedToTheOrders) {
  JoinAClan();
  // The clan's league has no place of its own for earning points, so its button leads to the
  // plane's orders.
  LeagueMatchModule::OnClickGoBtnEvent(LeagueMatchType::LaborUnion);
  test.Play(3);
  EXPECT_TRUE(person.Sees("PlaneDialog"));
}

// Goes through a clan's season: an order counts for it, the season ends with a result, a refused
// claim leaves that result in place, and it can still be collected after leaving the clan.
TEST_F(LeaguesTest, AMembersOrdersCountForTheClanAndItsSeasonPays) {
  JoinAClan();
  SendAnOrder();
  EXPECT_EQ(server::ClanPointsOf(ServerPlayer(), ServerPlayer().id), 60);
  Tap("rankingBtn");
  test.Play(1);
  Picture("league-clans");
  // "--" stands for no rank, so the member must have a real one after the order.
  EXPECT_NE(person.Read("leagueMatchBase/selfItem/txt_rank"), "--");
  Tap("roomLevelBtn");
  album.Add("league-clan-rooms");
  GameManager::UIModule().CloseAllDialogs();

  test.server.realm.Do([&] { server::ScoreForClan(ServerPlayer(), 90'000); });
  // Five days in seconds, which brings the clans' season to its end and leaves the result waiting.
  test.clock.Step(5 * 86'400);
  test.Play(4);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  ASSERT_TRUE(OnServer().Waiting(server::kClanLeague));
  Tap("rankingBtn");
  test.Play(1);
  Picture("league-clans-rest");
  // A reference is enough here, as the result is read before any claim; the one below is refused
  // and leaves it waiting.
  const server::Leagues::Result& result = *OnServer().Waiting(server::kClanLeague);
  EXPECT_FALSE(result.rewards.empty());
  EXPECT_EQ(GameManager::GuildLeagueModule().GetAllRewardListByRank(result.roomRank, result.globalRank),
            result.rewards);
  test.server.game.refused["activity.league.reward"] = NetWorkErrorCode::StateError;
  Tap("leagueMatchBase/currentBut");
  test.Play(1);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(2);
  EXPECT_TRUE(OnServer().Waiting(server::kClanLeague));
  test.server.game.refused.clear();
  GuildLeagueHistoryDialog::ShowDialog();
  test.Play(1);
  Picture("league-clan-history");
  EXPECT_TRUE(person.Sees("GuildLeagueHistoryDialog/rows/0"));
  GameManager::UIModule().CloseAllDialogs();

  // What was won with a clan is there for somebody who has left it, too.
  test.server.realm.Do([&] {
    server::Group clan = server::GetGroup(test.server.realm, "1");
    server::RemoveMember(test.server.realm, clan, ServerPlayer().id);
    server::TellGroups(ServerPlayer());
    // The client must be told of the standings as well as of the groups, so that the prize stays
    // in sight for somebody without a clan.
    server::TellStandings(ServerPlayer());
  });
  test.Play(2);
  Tap("rankingBtn");
  test.Play(1);
  Tap("leagueMatchBase/currentBut");
  test.Play(1);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(2);
  // Only now, with the refusal lifted, is the result claimed and gone.
  EXPECT_FALSE(OnServer().Waiting(server::kClanLeague));
}

}  // namespace
}  // namespace game
