#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Renderer.h"
#include "tests/engine/BoxMesh.h"

namespace engine {
namespace {

void BM_TwoThousandBuildings(benchmark::State& state) {
  engine::Run run;
  Window& window = run.Get<Window>();
  if (!window.Open({.size = {1280, 720}, .headless = true})) return state.SkipWithError("no window");
  MeshData house;
  AddBox(house, {-1, 0, -1}, {1, 1.5f, 1}, Color::Hex(0xFBEBCB));
  AddBox(house, {-1.2f, 1.5f, -1.2f}, {1.2f, 2.3f, 1.2f}, Color::Hex(0xE8694A));
  for (int i = 0; i < 24; ++i)
    AddBox(house, {-.9f + .1f * float(i % 12), .3f + .6f * float(i / 12), -1.1f},
           {-.85f + .1f * float(i % 12), .8f + .6f * float(i / 12), -1.f}, Color::Hex(0x7E5238));
  RenderWorld world;
  auto mesh = std::make_shared<Mesh>(house);
  for (int i = 0; i < 2000; ++i)
    world.Add(mesh, glm::translate(Mat4(1), Vec3(i % 45 * 3 - 67, 0, i / 45 * 3 - 67)));
  MeshData ground;
  AddBox(ground, {-100, -1, -100}, {100, 0, 100}, Color::Hex(0x82BC50));
  world.Add(std::make_shared<Mesh>(ground), Mat4(1));
  Renderer& renderer = run.Get<Renderer>();
  renderer.SetQuality({.tier = Quality::Tier::Plain});
  gl::Framebuffer target({1280, 720}, gl::Format::Rgba8);
  Shot shot{.ambience = Ambience::Noon(), .middle = 130};
  shot.eye.rotation = Quat(Vec3(glm::radians(41.f), glm::radians(-35.f), 0));
  shot.eye.fieldOfView = 60;
  shot.eye.position = shot.eye.rotation * Vec3(0, 0, -130);
  for (auto _ : state) {
    shot.time += 1 / 30.;
    renderer.Draw(world, shot, target);
    glFinish();
  }
  state.counters["drawn"] = renderer.DrawnCount();
}
BENCHMARK(BM_TwoThousandBuildings)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
