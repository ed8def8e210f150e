// The home screen: which buttons it shows, what they open, and when it makes room.
#include <gtest/gtest.h>

#include "engine/core/EventBus.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "game/map/edit/BuildEdit.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/EventModuleUnlock.h"
#include "game/player/level/LevelDialog.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/hud/HomeButton.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/VantorQualitySettings.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

using Feature = UnlockModuleType;

// Puts the home screen into one state after another and checks which buttons can be seen and
// touched, and what they open. SetUp plays to the home screen first, because Screen() dereferences
// what is only expected there. The tests then change something through Add, OpenAt, an event or a
// Hold, play on for a moment and ask again. Sees and CanTouch are different questions: the second
// also fails for a button that something else covers. What a Hold takes from the screen stays away
// until that Hold ends.
class FarmScreenTest : public testing::Test, protected Farm {
 protected:
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
  }
  PlayerUI& Screen() { return *ui.Screen(); }
  // The refresh judges the new button by the current table at once, so a test needs no frame
  // between adding and asking.
  void Add(const HomeEntry& entry) {
    Screen().Add(entry);
    Screen().RefreshLevelUnLock();
  }
  // From now on the server names no other feature than this one.
  static void OpenAt(Feature feature, int level, bool locked = false) {
    Repeated<ws::ModuleConfig> table;
    *table.Add() = ws::ModuleConfig({.module = int(feature), .locked = locked, .unlocklevel = level});
    GameManager::UnlockControlModule().InitModuleConfig(table);
    // The table is only data. This event tells the listeners that it has been replaced.
    Publish(EventModuleUnlock{});
  }
  // Runs the layout first, so that the rectangle is the current one, then asks the canvases what a
  // finger in the middle of the part would meet. A part under a cover fails, since the cover is
  // what gets touched.
  bool CanTouch(std::string_view part) {
    engine::Run::Get<LayoutQueue>().Run();
    const Object* object = person.Find(part);
    const Object* touched = engine::Run::Get<Canvases>().Touched(Box::Of(object)->OnScreen().Center());
    return touched && touched->IsChildOf(object);
  }

  // Farm is a base class, so its TestGame is constructed before this member asks for the
  // interface.
  TheUI& ui = engine::Run::Get<TheUI>();
};

TEST_F(FarmScreenTest, AButtonComesWithItsLevelOrItsStepOfTheTutorial) {
  const int level = GameManager::PlayerData().Level();
  // The last pair is tutorial 9, step 4, which can bring the button before its level does.
  Add({"early", HomeEntry::Right, "mail", "LevelDialog", Feature::Harbor, {9, 4}});
  // Its condition is never met, so neither level nor tutorial may show it.
  Add({"never", HomeEntry::Right, "mail", "LevelDialog", Feature::Harbor, {}, [] { return false; }});
  // One level more than the player has: the feature is in the table but not yet reached.
  OpenAt(Feature::Harbor, level + 1);
  EXPECT_FALSE(person.Sees("early"));
  EXPECT_FALSE(person.Sees("craftBtn")) << "its feature is missing from the table";
  EXPECT_TRUE(person.Sees("editBtn")) << "it has none";

  // The right tutorial, but a step too early: both numbers must match.
  Publish(EventGuideStart{9, 3});
  EXPECT_FALSE(person.Sees("early"));
  Publish(EventGuideStart{9, 4});
  EXPECT_TRUE(person.Sees("early"));
  // The step lent the button only for a time. As the level is still too low, it goes again with
  // the tutorial.
  Publish(EventSkipGuideEnd{9});
  EXPECT_FALSE(person.Sees("early"));

  // The level is reached now, and the button has to be there to be tapped even though the entry
  // says locked.
  OpenAt(Feature::Harbor, level, true);
  EXPECT_FALSE(person.Sees("never"));
  ASSERT_TRUE(person.Tap("early"));
  EXPECT_TRUE(person.WaitFor("LevelDialog"));
}

TEST_F(FarmScreenTest, AButtonOpensItsBubbleAndClosesItAgain) {
  Add({"tell", HomeEntry::Left, "mail", "CommonItemBubble"});
  // The expected state after each tap: the first opens the bubble, the second closes it, the third
  // opens it again.
  for (const bool isOpen : {true, false, true}) {
    ASSERT_TRUE(person.Tap("tell"));
    test.Play(1.6);  // until a second tap isn't the first once more
    EXPECT_EQ(person.Sees("CommonItemBubble"), isOpen);
  }
}

