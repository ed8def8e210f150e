// Runs the frame loop until a task is done.
#pragma once
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Task.h"
#include "engine/net/Network.h"

// The task's result, or what it threw. A task that isn't done after a minute of the game's time is a failure.
template <class T>
T Await(engine::Task<T> task) {
  std::optional<T> result;
  std::exception_ptr error;
  auto wait = [](engine::Task<T> task, std::optional<T>& result,
                 std::exception_ptr& error) -> engine::Task<> {
    try {
      result = co_await std::move(task);
    } catch (...) {
      error = std::current_exception();
    }
  };
  const engine::Task<> waiting = wait(std::move(task), result, error);
  for (int frame = 0; frame < 1200 && !waiting.Done(); ++frame) {
    engine::Run::Get<engine::Clock>().Step(0.05);
    engine::Network::Get().Poll();
    engine::Run::Get<engine::Scheduler>().Step();
  }
  if (error) std::rethrow_exception(error);
  if (!result) throw std::runtime_error("the task doesn't end");
  return *std::move(result);
}
