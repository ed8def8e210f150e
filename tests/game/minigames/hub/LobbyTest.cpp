// The game room: from its button to the list, the lobby and a chest.
#include <gtest/gtest.h>

#include "engine/core/HiddenWork.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "engine/ui/FindShown.h"
#include "game/config/ConfigModule.h"
#include "game/config/NewConfigTable.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/GamePlayStatus.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/world/Construction.h"
#include "game/social/VisitHomeModule.h"
#include "game/ui/CloudBanks.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/features/PlayData.h"
#include "tests/game/scene/Evening.h"

namespace game {
namespace {

// Each test drives the hub as a player would, by taps and calls, lets time run, and then compares
// the screen or the client's data with what the server was given. The constructor fills the server
// before PlayToHome, so the first sign-in already brings level and stars. A value changed on the
// server later reaches the client when it next asks, which is why tests follow such a change with
// SendGetMatchData and some play time.
class LobbyTest : public testing::Test, protected Farm {
 protected:
  LobbyTest() : Farm(Level{6}) {
    for (const int game : {2, 3, 4}) StandIn(game);
    const auto give = [&](GameModuleId game, const char* key, const char* value) {
      server::SetPlayValue(ServerPlayer(), int(game), key, value);
    };
    // Key "1" holds the level and key "2" the stars: the list later shows them as "Level 7" and
    // "34". Server data is written inside realm.Do, here and in the tests below.
    test.server.realm.Do([&] { give(GameModuleId::Match, "1", "7"), give(GameModuleId::Match, "2", "34"); });
    test.PlayToHome();
    test.Play(1);
  }
  // Adds the game to the server, unless the server has it already.
  void StandIn(int game) {
    // A logic_error is taken to mean that the game exists, so the server's own entry stays, points
    // included, and the constructor goes on.
    try {
      server::AddPlayGame(test.server.game, {.id = game, .points = game == 2 ? "2" : ""});
    } catch (const std::logic_error&) {
    }
  }
  // True as soon as the curtain can be seen at all, even while it is still closing. Whether it
  // hides everything is a stricter question, for which one test below reads the cover of the cloud
  // banks.
  bool Covered() const { return person.Sees("CloudCurtain"); }

