// The merge game as a player meets it: through the game room's list, with fingers, against the server.

#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/merge/framework/GameObjectUtil.h"
#include "game/minigames/merge/merge/ChessDetailDialog.h"
#include "game/minigames/merge/merge/EnergySystem.h"
#include "game/minigames/merge/merge/GuideManager.h"
#include "game/minigames/merge/merge/MergeExtras.h"
#include "game/minigames/merge/merge/MergeMainGameDialog.h"
#include "game/net/Underway.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/TheCamera.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/features/Items.h"
#include "server/features/PlayData.h"
#include "tests/TempFolder.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Input goes through person, time passes only where test is played on, and results are read
// straight from the rules. Test bodies that change the model by hand publish ChessChangeEvent or
// refresh the board view afterwards, so that the views follow. The static helpers fetch the
// running game at each call, so captureless lambdas can use them and nothing stale survives a new
// Enter.
class MergeFarm : public Farm {
 public:
  MergeFarm() : Farm(Level{8}) { test.PlayToHome(); }
  // A new player's island, or what an earlier game has left there.
  explicit MergeFarm(const std::string& folder, double time = kStart) : Farm(folder, time) {
    test.PlayToHome();
  }
  // Counts from the same start as the constructor's default time, so a second farm on one folder
  // can begin a known span after the first.
  static double Later(double seconds) { return kStart + seconds; }
  using Farm::test, Farm::person, Farm::ServerPlayer;

  // An ASSERT only returns from the function it stands in. Callers therefore wrap this,
  // PlayTutorial and Leave in ASSERT_NO_FATAL_FAILURE; otherwise a test would run on without a
  // game and dereference a null Game().
  void Enter() {
    GameplayMainDialog::ShowDialog();
    test.Play(0.6);
    ASSERT_TRUE(person.Tap("GameplayMainDialog/games/2/button"));
    ASSERT_TRUE(person.WaitFor("MergeMainGameDialog"));
    test.Play(1);
  }
  static MainGameController& Rules() { return Run::Get<MainGameController>(); }
  // Null while the game's dialog is not open; Leave and several tests poll for that.
  static MergeMainGameDialog* Game() { return GameManager::UIModule().FindDialog<MergeMainGameDialog>(); }
  // Measured afresh at each call from the cell's view, so it needs an open game. It gives the
  // middle of the cell's own object, not of the content that may still be flying towards it.
  static Vec2 At(ChessPos pos) {
    return Box::Of(Game()->boardViewController->GetChessViewByChessPos(pos)->object)->OnScreen().Center();
  }
  // The one that shows what to do points at that cell.
  static bool HandIsAt(ChessPos pos) {
    const Object* piece = Game()->boardViewController->GetChessViewByChessPos(pos)->object;
    return glm::distance(Game()->guide->handImage->object->Position(), GameObjectUtil::MiddleOf(*piece)) < 2;
  }
  bool isOtherWay = false;  // drags the second of two things onto the first
  // Does each lesson as the guide asks for it and stops in front of the first step of type until,
  // which stays undone for the caller to play. The guide is asked again on each round, so steps
  // that were skipped by other means don't matter.
  void PlayTutorial(MergeGuideType until = MergeGuideType::None) {
    auto& guide = Run::Get<GuideManager>();
    for (int step = 0; guide.IsInGuide() && guide.Current().guideType != until; ++step) {
      // At most seven steps are played. A gesture that the guide doesn't accept would leave the
      // same step current, and this ends the loop instead of letting it run forever.
      ASSERT_LT(step, 7);
      album.Add(fmt::format("merge-guide-{}", step));
      // A copy, since the guide may move on as soon as the gesture is made, while the check after
      // the drag still needs this step's cells.
      const GuideModel now = guide.Current();
      switch (now.guideType) {
        case MergeGuideType::ClickChess:
          person.TapAt(At(now.pos1));
          break;
        case MergeGuideType::MoveChess:
          // Only the reversed run watches the hand: it must reach pos1 and after that pos2, each
          // within 4 seconds. In the usual run the list is empty and the drag starts at once.
          for (const ChessPos end : isOtherWay ? std::vector{now.pos1, now.pos2} : std::vector<ChessPos>{})
            ASSERT_TRUE(test.PlayUntil([&] { return HandIsAt(end); }, 4)) << "the hand shows the way";
          person.DragAt(At(isOtherWay ? now.pos2 : now.pos1), At(isOtherWay ? now.pos1 : now.pos2));
          // The piece has to lie where the finger let go, which is pos1 in the reversed run and
          // pos2 otherwise.
          EXPECT_TRUE(Rules().Model().PieceAt(isOtherWay ? now.pos1 : now.pos2)) << "where it was dropped";
          break;
        case MergeGuideType::ClaimOrder:
          ASSERT_TRUE(person.Tap("MergeMainGameDialog/orderItem/handIn"));
          break;
        case MergeGuideType::ClickBox:
          ASSERT_TRUE(person.Tap("MergeMainGameDialog/btn_giftBox"));
          break;
        default:
          ASSERT_TRUE(person.Tap("MergeMainGameDialog/guide/textPanel"));
      }
      // Gives the guide time to reach its next step before the loop's condition asks which one is
      // current.
      test.Play(4);
    }
  }
  void Leave() {
    ASSERT_TRUE(person.Tap("MergeMainGameDialog/CloseButton"));
    ASSERT_TRUE(test.PlayUntil([] { return !Game(); }));
    test.Play(1);
  }
  // The quickest way to a new piece: a second tap on the piece that produces others.
  void Produce(ChessPos producer, double thenWait = 1.2) {
    // Only a piece that isn't selected yet needs the extra tap. Without this check a selected
    // producer would get two taps that count, and callers that expect one new piece would find
    // two.
    if (Rules().Model().curSelectChess != producer) {
      person.TapAt(At(producer));
      test.Play(0.5);
    }
    person.TapAt(At(producer));
    test.Play(thenWait);
  }
  // The pieces on the board, and all else that has to be there the next time.
  static std::string Board() {
    // One text of the whole state, so two moments can be compared with a single EXPECT_EQ and a
    // failure prints both. Each cell reads id/cover/remaining value, with 0 for the first and last
    // when it is empty. Energy is part of it, so energy that grows between two calls makes them
    // differ.
    MergeGameModel& model = Rules().Model();
    std::string text =
        fmt::format("order {} {} energy {} gifts {} had {} points {}\n", model.orderIndex,
                    model.orderModel.id, EnergySystem::GetCurrentEnergy(), MergeValues::ListOf(model.giftQue),
                    Rules().GetCollectSetString(), GameManager::CollectModule().mergeScore);
    for (size_t i = 0; i < model.CellCount(); ++i) {
      ChessModel* piece = model.PieceAt(model.PosOf(i));
      text += fmt::format("{}/{}/{} ", piece ? piece->id : 0, int(model.Cover(model.PosOf(i))),
                          piece ? piece->RemaindValuePoint() : 0);
    }
    return text;
  }
};

// Each test gets a farm of its own, so no board, energy or refused request carries over to the
// next one.
class MergeWalkTest : public testing::Test, protected MergeFarm {};

