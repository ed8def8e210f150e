// The wheel of fortune, by a player's taps.

#include "engine/Engine.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Renderer.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelView.h"
#include "game/events/ResourceWheelModule.h"
#include "game/events/wheel/ArcSlider.h"
#include "game/events/wheel/ResourceWheel3DController.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/net/Underway.h"
#include "game/player/CommonItems.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/social/VisitHomeModule.h"
#include "game/ui/WindowMotion.h"
#include "server/Deeds.h"
#include "server/features/Rewards.h"
#include "server/features/Wheel.h"
#include "tests/TempFolder.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

// Looks the building up anew at each call, so a test that starts the game twice never holds an
// object of the first game. The farm must be loaded, for the first entry of the list is taken as
// it is.
const Object& WheelOfFortune() {
  return *GameManager::UserResourceManager()
              .GetConstructionAssets(int(SpecialBuildingUnitId::Turntable))
              .at(0);
}

// Each test begins with the wheel's window open and today's free spin unspent, so the first tap on
// the single spin costs nothing. A test about tickets or gems has to use up that spin first.
class WheelTest : public Trader {
 protected:
  static constexpr int kWheel = 1;
  static ResourceWheelModule& Wheels() { return GameManager::ResourceWheelModule(); }

  void SetUp() override {
    Trader::SetUp();
    // The tap below goes to a place on the screen, so the camera has to show the wheel before that
    // place is worked out.
    LookAt(WheelOfFortune().Position());
    album.Add("wheel-island");
    EXPECT_TRUE(GameManager::BubbleModule().Get<BubbleOrderStatePrefab>(WheelOfFortune()))
        << "today's free spin waits";
    // Aims 1.5 units above the foot of the building, at its body.
    person.TapAt(OnScreen(WheelOfFortune().Position() + Vec3(0, 1.5f, 0)));
    ASSERT_TRUE(person.WaitFor("ResourceWheelUI/onePrizeButton"));
    test.Play(1);
  }
  // Closes the prize window but leaves the wheel's own window open, so a test can spin again at
  // once. A failed assertion in here ends this helper alone; the test that called it goes on.
  void TakeRewards() {
    ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog", 15));
    test.Play(2);
    GameManager::UIModule().CloseAllDialogs();
    test.Play(0.5);
  }
};

