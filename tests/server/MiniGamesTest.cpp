// What the server keeps and pays for the mini-games.
#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Random.h"
#include "game/minigames/merge/merge/ConfDataManager.h"
#include "game/minigames/merge/merge/OrderModel.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MergeKeys.h"
#include "game/rules/Worth.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/features/Mail.h"
#include "server/features/PlayData.h"
#include "server/features/Rewards.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace server {
namespace {

// A small quiz is added to the server for these tests, and its values are changed, read and
// claimed through the same requests that real mini-games use. They check that a change is made as
// a whole, that chests pay once, and that the number of wins is held to what could have been
// played. The parking, merge and fishing tests use the server's own games. Several depend on time,
// so they move the clock between requests or tell the server how late a request is.
constexpr int kQuiz = 90, kFishing = 1, kBait = 100018;

class MiniGamesTest : public testing::Test, protected TestServer {
 protected:
  // The body runs after the members are built, so Anna has already entered when the quiz is added.
  // Its two chests are 9003 for 3 points and 9010 for 10, with two diamonds each.
  MiniGamesTest() {
    game::GamePlayConfig& config = engine::Run::Get<Content>().gamePlay;
    for (const int need : {3, 10})
      config.playChestConfigList.push_back({kQuiz, 9000 + need, need, {{game::kDiamondKey, 2}}});
    // Called after the rows were added, so that the configuration takes them in.
    config.Init();
    // A season begins with level 1 and no stars, and the stars are what chests are measured by.
    // The key "secret" is refused with an exception, which lets a test fail one change in the
    // middle of a request.
    AddPlayGame(server.game, {.id = kQuiz,
                              .first = {{"level", "1"}, {"stars", "0"}},
                              .points = "stars",
                              .win = [](Player&, int points) { return points; },
                              .accept =
                                  [](Player&, const PlayChange& change) {
                                    if (change.key == "secret")
                                      throw Refusal{game::NetWorkErrorCode::ParamError};
                                    return true;
                                  }});
  }

  // Changes the values. Returns them as they are afterwards, or nothing when the server refused.
  std::map<std::string, std::string> Act(
      std::vector<std::tuple<ws::PlayDataAction, std::string, std::string>> all) {
    ws::PlayDataActionReq request({.gameplayid = kQuiz});
    for (const auto& [action, key, value] : all) {
      *request.add_dataactionlist() = ws::DataAction({.action = action, .key = key, .value = value});
    }
    // All changes travel in one request, so they are accepted or refused together.
    const Heard reply = anna_.game.Ask("gameplay.data.action", request);
    isRefused_ = reply.code != 0;
    // The values are read whatever the code says. A refused reply is expected to carry those that
    // still hold, and the first test relies on it.
    const auto values = reply.As<ws::PlayDataActionResp>().playdata();
    return {values.begin(), values.end()};
  }
  ws::PlayDataFindResp Find() {
    ws::PlayDataFindReq request({.gameplayid = kQuiz});
    // The key "none" is never set. It is there to show that an unknown key gets no entry in the
    // reply.
    for (const char* key : {"level", "stars", "none"}) request.add_keys(key);
    return anna_.game.Ask("gameplay.data.find", request).As<ws::PlayDataFindResp>();
  }
  int Claim(int chest) {
    const ws::PlayDataChestReq request({.gameplayid = kQuiz, .chestid = chest});
    return anna_.game.Ask("gameplay.chest.get", request).code;
  }

  // The values of its reply.
  std::vector<int> CastWithReply() {
    // The reply is a flat list with four numbers for each fish: kind, length, coins, and one that
    // is 0 for the fish that eats the bait.
    ws::StartGamePlay request({.gameplayid = kFishing});
    request.add_values(kBait);
    const auto values = anna_.game.Ask("gameplay.start", request).As<ws::StartGamePlayResp>().values();
    return {values.begin(), values.end()};
  }
  int Cast(int bait = kBait) {
    ws::StartGamePlay request({.gameplayid = kFishing});
    request.add_values(bait);
    return anna_.game.Ask("gameplay.start", request).code;
  }
  // Pulls the line in. Returns the fish, or 0 for none.
  int Pull(int event = 1, int passed = 0) {
    // The second value says how many fish were let pass before this one, so 0 takes the first that
    // was drawn.
    ws::GamePlayEvent request({.gameplayid = kFishing, .eventid = event});
    request.add_values(kBait);
    request.add_values(passed);
    const Heard reply = anna_.game.Ask("gameplay.event", request);
    isRefused_ = reply.code != 0;
    const auto rewards = reply.As<ws::GamePlayEventResp>().rewards();
    // The fish is the last of the rewards; others, such as coins, may stand before it.
    return rewards.empty() ? 0 : rewards.rbegin()->itemid();
  }
  // Taken from the latest push, so it also shows whether the game was told of a change.
  ws::BaitInfo Bait() { return anna_.game.Pushes<ws::BaitInfo>("game.bait.info").back(); }

