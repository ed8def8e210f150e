// What a large market costs.
#include <benchmark/benchmark.h>

#include "engine/platform/Window.h"
#include "engine/render/Painter.h"
#include "engine/ui/Canvas.h"
#include "game/orders/TradeModule.h"
#include "game/orders/TradingDialog.h"
#include "game/rules/ItemIds.h"
#include "server/Calendar.h"
#include "server/features/Market.h"
#include "server/features/MarketTraders.h"
#include "tests/SecondPlayer.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// The caller gives the id, which must be unique on the market. Everything else is the same for
// each listing.
server::Listing Eggs(int id) {
  return {.id = id, .state = server::ListingState::OnSale, .item = kEgg, .count = 5, .price = 100};
}

// Limit: 3 ms of CPU time. The server sends a stall of 100 places while the stall's window is open, and the
// window is painted.
void ShowAStallOf100(benchmark::State& state) {
  TestGame test;
  if (!Run::Get<Window>().Open({.headless = true})) return state.SkipWithError("no way to draw");
  test.SignUp(12);
  test.game.Start();
  test.PlayToHome();
  test.Play(1);
  ws::PushUserTradeInfo stall;
  // The status follows id % 3, so it runs 1, 2, 0 and then 1 again; place 100 gets 1.
  for (int id = 1; id <= 100; ++id) {
    ws::TradeData& place = *stall.add_data()->mutable_usertradedata();
    place.set_id(id);
    place.set_status(id % 3);
    place.set_itemid(kEgg);
    place.set_expenseitemid(kCoinKey);
  }
  TradingDialog* window = UI::Show<TradingDialog>({});
  test.Play(1);
  gl::Framebuffer target({1920, 1080}, gl::Format::Rgba8);
  Painter& painter = Run::Get<Painter>();
  painter.Begin(target, {0, 0, 1920, 1080});
  for (auto _ : state) {
    // End closes the Begin from above the loop or from the pass before, and the End after the loop
    // closes the last one.
    state.PauseTiming();  // the software renderer's share
    painter.End();
    painter.Begin(target, {0, 0, 1920, 1080});
    state.ResumeTiming();
    GameManager::TradeModule().AcceptingPlayerProductInfo(stall);
    Run::Get<Canvases>().Paint(painter);
  }
  painter.End();
  // A window without its places would paint quickly and pass for a good result, so the tenth place
  // has to exist.
  if (!window || !window->own[9]) state.SkipWithError("its places can't be seen");
}
BENCHMARK(ShowAStallOf100)->Unit(benchmark::kMillisecond)->Iterations(500);

struct Fair : TestServer {
  // Each seller offers `listings` things.
  Fair(int sellers, int listings) {
    server.realm.Do([&] {
      for (int i = 0; i < sellers; ++i) {
        server::Player& seller = server.realm.GetPlayer(server.accounts.MakeGuest().player);
        std::vector<server::Listing>& places = seller.Edit<server::Stall>().places;
        // Whatever a new guest already has on its stall goes, so that the market holds exactly
        // sellers times listings.
        places.clear();
        for (int place = 1; place <= listings; ++place) {
          // Ids of different sellers stay apart as long as listings doesn't exceed
          // kPlacesOfAnOwner. The reference is used up within this pass, because the next
          // emplace_back may move the elements.
          server::Listing& listing = places.emplace_back(Eggs(seller.id * game::kPlacesOfAnOwner + place));
          server::AwaitBuyer(seller, listing);
          server::PutAdvert(server.realm, listing, server::Now() + server::kHour);
        }
      }
    });
  }
};

// Limit: 2 ms.
void AdvertsAmong10000(benchmark::State& state) {
  Fair fair(100, 100);
  SecondPlayer anna(fair.server, 12);
  for (auto _ : state)
    if (anna.game.Ask("trade.world", ws::WorldTradeReq()).As<ws::WorldTradeResp>().data_size() != 20)
      return state.SkipWithError("there are too few");
}
BENCHMARK(AdvertsAmong10000)->Unit(benchmark::kMillisecond)->Iterations(500);

// Limit: 1 ms.
void ASecondWith1000Listings(benchmark::State& state) {
  Fair fair(250, 4);
  SecondPlayer anna(fair.server, 12);
  // The first update after the stalls are filled stays outside the timing.
  fair.server.Update();
  for (auto _ : state) {
    fair.clock.Step(1);  // no buyer comes in the first hour
    fair.server.Update();
  }
}
// The 500 passes move the clock by 500 seconds, inside the 3,600 of the hour without buyers. More
// than 3,600 passes would let purchases into the result.
BENCHMARK(ASecondWith1000Listings)->Unit(benchmark::kMillisecond)->Iterations(500);

}  // namespace
}  // namespace game
