#include <benchmark/benchmark.h>

#include "game/pch.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"

namespace {

// What the start of the game waits for: all files read, and their rows found by number from then on.
void LoadAllConfiguration(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    {
      engine::Run run;
      engine::LogCapture log;
      auto& config = engine::Run::Get<game::ConfigModule>();
      state.ResumeTiming();
      config.Init();
      state.PauseTiming();
    }
    state.ResumeTiming();
  }
}
BENCHMARK(LoadAllConfiguration)->Unit(benchmark::kMillisecond);

}  // namespace
