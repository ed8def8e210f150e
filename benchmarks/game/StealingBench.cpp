// Raccoons and nets on islands with a thousand fields.
#include <benchmark/benchmark.h>

#include <chrono>

#include "game/rules/ItemIds.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Soil.h"
#include "game/social/PropItemModule.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "server/Calendar.h"
#include "server/features/Defences.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/neighbours/Habits.h"
#include "tests/SecondPlayer.h"
#include "tests/TestGame.h"

namespace game {
namespace {

constexpr int kFields = 1000, kNet = 116;

// The mean wall-clock time over 200 frames, which evens out single slow ones.
double MillisecondsAFrame(TestGame& game) {
  constexpr int kFrames = 200;
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < kFrames; ++i) game.Frame();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() /
         kFrames;
}

// Limit: 0.1 ms, for what nets and raccoons add to a frame. On a visit the clouds wait a frame for each net,
// which may take 2 ms.
void AFrameWithAThousandNetsAndTwentyRaccoons(benchmark::State& state) {
  TestGame game;
  game.SignUp(12);
  game.game.Start();
  game.PlayToHome();
  game.Play(3);
  std::vector<Soil*> plots;
  for (int i = 0; i < kFields; ++i) {
    // Forty plots to a row, two units apart, in 25 rows: plot 41 stands at x = 2, z = 2.
    Construction* plot = Construction::CreateBuildMode(kPlowland, Vec3(i % 40 * 2, 0, i / 40 * 2));
    // The thefts below find their plots by this number: theft i names i + 1.
    plot->uid = i + 1;
    plots.push_back(plot->object->Get<Soil>());
  }
  for (auto _ : state) {
    game.Play(2);
    // Taken with the thousand plots already standing, so the difference further down leaves their
    // own cost out.
    const double before = MillisecondsAFrame(game);
    // Nets and thefts end a day from now, so that none runs out while the frames are measured.
    const ws::PropsInfo net({.propsid = kNet, .endtime = server::Now() + server::kDay, .leftdefense = 1});
    const auto start = std::chrono::steady_clock::now();
    for (Soil* plot : plots) GameManager::PropItemModule().AddPropItem(*plot, net);
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    state.counters["net_ms"] = took.count() / kFields;
    ws::NpcStealData theft;
    theft.set_itemid(kWheat);
    theft.set_endtime(server::Now() + server::kDay);
    for (int i = 0; i < 20; ++i) {
      theft.set_targetid(i + 1);
      CropStealingNpc::CreateCropStealingNpcObject(*plots[size_t(i)]->object, theft, false);
    }
    game.Play(2);
    // The limit is for this counter. The benchmark's own time also holds the seconds played and
    // both measurements.
    state.counters["added_ms"] = MillisecondsAFrame(game) - before;
  }
}
// One pass only: in a second one the nets and raccoons of the first would already be in the
// baseline.
BENCHMARK(AFrameWithAThousandNetsAndTwentyRaccoons)->Iterations(1)->Unit(benchmark::kMillisecond);

// Limit: 5 ms.
void ATheftFromAThousandFields(benchmark::State& state) {
  TestServer test;
  SecondPlayer thief(test.server, 12), victim(test.server, 8);
  server::QuietenNeighbours(test.server.realm);
  victim.Leave();
  test.Play(2);
  ws::NpcStealReq request;
  request.set_npcid(1);
  request.set_itemid(kWheat);
  request.set_touserid(victim.id);
  test.server.realm.Do([&] {
    auto& island = victim.player.Edit<server::Island>();
    // The fields take the next free ids, so lastId names the last one afterwards. That field alone
    // is given a ripe crop here, and it is the one to be robbed.
    for (int i = 0; i < kFields; ++i)
      island.buildings[++island.lastId] = {.unit = kPlowland, .cell = {i % 40, 0, i / 40}};
    auto& crop = server::EditProduct(victim.player, island.lastId).output.front();
    crop.itemId = kWheat;
    crop.state = SlotStatus::Complete;
    // The ids are known only once the fields exist, which is why the request is completed inside
    // the lambda.
    request.set_targetid(island.lastId);
    request.set_productid(crop.productId);
  });
  const ws::NpcStealRecallReq recall({.npcid = 1});
  for (auto _ : state) {
    if (thief.game.Ask("npc.steal.apply", request).code != 0) state.SkipWithError("refused");
    state.PauseTiming();
    // The same raccoon is called back outside the timing, so that it can be sent to the same field
    // again in the next pass.
    thief.game.Ask("npc.steal.recall", recall);
    state.ResumeTiming();
  }
}
BENCHMARK(ATheftFromAThousandFields)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
