#include "engine/animation/Tweens.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Run.h"

namespace engine {
namespace {

// Sums of rounded frame times may fall short by this much without costing a frame.
constexpr double kTolerance = 1e-6;

enum class Way { Forwards, Backwards };

void Seek(TweenState& state, double time, Way way);

// Brings the parts to that time of the whole, in the order in which it passes them.
void SeekParts(TweenState& state, double time) {
  TweenState::Extras& more = *state.extras;
  if (time >= std::exchange(more.position, time)) {
    for (TweenState& part : more.parts) {
      if (state.killed) return;
      if (!part.done && part.start <= time + kTolerance) Seek(part, time - part.start, Way::Forwards);
    }
  } else {
    for (auto part = more.parts.rbegin(); part != more.parts.rend(); ++part) {
      if (part->begun && time < part->start + part->Length()) Seek(*part, time - part->start, Way::Backwards);
    }
  }
}

// The loop that a tween is in, and how far.
struct Moment {
  int loop;
  double seconds;
  bool isEnd;  // of the last loop
};

Moment MomentAt(const TweenState& state, double time) {
  time = std::max(0., time);
  if (state.seconds <= 0) return {0, time, true};
  // Asked first: one of nearly no time would have had more loops by now than a number can hold.
  if (state.loops >= 0 && time + kTolerance >= state.loops * state.seconds) {
    return {state.loops - 1, state.seconds, true};
  }
  const int loop = static_cast<int>((time + kTolerance) / state.seconds);
  return {loop, std::clamp(time - loop * state.seconds, 0., state.seconds), false};
}

// Sets what the tween moves, so many seconds into a loop. One that takes no time is at its end at once, and
// at its start when it is passed backwards.
void SetValue(TweenState& state, Entity* owner, double seconds, Way way) {
  const TweenState::Extras* more = state.extras.get();
  float t = state.seconds > 0 ? static_cast<float>(seconds / state.seconds) : way == Way::Forwards;
  t = more && more->curve ? more->curve(t) : Eased(state.ease, t);
  if (state.apply)
    state.apply(state, owner, t);
  else if (more && more->step)
    more->step(t);
}

// Brings a tween to where it stands so many seconds after its start.
void Seek(TweenState& state, double time, Way way) {
  Entity* owner = state.owner.Get();
  if (state.bound && !owner) {
    state.done = true;
    return;
  }
  time -= state.delay;
  if (time < -kTolerance && !state.begun) return;

  Moment now = MomentAt(state, time);
  const auto runsBack = [&state](int loop) { return state.alternate && loop % 2 == 1; };
  if (runsBack(now.loop)) now.seconds = state.seconds - now.seconds;

  const TweenState::Extras* more = state.extras.get();
  if (more && !more->parts.empty()) {
    if (now.loop > state.loop) {
      SeekParts(state, runsBack(state.loop) ? 0 : state.seconds);
      if (!state.alternate) SeekParts(state, 0);
    }
    state.loop = now.loop;
    SeekParts(state, now.seconds);
  } else {
    SetValue(state, owner, now.seconds, way);
  }
  state.begun = true;
  state.done = now.isEnd && way == Way::Forwards;
  if (state.done && !state.killed && more && more->onComplete) {
    Guard(more->onComplete,
          [](const Failure& failure) { LogError("the end of a tween failed: {}", failure); });
  }
}

}  // namespace

Tweens::Tweens() : clock_(Run::Get<Clock>()) {}

Tweens::~Tweens() {
  // What a tween holds may ask for other tweens when it is destroyed.
  for (size_t i = 0; i < running_.size(); ++i) Recycle(*running_[i]);
}

void Tweens::Step() {
  const size_t count = running_.size();  // what begins meanwhile has its first step in the next frame
  size_t kept = 0;
  for (size_t i = 0; i < count; ++i) {
    TweenState& state = *running_[i];
    if (!state.killed) {
      const double time = TimeOf(state);
      state.killed |= !Guard([&] { Seek(state, time, Way::Forwards); },
                             [](const Failure& failure) { LogError("a tween failed: {}", failure); });
    }
    if (state.killed || state.done)
      Recycle(state);
    else
      running_[kept++] = &state;
  }
  running_.erase(running_.begin() + kept, running_.begin() + count);
}

// How long it has run. One that would be over within a frame or two is held back, so that it is seen to move.
double Tweens::TimeOf(TweenState& state) {
  constexpr int kPictures = 4;  // of any movement, at least
  const double time = Now(state) - state.start;
  const double step = state.unscaled ? unscaledStep_ : step_;
  const double leap = step - std::max(longestStep, state.seconds / kPictures);
  const double moved = time - state.delay;
  if (leap <= 0 || moved <= 0 || state.seconds <= 0) return time;
  const double late = std::min(leap, moved);
  state.start += late;
  return time - late;
}

double Tweens::Now(const TweenState& state) {
  const double passed = clock_.UnscaledTime() - unscaledClockTime_;
  if (passed != 0) {  // once a frame, and not for each tween
    const double longest = std::max(longestStep, std::ranges::min(lastFrames_));
    std::ranges::rotate(lastFrames_, lastFrames_.begin() + 1);
    lastFrames_.back() = passed;
    const double part = std::min(longest / passed, 1.);
    unscaledClockTime_ = clock_.UnscaledTime();
    unscaledTime_ += unscaledStep_ = part * passed;
    time_ += step_ = part * (clock_.Time() - std::exchange(clockTime_, clock_.Time()));
  }
  return state.unscaled ? unscaledTime_ : time_;
}

size_t Tweens::Count() const {
  return std::count_if(running_.begin(), running_.end(),
                       [](const TweenState* state) { return !state->killed; });
}

bool Tweens::Move(const Entity* owner) const {
  return std::ranges::any_of(
      running_, [owner](const TweenState* state) { return !state->killed && state->owner.Get() == owner; });
}

TweenState& Tweens::Add() {
  if (free_.empty()) {
    blocks_.push_back(std::make_unique<TweenState[]>(kBlock));
    for (size_t i = kBlock; i-- > 0;) free_.push_back(&blocks_.back()[i]);
  }
  TweenState& state = *free_.back();
  free_.pop_back();
  running_.push_back(&state);
  return state;
}

void Tweens::Kill(TweenState& state) {
  // The tween may be running right now, so its memory is freed in the next step.
  state.killed = true;
  if (!state.extras) return;
  for (TweenState& part : state.extras->parts) Kill(part);
  if (const auto ended = std::move(state.extras->ended)) ended->SetResult();
}

void Tweens::Recycle(TweenState& state) {
  const bool orphaned = state.bound && !state.owner;
  const auto extras = std::move(state.extras);
  const uint32_t generation = state.generation + 1;
  state = TweenState();
  state.generation = generation;
  free_.push_back(&state);
  if (extras && extras->ended) orphaned ? extras->ended->Cancel() : extras->ended->SetResult();
}

}  // namespace engine
