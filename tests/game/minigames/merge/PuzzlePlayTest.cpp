// The sliding puzzle as a player meets it: from the lobby through boards of every kind and back, with real
// swipes against the server.

#include "engine/scene/World.h"
#include "game/config/language/LanguageManager.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/minigames/merge/puzzle/ui/DebugValue.h"
#include "game/minigames/merge/puzzle/ui/HuaRongDaoStartUI.h"
#include "game/minigames/merge/puzzle/ui/PuzzleNews.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/ui/CloudMaskUI.h"
#include "server/features/PlayData.h"
#include "tests/TempFolder.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

using Move = PuzzleSolver::Move;

// Plays the sliding puzzle with simulated taps, swipes and key presses against a test server, and
// checks the screen, the yard and the stored progress. A test usually sets the level on the server
// with ReachLevel, opens the scene with Enter, and goes on with Swipe, Tap or Win. Places are read
// from the running yard and projected through the scene's camera, and the moves come from
// PuzzleSolver, so a test follows the boards as they are. Many tests end by asking Differences()
// whether client and server still agree.
class PuzzlePlayTest : public testing::Test, protected Farm {
 protected:
  PuzzlePlayTest() : Farm(Level{12}) {}
  // Goes on from what an earlier game kept in the folder, at the given time; the restart test
  // needs this.
  PuzzlePlayTest(const std::string& folder, double time) : Farm(folder, time) {}
  void SetUp() override { ASSERT_TRUE(test.PlayToHome()); }

  static CollectModule& Hub() { return GameManager::CollectModule(); }
  // Needs an open scene: PuzzleScene::Get() is null before Enter and after leaving, and it is
  // dereferenced here unchecked.
  static const PuzzleYard& Yard() { return PuzzleScene::Get()->Yard(); }

  // Writes the level on the server and lets the client fetch its data again, since the client
  // would otherwise go on with its old copy. The half second is there for the answer, so call this
  // before the scene is opened.
  void ReachLevel(int level) {
    test.server.realm.Do(
        [&] { server::SetPlayValue(ServerPlayer(), 3, "CurrentLevel", std::to_string(level)); });
    CollectModule::SendGetHuaRongDaoData();
    test.Play(0.5);
  }
  // Goes in through the lobby's dialog and waits for the scene as well as its window, because
  // either alone doesn't yet make a board that can be played. The further 1.2 seconds let the
  // opening come to rest before the first swipe.
  void Enter() {
    HuaRongDaoDialog::ShowDialog(GameModuleId::HuaRongDao);
    Hub().StartHuaRongDao();
    ASSERT_TRUE(person.WaitUntil([this] { return PuzzleScene::Get() && person.Sees("HuaRongDaoStartUI"); }));
    test.Play(1.2);
  }
  // Drags from one unit above the piece's place to a point five units along its way, both
  // projected into the window. A cell's y is the world's z: a step of (0, 1) becomes the way (0,
  // 0, 1), and the drag ends five units farther in z.
  void Swipe(Move move) {
    const Cell step = StepOf(move.way);
    const Vec3 from = Yard().PoseOf(move.piece).place + Vec3(0, 1, 0), way(step.x, 0, step.y);
    const Camera& camera = PuzzleScene::Get()->SceneCamera();
    person.DragAt(Vec2(camera.ToWindow(from)), Vec2(camera.ToWindow(from + way * 5.f)), 0.12);
  }
  void Tap(int piece) {
    const Vec3 place = Yard().PoseOf(piece).place + Vec3(0, 1, 0);
    person.TapAt(Vec2(PuzzleScene::Get()->SceneCamera().ToWindow(place)));
  }
  // A move that would end at a walker, if the player swiped now.
  static std::optional<Move> MoveIntoWalker(const PuzzleYard& yard) {
    using enum ChessPiecesMove;
    for (int piece = 0; piece < int(yard.Board().Pieces().size()); ++piece)
      for (const ChessPiecesMove way : {Up, Down, Left, Right}) {
        // Depends on the piece and the way alone; whether the board has room or a walker is near
        // is found out by the trial below.
        if (!PuzzleBoard::IsPermitted(yard.Board().Pieces()[size_t(piece)], way)) continue;
        const auto isMet = [&](double swipe) {  // however long that takes
          // The trial runs on a copy, so the yard that is being played stays as it is. It lets the
          // time of the swipe pass, makes the move, and looks 0.6 seconds later whether a walker
          // has ended the board.
          PuzzleYard ahead = yard;
          ahead.Step(swipe);
          ahead.Move(piece, way);
          ahead.Step(0.6);
          return ahead.Defeat() == DefeatType::Npc;
        };
        // A real swipe takes effect a little later than it was planned, so the move has to meet
        // the walker after each of three delays. One that does so after 0.05 and 0.15 seconds but
        // not after 0.25 is passed over.
        if (std::ranges::all_of(std::array{0.05, 0.15, 0.25}, isMet)) return Move{piece, way};
      }
    return std::nullopt;
  }
  // The first at which a careless move soon meets a walker.
  static int LevelWithAWalkerInTheWay() {
    // Reads the boards straight from the server's content, so it works before a scene is open and
    // its result can be handed to ReachLevel.
    const PuzzleTables tables = PuzzleTables::Load(Files::Project("server/content/puzzle"));
    const PuzzleTuning tuning;
    for (const ChessboardData& board : tables.ChessboardConfig.DataList()) {
      PuzzleYard yard(tables, board.id, tuning);
      // Looks at a board twenty times, half a second apart. The yard steps after the check, so the
      // moments run from 0 to 9.5 seconds and the untouched start is among them. If no board has
      // such a moment, the result is 0.
      for (int wait = 0; wait < 20; ++wait, yard.Step(0.5))
        if (MoveIntoWalker(yard)) return board.id;
    }
    return 0;
  }
  // Replaces the player's points with just the number that the first chest in the sorted list asks
  // for, on the server first and then on the client. The points that the player had before are
  // gone.
  void FillFirstChest() {
    const int needed = Hub().GetSortedChestList(GameModuleId::HuaRongDao).front().PointsNeeded();
    test.server.realm.Do(
        [&] { server::SetPlayValue(ServerPlayer(), 3, "IntegralCount", std::to_string(needed)); });
    CollectModule::SendGetHuaRongDaoData();
    test.Play(0.5);
  }
  // Waits for its prizes, and closes them.
  void TakeChest() {
    ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn"));
    test.Play(1);
    ASSERT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
    test.Play(2);
  }
  // Looks ahead without moving anything and picks a piece that would slide but stay on the board.
  // Tests use it to spend moves without getting closer to a win by accident. When nothing slides
  // it throws, as any move it returned would be a wrong one.
  static Move MoveThatLetsNobodyOut() {
    const PuzzleBoard& board = Yard().Board();
    for (int piece = 0; piece < int(board.Pieces().size()); ++piece)
      for (const ChessPiecesMove way : {ChessPiecesMove::Up, ChessPiecesMove::Left})
        if (board.LookAhead(piece, way).kind == PuzzleBoard::Outcome::Slides) return {piece, way};
    throw std::runtime_error("everybody can leave");
  }
  // After which it takes as many as before.
  static Move UselessMove() {
    const PuzzleBoard& board = Yard().Board();
    for (int piece = 0; piece < int(board.Pieces().size()); ++piece)
      for (const ChessPiecesMove way : board.OpenWaysOf(piece)) {
        // Tried on a copy, so that looking for the move doesn't cost the player a step.
        PuzzleBoard ahead = board;
        ahead.MoveChessPieces(piece, way);
        // Both solutions are the shortest ones. If four moves were needed before and four are
        // still needed afterwards, the player will end with five, just one more than the fewest.
        // The result is dereferenced unchecked, so the board must be solvable before and after.
        if (PuzzleSolver::Solve(ahead)->size() == PuzzleSolver::Solve(board)->size()) return {piece, way};
      }
    throw std::runtime_error("each move is of use");
  }
  // With the solver's moves.
  void Win() {
    if (person.Sees("HuaRongDaoStartUI/continueBtn"))  // of a challenge
      ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/continueBtn"));
    // Solved from the board as it stands now, so Win also works after the player has already made
    // some moves.
    const auto moves = PuzzleSolver::Solve(Yard().Board());
    ASSERT_TRUE(moves);
    for (const Move& move : *moves) {
      const int before = Yard().Board().OperateSteps();
      // The list of moves is fixed while the walkers keep walking, so each swipe waits until it
      // would meet nobody, for at most 20 seconds.
      ASSERT_TRUE(person.WaitUntil([&] { return !PuzzleSolver::MeetsWalker(Yard(), move); }, 20));
      Swipe(move);
      // The step count tells whether the yard took the swipe. If it didn't, the remaining moves
      // would be played on a board they weren't made for, so it ends here with the piece's number.
      ASSERT_EQ(Yard().Board().OperateSteps(), before + 1)
          << "the swipe from " << move.piece << " met something else";
      test.Play(0.4);
    }
    // The button comes after the last animal has walked home, which may take far longer than a
    // move.
    ASSERT_TRUE(person.WaitFor("HuaRongDaoStartUI/nextBtn", 40));
    test.Play(0.5);
  }
};

