#include "engine/render/Renderer.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/RenderWorld.h"
#include "tests/engine/BoxMesh.h"

namespace engine {
namespace {

Mat4 At(Vec3 place) { return glm::translate(Mat4(1), place); }

// An eye 20 units above the origin that looks straight down, x to the right and z up.
struct RendererTest : testing::Test {
  engine::Run run;
  Renderer& renderer = run.Get<Renderer>();
  RenderWorld world;
  View view{.ambience = Ambience::Noon()};
  gl::Framebuffer target;

  void SetUp() override {
    ASSERT_TRUE(run.Get<Window>().Open({.size = {200, 200}, .headless = true}));
    renderer.SetQuality({.tier = Quality::Tier::Plain});
    target = gl::Framebuffer({200, 200}, gl::Format::Rgba8);
    view.eye = {.position = {0, 20, 0},
                .rotation = glm::angleAxis(glm::radians(90.f), Vec3(1, 0, 0)),
                .orthographic = true,
                .halfHeight = 10};
    view.ambience.sunDirection = glm::normalize(Vec3(-1, 1, 0));
  }
  std::shared_ptr<Mesh> Box(Vec3 low, Vec3 high, Color color) {
    return std::make_shared<Mesh>(BoxMesh(low, high, color));
  }
  Color Seen(float x, float z) {
    const Bitmap image = target.Read();
    const uint8_t* pixel = &image.pixels[(size_t(100 + z * 10) * 200 + size_t(100 + x * 10)) * 4];
    return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, float(pixel[3]) / 255};
  }
};

TEST_F(RendererTest, ThingsHaveTheirColourAndThrowShadows) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x82BC50)), Mat4(1));
  world.Add(Box({-1, 0, -1}, {1, 3, 1}, Color::Hex(0xE8694A)), At({0, 0, 2}));
  renderer.Draw(world, view, target);
  const Color box = Seen(0, 2), grass = Seen(-4, 2), shade = Seen(2.5f, 2), beyond = Seen(6, 2);
  EXPECT_GT(box.r, box.g * 1.5f);
  EXPECT_GT(grass.g, grass.r);
  EXPECT_LT(shade.g, grass.g * 0.75f);
  EXPECT_NEAR(beyond.g, grass.g, 0.03f);
  EXPECT_GT(shade.b / shade.g, grass.b / grass.g);  // the sky fills the shade
}

TEST_F(RendererTest, OnlyWhatIsInThePictureIsDrawn) {
  auto box = Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A));
  const InstanceId inside = world.Add(box, Mat4(1));
  world.Add(box, At({30, 0, 0}));
  world.Add(box, At({0, 0, -30}));
  world.Add(box, Mat4(1), {.layers = 2});
  view.layers = 1;
  renderer.Draw(world, view, target);
  EXPECT_EQ(renderer.DrawnCount(), 1);

  world.Remove(inside);
  world.Add(box, At({5, 0, 5}));
  renderer.Draw(world, view, target);
  EXPECT_EQ(renderer.DrawnCount(), 1);
  EXPECT_GT(Seen(5, 5).r, Seen(5, 5).b);
}

}  // namespace
}  // namespace engine