  // To the places behind clouds, and back.
  struct Way {
    // Both calls start a journey and don't wait for its end, so the caller plays the frames in
    // which clouds close and open.
    std::function<void()> out, back;
  };
  // Six ways, numbered in the order of the list: 0 to 3 are written out, 4 and 5 come from the
  // loop. The traces of the tests print just this number. The functions hold the fixture's this,
  // so they must not outlive the test.
  std::vector<Way> Ways() {
    const auto visit = [this] {
      ws::UserInfo neighbour;
      server::GetPerson(test.server.realm, 90003).ToMessage(neighbour);
      GameManager::VisitHomeModule().CallOnPerson(neighbour);
    };
    std::vector<Way> ways = {
        {GoFishPanel::ShowGoFishedButton, GoFishPanel::CloseGoFishedButton},
        {MushRoomMainGameDialog::ShowDialog, [this] { person.PressBack(); }},
        {[] { GameManager::CollectModule().EnterMergeGame(); }, [this] { person.PressBack(); }},
        {visit, [] { Forget(GameManager::VisitHomeModule().ExitPerson()); }}};
    // These two games start from a lobby, so the way out first opens it, gives it a second to
    // settle and then taps its level button.
    for (const GameModuleId game : {GameModuleId::Match, GameModuleId::HuaRongDao})
      ways.push_back({[this, game] {
                        HuaRongDaoDialog::ShowDialog(game);
                        test.Play(1);
                        Tap("HuaRongDaoDialog/btn_level", 0);
                      },
                      [] { engine::Run::Get<GamePlayScenes>().BackMainScene(true); }});
    return ways;
  }
};

TEST_F(LobbyTest, TheListLeadsToALobbyWhoseChestsPayOnce) {
  const Vec3 room = engine::Run::Get<BuildDataManager>()
                        .GetConstruction(GameManager::CollectModule().gameRoomUid)
                        ->object->Position();
  // The view has to be on the room before the tap below, which turns a place in the world into a
  // point on the screen.
  LookAt(room);
  test.Play(0.5);
  album.Add("games-0-room");
  EXPECT_TRUE(person.Sees("BubbleGameroom")) << GameManager::CollectModule().CheckMatchOpen();
  EXPECT_TRUE(person.Sees("gameplayBtn/redPoint/redCount")) << "a chest is ready";
  person.TapAt(OnScreen(room + Vec3(0, 1, 0)));
  ASSERT_TRUE(person.WaitFor("GameplayMainDialog"));
  test.Play(0.5);
  album.Add("games-1-list");
  EXPECT_EQ(person.Read("GameplayMainDialog/games/0/levelText"), "Level 7");
  EXPECT_EQ(person.Read("GameplayMainDialog/games/0/Star/starCountText"), "34");
  EXPECT_TRUE(person.Sees("GameplayMainDialog/games/0/redPoint/redCount"));
  EXPECT_FALSE(person.Sees("GameplayMainDialog/games/1/redPoint/redCount"));
  EXPECT_EQ(person.Read("GameplayMainDialog/games/1/chestNews"), "7 more for a chest: bricks");

  Tap("GameplayMainDialog/games/0/button");
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
  test.Play(0.5);
  album.Add("games-2-lobby");
  EXPECT_EQ(person.Read("HuaRongDaoDialog/gamePlayPointsText"), "34/140");

  const auto gems = [] { return GameManager::PlayerData().GetItemNum(kDiamondKey); };
  // Taken before the tap, since what the chest paid is worked out as a difference.
  const int before = gems();
  Tap("HuaRongDaoDialog/chests/button");  // the first chest, whose goal is reached
  test.Play(1);
  album.Add("games-3-chest");
  const int paid = gems() - before;
  EXPECT_GT(paid, 0);
  Tap("CloverChestAnimDialog/exitBtn");
  // Closing the chest's window must not pay again: with 100 gems before and 5 paid, the count has
  // to stay at 105 and not go to 110.
  EXPECT_EQ(gems(), before + paid);
  EXPECT_EQ(Differences(), "");
  album.Add("games-4-claimed");

  // 140 is the goal in the lobby's "34/140", so with it even the last chest is ready. The client
  // doesn't know until it asks, hence the call that follows.
  test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), int(GameModuleId::Match), "2", "140"); });
  GameManager::CollectModule().SendGetMatchData();
  test.Play(1);
  const auto* lobby = GameManager::UIModule().FindDialog<HuaRongDaoDialog>();
  // The path used above finds the first chest's button, so the last one is tapped at the centre of
  // its own box on the screen.
  person.TapAt(Box::Of(lobby->chests.back()->button->object)->OnScreen().Center());
  test.Play(4);
  album.Add("games-4-last-chest");
  Tap("CloverChestAnimDialog/exitBtn");
  EXPECT_EQ(Differences(), "") << "the last chest holds a decoration";
}

