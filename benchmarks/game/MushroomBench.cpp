// The mushroom bed: a frame with all 27 swaying, and coming back after a month.
#include <benchmark/benchmark.h>

#include "engine/animation/Tweens.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/ui/UIModule.h"
#include "tests/TestGame.h"

namespace game {
namespace {

struct Bed : TestGame {
  Bed() {
    SignUp(3);
    game.Start();
    PlayToHome();
    Play(2);
    MushRoomMainGameDialog::ShowDialog();
    Play(2);
  }
};

void AFrameOfTheMushroomBed(benchmark::State& state) {
  Bed bed;
  auto* dialog = GameManager::UIModule().FindDialog<MushRoomMainGameDialog>();
  // The lookup gives null if the window isn't open, and the loop uses the pointer unchecked.
  if (!dialog) return state.SkipWithError("it didn't open");
  for (auto _ : state) {
    // Time moves first, by a sixtieth of a second, so that the dialog and the tweens have
    // something to advance by.
    bed.clock.Step(1.0 / 60);
    dialog->Update();
    Run::Get<Tweens>().Step();
  }
}
BENCHMARK(AFrameOfTheMushroomBed)->Iterations(3000)->Unit(benchmark::kMicrosecond);

void AMonthAwayFromTheMushrooms(benchmark::State& state) {
  Bed bed;
  CollectModule& hub = GameManager::CollectModule();
  auto& rules = Run::Get<GameLogicController>();
  // With the windows closed, the timing covers the rules catching up and not a bed being redrawn.
  GameManager::UIModule().CloseAll();
  bed.Play(1);
  for (auto _ : state) {
    state.PauseTiming();
    // Harvesting all 27 slots before the month passes gives each Init a bed to grow again, not the
    // one the last Init left.
    for (int slot = 0; slot < 27; ++slot) rules.HarvestMushroom(slot);
    bed.clock.Sleep(30 * 86400);
    state.ResumeTiming();
    rules.Init(hub);
  }
}
BENCHMARK(AMonthAwayFromTheMushrooms)->Iterations(200)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
