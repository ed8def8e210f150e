// The sliding puzzle's rules on small boards, and all of its boards played by a solver in the living yard.
#include <map>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "game/minigames/merge/puzzle/rules/PuzzleLikeness.h"
#include "game/minigames/merge/puzzle/ui/PuzzleNews.h"

namespace game {
namespace {

using enum ChessPiecesMove;
using Outcome = PuzzleBoard::Outcome;

// Shapes by their id; each board is 6 by 6 unless it says otherwise.
constexpr int kUp12 = 1, kRight12 = 2, kUp21 = 3, kSquare = 4, kWalker = 5;

// A piece is known to the tests by its place in the list, counted from 0. Its x and z name the
// cell with the highest coordinates, and the rest of it lies towards lower ones: kUp12 at 2, 1
// covers z 0 and 1, so a cart at z 3 leaves it one free cell.
struct Stand {
  int shape, x, z;
  CellState type = CellState::Normal;
};

// The key is given as the id in the table, which counts from 1, while moves take the index, which
// counts from 0. So key 1 means piece 0, and key 0 means that there is no key. This is also why a
// bool can be passed for it where the first piece is the key.
PuzzleTables Tables(const std::vector<Stand>& pieces, int steps = ChessboardData::kNoStepLimit,
                    int seconds = -1, int key = 0) {
  JsonValue rows{JsonValue::List{}};
  for (const Stand& piece : pieces)
    rows.Add(JsonValue::Object{{"id", int(rows.Items().size()) + 1},
                               {"checkpointId", 1},
                               {"chessPiecesInfoId", piece.shape},
                               {"move", piece.shape == kRight12 ? 1 : 0},
                               {"pos", JsonValue::Object{{"x", piece.x}, {"y", 0}, {"z", piece.z}}},
                               {"type", int(piece.type)}});
  PuzzleTables tables;
  // The doubled braces are plain ones to fmt, and only the empty pairs are filled, in the order
  // steps, key, seconds. The arguments have to keep that order, as all three are integers and a
  // swap would still compile. The 5 points are what a win without the extra star brings.
  tables.ChessboardConfig = Chessboard(fmt::format(
      R"([{{"id": 1, "chessboardSize": {{"x": 6, "y": 1, "z": 6}}, "difficulty": 0, "stepNumberMix": {},
                       "chessPiecesId": {}, "curLevelTime": {}, "points": 5}}])",
      steps, key, seconds));
  tables.ChessPiecesConfig = ChessPieces(ToJson(rows));
  tables.ChessPiecesInfoConfig = ChessPiecesInfo(R"([
      {"id": 1, "chessPiecesSize": {"x": 1, "y": 1, "z": 2}, "rotate": 0, "prefabName": "2_3"},
      {"id": 2, "chessPiecesSize": {"x": 1, "y": 1, "z": 2}, "rotate": 1, "prefabName": "2_3"},
      {"id": 3, "chessPiecesSize": {"x": 2, "y": 1, "z": 1}, "rotate": 0, "prefabName": "2_3"},
      {"id": 4, "chessPiecesSize": {"x": 1, "y": 1, "z": 1}, "rotate": 0, "prefabName": "Cart_2_2"},
      {"id": 5, "chessPiecesSize": {"x": 1, "y": 1, "z": 4}, "rotate": 1, "prefabName": "Character_1"}])");
  return tables;
}

// Each call builds a new board without a step limit, so no case depends on the moves of another
// one.
Outcome Moved(const std::vector<Stand>& pieces, int piece, ChessPiecesMove way) {
  return PuzzleBoard(Tables(pieces), 1).MoveChessPieces(piece, way);
}

TEST(PuzzleBoardTest, SlidesUntilSomethingIsInTheWay) {
  constexpr CellState kCart = CellState::Shelter;
  // All three fields are matched together, since a bump differs from a slide by its cells alone:
  // both are of the kind Slides, and hit is the index of the piece that stopped it.
  const auto is = [](Outcome::Kind kind, int cells, int hit) {
    return testing::AllOf(testing::Field(&Outcome::kind, kind), testing::Field(&Outcome::cells, cells),
                          testing::Field(&Outcome::hit, hit));
  };
  EXPECT_THAT(Moved({{kUp12, 2, 1}, {kSquare, 2, 3, kCart}}, 0, Up), is(Outcome::Slides, 1, 1));
  EXPECT_THAT(Moved({{kUp12, 2, 1}, {kSquare, 2, 2, kCart}}, 0, Up), is(Outcome::Slides, 0, 1)) << "a bump";
  EXPECT_THAT(Moved({{kUp21, 3, 0}, {kSquare, 2, 4, kCart}, {kSquare, 3, 2, kCart}}, 0, Up),
              is(Outcome::Slides, 1, 2))
      << "the nearer of the two";
  EXPECT_THAT(Moved({{kUp21, 3, 0}, {kSquare, 3, 2, kCart}, {kSquare, 2, 2, kCart}}, 0, Up),
              is(Outcome::Slides, 1, 1))
      << "of two that are as near, the one farther right";
  EXPECT_EQ(Moved({{kUp12, 2, 1}, {kSquare, 3, 3, kCart}}, 0, Up).kind, Outcome::Leaves) << "beside its way";
  EXPECT_EQ(Moved({{kUp12, 2, 1}, {kSquare, 2, 3, CellState::RoadNpc}}, 0, Up).kind, Outcome::Leaves);
  // An upright piece goes only up or down, so a way across it is refused instead of counting as a
  // slide of no cells.
  EXPECT_EQ(Moved({{kUp12, 2, 1}}, 0, Left).kind, Outcome::Refused);
  EXPECT_EQ(Moved({{kSquare, 2, 1, CellState::LiftBarricade}}, 0, Up).kind, Outcome::Refused);
}

