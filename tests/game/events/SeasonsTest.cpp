// The reasons to come back tomorrow, through real touches and sockets.
#include "engine/core/EventBus.h"
#include "engine/ui/Canvas.h"
#include "game/art/ModelView.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/ActivityModule.h"
#include "game/events/BuffModule.h"
#include "game/events/CareerMasterModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/mastery/CareerMasterDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/PlaneDialog.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Worth.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/shop/packs/ShopGoldenPassDialog.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Mastery.h"
#include "server/features/Rewards.h"
#include "server/features/SeasonPass.h"
#include "server/features/Tasks.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

using server::Player, server::Verb;

// Plays a farm of level 12 with a client and a server, and checks the pass, events, achievements
// and mastery from both ends. Do() and Give() change the player on the server, and the client has
// to learn of it while the test plays on; taps then go through the windows. Refuses() goes past
// the client and hands a request straight to the server. Many tests end with Differences(), which
// must be empty when both sides hold the same. Two tests stand apart from the fixture: one needs a
// beginner's farm, the other only a table of numbers.
class SeasonsTest : public testing::Test, protected TaskFarm {
 protected:
  SeasonsTest() : TaskFarm(12) {}

  static GoldenPassModule& Pass() { return GameManager::GoldenPassModule(); }
  // Does the deed on the server, and closes the window of a medal that may follow.
  void Do(server::Deed deed) {
    OnServer([&](Player& player) { server::Did(player, deed); });
    test.Play(6);
    if (person.Sees("MedalChangeDialog")) {
      Picture("medal");
      Tap("MedalChangeDialog/CloseButton");
    }
  }
  // The level is read once, so all goals are sized for the level at the start, even if a deed
  // raises it. Tasks that are not open yet are passed over.
  void DoTasksOfTheDay() {
    const int level = GameManager::PlayerData().Level();
    for (const server::PassTask& task : server::Rows<server::PassTask>())
      if (task.IsDaily() && task.IsOpen()) Do(server::GoalFor(level, task.goal));
  }
  void Give(int item, int count) {
    OnServer([&](Player& player) { server::GiveReward(player, item, count); });
  }
  // True if the server turns the request down. A request that is accepted has really been carried
  // out, so expecting false here is also a way to claim something. The flag is set only after
  // Perform() returns, and exceptions other than a refusal are not caught.
  bool Refuses(const std::string& event, const google::protobuf::MessageLite& request) {
    bool isDone = false;
    try {
      test.server.realm.Do([&] { test.server.game.Perform(ServerPlayer(), event, request), isDone = true; });
    } catch (const server::Refusal&) {
    }
    return !isDone;
  }
  // The picks are positions, counted from 0, among the options of a level that offers a choice.
  // Other levels send none.
  static ws::GetBPRewardReq LevelClaim(int level, PassTrack track, std::vector<int> picks = {}) {
    ws::GetBPRewardReq request({.bprewardtype = int(track), .bprewardid = level});
    request.mutable_selectindex()->Add(picks.begin(), picks.end());
    return request;
  }
};

TEST_F(SeasonsTest, MidnightClosesThePassAndAsksForTheNewDay) {
  Tap("goldenPassBtn", 1.5);
  ASSERT_TRUE(person.Sees("GoldenPassDialog"));
  // Only the news of a new day is published; the clock stays. The open window must close, and the
  // log shows that the client has asked for the new tasks.
  Publish(NewDay{});
  test.Play(1);
  EXPECT_FALSE(person.Sees("GoldenPassDialog"));
  EXPECT_TRUE(engine::Run::Get<LogCapture>().Has("Event:bp.daily.refresh"));
}

