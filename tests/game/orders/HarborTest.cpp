// The ships, by a player's taps.
#include "engine/core/EventBus.h"
#include "engine/platform/Window.h"
#include "engine/scene/World.h"
#include "engine/ui/Growth.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ProgDataModule.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/items/OrderMaterialPopup.h"
#include "game/items/ProductSourceDialog.h"
#include "game/orders/ConfirmCostDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/RewardCardDialog.h"
#include "game/orders/TrainVisibilityController.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/Worth.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/TaskJumps.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/Words.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/features/Tracks.h"
#include "server/features/Warehouse.h"
#include "server/neighbours/Habits.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

// Plays the ships from the harbor window, mostly by taps, against the server that the fixture
// brings along. Loading goes crate by crate or all at once; a full ship leaves, its reward cards
// are turned, and it comes back later with a new order. `SetUp` gives five wheat and two eggs
// against a ship that asks for seven wheat and two eggs, so its last crate stays two wheat short
// unless a test gives more. `ship` is the order as it was then, and `Now(ship)` must be asked for
// its present state. The last test stands apart and checks the arithmetic of a reward track.
class HarborTest : public Trader {
 protected:
  void SetUp() override {
    Trader::SetUp();
    Have(kWheat, 5);
    Have(kEgg, 2);
    // The numbers of a crate are the goods and the experience it brings: the first takes 3 wheat
    // for 2 points. After the first two crates 5 - 3 = 2 wheat are left, while the third asks for
    // 4.
    ship = Asking(Order(OrderType::Train, 0), {{kWheat, 3, 2}, {kEgg, 2, 5}, {kWheat, 4, 3}});
  }
  // The first tap opens the crate's bubble and the second sends the goods. If they don't suffice,
  // the window that offers the missing ones opens instead.
  void Load(int crate) {
    Tap(fmt::format("crate{}/button", crate));
    Tap("HarborSlotBubble/sendBtn");
  }
  // Works for any number of cards, since the first one turns them all. It waits for the button,
  // which comes only after that.
  void TurnCards() {
    Tap("RewardCardDialog/card0/drawButton");
    ASSERT_TRUE(person.WaitFor("RewardCardDialog/collectBtn")) << "one tap turns them all";
    Tap("RewardCardDialog/collectBtn");
  }
  // The ship's model on the island, or null as long as that berth has no ship.
  static Object* Model(int index) {
    return GameManager::TrainWindowModule().GetTrainVisibilityController()->ShipAt(index);
  }

  // A copy that doesn't follow what happens later.
  ws::UserOrderInfo ship;
};

// The whole round of one ship: two crates from the player's goods, the third with bought ones, the
// cards, the voyage and the return.
TEST_F(HarborTest, AShipIsLoadedCrateByCrateSailsAndComesBack) {
  const ItemConf reward = ToItemConf(ship.rewardslot(0));
  const int had = Count(reward.id);
  LookAt(places::kBerths[0].place + Vec3(-8, 0, 2));
  album.Add("harbor-island");
  Tap("harborBtn");
  Load(0);
  Picture("harbor");
  Load(1);
  Load(2);
  Tap("OrderMaterialPopup/buy");
  // The two wheat left over and the two bought ones all go into the last crate, so nothing
  // remains.
  EXPECT_EQ(std::vector({Count(kDiamondKey), Count(kWheat), Count(kEgg)}), std::vector({198, 0, 0}));
  // Pressing Back while the ship leaves must neither close the harbor nor lose the cards.
  person.PressBack();
  ASSERT_TRUE(person.WaitFor("RewardCardDialog"));
  EXPECT_TRUE(person.Sees("HarborDialog")) << "it stays while the ship leaves";

  test.Play(1);
  person.PressBack();
  test.Play(1.2);
  Picture("harbor-cards");
  EXPECT_TRUE(person.Sees("RewardCardDialog")) << "that has only turned the cards";
  // Here a tap on a card collects, because Back has turned them before. In `TurnCards` the same
  // tap does the turning.
  Tap("RewardCardDialog/card0/drawButton");
  EXPECT_FALSE(person.Sees("RewardCardDialog")) << "once they are seen, any tap collects them";
  EXPECT_EQ(Count(reward.id), had + reward.num);
  Picture("harbor-at-sea");
  test.Play(20);
  EXPECT_FALSE(Model(0)->Active());

  // Skips the rest of the voyage. The ship must be back with a new order whose crates aren't
  // filled.
  Skip(SecondsLeft(Now(ship)));
  EXPECT_TRUE(person.Sees("crate3") && Model(0)->Active());
  EXPECT_FALSE(IsFull(Now(ship)));
  Tap("HarborDialog/CloseButton");
  EXPECT_FALSE(person.Sees("HarborDialog"));
}

