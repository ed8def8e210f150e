// The tile-match game as a player meets it: from the lobby through a few levels and back, with real taps
// against the server.
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/rules/MatchSolver.h"
#include "game/minigames/tilematch/rules/SpecialLevelSystem.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/minigames/tilematch/ui/PropDialogs.h"
#include "game/minigames/tilematch/ui/ResultDialogs.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameSceneManager.h"
#include "server/features/PlayData.h"
#include "tests/game/scene/Farm.h"

namespace game::AnimalMatch {
namespace {

class MatchTest : public testing::Test, protected Farm {
 protected:
  MatchTest() : Farm(Level{12}) {}
  void SetUp() override { ASSERT_TRUE(test.PlayToHome()); }

  void ReachLevel(int level) {
    test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), 2, "1", std::to_string(level)); });
    GameManager::CollectModule().SendGetMatchData();
    test.Play(0.5);
  }
  void Enter() {
    GameManager::CollectModule().EnterMatchGame();
    ASSERT_TRUE(person.WaitUntil([this] { return GameLauncher::Get() && person.Sees("MainDialog"); }));
    test.Play(3);
  }
  static const BattleManager& Match() { return GameLauncher::Get()->Battle().Match(); }

  void TapTile(int holder) {
    GameLauncher* game = GameLauncher::Get();
    person.TapAt(
        Vec2(game->MatchCamera().ToWindow(game->Battle().Board().WorldPlaceOf(holder) + Vec3(0, 0.6f, 0))));
  }
  // As the solver would.
  void Win() {
    const std::optional<std::vector<int>> taps = MatchSolver::Solve(Match());
    ASSERT_TRUE(taps);
    for (int holder : *taps) {
      const int before = Match().clickNum;
      TapTile(holder);
      ASSERT_EQ(Match().clickNum, before + 1) << "the tap on " << holder << " met something else";
      test.Play(Match().keyTaken ? 2.5 : 0.9);
    }
    ASSERT_TRUE(person.WaitFor("VictoryDialog/homeBtn"));
    test.Play(3);
  }
};

TEST_F(MatchTest, TheFirstLevelsTeachAndTheStarsStay) {
  Enter();
  EXPECT_EQ(person.Read("MainDialog/levelNum"), "Level 1");
  EXPECT_TRUE(person.Sees("MainDialog/tipText"));
  Win();
  ASSERT_TRUE(person.Tap("VictoryDialog/homeBtn"));
  test.Play(4);
  EXPECT_EQ(person.Read("MainDialog/levelNum"), "Level 2");
  ASSERT_TRUE(person.Tap("MainDialog/maskBtn"));
  test.Play(1);
  Win();
  ASSERT_TRUE(person.Tap("VictoryDialog/closeBtn"));
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
  EXPECT_FALSE(GameLauncher::Get());
  EXPECT_EQ(GameManager::CollectModule().GetMatchStarNum(), 2);
  EXPECT_EQ(GameManager::CollectModule().GetMatchCurLevelNum(), 3);
}

}  // namespace
}  // namespace game::AnimalMatch
