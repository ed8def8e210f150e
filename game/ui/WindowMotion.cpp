/*
 * Moves windows in two stages, through the shared Moving. What closes leaves a last picture behind
 * and queues its movement; what opens gets a Growth, which is noted as coming. Nothing queued
 * moves until GoOn is called and finds no active growth still in the making; it then starts the
 * movements and lets those growths set off whose way is free. Pictures and growths can be gone at
 * any time, so their Refs are tested before use. Pages turn apart from this, with a Turning of
 * their own.
 */
#include "game/ui/WindowMotion.h"

#include "engine/Engine.h"
#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Growth.h"
#include "engine/ui/LastPicture.h"
#include "engine/ui/Seen.h"
#include "game/shell/GameManager.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// AnimTime is in milliseconds. kSmall is the part of its size at which a window begins to grow.
constexpr float kSeconds = UIModule::AnimTime / 1000.f, kSmall = 0.25f;
constexpr float kReplaces = 0.28f, kGivesWay = 0.066f;  // seconds

struct Moving {
  std::vector<Ref<Object>> leaving;              // the last pictures of what is on its way out
  std::vector<std::function<void()>> movements;  // of those that have yet to set off
  std::vector<Ref<Growth>> coming;
};

// Where a window has come from, in its parent, and goes back to.
struct Origin : Component {
  Vec3 place{0};
};

// A page that is yet to be seen, in place of the one before it.
struct Turning : Component {
  Ref<Object> last;
};

// Null when it wasn't seen.
Object* TakeLastPicture(Object& thing) {
  Object* last = LastPicture::Take(thing);
  if (last) Run::Get<Moving>().leaving.emplace_back(last);
  return last;
}

// Its last picture fades, and moves meanwhile.
void Fade(Object& window, float seconds, Ease ease, std::function<void(Object& last)> move = {}) {
  Object* picture = TakeLastPicture(window);
  if (!picture) return;
  // The movement runs later, in GoOn. TakePlace or Settle may have destroyed the picture by then,
  // hence the Ref and the test.
  Run::Get<Moving>().movements.push_back([last = Ref(picture), seconds, ease, move = std::move(move)] {
    if (!last) return;
    if (move) move(*last);
    // Destroying the picture at the end turns its entry in `leaving` null, which is what AllLeft
    // waits for.
    Tween::To<&Group::alpha>(last->Get<Group>(), 0, seconds,
                             {.ease = ease, .unscaled = true, .onComplete = [last] { last->Destroy(); }});
  });
}

// Between two parts of its size, while one place of its parent stays where it is.
void Stretch(Object& thing, Vec3 about, Vec3 from, Vec3 to, float seconds, TweenOptions options) {
  // Size and place are captured once, so each step starts from the full values and not from the
  // step before. With the place at 100 and `about` at 20, a part of 0.25 gives 40.
  const auto step = [&thing, about, size = thing.LocalScale(), place = thing.LocalPosition()](Vec3 part) {
    thing.SetLocalScale(size * part);
    thing.SetLocalPosition(glm::mix(about, place, part));
  };
  step(from);
  options.unscaled = true;
  Tween::Value(&thing, from, to, seconds, step, std::move(options));
}

// Without an Origin this is the window's own place, so it grows and shrinks where it stands.
Vec3 OriginOf(const Object& window) {
  const auto* origin = window.Get<Origin>();
  return origin ? origin->place : window.LocalPosition();
}

void Grow(Object& window) {
  const bool isThere = WindowMotion::FillsScreen(window);
  Growth::Begin(window, isThere ? 1 : kSmall, OriginOf(window), isThere ? 0 : WindowMotion::kGrows);
  auto& coming = Run::Get<Moving>().coming;
  // Growths that are gone leave null Refs behind; without this the list would get longer with
  // every window.
  std::erase_if(coming, [](const Ref<Growth>& growth) { return !growth; });
  coming.emplace_back(window.Get<Growth>());
}

// In the curve in which the island lights up, and to nothing: no pale rest hangs over it.
void Shrink(Object& window, float seconds) {
  if (WindowMotion::FillsScreen(window)) return Fade(window, kGivesWay, Ease::Linear);
  // The origin is read now, since the window may be destroyed before the movement begins.
  Fade(window, seconds, Ease::InQuart, [seconds, origin = OriginOf(window)](Object& last) {
    Stretch(last, origin, Vec3(1), Vec3(0), seconds, {});
  });
}

}  // namespace

