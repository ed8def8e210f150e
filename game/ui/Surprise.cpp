#include "game/ui/Surprise.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/ui/Modality.h"

namespace game {

void Surprise::Begin() {
  constexpr double kSeconds = 0.6;  // and another moment after the last KeepBusy
  window_ = Run::Get<Modality>().Top();
  until_ = Run::Get<Clock>().UnscaledTime() + kSeconds;
  Update();
}

// Nothing else keeps the screen busy up to its corners.
bool Surprise::Lasts() const { return Run::Get<Pointers>().IsBusy(Vec2(0)); }

void Surprise::Update() {
  if (!window_ || Run::Get<Clock>().UnscaledTime() >= until_) return;
  const Vec2 screen = Run::Get<Canvases>().Window();
  Run::Get<Pointers>().KeepBusy({0, 0, screen.x, screen.y});
}

}  // namespace game
