// Nothing is in the player's way: no bubble lies over buttons, no popup interrupts them, and the back key
// closes whatever is on top.
#include <gmock/gmock.h>

#include "engine/platform/Window.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/LeagueMatchModule.h"
#include "game/guild/SocializePanel.h"
#include "game/map/edit/BuildEdit.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/level/UpgradeLevelDialog.h"
#include "game/protocol/game/events.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/LooseThings.h"
#include "game/scene/world/RoadEdit.h"
#include "game/shell/GameManager.h"
#include "game/shop/EvaluateModule.h"
#include "game/tasks/TaskButton.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "server/Calendar.h"
#include "server/features/DailySign.h"
#include "server/features/Items.h"
#include "tests/game/scene/Farm.h"
#include "tests/game/scene/hud/ScreenPieces.h"

namespace game {
namespace {

// Plays the game to its home screen and then looks, frame by frame or after a short wait, at what
// is shown and what overlaps. The tests that run at several levels move the camera, the fairy or
// the walkers and ask InTheWay for pieces that lie over others; it must come back empty. Those of
// ScreenTest open and close windows, often from tables that pair a function that starts something
// with one that ends it. Each test first closes the dialogs that have opened by themselves, as
// these would upset its own checks.
class ClearViewTest : public Farm, public testing::TestWithParam<int> {
 protected:
  ClearViewTest() : Farm(Level{GetParam()}) {}

  // Without an open window there is nothing to resize, so only the size the canvases lay
  // themselves out for is set.
  void Show(Vec2 size) {
    if (Run::Get<Window>().IsOpen())
      Run::Get<Window>().Resize(IVec2(size));
    else
      Run::Get<Canvases>().SetWindow(size);
  }
};

// Every TEST_P below runs once for each of these levels of the player.
INSTANTIATE_TEST_SUITE_P(Levels, ClearViewTest, testing::Values(3, 8, 14, 30));

TEST_P(ClearViewTest, NoBubbleLiesOverButtonsCountersOrOtherBubblesFromNearOrFar) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  GameManager::UIModule().CloseAllDialogs();
  auto& camera = Run::Get<CameraPerspective>();
  // Read before the loops, which change the distance again and again.
  const float usual = camera.FinalDistance();
  for (const Vec2 size : {Vec2(1280, 720), {1920, 1080}, {2400, 1080}, {1024, 768}}) {
    Show(size);
    // From the usual distance to a near one, a far one and the upper end of what the camera
    // allows.
    for (const float distance : {usual, 22.f, 60.f, camera.Distances().y}) {
      camera.SetPositionByDistance(distance);
      test.Play(0.8);
      album.Add(fmt::format("view-{}-{}-{}", GetParam(), size.x, distance));
      EXPECT_THAT(InTheWay(), testing::IsEmpty()) << size.x << " from " << distance;
    }
  }
}

// The player looks elsewhere while a lesson waits: the fairy, and what she talks about, may come to lie
// anywhere.
TEST_P(ClearViewTest, TheFairysWordsAndTheHandAreSeenWhereverTheyAre) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  GameManager::UIModule().CloseAllDialogs();
  const Camera& camera = *Run::Get<Stage>().MainCamera();
  const Vec2 window = Run::Get<Canvases>().Window();
  // Follows the line of sight down to height 0. From a height of 30 with a direction of -0.6 the
  // quotient is -50, so the point lies 50 lengths along the ray. The ray must not run level, or
  // this divides by 0.
  const auto onGround = [&](Vec2 at) {
    const Ray sight = camera.RayThrough(at);
    return sight.origin - sight.direction * (sight.origin.y / sight.direction.y);
  };
  const Ref<Object> fairy = NewGuideModule::PlaceAngel(GuideTypeActiveTrading, onGround(window / 2.f));
  fairy->Remove(fairy->Get<StepsAside>());  // for once she stays where she is put, be it a house
  Object* thing = Object::Create("thing");
  // The hand points at an object of its own, which can be moved apart from the fairy.
  const BubblePrefabBase* hand = GameManager::BubbleModule().CreateNewGuideBubble(*thing, {0, 0});
  test.Play(1);
  const Object& words = *BubbleGuideTip::On(*fairy)->textBubbleObj;
  for (float x = 0.05f; x < 1; x += 0.05f) {
    for (float y = 0.05f; y < 1; y += 0.05f) {
      const Vec2 at = window * Vec2(x, y);
      fairy->SetPosition(onGround(at));
      thing->SetPosition(onGround(at));
      // Lets the bubbles take note of the new places. Asked at once, the condition below could be
      // met by where they lay before.
      for (int frame = 0; frame < 3; ++frame) test.Frame();
      // Takes a point one unit above the fairy's feet and asks whether her words cover it.
      const auto areOverHer = [&] {
        return Box::Of(&words)->Contains(OnScreen(fairy->Position() + Vec3(0, 1, 0)));
      };
      // The result isn't looked at, because the checks below tell more exactly what is wrong if
      // the second runs out.
      test.PlayUntil([&] { return InTheWay().empty() && !areOverHer(); }, 1);  // they glide
      EXPECT_THAT(InTheWay(), testing::IsEmpty()) << "with the fairy at " << x << ", " << y;
      const auto& room = Run::Get<BubbleRoom>();
      // Where something else already takes the spot, only the check for overlaps counts; neither
      // her words nor the hand can be expected to fit.
      if (room.IsTaken(at)) continue;
      EXPECT_FALSE(areOverHer()) << x << ", " << y;
      const bool isBetweenButtons = x < 0.1f || y > 0.9f;  // where no hand has room
      EXPECT_TRUE(isBetweenButtons || room.IsFree(Box::Of(hand->object)->OnScreen()))
          << "the hand at " << x << ", " << y;
    }
    album.Add(fmt::format("fairy-{}-{}", GetParam(), x));
  }
}

