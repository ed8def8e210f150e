// Steps of a longer piece of work that may fail without ending the whole:
//   co_await TaskUtil::HandleErrors(Walk(there, stop));
// A task that nobody waits for goes through Forget(), which logs its failure as well.
#pragma once
#include <source_location>

#include "engine/core/Log.h"
#include "engine/core/Task.h"

namespace game {

struct TaskUtil {
  // The task's result. A failure is logged and gives T(); a cancellation is logged and goes on.
  template <class T>
  static Task<T> HandleErrors(Task<T> task, std::source_location from = std::source_location::current()) {
    try {
      co_return co_await std::move(task);
    } catch (const Cancelled&) {
      LogInfo("-----------任务已经被取消 (in {})", from.function_name());
      throw;
    } catch (const std::exception& error) {
      LogInfo("-----------抛出错误 {} (in {})", error.what(), from.function_name());
    }
    if constexpr (!std::is_void_v<T>) co_return T();
  }
};

}  // namespace game
