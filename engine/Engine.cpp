/*
 * Moves all parts of the engine on by one frame and then paints it. Step lets time pass, with
 * sleeps and hidden windows dealt with before the clock moves; Draw puts the scene and the
 * interface into picture_, which Refine can improve afterwards. The parts themselves come from
 * Run::Get, so this class keeps little more than the picture and what it last knew of pauses and
 * sleep.
 */
#include "engine/Engine.h"

#include <utility>

#include "engine/animation/Tweens.h"
#include "engine/audio/Speaker.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/net/Network.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Window.h"
#include "engine/render/Painter.h"
#include "engine/scene/World.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

namespace engine {

// When the stage blurs, one part of the canvases goes into its picture through onBlur; Draw later
// paints the other part on top.
Engine::Engine() {
  Run::Get<Pointers>().inScene = [](Vec2 point) { return Run::Get<Stage>().Touched(point); };
  Run::Get<Stage>().onBlur = [](const gl::Framebuffer& picture) {
    Painter& painter = Run::Get<Painter>();
    painter.Begin(picture, {0, 0, float(picture.Size().x), float(picture.Size().y)});
    Run::Get<Canvases>().PaintPart(painter, true);
    painter.End();
  };
}

void Engine::WatchForSleep(std::function<double()> asleep) {
  asleep_ = std::move(asleep);
  // Sleep from before this call doesn't count.
  noticedSleep_ = asleep_();
}

void Engine::NoticeSleep() {
  constexpr double kShortest = 0.5;  // less is the jitter of reading two clocks
  const double slept = asleep_ ? asleep_() - noticedSleep_ : 0;
  // What is too short isn't lost: noticedSleep_ stays, so 0.3 seconds now and 0.3 later are
  // noticed together as 0.6.
  if (slept < kShortest) return;
  noticedSleep_ += slept;
  // If a hidden window has paused the world already, that pause must outlast the sleep.
  if (!paused_) Run::Get<World>().Pause(true);
  Run::Get<Clock>().Sleep(slept);
  if (!paused_) Run::Get<World>().Pause(false);
}

void Engine::Step(double seconds) {
  NoticeSleep();
  World& world = Run::Get<World>();
  Window& window = Run::Get<Window>();
  if (window.IsOpen()) {
    window.Poll();
    Run::Get<Canvases>().SetWindow(window.Size());
    // Only a change is passed on, not each hidden frame.
    if (window.IsHidden() != paused_) {
      world.Pause(paused_ = window.IsHidden());
      Run::Get<Speaker>().Pause(paused_);
    }
  }
  // Ahead of all updates, which read the time of this frame from the clock.
  Run::Get<Clock>().Step(seconds);
  Run::Get<Input>().NextFrame();
  Run::Get<Pointers>().Update();
  Network::Get().Poll();
  world.Update();
  Run::Get<Scheduler>().Step();
  Run::Get<Tweens>().Step();
  world.LateUpdate();
  Run::Get<Physics>().Step();
  Run::Get<Speaker>().Update();
  Run::Get<Scheduler>().StepLate();
}

void Engine::Refine(const std::function<double()>& secondsLeft) {
  if (picture_) Run::Get<Stage>().Refine(picture_, secondsLeft);
}

bool Engine::Draw() {
  // The wish is used up even if there is no picture yet; then the frame is drawn all the same.
  if (std::exchange(keepsPicture, false) && picture_) return false;
  Window& window = Run::Get<Window>();
  const IVec2 size = window.Size();
  // Right into a window that is seen: a software renderer would need a twentieth of the frame for a copy.
  if (picture_.Size() != size)
    picture_ =
        window.IsHeadless() ? gl::Framebuffer(size, gl::Format::Rgba8) : gl::Framebuffer::OfWindow(size);
  const bool hasScene = Run::Get<Stage>().Draw(picture_);
  Painter& painter = Run::Get<Painter>();
  const Rect whole{0, 0, float(size.x), float(size.y)};
  painter.Begin(picture_, whole);
  if (!hasScene) painter.Box(whole, 0, Color::Hex(0x7FC9D9));
  if (Run::Get<Stage>().blurred)
    Run::Get<Canvases>().PaintPart(painter, false);
  else
    Run::Get<Canvases>().Paint(painter);
  painter.End();
  return true;
}

}  // namespace engine
