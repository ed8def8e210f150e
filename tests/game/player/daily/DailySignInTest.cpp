// The calendar that greets a player, day after day.
#include "engine/ui/Box.h"
#include "game/config/language/LanguageManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/daily/LandingShowDialogModule.h"
#include "game/player/daily/SignInModule.h"
#include "game/rules/ItemIds.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/features/DailySign.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Brings a level 4 player back to the game on chosen days and checks how the sign-in calendar
// hands out its gifts. A test first sets the server's count through HasTaken, then ComeBackAfter
// moves the clock, shows the splash again and plays until the home screen, where the calendar
// opens if a gift is due. Taken reads the server's record while Gems reads the client's, so a test
// sees both sides of a claim. The clock counts from one fixed start through day_, which makes the
// order of the visits matter.
class DailySignInTest : public testing::Test, public Farm {
 protected:
  DailySignInTest() : Farm(Level{4}) { test.PlayToHome(); }

  // The whole record is replaced, not just its count. That also drops the far-off lastTaken which
  // the sign-in fixture settles and which would keep the calendar away.
  void HasTaken(int rewards) {
    test.server.realm.Do([&] { ServerPlayer().Edit<server::SignInCalendar>() = {.taken = rewards}; });
  }
  int Taken() { return ServerPlayer().Get<server::SignInCalendar>().taken; }
  // Days add up in day_ and the clock is set from kStart, so the seconds played during a visit
  // don't pile up. Visits after 1 and then 2 days land on kStart plus 3 days, and 0 comes back on
  // the same day.
  void ComeBackAfter(int days) {
    test.clock.SetUtc(kStart + double((day_ += days) * server::kDay));
    test.game.ReShowSplash();
    test.Play(1);
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
  }
  static int Gems() { return GameManager::PlayerData().GetItemNum(kDiamondKey); }

  int day_ = 0;
};

TEST_F(DailySignInTest, SevenDaysFillAPageAndAMissedDayCostsNothing) {
  HasTaken(0);
  const int gems = Gems();
  std::string promised;
  for (int day = 1; day <= 7; ++day) {
    // The fourth visit skips a day, so the clock stands at days 1, 2, 3, 5, 6, 7 and 8 while the
    // count still rises by one each time.
    ComeBackAfter(day == 4 ? 2 : 1);
    // The tip read at the end of the last visit has to name the amount that today's cell shows.
    // The first day has no tip before it.
    if (const std::string amount = fmt::format("day{}/amountText", day); day > 1 && person.Sees(amount))
      EXPECT_THAT(promised, testing::EndsWith(" " + person.Read(amount)));
    EXPECT_EQ(person.Read("SignInDialog/daysText"), fmt::format("Gifts collected so far: {}", day - 1));
    EXPECT_GT(Box::Of(person.Find("day1/rewardIcon"))->Size().x, 100);
    if (day == 3) Album::Add("sign-in");
    // Odd days use the large button and even days the cell itself, so both ways of claiming are
    // covered.
    ASSERT_TRUE(person.Tap(day % 2 ? "SignInDialog/claimButton" : fmt::format("day{}/rewardButton", day)));
    person.Wait(1.5);
    EXPECT_EQ(person.Sees("CloverChestAnimDialog"), day == 7);
    if (day == 7) Album::Add("sign-in-chest");
    person.Wait(2);
    // The chest has to be closed by hand before the buttons of the home screen can be reached
    // below.
    if (day == 7) ASSERT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
    person.Wait(0.5);
    EXPECT_EQ(Taken(), day);
    EXPECT_EQ(Differences(), "");
    // Its tab is locked still, and says what there is to come back for.
    Tap("taskButton/button");
    Tap("dailyTakToggle");
    promised = person.Read("TipManager/textDescrip");
    EXPECT_THAT(promised, testing::HasSubstr("Your gift tomorrow: "));
    GameManager::UIModule().CloseAllDialogs();
  }
  EXPECT_EQ(Gems(), gems + 5 + 3 + 10);
  ComeBackAfter(0);
  EXPECT_FALSE(person.Sees("SignInDialog"));
}

