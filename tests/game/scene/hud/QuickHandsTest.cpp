// Quick hands lose no tap: as soon as they have closed a window, and half a second after something has
// closed by itself or the view was dragged, all that is in sight takes one.
#include <gmock/gmock.h>

#include "engine/platform/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/app/TipManager.h"
#include "game/guild/SocializePanel.h"
#include "game/production/fields/PlantPanel.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/hud/HomeButton.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/social/mail/MailDialog.h"
#include "game/ui/CloseButton.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"
#include "tests/game/ui/Windows.h"

namespace game {
namespace {

struct QuickHandsTest : testing::Test, Farm {
  QuickHandsTest() : Farm(Level{20}) {}
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(3);
    GameManager::UIModule().CloseAllDialogs();
    test.Play(12);  // until what opens by itself has gone
  }
  static void Rest() {
    for (int frame = 0; frame < 26; ++frame) Run::Get<Engine>().Step(1.0 / 60);
  }
  static std::vector<Vec2> Everywhere() {
    std::vector<Vec2> places;
    for (float x = 0.02f; x < 1; x += 0.02f)
      for (float y = 0.02f; y < 1; y += 0.03f) places.push_back(Run::Get<Canvases>().Window() * Vec2(x, y));
    return places;
  }
  // The parts of the home screen that a finger meets.
  static std::set<std::string> HomeScreen() {
    std::set<std::string> parts;
    for (const Vec2 at : Everywhere()) {
      const Object* touched = Run::Get<Canvases>().Touched(at);
      if (touched && touched->GetInParent<PlayerUI>()) parts.insert(PathOf(*touched));
    }
    return parts;
  }
  // What wouldn't take a tap now. Right under one that has just closed a window a finger may have tapped once
  // more.
  std::set<std::string> Missed(std::optional<Vec2> tapped = {}) const {
    std::set<std::string> missed;
    for (const Vec2 at : Everywhere()) {
      const Object* touched = Run::Get<Canvases>().Touched(at);
      const Button* button = touched ? touched->GetInParent<Button>() : nullptr;
      // All of a price waits.
      const Rect price = button && button->costs ? Box::Of(button->object)->OnScreen() : Rect{at.x, at.y};
      const bool isAgain =
          tapped && WithAir(price, 0.04f * Run::Get<Canvases>().Window().y).Contains(*tapped);
      if (isAgain || Run::Get<Pointers>().Counts(at)) continue;
      if (touched && (touched->InstanceId() > newest || touched->GetInParent<TipManager>() ||
                      touched->GetInParent<BubbleNpcTipCommon>()))
        continue;
      missed.insert(touched ? PathOf(*touched) : fmt::format("island at {}, {}", at.x, at.y));
    }
    return missed;
  }

