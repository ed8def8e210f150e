// Somebody comes back after a week. All that has waited for them shows up by itself, one thing after the
// other, and nothing of it gets in the way of a lesson.
#include <gmock/gmock.h>

#include "game/player/NewPlayerData.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/InitGameModule.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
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
  // The game isn't started here, because Start() has to sign the player up at the wanted level
  // first. The tutorial's test starts it without that.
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
      // Goes by the level that an NPC's first stage asks for, and hires whoever is within reach.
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
    // The order matters: the game is paused before its line is cut, and the server runs once to
    // take note of that, before the time jumps. Eight days make sure that a full week has passed.
    // Only Way::Started shows the splash again; a woken game has to find its own way back.
    Run::Get<World>().Pause(true);
    test.web.Cut();
    test.server.Update();
    test.clock.Sleep(8 * server::kDay);
    Run::Get<World>().Pause(false);
    if (way == Way::Started) test.game.ReShowSplash();
    test.Play(1);
    ASSERT_TRUE(test.PlayToHome());
  }

  // Closes the windows that open by themselves, until no more come for a while. Returns their names.
  std::vector<std::string> Greetings() {
    constexpr double kToRead = 2, kPatience = 15;
    const UIModule& ui = GameManager::UIModule();
    std::vector<std::string> greetings;
    // Counts 0.05 for each frame, so 300 frames without a window end the search. Each window that
    // is closed starts the count again.
    for (double left = kPatience; left > 0; left -= 0.05) {
      test.Frame();
      // The message is only put together when the check fails, that is with two or more windows
      // open, so there is a top one to name.
      EXPECT_LE(ui.GetDiaLogCount(), 1) << ui.GetTopDialog()->object->name << " on top of something";
      EXPECT_FALSE(ui.HasDialogOpen() && GameManager::GuideModule().IsInGuide())
          << ui.GetTopDialog()->object->name << " during lesson "
          << GameManager::GuideModule().GetCurrentGuideId();
      if (!ui.HasDialogOpen()) continue;
      const UI::Dialog* greeting = ui.GetTopDialog();
      // Copies the name while the window is still open. After that the pointer is only compared,
      // to see that another window or none is on top.
      greetings.push_back(greeting->object->name);
      test.Play(kToRead);
      person.PressBack();
      test.PlayUntil([&] { return ui.GetTopDialog() != greeting; }, 2);
      left = kPatience;
    }
    return greetings;
  }
  // The same, with minutes between in which the player does nothing.
  std::vector<std::vector<std::string>> GreetingsInTurn() {
    constexpr double kMinutes = 180;
    std::vector<std::vector<std::string>> turns;
    // Each turn holds what opened in one go, with three minutes before the next. The first turn
    // without any window ends the loop and isn't kept.
    for (std::vector<std::string> now; !(now = Greetings()).empty(); test.clock.Step(kMinutes))
      turns.push_back(now);
    return turns;
  }
};

TEST_F(ComingBackTest, OneWindowGreetsWhenEverythingIsDueAndEachOtherLeavesSomeMinutes) {
  constexpr int kLevel = 30;
  Start(kLevel);
  for (const Way way : {Way::Woken, Way::Started}) {
    Work(kLevel);
    // Uses up what is due already, so that the turns below come from the week away alone.
    GreetingsInTurn();  // of that day
    ComeBackAfterAWeek(way);
    const auto turns = GreetingsInTurn();
    ASSERT_FALSE(turns.empty());
    // Sign-in, rewards and gift in three turns of one pass; two of them in the same turn fail,
    // even if they open one after the other.
    EXPECT_THAT(turns, testing::Each(testing::SizeIs(1)));
    EXPECT_THAT(turns[0], testing::ElementsAre("SignInDialog")) << "the only one that nothing else leads to";
    for (const char* other : {"OfflineRewardsDialog", "DragonGiftDialog"})
      EXPECT_THAT(turns, testing::Contains(testing::ElementsAre(other)));
    EXPECT_FALSE(ServerPlayer().Get<server::Leagues>().results.empty()) << "the league is over, too";
    EXPECT_EQ(Differences(), "");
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
  // A woken game keeps its state, so the lesson could still be running. Greetings() fails on a
  // window that opens during a lesson, so the lesson has to be over before the calendar shows up.
  ComeBackAfterAWeek(Way::Woken);
  EXPECT_THAT(Greetings(), testing::ElementsAre("SignInDialog"));
}

TEST_F(ComingBackTest, GreetingsWaitForSomebodyWhoIsFaster) {
  Start(4);
  Work(4);
  Greetings();
  test.clock.Sleep(server::kDay);
  test.game.ReShowSplash();
  test.Play(1);
  // Stops as soon as the island is built instead of waiting for PlayToHome(), so that the player's
  // own window opens before the first greeting.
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
  // The player reaches level 2 while the stash is still open, so the greetings of this start are
  // yet to come. Even so, the calendar must wait for the next one.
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
  // Copied, because setenv() may overwrite the text that getenv() points to.
  const std::string zone = known ? known : "";
  // In this notation the number is counted westwards, so the zone is 8 hours behind UTC: 22:00
  // there is 14:00 here.
  setenv("TZ", "WEST8", true);
  Start(30);
  Work(30);
  GreetingsInTurn();
  ComeBackAfterAWeek(Way::Started);
  EXPECT_THAT(GreetingsInTurn(), testing::Contains(testing::ElementsAre("DragonGiftDialog")));
  test.clock.Sleep(3 * server::kHour);
  test.game.ReShowSplash();
  test.Play(1);
  ASSERT_TRUE(test.PlayToHome());
  EXPECT_THAT(GreetingsInTurn(), testing::Contains(testing::ElementsAre("DragonGiftDialog")));
  // Puts the zone back, or removes it if there was none, since it holds for the whole process and
  // so for the tests that follow.
  known ? setenv("TZ", zone.c_str(), true) : unsetenv("TZ");
}

TEST_F(ComingBackTest, TheTutorialGoesOnBehindTheCalendar) {
  test.game.Start();
  ASSERT_NO_FATAL_FAILURE(Arrive());
  const auto isWithTheCows = [] { return GameManager::NewGuideModule().IsinNewGuide(GuideTypeForCowNew); };
  // The limit keeps a tutorial that is stuck from running forever: 60 steps of 2.5 seconds, then
  // the check below fails and prints the diary.
  for (int steps = 0; steps < 60 && !isWithTheCows(); ++steps) {
    Follow();
    test.Play(2.5);
  }
  ASSERT_TRUE(isWithTheCows()) << Diary();
  ComeBackAfterAWeek(Way::Started);
  EXPECT_THAT(Greetings(), testing::ElementsAre("SignInDialog"));
  // The calendar has come and gone, and the lesson must still be the same one, ready to be
  // followed to its end.
  EXPECT_TRUE(isWithTheCows());
  for (int steps = 0; steps < 20 && isWithTheCows(); ++steps) {
    test.Play(2.5);
    Follow();
  }
  EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(GuideTypeForCowNew)) << Diary();
}

}  // namespace
}  // namespace game
