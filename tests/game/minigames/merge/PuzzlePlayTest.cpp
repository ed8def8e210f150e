// The sliding puzzle as a player meets it: from the lobby through boards of every kind and back, with real
// swipes against the server.
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/minigames/merge/puzzle/ui/HuaRongDaoStartUI.h"
#include "game/shell/GameManager.h"
#include "server/features/PlayData.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

using Move = PuzzleSolver::Move;

class PuzzlePlayTest : public testing::Test, protected Farm {
 protected:
  PuzzlePlayTest() : Farm(Level{12}) {}
  void SetUp() override { ASSERT_TRUE(test.PlayToHome()); }

  static CollectModule& Hub() { return GameManager::CollectModule(); }
  static const PuzzleYard& Yard() { return PuzzleScene::Get()->Yard(); }

  void ReachLevel(int level) {
    test.server.realm.Do(
        [&] { server::SetPlayValue(ServerPlayer(), 3, "CurrentLevel", std::to_string(level)); });
    CollectModule::SendGetHuaRongDaoData();
    test.Play(0.5);
  }
  void Enter() {
    Hub().StartHuaRongDao();
    ASSERT_TRUE(person.WaitUntil([this] { return PuzzleScene::Get() && person.Sees("HuaRongDaoStartUI"); }));
    test.Play(1.2);
  }
  void Swipe(Move move) {
    const Cell step = StepOf(move.way);
    const Vec3 from = Yard().PoseOf(move.piece).place + Vec3(0, 1, 0), way(step.x, 0, step.y);
    const Camera& camera = PuzzleScene::Get()->SceneCamera();
    person.DragAt(Vec2(camera.ToWindow(from)), Vec2(camera.ToWindow(from + way * 5.f)), 0.12);
  }
  // As the solver would, once no walker is near.
  void Win() {
    const auto moves = PuzzleSolver::Solve(Yard().Board());
    ASSERT_TRUE(moves);
    for (const Move& move : *moves) {
      const int before = Yard().Board().OperateSteps();
      Swipe(move);
      ASSERT_EQ(Yard().Board().OperateSteps(), before + 1)
          << "the swipe from " << move.piece << " met something else";
      test.Play(0.4);
    }
    ASSERT_TRUE(person.WaitFor("HuaRongDaoStartUI/nextBtn", 40));
    test.Play(0.5);
  }
};

TEST_F(PuzzlePlayTest, TheFirstBoardsAreWonAndStayWon) {
  const int points = Hub().huaRongDaoData.IntegralCount;
  Enter();
  test.Play(1.5);
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/Curlevel"), "Level 1");
  EXPECT_TRUE(person.Sees("HuaRongDaoStartUI/guideHand"));
  EXPECT_FALSE(person.Sees("HuaRongDaoStartUI/remainingTime"));
  album.Add("puzzle_level_1");
  Win();
  album.Add("puzzle_victory");
  EXPECT_GT(Hub().huaRongDaoData.IntegralCount, points);
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/nextBtn"));
  test.Play(1.2);
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/Curlevel"), "Level 2");
  Win();
  EXPECT_EQ(Differences(), "");
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/leaveBtn"));
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
  EXPECT_FALSE(PuzzleScene::Get());
  test.Play(1);
  album.Add("puzzle_home");
  EXPECT_EQ(Hub().huaRongDaoData.CurrentLevel, 3);
  EXPECT_EQ(Differences(), "");
}

TEST_F(PuzzlePlayTest, BoardsOfEveryKindLookGood) {
  for (const int level : {8, 12, 18, 24, 29, 36, 40, 54, 60}) {
    ReachLevel(level);
    Enter();
    test.Play(2);
    album.Add(fmt::format("puzzle_level_{}", level));
    if (person.Sees("HuaRongDaoStartUI/continueBtn")) {
      EXPECT_TRUE(person.Tap("HuaRongDaoStartUI/continueBtn"));
      test.Play(0.5);
      album.Add(fmt::format("puzzle_level_{}_begun", level));
    }
    person.PressBack();
    test.Play(0.3);
    ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/homeBtn"));
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
}

}  // namespace
}  // namespace game