// Three at a time: when one is opened, those after it move up.
TEST_F(LobbyTest, EveryChestIsShownByItsGameAndTakesMoreStarsThanTheOneBefore) {
  CollectModule& hub = GameManager::CollectModule();
  std::set<int> shown;
  // The pointers lead to the hub's own lists, so a chest marked as claimed below changes what the
  // hub returns in the next pass.
  for (auto [game, all] : {std::pair(GameModuleId::Match, &hub.matchChestList),
                           {GameModuleId::HuaRongDao, &hub.huaRongDaoChestList},
                           {GameModuleId::Merge, &hub.mergeChestList}}) {
    // One pass more than there are chests: a list of 5 is looked at with 0 to 5 claimed, and the
    // last pass has none left to open.
    for (size_t claimed = 0; claimed <= all->size(); ++claimed) {
      const std::vector<ChestInfo> chests = hub.GetSortedChestList(game);
      ASSERT_EQ(chests.size(), std::size(ChestInfo::kIcons)) << int(game);
      for (const ChestInfo& chest : chests) {
        // A chest's stretch of stars begins at from, so a goal equal to it would make a chest that
        // takes no further stars.
        EXPECT_GT(chest.PointsNeeded(), chest.from) << chest.chestId;
        EXPECT_FALSE(chest.rewards.empty()) << chest.chestId;
        shown.insert(chest.chestId);
      }
      const auto next = std::ranges::find_if(
          chests, [](const ChestInfo& chest) { return chest.chestStatus != ChestInfo::kClaimed; });
      // Also proves that no chest was claimed at the start, as the search would then run out of
      // chests before the count does.
      EXPECT_EQ(next == chests.end(), claimed == all->size());
      // The chests returned are copies, so the claim is made on the hub's own entry with the same
      // id.
      if (next != chests.end())
        std::ranges::find(*all, next->chestId, &ChestInfo::chestId)->chestStatus = ChestInfo::kClaimed;
    }
  }
  const auto& tables = GameManager::ConfigModule().newConfigTable;
  // The ids are kept in a set, because a chest that waits behind others is returned in several
  // passes and must count once.
  EXPECT_EQ(tables.gamePlayConfig->playChestConfigList.size(), shown.size())
      << "some are of a game without chests";
}

TEST_F(LobbyTest, WhatAChestTellsOfItselfLeavesTheButtonsBelowInReach) {
  HuaRongDaoDialog::ShowDialog(GameModuleId::Match);
  test.Play(1);
  const auto* lobby = GameManager::UIModule().FindDialog<HuaRongDaoDialog>();
  ASSERT_TRUE(lobby);
  // Switched on by hand, so that the check below covers this button whether or not the lobby would
  // show it now.
  lobby->leagueBtn->object->SetActive(true);
  // With 34 of 140 stars the last chest isn't ready, so the tap tells what is in it instead of
  // opening it.
  person.TapAt(Box::Of(lobby->chests.back()->button->object)->OnScreen().Center());
  test.Play(0.5);
  album.Add("games-chest-tip");
  EXPECT_TRUE(person.Sees("itemParent")) << "what is in the chest";
  EXPECT_TRUE(engine::IsInReach(*lobby->leagueBtn->object));
  EXPECT_TRUE(engine::IsInReach(*lobby->btn_level->object));
}

TEST_F(LobbyTest, AChestThatIsClosedBeforeItsAnswerCostsNothing) {
  Tap("gameplayBtn");
  Tap("GameplayMainDialog/games/0/button");
  test.Play(1);
  // Set after the lobby has opened, so that the wait falls on the chest's answer and not on the
  // way there.
  test.web.faults.delay = 8;
  const std::string_view kGems = "ResourceBars/diamond/number";
  // std::stoi stops at the first character that is no digit, so the count has to be shown in plain
  // digits: "1,234" would be read as 1.
  int shown = std::stoi(person.Read(kGems));
  Tap("HuaRongDaoDialog/chests/button");
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn"));
  ASSERT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
  const int before = shown;
  for (int frame = 0; frame < 240; ++frame) {
    test.Frame();
    const int now = std::stoi(person.Read(kGems));
    // Compared with the frame before and not with the start, so a brief drop is caught too: 100,
    // 105, 100 fails at the third value.
    EXPECT_GE(now, shown) << "in frame " << frame;
    shown = now;
  }
  // Without this, a count that never moved would pass the loop above.
  EXPECT_GT(shown, before);
}

TEST_F(LobbyTest, WhatWasRefusedIsAskedAgain) {
  CollectModule& games = GameManager::CollectModule();
  test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), int(GameModuleId::Match), "1", "8"); });
  // The refusal stays in force until the table is cleared, so the client keeps level 7 although
  // the server has 8.
  test.server.game.refused["gameplay.data.find"] = 317;
  games.SendGetMatchData();
  test.Play(1);
  EXPECT_EQ(games.GetGamePlayLevel(GameModuleId::Match), 7);
  test.server.game.refused.clear();
  // Nothing here asks for the data again. The wait can end well only if the client repeats the
  // refused request by itself.
  EXPECT_TRUE(person.WaitUntil([&] { return games.GetGamePlayLevel(GameModuleId::Match) == 8; }));
}