TEST_F(PuzzlePlayTest, TheBackKeyPausesAndGoesOn) {
  Enter();
  // The first press has to pause and the second to go on. Neither may reach the game behind, which
  // would ask whether to quit.
  for (const bool isPaused : {true, false}) {
    person.PressBack();
    test.Play(0.6);
    EXPECT_EQ(person.Sees("HuaRongDaoStartUI/resumeBtn"), isPaused);
    EXPECT_FALSE(person.Sees("QuitGameDialog"));
  }
}

TEST_F(PuzzlePlayTest, ATapIsEnoughForWhoHasOnlyOneWay) {
  ReachLevel(8);
  Enter();
  std::set<size_t> seen;
  for (int piece = 0; piece < int(Yard().Board().Pieces().size()); ++piece) {
    const size_t ways = Yard().Board().OpenWaysOf(piece).size();
    // One piece for each number of open ways is enough: insert says false for a number that was
    // tried already. With pieces of 1, 2 and 1 ways, the third is skipped.
    if (!seen.insert(ways).second) continue;
    const int before = Yard().Board().OperateSteps();
    Tap(piece);
    test.Play(1);
    // The comparison on the right counts as 1 or 0, so a tap has to add one step for a piece with
    // a single way and none for the others.
    EXPECT_EQ(Yard().Board().OperateSteps() - before, ways == 1) << ways << " ways";
  }
  // Without this the test could pass on a board where the pieces all have the same number of ways,
  // and would have compared nothing.
  EXPECT_TRUE(seen.contains(1) && seen.size() > 1);
}

TEST_F(PuzzlePlayTest, WhoTapsAnAnimalWithTwoWaysIsToldToSwipe) {
  Enter();
  Tap(0);
  test.Play(0.5);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "It can go both ways: swipe it forwards, or backwards.");
  EXPECT_EQ(Yard().Board().OperateSteps(), 0);
  // The hand may make room for the tip, but it has to be back once the tip has had its time.
  test.Play(3);
  EXPECT_TRUE(person.Sees("HuaRongDaoStartUI/guideHand")) << "the hand has gone for good";
  album.Add("puzzle_tapped");
}

TEST_F(PuzzlePlayTest, TheHandPointsOnlyAtWhoIsNext) {
  Enter();
  // A copy, because the swipes below change the board while the loop still needs the pieces' first
  // order and directions.
  const std::vector<ChessPiece> pieces = Yard().Board().Pieces();
  for (int next = 0; next < int(pieces.size()); ++next) {
    ASSERT_TRUE(person.WaitFor("HuaRongDaoStartUI/guideHand", 6));
    // The hand is in motion, so one look would prove little. Twenty looks, a tenth of a second
    // apart, cover two seconds of it.
    for (int moment = 0; moment < 20; ++moment, test.Play(0.1)) {
      const Vec2 hand = Box::Of(person.Find("HuaRongDaoStartUI/guideHand"))->OnScreen().Center();
      const auto far = [&](int piece) {
        const Vec3 place = Yard().PoseOf(piece).place;
        return glm::distance(hand, Vec2(PuzzleScene::Get()->SceneCamera().ToWindow(place)));
      };
      // Just the later pieces are compared, as the earlier ones have been sent off. With three
      // pieces and next at 1, piece 1 has to be nearer to the hand than piece 2, and piece 0
      // doesn't matter.
      for (int other = next + 1; other < int(pieces.size()); ++other) EXPECT_LT(far(next), far(other));
    }
    Swipe({next, pieces[size_t(next)].chessPiecesMove});
  }
}

