/*
 * Owns the SDL window with its OpenGL context, brings in what SDL reports, and paces the frames.
 * Open builds a Native and hands it to native_ only when everything has worked, so a null native_
 * means that there is no window. Poll, Resize, Present, Hurry and WaitForNextFrame use it
 * unchecked and need a successful Open before them. Poll spreads events to Composition, Input and
 * the window's own state.
 */
#include "engine/platform/Window.h"

#include <epoxy/gl.h>
#include <malloc.h>

#include <chrono>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Utf8.h"
#include "engine/platform/Composition.h"
#include "engine/platform/Sdl.h"
#include "engine/platform/SdlInput.h"

namespace engine {

using SteadyClock = std::chrono::steady_clock;

namespace {

// `caret` is counted in characters.
void Compose(std::string text, int caret) {
  Composition& composition = Run::Get<Composition>();
  composition.caret = 0;
  // Turns characters into bytes: in "né" a caret of 2 becomes 3. It stops at the end of the text,
  // and has to run before the text is moved away.
  for (; caret > 0 && composition.caret < text.size(); --caret) NextCharacter(text, composition.caret);
  composition.text = std::move(text);
}

// Without a display, SDL draws where nobody can see it, and says nothing.
bool HasDisplay() {
  const std::string_view driver = Sdl().SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy";
}

}  // namespace

struct Window::Native {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  SdlInput input;
  Rect writtenAt;  // as SDL knows it
  uint32_t lastPoll = Sdl().SDL_GetTicks();
  SteadyClock::time_point frameStart = SteadyClock::now(), frameDue = frameStart;

