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

// Limit: 50 ms. The server has slept as long as the player, as the game's own one does.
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

}  // namespace
}  // namespace server