TEST_F(MergeWalkTest, TheBoardAfterTheTutorialIsThereTheNextTime) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  EXPECT_EQ(Rules().Model().orderIndex, 1);

  // A new producer comes out of the box, and is presented.
  ASSERT_TRUE(person.Tap("MergeMainGameDialog/btn_giftBox"));
  ASSERT_TRUE(person.WaitFor("NewChessUnlockDialog"));
  test.Play(1);
  album.Add("merge-new-piece");
  Produce({5, 3});
  Produce({5, 3});
  test.Play(4);
  album.Add("merge-board");
  ASSERT_TRUE(person.Tap("MergeMainGameDialog/Chosen/btn_detail"));
  test.Play(1);
  album.Add("merge-detail");
  ASSERT_TRUE(person.Tap("ChessDetailDialog/CloseButton"));
  test.Play(1);

  // Somebody is called forward, so that not all stand as they came.
  Rules().Call(Rules().Model().line[2]);
  test.Play(2);
  // Taken after the called customer has had two seconds to settle and before leaving, so it
  // describes exactly what has to come back.
  const std::string board = Board();
  // Copied separately because Board() doesn't list who stands in line with which face.
  const std::map<int, int> faces = Rules().Model().faces;
  ASSERT_NO_FATAL_FAILURE(Leave());
  album.Add("merge-left");
  EXPECT_TRUE(Run::Get<TheCamera>().GetCamera()) << "the island is drawn again";
  ASSERT_NO_FATAL_FAILURE(Enter());
  EXPECT_EQ(Board(), board);
  EXPECT_EQ(Rules().Model().faces, faces) << "the same people wait";
  EXPECT_FALSE(Run::Get<GuideManager>().IsInGuide());
  EXPECT_EQ(Differences(), "");
}

// Players who know such games don't wait for the hand.
TEST_F(MergeWalkTest, TheLessonTakesNoTapThatItDoesntWaitFor) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial(MergeGuideType::MoveChess));
  const GuideModel step = MergeGuide().Current();
  // Has to be at least two, because the loop below takes two presents and the subtraction is
  // unsigned.
  const size_t presents = Rules().Model().giftQue.size();
  person.DragAt(At(step.pos1), At(step.pos2));
  // With 5 presents the queue must hold 4 after the first tap, made straight after the drag, and 3
  // after the second, made four seconds later when the next step is up.
  for (size_t taken = 1; taken <= 2; ++taken) {  // before the next step is shown, and then
    ASSERT_TRUE(person.Tap("MergeMainGameDialog/btn_giftBox"));
    EXPECT_EQ(Rules().Model().giftQue.size(), presents - taken);
    test.Play(4);
    album.Add(fmt::format("merge-guide-astray-{}", taken));
  }
  // Counts the free cells, so one new piece makes it smaller by one.
  const int made = Rules().CountEmptySites();
  Produce({5, 3});
  EXPECT_EQ(Rules().CountEmptySites(), made - 1);
  // The lesson must still be playable to its end after these detours, whatever step it has reached
  // by now.
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  EXPECT_EQ(Rules().Model().orderIndex, 1) << "somebody was served in the lesson";
}

TEST_F(MergeWalkTest, WordsThatAreOnlyReadGoByADragThatCounts) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_EQ(MergeGuide().Current().guideType, MergeGuideType::Tip);
  // Read before the drag, because a merge of two equal pieces leaves one whose id is higher by
  // one, and the piece that was here is gone by then.
  const int piece = Rules().Model().PieceAt({4, 3})->id;
  person.DragAt(At({4, 3}), At({4, 4}), 2);  // so slow that it begins as a tap
  // Fatal, since the next line reads through this pointer.
  ASSERT_TRUE(Rules().Model().PieceAt({4, 4}));
  EXPECT_EQ(Rules().Model().PieceAt({4, 4})->id, piece + 1) << "the two that the words are about";
  test.Play(2);
  // The text panel was never tapped: the merge alone has to end the step that only shows words and
  // bring the one that waits for a tap.
  EXPECT_EQ(MergeGuide().Current().guideType, MergeGuideType::ClickChess);
  EXPECT_EQ(Rules().Model().curSelectChess, MergeGuide().Current().pos1) << "which the words call selected";
  EXPECT_TRUE(person.Sees("MergeMainGameDialog/guide/handImage"));
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
}

// Whoever merges on at once takes the next thing and not the card.
TEST_F(MergeWalkTest, TheCardOfANewSourceLiesBesideTheBoardAndTakesNoTouchFromIt) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  const Rect board = Box::Of(Game()->boardViewController->object)->OnScreen();
  const ChessPos producer{5, 3}, twin{4, 4};
  // The waits lie on both sides of 0.8 seconds. A tap on the board after 0.05 or 0.3 has to leave
  // the card open, as it belongs to quick playing, while one after 1 or 3 closes it.
  for (const double wait : {0.05, 0.3, 1., 3.}) {
    SCOPED_TRACE(wait);
    MergeGameModel& model = Rules().Model();
    // The two pieces of 51 merge to 52. The card appears only for a piece the player never had, so
    // 52 has to be forgotten in each round.
    std::erase(model.collectSet, 52);
    for (const ChessPos oven : {producer, twin}) model.Piece(oven).emplace(51, oven);
    Publish(ChessChangeEvent{});
    test.Play(0.5);
    person.DragAt(At(twin), At(producer));
    ASSERT_TRUE(person.Sees("NewChessUnlockDialog"));
    test.Play(wait);
    EXPECT_FALSE(Box::Of(person.Find("NewChessUnlockDialog"))->OnScreen().Overlaps(board));
    // Asked before the tap, because the new piece goes to the free cell nearest to its producer
    // and that cell is no longer free afterwards.
    const ChessPos made = Rules().GetNearestEmptySite(producer);
    person.TapAt(At(producer));
    EXPECT_TRUE(model.PieceAt(made));
    test.Play(3);
    EXPECT_EQ(person.Sees("NewChessUnlockDialog"), wait < 0.8) << "no repeated tap closes it";
    // In the quick rounds the card is still there and is closed by hand, so that each round starts
    // without one.
    if (wait < 0.8) person.PressBack();
    test.Play(1);
    ASSERT_FALSE(person.Sees("NewChessUnlockDialog"));
    // Takes the new piece away again, so that the rounds don't fill the board.
    model.Piece(made).reset();
  }
}

// What flies out of a thing doesn't take the next tap on it.
TEST_F(MergeWalkTest, EachQuickTapOnAProducerBringsAPiece) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  // Goes by the model, where a piece counts from the moment it is made, even while its picture is
  // still flying.
  const auto pieces = [] {
    MergeGameModel& model = Rules().Model();
    int count = 0;
    for (size_t i = 0; i < model.CellCount(); ++i) count += model.PieceAt(model.PosOf(i)) != nullptr;
    return count;
  };
  const ChessPos producer{5, 3};
  person.TapAt(At(producer));
  test.Play(0.4);
  // Counted only after the first tap, so it makes no difference whether that one merely selected
  // the producer or already made a piece. The four that follow must bring exactly one each.
  const int before = pieces();
  for (int tap = 0; tap < 4; ++tap) {
    person.TapAt(At(producer));
    test.Play(0.05);
  }
  EXPECT_EQ(pieces(), before + 4);
  const Vec2 place = At(producer);
  // The finger moves about 21 units within 0.05 seconds. That has to count as a fifth tap and not
  // as a drag of the producer.
  person.DragAt(place, place + Vec2(20, 8), 0.05);
  EXPECT_EQ(pieces(), before + 5) << "a quick finger slips";
}

