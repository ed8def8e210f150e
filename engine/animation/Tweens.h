// All running tweens. Reached through Run::Get<Tweens>().
//
// They have a time of their own, in which no frame is slower than those before: a window that took long to
// build is still seen to open. Where all frames are slow, movements last no longer than elsewhere, but for
// short ones: each shows a few steps on its way.
#pragma once
#include <array>

#include "engine/animation/TweenState.h"
#include "engine/core/Clock.h"

namespace engine {

class Tweens {
 public:
  Tweens();
  ~Tweens();

  // Moves everything to where it stands in this frame: once a frame, after the updates. A tween that fails is
  // logged and ends.
  void Step();
  // How many seconds one slow frame among fast ones moves them on at most. The program's main allows less:
  // tests play 20 frames a second.
  double longestStep = 0.05;
  // How many run by themselves.
  size_t Count() const;
  // Whether one of them has exactly this owner.
  bool Move(const Entity* owner) const;

 private:
  friend class Tween;
  TweenState& Add();
  static void Kill(TweenState& state);
  void Recycle(TweenState& state);
  double Now(const TweenState& state);
  double TimeOf(TweenState& state);

  static constexpr size_t kBlock = 256;
  Clock& clock_;
  double time_ = 0, unscaledTime_ = 0;
  double step_ = 0, unscaledStep_ = 0;            // of this frame
  double clockTime_ = 0, unscaledClockTime_ = 0;  // when these were counted
  std::array<double, 4> lastFrames_{};            // how long they took
  std::vector<std::unique_ptr<TweenState[]>> blocks_;
  std::vector<TweenState*> free_;
  std::vector<TweenState*> running_;  // in the order in which they began
};

}  // namespace engine