TEST_F(PuzzlePlayTest, TheFirstBoardsAreWonAndStayWon) {
  const int points = Hub().huaRongDaoData.IntegralCount;
  // The clouds part over the yard, not over bare sky or a view that still flies there.
  CloudMaskUI& clouds = Run::Get<TheUI>().GetCloudUI();
  HuaRongDaoDialog::ShowDialog(GameModuleId::HuaRongDao);
  clouds.CloudIn(true);
  test.Play(1);
  album.Add("puzzle_clouds");
  Hub().StartHuaRongDao();
  ASSERT_TRUE(person.WaitUntil([&] { return clouds.IsAnimationPlaying(); }));
  ASSERT_TRUE(person.Sees("HuaRongDaoStartUI"));
  // A place in the window depends on the yard and on the camera, so comparing these lists notices
  // a movement of either.
  const auto places = [] {
    const Camera& camera = PuzzleScene::Get()->SceneCamera();
    std::vector<Vec2> list;
    for (int i = 0; i < int(Yard().Board().Pieces().size()); ++i)
      list.emplace_back(camera.ToWindow(Yard().PoseOf(i).place));
    return list;
  };
  const auto first = places();
  test.Play(2.7);
  // Must be exactly equal: the view has to be at rest already when the clouds begin to part, not
  // just when they are gone.
  EXPECT_EQ(places(), first);
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/Curlevel"), "Level 1");
  EXPECT_TRUE(person.Sees("HuaRongDaoStartUI/guideHand"));
  EXPECT_FALSE(person.Sees("HuaRongDaoStartUI/remainingTime"));
  album.Add("puzzle_level_1");
  Win();
  album.Add("puzzle_victory");
  const auto placeOf = [&](const char* part) { return Box::Of(person.Find(part))->OnScreen().Center(); };
  const Vec2 number = placeOf("HuaRongDaoStartUI/starPlace");
  test.Play(0.1);
  // Follows the star frame by frame until it is within 2 of the number in the window. The variable
  // holds the place from before the frame, so finding the same place afterwards means that the
  // star has stopped short of its goal.
  for (Vec2 star; glm::distance(star = placeOf("HuaRongDaoStartUI/star"), number) > 2;) {
    test.Frame();
    ASSERT_NE(placeOf("HuaRongDaoStartUI/star"), star) << "it rests on its way";
  }
  EXPECT_GT(Hub().huaRongDaoData.IntegralCount, points);
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/nextBtn"));
  test.Play(1.2);
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/Curlevel"), "Level 2");
  EXPECT_FALSE(Run::Get<World>().Find("ResultAnimals")) << "the next ones would dance in the same place";
  Win();
  EXPECT_EQ(Differences(), "");
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/leaveBtn"));
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
  EXPECT_FALSE(PuzzleScene::Get());
  test.Play(1);
  album.Add("puzzle_home");
  // Two boards have been won by now, so the lobby has to speak of the third.
  EXPECT_EQ(person.Read("HuaRongDaoDialog/news"), "New at level 3: an animal with a golden key");
  EXPECT_EQ(Hub().huaRongDaoData.CurrentLevel, 3);
  EXPECT_EQ(Differences(), "");
}

TEST_F(PuzzlePlayTest, TheNextLevelIsOnlyATapAway) {
  for (const int level : {1, 9}) {  // the last is followed by a challenge
    ReachLevel(level);
    Enter();
    const auto moves = PuzzleSolver::Solve(Yard().Board());
    for (const Move& move : *moves) {
      Swipe(move);
      // No pause after the last swipe, since the time to the button is counted from there. Win
      // isn't used for the same reason: it would add pauses of its own.
      if (&move != &moves->back()) test.Play(0.4);
    }
    const auto now = [] { return engine::Run::Get<engine::Clock>().Time(); };
    double start = now();
    ASSERT_TRUE(person.TapWhenReady("HuaRongDaoStartUI/nextBtn"));
    EXPECT_LT(now() - start, 1.8) << "to the button";
    start = now();
    // Tried again and again until a swipe counts. The won board has no moves left to solve, so it
    // is turned away first; its steps are above 0 already and would otherwise pass for the first
    // swipe on the next board.
    const auto takesSwipe = [&] {
      const auto next = PuzzleSolver::Solve(Yard().Board());
      if (!next || next->empty()) return false;
      Swipe(next->front());
      return Yard().Board().OperateSteps() > 0;
    };
    ASSERT_TRUE(test.PlayUntil(takesSwipe, 5));
    EXPECT_LT(now() - start, 0.8) << "to the first swipe";
    PuzzleScene::Get()->ReturnGame();
    test.Play(5);
  }
}

TEST_F(PuzzlePlayTest, TheStarForFewMovesIsCalledWonAsSoonAsItIs) {
  ReachLevel(4);
  Enter();
  const auto moves = PuzzleSolver::Solve(Yard().Board());
  for (const Move& move : *moves) {
    test.Play(0.4);
    // Read before each swipe, so the label has to offer the star right up to the last move. The
    // number of moves after these five characters is left open.
    EXPECT_EQ(person.Read("HuaRongDaoStartUI/starSteps").substr(0, 5), "+1 in");
    Swipe(move);
  }
  // A single frame after the last swipe: the star has to be called won at once, long before the
  // window of the won level opens.
  test.Frame();
  album.Add("puzzle_star_won");
  int frames = 0;  // in which the last one walks out
  for (; person.Sees("HuaRongDaoStartUI/starSteps"); ++frames, test.Frame())
    ASSERT_EQ(person.Read("HuaRongDaoStartUI/starSteps"), "+1 won");
  // If the label vanished at once, the loop above would have checked nothing.
  EXPECT_GT(frames, 0);
  // When the label goes, the walk home must be over as well: whoever has moved out on the board
  // must also be gone from the yard.
  for (int piece = 0; piece < int(Yard().Board().Pieces().size()); ++piece)
    EXPECT_EQ(Yard().IsGone(piece), Yard().Board().Pieces()[size_t(piece)].isMoveOut)
        << "the window covers who still walks home";
  ASSERT_TRUE(person.WaitFor("HuaRongDaoStartUI/nextBtn"));
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/moves"), "In the fewest moves!");
}