TEST_F(SeasonsTest, TasksClaimThemselvesAndTheirPointsReachRewards) {
  DoTasksOfTheDay();
  const int done = Pass().CompleteTaskCount();
  ASSERT_GE(done, 4);
  Picture("home");
  Tap("goldenPassBtn", 1.5);
  // After 1.5 seconds two claims have gone out, at 0 and at 1 second: of 4 finished tasks 2 are
  // left. The 6 seconds that follow are for the rest.
  EXPECT_EQ(Pass().CompleteTaskCount(), done - 2) << "one at once, and one each second";
  Picture("pass-tasks");
  test.Play(6);
  EXPECT_EQ(Pass().CompleteTaskCount(), 0);
  const int waiting = Pass().UnclaimedAwardCount;
  EXPECT_GE(waiting, 3);

  const int coins = Count(kCoinKey);
  Tap("rewardTab", 3);
  Tap("missionTab");
  Tap("challengeTasks/0/taskButton", 0.5);
  EXPECT_EQ(person.Read("TaskBubble/pointsText"), "+80");
  Tap("rewardTab");  // now shows the first reward that waits
  // The wait is short because the reward has to be caught while it is still flying.
  Tap("levels/0/commonItem/button", 0.3);
  EXPECT_TRUE(person.Sees("ResourceFlightNode")) << "it is seen leaving its place";
  Tap("levels/0/goldItem/button");
  EXPECT_GE(Count(kCoinKey), coins + 3 * GivenAMinute(GameManager::PlayerData().Level()));
  EXPECT_EQ(Pass().UnclaimedAwardCount, 0) << "one tap is enough for all";
  Picture("pass-rewards");
  EXPECT_EQ(Differences(), "");
}

TEST_F(SeasonsTest, TasksFillTheirPageHoweverManyChallengesThereAre) {
  Tap("goldenPassBtn", 3);
  Tap("missionTab");
  auto& challenges = Pass().challengeTaskInfos;
  // A copy, not a reference, since the map it comes from is cleared in each round.
  const ws::TaskCommonInfo any = challenges.begin()->second;
  for (const int count : {2, 4, 6}) {
    challenges.clear();
    for (int id = 1001; id <= 1000 + count; ++id) (challenges[id] = any).set_taskid(id);
    // The tasks were exchanged in the client's memory only, so the page must be told to draw
    // itself again.
    Pass().onChanged.Raise();
    test.Play(0.2);
    Picture(fmt::format("pass-{}-challenges", count));

    // Tiles stand two to a column, and the upper one speaks for its column. With 4 challenges
    // these are challengeTasks/0 and challengeTasks/2, which makes five columns together with two
    // daily ones and one for tasks to come.
    std::vector<std::string> columns{"dailyTasks/0", "dailyTasks/2"};
    for (int first = 0; first < count; first += 2) columns.push_back(fmt::format("challengeTasks/{}", first));
    columns.emplace_back("comingTasks/0");
    const Rect page = Box::Of(person.Find("missionPanel"))->OnScreen();
    // Moves from the page's left edge to the right edge of each column in turn. Every column must
    // begin where the last one ended, with at most a small gap, and the last must end at the
    // page's edge.
    float end = page.x;
    for (const std::string& column : columns) {
      ASSERT_TRUE(person.Sees(column));
      const Rect tile = Box::Of(person.Find(column))->OnScreen();
      EXPECT_GE(tile.x, end - 1) << column;
      EXPECT_LT(tile.x, end + 50) << "a hole before " << column;
      end = tile.Right();
    }
    EXPECT_NEAR(end, page.Right(), 2);
  }
}

TEST_F(SeasonsTest, ATaskThatIsStillToComeIsNotClaimed) {
  ws::TaskCommonInfo task;
  task.add_taskcondinfo();
  // One condition left at its defaults is enough to be claimable, so the model type set next is
  // all that makes the difference.
  EXPECT_TRUE(Pass().CanClaim(task));
  task.set_modeltype(3);
  EXPECT_FALSE(Pass().CanClaim(task));
}

TEST_F(SeasonsTest, WithANewSeasonItsPresentLevelCountsAsSeen) {
  ws::BpPushInfo season;
  // Level 1 needs 0 points and level 2 needs 100.
  for (int level = 1; level <= 2; ++level) {
    *season.mutable_bpconfig()->mutable_detail()->add_rewardconfig() =
        ws::BpRewardConfig({.needpoints = (level - 1) * 100, .index = level});
  }
  const auto seenWith = [&](int id, int score) {
    season.set_bpid(id);
    season.set_bpscore(score);
    Pass().OnBpPushInfo(season);
    return Pass().GetGoldPassOldLevel();
  };
  EXPECT_EQ(seenWith(7, 0), 1);
  // In the same season the level seen stays at 1 although 100 points reach level 2, so the step up
  // is still news. Season 8 begins with the same 100 points, and there level 2 counts as seen
  // already.
  EXPECT_EQ(seenWith(7, 100), 1);
  EXPECT_EQ(seenWith(8, 100), 2);
}

