/*
 * Places a bubble beside its target, pushes it inside the window and lets it grow from nothing.
 * Show does this once and subscribes to the pointer; from then on a touch elsewhere, or the loss
 * of the target, destroys the object.
 */
#include "game/ui/CommonBaseBubble.h"

#include "engine/anim/Tween.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "game/home/PlayerControlsMouse.h"
#include "game/shell/GameManager.h"
#include "game/ui/SoundModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// Window pixels between it and what it explains, and to the edges of the screen.
constexpr float kGap = 14, kMargin = 10;

}  // namespace

Object* CommonBaseBubble::Parent() { return &GameManager::UIModule().GetUIParent(); }

void CommonBaseBubble::Show(Object& target, Side side) {
  target_ = &target;
  GameManager::SoundModule().PlaySound("Assets/halcyraartresource/Sound/wheel_choose.mp3");

  // In the order of Side, which is the index: a new side needs its entry at the same place.
  constexpr Vec2 kWays[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
  const Vec2 way = kWays[int(side)];
  const Rect explained = Box::Of(&target)->OnScreen();
  Box& box = *Box::Of(object);
  // The pivot lies on the edge that faces the target: for Up, way is (0, 1) and the pivot (0.5,
  // 0), so the panel extends away from it.
  box.SetPivot(Vec2(0.5f) - way * 0.5f);
  const Vec2 place = explained.Center() + way * (explained.Size() * 0.5f + kGap);
  box.MoveTo(place);
  const Rect shown = box.OnScreen();
  const Vec2 corner(shown.x, shown.y);
  // Never less than kMargin, as clamp needs its upper bound at or above the lower one. A panel too
  // large for the window starts at the margin.
  const Vec2 room = glm::max(Run::Get<Canvases>().Window() - shown.Size() - kMargin, Vec2(kMargin));
  // Moves by the overshoot alone: a corner at x = -20 is clamped to 10, which shifts the panel by
  // 30.
  box.MoveTo(place + glm::clamp(corner, Vec2(kMargin), room) - corner);

  // Only after the measuring above, which needs the panel at its full size.
  object->SetLocalScale({0, 0, 1});
  Tween::Scale(object, 1, 0.2f);
  auto& pointer = Run::Get<PlayerControlsMouse>();
  subscriptions_ += pointer.onUIClick.Subscribe([this](Vec2 touch) { CloseOutside(touch); });
  subscriptions_ += pointer.onClick.Subscribe([this](Vec3) { object->Destroy(); });
}

void CommonBaseBubble::CloseOutside(Vec2 touch) {
  if (!Box::Of(object)->Contains(touch)) object->Destroy();
}

void CommonBaseBubble::Update() {
  if (!target_ || !target_->Active()) object->Destroy();
}

}  // namespace game
