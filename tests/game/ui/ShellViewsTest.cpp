// Clouds, cards, odds, and the bubbles of the home screen.
#include <numeric>
#include <set>

#include "engine/Engine.h"
#include "engine/core/HiddenWork.h"
#include "engine/platform/Window.h"
#include "engine/scene/World.h"
#include "engine/ui/Group.h"
#include "engine/ui/LastPicture.h"
#include "game/account/login/AgreeDialog.h"
#include "game/account/login/DeleteAccountDialog.h"
#include "game/account/login/QuitGameDialog.h"
#include "game/base/components/SceneHelpers.h"
#include "game/config/ConfigModule.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/items/ChestRandomRewardDialog.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/items/ExtensionPopupDialog.h"
#include "game/items/FlipRewardsDialog.h"
#include "game/minigames/hub/island/IsLandUi.h"
#include "game/player/catalogue/Avatars.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/level/LevelItemCell.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/CameraShake.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/Vibration.h"
#include "game/social/friends/FriendDialog.h"
#include "game/ui/CloudBanks.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/general/WebLinks.h"
#include "tests/game/ui/AtHome.h"
#include "tests/game/ui/Windows.h"

namespace game {
namespace {

// Plays on the home screen as a person would, by taps, keys and waiting, and checks what is then
// in sight. The cloud tests follow the curtain through closing and parting, with bubbles, windows
// and long frames in between. Others check that stray or hurried taps do no harm, and that single
// windows, the camera and the vibration behave. Much rests on timing: the waits between steps are
// chosen to fall before, within or after an animation, so changing one can change what a test
// proves.
struct ShellViewsTest : AtHome {
  // A window with a prize opens, and "Collect" lies there.
  void CollectAt(Vec2 place) {
    auto* prize = UI::Show<CloverChestAnimDialog>({.isBoxEnabled = false});
    ASSERT_TRUE(prize);
    person.Wait(1);
    // The button is switched on and moved by hand, so that the tap which closes the window lands
    // exactly on the place the caller wants to test next.
    prize->exitBtn->object->SetActive(true);
    Box::Of(prize->exitBtn->object)->MoveTo(place);
    person.Wait(0.4);
    person.TapAt(place);
    // A failed assertion leaves only this helper, so callers wrap it in ASSERT_NO_FATAL_FAILURE to
    // stop as well.
    ASSERT_FALSE(GameManager::UIModule().FindDialog<CloverChestAnimDialog>());
  }
};

TEST_F(ShellViewsTest, CloudsCloseWholeBeforeTheyPartAndTakeTapsMeanwhile) {
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(true);
  // A second call while the clouds are closing must not start them afresh: they still have to be
  // shut after 0.3 + 0.4 = 0.7 seconds.
  clouds.CloudIn(true);
  person.Wait(0.3);
  Album::Add("clouds-coming");
  EXPECT_TRUE(clouds.IsAnimationPlaying());
  person.Wait(0.4);
  Album::Add("clouds");
  EXPECT_FALSE(clouds.IsAnimationPlaying());
  EXPECT_FALSE(person.Sees("CloudCurtain/loadingText")) << "it would only flash up";
  person.Wait(1.5);
  EXPECT_TRUE(person.Sees("CloudCurtain/loadingText"));
  EXPECT_FALSE(person.Tap("PlayerUI/settingBtn"));
  clouds.CloudOut();
  person.Wait(0.7);
  EXPECT_FALSE(person.Sees("CloudCurtain"));

  // Parting is asked for before the clouds have closed. They must finish closing first, so they
  // still move after 0.8 seconds, and the button below can be tapped after 1.2.
  clouds.CloudIn(false);
  clouds.CloudOut();
  person.Wait(0.8);
  EXPECT_TRUE(clouds.IsAnimationPlaying());
  person.Wait(0.4);
  EXPECT_TRUE(person.Tap("PlayerUI/settingBtn"));
}

// What the clouds cover may take long to build, and looks unfinished in its first frame.
TEST_F(ShellViewsTest, CloudsCloseAndPartOverSeveralFramesHoweverLongThoseTake) {
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(true);
  // One frame of 1.5 seconds is longer than the whole closing of about 0.7. The clouds must still
  // be moving after it, so such a frame may not count in full.
  engine::Run::Get<engine::Engine>().Step(1.5);
  EXPECT_TRUE(clouds.IsAnimationPlaying());
  person.Wait(1);
  EXPECT_FALSE(clouds.IsAnimationPlaying());
  clouds.CloudOut();
  engine::Run::Get<engine::Engine>().Step(1.5);
  Album::Add("clouds-after-a-long-frame");
  EXPECT_TRUE(clouds.IsAnimationPlaying());
  person.Wait(0.7);
  EXPECT_FALSE(person.Sees("CloudCurtain"));
}

TEST_F(ShellViewsTest, CloudsPartInTheEndOverAPictureThatIsNeverWhole) {
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(false);
  person.Wait(0.7);
  clouds.CloudOut();
  const auto partWithin = [&](double seconds) {
    return person.WaitUntil(
        [&] {
          // Set again at each poll, so that the picture is reported as unfinished for the whole
          // wait.
          engine::Run::Get<engine::HiddenWork>().lacks = true;
          return !clouds.IsCovering();
        },
        seconds);
  };
  // The clouds hold for at least five seconds over an unfinished picture, but must give up within
  // the seven after that, or the player would be shut out for good.
  EXPECT_FALSE(partWithin(5));
  EXPECT_TRUE(partWithin(7));
}

TEST_F(ShellViewsTest, NoBubbleLiesOverTheClouds) {
  Object& button = *person.Find("PlayerUI/settingBtn");
  // Both kinds of bubble share the base class that isOpen looks for, so one check serves for
  // either.
  const std::vector<std::function<void()>> open{
      [&] { CommonBaseBubble::Open<CommonInfoBubble>(button, {.Title = "Menu"}); },
      [&] { ActivityBubble::CreateBubble(button, "News", CommonBaseBubble::Side::Right); }};
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  const auto isOpen = [] { return engine::Run::Get<engine::World>().FindByType<CommonBaseBubble>(); };
  for (const auto& one : open) {
    one();
    person.Wait(0.5);
    EXPECT_TRUE(isOpen());
    clouds.CloudIn(false);
    person.Wait(0.4);
    // The bubble has to be gone 0.4 seconds into the closing, not just when the clouds are shut.
    EXPECT_FALSE(isOpen());
    clouds.CloudOut();
    person.Wait(1.5);
  }
}

TEST_F(ShellViewsTest, CloudsAreAsDarkAsTheNight) {
  // The brightness is read from drawn pixels, so this test needs a window to draw into, even one
  // that is not shown.
  ASSERT_TRUE(engine::Run::Get<engine::Window>().Open({.size = {64, 36}, .headless = true}));
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  // Sets the hour, lets the light settle, and takes the picture while the clouds are shut. They
  // part again before it returns, so the next call starts from an open view.
  const auto brightness = [&](EnvironmentType hour) {
    GameManager::WeatherModule().OpenSwitchWeather(hour);
    person.Wait(5);
    clouds.CloudIn(false);
    person.Wait(0.7);
    auto& engine = engine::Run::Get<engine::Engine>();
    engine.Draw();
    const std::vector<uint8_t> seen = engine.Picture().Read().pixels;
    clouds.CloudOut();
    person.Wait(2);
    // The mean of all bytes of the picture, from 0 to 255. Starting from 0. makes the sum a
    // double. With a mean of 200 at noon, the night has to stay below 160.
    return std::accumulate(seen.begin(), seen.end(), 0.) / double(seen.size());
  };
  EXPECT_LT(brightness(EnvironmentType::Night), 0.8 * brightness(EnvironmentType::Noon));
}

TEST_F(ShellViewsTest, CloudsPartOverNothingThatClosedBehindThem) {
  ASSERT_TRUE(engine::Run::Get<engine::Window>().Open({.size = {320, 180}, .headless = true}));
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  const auto left = [] { return engine::Run::Get<engine::World>().FindByType<engine::LastPicture>(); };
  ASSERT_TRUE(UI::Show<CloverChestAnimDialog>({.isBoxEnabled = false}));
  person.Wait(1);
  clouds.CloudIn(false);
  person.Wait(0.7);
  GameManager::UIModule().CloseAllDialogs();
  // Closing the window leaves a last picture of it behind. This makes sure there is one, or its
  // absence later would prove nothing.
  ASSERT_TRUE(left());
  clouds.CloudOut();
  const auto* banks = person.Find("CloudCurtain/clouds")->Get<CloudBanks>();
  // Stops at the first moment the banks no longer cover everything, which is when a leftover would
  // come into view.
  ASSERT_TRUE(person.WaitUntil([&] { return banks->cover < 1; }));
  EXPECT_FALSE(left());
  EXPECT_EQ(person.Find("Mask/UIMask")->Get<engine::Group>()->alpha, 0) << "the dusk behind the window";
}

TEST_F(ShellViewsTest, CloudsPartOverTheDuskOfAWindowThatOpenedBehindThem) {
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(false);
  person.Wait(0.7);
  clouds.CloudOut();
  // The window opens after the parting was asked for, but while the clouds still cover the screen.
  ASSERT_TRUE(UI::Show<CloverChestAnimDialog>({.isBoxEnabled = false}));
  const auto* banks = person.Find("CloudCurtain/clouds")->Get<CloudBanks>();
  ASSERT_TRUE(person.WaitUntil([&] { return banks->cover < 1; }));
  const auto* dusk = person.Find("Mask/UIMask")->Get<engine::Group>();
  const float seen = dusk->alpha;
  person.Wait(1);
  EXPECT_GT(seen, 0);
  // The dusk was already at its full strength when the first gap appeared, so the player does not
  // see it fade in.
  EXPECT_EQ(seen, dusk->alpha);
}

TEST_F(ShellViewsTest, ATapOnAWindowsOwnTitleIsNotBesideIt) {
  int titles = 0;
  for (const auto& open : HomeWindows()) {
    open();
    person.Wait(0.8);
    const Ref<UI::Dialog> window = GameManager::UIModule().GetTopDialog();
    // Not every entry has to leave a dialog on top; those without one are passed over.
    if (!window) continue;
    for (const Object* part : window->object->Children()) {
      const auto* text = part->Get<Text>();
      if (!text || text->skin != "title" || !part->Active()) continue;
      const Rect plate = PlaceOf(part);
      // Aims near the edge of the title's plate rather than at its middle: a plate at 100 with a
      // height of 40 is tapped at 134.
      person.TapAt({plate.Center().x, plate.y + plate.height * 0.85f});
      person.Wait(0.6);
      ++titles;
      EXPECT_TRUE(window && window->object->Active());
      // Once the window is gone its children must not be walked any further.
      if (!window) break;
    }
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    person.Wait(0.4);
  }
  // Keeps the test from passing when hardly any titles were found.
  EXPECT_GT(titles, 10);
}

// Buttons that the player could press now and would miss what one tap too many costs. One for each part of
// the screen.
std::vector<Ref<Button>> ButtonsInSight() {
  // Held as Ref because the caller opens and closes windows between uses, and a button may be gone
  // by the time its turn comes.
  std::vector<Ref<Button>> found;
  const Vec2 window = engine::Run::Get<engine::Canvases>().Window();
  // Feels the screen at 25 points, given as fractions of the window, so the result does not depend
  // on its size.
  for (const float y : {0.15f, 0.35f, 0.5f, 0.65f, 0.85f}) {
    for (const float x : {0.2f, 0.35f, 0.5f, 0.65f, 0.8f}) {
      const Object* touched = engine::Run::Get<engine::Canvases>().Touched(Vec2(x, y) * window);
      // The touch may land on a label or picture inside a button, so the search climbs to the
      // button around it.
      Button* button = touched ? touched->GetInParent<Button>() : nullptr;
      const bool counts = button && button->interactable && !button->isHarmless &&
                          !button->object->GetInParent<engine::Canvas>()->isOfScene;
      // A wide button can lie under several points, but is listed once.
      if (counts && std::ranges::find(found, button, &Ref<Button>::Get) == found.end())
        found.emplace_back(button);
    }
  }
  return found;
}

TEST_F(ShellViewsTest, ATiredSecondTapPressesNothingThatTheFirstHasUncovered) {
  test.critic.Tolerate("the level is too low");
  std::vector<std::function<void()>> windows = HomeWindows();
  std::ranges::copy(InnerWindows(), std::back_inserter(windows));
  Ref<Button> below;
  int pressed = 0, tried = 0;
  // Counts only presses of the button under test, so the tap on "Collect" does not add to the
  // number.
  const engine::Subscription presses = engine::Run::Get<engine::ButtonPresses>().onDown.Subscribe(
      [&](Button& button) { pressed += &button == below.Get(); });
  for (const auto& open : windows) {
    open();
    person.Wait(1);
    for (const Ref<Button>& button : ButtonsInSight()) {
      if (!button || !button->object->Active()) continue;
      below = button;
      const Vec2 at = PlaceOf(button->object).Center();
      // The first tap went beside the window's button, so the second aims a little better.
      const float beside = engine::Run::Get<engine::Canvases>().Window().y * (button->costs ? 0.08f : 0.03f);
      ASSERT_NO_FATAL_FAILURE(CollectAt(at - Vec2(0, beside)));
      person.Wait(0.7);
      // The button may have vanished along with the prize window. Such a case is not counted as
      // tried.
      if (!below) continue;
      person.TapAt(at + Vec2(12, 0));
      ++tried;
      // Reading the count also sets it back to 0, so one failure is not blamed on the buttons that
      // follow.
      EXPECT_EQ(std::exchange(pressed, 0), 0) << PathOf(*below->object);
    }
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    person.Wait(0.4);
  }
  EXPECT_GT(tried, 60);
}

TEST_F(ShellViewsTest, TwoQuickTapsBesideAQuestionAgreeToNothing) {
  AgreeDialog::ShowDialog();
  person.Wait(1);
  const Object* agree = person.Find("AgreeDialog/confirmButton");
  ASSERT_TRUE(agree);
  // The place is noted while the button is still in view, before the question opens over it.
  const Vec2 at = PlaceOf(agree).Center();
  person.PressBack();
  person.Wait(1);
  ASSERT_TRUE(person.Sees("QuitGameDialog"));
  // The first tap closes the question, and the second, 0.3 seconds later, falls where the
  // agreement's button lies uncovered. It must not count as consent.
  for (int tap = 0; tap < 2; ++tap) {
    person.TapAt(at);
    person.Wait(0.3);
  }
  EXPECT_FALSE(person.Sees("QuitGameDialog"));
  EXPECT_TRUE(person.Sees("AgreeDialog"));
}

TEST_F(ShellViewsTest, WindowsAreClosedOneRightAfterTheOther) {
  SocializePanel::Open(SocialPanelTabType::FriendsPage);
  person.Wait(1);
  const Vec2 cross = PlaceOf(person.Find("SocializePanel/closeBtn")).Center();
  // The counterpart to the tired second tap: a cross that has just been uncovered must answer
  // soon, or closing several windows in a row would feel stuck.
  ASSERT_NO_FATAL_FAILURE(CollectAt(cross));
  person.Wait(0.5);
  person.TapAt(cross + Vec2(12, 0));
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("SocializePanel/closeBtn"));
}

// As on this machine.
TEST_F(ShellViewsTest, WhereNoBrowserOpensThePlayerGetsTheAddress) {
  const std::string page = "https://example.org/terms";
  WebLinks::Open(page);
  person.Wait(0.3);
  EXPECT_NE(person.Read("TipManager/textDescrip").find(page), std::string::npos);
  // The address is also put on the clipboard, so the player need not copy it from the tip by hand.
  EXPECT_EQ(engine::Run::Get<Window>().Clipboard(), page);
}

TEST_F(ShellViewsTest, CardsAreTurnedBeforeTheyCanBeLeft) {
  FlipRewardsDialog::ShowDialog({{kCoinKey, 500}, {kDiamondKey, 3}, {206, 2}});
  person.Wait(0.9);
  Album::Add("cards-down");
  EXPECT_FALSE(person.Sees("CardItem/content"));
  // The back key must not close the dialog while the cards lie face down: the button to leave
  // still has to appear within two seconds.
  person.PressBack();
  ASSERT_TRUE(person.WaitFor("FlipRewardsDialog/okButton", 2));
  Album::Add("cards-up");
  EXPECT_FALSE(person.Sees("CardItem/back"));
  EXPECT_TRUE(person.Tap("FlipRewardsDialog/okButton"));
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("FlipRewardsDialog"));
}

