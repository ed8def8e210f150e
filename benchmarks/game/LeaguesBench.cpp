// A ranking with many rivals, and what the leagues cost each frame.
#include <benchmark/benchmark.h>

#include "game/events/LeagueMatchModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "server/Deeds.h"
#include "server/features/Leagues.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Limit: 2 ms.
void RankingAmongTenThousandRivals(benchmark::State& state) {
  TestGame test;
  test.SignUp(14);
  server::Realm& realm = test.server.realm;
  realm.Shared<server::LeagueCrowd>().rivals = 10'000;
  server::Player& player = realm.GetPlayer(std::stoi(LoginHelper::GetUserId()));
  realm.Do([&] { server::Did(player, {server::Verb::Delivered, kWheat, 500, kFreightStation}); });
  const ws::GetPersonalLeagueRankReq request({.leaguetype = int(LeagueMatchType::Order)});
  const auto ask = [&] { realm.Do([&] { test.server.game.Perform(player, "activity.league.info", request); }); };
  ask();
  for (auto _ : state) {
    test.clock.Sleep(0.1);  // the server refuses whoever asks without a pause
    ask();
  }
}
BENCHMARK(RankingAmongTenThousandRivals)->Unit(benchmark::kMillisecond);

// Limit: 1 µs, for the ends of all seasons and the bubble over the clans' hall.
void WatchingTheSeasonsForAFrame(benchmark::State& state) {
  TestGame test;
  test.SignUp(14);
  test.game.Start();
  test.PlayToHome();
  test.Play(2);
  for (auto _ : state) GameManager::BuildTimeManager().UpdateAction.Raise();
}
BENCHMARK(WatchingTheSeasonsForAFrame)->Unit(benchmark::kNanosecond);

}  // namespace
}  // namespace game