// Talkers cross each other's way and go behind buttons, which come and go.
TEST_P(ClearViewTest, RemarksOfWalkersLeaveAtOnceWhatTheyWouldLieOver) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  GameManager::UIModule().CloseAllDialogs();
  const Camera& camera = *Run::Get<Stage>().MainCamera();
  const Vec2 window = Run::Get<Canvases>().Window();
  std::vector<Object*> walkers;
  for (int i = 0; i < 8; ++i) {
    walkers.push_back(Object::Create("walker"));
    GameManager::BubbleModule().Create<BubbleNpcTipCommon>(*walkers.back())->SetLabel("What a day!", 0);
  }
  Hold lessButtons;
  int read = 0;
  for (int frame = 0; frame < 300; ++frame) {
    // For 30 frames the buttons are hidden, for the next 30 they are back, five times over. So
    // remarks have to give way to buttons that appear above them.
    if (frame % 60 == 0) lessButtons = Run::Get<TheUI>().EditModeShow();
    if (frame % 60 == 30) lessButtons.End();
    for (int i = 0; i < 8; ++i) {
      // Odd walkers go one way and even ones the other, each on its own height and sinking by a
      // fifth of the window. The last goes from 0.8 to nearly 1.
      const float way = float(frame) / 300, height = 0.1f + 0.1f * float(i);
      const Ray sight = camera.RayThrough(window * Vec2(i % 2 ? way : 1 - way, height + 0.2f * way));
      // A point 30 units along the ray appears exactly at the chosen place of the window, whatever
      // the ground is like there.
      walkers[i]->SetPosition(sight.origin + sight.direction * 30.f);
    }
    test.Frame();
    // Asked in every single frame, so a remark gets no time to fade out while it lies over
    // something.
    EXPECT_THAT(InTheWay(), testing::IsEmpty()) << "in frame " << frame;
    for (const Object* walker : walkers) {
      const auto* remark = GameManager::BubbleModule().Get<BubbleNpcTipCommon>(*walker)->object;
      // Counts only remarks that are fully opaque.
      read += remark->Active() && remark->Get<Group>()->alpha == 1;
    }
  }
  // Of 2400 chances, 8 walkers in 300 frames. Without this, bubbles that never show would pass the
  // test.
  EXPECT_GT(read, 150) << "one at a time";
}

class ScreenTest : public Farm, public testing::Test {
 protected:
  ScreenTest() : Farm(Level{20}) {}

  // The key closes what `open` shows, and asks nothing.
  void Closes(std::string_view view, const std::function<void()>& open) {
    open();
    ASSERT_TRUE(person.WaitFor(view));
    test.Play(3);
    person.PressBack();
    test.Play(1);
    EXPECT_FALSE(person.Sees(view)) << view;
    // The key asks whether to quit when nothing is left to close, so this dialog would mean that
    // it had passed the window by.
    EXPECT_FALSE(person.Sees("QuitGameDialog")) << view;
    // Clears up even after a failed check, so the next window starts from the home screen.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
  }
};

