/*
 * Checks that the orthographic camera keeps its width and the perspective one follows the aspect
 * in windows of three shapes, each time after Update and LateUpdate have run, and that the sign
 * ends up turned like the camera.
 */
#include "game/base/components/CameraFit.h"

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"

namespace game {
namespace {

TEST(CameraFit, ShowsTheSameWidthInEveryWindow) {
  engine::Run run;
  Object* eye = Object::Create("eye");
  Camera* camera = eye->Add<Camera>();
  camera->orthographic = true;
  eye->Add<ResizeCamera>();
  Object* tall = Object::Create("tall");
  Camera* perspective = tall->Add<Camera>();
  tall->Add<VertMinusCameraFov>();
  Object* sign = Object::Create("sign");
  sign->Add<LookAtCamera>()->lookCamera = camera;
  eye->SetRotation(glm::angleAxis(1.f, Vec3(0, 1, 0)));

  for (const Vec2 window : {Vec2(1920, 1080), {1080, 1080}, {1080, 2400}}) {
    run.Get<Canvases>().SetWindow(window);
    run.Get<World>().Update();
    run.Get<World>().LateUpdate();
    const float aspect = window.x / window.y;
    // At 1080 x 2400 the aspect is 0.45, so halfHeight has to be 12.
    EXPECT_NEAR(camera->halfHeight * 2 * aspect, 10.8f, 0.01f);
    const float width = std::tan(glm::radians(perspective->fieldOfView) / 2) * aspect;
    EXPECT_NEAR(width, std::tan(glm::radians(30.f)) * (aspect < 0.5f ? 1080 : 1440) / 1920, 0.001f);
  }
  // A quaternion and its negative are the same turn, hence the absolute value.
  EXPECT_GT(std::abs(glm::dot(sign->Rotation(), eye->Rotation())), 0.999f);
}

}  // namespace
}  // namespace game
