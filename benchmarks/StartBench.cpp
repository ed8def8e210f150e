// What the engine costs before a game has done anything.
#include <benchmark/benchmark.h>

#include <cstdio>
#include <filesystem>

#include "benchmarks/FirstFrame.h"
#include "benchmarks/Measure.h"
#include "engine/Engine.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"

using namespace engine;

int PlayFirstFrame() {
  Run run;
  Canvas::Create("ui");
  Object::Create("object");
  Run::Get<Engine>().Step(1 / 60.);
  // StartToFirstFrame reads this number from the output, so it has to come first there.
  std::printf("%f\n", Megabytes());
  return 0;
}

namespace {

void StartToFirstFrame(benchmark::State& state) {
  const std::string self = std::filesystem::read_symlink("/proc/self/exe");
  // The shell that popen starts is replaced by the program, instead of waiting beside it.
  const std::string command = "exec '" + self + "' " + std::string(kFirstFrame);
  double megabytes = 0;
  for (auto _ : state) {
    FILE* program = popen(command.c_str(), "r");
    if (std::fscanf(program, "%lf", &megabytes) != 1) state.SkipWithError("it didn't start");
    pclose(program);
  }
  state.counters["MB"] = megabytes;
}
// Real time, because the work happens in another process, whose processor time isn't counted here.
BENCHMARK(StartToFirstFrame)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
