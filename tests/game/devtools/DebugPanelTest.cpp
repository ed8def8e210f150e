// The panel of those who work on the game: every action with good and bad input, and every door.
#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/platform/Window.h"
#include "game/config/ConfigManager.h"
#include "game/devtools/DebugDoors.h"
#include "game/devtools/DebugViewDialog.h"
#include "game/devtools/DebugViewModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/production/BuildTimeManager.h"
#include "game/scene/world/Construction.h"
#include "game/social/MailModule.h"
#include "game/socialsdk/topicsync/ReliableMsg.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

using testing::HasSubstr;

// Works the panel as a person would, by taps on a farm of level 12. Do presses an action and
// returns the tip it shows; Press and Panel open the panel first if it is closed, so tests needn't
// care what the last action left behind.
class DebugPanelTest : public testing::Test, protected Farm {
 protected:
  DebugPanelTest() : Farm(Level{12}) {}
  void SetUp() override {
    DebugBtn::Offer();
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
  }

  DebugViewDialog* Panel() {
    if (!person.Sees("DebugViewDialog")) EXPECT_TRUE(person.Tap("DebugBtn/button"));
    test.Play(0.5);
    return GameManager::UIModule().FindDialog<DebugViewDialog>();
  }
  void Press(std::string_view list, int place) {
    DebugViewDialog* panel = Panel();
    ASSERT_TRUE(panel);
    (list == "doors" ? panel->doors : panel->adapter)->ScrollTo(place);
    test.Frame();
    ASSERT_TRUE(person.Tap(fmt::format("DebugViewDialog/{}/{}/button", list, place)));
  }
  // The window may close by itself, by the back key, by its button, or by a touch beside it.
  void Close(std::string_view view) {
    // Looks again before each way of closing, as the one before may have been enough; a tap meant
    // for a closed window would hit what lies behind it.
    test.Play(1.5);
    if (person.Sees(view)) person.PressBack();
    test.Play(1);
    const std::string button = fmt::format("{}/CloseButton", view);
    if (person.Sees(button)) EXPECT_TRUE(person.Tap(button));
    test.Play(1);
    if (person.Sees(view)) person.TapAt({640, 20});
    test.Play(1);
  }
  // Runs the action, and returns what the panel answers.
  std::string Do(std::string_view action, const std::string& input) {
    const auto actions = GameManager::DebugViewModule().list;
    // The place of the action in the module's list is also its row in the panel.
    const auto found = std::ranges::find(actions, action, &IADebugItemParent::Name);
    EXPECT_NE(found, actions.end()) << action;
    Panel()->tmpInput->Set(input);
    Press("adapter", int(found - actions.begin()));
    // The tip is read while it is fresh; the longer wait afterwards lets it go, so that the next
    // action can't be credited with it.
    test.Play(0.3);
    const std::string said =
        person.Sees("TipManager/textDescrip") ? person.Read("TipManager/textDescrip") : "";
    test.Play(3.5);
    return said;
  }
  // A file that doesn't exist reads as empty.
  static std::string Written(std::string_view name) {
    return Files::Read(fmt::format("{}/{}", Files::DataFolder(), name)).value_or("");
  }
};

TEST_F(DebugPanelTest, EveryDoorOpensAndClosesAgain) {
  Panel();
  album.Add("debug-panel");
  const auto doors = DebugDoor::All();
  for (int i = 0; i < std::ssize(doors); ++i) {
    const DebugDoor& door = doors[size_t(i)];
    SCOPED_TRACE(door.name);
    Press("doors", i);
    EXPECT_TRUE(person.WaitFor(door.view, 4));
    test.Play(0.4);
    album.Add(fmt::format("door-{:02}-{}", i, door.view));
    // The door of a tool is pressed a second time to put the tool away.
    if (door.isTool) Press("doors", i);
    Close(door.view);
    // These two doors leave the island. Both are noted before either is left, because the way back
    // takes the scene away, and craftBtn shows that the island has returned.
    const bool inPuzzle = PuzzleScene::Get(), inMatch = AnimalMatch::GameLauncher::Get();
    if (inPuzzle) PuzzleScene::Get()->ReturnGame();
    if (inMatch) AnimalMatch::GameLauncher::BackToIsland();
    if (inPuzzle || inMatch) ASSERT_TRUE(person.WaitFor("craftBtn"));
    EXPECT_FALSE(person.Sees(door.view));
    // Clears what a door may have opened besides its own view, so the next one starts from the
    // bare island.
    GameManager::UIModule().CloseAll();
    test.Play(0.5);
  }
}

