// All running tweens. Reached through Run::Get<Tweens>().
#pragma once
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
  // How many run by themselves.
  size_t Count() const;
  // Whether one of them has exactly this owner.
  bool Move(const Entity* owner) const;

 private:
  friend class Tween;
  TweenState& Add();
  static void Kill(TweenState& state);
  void Recycle(TweenState& state);
  double Now(const TweenState& state) const { return state.unscaled ? clock_.UnscaledTime() : clock_.Time(); }

  static constexpr size_t kBlock = 256;
  Clock& clock_;
  std::vector<std::unique_ptr<TweenState[]>> blocks_;
  std::vector<TweenState*> free_;
  std::vector<TweenState*> running_;  // in the order in which they began
};

}  // namespace engine
