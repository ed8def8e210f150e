// What the shop's window costs.
#include <benchmark/benchmark.h>

#include "engine/ui/Layout.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/shop/RechargeStoreModule.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// The shop is filled to a fixed size, so the result doesn't hang on how much is on offer to the
// player.
constexpr int kRows = 30, kDailySlots = 12;

// Limit: 10 ms. The shop is opened and turned to each of its pages; nothing is painted.
void OpenTheShop(benchmark::State& state) {
  TestGame test;
  test.SignUp(12);
  test.game.Start();
  test.PlayToHome();
  test.Play(1);
  RechargeStoreModule& module = GameManager::RechargeStoreModule();
  // Copies of the first item fill up the list: with 8 there, 4 are added. It needs at least one
  // item to copy.
  for (int slot = int(module.GemShopItems.size()); slot < kDailySlots; ++slot)
    module.GemShopItems.push_back(module.GemShopItems.front());
  const std::vector<CurrencyOffer> rows(kRows, CurrencyOffer::All().front());
  for (auto _ : state) {
    RechargeStoreDialog* shop = UI::Show<RechargeStoreDialog>({});
    if (!shop) return state.SkipWithError("it didn't open");
    for (const Part<Toggle>& tab : shop->tab) {
      tab->Set(true);
      // The layout runs after each tab, so each page's layout is paid for. Running it once after
      // the loop could skip pages already hidden again.
      Run::Get<LayoutQueue>().Run();
    }
    shop->currencies.Show(rows, &CurrencyOffer::rank, [](CurrencySlot& slot, const CurrencyOffer& offer) {
      slot.SetItemShowInfo(offer);
    });
    Run::Get<LayoutQueue>().Run();
    state.PauseTiming();
    // Closing and the frame after it are untimed; the next pass has to open a new shop.
    shop->Close();
    test.Frame();
    state.ResumeTiming();
  }
}
BENCHMARK(OpenTheShop)->Unit(benchmark::kMillisecond)->Iterations(30);

}  // namespace
}  // namespace game
