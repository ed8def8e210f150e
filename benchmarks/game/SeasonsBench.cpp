// What the season pass and its buffs cost the game.
#include <benchmark/benchmark.h>

#include "engine/ui/ListView.h"
#include "game/events/BuffModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/pass/GoldenPassDialog.h"
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// A player in the game with a bought pass of the given number of levels. The pass is handed to the
// module as a message built here, so its length doesn't depend on the server's own tables.
struct Season : TestGame {
  explicit Season(int levels) {
    SignUp(12);
    game.Start();
    PlayToHome();
    Play(2);
    ws::BpPushInfo info({.isbuy = true});
    for (int level = 1; level <= levels; ++level) {
      ws::BpRewardConfig& row = *info.mutable_bpconfig()->mutable_detail()->add_rewardconfig();
      row.set_index(level);
      // Points grow by 40 a level: level 3 needs 120 and level 100 needs 4,000. Both reward lists
      // get one entry, with as many coins as the level's number.
      row.set_needpoints(level * 40);
      for (auto* list : {row.mutable_freerewardlist(), row.mutable_paidrewardlist()}) {
        list->Add()->set_itemid(kCoinKey);
        list->Mutable(0)->set_itemcnt(level);
      }
    }
    GameManager::GoldenPassModule().OnBpPushInfo(info);
  }
};

// Limit: 8 ms, with the window around it.
void OpeningTheRewardsOf100Levels(benchmark::State& state) {
  Season season(100);
  for (auto _ : state) {
    if (!UI::Show<GoldenPassDialog>({GoldenPassType::Reward, 50})) return state.SkipWithError("it is closed");
    state.PauseTiming();
    // The window is closed and a second played outside the timing, so that the next pass opens it
    // again.
    GameManager::UIModule().CloseAllDialogs();
    season.Play(1);
    state.ResumeTiming();
  }
}
BENCHMARK(OpeningTheRewardsOf100Levels)->Unit(benchmark::kMillisecond)->Iterations(20);

// Limit: 1 ms a frame, a new level in each.
void ScrollingTheRewardsOf100Levels(benchmark::State& state) {
  Season season(100);
  auto* dialog = UI::Show<GoldenPassDialog>({GoldenPassType::Reward, 1});
  season.Play(1);
  ListView& levels = *dialog->rewardPanel->levels;
  // Each pass moves on by one cell, up to 89 cells, and the ninetieth jumps back to offset 0. The
  // offset thus stays short of the end of the 100 levels.
  for (int level = 0; auto _ : state) levels.SetOffset({float(++level % 90) * levels.cell.x, 0});
}
BENCHMARK(ScrollingTheRewardsOf100Levels)->Unit(benchmark::kMicrosecond);

// Limit: 100 ns, without an allocation: every crop asks.
void TimeOfACropWith20Buffs(benchmark::State& state) {
  Season season(1);
  ws::PushBuffInfoAll all;
  for (int number = 0; number < 20; ++number) {
    ws::Buff& buff = *all.add_buffall();
    buff.set_bufftype(int(BuffType::CropSpeedUp));
    buff.set_val(1);
    // The targets are twenty ids in a row from kWheat on, so just the first buff is for wheat and
    // the lookup has nineteen others to tell apart from it.
    buff.add_bufftargets(kWheat + number);
  }
  const BuffModule& buffs = GameManager::BuffModule();
  GameManager::BuffModule().GetPushBuffInfoAll(all);
  for (auto _ : state) benchmark::DoNotOptimize(buffs.GetItemProductTime(kWheat));
}
BENCHMARK(TimeOfACropWith20Buffs)->Unit(benchmark::kNanosecond);

}  // namespace
}  // namespace game
