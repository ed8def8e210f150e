// What the 3D scene costs: choosing what to draw, and a whole frame of it with an interface on top.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/Engine.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/InstanceDrawer.h"
#include "engine/render/Renderer.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/art/ModelLibrary.h"
#include "game/art/land/SampleIsland.h"
#include "tests/engine/BoxMesh.h"

namespace engine {
namespace {

Vec3 Place(int i, int across, float apart) {
  return Vec3(i % across - across / 2, 0, i / across - across / 2) * apart;
}

// A camera that moves over 5,000 copies of 20 meshes, a tenth of which walk: the work of the processor alone.
void ChooseAmong5000(benchmark::State& state) {
  engine::Run run;
  if (!run.Get<Window>().Open({.headless = true})) return state.SkipWithError("no way to draw");
  RenderWorld world;
  std::vector<std::shared_ptr<Mesh>> meshes;
  for (int i = 0; i < 20; ++i) meshes.push_back(std::make_shared<Mesh>(BoxMesh(Vec3(-1), Vec3(1), {})));
  std::vector<InstanceId> copies;
  for (int i = 0; i < 5000; ++i)
    copies.push_back(world.Add(meshes[size_t(i) % 20], glm::translate(Mat4(1), Place(i, 70, 3))));
  InstanceDrawer still, lively;
  Eye eye = game::IslandEye();
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    eye.position.x += frame % 200 < 100 ? 0.1f : -0.1f;
    for (int i = 0; i < 5000; i += 10)
      world.Move(copies[size_t(i)], glm::translate(Mat4(1), Place(i, 70, 3) + Vec3(frame % 10, 0, 0)));
    still.Gather(world, eye.ToClip(1.78f), eye, {InstanceDrawer::Which::Still});
    lively.Gather(world, eye.ToClip(1.78f), eye, {InstanceDrawer::Which::Lively});
  }
  state.counters["seen"] = still.Count() + lively.Count();
}
BENCHMARK(ChooseAmong5000)->Unit(benchmark::kMillisecond);

// 2,000 buildings as the game draws them, all in the picture, and a window of 200 widgets.
void FrameOf2000Buildings(benchmark::State& state) {
  engine::Run run;
  if (!run.Get<Window>().Open({.size = {1280, 720}, .headless = true}))
    return state.SkipWithError("no way to draw");
  run.Get<Renderer>().SetQuality({.tier = Quality::Tier::Plain});
  game::ModelLibrary& models = run.Get<game::ModelLibrary>();
  constexpr std::string_view kNames[] = {"farmhouse", "bakery", "barn", "feed_mill", "well", "silo"};
  for (int i = 0; i < 2000; ++i) {
    Object* house = Object::Create("house");
    house->SetLocalPosition(Place(i, 45, 8));
    for (const game::Model::Part& part : models.Get(kNames[i % 6]).parts)
      if (part.mesh) house->Add<Drawable>(part.mesh);
  }
  const Eye eye = game::IslandEye({0, 0}, 330);
  Object* camera = Object::Create("camera");
  camera->SetPosition(eye.position);
  camera->SetRotation(eye.rotation);
  camera->Add<Camera>()->fieldOfView = eye.fieldOfView;
  camera->Get<Camera>()->farthest = 2000;
  run.Get<Views>().Open("BenchWindow", Canvas::Create("ui")->object);

  Engine& engine = run.Get<Engine>();
  auto draw = [&] {
    engine.Step(1 / 30.);
    engine.Draw();
    glFinish();
  };
  draw();  // the first one hands all meshes to the card
  for (auto _ : state) draw();
  state.counters["drawn"] = run.Get<Renderer>().DrawnCount();
}
BENCHMARK(FrameOf2000Buildings)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