// While one bubble is open, a tap on another crate must move it there at once and not merely close
// it.
TEST_F(HarborTest, ATapOnAnotherCrateMovesTheBubbleThere) {
  Tap("harborBtn");
  // Noted before the first bubble opens, so that the taps need not look for buttons that it may
  // cover.
  std::vector<Vec2> crates;
  for (int i = 0; i < ship.slots_size(); ++i)
    crates.push_back(Box::Of(person.Find(fmt::format("crate{}/button", i)))->OnScreen().Center());
  const auto click = [&](Vec2 at) {
    Run::Get<Input>().Push(InputEvent::Mouse(at, true));
    Run::Get<Input>().Push(InputEvent::Mouse(at, false));  // both in one slow frame
  };
  for (const bool byMouse : {false, true}) {
    // The words give what is held and what is needed. Nothing is sent, so the wheat stays at 5
    // throughout.
    for (const auto& [crate, words] : {std::pair{0, "Wheat: 5/3"}, {1, "Eggs: 2/2"}, {2, "Wheat: 5/4"}}) {
      byMouse ? click(crates[size_t(crate)]) : person.TapAt(crates[size_t(crate)]);
      test.Play(0.4);
      EXPECT_EQ(person.Read("HarborSlotBubble/itemNumberText"), words) << "by mouse: " << byMouse;
    }
  }
  // Quick hands leave one open, too.
  for (const Vec2 crate : crates) {
    person.TapAt(crate);
    test.Play(0.2);
  }
  test.Play(0.5);
  // Back closes the bubble alone; the window beneath it stays.
  person.PressBack();
  EXPECT_FALSE(person.Sees("HarborSlotBubble"));
  EXPECT_TRUE(person.Sees("HarborDialog"));
}

// The cards lie over the harbor, so the first tap at the place of its cross closes only them, and
// the second reaches the cross itself. That must hold for quick and slow hands alike.
TEST_F(HarborTest, TwoTapsOnItsCrossCloseTheCardsAndTheHarbor) {
  for (const double pause : {0.3, 0.5, 0.8, 1.5}) {
    SCOPED_TRACE(pause);
    Tap("harborBtn");
    const Vec2 cross = Box::Of(person.Find("HarborDialog/CloseButton"))->OnScreen().Center();
    // Shown directly, without loading a ship, since only the taps matter here.
    RewardCardDialog::ShowDialog({.rewards = {{kEgg, 2}}});
    Tap("RewardCardDialog/card0/drawButton");
    ASSERT_TRUE(person.WaitFor("RewardCardDialog/collectBtn"));
    test.Play(0.4);
    person.TapAt(cross);
    test.Play(pause);
    EXPECT_FALSE(person.Sees("RewardCardDialog"));
    person.TapAt(cross);
    test.Play(0.5);
    EXPECT_FALSE(person.Sees("HarborDialog"));
    // Clears the screen for the next pause even if one of the checks has failed.
    GameManager::UIModule().CloseAllDialogs();
    test.Play(1);
  }
}

// Goods that didn't fit the warehouse can fill a crate without being bought.
TEST_F(HarborTest, MissingGoodsAreTakenOutOfTheTemporaryStoreByTwoTaps) {
  test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{kWheat, 5000}}); });
  // One wheat against the three that the first crate asks for leaves two missing, and just these
  // are offered: 1 + 2 = 3 afterwards.
  Have(kWheat, 1);
  Tap("harborBtn");
  Load(0);
  ASSERT_EQ(person.Read("OrderMaterialPopup/jump"), "Take it out");
  Tap("OrderMaterialPopup/jump");
  EXPECT_EQ(person.Read("stashHelp/count"), "X2") << "so many are missing";
  Picture("harbor-store");
  Tap("stashHelp/backButton");
  EXPECT_EQ(Count(kWheat), 3);
  EXPECT_FALSE(person.Sees("StashDialog") || person.Sees("OrderMaterialPopup"));
  EXPECT_TRUE(person.Sees("HarborDialog"));
  // Taking the goods out doesn't load the crate; the player sends it once more.
  Load(0);
  EXPECT_TRUE(IsFilled(StateOf(Now(ship).slots(0))));
}

// The client holds the reward before the cards are shown, but the number in the window must not
// give it away.
TEST_F(HarborTest, WhatAShipBringsIsCountedWhenItsCardsAreTurned) {
  Have(kWheat, 7);
  Have(kMaterialCoinKey, 10);
  test.server.realm.Do([&] {
    server::Order& own = server::EditOrder(ServerPlayer(), ship.orderid());
    // Each of the three crates brings 5, so 10 held become 25.
    own.rewards.assign(own.goods.size(), {kMaterialCoinKey, 5});
    server::TellOrder(ServerPlayer(), own);
  });
  test.Play(0.3);
  Tap("harborBtn");
  ASSERT_TRUE(person.Tap("oneStowageButton"));
  // From here on the client's own count is 25, while the window has to go on showing 10 until the
  // cards have been turned.
  ASSERT_TRUE(test.PlayUntil([] { return Count(kMaterialCoinKey) == 25; }, 3));
  // At most 200 steps of 0.05 seconds, thus ten seconds, in which the number is read again and
  // again until the cards are there.
  for (int frame = 0; frame < 200 && !GameManager::UIModule().IsDialogOpen("RewardCardDialog"); ++frame) {
    test.Play(0.05);
    ASSERT_EQ(person.Read("HarborDialog/buildCoinText"), "10");
  }
  TurnCards();
  EXPECT_FALSE(
      Run::Get<ResourceAnimController>().GetResourceBar(ResourceSidebarType::MaterialCoin)->object->Active())
      << "the harbor counts them";
  test.Play(0.5);
  EXPECT_EQ(person.Read("HarborDialog/buildCoinText"), "25");
}

