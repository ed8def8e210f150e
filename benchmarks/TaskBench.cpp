/*
 * Times a frame with many waiting tasks: 10,000 that all wake, 10,000 that sleep on, and a short
 * delay among 1,000 sleepers. The tasks are started first and run on by themselves. Each frame
 * then steps the clock before the scheduler.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Run.h"
#include "engine/core/Task.h"

using namespace engine;

namespace {

Task<> EachFrame(std::stop_token stop) {
  while (true) co_await NextFrame(stop);
}
Task<> Once(double seconds, std::stop_token stop) { co_await Delay(seconds, stop); }

void Frame() {
  Run::Get<Clock>().Step(1 / 60.);
  Run::Get<Scheduler>().Step();
}

void FrameOfTasksThatAllWake(benchmark::State& state) {
  Run run;
  std::stop_source stop;
  for (int i = 0; i < 10'000; ++i) Forget(EachFrame(stop.get_token()));
  for (auto _ : state) Frame();
  state.SetItemsProcessed(state.iterations() * 10'000);
}
BENCHMARK(FrameOfTasksThatAllWake)->Unit(benchmark::kMicrosecond);

void FrameOfTasksThatAllSleep(benchmark::State& state) {
  Run run;
  std::stop_source stop;
  // Delays of a billion seconds and more, each different, so that none ends here.
  for (int i = 0; i < 10'000; ++i) Forget(Once(1e9 + i, stop.get_token()));
  for (auto _ : state) Frame();
}
BENCHMARK(FrameOfTasksThatAllSleep);

void TaskWithOneDelay(benchmark::State& state) {
  Run run;
  std::stop_source stop;
  for (int i = 0; i < 1'000; ++i) Forget(Once(1e9 + i, stop.get_token()));
  for (auto _ : state) {
    // Shorter than a frame of about 0.0167 seconds.
    Forget(Once(0.01, stop.get_token()));
    Frame();
  }
}
BENCHMARK(TaskWithOneDelay);

}  // namespace