TEST_F(LobbyTest, AVictoryThatIsStillUnderWayCountsOnce) {
  CollectModule& games = GameManager::CollectModule();
  // Slow answers let the three requests below overlap, which is the case under test.
  test.web.faults.delay = 1;
  games.SendGetMatchData();  // its answer comes first, and doesn't have the victory yet
  games.ReportVictory(2);
  games.SendGetMatchData();  // the player comes home
  test.Play(6);
  // One victory with 2 stars turns level 7 and 34 stars into 8 and 36. Counted twice it would give
  // 9 and 38, and lost to the older answer 7 and 34.
  EXPECT_EQ(games.GetGamePlayLevel(GameModuleId::Match), 8);
  EXPECT_EQ(games.GetStarNum(GameModuleId::Match), 36);
  EXPECT_EQ(Differences(), "");
}

// Doesn't use the fixture, because the evening has to begin at a chosen time: 90 seconds before
// season 13 starts.
TEST(SeasonsEndTest, ANewSeasonOpensTheGamesForWhoeverIsThere) {
  // Declared before the evening that uses it, so it is destroyed after it.
  const TempFolder folder;
  const double end = double(server::kSeasons.Start(13));
  Evening evening(folder, end - 90);
  const CollectModule& games = GameManager::CollectModule();
  // The games end one second before the next season starts: for a start at 1000 the end is 999,
  // and the evening begins at 910.
  ASSERT_EQ(games.GetGamePlayEndTime(GameModuleId::Match), int(end) - 1);
  // Lands exactly on the start of the new season while the player stays signed in, so the games
  // have to open without another sign-in.
  evening.test.clock.Step(90);
  evening.test.Play(5);
  for (const GameModuleId game : {GameModuleId::Match, GameModuleId::HuaRongDao, GameModuleId::Merge})
    EXPECT_TRUE(games.GetGameIsLock(game)) << int(game);
}

TEST_F(LobbyTest, AGameThatCantBeEnteredLiftsTheClouds) {
  test.server.game.refused["gameplay.start"] = 317;
  Tap("gameplayBtn");
  Tap("GameplayMainDialog/games/2/button", 0);
  // The clouds have to be seen first, or the next wait would succeed at once with a sky that was
  // never covered.
  ASSERT_TRUE(person.WaitUntil([&] { return Covered(); }));
  EXPECT_TRUE(person.WaitUntil([&] { return !Covered(); }));
}

// A long sleep ends in a new sign-in, which takes away what the game's scene has just loaded.
TEST_F(LobbyTest, ANewSignInMayComeInAnyFrameOfAnOpeningGame) {
  // Twelve runs: two games, each interrupted 0 to 5 frames after the active scene has changed.
  for (const bool isParking : {false, true})
    for (int frames = 0; frames < 6; ++frames) {
      SCOPED_TRACE(fmt::format("{}, frame {}", isParking ? "parking" : "tiles", frames));
      const std::string home = engine::Run::Get<World>().ActiveScene().name;
      CollectModule& games = GameManager::CollectModule();
      isParking ? games.StartHuaRongDao() : games.DownloadMatchConfigAndLoadScene();
      ASSERT_TRUE(test.PlayUntil([&] { return engine::Run::Get<World>().ActiveScene().name != home; }));
      for (int frame = 0; frame < frames; ++frame) test.Frame();
      test.game.ReShowSplash();
      test.Play(1);
      // Also brings the player back to the island, where the next run takes its home scene from.
      ASSERT_TRUE(test.PlayToHome());
    }
}

