/*
 * Measures two costs of a player who owns 300 kinds of goods: reading item counts and showing the
 * warehouse. Both benchmarks start a fresh engine run and fill the player data directly, without a
 * server or a sign-up. The warehouse also needs a product table, which is put together as JSON and
 * installed before the goods are set and the dialog is opened.
 */
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "game/player/NewPlayerData.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/ui/UIModule.h"
#include "tests/game/UseConfig.h"

using namespace engine;
using namespace game;

namespace {

constexpr int kKinds = 300;
// Ids are 100 apart and end in 06: 0 gives 106 and 299 gives 30006.
int GoodsId(int i) { return (i + 1) * 100 + 6; }

// Every view asks for counts all the time.
void ReadItemCounts(benchmark::State& state) {
  engine::Run run;
  NewPlayerData& player = GameManager::PlayerData();
  for (int i = 0; i < kKinds; ++i) player.SetItem(GoodsId(i), i);
  constexpr int kReads = 1'000'000;
  for (auto _ : state) {
    int64_t sum = 0;
    for (int i = 0; i < kReads; ++i) sum += player.GetItemNum(GoodsId(i % kKinds));
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * kReads);
}
BENCHMARK(ReadItemCounts)->Unit(benchmark::kMillisecond);

void OpenAndCloseWarehouse(benchmark::State& state) {
  engine::Run run;
  LogCapture log;
  std::string goods;
  for (int i = 0; i < kKinds; ++i)
    goods += fmt::format(R"({}{{"id": {}, "type": 1}})", i ? "," : "", GoodsId(i));
  UseConfig("base_props_config", R"({"productConfig": {"detailList": [)" + goods + "]}}");
  // Counts start at 1 here, so no kind has a count of zero when the check below expects all 300 in
  // the grid.
  for (int i = 0; i < kKinds; ++i) GameManager::PlayerData().SetItem(GoodsId(i), i + 1);
  UIModule& ui = GameManager::UIModule();
  Engine& frame = Run::Get<Engine>();
  for (auto _ : state) {
    StashDialog::ShowDialog(StashType::Crop);
    frame.Step(0.02);
    const auto* dialog = dynamic_cast<const StashDialog*>(ui.GetTopDialog());
    if (!dialog || dialog->grid->Count() != kKinds || !dialog->grid[0])
      return state.SkipWithError("the goods aren't there");
    ui.CloseDialog(*ui.GetTopDialog());
    frame.Step(0.02);
  }
}
BENCHMARK(OpenAndCloseWarehouse)->Unit(benchmark::kMillisecond);

}  // namespace
