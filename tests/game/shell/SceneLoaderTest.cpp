/*
 * Runs the scene loader against a real World with two small scenes, each holding one root object
 * with a Hooks component. The hooks write their names into the Notes of the current run, so the
 * order of exit, startup and entered can be compared as one text. Loads and switches are started
 * and let go, and Step then plays the frames they need to finish.
 */
#include "game/shell/SceneLoader.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"

namespace game {
namespace {

struct Notes {
  std::string text;
};

class Hooks : public Component, public IScene {
 public:
  Task<> Startup() override { return Note("startup "); }
  Task<> OnEntered() override { return Note("entered "); }
  void OnExit() override { (void)Note("exit ").Done(); }

 private:
  // Not a coroutine: the text is written at the moment of the call and an empty task is returned,
  // so the notes show the order in which the loader calls the hooks.
  Task<> Note(const char* what) {
    Run::Get<Notes>().text += what;
    return {};
  }
};

class SceneLoaderTest : public testing::Test {
 protected:
  SceneLoaderTest() {
    for (const char* name : {"Home", "Match"}) {
      world_.DefineScene(name, [name] { Object::Create(name)->Add<Hooks>(); });
    }
    world_.Load("Home");
    Step();
    // Home was loaded through the World directly, so the loader has to be told about it before it
    // can show or hide it.
    loader_.AddActiveScene("Home");
    loader_.ShowScene("Home");
  }
  void Step() {
    for (int i = 0; i < 3; ++i) {
      engine::Run::Get<Clock>().Step(0.02);
      engine::Run::Get<Scheduler>().Step();
      world_.Update();
      world_.LateUpdate();
    }
  }
  bool Shown(const char* scene) {
    const Scene* found = world_.FindScene(scene);
    // A scene that isn't loaded counts as not shown. For a loaded one the first root is enough, as
    // each scene here has a single object.
    return found && found->Roots().First()->ActiveSelf();
  }
  std::string Hooked() { return std::exchange(engine::Run::Get<Notes>().text, ""); }

  engine::Run run_;
  LogCapture log_;
  World& world_ = engine::Run::Get<World>();
  SceneLoader loader_;
};

TEST_F(SceneLoaderTest, AMiniGameHidesTheHomeSceneAndGivesItBack) {
  // The first round leaves Match loaded but hidden, so the second enters a scene that is already
  // there and still expects "startup " again. In the second round removeOld is true and Match is
  // gone from the World afterwards.
  for (const bool removeOld : {false, true}) {
    Forget(loader_.LoadScenesWithUnLoad("Home", "Match"));
    Step();
    EXPECT_EQ(Hooked(), "exit startup entered ");
    EXPECT_TRUE(!Shown("Home") && Shown("Match"));
    EXPECT_EQ(world_.ActiveScene().name, "Match");

    Forget(loader_.SwitchScenes("Home", removeOld));
    Step();
    EXPECT_EQ(Hooked(), "exit entered ");
    EXPECT_TRUE(Shown("Home") && !Shown("Match"));
    EXPECT_EQ(world_.ActiveScene().name, "Home");
    EXPECT_EQ(world_.FindScene("Match") == nullptr, removeOld);
  }
}

TEST_F(SceneLoaderTest, APreloadedSceneIsOutOfSightAndLoadedOnce) {
  Forget(loader_.PreloadScene("Match", false));
  Forget(loader_.PreloadScene("Match", true));
  Step();
  // Both preloads are under way at the same time and still give a single Match: persistent scene,
  // Home and Match make 3.
  EXPECT_EQ(world_.Scenes().size(), 3u);  // with the persistent one
  EXPECT_FALSE(Shown("Match"));
  loader_.ShowScene("Match");
  EXPECT_TRUE(Shown("Match") && Shown("Home"));
  loader_.HideScene("Match");
  EXPECT_FALSE(Shown("Match"));
  // Preloading, showing and hiding call none of the hooks; those belong to the switches in the
  // test above.
  EXPECT_EQ(Hooked(), "");
}

}  // namespace
}  // namespace game
