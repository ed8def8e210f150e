#include "engine/render/Fineness.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// A machine whose frames take a third of their time for a start, and the rest for the picture's pixels.
struct Machine {
  double speed;
  Fineness fineness;
  int changes = 0;
  float scale = 0.6f, least = 0.6f;
  void Play(int frames) {
    for (int i = 0; i < frames; ++i) {
      const double load = (0.3 + scale * scale) / speed;
      const float next = fineness.Next(load, least);
      changes += next != scale;
      scale = next;
    }
  }
};

TEST(FinenessTest, PicturesAreAsFineAsTheMachineDrawsInTime) {
  for (const auto& [speed, least, most] :
       {std::tuple(0.5, 0.6f, 0.6f), {0.9, 0.6f, 0.75f}, {3.0, 1.f, 1.f}}) {
    Machine machine{speed};
    machine.Play(3000);
    EXPECT_GE(machine.scale, least - 0.01f) << speed;
    EXPECT_LE(machine.scale, most + 0.01f) << speed;
    machine.changes = 0;
    machine.Play(20000);  // ten minutes
    EXPECT_LE(machine.changes, 6) << "it keeps changing at " << speed;
  }
}

TEST(FinenessTest, WhoeverAsksForMoreFramesGetsThem) {
  Machine machine{.speed = 0.6, .least = 0.5f};
  machine.Play(3000);
  EXPECT_FLOAT_EQ(machine.scale, 0.5f);
  machine.speed = 1.2;  // half as many
  machine.Play(3000);
  EXPECT_GT(machine.scale, 0.65f);
}

TEST(FinenessTest, AFullerIslandGetsAPlainerPicture) {
  Machine machine{3};
  machine.Play(3000);
  machine.speed = 0.8;
  machine.Play(300);
  EXPECT_LT(machine.scale, 0.75f);
}

}  // namespace
}  // namespace engine
