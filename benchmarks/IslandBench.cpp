// A large island: 3,000 constructions, 1,000 crops and 10,000 tiles.
#include <benchmark/benchmark.h>

#include "game/pch.h"

#include <chrono>

#include "benchmarks/Measure.h"
#include "engine/platform/Input.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/edit/BatchEdit.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Tile.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/Situation.h"
#include "game/social/VisitHomeModule.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Production.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Of the 3,000 constructions, the first 1,000 are the crops.
constexpr int kConstructions = 3000, kCrops = 1000, kTiles = 10'000, kBrickRoad = 101;
constexpr int kBuildings[] = {kFarmhouse, kBakery, kTree, kTree, kTree, kTree, kTree, kTree};

// Changes the server's state directly, so callers run it inside realm.Do, and before the game that
// is to see the island asks for it.
void Fill(server::Player& player) {
  auto& island = player.Edit<server::Island>();
  for (const auto& area : engine::Run::Get<server::Content>().layout.lockRegionConfig.detailList)
    island.areas[area.regionId].isLand = true;
  island.buildings.clear();  // the village's buildings would stand on the same cells
  for (int i = 0; i < kConstructions; ++i) {
    // Farmland in the middle, everything else over the whole map.
    const bool isPlot = i < kCrops;
    // Rows of 74, two cells apart in x and three in z: i = 75 gives 150 % 148 = 2 and 150 / 148 =
    // 1, so the cell (4, 0, 5).
    const IVec3 cell(2 + i * 2 % 148, 0, 2 + i * 2 / 148 * 3);
    // Raises lastId first, so that it names this building in the lines below. Of every eight
    // buildings that aren't plots, one is a farmhouse, one a bakery and six are trees.
    island.buildings[++island.lastId] = {.unit = isPlot ? kPlowland : kBuildings[i % std::size(kBuildings)],
                                         .cell = cell};
    if (!isPlot) continue;
    ProductSlot& slot = server::EditProduct(player, island.lastId).output.front();
    slot.itemId = kWheat;
    slot.state = SlotStatus::InProduct;
    // A day ahead, so that the wheat is still growing while the island is measured.
    slot.finishTime = int64_t(engine::Run::Get<engine::Clock>().Utc()) + 86'400;
  }
  // 150 tiles to a row, from x = 1 to 150 and z = 1 to 67: i = 151 lies at (2, 0, 2).
  for (int i = 0; i < kTiles; ++i) island.floors[Tile::Id({1 + i % 150, 0, 1 + i / 150}, 0)] = kBrickRoad;
}

// The machine's time: the game's clock only counts frames.
double Milliseconds() {
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
      .count();
}

// A game that has loaded the filled island. The player must be signed up before the island is
// filled, as the user id comes from there, and it is filled before the game starts.
struct LargeIsland : TestGame {
  LargeIsland() {
    SignUp();
    server.realm.Do([&] { Fill(server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()))); });
    game.Start();
    PlayUntil([] { return engine::Run::Get<Situation>().isOnGetUserAssets; });
    // Signing in and waiting for the player's state come before this and don't count.
    const auto start = std::chrono::steady_clock::now();
    // Gives up after the limit of 600 and leaves isShown false, instead of waiting forever. The
    // Play(1) that follows is part of the measured time.
    isShown = PlayUntil([] { return GameManager::InitGameModule().isLoadCompleted; }, 600);
    Play(1);
    secondsToShow = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  }
  bool isShown = false;
  double secondsToShow = 0;
};

// From the login state to the island with everything on it, without drawing.
void LoginStateToIsland(benchmark::State& state) {
  for (auto _ : state) {
    // Built anew in the loop, since the constructor itself is what is measured. It hands over its
    // own time, which only counts because of UseManualTime below.
    const LargeIsland island;
    if (!island.isShown) state.SkipWithError("no island");
    state.SetIterationTime(island.secondsToShow);
    state.counters["MB"] = Megabytes();
    state.counters["objects"] = double(engine::Run::Get<BuildDataManager>().constructions.size());
  }
}
BENCHMARK(LoginStateToIsland)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// A frame in which nothing happens on the island.
void FrameOfLargeIsland(benchmark::State& state) {
  LargeIsland island;
  for (auto _ : state) engine::Run::Get<engine::Engine>().Step(1.0 / 60);
}
BENCHMARK(FrameOfLargeIsland)->Unit(benchmark::kMillisecond);

