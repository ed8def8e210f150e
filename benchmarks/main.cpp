// The other files only register their benchmarks.
#include <benchmark/benchmark.h>

BENCHMARK_MAIN();