// Whatever still flies or rests then.
TEST_F(MergeWalkTest, ADragRightAfterATapOnAProducerMovesWhatItMeans) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  constexpr int kPizza = 7;
  const ChessPos producer{5, 3}, from{3, 3}, to{3, 5}, beside{3, 4};
  MergeGameModel& model = Rules().Model();
  // The three cells are uncovered so that the pizza can lie there and be moved; a cover would
  // spoil the drag for a reason that has nothing to do with timing.
  for (const ChessPos cell : {from, beside, to}) model.Cover(cell) = CoverType::None;
  // Ten rounds: a producer that still gives and one that is used up, each with five pauses between
  // the tap and the drag.
  for (const bool isEmpty : {false, true}) {
    for (const double wait : {0., 0.1, 0.3, 0.6, 1.6}) {
      SCOPED_TRACE(fmt::format("{} {}", isEmpty, wait));
      // A new producer for each round, so what earlier rounds took from it doesn't count. For the
      // empty rounds it is then drained until it can produce no more.
      model.Piece(producer).emplace(51, producer);
      while (isEmpty && model.PieceAt(producer)->CheckIsCanProduce()) model.PieceAt(producer)->OnProduce(1);
      // Both ends are cleared first, because the last round left its pizza at the target, and two
      // equal pieces would merge instead of one being moved.
      for (const ChessPos free : {from, to}) model.Piece(free).reset();
      model.Piece(from).emplace(kPizza, from);
      Publish(ChessChangeEvent{});
      test.Play(2);
      Produce(producer, wait);
      person.DragAt(At(from), At(to), 0.1);
      ASSERT_TRUE(model.PieceAt(to));
      EXPECT_EQ(model.PieceAt(to)->id, kPizza);
    }
  }
  // From a piece's edge it's not far to the next cell.
  model.Piece(beside).reset();
  // The drag starts three tenths of the way from one centre to the next and ends three tenths
  // before the other. With centres 100 apart it runs from 30 to 70, only 40 long, and must still
  // move the piece by one cell.
  const Vec2 way = At(beside) - At(to);
  person.DragAt(At(to) + way * 0.3f, At(beside) - way * 0.3f, 0.1);
  EXPECT_TRUE(model.PieceAt(beside));
}

TEST_F(MergeWalkTest, TheLessonTakesEitherOntoTheOtherAndNothingIsThrownAwayUnasked) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  // PlayTutorial now drags from pos2 to pos1 and also watches the hand at both ends.
  isOtherWay = true;
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  EXPECT_EQ(Rules().Model().orderIndex, 1);

  const ChessPos made = Rules().GetNearestEmptySite({5, 3});
  Produce({5, 3});
  // Selects the new piece, since the sell button belongs to the panel of the chosen one.
  person.TapAt(At(made));
  // The first round drags the piece onto the button and cancels, the second taps the button and
  // agrees. Either way the question comes first and the piece is still on the board while it is
  // asked.
  for (const bool isSure : {false, true}) {
    test.Play(1);
    if (isSure)
      ASSERT_TRUE(person.Tap("Chosen/btn_sell"));
    else
      person.DragAt(At(made), Box::Of(person.Find("Chosen/btn_sell"))->OnScreen().Center());
    test.Play(1);
    album.Add("merge-remove");
    EXPECT_TRUE(Rules().Model().PieceAt(made));
    ASSERT_TRUE(person.Tap(isSure ? "ExtensionPopupDialog/sureBtn" : "ExtensionPopupDialog/cancelBtn"));
  }
  test.Play(1);
  // Only the answer in the second round removes it.
  EXPECT_FALSE(Rules().Model().PieceAt(made));
}

TEST_F(MergeWalkTest, ARibbonShowsWhatAMergeMakesOfItsThing) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  MergeGameModel& model = Rules().Model();
  // Counts the cells that were really tried, because the loop skips whatever isn't in a plastic
  // bag and would pass without checking anything if there were none.
  int ribbons = 0;
  for (size_t i = 0; i < model.CellCount(); ++i) {
    // The free cell is looked up again for each bound piece, as every merge changes what lies on
    // the board.
    const ChessPos bound = model.PosOf(i), like = Rules().GetNearestEmptySite({4, 4});
    if (model.Cover(bound) != CoverType::PlasticBag) continue;
    const ChessView* view = Game()->boardViewController->GetChessViewByChessPos(bound);
    ASSERT_TRUE(view->img_freed->object->Active());
    // A copy of the name, because the merge hides this picture and the comparison comes after it.
    const std::string shown = view->img_freed->sprite;
    // A twin of the bound piece, so that dragging it there merges the two.
    model.Piece(like).emplace(model.PieceAt(bound)->id, like);
    Publish(ChessChangeEvent{});
    test.Play(0.5);
    person.DragAt(At(like), At(bound));
    // Checked without playing on: the merged piece has to show at once what the ribbon promised.
    EXPECT_EQ(view->img_icon->sprite, shown);
    EXPECT_FALSE(view->img_freed->object->Active());
    test.Play(2);
    ++ribbons;
  }
  EXPECT_GE(ribbons, 3);
}

TEST_F(MergeWalkTest, TheNextLessonVeilsNoPieceThatIsStillBeingMade) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial(MergeGuideType::MoveChess));
  const GuideModel step = Run::Get<GuideManager>().Current();
  person.DragAt(At(step.pos1), At(step.pos2));
  // Long enough for the drop to be done and too short for the new piece to be finished. The guide
  // has to stay away now and appear by itself later.
  test.Play(0.4);
  album.Add("merge-first");
  EXPECT_FALSE(person.Sees("MergeMainGameDialog/guide"));
  EXPECT_TRUE(person.WaitFor("MergeMainGameDialog/guide"));
}

// Quick players know where it lands, and take it from there.
TEST_F(MergeWalkTest, APieceCanBeDraggedFromItsCellWhileItStillFlies) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  // The waits reach from the moment of the tap to well after the landing. Each round leaves its
  // piece on the board, so the next one works with other cells.
  for (const double wait : {0., 0.2, 0.6, 1.2}) {
    SCOPED_TRACE(wait);
    // The cell where the next piece will land. It is in the model as soon as it is made, so the
    // drag can start from there although the picture is still on its way.
    const ChessPos made = Rules().GetNearestEmptySite({5, 3});
    Produce({5, 3}, wait);
    ASSERT_TRUE(Rules().Model().PieceAt(made));
    const ChessPos free = Rules().GetNearestEmptySite({5, 3});
    // Where the piece's content is drawn, which may differ from the middle of its cell. Comparing
    // it with At(free) tells whether the piece still glides into place.
    const auto shown = [free] {
      return Box::Of(Game()->boardViewController->GetChessViewByChessPos(free)->content.Get())
          ->OnScreen()
          .Center();
    };
    // Dropped 20 units beside the middle, so there is a gap to see: more than 1 right after the
    // drop, less than 1 a second later.
    person.DragAt(At(made), At(free) + Vec2(20, 0), 0.1);
    EXPECT_TRUE(Rules().Model().PieceAt(free));
    EXPECT_FALSE(Rules().Model().PieceAt(made));
    EXPECT_GT(glm::distance(shown(), At(free)), 1) << "the hand lays it down";
    test.Play(1);
    EXPECT_LT(glm::distance(shown(), At(free)), 1);
  }
}

