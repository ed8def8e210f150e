#include "game/ui/WindowMotion.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "engine/ui/LastPicture.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr float kSeconds = UIModule::AnimTime / 1000.f, kSmall = 0.35f;

// Leaves its last picture, which fades; or null, when it wasn't seen.
Object* TakeAway(Object& window) {
  Object* last = LastPicture::Take(window);
  window.DestroyNow();
  if (last)
    Tween::To<&Group::alpha>(
        last->Get<Group>(), 0, kSeconds,
        {.ease = Ease::InQuart, .unscaled = true, .onComplete = [last] { last->Destroy(); }});
  return last;
}

}  // namespace

bool WindowMotion::FillsScreen(const Object& window) {
  const Box* box = Box::Of(&window);
  return box->AnchorMin() != box->AnchorMax();
}

bool WindowMotion::TakePlace(Object& window) {
  bool isTaken = false;
  for (Object* leaving : window.Parent()->Children()) {
    if (!leaving->Get<LastPicture>()) continue;
    leaving->SetActive(false);
    leaving->Destroy();
    isTaken = true;
  }
  return isTaken;
}

void WindowMotion::Open(Object& window) {
  constexpr float kGrow = 0.16f, kSettle = 0.09f;
  constexpr float kFirst = 0.8f;    // it may stand for long, as much is drawn for the first time
  constexpr float kBeyond = 1.02f;  // more would push its title under the counters
  if (TakePlace(window) || FillsScreen(window)) return;
  const Vec3 size = window.LocalScale();
  window.SetLocalScale(size * kFirst);
  Tween::Chain(&window,
               {Tween::Scale(&window, size * kBeyond, kGrow, {.ease = Ease::OutQuad}),
                Tween::Scale(&window, size, kSettle, {.ease = Ease::InOutSine})},
               {.unscaled = true});
}

void WindowMotion::Close(Object& window) {
  const float size = FillsScreen(window) ? 1 : kSmall;
  if (Object* last = TakeAway(window))
    Tween::Scale(last, last->LocalScale() * size, kSeconds, {.ease = Ease::InOutSine, .unscaled = true});
}

void WindowMotion::Sink(Object& frame) {
  constexpr Vec3 kBelow(0, -480, 0);
  if (Object* last = TakeAway(frame))
    Tween::Move(last, last->LocalPosition() + kBelow, kSeconds, {.ease = Ease::InQuad, .unscaled = true});
}

}  // namespace game