// The lift is up for the first move, down for the next three and up again for the fifth. The push
// that gets nowhere counts as one of them: one cell, two cells, no cell, then the way out make
// four moves. The piece at 5, 1 is never moved, but without it the board would be over once the
// other has left, and the last move would be refused.
TEST(PuzzleBoardTest, ALiftIsUpForEveryFourthMoveWhoeverHasStoodOnIt) {
  // The first walks to and fro past the lift, the second can't get by while it is up.
  PuzzleBoard board(Tables({{kSquare, 0, 2, CellState::Shelter},
                            {kUp12, 3, 1},
                            {kSquare, 3, 3, CellState::LiftBarricade},
                            {kSquare, 3, 5, CellState::Shelter},
                            {kUp12, 5, 1}}),
                    1);
  const auto push = [&] { return board.MoveChessPieces(1, Up).cells; };
  EXPECT_EQ(push(), 1) << "up at first";
  EXPECT_EQ(push(), 2) << "down, and the piece stands on it";
  EXPECT_EQ(push(), 0);
  EXPECT_EQ(board.MoveChessPieces(1, Down).kind, Outcome::Leaves);
  EXPECT_TRUE(board[2].ChangeToBarrier);
  board[3].isMoveOut = false;
  EXPECT_EQ(board.MoveChessPieces(3, Down).hit, 2) << "the lift is there still";
}

TEST(PuzzleBoardTest, ARockStaysAndStopsOthers) {
  // Its way is up, but it may only go sideways.
  PuzzleTables tables = Tables({{kUp12, 2, 1}, {kRight12, 2, 4, CellState::Shelter}});
  std::string rows = R"([{"id": 1, "checkpointId": 1, "chessPiecesInfoId": 1, "move": 0, "type": 0,
                          "pos": {"x": 2, "y": 0, "z": 1}},
                         {"id": 2, "checkpointId": 1, "chessPiecesInfoId": 4, "move": 1, "type": 1,
                          "pos": {"x": 2, "y": 0, "z": 4}}])";
  // Tables derives the direction from the shape, so it can't make a piece whose shape and
  // direction disagree. Only the table of the pieces is replaced here: the second one gets the
  // upright square with the sideways move 1, and that leaves it no way to go.
  tables.ChessPiecesConfig = ChessPieces(rows);
  PuzzleBoard board(tables, 1);
  for (const ChessPiecesMove way : {Up, Down, Left, Right})
    EXPECT_EQ(board.MoveChessPieces(1, way).cells, 0) << int(way);
  EXPECT_EQ(board.MoveChessPieces(0, Up).hit, 1);
}

TEST(PuzzleBoardTest, OnlyTheFewestMovesBringOneMoreStar) {
  const std::vector<Stand> pieces = {{kUp12, 1, 1}, {kUp12, 3, 1}, {kRight12, 3, 4, CellState::Shelter}};
  for (const int wasted : {0, 1, 2}) {
    // A new board for each count, because the steps used up can't be given back. With 2 wasted
    // moves the first slides two cells up to the cart and the second moves nobody, yet both cost a
    // step: five moves where three are enough.
    PuzzleBoard board(Tables(pieces, PuzzleTables::StepLimitFor(3)), 1);
    EXPECT_EQ(board.StepsForStar(), 3);
    for (int i = 0; i < wasted; ++i) board.MoveChessPieces(1, Up);  // up to the cart, then into it
    // The cart has to go first, for it covers columns 2 and 3 in row 4 and so stands in the way of
    // the piece in column 3.
    EXPECT_EQ(board.MoveChessPieces(2, Left).kind, Outcome::Leaves);
    for (const int piece : {0, 1}) EXPECT_EQ(board.MoveChessPieces(piece, Up).kind, Outcome::Leaves);
    EXPECT_EQ(board.Points(), wasted == 0 ? 6 : 5) << wasted;
    // The count goes on below zero instead of stopping there: 3 less the 3 needed moves less 2
    // wasted ones is -2. The star is kept at exactly 0 and lost below it.
    EXPECT_EQ(board.StepsForStar(), -wasted);
    EXPECT_EQ(board.StepAcounts(), PuzzleTables::StepLimitFor(3) - 3 - wasted) << "both count each swipe";
  }
}

// FewestWithin has to undo StepLimitFor exactly, because a board's table holds only the limit, and
// the number of moves for the star is worked out from it.
TEST(PuzzleBoardTest, TheLimitTellsHowManyMovesABoardNeeds) {
  for (int moves = 0; moves < 40; ++moves)
    EXPECT_EQ(PuzzleTables::FewestWithin(PuzzleTables::StepLimitFor(moves)), moves);
}

TEST(PuzzleBoardTest, NoMoveCostsAStepOnceWhoeverHasToLeaveIsOut) {
  const std::vector<Stand> one = {{kUp12, 1, 1}, {kSquare, 3, 1, CellState::Shelter}},
                           key = {{kUp12, 1, 1}, {kUp12, 3, 1}, {kUp12, 5, 1}};
  for (const bool hasKey : {false, true}) {
    // Without a key the cart may stay behind, and with one the other two animals may. Either way
    // the board is over after the first move, and the limit for one move leaves the star within
    // reach of just that move.
    PuzzleBoard board(Tables(hasKey ? key : one, PuzzleTables::StepLimitFor(1), -1, hasKey), 1);
    EXPECT_EQ(board.MoveChessPieces(0, Up).kind, Outcome::Leaves);
    // Taken before the idle swipes, so that a swipe which still cost a step would show up as a
    // lost star, 5 points instead of 6.
    const int points = board.Points();
    for (int swipe = 0; swipe < 3; ++swipe)
      EXPECT_EQ(board.MoveChessPieces(1, Up).kind, Outcome::Refused) << hasKey;
    EXPECT_EQ(board.Points(), points) << "with the star for few moves";
    EXPECT_EQ(points, 6);
  }
  // A cart that leaves doesn't end the board, even if it goes first: the animal still has to get
  // out, and its move must not be refused.
  PuzzleBoard helped(Tables(one), 1);
  EXPECT_EQ(helped.MoveChessPieces(1, Up).kind, Outcome::Leaves);
  EXPECT_EQ(helped.MoveChessPieces(0, Up).kind, Outcome::Leaves) << "the cart was not the last one";
}

