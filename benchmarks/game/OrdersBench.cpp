// What orders cost: making one up, and the two windows that show them.
#include <benchmark/benchmark.h>

#include "engine/scene/World.h"
#include "engine/ui/Layout.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/PlaneDialog.h"
#include "server/Calendar.h"
#include "server/features/OrderMaker.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// A player of the level with the largest orders, with all buildings.
struct Trader : TestGame {
  Trader() {
    SignUp(28);
    game.Start();
    PlayToHome();
    Play(1);
  }
  server::Player& Player() { return server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())); }
};

// Limit: 50 µs.
void GenerateAnOrder(benchmark::State& state) {
  Trader trader;
  server::Player& player = trader.Player();
  trader.server.realm.Do([&] {
    for (auto _ : state) benchmark::DoNotOptimize(server::OrderMaker(player).Plane());
  });
}
BENCHMARK(GenerateAnOrder)->Unit(benchmark::kMicrosecond)->Iterations(2000);

// Limit: 2 ms.
void RebuildABoardOf12(benchmark::State& state) {
  Trader trader;
  if (GameManager::OrderManager().GetOrderList(OrderType::Plane).size() != 12)
    return state.SkipWithError("not 12 orders");
  PlaneDialog* board = UI::Show<PlaneDialog>({});
  for (auto _ : state) {
    board->Refresh();
    Run::Get<LayoutQueue>().Run();
  }
}
BENCHMARK(RebuildABoardOf12)->Unit(benchmark::kMillisecond)->Iterations(200);

// Limit: 0.2 ms. The frame also updates all components of the island; nothing is painted.
void HarborFrameWithThreeCountdowns(benchmark::State& state) {
  Trader trader;
  trader.server.realm.Do([&] {
    server::Player& player = trader.Player();
    for (int more = 0; more < 2; ++more) server::AddOrder(player, server::OrderMaker(player).Ship());
    for (auto& [id, order] : player.Edit<server::Orders>().all) {
      if (order.type != OrderType::Train) continue;
      server::MakeWait(player, order, server::kHour);
      server::TellOrder(player, order);
    }
  });
  HarborDialog::ShowDialog(HarborPanelType::Self);
  trader.Play(2);
  for (auto _ : state) {
    trader.clock.Step(1. / 60);
    Run::Get<World>().Update();
    Run::Get<World>().LateUpdate();
    Run::Get<LayoutQueue>().Run();
  }
}
BENCHMARK(HarborFrameWithThreeCountdowns)->Unit(benchmark::kMillisecond)->Iterations(2000);

}  // namespace
}  // namespace game
