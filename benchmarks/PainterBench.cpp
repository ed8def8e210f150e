#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"

using namespace engine;

namespace {

// What painting a full interface costs the processor, and with it the graphics card: in a small picture it is
// the work for each shape that counts, not the pixels.
void PaintInterface(benchmark::State& state) {
  Run run;
  if (!Run::Get<Window>().Open({.headless = true})) return state.SkipWithError("no way to draw");
  const gl::Framebuffer target({480, 270}, gl::Format::Rgba8);
  Painter& painter = Run::Get<Painter>();
  std::vector<TextLayout> texts;
  for (int i = 0; i < 200; ++i) texts.emplace_back("Warehouse " + std::to_string(i), TextStyle());
  for (auto _ : state) {
    painter.Begin(target, {0, 0, 1920, 1080});
    for (int i = 0; i < 2000; ++i) {
      const Vec2 at(i % 50 * 38, i / 50 * 26);
      painter.Box({at.x, at.y, 36, 24}, 8, {Color::Hex(0x6DB944), Color::Hex(0x82BC50)});
    }
    for (size_t i = 0; i < texts.size(); ++i) {
      painter.Text(texts[i], {float(i % 10) * 190, 1000 - float(i / 10) * 50},
                   {.color = Color::Hex(0xFFF8EA), .outline = Color::Hex(0x4A3347), .outlineWidth = 4});
    }
    painter.End();
    glFinish();
  }
  state.counters["shapes"] = painter.LastCost().shapes;
  state.counters["batches"] = painter.LastCost().batches;
}
BENCHMARK(PaintInterface)->Unit(benchmark::kMillisecond);

}  // namespace
