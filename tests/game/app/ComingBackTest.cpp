// Somebody comes back after a week. All that has waited for them shows up by itself, one thing after the
// other, and nothing of it gets in the way of a lesson.
#include <gmock/gmock.h>

#include "engine/ui/Box.h"
#include "game/player/NewPlayerData.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/InitGameModule.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/ScreenRoom.h"
#include "game/ui/UIMask.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/DailySign.h"
#include "server/features/Items.h"
#include "server/features/Leagues.h"
#include "server/features/Mail.h"
#include "server/features/Workers.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/tasks/Newcomer.h"

namespace game {
namespace {

class ComingBackTest : public testing::Test, WithPeople, protected Newcomer {
 protected:
  ComingBackTest() : Newcomer(NewDevice{.starts = false}) {}
  void Start(int level) {
    test.SignUp(level);
    test.game.Start();
    ASSERT_TRUE(test.PlayToHome());
  }
  // Hires everybody who can be, and does some of what scores in leagues and events.
  void Work(int level) {
    test.server.realm.Do([&] {
      server::Player& player = ServerPlayer();
      player.Edit<server::SignInCalendar>() = {.taken = 3};
      for (const NpcDetail& npc : server::Data().npcs.npcInfo.npcDetail)
        if (npc.detail.levelConfig[0].unlockLevel <= level) server::Promote(player, npc.id);
      server::Did(player, {server::Verb::Delivered, kBread, 400});
      server::Did(player, {server::Verb::Harvested, kWheat, 4000, kPlowland});
      server::SendMail(player, "mail_welcome", {{kCoinKey, 50}});
    });
  }

  // The player wakes a game that has slept in a pocket, or starts the game anew.
  enum class Way { Woken, Started };
  void ComeBackAfterAWeek(Way way) {
    Run::Get<World>().Pause(true);
    test.web.Cut();
    test.server.Update();
    test.clock.Sleep(8 * server::kDay);
    Run::Get<World>().Pause(false);
    if (way == Way::Started) test.game.ReShowSplash();
    test.Play(1);
    ASSERT_TRUE(test.PlayToHome());
  }

  // Closes the windows that open by themselves, until no more come. Returns their names.
  std::vector<std::string> Greetings() {
    constexpr double kToRead = 2, kPatience = 6;
    const UIModule& ui = GameManager::UIModule();
    std::vector<std::string> greetings;
    for (double left = kPatience; left > 0; left -= 0.05) {
      test.Frame();
      EXPECT_LE(ui.GetDiaLogCount(), 1) << ui.GetTopDialog()->object->name << " on top of something";
      EXPECT_FALSE(ui.HasDialogOpen() && GameManager::GuideModule().IsInGuide())
          << ui.GetTopDialog()->object->name << " during lesson "
          << GameManager::GuideModule().GetCurrentGuideId();
      if (!ui.HasDialogOpen()) continue;
      const UI::Dialog* greeting = ui.GetTopDialog();
      greetings.push_back(greeting->object->name);
      test.Play(kToRead);
      person.PressBack();
      const auto isRow = [&] { return ui.HasDialogOpen() || Run::Get<BetweenWindows>().dark; };
      const auto isNext = [&] {  // a prize flies to its counter first
        if (isRow()) inSight_.insert(Run::Get<ScreenRoom>().State());
        return ui.GetTopDialog() != greeting;
      };
      test.PlayUntil(isNext, 2);
      if (!isRow()) lastInRow_.push_back(greetings.back());
      left = kPatience;
    }
    return greetings;
  }

