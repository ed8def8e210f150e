/*
 * Checks the reading of colours, the conversion between Euler angles and rotations, and the choice
 * by weights.
 */
#include "engine/core/Random.h"

using namespace engine;

TEST(Color, ReadsHexAndRefusesTheRest) {
  Color c;
  EXPECT_TRUE(Color::Parse("#FF8000", c));
  EXPECT_EQ(c, Color::Hex(0xFF8000));
  EXPECT_TRUE(Color::Parse("FF800000", c));
  EXPECT_EQ(c.a, 0);
  // "#12345 " has the right length, so only its last character gives it away.
  for (auto bad : {"", "#FFF", "#GG0000", "#12345 ", "red"}) EXPECT_FALSE(Color::Parse(bad, c)) << bad;
}

TEST(Math, EulerAnglesTurnAboutZThenXThenY) {
  // The x turn takes (0, 1, 0) to (0, 0, 1), and the y turn takes that to (1, 0, 0).
  const Vec3 turned = FromEuler({90, 90, 0}) * Vec3(0, 1, 0);  // forwards by the x axis, then to the right
  EXPECT_NEAR(glm::distance(turned, Vec3(1, 0, 0)), 0, 1e-6f);
  // With x at 90 or 270, turns about y and z have the same axis; the way back must then put all of
  // it into y and leave z at 0.
  for (Vec3 angles : {Vec3(10, 200, 300), Vec3(0, 0, 0), Vec3(350, 0, 90), Vec3(90, 40, 0), Vec3(270, 40, 0)})
    EXPECT_NEAR(glm::distance(ToEuler(FromEuler(angles)), angles), 0, 0.05f);
}

TEST(Random, ChoosesByWeight) {
  Random random;
  random.seed(1);
  std::array<int, 4> chosen{};
  for (int i = 0; i < 4000; ++i) ++chosen[random.Weighted(std::array{1, 0, 3, 0})];
  // Weight 1 of 4 in all gives about 1000 of 4000 draws.
  EXPECT_NEAR(chosen[0], 1000, 100);
  EXPECT_EQ(chosen[0] + chosen[2], 4000);
  // Without any weight the answer is index 0, even for an empty list, so callers must check for
  // that before they use it as an index.
  EXPECT_EQ(random.Weighted(std::array{0, 0}), 0);
  EXPECT_EQ(random.Weighted(std::span<const int>()), 0);
}
