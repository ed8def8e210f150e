// What time costs the server, with all its features.
#include <benchmark/benchmark.h>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/rules/ItemIds.h"
#include "server/Server.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

struct Deaf : Peer {
  void Send(std::string_view) override {}
  void Close(int) override {}
};

// Limit: 50 ms. The server was asleep all that year too, as the server that a game brings along is.
void EnteringAfterAYear(benchmark::State& state) {
  engine::Run run;
  engine::Clock& clock = engine::Run::Get<engine::Clock>();
  clock.SetUtc(kEpoch);
  Server server;
  int id = 0;
  server.realm.Do([&] {
    id = server.accounts.MakeGuest().player;
    GiveRewards(server.realm.GetPlayer(id), ItemCounts{{game::kExpKey, 20'000}, {game::kWheat, 900}});
  });
  const auto enter = [&] { server.game.Admit(id, ParseTarget("/"), std::make_shared<Deaf>())->Opened(); };
  enter();
  for (auto _ : state) {
    clock.Sleep(365 * kDay);
    enter();
  }
}
BENCHMARK(EnteringAfterAYear)->Unit(benchmark::kMillisecond)->Iterations(12);

// Limit: 2 ms, for all who count deeds: tasks, the season pass, events, achievements, the life tree, mastery.
void CountingAHarvestOf200Plots(benchmark::State& state) {
  engine::Run run;
  engine::Run::Get<engine::Clock>().SetUtc(kEpoch);
  Server server;
  int id = 0;
  server.realm.Do([&] {
    id = server.accounts.MakeGuest().player;
    GiveReward(server.realm.GetPlayer(id), game::kExpKey, 20'000);
  });
  const auto visit = server.game.Admit(id, ParseTarget("/"), std::make_shared<Deaf>());
  visit->Opened();
  for (auto _ : state) {
    server.realm.Do([&] {
      for (int plot = 0; plot < 200; ++plot)
        Did(server.realm.GetPlayer(id), {Verb::Harvested, game::kWheat, 1, game::kPlowland});
    });
  }
}
BENCHMARK(CountingAHarvestOf200Plots)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace server
