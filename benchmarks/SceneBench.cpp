/*
 * Times the scene's objects: creating 50,000 under one parent, a frame in which 10,000 move, and
 * following 1,000 references. Each benchmark has a run of its own, which it makes first, as the
 * world and its objects belong to it.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"

using namespace engine;

namespace {

struct Mover : Component {
  void Update() override { object->SetLocalPosition(object->LocalPosition() + Vec3(0.01f, 0, 0)); }
};

void CreateAndAttach(benchmark::State& state) {
  Run run;
  World& world = Run::Get<World>();
  Object* parent = Object::Create("parent");
  for (auto _ : state) {
    for (int i = 0; i < 50'000; ++i) Object::Create("object", parent);
    // Taking the objects down isn't timed. Each iteration starts with a parent without children.
    state.PauseTiming();
    parent->DestroyNow();
    parent = Object::Create("parent");
    world.LateUpdate();
    state.ResumeTiming();
  }
  state.SetItemsProcessed(state.iterations() * 50'000);
}
BENCHMARK(CreateAndAttach)->Unit(benchmark::kMillisecond);

void FrameOfMovingObjects(benchmark::State& state) {
  Run run;
  World& world = Run::Get<World>();
  for (int i = 0; i < 10'000; ++i) Object::Create("object")->Add<Mover>();
  for (auto _ : state) {
    Run::Get<Clock>().Step(1 / 60.);
    world.Update();
    world.LateUpdate();
  }
}
BENCHMARK(FrameOfMovingObjects)->Unit(benchmark::kMillisecond);

void FollowReference(benchmark::State& state) {
  Run run;
  std::vector<Ref<Object>> all;
  for (int i = 0; i < 1000; ++i) all.emplace_back(Object::Create("object"));
  int sum = 0;
  for (auto _ : state) {
    // Reading a field through each reference and using the sum keeps the compiler from dropping
    // the loop.
    for (const auto& ref : all) sum += ref->layer;
  }
  benchmark::DoNotOptimize(sum);
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(FollowReference);

}  // namespace
