// What people cost: finding their ways, a frame with all of them, and their list.
#include <benchmark/benchmark.h>

#include <random>

#include "engine/navigation/Navigation.h"
#include "engine/scene/World.h"
#include "engine/ui/Layout.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/ui/UIModule.h"
#include "server/features/Workers.h"
#include "tests/TestGame.h"
#include "tests/game/npc/Villagers.h"

namespace game {
namespace {

// Across 152 x 152 cells with 2,000 buildings. Limit: 0.5 ms; with a wall in between (1), 2 ms.
void FindAWay(benchmark::State& state) {
  constexpr int kSide = 152;
  engine::Run run;
  NavGround ground{.side = kSide, .open = std::vector<uint8_t>(kSide * kSide, 1)};
  std::mt19937 random(1);
  for (int building = 0; building < 2000; ++building) {
    const size_t x = random() % 50 * 3 + 1, z = random() % 50 * 3 + 1;
    for (const size_t cell : {0, 1, kSide, kSide + 1}) ground.open[x * kSide + z + cell] = 0;
  }
  if (state.range(0)) std::fill_n(ground.open.begin() + 140 * kSide, kSide, 0);
  Navigation& navigation = run.Get<Navigation>();
  navigation.SetGround(ground);
  for (auto _ : state) {
    if (navigation.FindPath({0.5f, 0, 0.5f}, {150.5f, 0, 150.5f}).empty() && !state.range(0))
      return state.SkipWithError("no way");
  }
}
BENCHMARK(FindAWay)->Unit(benchmark::kMillisecond)->Arg(0)->Arg(1);

struct Employer : WithPeople, TestGame {
  Employer() {
    SignUp(28);
    server.realm.Do([&] {
      server::Player& player = server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()));
      for (const NpcDetail& npc : server::RulesOfWorkers().GetNpcAllInfo().npcInfo.npcDetail)
        server::Promote(player, npc.id);
    });
    game.Start();
    PlayToHome();
    Play(5);
  }
};

// Limit: 0.3 ms. All components of the island are updated along with them; nothing is painted.
void FrameWithAllWorkers(benchmark::State& state) {
  Employer employer;
  for (auto _ : state) {
    employer.clock.Step(1. / 60);
    Run::Get<World>().Update();
    Run::Get<World>().LateUpdate();
  }
}
BENCHMARK(FrameWithAllWorkers)->Unit(benchmark::kMillisecond)->Iterations(2000);

// Limit: 8 ms.
void OpenTheListOfWorkers(benchmark::State& state) {
  Employer employer;
  for (auto _ : state) {
    NpcDevelopmentDialog::ShowDialog({}, 0);
    Run::Get<LayoutQueue>().Run();
    state.PauseTiming();
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    employer.Play(0.5);
    state.ResumeTiming();
  }
}
BENCHMARK(OpenTheListOfWorkers)->Unit(benchmark::kMillisecond)->Iterations(30);

}  // namespace
}  // namespace game