TEST_F(MergeWalkTest, RewardsShineSideBySideAndFlyWhereTheyCount) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial(MergeGuideType::ClaimOrder));
  // Finds the rewards by their component below the dialog, and gives an empty list before they
  // start and after they have landed.
  const auto flying = [] {
    std::vector<Rect> places;
    for (const auto* reward : Game()->object->GetAllInChildren<MergeRewardFlyItem>())
      places.push_back(Box::Of(reward->object)->OnScreen());
    return places;
  };
  // Joins the points and the energy as the player reads them, so a change of either one shows up.
  const auto counts = [] {
    return Game()->rewardPanel->txt_progress->text.Str() + " " + Game()->topPanel->energySlider->text.Str();
  };
  const std::string before = counts();
  album.Add("merge-claim");
  EXPECT_TRUE(person.Sees("MergeMainGameDialog/orderItem/needs/0/txt_progress")) << "how many will be gone";
  ASSERT_TRUE(person.Tap("MergeMainGameDialog/orderItem/handIn"));
  ASSERT_TRUE(test.PlayUntil([&] { return flying().size() == 2; }));
  test.Play(0.1);
  album.Add("merge-rewards");
  EXPECT_FALSE(person.Sees("MergeMainGameDialog/guide")) << "the next lesson waits";
  // Taken again after the pause, since the rewards move; the size is checked before the two are
  // compared by index.
  const std::vector<Rect> shining = flying();
  ASSERT_EQ(shining.size(), 2u);
  EXPECT_FALSE(shining[0].Overlaps(shining[1]));
  EXPECT_EQ(counts(), before) << "nothing has arrived";
  test.Play(0.4);
  album.Add("merge-rewards-fly");
  // Together 1.1 seconds after both rewards appeared, none may be left. The counts get up to one
  // more second to change.
  test.Play(0.6);
  EXPECT_TRUE(flying().empty());
  EXPECT_TRUE(test.PlayUntil([&] { return counts() != before; }, 1));
  EXPECT_TRUE(person.WaitFor("MergeMainGameDialog/guide"));
}

// Whoever has everything ready hands in one order after the other.
TEST_F(MergeWalkTest, TheFirstTapHandsIn) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  // Kept for the whole test, like a finger that stays in place; each order has to be handed in by
  // a tap on this same spot.
  const Vec2 button = Box::Of(Game()->orderItem->handIn.Get())->OnScreen().Center();
  for (int order = 0; order < 4; ++order) {
    SCOPED_TRACE(order);
    MergeGameModel& model = Rules().Model();
    // Lays out all that the current order needs. Each piece takes its cell at once, so the next
    // search finds another one.
    for (const OrderItemModel& item : model.orderModel.items)
      for (int i = 0; i < item.need; ++i) {
        const ChessPos pos = Rules().GetNearestEmptySite({4, 4});
        model.Piece(pos).emplace(item.chessId, pos);
      }
    Publish(ChessChangeEvent{});
    // Taps while the button still grows: a scale just above 0.1 is enough for it to take the
    // touch.
    ASSERT_TRUE(test.PlayUntil([] { return Game()->orderItem->handIn->LocalScale().x > 0.1f; }));
    const int before = model.orderIndex;
    person.TapAt(button);
    test.Play(0.2);
    EXPECT_EQ(model.orderIndex, before + 1);
    test.Play(0.5);
  }
}

TEST_F(MergeWalkTest, ATapOnAnybodyInLineCallsThemAndHandsOverWhatLiesReady) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  MergeGameModel& model = Rules().Model();
  // Taps a reward's picture in the row and not its button, because the whole row is meant to
  // react.
  const auto tap = [&] {
    const Object* reward = person.Find("orderItem/line/1/rewards/0/img_icon");
    ASSERT_TRUE(reward);
    person.TapAt(Box::Of(reward)->OnScreen().Center());
    test.Play(4);
  };
  std::vector<int> line = model.line;
  // The one who is called changes places with the one in front: of {a, b, c, d} comes {c, b, a,
  // d}.
  std::swap(line[0], line[2]);
  ASSERT_NO_FATAL_FAILURE(tap());
  album.Add("merge-called");
  EXPECT_EQ(model.line, line);

  // Remembers the cells, so that the check marks can be looked for on exactly the pieces this
  // order needs.
  std::vector<ChessPos> wanted;
  for (const OrderItemModel& item : OrderModel(line[2]).items)
    for (int i = 0; i < item.need; ++i) {
      wanted.push_back(Rules().GetNearestEmptySite({4, 4}));
      model.Piece(wanted.back()).emplace(item.chessId, wanted.back());
    }
  Publish(ChessChangeEvent{});
  test.Play(0.5);
  album.Add("merge-ready");
  for (const ChessPos pos : wanted)
    EXPECT_TRUE(Game()->boardViewController->GetChessViewByChessPos(pos)->img_check->object->Active());
  const int served = model.orderIndex;
  // The same tap as before, but now the wishes are ready, so it serves the customer where they
  // stand instead of calling them to the front.
  ASSERT_NO_FATAL_FAILURE(tap());
  EXPECT_EQ(model.orderIndex, served + 1);
  EXPECT_NE(model.line[2], line[2]);
  // The served place has a new customer. Taking that entry over leaves the other three to be
  // compared with how they stood.
  line[2] = model.line[2];
  EXPECT_EQ(model.line, line) << "everybody else keeps their place";
}

TEST_F(MergeWalkTest, NobodyStandsTwiceInTheLine) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  MergeGameModel& model = Rules().Model();
  const std::vector<int>& orders = model.conf->orderList;
  for (size_t next = 0; next < orders.size(); ++next) {
    // Puts each order of the board into the line once, at a place that changes: 0, 3, 2, 1 and
    // then 0 again. FillLine then has to sort out anybody who would appear twice.
    std::ranges::replace(model.line, model.line[next * 7 % 4], orders[next]);
    Rules().FillLine();
    // Two orders can have the same customer. As many faces as different orders means that nobody
    // stands there for two of them.
    const std::set<int> wishes(model.line.begin(), model.line.end());
    std::set<std::string> faces;
    for (const int order : wishes) faces.insert(MergeOrderView::CustomerOf(order));
    ASSERT_EQ(faces.size(), wishes.size()) << next;
  }
}

// Everything is done by the rules before it flies, so the next tap counts at any time.
TEST_F(MergeWalkTest, NobodyWhoIsServedKeepsThePlayerWaiting) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  MergeGameModel& model = Rules().Model();
  // Covers and pieces all go, to make room for everything that the whole line wants.
  for (size_t i = 0; i < model.CellCount(); ++i) model.Cover(model.PosOf(i)) = CoverType::None;
  for (size_t i = 0; i < model.CellCount(); ++i) model.Piece(model.PosOf(i)).reset();
  for (const int order : model.line)
    for (const OrderItemModel& item : OrderModel(order).items)
      for (int i = 0; i < item.need; ++i) {
        const ChessPos pos = Rules().GetNearestEmptySite({4, 4});
        model.Piece(pos).emplace(item.chessId, pos);
      }
  Publish(ChessChangeEvent{});
  test.Play(2);
  const int served = model.orderIndex;
  ASSERT_TRUE(person.Tap("orderItem/handIn"));
  int taps = 1;
  // The taps come 0.15 seconds apart, while the customer before is still giving thanks. The count
  // has to be two higher after the first of these and three higher after the second.
  for (const int row : {1, 0}) {
    test.Play(0.15);
    ASSERT_TRUE(person.Tap(fmt::format("orderItem/line/{}/btn_call", row)));
    EXPECT_EQ(model.orderIndex, served + ++taps);
    album.Add(fmt::format("merge-served-{}", taps));
  }
  EXPECT_TRUE(test.PlayUntil([] { return !Game()->orderItem->IsThanking(); }, 4));
}