TEST(PuzzleBoardTest, EachStepCanBeMade) {
  const std::vector<Stand> pieces = {{kUp12, 1, 1}, {kUp12, 3, 1}, {kSquare, 5, 1, CellState::Shelter}};
  // Key 2 is the piece with index 1. With or without a key that piece still has to leave after the
  // first move, so a limit of 1 is too small and a limit of 2 is just enough. Using up the last
  // step loses only if it doesn't solve the board.
  for (const int key : {0, 2}) {
    PuzzleBoard lost(Tables(pieces, 1, -1, key), 1);
    EXPECT_EQ(lost.MoveChessPieces(0, Up).kind, Outcome::Leaves);
    EXPECT_TRUE(lost.IsLost());
    EXPECT_EQ(lost.MoveChessPieces(1, Up).kind, Outcome::Refused) << "however soon the next swipe comes";
    PuzzleBoard solved(Tables(pieces, 2, -1, key), 1);
    solved.MoveChessPieces(0, Up);
    EXPECT_EQ(solved.MoveChessPieces(1, Up).kind, Outcome::Leaves);
    EXPECT_TRUE(solved.IsSolved());
    EXPECT_FALSE(solved.IsLost());
  }
}

struct Yard : PuzzleYard {
  explicit Yard(const PuzzleTables& tables, int board = 1) : PuzzleYard(tables, board, Tuning()) {}
  // The one tuning is made at first use and lives until the program ends, so it outlasts each yard
  // that is built with it.
  static const PuzzleTuning& Tuning() {
    static const PuzzleTuning tuning;
    return tuning;
  }
};

TEST(PuzzleYardTest, EverySideLeadsToTheExitAndTheLastOneWins) {
  for (const ChessPiecesMove way : {Up, Down, Left, Right}) {
    // The shape follows the way, since a piece moves only along its own axis. The two stand in
    // different rows and columns, so neither is in the other's way in any of the four directions.
    const int shape = IsUpright(way) ? kUp12 : kRight12;
    Yard yard(Tables({{shape, 3, 3}, {shape, 2, 1}}));
    ASSERT_TRUE(yard.Move(0, way));
    EXPECT_FALSE(yard.Move(0, way)) << "it has left";
    yard.Step(15);
    EXPECT_TRUE(yard.IsGone(0)) << int(way);
    // One of the two is still on the board, so the game has to go on after the first has gone, and
    // only the second one wins it.
    EXPECT_TRUE(yard.ChessboardState());
    yard.Move(1, way);
    yard.Step(15);
    EXPECT_TRUE(yard.IsWon()) << int(way);
  }
}

// Somebody may be walking behind them.
TEST(PuzzleYardTest, WhoStandsAtTheRimLeavesWithoutAStepBack) {
  for (const auto& [stand, way] : {std::pair(Stand{kUp12, 3, 5}, Up), {Stand{kRight12, 5, 3}, Right}}) {
    // The second piece stays where it is and keeps the game from being won as soon as the first
    // leaves.
    Yard yard(Tables({stand, {kUp12, 0, 1}}));
    // The product with the unit step ahead is how far the piece has come in its own direction.
    // Below zero it would have gone back, if only for one frame, so it is looked at after each of
    // the 30 frames and not just at the end.
    const Vec3 start = yard.PoseOf(0).place, ahead(StepOf(way).x, 0, StepOf(way).y);
    yard.Move(0, way);
    for (int frame = 0; frame < 30; ++frame) {
      yard.Step(1 / 60.);
      ASSERT_GE(glm::dot(yard.PoseOf(0).place - start, ahead), 0) << int(way);
    }
  }
}

TEST(PuzzleYardTest, TheKeyPieceWinsAloneAndOnlyOnce) {
  // Key 1 is piece 0. Piece 2 leaves as well, to show that a second one on its way out doesn't win
  // again, and piece 1 is kept for a swipe after the end.
  Yard yard(Tables({{kUp12, 0, 1}, {kUp12, 2, 1}, {kUp12, 5, 1}}, ChessboardData::kNoStepLimit, -1, 1));
  yard.Move(0, Up);
  yard.Move(2, Up);
  yard.Step(30);
  EXPECT_TRUE(yard.IsWon());
  const auto events = yard.TakeEvents();
  EXPECT_LT(std::ranges::find(events, PuzzleEvent::Won, &PuzzleEvent::kind),
            std::ranges::find(events, PuzzleEvent::Gone, &PuzzleEvent::kind))
      << "nobody has to watch the way round the yard";
  EXPECT_EQ(std::ranges::count(events, PuzzleEvent::Won, &PuzzleEvent::kind), 1);
  EXPECT_FALSE(yard.Move(1, Up)) << "it is over";
}

TEST(PuzzleYardTest, WhoHasNoMoveLeftLosesOnceAllStand) {
  const std::vector<Stand> stuck = {{kUp12, 1, 1}, {kSquare, 1, 5, CellState::Shelter}, {kUp12, 3, 1}};
  // With the key, one step is allowed and goes into the slide. Without it, two are allowed, and
  // the first is spent on the piece that can leave. In both cases the last step takes piece 0
  // three cells up to the cart, so the board is lost while it is still moving, and the yard has to
  // wait until it stands.
  for (const bool hasKey : {false, true}) {
    Yard yard(Tables(stuck, hasKey ? 1 : 2, -1, hasKey));
    if (!hasKey) yard.Move(2, Up);
    yard.Move(0, Up);
    yard.Step(0.05);
    EXPECT_TRUE(yard.ChessboardState()) << "it still slides";
    yard.Step(1.5);
    EXPECT_EQ(yard.Defeat(), DefeatType::Step) << "nobody has to swipe in vain";
  }
  // Key 3 is the piece in column 3. It gets out although another one is stuck for good, so the one
  // that can't leave must not turn this into a defeat.
  Yard last(Tables(stuck, 2, -1, 3));
  last.Move(2, Up);
  last.Step(15);
  EXPECT_TRUE(last.IsWon());
}

