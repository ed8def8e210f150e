// All that there is at once: a player of level 30 with 30 people on the island, with tasks and events under
// way and a clan that never stops talking. Nothing is drawn. What the server does isn't counted, nor what
// else runs on the machine.
#include <benchmark/benchmark.h>

#include "benchmarks/Measure.h"
#include "engine/core/Random.h"
#include "game/npc/NpcModule.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"
#include "tests/Monkey.h"
#include "tests/game/npc/Villagers.h"

namespace game {
namespace {

constexpr int kPeople = 30, kClan = 1;
constexpr double kFrame = 1. / 60, kBetweenWords = 2;
constexpr double kLongFrame = 8;  // milliseconds

struct BusyIsland : WithPeople, TestGame {
  BusyIsland() {
    engine::Run::Get<Random>().seed(1);
    SignUp(30);
    id = std::stoi(LoginHelper::GetUserId());
    server.realm.Do([&] {
      server::Group clan = *server::FindGroup(server.realm, kClan);
      server::Admit(server.realm, clan, id);
    });
    game.Start();
    isHome = PlayToHome();
    Play(3);
    NpcModule& people = GameManager::NPCModule();
    const int invited = kPeople - GameManager::InitGameModule().npcParent->Children().Count();
    for (int guest = 0; guest < invited; ++guest) {
      ws::Npc villager = *people.GetNpcConfig(1);
      villager.set_id(std::to_string(100 + guest));
      people.CreateNpcPrefab(villager, false);
    }
    Play(3);
  }

  // Plays one frame. Returns the time that the client took for it.
  double TimedFrame() {
    if (clock.RealTime() > nextWord) {
      nextWord = clock.RealTime() + kBetweenWords;
      server.realm.Do([&] {
        const server::Group clan = *server::FindGroup(server.realm, kClan);
        server::PostToGroup(server.realm, clan.owner, clan, "Who has some wheat left?");
      });
    }
    server.Update();
    web.Settle(engine::Network::Get());
    const double before = WorkMilliseconds();
    engine::Run::Get<engine::Engine>().Step(kFrame);
    return WorkMilliseconds() - before;
  }

  bool isHome = false;
  int id = 0;
  double nextWord = 0;
};

// Limits: 0.5 ms, and 150 MB with the server.
void FrameOfBusyIsland(benchmark::State& state) {
  BusyIsland island;
  if (!island.isHome) return state.SkipWithError("no island");
  double slowest = 0;
  for (auto _ : state) {
    const double took = island.TimedFrame();
    slowest = std::max(slowest, took);
    state.SetIterationTime(took / 1000);
  }
  state.counters["slowest ms"] = slowest;
  state.counters["MB"] = Megabytes();
}
BENCHMARK(FrameOfBusyIsland)->UseManualTime()->Iterations(60 * 60)->Unit(benchmark::kMillisecond);

// Ten minutes in which whatever the game has is opened, touched and closed. Limit for each frame: 8 ms.
void TenMinutesOfPlay(benchmark::State& state) {
  BusyIsland island;
  if (!island.isHome) return state.SkipWithError("no island");
  std::vector<double> frames;
  std::map<std::string, double> longOnes;
  Monkey* player = nullptr;
  Person person([&](double seconds) {
    for (double played = 0; played < seconds - kFrame / 2; played += kFrame) {
      const double took = frames.emplace_back(island.TimedFrame());
      if (took > kLongFrame && player) longOnes[player->Diary()] = took;
    }
  });
  Monkey monkey(island, person, unsigned(state.range(0)), false);
  player = &monkey;
  for (auto _ : state) {
    while (frames.size() < 600 / kFrame) monkey.Step();
  }
  double sum = 0;
  for (const double took : frames) sum += took;
  state.counters["ms"] = sum / double(frames.size());
  state.counters["slowest ms"] = std::ranges::max(frames);
  state.counters["long frames"] = double(longOnes.size());
  if (!std::getenv("LONG_FRAMES")) return;
  for (const auto& [diary, took] : longOnes) {
    const size_t last = diary.find_last_of('\n', diary.size() - 2);
    fmt::print("{:6.1f} ms {}", took, diary.substr(last + 1));
  }
}
BENCHMARK(TenMinutesOfPlay)->Arg(1)->Arg(2)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