TEST_F(ShellViewsTest, EveryQuestionIsCancelledByTheBackKeyAndByATapBesideIt) {
  const std::function<void()> questions[] = {
      [] { CommonMsgDialog::Ask("Join us?", nullptr); },
      [] { ExtensionPopupDialog::ShowDialog("Throw it away?", 0, nullptr); },
      [] { FriendTipsDialog::ShowDialog(FriendPageType::CurrentFriend, nullptr); },
      [] { QuitGameDialog::ShowDialog(); },
      [] { DeleteAccountDialog::ShowDialog("100001"); },
  };
  const UIModule& ui = GameManager::UIModule();
  for (const auto& ask : questions) {
    // Each question is asked afresh for either way out, since the first way has already closed it.
    for (const bool isKey : {true, false}) {
      ask();
      person.Wait(1.5);
      ASSERT_TRUE(ui.HasDialogOpen());
      // Names the open dialog in any failure below, as the loop itself does not tell which
      // question it was.
      SCOPED_TRACE(ui.GetTopDialog()->Name());
      isKey ? person.PressBack() : person.TapAt({20, 450});
      person.Wait(0.6);
      EXPECT_FALSE(ui.HasDialogOpen());
    }
  }
}

TEST_F(ShellViewsTest, OddsAreWrittenInPercent) {
  const ItemConfig& items = *GameManager::ConfigModule().newConfigTable.itemConfigData;
  ChestItem chest = items.chestConfig.chestList.at(0);
  // Chances are given in hundredths of a percent: 2550 becomes 25.5% and 1 becomes 0.01%. A
  // negative value is shown as 0%, and trailing zeros are dropped.
  chest.showRule.showProbability = {
      {"coin", 0, -5}, {"coin", 0, 1}, {"coin", items.cardInfo.at(0).id, 2550}, {"coin", 0, 10000}};
  ChestRandomRewardDialog::ShowDialog(chest);
  person.Wait(0.5);
  Album::Add("odds");
  int row = 0;
  for (const char* odds : {"0%", "0.01%", "25.5%", "100%"})
    EXPECT_EQ(person.Read(fmt::format("ChestRandomRewardDialog/rows/{}/rarityText", row++)), odds);
}