TEST_F(SeasonsTest, OnASlowLineTasksAreAskedForMoreThanOnceAndPayOnce) {
  DoTasksOfTheDay();
  // Longer than the second between two claims, so a task can be asked for again before its first
  // answer is back. The comparison at the end would show points that were paid twice.
  test.web.faults.delay = 2.4;
  Tap("goldenPassBtn", 15);
  test.web.faults.delay = 0;
  test.Play(5);
  EXPECT_EQ(Pass().CompleteTaskCount(), 0);
  EXPECT_EQ(Differences(), "");
}

TEST_F(SeasonsTest, AfterMidnightNothingIsClaimedBeforeTheNewTasksAreThere) {
  DoTasksOfTheDay();
  const int done = Pass().CompleteTaskCount();
  test.web.faults.delay = 4;
  Publish(NewDay{});
  Tap("goldenPassBtn", 1.5);
  // The new tasks are still on their way after 1.5 seconds, as an answer takes 4. Until then the
  // old ones must stay unclaimed; once the line is quick again, claiming goes on by itself.
  EXPECT_EQ(Pass().CompleteTaskCount(), done);
  test.web.faults.delay = 0;
  test.Play(12);
  EXPECT_EQ(Pass().CompleteTaskCount(), 0);
}

TEST_F(SeasonsTest, ThePremiumTrackBringsBuffsAChoiceAndTheFindBox) {
  // Taken before the pass is bought, as the measure for the buff that the first paid level brings.
  const int usual = GameManager::BuffModule().GetItemProductTime(kWheat);
  Give(kGoldenPassKey, 1);
  // Reaches every level and goes 150 points beyond the last. That is enough to open the find box
  // once and leaves 50, so a second opening is refused.
  Give(kGoldenPassScoreKey, Pass().GetConfigDataList().back().needPoints + 150);
  Pass().ShowRewardDialog(1);
  test.Play(1);
  Tap("levels/0/goldItem/button");
  EXPECT_LT(GameManager::BuffModule().GetItemProductTime(kWheat), usual);

  Tap("levels/3/goldItem/button");
  // Level 4, the row with index 3, takes exactly two picks. The third tap is one too many and must
  // not spoil the claim.
  for (const char* option : {"options/0/button", "options/1/button", "options/2/button"}) Tap(option);
  Picture("pass-choice");
  Tap("sendButton", 1);
  EXPECT_TRUE(Pass().IsClaimed(PassTrack::Pay, 4));
  Picture("pass-premium");
  Tap("benefitTab");
  Picture("pass-benefits");
  Tap("rewardTab");
  Tap("findBoxReward/button", 1);
  EXPECT_TRUE(person.Sees("CloverChestAnimDialog"));
  EXPECT_EQ(Pass().GetCruLevelScore(), 50);
  EXPECT_TRUE(Refuses("bp.chest.open", ws::BpChestOpenReq()));
  EXPECT_EQ(Differences(), "");
}

TEST_F(SeasonsTest, TheServerPaysOnlyWhatIsReachedAndOnlyOnce) {
  using enum PassTrack;
  // Refused for two different reasons: level 2 is not reached yet, and the paid track is closed
  // without the golden pass. Level 1 of the free track is then paid once and refused the second
  // time.
  EXPECT_TRUE(Refuses("bp.reward.get", LevelClaim(2, Free)));
  EXPECT_TRUE(Refuses("bp.reward.get", LevelClaim(1, Pay)));
  EXPECT_FALSE(Refuses("bp.reward.get", LevelClaim(1, Free)));
  EXPECT_TRUE(Refuses("bp.reward.get", LevelClaim(1, Free)));
  Give(kGoldenPassKey, 1);
  Give(kGoldenPassScoreKey, 200);
  // Too few picks, the same one twice, one beyond the list, a negative one and too many. None of
  // these may use up the claim, for the right pair has to be accepted afterwards.
  for (const std::vector<int>& picks : {std::vector{0}, {1, 1}, {0, 9}, {-1, 0}, {0, 1, 2}})
    EXPECT_TRUE(Refuses("bp.reward.get", LevelClaim(4, Pay, picks)));
  EXPECT_FALSE(Refuses("bp.reward.get", LevelClaim(4, Pay, {0, 3})));

  EXPECT_TRUE(Refuses("bp.score.get", ws::GetBPScoreReq({.bptaskid = 101})));
  // Neither this daily task nor the challenge above is finished. The daily one is accepted all the
  // same, because the client may have sent its claim just before midnight renewed the task; it
  // then pays nothing.
  EXPECT_FALSE(Refuses("bp.score.get", ws::GetBPScoreReq({.bptaskid = 1}))) << "it may be yesterday's";
  test.Play(1);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kGoldenPassScoreKey), 200) << "but pays nothing today";
  EXPECT_TRUE(Refuses("101", ws::UpgradeCareerMasterInfoReq({.itemid = kWheat})));
}

