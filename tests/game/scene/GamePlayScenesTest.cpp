/*
 * Takes a test game from the home island into a small scene called Quiz and back, and checks what
 * is told on the way and in which order. The callbacks and the listener for player states append
 * words to told_, and Told hands these over and empties it, so an expectation covers what came
 * since the last call. Time passes when a test plays it, so a request to change scenes is followed
 * by some Play before its outcome is checked.
 */
#include "game/scene/GamePlayScenes.h"

#include "engine/scene/World.h"
#include "game/account/login/SplashPanel.h"
#include "game/map/BuildDataManager.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "tests/TestGame.h"

namespace game {
namespace {

class GamePlayScenesTest : public testing::Test {
 protected:
  GamePlayScenesTest() {
    // Enter asks for the scene by this name, so it has to be known before a test body runs.
    world_.DefineScene("Quiz", [] { Object::Create("Quiz"); });
    test_.SignUp();
    test_.game.Start();
    HearStates();
    test_.PlayToHome();
    test_.Play(1);
  }
  // Hears the player's states that arrive for the current sign-in.
  void HearStates() {
    engine::Run::Get<BuildDataManager>().onGetUserAssetsAction.Add(
        [this](const auto&) { told_ += "state "; });
  }
  // What has happened since the last time.
  std::string Told() { return std::exchange(told_, ""); }
  void Enter() {
    scenes_.EnterGamePlayScene({.moduleType = ModuleType::Island,
                                .scenePath = "Quiz",
                                .beforeEnterScene = [this] { told_ += "before "; },
                                .onExit = [this] { told_ += "exit "; },
                                .onBackToMainScene = [this] { told_ += "back "; }});
    test_.Play(1);
  }

  std::string told_;
  TestGame test_;
  World& world_ = engine::Run::Get<World>();
  GamePlayScenes& scenes_ = engine::Run::Get<GamePlayScenes>();
};

TEST_F(GamePlayScenesTest, AMiniGameComesAndGoesWhileTheIslandWaits) {
  // The first round leaves Quiz loaded, so the second enters a scene that is already there and
  // then has it destroyed.
  for (const bool destroy : {false, true}) {
    Told();
    Enter();
    Enter();  // does nothing: another scene is being entered
    EXPECT_EQ(Told(), "before ");
    EXPECT_EQ(world_.ActiveScene().name, "Quiz");
    EXPECT_TRUE(world_.FindScene(GameSceneManager::kGame));
    EXPECT_EQ(scenes_.GetCurrentModuleType(), ModuleType::Island);
    EXPECT_FALSE(test_.game.IsInGameScene());

    scenes_.BackMainScene(destroy);
    test_.Play(1);
    EXPECT_EQ(Told(), "exit back state ");
    EXPECT_TRUE(test_.game.IsInGameScene());
    EXPECT_EQ(scenes_.GetCurrentModuleType(), ModuleType::Farm);
    EXPECT_EQ(world_.FindScene("Quiz") == nullptr, destroy);
  }
  // With no mini-game open the way back still brings the player's state, but exit and back aren't
  // told a second time.
  scenes_.BackMainScene(false);
  test_.Play(1);
  EXPECT_EQ(Told(), "state ") << "the mini-game's last word was said";
}

TEST_F(GamePlayScenesTest, ANewSignInEndsTheMiniGame) {
  Enter();
  Told();
  test_.game.ReShowSplash();
  // Listening starts again because the new sign-in doesn't keep the earlier listener: a single
  // state is told below, where two listeners would give two.
  HearStates();
  ASSERT_TRUE(test_.PlayUntil([this] { return test_.game.IsInGameScene(); }));
  test_.Play(1);
  EXPECT_EQ(Told(), "state exit back ");
  EXPECT_TRUE(scenes_.GetIsMainGamePlay());
  EXPECT_FALSE(world_.FindScene("Quiz"));
}

// The line is slow, so the way back is still on the screen, or has just been taken.
TEST_F(GamePlayScenesTest, LeavingAMiniGameDuringANewSignInDoesNotStopIt) {
  // Negative values leave the mini-game first and sign in 1 or 0.2 seconds later; the others sign
  // in first and leave after 0, 0.7 or 1.2 seconds.
  for (const double before : {-1., -0.2, 0., 0.7, 1.2}) {
    SCOPED_TRACE(before);
    Enter();
    test_.web.faults.delay = 0.5;
    if (before < 0) {
      scenes_.BackMainScene(true);
      test_.Play(-before);
    }
    test_.game.ReShowSplash();
    if (before >= 0) {
      test_.Play(before);
      scenes_.BackMainScene(true);
    } else {
      test_.Play(0.4);
      EXPECT_TRUE(engine::Run::Get<SplashPanel>().IsShow()) << "the way back has uncovered it";
    }
    test_.web.faults = {};
    ASSERT_TRUE(test_.PlayUntil([this] { return test_.game.IsInGameScene(); }));
    ASSERT_TRUE(test_.PlayToHome());
    test_.Play(1);
    EXPECT_TRUE(scenes_.GetIsMainGamePlay());
    EXPECT_FALSE(world_.FindScene("Quiz"));
    EXPECT_TRUE(engine::Run::Get<TheUI>().Screen());
  }
}

TEST(GamePlayScenesButtonsTest, ThoseChosenAnewDuringAMiniGameAreRightAfterIt) {
  TestGame test;
  test.SignUp(20);
  test.game.Start();
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  PlayerUI& screen = *engine::Run::Get<TheUI>().Screen();
  const Object* tree = screen.object->FindDeep("vitalityBut");
  ASSERT_TRUE(tree && tree->Active());
  engine::Run::Get<World>().DefineScene("Quiz", [] { Object::Create("Quiz"); });
  auto& scenes = engine::Run::Get<GamePlayScenes>();
  scenes.EnterGamePlayScene({.moduleType = ModuleType::Island, .scenePath = "Quiz"});
  test.Play(1);
  // The buttons are chosen while Quiz is the active scene; this one was active before and has to
  // be so again once the island is back.
  screen.RefreshLevelUnLock();  // as when news of the clan arrive
  test.Play(1);
  scenes.BackMainScene(true);
  test.Play(1);
  EXPECT_TRUE(tree->Active());
}

}  // namespace
}  // namespace game