// One tap opens every chest that is ready, and each is answered on its own. An answer must not set
// the purse back to a number from before the others.
TEST_F(HarborTest, NoAnswerTakesAwayWhatItsOtherChestsBring) {
  test.server.realm.Do([&] { server::AdvanceTrack(ServerPlayer(), "planeTask", 1000); });
  Tap("harborBtn");
  const int before = Count(kCoinKey);
  std::vector<int> seen;
  // Notes the coins at each change. If one answer undid another, the list would fall somewhere and
  // not be sorted.
  const auto counts = Subscribe<PlayerDataChangeEvent>(
      [&](const PlayerDataChangeEvent&) { seen.push_back(Count(kCoinKey)); });
  Tap(fmt::format("progRewardPanel/chest{}/button",
                  GameManager::ProgDataModule().GetCanRewardIndex(ProgKey::planeTask)));
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn"));
  // With a single answer there would be nothing to mix up.
  ASSERT_GT(test.server.game.answered["activity.prog.claim"], 1);
  EXPECT_TRUE(std::ranges::is_sorted(seen)) << testing::PrintToString(seen);
  const std::string together = person.Read("CloverChestAnimDialog/amount");
  Tap("CloverChestAnimDialog/exitBtn");
  test.Play(3);
  // The window shows one sum for all chests, which must be what the purse has gained.
  EXPECT_EQ(fmt::format("x{}", Count(kCoinKey) - before), together);
  const auto* purse = Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar);
  EXPECT_EQ(purse->number->text, std::to_string(Count(kCoinKey)));
}

// The first round is refused and the second granted, so the same chests must still be there to be
// opened.
TEST_F(HarborTest, RefusedChestsLeaveNothingInThePurseAndCanBeOpenedAgain) {
  test.critic.Expect("refused for a test");
  test.server.realm.Do([&] { server::AdvanceTrack(ServerPlayer(), "planeTask", 1000); });
  Tap("harborBtn");
  const int before = Count(kCoinKey);
  const auto* purse = Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar);
  for (const bool isRefused : {true, false}) {
    SCOPED_TRACE(isRefused);
    if (isRefused) test.server.game.refused["activity.prog.claim"] = NetWorkErrorCode::StateError;
    const int waiting = GameManager::ProgDataModule().GetCanRewardIndex(ProgKey::planeTask);
    ASSERT_GT(waiting, 0);
    Tap(fmt::format("progRewardPanel/chest{}/button", waiting));
    test.Play(4);
    // Lifts the refusal, so that the second round is answered as usual.
    test.server.game.refused.clear();
    if (person.Sees("CloverChestAnimDialog/exitBtn")) Tap("CloverChestAnimDialog/exitBtn");
    test.Play(4);
    // The coins stay the same exactly when the round was refused, and must change when it was not.
    EXPECT_EQ(Count(kCoinKey) == before, isRefused);
    EXPECT_EQ(Count(kCoinKey), server::CountItem(ServerPlayer(), kCoinKey));
    EXPECT_EQ(purse->number->text, std::to_string(Count(kCoinKey)));
  }
}

// The cards can be collected before the server has answered. When the coins fly and the answer
// comes afterwards, the bar may only rise.
TEST_F(HarborTest, CardsThatTheServerHasNotCountedYetTakeNothingFromTheBar) {
  Have(kWheat, 20);
  for (const bool isWhole : {true, false}) {
    SCOPED_TRACE(isWhole ? "the whole ship" : "its last crate");
    Have(kCoinKey, 500);
    // Cuts the order down to one crate, so that a single load fills the ship and 300 coins are all
    // it brings.
    test.server.realm.Do([&] {
      server::Order& own = server::EditOrder(ServerPlayer(), ship.orderid());
      own.goods = {{kWheat, 1}};
      own.rewards = {{kCoinKey, 300}};
      server::TellOrder(ServerPlayer(), own);
    });
    test.Play(0.3);
    // The second round finds the harbor still open from the first.
    if (isWhole) Tap("harborBtn");
    // The answer takes five seconds, longer than it takes for the cards to come and be turned.
    test.web.faults.delay = 5;
    isWhole ? Tap("oneStowageButton") : Load(0);
    ASSERT_TRUE(person.WaitFor("RewardCardDialog/card0/drawButton", 4));
    ASSERT_TRUE(person.Tap("RewardCardDialog/card0/drawButton"));
    ASSERT_TRUE(person.WaitFor("RewardCardDialog/collectBtn"));
    EXPECT_EQ(Count(kCoinKey), 500) << "the answer is on its way";
    ASSERT_TRUE(person.Tap("RewardCardDialog/collectBtn"));
    int shown = 500;
    for (int frame = 0; frame < 150; ++frame, test.Play(0.03)) {
      const int now = std::stoi(person.Read("ResourceBars/coin/number"));
      // `exchange` keeps the new number and hands back the previous one, so each frame is compared
      // with the one before.
      ASSERT_GE(now, std::exchange(shown, now));
    }
    // 500 held and 300 from the crate. Anything above would have been counted twice.
    EXPECT_EQ(shown, 800);
    test.web.faults.delay = 0;
    // Brings the ship back for the next round.
    Skip(SecondsLeft(Now(ship)));
  }
}