TEST_F(SeasonsTest, TheGoldenTicketBringsWhatTheShopSaysOfIt) {
  // Opens the shop's window and reads the line of every benefit, keyed by its buff. The rows stand
  // in the order of GetShownBuffs(), which is how a line finds its buff. The texts are copied out
  // before the windows are closed.
  const auto promises = [&] {
    ShopGoldenPassDialog::ShowDialog(false, 0);
    test.Play(1);
    std::map<int, std::string> lines;
    const auto rows = GameManager::UIModule()
                          .FindDialog<ShopGoldenPassDialog>()
                          ->object->GetAllInChildren<ShopBpPanelBenefitItem>();
    for (size_t i = 0; i < rows.size(); ++i) lines[Pass().GetShownBuffs()[i]] = rows[i]->steps->text.Str();
    Picture("shop-pass-promises");
    GameManager::UIModule().CloseAllDialogs();
    test.Play(1);
    return lines;
  };
  // Claims each paid level that is reached, still open, and either begins with a buff or is the
  // chest of level 8. Only the chest is sent a pick, the first option. It can be called again
  // after more points, since claimed levels are skipped.
  const auto claimAll = [&] {
    constexpr int kSlotsStage = 8;  // a chest of which one picks
    for (const GoldenPassRewardLevel& level : Pass().GetConfigDataList())
      if (level.index <= Pass().GetCurLevel() && !Pass().IsClaimed(PassTrack::Pay, level.index) &&
          (level.index == kSlotsStage || TypeOfItem(level.paidRewardList.front().id) == ItemType::Buff))
        EXPECT_FALSE(Refuses("bp.reward.get",
                             LevelClaim(level.index, PassTrack::Pay,
                                        level.index == kSlotsStage ? std::vector{0} : std::vector<int>())));
    test.Play(1);
  };
  Give(kGoldenPassScoreKey, 100);
  test.Play(1);
  const std::map<int, std::string> atFirst = promises();
  ASSERT_EQ(atFirst.size(), 7);
  Give(kGoldenPassKey, 1);
  claimAll();
  // The lines were read before the pass was bought. A line that says \" now\" must belong to a
  // buff that works right after buying and claiming, with the very amount it names; the others
  // must still be at zero.
  for (const auto& [buff, line] : atFirst) {
    const int value = Pass().GetBuffValue(buff);
    EXPECT_EQ(line.find(" now") != std::string::npos, value > 0) << line;
    if (value > 0) EXPECT_TRUE(line.starts_with(GoldenPassModule::BuffAmount(buff, value) + " now")) << line;
  }
  // Now the higher levels are reached too, and the final amount of each buff has to be found in
  // the line that was read at the beginning.
  Give(kGoldenPassScoreKey, 2000);
  test.Play(1);
  claimAll();
  for (const auto& [buff, line] : atFirst)
    EXPECT_NE(line.find(GoldenPassModule::BuffAmount(buff, Pass().GetBuffValue(buff))), std::string::npos)
        << line;
}