// Behind the splash there is neither an island nor a player.
TEST(DebugDoorsTest, NoneOfThemEndsTheGameBeforeItHasBegun) {
  TestGame test;
  test.game.Start();
  test.Play(1);
  DebugBtn::Offer();
  for (const DebugDoor& door : DebugDoor::All()) {
    SCOPED_TRACE(door.name);
    door.open();
    test.Play(0.5);
    // Tools are opened twice here too, which also tries to put them away without an island.
    if (door.isTool) door.open();
    GameManager::UIModule().CloseAll();
    test.Play(0.5);
  }
  // Complaints are allowed this early; the test only asks that the game keeps running.
  test.critic.TakeComplaints();
}

TEST_F(DebugPanelTest, BadInputIsToldAndChangesNothing) {
  // Each row gives an action, an input it must refuse and words from the answer. The inputs are
  // empty, of the wrong length, not numbers, or just past the end of a range, such as 4 where 0 to
  // 3 is allowed.
  const struct {
    std::string action, input, says;
  } kCases[] = {
      {"TestGuideEffect", "Nobody", "no object"},
      {"TestPlayGuildLeagueDialog", "first", "guide's number"},
      {"Test Add Mail", "", "id, title"},
      {"Test Add Mail", "1,Hello,There,now", "id, title"},
      {"Test Add Mail", "1,Hello,There,5,yes", "id, title"},
      {"TestCreateAccount", "-1", "How many"},
      {"TestSetEnvironment", "4", "pre-release"},
      {"AntiAliasing", "4", "0 to 3"},
      {"TextureQuality", "4", "0 to 3"},
      {"TestChangeAccount", "0", "no list"},
      {"TestSetGameData", "2,1", "length is not 3"},
      {"TestSetGameData", "two,1,5", "game's number"},
      {"TestAutoProduct", "101", "correct format"},
      {"TestAutoProduct", "101,1,9", "correct format"},
      {"TestAutoProduct", "101,yes", "correct format"},
      {"TestAutoProduct", "999999,1", "No free place"},
      {"依照配置刷新当前地图建筑位置", "", "BuildMap.csv"},
  };
  // The count is taken before the bad mails, so a mail added in spite of its refusal would show.
  const size_t mails = GameManager::MailModule().GetAllMailInfo().size();
  for (const auto& [action, input, says] : kCases) {
    SCOPED_TRACE(fmt::format("{} '{}'", action, input));
    EXPECT_THAT(Do(action, input), HasSubstr(says));
    // A refused action leaves the panel open for another try.
    EXPECT_TRUE(person.Sees("DebugViewDialog"));
  }
  test.critic.TakeComplaints();
  // Differences compares the client with the server, and neither may have moved. The last two
  // checks make sure that the refused change of account neither closed the game nor signed the
  // player out.
  EXPECT_EQ(Differences(), "");
  EXPECT_EQ(GameManager::MailModule().GetAllMailInfo().size(), mails);
  EXPECT_FALSE(Run::Get<Window>().WantsToClose());
  EXPECT_TRUE(LoginHelper::GetLoginUserInfo());
}