TEST(PuzzleYardTest, AWalkerThatIsMetOrTheEndOfTheTimeLoses) {
  // The walker rests over column 4 and then sets out for column 2.
  const PuzzleTables tables = Tables({{kUp12, 4, 1}, {kWalker, 3, 4, CellState::RoadNpc}}, 9999, 30);
  // At half a second a frame, one second is only two steps. The meeting lies between two frames
  // then, so looking only at where everybody is at the end of a frame could miss it.
  for (const double frame : {1 / 60., 0.5}) {
    Yard yard(tables);
    yard.Move(0, Up);
    for (double time = 0; time < 1; time += frame) yard.Step(frame);
    EXPECT_EQ(yard.Defeat(), DefeatType::Npc) << "also in a slow frame";
    EXPECT_FALSE(yard.ChessboardState());
  }
  Yard patient(Tables({{kUp12, 4, 1}, {kUp12, 1, 1}, {kSquare, 1, 4, CellState::Shelter}}, 9999, 30));
  // The clock starts with the first move: a minute of waiting takes nothing from the 30 seconds.
  // From the move on, 29.5 seconds are still within the limit and one more goes past it, where the
  // time left stops at 0 and doesn't become -0.5.
  patient.Step(60);
  EXPECT_EQ(patient.RemainingTime(), 30) << "who only looks has time";
  // The cart at z 4 stops this one, so there is still somebody to wait for when the time runs out.
  patient.Move(1, Up);
  patient.Step(29.5);
  EXPECT_TRUE(patient.ChessboardState());
  patient.Step(1);
  EXPECT_EQ(patient.RemainingTime(), 0);
  EXPECT_EQ(patient.Defeat(), DefeatType::Time);
  Yard quick(Tables({{kUp12, 4, 1}}, 9999, 30));
  quick.Move(0, Up);
  quick.Step(1.5);
  EXPECT_EQ(quick.RemainingTime(), 30) << "nobody is left on the board";
}

// On the road its cart swings over the rim of the yard, where nobody would look out for it.
TEST(PuzzleYardTest, WhoeverHasComeToTheRoadMeetsNoWalker) {
  int left = 0;
  // The walker is somewhere else after each wait. The waits from 0 to 5.9 seconds, a tenth apart,
  // let the piece set out at many points of his way, both where he meets it and where he doesn't.
  for (int wait = 0; wait < 60; ++wait) {
    Yard yard(Tables({{kUp12, 4, 3}, {kWalker, 2, 5, CellState::RoadNpc}, {kUp12, 5, 1}}));
    yard.Step(wait * 0.1);
    yard.Move(0, Up);
    yard.Step(5);
    // Whoever was met while still on the board never left it, and that is a fair defeat, so the
    // run is skipped. The count after the loop makes sure that not all runs were skipped.
    if (std::ranges::count(yard.TakeEvents(), PuzzleEvent::LeavesBoard, &PuzzleEvent::kind) == 0) continue;
    ++left;
    EXPECT_TRUE(yard.ChessboardState()) << wait;
  }
  EXPECT_GT(left, 0);
}

TEST(PuzzleYardTest, AWalkerTurnsRoundAtWhoeverStandsInTheWay) {
  // The second one steps between the walker and the end of its way.
  Yard yard(
      Tables({{kWalker, 3, 4, CellState::RoadNpc}, {kUp12, 2, 1}, {kSquare, 2, 5, CellState::Shelter}}));
  const float start = yard.PoseOf(0).place.x;
  yard.Move(1, Up);
  float least = start, most = 0;
  for (int frame = 0; frame < 900; ++frame) {
    yard.Step(1 / 60.);
    ASSERT_TRUE(yard.ChessboardState()) << "ran into who stands there";
    least = std::min(least, yard.PoseOf(0).place.x);
    // The first 301 frames, about five seconds, don't count here, or the start itself would
    // already be the largest x and nothing would show that the walker comes back to it.
    if (frame > 300) most = std::max(most, yard.PoseOf(0).place.x);
  }
  EXPECT_LT(least, start - 0.5f) << "it walks, all the same";
  EXPECT_GT(least, yard.PoseOf(1).place.x + 1);
  EXPECT_FLOAT_EQ(most, start) << "and comes back";
}

// All three cover the same cell, and the animal comes last in the list. A search that took the
// first match would find the walker, whom nobody can swipe.
TEST(PuzzleYardTest, AnAnimalIsFoundWhereAWalkerOrALiftIsToo) {
  Yard yard(Tables(
      {{kWalker, 3, 4, CellState::RoadNpc}, {kSquare, 3, 4, CellState::LiftBarricade}, {kUp12, 3, 4}}));
  const auto place = yard.PoseOf(2).place;
  EXPECT_EQ(yard.PieceAt({place.x, place.z}), 2);
  EXPECT_EQ(yard.PieceAt({place.x - 4, place.z}), -1);
}

TEST(PuzzleYardTest, NobodyIsHitWhoHasLeftMeanwhile) {
  for (const bool leaves : {false, true}) {
    Yard yard(Tables({{kRight12, 5, 4}, {kUp12, 0, 4}}));
    // When this slide begins, the piece in column 0 is what will stop it. If that one is sent off
    // during the slide, the bump still comes at the end, but it must not name somebody who is no
    // longer there.
    yard.Move(0, Left);
    if (leaves) yard.Move(1, Up);
    yard.Step(1);
    const auto events = yard.TakeEvents();
    const auto bump = std::ranges::find(events, PuzzleEvent::Bumps, &PuzzleEvent::kind);
    ASSERT_NE(bump, events.end());
    EXPECT_EQ(bump->other, leaves ? -1 : 1);
  }
}

TEST(PuzzleYardTest, ASwipeGoesAlongThePiece) {
  Yard yard(Tables({{kUp12, 1, 1}, {kRight12, 3, 3}}));
  // A little slant is allowed: 0.2 across and 3 along still counts as along the piece. A swipe
  // across it gives no way at all, rather than the nearer of its two.
  EXPECT_EQ(yard.WayOf(0, {0.2f, 3}), Up);
  EXPECT_EQ(yard.WayOf(0, {0.2f, -3}), Down);
  for (const float side : {-3.f, 3.f}) EXPECT_EQ(yard.WayOf(0, {side, 0.2f}), std::nullopt);
  EXPECT_EQ(yard.WayOf(1, {3, 0.2f}), Right);
  EXPECT_EQ(yard.WayOf(1, {-3, 0.2f}), Left);
  for (const float side : {-3.f, 3.f}) EXPECT_EQ(yard.WayOf(1, {0.2f, side}), std::nullopt);
}

