// Scripted tutorials on a crowded island.
#include <benchmark/benchmark.h>

#include "engine/scene/World.h"
#include "game/map/BuildDataManager.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/tasks/tutorial/GuideInfo.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// A veteran with decorations up to 2,000 buildings, who has every tutorial before them.
struct UntaughtIsland : TestGame {
  UntaughtIsland() {
    SignUp(28);
    game.Start();
    PlayToHome();
    Play(2);
    auto& units = engine::Run::Get<BuildDataManager>().builtConstructions;
    for (Uid uid = 1; units.size() < 2000; ++uid)
      units[uid] = {.uid = uid, .unitId = kTree, .buildState = BuildState::BuildComplete};
    ws::GetUserAssetResp state;
    for (int guide = 0; guide <= GuideTypeActiveTrading; ++guide) state.add_guidelist()->set_module(guide);
    guides.SetGuideUnDoneList(state);
  }
  GuideModule& guides = GameManager::GuideModule();
};

// What a running guide adds to a frame. Within 0.05 ms.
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

// From a tap to the next step. Within 4 ms.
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