// Storing everything takes several frames, which are measured together. The way back is measured by itself.
void StashAllAndRollBack(benchmark::State& state) {
  LargeIsland island;
  auto& batch = engine::Run::Get<BatchEdit>();
  for (auto _ : state) {
    const double start = Milliseconds();
    batch.SyncBuiltConstructionDic();
    for (const BuildingType type : BatchEdit::kTmpBuildingTypes) batch.StoreAll(type);
    // Always 45 frames, so "stash ms" includes those left over when the storing ends sooner.
    for (int frame = 0; frame < 45; ++frame) engine::Run::Get<engine::Engine>().Step(1.0 / 60);
    const double stashed = Milliseconds();
    // Counts the plots, of which there must be at least as many as crops. Otherwise the way back
    // would have less to restore and its time would mean little.
    if (std::ssize(batch.Stash(BuildingType::Till)) < kCrops) state.SkipWithError("not all was stashed");
    batch.ResetConstructionData();
    engine::Run::Get<engine::Engine>().Step(1.0 / 60);
    state.counters["stash ms"] = stashed - start;
    state.counters["rollback ms"] = Milliseconds() - stashed;
  }
}
BENCHMARK(StashAllAndRollBack)->Iterations(1)->Unit(benchmark::kMillisecond);

// There and back from a small island, by the slowest frame of each way. The server's share isn't counted.
void VisitToLargeIsland(benchmark::State& state) {
  TestGame test;
  test.SignUp(3);  // from that level on they visit others
  // The host is another guest of the same server, whose island is filled before the visitor's game
  // starts.
  ws::UserInfo host;
  test.server.realm.Do([&] {
    const int id = test.server.accounts.MakeGuest().player;
    Fill(test.server.realm.GetPlayer(id));
    host.set_userid(std::to_string(id));
  });
  test.game.Start();
  test.PlayToHome();
  // The server and the network have their turn before the clock is read, so only the engine's step
  // counts. It is measured in processor time of this thread.
  const auto slowestFrame = [&](int frames) {
    double slowest = 0;
    while (frames-- > 0) {
      test.server.Update();
      test.web.Settle(engine::Network::Get());
      const double before = WorkMilliseconds();
      engine::Run::Get<engine::Engine>().Step(1.0 / 60);
      slowest = std::max(slowest, WorkMilliseconds() - before);
    }
    return slowest;
  };
  VisitHomeModule& visit = GameManager::VisitHomeModule();
  for (auto _ : state) {
    visit.CallOnPerson(host);
    // These 600 frames are also what carries the visit out, so whether it worked can only be asked
    // afterwards.
    state.counters["there ms"] = slowestFrame(600);
    if (!visit.IsVisitingFriend()) state.SkipWithError("no visit");
    // The task isn't awaited: it goes on during the 200 frames measured next.
    Forget(visit.ExitPerson());
    state.counters["back ms"] = slowestFrame(200);
  }
}
BENCHMARK(VisitToLargeIsland)->Iterations(1)->Unit(benchmark::kMillisecond);

void FrameOfWalking(benchmark::State& state) {
  LargeIsland island;
  engine::Run::Get<TheUI>().GetPanel("ThirdPersonUI");
  island.Play(2);
  // No release follows, so the key stays down for all measured frames.
  engine::Run::Get<Input>().Push(InputEvent::Press(Key::W, true));
  for (auto _ : state) engine::Run::Get<engine::Engine>().Step(1.0 / 60);
}
BENCHMARK(FrameOfWalking)->Unit(benchmark::kMillisecond);

void Footprint(benchmark::State& state) {
  LargeIsland island;
  const auto& placement = engine::Run::Get<Placement>();
  int i = 0;
  for (auto _ : state) {
    ++i;
    // Cell and last argument change with each call, so that no single case is measured: i = 41
    // asks for (32, 0, 46) and 1. The combinations repeat after 1,480 calls.
    benchmark::DoNotOptimize(placement.CheckBuildIsOverLay(kFarmhouse, {31 + i % 40, 0, 42 + i % 37}, i & 3));
  }
}
BENCHMARK(Footprint);

}  // namespace
}  // namespace game