TEST_F(ShellViewsTest, TheCogwheelsMenuGoesAtATapBesideIt) {
  ASSERT_TRUE(person.Tap("PlayerUI/settingBtn"));
  person.Wait(0.4);
  Album::Add("menu");
  // The offset is in the canvas's own units and has to be scaled to the window: at a scale of 0.5,
  // 205 becomes 102.5. The point still lies on the bubble, so the tap must not close it.
  person.TapAt(PlaceOf(person.Find("SettingBubble")).Center() +
               Vec2(205, 0) * canvas->object->LocalScale().x);
  person.Wait(0.4);
  EXPECT_TRUE(person.Sees("SettingBubble")) << "its own edge was tapped";
  person.TapAt(engine::Run::Get<Canvases>().Window() * Vec2(0.6f, 0.9f));
  person.Wait(0.4);
  EXPECT_FALSE(person.Sees("SettingBubble"));

  CommonBaseBubble::CreateBubble("NewUserBuffBubble", *person.Find("PlayerUI/settingBtn"),
                                 CommonBaseBubble::Side::Down);
  person.Wait(0.4);
  Album::Add("buff");
  EXPECT_THAT(person.Read("NewUserBuffBubble/descText"), testing::HasSubstr("Construction"));
}

TEST_F(ShellViewsTest, TheLogIsShownAtAKey) {
  LogInfo("a <b>line</b> to look for");
  for (const bool shown : {true, false}) {
    // Sends the key down and up again, so each round is one full press: the first shows the log
    // and the second hides it.
    for (const bool down : {true, false}) engine::Run::Get<Input>().Push(InputEvent::Press(Key::F12, down));
    person.Wait(0.1);
    ASSERT_EQ(person.Sees("Log/lines"), shown);
    // Looks for words after the tags, so the check does not depend on how the markup is written
    // out.
    if (shown) EXPECT_THAT(person.Read("Log/lines"), testing::HasSubstr("to look for"));
    Album::Add(shown ? "log" : "no-log");
  }
}

