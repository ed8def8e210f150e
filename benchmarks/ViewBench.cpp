// What a window costs: opening it from its template, painting it, and scrolling a long list in it.
#include <benchmark/benchmark.h>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ListView.h"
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
// RenderBench.cpp opens this window by the string "BenchWindow" too, so a new name has to be
// carried there.
VIEW(BenchWindow, View)

void OpenAndCloseWindow(benchmark::State& state) {
  engine::Run run;
  Canvas* canvas = Canvas::Create("ui");
  // Asked for once before the loop, so that the first request for the pattern isn't timed.
  Run::Get<Views>().Pattern("BenchWindow");
  for (auto _ : state) {
    Run::Get<Views>().Open("BenchWindow", canvas->object)->Destroy();
    // The world's updates count towards the time, as opening and destroying a window may leave
    // work to them.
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
  // Seconds, summed over all iterations. The counter turns them into milliseconds and divides by
  // the frames: 0.5 s over 1,000 frames reads as 0.5.
  double painted = 0;
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    painter.Begin(target, {0, 0, 1280, 720});
    Run::Get<Canvases>().Paint(painter);
    // The sum is taken before End(), so the counter covers Begin() and Paint() alone, while the
    // benchmark's own time includes End().
    painted += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    painter.End();
  }
  // The processor's time, without the software renderer's share.
  state.counters["cpuMs"] = benchmark::Counter(painted * 1000, benchmark::Counter::kAvgIterations);
}
BENCHMARK(PaintWindow)->Unit(benchmark::kMillisecond);

struct BenchRow : View {
  Part<Text> name;
  Part<Button> buy;
  FIELDS(name, buy)
};
VIEW(BenchRow, View)

struct BenchList : View {
  List<BenchRow> rows;
  FIELDS(rows)
};
VIEW(BenchList, View)

constexpr std::string_view kList = R"(BenchList size=800x700
  rows size=800x700
    BenchRow size=800x70
      name left=20,0 size=400x50
      buy right=-20,0 size=200x60 text=Buy
)";

// A frame while a finger pulls a list of 1,000 rows: most of them bring a new row.
void ScrollList(benchmark::State& state) {
  engine::Run run;
  if (!Run::Get<Window>().Open({.headless = true})) return state.SkipWithError("no way to draw");
  // Built straight from the text above, so no stored template is needed. The result serves as a
  // pattern, and the list that scrolls is a copy of it under the canvas.
  Object* pattern = Run::Get<Views>().Build(*ViewClass::Find("BenchList"), kList, "List.view");
  Canvas* canvas = Canvas::Create("ui");
  const auto& rows = Object::Instantiate(*pattern, canvas->object)->Get<BenchList>()->rows;
  rows->Show(1000,
             [](int i, Object& row) { row.Get<BenchRow>()->name->text = "Warehouse " + std::to_string(i); });
  const gl::Framebuffer target({1280, 720}, gl::Format::Rgba8);
  Painter& painter = Run::Get<Painter>();
  int shown = 0;
  for (auto _ : state) {
    // Moves on by 50 a frame. Rows are 70 high, so without gaps about five frames in seven reach a
    // new row. At the end, after some 1,390 frames, the list jumps back to the top and the
    // benchmark can run for any number of iterations.
    rows->SetOffset({0, rows->Progress().y < 1 ? rows->Offset().y + 50 : 0});
    Run::Get<World>().Update();
    Run::Get<World>().LateUpdate();
    painter.Begin(target, {0, 0, 1280, 720});
    Run::Get<Canvases>().Paint(painter);
    painter.End();
    // Overwritten in each frame, so the counter shows the last frame's shapes and not an average.
    shown = painter.LastCost().shapes;
  }
  state.counters["shapes"] = shown;
}
BENCHMARK(ScrollList)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
