// The values of a mini-game's whole board, and a fight with a fish.
#include <benchmark/benchmark.h>

#include "game/minigames/hub/PlayValues.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/minigames/hub/fishing/Tension.h"
#include "tests/TestGame.h"

namespace game {
namespace {

void MergingTwoHundredValues(benchmark::State& state) {
  PlayPairs values, changes;
  for (int i = 0; i < 200; ++i) {
    values.emplace_back(std::to_string(100'0000 + i), "old");
    // The same 200 keys in the opposite order: for i = 0 the value is 1000000 and the change
    // 1000199. Each change has a value to meet, but hardly ever at a matching position.
    changes.emplace_back(std::to_string(100'0000 + 199 - i), "new");
  }
  for (auto _ : state) PlayValues::MergeInto(values, changes);
}
BENCHMARK(MergingTwoHundredValues)->Unit(benchmark::kMicrosecond);

void AFrameOfAFight(benchmark::State& state) {
  TestGame game;
  game.SignUp(6);
  game.game.Start();
  game.PlayToHome();
  game.Play(1);
  Bobber& bobber = engine::Run::Get<Bobber>();
  bobber.ShowBobber();
  game.Play(3);
  bobber.BtnFunction();
  // The bite has to come before ShowTension(), which is expected to turn it into a fight. The wait
  // is bounded by 120, and without a fight the benchmark reports an error.
  game.PlayUntil([&] { return bobber.GetFishState() == FishState::Bite; }, 120);
  bobber.ShowTension();
  if (bobber.GetFishState() != FishState::Fight) state.SkipWithError("no fish has bitten");
  // Only the tension is updated; the rest of the game stands still meanwhile.
  for (auto _ : state) bobber.GetTension()->Update();
}
BENCHMARK(AFrameOfAFight)->Iterations(20)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
