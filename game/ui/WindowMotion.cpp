#include "game/ui/WindowMotion.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr float kSeconds = UIModule::AnimTime / 1000.f, kSmall = 0.35f;

// One that fills the screen would show its edges.
bool FillsScreen(const Object& window) {
  const Box* box = Box::Of(&window);
  return box->AnchorMin() != box->AnchorMax();
}

}  // namespace

void WindowMotion::Open(Object& window) {
  constexpr float kGrow = 0.16f, kSettle = 0.09f, kAppear = 0.1f;
  constexpr float kBeyond = 1.02f;  // more would push its title under the counters
  Group* group = window.GetOrAdd<Group>();
  group->alpha = 0;
  Tween::To<&Group::alpha>(group, 1, kAppear, {.unscaled = true});
  if (FillsScreen(window)) return;
  const Vec3 size = window.LocalScale();
  window.SetLocalScale(size * kSmall);
  Tween::Chain(&window,
               {Tween::Scale(&window, size * kBeyond, kGrow, {.ease = Ease::OutQuad}),
                Tween::Scale(&window, size, kSettle, {.ease = Ease::InOutSine})},
               {.unscaled = true});
}

// Solid until it is small: else the island would show between its words.
void WindowMotion::Close(Object& window) {
  const bool shrinks = !FillsScreen(window);
  const float solid = shrinks ? kSeconds * 0.6f : 0;
  Group* group = window.GetOrAdd<Group>();
  group->takesTouches = false;
  Tween::KillAll(&window);
  Tween::KillAll(group);
  Tween::To<&Group::alpha>(group, 0, kSeconds - solid, {.delay = solid, .unscaled = true});
  Tween::Scale(&window, window.LocalScale() * (shrinks ? kSmall : 1), kSeconds,
               {.ease = Ease::InOutSine, .unscaled = true, .onComplete = [&window] { window.Destroy(); }});
}

}  // namespace game