// Goes on from loading all at once to paying for a faster return and to a chest, and ends with the
// next day's track.
TEST_F(HarborTest, AShipIsLoadedAtOnceAndHurriedBackAndAChestPays) {
  Tap("harborBtn");
  // Its place is noted now, because the button for the return is compared with it later, when the
  // ship is gone.
  const Rect loadAll = Box::Of(person.Find("oneStowageButton"))->OnScreen();
  // The first tap loads what is there, and the second offers the two missing wheat.
  Tap("oneStowageButton");
  Tap("oneStowageButton");
  EXPECT_EQ(person.Read("OrderMaterialPopup/items/0/count"), "2");
  Tap("OrderMaterialPopup/buy");
  TurnCards();
  const Rect hurry = Box::Of(person.Find("trainDelivery/finishBtn"))->OnScreen();
  // The button that costs gems must end to the left of where the loading button began, so a finger
  // that keeps tapping there can't hit it.
  EXPECT_LE(hurry.x + hurry.width, loadAll.x) << "who goes on loading ships must not pay for time";

  const int gems = Count(kDiamondKey), price = std::stoi(person.Read("trainDelivery/costText"));
  // This tap only asks. The gems are taken after the confirmation, and then exactly the price
  // shown.
  Tap("trainDelivery/finishBtn");
  EXPECT_EQ(Count(kDiamondKey), gems);
  EXPECT_EQ(person.Find("SlotExpansionDialog/icon")->Get<Image>()->sprite, "ship");
  Tap("SlotExpansionDialog/ok");
  EXPECT_TRUE(person.WaitFor("crate0", 2));
  EXPECT_EQ(Count(kDiamondKey), gems - price);

  const int coins = Count(kCoinKey);
  Tap("chest3/button");
  test.Play(0.6);
  album.Add("chest-opening");
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn"));
  Picture("chest-open");
  EXPECT_EQ(Count(kCoinKey), coins + GivenAMinute(GameManager::PlayerData().Level()));
  // The client already holds the chest's coins here, but the bar must start from the old number
  // and climb to the new one.
  int shown = coins;
  Tap("CloverChestAnimDialog/exitBtn");
  for (int frame = 0; frame < 100; ++frame, test.Play(0.03)) {
    const int now = std::stoi(person.Read("ResourceBars/coin/number"));
    ASSERT_GE(now, std::exchange(shown, now)) << "the bar counts up, and only once they fly";
  }
  EXPECT_EQ(shown, coins + GivenAMinute(GameManager::PlayerData().Level()));

  Skip(server::kDay);
  // The track of the chests begins again on the next day.
  EXPECT_EQ(person.Read("progRewardPanel/sliderText"), "0/20");
}

// One button does two things in turn: it loads all that the goods allow, and offers to buy the
// rest only on a later tap.
TEST_F(HarborTest, WhatIsThereIsLoadedAndTheRestIsOfferedOnlyAfterThat) {
  Phrase said;
  const auto listening = Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said = tip.Message; });
  Tap("harborBtn");
  const auto isGreen = [&] { return !person.Find("oneStowageButton")->Get<Button>()->grey; };
  EXPECT_TRUE(isGreen());
  // The second tap follows after 0.6 seconds, while the crates are still closing, and must not
  // bring up the offer over them.
  Tap("oneStowageButton", 0.6);
  person.TapAgain();
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("OrderMaterialPopup")) << "over the crates that close";
  EXPECT_EQ(said.Str(), "Still missing: wheat ×2");
  Picture("harbor-still-missing");
  const auto isLoaded = [&](int crate) { return IsFilled(StateOf(Now(ship).slots(crate))); };
  EXPECT_TRUE(isLoaded(0) && isLoaded(1) && !isLoaded(2));
  // 5 - 3 wheat and 2 - 2 eggs. The two wheat stay with the player, since a crate takes its whole
  // amount or nothing.
  EXPECT_EQ(std::pair(Count(kWheat), Count(kEgg)), std::pair(2, 0));
  EXPECT_FALSE(isGreen()) << "nothing more can be loaded";
  Tap("oneStowageButton");
  Tap("OrderMaterialPopup/buy");
  TurnCards();
  EXPECT_TRUE(Waits(Now(ship)));
}

// Closing the offer must also forget the crate it was meant for.
TEST_F(HarborTest, ADeclinedPurchaseLoadsNothingLater) {
  Have(kEgg, 0);
  Tap("harborBtn");
  Load(1);
  Tap("OrderMaterialPopup/CloseButton");
  // Buys the same two eggs for no crate at all. If the first request were still waiting, it would
  // now load the crate.
  OrderMaterialPopup::ShowDialog({.itemList = {{kEgg, 2}}});
  Tap("OrderMaterialPopup/buy");
  EXPECT_EQ(StateOf(Now(ship).slots(1)), OrderCommonState::Idle);
}