TEST_F(SeasonsTest, OneMorePlaceInAWorkshopIsThereAtOnce) {
  const Uid bakery = Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid;
  const int places = GameManager::BuildTimeManager().GetSlotCount(bakery);
  EXPECT_EQ(std::ranges::count(Pass().GetShownBuffs(), int(BuffType::ProductSlotCount)), 1);
  EXPECT_EQ(Pass().GetBuffUnLockLevel(int(BuffType::ProductSlotCount)), 8) << "it is picked out of a chest";
  Give(kGoldenPassKey, 1);
  Give(kGoldenPassScoreKey, 400);
  // The 400 points reach level 8, and the first option of its chest is the additional place. The
  // claim goes straight to the server, so the client has to hear of the place by itself.
  EXPECT_FALSE(Refuses("bp.reward.get", LevelClaim(8, PassTrack::Pay, {0})));
  test.Play(1);
  EXPECT_EQ(GameManager::BuildTimeManager().GetSlotCount(bakery), places + 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(SeasonsTest, ARefusedEventRewardIsNotLostAndCanBeClaimedAgain) {
  Do({Verb::Harvested, kWheat, 600});
  const int coins = Count(kCoinKey);
  Tap("activityBtn");
  Picture("events");
  Tap("rows/0/goButton");
  // Makes the server turn this one request down until the entry is cleared. Neither coins nor the
  // reward window may appear meanwhile.
  test.server.game.refused["activity.get.reward"] = NetWorkErrorCode::StateError;
  Tap("chests/0/button", 2);
  EXPECT_FALSE(person.Sees("CloverChestAnimDialog"));
  EXPECT_EQ(Count(kCoinKey), coins);
  Picture("event");
  // More than half the way from the first reward to the second.
  const Rect bar = Box::Of(person.Find("ActivityInfoDialog/slider"))->OnScreen();
  // The slider's value is used as a share of the bar's width: a bar that starts at 100, is 500
  // wide and stands at 0.4 ends at 300.
  const float end = bar.x + bar.Size().x * person.Find("ActivityInfoDialog/slider")->Get<Slider>()->value;
  EXPECT_GT(end, Box::Of(person.Find("chests/1"))->OnScreen().Center().x);
  EXPECT_LT(end, Box::Of(person.Find("chests/2"))->OnScreen().Center().x);
  EXPECT_TRUE(person.Sees("chests/3")) << "all rewards stand under the bar";

  test.server.game.refused.clear();
  // The same tap as before now pays, so the refusal has not left the reward marked as claimed on
  // either side.
  Tap("chests/0/button", 2);
  EXPECT_TRUE(person.Sees("CloverChestAnimDialog/exitBtn")) << "there is no chest to be opened first";
  EXPECT_EQ(Count(kCoinKey), coins + 5 * GivenAMinute(GameManager::PlayerData().Level()));
  EXPECT_EQ(Differences(), "");
}

TEST_F(SeasonsTest, WhatCountsInAnEventIsToldAtOnceWhereTheEventsAre) {
  OnServer([](Player& player) { server::Did(player, {Verb::Harvested, kWheat, 5}); });
  EXPECT_EQ(person.Read("moreBtn/gain"), "Harvest festival +5");
  // Follows while the first gain is still shown, so the two are added up: 5 + 2 = 7. A gain in
  // another event gets its own part after a comma, and the whole text goes away after about three
  // seconds.
  OnServer([](Player& player) { server::Did(player, {Verb::Harvested, kWheat, 2}); });
  EXPECT_EQ(person.Read("moreBtn/gain"), "Harvest festival +7") << "a sweep over the field is one gain";
  // Published on the client alone; no deed on the server stands behind these coins.
  Publish(EventScored{"event_coins", 465});
  test.Play(0.5);
  EXPECT_EQ(person.Read("moreBtn/gain"), "Harvest festival +7, Golden days +465");
  Picture("event-gain");
  test.Play(3);
  EXPECT_FALSE(person.Sees("moreBtn/gain"));
}

TEST_F(SeasonsTest, OneTapClaimsAllThatWaitsInAnEvent) {
  Do({Verb::Harvested, kWheat, 3200});
  const int coins = Count(kCoinKey);
  Tap("activityBtn");
  Tap("rows/0/goButton");
  // The third chest is tapped, yet the coins expected are those of the first, so the earlier
  // rewards must come along. Cards take longer to appear, hence the patient wait.
  Tap("chests/2/button", 2);
  Picture("event-all");
  EXPECT_EQ(Count(kCoinKey), coins + 5 * GivenAMinute(GameManager::PlayerData().Level()));
  EXPECT_TRUE(person.WaitUntil([&] { return person.Sees("FlipRewardsDialog/okButton"); }, 10))
      << "with cards";
  Tap("FlipRewardsDialog/okButton");
  EXPECT_TRUE(person.WaitUntil([&] { return !person.Sees("FlipRewardsDialog"); }));
  EXPECT_EQ(LiveEvents().GetActivityCanDrawCount(LiveEvents().GetActivityList().front()), 0);
  EXPECT_EQ(Differences(), "");
}

TEST_F(SeasonsTest, TenHarvestsEarnAStarThatPaysOnce) {
  Do({Verb::Harvested, kWheat, 10});
  // The number of stars waiting. The single tap below must claim them all at 2 gems each, so 3 of
  // them would bring 6.
  const int waiting = GameManager::AchievementsDataManager().GetRedPointNum();
  ASSERT_GE(waiting, 1);
  const int gems = Count(kDiamondKey);
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement, 1);
  test.Play(1);
  Picture("achievements");
  Tap("achievementItems/0/claimButton", 2);
  EXPECT_EQ(Count(kDiamondKey), gems + 2 * waiting);
  // With its star claimed, the row moves on to the next stage. Asking the server again for the
  // same star is refused.
  EXPECT_EQ(person.Read("achievementItems/0/nameText"), "Golden fields II");
  EXPECT_TRUE(Refuses("achv.medal.task", ws::GetMedalTaskReq({.medaltaskid = 101})));
  Tap("achievementItems/0/detailButton");
  Picture("achievement");
  Tap("AchievementDetailDialog/rightArrow");
  EXPECT_EQ(person.Read("AchievementDetailDialog/titleText"), "Smell of bread");
}

TEST(AchievementsTest, TheCityHallCallsAsSoonAsItsLevelIsReachedAlsoBesideTheFairy) {
  // The test runs without a fixture, and this opens the protected members of Farm to it. The farm
  // starts at level 6, just below the level at which the hall calls.
  struct Beginner : Farm {
    Beginner() : Farm(Level{6}) {}
    using Farm::album, Farm::LookAt, Farm::person, Farm::ServerPlayer, Farm::test;
  } here;
  // The star is earned before the game is started. The hall must stay silent at first in spite of
  // it, which shows that the level is what it waits for.
  here.test.server.realm.Do([&] { server::Did(here.ServerPlayer(), {Verb::Harvested, kWheat, 10}); });
  ASSERT_TRUE(here.test.PlayToHome());
  // Closes all windows, centres the view on the hall and turns the wheel, so that a bubble above
  // the hall is on the screen and free to be tapped.
  const auto lookAtHall = [&] {
    constexpr int kHall = int(SpecialBuildingUnitId::CityHall);
    GameManager::UIModule().CloseAll();
    here.LookAt(GameManager::UserResourceManager().GetConstructionAssets(kHall).at(0)->Position());
    here.person.TurnWheel({700, 500}, -3);
    here.test.Play(2);
  };
  lookAtHall();
  EXPECT_FALSE(here.person.Sees("BubbleAchievement"));
  here.test.server.realm.Do([&] {
    // The list counts from 0, so index 6 is the seventh entry. Its whole sum is given on top of
    // what the farmer has, which is enough in any case.
    const auto& levels = Run::Get<server::Content>().levels.growConfig.levelConfig;
    server::GiveItems(here.ServerPlayer(), {{kExpKey, levels[6].exp}});
  });
  here.test.Play(10);
  lookAtHall();
  here.album.Add("city-hall-calls");
  // The fairy's bubble is up at the same time, and the tap must still reach the one of the hall.
  EXPECT_TRUE(here.person.Sees("BubbleGuideTip"));
  EXPECT_TRUE(here.person.Tap("BubbleAchievement/onClickBtn"));
  here.test.Play(1);
  EXPECT_TRUE(here.person.Sees("UserHomeDialog"));
}

TEST_F(SeasonsTest, AStagesMedalIsWonOnceByLookingAtItsPage) {
  Do({Verb::Harvested, kWheat, 10});
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement, 1);
  test.Play(1);
  Tap("achievementItems/0/detailButton", 1);
  Tap("AchievementDetailDialog/medalButton", 1);
  EXPECT_EQ(person.Read("AchievementsDialog/titleText"), "Golden fields II");
  // The window opens at the second stage, where the 10 harvests count towards 50. The arrow to the
  // left leads back to the finished stage, and looking at that page wins its medal.
  EXPECT_EQ(person.Read("AchievementsDialog/tasks/0/drawProgress"), "10/50");
  Picture("achievement-stage");

  Tap("AchievementsDialog/leftArrow", 0.3);
  ASSERT_TRUE(person.Sees("medalAction"));
  // A tap after 0.3 seconds comes too early and is ignored. Two seconds later a touch beside the
  // window puts the medal away.
  Tap("medalAction/maskBg", 0.3);
  EXPECT_TRUE(person.Sees("medalAction")) << "it was put away before it was seen";
  test.Play(2);
  Picture("achievement-won");
  person.TapAt({20, 500});  // beside the window
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("medalAction"));
  const int gems = Count(kDiamondKey);
  // Claiming the task of the stage pays 2 gems but must not show the medal again, as it was won by
  // looking at the page.
  Tap("AchievementsDialog/tasks/0/drawButton", 2);
  EXPECT_EQ(Count(kDiamondKey), gems + 2);
  EXPECT_FALSE(person.Sees("medalAction")) << "a medal was won twice";
  Picture("achievement-claimed");
  EXPECT_TRUE(Refuses("achv.medal.get", ws::GetMedalReq({.medalid = 1, .medalstage = 11})));
  EXPECT_EQ(Differences(), "");
}