TEST_F(MergeWalkTest, WithoutEnergyAPlayerHearsWhatElseThereIsAndThenLeavesAtAGoodMoment) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  MergeGameModel& model = Rules().Model();
  const ChessPos oven{5, 3};
  // Kept because the board is cleared later and only the producer is put back.
  const int source = model.PieceAt(oven)->id;
  EnergySystem::ConsumeEnergy(EnergySystem::GetCurrentEnergy());
  // Asked once the energy is gone, since only then is there a time in the future at which it is
  // full.
  const std::string back = DateUtil::ToLocalHHmmFormat(EnergySystem::GetFullTime());
  // True when the text names both the time at which energy is back and the given hint. What is
  // hinted at depends on what is left to do: first presents, then pieces that match, then nothing.
  const auto hears = [&](const std::string& where, const std::string& words) {
    Publish(ChessChangeEvent{});
    test.Play(5);  // until the last notice has gone
    Produce(oven);
    const std::string text = person.Read(where);
    return text.find(back) != text.npos && text.find(words) != text.npos;
  };
  EXPECT_TRUE(hears("TipManager/textDescrip", "a present"));
  album.Add("merge-tired");
  model.giftQue.clear();
  EXPECT_TRUE(hears("TipManager/textDescrip", "still match"));
  // With only the producer left there is nothing to merge and nothing to unpack, so a dialog with
  // a way out comes instead of a passing notice.
  for (size_t i = 0; i < model.CellCount(); ++i) model.Piece(model.PosOf(i)).reset();
  model.Piece(oven).emplace(source, oven);
  EXPECT_TRUE(hears("ExtensionPopupDialog/tipText", "something else"));
  album.Add("merge-break");
  ASSERT_TRUE(person.Tap("ExtensionPopupDialog/sureBtn"));
  EXPECT_TRUE(test.PlayUntil([] { return !Game(); }, 4));
  test.Play(2);
  album.Add("merge-after-break");
}

TEST_F(MergeWalkTest, BoxesAndEnergyTellHowToGetOn) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  // Reads the notice while it is up and then waits until it has gone, so the next call can't read
  // the old one.
  const auto hears = [&](Vec2 tapped) {
    person.TapAt(tapped);
    test.Play(0.5);
    album.Add("merge-tip");
    const std::string text = person.Read("TipManager/textDescrip");
    test.Play(6);  // until it has gone
    return text;
  };
  ASSERT_TRUE(Rules().CheckHasBox({0, 1}));
  EXPECT_EQ(hears(At({0, 1})), "Merge two things beside a box to open it.");
  // Energy has to be missing, or there would be no time to tell at which it is full again.
  EnergySystem::ConsumeEnergy(30);
  const std::string back = DateUtil::ToLocalHHmmFormat(EnergySystem::GetFullTime());
  EXPECT_NE(hears(Box::Of(Game()->topPanel->object)->OnScreen().Center()).find(back), std::string::npos);
  ASSERT_TRUE(person.Tap("MergeMainGameDialog/goalView/btn_goal"));
  EXPECT_TRUE(person.WaitFor("CommonInfoBubble"));
}

TEST_F(MergeWalkTest, TheNoticeOfAFullBoardCoversNoPiece) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  MergeGameModel& model = Rules().Model();
  // Ends because each round fills one free cell. The pieces are all the same, which doesn't matter
  // since nothing is dragged.
  while (Rules().HasEmptySite()) {
    const ChessPos free = Rules().GetNearestEmptySite({0, 0});
    model.Piece(free).emplace(1, free);
  }
  Publish(ChessChangeEvent{});
  // Finds no room for a new piece, which brings the notice. The wait in Produce is short enough
  // for it to be still on the screen.
  Produce({5, 3});
  album.Add("merge-full");
  const Object* notice = person.Find("TipManager/layoutRect");
  ASSERT_TRUE(notice);
  for (size_t i = 0; i < model.CellCount(); ++i) {
    const ChessView* cell = Game()->boardViewController->GetChessViewByChessPos(model.PosOf(i));
    EXPECT_FALSE(Box::Of(notice)->OnScreen().Overlaps(Box::Of(cell->object)->OnScreen())) << i;
  }
}

TEST_F(MergeWalkTest, WhatACustomerWantsIsShownAmongItsFamilyBeforeThePlayerHadIt) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  constexpr int kSandwich = 5, kPizza = 7;
  MergeGameModel& model = Rules().Model();
  model.line = {1, 2, 3, 81};  // the last wants a sandwich
  // Holds only if the player never had one; otherwise it would be shown for that reason and not
  // because somebody wants it.
  ASSERT_FALSE(Rules().CheckHasCollect(kSandwich));
  ChessDetailDialog::ShowDialog(1);
  ASSERT_TRUE(person.WaitFor("ChessDetailDialog"));
  test.Play(0.5);
  album.Add("merge-wanted");
  // The list starts at 0 and the levels at 1, so the sandwich, 5, is looked for at items/4 and the
  // pizza, 7, at items/6. A missing icon counts as not shown.
  const auto isShown = [&](int level) {
    const Object* icon = person.Find(fmt::format("ChessDetailDialog/items/{}/img_icon", level - 1));
    return icon && icon->ActiveSelf();
  };
  EXPECT_TRUE(isShown(kSandwich));
  EXPECT_FALSE(isShown(kPizza));
}

TEST_F(MergeWalkTest, WhatAnOvenMakesStaysThereWhenTheListIsPulled) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  const std::vector<ChessConf> pieces = engine::Run::Get<ConfDataManager>().Pieces();
  // Opens the first piece that produces in cycles. The result of the search is used unchecked, so
  // the tables must hold at least one.
  ChessDetailDialog::ShowDialog(std::ranges::find(pieces, ProduceType::Cycle, &ChessConf::produceType)->id);
  ASSERT_TRUE(person.WaitFor("ChessDetailDialog"));
  test.Play(0.5);
  const std::string first = "ChessDetailDialog/fromItems/0/txt_chance", chance = person.Read(first);
  const engine::Vec2 middle =
      engine::Box::Of(person.Find("ChessDetailDialog/fromItems"))->OnScreen().Center();
  // Pulls once up and once down, because a list that scrolls could lose its first row in either
  // direction.
  for (const float way : {-500.f, 500.f}) person.DragAt(middle, middle + engine::Vec2(0, way));
  test.Play(1);
  EXPECT_EQ(person.Read(first), chance);
}

