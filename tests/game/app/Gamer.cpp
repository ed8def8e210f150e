/*
 * Plays one round of whichever mini-game is in front of the player. PlayRound looks at the live
 * scenes and the windows in sight and hands over to one method, which reads the game's own model
 * or asks a solver for the moves, but acts only through taps, drags and finger events. Game time
 * has to be played on between gestures, so nearly every one is followed by a wait, and positions
 * on the screen are worked out just before they are used. A puzzle without a solution isn't an
 * error: the method goes straight on to the buttons that lead out.
 */
#include "tests/game/app/Gamer.h"

#include "engine/core/Signal.h"
#include "engine/ui/Box.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/minigames/hub/fishing/Tension.h"
#include "game/minigames/hub/island/IslandConfig.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/minigames/merge/merge/MergeMainGameDialog.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/minigames/tilematch/rules/MatchSolver.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/GameSceneManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

// Holds the button or lets go as the fish wants it.
void CatchFish(TestGame& test, Person& person) {
  constexpr std::string_view kButton = "GoFishPanel/goFishedButton";
  const auto comesTo = [&](FishState state) {
    return test.PlayUntil([state] { return Run::Get<Bobber>().GetFishState() == state; }, 90);
  };
  person.Tap(kButton);
  // The order matters: the bite is awaited only once the bobber is waiting. If either state
  // doesn't come within its limit of 90, the cast is given up with no finger down.
  if (!comesTo(FishState::Waiting) || !comesTo(FishState::Bite)) return;
  test.Play(0.4);
  if (!person.Sees(kButton)) return;
  const Vec2 button = Box::Of(person.Find(kButton))->OnScreen().Center();
  // Sends a single press or release, not a whole tap, so the finger stays as it is until the next
  // turn. It returns the new state for the caller to keep in isHeld.
  const auto turn = [&](bool isHeld) {
    using Kind = InputEvent::Kind;
    Run::Get<Input>().Push(InputEvent::Finger(isHeld ? Kind::FingerDown : Kind::FingerUp, 0, button));
    test.Play(0.1);
    return isHeld;
  };
  bool isHeld = turn(true);
  // A frame runs after each pass even when the finger stays put, or the fight would never move on.
  // The tension is asked for only while the fight lasts.
  for (; Run::Get<Bobber>().GetFishState() == FishState::Fight; test.Frame())
    if (Run::Get<Bobber>().GetTension()->ShouldHold() != isHeld) isHeld = turn(!isHeld);
  // The fight can end in the middle of a hold, and a finger left down would disturb the taps that
  // follow.
  if (isHeld) turn(false);
}

bool Gamer::PlayRound() {
  if (GameManager::GuideModule().IsInGuide()) return false;  // lessons come first
  const bool isAtHome = Run::Get<GamePlayScenes>().GetIsMainGamePlay();
  // Closing a dialog away from home takes up the whole call, and the answer is true although no
  // round was played.
  if (!isAtHome && GameManager::UIModule().HasDialogOpen()) {
    person.PressBack();
    return true;
  }
  if (AnimalMatch::GameLauncher::Get())
    MatchTiles();
  else if (PuzzleScene::Get())
    ParkAnimals();
  else if (person.Sees("IsLandUi/quitButton"))
    Explore();
  else if (person.Sees("GoFishPanel/goFishedButton"))
    GoFishing();
  else if (person.Sees("MushRoomMainGameDialog"))
    PickMushrooms();
  else if (person.Sees("MergeMainGameDialog"))
    Merge();
  else if (isAtHome)
    return false;
  // Also reached away from home when nothing above matched: a little time passes and the answer is
  // still true.
  test.Play(1);
  return true;
}

void Gamer::MatchTiles() {
  Note("matches tiles");
  person.WaitFor("MainDialog");
  test.Play(3);
  if (person.Sees("MainDialog/goOn")) {
    person.Tap("MainDialog/mask");
    test.Play(1);
  }
  AnimalMatch::GameLauncher* game = AnimalMatch::GameLauncher::Get();
  const auto taps = AnimalMatch::MatchSolver::Solve(game->Battle().Match());
  // Without a solution the list is empty, so nothing is tapped and the way out below is taken.
  for (const int tile : taps.value_or(std::vector<int>())) {
    const Vec3 place = game->Battle().Board().WorldPlaceOf(tile) + Vec3(0, 0.6f, 0);
    person.TapAt(Vec2(game->MatchCamera().ToWindow(place)));
    test.Play(game->Battle().Match().keyTaken ? 2.5 : 0.9);
  }
  person.WaitFor("VictoryDialog/closeBtn");
  test.Play(3);
  // Leaves the game; a player who hasn't won gives up.
  for (const std::string_view way :
       {"VictoryDialog/closeBtn", "MainDialog/homeBtn", "PauseDialog/homeBtn", "EndDialog/homeBtn"}) {
    // Each button gets one chance, in this order, so one that shows up after an earlier tap must
    // stand later in the list. The launcher is asked for again each time because a tap may have
    // ended the game.
    if (AnimalMatch::GameLauncher::Get() && person.Sees(way)) {
      person.Tap(way);
      test.Play(1.5);
    }
  }
  person.WaitFor("HuaRongDaoDialog");
  test.Play(2);
  Leave();
}

