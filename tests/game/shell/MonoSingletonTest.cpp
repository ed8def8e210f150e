/*
 * Checks how a component singleton is found in the scene, made on demand and replaced once its
 * object is gone. Init belongs to being chosen as the instance: a second Sky in the scene stays
 * uninitialised until the first is destroyed and Instance has to pick again. A scene load takes a
 * Sky away with the old scene, while the Host from MonoSingleGenerator stays the same object.
 */
#include "game/shell/MonoSingleton.h"

namespace game {
namespace {

struct Sky : MonoSingleton<Sky> {
  int inits = 0;
  void Init() override { ++inits; }
};
struct Host : Component {};

TEST(MonoSingletonTest, IsFoundInTheSceneOrMade) {
  engine::Run run;
  World& world = run.Get<World>();
  EXPECT_EQ(Sky::Find(), nullptr);
  Sky& made = Sky::Instance();
  EXPECT_EQ(made.object->name, "Singleton of Sky");
  Sky* second = Object::Create("second sky")->Add<Sky>();
  EXPECT_EQ(&Sky::Instance(), &made);
  EXPECT_EQ(made.inits, 1);
  EXPECT_EQ(second->inits, 0);

  made.object->DestroyNow();
  EXPECT_EQ(&Sky::Instance(), second);
  EXPECT_EQ(second->inits, 1);

  Host& host = MonoSingleGenerator<Host>::Entity();
  world.DefineScene("island", [] {});
  world.Load("island");
  world.Update();
  EXPECT_EQ(Sky::Find(), nullptr);
  EXPECT_EQ(&MonoSingleGenerator<Host>::Entity(), &host);
}

// An object asks for the manager that wakes up after it.
struct Early : Component {
  Sky* sky = nullptr;
  void Awake() override { sky = &Sky::Instance(); }
};

TEST(MonoSingletonTest, IsReadyBeforeItHasWokenUp) {
  engine::Run run;
  Object* scene = Object::Create("scene");
  // Keeps both components asleep while they are added. Activating the scene then wakes early
  // before sky, so Instance has to find and initialise a Sky that hasn't had its Awake. The count
  // of 1 shows that waking up later doesn't run Init again.
  scene->SetActive(false);
  Early* early = Object::Create("early", scene)->Add<Early>();
  Sky* sky = Object::Create("sky", scene)->Add<Sky>();
  scene->SetActive(true);
  EXPECT_EQ(early->sky, sky);
  EXPECT_EQ(sky->inits, 1);
}

}  // namespace
}  // namespace game
