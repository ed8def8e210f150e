/*
 * Simulates particles on the processor and adds them as dots to each picture. Update moves those
 * in flight, drops the old and only then emits, so a new one is first moved in the next frame.
 * Play just resets flags; the next unpaused Update does the real beginning.
 */
#include "engine/stage/Particles.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace engine {

void Particles::Play() {
  playing_ = true;
  paused_ = begun_ = false;
}

void Particles::Emit() {
  const bool left = Between(0, 1) < 0.5f;
  flying_.push_back({.position = object->ToWorld(Within(spray.area / 2.f)),
                     .velocity = object->Rotation() * (spray.velocity + Within(spray.scatter)),
                     .age = 0,
                     .life = Between(spray.life.x, spray.life.y),
                     .size = Between(spray.size.x, spray.size.y),
                     .turn = Between(0, 1),
                     .spin = left ? -spray.spin : spray.spin});
}

void Particles::Update() {
  if (paused_ || (!playing_ && flying_.empty())) return;
  const float time = Run::Get<Clock>().FrameTime();
  for (Particle& p : flying_) {
    p.age += time;
    // Pull and drag balance in time: a pull of -10 with a drag of 2 settles at a speed of -5.
    p.velocity += (spray.pull - p.velocity * spray.drag) * time;
    p.position += p.velocity * time;
    p.turn += p.spin * time;
  }
  std::erase_if(flying_, [](const Particle& p) { return p.age >= p.life; });

  if (!playing_) return;
  if (!std::exchange(begun_, true)) {
    // Seeded at each beginning, so an object repeats its own sequence of random numbers whenever
    // it plays anew.
    random_.seed(uint32_t(InstanceId()) * 2654435761u + 1);
    played_ = due_ = 0;
    for (int i = 0; i < spray.burst; ++i) Emit();
  }
  played_ += time;
  if (spray.seconds > 0 && played_ > spray.seconds) return Stop();
  // The fraction is carried over: at 1.5 due a frame, one comes out, then two.
  for (due_ += spray.rate * time; due_ >= 1; due_ -= 1) Emit();
}

void Particles::Show(RenderWorld& world) const {
  for (const Particle& p : flying_) {
    const float part = p.age / p.life;
    // Particles grow from a fifth of their size at first, so that none pops up.
    const float size = p.size * (1 + (spray.growth - 1) * part) * std::min(1.f, p.age * 8 + 0.2f);
    // The colour lags behind the age: halfway through its life a particle is a quarter of the way
    // to old.
    world.dots.push_back({.position = p.position,
                          .size = size,
                          .color = Lerp(spray.young, spray.old, part * part),
                          .shape = spray.shape,
                          .turn = p.turn,
                          .glow = spray.glow});
  }
}

}  // namespace engine