TEST_F(WheelTest, TheFirstSpinIsFreeThenTicketsPayAndThenGems) {
  Picture("wheel");
  // Compared with "at least" further down, because the free spin may itself win gems but must not
  // cost any.
  const int gems = Count(kDiamondKey);
  EXPECT_EQ(person.Read("onePrizeButtonText"), "Free");
  Tap("onePrizeButton");
  EXPECT_FALSE(person.Sees("onePrizeButton"));
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog", 15));
  // The slot at the top when the wheel has stopped has to be the one of the prize that was won, or
  // the wheel would show something other than it pays.
  EXPECT_EQ(ResourceWheel3DController::Get()->TopSlot(), Wheels().RewardItems.front().rewardlevel());
  Picture("wheel-won");
  TakeRewards();
  EXPECT_GE(Count(kDiamondKey), gems);

  // Sets the number of tickets rather than adding to it, so tickets won by the free spin don't
  // disturb the count.
  Have(kLuckyDrawCouponKey, 1);
  EXPECT_EQ(person.Read("onePrizeButtonText"), "1");
  Tap("onePrizeButton");
  TakeRewards();

  Have(kLuckyDrawCouponKey, 0);
  // The price is read from the button before the tap. With 1000 gems and a price of 450, the
  // display must stay at 550 during the spin; a higher number would give a prize in gems away.
  const int left = Count(kDiamondKey) - std::stoi(person.Read("fivePrizeButtonText"));
  Tap("fivePrizeButton");
  // Without tickets the five spins are paid in gems, and the player is asked before they are
  // taken.
  Tap("SlotExpansionDialog/ok");
  test.Play(7);
  EXPECT_EQ(person.Read("diamond/number"), std::to_string(left)) << "prizes wait for the wheel";
  Have(kLuckyDrawCouponKey, 2);
  EXPECT_EQ(person.Read("luckyDrawCouponText"), "0") << "tickets, too";
  album.Add("wheel-several");
  ASSERT_TRUE(person.WaitFor("skipButton"));
  Tap("skipButton");
  TakeRewards();
  // Long enough for the skipped spin to have run out by itself, which must not bring the prize
  // window a second time.
  test.Play(6);
  EXPECT_FALSE(person.Sees("CloverChestAnimDialog")) << "the rewards are shown once";
  // One free spin, one for a ticket and five for gems make 7, which leaves 93 of 100.
  EXPECT_EQ(Wheels().GetTotalCount(kWheel), 7);
  EXPECT_EQ(Wheels().GetRemainCount(kWheel), 93);

  // Seven spins are too few for this chest, so a tap only tells what is in it. The first chest has
  // been reached, and the same tap there opens the choice of a reward.
  Tap("chestParent/3/chestButton");
  album.Add("wheel-chest-bubble");
  EXPECT_EQ(person.Read("ResourceWheelChestBubble/countText"), "x8") << "two choices bring four pieces each";
  Tap("chestParent/0/chestButton");
  Picture("wheel-chest");
  Tap("ResourceWheelOptionalRewardDialog/sendButton");
  test.Play(1);
  EXPECT_EQ(Wheels().GetRewardLevel(kWheel), 1);
  Tap("descButton");
  Picture("wheel-odds");
  GameManager::UIModule().CloseAllDialogs();
  Tap("toggleButton");
  test.Play(1);
  Picture("wheel-workers");
  Tap("ResourceWheelUI/closeButton");
  test.Play(2);
  // Closing the window has to hand the view back to the usual camera, or the player could no
  // longer look around the farm.
  EXPECT_TRUE(Run::Get<CameraPerspective>().isInCharge);
  EXPECT_TRUE(person.Sees("tradingBtn"));
  LookAt(WheelOfFortune().Position());
  EXPECT_FALSE(GameManager::BubbleModule().Get<BubbleOrderStatePrefab>(WheelOfFortune()));
}

TEST_F(WheelTest, WhoCollectsAndTapsOnceMoreThereSpinsNoSecondTime) {
  ASSERT_TRUE(engine::Run::Get<engine::Window>().Open({.size = {64, 36}, .headless = true}));
  Tap("onePrizeButton");
  // The button is hidden while the wheel turns, so it is looked up in the tree of objects instead
  // of by sight.
  const Object& spin = *person.Find("ResourceWheelUI")->FindDeep("onePrizeButton");
  // Goes frame by frame, for at most 900 frames, to catch the moment the prize window opens. If it
  // never does, the wait after the second loop fails.
  for (int frame = 0; frame < 900 && !GameManager::UIModule().HasDialogOpen(); ++frame) test.Frame();
  // As long as a window is still to come in, each frame must either keep the old picture or have
  // the spin button hidden. A single frame with neither would let the button flash up under the
  // prize.
  for (; WindowMotion::IsAnyToCome(); test.Frame())
    EXPECT_TRUE(engine::Run::Get<engine::Engine>().keepsPicture || !spin.Active())
        << "the prize would cover it";
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn", 15));
  test.Play(1);
  // Noted once, because the later taps must hit the same spot when the button is no longer there.
  const Vec2 collect = Box::Of(person.Find("CloverChestAnimDialog/exitBtn"))->OnScreen().Center();
  // Once the window is gone, the remaining taps fall on whatever lies beneath it. The total of 1
  // below shows that none of them began a spin.
  for (const double wait : {0.5, 2.0, 2.0, 2.0}) {
    person.TapAt(collect);
    test.Play(wait);
  }
  EXPECT_TRUE(person.Sees("onePrizeButton"));
  EXPECT_EQ(Wheels().GetTotalCount(kWheel), 1);
}

// Paints the disc in a colour that nothing else has, and looks for it where no prize lies.
class WheelInSightTest : public testing::TestWithParam<int>, protected Farm {
 protected:
  // The farm is built for the level under test, so the level has to be known before the test body
  // runs.
  WheelInSightTest() : Farm(Level{GetParam()}) {}
};

