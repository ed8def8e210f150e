// The banners that slide in from the top of the screen.
#include <set>

#include "game/app/TipManager.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/AchievementConfig.h"
#include "game/events/achievements/NewMedalModel.h"
#include "game/guild/SocializePanel.h"
#include "game/map/UserResourceManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/level/LevelDialog.h"
#include "game/player/level/UpgradeLevelDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/RoadEdit.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/Words.h"
#include "game/ui/general/Celebration.h"
#include "tests/game/scene/Farm.h"
#include "tests/game/ui/AtHome.h"
#include "tests/game/ui/Windows.h"

namespace game {
namespace {

using UIBannerTest = AtHome;

// Raises banners and toasts over the home island and checks when they come, when they go, and that
// they cover nothing the player has to read or tap. A test shows a message, plays some seconds or
// frames, and compares the places on the screen of the message and of what must stay free.
// Achievement banners need the level raised first, since a new player gets none. Messages outlast
// the call that shows them, so loops play on between passes until the last one is gone.
TEST_F(UIBannerTest, AnAchievementShowsItsStageOnceTheFeatureIsOpen) {
  AchievementPopup::ShowTipMessage(103, 2);
  EXPECT_FALSE(person.Sees("achievementCanvasGroup"));
  GameManager::PlayerData().SetItem(kLevelKey, 20);
  AchievementPopup::ShowTipMessage(999, 0);
  EXPECT_FALSE(person.Sees("achievementCanvasGroup")) << "there is no such task";

  // Stages count from zero here: stage 2 reads " III" and has three stars, stage 0 reads " I" and
  // has one. Both tasks share one name, so only the suffix tells them apart.
  for (const auto& [task, stage, suffix] : {std::tuple{103, 2, " III"}, std::tuple{101, 0, " I"}}) {
    AchievementPopup::ShowTipMessage(task, stage);
    test.Play(1);
    Album::Add("banner-achievement");
    EXPECT_EQ(person.Read("achievementCanvasGroup/nameText"), LanguageHelper::Text("achv_harvest") + suffix);
    EXPECT_EQ(person.Find("starParent")->Children().Count(), stage + 1);
    EXPECT_FALSE(PlaceOf(person.Find("taskIcon")).Overlaps(PlaceOf(person.Find("starParent"))));
  }
  // With the second played in the loop, the last banner has had three seconds in all.
  test.Play(2);
  EXPECT_FALSE(person.Sees("achievementCanvasGroup"));
}

TEST_F(UIBannerTest, GainsAreSeenToLandBesideOneOrBeforeIt) {
  GameManager::PlayerData().SetItem(kLevelKey, 20);
  for (const bool isInWindow : {false, true}) {
    if (isInWindow) LevelDialog::ShowDialog();
    GameManager::PlayerData().AddPlayerResources(
        {.itemList = {{kWheat, 2}}, .addData = AddData::Done, .startPos = {800, 400}});
    test.Play(0.3);
    // The wheat is still on its way after 0.3 seconds, so the banner is asked for in the middle of
    // the flight.
    AchievementPopup::ShowTipMessage(103, 0);
    const engine::Object* sidebars = person.Find("ResourceBars/sidebars");
    int landing = 0;
    // Looks at every frame of the flight, since an overlap may last only a moment. The banner may
    // not be there yet, and bars that are not active take no room.
    for (; person.Sees("ResourceFlightNode"); test.Frame(), ++landing)
      if (const engine::Object* banner = person.Find("achievementCanvasGroup"))
        for (const engine::Object* bar : sidebars->Children())
          ASSERT_FALSE(bar->Active() && PlaceOf(bar).Overlaps(PlaceOf(banner))) << isInWindow;
    // Makes sure that the loop had frames to look at; with no flight it would pass without a
    // single check.
    EXPECT_GT(landing, 5);
    // The banner may wait for the gains to land, but it must not be lost.
    EXPECT_TRUE(person.WaitFor("achievementCanvasGroup", 4)) << isInWindow;
    test.Play(4);
  }
}

TEST_F(UIBannerTest, OneOfAnotherKindTakesItsPlaceAndLeavesNothingBehind) {
  GameManager::PlayerData().SetItem(kLevelKey, 20);
  AchievementPopup::ShowTipMessage(101, 0);
  test.Play(1);
  // Comes while the achievement may still be up. The two kinds share one place, so the newer one
  // takes it, while the toast after it has a place of its own and removes neither.
  ComPopupData::ShowTipMessage(ProductHelpPopupData{kEgg, 3, "Ada", "Avatar/1.png"}, TipType::ProductHelp);
  EventTipMessage::ShowTipMessage("A toast is no banner");
  test.Play(1);
  Album::Add("banner-help");
  EXPECT_FALSE(person.Sees("achievementCanvasGroup"));
  EXPECT_EQ(person.Read("productHelp/itemNum"), "x3");
  EXPECT_TRUE(person.Sees("tipCanvasGroup"));
  test.Play(2);
  EXPECT_FALSE(person.Sees("productHelp"));
}

// So no tap is taken from it, whichever comes first.
TEST_F(UIBannerTest, NoWindowHasAnythingWhereTheyHang) {
  test.critic.Tolerate("the level is too low");  // some are still shut
  GameManager::PlayerData().SetItem(kLevelKey, 20);
  ComPopupData::ShowTipMessage(ProductHelpPopupData{.ItemId = kEgg,
                                                    .ItemNum = 30,
                                                    .FromUserName = "Grandfather Winter",
                                                    .FromUserIcon = "Avatar/1.png",
                                                    .Closer = "Bench for two +12"},
                               TipType::ProductHelp);
  test.Play(1);
  Album::Add("banner-closer");
  // The long name, the number and the closer make for a large banner. Its place is copied, since
  // the banner itself is gone before the first window opens.
  const engine::Rect lane = PlaceOf(person.Find("productHelp"));
  test.Play(3);
  std::vector<std::function<void()>> windows = HomeWindows();
  std::ranges::copy(InnerWindows(), std::back_inserter(windows));
  std::set<std::string> seen;
  for (const auto& open : windows) {
    // If an opener does nothing, the window before it would otherwise still be on top and be
    // measured twice.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
    open();
    test.Play(1);
    const UI::Dialog* window = GameManager::UIModule().GetTopDialog();
    // Some openers show no window at this level; the count at the end keeps such skips from
    // emptying the test.
    if (!window) continue;
    seen.emplace(window->Name());
    std::vector<engine::Rect> needed;
    AddButtons(*window->object, needed), AddWords(*window->object, needed);
    AddTitles(*window->object, needed);
    EXPECT_EQ(HiddenWords(lane, needed), 0) << window->Name();
  }
  // Names are kept in a set, so a window that is opened in two ways counts once.
  EXPECT_GT(seen.size(), 30u);
}

TEST_F(UIBannerTest, AToastLeavesTheBannerToBeReadWhicheverComesFirst) {
  GameManager::PlayerData().SetItem(kLevelKey, 20);
  // Either way the look is taken one second after the banner was asked for: the toast is then 1
  // second old if it came first and 0.4 if it came second.
  for (const bool isToastFirst : {true, false}) {
    if (isToastFirst) EventTipMessage::ShowTipMessage("Off it goes!");
    AchievementPopup::ShowTipMessage(101, 0);
    test.Play(0.6);
    if (!isToastFirst) EventTipMessage::ShowTipMessage("Off it goes!");
    test.Play(0.4);
    ASSERT_TRUE(person.Sees("layoutRect"));
    EXPECT_FALSE(PlaceOf(person.Find("layoutRect")).Overlaps(PlaceOf(person.Find("achievementCanvasGroup"))));
    test.Play(4);
  }
}

TEST_F(UIBannerTest, AToastGoesWithWhatItWasSaidOf) {
  for (const bool isInWindow : {false, true}) {
    if (isInWindow) LevelDialog::ShowDialog();
    test.Play(0.5);
    EventTipMessage::ShowTipMessage("Somebody has just bought all of the eggs.");
    test.Play(0.5);
    EXPECT_TRUE(person.Sees("layoutRect"));
    UpgradeLevelDialog::ShowDialog();
    // A single frame is enough: the older toast has to go at once and not fade out under the new
    // window.
    test.Frame();
    EXPECT_FALSE(person.Sees("layoutRect")) << "it would lie on the star";
    // No frame passes between this toast and the next window, so the two belong together and the
    // toast must outlive the opening.
    EventTipMessage::ShowTipMessage("It snows.");
    LevelDialog::ShowDialog();
    test.Play(0.5);
    EXPECT_TRUE(person.Sees("layoutRect")) << "that was said as the window opened";
    GameManager::UIModule().CloseAllUIDialogAndFrame();
  }
}

TEST_F(UIBannerTest, AToastLeavesTheTitleOfANewLevelToBeReadWheneverItComes) {
  // The first pass raises the toast in the same moment as the window, the others at later points
  // of its opening.
  for (const float after : {0.f, 0.3f, 0.6f, 1.2f}) {
    UpgradeLevelDialog::ShowDialog();
    test.Play(after);
    EventTipMessage::ShowTipMessage("It snows.");
    int hidden = 0;
    for (int frame = 0; frame < 100; ++frame, test.Frame())
      if (person.Sees("layoutRect") && person.Sees("UpgradeLevelDialog/title"))
        hidden +=
            PlaceOf(person.Find("layoutRect")).Overlaps(PlaceOf(person.Find("UpgradeLevelDialog/title")));
    // Each frame adds one if the two overlap, so a single frame out of the hundred is let pass.
    EXPECT_LE(hidden, 1) << after;
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(3);
  }
}

// What was won in a small game is told as its player leaves.
TEST_F(UIBannerTest, AnAwardComesOnceNoCloudHidesIt) {
  GameManager::PlayerData().SetItem(kLevelKey, 20);
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(false);
  test.Play(0.3);
  AchievementPopup::ShowTipMessage(101, 0);
  // Long enough for a banner to come and go, as in the first test. One that was merely hidden by
  // the clouds would be used up by now, so it has to be held back.
  test.Play(3);
  EXPECT_FALSE(person.Sees("achievementCanvasGroup"));
  clouds.CloudOut();
  EXPECT_TRUE(person.WaitFor("achievementCanvasGroup", 4));
  EXPECT_FALSE(clouds.IsCovering());
}

TEST_F(UIBannerTest, AToastLeavesTheCountersToBeRead) {
  const Vec2 usual = engine::Run::Get<engine::Canvases>().Window();
  // The usual size comes last, so the window is left as it was found.
  for (const Vec2 size : {Vec2(1024, 768), {1280, 720}, {2400, 1080}, usual}) {
    engine::Run::Get<engine::Canvases>().SetWindow(size);
    EventTipMessage::ShowTipMessage(
        "Somebody has just bought all of the eggs, the bread and the milk from your stall, and sends "
        "thanks.");
    test.Play(1.5);
    ASSERT_TRUE(person.Sees("layoutRect"));
    for (const char* counter : {"level", "people", "coin", "diamond"}) {
      const engine::Object* shown = person.Find(fmt::format("ResourceBars/{}", counter));
      ASSERT_TRUE(shown) << counter;
      EXPECT_FALSE(PlaceOf(person.Find("layoutRect")).Overlaps(PlaceOf(shown)))
          << counter << " at " << size.x;
    }
  }
}

TEST_F(UIBannerTest, BannersFitBetweenTheCounters) {
  GameManager::PlayerData().SetItem(kLevelKey, 20);
  // A failed ASSERT_TRUE leaves only this lambda, so the second banner is still tried when the
  // first is missing.
  const auto leavesCounters = [&](std::string_view banner) {
    test.Play(1);
    Album::Add(fmt::format("banner-{}", banner));
    const engine::Object* shown = person.Find(banner);
    ASSERT_TRUE(shown);
    for (const char* counter : {"level", "people", "coin", "diamond"})
      EXPECT_FALSE(PlaceOf(shown).Overlaps(PlaceOf(person.Find(fmt::format("ResourceBars/{}", counter)))))
          << counter;
  };
  AchievementPopup::ShowTipMessage(903, 2);  // the longest name
  leavesCounters("achievementCanvasGroup");
  ComPopupData::ShowTipMessage(ProductHelpPopupData{kEgg, 30, "Grandfather Winter", "Avatar/1.png"},
                               TipType::ProductHelp);
  leavesCounters("productHelp");
}

TEST_F(UIBannerTest, AToastLeavesWhatWasTappedToBeSeen) {
  const Vec2 window = engine::Run::Get<engine::Canvases>().Window();
  // Goes down the middle of the screen in nine taps, from 0.95 to 0.15 of its height. With a
  // height of 720 that is from 684 to 108, counted from the lower edge.
  for (float height = 0.95f; height > 0.1f; height -= 0.1f) {
    const Vec2 tapped = window * Vec2(0.5f, height);
    person.TapAt(tapped);
    EventTipMessage::ShowTipMessage("Not ripe yet.");
    // The times add up: the toast is looked at 0.2 and then 1.4 seconds after it was raised.
    for (const double seconds : {0.2, 1.2}) {
      test.Play(seconds);
      const engine::Rect toast = PlaceOf(person.Find("TipManager/layoutRect"));
      EXPECT_FALSE(toast.Contains(tapped)) << height;
      EXPECT_GE(toast.y, 0) << "cut off by the screen's lower edge";
    }
    Album::Add(fmt::format("toast-beside-{:.2f}", height));
    // A tap may have opened something, which must not stand in the way of the next one.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.4);
  }
}

TEST_F(UIBannerTest, AToastLeavesWhatToDoWithARoadToBeRead) {
  // The toast is either there before the title or comes when the title already stands, so each has
  // to give the other room.
  for (const bool isAtOnce : {true, false}) {
    if (isAtOnce) EventTipMessage::ShowTipMessage(LanguageHelper::Text("building_never_here"));
    RoadEdit::StartDrawing(RoadEdit::kRoad);
    test.Play(0.7);
    ASSERT_TRUE(person.Sees("RoadEdit/buildTitleText"));
    if (!isAtOnce) EventTipMessage::ShowTipMessage(LanguageHelper::Text("building_never_here"));
    // Looks twice, at 0.2 and 0.9 seconds after the title was found, so a toast that is still
    // moving is caught as well as one at rest.
    for (const double seconds : {0.2, 0.7}) {
      test.Play(seconds);
      EXPECT_FALSE(PlaceOf(person.Find("TipManager/layoutRect"))
                       .Overlaps(PlaceOf(person.Find("RoadEdit/buildTitleText"))))
          << isAtOnce;
    }
    Album::Add("toast-road");
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(4);
  }
}

// A building may be finished while its owner writes to a friend.
TEST_F(UIBannerTest, WhatIsCelebratedOnTheIslandLeavesTheChatToBeRead) {
  GameManager::PlayerData().SetItem(kLevelKey, 20);
  SocializePanel::Open(SocialPanelTabType::WorldChat);
  test.Play(1);
  const engine::Object* chat = person.Find("SocializePanel/sheet");
  ASSERT_TRUE(chat);
  engine::Object* farmhouse = GameManager::UserResourceManager().GetConstructionAssets(kFarmhouse).at(0);
  engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(farmhouse->Position(), {});
  test.Play(1);
  Celebration::Announce({.text = LanguageHelper::Text("complete"), .thing = farmhouse});
  for (int part = 0; part < 8; ++part) {
    test.Play(0.3);
    const engine::Object* board = person.Find("TipManager/layoutRect");
    // The board has to stand through part 5, which is 1.8 seconds; in the last two looks it may be
    // gone, and then there is nothing to compare.
    EXPECT_TRUE(board || part > 5);
    EXPECT_FALSE(board && PlaceOf(board).Overlaps(PlaceOf(chat))) << part;
  }
  Album::Add("celebrated-over-chat");
}

TEST_F(UIBannerTest, ALongToastStandsUntilItIsRead) {
  EventTipMessage::ShowTipMessage("No raccoon dares to take crops while their owner is playing.");
  test.Play(3.2);
  // Being found is not enough, since a toast that is fading out is still found; it has to be
  // nearly opaque to be read.
  EXPECT_GT(person.Find("TipManager/tipCanvasGroup")->Get<engine::Group>()->alpha, 0.9f);
  test.Play(2);
  EXPECT_FALSE(person.Sees("TipManager/tipCanvasGroup"));
}

TEST_F(UIBannerTest, AMedalNamesTheThresholdOfItsStage) {
  // The patterns below stand where a language key belongs and have no entry of their own, so the
  // complaint about them is expected.
  test.critic.Expect("there is no text for {");
  MedalInfoConfData medal{.pointStage = {10, 20, 30, 40}, .languageKey = "{0}"};
  // Unlike the achievements above, medal stages count from one: stage 3 names the third threshold,
  // 30. Stage 0, before anything is reached, names the first one, 10, just as stage 1 would.
  for (const auto& [stage, words] : std::map<int, std::string>{{0, "10"}, {2, "20"}, {3, "30"}, {4, "40"}})
    EXPECT_EQ(NewMedalModel::TextOf(medal, stage), words) << stage;
  // The limit is in minutes and the text in days: 4320 / 1440 = 3.
  medal.timeLimit = 4320;
  medal.languageKey = "{1} in {0} days";
  EXPECT_EQ(NewMedalModel::TextOf(medal, 1), "10 in 3 days");
}

// Built on Farm for its LookAt and OnScreen. The set-up of AtHome does not run here, so the test
// has to play to the home island and close the dialogs itself.
class BusyHandsTest : public testing::Test, protected Farm {};

TEST_F(BusyHandsTest, AToastLeavesTheWholeBuildingAndAllPlotsAtWorkToBeSeen) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  // Closes everything when it is done, so whatever a caller needs from an open window has to be
  // read before the call.
  const auto expectClear = [&](const std::vector<const Object*>& things) {
    EventTipMessage::ShowTipMessage("Not yet.");
    test.Play(0.5);
    const engine::Rect toast = Box::Of(person.Find("TipManager/layoutRect"))->OnScreen();
    for (const Object* thing : things) EXPECT_FALSE(PlaceOfThing(thing)->Overlaps(toast)) << thing->name;
    album.Add("toast-beside-work");
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
  };
  const Object& bakery = *GameManager::UserResourceManager().GetConstructionAssets(kBakery).front();
  LookAt(bakery.Position() + Vec3(-6, 0, -6));  // so it stands high up on the screen
  person.TapAt(OnScreen(bakery));
  // Whatever the tap opened is closed again, so the toast has the building to keep clear of and no
  // window.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(0.5);
  expectClear({&bakery});

  PlantPanel::ShowFrame(*Soil::GetSoils().front());
  test.Play(1.5);
  // Read while the panel is still open, as it is the planting there that puts plots to work.
  const std::vector<const Object*> plots = PlantBaseDialog::PlotsAtWork();
  // With no plots the check would have nothing to compare and would pass.
  ASSERT_FALSE(plots.empty());
  expectClear(plots);
}

}  // namespace
}  // namespace game
