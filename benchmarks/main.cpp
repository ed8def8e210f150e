// The other files only register their benchmarks.
#include <benchmark/benchmark.h>

#include <string_view>

#include "benchmarks/FirstFrame.h"

int main(int count, char** arguments) {
  if (count == 2 && arguments[1] == kFirstFrame) return PlayFirstFrame();
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  benchmark::RunSpecifiedBenchmarks();
  return 0;
}
