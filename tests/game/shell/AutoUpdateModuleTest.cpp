/*
 * Checks that the module asks its registered actions in turn, at most until one of them acts, and
 * only while the player is idle in the loaded game scene.
 */
#include "game/shell/AutoUpdateModule.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/InitGameModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {
namespace {

struct Action : IAutoUpdate {
  // The comma counts the question first and then returns `acts`, so refusals are counted as well.
  bool AutoUpdate() override { return ++asked, acts; }
  bool acts = false;
  int asked = 0;
};

TEST(AutoUpdateModuleTest, OneActionAFrameWhileThePlayerIsIdle) {
  engine::Run run;
  LogCapture log;
  AutoUpdateModule module;
  Action first, second;
  module.Init();
  // `first` is registered twice. The second time is logged and ignored, as otherwise a frame would
  // ask it twice and asked() would give 21.
  for (Action* action : {&first, &second, &first}) module.RegisterAutoUpdate(*action);
  EXPECT_TRUE(log.Has("AutoUpdateModule 重复添加"));

  const auto asked = [&] {
    module.ModuleUpdate();
    // Tens count the questions to `first`, units those to `second`, and both start again from
    // zero: 11 means each was asked once, 10 that `first` acted and `second` was not reached.
    return std::exchange(first.asked, 0) * 10 + std::exchange(second.asked, 0);
  };
  World& world = Run::Get<World>();
  world.DefineScene(GameSceneManager::kGame, [] {});
  world.Load(GameSceneManager::kGame);
  world.Update();
  Run::Get<Situation>().areLessonsKnown = true;
  Run::Get<Situation>().isInitBuild = true;
  EXPECT_EQ(asked(), 0);  // still loading
  Run::Get<Situation>().isLoading = false;
  EXPECT_EQ(asked(), 11);
  first.acts = true;
  EXPECT_EQ(asked(), 10);
  Run::Get<Situation>().isInitBuild = false;
  EXPECT_EQ(asked(), 0);
}

}  // namespace
}  // namespace game