// Where frames are slow, things fly for longer than planned.
TEST_F(MergeWalkTest, CountAndNextLessonWaitForTheLastRewardInSlowFramesToo) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial(MergeGuideType::ClaimOrder));
  const auto isFlying = [] { return Game()->object->GetInChildren<MergeRewardFlyItem>() != nullptr; };
  const auto points = [this] { return person.Read("MergeMainGameDialog/rewardPanel/txt_progress"); };
  const std::string before = points();
  ASSERT_TRUE(person.Tap("MergeMainGameDialog/orderItem/handIn"));
  ASSERT_TRUE(test.PlayUntil(isFlying));
  // Steps whole frames of a quarter second and looks before each one: as long as a reward is in
  // the air, points and guide must not move. The limit of 99 frames ends a flight that never
  // lands.
  for (int frame = 0; isFlying(); ++frame) {
    ASSERT_LT(frame, 99);
    ASSERT_EQ(points(), before);
    ASSERT_FALSE(person.Sees("MergeMainGameDialog/guide"));
    Run::Get<Engine>().Step(0.25);
  }
  EXPECT_TRUE(person.WaitFor("MergeMainGameDialog/guide"));
  EXPECT_NE(points(), before);
}

TEST_F(MergeWalkTest, EachTapOnThePresentBringsAPieceInSlowFramesToo) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  const ChessPos made = Rules().GetNearestEmptySite({5, 3});
  Produce({5, 3});
  // A reference to the queue in the model, so it shrinks with each tap that counts.
  std::vector<int>& presents = Rules().Model().giftQue;
  // Eight presents: four for the quick taps below, and four for the loop with slow frames after
  // them.
  presents.assign(8, Rules().Model().PieceAt(made)->id);
  Publish(ChessChangeEvent{});
  test.Play(1);
  for (int tap = 0; tap < 4; ++tap) {
    person.TapAt(Box::Of(person.Find("MergeMainGameDialog/btn_giftBox"))->OnScreen().Center());
    test.Play(0.05);
  }
  EXPECT_EQ(presents.size(), 4) << "six quick taps in a second are usual";
  test.Play(1);
  while (!presents.empty()) {
    const size_t before = presents.size();
    person.TapAt(Box::Of(person.Find("MergeMainGameDialog/btn_giftBox"))->OnScreen().Center());
    ASSERT_EQ(presents.size(), before - 1) << "a piece that flies out takes no taps";
    // Two seconds in four frames, so that what flies out has only a few steps to get away from the
    // button.
    for (int frame = 0; frame < 4; ++frame) Run::Get<Engine>().Step(0.5);
  }
}

// The hand stays where the presents are, whatever is read and closed meanwhile.
TEST_F(MergeWalkTest, APresentIsTakenByTheFirstTapAfterWhatHasLainOverIt) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial(MergeGuideType::ClickBox));
  // Measured once and used for all taps, even while the guide lies over the button.
  const Vec2 present = Box::Of(person.Find("MergeMainGameDialog/btn_giftBox"))->OnScreen().Center();
  const auto tap = [&](double thenWait) { person.TapAt(present), test.Play(thenWait); };
  std::vector<int>& presents = Rules().Model().giftQue;
  tap(4);
  ASSERT_TRUE(person.WaitFor("MergeMainGameDialog/guide"));
  test.Play(1);
  // This one only puts away the guide's words; the tap after it must already take a present.
  tap(0.8);
  ASSERT_FALSE(person.Sees("MergeMainGameDialog/guide"));
  const size_t before = presents.size();
  // Makes sure that there is something to take, as the difference below is unsigned.
  ASSERT_GT(before, 0u);
  tap(0.1);
  EXPECT_EQ(presents.size(), before - 1);
}

TEST_F(MergeWalkTest, ASeasonsChestIsPaidOnceAndARefusedOneNot) {
  server::Player& player = ServerPlayer();
  // Done on the server before the game is entered, so the points arrive with the first data and a
  // chest is ready to open.
  test.server.realm.Do([&] { server::SetPlayValue(player, int(GameModuleId::Merge), "801", "100"); });
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  const int gems = GameManager::PlayerData().GetItemNum(kDiamondKey);
  // A copy of the first chest's rewards, taken before the claim changes anything in the list.
  const std::vector<ItemConf> prize =
      GameManager::CollectModule().GetSortedChestList(GameModuleId::Merge).front().rewards;
  const auto claim = [&] {
    ASSERT_TRUE(person.Tap("MergeMainGameDialog/rewardPanel/btn_curChest"));
    ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog"));
    test.Play(4);
  };
  // The first claim is refused: the dialog still opens, but the diamonds must stay as they were.
  // The same chest has to be claimable again afterwards.
  test.server.game.refused["gameplay.chest.get"] = 317;
  ASSERT_NO_FATAL_FAILURE(claim());
  test.server.game.refused.clear();
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kDiamondKey), gems);
  person.PressBack();
  test.Play(1.5);
  ASSERT_NO_FATAL_FAILURE(claim());
  album.Add("merge-chest");
  // Equal to one prize exactly, so neither the refused try nor a second booking may have added to
  // it. The chest must hold diamonds, as the search result is read unchecked.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kDiamondKey),
            gems + std::ranges::find(prize, kDiamondKey, &ItemConf::id)->num);
  ASSERT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
  // So soon after closing, the garden must already be there; a gap would let touches reach the
  // board.
  test.Play(0.1);
  EXPECT_TRUE(person.Sees("MergeMainGameDialog/wholeGarden")) << "no board between that takes touches";
  ASSERT_TRUE(person.WaitFor("MergeMainGameDialog/wholeGarden/btn_back"));
  ASSERT_TRUE(person.Tap("MergeMainGameDialog/wholeGarden/btn_back"));
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("MergeMainGameDialog/rewardPanel/btn_curChest"));
  EXPECT_TRUE(person.WaitFor("MergeChestBubble")) << "the next one is still closed";
  test.Play(0.5);
  album.Add("merge-next-chest");
  EXPECT_EQ(Differences(), "");
}

TEST_F(MergeWalkTest, TheGardenIsSeenWholeWithEachChestAndANewSeasonBeginsAnew) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  std::vector<ChestInfo>& chests = GameManager::CollectModule().mergeChestList;
  const std::string whole = "MergeMainGameDialog/wholeGarden";
  const auto next = [this] { return person.Read("MergeMainGameDialog/garden/txt_next"); };
  const std::string first = next();
  const int score = GameManager::CollectModule().mergeScore;
  ASSERT_EQ(chests.size(), 8u);
  std::set<std::string> named, told;
  for (ChestInfo& chest : chests) {
    // Insert reports false for a text that was seen before, so each chest must announce something
    // new; the stories are checked in the same way.
    EXPECT_TRUE(named.insert(next()).second);
    chest.chestStatus = ChestInfo::kClaimed;
    // Half as much again as this chest needs: 150 points for one that needs 100.
    GameManager::CollectModule().mergeScore = chest.PointsNeeded() * 3 / 2;
    Publish(RefreshGamePlayData());
    test.Play(2.5);
    EXPECT_TRUE(told.insert(person.Read(whole + "/txt_story")).second);
    album.Add(fmt::format("merge-garden-{}", named.size()));
    // The views after chests 1, 3, 5 and 7 are closed with the button, the others must go by
    // themselves within six seconds.
    if (named.size() % 2) ASSERT_TRUE(person.Tap(whole + "/btn_back"));
    EXPECT_TRUE(test.PlayUntil([&] { return !person.Sees(whole); }, 6));
  }
  EXPECT_FALSE(person.Sees("MergeMainGameDialog/garden/txt_next")) << "all of it stands";
  // What a new season brings: no chest claimed and the points back at their first value. The
  // garden must then start over without being shown whole.
  for (ChestInfo& chest : chests) chest.chestStatus = 0;
  GameManager::CollectModule().mergeScore = score;
  Publish(RefreshGamePlayData());
  test.Play(1);
  EXPECT_FALSE(person.Sees(whole));
  EXPECT_EQ(next(), first);
  ASSERT_TRUE(person.Tap("MergeMainGameDialog/btn_garden"));
  test.Play(1);
  album.Add("merge-garden-asleep");
  EXPECT_EQ(person.Read(whole + "/txt_next"), first);
}

