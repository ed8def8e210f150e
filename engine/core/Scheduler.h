// What coroutines wait for on the frame loop. Main thread only.
//
// Every wait takes a stop token. When the token is stopped, the wait throws Cancelled at once, inside
// request_stop(), so that the coroutine unwinds while the objects it uses still exist.
// Only EndOfFrame can end in the frame in which it began.
#pragma once
#include <coroutine>
#include <functional>
#include <map>
#include <optional>
#include <stop_token>

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"

namespace engine {

// A place in one of the scheduler's rings of waits.
struct WaitLink {
  WaitLink* previous = this;
  WaitLink* next = this;

  bool Alone() const { return next == this; }
  void Remove();
  void AddBefore(WaitLink& place);
  // Puts the others of this ring before the place and leaves this one alone.
  void MoveRestBefore(WaitLink& place);
};

// A wait that has yet to begin: give it to co_await. It may be moved until then.
class [[nodiscard]] Wait : private WaitLink {
 public:
  enum class For { Frames, LateFrame, Time, UnscaledTime, Wake };
  // The amount is a number of frames or of seconds. With a condition, the wait goes on until that holds.
  Wait(For what, double amount, std::stop_token stop, std::function<bool()> until = nullptr);
  Wait(Wait&& other) noexcept;
  ~Wait() = default;

  // Ends it before its time and runs the waiting coroutine on. Only while a coroutine waits.
  void Wake();

  bool await_ready() const noexcept { return stop_.stop_requested(); }
  void await_suspend(std::coroutine_handle<> waiter);
  void await_resume() const;

 private:
  friend class Scheduler;
  using Timers = std::multimap<double, Wait*>;
  struct OnStop {
    Wait* wait;
    void operator()() const { wait->Cancel(); }
  };
  void Cancel();

  For what_;
  double amount_;
  std::function<bool()> until_;
  std::stop_token stop_;

  // While it lasts:
  std::coroutine_handle<> waiter_;
  uint64_t frame_ = 0;  // the first in which it may end
  Timers* timers_ = nullptr;
  Timers::iterator timer_;
  std::exception_ptr error_;
  bool cancelled_ = false;
  std::optional<std::stop_callback<OnStop>> onStop_;
};

Wait NextFrame(std::stop_token stop);
Wait Frames(int count, std::stop_token stop);
// The late phase, after all updates of a frame.
Wait EndOfFrame(std::stop_token stop);
// Seconds of scaled frame time: they stand still while no frame runs.
Wait Delay(double seconds, std::stop_token stop);
Wait DelayUnscaled(double seconds, std::stop_token stop);
// Tests the condition once a frame, from the next frame on. What it throws reaches the waiting coroutine.
Wait WaitUntil(std::function<bool()> condition, std::stop_token stop);

// Ends the waits of a run when they are due. Reached through Run::Get<Scheduler>().
class Scheduler {
 public:
  Scheduler();
  ~Scheduler() { CancelAll(); }

  // The update phase of a frame, after Clock::Step: first the delays that have run out, in the order of their
  // times, then frame waits and conditions in the order in which they began.
  void Step();
  // The late phase.
  void StepLate();
  // Cancels waits until none is left. The run's end does it, while all instances still exist.
  void CancelAll();

  size_t Waiting() const { return waiting_; }

 private:
  friend class Wait;
  void Add(Wait& wait);
  void Remove(Wait& wait);
  void EndTimers(Wait::Timers& timers, double now);
  void EndFrames(WaitLink& waits);

  Clock& clock_;
  Wait::Timers time_, unscaledTime_;
  WaitLink frames_, lateFrames_, sleepers_;
  size_t waiting_ = 0;
};

}  // namespace engine