// The windows that OpenWindowsTest doesn't open.
TEST_F(ScreenTest, TheBackKeyClosesWhatIsOnTop) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  GameManager::UIModule().CloseAllDialogs();
  Closes("UpgradeLevelDialog", [] { UpgradeLevelDialog::ShowDialog({.before = 20}); });
  Closes("MushRoomMainGameDialog", MushRoomMainGameDialog::ShowDialog);
  Closes("GoFishPanel/endFishedButton", GoFishPanel::ShowGoFishedButton);

  // From one panel of the road editor to the other, to the edit mode, to the island, to the question.
  RoadEdit::ShowFrame(RoadEdit::kRoad)->SerRoadSelectInfo(RoadEdit::Kinds(RoadEdit::kRoad).front());
  test.Play(1);
  // One press for each step, in this order: a press that closed two layers at once would miss the
  // name expected next.
  for (const char* next : {"RoadEdit/RoadUI", "BuildEdit", "craftBtn", "QuitGameDialog"}) {
    person.PressBack();
    test.Play(1);
    EXPECT_TRUE(person.Sees(next)) << next;
  }
  // One more press takes back the question itself.
  person.PressBack();
  test.Play(1);
  EXPECT_FALSE(person.Sees("QuitGameDialog"));
}

TEST_F(ScreenTest, ComesBackOnceWhatWasOpenHasLeft) {
  ASSERT_TRUE(Run::Get<engine::Window>().Open({.size = {640, 360}, .headless = true}));
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  UIModule& ui = GameManager::UIModule();
  ui.CloseAllDialogs();
  test.Play(1);
  const Group* screen = Run::Get<TheUI>().Screen()->object->GetOrAdd<Group>();
  // What opens each mode, and what closes it again.
  const std::pair<std::function<void()>, std::function<void()>> modes[] = {
      {[] { BuildEdit::ShowBuildEdit(BuildEditType::Multi); }, [&] { ui.CloseAllUIFrames(); }},
      {[] { RoadEdit::StartDrawing(RoadEdit::kRoad); }, [&] { ui.CloseAllUIFrames(); }},
      {GoFishPanel::ShowGoFishedButton, GoFishPanel::CloseGoFishedButton},
      {[this] { person.Tap("craftBtn"); }, [&] { ui.CloseAllDialogs(); }}};
  int pictures = 0, windows = 0;  // of what leaves
  for (size_t mode = 0; mode < std::size(modes); ++mode) {
    SCOPED_TRACE(mode);
    modes[mode].first();
    test.Play(2);
    // The home screen's controls must be gone entirely while the mode is open.
    EXPECT_EQ(screen->alpha, 0);
    modes[mode].second();
    test.Frame();
    // As long as the old controls are on their way out, those of the home screen have to stay
    // invisible, or both would be seen at once.
    for (; WindowMotion::AreControlsLeaving(); test.Frame(), ++pictures) EXPECT_EQ(screen->alpha, 0);
    test.Play(0.1);
    // Whatever still leaves a moment after the controls did is a window, and the home screen must
    // not wait for that.
    if (WindowMotion::IsAnyLeaving()) {
      EXPECT_GT(screen->alpha, 0) << "a window covers what comes back, and keeps nobody waiting";
      ++windows;
    }
    test.Play(2);
    EXPECT_EQ(screen->alpha, 1);
  }
  // Proves that the loop above has run at all: without a frame of leaving controls, its check
  // would have checked nothing.
  EXPECT_GT(pictures, 1);
  // Exactly one of the four modes has a window that is still leaving at that moment.
  EXPECT_EQ(windows, 1);
}