TEST_F(MergeWalkTest, AGreatWishIsSeenToBuildOnTheGarden) {
  constexpr int kChests = 3;  // open: the next one takes long
  auto& hub = GameManager::CollectModule();
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  for (int i = 0; i < kChests; ++i) hub.mergeChestList[size_t(i)].chestStatus = ChestInfo::kClaimed;
  // Exactly the points of the last claimed chest, so progress towards the next one starts from
  // nothing and a single order makes a visible difference.
  hub.mergeScore = hub.mergeChestList[kChests - 1].PointsNeeded();
  Publish(RefreshGamePlayData());
  // Leaves time for the view of the whole garden to come and go before the text is read and rows
  // are tapped.
  test.Play(8);
  const std::string before = person.Read("MergeMainGameDialog/garden/txt_next");
  const ChessPos free = Rules().GetNearestEmptySite({4, 4});
  // One piece of the first kind is enough only as long as the last order in line needs no more
  // than that.
  Rules().Model().Piece(free).emplace(OrderModel(Rules().Model().line.back()).items.front().chessId, free);
  Publish(ChessChangeEvent{});
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("orderItem/line/3/btn_call"));
  test.Play(4);
  album.Add("merge-great-wish");
  EXPECT_NE(person.Read("MergeMainGameDialog/garden/txt_next"), before);
}

TEST_F(MergeWalkTest, TheNextPlotComesOnTheDayAfterTheLastBoxAndIsThereTheNextTime) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  MergeGameModel* model = &Rules().Model();
  model->conf = Run::Get<ConfDataManager>().FindBoard(14);  // the small one, which comes at once
  const int first = model->conf->id;
  // The box lies between the two cells, so the merge at the second one happens beside it and opens
  // it.
  const ChessPos from{5, 6}, to{5, 4}, box{5, 5}, kept{3, 3};
  for (size_t i = 0; i < model->CellCount(); ++i) {
    model->Cover(model->PosOf(i)) = CoverType::None;
    model->Piece(model->PosOf(i)).reset();
  }
  for (const ChessPos pos : {from, to, kept, box}) model->Piece(pos).emplace(pos == kept ? 8 : 1, pos);
  // The only cover left on the board, which makes this the last box.
  model->Cover(box) = CoverType::Box;
  Game()->boardViewController->RefreshChessView();
  test.Play(0.5);
  person.DragAt(At(from), At(to));
  test.Play(1.2);
  album.Add("merge-plot-tomorrow");
  EXPECT_TRUE(person.Sees("MergeMainGameDialog/btn_giftBox")) << "something comes from there at once";
  const Phrase next = LanguageHelper::Text("merge_plot_3");
  EXPECT_EQ(person.Read("MergeMainGameDialog/goalView/txt_next"),
            LanguageHelper::Format("merge_plot_tomorrow", next).Str());
  EXPECT_EQ(model->conf->id, first);

  // Moves the opening of the last box back by a day instead of letting a day pass. It is sent
  // before leaving, because the board is loaded anew on the next Enter.
  model->lastBoxTime -= std::chrono::days(1);
  GameManager::CollectModule().SendAll();
  ASSERT_NO_FATAL_FAILURE(Leave());
  ASSERT_NO_FATAL_FAILURE(Enter());
  // Fetched again, since the old pointer belongs to the game that was left.
  model = &Rules().Model();
  album.Add("merge-plot");
  EXPECT_NE(person.Read("TipManager/textDescrip").find(next.Str()), std::string::npos);
  EXPECT_TRUE(Rules().CheckHasBox({0, 0}));
  EXPECT_EQ(model->PieceAt(kept)->id, 8) << "what lies there stays";
  test.Play(4);
  album.Add("merge-plot-later");
  const std::string board = Board();
  ASSERT_NO_FATAL_FAILURE(Leave());
  ASSERT_NO_FATAL_FAILURE(Enter());
  EXPECT_EQ(Board(), board);
  EXPECT_EQ(Rules().Model().conf->id, 3);
}

TEST_F(MergeWalkTest, ASmallPlotComesAtOnceAlsoWhereTheLastMergeWas) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  MergeGameModel& model = Rules().Model();
  // The merge happens in a corner, and the new plot puts a box on that very cell.
  const ChessPos from{3, 6}, to{0, 6}, box{0, 5};
  for (size_t i = 0; i < model.CellCount(); ++i) {
    model.Cover(model.PosOf(i)) = CoverType::None;
    model.Piece(model.PosOf(i)).reset();
  }
  for (const ChessPos pos : {from, to, box}) model.Piece(pos).emplace(1, pos);
  model.Cover(box) = CoverType::Box;
  Game()->boardViewController->RefreshChessView();
  test.Play(0.5);
  person.DragAt(At(from), At(to));
  test.Play(1.5);
  album.Add("merge-plot-small");
  EXPECT_TRUE(Rules().CheckHasBox(to));
  // The merged piece would otherwise stay selected although its cell is now covered.
  EXPECT_EQ(model.curSelectChess, ChessPos{}) << "nobody looks into a box";
  // Two pieces of 1 became one of 2, which has to survive on another cell when the box takes its
  // place.
  EXPECT_EQ(Rules().GetChessNumTotal(2), 1) << "what was made moves aside";
}

TEST_F(MergeWalkTest, NewsOfTheFarmWaitUntilThePlayerIsBack) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ComPopupData::ShowTipMessage(ProductHelpPopupData{.FromUserName = "Anna"}, TipType::ProductHelp);
  test.Play(2);
  EXPECT_FALSE(person.Sees("TipManager/productHelp"));
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  ASSERT_NO_FATAL_FAILURE(Leave());
  // The notice also waits for other dialogs, so the games' list has to go before it can appear.
  GameManager::UIModule().CloseAllDialogs();
  EXPECT_TRUE(test.PlayUntil([this] { return person.Sees("TipManager/productHelp"); }, 10));
}

TEST_F(MergeWalkTest, ACutConnectionNeitherLosesNorDoublesAPiece) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  // A multiset, so two equal pieces count as two. Cells are left out, because this is about what
  // exists and not about where it lies.
  const auto pieces = [] {
    std::multiset<int> ids;
    for (size_t i = 0; i < Rules().Model().CellCount(); ++i)
      if (const ChessModel* piece = Rules().Model().PieceAt(Rules().Model().PosOf(i))) ids.insert(piece->id);
    return ids;
  };
  const std::multiset<int> before = pieces();
  // Moved through the rules without a finger, so the connection is cut before any time passes in
  // which the change could be confirmed.
  ASSERT_TRUE(Rules().OnChessMove({5, 3}, {5, 4}).isSuccess);
  test.web.Cut();
  ASSERT_TRUE(person.WaitFor("ReConnectDialog"));
  ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
  test.Play(10);
  EXPECT_TRUE(Run::Get<TheCamera>().GetCamera()) << "the island is drawn again";
  // Getting back may end on the island or in the game; the pieces are compared in either case.
  if (!Game()) ASSERT_NO_FATAL_FAILURE(Enter());
  EXPECT_EQ(pieces(), before);
  EXPECT_EQ(Differences(), "");
}

