// An evening with the season pass and one with the events, by real touches: the server refuses something, the
// line breaks, and the game is started again. Nothing is lost, and nothing is paid twice.
#include "game/events/ActivityModule.h"
#include "game/events/BuffModule.h"
#include "game/events/CareerMasterModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/mastery/CareerMasterDialog.h"
#include "game/events/pass/GoldenPassDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/features/LiveEvents.h"
#include "server/features/Rewards.h"
#include "tests/game/scene/Evening.h"

namespace game {
namespace {

using server::Player, server::Verb;

// The item in the free reward of the pass's second level, which the test expects to bring two
// pieces.
constexpr int kClover = 501;

class SeasonsWalkTest : public EveningTest {
 protected:
  // Gives experience in portions of 500 and looks at the level after each, so the player stops at
  // 12, or a little above should one portion bring several levels. A player already at 12 gets
  // nothing.
  static void Grow(Player& player) {
    constexpr int kLevel = 12;
    while (server::CountItem(player, kLevelKey) < kLevel) server::GiveItems(player, {{kExpKey, 500}});
  }

  // A day on which wheat is asked for.
  const double start = 1'700'000'000 + server::kDay;
};

TEST_F(SeasonsWalkTest, AnEveningWithThePassLosesNothing) {
  constexpr int kHarvestedBefore = 10, kPointsBefore = 90;
  std::string before;
  {
    // Only this first evening prepares the player. The next one is given no such function, so what
    // it finds must come from the shared folder.
    Evening evening(folder, start, [](Player& player) {
      Grow(player);
      server::GiveReward(player, kGoldenPassScoreKey, kPointsBefore);
      server::Did(player, {Verb::Harvested, kWheat, kHarvestedBefore});
    });
    const GoldenPassModule& pass = GameManager::GoldenPassModule();
    evening.SowAndHarvest();
    ASSERT_GE(pass.CompleteTaskCount(), 1);
    // Opening the pass is enough to collect the finished tasks: their number falls to 0 and the
    // score rises above the 90 points given beforehand.
    evening.Tap("goldenPassBtn", 3);
    EXPECT_EQ(pass.CompleteTaskCount(), 0);
    EXPECT_GT(GoldenPassModule::BpScore(), kPointsBefore);

    evening.Tap("rewardTab", 4);
    evening.Tap("missionTab");
    evening.Tap("rewardTab");  // shows the first reward that waits
    const int coins = Evening::Count(kCoinKey), clovers = Evening::Count(kClover);
    evening.TapWhileRefused("bp.reward.get", "levels/0/commonItem/button");
    EXPECT_EQ(Evening::Count(kCoinKey), coins);
    evening.TapWhileTheLineBreaks("levels/0/commonItem/button");
    // The broken tap may or may not have gone through, and both are right. If level 2 is still
    // unclaimed, no clover may have come yet, and the window, which may have closed meanwhile, is
    // opened again for another try.
    if (!pass.IsClaimed(PassTrack::Free, 2)) {
      EXPECT_EQ(Evening::Count(kClover), clovers);
      if (!evening.person.Sees("GoldenPassDialog")) evening.Tap("goldenPassBtn", 2);
      evening.Tap("levels/1/commonItem/button", 2);
    }
    // Exact sums show a double payment as well as a lost one: with 7 clovers before, 9 is right, 7
    // means lost and 11 means paid twice.
    EXPECT_EQ(Evening::Count(kCoinKey), coins + 3 * GivenAMinute(GameManager::PlayerData().Level()));
    EXPECT_EQ(Evening::Count(kClover), clovers + 2);
    EXPECT_EQ(evening.Differences(), "");
  }
  // The block above has ended the first evening before this one opens the same folder.
  Evening next(folder, start + 60);
  EXPECT_TRUE(GameManager::GoldenPassModule().IsClaimed(PassTrack::Free, 2));
  EXPECT_EQ(GameManager::GoldenPassModule().CompleteTaskCount(), 0);
  EXPECT_EQ(next.Differences(), "");
  UI::Show<GoldenPassDialog>({.OpenShop = true});
  next.test.Play(1);
  next.Tap("GoldenPassDialog/CloseButton");
  EXPECT_TRUE(next.person.Sees("RechargeStoreDialog"));
}

TEST_F(SeasonsWalkTest, AnEveningWithAnEventAStarAndAMasteryLosesNothing) {
  constexpr int kHarvestedBefore = 100, kHarvestedLater = 55;
  // Enough for one reward of the event each time: so much wheat would bring more than one mastery.
  const auto score = [](Player& player) {
    // Adds to the runs in which the player already has a standing; without one, nothing changes.
    for (auto& [run, standing] : player.Edit<server::EventStandings>().byRun) standing.score += 400;
  };
  // Both are filled in while the event runs and compared after it is over, so they live outside
  // the blocks.
  std::string title;
  ItemConf unclaimed;
  {
    Evening evening(folder, start, [&](Player& player) {
      Grow(player);
      server::Did(player, {Verb::Harvested, kWheat, kHarvestedBefore});
      // The closure holds a reference to the player, who must still exist when the realm runs it.
      player.realm.Afterwards([&] { score(player); });
    });
    EXPECT_TRUE(evening.person.WaitFor("ActivityBubble", 8)) << "nobody tells of the event";
    evening.SowAndHarvest();
    evening.Tap("activityBtn");
    title = evening.person.Read("rows/0/activityTitle");
    const int event = LiveEvents().GetActivityList().front();
    // Index 1 is the second stage. This evening taps the chest of the first stage alone, so the
    // item noted here must reach the player after the event has ended.
    unclaimed = LiveEvents().GetActivityRewardConfAllByTemplateId(event)[1].rewardList.front();
    evening.Tap("rows/0/goButton");
    const int coins = Evening::Count(kCoinKey);
    evening.TapWhileTheLineBreaks("chests/0/button");
    if (!evening.person.Sees("ActivityInfoDialog")) {
      if (!evening.person.Sees("ActivityDialog")) evening.Tap("activityBtn");
      evening.Tap("rows/0/goButton");
    }
    // Unchanged coins mean the tap was lost, so it is made again. Either way the sum below allows
    // for one payment.
    if (Evening::Count(kCoinKey) == coins) evening.Tap("chests/0/button", 3);
    EXPECT_EQ(Evening::Count(kCoinKey), coins + 5 * GivenAMinute(GameManager::PlayerData().Level()));
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    evening.test.server.realm.Do([&] {
      for (const int crop : {kWheat, server::Data().sheets.names.Get("corn")})
        server::Did(evening.ServerPlayer(), {Verb::Harvested, crop, kHarvestedLater});
      score(evening.ServerPlayer());
    });

    const int gems = Evening::Count(kDiamondKey);
    UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement);
    evening.TapWhileRefused("achv.medal.task", "achievementItems/0/claimButton");
    EXPECT_EQ(Evening::Count(kDiamondKey), gems);
    evening.Tap("achievementItems/0/claimButton", 2);
    EXPECT_GT(Evening::Count(kDiamondKey), gems);
    GameManager::UIModule().CloseAllUIDialogAndFrame();

    UI::Show<CareerMasterDialog>({});
    evening.test.Play(1);
    evening.Tap("CareerMasterDialog/grid/0/button");
    evening.TapWhileRefused("101", "upgradeButton");
    EXPECT_EQ(GameManager::CareerMasterModule().CheckCareerMasterInfo(kWheat).level, 1);
    evening.Tap("upgradeButton");
    EXPECT_EQ(evening.Differences(), "");
  }
  {
    Evening next(folder, start + 60);
    EXPECT_EQ(GameManager::CareerMasterModule().CheckCareerMasterInfo(kWheat).level, 2);
    EXPECT_FALSE(GameManager::CareerMasterModule().IsShowRedPoint());
    EXPECT_EQ(next.Differences(), "");
  }
  Evening late(folder, start + 10 * server::kDay);  // the event is over
  const int before = Evening::Count(unclaimed.id);
  // Windows may follow one another after a start, so closing them once might leave one in the way
  // of the tap.
  for (int told = 0; told < 3; ++told) {
    late.test.Play(3);
    GameManager::UIModule().CloseAllDialogs();
  }
  late.Tap("activityBtn", 3);
  EXPECT_THAT(late.person.Read("OfflineRewardsDialog/descText"), testing::StartsWith(title));
  EXPECT_EQ(Evening::Count(unclaimed.id), before + unclaimed.num);
  EXPECT_EQ(late.Differences(), "");
}

}  // namespace
}  // namespace game
