// The sliding puzzle with thirty pieces, ten of them on the road: a frame of its rules, and a new board.
#include <benchmark/benchmark.h>

#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/puzzle/rules/PuzzleYard.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/shell/GameManager.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Thirty sheep in three rows. Those of the last one leave first.
PuzzleTables Crowd() {
  // Ten pieces 2 wide fill the board's 20, at x = 1, 3 and so on to 19, and the rows lie at z =
  // 10, 7 and 4. For i = 14 the id is 15, x is 1 + 4 * 2 = 9 and z is 10 - 1 * 3 = 7.
  std::string pieces;
  for (int i = 0; i < 30; ++i)
    pieces += fmt::format(
        R"({}{{"id": {}, "checkpointId": 1, "chessPiecesInfoId": 1, "move": 0, "pos": {{"x": {}, "y": 0, "z": {}}}, "type": 0}})",
        i ? "," : "", i + 1, 1 + i % 10 * 2, 10 - i / 10 * 3);
  PuzzleTables tables;
  tables.ChessboardConfig = Chessboard(
      R"([{"id": 1, "chessboardSize": {"x": 20, "y": 1, "z": 12}, "difficulty": 0, "stepNumberMix": 9999,
          "chessPiecesId": 0, "curLevelTime": -1, "points": 1}])");
  tables.ChessPiecesConfig = ChessPieces("[" + pieces + "]");
  tables.ChessPiecesInfoConfig = ChessPiecesInfo(
      R"([{"id": 1, "chessPiecesSize": {"x": 2, "y": 1, "z": 3}, "rotate": 0, "prefabName": "2_3"}])");
  return tables;
}

void AFrameOfThirtyAnimals(benchmark::State& state) {
  const PuzzleTables tables = Crowd();
  const PuzzleTuning tuning;
  PuzzleYard start(tables, 1, tuning);
  for (int piece = 0; piece < 10; ++piece) start.Move(piece, ChessPiecesMove::Up);
  // Half a second gets the ten pieces under way before the yard is used as the starting point.
  start.Step(0.5);
  for (auto _ : state) {
    state.PauseTiming();
    // Each pass plays one second from a copy. Stepping the same yard on and on would measure
    // pieces further along in each pass.
    PuzzleYard yard = start;
    state.ResumeTiming();
    for (int frame = 0; frame < 60; ++frame) yard.Step(1 / 60.);
  }
  // The counter is inverted, so it shows seconds per frame and not frames per second: 200 passes
  // of 60 frames in 0.6 s would give 0.6 / 12,000, or 50 µs.
  state.counters["a frame"] =
      benchmark::Counter(60, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(AFrameOfThirtyAnimals)->Iterations(200)->Unit(benchmark::kMillisecond);

void ABoardIsBuiltAnew(benchmark::State& state) {
  TestGame game;
  game.SignUp(12);
  game.game.Start();
  game.PlayToHome();
  GameManager::CollectModule().StartHuaRongDao();
  game.PlayUntil([] { return PuzzleScene::Get() && PuzzleScene::Get()->IsPlaying(); });
  game.Play(2);
  PuzzleScene* scene = PuzzleScene::Get();
  // Shown once untimed, so that the first measured call also replaces a board of this same level.
  scene->ShowLatestLevelInfo(59);
  for (auto _ : state) {
    scene->ShowLatestLevelInfo(59);
    state.PauseTiming();
    game.Frame();
    state.ResumeTiming();
  }
}
BENCHMARK(ABoardIsBuiltAnew)->Iterations(50)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