// One move too many first, then the fewest, then those again.
TEST_F(PuzzlePlayTest, ALevelThatIsPlayedAgainBringsOnlyWhatWasMissing) {
  constexpr int kLevel = 4;
  ReachLevel(kLevel);
  Enter();
  const int before = Hub().huaRongDaoData.IntegralCount, base = Yard().Board().Data().points;
  // Slots count from 0 and levels from 1, so level 4 is found at levelContent/3.
  const auto lookOf = [this](int level) {
    const auto* slot = person.Find(fmt::format("HuaRongDaoStartUI/levelContent/{}", level - 1));
    return std::string(slot->Get<SelectLevelSlot>()->look->CurrentStateName());
  };
  Swipe(UselessMove());
  test.Play(0.1);
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/starSteps"), "+1 missed") << "though there are moves left";
  test.Play(0.4);
  Win();
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/moves"), "1 move too many for one more star");
  album.Add("puzzle_too_many");
  EXPECT_TRUE(person.Sees("victorySettleUi/replayBtn"));
  // The win brings the board's own points, but not the one for the fewest moves.
  EXPECT_EQ(Hub().huaRongDaoData.IntegralCount, before + base);
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/nextBtn"));
  test.Play(1.2);
  // The first round finds the star missing and wins it, the second finds the level complete and
  // wins nothing more. That is why both expect the same total: what there was before, the board's
  // points, and 1.
  for (const char* look : {"Missing", "Complete"}) {
    SCOPED_TRACE(look);
    ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/levelsBtn"));
    test.Play(0.5);
    album.Add(fmt::format("puzzle_levels_{}", look));
    EXPECT_EQ(lookOf(kLevel), look);
    EXPECT_EQ(lookOf(kLevel + 1), "Next");
    EXPECT_EQ(lookOf(kLevel + 2), "Locked");
    ASSERT_TRUE(person.Tap(fmt::format("HuaRongDaoStartUI/levelContent/{}/levelBtn", kLevel - 1)));
    test.Play(1.2);
    EXPECT_EQ(Yard().Board().Data().id, kLevel);
    Win();
    EXPECT_EQ(Hub().huaRongDaoData.IntegralCount, before + base + 1);
    EXPECT_EQ(person.Read("HuaRongDaoStartUI/starNumText"), fmt::format("{0}/{0}", base + 1));
    EXPECT_FALSE(person.Sees("victorySettleUi/replayBtn")) << "there is nothing left to win";
    // Playing level 4 again must not push the reached level past 5, where the first win had put
    // it.
    EXPECT_EQ(Hub().huaRongDaoData.CurrentLevel, kLevel + 1);
    EXPECT_EQ(Differences(), "");
    ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/nextBtn"));
    test.Play(1.2);
    EXPECT_EQ(Yard().Board().Data().id, kLevel + 1);
  }
}

TEST_F(PuzzlePlayTest, WhoHasWonAllBoardsPlaysThemAgainAndIsPromisedNothingNew) {
  // Stands for a player who is past the last board. There still has to be one to play, but no news
  // to show after it.
  ReachLevel(1000);
  Enter();
  Win();
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/news"), "");
}

TEST_F(PuzzlePlayTest, AnotherLandIsAnnouncedAndSnowMeltsInTheNext) {
  Enter();
  const PuzzleTables& tables = *Hub().puzzleTables;
  // The number handed in is the level just won, so the news is about the one after it.
  EXPECT_EQ(PuzzleNews::After(tables, 22).Str(), "New at level 23: a yard in autumn");
  EXPECT_EQ(PuzzleNews::After(tables, 23).Str(), "New at level 24: hedges in the yard");
  // The pairs stand on both sides of each border: level 43 is the first with snow and 62 the last,
  // while 42 and 63 have none.
  for (const auto& [level, snow] : {std::pair(42, 0.f), {43, 1.f}, {62, 1.f}, {63, 0.f}}) {
    PuzzleScene::Get()->ShowLatestLevelInfo(level);
    EXPECT_EQ(PuzzleScene::Get()->SceneCamera().light->snow, snow) << level;
  }
}

// The prizes lie over the window of the won level, which is a part of the game's own screen.
TEST_F(PuzzlePlayTest, TheChestOfAWonLevelOpensAsThePlayerGoesOnAndNotBefore) {
  // The first round comes in from the lobby and waits five seconds before going on; the second
  // plays the board that is already open and taps at once. The chest has to hold back in both.
  for (const bool isPatient : {true, false}) {
    SCOPED_TRACE(isPatient);
    FillFirstChest();
    if (isPatient) Enter();
    Win();
    if (isPatient) test.Play(5);
    EXPECT_FALSE(person.Sees("CloverChestAnimDialog"))
        << "it would take the tap that is meant for the button";
    ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/nextBtn"));
    ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/continueTxt"));
    test.Play(0.4);
    album.Add("puzzle_chest");
    // The won board still has to lie behind the prizes. Had the next one begun already, the player
    // couldn't see it.
    EXPECT_TRUE(Yard().IsWon()) << "it covers the next level";
    // An ASSERT inside a helper leaves just that helper, so this wrapper is what ends the test
    // when the chest can't be closed.
    ASSERT_NO_FATAL_FAILURE(TakeChest());
    EXPECT_FALSE(person.Sees("CloverChestAnimDialog"));
    // Once the prizes are closed, a board is in play again, without another tap.
    EXPECT_TRUE(Yard().ChessboardState());
    EXPECT_EQ(Differences(), "");
  }
}

TEST_F(PuzzlePlayTest, AReadyChestOpensAtATapAndTheWonLevelStays) {
  FillFirstChest();
  Enter();
  Win();
  // Leaves the chest time to open by itself, which it must not do: the tap below is what opens it.
  test.Play(3);
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/chestButton"));
  ASSERT_NO_FATAL_FAILURE(TakeChest());
  EXPECT_TRUE(Yard().IsWon());
  EXPECT_FALSE(person.Sees("HuaRongDaoStartUI/chestButton")) << "there is no other one";
  EXPECT_TRUE(person.Sees("HuaRongDaoStartUI/nextBtn"));
  EXPECT_EQ(Differences(), "");
}

