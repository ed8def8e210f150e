// The decoration factory and the handbook, through real touches and sockets.
#include <gtest/gtest.h>

#include "game/config/language/LanguageHelper.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/ActivityModule.h"
#include "game/map/UserResourceManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/ProductModule.h"
#include "game/production/decorations/DecorationFactoryDialog.h"
#include "game/production/decorations/DecorationFactoryModule.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/production/decorations/DecorativeIllustrationsDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/features/Rewards.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Signs in a player of level 20 and brings the farm up for each test. The helpers hand out goods
// on the server, act through touches in the game and then let it play on, so that the client can
// catch up before anything is checked.
class DecorationsTest : public testing::Test, protected Farm {
 protected:
  DecorationsTest() : Farm(Level{20}) {}
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
    // Windows left from signing in could cover the farm and take the taps meant for it.
    GameManager::UIModule().CloseAllDialogs();
  }
  static DecorationFactoryModule& Factory() { return GameManager::DecorationFactoryModule(); }
  // The last decoration of the running event, which may be made only once.
  static const ActivityProductDetailItem& Rarest() {
    return Factory().GetActivityProductDetailList()->detail.productConfig.back();
  }
  // Grants what one piece costs, so a second one needs another call.
  void Supply() {
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), server::Sum(Rarest().costs)); });
    test.Play(0.5);
  }
  // Call it within ASSERT_NO_FATAL_FAILURE: a failed ASSERT in here leaves only this helper, and
  // the test would go on with an idle factory. It leaves the factory's window open, which some
  // tests build on.
  void MakeRarest() {
    Supply();
    const Object& building =
        *GameManager::UserResourceManager().GetConstructionAssets(kDecorationFactory).front();
    // The building must be in view before its place on the screen can be tapped. The tap aims 3
    // units above its base.
    LookAt(building.Position());
    person.TapAt(OnScreen(building.Position() + Vec3(0, 3, 0)));
    test.Play(1);
    album.Add("factory-idle");
    // Cell 3 has to be the one that shows Rarest(), because the supplies, the build time and the
    // stored count are all taken from that item.
    Tap("DecorationFactoryDialog/products/3/cell");
    album.Add("factory-choice");
    Tap("DecorationSelectFactoryDialog/produce");
    ASSERT_TRUE(Factory().IsIn(SlotStatus::InProduct));
  }
  static int Stored() { return GameManager::PlayerData().GetBuildTakeInNum(Rarest().itemId); }
};

TEST_F(DecorationsTest, TheListOfEventsTellsUntilWhenTheyAreMade) {
  const ActivityConf* event =
      LiveEvents().GetActivityListConfigConfDataByType(ActivityType::DecorationFactory);
  ASSERT_TRUE(event);
  // The end is told in two places, the event's config and the factory's list, and they may differ
  // by at most 60.
  EXPECT_NEAR(double(event->endtime()), double(Factory().GetActivityProductDetailList()->endTime), 60);
}

TEST_F(DecorationsTest, OneIsMadeAndShowsUpInTheHandbook) {
  const int decoration = Rarest().itemId;
  DecorationHandbookInfoModule& handbook = GameManager::DecorationHandbookInfoModule();
  EXPECT_FALSE(handbook.IsCollected(decoration));
  ASSERT_NO_FATAL_FAILURE(MakeRarest());
  album.Add("factory-busy");
  EXPECT_EQ(person.Read("DecorationFactoryDialog/products/3/limitText"),
            LanguageHelper::Text("production_reached"));
  EXPECT_EQ(Differences(), "");

  // The clock jumps over the whole build time at once; the play after it gives the window, still
  // open, time to collect.
  test.clock.Step(Rarest().buildTime);
  test.Play(4);
  EXPECT_TRUE(Factory().IsIn(SlotStatus::Empty)) << "the open window collects it";
  EXPECT_EQ(Stored(), 1);
  EXPECT_EQ(Differences(), "");

  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  Tap("craftBtn");
  Tap("handBookUI");
  album.Add("handbook");
  EXPECT_TRUE(handbook.IsCollected(decoration));
  EXPECT_EQ(handbook.IsHaveRedDot({decoration, kTree}), 1) << "what was there from the start is no news";
  const Phrase page = LanguageHelper::Text("Preview_4");
  // Looks through at most six themes and stops at the first whose name matches the page.
  int theme = 0;  // pages with something on offer come first
  while (theme < 6 && person.Read(fmt::format("themes/{}/decorativeName", theme)) != page.Str()) ++theme;
  Tap(fmt::format("themes/{}/cell", theme));
  EXPECT_EQ(person.Read("finest/nameText"), ItemInfo::GetNameByUnitId(decoration));
  EXPECT_TRUE(person.Sees("finest/collectTag"));
  // Opening the theme marked the piece as seen, so the count of 1 from before is now 0.
  EXPECT_EQ(handbook.IsHaveRedDot({decoration}), 0);
  EXPECT_FALSE(handbook.IsHaveRedDot());

  Tap("finest/cell");
  album.Add("handbook-theme");
  Tap("jumpBtn");
  // The jump leads to where this decoration is made, not to the store.
  EXPECT_TRUE(person.Sees("DecorationFactoryDialog"));
  EXPECT_FALSE(person.Sees("BuildStoreDialog"));
}