TEST(PuzzleBoardsTest, TheSolverWinsThemAllInTheYard) {
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  ASSERT_EQ(tables.ChessboardConfig.DataList().size(), 120);
  for (const ChessboardData& row : tables.ChessboardConfig.DataList()) {
    const PuzzleBoard board(tables, row.id);
    const auto moves = PuzzleSolver::Solve(board);
    // The moves are used without a further check below, so the test has to stop here if there is
    // no solution.
    ASSERT_TRUE(moves) << row.id;
    // The limit in the table has to come from the length of the solver's solution. Whoever changes
    // a board so that it takes more or fewer moves must change its limit too.
    if (row.HasStepLimit())
      EXPECT_EQ(row.stepNumberMix, PuzzleTables::StepLimitFor(int(moves->size()))) << row.id;
    // A key id that no piece has could never leave, and one that two pieces share would be
    // unclear, so exactly one match is asked for.
    EXPECT_TRUE(row.chessPiecesId == 0 ||
                std::ranges::count(board.Pieces(), row.chessPiecesId,
                                   [](const auto& piece) { return piece.chessPiecesData.id; }) == 1)
        << row.id;
    // The same moves have to win at a coarse and at a fine frame rate and with a short and a
    // longer pause, as walkers and slides depend on the time that passes between the swipes.
    for (const auto& [framesPerSecond, pause] : {std::pair(30, 0.2), {60, 0.5}}) {
      Yard yard(tables, row.id);
      EXPECT_TRUE(PuzzleSolver::Play(yard, *moves, framesPerSecond, pause))
          << "board " << row.id << " at " << framesPerSecond << " frames a second: lost by "
          << int(yard.Defeat().value_or(DefeatType{-1}));
      yard.Step(1.5);
      EXPECT_EQ(yard.TakeEvents().back().kind, PuzzleEvent::Over)
          << row.id << ": somebody is still on the road";
    }
  }
}

// The label is compared with what the solver measures, and the stars with the label: the lowest
// grade brings 1 point, and each one above it 1 more.
TEST(PuzzleBoardsTest, LabelAndStarsTellHowHardItIs) {
  using enum ChessPiecesChessboardType;
  constexpr int kAlwaysWonUntil = 3;  // by whoever does what looks good
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  auto lastGrade = Easy;
  struct Felt {
    int moves;
    double decisions;
    ChessPiecesChessboardType grade;
  };
  std::vector<Felt> before;
  for (const ChessboardData& row : tables.ChessboardConfig.DataList()) {
    SCOPED_TRACE(row.id);
    const PuzzleBoard board(tables, row.id);
    const int moves = int(PuzzleSolver::Solve(board)->size());
    const auto grade = PuzzleSolver::GradeOf(board);
    EXPECT_EQ(row.difficulty, int(grade));
    EXPECT_EQ(row.points, 1 + int(grade));
    const double decisions = PuzzleSolver::DecisionsOf(board);
    if (row.id > kAlwaysWonUntil) EXPECT_GT(decisions, board.HasKey() ? 2 : 1);
    if (grade != Challenge) {
      // Two boards are compared only if one is at least as hard in both moves and decisions. With
      // 9 moves and 4 decisions against 7 and 5, neither is the harder one, and their grades may
      // differ as they like. If both numbers are equal, both conditions hold, so the grades have
      // to be equal too.
      for (const Felt& other : before) {
        const bool isHarder = moves >= other.moves && decisions >= other.decisions,
                   isEasier = moves <= other.moves && decisions <= other.decisions;
        EXPECT_FALSE((isHarder && grade < other.grade) || (isEasier && grade > other.grade)) << moves;
      }
      before.push_back({moves, decisions, grade});
    }
    EXPECT_TRUE(lastGrade < Challenge || grade < Hard) << "no rest after a challenge";
    lastGrade = grade;
    const bool hasClock = row.curLevelTime != PuzzleTables::kNoTimeLimit;
    EXPECT_EQ(hasClock, row.id % 10 == 0) << "nobody wants to race with a finished plan, unless they asked";
    // Two seconds for each move of the solution, so a board whose solution gets longer needs a new
    // time as well.
    if (hasClock) EXPECT_EQ(row.curLevelTime, 2 * moves);
  }
}

TEST(PuzzleBoardsTest, EachTenLeaveTimeToBreatheAndEndWithTheHardest) {
  constexpr int kWave = 10, kFirst = 6;  // until then everybody learns the rules
  constexpr int kFewest = 7, kStair = 3;
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  std::map<int, std::vector<double>> waves;
  int most = 0;  // moves until now
  for (const ChessboardData& row : tables.ChessboardConfig.DataList()) {
    const PuzzleBoard board(tables, row.id);
    if (!board.HasKey()) continue;
    const int moves = int(PuzzleSolver::Solve(board)->size());
    // Among the first ten, a board may ask for at most 3 moves more than the longest one before
    // it. As most starts at 0, the first board with a key may take no more than 3.
    if (row.id <= kWave) EXPECT_LE(moves, most + kStair) << row.id;
    most = std::max(most, moves);
    if (row.id < kFirst) continue;
    // The floor rises with the level until it reaches 7: level 6 needs at least 5 moves, level 7
    // needs 6, and from level 8 on it is 7.
    EXPECT_GE(moves, std::min(kFewest, row.id - 1)) << row.id;
    // The 1 is taken off so that levels 11 to 20 share a wave and the tenth board is its last. The
    // checks below rely on that, and on the rows being in the order of their ids, since they take
    // the last entry for the challenge.
    waves[(row.id - 1) / kWave].push_back(PuzzleSolver::EffortOf(board));
  }
  EXPECT_GE(most, 17);
  for (const auto& [wave, all] : waves) {
    EXPECT_LT(std::ranges::min(all), 0.8 * all.back()) << "no breather in wave " << wave;
    EXPECT_EQ(std::ranges::max(all), all.back()) << "the challenge of wave " << wave;
  }
}

