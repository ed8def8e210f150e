#include "game/ui/Surprise.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/ui/OpenThings.h"

namespace game {
namespace {

// Also for presses that come before the next frame shows what this one does.
void KeepScreenBusy() {
  const Vec2 screen = Run::Get<Canvases>().Window();
  Run::Get<Pointers>().KeepBusy({0, 0, screen.x, screen.y}, 1);
}

}  // namespace

void Surprise::Begin() {
  window_ = Run::Get<OpenThings>().TopWindow();
  isSeen_ = false;
  if (window_) KeepScreenBusy();
}

// Nothing else keeps the screen busy up to its corners.
bool Surprise::Lasts() const { return Run::Get<Pointers>().IsBusy(Vec2(0)); }

void Surprise::Update() {
  constexpr double kSeconds = 0.6;  // and another moment after the last KeepBusy
  const double now = Run::Get<Clock>().UnscaledTime();
  if (window_ && !std::exchange(isSeen_, true)) until_ = now + kSeconds;
  if (window_ && now < until_) KeepScreenBusy();
}

}  // namespace game
