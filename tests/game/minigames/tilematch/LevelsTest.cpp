// The tile-match game's levels, played by a solver over the real rules and without props.
#include <fstream>
#include <map>

#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "game/minigames/tilematch/config/ConfigLoader.h"
#include "game/minigames/tilematch/rules/MatchSolver.h"
#include "game/minigames/tilematch/rules/RandomLevelsNew.h"
#include "game/minigames/tilematch/rules/SpecialLevelSystem.h"

namespace game::AnimalMatch {
namespace {

class LevelsTest : public testing::Test {
 protected:
  LevelsTest() {
    // The tables are the ones the server hands out, so a change to a level's content is tested
    // here as well.
    tables.configPath = Files::Project("server/content/tilematch");
    tables.LoadCommonConfig();
  }

  std::vector<ChessMsg> Cells(int level) const {
    std::vector<std::string> rows;
    for (const LevelInfoConfig& row : tables.GetChessBoardConfig(level)) rows.push_back(row.ChessIndex);
    return BoardController::ParseNewBoard(rows);
  }
  // Ready for the first tap.
  static BattleManager Begin(int level, const std::vector<ChessMsg>& cells) {
    BattleManager match;
    match.Init(level, cells);
    // Some levels hold animals back until their opening words are closed. Without this the solver
    // would find fewer moves than the player has.
    SpecialLevelSystem::CloseMask(match);
    return match;
  }
  // How often each kind is there.
  std::map<int, int> Kinds(const std::vector<ChessMsg>& cells) const {
    std::map<int, int> kinds;
    for (const ChessMsg& cell : cells)
      for (const ChessData& piece : cell.stackChess) {
        EXPECT_TRUE(tables.FindChess(piece.id)) << piece.id;
        // Negative numbers are keys, walls and the like, which never go into the row. They have to
        // be in the tables but needn't come in threes.
        if (piece.id >= 0) ++kinds[piece.id];
      }
    return kinds;
  }
  static int Stars(const std::vector<ChessMsg>& cells) {
    int stars = 0;
    for (const ChessMsg& cell : cells)
      for (const ChessData& piece : cell.stackChess)
        stars += int(std::ranges::count(piece.element, Element::Star));
    return stars;
  }