TEST_P(WheelInSightTest, NothingStandsBeforeIt) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  GameManager::UIModule().CloseAllDialogs();
  ASSERT_TRUE(Run::Get<Window>().Open({.size = {1280, 720}, .headless = true}));
  auto& wheel = *ResourceWheel3DController::Get();
  // Opens the wheel through its controller and not by a tap, so the test doesn't depend on the
  // wheel's window.
  wheel.OpenCam();
  wheel.OpenTurntable();
  test.Play(2);
  Object* disc = wheel.object->FindDeep("Wheel");
  // Full red and blue without green. Only the models of the disc's face are coloured, so anything
  // standing before them keeps its own look.
  for (ModelView* view : disc->GetAllInChildren<ModelView>())
    if (view->Model().starts_with("wheel_face")) view->SetLook({.wash = {1, 0, 1, 1}});
  engine::gl::Framebuffer picture({640, 360}, engine::gl::Format::Rgba8);
  Run::Get<Renderer>().SetQuality({.tier = engine::Quality::Tier::Plain});
  Run::Get<Stage>().Draw(picture);
  const engine::Bitmap seen = picture.Read();
  // With ALBUM set, the picture is kept for a look by eye. The level is part of the name, as in
  // wheel-in-sight-12.png, so the three runs don't overwrite each other.
  if (const char* folder = std::getenv("ALBUM"))
    seen.SavePng(fmt::format("{}/wheel-in-sight-{}.png", folder, GetParam()));
  constexpr int kPlaces = 24;
  const Eye eye = Run::Get<Stage>().MainCamera()->GetEye();
  for (int i = 0; i < kPlaces; ++i) {
    // The half step moves the places off the round angles: with 24 places they lie 15 degrees
    // apart, beginning at 7.5, then 22.5 and so on.
    const float angle = 6.28319f * (float(i) + 0.5f) / kPlaces;
    // A point on the disc's own plane, 0.55 from its middle, turned into the world with the disc.
    const Vec3 place = disc->ToWorld(Vec3(std::sin(angle), std::cos(angle), 0) * 0.55f);
    // The eye gives the place as a share of the picture, so it is scaled by the size of the
    // buffer: a half each way becomes pixel 320, 180. The ratio 16 to 9 must match the 640 by 360
    // of the buffer.
    const Vec2 pixel = Vec2(eye.ToPicture(place, 16 / 9.f)) * Vec2(640, 360);
    // Four bytes a pixel, row after row: pixel 320, 180 begins at (180 * 640 + 320) * 4 = 462080.
    // The place must lie within the picture.
    const uint8_t* color = &seen.pixels[(size_t(pixel.y) * 640 + size_t(pixel.x)) * 4];
    // Compares the channels with each other, so light and shade may dim the disc: 120, 40, 110
    // passes, since 110 is more than 80. Something grey, 120 in all three, fails against 240.
    EXPECT_GT(std::min(color[0], color[2]), 2 * color[1]) << "place " << i;
  }
}
INSTANTIATE_TEST_SUITE_P(Levels, WheelInSightTest, testing::Values(5, 12, 30));

TEST_F(WheelTest, AVisitThatBeginsMeanwhileClosesItAndLeavesTheCameraFree) {
  // The visit is begun in code while the wheel's window is open, as its own camera is still in
  // charge.
  GameManager::VisitHomeModule().CallOnPerson(ws::UserInfo({.userid = "90002"}));
  test.Play(4);
  ASSERT_TRUE(GameManager::VisitHomeModule().IsVisitingFriend());
  EXPECT_FALSE(person.Sees("ResourceWheelUI"));
  EXPECT_FALSE(Run::Get<TheCamera>().GetCameraStatic());
  EXPECT_TRUE(Run::Get<CameraPerspective>().isInCharge);
}

