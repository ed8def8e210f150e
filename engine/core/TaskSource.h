// Results that come from elsewhere, as from a callback, for coroutines that wait for them.
#pragma once
#include <memory>
#include <variant>

#include "engine/core/Task.h"

namespace engine {

// Is completed once, with a result, an error or a cancellation; later attempts have no effect and return
// false. Whoever waits runs on inside the completing call. Waits on a source that goes incomplete are
// cancelled in the next frame.
template <class T = void>
class TaskSource {
  using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

 public:
  TaskSource() = default;
  TaskSource(TaskSource&&) = default;
  TaskSource& operator=(TaskSource&& other) noexcept {
    std::swap(state_, other.state_);
    return *this;
  }
  ~TaskSource() {
    if (state_ && !state_->done && !state_->waits.empty()) Forget(CancelNextFrame(state_));
  }

  bool SetResult(Value value) { return Complete({std::move(value), nullptr}); }
  bool SetResult() requires std::is_void_v<T> { return SetResult(Value()); }
  bool SetError(std::exception_ptr error) { return Complete({std::nullopt, std::move(error)}); }
  bool Cancel() { return SetError(std::make_exception_ptr(Cancelled())); }
  bool Done() const { return state_->done; }

  // Any number may wait, also afterwards; each gets a copy of the result.
  Task<T> Get(std::stop_token stop) const { return Read(state_, std::move(stop)); }

 private:
  struct Outcome {
    std::optional<Value> value;
    std::exception_ptr error;
  };
  struct State {
    Outcome outcome;
    bool done = false;
    std::vector<Wait*> waits;

    bool Complete(Outcome how) {
      if (std::exchange(done, true)) return false;
      outcome = std::move(how);
      while (!waits.empty()) {
        Wait* first = waits.front();
        waits.erase(waits.begin());
        first->Wake();
      }
      return true;
    }
  };

  bool Complete(Outcome how) {
    std::shared_ptr<State> state = state_;  // those who run on may destroy this source
    return state->Complete(std::move(how));
  }
  static Task<T> Read(std::shared_ptr<State> state, std::stop_token stop) {
    if (!state->done) {
      Wait wait(Wait::For::Wake, 0, stop);
      state->waits.push_back(&wait);
      try {
        co_await wait;
      } catch (...) {
        std::erase(state->waits, &wait);
        throw;
      }
    }
    if (state->outcome.error) std::rethrow_exception(state->outcome.error);
    if constexpr (!std::is_void_v<T>) co_return *state->outcome.value;
  }
  static Task<> CancelNextFrame(std::shared_ptr<State> state) {
    co_await NextFrame({});
    state->Complete({std::nullopt, std::make_exception_ptr(Cancelled())});
  }

  std::shared_ptr<State> state_ = std::make_shared<State>();
};

// Completes the source with the task's outcome. A failure that comes too late for it is logged.
template <class T>
Task<> Deliver(Task<T> task, std::shared_ptr<TaskSource<T>> source) {
  std::exception_ptr error;
  try {
    source->SetResult(co_await std::move(task));
    co_return;
  } catch (...) {
    error = std::current_exception();
  }
  if (!source->SetError(error)) std::rethrow_exception(error);
}

namespace detail {

template <class T>
using FirstResult = std::conditional_t<std::is_void_v<T>, bool, std::optional<T>>;

template <class T>
Task<FirstResult<T>> Contender(Task<T> task) {
  if constexpr (std::is_void_v<T>) {
    co_await std::move(task);
    co_return true;
  } else {
    co_return co_await std::move(task);
  }
}
template <class Result, class Other>
Task<Result> Rival(Other other) {
  co_await std::move(other);
  co_return Result();
}

}  // namespace detail

// The first of two: the task's result (true for a Task<>) when it ends first, nothing when the other does.
// A failure of the first to end is thrown. The loser goes on.
//   std::optional<Picture> picture = co_await WhenAny(Load(name, stop), Delay(10, stop));
template <class T, class Other>
Task<detail::FirstResult<T>> WhenAny(Task<T> task, Other other) {
  using Result = detail::FirstResult<T>;
  auto first = std::make_shared<TaskSource<Result>>();
  Forget(Deliver(detail::Contender(std::move(task)), first));
  Forget(Deliver(detail::Rival<Result>(std::move(other)), first));
  co_return co_await first->Get({});
}

}  // namespace engine
