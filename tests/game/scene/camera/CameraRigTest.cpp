// The cameras without perspective, the switch between the two kinds, and what both are asked for.
#include "engine/core/EventBus.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/scene/camera/CameraModeSwitcher.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

using namespace CameraEvents;

// Rig() sets up the camera under test, and `lens` gives access to its size and projection. The
// last test makes no rig and uses the camera that is already there.
class CameraRigTest : public Builder {
 protected:
  // Makes a second camera, which shows the island in place of the usual one.
  CameraModeSwitcher& Rig(std::unique_ptr<CameraOrthoBase> ortho,
                          CameraBoundaries area = {{Vec3(-150), Vec3(150)}}) {
    Object* object = Object::Create("Rig");
    lens = object->Add<Camera>(-1);
    object->SetRotation(FromEuler({45, 0, 0}));
    // The camera is moved back 30 units along its own line of sight, so it looks at the ground at
    // (50, 60) whatever its rotation is.
    object->SetPosition(At({50, 0, 60}) - object->Forward() * 30.f);
    return *object->Add<CameraModeSwitcher>(std::move(ortho), area, true);
  }
  Object& House() { return *map.GetConstruction(map.GetUnits(kFarmhouse).front()->uid)->object; }
  Camera* lens = nullptr;
};

TEST(CameraBoundariesTest, WhatIsOutsideComesToTheEdgeAtItsOwnHeight) {
  const Bounds square{{-10, 0, -10}, {10, 0, 10}};
  const CameraBoundaries box{square}, circle{square, CameraBoundaries::Type::Circle};
  // The box limits each axis by itself: x goes from 30 to 10, while z stays at 9 and the height at
  // 7.
  EXPECT_EQ(box.ClampPointsXZ({30, 7, 9}), Vec3(10, 7, 9));
  // The circle has a radius of 10. The point (30, 40) is 50 from its center, so it is scaled by
  // 10/50 to (6, 8).
  EXPECT_LT(glm::distance(circle.ClampPointsXZ({30, 7, 40}), Vec3(6, 7, 8)), 1e-4f);
  EXPECT_EQ(circle.ClampPointsXZ({6, 7, 8}), Vec3(6, 7, 8));
}

TEST_F(CameraRigTest, WithoutPerspectiveAPinchChangesTheSizeAndNotTheHeight) {
  CameraModeSwitcher& rig = Rig(std::make_unique<CameraTopDownOrtho>());
  const float size = lens->halfHeight;
  // Without perspective the rays are parallel, so the start of a ray tells which place is under
  // the fingers. Its height is dropped.
  const auto atFingers = [&] { return lens->RayThrough({800, 360}).origin * Vec3(1, 0, 1); };
  const Vec3 between = atFingers();
  // The gap grows from 100 to 200 pixels around (800, 360), so half the size must be shown and
  // that point must stay put.
  person.MoveTwoFingers([](float t) { return std::array{Vec2(750 - 50 * t, 360), Vec2(850 + 50 * t, 360)}; });
  EXPECT_LT(glm::distance(between, atFingers()), 0.3f);
  EXPECT_NEAR(lens->halfHeight, size / 2, 0.2);
  EXPECT_NEAR(lens->object->Position().y, CameraOrthoBase::kFixedDistance, 1e-3);

  const Vec3 before = rig.Active().FinalOffset();
  person.DragAt({600, 360}, {400, 360});
  EXPECT_GT(rig.Active().FinalOffset().x, before.x + 1);
}

TEST_F(CameraRigTest, ADragThatTurnsSpinsOnWhereItMay) {
  CameraBase& camera = Rig(std::make_unique<CameraIsometricOrtho>()).Active();
  camera.oneFingerDrag = CameraBase::InputMap::Rotate;
  const Vec3 center = camera.FinalOffset();
  test.Frame();
  // The yaw starts at 0 and follows the 200 pixels sideways. The 100 pixels of height must change
  // nothing, so the pitch stays at 45.
  person.DragAt({500, 300}, {700, 400});
  test.Play(1);
  EXPECT_NEAR(camera.PitchAndYaw().y, 50, 10);
  EXPECT_EQ(camera.PitchAndYaw().x, 45);
  EXPECT_EQ(camera.FinalOffset(), center);

  camera.yawMinMax = Vec2(30, 60);
  // From about 50 degrees, 400 pixels would lead far beyond 60, so the turn has to stop exactly at
  // the limit.
  person.DragAt({500, 300}, {900, 300});
  EXPECT_EQ(camera.PitchAndYaw().y, 60);
  // With the limit still in force the yaw could not go beyond 60, and no spin would be seen below.
  camera.yawMinMax.reset();

  camera.enableRotationInertia = true;
  person.DragAt({500, 300}, {700, 300});
  const float released = camera.PitchAndYaw().y;
  test.Play(1);
  EXPECT_GT(camera.PitchAndYaw().y, released + 5);
}

TEST_F(CameraRigTest, TheOtherModeTakesOverWhatIsLookedAt) {
  CameraModeSwitcher& rig = Rig(std::make_unique<CameraIsometricOrtho>());
  int focused = 0;
  const Subscription heard = Subscribe<OnFocusComplete>([&](const OnFocusComplete&) { ++focused; });
  Publish(OnRequestObjectFocus{&House()});
  test.Play(1.5);
  EXPECT_GT(focused, 0);

  // Asked for twice, the mode must stay the same: this action sets the perspective and doesn't
  // toggle it.
  for (int again = 0; again < 2; ++again) Publish(OnRequestButtonAction{Action::ForcePerspectiveMode});
  test.Play(1.5);
  EXPECT_FALSE(lens->orthographic);
  EXPECT_NEAR(lens->fieldOfView, 60, 1e-3);
  EXPECT_LT(glm::distance(rig.Active().FinalOffset(), House().Position()), 0.1f);

  // This action does toggle, so it leads back to the view without perspective.
  Publish(OnRequestButtonAction{Action::SwitchPerspective});
  test.Play(1.5);
  EXPECT_TRUE(lens->orthographic);
}

TEST_F(CameraRigTest, TheHomeCameraFollowsRisesAndFreezesOnRequest) {
  const auto& camera = engine::Run::Get<CameraPerspective>();
  Object* walker = Object::Create("walker");
  Publish(OnRequestObjectFollow{walker});
  Publish(OnRequestGroundHeightChange{3, 0.5f});
  // The walker moves after the request, so a camera that had just noted the first position would
  // miss it. The raised ground adds 3 to the height that is expected.
  walker->SetPosition(At({45, 0, 62}));
  test.Play(1);
  EXPECT_LT(glm::distance(camera.FinalOffset(), At({45, 0, 62}) + Vec3(0, 3, 0)), 0.01f);

  for (const bool frozen : {true, false}) {
    Publish(OnRequestButtonAction{Action::DisableCameraMoves, frozen});
    EXPECT_EQ(engine::Run::Get<TheCamera>().GetCameraStatic(), frozen);
  }
}

}  // namespace
}  // namespace game
