// What people cost: finding their ways, a frame with all of them, and their list.
#include <benchmark/benchmark.h>

#include <random>

#include "engine/animation/Tweens.h"
#include "engine/core/Scheduler.h"
#include "engine/navigation/Navigation.h"
#include "engine/scene/World.h"
#include "engine/ui/Layout.h"
#include "game/art/ModelView.h"
#include "game/npc/NpcModule.h"
#include "game/npc/stamina/NpcRobots.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/scene/world/Soil.h"
#include "game/ui/UIModule.h"
#include "server/features/Workers.h"
#include "tests/TestGame.h"
#include "tests/game/npc/Villagers.h"

namespace game {
namespace {

// Limit: 0.5 ms, across 152 x 152 cells with 2,000 buildings; 2 ms with a wall in between (1).
void FindAWay(benchmark::State& state) {
  // The way leads across rows and columns of this square: cell (x, z) is number x * kSide + z, and
  // 1 means open.
  constexpr int kSide = 152;
  engine::Run run;
  NavGround ground{.side = kSide, .open = std::vector<uint8_t>(kSide * kSide, 1)};
  std::mt19937 random(1);
  // Each building blocks 2 x 2 cells that begin at 1, 4, ... 148, so every third row and column
  // stays open and some way through is left whatever is drawn. The same place may be drawn twice.
  // The fixed seed gives each run the same ground.
  for (int building = 0; building < 2000; ++building) {
    const size_t x = random() % 50 * 3 + 1, z = random() % 50 * 3 + 1;
    for (const size_t cell : {0, 1, kSide, kSide + 1}) ground.open[x * kSide + z + cell] = 0;
  }
  // Closes row 140 from edge to edge, between the start and the goal. The search then finds
  // nothing, which is why an empty path is an error only without the wall.
  if (state.range(0)) std::fill_n(ground.open.begin() + 140 * kSide, kSide, 0);
  Navigation& navigation = run.Get<Navigation>();
  navigation.SetGround(ground);
  for (auto _ : state) {
    if (navigation.FindPath({0.5f, 0, 0.5f}, {150.5f, 0, 150.5f}).empty() && !state.range(0))
      return state.SkipWithError("no way");
  }
}
BENCHMARK(FindAWay)->Unit(benchmark::kMillisecond)->Arg(0)->Arg(1);

// The promotions happen on the server before the game starts. All of it runs in the constructor,
// ahead of the measured loops.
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

// Robots go their rounds through all fields, one half in the air and the other on foot.
void SendOut(int robots) {
  // Needs at least one field, as the start is picked by a remainder: with 4 fields, robot 5 starts
  // at field 1.
  Object* people = GameManager::InitGameModule().npcParent;
  const std::vector<Soil*> fields = Soil::GetSoils();
  for (int i = 0; i < robots; ++i) {
    NpcRobot* robot = nullptr;
    if (i % 2 == 0)
      robot = ModelView::Make("drone", people)->Add<NpcFlyingRobot>();
    else
      robot = ModelView::Make("walking_robot", people)->Add<NpcFeedWalkRobot>();
    for (const Soil* field : fields) robot->SetEffectBuildData(*field->object->Get<Construction>());
    robot->Launch(*fields[size_t(i) % fields.size()]->object);
  }
}

// Limit: 0.3 ms, for 30 people and 10 robots. The frame also updates all components of the island; nothing is
// painted.
void FrameWithPeopleAndRobots(benchmark::State& state) {
  constexpr int kPeople = 30, kRobots = 10;
  Employer employer;
  NpcModule& people = GameManager::NPCModule();
  // Fills up to 30 with copies of one villager, each under its own number: from 12 configured
  // people on, they are 112 to 129.
  for (int guest = people.NpcConfig().npclist_size(); guest < kPeople; ++guest) {
    ws::Npc villager = *people.GetNpcConfig(1);
    villager.set_id(std::to_string(100 + guest));
    people.CreateNpcPrefab(villager, false);
  }
  SendOut(kRobots);
  employer.Play(2);
  if (GameManager::InitGameModule().npcParent->Children().Count() < kPeople + kRobots)
    return state.SkipWithError("somebody is missing");
  // The same order as in Engine::Step, without window, input, network, physics and sound.
  for (auto _ : state) {
    employer.clock.Step(1. / 60);
    Run::Get<World>().Update();
    Run::Get<Scheduler>().Step();
    Run::Get<Tweens>().Step();
    Run::Get<World>().LateUpdate();
  }
}
// A fixed count, so that each run plays the same stretch: 2,000 frames are about 33 seconds of the
// game.
BENCHMARK(FrameWithPeopleAndRobots)->Unit(benchmark::kMillisecond)->Iterations(2000);

// Limit: 8 ms.
void OpenTheListOfWorkers(benchmark::State& state) {
  Employer employer;
  for (auto _ : state) {
    NpcDevelopmentDialog::ShowDialog({}, 0);
    Run::Get<LayoutQueue>().Run();
    // Closing the list and the half second after it aren't measured, but each round needs them to
    // open the list anew.
    state.PauseTiming();
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    employer.Play(0.5);
    state.ResumeTiming();
  }
}
BENCHMARK(OpenTheListOfWorkers)->Unit(benchmark::kMillisecond)->Iterations(30);

}  // namespace
}  // namespace game