TEST(NewMedalModelTest, AStageFollowsFromProgressOrFromARank) {
  // Progress climbs through its limits, while a rank gets better as it falls, so its limits are
  // listed from large to small.
  const std::vector<int> rising{10, 50, 100}, ranks{100, 10, 1};
  struct Case {
    MedalType type;
    int progress, stage, next;
  };
  using enum MedalType;
  // Progress 99 has passed 10 and 50, which gives stage 2 with 100 next; beyond the last limit the
  // next one stays at 100. Rank 5 is within 100 and 10 but not 1, so it is stage 2 as well. Rank 0
  // means no rank and earns nothing, and ranks never name a next limit.
  for (const Case& each : std::vector<Case>{{Progress, 0, 0, 0},
                                            {Progress, 9, 0, 10},
                                            {Progress, 10, 1, 50},
                                            {Progress, 99, 2, 100},
                                            {Progress, 500, 3, 100},
                                            {RankCount, 0, 0, 0},
                                            {RankCount, 101, 0, 0},
                                            {RankCount, 100, 1, 0},
                                            {RankCount, 5, 2, 0},
                                            {RankCount, 1, 3, 0}}) {
    // Begins with a value that no case expects, so a call that leaves it untouched is noticed.
    int next = -1;
    EXPECT_EQ(
        NewMedalModel::GetMedalStage(each.type, each.progress, each.type == Progress ? rising : ranks, next),
        each.stage)
        << each.progress;
    EXPECT_EQ(next, each.next) << each.progress;
  }
}

