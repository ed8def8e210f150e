/*
 * Parks coroutines and resumes them from the frame loop. co_await hands a Wait to Add, which files
 * it in a ring or, for delays, in a map sorted by end time. Step and StepLate pick out those that
 * are due, and Wake takes a wait out of its place before it resumes the coroutine. Since that
 * coroutine may begin or cancel other waits right then, the loops look at the front anew each time
 * and hold no iterator across a Wake.
 */
#include "engine/core/Scheduler.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"

namespace engine {

namespace {
// Sums of rounded frame times may fall short by this much without costing a frame.
constexpr double kTolerance = 1e-6;
}  // namespace

void WaitLink::Remove() {
  previous->next = next;
  next->previous = previous;
  previous = next = this;
}

void WaitLink::AddBefore(WaitLink& place) {
  previous = place.previous;
  next = &place;
  previous->next = next->previous = this;
}

// Splices in the whole chain by its two ends, so its order stays and its length doesn't matter.
void WaitLink::MoveRestBefore(WaitLink& place) {
  if (Alone()) return;
  next->previous = place.previous;
  place.previous->next = next;
  previous->next = &place;
  place.previous = previous;
  previous = next = this;
}

Wait::Wait(For what, double amount, std::stop_token stop, std::function<bool()> until)
    : what_(what), amount_(amount), until_(std::move(until)), stop_(std::move(stop)) {}

// Only the request moves. Links and timer start afresh, since the scheduler keeps the address of a
// wait once it has begun.
Wait::Wait(Wait&& other) noexcept
    : Wait(other.what_, other.amount_, std::move(other.stop_), std::move(other.until_)) {}

void Wait::await_suspend(std::coroutine_handle<> waiter) {
  waiter_ = waiter;
  Run::Get<Scheduler>().Add(*this);
  // Comes after Add, since Cancel takes the wait out of the place that Add gave it.
  onStop_.emplace(stop_, OnStop{this});
}

void Wait::await_resume() const {
  if (error_) std::rethrow_exception(error_);
  // Without a waiter the coroutine never paused, because await_ready found the token stopped.
  if (cancelled_ || !waiter_) throw Cancelled();
}

void Wait::Wake() {
  Run::Get<Scheduler>().Remove(*this);
  waiter_.resume();  // this wait is gone afterwards
}

void Wait::Cancel() {
  cancelled_ = true;
  Wake();
}

Wait NextFrame(std::stop_token stop) { return Frames(1, std::move(stop)); }

Wait Frames(int count, std::stop_token stop) {
  return {Wait::For::Frames, double(std::max(count, 1)), std::move(stop)};
}

Wait EndOfFrame(std::stop_token stop) { return {Wait::For::LateFrame, 0, std::move(stop)}; }

Wait Delay(double seconds, std::stop_token stop) {
  // A timer this short would be due at once, and a coroutine looping over Delay(0) would keep
  // EndTimers busy for ever within one frame.
  if (seconds <= kTolerance) return NextFrame(std::move(stop));
  return {Wait::For::Time, seconds, std::move(stop)};
}

Wait DelayUnscaled(double seconds, std::stop_token stop) {
  if (seconds <= kTolerance) return NextFrame(std::move(stop));
  return {Wait::For::UnscaledTime, seconds, std::move(stop)};
}

Wait WaitUntil(std::function<bool()> condition, std::stop_token stop) {
  return {Wait::For::Frames, 1, std::move(stop), std::move(condition)};
}

Scheduler::Scheduler() : clock_(Run::Get<Clock>()) {
  Run::BeforeEnd([] { Run::Get<Scheduler>().CancelAll(); });
}

void Scheduler::Step() {
  EndTimers(time_, clock_.Time());
  EndTimers(unscaledTime_, clock_.UnscaledTime());
  EndFrames(frames_);
}

void Scheduler::StepLate() { EndFrames(lateFrames_); }

void Scheduler::CancelAll() {
  // A coroutine that catches Cancelled and waits again would keep the run alive for ever.
  for (size_t tries = 100 * waiting_; waiting_ > 0 && tries > 0; --tries) {
    for (WaitLink* ring : {&frames_, &lateFrames_, &sleepers_})
      if (!ring->Alone()) static_cast<Wait*>(ring->next)->Cancel();
    for (Wait::Timers* timers : {&time_, &unscaledTime_})
      if (!timers->empty()) timers->begin()->second->Cancel();
  }
  if (waiting_ > 0) LogError("{} waits don't end: their coroutines catch Cancelled and wait again", waiting_);
}

void Scheduler::Add(Wait& wait) {
  ++waiting_;
  // Frames(2) begun in frame 10 gives 12. EndOfFrame gives 10, so the late phase of the same frame
  // may end it.
  wait.frame_ = clock_.Frame() + uint64_t(wait.what_ == Wait::For::Frames ? wait.amount_ : 0);
  switch (wait.what_) {
    case Wait::For::Frames:
      return wait.AddBefore(frames_);
    case Wait::For::LateFrame:
      return wait.AddBefore(lateFrames_);
    case Wait::For::Wake:
      return wait.AddBefore(sleepers_);
    case Wait::For::Time:
      wait.timers_ = &time_;
      wait.timer_ = time_.emplace(clock_.Time() + wait.amount_ - kTolerance, &wait);
      return;
    case Wait::For::UnscaledTime:
      wait.timers_ = &unscaledTime_;
      wait.timer_ = unscaledTime_.emplace(clock_.UnscaledTime() + wait.amount_ - kTolerance, &wait);
      return;
  }
}

void Scheduler::Remove(Wait& wait) {
  --waiting_;
  if (wait.timers_)
    wait.timers_->erase(wait.timer_);
  else
    wait.WaitLink::Remove();
}

void Scheduler::EndTimers(Wait::Timers& timers, double now) {
  while (!timers.empty() && timers.begin()->first <= now) timers.begin()->second->Wake();
}

void Scheduler::EndFrames(WaitLink& waits) {
  // Whatever the woken coroutines do, each wait stands in exactly one ring and can leave it.
  WaitLink due, kept;
  // Empties the ring first: waits that begin during this pass land in it and are left for the next
  // one.
  waits.MoveRestBefore(due);
  while (!due.Alone()) {
    Wait& wait = static_cast<Wait&>(*due.next);
    bool ends = wait.frame_ <= clock_.Frame();
    if (ends && wait.until_) try {
        ends = wait.until_();
      } catch (...) {
        // `ends` is still true here, so the wait wakes and await_resume throws the error into its
        // coroutine.
        wait.error_ = std::current_exception();
      }
    if (ends) {
      wait.Wake();
    } else {
      wait.WaitLink::Remove();
      wait.AddBefore(kept);
    }
  }
  // The waits that go on stand before those that began meanwhile.
  kept.MoveRestBefore(*waits.next);
}

}  // namespace engine