TEST(PuzzleBoardsTest, NoneIsLikeAnotherAndEachNeedsAllThatIsThere) {
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  std::vector<PuzzleMemory> played;
  std::map<PuzzleIdea, int> ideas;
  for (const ChessboardData& row : tables.ChessboardConfig.DataList()) {
    const PuzzleBoard board(tables, row.id);
    const PuzzleMemory memory(board, *PuzzleSolver::Solve(board));
    // Index 0 is level 1, so starting at kLessons leaves out the lessons, which may look alike. A
    // board is added only after the loop, or it would be found to be like itself.
    for (size_t other = PuzzleTables::kLessons; other < played.size(); ++other)
      EXPECT_LE(memory.Likeness(played[other]), PuzzleMemory::kMostAlike)
          << "level " << row.id << " is level " << other + 1 << " again";
    played.push_back(memory);
    ++ideas[PuzzleSolver::IdeaOf(board)];
    EXPECT_EQ(PuzzleSolver::IdleThings(board), 0) << row.id;
    EXPECT_EQ(PuzzleSolver::IdleMoves(board), 0) << "one has to wait for a barrier on level " << row.id;
  }
  for (const PuzzleIdea idea : {PuzzleIdea::Lift, PuzzleIdea::Cart, PuzzleIdea::Stop, PuzzleIdea::Return})
    EXPECT_GE(ideas[idea], 3) << int(idea);
}

TEST(PuzzleBoardsTest, EachIsAsWideAsTheScreenAndItsKeyLeavesAnotherWayThanTheLastTwo) {
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  int inARow = 0;
  std::optional<bool> before;
  for (const ChessboardData& row : tables.ChessboardConfig.DataList()) {
    const PuzzleBoard board(tables, row.id);
    EXPECT_GE(board.Size().x, board.Size().y) << row.id;
    if (row.id < FirstLevelWith("cart") || !board.HasKey()) continue;
    // On a board with a key only the key has to leave, so the first match is the key.
    const auto key =
        std::ranges::find_if(board.Pieces(), [&](const auto& one) { return board.HasToLeave(one); });
    const bool isUpright = IsUpright(key->chessPiecesMove);
    // An empty before equals neither true nor false, so the first key starts a row of 1. Boards
    // without a key were skipped above and don't break a row: keys that go the same way on both
    // sides of a herd count as neighbours.
    inARow = isUpright == before ? inARow + 1 : 1;
    EXPECT_LE(inARow, 2) << row.id;
    before = isUpright;
  }
}

// Once everybody who can has gone.
bool IsOpenAtBothEnds(PuzzleBoard board) {
  int key = 0;
  for (int piece = 0; piece < int(board.Pieces().size()); ++piece) {
    const ChessPiece& one = board.Pieces()[size_t(piece)];
    if (board.IsKey(piece))
      key = piece;
    else if (one.IsMovable() || one.Type() == CellState::LiftBarricade)
      board.TakeAway(piece);
  }
  const auto leaves = [&](ChessPiecesMove way) { return board.LookAhead(key, way).kind == Outcome::Leaves; };
  return board.HasKey() && std::ranges::count_if(board.OpenWaysOf(key), leaves) == 2;
}

TEST(PuzzleBoardsTest, InEachWaveAKeyCouldLeaveAtEitherEnd) {
  constexpr int kWave = 10;
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  // Here a wave runs from 10 to 19 and not from 11 to 20, because the id is divided as it is.
  // Level 10 itself adds nothing, and level 120 falls into a wave of its own, which the loop below
  // doesn't reach.
  std::map<int, int> open;
  for (const ChessboardData& row : tables.ChessboardConfig.DataList())
    open[row.id / kWave] += row.id > kWave && IsOpenAtBothEnds(PuzzleBoard(tables, row.id));
  for (int wave = 1; wave < int(tables.ChessboardConfig.DataList().size()) / kWave; ++wave)
    EXPECT_GE(open[wave], wave < 3 ? 3 : 1) << wave << ": a rock always tells which way to go";
}

// He makes a board harder, which is one without him, too.
TEST(PuzzleBoardsTest, AWalkerLeavesAGapOnEachShortWayButNoShorterWay) {
  constexpr int kRound = 8;  // seconds until a walker is back
  constexpr size_t kFewest = 9;
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  int walkers = 0;
  for (const ChessboardData& row : tables.ChessboardConfig.DataList()) {
    const PuzzleBoard board(tables, row.id);
    // All walkers of a board are taken out of this one copy. The solution found on it is played in
    // the full yard afterwards, so the indices of the pieces have to be the same in both.
    PuzzleBoard without = board;
    for (int piece = 0; piece < int(board.Pieces().size()); ++piece) {
      if (board.Pieces()[size_t(piece)].Type() != CellState::RoadNpc) continue;
      ++walkers;
      without.TakeAway(piece);
      Yard yard(tables, row.id);
      const Vec3 start = yard.PoseOf(piece).place;
      float farthest = 0;
      // The first look is at the start, before any time has passed, and 40 looks a quarter of a
      // second apart take in more than one round of 8 seconds. He starts at one end of his way, so
      // the farthest he gets from there is twice his reach.
      for (int look = 0; look < 40; ++look, yard.Step(0.25))
        farthest = std::max(farthest, glm::distance(start, yard.PoseOf(piece).place));
      EXPECT_NEAR(farthest, 2 * PuzzleYard::ReachOf(board.Pieces()[size_t(piece)]), 0.1)
          << "somebody stands in his way from the start of level " << row.id;
    }
    if (std::ranges::count(board.Pieces(), CellState::RoadNpc, &ChessPiece::Type) == 0) continue;
    const auto moves = *PuzzleSolver::Solve(without);
    EXPECT_GE(moves.size(), kFewest) << row.id;
    // The star asks for as few moves as if there were no walker: he may make somebody wait, but
    // never take a longer way.
    EXPECT_EQ(board.StepsForStar(), int(moves.size())) << row.id;
    // The solution has to work for whoever starts after 0, 2, 4 or 6 seconds, which spreads the
    // starts over a whole round of the walker.
    for (int wait = 0; wait < kRound; wait += 2) {
      Yard yard(tables, row.id);
      yard.Step(wait);
      EXPECT_TRUE(PuzzleSolver::Play(yard, moves, 60, 0.5)) << row.id << " after " << wait << " seconds";
    }
  }
  EXPECT_GE(walkers, 5);
}

