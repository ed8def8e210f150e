// The merge game with a piece in each of its 63 cells: opening it, a drop and a quiet frame.
#include <benchmark/benchmark.h>

#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/merge/MergeMainGameDialog.h"
#include "game/ui/UIModule.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Signs a player up, enters the merge game and then writes straight into the model, so the board
// is full whatever the player's progress would give.
struct FullBoard : TestGame {
  FullBoard() {
    SignUp(12);
    game.Start();
    PlayToHome();
    GameManager::CollectModule().EnterMergeGame();
    PlayUntil([] { return Game() != nullptr; });
    Play(2);
    MergeGameModel& model = Rules().Model();
    for (size_t i = 0; i < model.CellCount(); ++i) {
      model.Cover(model.PosOf(i)) = CoverType::None;
      // Piece numbers run from 1 to 34 and start over: cell 33 gets 34, cell 34 gets 1 and the
      // last, cell 62, gets 29.
      model.Piece(model.PosOf(i)).emplace(int(i) % 34 + 1, model.PosOf(i));
    }
    // The model was changed behind the view's back, so the change has to be announced before a
    // frame is played.
    Publish(ChessChangeEvent{});
    Play(1);
  }
  static MainGameController& Rules() { return Run::Get<MainGameController>(); }
  static MergeMainGameDialog* Game() { return GameManager::UIModule().FindDialog<MergeMainGameDialog>(); }
};

void AMergeBoardOpens(benchmark::State& state) {
  FullBoard game;
  for (auto _ : state) {
    state.PauseTiming();
    // There is a window to close in each pass: the constructor leaves one open, and so does the
    // pass before.
    FullBoard::Game()->Close();
    game.Play(0.5);
    state.ResumeTiming();
    MergeMainGameDialog::ShowDialog(nullptr);
    if (!FullBoard::Game()) return state.SkipWithError("it didn't open");
  }
}
BENCHMARK(AMergeBoardOpens)->Iterations(30)->Unit(benchmark::kMillisecond);

void APieceIsDropped(benchmark::State& state) {
  FullBoard game;
  for (auto _ : state) {
    FullBoard::Rules().OnChessMove({0, 0}, {3, 3});
    FullBoard::Game()->boardViewController->RefreshChessView();
  }
}
BENCHMARK(APieceIsDropped)->Iterations(500)->Unit(benchmark::kMicrosecond);

void AFrameOfAMergeBoard(benchmark::State& state) {
  FullBoard game;
  for (auto _ : state) {
    // These three are called directly, which keeps the rest of the engine's frame out of the
    // result.
    FullBoard::Game()->Update();
    FullBoard::Game()->topPanel->Update();
    FullBoard::Game()->boardViewController->Update();
  }
}
BENCHMARK(AFrameOfAMergeBoard)->Iterations(3000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
