// Coroutines on the frame loop. Main thread only.
//
//   Task<int> Dialog::Ask(std::stop_token stop) {
//     co_await Delay(0.3, stop);
//     if (!co_await Load(name, stop)) throw std::runtime_error("no picture");
//     co_return 1;
//   }
//
// A task starts at once, inside the call, and runs to its first wait. Rules: parameters by value, no captures
// in coroutine lambdas, a stop token in every wait, and Forget() for a task that nobody awaits.
// See also TaskSource.h for results that come from callbacks, and for the first of two.
#pragma once
#include <coroutine>
#include <exception>
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/Scheduler.h"

namespace engine {

namespace detail {

struct TaskPromise {
  std::coroutine_handle<> awaiter;
  std::exception_ptr error;
  std::source_location from;
  bool dropped = false;  // no Task refers to it: it ends by itself

  struct End {
    TaskPromise& promise;
    bool await_ready() noexcept {
      if (promise.dropped && promise.error) LogFailure("a task", promise.error, promise.from);
      return promise.dropped;
    }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<>) noexcept {
      return promise.awaiter ? promise.awaiter : std::noop_coroutine();
    }
    void await_resume() noexcept {}
  };
  std::suspend_never initial_suspend() noexcept { return {}; }
  End final_suspend() noexcept { return {*this}; }
  void unhandled_exception() noexcept { error = std::current_exception(); }
};

template <class T>
struct TaskResult : TaskPromise {
  std::optional<T> value;
  void return_value(T result) { value.emplace(std::move(result)); }
  T Take() { return std::move(*value); }
};
template <>
struct TaskResult<void> : TaskPromise {
  void return_void() {}
  void Take() {}
};

}  // namespace detail

// The result of a coroutine that runs by itself: a task that is dropped goes on, and its failure is logged
// with the coroutine's place. Task<>() is a task that has already ended.
template <class T = void>
class [[nodiscard]] Task {
 public:
  struct promise_type : detail::TaskResult<T> {
    Task get_return_object(std::source_location from = std::source_location::current()) {
      this->from = from;
      return Task(Handle::from_promise(*this));
    }
  };

  Task() = default;
  Task(Task&& other) noexcept : coroutine_(std::exchange(other.coroutine_, {})) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(coroutine_, other.coroutine_);
    return *this;
  }
  ~Task() { Drop(); }

  // Whether there is nothing to wait for: it ended, or there is no task.
  bool Done() const { return !coroutine_ || coroutine_.done(); }
  bool Failed() const { return coroutine_ && coroutine_.done() && coroutine_.promise().error; }

  // co_await std::move(task) gives the result, or throws what the coroutine threw.
  auto operator co_await() && noexcept { return Awaiter{std::move(*this)}; }

 private:
  using Handle = std::coroutine_handle<promise_type>;
  struct Awaiter {
    Task task;
    bool await_ready() const noexcept { return task.Done(); }
    void await_suspend(std::coroutine_handle<> awaiter) noexcept {
      task.coroutine_.promise().awaiter = awaiter;
    }
    T await_resume() {
      if constexpr (std::is_void_v<T>)
        if (!task.coroutine_) return;
      auto& promise = task.coroutine_.promise();
      if (promise.error) std::rethrow_exception(std::exchange(promise.error, nullptr));
      return promise.Take();
    }
  };

  explicit Task(Handle coroutine) : coroutine_(coroutine) {}
  void Drop() {
    if (!coroutine_) return;
    detail::TaskPromise& promise = coroutine_.promise();
    if (!coroutine_.done()) {
      promise.dropped = true;
      return;
    }
    if (promise.error) LogFailure("a task", promise.error, promise.from);
    coroutine_.destroy();
  }

  Handle coroutine_;
};

// For a task that nobody awaits.
template <class T>
void Forget(Task<T>) {}

// All results, in the order of the tasks. The first failure in that order is thrown; the other tasks go on.
template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
  std::vector<T> results;
  for (Task<T>& task : tasks) results.push_back(co_await std::move(task));
  co_return results;
}
inline Task<> WhenAll(std::vector<Task<>> tasks) {
  for (Task<>& task : tasks) co_await std::move(task);
}

}  // namespace engine
