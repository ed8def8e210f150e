/*
 * Times the parsing and serializing of the message that brings a player's state at login. Both
 * benchmarks work on the same generated snapshot, which is built before the loop. The reader
 * parses into a new message each time, and the writer serializes into one string, which can keep
 * its memory.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "game/protocol/game/session.pb.h"

namespace {

// A grown player's state at login: 3,000 buildings, a tenth of them producing.
game_social_sdk::GetUserAssetResp Snapshot() {
  game_social_sdk::GetUserAssetResp snapshot;
  snapshot.mutable_levelinfo()->set_userlevel(60);
  for (int i = 0; i < 3000; ++i) {
    game_social_sdk::Unit& unit = *snapshot.add_unitlist();
    unit.set_id(1'000'000'000 + i);
    // 200 different units, from 2105 to 22005 in steps of 100.
    unit.set_unitid(2105 + i % 200 * 100);
    unit.set_state(3);
    unit.set_dir(i % 4);
    // A grid 60 cells wide and 50 deep. i = 61 gives "1,0,1", and the key 1'000'001 for the same
    // cell in the map of ground units.
    unit.set_gridpos(fmt::format("{},0,{}", i % 60, i / 60));
    unit.set_buildfinishtime(1'700'000'000 + i);
    unit.set_buildstarttime(1'699'999'000 + i);
    (*snapshot.mutable_groundunits())[i % 60 * 1'000'000 + i / 60] = 3;
    // Leaves 300 producing units, with three slots each.
    if (i % 10) continue;
    game_social_sdk::UserProductInfo& production = *snapshot.add_productlist();
    production.set_uniqueunitid(unit.id());
    for (int slot = 0; slot < 3; ++slot) {
      game_social_sdk::ProductInfo& product = *production.add_productinfo();
      product.set_slotid(slot);
      product.set_itemid(106);
      product.set_finishtime(1'700'000'000 + i);
    }
  }
  for (int i = 0; i < 400; ++i) {
    game_social_sdk::CommonItem& item = *snapshot.add_resourcelist();
    item.set_itemid(101 + i * 100);
    item.set_itemnumber(i);
  }
  return snapshot;
}

void ReadLoginSnapshot(benchmark::State& state) {
  const std::string bytes = Snapshot().SerializeAsString();
  for (auto _ : state) {
    game_social_sdk::GetUserAssetResp snapshot;
    if (!snapshot.ParseFromString(bytes)) state.SkipWithError("not parsed");
    benchmark::DoNotOptimize(snapshot.unitlist_size());
  }
  state.counters["bytes"] = double(bytes.size());
}
BENCHMARK(ReadLoginSnapshot)->Unit(benchmark::kMillisecond);

void WriteLoginSnapshot(benchmark::State& state) {
  const game_social_sdk::GetUserAssetResp snapshot = Snapshot();
  std::string bytes;
  for (auto _ : state) {
    snapshot.SerializeToString(&bytes);
    benchmark::DoNotOptimize(bytes.data());
  }
}
BENCHMARK(WriteLoginSnapshot)->Unit(benchmark::kMillisecond);

}  // namespace