// The server has agreed to the game just before the device slept for a day.
TEST_F(LobbyTest, NoGameOpensWhileANewSignInLeadsHome) {
  GamePlayScenes& scenes = engine::Run::Get<GamePlayScenes>();
  for (int frames = 0; frames < 8; ++frames) {
    SCOPED_TRACE(frames);
    test.game.ReShowSplash();
    for (int frame = 0; frame < frames; ++frame) test.Frame();
    // Called directly, without asking the server, as if its consent had arrived this many frames
    // into the new sign-in.
    scenes.EnterGamePlayScene(HuaRongDaoGamePlayStatus());
    ASSERT_TRUE(test.PlayToHome());
    // Leaves time for a game that was merely late to open and so to fail the checks below.
    test.Play(2);
    EXPECT_TRUE(scenes.GetIsMainGamePlay());
    EXPECT_EQ(Differences(), "");
    EXPECT_FALSE(Covered());
  }
}

// What was only just begun asks nothing.
TEST_F(LobbyTest, AtMostTwoTapsLeadOutOfAnyGameToWhereItWasEnteredAndOneMoreToWhatWasBefore) {
  // One row for each entry of the list, in the list's own order, because the row's number is also
  // the number of the button tapped there. An empty begin means that the list's button enters the
  // game directly, and a null enterFromIsland that the row is tried from the list alone.
  struct {
    std::string_view begin;  // in its lobby, if it has one
    std::vector<std::string_view> exit;
    void (*enterFromIsland)() = nullptr;
  } const games[] = {
      {"HuaRongDaoDialog/btn_level", {"MainDialog/homeBtn", "PauseDialog/homeBtn"}},
      {"HuaRongDaoDialog/btn_level", {"HuaRongDaoStartUI/setBtn", "HuaRongDaoStartUI/homeBtn"}},
      {"", {"MergeMainGameDialog/CloseButton"}},
      {"", {"GoFishPanel/endFishedButton"}, GoFishPanel::ShowGoFishedButton},
      {"", {"MushRoomMainGameDialog/CloseButton"}, MushRoomMainGameDialog::ShowDialog}};
  // The list is used again after the island, so that an entry from the island can't leave anything
  // behind that changes the next way back.
  for (size_t row = 0; row < std::size(games); ++row)
    for (const bool isFromList : {true, false, true}) {
      const auto& [begin, exit, enterFromIsland] = games[row];
      if (!isFromList && !enterFromIsland) continue;
      SCOPED_TRACE(fmt::format("{} {}", exit.front(), isFromList));
      if (isFromList) {
        Tap("gameplayBtn");
        // Rows further down may lie outside the visible part of the list, where a tap wouldn't
        // reach them.
        GameManager::UIModule().FindDialog<GameplayMainDialog>()->games->ScrollTo(int(row));
        test.Play(0.5);
        Tap(fmt::format("GameplayMainDialog/games/{}/button", row), begin.empty() ? 0 : 1);
        if (!begin.empty()) Tap(begin, 0);
      } else {
        enterFromIsland();
      }
      ASSERT_TRUE(person.WaitFor(exit.front()));
      test.Play(3);
      for (const std::string_view button : exit) Tap(button, button == exit.back() ? 4 : 1);
      // The windows expected on return, topmost first. The first row gives the lobby and then the
      // list, while an entry from the island gives none.
      std::vector<std::string> lobbies;
      if (!begin.empty()) lobbies.emplace_back("HuaRongDaoDialog");
      if (isFromList) lobbies.emplace_back("GameplayMainDialog");
      for (const std::string& lobby : lobbies) {
        const UI::Dialog* open = GameManager::UIModule().GetTopDialog();
        ASSERT_EQ(open ? open->Name() : "", lobby);
        Tap(lobby + "/CloseButton", 1.5);
      }
      EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
    }
}