TEST_F(ShellViewsTest, AHeldUnlockTellsWhatItBrings) {
  auto* cell = Open<LevelItemCell>();
  for (const BuildingConfData& building : BuildingInfo::GetAllBuildConf()) {
    // The same cell is filled again for each building, so nothing may linger from the one before.
    cell->SetData(building.id);
    cell->showAction.Raise();  // a text that is missing fails the test
  }
  cell->SetData(kFarmhouse);
  cell->showAction.Raise();
  EXPECT_TRUE(cell->buildInfo->Active());
  // The farmhouse is a building that brings room for people, so its number must not stay at zero.
  EXPECT_NE(cell->population->text.Str(), "0");
}

TEST_F(ShellViewsTest, TheExpeditionsPanelLeadsToItsWarehouseAndHome) {
  engine::Run::Get<TheUI>().Screen()->ShowIsLandUI();
  engine::Run::Get<TheUI>().GetPanel<IsLandUi>()->Init();
  person.Wait(0.2);
  Album::Add("expedition");
  ASSERT_TRUE(person.Tap("IsLandUi/stashButton"));
  ASSERT_TRUE(person.WaitFor("StashDialog"));
  // The warehouse has to be closed first, as it lies over the panel whose button is tapped next.
  person.PressBack();
  person.Wait(0.5);
  ASSERT_TRUE(person.Tap("IsLandUi/quitButton"));
  // Leaving begins with the clouds; the test ends there and does not wait for the home screen.
  EXPECT_TRUE(person.Sees("CloudCurtain"));
}