TEST_F(DecorationsTest, ATapOnTheSignOfAFinishedOneBringsItOnce) {
  ASSERT_NO_FATAL_FAILURE(MakeRarest());
  // An open window would collect the piece by itself, and the sign would have nothing left to
  // bring.
  GameManager::UIModule().CloseAllDialogs();
  test.clock.Step(Rarest().buildTime);
  test.Play(2);
  const Object& building =
      *GameManager::UserResourceManager().GetConstructionAssets(kDecorationFactory).front();
  const auto* sign = GameManager::BubbleModule().Get<BubbleProductStatePrefab>(building);
  ASSERT_TRUE(sign);
  // Raised on the button itself, so the test doesn't depend on where the sign is on the screen.
  sign->onClickBtn->onClick.Raise();
  test.Play(4);
  EXPECT_EQ(Stored(), 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(DecorationsTest, AFullPageCountsForAnAchievementThatPaysByItsPieces) {
  constexpr int kCollector = 11;
  // Counts the stages whose prize can be claimed now, not those reached in total.
  const auto claimable = [] {
    return std::ranges::count(GameManager::AchievementsDataManager().StagesOf(kCollector), true,
                              &AchievementStage::CanClaim);
  };
  const auto pages = DecorationHandbookInfoModule::GetDecorativeIllustrationDic();
  // Gives one of each piece on the page straight from the server, without the factory.
  const auto fill = [&](const std::vector<int>& page) {
    test.server.realm.Do([&] {
      for (const int decoration : page) server::GiveReward(ServerPlayer(), decoration, 1);
    });
    test.Play(3);
  };
  // The last page and the second one. The references stay valid because pages lives until the end
  // of the test. With just two pages both would be the same, and the check of sizes below would
  // stop the test.
  const std::vector<int>&small = pages.rbegin()->second, &large = std::next(pages.begin())->second;
  ASSERT_GT(large.size(), 2 * small.size());
  fill(small);
  EXPECT_EQ(claimable(), 1);
  fill(large);
  EXPECT_EQ(claimable(), 2);

  const auto& [number, next] = *pages.begin();
  DecorativeIllustrationsInfoDialog::ShowDialog({number, next});
  test.Play(1);
  album.Add("handbook-prize");
  EXPECT_EQ(person.Read("DecorativeIllustrationsInfoDialog/prize"), "The full page brings 100 gems");
}

TEST_F(DecorationsTest, TheHandbookCallsWhenOtherPagesHaveSomethingOnOffer) {
  // Moves the clock, starts the game again from the splash and signs in, then tells whether the
  // handbook calls. Each use therefore adds to the time that has passed.
  const auto comesBackAfter = [this](int seconds) {
    test.clock.Step(seconds);
    test.game.ReShowSplash();
    test.PlayToHome();
    test.Play(1);
    return GameManager::DecorationHandbookInfoModule().IsHaveRedDot();
  };
  EXPECT_TRUE(GameManager::DecorationHandbookInfoModule().IsHaveRedDot());
  // Marks what is on offer now as seen, so a later call can only come from something else.
  GameManager::DecorationHandbookInfoModule().ReadeRedDot();
  EXPECT_FALSE(comesBackAfter(60));
  // Every check in the loop passes one more day. News on the third gives 3, while 13 days without
  // any end at 14 and fail.
  int days = 1;
  while (days < 14 && !comesBackAfter(server::kDay)) ++days;
  EXPECT_LT(days, 14) << "events and leagues bring others within two weeks";
}

TEST_F(DecorationsTest, WhoWantsAnotherIsAskedToHurryTheFirst) {
  ASSERT_NO_FATAL_FAILURE(MakeRarest());
  // Noted before hurrying, since the accept below has to cost gems.
  const int gems = GameManager::PlayerData().Diamond();
  Tap("DecorationFactoryDialog/products/0/cell");
  Tap("DecorationSelectFactoryDialog/produce");
  album.Add("factory-hurry");
  Tap("FactoryAcDialog/accept");
  EXPECT_FALSE(person.Sees("FactoryAcDialog"));
  EXPECT_TRUE(person.Sees("CloverChestAnimDialog/exitBtn")) << "it comes without a chest";
  // This counts the first piece, the one that was hurried, not the one asked for after it.
  EXPECT_EQ(Stored(), 1);
  EXPECT_LT(GameManager::PlayerData().Diamond(), gems);
  EXPECT_EQ(Differences(), "");
}

TEST_F(DecorationsTest, TheServerKeepsToTheEventAndItsLimits) {
  // Announced beforehand, because the refusals below are meant to raise it.
  test.critic.Expect("ErrorCode");
  // A copy, since Rarest() returns a reference into the factory's current list and the item is
  // needed again after the clock has jumped.
  const ActivityProductDetailItem rarest = Rarest();
  ASSERT_NO_FATAL_FAILURE(MakeRarest());
  Factory().FinishNow();
  // Pays for another piece, so that a refusal of the rarest can't be put down to missing goods.
  Supply();
  // One has already been made as often as the event allows, the other isn't among what the event
  // offers. Neither may fill the slot.
  for (const ActivityProductDetailItem& refused : {rarest, ActivityProductDetailItem{kTree, 60}}) {
    Factory().Product(refused);
    test.Play(2);
    EXPECT_TRUE(Factory().IsIn(SlotStatus::Empty)) << refused.itemId;
  }
  EXPECT_EQ(Differences(), "");

  // A year later the same event counts from nothing.
  test.clock.SetUtc(kStart + 52 * 7 * server::kDay);
  // The jump is 52 whole weeks, or 364 days, so the weekday is the same as at kStart.
  test.Play(5);
  EXPECT_TRUE(Factory().IsCanProduct(rarest));
}

}  // namespace
}  // namespace game