TEST_F(PuzzlePlayTest, WhoLeavesWithAFullChestFindsItOpeningInTheLobby) {
  FillFirstChest();
  Enter();
  Win();
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/leaveBtn"));
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
  ASSERT_NO_FATAL_FAILURE(TakeChest());
  EXPECT_TRUE(person.Sees("HuaRongDaoDialog"));
  EXPECT_EQ(Differences(), "");
}

TEST_F(PuzzlePlayTest, TheKeyHidesNobodyButItsOwnAnimal) {
  for (const int level : {13, 28}) {
    ReachLevel(level);
    Enter();
    const Object* key = PuzzleScene::Get()->object->FindDeep("match_key");
    ASSERT_TRUE(key);
    const Bounds& shape = key->Get<ModelView>()->Size();
    const Camera& camera = PuzzleScene::Get()->SceneCamera();
    // Looks from the camera through the middle of the key's bounds, as a player does who looks at
    // the key.
    const Ray ray = camera.RayThrough(Vec2(camera.ToWindow(key->ToWorld((shape.min + shape.max) / 2.f))));
    // Sorted by distance from the camera, so the first entry is the nearest thing on the ray apart
    // from the key. A negative distance means that the ray misses the part.
    std::map<float, const Object*> behind;
    PuzzleScene::Get()->object->ForEach<Drawable>([&](const Drawable* part) {
      const float distance = part->DistanceAlong(ray);
      if (distance >= 0 && !part->object->IsChildOf(key)) behind[distance] = part->object;
      return true;
    });
    ASSERT_FALSE(behind.empty());
    // The nearest thing has to belong to the animal that carries the key. Parts in front of the
    // key are in the map too, so a stranger that covers the key is noticed just like one behind
    // it.
    EXPECT_TRUE(behind.begin()->second->IsChildOf(key->Parent())) << behind.begin()->second->name;
    PuzzleScene::Get()->ReturnGame();
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
}

TEST_F(PuzzlePlayTest, WhoHasGotOutCheersAndNobodyElse) {
  for (const int level : {5, 2}) {  // the key's alone, and all
    ReachLevel(level);
    Enter();
    Win();
    // Normal pieces alone are counted, because a piece of another type that has left the board has
    // no place among those who cheer.
    const auto gotOut = std::ranges::count_if(Yard().Board().Pieces(), [](const ChessPiece& piece) {
      return piece.isMoveOut && piece.Type() == CellState::Normal;
    });
    int cheer = 0;
    // The group may have other children too; just those named Place stand for somebody who cheers.
    for (const Object* part : Run::Get<World>().Find("ResultAnimals")->Children())
      cheer += part->name == "Place";
    EXPECT_EQ(cheer, gotOut) << level;
    album.Add(fmt::format("puzzle_victory_{}", level));
    PuzzleScene::Get()->ReturnGame();
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
}

// Whoever plans a move looks for where there is room.
TEST_F(PuzzlePlayTest, NobodyHidesAFreeSquare) {
  for (const int level : {2, 9, 13, 28, 47}) {
    SCOPED_TRACE(level);
    ReachLevel(level);
    Enter();
    test.Play(1);
    const PuzzleScene& scene = *PuzzleScene::Get();
    const PuzzleBoard& board = Yard().Board();
    // A piece covers the cells from Low up to, but not including, High. One from (2, 3) to (3, 5)
    // takes (2, 3) and (2, 4), and leaves (2, 5) free.
    const auto isFree = [&](Cell cell) {
      return std::ranges::none_of(board.Pieces(), [cell](const ChessPiece& piece) {
        return glm::all(glm::lessThanEqual(piece.Low(), cell)) && glm::all(glm::lessThan(cell, piece.High()));
      });
    };
    for (int x = 0; x < board.Size().x; ++x)
      for (int z = 0; z < board.Size().y; ++z) {
        // The loops count from 0, while the board's cells begin at its starting point.
        const Cell cell = PuzzleBoard::ChessboardStartingPoint + Cell(x, z);
        if (!isFree(cell)) continue;
        const Camera& camera = scene.SceneCamera();
        const Ray ray = camera.RayThrough(Vec2(camera.ToWindow(PuzzleBoard::WorldOf(cell))));
        // Pieces whose object is named Character_1 are let off and may cover a free square. For
        // the others, a distance of 0 or more means that the ray to the square meets one of their
        // parts.
        for (const ChessPiecesMono* piece : scene.ChessPiecesObjs())
          if (piece->object->name != "Character_1")
            piece->object->ForEach<Drawable>([&](const Drawable* part) {
              EXPECT_LT(part->DistanceAlong(ray), 0) << piece->object->name << " hides " << x << ", " << z;
              return true;
            });
      }
    PuzzleScene::Get()->ReturnGame();
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
}

// The player sees each animal off, also from the widest yards.
TEST_F(PuzzlePlayTest, NoButtonLiesOverTheRoadHome) {
  constexpr int kLane = PuzzleRoad::TurningAmplitude;
  Enter();
  for (const int level : {1, 6, 28, 59}) {
    // Changes the board inside the open scene, so one Enter serves all four levels. The view needs
    // the time below to settle before places in the window mean anything.
    PuzzleScene::Get()->ShowLatestLevelInfo(level);
    test.Play(1.5);
    const Camera& camera = PuzzleScene::Get()->SceneCamera();
    const Cell corner = PuzzleBoard::ChessboardStartingPoint;
    for (const std::string_view name : {"setBtn", "replayBtn", "levelsBtn"}) {
      const Object* button = person.Find(fmt::format("HuaRongDaoStartUI/{}", name));
      ASSERT_TRUE(button) << name;
      const Rect place = button->Get<Box>()->OnScreen();
      // Follows the lane beside the board from its first row to ExitHeight beyond its top, and the
      // cells next to it on both sides. If the corner were at x 0 and kLane were 2, the columns
      // would be -3, -2 and -1.
      for (int z = corner.y; z < Yard().Board().Top().y + PuzzleRoad::ExitHeight; ++z)
        for (const int aside : {-1, 0, 1})
          EXPECT_FALSE(place.Contains(
              Vec2(camera.ToWindow(PuzzleBoard::WorldOf({corner.x - kLane + aside, z})))))
              << name << " on level " << level;
    }
  }
}

TEST_F(PuzzlePlayTest, ABoardIsLostWithItsLastStep) {
  ReachLevel(14);
  Enter();
  const int moves = Yard().Board().Data().stepNumberMix;
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/remainingSteps"), fmt::format("{} moves", moves));
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/worth"), "+2 (medium)");
  // Moves one piece to and fro, until no step is left.
  int cart = 0;
  // Each try is made on a fresh copy of the board, so searching costs no steps. The level must
  // have a piece that slides up, since nothing else ends this loop.
  while (PuzzleBoard(Yard().Board()).MoveChessPieces(cart, ChessPiecesMove::Up).kind !=
         PuzzleBoard::Outcome::Slides)
    ++cart;
  // The board stops being in play with its last step, which ends the loop. Swipes that the yard
  // doesn't take do no harm, as the steps are compared with the limit afterwards.
  while (Yard().ChessboardState()) {
    Swipe({cart, ChessPiecesMove::Up});
    test.Play(0.2);
  }
  EXPECT_EQ(Yard().Board().OperateSteps(), moves);
  ASSERT_TRUE(person.WaitFor("HuaRongDaoStartUI/tryAgainBtn"));
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/defeatTipText"), "No moves left.");
  test.Play(0.5);
  album.Add("puzzle_defeat");
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/tryAgainBtn"));
  test.Play(1.2);
  EXPECT_EQ(Yard().Board().OperateSteps(), 0);
  EXPECT_EQ(Differences(), "");
}

TEST_F(PuzzlePlayTest, WhoHasLostTwiceIsShownTheFirstMove) {
  ReachLevel(9);
  Enter();
  // Found before anybody moves. Each new try starts from the same board, so the move still holds
  // after two defeats.
  const Move first = PuzzleSolver::Solve(Yard().Board())->front();
  // Looks under the piece that has to move first, and anew at each call, because the arrow comes
  // and goes during the test.
  const auto arrow = [&] {
    return PuzzleScene::Get()->ChessPiecesObjs()[size_t(first.piece)]->object->FindDeep("Arrow");
  };
  for (int defeats = 0; defeats < 2; ++defeats) {
    // Checked before the first and before the second defeat, so a single lost board must not bring
    // the arrow yet.
    EXPECT_FALSE(arrow()) << defeats;
    while (Yard().ChessboardState()) {
      Swipe(MoveThatLetsNobodyOut());
      test.Play(0.3);
    }
    ASSERT_TRUE(person.TapWhenReady("HuaRongDaoStartUI/tryAgainBtn"));
    test.Play(1.2);
  }
  EXPECT_TRUE(arrow());
  album.Add("puzzle_first_move");
  Swipe(first);
  test.Play(0.3);
  EXPECT_FALSE(arrow()) << "the rest is up to the player";
}

TEST_F(PuzzlePlayTest, WhoIsShutInIsPromisedNoWay) {
  ReachLevel(9);
  Enter();
  for (int piece = 0; piece < int(Yard().Board().Pieces().size()); ++piece) {
    if (!Yard().Board().Pieces()[size_t(piece)].IsMovable()) continue;
    const size_t ways = Yard().Board().OpenWaysOf(piece).size();
    // A tap would move a piece with a single way and so change the board for those that follow.
    if (ways == 1) continue;
    Tap(piece);
    test.Play(0.3);
    size_t arrows = 0;
    for (const Object* part : PuzzleScene::Get()->ChessPiecesObjs()[size_t(piece)]->object->Children())
      arrows += part->name == "Arrow";
    // A piece that is shut in has 0 open ways and must show no arrow at all, while one with two
    // ways shows two.
    EXPECT_EQ(arrows, ways) << piece;
  }
}

TEST_F(PuzzlePlayTest, AChallengeIsLostWithItsTimeWhichWaitsForTheFirstMove) {
  ReachLevel(10);
  Enter();
  test.Play(3);
  const auto seconds = Yard().RemainingTime();
  EXPECT_EQ(seconds, Yard().Board().Data().curLevelTime);
  // The time has to stand still behind the challenge's window, which was open for three seconds,
  // and also for the three seconds after it closes.
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/continueBtn"));
  test.Play(3);
  EXPECT_EQ(Yard().RemainingTime(), seconds) << "nobody has moved yet";
  Swipe(PuzzleSolver::Solve(Yard().Board())->front());
  // The swipe has started the time, so one second more than all of it is sure to use it up.
  test.Play(*seconds + 1);
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/defeatTipText"), "Time is up.");
  EXPECT_EQ(Differences(), "");
}

TEST_F(PuzzlePlayTest, ABoardIsLostByRunningIntoAWalker) {
  ReachLevel(LevelWithAWalkerInTheWay());
  Enter();
  // A walker may have gone by before the swipe takes effect, so there are up to twenty tries. The
  // loop ends early when the board is lost.
  for (int tries = 0; tries < 20 && Yard().ChessboardState(); ++tries) {
    std::optional<Move> move;
    // The condition also stores what it finds, so the swipe uses the very move that was seen in
    // the last look and doesn't search again.
    if (!person.WaitUntil([&] { return (move = MoveIntoWalker(Yard())).has_value(); }, 20)) {
      PuzzleScene::Get()->Replay();  // those who just got by stand in the walker's way now
      continue;
    }
    Swipe(*move);
    test.Play(0.6);
  }
  album.Add("puzzle_walker");
  ASSERT_TRUE(person.WaitFor("HuaRongDaoStartUI/tryAgainBtn"));
  EXPECT_EQ(person.Read("HuaRongDaoStartUI/defeatTipText"), "Careful! Somebody was walking there.");
  EXPECT_EQ(Differences(), "");
}

TEST_F(PuzzlePlayTest, ASkippedChallengeGivesNoPoints) {
  ReachLevel(10);
  const int points = Hub().huaRongDaoData.IntegralCount;
  Enter();
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/skipBtn"));
  test.Play(1);
  EXPECT_EQ(Yard().Board().Data().id, 11);
  EXPECT_FALSE(person.Sees("HuaRongDaoStartUI/skipBtn"));
  EXPECT_EQ(Hub().huaRongDaoData.IntegralCount, points);
  EXPECT_EQ(Differences(), "");

  // Winning an earlier board again doesn't lower the level that was reached.
  PuzzleScene::Get()->ShowLatestLevelInfo(1);
  test.Play(1.2);
  Win();
  // Skipping had brought the player to level 11, and the win on board 1 must leave it there.
  EXPECT_EQ(Hub().huaRongDaoData.CurrentLevel, 11);
  EXPECT_EQ(Differences(), "");
}

TEST_F(PuzzlePlayTest, ALostConnectionCostsNoWinAndPaysNoneTwice) {
  Enter();
  test.critic.Tolerate("");
  int points = Hub().huaRongDaoData.IntegralCount;
  for (const bool arrives : {false, true}) {
    SCOPED_TRACE(arrives ? "only the answer is lost" : "the win is lost");
    const int level = Hub().huaRongDaoData.CurrentLevel;
    const auto moves = PuzzleSolver::Solve(Yard().Board());
    for (const Move& move : *moves) {
      Swipe(move);
      test.Play(0.4);
    }
    // Added once for each win, and compared after the connection is back. A win that got lost
    // would leave the client's points below this sum, and one that was paid twice would leave them
    // above it.
    points += Yard().Board().Points();
    if (arrives) {
      // With five seconds of delay, the connection can be cut after the win has gone out and
      // before its answer is back. The server then knows of it and the client doesn't.
      test.web.faults.delay = 5;
      ASSERT_TRUE(person.WaitUntil([] { return Yard().IsWon(); }, 40));
      test.Play(0.2);
      test.web.Cut();
      test.web.faults.delay = 0;
    } else {
      // Cut before the yard counts as won, so the news of the win finds no connection and has to
      // be sent again later.
      test.web.Cut();
      ASSERT_TRUE(person.WaitUntil([] { return Yard().IsWon(); }, 40));
    }
    ASSERT_TRUE(person.WaitFor("ReConnectDialog/confirmButton"));
    ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
    // Time to connect again and to settle what was still open, before the two sides are compared.
    test.Play(8);
    EXPECT_EQ(Hub().huaRongDaoData.CurrentLevel, level + 1);
    EXPECT_EQ(Hub().huaRongDaoData.IntegralCount, points);
    EXPECT_EQ(Differences(), "");
    ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/nextBtn"));
    test.Play(1.2);
    EXPECT_EQ(Yard().Board().Data().id, level + 1);
  }
}

TEST_F(PuzzlePlayTest, ARefusedWinLeadsBackToTheTrueLevel) {
  ReachLevel(5);
  Enter();
  // Meanwhile the server has put the player back to level 2.
  test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), 3, "CurrentLevel", "2"); });
  test.critic.Tolerate("");
  const auto moves = PuzzleSolver::Solve(Yard().Board());
  // Win can't be used here, because it waits for the button to the next level, and a refused win
  // leads to another board instead.
  for (const Move& move : *moves) {
    Swipe(move);
    test.Play(0.4);
  }
  ASSERT_TRUE(person.WaitUntil([] { return Yard().Board().Data().id == 2; }, 40));
  test.Play(1.2);
  EXPECT_EQ(Differences(), "");
  // The board that the server insisted on has to be a real one: winning it brings the player from
  // level 2 to 3 on both sides.
  Win();
  EXPECT_EQ(Hub().huaRongDaoData.CurrentLevel, 3);
  EXPECT_EQ(Differences(), "");
}