// A crate filled by a friend counts as full only after the player has thanked them, and until then
// the ship stays.
TEST_F(HarborTest, TheLastCrateIsAFriendsAndTheShipWaitsForTheThanks) {
  Tap("harborBtn");
  Load(0);
  Load(1);
  Tap("crate2/button");
  Picture("harbor-bubble");
  Tap("askHelpBtn");
  Skip(kNeighbourComes);
  ASSERT_TRUE(person.WaitFor("crate2/mailTag"));
  Picture("harbor-helped");
  EXPECT_FALSE(Waits(Now(ship)));
  Tap("crate2/mailTag");
  TurnCards();
  EXPECT_TRUE(Waits(Now(ship)));
  // Only the first crate took wheat from the player: 5 - 3 = 2. The friend's four cost nothing.
  EXPECT_EQ(Count(kWheat), 2);
}

// The goods leave the screen before the answer comes, so a refusal has to bring them all back and
// leave the window usable.
TEST_F(HarborTest, ARefusedLoadingLosesNothingAndTheWindowCloses) {
  Have(kWheat, 7);
  const std::string before = OfClient();
  test.server.game.refused["order.slot.multi.place"] = 317;
  Tap("harborBtn");
  Tap("oneStowageButton");
  test.Play(4);
  EXPECT_EQ(OfClient(), before);
  Tap("HarborDialog/CloseButton");
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
}

// The line is cut between opening the bubble and sending, so it is open whether the crate gets
// loaded. Goods and reward must follow the same outcome.
TEST_F(HarborTest, AShipLoadedOverACutLineIsPaidAtMostOnce) {
  Have(kWheat, 7);
  const int exp = Count(kExpKey);
  Tap("harborBtn");
  Tap("crate0/button");
  test.web.Cut();
  person.Tap("HarborSlotBubble/sendBtn");
  // The question about the lost line may or may not appear, and both ways are allowed.
  if (person.WaitFor("ReConnectDialog", 3)) Tap("ReConnectDialog/confirmButton");
  test.Play(5);
  const bool isLoaded = IsFilled(StateOf(Now(ship).slots(0)));
  // Either loaded, with 7 - 3 = 4 wheat and 2 points more, or not, with everything as before.
  EXPECT_EQ(std::pair(Count(kWheat), Count(kExpKey)), std::pair(isLoaded ? 4 : 7, exp + (isLoaded ? 2 : 0)));
}

// The answer may take hours in a tunnel, and whoever comes back to the harbor still sees the full ship there.
TEST_F(HarborTest, AFullShipIsNotSentTwice) {
  Have(kWheat, 7);
  Tap("harborBtn");
  Load(0);
  Load(1);
  // Holds back the answer to the last crate for twelve seconds, so that the harbor can be closed
  // and opened again before it arrives.
  test.web.faults.delay = 12;
  Load(2);
  test.Play(0.1);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(2);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  Tap("harborBtn");
  test.Play(2);
  // The client sees a full ship that hasn't left and offers to send it off. Pressing this while
  // the first request is on its way must not send it twice.
  ASSERT_EQ(person.Read("oneStowageButton"), LanguageHelper::Text("harbor_send_off"));
  person.Tap("oneStowageButton");
  // Well beyond the delay, so that the answers have come by now.
  test.Play(30);
  EXPECT_TRUE(Waits(Now(ship)));
}

// The cards come up after the question about the line, but must not cover it, or the player
// couldn't reconnect.
TEST_F(HarborTest, TheCardsLieBehindTheQuestionAboutALostLine) {
  Have(kWheat, 7);
  Tap("harborBtn");
  ASSERT_TRUE(person.Tap("oneStowageButton"));
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::TrainWindowModule().IsAnim(); }, 5)) << "it leaves";
  // Cut while the ship is leaving, so the question is there first and the cards follow.
  test.web.Cut();
  ASSERT_TRUE(person.WaitFor("ReConnectDialog", 0.9));
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::UIModule().IsDialogOpen("RewardCardDialog"); }, 3));
  test.Play(0.5);
  EXPECT_EQ(GameManager::UIModule().GetTopDialog()->Name(), "ReConnectDialog");
  Tap("ReConnectDialog/confirmButton");
  test.Play(5);
  EXPECT_TRUE(Waits(Now(ship)));
  EXPECT_FALSE(GameManager::UIModule().IsDialogOpen("ReConnectDialog"));
}

// Loading all closes the crates one after another. One whose turn is still to come must not offer
// its bubble any more.
TEST_F(HarborTest, ACrateThatIsAboutToCloseOffersNothingMore) {
  Have(kWheat, 7);
  Tap("harborBtn");
  ASSERT_TRUE(person.Tap("oneStowageButton"));
  person.Wait(0.4);  // the first crate closes
  ASSERT_TRUE(person.Tap("crate2/button"));
  person.Wait(0.4);
  EXPECT_FALSE(person.Sees("HarborSlotBubble"));
}