TEST_F(SeasonsTest, WindowsLeadToThePassThatHelpsThem) {
  UI::Show<StashDialog>({});
  test.Play(1);
  Picture("warehouse");
  Tap("StashDialog/buff/GoldPassBuffShowBtn/button", 1);
  EXPECT_FALSE(person.Sees("GoldenPassBuffBubble")) << "the player has no such buff yet";
  Picture("warehouse-offer");
  const auto benefits = GameManager::UIModule()
                            .FindDialog<ShopGoldenPassDialog>()
                            ->object->GetAllInChildren<ShopBpPanelBenefitItem>();
  // Exactly one benefit may be in this state; marking none or several would fail to answer what
  // the player tapped.
  EXPECT_EQ(std::ranges::count(benefits, "PointedAt",
                               [](const auto* benefit) { return benefit->look->CurrentStateName(); }),
            1)
      << "what the player has asked about";

  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  Tap("friendBtn", 1);
  Picture("friends-offer");
  Tap("friends/bpEntranceBut/GoldPassBuffShowBtn/button", 1);
  EXPECT_TRUE(person.Sees("ShopGoldenPassDialog"));
}

TEST_F(SeasonsTest, WhatABuffIsForIsWrittenBesideTheTitles) {
  Give(kGoldenPassKey, 1);
  GameManager::UIModule().CloseAllDialogs();
  // Comes last in the list of sizes below, so each window is left at the size the next one opens
  // with.
  const Vec2 usual = Run::Get<Canvases>().Window();
  const std::function<void()> windows[] = {
      [] { UI::Show<StashDialog>({}); },
      [] { PlaneDialog::ShowDialog(OrderPanelType::Self); },
      [] { HarborDialog::ShowDialog(HarborPanelType::Self); },
      [] { UI::Show<FriendDialog>({}); },
  };
  for (const std::function<void()>& show : windows) {
    show();
    test.Play(1);
    const Object* label = person.Find("GoldPassBuffShowBtn/label");
    ASSERT_TRUE(label);
    // The label is found by its path alone, and the window around it is then looked up from the
    // label. One check thus serves all four windows.
    UI::Dialog* window = label->GetInParent<UI::Dialog>();
    Picture(fmt::format("buff-{}", window->object->name));
    for (const Vec2 size : {Vec2(1024, 768), {1920, 1080}, {2400, 1080}, usual}) {
      Run::Get<Canvases>().SetWindow(size);
      // Gives the layout a moment to follow the new size before the boxes are compared.
      test.Play(0.2);
      for (const Text* text : window->object->GetAllInChildren<Text>())
        if (text->skin == "title")
          EXPECT_FALSE(Box::Of(label)->OnScreen().Overlaps(Box::Of(text->object)->OnScreen()))
              << PathOf(*text->object) << " at " << size.x;
    }
    GameManager::UIModule().CloseAllDialogs();
    test.Play(1);
  }
}

