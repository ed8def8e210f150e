// Hints on a crowded island, and the window of the tasks.
#include <benchmark/benchmark.h>

#include "benchmarks/game/CrowdedIsland.h"
#include "game/tasks/TaskDialog.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

struct IslandWithHints : CrowdedIsland {
  TaskModule& tasks = GameManager::TaskModule();
};

// Limit: 1 ms.
void AllKindsOfHints(benchmark::State& state) {
  IslandWithHints island;
  TaskHints::Kinds all;
  for (int kind = 1; kind <= int(TaskType::AreaUnlock); ++kind) all.push_back(TaskType(kind));
  for (auto _ : state) island.tasks.CreateTaskByTypes(all);
  state.counters["hints"] = double(island.tasks.TaskConditionInfos.size());
}
BENCHMARK(AllKindsOfHints)->Iterations(200)->Unit(benchmark::kMillisecond);

// Limit: 0.2 ms. The worst frame of a sweep over 60 plots: each harvest asks for new hints, and the server's
// new counts arrive.
void HintsInAHarvestFrame(benchmark::State& state) {
  IslandWithHints island;
  using enum TaskType;
  for (auto _ : state) {
    for (int plot = 0; plot < 60; ++plot)
      island.tasks.AsyncCreateTaskByType({StoreLvUpTip, CargoStoreLvUpTip, NewProduct, NewBuild,
                                          NewBuildComplete, NewProductComplete, NewOrderComplete,
                                          CropTradingAdd, CropFullStashTask});
    island.tasks.ModuleUpdate();
  }
}
BENCHMARK(HintsInAHarvestFrame)->Iterations(200)->Unit(benchmark::kMillisecond);

// Limit: 8 ms.
void OpenWindowOf50Tasks(benchmark::State& state) {
  IslandWithHints island;
  auto& tasks = island.tasks.TypeAcceptedTask;
  const ws::TaskCommonInfo task = tasks.begin()->second;
  for (int id = 1; tasks.size() < 50; ++id) tasks[id] = task;
  for (auto _ : state) {
    TaskDialog::ShowDialog(TaskUiType::DailyTask);
    state.PauseTiming();
    GameManager::UIModule().CloseAllDialogs();
    island.Frame();
    state.ResumeTiming();
  }
}
BENCHMARK(OpenWindowOf50Tasks)->Iterations(50)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