TEST_F(FarmScreenTest, ABadgeTellsOnlyWhatHasComeSinceTheLastLook) {
  Add({"news", HomeEntry::Left, "mail", "LevelDialog"});
  Waiting waiting;
  RedPointUI& badge = *Screen().Get("news")->redPoint;
  // The badge asks this function again as time passes, so a test changes the badge by assigning to
  // waiting.
  badge.Follow([&] { return waiting; });
  const auto shows = [&](Waiting now) {
    waiting = now;
    test.Play(0.2);
    return badge.redCount->object->ActiveSelf();
  };
  EXPECT_TRUE(shows({.toKnow = 2}));
  // Opening the button's view counts as a look: from here on 2 are known.
  ASSERT_TRUE(person.Tap("news"));
  test.Play(1);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  EXPECT_FALSE(shows({.toKnow = 2})) << "the player has left them there";
  // 3 is more than the 2 known ones, so there is news again.
  EXPECT_TRUE(shows({.toKnow = 3}));
  // Nothing waiting also lowers what is known. If 2 were still remembered, the single new one
  // below would stay hidden.
  EXPECT_FALSE(shows({}));
  EXPECT_TRUE(shows({.toKnow = 1})) << "the others are done";
  // The same as a look, without a tap on the button.
  badge.Know();
  EXPECT_FALSE(shows({.toKnow = 1}));
  EXPECT_TRUE(shows({.toCollect = 1, .toKnow = 1}));
  badge.Know();
  EXPECT_TRUE(shows({.toCollect = 1, .toKnow = 1})) << "a look collects nothing";
}

TEST_F(FarmScreenTest, AllButtonsOfAllFeaturesHaveRoomAndShowTheirSigns) {
  // A copy, because entries are taken out below while the game's own list has to stay whole.
  std::vector<HomeEntry> entries(HomeEntry::All().begin(), HomeEntry::All().end());
  // The life tree's button takes the place of the beginners' clock, and a menu that of what it folds, before
  // the leagues come.
  std::erase_if(entries, [](const HomeEntry& entry) {
    return entry.name == "newUserBuffBtn" || entry.name == "moreBtn" || entry.name == "rankingBtn";
  });
  // Leaving them out of the list only spares them the checks. On the screen they would still take
  // up room.
  for (const char* name : {"newUserBuffBtn", "rankingBtn"}) Screen().Find(name)->SetActive(false);
  // By value, since icon and view are changed for this test alone.
  for (HomeEntry entry : entries) {
    if (entry.icon.empty()) entry.icon = "shop";
    entry.view = "LevelDialog";
    // Buttons that the screen already has are kept, and the others are added. All are then
    // switched on, whatever the player's level is.
    if (!Screen().Find(entry.name)) Screen().Add(entry);
    Screen().Find(entry.name)->SetActive(true);
  }
  Screen().SetOrderMarking(OrderType::Plane, true);
  PlayerUI::SendPlayerButtonEffectEvent(PlayerUIButtonEffect::TraderFlash, false);
  PlayerUI::SendPlayerButtonEffectEvent(PlayerUIButtonEffect::HarborFlash, true);
  Screen().Get("friendBtn")->redPoint->Follow([] { return Waiting{.toCollect = 1, .isDot = true}; });
  Screen().Get("npcBtn")->redPoint->Follow([] { return Waiting{.toCollect = 12}; });
  test.Play(0.4);
  album.Add("allbuttons");
  EXPECT_TRUE(person.Sees("tradingBtn/marking") && !person.Sees("harborBtn/marking"));
  EXPECT_TRUE(Screen().Get("harborBtn")->flash->Active() && !Screen().Get("tradingBtn")->flash->Active());
  EXPECT_EQ(person.Read("npcBtn/redCount"), "12");

  engine::Run::Get<LayoutQueue>().Run();
  // Starts with two things that no button may cover. Each button joins the list after its own
  // check, so every pair is compared once.
  std::vector<Rect> taken = {Box::Of(person.Find("levelButton"))->OnScreen(),
                             Box::Of(person.Find("diamond"))->OnScreen()};
  for (const HomeEntry& entry : entries) {
    EXPECT_TRUE(CanTouch(entry.name)) << entry.name;
    const Rect own = Box::Of(Screen().Find(entry.name))->OnScreen();
    for (const Rect& other : taken) {
      // For each axis, the distance of the centres less half of both sizes. Two buttons of 80 by
      // 80 whose centres lie 100 apart in one row give 20 and -80: one positive axis is enough to
      // keep them apart.
      const Vec2 gap = glm::abs(own.Center() - other.Center()) - (own.Size() + other.Size()) / 2.f;
      EXPECT_GT(std::max(gap.x, gap.y), 0) << entry.name;
    }
    taken.push_back(own);
  }
}