// Who follows a task finds the card of the first crate open.
TEST_F(HarborTest, ACardPopsUpOnceItsWindowStands) {
  auto& screen = Run::Get<engine::Window>();
  // Uses the window that is already open, or else opens one that shows nothing on a screen.
  ASSERT_TRUE(screen.IsOpen() || screen.Open({.size = {640, 360}, .headless = true}));
  Have(kWheat, 7);
  Tap("taskButton/button");
  GameManager::TaskModule().isTask = true;
  TaskJumps::JumpToHarborBuild();
  const Object* window = person.Find("HarborDialog");
  // `Over` tells that a growth still runs on this object: it holds here, as the harbor is just
  // opening, and no longer holds below.
  ASSERT_TRUE(window && engine::Growth::Over(*window));
  ASSERT_TRUE(test.PlayUntil([&] { return person.Find("HarborSlotBubble"); }, 2));
  // The card exists already but waits at size 0. Frames are played one by one until it begins to
  // grow, and by that moment the window must have finished.
  const Object* card = person.Find("HarborSlotBubble");
  while (card->LocalScale().x == 0) test.Frame();
  EXPECT_FALSE(engine::Growth::Over(*window));
  EXPECT_TRUE(person.WaitFor("HarborSlotBubble/sendBtn"));
}

// Watches the picture of loading frame by frame: the goods have to be in the crate before its lid
// falls, and all lids must be shut before the ship leaves.
TEST_F(HarborTest, GoodsFallIntoOpenCratesWhichGoAboardClosed) {
  auto& screen = Run::Get<engine::Window>();
  ASSERT_TRUE(screen.IsOpen() || screen.Open({.size = {640, 360}, .headless = true}));
  Have(kWheat, 7);
  Tap("harborBtn");
  ASSERT_TRUE(person.Tap("oneStowageButton"));
  const auto* crate = person.Find("crate0")->Get<TrainSlotBase>();
  const Object* goods = person.Find("crate0/hop/goods");
  // The goods shrink as they fall in. The smallest size is taken only while the crate is open, so
  // it tells how far they had come when the lid began to close.
  float smallest = 1;
  while (crate->look->CurrentStateName() == "Enough") {
    smallest = std::min(smallest, goods->LocalScale().x);
    test.Frame();
  }
  EXPECT_LT(smallest, 0.6f) << "they are in it before the lid falls";
  // Once this picture is in the sky, all crates are checked for the closed state.
  ASSERT_TRUE(test.PlayUntil([] { return ClearWay::Sky().Find("LastPicture"); }, 3));
  for (const Object* other : crate->object->Parent()->Children())
    EXPECT_EQ(other->Get<TrainSlotBase>()->look->CurrentStateName(), "Loaded");
  TurnCards();
}

// The window is gone before the ship has left, so showing the cards can't depend on it.
TEST_F(HarborTest, TheCardsComeAlsoWhenTheWindowIsTakenAway) {
  Have(kWheat, 7);
  Tap("harborBtn");
  Tap("oneStowageButton");
  GameManager::UIModule().CloseAllDialogs();
  TurnCards();
  EXPECT_TRUE(Waits(Now(ship)));
}

// The second ship leaves while the first one's cards are still to come. Neither set may be lost or
// cover the other.
TEST_F(HarborTest, TwoShipsThatLeaveTogetherShowTheirCardsInTurn) {
  // Enough for both: seven for the first ship and one for the second, and the coins pay for the
  // second ship.
  Have(kWheat, 20);
  Have(kCoinKey, 1500);
  GameManager::OrderManager().UnlockNextOrder(
      GameManager::OrderManager().GetOrderBuildingUid(OrderType::Train));
  test.Play(0.5);
  // One crate is enough, so that a single tap sends this ship off too.
  const ws::UserOrderInfo second = Asking(Order(OrderType::Train, 1), {{kWheat, 1, 1}});
  ASSERT_NE(second.orderid(), ship.orderid());
  Tap("harborBtn");
  ASSERT_TRUE(person.Tap("oneStowageButton"));
  ASSERT_TRUE(person.Tap("oneStowageButton")) << "of the second, since the first is loaded";
  // The second set may appear only after the first has been collected, so each is waited for and
  // turned by itself.
  for (int left = 2; left > 0; --left) {
    ASSERT_TRUE(person.WaitFor("RewardCardDialog/card0", 5));
    TurnCards();
  }
  EXPECT_TRUE(Waits(Now(ship)) && Waits(Now(second)));
}