  // Declared before the tables, so that it exists before they are made and outlives them.
  engine::Run run;
  ConfigLoader tables;
};

TEST_F(LevelsTest, AfterTheFirstThreeTheWholeFrontRowIsFree) {
  for (const int level : {1, 2, 3, 4}) {
    BattleManager match = Begin(level, Cells(level));
    for (int tap = 0; tap < 3; ++tap) MatchSolver::Play(match, MatchSolver::Moves(match).front());
    for (const int holder : match.boardController.curPlaceHolder[0]) {
      const ChessControl* top = match.boardController.holders[size_t(holder)].GetTopChess();
      // A stack that the three taps have emptied has no top piece and counts as free.
      EXPECT_TRUE(!top || top->isNotHide) << "level " << level << ", " << holder;
    }
  }
}

TEST_F(LevelsTest, EveryLevelCanBeWon) {
  for (int level = 1; level <= BattleManager::kRandomLevelStarts; ++level) {
    const std::vector<ChessMsg> cells = Cells(level);
    // Animals leave by threes only, so a kind with a remainder would stay in the row for good.
    for (const auto& [kind, count] : Kinds(cells))
      EXPECT_EQ(count % 3, 0) << "level " << level << ", " << kind;
    const int stars = level < BattleManager::kStarsLeaveFrom ? 1 : 2;
    EXPECT_EQ(Stars(cells), stars) << level;

    BattleManager match = Begin(level, cells);
    // The solver has to bring home all the stars, not just clear the board. Its taps are then
    // played on the real rules, where the last of them must report the win.
    const std::optional<std::vector<int>> taps = MatchSolver::Solve(match, stars);
    ASSERT_TRUE(taps) << "level " << level;
    bool won = false;
    for (int holder : *taps) {
      ASSERT_TRUE(match.CanTake(holder));
      won = MatchSolver::Play(match, holder);
    }
    EXPECT_TRUE(won);
    EXPECT_EQ(match.starNum, stars) << level;
  }
}

// Who taps row by row without a look at the animals fills the row. (EveryLevelCanBeWon tells that one who
// thinks doesn't.)
TEST_F(LevelsTest, CarelessTapsLoseOnceTheLessonsAreOver) {
  // Levels 1 and 2 are left out, since even careless taps may win those.
  for (int level = 3; level <= BattleManager::kRandomLevelStarts; ++level)
    EXPECT_LE(MatchSolver::CarelessWins(Begin(level, Cells(level))), 2) << "of ten games of level " << level;
}

// The lessons are always won. Then a thought matters from level to level, and more at each fifth.
TEST_F(LevelsTest, WhoeverThinksWinsAsOftenAsTheLevelWants) {
  for (int level = 1; level <= BattleManager::kRandomLevelStarts; ++level) {
    // Both ends of the range are allowed, and the range is for a hundred games: too easy a level
    // fails as well as too hard a one.
    const auto [least, most] = MatchSolver::WantedWins(level);
    const int wins = MatchSolver::ThoughtfulWins(Begin(level, Cells(level)), 100);
    EXPECT_THAT(wins, testing::AllOf(testing::Ge(least), testing::Le(most))) << level;
  }
}

// Whoever looks ahead feels the hard levels, too, and only those.
TEST_F(LevelsTest, OnlyHardLevelsNeedNearlyTheWholeRow) {
  for (int level = 1; level <= BattleManager::kRandomLevelStarts; ++level) {
    const int places = MatchSolver::PlacesNeeded(Begin(level, Cells(level)));
    EXPECT_TRUE(MatchSolver::WantedPlaces(level).Has(places)) << "level " << level << ": " << places;
  }
}

TEST_F(LevelsTest, ALevelThatIsStillBeingDrawnIsPlayedFromTheDataFolder) {
  const std::string file = "/LevelInfoNewConfig2.csv";
  Files::Write(Files::DataFolder() + file, *Files::Read(tables.configPath + "/LevelInfoNewConfig7.csv"));
  const auto pieces = Kinds(Cells(7));
  // If both levels held the same animals, the last comparison would pass whichever table was read.
  ASSERT_NE(Kinds(Cells(2)), pieces);
  // Until this is set the table in the data folder is ignored. That is why level 2 was still its
  // own just above.
  tables.isSpecialFolder = true;
  EXPECT_EQ(Kinds(Cells(2)), pieces);
}

// The first taps can't be wrong: whatever somebody does, these levels don't get stuck.
TEST_F(LevelsTest, NobodyIsStuckInTheFirstLessons) {
  engine::Random random;
  random.seed(7);
  for (int game = 0; game < 200; ++game) {
    // The games take turns on levels 1, 2 and 3.
    BattleManager match = Begin(1 + game % 3, Cells(1 + game % 3));
    // A full row ends the game quietly, as it is a defeat and no dead end. Stuck means that there
    // is room in the row and still nothing to tap.
    while (!match.IsAnimalsPlaceHolderListFull()) {
      const std::vector<int> moves = MatchSolver::Moves(match);
      ASSERT_FALSE(moves.empty()) << "level " << match.level << " after " << match.clickNum << " taps";
      if (MatchSolver::Play(match, moves[random() % moves.size()])) break;
    }
  }
}

TEST_F(LevelsTest, GeneratedBoardsAreFairAndNearlyAllCanBeWon) {
  engine::Random random;
  random.seed(1);
  int solved = 0;
  constexpr int kBoards = 1000;
  for (int i = 0; i < kBoards; ++i) {
    // Levels 101 to 140 come round 25 times each. Those that divide by five, such as 105, take a
    // hard template and the others an easy one.
    const int level = 101 + i % 40;
    const std::string name = RandomLevelsNew::GetTemplate(level, random);
    EXPECT_EQ(name.substr(0, 4), level % 5 ? "Easy" : "Hard");
    std::vector<std::string> rows;
    for (const LevelTemplateConfigData& row : tables.GetTemplateData(name))
      rows.push_back(row.ChessRandomTable);
    const auto cells = RandomLevelsNew::Generate(level, RandomLevelsNew::ParseTemplateData(rows), random);
    for (const auto& [kind, count] : Kinds(cells)) EXPECT_EQ(count % 3, 0) << name;
    EXPECT_EQ(Stars(cells), 3) << level;
    // No stars are demanded here, and a board the solver doesn't manage counts as unsolved. Of the
    // thousand, 950 have to be solved.
    solved += MatchSolver::Solve(Begin(level, cells), 0, 5000).has_value();
  }
  RecordProperty("solved", solved);
  EXPECT_GE(solved, kBoards * 95 / 100);
}

}  // namespace
}  // namespace game::AnimalMatch