TEST_F(SeasonsTest, HarvestsMakeTheTreeThriveAndCropsGrowFaster) {
  const int usual = GameManager::BuffModule().GetItemProductTime(kWheat);
  Do({Verb::Harvested, kWheat, 5000});
  EXPECT_EQ(Count(kVitalityKey), 100);
  // A full vitality of 100 takes a fifth off the time: 120 would become 96. The margin of 2 leaves
  // room for rounding.
  EXPECT_NEAR(GameManager::BuffModule().GetItemProductTime(kWheat), usual * 0.8, 2) << "also after a rain";
  Tap("vitalityBut/button");
  EXPECT_EQ(person.Read("LineChartDialog/vitalityText"), "100");
  Picture("vitality");
  Tap("LineChartDialog/CloseButton");
  ActivityModule& events = GameManager::ActivityModule();
  // The event is looked up by its type, so the test does not depend on its id.
  events.JumpActivity(events.GetActivityListConfigConfDataByType(ActivityType::LifeTree)->id(), 0);
  Picture("tree-event");
}

TEST_F(SeasonsTest, AnEventAboutABuildingExplainsItAndLeadsThere) {
  ActivityModule& events = GameManager::ActivityModule();
  events.JumpActivity(events.GetActivityListConfigConfDataByType(ActivityType::Vegeteal)->id(), 0);
  test.Play(1);
  Picture("raccoon-event");
  // The explanation's button must lead on to the list behind it; the three seconds leave time for
  // the way there.
  Tap("StealInfoDialog/confirm", 3);
  EXPECT_TRUE(person.Sees("StealNpcListDialog"));
}

TEST_F(SeasonsTest, MasteryIsRaisedOnBothSidesAndYieldsMoreNowAndAgain) {
  Do({Verb::Harvested, kWheat, 60});
  Object& institute =
      *GameManager::UserResourceManager().GetConstructionAssets(int(SpecialBuildingUnitId::Institute)).at(0);
  LookAt(institute.Position());
  EXPECT_EQ(institute.Get<ModelView>()->Model(), "institute");
  // The harvest above was done on the server, so the client's own count is given the same 60 here.
  // Without it the institute would not show that an upgrade is ready.
  GameManager::CareerMasterModule().LocalCareerMasterDataUpdate(kWheat, 60);
  test.Play(1);
  EXPECT_EQ(institute.Get<ModelView>()->Model(), "institute_ready");
  Picture("institute");
  UI::Show<CareerMasterDialog>({});
  Picture("mastery");
  Tap("grid/0/button");
  Tap("upgradeButton");
  Picture("mastery-detail");
  // The first tap on this button only opens the details; this one raises the mastery. The level,
  // the red point and the institute's model must all follow.
  Tap("upgradeButton");
  EXPECT_EQ(GameManager::CareerMasterModule().CheckCareerMasterInfo(kWheat).level, 2);
  EXPECT_EQ(person.Read("CareerMasterDialog/grid/0/levelText"), LanguageHelper::Format("level_lv", 2));
  EXPECT_FALSE(GameManager::CareerMasterModule().IsShowRedPoint());
  EXPECT_EQ(institute.Get<ModelView>()->Model(), "institute");
  Tap("infoButton");
  Picture("mastery-levels");
  GameManager::UIModule().CloseAllDialogs();
  UI::Show<CareerMasterDialog>({CareerMasterType::AnimalProducts});
  test.Play(0.5);
  EXPECT_EQ(person.Read("CareerMasterDialog/grid/0/itemName"), "Milk");
  EXPECT_EQ(Differences(), "");

  int more = 0;
  OnServer([&](Player& player) {
    const ItemConfData& wheat = *Run::Get<server::Content>().items.GetOrDefault(kWheat);
    for (int sown = 0; sown < 100; ++sown) more += server::DrawBonusYield(player, wheat, true);
  });
  // Exactly 10 in 100 sowings at mastery level 2, not roughly 10: the bonus has to come out
  // evenly, one in ten, and a free throw of the dice for each sowing would make this test waver.
  EXPECT_EQ(more, 10);
}

}  // namespace
}  // namespace game