TEST_F(PuzzlePlayTest, ARefusalThatComesWhileItOpensLeadsToTheTrueLevel) {
  ReachLevel(5);
  Hub().StartHuaRongDao();
  ASSERT_TRUE(person.WaitUntil([] { return PuzzleScene::Get(); }));
  // The scene is there but play hasn't begun. The refusal has to fall into this gap, so the test
  // is worth nothing once the gap has passed.
  ASSERT_FALSE(PuzzleScene::Get()->IsPlaying());
  test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), 3, "CurrentLevel", "2"); });
  test.critic.Expect("gameplay.data.action");
  // Asks for a level that the server turns down, just to get a refusal. The yard must then open on
  // level 2, which the server holds, and neither on 5 nor on 99.
  PlayValues::SendChangeData(GameModuleId::HuaRongDao, PlayDataAction::Set, "CurrentLevel", "99");
  ASSERT_TRUE(person.WaitFor("HuaRongDaoStartUI"));
  EXPECT_EQ(Yard().Board().Data().id, 2);
}

TEST_F(PuzzlePlayTest, ANewSignInEndsIt) {
  Enter();
  test.game.ReShowSplash();
  ASSERT_TRUE(test.PlayToHome());
  EXPECT_FALSE(PuzzleScene::Get());
  EXPECT_FALSE(person.Sees("HuaRongDaoStartUI"));
}