TEST_F(ShellViewsTest, ShakesTakeTurnsAndLeaveTheCameraWhereItWas) {
  Object* camera = Object::Create("camera");
  camera->SetLocalPosition({1, 2, 3});
  auto* shake = camera->Add<CameraShake>();
  shake->Play({ShakeCameraData::Sideways, 0, 0.3f, 0.25f});
  // Its pause of 0.5 seconds runs from the end of the first shake, so it lasts from 0.3 + 0.5 =
  // 0.8 to 1.1 seconds. Counted from the call, it would already move the camera at 0.6, where the
  // test expects rest.
  shake->Play({ShakeCameraData::UpAndDown, 0.5f, 0.3f, 0.5f});
  const auto away = [&](double after) {
    person.Wait(after);
    // A shake swings to both sides, so only the distance from the starting place is compared. The
    // waits add up over the calls: 0.2, 0.6, 1.05 and 1.55 seconds.
    return glm::abs(camera->LocalPosition() - Vec3(1, 2, 3));
  };
  EXPECT_EQ(away(0.2), Vec3(0.25f, 0, 0));
  EXPECT_EQ(away(0.4), Vec3(0));
  EXPECT_EQ(away(0.45), Vec3(0, 0.5f, 0));
  EXPECT_EQ(away(0.5), Vec3(0));
}