TEST_F(DebugPanelTest, ActionsChangeTheRunningGame) {
  EXPECT_EQ(Do("TestShowDialog", ""), "");
  Do("Load Asset Item", "");
  test.critic.Expect("OnClickItem");

  // The fields are the id, title, text, time and two flags, then pairs of item and number. "false"
  // and "False" are both understood.
  Do("Test Add Mail", "77,A letter,With a present,1700000000,false,False,101,3");
  const ws::MailInfo* mail = GameManager::MailModule().GetMailInfoById(77);
  ASSERT_TRUE(mail);
  EXPECT_EQ(mail->mailtitle(), "A letter");
  EXPECT_EQ(mail->rewardinfo(0).itemnumber(), 3);

  test.server.realm.isForDevelopers = true;
  EXPECT_THAT(Do("TestSetGameData", "2,1,24"), HasSubstr("success"));
  EXPECT_EQ(GameManager::CollectModule().GetGamePlayLevel(GameModuleId::Match), 24);
  // The server now refuses this one request, so the same action must report the refusal instead of
  // success.
  test.server.game.refused["gameplay.data.action"] = NetWorkErrorCode::StateError;
  test.critic.Expect("gameplay.data.action");
  EXPECT_THAT(Do("TestSetGameData", "2,1,25"), HasSubstr("refused it"));
  test.server.game.refused.clear();

  const auto breads = [] {
    return GameManager::BuildTimeManager().GetProductNumDic({kBakery}, false)[kBread];
  };
  const int before = breads();
  Do("TestAutoProduct", fmt::format("{},1", kBread));
  EXPECT_EQ(breads(), before + 1);

  // The action is a switch: the first press turns the log on and the second turns it off.
  EXPECT_THAT(Do("社交日志开关", ""), HasSubstr("社交日志开关：开"));
  EXPECT_TRUE(Run::Get<ReliableMsg::Settings>().logEnable);
  EXPECT_THAT(Do("社交日志开关", ""), HasSubstr("社交日志开关：关"));
  EXPECT_FALSE(Run::Get<ReliableMsg::Settings>().logEnable);
  EXPECT_THAT(Do("TestLanguage", ""), HasSubstr("No text is empty"));
  // The mail was added to the client alone, so the server doesn't know it and this line is
  // expected.
  EXPECT_EQ(Differences(), "only the client: mail 77 read false claimed false\n");
}

TEST_F(DebugPanelTest, AGuidePlaysWithoutThePanel) {
  constexpr int kAchievements = 12;
  Do("TestPlayGuildLeagueDialog", std::to_string(kAchievements));
  EXPECT_TRUE(GameManager::GuideModule().IsInGuide(kAchievements));
  // The panel has closed itself, as it would cover the guide.
  EXPECT_FALSE(person.Sees("DebugViewDialog"));
  album.Add("debug-guide");
}

