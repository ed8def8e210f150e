// The server by itself, with many players.
#include <benchmark/benchmark.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/protocol/game/events.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/features/Items.h"
#include "server/neighbours/Habits.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"

namespace server {
namespace {

struct Town {
  Town() { clock.SetUtc(1'700'000'000); }
  void AddPeople(int count) {
    while (count-- > 0) SecondPlayer{server};
  }
  void MeetNeighbours() {
    for (const Neighbour& neighbour : AllNeighbours()) server.realm.GetPlayer(neighbour.id);
  }

  engine::Run run;
  engine::LogCapture log;
  engine::Clock& clock = engine::Run::Get<engine::Clock>();
  // On disk, as a real server: in memory, each change would take longer the more the server keeps.
  const TempFolder folder;
  Server server{static_cast<std::string>(folder) + "/server.db"};
};

// A request that changes something and leads to messages: a sale from the barn.
void RequestAmong1000Players(benchmark::State& state) {
  Town town;
  town.AddPeople(999);
  SecondPlayer seller(town.server);
  town.server.realm.Do([&] { GiveItems(seller.player, {{game::kWheat, 50}}); });
  const ws::SellStoreItemsReq sale({.itemid = game::kWheat, .number = 1});
  for (auto _ : state) {
    if (seller.game.Ask("building.store.sell", sale).code != 0) return state.SkipWithError("refused");
    state.PauseTiming();
    town.server.realm.Do([&] { GiveItems(seller.player, {{game::kWheat, 1}}); });
    seller.game.Pushes().clear();
    state.ResumeTiming();
  }
}
BENCHMARK(RequestAmong1000Players)->Iterations(1000)->Unit(benchmark::kMillisecond);

void SignUpAmong1000Players(benchmark::State& state) {
  Town town;
  town.AddPeople(1000);
  for (auto _ : state) town.server.realm.Do([&] { town.server.accounts.MakeGuest(); });
}
BENCHMARK(SignUpAmong1000Players)->Iterations(200)->Unit(benchmark::kMillisecond);

// One player is there, of a level at which all habits count.
void IdleSecondWithAllNeighbours(benchmark::State& state) {
  Town town;
  town.MeetNeighbours();
  SecondPlayer player(town.server, 20);
  for (auto _ : state) {
    town.clock.Sleep(1);
    town.server.Update();
  }
}
BENCHMARK(IdleSecondWithAllNeighbours)->Iterations(3600)->Unit(benchmark::kMillisecond);

// Limit: 100 ms, the longest that anybody waits for an answer. All are there when the week ends, and have
// played in the leagues.
void MondayMidnightWith1000Players(benchmark::State& state) {
  Town town;
  const int64_t midnight = kWeeks.End(kWeeks.Current());
  town.clock.SetUtc(double(midnight - 20));
  std::vector<std::unique_ptr<SecondPlayer>> players;
  for (int i = 0; i < 1000; ++i) {
    SecondPlayer& player = *players.emplace_back(std::make_unique<SecondPlayer>(town.server));
    town.server.realm.Do([&] {
      GiveItems(player.player, {{game::kExpKey, 5'000}});
      for (const int where : {game::kFreightStation, game::kHarbor})
        Did(player.player, {Verb::Delivered, game::kWheat, 100 + i, where});
    });
    player.game.Pushes().clear();
  }
  town.server.Update();
  town.clock.SetWatch([] { return double(clock()) / CLOCKS_PER_SEC; });

  double longest = 0;
  for (auto _ : state) {
    town.clock.SetUtc(double(midnight));
    // Each player makes one request while the day begins for all.
    for (const auto& player : players) {
      const double start = town.clock.Watch();
      town.server.Update();
      player->game.Ask("activity.league.info", ws::GetPersonalLeagueRankReq());
      longest = std::max(longest, town.clock.Watch() - start);
      player->game.Pushes().clear();
      town.clock.Sleep(0.01);
    }
  }
  state.counters["longest wait in ms"] = longest * 1000;
}
BENCHMARK(MondayMidnightWith1000Players)->Iterations(1)->Unit(benchmark::kMillisecond);

void NeighboursMoveIn(benchmark::State& state) {
  Town town;
  auto next = AllNeighbours().begin();
  for (auto _ : state) town.server.realm.GetPlayer(next++->id);
}
BENCHMARK(NeighboursMoveIn)->Iterations(30)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace server