  std::vector<std::string> lastInRow_;  // the island came to light behind them
  std::set<PlayerUIState> inSight_;     // what was left of the home screen until then
};

TEST_F(ComingBackTest, ThreeGreetingsTakeTurnsWhenEverythingIsDue) {
  constexpr int kLevel = 30;
  Start(kLevel);
  for (const Way way : {Way::Woken, Way::Started}) {
    Work(kLevel);
    Greetings();  // of that day
    ComeBackAfterAWeek(way);
    lastInRow_.clear();
    inSight_.clear();
    EXPECT_THAT(Greetings(),
                testing::ElementsAre("OfflineRewardsDialog", "SignInDialog", "DragonGiftDialog"));
    EXPECT_THAT(lastInRow_, testing::ElementsAre("DragonGiftDialog"));
    EXPECT_THAT(inSight_, testing::ElementsAre(PlayerUIState::Counters)) << "nothing comes and goes";
    EXPECT_FALSE(ServerPlayer().Get<server::Leagues>().results.empty()) << "the league is over, too";
    EXPECT_EQ(Differences(), "");
  }
}

// An impatient finger is down as the calendar closes, or has asked what the other days bring.
TEST_F(ComingBackTest, TheIslandDoesNotLightUpBetweenGreetings) {
  constexpr int kLevel = 30;
  constexpr double kCloses = 1.5;  // seconds after the gift is taken
  Start(kLevel);
  const std::function<void()> meanwhile[] = {
      [this] { person.HoldAt(Box::Of(person.Find("day6"))->OnScreen().Center(), kCloses); },
      [this] {
        EXPECT_TRUE(person.Tap("day6/rewardButton"));
        test.Play(kCloses);
      }};
  for (const auto& act : meanwhile) {
    Work(kLevel);
    Greetings();
    ComeBackAfterAWeek(Way::Started);
    ASSERT_TRUE(person.WaitFor("OfflineRewardsDialog", 10));
    test.Play(2);
    person.PressBack();
    ASSERT_TRUE(person.TapWhenReady("SignInDialog/claimButton"));
    act();
    EXPECT_TRUE(person.Sees("DragonGiftDialog"));
  }
}

TEST_F(ComingBackTest, ALessonThatWasLeftHoldsNothingUp) {
  constexpr int kLevel = 8;
  Start(kLevel);
  Work(kLevel);
  Greetings();
  GameManager::GuideModule().PlayGuide(GuideTypeLaborUnion, true);
  test.Play(2);
  ASSERT_TRUE(GameManager::GuideModule().IsInGuide());
  ComeBackAfterAWeek(Way::Woken);
  EXPECT_THAT(Greetings(), testing::ElementsAre("OfflineRewardsDialog", "SignInDialog", "DragonGiftDialog"));
}

TEST_F(ComingBackTest, GreetingsWaitForSomebodyWhoIsFaster) {
  Start(4);
  Work(4);
  Greetings();
  test.clock.Sleep(server::kDay);
  test.game.ReShowSplash();
  test.Play(1);
  ASSERT_TRUE(test.PlayUntil([] { return Run::Get<Situation>().isInitBuild; }));
  StashDialog::ShowDialog(StashType::Crop);
  EXPECT_THAT(Greetings(), testing::ElementsAre("StashDialog", "SignInDialog"));
}

TEST_F(ComingBackTest, WhoReachesAGreetingsLevelIsGreetedTheNextTime) {
  Start(1);
  test.server.realm.Do([&] { ServerPlayer().Edit<server::SignInCalendar>() = {.taken = 3}; });
  test.game.ReShowSplash();
  test.Play(1);
  ASSERT_TRUE(test.PlayUntil([] { return Run::Get<Situation>().isInitBuild; }));
  StashDialog::ShowDialog(StashType::Crop);  // which would hold greetings up
  test.Play(3);
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, 10}}); });
  person.PressBack();
  EXPECT_THAT(Greetings(), testing::Not(testing::Contains("SignInDialog")));
  EXPECT_EQ(GameManager::PlayerData().Level(), 2);
  ComeBackAfterAWeek(Way::Started);
  EXPECT_THAT(Greetings(), testing::Contains("SignInDialog"));
}

// In a time zone where it is afternoon, so that the day doesn't end within the test.
TEST_F(ComingBackTest, TheDailyGiftGreetsWhenItIsNew) {
  const char* known = std::getenv("TZ");
  const std::string zone = known ? known : "";
  setenv("TZ", "WEST8", true);
  Start(30);
  Work(30);
  Greetings();
  ComeBackAfterAWeek(Way::Started);
  EXPECT_THAT(Greetings(), testing::Contains("DragonGiftDialog"));
  test.clock.Sleep(3 * server::kHour);
  test.game.ReShowSplash();
  test.Play(1);
  ASSERT_TRUE(test.PlayToHome());
  EXPECT_THAT(Greetings(), testing::Contains("DragonGiftDialog"));
  known ? setenv("TZ", zone.c_str(), true) : unsetenv("TZ");
}

TEST_F(ComingBackTest, TheTutorialGoesOnBehindTheCalendar) {
  test.game.Start();
  ASSERT_NO_FATAL_FAILURE(Arrive());
  const auto isWithTheCows = [] { return GameManager::NewGuideModule().IsinNewGuide(GuideTypeForCowNew); };
  for (int steps = 0; steps < 60 && !isWithTheCows(); ++steps) {
    Follow();
    test.Play(2.5);
  }
  ASSERT_TRUE(isWithTheCows()) << Diary();
  ComeBackAfterAWeek(Way::Started);
  EXPECT_THAT(Greetings(), testing::ElementsAre("SignInDialog"));
  EXPECT_TRUE(isWithTheCows());
  for (int steps = 0; steps < 20 && isWithTheCows(); ++steps) {
    test.Play(2.5);
    Follow();
  }
  EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(GuideTypeForCowNew)) << Diary();
}

}  // namespace
}  // namespace game
