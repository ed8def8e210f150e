#include "game/ui/bubbles/CommonBaseBubble.h"

#include "engine/animation/Tween.h"
#include "engine/core/Scheduler.h"
#include "engine/platform/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Growth.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "game/shell/GameManager.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/audio/SoundModule.h"

namespace game {
namespace {

// From the bubble to what it explains, and to the edges of the screen.
constexpr float kGap = 20, kMargin = 10;
constexpr float kCounters = 90;                               // at the top, beyond that margin
constexpr Vec2 kWays[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};  // by side

}  // namespace

Object* CommonBaseBubble::CreateBubble(std::string_view view, Object& target, Side side) {
  Object* root = &target;
  while (root->Parent()) root = root->Parent();
  Object* bubble = Run::Get<Views>().Open(view, root);
  bubble->Get<CommonBaseBubble>()->Show(target, side);
  return bubble;
}

void CommonBaseBubble::Show(Object& target, Side side) {
  auto& things = Run::Get<OpenThings>();
  // Two quick taps open it once.
  auto* last = things.Top() ? things.Top()->Get<CommonBaseBubble>() : nullptr;
  if (last && last->target_ == &target) last->Leave();
  things.Add(*object, {.onBack = [this] { CloseBubble(); }, .onPress = [this](Vec2 at) { OnPress(at); }});
  target_ = &target;
  side_ = side;
  object->GetOrAdd<Canvas>()->order = UILayerConst::InfoBubble;
  object->SetLocalScale({0, 0, 1});
  // It would lie over them, and what it explains is gone.
  Listen<CloudsCome>([this] { CloseBubble(); });
  Forget(PopUp(Life()));
}

Task<> CommonBaseBubble::PopUp(std::stop_token stop) {
  while (target_ && Growth::Over(*target_)) co_await NextFrame(stop);
  GameManager::SoundModule().PlayBubbleSound();
  Tween::Scale(object, 1, 0.2f, {.ease = Ease::OutBack});
}

void CommonBaseBubble::Leave() { Run::Get<OpenThings>().Dismiss(*object); }

void CommonBaseBubble::Update() {
  for (const InputEvent& event : Run::Get<Input>().Events())
    if ((event.IsRelease() && sliderMode) || event.kind == InputEvent::Kind::Wheel) CloseBubble();
}

void CommonBaseBubble::OnPress(Vec2 windowPoint) {
  const Object* touched = Run::Get<Canvases>().Touched(windowPoint);
  const bool isOnIt = touched && touched->IsChildOf(object);
  if (!isOnIt || (clickMode && !touched->GetInParent<Button>())) CloseBubble();
}

void CommonBaseBubble::LateUpdate() {
  // Its panel may have made room for another.
  if (!target_ || !TakesTouches(*target_)) return Leave();
  Run::Get<LayoutQueue>().Run();

  // All in the units of the canvas, from its middle.
  const Object& canvas = *object->Parent();
  const Rect explained = Box::Of(target_)->OnScreen();
  const Vec2 target = canvas.ToLocal({explained.Center(), 0});
  Box& box = *Box::Of(object);
  const Vec2 half = box.Size() / 2.f;
  const Vec2 distance = explained.Size() / 2.f / canvas.LocalScale().x + kGap + half;
  const Vec2 low = glm::min(kMargin + half - Box::Of(&canvas)->Size() / 2.f, Vec2(0));
  const Vec2 high = glm::max(-low - Vec2(0, kCounters), low);

  const auto fits = [&](Vec2 way) {
    const Vec2 middle = target + way * distance;
    return glm::dot(glm::clamp(middle, low, high) - middle, way) >= 0;
  };
  Vec2 way = kWays[int(side_)];
  if (!fits(way) && fits(-way)) way = -way;
  Vec2 middle = target + way * distance;
  // Beside its target it reaches upwards, and covers nothing that stands below.
  if (way.x != 0) middle.y = std::max(middle.y, target.y + half.y - (distance.y - kGap - half.y));
  middle = glm::clamp(middle, low, high);

  // The bubble grows from the edge that faces the target.
  const Vec2 pivot = middle - way * half;
  box.SetAnchors(Vec2(0.5f), Vec2(0.5f));
  box.SetPivot(Vec2(0.5f) - way * 0.5f);
  box.SetPosition(pivot);
  if (Image* back = object->Get<Image>()) back->pointsAt = target - pivot;
}

}  // namespace game