// The second ship costs 1500 coins: with 1499 nothing may be bought, and with 1500 nothing is left
// over.
TEST_F(HarborTest, ASecondShipIsBought) {
  Have(kCoinKey, 1499);
  Tap("harborBtn");
  Tap("unlockBtn");
  Picture("harbor-buy");
  Tap("ExtensionPopupDialog/sureBtn");
  EXPECT_FALSE(Model(1));
  // The tap has opened further windows over the harbor. They are closed below from the top until
  // the harbor alone is left.
  EXPECT_EQ(person.Read("harborItems/lockedText"), "Buy the ship above first.\nFrom level 16");
  while (GameManager::UIModule().GetDiaLogCount() > 1) GameManager::UIModule().GetTopDialog()->Close();

  Have(kCoinKey, 1500);
  Tap("unlockBtn");
  Tap("ExtensionPopupDialog/sureBtn");
  EXPECT_TRUE(Model(1));
  EXPECT_EQ(Count(kCoinKey), 0);
  EXPECT_FALSE(person.Sees("unlockBtn")) << "the third takes a higher level";

  const HarborDialog& harbor = *GameManager::UIModule().FindDialog<HarborDialog>();
  test.Play(2);
  // Takes a crate from the second ship's row, since the names of crates are not tied to a ship.
  const auto* crate = harbor.harborItems[1]->object->GetInChildren<TrainSlotBase>();
  ASSERT_TRUE(crate);
  person.TapAt(Box::Of(crate->object)->OnScreen().Center());
  test.Play(0.5);
  ASSERT_TRUE(person.Sees("HarborSlotBubble"));
  Picture("harbor-second-crate");
  std::vector<Rect> words;
  AddTitles(*harbor.object, words);
  const Rect bubble = Box::Of(person.Find("HarborSlotBubble"))->OnScreen();
  // The title that reaches highest. The bubble must cover neither this nor the crate it belongs
  // to.
  const Rect title = *std::ranges::max_element(words, {}, &Rect::Top);
  EXPECT_FALSE(bubble.Overlaps(title));
  EXPECT_FALSE(bubble.Overlaps(Box::Of(crate->object)->OnScreen()));
}

// On somebody else's ship a player can only help, so crates that don't ask stay shut, and the
// buttons for loading all or buying ships are missing.
TEST_F(HarborTest, OnAFriendsShipOnlyTheCrateThatAsksOpens) {
  Repeated<ws::UserOrderInfo> theirs;
  *theirs.Add() = ship;
  theirs[0].mutable_slots(1)->set_state(int(OrderCommonState::RequestedHelp));
  // Hands the order to the client directly, without a friend on the server.
  GameManager::OrderHelpModule().UpDataUserOrderDic(theirs);
  HarborDialog::ShowDialog(HarborPanelType::Other);
  Tap("crate0/button");
  EXPECT_FALSE(person.Sees("HarborSlotBubble") || person.Sees("oneStowageButton") ||
               person.Sees("unlockBtn"));
  Picture("harbor-friend");
  Tap("crate1/button");
  EXPECT_TRUE(person.Sees("HarborSlotBubble"));
}

// Visits a neighbour whose ship has two crates that ask for help. One is filled by its owner in
// the meantime, the other by the player.
TEST_F(HarborTest, OnAVisitTheHostsShipLiesAtTheQuayAndItsCrateIsFilled) {
  constexpr int kCaptain = 90002;
  server::Realm& realm = test.server.realm;
  server::QuietenNeighbours(realm);
  // Reads the neighbour's order anew at each call. It is the only one, since all others are
  // removed below.
  const auto theirs = [&]() -> const server::Order& {
    return realm.GetPlayer(kCaptain).Get<server::Orders>().all.begin()->second;
  };
  realm.Do([&] {
    server::Player& captain = realm.GetPlayer(kCaptain);
    captain.Edit<server::Orders>().all.clear();
    server::AddOrder(captain, {.type = OrderType::Train,
                               .goods = {{kEgg, 1, 2},
                                         {kWheat, 4, 3, OrderCommonState::RequestedHelp},
                                         {kWheat, 1, 1, OrderCommonState::RequestedHelp}}});
  });
  ws::UserInfo host;
  server::GetPerson(realm, kCaptain).ToMessage(host);
  GameManager::VisitHomeModule().CallOnPerson(host);
  test.Play(4);
  const auto* quay = Run::Get<World>().FindByType<TrainVisibilityController>();
  // The ship must lie at the quay of the visited island, so the controller found here must not be
  // the one of the player's own.
  ASSERT_TRUE(quay && quay != GameManager::TrainWindowModule().GetTrainVisibilityController());
  EXPECT_TRUE(quay->ShipAt(0) && quay->ShipAt(0)->Active() && !quay->ShipAt(1));

  const int exp = Count(kExpKey);
  HarborDialog::ShowDialog(HarborPanelType::Other);
  // Changes the crate on the server without telling the client, which therefore still offers it.
  realm.Do([&] {
    server::EditOrder(realm.GetPlayer(kCaptain), theirs().id).goods[2].state = OrderCommonState::Product;
  });
  Phrase said;
  const auto listening = Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said = tip.Message; });
  Load(2);
  // The refusal tells the player that the help came too late, and the client has learned it: the
  // crate no longer opens.
  EXPECT_EQ(said.Str(), LanguageHelper::Text("order_help_failures_tip").Str());
  Tap("crate2/button");
  EXPECT_FALSE(person.Sees("HarborSlotBubble")) << "its owner was faster";
  Load(1);
  // The crate took four of the five wheat and brought its 3 points, while the failed attempt
  // before it cost nothing.
  EXPECT_EQ(std::vector({Count(kWheat), Count(kExpKey)}), std::vector({1, exp + 3}));
  EXPECT_EQ(theirs().goods[1].helper, ServerPlayer().id);
  // One crate is filled by the player and the other by its owner, so nobody is asked for help any
  // more.
  EXPECT_FALSE(GameManager::OrderHelpModule().IsHelpWanted(OrderType::Train));
  Tap("HarborDialog/CloseButton");
  Tap("FriendUI/backBtn");
  test.Play(4);
}

