/*
 * Times reading and writing a large catalogue as JSON. Both benchmarks use one text, generated
 * from 16,000 units with nested lists and a map and kept for the rest of the program. The reader
 * fills a new catalogue each time, while the writer reads one catalogue and writes it again and
 * again.
 */
#include "engine/core/Json.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

struct Cost {
  int id = 0;
  int num = 0;
  FIELDS(id, num)
};
struct Unit {
  int id = 0;
  std::string name;
  int buildTime = 0;
  float speed = 0;
  std::vector<Cost> costList, rewards;
  std::map<int, Cost> slots;
  FIELDS(id, name, buildTime, speed, costList, rewards, slots)
};
struct Catalogue {
  std::vector<Unit> detailList;
  FIELDS(detailList)
};

const std::string& FiveMegabytes() {
  static const std::string text = [] {
    Catalogue catalogue;
    for (int i = 0; i < 16000; ++i)
      catalogue.detailList.push_back({i,
                                      "building_" + std::to_string(i),
                                      i * 60,
                                      i * 0.25f,
                                      {{101, i}, {201, 5}, {306, 12}},
                                      {{104, i}},
                                      {{1, {101, 5}}, {2, {201, 7}}}});
    return ToJson(catalogue, true);
  }();
  return text;
}

void JsonRead(benchmark::State& state) {
  for (auto _ : state) {
    Catalogue catalogue;
    // An empty result means that the text was read.
    if (!FromJson(FiveMegabytes(), catalogue).empty()) state.SkipWithError("not read");
  }
  state.SetBytesProcessed(int64_t(state.iterations() * FiveMegabytes().size()));
}
BENCHMARK(JsonRead)->Unit(benchmark::kMillisecond);

void JsonWrite(benchmark::State& state) {
  Catalogue catalogue;
  // Read before the loop, so that only the writing is timed.
  if (!FromJson(FiveMegabytes(), catalogue).empty()) state.SkipWithError("not read");
  for (auto _ : state) benchmark::DoNotOptimize(ToJson(catalogue));
}
BENCHMARK(JsonWrite)->Unit(benchmark::kMillisecond);

}  // namespace
