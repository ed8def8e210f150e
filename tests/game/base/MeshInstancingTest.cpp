/*
 * Checks that a house of two parts can be drawn as copies on the stage instead of by its own
 * Drawables. The tests add MeshInstancing components, give the manager its camera, and compare the
 * Drawables' switches with the number of copies. Nothing is taken over before SetCamera, and time
 * passes only through Step.
 */
#include "game/base/instancing/MeshInstancingMgr.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/stage/Stage.h"
#include "tests/engine/BoxMesh.h"

namespace game {
namespace {

struct MeshInstancingTest : testing::Test {
  // Comes first, since the references below are taken from it while the fixture is built.
  engine::Run run;
  World& world = run.Get<World>();
  MeshInstancingMgr& manager = run.Get<MeshInstancingMgr>();
  std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>(engine::BoxMesh(Vec3(-1), Vec3(1), {}));

  int Copies() { return run.Get<Stage>().world.InstanceCount(); }
  void Step(double seconds) {
    run.Get<Clock>().Step(seconds);
    world.Update();
    world.LateUpdate();
  }
  Object* House() {
    Object* house = Object::Create("house");
    house->Add<Drawable>(mesh);
    Object::Create("roof", house)->Add<Drawable>(mesh);
    return house;
  }
};

TEST_F(MeshInstancingTest, TakesTheDrawingOfPartsOver) {
  Object* house = House();
  auto* instancing = house->Add<MeshInstancing>();
  EXPECT_TRUE(house->Get<Drawable>()->Enabled());  // until there is a camera
  manager.SetCamera();
  EXPECT_FALSE(house->Get<Drawable>()->Enabled());
  EXPECT_EQ(Copies(), 2);
  Object* second = Object::Instantiate(*house);
  EXPECT_EQ(Copies(), 4);

  instancing->SetEnabled(false);
  EXPECT_EQ(Copies(), 2);
  instancing->SetEnabled(true);
  Object::Create("chimney", house)->Add<Drawable>(mesh);
  instancing->RefreshInstancing();
  // Three parts of the first house and two of the second: 3 + 2 = 5.
  EXPECT_EQ(Copies(), 5);
  second->DestroyNow();
  EXPECT_EQ(Copies(), 3);
  manager.DestroySelf();
  EXPECT_EQ(Copies(), 0);
}

TEST_F(MeshInstancingTest, WaitsOnceForAMeshThatIsMissing) {
  manager.SetCamera();
  Object *late = House(), *never = House();
  for (Object* house : {late, never}) {
    house->Find("roof")->Get<Drawable>()->SetMesh(nullptr);
    house->Add<MeshInstancing>();
    EXPECT_TRUE(house->Get<Drawable>()->Enabled());
  }
  Step(0.5);
  late->Find("roof")->Get<Drawable>()->SetMesh(mesh);
  // Now 1.1 s have passed. Late got its mesh back at 0.5 s, within the wait, so it gives two
  // copies; never has only its body to show, which makes 2 + 1 = 3.
  Step(0.6);
  EXPECT_FALSE(late->Get<Drawable>()->Enabled());
  EXPECT_TRUE(never->Get<Drawable>()->Enabled());
  EXPECT_EQ(Copies(), 3);
}

}  // namespace
}  // namespace game