  engine::LogCapture log_;
  SecondPlayer anna_{server, 6};
  bool isRefused_ = false;
};

// Level 7 is stored first and then sent as 8 together with a change that fails. The reply must
// still say 7, which shows that the good half wasn't kept either.
TEST_F(MiniGamesTest, AChangeIsAllOrNothingAndItsReplyHasTheTruth) {
  using Values = std::map<std::string, std::string>;
  EXPECT_EQ(Act({{ws::INCR, "stars", "2"}, {ws::SET, "level", "7"}}),
            (Values{{"level", "7"}, {"stars", "2"}}));
  EXPECT_EQ(Act({{ws::INCR, "new", "5"}}), (Values{{"new", "5"}}));
  EXPECT_EQ(Act({{ws::DEL, "new", "null"}}), (Values{{"new", ""}}));

  const std::string value(game::kLongestText, 'v');
  // One case for each kind of refusal: a forbidden key, text instead of a number, a sum beyond the
  // largest 64-bit number since the stars are already 2, a text that is too long, and an empty
  // key.
  for (const auto& [action, wrong, with] :
       std::vector<std::tuple<ws::PlayDataAction, std::string, std::string>>{
           {ws::SET, "secret", "1"},
           {ws::INCR, "stars", "many"},
           {ws::INCR, "stars", "9223372036854775807"},
           {ws::SET, "long", value},
           {ws::SET, "", "1"}}) {
    EXPECT_EQ(Act({{ws::SET, "level", "8"}, {action, wrong, with}})["level"], "7") << wrong;
    EXPECT_TRUE(isRefused_) << wrong;
  }
  EXPECT_EQ(Find().playdata_size(), 2);
  // Twenty texts of 4000 characters come to 80,000. Each is short enough by itself, so the last
  // can be refused only for what is stored in total.
  for (int i = 0; i < 20; ++i) Act({{ws::SET, std::to_string(i), value.substr(0, 4000)}});
  EXPECT_TRUE(isRefused_) << "there is an end to what one player can store";
}

TEST_F(MiniGamesTest, AChestPaysOnceASeasonWhenItIsReached) {
  EXPECT_NE(Claim(9003), 0);
  // Four stars are enough for the chest at 3 and too few for the one at 10.
  Act({{ws::INCR, "stars", "4"}});
  const int before = CountItem(anna_.player, game::kDiamondKey);
  EXPECT_EQ(Claim(9003), 0);
  EXPECT_NE(Claim(9003), 0);
  EXPECT_NE(Claim(9010), 0);
  EXPECT_NE(Claim(201), 0) << "another game's";
  EXPECT_EQ(CountItem(anna_.player, game::kDiamondKey), before + 2);
  EXPECT_EQ(Find().chestlist(0).cheststatus(), 2);

  // Now there are 12 stars, so the second chest is reached. It is left closed to see it come by
  // letter when the season ends.
  Act({{ws::INCR, "stars", "8"}});
  clock.Sleep(double(Find().seasonendtime() - Now() + 2));
  server.Update();
  const auto letters = MailOf(anna_.player);
  EXPECT_TRUE(std::ranges::any_of(letters, [](const ws::MailInfo& mail) {
    return mail.rewardinfo_size() == 1 && mail.rewardinfo(0).itemid() == game::kDiamondKey &&
           mail.rewardinfo(0).itemnumber() == 2;
  })) << "the chest that was reached and not opened";
  // The new season starts with the first values of the quiz, and its chests can be earned again.
  EXPECT_EQ(Find().playdata().at("stars"), "0");
  EXPECT_EQ(Find().playdata().at("level"), "1");
  EXPECT_EQ(Find().chestlist(0).cheststatus(), 0);
}

TEST_F(MiniGamesTest, AChestThatWasReachedPaysAsShownWhenAnUpdateBringsOthers) {
  Act({{ws::INCR, "stars", "4"}});
  game::GamePlayConfig& config = engine::Run::Get<Content>().gamePlay;
  // The chest that needed 3 points now needs 6, so the 4 stars no longer reach it, and it would
  // pay 50 diamonds. What was reached before has to stay claimable for the two that were shown.
  for (game::GameplayChestConfigConfData& chest : config.playChestConfigList)
    if (chest.gamePlayId == kQuiz) chest.needPoints *= 2, chest.rewardList = {{game::kDiamondKey, 50}};
  const int before = CountItem(anna_.player, game::kDiamondKey);
  EXPECT_EQ(Find().playdata().at("stars"), "4");
  EXPECT_EQ(MailOf(anna_.player).back().rewardinfo_size(), 1) << "who doesn't look at the game has it, too";
  EXPECT_EQ(Claim(9003), 0);
  EXPECT_EQ(CountItem(anna_.player, game::kDiamondKey), before + 2);
  // With 8 stars the chest is reached by the new measure, too. It was paid already in this season
  // and stays closed.
  Act({{ws::INCR, "stars", "4"}});
  EXPECT_NE(Claim(9003), 0) << "once is enough";
}

TEST_F(MiniGamesTest, AllCountsThatWasWonInALongTunnel) {
  ws::PlayDataActionReq win({.gameplayid = kQuiz});
  *win.add_dataactionlist() = ws::DataAction({.action = ws::INCR, .key = "stars", .value = "1"});
  // All twenty requests arrive at the same moment, but the first is twenty minutes late and the
  // last one minute. By the time of play there is a minute between wins, so they count beyond the
  // ten that are let through at once.
  for (int wins = 20; wins > 0; --wins) {
    engine::Run::Get<Delay>().seconds = wins * kMinute;
    server.game.Perform(anna_.player, "gameplay.data.action", win);
  }
  // The delay is shared by the whole server and would make later requests look late as well.
  engine::Run::Get<Delay>().seconds = 0;
  EXPECT_EQ(Find().playdata().at("stars"), "20");
}

TEST_F(MiniGamesTest, NobodyWinsMoreThanCanBePlayed) {
  // One win for each request. The result is what the server has counted, which may be less than
  // was asked for.
  const auto win = [&](int times) {
    for (int i = 0; i < times; ++i) Act({{ws::INCR, "stars", "1"}});
    return std::stoi(Find().playdata().at("stars"));
  };
  EXPECT_EQ(win(50), 10) << "as many as may come late, after a lost connection";
  EXPECT_FALSE(isRefused_) << "or the game would start over";
  clock.Sleep(60);
  // A minute makes room for four more wins: 10 and 4 are 14. The other requests are accepted
  // without being counted.
  EXPECT_EQ(win(50), 14);
  // These 5000 seconds would allow more than 300 wins at that pace, so it is the limit of the day
  // that stops the count at 100.
  for (int i = 0; i < 50; ++i) {
    clock.Sleep(100);
    win(10);
  }
  EXPECT_EQ(win(1), 100) << "in a day";
  clock.Sleep(kDay);
  EXPECT_EQ(win(1), 101);

  // Three hundred steps in a single request, sent twice, must not get around the limit. The
  // requests themselves are still accepted.
  ws::PlayDataActionReq climb({.gameplayid = kTileMatch});
  for (int i = 0; i < 300; ++i) {
    *climb.add_dataactionlist() = ws::DataAction({.action = ws::INCR, .key = "1", .value = "1"});
  }
  for (int i = 0; i < 2; ++i) EXPECT_EQ(anna_.game.Ask("gameplay.data.action", climb).code, 0);
  EXPECT_LE(PlayNumber(anna_.player, kTileMatch, "1"), 101) << "levels have an end, too";
}

// There were 60 before.
TEST_F(MiniGamesTest, WhoHadWonAllParkingBoardsGoesOnWithTheFirstNewOne) {
  constexpr int kParking = int(game::GameModuleId::HuaRongDao), kOldBoards = 60;
  const std::string level = "CurrentLevel", points = "IntegralCount";
  // Pairs of the stored level and the one to play next. Who is at 60 or at 80 goes on with 61; who
  // is at 30 simply goes on with 31.
  const std::pair<int, int> cases[] = {
      {kOldBoards, kOldBoards + 1}, {kOldBoards + 20, kOldBoards + 1}, {kOldBoards / 2, kOldBoards / 2 + 1}};
  for (const auto& [lastWon, next] : cases) {
    SCOPED_TRACE(lastWon);
    int id = 0;
    // A win is one point and the next level in one request. It is performed directly on the
    // player, since this guest has no connection.
    const auto win = [&] {
      const int now = PlayNumber(server.realm.GetPlayer(id), kParking, level);
      ws::PlayDataActionReq request({.gameplayid = kParking});
      *request.add_dataactionlist() = ws::DataAction({.action = ws::INCR, .key = points, .value = "1"});
      *request.add_dataactionlist() =
          ws::DataAction({.action = ws::SET, .key = level, .value = std::to_string(now + 1)});
      server.realm.Do(
          [&] { server.game.Perform(server.realm.GetPlayer(id), "gameplay.data.action", request); });
    };
    server.realm.Do([&] {
      id = server.accounts.MakeGuest().player;
      SetPlayValue(server.realm.GetPlayer(id), kParking, level, std::to_string(lastWon));
    });
    Player& ben = server.realm.GetPlayer(id);
    // The first win comes before the periods are renewed, with the old level still stored. It pays
    // as well, which is why the points below begin at 2.
    win();
    for (int day = 0; day < 2; ++day) {
      RenewPeriods(ben);
      EXPECT_EQ(PlayNumber(ben, kParking, level), next + day);
      win();
      EXPECT_EQ(PlayNumber(ben, kParking, points), 2 + day) << "it pays";
      // The second round is on another day, to show that the level isn't set back again at each
      // renewal.
      clock.Sleep(kDay);
    }
  }
}

// Who stands at level 12 has won 1 to 11. Playing those again brings no points, and the twelfth
// brings the first one.
TEST_F(MiniGamesTest, WhoWonParkingLevelsBeforeTheirStarsWereCountedHasThoseOfThemAll) {
  constexpr int kParking = int(game::GameModuleId::HuaRongDao), kReached = 12;
  int id = 0;
  server.realm.Do([&] {
    id = server.accounts.MakeGuest().player;
    SetPlayValue(server.realm.GetPlayer(id), kParking, "CurrentLevel", std::to_string(kReached));
  });
  Player& ben = server.realm.GetPlayer(id);
  RenewPeriods(ben);
  const auto winAgain = [&](int level) {
    ws::PlayDataActionReq request({.gameplayid = kParking});
    const auto add = [&](ws::PlayDataAction action, const char* key, const std::string& value) {
      *request.add_dataactionlist() = ws::DataAction({.action = action, .key = key, .value = value});
    };
    // The level is marked as replayed just for the length of this request: set, then the point,
    // then deleted. The order tells the server which level the point belongs to.
    add(ws::SET, "Replayed", std::to_string(level));
    add(ws::INCR, "IntegralCount", "1");
    add(ws::DEL, "Replayed", "");
    server.realm.Do([&] { server.game.Perform(ben, "gameplay.data.action", request); });
    return PlayNumber(ben, kParking, "IntegralCount");
  };
  for (int level = 1; level < kReached; ++level) EXPECT_EQ(winAgain(level), 0) << level;
  EXPECT_EQ(winAgain(kReached), 1);
}

// The largest were made over days for the customers in line, and are handed in one after the other. With the
// energy of a new season's chests, a sitting goes on for more than an hour.
TEST_F(MiniGamesTest, OrdersOfTheMergeGardenArePaidInFullAtOnceAndAllThroughALongSitting) {
  constexpr int kMerge = int(game::GameModuleId::Merge);
  auto& tables = engine::Run::Get<game::ConfDataManager>();
  tables.LoadAllConfig(engine::Files::Project("server/content/merge"));
  // Works out the largest orders from the tables instead of naming amounts, so the test follows
  // the content. Pieces that produce others are left out.
  std::vector<int> worth;
  for (const game::ChessConf& piece : tables.Pieces())
    if (piece.produceType == game::ProduceType::None)
      worth.push_back(game::OrderModel(game::OrderModel::GreatWish(piece.id)).rewards.back().num);
  std::ranges::sort(worth, std::greater());
  worth.resize(4);
  const std::string score = KeyOf(game::MergeDataTypes::Score);
  int paid = 0;
  const auto serve = [&](int points) {
    ws::PlayDataActionReq claim({.gameplayid = kMerge});
    *claim.add_dataactionlist() =
        ws::DataAction({.action = ws::INCR, .key = score, .value = std::to_string(points)});
    EXPECT_EQ(anna_.game.Ask("gameplay.data.action", claim).code, 0);
    paid += points;
  };
  // The four largest follow each other without any time between them, and none may be cut down.
  for (const int points : worth) serve(points);
  // Eighty orders with 50 seconds before each make 4000 seconds, which is a sitting of more than
  // an hour and 13,600 points.
  for (int order = 0; order < 80; ++order) {
    clock.Sleep(50);
    serve(170);
  }
  EXPECT_EQ(PlayNumber(anna_.player, kMerge, score), paid);
}

TEST_F(MiniGamesTest, OfTheFishThatWereDrawnForACastThePlayerMayHaveOne) {
  constexpr int kCasts = 200;
  server.realm.Do([&] { GiveReward(anna_.player, kBait, kCasts); });
  std::map<int, int> longest;
  std::set<int> kinds;
  std::map<size_t, int> lengths;  // how often so many fish came
  for (int i = 0; i < kCasts; ++i) {
    const std::vector<int> values = CastWithReply();
    const size_t fish = values.size() / 4;
    ASSERT_GE(fish, 2u);
    ++lengths[fish];
    for (size_t i = 0; i < fish; ++i) kinds.insert(values[4 * i]);
    EXPECT_EQ(values.back(), 0) << "the last one eats the bait";
    // With three fish these are -1, 2 and 3: none at all, the one that ate the bait, and one that
    // was never drawn. A refusal must not use up the cast, as the right pull comes afterwards.
    for (const int wrong : {-1, int(fish) - 1, int(fish)}) {
      Pull(1, wrong);
      EXPECT_TRUE(isRefused_) << wrong << " of " << fish;
    }
    // Goes in turn through the fish that may be taken. With three of them and i at 5, 5 % 2 is 1,
    // so it is the second, whose numbers begin at 4.
    const size_t passed = size_t(i) % (fish - 1), row = 4 * passed;
    const int kind = values[row], length = values[row + 1], bait = Bait().bait();
    const int coins = CountItem(anna_.player, game::kCoinKey);
    EXPECT_EQ(Pull(1, int(passed)), kind);
    EXPECT_EQ(CountItem(anna_.player, game::kCoinKey), coins + values[row + 2]);
    // The longest of a kind not caught before is 0, so the first one is a record, too. It is
    // compared before the new length is noted.
    const bool isRecord = length > longest[kind];
    EXPECT_EQ(Bait().bait(), bait + isRecord) << "a new kind or record brings one back";
    longest[kind] = std::max(longest[kind], length);
    Pull(1, int(passed));
    EXPECT_TRUE(isRefused_) << "only once";
  }
  EXPECT_EQ(kinds.size(), 12u) << "all come";
  EXPECT_GT(lengths[2], 0);
  // A cast with five fish has to be rarer than one with four, and some casts have just two.
  EXPECT_GT(lengths[4], lengths[5]);
}

TEST_F(MiniGamesTest, AFishForEachPaidCastAndBaitThatGrowsBack) {
  EXPECT_EQ(Pull(), 0);
  EXPECT_TRUE(isRefused_) << "no line is in the water";
  EXPECT_NE(Cast(game::kWheat), 0);

  const int most = Bait().maxbait();
  ASSERT_EQ(Cast(), 0);
  EXPECT_EQ(Bait().bait(), most - 1);
  const int coins = CountItem(anna_.player, game::kCoinKey), fish = Pull();
  ASSERT_NE(fish, 0);
  // The amount is compared with a fifth of what a minute earns at level 6, which is Anna's level.
  EXPECT_GE(CountItem(anna_.player, game::kCoinKey) - coins, game::EarnedAMinute(6) / 5)
      << "also a small one";
  EXPECT_EQ(CountItem(anna_.player, fish), 1);
  EXPECT_EQ(Pull(), 0);
  EXPECT_TRUE(isRefused_) << "it was paid for one";
  ASSERT_EQ(Cast(), 0);
  // Event 2 ends the cast without a fish. That is allowed and not an error, unlike a pull without
  // a line in the water.
  EXPECT_EQ(Pull(2), 0);
  EXPECT_FALSE(isRefused_);

  while (Bait().bait() > 0) ASSERT_EQ(Cast(), 0);
  EXPECT_NE(Cast(), 0);
  const int wait = Bait().countdowntime();
  Play(1);
  // The countdown is given in seconds and is long enough for one bait to grow back. The short play
  // afterwards lets the server notice and tell the game.
  clock.Sleep(wait);
  Play(2);
  EXPECT_EQ(Bait().bait(), 1) << "the game is told";
  EXPECT_EQ(Cast(), 0);
  anna_.Leave();
  // A hundred times the wait would bring far more than fits. The bait stops at its maximum,
  // although she was away while it grew.
  clock.Sleep(100 * wait);
  anna_.Enter();
  EXPECT_EQ(Bait().bait(), most);
}

}  // namespace
}  // namespace server