// Changing what a crate asks for must bring other goods than before, and takes its price in gems.
TEST_F(HarborTest, ACrateIsChangedForGems) {
  ConfirmCostDialog::ShowDialog(ship.orderid(), 1, GameManager::TrainWindowModule().refreshCost);
  Picture("harbor-change");
  Tap("costBtn");
  EXPECT_NE(Now(ship).slots(1).itemid(), kEgg);
  EXPECT_EQ(Count(kDiamondKey), 195);
}

// A window that tells where a material comes from must lead to the harbor by its first entry.
TEST_F(HarborTest, AMaterialsSourceLeadsToTheHarbor) {
  constexpr int kGlass = 2706;
  ProductSourceDialog::ShowDialog({kGlass, 1}, [] {});
  Picture("product-source");
  Tap("sourceParent/0/jumpButton");
  ASSERT_TRUE(person.Sees("HarborDialog"));
  CommonBaseBubble::CreateBubble<RewardPopBubble>(*person.Find("crate0"))
      ->SetBubbleData(ToItemConfs(ship.rewardslot()));
  Picture("harbor-rewards");
}

// Buying in the first window only hands over what is short. The caller hears of it once, after the
// second window has been paid.
TEST_F(HarborTest, AConfirmationHandsWhatIsShortToASecondWindow) {
  std::vector<bool> answers;
  // The third number is what the player has: the eggs suffice, and of the wheat 8 - 5 = 3 are
  // short.
  OrderMaterialPopup::ShowDialog({.itemList = {{kEgg, 2, 2}, {kWheat, 8, 5}},
                                  .onSure = [&](bool isPaid) { answers.push_back(isPaid); },
                                  .ifNotEnoughPage = false});
  Picture("materials-confirm");
  Tap("OrderMaterialPopup/buy");
  EXPECT_TRUE(answers.empty());
  Tap("OrderMaterialPopup/buy");
  EXPECT_EQ(answers, std::vector{true});
  // The three bought are added to the five. The window itself takes nothing away, as that is left
  // to the caller.
  EXPECT_EQ(Count(kWheat), 8);
}

// Three chests shown at once wait in a row, and the action of each runs when it is closed, in the
// order they were asked for.
TEST_F(HarborTest, ChestsWaitForEachOtherAndCountNothingThatWasGranted) {
  std::string done;
  for (const char* name : {"a", "b", "c"})
    CloverChestAnimDialog::ShowDialog({.rewardList = {{kWheat, 5}}, .action = [&, name] { done += name; }});
  for (const char* sofar : {"a", "ab", "abc"}) {
    test.Play(0.5);
    person.PressBack();
    EXPECT_EQ(done, sofar);
  }
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
  // Showing a chest grants nothing. If it did, three times five would have been added to the wheat
  // from `SetUp`.
  EXPECT_EQ(Count(kWheat), 5);
}

// A card that belongs to no known worker must be left out, without taking the others with it.
TEST_F(HarborTest, AChestShowsWhoseCardItHoldsAndNoneOfAStranger) {
  constexpr int kOfGrace = 1010109, kOfNobody = 9999909;
  CloverChestAnimDialog::ShowDialog({.rewardList = {{kOfNobody, 1}, {kOfGrace, 2}}});
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn"));
  test.Play(0.5);
  album.Add("chest-worker");
  // Two rewards went in, but only Grace's card is shown.
  EXPECT_EQ(person.Find("rewardLayout")->Children().Count(), 1);
  EXPECT_EQ(person.Read("rewardLayout/cardAmount"), "x2");
}

// The bar gives each of the three stages a third of its length, however far apart the thresholds
// are.
TEST(ProgTrackTest, EachStageHasTheSameLengthAndTheLowestThresholdComesFirst) {
  using enum ProgState;
  ProgDataItem track{.status = {{10, Claimed}, {30, Claimable}, {90, UnClaimable}},
                     .stageInfo = {{10}, {30}, {90}}};
  // 5 is half of the first stage, so half of a third. 30 ends the second. 60 lies halfway from 30
  // to 90, which makes 2/3 + 1/6 = 5/6. Progress beyond the goal stays at 1.
  for (const auto& [prog, fill] :
       {std::pair{0, 0.f}, {5, 1 / 6.f}, {30, 2 / 3.f}, {60, 5 / 6.f}, {500, 1.f}}) {
    track.prog = prog;
    EXPECT_FLOAT_EQ(track.Fill(), fill) << prog;
  }
  // The lowest threshold is sought among the stages of that state alone: 10 is claimed already, so
  // the first claimable one is 30.
  EXPECT_EQ(std::vector({track.Lowest(Claimable), track.Lowest(UnClaimable), track.Goal()}),
            std::vector({30, 90, 90}));
}

}  // namespace
}  // namespace game
