#include "game/ui/WindowMotion.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr float kSeconds = UIModule::AnimTime / 1000.f, kSmall = 0.35f;

// The last window that filled the screen.
struct LastWhole {
  double end = -1;
};

}  // namespace

bool WindowMotion::FillsScreen(const Object& window) {
  const Box* box = Box::Of(&window);
  return box->AnchorMin() != box->AnchorMax();
}

void WindowMotion::Open(Object& window) {
  constexpr float kGrow = 0.16f, kSettle = 0.09f, kAppear = 0.1f;
  constexpr float kFirst = 0.4f;    // already the first frame answers the tap
  constexpr float kBeyond = 1.02f;  // more would push its title under the counters
  const bool fills = FillsScreen(window);
  if (fills && Run::Get<Clock>().RealTime() - Run::Get<LastWhole>().end < kAppear) return;
  Group* group = window.GetOrAdd<Group>();
  group->alpha = kFirst;
  Tween::To<&Group::alpha>(group, 1, kAppear, {.unscaled = true});
  if (fills) return;
  const Vec3 size = window.LocalScale();
  window.SetLocalScale(size * kSmall);
  Tween::Chain(&window,
               {Tween::Scale(&window, size * kBeyond, kGrow, {.ease = Ease::OutQuad}),
                Tween::Scale(&window, size, kSettle, {.ease = Ease::InOutSine})},
               {.unscaled = true});
}

void WindowMotion::End(Object& window) {
  if (FillsScreen(window)) Run::Get<LastWhole>().end = Run::Get<Clock>().RealTime();
  window.DestroyNow();
}

void WindowMotion::Close(Object& window, float solid) {
  const bool shrinks = !FillsScreen(window);
  const float delay = shrinks ? kSeconds * solid : 0;
  Group* group = window.GetOrAdd<Group>();
  group->takesTouches = false;
  if (!window.Active() || group->alpha <= 0) return window.Destroy();
  Tween::KillAll(&window);
  Tween::KillAll(group);
  Tween::To<&Group::alpha>(group, 0, kSeconds - delay, {.delay = delay, .unscaled = true});
  Tween::Scale(&window, window.LocalScale() * (shrinks ? kSmall : 1), kSeconds,
               {.ease = Ease::InOutSine, .unscaled = true, .onComplete = [&window] { window.Destroy(); }});
}

}  // namespace game
