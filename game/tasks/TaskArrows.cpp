/*
 * Leads the player's eye to one object and ends the leading once they act. `TaskArrows` holds what
 * is being led to; a window that finds its match calls `AddArrow`, which waits a moment and then
 * opens a `TaskArrow` on the target's topmost parent. The arrow checks each frame whether it
 * should go, then places or hides itself in `LateUpdate`. Removing an arrow also ends the hint and
 * the leading, so the state and the picture go together.
 */
#include "game/tasks/TaskArrows.h"

#include "engine/animation/Tween.h"
#include "engine/core/Scheduler.h"
#include "engine/platform/Input.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "engine/ui/Growth.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/ViewBuilder.h"
#include "game/orders/OrderManager.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIUtil.h"
#include "game/ui/Words.h"

namespace game {

VIEW(TaskArrow, View)
WIDGET(Task3DArrow)

namespace {

constexpr float kRise = 26;  // of an arrow that bounces

// A list that is scrolled by the wheel takes its rows away without a press, and fills them anew.
bool WasScrolled(const Object& target) {
  // The wheel counts wherever it was turned, but only for targets inside a scroll view.
  return target.GetInParent<ScrollView>() &&
         std::ranges::any_of(Run::Get<Input>().Events(),
                             [](const InputEvent& event) { return event.kind == InputEvent::Kind::Wheel; });
}

void EndWay(Object& arrow) {
  GameManager::SoftGuideModule().EndFollowedHint();
  GameManager::TaskModule().EndLeading();
  arrow.Destroy();
}

Object& CanvasOf(Object& target) {
  Object* canvas = &target;
  while (canvas->Parent()) canvas = canvas->Parent();
  return *canvas;
}

// A window that is drawn anew asks for its arrow again.
bool HasArrow(Object& target) {
  // Looks at direct children only, as `AddTaskArrow` opens arrows right there. An arrow that was
  // removed has no target any more and doesn't count.
  for (const Object* child : CanvasOf(target).Children()) {
    if (const auto* arrow = child->GetExact<TaskArrow>(); arrow && arrow->PointsAt(target)) return true;
  }
  return false;
}

// The target is held by `Ref` because its window may close during the delay. Tutorials and
// existing arrows are checked after the wait, when it matters.
Task<> AddArrowSoon(Ref<Object> target, std::stop_token stop) {
  co_await Delay(0.02, stop);
  const bool isGuided =
      GameManager::GuideModule().IsInGuide() || GameManager::NewGuideModule().IsinNewGuide();
  if (target && !isGuided && !HasArrow(*target)) TaskArrows::AddTaskArrow(*target);
}

}  // namespace

// --- The arrows ---

void TaskArrow::PointAt(Object& target) {
  target_ = &target;
  // Hidden until `LateUpdate` finds a place; being inactive also tells it to choose a side.
  anim->SetActive(false);
  Canvas* canvas = object->GetOrAdd<Canvas>();
  canvas->order = UILayerConst::GuideLayer;
  canvas->takesInput = false;
  Tween::To<&Box::Position, &Box::SetPosition>(
      Box::Of(anim), {0, kRise}, 0.45f,
      {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
  Listen<ws::UserOrderInfo>([this](const ws::UserOrderInfo& order) {
    if (!stays && OrderType(order.ordertype()) == OrderType::Train) Remove();
  });
  LateUpdate();
}

void TaskArrow::Remove() {
  target_ = nullptr;  // another may take its place at once
  EndWay(*object);
}

void TaskArrow::Update() {
  // Without a target even an arrow that `stays` goes; `stays` only shields it from presses and the
  // wheel.
  if (!target_ || (!stays && (UIUtil::WasPressed() || WasScrolled(*target_)))) Remove();
}

void TaskArrow::LateUpdate() {
  const Box* target = Box::Of(target_);
  const Rect area = target ? target->OnScreen() : Rect();
  const Vec2 window = Run::Get<Canvases>().Window();
  const auto* button = target ? target_->Get<Button>() : nullptr;
  const bool isInVain = button && button->grey;  // such as one that sends goods which are yet to be made
  // A window that is still on its way shows its target elsewhere.
  const bool isSeen = target && !isInVain && IsInReach(*target_) && !Growth::Over(*target_) &&
                      !GameManager::GuideModule().IsInGuide() &&
                      Rect{0, 0, window.x, window.y}.Contains(area.Center());
  if (isSeen) {
    // Beside the target, and not over it: its tip reaches the edge as it bounces.
    const Box& screen = *Box::Of(object->Parent());
    // Turns the canvas's units into pixels: 1080 pixels over a height of 720 give 1.5, so `kRise`
    // is 39 pixels.
    const float unit = screen.OnScreen().height / screen.Size().y;  // in pixels
    // The tip rests `kRise` inside the edge, but never beyond the centre: at a unit of 1, a target
    // 100 wide gives 50 - 26 = 24 from the centre, one 40 wide gives 0.
    const auto tip = [&](Vec2 side) {
      return area.Center() + side * glm::max(area.Size() / 2.f - unit * kRise, Vec2(0));
    };
    Box& box = *Box::Of(object);
    // The side is chosen only when the arrow appears, so it doesn't jump around the target while
    // it is seen.
    if (!anim->ActiveSelf()) {
      constexpr Vec2 kSides[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};  // from above first
      std::vector<Rect> places;
      for (const Vec2 side : kSides) {
        // The room that the arrow and its bounce take. A box of 60 by 80 needs 60 by 106 from
        // above, and 106 by 60 from the left.
        const Vec2 way = side * (box.Size().y + kRise), across = Vec2(side.y, side.x) * box.Size().x;
        const Vec2 size = unit * glm::abs(way + across), middle = tip(side) + unit * way / 2.f;
        places.push_back({middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y});
      }
      Sights sights;
      sights.Add(*object->Parent());
      side_ = kSides[sights.Clearest(places)];
      // From above needs no turn; from the left, (-1, 0), gives a quarter turn.
      object->SetLocalRotation(glm::angleAxis(std::atan2(-side_.x, side_.y), Vec3(0, 0, 1)));
    }
    box.MoveTo(tip(side_));
  }
  // Out of sight the arrow is only hidden, and comes back when its target can be seen again.
  anim->SetActive(isSeen);
}

void Task3DArrow::Start() {
  subscriptions_ += Run::Get<PlayerControlsMouse>().onClick.Subscribe([this](Vec3) {
    if (!GameManager::GuideModule().IsInGuide()) EndWay(*object);
  });
}

// --- Placing them ---

void TaskArrows::EndLeading() {
  isTask = TaskArrowIsNoVerify = false;
  arrowInfo = productToMake_ = 0;
}

void TaskArrows::WatchPresses() {
  // Looks at the last frame's state, so the very press that began the leading doesn't end it.
  if (wasLeading_ && UIUtil::WasPressed()) EndLeading();
  wasLeading_ = isTask || arrowInfo || productToMake_;
}

void TaskArrows::AddArrow(Object& target) {
  // Cleared at once, so that `IsTask` is false for the cells that come after; `arrowInfo` stays
  // for `WantedItem`.
  isTask = TaskArrowIsNoVerify = false;
  Forget(AddArrowSoon(&target, arrows_.Token()));
}

TaskArrow* TaskArrows::AddTaskArrow(Object& target) {
  auto* arrow = Run::Get<Views>().Open<TaskArrow>(&CanvasOf(target));
  arrow->PointAt(target);
  return arrow;
}

void TaskArrows::AddNewTaskArrow(Object& choice, int itemId) {
  // Without the test for 0, an item id of 0 would match when no recipe is wanted.
  if (itemId == 0 || itemId != productToMake_) return;
  productToMake_ = 0;
  AddArrow(choice);
}

void TaskArrows::IsUIElementWrapped(const Object& target, const Object& outer, Object& effect) {
  const Rect own = Box::Of(&target)->OnScreen(), window = Box::Of(&outer)->OnScreen();
  // Touching the left or lower edge is still inside, touching the right or upper one isn't: in a
  // window from 0 to 100, a target from 0 to 99 shows the effect and one up to 100 doesn't.
  effect.SetActive(own.x >= window.x && own.Right() < window.Right() && own.y >= window.y &&
                   own.Top() < window.Top());
}

}  // namespace game