TEST_F(MergeWalkTest, WhatTheServerRefusesItIsToldAgain) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  // Changes are refused from here on, and two rounds of producing fall into that time. After it
  // ends, a minute is played so that they can be sent again.
  test.server.game.refused["gameplay.data.action"] = 317;
  Produce({5, 3});
  test.Play(3);
  album.Add("merge-refused-change");
  ASSERT_TRUE(Game()) << "the game goes on";
  Produce({5, 3});
  test.server.game.refused.clear();
  test.Play(60);
  const std::string board = Board();
  ASSERT_NO_FATAL_FAILURE(Leave());
  ASSERT_NO_FATAL_FAILURE(Enter());
  EXPECT_EQ(Board(), board);
  EXPECT_EQ(Differences(), "");
}

TEST_F(MergeWalkTest, ANewBoardWhoseFirstWordWasRefusedIsThereTheNextTime) {
  // Set before entering, so already the first change of a brand-new board is refused; the tutorial
  // is then played with a server that accepts again.
  test.server.game.refused["gameplay.data.action"] = 317;
  ASSERT_NO_FATAL_FAILURE(Enter());
  test.server.game.refused.clear();
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  const std::string board = Board();
  ASSERT_NO_FATAL_FAILURE(Leave());
  ASSERT_NO_FATAL_FAILURE(Enter());
  EXPECT_EQ(Board(), board);
  EXPECT_EQ(Differences(), "");
}

TEST_F(MergeWalkTest, ABoardThatComesAfterThePlayerHasGivenUpStaysClosed) {
  ASSERT_NO_FATAL_FAILURE(Enter());  // brings the tables
  ASSERT_NO_FATAL_FAILURE(PlayTutorial());
  ASSERT_NO_FATAL_FAILURE(Leave());
  GameplayMainDialog::ShowDialog();
  test.Play(0.6);
  // Set only once the list is open, so it slows the start of the game and not the way there.
  test.web.faults.delay = 12;
  ASSERT_TRUE(person.Tap("GameplayMainDialog/games/2/button"));
  test.Play(1);
  EXPECT_TRUE(Underway::Has("gameplay.start"));
  // Together with the second before it, 17 seconds are watched, longer than the delay of 12, so
  // the late answer comes while somebody is looking.
  for (int second = 0; second < 16; ++second) {
    test.Play(1);
    ASSERT_FALSE(Game()) << second;
  }
}

// Uses no fixture, because it needs two farms one after the other on the same folder. The inner
// blocks end the first one before the second reads what it left.
TEST(MergeRestartTest, TheBoardIsThereAfterARestartAndItsTutorialIsNot) {
  const TempFolder folder;
  std::string board;
  {
    MergeFarm farm(folder);
    ASSERT_NO_FATAL_FAILURE(farm.Enter());
    ASSERT_TRUE(farm.person.Tap("MergeMainGameDialog/guide/textPanel"));
    farm.test.Play(0.5);
    farm.person.TapAt(MergeFarm::At({5, 3}));
    farm.test.Play(4);  // until what it took has grown back
    // The first farm must stop in the middle of the lesson, or its absence after the restart would
    // prove nothing.
    ASSERT_TRUE(Run::Get<GuideManager>().IsInGuide());
    board = MergeFarm::Board();
  }
  {
    MergeFarm farm(folder, MergeFarm::Later(10));
    ASSERT_NO_FATAL_FAILURE(farm.Enter());
    EXPECT_EQ(MergeFarm::Board(), board);
    EXPECT_FALSE(Run::Get<GuideManager>().IsInGuide());
    // A drag that no lesson asks for, to show that nothing holds the board back any longer.
    farm.person.DragAt(MergeFarm::At({5, 2}), MergeFarm::At({4, 1}));
    farm.test.Play(1);
    EXPECT_FALSE(MergeFarm::Rules().Model().PieceAt({5, 2})) << "the board is free";
  }
}

TEST_F(MergeWalkTest, ARefusedStartLeavesThePlayerOnTheIsland) {
  test.server.game.refused["gameplay.start"] = 317;
  GameplayMainDialog::ShowDialog();
  test.Play(0.6);
  ASSERT_TRUE(person.Tap("GameplayMainDialog/games/2/button"));
  test.Play(3);
  album.Add("merge-refused");
  EXPECT_FALSE(Game());
  EXPECT_TRUE(person.Tap("GameplayMainDialog/CloseButton")) << "no clouds are left";
}

TEST_F(MergeWalkTest, TheNoticeAndTheProgressBarCloseByThemselves) {
  auto& dialogs = Run::Get<DialogUtil>();
  CommonPopCtx context;
  context.content = "Well done";
  ASSERT_TRUE(dialogs.ShowDialog<CommonPopDialog>(context, DialogShowOption::kToast));
  test.Play(0.2);
  EXPECT_EQ(person.Read("CommonPopDialog/tmp"), "Well done");
  test.Play(1.5);
  EXPECT_FALSE(person.Sees("CommonPopDialog"));

  auto* loading = dialogs.ShowDialog<MergeLoadingDialog>();
  ASSERT_TRUE(loading);
  test.Play(1.2);
  // Without an end being set, the bar fills to nine tenths and waits there. SetEnd lets it finish,
  // calls back and closes the dialog.
  EXPECT_NEAR(loading->fill->amount, 0.9f, 0.01f);
  bool hasEnded = false;
  loading->SetEnd([&] { hasEnded = true; });
  test.Play(1);
  EXPECT_TRUE(hasEnded);
  EXPECT_FALSE(person.Sees("MergeLoadingDialog"));
}

TEST(ShowWallTest, ACellIsOutlinedWhereTheBoardEnds) {
  // Cells with -1 lie outside the board. The cell at 1, 1 is a corner: both neighbours with a
  // lower index are missing and both with a higher one exist.
  const ShowWall::BoardState board{{-1, -1, -1}, {-1, 1, 1}, {-1, 1, 1}};
  using Piece = ShowWall::Piece;
  // Each entry is a kind and an offset from the cell: edges towards the two missing neighbours, a
  // round piece where they meet, and side pieces at the two corners where the outline runs on
  // along the next cell.
  const std::set<Piece> corner{{Piece::Edge, -1, 0},
                               {Piece::Edge, 0, -1},
                               {Piece::Round, -1, -1},
                               {Piece::TopBottomSide, -1, 1},
                               {Piece::LeftRightSide, 1, -1}};
  EXPECT_EQ(ShowWall::PiecesOf(board, 1, 1), corner);
  // Cells outside get no outline themselves, neither the one that touches the board only at a
  // corner nor the one directly beside it.
  EXPECT_TRUE(ShowWall::PiecesOf(board, 0, 0).empty());
  EXPECT_TRUE(ShowWall::PiecesOf(board, 1, 0).empty());
}

}  // namespace
}  // namespace game
