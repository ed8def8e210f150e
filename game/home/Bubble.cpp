/*
 * Holds a bubble over its target and handles touches on either. Attach has to come before the
 * first LateUpdate, which closes a bubble without a target. Each LateUpdate places the bubble,
 * sorts it among its siblings, and then deals with a press if one has begun.
 */
#include "game/home/Bubble.h"

#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "game/home/BubbleModule.h"
#include "game/home/PlayerControlsMouse.h"
#include "game/home/Selectable.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/GuideModule.h"

namespace game {

void BubblePrefabBase::Attach(Object& target, std::string_view kind) {
  target_ = &target;
  // Only a view is kept, so the text has to outlive the bubble.
  kind_ = kind;
  Place();
}

void BubblePrefabBase::LateUpdate() {
  // Has to come before Place, which uses the target without a test.
  if (!target_) return Close();
  Place();
  SortByPosition();
  if (!Run::Get<PlayerControlsMouse>().WasPressed()) return;
  const bool onIt = IsTouched();
  OnClickTarget(onIt);
  if (closeOnClickOutside && !onIt && !GameManager::GuideModule().IsInGuide()) Close();
}

void BubblePrefabBase::Close() { GameManager::BubbleModule().Remove(*this); }

void BubblePrefabBase::Place() {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return;
  Vec3 top = target_->Position();
  if (const auto* collider = target_->Get<BoxCollider>())
    top.y = std::max(top.y, collider->GetBounds().max.y);
  const Vec3 seen = camera->ToWindow(top);
  constexpr Vec2 kOutOfSight(-1e5f);
  Box& box = *Box::Of(object);
  // Behind the camera the bubble is moved far away but stays active, so a later frame can bring it
  // back.
  box.MoveTo(seen.z > 0 ? Vec2(seen) : kOutOfSight);
  if (!stayOnScreen || seen.z <= 0) return;
  // Measured after the move, as the shift depends on where the box came to lie. In a window 1000
  // wide, a bubble 100 wide has room up to 900: a corner at 950 is pushed back by 50, and one at
  // -20 forward by 20.
  const Rect shown = box.OnScreen();
  const Vec2 corner(shown.x, shown.y);
  const Vec2 room = glm::max(Run::Get<Canvases>().Window() - shown.Size(), Vec2(0));
  box.MoveTo(Vec2(seen) + glm::clamp(corner, Vec2(0), room) - corner);
}

// What is lower on the screen is nearer, and lies over the others. One step in each frame is enough.
void BubblePrefabBase::SortByPosition() {
  const Object* before = object->PreviousSibling();
  if (before && Box::Of(before)->OnScreen().y < Box::Of(object)->OnScreen().y)
    object->SetSiblingIndex(object->SiblingIndex() - 1);
}

bool BubblePrefabBase::IsTouched() const {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  if (Box::Of(object)->Contains(pointer.Position())) return true;
  // Things in the world count only where no other UI covers them.
  const SelectableBase* under = pointer.IsMouseOverUI() ? nullptr : pointer.GetCurSelectObject();
  return under && under->object == target_;
}

void BubblePrefabBase::OpenClickObjectClick(Button& button) {
  button.onClick.Add([this] {
    // A drag that ends on the button is no tap, and the target may have gone since the last frame.
    if (Run::Get<PlayerControlsMouse>().GetIsMove() || !target_) return;
    OnClickBubbleFirebaseEvent();
    if (auto* tapped = target_->Get<SelectableBase>()) tapped->OnShortClick();
  });
}

void BubblePrefabBase::OnClickBubbleFirebaseEvent() const {
  FirebaseAnalyticsUtil::LogBubbleClickEvent(kind_, target_ ? target_->name : "");
}

}  // namespace game
