// The developers' tools on a large island.
#include <benchmark/benchmark.h>

#include "game/devtools/DebugViewModule.h"
#include "game/map/BuildDataManager.h"
#include "tests/TestGame.h"

namespace game {
namespace {

void ThreeThousandBuildingsAreExported(benchmark::State& state) {
  constexpr int kBuildings = 3000;
  TestGame game;
  game.SignUp(12);
  game.game.Start();
  game.PlayToHome();
  auto& map = Run::Get<BuildDataManager>();
  // A copy, not a reference, as the loop below adds to the same map.
  const BuiltConstructionData house = map.builtConstructions.begin()->second;
  const Ref<Construction> object = map.constructions.at(house.uid);
  // Runs until the size is reached, not for a fixed number of turns: emplace leaves a uid that is
  // taken as it is, and the loop moves on to the next. All added entries share one construction
  // object.
  for (Uid uid = 1; std::ssize(map.builtConstructions) < kBuildings; ++uid) {
    map.builtConstructions.emplace(uid, house);
    map.constructions.emplace(uid, object);
  }
  const auto actions = GameManager::DebugViewModule().list;
  // Points into the local copy of the list, which has to live as long as it is used.
  const auto save = std::ranges::find(actions, "TestSaveBuildings", &IADebugItemParent::Name);
  for (auto _ : state) save->OnClickItem("");
}
BENCHMARK(ThreeThousandBuildingsAreExported)->Iterations(50)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