TEST_F(WheelTest, TheTrackTurnsUnderAFingerToItsLastChest) {
  const auto& track = *person.Find("sliderAndChest/arcSlider")->Get<ArcSlider>();
  EXPECT_FALSE(person.Sees("sliderAndChest/downButton"));
  const Vec2 grip = Box::Of(person.Find("chestParent/1"))->OnScreen().Center();
  // Too short a drag to prove much by itself, so the angle must pass -5 and the button for the way
  // back must appear.
  person.DragAt(grip, grip - Vec2(0, 100));
  test.Play(0.3);
  const float turned = track.Angle();
  EXPECT_LT(turned, -5);
  EXPECT_TRUE(person.Sees("sliderAndChest/downButton"));
  // Three times as far the other way, which is more than the track was turned before. The angle
  // must come back but stop at 0.
  person.DragAt(grip, grip + Vec2(0, 300));
  EXPECT_GT(track.Angle(), turned);
  EXPECT_LE(track.Angle(), 0) << "it stops at its end";
  Tap("sliderAndChest/upButton");
  test.Play(0.5);
  // The button goes straight to the far end, where the angle is exact and the button itself
  // disappears, having nowhere left to lead.
  EXPECT_EQ(track.Angle(), -ArcSlider::kScale);
  EXPECT_FALSE(person.Sees("sliderAndChest/upButton"));
  Tap("chestParent/4/chestButton");
  EXPECT_TRUE(person.Sees("ResourceWheelChestBubble"));
}

TEST_F(WheelTest, ARefusedSpinCostsNothingAndAnEarlyEndStillShowsWhatWasWon) {
  // The server turns down requests of this name until the entry is cleared, so the tap gets an
  // answer, but a refusal.
  test.server.game.refused["activity.turn.draw"] = NetWorkErrorCode::StateError;
  Tap("onePrizeButton");
  ASSERT_TRUE(person.WaitFor("onePrizeButton", 8));
  // Nothing was counted and the free spin is still there, so the next tap can use it.
  EXPECT_EQ(Wheels().GetTotalCount(kWheel), 0);
  EXPECT_EQ(person.Read("onePrizeButtonText"), "Free");
  test.server.game.refused.clear();
  Tap("onePrizeButton");
  test.Play(1.5);
  // Ends the spin from outside while the wheel is still turning. The prize has been won by then,
  // so its window must come all the same.
  person.Find("ResourceWheelUI")->Get<ResourceWheelUI>()->CloseStart();  // its time is over
  TakeRewards();
  EXPECT_EQ(Wheels().GetTotalCount(kWheel), 1);
}

TEST_F(WheelTest, TheBackKeySkipsTheSpinAndThenLeaves) {
  Tap("onePrizeButton");
  test.Play(1.5);
  person.PressBack();
  // Half a second is far less than a spin takes, so a prize window now can only be due to the key.
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("CloverChestAnimDialog"));
  TakeRewards();
  EXPECT_TRUE(person.Sees("ResourceWheelUI/onePrizeButton"));
  test.Play(1);
  person.PressBack();
  // Waits beyond the end of the skipped spin, in case its prizes were still to be shown after the
  // player has left.
  test.Play(6);
  EXPECT_FALSE(person.Sees("ResourceWheelUI"));
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen()) << "the rewards are shown once";
}

