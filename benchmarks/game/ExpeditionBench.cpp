// The expedition's island: a thousand things that come to stand on it. For ways across it see WorkersBench.
#include <benchmark/benchmark.h>

#include "game/minigames/hub/island/IslandConfig.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Limit: 100 ms. The models were built before, as after the first visit.
void AThousandThings(benchmark::State& state) {
  TestGame game;
  game.SignUp(12);
  game.game.Start();
  game.PlayToHome();
  const std::vector<IslandPlace> places = IslandConfig::TryGetAllIslandLayoutConf(1);
  const auto build = [&] {
    Object* parent = Object::Create("Island");
    for (int i = 0; i < 1000; ++i) {
      const auto& [place, goods] = places[size_t(i) % places.size()];
      IslandConstruction::Spawn(*place, *goods, IslandConstruction::Locked, parent);
    }
    return parent;
  };
  build()->DestroyNow();
  for (auto _ : state) {
    Object* parent = build();
    state.PauseTiming();
    parent->DestroyNow();
    game.Frame();
    state.ResumeTiming();
  }
}
BENCHMARK(AThousandThings)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