TEST_F(PuzzlePlayTest, DoesNotBeginDuringAnotherGameNorLeaveItInTheClouds) {
  // An empty scene is enough to stand for another game that is being played.
  engine::Run::Get<World>().DefineScene("Quiz", [] { Object::Create("Quiz"); });
  engine::Run::Get<GamePlayScenes>().EnterGamePlayScene(
      {.moduleType = ModuleType::Island, .scenePath = "Quiz"});
  test.Play(1);
  HuaRongDaoDialog::ShowDialog(GameModuleId::HuaRongDao);
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog/btn_level"));
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("HuaRongDaoDialog/btn_level"));
  test.Play(2.5);
  EXPECT_FALSE(PuzzleScene::Get());
  // The tap gets through just when nothing covers the button any more, so it also shows that the
  // clouds have parted again.
  EXPECT_TRUE(person.Tap("HuaRongDaoDialog/CloseButton")) << "the clouds are gone";
}

TEST_F(PuzzlePlayTest, TheSplashOfANewSignInLeavesNothingOfItToTouch) {
  Enter();
  person.PressBack();
  ASSERT_TRUE(person.WaitFor("HuaRongDaoStartUI/replayBtn"));
  // Slow answers hold the splash in place, so the look half a second later falls before the new
  // sign-in is done.
  test.web.faults.delay = 1;
  test.game.ReShowSplash();
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("HuaRongDaoStartUI"));
  test.web.faults = {};
  ASSERT_TRUE(test.PlayToHome());
}