TEST_F(DebugPanelTest, LayoutsAreExported) {
  auto& map = Run::Get<BuildDataManager>();
  const Uid first = map.builtConstructions.begin()->first;
  Object& building = *map.GetConstruction(first)->object;
  // Directions are quarter turns rounded to the nearest: 270 / 90 is 3, 89.99 / 90 is almost 1 and
  // becomes 1, and 45, halfway between two, becomes 0.
  for (const auto& [degrees, dir] : {std::pair(270.f, 3), std::pair(89.99f, 1), std::pair(45.f, 0)}) {
    building.SetRotation(FromEuler({0, degrees, 0}));
    EXPECT_EQ(Do("TestSaveBuildings", ""), "文件保存成功");
    JsonValue items;
    ASSERT_EQ(FromJson(Written("cfg_initbuildconf.json"), items), "");
    EXPECT_EQ(items.Items().size(), map.builtConstructions.size());
    // The first item belongs to the first construction of the map, the one that was turned.
    EXPECT_EQ(items[0]["dir"].Int(), dir) << degrees;
    EXPECT_EQ(items[0]["pos"]["x"].Int(), map.builtConstructions.begin()->second.pos.x);
  }

  using Clouds = std::map<std::string, std::vector<std::string>>;
  Clouds exported, builtIn;
  Do("TestSaveMapClouds", "");
  ASSERT_EQ(FromJson(Written("MapCloudConfig.json"), exported), "");
  ASSERT_EQ(FromJson(*Files::BuiltIn("MapCloudConfig.json"), builtIn), "");
  EXPECT_EQ(exported.size(), GameManager::MapLockModule().unlockPrefabs.size());
  // A plot that the built-in file lacks gets an empty list here, so it fails as soon as the export
  // has clouds for it.
  for (const auto& [plot, clouds] : exported) EXPECT_EQ(clouds, builtIn[plot]) << plot;

  const std::string table = Files::DataFolder() + "/BuildMap.csv";
  constexpr std::string_view kAction = "依照配置刷新当前地图建筑位置";
  // A position is x, y, z and direction, and semicolons separate several. The second row for 7
  // replaces the positions of the first but keeps its place at the front. The direction "?"
  // becomes 0, and the row whose id is "x" is left out.
  ASSERT_TRUE(Files::Write(
      table,
      "id,a,b,positions\n7,,,\"9,0,9,1\"\n5,,,\"1,0,2,3;4,0,5,?\"\nx,,,\"1,0,1,0\"\n7,,,\"6,0,6,2\"\n"));
  Do(kAction, "");
  const std::string layout = Written("cfg_newBuildMap.json");
  JsonValue items;
  ASSERT_EQ(FromJson(layout, items), "");
  EXPECT_EQ(ToJson(items),
            R"([{"id":7,"pos":{"x":6,"y":0,"z":6},"dir":2},{"id":5,"pos":{"x":1,"y":0,"z":2},"dir":3},)"
            R"({"id":5,"pos":{"x":4,"y":0,"z":5},"dir":0}])");
  // A place that isn't a number, unlike a direction, stops the export. The message names the file
  // and its second line, and the earlier layout stays as it was written.
  ASSERT_TRUE(Files::Write(table, "id,a,b,positions\n7,,,\"far,0,9,1\"\n"));
  EXPECT_THAT(Do(kAction, ""), HasSubstr("BuildMap.csv:2"));
  test.critic.Expect("BuildMap.csv:2");
  EXPECT_EQ(Written("cfg_newBuildMap.json"), layout);
}

TEST_F(DebugPanelTest, AccountsAreMadeAndChanged) {
  // The second call adds to the list of the first: two accounts and one make three, and the file
  // holds them all.
  Do("TestCreateAccount", "2");
  Do("TestCreateAccount", "1");
  const std::vector<int> made = GameManager::DebugViewModule().userIdList;
  ASSERT_EQ(made.size(), 3u);
  EXPECT_EQ(Written("account.txt"), fmt::format("{}", fmt::join(made, ",")));
  // Each new account is signed in as it is made, so the last one is current.
  EXPECT_EQ(LoginHelper::GetUserId(), std::to_string(made.back()));

  test.server.routes.pages["/userinfos.json"] = [](const server::Request&) {
    return server::Reply{.body = R"({"userInfos": [{"userId": "7", "token": "s3cret"}]})"};
  };
  GameManager::DebugViewModule().userInfosUrl = test.web.Url("/userinfos.json");
  GameManager::UIModule().CloseAllDialogs();
  test.Play(0.5);
  // Places count from 0, so 1 is past the end of a list with one user. The answer tells how many
  // there are, and the account stays the same.
  EXPECT_THAT(Do("TestChangeAccount", "1"), HasSubstr("1 test users"));
  test.critic.Expect("1 test users");
  EXPECT_EQ(LoginHelper::GetUserId(), std::to_string(made.back()));
  EXPECT_FALSE(Run::Get<Window>().WantsToClose());

  // Place 0 is the user from the page. The change takes effect with the next start, so the game
  // asks to close and keeps the chosen environment.
  Do("TestChangeAccount", "0");
  EXPECT_EQ(LoginHelper::GetUserId(), "7");
  EXPECT_EQ(LoginHelper::GetLoginUserInfo()->name, "player_7");
  EXPECT_TRUE(Run::Get<Window>().WantsToClose());
  EXPECT_TRUE(ConfigManager::UseStoredEnv());
}

}  // namespace
}  // namespace game
