#include <benchmark/benchmark.h>

#include "game/pch.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"

namespace {

// Reads all configuration files and indexes their rows. The start of the game waits for both.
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
