// The tile-match game on its largest board: a tap, a quiet frame and a new start.
#include <benchmark/benchmark.h>

#include "engine/scene/World.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/rules/MatchSolver.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "server/features/PlayData.h"
#include "tests/TestGame.h"

namespace game::AnimalMatch {
namespace {

constexpr int kStacks = 110;

// Rows have 6 and 5 stacks in turn, 11 to a pair, so 110 stacks make 20 full rows. A row shares
// one value, row % 8, and from row 1 on its third stack also gets an element: row 5 has the value
// 5 and the element 1.
std::vector<ChessMsg> LargeBoard() {
  std::vector<ChessMsg> cells;
  for (int row = 0; int(cells.size()) < kStacks; ++row)
    for (int col = 0; col < 6 - row % 2 && int(cells.size()) < kStacks; ++col) {
      ChessMsg& cell = cells.emplace_back(ChessMsg{{{row % 8}}, {row, col}, {}});
      if (row > 0 && col == 2) cell.stackChess[0].element = {Element(row % 4)};
    }
  return cells;
}

void ATapOnAHundredAndTenStacks(benchmark::State& state) {
  BattleManager match;
  match.Init(50, LargeBoard());
  for (auto _ : state) {
    state.PauseTiming();
    // A tap changes the match, so each pass taps a fresh copy of the full board, and the copying
    // isn't timed.
    BattleManager copy = match;
    state.ResumeTiming();
    MatchSolver::Play(copy, 0);
  }
}
BENCHMARK(ATapOnAHundredAndTenStacks)->Iterations(2000)->Unit(benchmark::kMicrosecond);

// Enters the game the way a player does, waits for the launcher and then replaces its match with
// the large board. The launcher's object goes along, unlike in the bare match above.
struct Playing : TestGame {
  Playing() {
    SignUp(12);
    game.Start();
    PlayToHome();
    GameManager::CollectModule().EnterMatchGame();
    PlayUntil([] { return GameLauncher::Get() != nullptr; });
    Play(2);
    GameLauncher::Get()->Battle().Init(50, LargeBoard(), GameLauncher::Get()->object);
    Play(2);
  }
};

void AFrameOfAMatch(benchmark::State& state) {
  Playing playing;
  // The whole engine is stepped, so the result includes whatever else runs in a frame.
  auto& engine = engine::Run::Get<engine::Engine>();
  for (auto _ : state) engine.Step(0.016);
}
BENCHMARK(AFrameOfAMatch)->Iterations(300)->Unit(benchmark::kMillisecond);

void AMatchBeginsAnew(benchmark::State& state) {
  Playing playing;
  GameLauncher* game = GameLauncher::Get();
  const auto cells = LargeBoard();
  const auto restart = [&] { game->Battle().Init(50, cells, game->object); };
  playing.Play(1);
  // Counted after a second of play, as at the end, so that both counts see a settled scene. If
  // each of the 100 starts left one object behind, the counter would show 100.
  const int objects = engine::Run::Get<engine::World>().ObjectCount();
  for (auto _ : state) {
    restart();
    state.PauseTiming();
    playing.Frame();
    state.ResumeTiming();
  }
  playing.Play(1);
  state.counters["objects more"] = engine::Run::Get<engine::World>().ObjectCount() - objects;
}
BENCHMARK(AMatchBeginsAnew)->Iterations(100)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game::AnimalMatch
