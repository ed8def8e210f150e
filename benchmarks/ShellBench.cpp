// The messages of the game server, and a frame of the game without its scenes.
#include <benchmark/benchmark.h>

#include "game/pch.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/MessageGate.h"
#include "game/shell/ModuleManager.h"
#include "game/shell/ServerEventManager.h"
#include "game/shell/Situation.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// A game that is up, as far as the shell can tell.
struct Playing {
  Playing() {
    Run::Get<ModuleManager>().RegisterAllModule();
    Run::Get<ServerEventManager>().Init();
    auto& situation = Run::Get<Situation>();
    situation.isInitModule = situation.isOnGetUserAssets = situation.isMainSceneLoaded = true;
  }
  engine::Run run;
};

// 100,000 at once, from the frame's bytes to the module.
void IncomingMessages(benchmark::State& state) {
  Playing game;
  ws::UserResourceChange change;
  ws::Resp resp;
  resp.mutable_pushdata()->set_event("game.resource.change");
  resp.mutable_pushdata()->set_data(change.SerializeAsString());
  const std::string bytes = resp.SerializeAsString();
  constexpr int kMessages = 100'000;
  auto& gate = Run::Get<MessageGate>();
  for (auto _ : state) {
    for (int i = 0; i < kMessages; ++i) {
      ws::Resp message;
      benchmark::DoNotOptimize(message.ParseFromString(bytes));
      gate.HandleMsgIncr(std::move(message));
    }
    gate.DequeueMsg();
  }
  state.counters["each"] = benchmark::Counter(
      kMessages, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(IncomingMessages)->Unit(benchmark::kMillisecond);

void FrameOfAllModules(benchmark::State& state) {
  Playing game;
  for (auto _ : state) {
    Run::Get<Clock>().Step(1.0 / 60);
    Run::Get<Scheduler>().Step();
    Run::Get<GameManager>().Update();
  }
}
BENCHMARK(FrameOfAllModules)->Unit(benchmark::kMicrosecond);

// From the sign-in to the home island: connection, configuration, modules, the player's state and the scene.
// The stand-in server's work is part of it, drawing is not.
void StartToHome(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto test = std::make_unique<TestGame>();
    test->SignUp();
    state.ResumeTiming();
    test->game.Start();
    if (!test->PlayToHome()) state.SkipWithError("no home island");
    state.PauseTiming();
    test.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(StartToHome)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
