/*
 * Checks how the units that build up the home scene are sorted, run one after another, timed out
 * and stopped. Units made here append their name to ran_ when they begin, and slow ones append it
 * again with an exclamation mark when they end, so the string shows order and completion at once.
 * Time stands still until Step moves the clock, which lets waits of many seconds pass in an
 * instant.
 */
#include "game/scene/InitGameModule.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/scene/GameInitUnit.h"
#include "game/shell/ModuleManager.h"

namespace game {
namespace {

using enum LoadPriority;

class InitGameModuleTest : public testing::Test {
 protected:
  // A unit that notes its turn.
  GameInitUnit Make(std::string name, std::vector<std::string> dependencies = {},
                    LoadPriority priority = Medium) {
    // Not a coroutine: it notes the name and returns a finished task, so such units are through
    // before Start returns.
    return {name, priority, std::move(dependencies), [this, name](std::stop_token) -> Task<> {
              ran_ += name + " ";
              return {};
            }};
  }
  // The wait is given in seconds, but outTime in milliseconds.
  GameInitUnit Waiting(std::string name, double seconds, int outTime = 0) {
    GameInitUnit unit = Make(name);
    unit.outTime = outTime;
    unit.load = [this, name, seconds](std::stop_token stop) -> Task<> {
      return Wait(this, name, seconds, stop);
    };
    return unit;
  }
  // A coroutine keeps copies of its parameters but not the captures of a lambda that calls it, so
  // what is needed after the wait is passed by value here. If stop is requested during the delay,
  // the second note is never written.
  static Task<> Wait(InitGameModuleTest* test, std::string name, double seconds, std::stop_token stop) {
    test->ran_ += name + " ";
    co_await Delay(seconds, stop);
    test->ran_ += name + "! ";
  }
  // The clock goes first, so that the scheduler finds the waits that have just run out and resumes
  // them.
  void Step(double seconds) {
    engine::Run::Get<Clock>().Step(seconds);
    engine::Run::Get<Scheduler>().Step();
  }

  // Declared first, so it is there before scene_ is fetched from it and outlives the other
  // members.
  engine::Run run_;
  LogCapture log_;
  std::string ran_;
  InitGameModule& scene_ = engine::Run::Get<InitGameModule>();
};

TEST_F(InitGameModuleTest, TheHomeSceneComesUpInItsOrder) {
  std::string order;
  // The units are sorted but not loaded.
  for (const GameInitUnit& unit : InitGameModule::TopoSort(HomeSceneUnits(nullptr))) order += unit.name + " ";
  EXPECT_EQ(
      order,
      "SetModuleDataUnit CameraInitUnit MeshInstancingInitUnit SceneBasePrefabInitUnit "
      "ScenePrefabParentInitUnit ResourceLoadInitUnit GameInitAfterUnit BuildInitUnit BuildAfterInitUnit "
      "FloorInitUnit AreaInitUnit UnlockedPlotInitUnit ActivityInitUnit StealDefensePropInitUnit ");
}

TEST_F(InitGameModuleTest, HighUnitsComeFirstAndEachFollowsWhatItNeeds) {
  // The unit a stands first in the list but needs c, so c is pulled before it; b keeps its place
  // after them.
  scene_.Start({Make("a", {"c"}), Make("b"), Make("c"), Make("high", {}, High)});
  EXPECT_EQ(ran_, "high c a b ");
  EXPECT_TRUE(scene_.isLoadCompleted);
}

TEST_F(InitGameModuleTest, AMissingDependencyLeavesOutAndACircleIsCut) {
  // The unit lost needs something unknown and is left out, and so is last, which needs lost. Of
  // the circle, a asks for b first, and the way from b back to a is cut, so b runs before a.
  scene_.Start({Make("lost", {"nowhere"}), Make("a", {"b"}), Make("b", {"a"}), Make("last", {"lost"})});
  EXPECT_EQ(ran_, "b a ");
  EXPECT_TRUE(log_.Has("模块 lost 的依赖项 nowhere 未找到"));
  EXPECT_TRUE(log_.Has("检测到模块循环依赖：a"));
  EXPECT_TRUE(scene_.isLoadCompleted);
}

TEST_F(InitGameModuleTest, ASlowUnitIsNotWaitedForButGoesOn) {
  scene_.Start({Waiting("slow", 40, 30000), Make("next")});
  // After 29 seconds the limit of 30 isn't reached and next has to wait; after 31 it has begun,
  // and after 41 the slow unit has ended its 40 seconds.
  Step(29);
  EXPECT_EQ(ran_, "slow ");
  Step(2);
  EXPECT_EQ(ran_, "slow next ");
  EXPECT_TRUE(log_.Has("Unit slow loaded Timeout in 30000 ms."));
  Step(10);
  EXPECT_EQ(ran_, "slow next slow! ");
}

TEST_F(InitGameModuleTest, AFailureIsReportedAndTheOthersRun) {
  GameInitUnit broken = Make("broken");
  broken.load = [](std::stop_token) -> Task<> { throw std::runtime_error("no bricks"); };
  scene_.Start({broken, Make("next")});
  EXPECT_EQ(ran_, "next ");
  EXPECT_TRUE(log_.Has("Unit broken loaded Error in no bricks"));
}

// A sign-in ends the run; what it left unfinished counts as no failure, which would cause the next sign-in.
TEST_F(InitGameModuleTest, ANewSignInEndsTheRunWithoutAWord) {
  ModuleManager modules;
  modules.RegisterModule(scene_);
  for (const bool waitsForStop : {true, false}) {
    ran_.clear();
    GameInitUnit unit = Waiting("slow", 5);
    unit.priority = High;
    if (!waitsForStop) {
      // Gets an empty stop token, so it can't hear that the run has ended and goes on to its last
      // note.
      unit.load = [this](std::stop_token) -> Task<> { return Wait(this, "deaf", 5, {}); };
    }
    scene_.Start({unit, Make("next")});
    modules.DestroyModule();
    // Counted after the run was ended, so a line logged by the leftover work would show.
    const size_t lines = log_.Lines().size();
    Step(6);
    EXPECT_EQ(ran_, waitsForStop ? "slow " : "deaf deaf! ");
    EXPECT_EQ(log_.Lines().size(), lines);
    EXPECT_FALSE(scene_.isLoadCompleted);
  }
}

TEST_F(InitGameModuleTest, TheCameraAreaIsKnownInCells) {
  // A cell is 2 wide: -132 is cell 10 and -112 is cell 20. With a margin of 20, cells -10 to 40
  // count as inside, so -10 is just in and -11 just out.
  scene_.SetCameraArea({{-132, 0, -132}, {-112, 0, -112}});  // cells 10 to 20
  EXPECT_TRUE(scene_.IfInCameraArea({-10, 0, 40}, 20));
  EXPECT_FALSE(scene_.IfInCameraArea({-11, 0, 40}, 20));
  scene_.SetCameraArea({{0, 0, 0}, {5, 5, 5}});
  EXPECT_FALSE(scene_.IfInCameraArea({76, 0, 76}, 0));
}

}  // namespace
}  // namespace game
