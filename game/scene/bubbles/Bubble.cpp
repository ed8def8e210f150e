/*
 * Takes a sign from its opening to its end, finds the point it floats over, and tells touches that
 * are meant for it from others. Its phase goes from New to Begun to Closed, and both Close and the
 * object's destruction end it through Leave. Follow reads where the target is and leaves the rest
 * to BubbleCanvas, which also begins new bubbles and hands on presses and releases. From the
 * target's side, BubbleAnchor passes on that it has moved, been hidden or been destroyed.
 */
#include "game/scene/bubbles/Bubble.h"

#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Visual.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleCanvas.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"

namespace game {

// --- Life ---

void BubblePrefabBase::Close() {
  if (phase_ == Phase::Closed) return;
  Leave();
  Run::Get<OpenThings>().Dismiss(*object);
}

void BubblePrefabBase::Leave() {
  subscriptions_.End();
  // The phase changes before End runs, so a Close from within End returns at once, and End can't
  // run twice. A bubble that is closed while still New gets no End, as it never had a Begin.
  if (std::exchange(phase_, Phase::Closed) == Phase::Begun) End();
}

void BubblePrefabBase::Toggle(bool active) {
  isHidden_ = !active;
  Follow();
}

bool BubblePrefabBase::IsSeen() const {
  // The canvas adds the group when it first fades the bubble; until then, being active is enough.
  const Group* group = object->GetExact<Group>();
  return object->Active() && (!group || group->alpha > 0);
}

// --- Its place ---

void BubblePrefabBase::Follow() {
  if (phase_ != Phase::Begun || !target_ || !canvas_) return;
  followed_ = target_->WorldMatrix();
  point_ = target_->Position();
  // The top is worked out in the target's own space, so its scale and rotation count. Unscaled at
  // height 1, with a body centred at 2 and 3 high, it is 1 + 2 + 1.5 = 4.5. A top that is lower
  // than the target's position is ignored.
  if (const auto* body = manner_.spot == BubbleSpot::Top ? target_->Get<BoxCollider>() : nullptr) {
    const Vec3 top = target_->ToWorld(body->Center() + Vec3(0, body->Size().y / 2, 0));
    if (top.y > point_.y) point_ = top;
  }
  canvas_->Place(*this);
}

void BubblePrefabBase::Catch() {
  // A target that rests costs one comparison and no new placing.
  if (target_ && target_->WorldMatrix() != followed_) Follow();
}

Rect BubblePrefabBase::Place() const {
  const Rect own = Box::Of(object)->OnScreen();
  // Grows the own box to hold each active part: 10 to 50 with a badge from 45 to 60 gives 10 to
  // 60.
  Vec2 low(own.x, own.y), high(own.Right(), own.Top());
  for (const Object* part : childRects) {
    if (!part || !part->Active()) continue;
    const Rect place = Box::Of(part)->OnScreen();
    low = glm::min(low, Vec2(place.x, place.y));
    high = glm::max(high, Vec2(place.Right(), place.Top()));
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect BubblePrefabBase::Home() const {
  Rect place = Place();
  // The shift is in units of the canvas and the place in pixels: a shift of 20 at a scale of 1.5
  // takes off 30.
  const Vec2 shift = canvas_ ? shift_ * canvas_->object->LocalScale().x : Vec2(0);
  place.x -= shift.x;
  place.y -= shift.y;
  return place;
}

void BubblePrefabBase::SetOpened(bool opened) {
  isOpened_ = opened;
  Follow();
}

// --- Touches ---

void BubblePrefabBase::OnPress(const Pointers::Step& press, bool isShown) {
  const bool onIt = isShown && press.meant >= Pointers::Meant::Sign && IsTouched(press);
  // A press elsewhere clears the mark, so the release that follows it is no tap.
  pressedAt_ = onIt ? std::optional(press.position) : std::nullopt;
  OnClickTarget(onIt);
}

void BubblePrefabBase::OnClickTarget(bool onIt) {
  // This asks for the layer it was given, not for Layer(): a bubble that has merely unfolded by
  // SetOpened isn't closed here. During a guide, opened ones stay as well.
  if (!onIt && manner_.layer == BubbleLayer::Opened && !Run::Get<Situation>().IsInGuide()) Close();
}

void BubblePrefabBase::OnRelease(Vec2 at) {
  // Emptied at once, so one press makes one tap at most.
  const std::optional<Vec2> pressed = std::exchange(pressedAt_, {});
  if (pressed && glm::distance(at, *pressed) < Run::Get<Pointers>().dragDistance) OnTap();
}

bool BubblePrefabBase::IsTouched(const Pointers::Step& press) const {
  if (!object->Active() || !target_) return false;
  const Object* top = Run::Get<Canvases>().Touched(press.position);
  // Another part of the interface that lies on top takes the touch, even within the bubble's own
  // box.
  if (top && !top->IsChildOf(object)) return false;
  if (IsAt(press.position)) return true;
  // A plot counts for the crop on it.
  const bool isScene = press.meant == Pointers::Meant::Scene;
  const SelectableBase* under = isScene ? Run::Get<PlayerControlsMouse>().GetCurSelectObject() : nullptr;
  return under && target_->IsChildOf(under->object);
}

bool BubblePrefabBase::IsAt(Vec2 point) const {
  const auto isBeside = [point](const Visual* part) { return !part->GetBox().Contains(point); };
  // isBeside turns false at a part that holds the point, which makes ForEach false: the negation
  // means that some part was hit.
  return Box::Of(object)->Contains(point) || !object->ForEach<Visual>(isBeside);
}

void BubblePrefabBase::OpenClickObjectClick(Button& button) {
  button.onClick.Add([this] {
    if (!target_) return;
    // Logged before anything is done, since the action may close the bubble or remove the target
    // whose name goes into the event.
    OnClickBubbleFirebaseEvent();
    GameManager::UIModule().ClosePlantAndCollectFrame();  // as any tap on the island does
    if (const auto act = act_) return act();              // it may close this bubble
    if (auto* tapped = target_->Get<SelectableBase>()) tapped->OnShortClick();
  });
}

void BubblePrefabBase::OnClickBubbleFirebaseEvent() const {
  FirebaseAnalyticsUtil::LogBubbleClickEvent(manner_.kind, target_ ? target_->name : "");
}

// --- What they float over ---

std::vector<BubblePrefabBase*> BubbleAnchor::Bubbles() const {
  // A new list, because what the callers do with the bubbles may change `bubbles_` while they go
  // through it.
  std::vector<BubblePrefabBase*> open;
  for (BubblePrefabBase* bubble : bubbles_) {
    if (bubble && bubble->phase_ != BubblePrefabBase::Phase::Closed) open.push_back(bubble);
  }
  return open;
}

void BubbleAnchor::Add(BubblePrefabBase& bubble) {
  // References to bubbles that are gone are only cleared out here; in between, Bubbles() skips
  // them.
  std::erase_if(bubbles_, [](const auto& known) { return !known; });
  bubbles_.emplace_back(&bubble);
  bubble.target_ = object;
}

void BubbleAnchor::OnMoved() {
  for (BubblePrefabBase* bubble : Bubbles()) bubble->Catch();
}

void BubbleAnchor::OnEnable() {
  // Follow and not Catch: the target may be just where it was, and the bubble still has to be
  // brought back.
  for (BubblePrefabBase* bubble : Bubbles()) bubble->Follow();
}

void BubbleAnchor::OnDisable() {
  for (BubblePrefabBase* bubble : Bubbles()) {
    // Put away, not closed: OnEnable brings it back.
    if (bubble->canvas_) bubble->canvas_->PutAway(*bubble);
  }
}

void BubbleAnchor::OnDestroy() {
  for (BubblePrefabBase* bubble : Bubbles()) {
    // Cleared before Close, so that End finds no target instead of one that is being destroyed.
    bubble->target_ = nullptr;
    bubble->Close();
  }
}

}  // namespace game