TEST_F(WheelTest, AChestThatIsRefusedOrLostOnTheWayPaysOnce) {
  Have(kLuckyDrawCouponKey, 5);
  Tap("fivePrizeButton");
  Tap("skipButton");
  TakeRewards();
  // Counted after the prizes of the spins are in, so that from here on only the chest can change
  // the coins.
  const int coins = Count(kCoinKey);
  test.server.game.refused["activity.turn.box"] = NetWorkErrorCode::StateError;
  Tap("chestParent/0/chestButton");
  Tap("ResourceWheelOptionalRewardDialog/sendButton");
  test.Play(3);
  GameManager::UIModule().CloseAllDialogs();
  EXPECT_EQ(Count(kCoinKey), coins);
  EXPECT_EQ(Wheels().GetRewardLevel(kWheel), 0);

  test.server.game.refused.clear();
  Tap("chestParent/0/chestButton");
  ASSERT_TRUE(person.WaitFor("ResourceWheelOptionalRewardDialog/sendButton"));
  test.Play(0.5);
  // The line is cut just before the tap, so the request may be lost or may arrive later. The test
  // accepts both and asks the server afterwards which it was.
  test.web.Cut();
  person.Tap("ResourceWheelOptionalRewardDialog/sendButton");
  if (person.WaitFor("ReConnectDialog", 3)) Tap("ReConnectDialog/confirmButton");
  test.Play(6);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  const int opened = ServerPlayer().Get<server::WheelTurns>().Of(kWheel).chests;
  EXPECT_EQ(Wheels().GetRewardLevel(kWheel), opened);
  // Follows the server's count of opened chests: 0 leaves the coins as they were and 1 adds 300.
  // With one chest opened, 600 more would mean that it was paid twice.
  EXPECT_EQ(Count(kCoinKey), coins + 300 * opened);
}

TEST_F(WheelTest, ASpinOverACutLineIsPaidAtMostOnce) {
  const int gems = Count(kDiamondKey);
  Tap("onePrizeButton");
  TakeRewards();
  const int before = Count(kDiamondKey);
  EXPECT_GE(before, gems);
  test.web.Cut();
  person.Tap("onePrizeButton");
  if (person.WaitFor("ReConnectDialog", 3)) Tap("ReConnectDialog/confirmButton");
  test.Play(8);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  const int spun = ServerPlayer().Get<server::WheelTurns>().Of(kWheel).spun;
  // 1 if the cut spin was lost and 2 if it came through after all; 3 would mean that a repeated
  // request was counted as another spin.
  EXPECT_TRUE(spun == 1 || spun == 2);
  EXPECT_EQ(Wheels().GetTotalCount(kWheel), spun);
}

TEST_F(WheelTest, ASpinWhoseAnswerIsLateCostsItsTicketAndNothingElse) {
  Tap("onePrizeButton");
  TakeRewards();
  Have(kLuckyDrawCouponKey, 1);
  const int gems = Count(kDiamondKey);
  // Longer than the wheel is kept turning, so it comes to rest before the prize is known.
  test.web.faults.delay = 5;
  Tap("onePrizeButton");
  test.Play(3.5);
  ASSERT_TRUE(person.Sees("onePrizeButton")) << "the wheel rests";
  // The ticket is gone before the answer is there, so the player can't spend it a second time in
  // between.
  EXPECT_EQ(Count(kLuckyDrawCouponKey), 0);
  // This tap comes while the answer is still awaited. It must lead to the prize of the spin under
  // way; the server's count of 2, the free spin and the ticket, shows that no third one began.
  person.Tap("onePrizeButton");
  TakeRewards();
  EXPECT_EQ(ResourceWheel3DController::Get()->TopSlot(), Wheels().RewardItems.front().rewardlevel());
  test.web.faults = {};
  EXPECT_GE(Count(kDiamondKey), gems);
  EXPECT_EQ(ServerPlayer().Get<server::WheelTurns>().Of(kWheel).spun, 2);
}