TEST_F(LobbyTest, WhatThePlayerLeavesStaysAsItIsUntilCloudsHideIt) {
  const std::vector<Way> ways = Ways();
  const auto isHidden = [this] {
    const Object* clouds = person.Find("CloudCurtain/clouds");
    return clouds && clouds->Get<CloudBanks>()->cover == 1;
  };
  for (size_t way = 0; way < ways.size(); ++way) {
    SCOPED_TRACE(way);
    GameplayMainDialog::ShowDialog();
    test.Play(1);
    // The list itself, taken before leaving. Ways 4 and 5 open a lobby on top of it, and it still
    // has to stay.
    const Ref<UI::Dialog> window = GameManager::UIModule().GetTopDialog();
    ways[way].out();
    // The list must be active in each frame until the clouds cover everything. Afterwards it may
    // go, since nobody sees it.
    for (int frame = 0; !isHidden(); ++frame) {
      ASSERT_LT(frame, 200);
      ASSERT_TRUE(window && window->object->Active()) << "in frame " << frame;
      test.Frame();
    }
    test.Play(4);
    EXPECT_FALSE(Covered());
    ways[way].back();
    test.Play(4);
    // Some ways back leave windows open, and the next round should begin without them.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
  }
}

TEST_F(LobbyTest, AWayThroughTheCloudsEndsWithItsSignIn) {
  const std::vector<Way> ways = Ways();
  for (size_t way = 0; way < ways.size(); ++way)
    for (const bool isBack : {false, true}) {
      SCOPED_TRACE(fmt::format("{} {}", isBack ? "back from" : "to", way));
      ways[way].out();
      // Both calls belong to the if: the player first arrives, then turns back, and the sign-in
      // below interrupts the return.
      if (isBack) test.Play(6), ways[way].back();
      test.Play(0.1);
      EXPECT_TRUE(isBack || Covered()) << "some games end without clouds";
      test.game.ReShowSplash();
      test.Play(1);
      ASSERT_TRUE(test.PlayToHome());
      test.Play(3);
      const UI::Dialog* window = GameManager::UIModule().GetTopDialog();
      // On the way back the lobby may be open again, but no other window may. The name is read
      // only when the check fails, which takes a window, so a null pointer isn't followed.
      EXPECT_TRUE(!window || (isBack && window->Name() == "HuaRongDaoDialog")) << window->Name();
      EXPECT_FALSE(Covered());
      EXPECT_FALSE(engine::Run::Get<GamePlayScenes>().IsAnyPlayed());
      EXPECT_FALSE(GameManager::VisitHomeModule().IsVisitingFriend());
      EXPECT_TRUE(person.Sees("gameplayBtn")) << "the island's own buttons";
    }
}

TEST_F(LobbyTest, CloudsDriftOnWhileAPlaceGetsItsPictures) {
  ASSERT_TRUE(engine::Run::Get<engine::Window>().Open({.size = {320, 180}, .headless = true}));
  engine::Run::Get<engine::Renderer>().SetQuality({.tier = engine::Quality::Tier::Plain, .growsFine = true});
  // Static, so that the lambdas below can use them without a capture and they still exist if the
  // engine calls those lambdas after the test.
  static double watch;
  static int made;
  watch = 0;  // also when the test is repeated
  // This watch moves only when a picture is made, by 0.02 each, so the outcome doesn't depend on
  // how fast the machine is.
  engine::Run::Get<engine::Clock>().SetWatch([] { return watch; });
  engine::Run::Get<engine::Pictures>().SetMaker([](std::string_view) {
    watch += 0.02, ++made;
    return engine::Pictures::Drawing{engine::Bitmap::Missing()};
  });
  // How often the fine picture asks for time.
  const auto refined = [] {
    int tasks = 0;
    engine::Run::Get<engine::Engine>().Draw();
    engine::Run::Get<engine::Engine>().Refine([&] { return ++tasks, 0.; });
    return tasks;
  };
  const auto& work = engine::Run::Get<engine::HiddenWork>();
  const std::vector<Way> ways = Ways();
  int atRest = 0;
  for (size_t way = 0; way < ways.size(); ++way) {
    SCOPED_TRACE(way);
    int behind = 0;
    ways[way].out();
    ASSERT_TRUE(person.WaitUntil([&] { return work.isHidden; }));
    // While the place is hidden, its pictures are made a few per frame, so the clouds keep moving.
    // The sum in behind only serves the message below.
    for (int frame = 0; work.isHidden; ++frame) {
      ASSERT_LT(frame, 400);
      made = 0;
      engine::Run::Get<engine::Engine>().Draw();
      test.Frame();
      behind += made;
      EXPECT_LE(made, 2) << "one in each of the frames that meet here";
    }
    // Once the hidden work is over, a draw may not need any new picture, or the clouds would stall
    // as they open.
    made = 0;
    engine::Run::Get<engine::Engine>().Draw();
    EXPECT_EQ(made, 0) << "after " << behind;
    // The clouds are still parting here, and refining must wait until they are gone.
    for (; Covered(); test.Frame()) EXPECT_EQ(refined(), 0);
    test.Play(3);
    for (int picture = 0; picture < 20; ++picture) atRest += refined();  // the plain one gets smooth first
    ways[way].back();
    test.Play(4);
    GameManager::UIModule().CloseAllUIDialogAndFrame();
  }
  // Shows that refining does happen once a place is at rest. Otherwise the zeros above would prove
  // nothing.
  EXPECT_GT(atRest, 0);
}

