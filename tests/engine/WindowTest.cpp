/*
 * Checks the way from system event to input, and drawing where there is no display. The fixture
 * opens a headless window of 320 by 200; its tests push events into SDL's queue, and Poll carries
 * them through the window into Input, whose state is then read. Others draw into a framebuffer, or
 * hand over a broken shader or picture and look for its name in the captured log. Two tests do
 * without the fixture: one needs Open to fail, the other needs no window.
 */
#include "engine/platform/Window.h"

#include <epoxy/gl.h>

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/platform/Sdl.h"
#include "engine/platform/SdlInput.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Gl.h"

namespace engine {
namespace {

struct WindowTest : testing::Test {
  engine::Run run;
  Window& window = run.Get<Window>();
  Input& input = run.Get<Input>();
  void SetUp() override { ASSERT_TRUE(window.Open({.size = {320, 200}, .headless = true})); }
  // The window has to take the events out of SDL's queue first; NextFrame then turns to the frame
  // in which the tests read them.
  void Poll() {
    window.Poll();
    input.NextFrame();
  }
};

TEST_F(WindowTest, SystemEventsBecomeInput) {
  SDL_Event press{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 10, .y = 20}};
  SDL_Event escape{.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_ESCAPE}}};
  SDL_Event finger{.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 777, .x = 0.5f, .y = 0.25f}};
  for (SDL_Event* event : {&press, &escape, &finger}) Sdl().SDL_PushEvent(event);
  Poll();
  // SDL counts y from the top, Input from the bottom: 200 - 20 = 180.
  EXPECT_EQ(input.MousePosition(), Vec2(10, 180));
  EXPECT_TRUE(input.IsHeld(MouseButton::Left));
  EXPECT_TRUE(input.WasPressed(Key::Back));
  ASSERT_EQ(input.Touches().size(), 1u);
  // SDL's id 777 becomes 0 for the first finger. Its place comes as a share of the window, so 0.5
  // * 320 = 160 and (1 - 0.25) * 200 = 150.
  EXPECT_EQ(input.Touches()[0].finger, 0);
  EXPECT_EQ(input.Touches()[0].position, Vec2(160, 150));

  // No button or finger is released here, so the loss of focus alone has to let go of everything
  // that was held.
  SDL_Event focusLost{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}};
  Sdl().SDL_PushEvent(&focusLost);
  Poll();
  EXPECT_FALSE(input.IsHeld(MouseButton::Left));
  EXPECT_TRUE(input.Touches().empty());
}

// Over ssh, say, SDL draws where nobody can see it.
TEST(WindowWithoutADisplay, SaysWhatIsMissingAndDoesNotOpen) {
  engine::Run run;
  LogCapture log;
  // SDL reads this variable when its video starts, so it is set before Open and removed
  // afterwards, or later tests would inherit it.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  EXPECT_FALSE(run.Get<Window>().Open({.size = {320, 200}}));
  unsetenv("SDL_VIDEODRIVER");
  EXPECT_TRUE(log.Has("--headless"));
}

TEST(SdlInput, AnEventWithoutATimeOfItsOwnNeverLengthensAPress) {
  // The span runs from 1000 to 1125 ms. A stamp of 1025 is 100 ms old, hence 0.1. The stamp 1126
  // lies after the end and can't be used: a press then counts as new (0) and a release as old as
  // the span (0.125), which makes the press between them shorter, not longer.
  const auto age = [](uint32_t type, uint32_t stamp) {
    return SdlInput::Age({.common = {.type = type, .timestamp = stamp}}, 1000, 1125);
  };
  EXPECT_DOUBLE_EQ(age(SDL_MOUSEBUTTONDOWN, 1025), 0.1);
  EXPECT_DOUBLE_EQ(age(SDL_MOUSEBUTTONUP, 1105), 0.02);
  EXPECT_DOUBLE_EQ(age(SDL_MOUSEBUTTONDOWN, 1126), 0);
  EXPECT_DOUBLE_EQ(age(SDL_MOUSEBUTTONUP, 1126), 0.125);
}

TEST_F(WindowTest, ResizesAndPausesWhenHidden) {
  window.Resize({640, 360});
  Poll();
  EXPECT_EQ(window.Size(), IVec2(640, 360));
  SDL_Event hide{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}};
  Sdl().SDL_PushEvent(&hide);
  Poll();
  EXPECT_TRUE(window.IsHidden());
}

TEST_F(WindowTest, DrawsWithoutADisplay) {
  gl::Framebuffer target({4, 4}, gl::Format::Rgba8);
  // The corners come from gl_VertexID alone: (-1, -1), (3, -1) and (-1, 1). The slanted edge
  // passes below the centre of the upper right pixel, which keeps the blue background.
  gl::Program program(
      "half", "void main() { gl_Position = vec4(gl_VertexID % 2 * 4 - 1, gl_VertexID / 2 * 2 - 1, 0, 1); }",
      "out vec4 color; void main() { color = vec4(1, 0, 0, 1); }");
  // A core profile draws nothing without a bound vertex array, even if the shader reads no
  // attributes.
  gl::VertexArray none;
  target.Bind();
  glClearColor(0, 0, 1, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  program.Use();
  none.Bind();
  glDrawArrays(GL_TRIANGLES, 0, 3);
  Bitmap image = target.Read();
  EXPECT_EQ(image.pixels[0], 255);     // lower left: the triangle
  EXPECT_EQ(image.pixels[15 * 4], 0);  // upper right: the background
  EXPECT_EQ(image.pixels[15 * 4 + 2], 255);
  window.Present();
}

TEST_F(WindowTest, BrokenShaderIsLoggedAndReplaced) {
  LogCapture log;
  // Nothing declares wet, so the fragment shader can't compile, yet the program has to remain
  // usable.
  gl::Program program("water", "void main() { gl_Position = vec4(0, 0, 0, 1); }",
                      "void main() { color = wet; }");
  EXPECT_TRUE(log.Has("water"));
  EXPECT_TRUE(program);
}

TEST_F(WindowTest, BrokenPictureIsLoggedByName) {
  LogCapture log;
  EXPECT_TRUE(Bitmap::Decode(std::array<uint8_t, 4>{1, 2, 3, 4}, "Icons/Corn").IsEmpty());
  EXPECT_TRUE(log.Has("Icons/Corn"));
  EXPECT_TRUE(Bitmap::Load("nowhere/Icons/Wheat.png").IsEmpty());
  EXPECT_TRUE(log.Has("nowhere/Icons/Wheat.png"));
}

}  // namespace
}  // namespace engine