bool WindowMotion::FillsScreen(const Object& window) {
  // Anchors that differ stretch a box along with its parent. The window must have a Box.
  const Box* box = Box::Of(&window);
  return box->AnchorMin() != box->AnchorMax();
}

// The Origin has to be there before Grow, which reads it through OriginOf. It is stored in the
// parent's coordinates, as the window's own place is, and Shrink goes back to the same point.
void WindowMotion::Open(Object& window) {
  const std::optional<Vec2> tapped = Run::Get<Seen>().PressJustNow();
  // What was tapped before the clouds came is no longer there.
  if (tapped && !Run::Get<CloudMaskUI>().IsCovering())
    window.Add<Origin>()->place = window.Parent()->ToLocal({*tapped, 0});
  Grow(window);
}

void WindowMotion::Leave(Object& window) { Shrink(window, kSeconds); }

void WindowMotion::GiveWay(Object& bubble) {
  // Takes the picture, so it must come before the bubble is destroyed.
  Shrink(bubble, kGivesWay);
  bubble.DestroyNow();
}

void WindowMotion::Hide(Object& window) {
  Fade(window, kGivesWay, Ease::Linear);
  // Only after Fade has taken the picture. The window itself stays, unseen, until Return.
  window.Get<Group>()->alpha = 0;
}

void WindowMotion::Return(Object& window) {
  window.Get<Group>()->alpha = 1;
  Grow(window);
}

void WindowMotion::TakePlace(Object& window) {
  auto* growth = window.Get<Growth>();
  const auto& own = *window.Get<Canvas>();
  // Pairs compare the order first, and the rank only where the orders are equal.
  const auto height = [](const Canvas& canvas) { return std::pair(canvas.order, canvas.rank); };
  for (const Ref<Object>& last : Run::Get<Moving>().leaving) {
    // Pictures from inside the window itself, such as those of its own small parts, are left
    // alone, and so are those without a canvas.
    auto* canvas = last && !last->IsChildOf(&window) ? last->Get<Canvas>() : nullptr;
    if (!canvas) continue;
    // If the growth takes over the picture's frame, the picture goes at once; that only makes its
    // Ref null, so the loop can go on. Otherwise it is put just below the window: for a window at
    // order 5, rank 3 it gets order 5, rank 2. Without a growth, a picture that isn't lower than
    // the window keeps its height.
    if (growth && last->Parent() == window.Parent() &&
        growth->TakePlace(*last->Get<LastPicture>(), kReplaces))
      last->DestroyNow();
    else if (growth || height(*canvas) < height(own))
      // It goes its own way before the mask: it was never dark.
      canvas->order = own.order, canvas->rank = own.rank - 1;
  }
}

void WindowMotion::GoOn() {
  auto& [leaving, movements, coming] = Run::Get<Moving>();
  // An inactive window holds up nobody.
  const auto isInTheMaking = [](const Ref<Growth>& growth) {
    return growth && growth->object->Active() && !growth->IsWhole();
  };
  const bool waits = std::ranges::any_of(coming, isInTheMaking);
  Run::Get<Engine>().keepsPicture = waits && !Run::Get<CloudMaskUI>().IsCovering();  // clouds go on moving
  if (waits) return;
  // The list is emptied before it runs, so each movement starts once, and one queued meanwhile
  // can't disturb the loop.
  for (const auto& setOff : std::exchange(movements, {})) setOff();
  // A bubble that leaves lies below the window that it has opened, and in nobody's way.
  const Object* windows = &GameManager::UIModule().DialogParent();
  // A child of DialogParent waits only for pictures that lie there too; anything else waits for
  // every picture. So a leaving bubble outside DialogParent holds up another bubble, but no
  // window.
  const auto isFree = [&](const Object& thing) {
    return std::ranges::none_of(leaving, [&](const Ref<Object>& last) {
      return last && (last->Parent() == windows || thing.Parent() != windows);
    });
  };
  for (const Ref<Growth>& growth : coming)
    if (growth && growth->IsWhole() && isFree(*growth->object)) growth->SetOff();
}