TEST(PuzzleBoardsTest, WhatIsNewComesAloneAndThenComesBackWithTheOthers) {
  constexpr int kMost = 10, kLongestWait = 8;  // levels without one of the things, or without anything new
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  std::map<std::string_view, int> last;
  std::set<std::pair<std::string_view, std::string_view>> pairs;
  for (const ChessboardData& row : tables.ChessboardConfig.DataList()) {
    const PuzzleBoard board(tables, row.id);
    std::vector<std::string_view> rules;
    if (row.HasStepLimit()) rules.push_back("moves");
    if (board.HasKey()) rules.push_back("key");
    if (row.points > 1) rules.push_back("stars");
    if (row.curLevelTime != PuzzleTables::kNoTimeLimit) rules.push_back("time");
    if (!board.HasKey() && row.id > PuzzleTables::kLessons) rules.push_back("herd");
    if (board.Size().x > 14) rules.push_back("large");
    std::map<CellState, int> things;
    for (const ChessPiece& piece : board.Pieces()) {
      if (!piece.IsThing()) continue;
      const bool isLong = piece.chessPiecesInfoData.prefabName == "Cart_2_5";
      // The names are picked by the number of the cell state, so their order has to follow that of
      // CellState: 1 is a cart, 2 a walker and 3 a lift.
      rules.push_back(isLong ? "wagon" : std::array{"", "cart", "walker", "lift"}[size_t(piece.Type())]);
      ++things[piece.Type()];
    }
    if (things[CellState::LiftBarricade] > 1) rules.push_back("lifts");
    if (things[CellState::RoadNpc] > 1) rules.push_back("walkers");
    if (things[CellState::RoadNpc] > 0 && things[CellState::LiftBarricade] > 0) rules.push_back("pair");
    for (const std::string_view rule : rules) {
      if (!last.contains(rule)) EXPECT_EQ(row.id, FirstLevelWith(rule)) << rule;
      // For a rule that is new, try_emplace puts in the current level and the gap is 0. Otherwise
      // it leaves the earlier level alone, and the gap to it is checked before the next line
      // overwrites it. A rule listed twice for one level, as with two carts, gives 0 the second
      // time.
      EXPECT_LE(row.id - last.try_emplace(rule, row.id).first->second, kMost) << rule << " before " << row.id;
      last[rule] = row.id;
      // Each pair goes in both ways round, so the lookups below needn't care which of the two
      // comes first.
      for (const std::string_view other : rules) pairs.emplace(rule, other);
    }
  }
  for (const std::string_view other : {"key", "time", "lift", "walker"})
    EXPECT_TRUE(pairs.contains({"cart", other})) << other;
  EXPECT_FALSE(pairs.contains({"walker", "time"})) << "a walker is enough to wait for";
  for (size_t i = 1; i < std::size(kPuzzleNews); ++i) {
    EXPECT_LE(kPuzzleNews[i].level - kPuzzleNews[i - 1].level, kLongestWait);
    // Some news are about a yard and not about a rule, so a name that no board brought up has to
    // be one of the yards.
    EXPECT_TRUE(last.contains(kPuzzleNews[i].rule) || std::ranges::count(kPuzzleYards, kPuzzleNews[i].rule))
        << kPuzzleNews[i].rule;
  }
}

TEST(PuzzleBoardsTest, WhatIsNewIsOfUseAtOnce) {
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  int looked = 0;
  for (const PuzzleNews& news : kPuzzleNews) {
    const PuzzleBoard board(tables, news.level);
    // News about a rule without a thing on the board, such as a limit, have nothing to check here.
    // The count at the end keeps the test from passing because all were skipped.
    if (std::ranges::none_of(board.Pieces(), &ChessPiece::IsThing)) continue;
    ++looked;
    EXPECT_TRUE(PuzzleSolver::HasThingForTheStart(board)) << news.level << ": " << news.rule;
  }
  EXPECT_GE(looked, 7);
}

// In a herd, which has no key, it is enough to let out whoever can leave.
TEST(PuzzleBoardsTest, FromTheFourthOnWhoDoesWhatLooksGoodMostlyLoses) {
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  for (const ChessboardData& row : tables.ChessboardConfig.DataList()) {
    const PuzzleBoard board(tables, row.id);
    // Up to the first level with a key there is nothing to plan for yet, and a herd is won by
    // letting out whoever can go, so neither has to punish a good guess.
    if (row.id <= FirstLevelWith("key") || !board.HasKey()) continue;
    EXPECT_LE(PuzzleSolver::LuckWithin(board, row.stepNumberMix), PuzzleSolver::kMostLuck) << row.id;
    EXPECT_TRUE(PuzzleSolver::Needs(board, PuzzleIdea::Aside)) << row.id;
  }
}

TEST(PuzzleBoardsTest, TheFirstThatAskForAPlanAreSmall) {
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  const Cell usual = PuzzleBoard(tables, FirstLevelWith("time")).Size();
  double effort = 0;
  for (int id = PuzzleTables::kLessons + 1; id < FirstLevelWith("cart"); ++id) {
    const PuzzleBoard board(tables, id);
    EXPECT_LT(board.Size().x * board.Size().y, usual.x * usual.y) << id;
    // The exchange hands back the effort of the board before and stores that of this one, so each
    // board has to take strictly more than the last. The first is compared with 0.
    EXPECT_GT(PuzzleSolver::EffortOf(board), std::exchange(effort, PuzzleSolver::EffortOf(board))) << id;
  }
}

TEST(PuzzleBoardsTest, EveryTenLevelsTheYardIsAnotherOne) {
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  for (const ChessboardData& row : tables.ChessboardConfig.DataList()) {
    SCOPED_TRACE(row.id);
    const PuzzleBoard board(tables, row.id);
    std::map<std::string_view, int> things;
    for (const ChessPiece& piece : board.Pieces()) ++things[piece.chessPiecesInfoData.prefabName];
    const std::string_view yard = PuzzleYardOf(row.id);
    // Asking the map for a prefab that isn't there gives 0, so a yard without a pond passes just
    // because none was counted.
    EXPECT_EQ(things["Pond_4_4"], yard == "pond" ? 1 : 0);
    EXPECT_EQ(things["Hedge_2_4"], yard == "hedge" ? 2 : 0);
    if (yard == "flock") {
      EXPECT_GT(things["2_3"], 3);
      EXPECT_LE(things["2_4"] + things["2_5"], 1) << "as a rule the one with the key";
    }
  }
}

