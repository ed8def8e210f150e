// The rules of the tile-match board, on boards small enough to see through.
#include "engine/core/Random.h"
#include "game/minigames/tilematch/rules/BattleManager.h"
#include "game/minigames/tilematch/rules/MatchSolver.h"
#include "game/minigames/tilematch/rules/ParseStringUtil.h"
#include "game/minigames/tilematch/rules/PlaceHolderController.h"

namespace game::AnimalMatch {
namespace {

// Each row of text is a row of the board.
BattleManager Board(std::vector<std::string> rows, int level = 50) {
  BattleManager match;
  match.Init(level, BoardController::ParseNewBoard(rows));
  return match;
}
// Taps the stack in that row and column.
void Tap(BattleManager& match, int row, int col) {
  // Holders are known by an index, which stays with a stack, while its row and column can change
  // as the board turns or loses rows.
  const int holder = match.boardController.HolderAt({row, col});
  // A failed ASSERT leaves only this helper, so the calling test goes on with its next line.
  ASSERT_TRUE(match.CanTake(holder)) << row << ", " << col;
  MatchSolver::Play(match, holder);
}
// Null for a stack that is empty. Lit doesn't check for that, so it may be asked only about stacks
// that still hold a piece.
const ChessControl* Top(BattleManager& match, int row, int col) {
  return match.boardController.GetChess(row, col)->GetTopChess();
}
bool Lit(BattleManager& match, int row, int col) { return Top(match, row, col)->isNotHide; }
std::vector<int> Row(const BattleManager& match) {
  std::vector<int> kinds;
  for (const ChessControl& piece : match.stagingAreaController.animalsPlaceHolderList)
    kinds.push_back(piece.chessData.id);
  return kinds;
}

TEST(LevelTextTest, CellsAreReadAsTheyAreWritten) {
  // Only the comma between the braces separates cells. Those within a cell stay, which gives two
  // parts here and not more.
  const auto cells = ParseStringUtil::ParseStringByGroup("{[12,()]},{[5,(1)],[7,(0,4-3)]}", '{', '}', ',');
  ASSERT_EQ(cells.size(), 2u);
  EXPECT_EQ(ParseStringUtil::ParseStringToChessMsg(cells[0], 0, 0).stackChess[0].id, 12);
  const ChessMsg stack = ParseStringUtil::ParseStringToChessMsg(cells[1], 2, 1);
  // In the second cell 5 lies at the bottom with element 1, a box, and 7 on top with elements 0
  // and 4, a star and a friend. The number after the dash, 3, is the friend's group.
  EXPECT_EQ(stack.slot.row, 2);
  EXPECT_EQ(stack.stackChess[0].element, std::vector{Element::Box});
  EXPECT_EQ(stack.stackChess[1].element, (std::vector{Element::Star, Element::Friend}));
  EXPECT_EQ(stack.speicalData.friendId, 3);
  // The top piece's group counts, and one that is no number is none.
  EXPECT_EQ(ParseStringUtil::ParseStringToChessMsg("{[7,(4-9)],[8,()]}", 0, 0).speicalData.friendId, 0);
  // A group that can't be read doesn't cost the piece its element: it is still a friend, though of
  // group 0.
  EXPECT_EQ(ParseStringUtil::ParseStringToChessMsg("{[7,(4-x)]}", 0, 0).stackChess[0].element,
            std::vector{Element::Friend});
  for (const char* broken : {"", "{}", "{[7]}", "{[cow,()]}", "{[7,()],}"})
    EXPECT_THROW(ParseStringUtil::ParseStringToChessMsg(broken, 0, 0), std::runtime_error) << broken;
}

TEST(StagingQueueTest, PiecesGatherByKindAndThreeVanish) {
  StagingAreaController row;
  const auto add = [&](int kind) { row.AddAnimalPlaceHolderToList({kind, {kind}}); };
  // The second 1 is put beside the first and not at the end, so 1, 2, 3, 1 becomes 1, 1, 2, 3. The
  // third 1 then completes the three, and 2 and 3 are left.
  for (int kind : {1, 2, 3, 1}) add(kind);
  EXPECT_EQ(row.animalsPlaceHolderList[1].chessData.id, 1);
  EXPECT_FALSE(row.ThreeDisappear());
  add(1);
  EXPECT_TRUE(row.ThreeDisappear());
  EXPECT_EQ(row.Length(), 2);
}

TEST(TileMatchTest, AnEmptiedStackLightsItsNeighbours) {
  // Odd rows lie half a place further right, so the stack at (0, 1) touches (1, 0) and (1, 1) in
  // the row behind, but nothing in the last row.
  BattleManager match = Board({"{[0,()]},{[1,()],[1,()]}", "{[2,()]},{[3,()]}", "{[4,()]},{[5,()]}"});
  EXPECT_FALSE(Lit(match, 1, 0));
  Tap(match, 0, 1);
  EXPECT_FALSE(Lit(match, 1, 0)) << "one is left on the stack";
  Tap(match, 0, 1);
  EXPECT_TRUE(Lit(match, 1, 0));
  EXPECT_TRUE(Lit(match, 1, 1));
  EXPECT_FALSE(Lit(match, 2, 0));
}

TEST(TileMatchTest, AFullRowTakesNothingMore) {
  BattleManager match = Board({"{[0,()]},{[1,()]},{[2,()]},{[3,()]},{[4,()]},{[5,()]},{[6,()]},{[7,()]}"});
  // Seven different kinds fill the row, since no three of them can vanish.
  for (int col = 0; col < 7; ++col) Tap(match, 0, col);
  EXPECT_EQ(match.IsVictoryOrDefeat(), BattleManager::Judgement::RowIsFull);
  EXPECT_FALSE(match.CanTake(7));
  EXPECT_EQ(match.HelpForFullRow(), BattleManager::Help::MayRevive);
  // The revival adds an eighth place. The last tile takes it, the row is full once more, and a
  // second revival isn't offered.
  match.ReviveShowQueueView();
  Tap(match, 0, 7);
  EXPECT_EQ(match.HelpForFullRow(), BattleManager::Help::TooLate);
}

TEST(TileMatchTest, OneMorePlaceHelpsOnlyIfThreeCanLeaveByIt) {
  // The row becomes 0, 0, 1, 2, 3, 4, 5. One more place helps if a 0 can be taken next. A 1 makes
  // only a pair, and in the last case the 0 lies beneath a 6.
  const std::string seven = "{[0,()]},{[0,()]},{[1,()]},{[2,()]},{[3,()]},{[4,()]},{[5,()]},";
  for (const auto& [eighth, helps] :
       {std::pair("{[0,()]}", true), {"{[1,()]}", false}, {"{[0,()],[6,()]}", false}}) {
    BattleManager match = Board({seven + eighth});
    for (int col = 0; col < 7; ++col) Tap(match, 0, col);
    ASSERT_TRUE(match.IsAnimalsPlaceHolderListFull());
    EXPECT_EQ(MatchSolver::HelpsOneMorePlace(match), helps) << eighth;
  }
}

TEST(TileMatchTest, ABoxOpensAndItsStarShowsWhenTheNeighbourLeaves) {
  // All three other tiles touch the box at (1, 0). The first tap opens it, the next two are
  // counted against the star, and the tap on the star itself comes just in time.
  BattleManager match = Board({"{[0,()]},{[1,()]}", "{[2,(0,1)]},{[3,()]}"}, 101);
  Tap(match, 0, 0);
  EXPECT_TRUE(Lit(match, 1, 0));
  EXPECT_FALSE(Top(match, 1, 0)->IsBoxHiden());
  Tap(match, 0, 1);
  Tap(match, 1, 1);
  EXPECT_TRUE(Top(match, 1, 0)->IsStar()) << "two taps are counted, the third takes it";
  Tap(match, 1, 0);
  EXPECT_EQ(match.starNum, 1);
}

TEST(TileMatchTest, ATumbleweedOpensAndClosesWithEveryTap) {
  // The tumbleweed at (1, 0) also minds taps that aren't beside it: (0, 2) is no neighbour and
  // still opens it.
  BattleManager match = Board({"{[0,()]},{[1,()]},{[2,()]}", "{[3,(2)]},{[4,()]}"});
  Tap(match, 0, 0);
  EXPECT_TRUE(Lit(match, 1, 0));
  Tap(match, 0, 1);
  EXPECT_FALSE(Lit(match, 1, 0));
  Tap(match, 0, 2);
  EXPECT_TRUE(Lit(match, 1, 0));
  Tap(match, 1, 1);
  EXPECT_TRUE(Lit(match, 1, 0)) << "the last of all stays open";
}

TEST(TileMatchTest, APrisonOpensWhenNothingStandsBesideIt) {
  BattleManager match = Board({"{[0,()]},{[1,()]}", "{[2,(3)]},{[3,()]}"});
  Tap(match, 0, 0);
  Tap(match, 0, 1);
  EXPECT_FALSE(Lit(match, 1, 0));
  // The walls are counted round the prison, 2 being the side of (0, 0) and 4 that of (1, 1). The
  // animal at (1, 1) still stands there, so wall 4 is closed and the prison stays dark.
  EXPECT_TRUE(match.boardController.GetChess(1, 0)->prisonWallOpen[2]);
  EXPECT_FALSE(match.boardController.GetChess(1, 0)->prisonWallOpen[4]);
  Tap(match, 1, 1);
  EXPECT_TRUE(Lit(match, 1, 0));
}

TEST(TileMatchTest, ARotatingBoardTurnsItsNeighboursFromTheNextTapOn) {
  BattleManager match =
      Board({"{[0,()]},{[1,()]},{[2,()]}", "{[3,()]},{[-4,()]}", "{[5,()]},{[6,()]},{[7,()]}"});
  BoardController& board = match.boardController;
  const int seven = board.HolderAt({2, 2});
  // The tap that first frees the turning place doesn't turn it yet. The following tap moves the
  // tile with 7 one place on, from (2, 2) to (2, 1).
  Tap(match, 0, 1);
  EXPECT_EQ(board.GetPlaceHolderRanks(seven), (ChessPosition{2, 2}));
  Tap(match, 0, 0);
  // Round (1, 1): (2, 1), (1, 0), (0, 1), (0, 2) and (2, 2); the sixth place is beyond the edge.
  EXPECT_EQ(board.GetPlaceHolderRanks(seven), (ChessPosition{2, 1}));
}

TEST(TileMatchTest, AKeyOpensTheWallAndLightsWhatIsBehind) {
  BattleManager match = Board({"{[0,()]},{[-2,()]}", "{[-3,()]}", "{[1,()]},{[2,()]},{[3,()]}"});
  // Three lines of text give four rows because the wall takes up two. Both go when the key is
  // taken, which leaves two.
  EXPECT_EQ(match.boardController.curPlaceHolder.size(), 4u);
  Tap(match, 0, 1);
  EXPECT_EQ(match.boardController.curPlaceHolder.size(), 2u);
  EXPECT_TRUE(Row(match).empty()) << "the key isn't kept";
  // The last row has moved up to row 1. There the emptied place of the key, (0, 1), touches (1, 0)
  // and (1, 1) but not (1, 2).
  EXPECT_TRUE(Lit(match, 1, 0) && Lit(match, 1, 1));
  EXPECT_FALSE(Lit(match, 1, 2));
}

TEST(TileMatchTest, FriendsOfAGroupFollowEachOther) {
  // Four in a line: each would pull the next.
  BattleManager match = Board({"{[0,(4-2)]},{[1,(4-2)]},{[2,(4-2)]},{[3,(4-2)]},{[4,(4-5)]}"});
  Tap(match, 0, 0);
  // One tap fills four places of the row, in the order in which the friends follow each other.
  EXPECT_EQ(Row(match), (std::vector{0, 1, 2, 3}));
  EXPECT_TRUE(Lit(match, 0, 4)) << "of another group";
}

TEST(TileMatchTest, EmptyRowsLeaveAtTheFrontButForOne) {
  BattleManager match =
      Board({"{[0,()]},{[0,()]}", "{[0,()]},{[1,()]}", "{[1,()]},{[1,()]}", "{[2,()]},{[2,()]}"});
  // This empties row 0 and half of row 1. A single empty row stays at the front, so nothing is
  // hidden until the next tap empties row 1 as well.
  for (const auto& [row, col] : {std::pair{0, 0}, {0, 1}, {1, 0}}) Tap(match, row, col);
  EXPECT_EQ(match.boardController.hideBlankRows, 0);
  Tap(match, 1, 1);
  EXPECT_EQ(match.boardController.hideBlankRows, 1);
  EXPECT_TRUE(match.boardController.GetChess(0, 0)->hidden);
  EXPECT_FALSE(match.boardController.GetChess(1, 0)->hidden);
}

TEST(PropsTest, EachHelpsOnlyWhereItCan) {
  BattleManager match =
      Board({"{[0,()]},{[1,()]},{[2,()]},{[3,()]}", "{[4,()]},{[5,()]}", "{[6,()]},{[7,()]}"});
  engine::Random random;
  random.seed(3);
  // With an empty row there is nothing to put back and nothing to lift.
  EXPECT_FALSE(match.UseHourGlass());
  EXPECT_FALSE(match.UseBalloon());
  for (int col = 0; col < 4; ++col) Tap(match, 0, col);

  EXPECT_TRUE(match.UseHourGlass());
  EXPECT_EQ(Row(match), (std::vector{0, 1, 2}));
  // The hourglass puts the last animal, 3, on the first empty place, (0, 0), and not back where it
  // came from, (0, 3).
  EXPECT_EQ(Top(match, 0, 0)->chessData.id, 3);
  EXPECT_TRUE(Lit(match, 0, 0));

  EXPECT_TRUE(match.UseBalloon());
  EXPECT_TRUE(Row(match).empty());
  EXPECT_FALSE(match.UseBalloon()) << "while tiles still hang in the air";
  // The three hang in the order of the row, 0, 1, 2, so index 1 is the animal of kind 1. Only that
  // one returns to the row.
  match.TakeFromBalloon(match.lastThreeAnimalChess[1].number);
  EXPECT_EQ(Row(match), std::vector{1});

  EXPECT_TRUE(match.UseLoudSpeaker(random));
  EXPECT_TRUE(Lit(match, 0, 0));
  EXPECT_FALSE(Lit(match, 2, 0)) << "places stay as lit as they were";

  EXPECT_EQ(match.boardController.GetUnLockChess(), 2);
  // From here until a piece is grabbed the arm is choosing: the lit tile in front can't be taken,
  // while the covered one behind can be grabbed.
  match.boardController.ShowCanGetChess();
  const int behind = match.boardController.HolderAt({2, 0});
  EXPECT_FALSE(match.CanTake(match.boardController.HolderAt({0, 0})));
  ASSERT_TRUE(match.CanGrab(behind));
  match.Grab(behind);
  EXPECT_TRUE(match.boardController.holders[behind].CheckIsEmpty());
  // The grab ends the choosing, and the front tile is lit as before.
  EXPECT_TRUE(Lit(match, 0, 0));
}

}  // namespace
}  // namespace game::AnimalMatch