// Counts a growth until it has set off, not just until it is whole as GoOn does: in between,
// something that leaves may still be in its way.
bool WindowMotion::IsAnyToCome() {
  return std::ranges::any_of(Run::Get<Moving>().coming, [](const Ref<Growth>& growth) {
    return growth && growth->object->Active() && !growth->HasSetOff();
  });
}

Task<> WindowMotion::AllCame(std::stop_token stop) {
  // At least one frame passes even when nothing is to come, whereas AllLeft returns at once if
  // nothing leaves.
  do co_await NextFrame(stop);
  while (IsAnyToCome());
}

bool WindowMotion::IsAnyLeaving() {
  auto& leaving = Run::Get<Moving>().leaving;
  std::erase_if(leaving, [](const Ref<Object>& last) { return !last; });
  return !leaving.empty();
}

bool WindowMotion::AreControlsLeaving() {
  return std::ranges::any_of(Run::Get<Moving>().leaving, [](const Ref<Object>& last) {
    // It takes both a canvas and a frame to be a window here; a picture that lacks either counts
    // as controls.
    const bool isWindow = last && last->Get<Canvas>() && last->Get<LastPicture>()->picture.HasFrame();
    return last && !isWindow;
  });
}

Task<> WindowMotion::AllLeft(std::stop_token stop) {
  while (IsAnyLeaving()) co_await NextFrame(stop);
}

// Both lists are taken out before anything is destroyed, so whatever that sets off finds them
// empty. Queued movements stay, but find their pictures gone and do nothing.
void WindowMotion::Settle() {
  for (const Ref<Object>& last : std::exchange(Run::Get<Moving>().leaving, {}))
    if (last) last->DestroyNow();
  for (const Ref<Growth>& growth : std::exchange(Run::Get<Moving>().coming, {}))
    if (growth) growth->object->Remove(growth);
}

bool WindowMotion::IsAllStill() {
  const UI::Dialog* top = GameManager::UIModule().GetTopDialog();
  const bool isComing = top && (top->State() == UI::UIState::Showing || top->object->Get<Growth>());
  return !isComing && !IsAnyLeaving() && !Run::Get<CloudMaskUI>().IsCovering();
}

void WindowMotion::Replace(Object& window) {
  // A window that wasn't seen has no picture and needs no movement. For one that was, no fading is
  // queued here: the picture waits in `leaving`, where TakePlace can hand it to the new growth.
  if (TakeLastPicture(window)) Grow(window);
}

void WindowMotion::Turn(Object& page, float after) {
  constexpr float kPale = 0.5f, kComes = 0.15f;  // seconds
  // Ends a turn still under way, so the page has one Turning at most and is back at full alpha
  // before its picture is taken.
  EndTurn(page);
  // Taken without TakeLastPicture, so the old page isn't in `leaving` and nobody who waits for
  // windows waits for it.
  Object* last = LastPicture::Take(page);
  if (!last) return;
  last->SetSiblingIndex(page.SiblingIndex() + 1);
  page.Add<Turning>()->last = last;
  auto* group = page.GetOrAdd<Group>();
  group->alpha = 0, group->takesTouches = false;
  // EndTurn sets the alpha to 1, so the pale start has to come after it. The page then goes from
  // 0.5 to 1 in 0.15 seconds.
  const auto turn = [&page, group] {
    EndTurn(page);
    group->alpha = kPale;
    Tween::To<&Group::alpha>(group, 1, kComes, {.unscaled = true});
  };
  Tween::Chain(last, {Tween::Pause(after)}, {.unscaled = true, .onComplete = turn});
}

bool WindowMotion::ShowsOldPage(const Object& page) { return page.Get<Turning>(); }

void WindowMotion::EndTurn(Object& page) {
  auto* turning = page.Get<Turning>();
  if (!turning) return;
  // The picture can be reached only through the Turning, so it goes before the component does.
  turning->last->Destroy();
  page.Remove(turning);
  auto* group = page.Get<Group>();
  group->alpha = 1, group->takesTouches = true;
}

void WindowMotion::Sink(Object& frame) {
  constexpr Vec3 kBelow(0, -480, 0);
  // Fades and falls in the same time. A picture at y = 40 ends at -440.
  Fade(frame, kSeconds, Ease::InQuart, [=](Object& last) {
    Tween::Move(&last, last.LocalPosition() + kBelow, kSeconds, {.ease = Ease::InQuad, .unscaled = true});
  });
}

}  // namespace game