// Here the splash isn't shown again: the clock steps on under a running game, and the calendar has
// to open by itself.
TEST_F(DailySignInTest, AGameThatStaysOpenGetsEachDaysGift) {
  HasTaken(0);
  ComeBackAfter(1);
  for (int day = 1; day <= 4; ++day) {
    ASSERT_TRUE(person.WaitFor("SignInDialog/claimButton", 30)) << "day " << day;
    person.Wait(1.2);
    ASSERT_TRUE(person.Tap("SignInDialog/claimButton"));
    person.Wait(4);
    EXPECT_EQ(Taken(), day);
    test.clock.Step(server::kDay);
    test.Play(2);
  }
}

TEST_F(DailySignInTest, LeavingWhileTheChestOpensTakesItOnce) {
  // Twenty gifts are two full pages of seven and six more, so the next one is a seventh, the kind
  // that comes with a chest.
  HasTaken(20);  // beyond the pages that the sheet has
  const int gems = Gems();
  ComeBackAfter(1);
  // This cell isn't today's, so a tap only tells what it holds. The count is still 20 after Back
  // is pressed.
  ASSERT_TRUE(person.Tap("day2/rewardButton"));
  person.Wait(0.4);
  EXPECT_THAT(person.Read("CommonInfoBubble/desText"), testing::EndsWith(" x5"));
  LanguageManager::SelectLang("zh");
  Album::Add("sign-in-zh");
  person.PressBack();
  person.Wait(0.5);
  EXPECT_EQ(Taken(), 20);
  // Back on the calendar doesn't forgo the gift: the chest follows, and Back closes that too. The
  // count goes from 20 to 21 and the gems rise by 10 once.
  for (const char* window : {"SignInDialog", "CloverChestAnimDialog"}) {
    ASSERT_TRUE(person.WaitFor(window));
    person.PressBack();
    person.Wait(2);
  }
  EXPECT_EQ(Taken(), 21);
  EXPECT_EQ(Gems(), gems + 10);

  test.critic.Tolerate("317");
  // A second request on the same day goes straight to the server, past the window, and must leave
  // the count alone.
  WebsocketClient::SendEvent("activity.daily.sign", ws::GetDailySignRewardReq());
  person.Wait(1);
  EXPECT_EQ(Taken(), 21);
  EXPECT_EQ(Differences(), "");
}

TEST_F(DailySignInTest, AGiftThatIsTakenOnADeadLineIsKept) {
  HasTaken(0);
  ComeBackAfter(1);
  const int gems = Gems();
  test.critic.Tolerate("");
  test.web.faults.deaf = true;
  ASSERT_TRUE(person.Tap("SignInDialog/claimButton"));
  person.Wait(3);
  test.web.Cut();
  // The fault lasts until the line has been cut, so the claim is made wholly under it, and
  // reconnecting happens without it.
  test.web.faults = {};
  ASSERT_TRUE(person.WaitFor("ReConnectDialog/confirmButton"));
  person.Wait(0.5);
  ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
  person.Wait(4);
  EXPECT_EQ(Taken(), 1);
  // Whole gems above gems - 1 means no fewer than before: the first gift needn't bring any, but
  // none may be lost.
  EXPECT_GT(Gems(), gems - 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(DailySignInTest, GreetingsTakeTurnsByKeyAndLevel) {
  HasTaken(0);
  ComeBackAfter(1);
  std::string turns;
  // Each greeting writes its letter when it is asked, also if it then declines to show, so the
  // string records who was asked and in what order.
  const auto add = [&](char name, int key, int level, bool shows) {
    GameManager::LandingShowDialogModule().RegisterFirstLandingShowDialog(
        [&turns, name, shows] { return turns += name, shows; }, key, level);
  };
  // They are registered out of order on purpose. By key the order is a, x, b, c, and x needs level
  // 50, which this player is far from.
  add('c', -1, 1, true);
  add('a', -4, 1, false);
  add('x', -3, 50, true);
  add('b', -2, 1, true);
  LandingShowDialogModule::SendLandingDialogCloseEvent();
  EXPECT_EQ(turns, "") << "the calendar is still open";
  ASSERT_TRUE(person.Tap("SignInDialog/CloseButton"));
  person.Wait(20);
  EXPECT_EQ(turns, "") << "first the player has some minutes for their island";
  test.clock.Step(180);
  person.WaitUntil([&] { return !turns.empty(); }, 20);
  // The first greeting declines, so the turn passes on at once to b, which shows and ends the
  // round. The last one has to wait for a later round.
  EXPECT_EQ(turns, "ab");
  person.Wait(20);
  EXPECT_EQ(turns, "abc");
}

}  // namespace
}  // namespace game
