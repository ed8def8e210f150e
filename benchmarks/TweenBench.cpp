/*
 * Times two kinds of frame: one that steps 10,000 endless moves, and one that starts 1,000 short
 * scalings and steps past their end. Both advance the clock before they step the tweens. The items
 * reported are single tweens, not frames.
 */
#include <benchmark/benchmark.h>

#include "engine/animation/Tween.h"
#include "engine/animation/Tweens.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"

using namespace engine;

namespace {

void FrameOfTweens(benchmark::State& state) {
  Run run;
  for (int i = 0; i < 10'000; ++i)
    Tween::Move(Object::Create("object"), {1, 2, 3}, 1, {.loops = Tween::kForever, .alternate = true});
  for (auto _ : state) {
    Run::Get<Clock>().Step(1 / 60.);
    Run::Get<Tweens>().Step();
  }
  state.SetItemsProcessed(state.iterations() * 10'000);
}
BENCHMARK(FrameOfTweens)->Unit(benchmark::kMicrosecond);

void StartAndEndATween(benchmark::State& state) {
  Run run;
  Object* object = Object::Create("object");
  for (auto _ : state) {
    // A length of 0.01 is less than the 1/60 (about 0.0167) that the clock gains next, so a batch
    // is due to end within its own iteration.
    for (int i = 0; i < 1000; ++i) Tween::Scale(object, 2, 0.01f);
    Run::Get<Clock>().Step(1 / 60.);
    Run::Get<Tweens>().Step();
  }
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(StartAndEndATween);

}  // namespace
