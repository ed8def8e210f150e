// What a window costs: opening it from its template, and painting it.
#include <benchmark/benchmark.h>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"

namespace engine {
namespace {

// A window of 200 widgets.
struct BenchWindow : View {
  std::array<Part<Text>, 100> label;
  std::array<Part<Button>, 100> button;
  FIELDS(label, button)
};
VIEW(BenchWindow, View, "Bench/Window")

void OpenAndCloseWindow(benchmark::State& state) {
  engine::Run run;
  Canvas* canvas = Canvas::Create("ui");
  Run::Get<Views>().Pattern("BenchWindow");
  for (auto _ : state) {
    Run::Get<Views>().Open("BenchWindow", canvas->object)->Destroy();
    Run::Get<World>().Update();
    Run::Get<World>().LateUpdate();
  }
}
BENCHMARK(OpenAndCloseWindow)->Unit(benchmark::kMillisecond);

void PaintWindow(benchmark::State& state) {
  engine::Run run;
  if (!Run::Get<Window>().Open({.headless = true})) return state.SkipWithError("no way to draw");
  Canvas* canvas = Canvas::Create("ui");
  Run::Get<Views>().Open("BenchWindow", canvas->object);
  gl::Framebuffer target({1280, 720}, gl::Format::Rgba8);
  Painter& painter = Run::Get<Painter>();
  double painted = 0;
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    painter.Begin(target, {0, 0, 1280, 720});
    Run::Get<Canvases>().Paint(painter);
    painted += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    painter.End();
  }
  // Without the software renderer's share.
  state.counters["cpuMs"] = benchmark::Counter(painted * 1000, benchmark::Counter::kAvgIterations);
}
BENCHMARK(PaintWindow)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
