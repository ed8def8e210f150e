/*
 * Times the delivery of one value to a single listener, through the Publish and Subscribe
 * functions and through a Signal object. The sum is used at the end, so that the compiler can't
 * drop the listener's work.
 */
#include <benchmark/benchmark.h>

#include "engine/core/EventBus.h"

using namespace engine;

namespace {

struct Coins {
  int count;
};

void EventToOneListener(benchmark::State& state) {
  Run run;
  int64_t sum = 0;
  Subscription listener = Subscribe<Coins>([&sum](const Coins& coins) { sum += coins.count; });
  for (auto _ : state) Publish(Coins{1});
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(EventToOneListener);

void SignalToOneListener(benchmark::State& state) {
  Signal<int> signal;
  int64_t sum = 0;
  Subscription listener = signal.Subscribe([&sum](int count) { sum += count; });
  for (auto _ : state) signal.Raise(1);
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(SignalToOneListener);

}  // namespace
