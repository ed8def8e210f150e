#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/core/Clock.h"
#include "engine/scene/World.h"
#include "game/base/inst/InstInstance.h"

using namespace engine;
using namespace game;

namespace {

constexpr int kObjects = 2000;
constexpr double kBudget = 0.001;  // seconds of each frame

// Processor time, so that other programs on the machine don't count.
double Now() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

struct Part : Component {
  int unitId = 0;
};

// A building: an object with four below it, and a component on each.
class Buildings : public LoadPipeline {
 protected:
  Task<Object*> InternalLoadAsset(std::string address, std::stop_token stop) override {
    Object* pattern = Object::Create(address);
    pattern->Add<Part>();
    for (const char* part : {"walls", "roof", "door", "sign"}) Object::Create(part, pattern)->Add<Part>();
    co_return pattern;
  }
};

Task<> Ask(int index, Object* island, int* made) {
  const std::string address = "building" + std::to_string(index % 40);
  if (co_await InstInstance::Instance().Instantiate(address, Vec3(float(index), 0, 0), {1, 0, 0, 0}, island))
    ++*made;
}

// All objects of a map, in slices: the longest of these is what a player feels.
void InstantiateMapInSlices(benchmark::State& state) {
  double longest = 0;
  int frames = 0, overBudget = 0;
  for (auto _ : state) {
    Run run;
    Run::Get<Clock>().SetWatch(Now);
    InstInstance::Init(Instantiator::kTimeSliced, std::make_unique<Buildings>());
    InstInstance::Instance().loadingMaxUpdateTimeSlice = kBudget;
    Object* island = Object::Create("island");
    int made = 0;
    for (int i = 0; i < kObjects; ++i) Forget(Ask(i, island, &made));
    for (frames = 0; made < kObjects; ++frames) {
      Run::Get<Clock>().Step(1 / 60.);
      const double start = Now();
      Run::Get<Scheduler>().Step();
      const double taken = Now() - start;
      longest = std::max(longest, taken);
      if (taken > kBudget * 1.1) ++overBudget;  // the object that crosses the line is finished
    }
  }
  state.counters["frames"] = frames;
  state.counters["longest_ms"] = longest * 1000;
  state.counters["over_budget"] = overBudget;
}
BENCHMARK(InstantiateMapInSlices)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