// Whatever opens by itself, at whatever the player is busy with.
TEST_F(ScreenTest, PopupsWaitUntilThePlayerHasFinished) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  UIModule& ui = GameManager::UIModule();
  ui.CloseAllDialogs();
  test.Play(3);
  // The first asks for its dialog directly, the other two hand over a message as the server would
  // send it.
  const std::function<void()> popups[] = {
      [] { GameManager::EvaluateModule().ShowDialog({}); },
      [] {
        ws::PushNewMedalChange won;
        *won.add_medalinfos() = GameManager::AchievementsDataManager().medals.MedalDataDic.begin()->second;
        GameManager::AchievementsDataManager().OnPushNewMedalChange(won);
      },
      [] {
        GameManager::LeagueMatchModule().AcceptLeagueMatchChangeEvent(
            ws::PushLeagueInfoChange({.changetype = ws::START, .leaguetype = int(LeagueMatchType::Order)}));
      },
  };
  const Vec2 grass = Run::Get<Canvases>().Window() / 2.f;
  const auto touch = [](InputEvent::Kind kind, Vec2 at) {
    Run::Get<Input>().Push(InputEvent::Finger(kind, 0, at));
  };
  // Something the player is busy with, and how it ends.
  const std::pair<std::function<void()>, std::function<void()>> deeds[] = {
      {[] { BuildEdit::ShowBuildEdit(BuildEditType::Multi); }, [&] { ui.CloseAllUIFrames(); }},
      {[] { SocializePanel::Open(SocialPanelTabType::WorldChat); }, [] { Run::Get<TheUI>().CloseAllUI(); }},
      {GoFishPanel::ShowGoFishedButton, GoFishPanel::CloseGoFishedButton},
      // Lifted in its place, the finger would tap what lies there.
      {[&] { touch(InputEvent::Kind::FingerDown, grass); },
       [&] { touch(InputEvent::Kind::FingerUp, grass + Vec2(30, 0)); }},
  };
  // Tries each popup with each deed, twelve pairs in all.
  for (size_t popup = 0; popup < std::size(popups); ++popup) {
    const bool isNews = popup == 2;  // which leave minutes to each other
    for (size_t deed = 0; deed < std::size(deeds); ++deed) {
      SCOPED_TRACE(fmt::format("popup {} while busy with {}", popup, deed));
      deeds[deed].first();
      test.Play(0.5);
      // Comes while the deed is still going on. Nothing may open in the 2.5 seconds after it.
      popups[popup]();
      test.Play(2.5);
      EXPECT_FALSE(ui.HasDialogOpen());
      deeds[deed].second();
      // Waiting must not mean losing: once the player is done, the popup has to show up after all.
      EXPECT_TRUE(test.PlayUntil([&] { return ui.HasDialogOpen(); }, isNews ? 200 : 12))
          << "after a while of rest";
      // The next pair has to begin without a dialog, or its first check would fail on this one.
      ui.CloseAllDialogs();
      test.Play(1);
    }
  }
}

// A player at work in the fields, who lifts their finger between two strokes.
TEST_F(ScreenTest, NothingOpensBetweenTwoStrokesOrDuringOne) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  UIModule& ui = GameManager::UIModule();
  ui.CloseAllDialogs();
  test.Play(3);
  const Vec2 grass = Run::Get<Canvases>().Window() / 2.f;
  // A stroke of 0.7 seconds and a pause as long, with a check after each. 1 second makes one round
  // and 5 seconds make four, as a round begins while any time is left.
  const auto work = [&](double seconds) {
    for (; seconds > 0; seconds -= 1.4) {
      person.DragAt(grass, grass + Vec2(60, 0), 0.7);
      EXPECT_FALSE(ui.HasDialogOpen());
      test.Play(0.7);
      EXPECT_FALSE(ui.HasDialogOpen());
    }
  };
  // Notes on the server that today's gift is taken. The step of a day that follows makes the next
  // one due.
  test.server.realm.Do(
      [&] { ServerPlayer().Edit<server::SignInCalendar>() = {.taken = 1, .lastTaken = server::Now()}; });
  test.clock.Step(server::kDay);
  // Goes on working until a dialog waits in the queue, for 30 strokes at most. Only then does it
  // mean anything that none opens.
  for (int stroke = 0; stroke < 30 && ui.GetModulesDialogCache().empty(); ++stroke) work(1);
  ASSERT_FALSE(ui.GetModulesDialogCache().empty()) << "the calendar has a new gift";
  work(5);
  ASSERT_TRUE(test.PlayUntil([&] { return ui.HasDialogOpen(); }, 8));
  // Closing one dialog may let the next in the queue open, so this is done several times with a
  // pause after each.
  for (int closed = 0; closed < 4; ++closed) {
    ui.CloseAllDialogs();
    test.Play(4);
  }

  const int level = GameManager::PlayerData().Level();
  // From here on the finger stays down until the end, in one long stroke.
  Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerDown, 0, grass));
  test.Play(0.1);
  Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerMove, 0, grass + Vec2(60, 0)));
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, 30'000}}); });
  // Waits until the game knows of the new level. Before that, a missing dialog would prove
  // nothing.
  ASSERT_TRUE(test.PlayUntil([&] { return GameManager::PlayerData().Level() > level; }, 3));
  test.Play(3);
  EXPECT_FALSE(ui.HasDialogOpen());
  // With the finger lifted, the dialog that was held back has 3 seconds to appear.
  Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, grass));
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog", 3));
}

}  // namespace
}  // namespace game