// The same game again, on a device and a server that were switched off in between.
struct KeptPuzzle : PuzzlePlayTest {
  // This object is made by hand and not by the test framework, which would call SetUp itself, so
  // the constructor does it. The names below are made public because the restart test uses them
  // from outside.
  KeptPuzzle(const std::string& folder, double time) : PuzzlePlayTest(folder, time) { SetUp(); }
  using PuzzlePlayTest::Differences, PuzzlePlayTest::Enter, PuzzlePlayTest::kStart, PuzzlePlayTest::person,
      PuzzlePlayTest::Win, PuzzlePlayTest::Hub;
  // Needed just to make the class complete, as the framework's base class leaves it pure virtual.
  void TestBody() override {}
};

TEST(PuzzleRestartTest, TheLevelIsStillThere) {
  const TempFolder folder;
  int points = 0;
  {
    // The block ends the first game before the second one starts. Whatever the second knows must
    // therefore come from the folder.
    KeptPuzzle game(folder, KeptPuzzle::kStart);
    game.Enter();
    game.Win();
    points = game.Hub().huaRongDaoData.IntegralCount;
  }
  {
    KeptPuzzle game(folder, KeptPuzzle::kStart + 100);
    EXPECT_EQ(game.Hub().huaRongDaoData.IntegralCount, points);
    game.Enter();
    EXPECT_EQ(game.person.Read("HuaRongDaoStartUI/Curlevel"), "Level 2");
    EXPECT_EQ(game.Differences(), "");
  }
}

TEST_F(PuzzlePlayTest, ABumpThrowsALiftUpAndItStandsAgain) {
  ReachLevel(FirstLevelWith("lift"));
  Enter();
  test.Play(1);
  const auto& pieces = Yard().Board().Pieces();
  const auto lift = std::ranges::find(pieces, CellState::LiftBarricade, &ChessPiece::Type);
  ASSERT_NE(lift, pieces.end());
  // The views are in the same order as the board's pieces, so a piece's index also finds its view.
  ChessPiecesMono* view = PuzzleScene::Get()->ChessPiecesObjs()[size_t(lift - pieces.begin())];
  const Object* figure = view->object->GetInChildren<ModelView>()->object;
  view->PlaySloshingEffect(ChessPiecesMove::Up);
  view->SetEmoji(EmojiType::Emoji1);
  // Looks near the top of the throw, where the figure is about 2 high. Another 0.3 seconds later
  // it has to stand at exactly 0 again, or the bumps would add up.
  test.Play(0.95);
  album.Add("puzzle_lift_bumped");
  EXPECT_NEAR(figure->LocalPosition().y, 2, 0.1);
  test.Play(0.3);
  EXPECT_EQ(figure->LocalPosition().y, 0);
  const auto moves = PuzzleSolver::Solve(Yard().Board());
  // The digit is read before each swipe: 1 at the start, then 3, 2 and 1 after one, two and three
  // steps, and 1 again after four.
  for (const int number : {1, 3, 2, 1, 1}) {  // until it sinks, rises and sinks again
    EXPECT_TRUE(figure->FindDeep(fmt::format("digit_{}", number))) << Yard().Board().OperateSteps();
    // The steps made so far are the index of the next move in the solution, so the count must rise
    // with each swipe.
    Swipe((*moves)[size_t(Yard().Board().OperateSteps())]);
    test.Play(1.2);
    album.Add(fmt::format("puzzle_lift_{}", Yard().Board().OperateSteps()));
  }
}

TEST_F(PuzzlePlayTest, DevelopersTryOutValuesAndBoards) {
  Enter();
  DebugValue::OpenUI();
  test.Play(0.5);
  album.Add("puzzle_debug");
  auto* panel = person.Find("DebugValue")->Get<DebugValue>();
  panel->inputs[0]->Set("5.5");
  panel->inputs[1]->Set("fast");
  panel->inputs[2]->Set("90");
  ASSERT_TRUE(person.Tap("DebugValue/saveBtn"));
  EXPECT_EQ(Hub().puzzleTuning.MoveSpeed, 5.5f);
  // After saving, the speed has the typed value, while the angle must still be the default one.
  EXPECT_EQ(Hub().puzzleTuning.OperatingAngle, PuzzleTuning().OperatingAngle);
  ASSERT_TRUE(person.Tap("DebugValue/outlineBtn"));
  EXPECT_TRUE(PuzzleScene::Get()->object->FindDeep("DrawLine")->ActiveSelf());
  test.Play(0.5);
  album.Add("puzzle_outline");
  DebugValue::OpenUI();
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("DebugValue/levelsBtn"));
  test.Play(0.5);
  album.Add("puzzle_boards");
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/levelContent/3/levelBtn"));
  test.Play(0.5);
  EXPECT_EQ(Yard().Board().Data().id, 4);
  // Trying out board 4 must not count as progress: the player's own level stays at 1.
  EXPECT_EQ(Hub().huaRongDaoData.CurrentLevel, 1);
}

// Takes pictures for people to look at.
TEST_F(PuzzlePlayTest, ItSpeaksChinese) {
  LanguageManager::SelectLang("zh");
  ReachLevel(20);
  Enter();
  album.Add("puzzle_zh_challenge");
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/continueBtn"));
  test.Play(0.5);
  album.Add("puzzle_zh_board");
  Swipe(PuzzleSolver::Solve(Yard().Board())->front());
  test.Play(*Yard().RemainingTime() + 1);
  album.Add("puzzle_zh_defeat");
  ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/giveUpBtn"));
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
  // Other tests read English texts, so the language is set back at the end.
  LanguageManager::SelectLang("en");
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
    if (level == 60) {
      const auto moves = PuzzleSolver::Solve(Yard().Board());
      // Nine swipes a tenth of a second apart put several animals on the road at once. Pictures
      // are taken at 0, 4 and 8, and one more follows after the last swipe.
      for (size_t i = 0; i < 9; ++i) {
        Swipe((*moves)[i]);
        test.Play(0.1);
        if (i % 4 == 0) album.Add(fmt::format("puzzle_traffic_{}", i));
      }
      album.Add("puzzle_traffic");
    }
    person.PressBack();
    test.Play(0.3);
    if (level == 8) album.Add("puzzle_pause");
    ASSERT_TRUE(person.Tap("HuaRongDaoStartUI/homeBtn"));
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
}

}  // namespace
}  // namespace game
