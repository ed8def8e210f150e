// A small window and a world to draw in it, as a machine without a graphics card does.
#pragma once
#include <gtest/gtest.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Renderer.h"
#include "tests/engine/BoxMesh.h"

namespace engine {

inline Mat4 At(Vec3 place) { return glm::translate(Mat4(1), place); }

inline constexpr Quality kGrowing{.tier = Quality::Tier::Plain, .growsFine = true};

// An eye 20 units above the origin that looks straight down, x to the right and z up.
struct RendererFixture : testing::Test {
  engine::Run run;
  Renderer& renderer = run.Get<Renderer>();
  RenderWorld world;
  Shot shot{.ambience = Ambience::Noon()};
  gl::Framebuffer target;

  void SetUp() override {
    ASSERT_TRUE(run.Get<Window>().Open({.size = {200, 200}, .headless = true}));
    renderer.SetQuality({.tier = Quality::Tier::Plain});
    target = gl::Framebuffer({200, 200}, gl::Format::Rgba8);
    shot.eye = {.position = {0, 20, 0},
                .rotation = glm::angleAxis(glm::radians(90.f), Vec3(1, 0, 0)),
                .orthographic = true,
                .halfHeight = 10};
    shot.ambience.sunDirection = glm::normalize(Vec3(-1, 1, 0));
  }
  std::shared_ptr<Mesh> Box(Vec3 low, Vec3 high, Color color) {
    return std::make_shared<Mesh>(BoxMesh(low, high, color));
  }
  // How far two pictures are apart, in parts of a step between two shades.
  static double Difference(const Bitmap& a, const Bitmap& b) {
    double sum = 0;
    for (size_t i = 0; i < a.pixels.size(); ++i) sum += std::abs(a.pixels[i] - b.pixels[i]);
    return sum / double(a.pixels.size());
  }
  Color Seen(float x, float z) {
    const Bitmap image = target.Read();
    const uint8_t* pixel = &image.pixels[(size_t(100 + z * 10) * 200 + size_t(100 + x * 10)) * 4];
    return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, float(pixel[3]) / 255};
  }
};

}  // namespace engine
