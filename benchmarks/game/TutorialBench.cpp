// The tutorials on a crowded island: a frame while one is shown, the search for the one that is due, and the
// step to the next template.
#include <benchmark/benchmark.h>

#include "benchmarks/game/CrowdedIsland.h"
#include "engine/scene/World.h"
#include "game/protocol/game/session.pb.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideInfo.h"
#include "game/tasks/tutorial/NewGuideModule.h"

namespace game {
namespace {

// All tutorials but one are still ahead of the player, who has 2,000 buildings.
struct Learning : CrowdedIsland {
  Learning() : CrowdedIsland(20) {
    ws::GetUserAssetResp state;
    for (int guide = 0; guide <= GuideTypeActiveTrading; ++guide)
      if (guide != GuideTypeAreaComTenement) state.add_guidelist()->set_module(guide);
    GameManager::GuideModule().SetGuideUnDoneList(state);
  }
  NewGuideModule& guides = GameManager::NewGuideModule();
};

// Limit: 0.05 ms for fifteen frames. In one of them the tutorial looks at what is in sight.
void FifteenFramesOfATutorial(benchmark::State& state) {
  Learning player;
  player.guides.TriggerUiGuide(GuideTypeForBuildLandNew);
  player.Play(1);
  auto* shown = Run::Get<World>().FindByType<NewGuideInfo>();
  for (auto _ : state) {
    shown->Look();
    for (int frame = 0; frame < 15; ++frame) {
      shown->Update();
      shown->LateUpdate();
    }
  }
}
BENCHMARK(FifteenFramesOfATutorial)->Iterations(500)->Unit(benchmark::kMillisecond);

// Limit: 0.5 ms.
void FindTheTutorialThatIsDue(benchmark::State& state) {
  Learning player;
  for (auto _ : state) {
    benchmark::DoNotOptimize(player.guides.AutoPlayGuide());
    state.PauseTiming();
    player.Frame();
    state.ResumeTiming();
  }
}
BENCHMARK(FindTheTutorialThatIsDue)->Iterations(200)->Unit(benchmark::kMillisecond);

// Limit: 4 ms.
void TheNextStepOfATutorial(benchmark::State& state) {
  Learning player;
  for (auto _ : state) {
    state.PauseTiming();
    player.guides.TriggerUiGuide(GuideTypeForBuildLandNew);
    player.Frame();
    state.ResumeTiming();
    player.guides.TriggerNextUiGuide(GuideTypeForBuildLandNew);
  }
}
BENCHMARK(TheNextStepOfATutorial)->Iterations(100)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
