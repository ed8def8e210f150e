// The lessons on orders end for good, whichever way the player has done what they teach.
#include "game/orders/HomeOrderPanel.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

// Starts with chosen lessons unlearned, does something that amounts to learning them, and checks
// that they are over and no arrow remains. The ways are a table inside one parameterized test, and
// each runs as a test of its own, picked by its index. AskForWheat decides whether the first card
// can be sent, which decides what a tap on it does. The last test shows the opposite: a lesson
// that lost its occasion is not learned and comes back.
constexpr int kWayCount = 8;

class OrderLessonsTest : public Trader {
 protected:
  // Makes these lessons unfinished, and all others finished.
  static void Unlearn(const std::vector<int>& lessons) {
    // Builds the answer that lists unfinished lessons and hands it straight to the guide module,
    // without asking the server.
    ws::GetUserAssetResp state;
    state.add_guidelist()->set_module(GuideTypeForHarvest);  // the switch of them all
    for (const int lesson : lessons) state.add_guidelist()->set_module(lesson);
    GameManager::GuideModule().SetGuideUnDoneList(state);
  }
  // The first card asks for more wheat than there is, or for less.
  void AskForWheat(bool isThere) {
    Have(kWheat, 5);
    // With 5 in stock, an order for 2 can be sent and one for 9 cannot.
    Asking(*HomeOrderPanel::ActiveOrders().front(), {{kWheat, isThere ? 2 : 9}});
  }
  void TapCard() {
    test.Play(1);  // until what it asks for has been seen
    // The card is tapped by its position, as the first child of the panel.
    person.TapAt(Box::Of(person.Find("homeOrderPanel")->Children().First())->OnScreen().Center());
    test.Play(1);
  }
  void OpenCard() {
    // The order must lack something: a tap on a card that can be sent would send it instead of
    // opening the bubble.
    AskForWheat(false);
    TapCard();
    ASSERT_TRUE(person.Sees("HomeOrderBubble"));
  }
};

class WaysToLearnOfOrders : public OrderLessonsTest, public testing::WithParamInterface<int> {};

TEST_P(WaysToLearnOfOrders, EachWayOfDoingWhatTheyTeachEndsThem) {
  const struct {
    std::string_view way;
    std::vector<int> lessons;
    std::function<void()> deed;
  } kWays[] = {
      {"looks what an order lacks and closes the card",
       {GuideTypeGetTrading},
       [this] {
         OpenCard();
         person.TapAt({1000, 300});
       }},
      {"goes for what an order lacks",
       {GuideTypeGetTrading},
       [this] {
         OpenCard();
         Tap("HomeOrderBubble/goBtn");
       }},
      {"has read that somebody needs something, and does something else",
       {GuideTypeGetTrading},
       [this] {
         AskForWheat(false);
         // Makes sure that the lesson was really showing, or its end after ten seconds would prove
         // nothing.
         EXPECT_TRUE(GameManager::NewGuideModule().IsinNewGuide(GuideTypeGetTrading));
         test.Play(10);
       }},
      {"has read that an order can be sent, and keeps the goods",
       {GuideTypeSubTrading},
       [this] {
         AskForWheat(true);
         EXPECT_TRUE(GameManager::NewGuideModule().IsinNewGuide(GuideTypeSubTrading));
         test.Play(10);
       }},
      {"sends an order from its card",
       {GuideTypeForTradingNew, GuideTypeGetTrading, GuideTypeSubTrading},
       [this] {
         AskForWheat(true);
         TapCard();
       }},
      {"opens the harbor from the home screen", {GuideTypeForHarborNew}, [this] { Tap("harborBtn"); }},
      {"is led to the harbor", {GuideTypeForHarborNew}, [] { TaskJumps::JumpToHarborBuild(); }},
      {"looks in at the trading post", {GuideTypeActiveTrading}, [this] { Tap("tradingBtn"); }},
  };
  // The count is needed outside the test, where the table is out of reach, so this keeps the two
  // equal when a way is added.
  static_assert(std::size(kWays) == kWayCount);
  const auto& [way, lessons, deed] = kWays[GetParam()];
  Unlearn(lessons);
  deed();
  test.Play(1);
  for (const int lesson : lessons)
    EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(lesson)) << lesson << ": who " << way;
  // Open windows are closed first, so that an arrow still left on the home screen could be seen.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  EXPECT_FALSE(person.Sees("orderArrow")) << "who " << way;
}

TEST_F(OrderLessonsTest, NobodyIsToldToTapACardThatCannotBeSentAnyMore) {
  Unlearn({GuideTypeSubTrading});
  AskForWheat(true);
  ASSERT_TRUE(person.WaitFor("HandInHomeOrder_1/dialogRect"));
  // Every card now asks for 9 of the 5 wheat, so none is left to point at.
  for (const ws::UserOrderInfo* order : HomeOrderPanel::ActiveOrders()) Asking(*order, {{kWheat, 9}});
  // As long as the wait that ends this lesson when the order stays ready, which shows that time
  // alone does not finish it.
  test.Play(10);
  EXPECT_FALSE(person.Sees("HandInHomeOrder_1/dialogRect"));
  EXPECT_TRUE(GameManager::GuideModule().IsGuideUnDo(GuideTypeSubTrading)) << "it has not been learned";
  AskForWheat(true);
  EXPECT_TRUE(person.WaitFor("HandInHomeOrder_1/dialogRect"));
  EXPECT_TRUE(person.Sees("orderArrow"));
}

INSTANTIATE_TEST_SUITE_P(Ways, WaysToLearnOfOrders, testing::Range(0, kWayCount));

}  // namespace
}  // namespace game