void Gamer::ParkAnimals() {
  Note("parks animals");
  person.WaitFor("HuaRongDaoStartUI");
  test.Play(3);
  if (person.Sees("HuaRongDaoStartUI/continueBtn")) {
    person.Tap("HuaRongDaoStartUI/continueBtn");
    test.Play(1);
  }
  if (const auto moves = PuzzleSolver::Solve(PuzzleScene::Get()->Yard().Board())) {
    for (const PuzzleSolver::Move& move : *moves) {
      const Cell step = StepOf(move.way);
      // Read anew for each move, since earlier moves have shifted the pieces.
      const Vec3 from = PuzzleScene::Get()->Yard().PoseOf(move.piece).place + Vec3(0, 1, 0);
      const Camera& camera = PuzzleScene::Get()->SceneCamera();
      // The step's y runs along the world's z: a step of (0, 1) drags from the piece to a point 5
      // further along z.
      person.DragAt(Vec2(camera.ToWindow(from)), Vec2(camera.ToWindow(from + Vec3(step.x, 0, step.y) * 5.f)),
                    0.12);
      test.Play(0.4);
    }
    person.WaitFor("HuaRongDaoStartUI/nextBtn", 40);
  }
  // After a level that wasn't won, the player gives up.
  for (const std::string_view way : {"leaveBtn", "giveUpBtn", "setBtn", "homeBtn"}) {
    const std::string button = fmt::format("HuaRongDaoStartUI/{}", way);
    if (PuzzleScene::Get() && person.Sees(button)) {
      person.Tap(button);
      test.Play(1.5);
    }
  }
  person.WaitFor("HuaRongDaoDialog");
  test.Play(2);
  Leave();
}

// Clears away as many obstacles as the player's power is enough for.
void Gamer::Explore() {
  Note("explores another island");
  test.Play(3);
  constexpr int kPlaces = 30, kAtOnce = 5;
  IslandModule& island = GameManager::IslandModule();
  int cleared = 0;
  for (int place = 1; place <= kPlaces && cleared < kAtOnce; ++place) {
    const Object* thing = island.GetConstruction(place);
    if (!thing || !island.IfUnlocked(place, false)) continue;
    LookAt(thing->Position());
    test.Play(0.3);
    // The place on the screen depends on the view, so this must come after LookAt.
    person.TapAt(OnScreen(thing->Position() + Vec3(0, 0.5f, 0)));
    test.Play(0.5);
    if (person.Sees("BubbleIsLandStatePrefab/onClickBtn")) person.Tap("BubbleIsLandStatePrefab/onClickBtn");
    // An open dialog means there is nothing to wait for. Otherwise the count grows by one only if
    // the obstacle is gone in time, and it is looked up by its place again rather than through the
    // old pointer.
    if (!GameManager::UIModule().HasDialogOpen())
      cleared += test.PlayUntil([&] { return !island.GetConstruction(place); }, 15);
    Leave();
  }
  for (int tries = 0; tries < 10 && !GameSceneManager::IfInMainScene(); ++tries) {
    person.Tap("IsLandUi/quitButton");
    test.Play(2);
  }
}

void Gamer::GoFishing() {
  Note("goes fishing");
  CatchFish(test, person);
  test.Play(4);
  Leave();
}

void Gamer::PickMushrooms() {
  constexpr int kRow = 9, kRows = 3;
  Note("picks mushrooms");
  const auto* bed = GameManager::UIModule().FindDialog<MushRoomMainGameDialog>();
  const auto at = [bed](int slot) { return Box::Of(bed->GetItem(slot)->object)->OnScreen().Center(); };
  if (IsTimeTo("sweep", 20 * 3600)) {
    // One drag for each row, from its first slot to its last: 0 to 8, 9 to 17, 18 to 26.
    for (int row = 0; row < kRows; ++row) person.DragAt(at(row * kRow), at(row * kRow + kRow - 1), 0.1);
    test.Play(5);
  }
  person.Tap("MushRoomMainGameDialog/CloseButton");
  test.Play(3);
  Leave();
}

// Merges equal pieces, and takes new ones out of the pieces that produce them.
void Gamer::Merge() {
  Note("merges");
  auto* game = GameManager::UIModule().FindDialog<MergeMainGameDialog>();
  if (person.Sees("MergeMainGameDialog/guide/goOn")) {
    person.Tap("MergeMainGameDialog/guide/textPanel");
    test.Play(1);
  }
  const auto at = [game](ChessPos pos) {
    return Box::Of(game->boardViewController->GetChessViewByChessPos(pos)->object)->OnScreen().Center();
  };
  MergeGameModel& board = Run::Get<MainGameController>().Model();
  // For each kind of piece, the cell of one that has no partner yet.
  std::map<int, ChessPos> seen;
  for (size_t i = 0; i < board.CellCount(); ++i) {
    const ChessPos pos = board.PosOf(i);
    const ChessModel* piece = board.PieceAt(pos);
    if (!piece || int(board.Cover(pos)) != 0) continue;
    const auto [first, isNew] = seen.try_emplace(piece->id, pos);
    if (isNew) continue;
    person.DragAt(at(pos), at(first->second));
    // The pair is used up, so a third equal piece starts a new entry and a fourth is dragged onto
    // that one. Drags go to cells already passed, so what arises there isn't looked at again in
    // this round.
    seen.erase(first);
    test.Play(2);
  }
  person.Tap("MergeMainGameDialog/CloseButton");
  test.Play(3);
  Leave();
}

}  // namespace game