TEST_F(ShellViewsTest, ATimedVibrationPulsesTwice) {
  int pulses = 0;
  // Nothing is set to do the vibrating yet. The call must pass without harm, and must not be made
  // up for later, or the counts below would be too high.
  VibrationManager::Vibrate(500);  // without a motor
  engine::Run::Get<Vibrator>().vibrate = [&](int, int) { ++pulses; };
  // The first pulse comes within 0.8 seconds and the second by 1.2, so the length asked for is
  // filled with separate pulses.
  VibrationManager::Vibrate(1000);
  person.Wait(0.8);
  EXPECT_EQ(pulses, 1);
  person.Wait(0.4);
  EXPECT_EQ(pulses, 2);

  engine::Object::Create("sample")->Add<VibationSample>();
  person.Wait(1);
  // The sample adds two pulses to the earlier two within its first second, and just one more in
  // the 1.5 seconds after that.
  EXPECT_EQ(pulses, 4);
  person.Wait(1.5);
  EXPECT_EQ(pulses, 5);
}

TEST(AvatarsTest, TheUsualFaceComesFirstAndEachHasItsOwnPicture) {
  const auto avatars = AvatarUtils::GetUserAvatarDic();
  // Asserted before the first entry is read, so that an empty list ends the test here.
  ASSERT_GT(avatars.size(), 9u);
  EXPECT_EQ(avatars[0].id, "0");
  std::set<std::string> pictures;
  // Inserting into the set fails for a picture that is already there, and the message then gives
  // the id of the second avatar using it.
  for (const auto& [id, sprite] : avatars) EXPECT_TRUE(pictures.insert(sprite).second) << id;
  // Text that is not a number as a whole gives 0, not the 12 it starts with.
  EXPECT_EQ(AvatarUtils::ConvertToNumber("12a"), 0);
}

}  // namespace
}  // namespace game