TEST_F(LobbyTest, TheListOfGamesStaysWhereItWasScrolledTo) {
  // Looks the list up on each call, since the dialog is closed and shown again in between and an
  // old pointer might not be valid.
  const auto list = [] { return GameManager::UIModule().FindDialog<GameplayMainDialog>()->games.Get(); };
  GameplayMainDialog::ShowDialog();
  test.Play(1);
  list()->SetOffset(list()->Range());
  const float offset = list()->Offset().y;
  // If the list were too short to scroll, the last check would just compare 0 with 0.
  EXPECT_GT(offset, 0);
  person.PressBack();
  test.Play(1);
  GameplayMainDialog::ShowDialog();
  test.Play(1);
  EXPECT_EQ(list()->Offset().y, offset);
}

TEST_F(LobbyTest, LeavingAGameLeadsToTheLobbiesThatThePlayerCameThroughAndElseToTheIsland) {
  // The scene is replaced by a single object, so that the test is about the ways in and out and
  // not about the game.
  engine::Run::Get<World>().DefineScene("HuaRongDaoScenes", [] { Object::Create("Yard"); });
  GamePlayScenes& scenes = engine::Run::Get<GamePlayScenes>();
  const auto openLobby = [] {
    GameplayMainDialog::ShowDialog();
    HuaRongDaoDialog::ShowDialog(GameModuleId::HuaRongDao);
  };
  // The names in back are the windows expected on return, topmost first. A row that leaves out
  // meanwhile does nothing during the game.
  const struct {
    std::string_view name;
    std::vector<std::string_view> back;
    std::function<void()> open, meanwhile = [] {};
  } ways[] = {{"from the lobby", {"HuaRongDaoDialog", "GameplayMainDialog"}, openLobby},
              {"from the island", {}, [] {}},
              {"from the window of an event", {}, [] { UI::Show<ActivityDialog>(); }},
              {"the season ends", {"GameplayMainDialog"}, openLobby, [] {
                 GameManager::CollectModule().huaRongDaoData.SeasonEndTime = 0;
               }}};
  for (const auto& [name, back, open, meanwhile] : ways) {
    SCOPED_TRACE(name);
    open();
    test.Play(1);
    scenes.EnterGamePlayScene(HuaRongDaoGamePlayStatus());
    test.Play(2);
    EXPECT_EQ(engine::Run::Get<World>().ActiveScene().name, "HuaRongDaoScenes");
    EXPECT_FALSE(Covered());
    album.Add(fmt::format("games-5-scene {}", name));
    meanwhile();
    scenes.BackMainScene(true);
    test.Play(4);
    EXPECT_FALSE(Covered());
    album.Add(fmt::format("games-6-back {}", name));
    // Each window is closed before the next is checked, so both the order and the number of
    // windows are tested.
    for (const std::string_view lobby : back) {
      const UI::Dialog* top = GameManager::UIModule().GetTopDialog();
      EXPECT_EQ(top ? top->Name() : "", lobby);
      person.PressBack();
      test.Play(1);
    }
    EXPECT_TRUE(person.Sees("gameplayBtn")) << "no other window is behind them";
  }
}

}  // namespace
}  // namespace game
