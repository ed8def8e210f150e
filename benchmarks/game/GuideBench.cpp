// Scripted tutorials on a crowded island.
#include <benchmark/benchmark.h>

#include "benchmarks/game/CrowdedIsland.h"
#include "engine/scene/World.h"
#include "game/protocol/game/session.pb.h"
#include "game/tasks/tutorial/GuideInfo.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {
namespace {

// A crowded island whose veteran still has every tutorial ahead.
struct UntaughtIsland : CrowdedIsland {
  UntaughtIsland() {
    ws::GetUserAssetResp state;
    for (int guide = 0; guide <= GuideTypeActiveTrading; ++guide) state.add_guidelist()->set_module(guide);
    guides.SetGuideUnDoneList(state);
  }
  GuideModule& guides = GameManager::GuideModule();
};

// Limit: 0.05 ms, for what a running guide adds to a frame.
void RunningGuide(benchmark::State& state) {
  UntaughtIsland island;
  island.guides.PlayGuide(GuideTypeLaborUnion, true);
  island.Play(2);
  auto* step = engine::Run::Get<engine::World>().FindByType<GuideInfo>();
  for (auto _ : state) {
    island.guides.AutoUpdateWithoutDialog();
    step->Update();
    step->LateUpdate();
  }
}
BENCHMARK(RunningGuide)->Unit(benchmark::kMillisecond);

// Limit: 4 ms, from a tap to the next step.
void NextGuideStep(benchmark::State& state) {
  UntaughtIsland island;
  for (auto _ : state) {
    state.PauseTiming();
    island.guides.PlayGuide(GuideTypeLaborUnion, true);
    island.Play(0.5);
    state.ResumeTiming();
    island.guides.PlayNextGuide();
  }
}
BENCHMARK(NextGuideStep)->Iterations(50)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
