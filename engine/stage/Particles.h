// Small things that come out of an object, live for a while and go: smoke, sparkles, leaves, coins, rain.
#pragma once
#include <random>

#include "engine/stage/Accent.h"

namespace engine {

// What comes out. Of two numbers each particle gets one in between.
struct Spray {
  Dot::Shape shape = Dot::Shape::Soft;
  Color young, old{1, 1, 1, 0};
  float rate = 10;         // each second, while it plays
  int burst = 0;           // at once, when it begins to play
  float seconds = 0;       // how long it plays; 0: until it is stopped
  Vec2 life{1, 2};         // seconds
  Vec2 size{0.2f, 0.3f};   // units
  float growth = 1;        // a particle's size at its end, as a multiple of its first
  Vec3 area{0};            // they begin in a box of this size round the object
  Vec3 velocity{0, 1, 0};  // units a second, turned with the object
  Vec3 scatter{0};         // how far a particle's velocity differs from that at most
  Vec3 pull{0};            // gravity or wind: what the velocity gains in a second
  float drag = 0;          // the part of its velocity that a particle loses in a second
  float spin = 0;          // turns a second, to either side
  float glow = 0;          // 1 shines by itself
};

class Particles : public Accent {
 public:
  explicit Particles(const Spray& spray = {}, bool playsAtOnce = true)
      : spray(spray), playing_(playsAtOnce) {}
  Particles(const Particles& other) : Accent(other), spray(other.spray), playing_(other.playing_) {}

  Spray spray;

  // Begins anew. Particles that are in the air fly on.
  void Play();
  // Nothing new comes out.
  void Stop() { playing_ = false; }
  void Clear() { flying_.clear(); }
  // Everything hangs in the air until it is played or paused again.
  void Pause(bool paused = true) { paused_ = paused; }
  bool IsPlaying() const { return playing_; }
  int Count() const { return int(flying_.size()); }

  void Update() override;
  void Show(RenderWorld& world) const override;

 private:
  struct Particle {
    Vec3 position, velocity;
    float age, life, size, turn, spin;
  };
  float Between(float low, float high) { return std::uniform_real_distribution<float>(low, high)(random_); }
  Vec3 Within(Vec3 half) {
    return {Between(-half.x, half.x), Between(-half.y, half.y), Between(-half.z, half.z)};
  }
  void Emit();

  std::vector<Particle> flying_;
  std::minstd_rand random_;
  bool playing_, paused_ = false, begun_ = false;
  float played_ = 0, due_ = 0;
};

}  // namespace engine