  // Also cleans up after an Open that failed halfway, hence the checks. The context goes before
  // its window, and the last call matches the SDL_InitSubSystem in Open.
  ~Native() {
    if (context) Sdl().SDL_GL_DeleteContext(context);
    if (window) Sdl().SDL_DestroyWindow(window);
    Sdl().SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  IVec2 Pixels() const {
    IVec2 size;
    Sdl().SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    return size;
  }
  // On a fine screen a point of the window has several.
  float PixelsPerPoint() const {
    int points = 1;
    Sdl().SDL_GetWindowSize(window, &points, nullptr);
    // 2000 pixels across 1000 points give 2. The lower limits keep the result above zero, as
    // PlaceText divides by it.
    return float(std::max(Pixels().x, 1)) / float(std::max(points, 1));
  }
  // Tells the input method where the player writes.
  void PlaceText() {
    const Rect& place = Run::Get<Composition>().place;
    // Remembers the new place and compares the old one, so SDL hears only of changes.
    if (std::exchange(writtenAt, place) == place) return;
    const float scale = 1 / PixelsPerPoint();
    // From pixels above the lower edge to points below the upper one: with 1200 pixels, a top at
    // 400 and a scale of 0.5, y is (1200 - 400) * 0.5 = 400.
    const Vec2 corner = Vec2(place.x, float(Pixels().y) - place.Top()) * scale, size = place.Size() * scale;
    const SDL_Rect rect{int(corner.x), int(corner.y), int(size.x), int(size.y)};
    Sdl().SDL_SetTextInputRect(&rect);
  }
};

Window::Window() = default;
// Defined here, where Native is complete and can be destroyed.
Window::~Window() = default;

bool Window::IsOpen() const { return native_ != nullptr; }

bool Window::Open(const Options& options) {
  // A software renderer takes and frees megabytes in each frame. Handed back to the system every time, they
  // would cost as much as the picture.
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 512 << 20);
  mallopt(M_TOP_PAD, 64 << 20);
  // Has to come before SDL_InitSubSystem, which chooses the driver.
  if (options.headless) Sdl().SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  // A finger is a finger and a mouse is a mouse.
  Sdl().SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  Sdl().SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  // Long compositions then arrive whole as SDL_TEXTEDITING_EXT, whose text Poll must free.
  Sdl().SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  if (Sdl().SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    LogError("no window: {}", Sdl().SDL_GetError());
    return false;
  }
  // Made only after SDL_InitSubSystem has worked, because its destructor undoes that call. Each
  // early return below lets it tidy up.
  auto native = std::make_unique<Native>();
  if (!options.headless && !HasDisplay()) {
    LogError("there is no display to open a window on. With --headless the game needs none");
    return false;
  }
  // SDL reads these attributes when it creates the window and context, so they must be set before.
  Sdl().SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  Sdl().SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  Sdl().SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  Sdl().SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  native->window = Sdl().SDL_CreateWindow(
      options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.size.x, options.size.y,
      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (native->window) native->context = Sdl().SDL_GL_CreateContext(native->window);
  // One check covers both failures: without a window the context stays null too.
  if (!native->context) {
    LogError("no OpenGL 3.3: {}", Sdl().SDL_GetError());
    return false;
  }
  Sdl().SDL_GL_SetSwapInterval(options.headless ? 0 : 1);
  size_ = native->Pixels();
  native_ = std::move(native);
  headless_ = options.headless;
  return true;
}

void Window::Poll() {
  // The time of the previous poll bounds the age of events that SDL stamped only now.
  const uint32_t now = Sdl().SDL_GetTicks(), lastPoll = std::exchange(native_->lastPoll, now);
  SDL_Event event;
  while (Sdl().SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) wantsToClose_ = true;
    if (event.type == SDL_TEXTEDITING) Compose(event.edit.text, event.edit.start);
    if (event.type == SDL_TEXTEDITING_EXT) {
      Compose(event.editExt.text, event.editExt.start);
      Sdl().SDL_free(event.editExt.text);
    }
    if (event.type == SDL_WINDOWEVENT) Hear(event.window.event);
    // Comes after Hear, so a new size already counts for the events that follow it.
    if (auto ours = native_->input.Translate(event, size_, native_->PixelsPerPoint())) {
      ours->age = SdlInput::Age(event, lastPoll, now);
      Run::Get<Input>().Push(std::move(*ours));
    }
  }
  native_->PlaceText();
}

void Window::Hear(int windowEvent) {
  switch (windowEvent) {
    case SDL_WINDOWEVENT_HIDDEN:
    case SDL_WINDOWEVENT_MINIMIZED:
      hidden_ = true;
      break;
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_RESTORED:
      hidden_ = false;
      break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      // Releases that happen while another window has the focus may not arrive here, and keys
      // would seem held forever.
      Run::Get<Input>().ReleaseAll();
      break;
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      // At least 1 by 1, even when SDL reports an empty area.
      size_ = glm::max(native_->Pixels(), IVec2(1));
      break;
  }
}

void Window::Resize(IVec2 size) {
  Sdl().SDL_SetWindowSize(native_->window, size.x, size.y);
  size_ = native_->Pixels();
}

void Window::Present() { Sdl().SDL_GL_SwapWindow(native_->window); }

// A due time far in the past makes the next WaitForNextFrame count as late: it doesn't sleep, and
// starts its rhythm anew from there.
void Window::Hurry() { native_->frameDue = {}; }

double Window::WaitForNextFrame(
    const std::function<void(const std::function<double()>& secondsLeft)>& meanwhile) {
  Native& n = *native_;
  const auto frame =
      std::chrono::duration_cast<SteadyClock::duration>(std::chrono::duration<double>(1.0 / frameRate_));
  // Counts from the last due time, not from now, so that small oversleeping doesn't add up.
  n.frameDue += frame;
  auto now = SteadyClock::now();
  // The share of a frame that the work took, measured before `meanwhile` and the sleep: 10 ms at
  // 50 frames a second give 0.5. Above 1, the rate can't be kept.
  load_ = std::chrono::duration<double>(now - n.frameStart).count() * frameRate_;
  if (meanwhile) {
    // Reads the clock anew at each call, and turns negative once the frame is overdue.
    meanwhile([&] { return std::chrono::duration<double>(n.frameDue - SteadyClock::now()).count(); });
    now = SteadyClock::now();
  }
  if (n.frameDue > now) {
    std::this_thread::sleep_until(n.frameDue);
    now = SteadyClock::now();
  } else {
    n.frameDue = now;  // late: don't hurry to make up for it
  }
  // Runs from the end of one wait to the end of the next, sleep included.
  double passed = std::chrono::duration<double>(now - n.frameStart).count();
  n.frameStart = now;
  return passed;
}

bool Window::OpenPage(const std::string& url) {
  const bool web = url.starts_with("http://") || url.starts_with("https://");
  LogInfo("the page {} {}", url, web ? "opens" : "is none of the web");
  // Comes after the log line, so a run without a visible window still shows which page was asked
  // for.
  if (!web || !native_ || headless_) return false;
  if (Sdl().SDL_OpenURL(url.c_str()) == 0) return true;
  LogInfo("no browser: {}", Sdl().SDL_GetError());
  return false;
}

std::string Window::Clipboard() const {
  if (!native_) return ownClipboard_;
  char* text = Sdl().SDL_GetClipboardText();
  std::string result = text ? text : "";
  // SDL hands the text over to the caller, so it is copied first and then given back.
  Sdl().SDL_free(text);
  return result;
}

void Window::LockCursor(bool locked) {
  if (IsOpen() && !headless_) Sdl().SDL_SetRelativeMouseMode(locked ? SDL_TRUE : SDL_FALSE);
}

void Window::SetClipboard(const std::string& text) {
  // Without a window the text stays in the object, where Clipboard finds it again.
  if (native_)
    Sdl().SDL_SetClipboardText(text.c_str());
  else
    ownClipboard_ = text;
}

}  // namespace engine