TEST_F(FarmScreenTest, ItMakesRoomForAsLongAsAnybodyNeedsIt) {
  // Plays half a second before asking, so that bars on their way in or out have arrived.
  const auto shown = [&] {
    test.Play(0.5);
    return fmt::format("{}{}", CanTouch("craftBtn") ? "buttons " : "",
                       CanTouch("levelButton") ? "level" : "");
  };
  Hold shop = ui.AdvertisingMode();
  EXPECT_EQ(shown(), "level");
  // This hold ends as soon as it is taken, while the shop's is still there.
  ui.EditModeShow().End();
  EXPECT_EQ(shown(), "level") << "who leaves takes nothing from who stays";
  shop.End();
  EXPECT_EQ(shown(), "buttons level");

  ASSERT_TRUE(person.Tap("editBtn"));
  EXPECT_EQ(shown(), "");
  album.Add("editing");
  UI::Show<LevelDialog>()->Close();
  EXPECT_EQ(shown(), "") << "a dialog doesn't bring it back from the editor";
  // Taken while the editor is open, so that it outlasts the editor: the level comes back on
  // return, the buttons only when this hold ends too.
  Hold worker = ui.FristBuildMode();
  ASSERT_TRUE(person.Tap("BuildEdit/returnButton"));
  EXPECT_EQ(shown(), "level");
  worker.End();
  EXPECT_EQ(shown(), "buttons level");
}

TEST_F(FarmScreenTest, AWindowThatClosesLeavesTheHoldsOfOthers) {
  TheCamera& camera = engine::Run::Get<TheCamera>();
  {
    // Both live until the closing brace, and the checks after it rely on that.
    const Hold still = camera.SetCameraStatic(), deaf = ui.DisableClick();
    BuildEdit::ShowBuildEdit(BuildEditType::Multi);
    UI::Show<LevelDialog>();
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
    EXPECT_TRUE(camera.GetCameraStatic());
    EXPECT_FALSE(CanTouch("craftBtn"));
  }
  EXPECT_FALSE(camera.GetCameraStatic());
  EXPECT_TRUE(CanTouch("craftBtn"));
}

TEST_F(FarmScreenTest, NoTapReachesTheBarsWhileADialogIsOpen) {
  // Measured before a dialog opens. The tap then goes to a place and not to a button, so it meets
  // whatever lies on top there.
  const Vec2 level = Box::Of(person.Find("levelButton"))->OnScreen().Center();
  for (const char* name : {"SettingDialog", "UpgradeLevelDialog", "UpdateVersionDialog"}) {
    ASSERT_TRUE(GameManager::UIModule().ShowDialogByName(name));
    test.Play(1);
    person.TapAt(level);
    EXPECT_FALSE(person.Sees("LevelDialog")) << name;
  }
}

TEST_F(FarmScreenTest, NoTapOnABarReachesTheIsland) {
  int reached = 0;
  const Subscription taps =
      engine::Run::Get<PlayerControlsMouse>().onClick.Subscribe([&](Vec3) { ++reached; });
  const auto tap = [&](const char* bar) {
    engine::Run::Get<LayoutQueue>().Run();
    person.TapAt(Box::Of(person.Find(bar))->OnScreen().Center());
    // Reads the count and resets it in one go, so that a failure at one bar isn't counted again at
    // the next.
    EXPECT_EQ(std::exchange(reached, 0), 0) << bar;
    // A bar may have opened a dialog, which would cover the next one.
    GameManager::UIModule().CloseAllDialogs();
    test.Play(0.5);
  };
  for (const char* bar : {"ResourceBars/people", "ResourceBars/coin", "ResourceBars/diamond"}) tap(bar);
  ASSERT_TRUE(person.Tap("editBtn"));
  tap("ResourceBars/coin");
}

TEST_F(FarmScreenTest, ADayPassesIn24Minutes) {
  using enum EnvironmentType;
  engine::Run::Get<VantorQualitySettings>().SetQualityLevel(CustomPerformanceLevel::High);  // Low has no dusk
  OpenAt(Feature::Weather, 1);
  GameManager::WeatherModule().CloseSwitchWeather();
  test.Frame();
  std::vector<EnvironmentType> stages;
  // Each round lasts 59.5 + 0.5 = 60 seconds, so the samples are taken at minutes 0 to 24. The
  // last one falls on the same time of day as the first.
  for (int minute = 0; minute < 25; ++minute) {
    const EnvironmentType now = GameManager::WeatherModule().GetEnvironmentType();
    if (stages.empty() || stages.back() != now) stages.push_back(now);
    if (minute % 3 == 0) album.Add(fmt::format("day-{:02}", minute));
    test.clock.Step(59.5);
    test.Play(0.5);
  }
  // Four stages and the first once more, which closes the circle and is dropped below.
  ASSERT_EQ(stages.size(), 5u);
  stages.pop_back();
  // The day may begin at any stage, so the list is turned until the morning leads. Without a
  // morning nothing turns, and the comparison fails.
  std::ranges::rotate(stages, std::ranges::find(stages, EarlyMorning));
  EXPECT_EQ(stages, (std::vector{EarlyMorning, Noon, AtNightfall, Night}));
}

}  // namespace
}  // namespace game
