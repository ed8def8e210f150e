/*
 * Tests path finding on a square of cells that a wall divides, with or without a gate. Build
 * replaces the ground, Walker puts an agent on it, and Walk runs the clock and the world frame by
 * frame while checking that the agent keeps to open cells. Calling Build again in mid-test is how
 * the ground changes under a walker.
 */
#include "engine/navigation/Navigation.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/navigation/NavAgent.h"
#include "engine/scene/World.h"

namespace engine {
namespace {

struct NavigationTest : testing::Test {
  static constexpr int kSide = 60, kWall = 30;
  static constexpr Vec3 kWest{10.5f, 0, 10.5f}, kEast{50.5f, 0, 10.5f};

  // Builds a wall across the middle, with a gate two cells wide at the place `gate`; -1 for no gate.
  void Build(int gate) {
    NavGround ground{.side = kSide, .open = std::vector<uint8_t>(kSide * kSide, 1)};
    // Cells are stored as x * side + z, so this loop fills the column x = 30. Build(45) leaves z
    // 45 and 46 open.
    for (int z = 0; z < kSide; ++z)
      ground.open[size_t(kWall * kSide + z)] = gate >= 0 && (z == gate || z == gate + 1);
    navigation.SetGround(ground);
  }
  NavAgent& Walker(Vec3 at) {
    Object* object = Object::Create("walker");
    object->SetLocalPosition(at);
    NavAgent& agent = *object->Add<NavAgent>();
    agent.speed = 4;
    return agent;
  }
  // Walks for so long, and expects open ground under the walker all the while.
  void Walk(const NavAgent& agent, int seconds) {
    // Twenty frames of 0.05 make one second. A failing ASSERT leaves just this helper, not the
    // test that called it.
    for (int frame = 0; frame < seconds * 20; ++frame) {
      run.Get<Clock>().Step(0.05);
      world.Update();
      world.LateUpdate();
      const Vec3 at = agent.object->Position();
      ASSERT_TRUE(navigation.Ground().IsOpen(int(at.x), int(at.z))) << at.x << " " << at.z;
    }
  }

  engine::Run run;
  World& world = run.Get<World>();
  Navigation& navigation = run.Get<Navigation>();
};

TEST_F(NavigationTest, AWayLeadsThroughTheGateOrThereIsNone) {
  Build(45);
  const std::vector<Vec3> way = navigation.FindPath(kWest, kEast);
  ASSERT_GE(way.size(), 3u);
  // The gate spans z from 45 to 47, so the farthest corner of the way lies within 1 of 46.
  EXPECT_NEAR(std::ranges::max(way, {}, [](Vec3 corner) { return corner.z; }).z, 46, 1);
  Build(-1);
  EXPECT_TRUE(navigation.FindPath(kWest, kEast).empty());
  EXPECT_NEAR(navigation.NearestReachable(kWest, kEast).value().x, kWall, 1);
}

TEST_F(NavigationTest, AWalkerFindsAnotherWayWhenTheGateMoves) {
  Build(45);
  NavAgent& agent = Walker(kWest);
  agent.stoppingDistance = 0.5f;
  agent.SetDestination(kEast);
  // Three seconds at speed 4 are at most 12 units, too few to reach the wall 19.5 away. The gate
  // thus moves while the walker is under way, and it must find the new one without another
  // SetDestination.
  Walk(agent, 3);
  Build(3);
  Walk(agent, 25);
  EXPECT_LT(glm::distance(agent.object->Position(), kEast), 1);
  EXPECT_FALSE(agent.IsMoving());
}

TEST_F(NavigationTest, WithoutAWayTheWalkerStands) {
  Build(-1);
  NavAgent& agent = Walker(kWest);
  agent.SetDestination(kEast);
  Walk(agent, 2);
  EXPECT_LT(glm::distance(agent.object->Position(), kWest), 0.3f);
  EXPECT_TRUE(std::isinf(agent.RemainingDistance()));
}

TEST_F(NavigationTest, WhoeverIsBuiltOverStepsAside) {
  Build(45);
  NavAgent& agent = Walker({30.5f, 0, 46});
  // The walker stands in the gate's cell z = 46, which the next Build closes. Walk then demands
  // open ground after the very first frame.
  Walk(agent, 1);
  Build(3);
  Walk(agent, 1);
  EXPECT_LT(glm::distance(agent.object->Position(), Vec3(30.5f, 0, 46)), 2);
}

}  // namespace
}  // namespace engine