TEST_F(WheelTest, ANewLevelDoesNotGiveThePrizeAway) {
  Tap("onePrizeButton");
  // Brings a new level while the wheel turns. Its notice would tell that something has happened
  // before the prize is shown, so it has to wait.
  test.server.realm.Do([&] { server::GiveReward(ServerPlayer(), kExpKey, 20'000); });
  const auto isTold = [&] { return person.Sees("TipManager/textDescrip"); };
  // Stops at whichever comes first, and the next line tells which it was. If neither comes, the
  // wait for the rewards fails.
  test.PlayUntil([&] { return isTold() || person.Sees("CloverChestAnimDialog"); }, 15);
  EXPECT_FALSE(isTold());
  TakeRewards();
  EXPECT_TRUE(test.PlayUntil(isTold, 6));
}

TEST_F(WheelTest, ALatePrizeIsThereBeforeAnotherTap) {
  Tap("onePrizeButton");
  TakeRewards();
  // One ticket more than the spin needs, so the early tap could pay for another spin if it got
  // through.
  Have(kLuckyDrawCouponKey, 2);
  test.web.faults.delay = 5;
  Tap("onePrizeButton");
  const Vec2 spin = Box::Of(person.Find("ResourceWheelUI")->FindDeep("onePrizeButton"))->OnScreen().Center();
  // Goes on until the late answer has arrived, and then gives the game a tenth of a second to
  // react before the tap.
  ASSERT_TRUE(test.PlayUntil([] { return !Underway::Has("activity.turn.draw"); }, 12));
  test.Play(0.1);
  person.TapAt(spin);
  const auto* prizes = GameManager::UIModule().FindDialog<CloverChestAnimDialog>();
  ASSERT_TRUE(prizes);
  // The window must hold the prizes of this very spin and not those of the free one before.
  EXPECT_EQ(prizes->dialogContext.rewardList, ToItemConfs(Wheels().RewardItems.at(0).iteminfo()));
  TakeRewards();
  EXPECT_EQ(ServerPlayer().Get<server::WheelTurns>().Of(kWheel).spun, 2);
}

TEST(LeaguesRestartTest, ScoresSpinsAndChestsAreStillThere) {
  // Not a fixture, because the test needs two games one after the other over the same folder. The
  // using lines at the end open the farm's members to the test body.
  struct Game : Farm {
    explicit Game(const std::string& folder, double time) : Farm(folder, time) {
      // A constructor can't hold a fatal assertion, which returns from its function, so this is an
      // expectation.
      EXPECT_TRUE(test.PlayToHome());
      test.Play(2);
      GameManager::UIModule().CloseAllDialogs();
    }
    void OpenWheel() {
      LookAt(WheelOfFortune().Position());
      person.TapAt(OnScreen(WheelOfFortune().Position() + Vec3(0, 1.5f, 0)));
      EXPECT_TRUE(person.WaitFor("ResourceWheelUI/onePrizeButton"));
      test.Play(1);
    }
    using Farm::Differences, Farm::kStart, Farm::OfClient, Farm::ServerPlayer, Farm::Tap, Farm::test,
        Farm::person;
  };
  // Declared before the games, so it outlives both of them.
  const TempFolder folder;
  std::string before;
  {
    Game game(folder, Game::kStart);
    game.test.server.realm.Do([&] {
      server::GiveReward(game.ServerPlayer(), kExpKey, 20'000);
      server::GiveReward(game.ServerPlayer(), kLuckyDrawCouponKey, 5);
    });
    game.test.server.realm.Do([&] {
      server::Did(game.ServerPlayer(), {server::Verb::Delivered, kWheat, 70, kFreightStation});
    });
    game.test.Play(4);
    GameManager::UIModule().CloseAllDialogs();
    game.test.Play(1);
    game.OpenWheel();
    game.Tap("fivePrizeButton");
    game.Tap("skipButton");
    EXPECT_TRUE(game.person.WaitFor("CloverChestAnimDialog"));
    game.test.Play(2);
    GameManager::UIModule().CloseAllDialogs();
    game.Tap("chestParent/0/chestButton");
    game.Tap("ResourceWheelOptionalRewardDialog/sendButton");
    game.test.Play(2);
    EXPECT_EQ(game.Differences(), "");
    before = Game::OfClient();
    // Makes sure that there is something to lose; otherwise the comparison after the restart could
    // hold between two empty states.
    EXPECT_NE(before.find("league 1 score 70"), before.npos) << before;
    EXPECT_NE(before.find("wheel 1 spun 5 chests 1"), before.npos) << before;
  }
  {
    Game game(folder, Game::kStart + 20);
    // The whole text must be the same, so a score, spin or chest that was lost or counted twice
    // shows up here.
    EXPECT_EQ(Game::OfClient(), before);
    EXPECT_EQ(game.Differences(), "");
    game.OpenWheel();
    EXPECT_EQ(game.person.Read("sliderAndChest/scheduleText"), "5/50");
  }
}

}  // namespace
}  // namespace game