TEST(PuzzleBoardsTest, EachLandIsANewsOfItsOwn) {
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  std::vector<int> first;
  // It starts at 2 because each level is compared with the one before it. Five changes make six
  // lands, hence the 1 added below.
  for (int id = 2; id <= int(tables.ChessboardConfig.DataList().size()); ++id)
    if (PuzzleLandOf(id) != PuzzleLandOf(id - 1)) first.push_back(id);
  EXPECT_THAT(first, testing::ElementsAre(23, 43, 63, 83, 103));
  EXPECT_EQ(first.size() + 1, std::size(kPuzzleLands));
  for (const int id : first) {
    EXPECT_EQ(std::ranges::count(kPuzzleNews, id, &PuzzleNews::level), 0) << "only one of the two is told";
    EXPECT_FALSE(tables.IsChallenge(id));
  }
}

TEST(PuzzleSolverTest, WhoDoesWhatLooksGoodHasToDecideOnlyWhereThatMayLose) {
  // The key is behind somebody, and a third one has nothing to do with it.
  const std::vector<Stand> pieces = {{kUp12, 1, 1}, {kSquare, 1, 3, CellState::Shelter}, {kUp12, 4, 1}};
  const auto decisions = [&](int steps, int key) {  // for the star
    return PuzzleSolver::DecisionsOf(
        PuzzleBoard(Tables(pieces, PuzzleTables::StepLimitFor(steps - 1), -1, key), 1));
  };
  EXPECT_NEAR(decisions(9, 0), 0, 0.01) << "both can leave at once";
  // Key 1 is the piece behind the cart. Upwards the cart stops it, but downwards it is at the rim
  // already and can leave at once, so there is a right and a wrong way to choose from.
  EXPECT_GT(decisions(1, 1), 0);
  EXPECT_LT(decisions(3, 1), decisions(1, 1)) << "with more moves a wrong one matters less";
  // Without a key two animals have to leave, and each needs a move of its own, so a single one
  // can't win. The result is then infinite and not merely large.
  EXPECT_EQ(decisions(1, 0), std::numeric_limits<double>::infinity());
}

TEST(PuzzleMemoryTest, KnowsABoardAgainThatIsTurnedMirroredOrStretched) {
  // A sheep steps aside, then the key leaves.
  const auto memoryOf = [](std::vector<Stand> pieces, std::vector<PuzzleSolver::Move> moves) {
    return PuzzleMemory(PuzzleBoard(Tables(pieces), 1), moves);
  };
  const PuzzleMemory first = memoryOf({{kUp12, 1, 1}, {kRight12, 1, 3}}, {{1, Right}, {0, Up}});
  EXPECT_EQ(first.Likeness(first), 1);
  // A half turn, in which the free cell between the two has gone as well. Neither may make a
  // difference, nor may the swapped axes or the wider gap in the next two.
  EXPECT_EQ(first.Likeness(memoryOf({{kUp12, 4, 4}, {kRight12, 4, 2}}, {{1, Left}, {0, Down}})), 1);
  EXPECT_EQ(first.Likeness(memoryOf({{kRight12, 1, 1}, {kUp12, 3, 1}}, {{1, Up}, {0, Right}})), 1);
  EXPECT_EQ(first.Likeness(memoryOf({{kUp12, 1, 1}, {kRight12, 2, 4}}, {{1, Right}, {0, Up}})), 1);
  // The second piece stands in the far corner, out of the way of the key. One of the two moves
  // still means the same, which gives a half.
  EXPECT_EQ(first.Likeness(memoryOf({{kUp12, 1, 1}, {kRight12, 5, 5}}, {{1, Left}, {0, Up}})), 0.5)
      << "only the key does the same";
}

TEST(PuzzleSolverTest, CountsOnlyTheWayOfTheKey) {
  // All but the second can leave at once. That has somebody on either side.
  const std::vector<Stand> pieces = {{kUp12, 5, 1}, {kRight12, 2, 3}, {kUp12, 3, 3}, {kSquare, 0, 3}};
  const auto count = [&](int key) {
    return PuzzleSolver::Solve(PuzzleBoard(Tables(pieces, 9999, -1, key), 1))->size();
  };
  // Piece 0 has a free column and needs one move. Piece 1 is shut in by piece 2 on its right and
  // piece 3 on its left, and sending off either of them is enough, so it takes two. Without a key
  // all four have to leave, one move each.
  EXPECT_EQ(count(1), 1);
  EXPECT_EQ(count(2), 2);
  EXPECT_EQ(count(0), 4);
}

// The hand on the first boards points ahead of the animals, in the order of the file.
TEST(PuzzleBoardsTest, TheFirstLessonsAreWonStraightAhead) {
  const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
  for (int id = 1; id <= PuzzleTables::kLessons; ++id) {
    // All pieces are sent off on the same board one after another, so each one's way has to be
    // free once those before it in the table have gone.
    PuzzleBoard board(tables, id);
    for (int piece = 0; piece < int(board.Pieces().size()); ++piece)
      EXPECT_EQ(board.MoveChessPieces(piece, board[piece].chessPiecesMove).kind, Outcome::Leaves) << id;
    // A second board is needed, as the first is empty by now. Each piece is tried on a copy of its
    // own, so this counts who is blocked at the start. Only board 1 may have nobody blocked.
    const PuzzleBoard start(tables, id);
    int blocked = 0;
    for (int piece = 0; piece < int(start.Pieces().size()); ++piece)
      blocked +=
          PuzzleBoard(start).MoveChessPieces(piece, start.Pieces()[size_t(piece)].chessPiecesMove).kind !=
          Outcome::Leaves;
    EXPECT_EQ(blocked > 0, id > 1) << "whether the order matters on board " << id;
  }
}

}  // namespace
}  // namespace game