  // What has come since takes no tap at once, nor do a remark whose turn has come and a banner that slides.
  int newest = INT_MAX;
};

// In the very next picture, however long that has taken, and while the window is still seen to leave.
TEST_F(QuickHandsTest, FindAllInItsPlaceAfterAWindow) {
  ASSERT_TRUE(Run::Get<engine::Window>().Open({.size = {640, 360}, .headless = true}));
  std::vector<std::function<void()>> windows = HomeWindows();
  std::ranges::copy(InnerWindows(), std::back_inserter(windows));
  int closed = 0, closedBeside = 0;
  const Vec2 corner(3, 3);
  for (const auto& open : windows) {
    for (const bool isBeside : {false, true}) {
      const std::set<std::string> known = HomeScreen();
      open();
      test.Play(1.2);
      const UI::Dialog* top = GameManager::UIModule().GetTopDialog();
      const CloseButton* button = top ? top->object->GetInChildren<CloseButton>() : nullptr;
      if (button) {
        SCOPED_TRACE(fmt::format("{}{}", top->object->name, isBeside ? ", by a tap beside it" : ""));
        const Vec2 at = isBeside ? corner : Box::Of(button->object)->OnScreen().Center();
        person.TapAt(at);
        const bool hasClosed = GameManager::UIModule().GetTopDialog() != top;
        Run::Get<Engine>().Step(closed % 2 ? 0.02 : 0.8);
        if (hasClosed && PlayerUI::IsInSight() && Run::Get<TheUI>().IsMainUi())
          EXPECT_THAT(HomeScreen(), testing::IsSupersetOf(known));
        if (hasClosed || !isBeside) EXPECT_THAT(Missed(at), testing::IsEmpty());
        (isBeside ? closedBeside : closed) += hasClosed;
      }
      GameManager::UIModule().CloseAllUIDialogAndFrame();
      test.Play(1);
    }
  }
  EXPECT_GT(closed, 30);
  EXPECT_GT(closedBeside, 30);
}

TEST_F(QuickHandsTest, FindAWindowInItsPlaceWhileItComesBack) {
  ASSERT_TRUE(Run::Get<engine::Window>().Open({.size = {640, 360}, .headless = true}));
  int returned = 0;
  for (const auto& open : HomeWindows()) {
    open();
    test.Play(1.2);
    const UI::Dialog* below = GameManager::UIModule().GetTopDialog();
    MailDialog::ShowDialog();
    test.Play(1.2);
    const UI::Dialog* top = GameManager::UIModule().GetTopDialog();
    if (below && top != below) {
      SCOPED_TRACE(below->object->name);
      const Vec2 at = Box::Of(top->object->GetInChildren<CloseButton>()->object)->OnScreen().Center();
      person.TapAt(at);
      ASSERT_EQ(GameManager::UIModule().GetTopDialog(), below);
      for (int picture = 0; picture < 5; ++picture) {  // slow ones
        Run::Get<Engine>().Step(0.4);
        EXPECT_THAT(Missed(at), testing::IsEmpty()) << picture;
      }
      ++returned;
    }
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
  }
  EXPECT_GT(returned, 10);
}

TEST_F(QuickHandsTest, FindAllInItsPlaceAfterADragAndAfterAPanel) {
  const Vec2 middle = Run::Get<Canvases>().Window() * Vec2(0.5f, 0.3f);
  for (const double seconds : {0.1, 0.3, 1.0}) {
    for (const Vec2 way : {Vec2(250, 150), Vec2(-250, 50), Vec2(100, -150)}) {
      // Where a banner has just been, the island takes no tap for a moment.
      ASSERT_TRUE(test.PlayUntil([this] { return !person.Sees("productHelp"); }, 30));
      test.Play(1);
      newest = Object::Create("the newest")->InstanceId();
      person.DragAt(middle, middle + way, seconds);
      Rest();
      EXPECT_THAT(Missed(), testing::IsEmpty()) << "after a drag of " << seconds << " s";
      test.Play(1);
    }
  }
  const std::pair<std::function<void()>, std::function<void()>> panels[] = {
      {[] { SocializePanel::Open(SocialPanelTabType::WorldChat); }, [] { Run::Get<TheUI>().CloseAllUI(); }},
      {[] { PlantPanel::ShowFrame(*Soil::GetSoils()[0]); },
       [] { GameManager::UIModule().CloseAllUIFrames(); }}};
  for (const auto& [open, close] : panels) {
    open();
    test.Play(2);
    close();
    test.Frame();
    Rest();
    EXPECT_THAT(Missed(), testing::IsEmpty());
    test.Play(1);
  }
}

TEST_F(QuickHandsTest, CloseNothingByASecondTapThatTheFirstHasOpened) {
  int opened = 0;
  for (HomeButton* button : Run::Get<TheUI>().Screen()->object->GetAllInChildren<HomeButton>()) {
    if (!button->object->Active()) continue;
    person.TapAt(Box::Of(button->object)->OnScreen().Center());
    test.Play(0.5);
    const UI::Dialog* dialog = GameManager::UIModule().GetTopDialog();
    person.TapAt(Box::Of(button->object)->OnScreen().Center());
    test.Play(0.5);
    EXPECT_EQ(GameManager::UIModule().GetTopDialog(), dialog) << PathOf(*button->object);
    opened += dialog != nullptr;
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    Run::Get<TheUI>().CloseAllUI();
    test.Play(2);
  }
  EXPECT_GE(opened, 3);
}

TEST_F(QuickHandsTest, SeeOneStripOfSeedsWhenTheyTapPlotAfterPlot) {
  for (Soil* plot : {Soil::GetSoils()[0], Soil::GetSoils()[1]}) {
    PlantPanel::ShowFrame(*plot);
    test.Frame();
    EXPECT_EQ(GameManager::UIModule().GetUIParent().GetAllInChildren<PlantPanel>().size(), 1);
    test.Play(1);
    GameManager::UIModule().CloseAllUIFrames();
  }
}

}  // namespace
}  // namespace game
