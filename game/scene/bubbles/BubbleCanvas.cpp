#include "game/scene/bubbles/BubbleCanvas.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ViewBuilder.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/hud/TheUI.h"
#include "game/ui/Modality.h"
#include "game/ui/UILayerConst.h"

namespace game {
namespace {

// In units of the canvas: no bubble reaches further from its point; the room that is left at the screen's
// edges, and for the bars at its top.
constexpr float kReach = 400, kMargin = 16, kBars = 120;
constexpr float kGap = 6;        // between two that make room for each other
constexpr float kRiseRate = 12;  // of what is left to rise, in a second

// The bubbles that have unfolded, on all canvases: remarks make room for the fairy's words, too.
struct OpenedBubbles {
  std::vector<Ref<BubblePrefabBase>> all;
};

Object* NewLayer(std::string_view name, Object* canvas) {
  Box* layer = Box::Create(name, canvas);
  layer->Stretch();
  return layer->object;
}

// The player has opened it, and wants it gone before anything else.
bool TakesBackKey(const BubbleManner& manner) {
  return manner.layer == BubbleLayer::Opened && manner.closeOnClickOutside;
}

}  // namespace

BubbleCanvas* BubbleCanvas::Create(std::string_view name, int order) {
  Canvas* canvas = Canvas::Create(name, order);
  auto* bubbles = canvas->object->Add<BubbleCanvas>();
  canvas->isOfScene = order < UILayerConst::Dialog;
  for (Ref<Object>& layer : bubbles->layers_) layer = NewLayer("Layer", canvas->object);
  bubbles->outOfSight_ = NewLayer("OutOfSight", canvas->object);
  bubbles->outOfSight_->SetActive(false);
  return bubbles;
}

// --- Its bubbles ---

BubblePrefabBase* BubbleCanvas::Open(std::string_view viewClass, Object& target) {
  const Object* view = Run::Get<Views>().Open(viewClass, outOfSight_);
  if (!view) return nullptr;
  auto* bubble = view->Get<BubblePrefabBase>();
  bubble->canvas_ = this;
  target.GetOrAdd<BubbleAnchor>()->Add(*bubble);
  bubbles_.emplace_back(bubble);
  new_.emplace_back(bubble);
  return bubble;
}

// A copy: what a bubble is told may open and close others.
std::vector<BubblePrefabBase*> BubbleCanvas::Bubbles() {
  std::erase_if(bubbles_, [](const auto& bubble) { return !bubble; });
  return {bubbles_.begin(), bubbles_.end()};
}

void BubbleCanvas::CloseAll() {
  for (BubblePrefabBase* bubble : Bubbles()) bubble->Close();
}

void BubbleCanvas::SetShown(bool shown) {
  isShown_ = shown;
  for (BubblePrefabBase* bubble : Bubbles()) Place(*bubble);
}

// --- A frame ---

void BubbleCanvas::LateUpdate() {
  const Rect clearing = std::exchange(clearing_, Run::Get<TheUI>().Clearing());
  if (HasViewChanged() || clearing != clearing_) {
    for (BubblePrefabBase* bubble : Bubbles()) Place(*bubble);
  }
  const bool hasDialog = Run::Get<Modality>().Top() != nullptr;
  const bool hasJustClosed = std::exchange(hadDialog_, hasDialog) && !hasDialog;
  if (Run::Get<PlayerControlsMouse>().WasPressed()) {
    // A quick tap has closed its window by now, and wasn't meant for what lay behind.
    const bool counts = isShown_ && !hasJustClosed;
    for (BubblePrefabBase* bubble : Bubbles()) {
      if (bubble->phase_ == BubblePrefabBase::Phase::Begun) bubble->OnPress(counts);
    }
  }
  // Only now has everybody else seen that the key isn't theirs.
  if (Run::Get<Input>().WasPressed(Key::Back) && !hasDialog && !hasJustClosed) {
    for (BubblePrefabBase* bubble : Bubbles())
      if (TakesBackKey(bubble->manner_) && bubble->object->Active()) bubble->Close();
  }
  BeginNewOnes();
  MakeRoom();
  if (!std::exchange(isSorted_, true)) SortByPosition();
}

bool BubbleCanvas::HasViewChanged() {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const Eye eye = camera ? camera->GetEye() : Eye();
  const Vec2 window = Run::Get<Canvases>().Window();
  const auto view = [](const Eye& of) {
    return std::tie(of.position, of.rotation, of.fieldOfView, of.halfHeight);
  };
  if (view(eye) == view(eye_) && window == window_) return false;
  eye_ = eye;
  window_ = window;
  return true;
}

void BubbleCanvas::BeginNewOnes() {
  for (BubblePrefabBase* bubble : std::exchange(new_, {})) {
    if (!bubble || bubble->phase_ != BubblePrefabBase::Phase::New) continue;
    if (!bubble->target_) {
      bubble->Close();
      continue;
    }
    // Active for a moment, wherever its target is: only what has been awake hears of its end.
    bubble->object->SetParent(layers_.front(), false);
    bubble->phase_ = BubblePrefabBase::Phase::Begun;
    if (TakesBackKey(bubble->manner_)) Run::Get<Modality>().AddBubble(*bubble->object);
    Guard(
        [&] { bubble->Begin(); },
        [&](const Failure& failure) { LogError("the bubble {} failed: {}", bubble->object->name, failure); });
    bubble->Follow();
  }
}

// --- Places ---

void BubbleCanvas::Place(BubblePrefabBase& bubble) {
  if (bubble.phase_ != BubblePrefabBase::Phase::Begun) return;
  if (!bubble.target_) return bubble.Close();  // one that was never active can't tell of its end
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const bool mayShow = isShown_ && !bubble.isHidden_ && camera && bubble.target_->Active();
  const Vec3 seen = mayShow ? camera->ToWindow(bubble.point_) : Vec3(0);
  if (seen.z > 0 && MoveIntoView(bubble, Vec2(seen)))
    isSorted_ = false;
  else
    PutAway(bubble);
}

// False when nothing of it would be seen there.
bool BubbleCanvas::MoveIntoView(BubblePrefabBase& bubble, Vec2 point) const {
  auto& opened = Run::Get<OpenedBubbles>().all;
  if (bubble.isOpened_ && std::ranges::find(opened, &bubble, &Ref<BubblePrefabBase>::Get) == opened.end())
    opened.emplace_back(&bubble);
  const bool stays = bubble.manner_.stayOnScreen || bubble.isOpened_;
  const float scale = object->LocalScale().x;
  const Vec2 window = Run::Get<Canvases>().Window();
  // Nobody wants to read half of what somebody out of sight says.
  const float reach = bubble.manner_.makesRoom ? 0 : kReach * scale;
  if (!stays && point != glm::clamp(point, Vec2(-reach), window + reach)) return false;

  const BubbleLayer layer = bubble.isOpened_ ? BubbleLayer::Opened : bubble.manner_.layer;
  bubble.object->SetParent(layers_[size_t(layer)], false);
  Box& box = *Box::Of(bubble.object);
  Vec2 wanted = point + bubble.offset * scale;
  box.MoveTo(wanted);
  // A bubble over something that is in sight isn't hidden behind buttons.
  if (stays || bubble.manner_.makesRoom) {
    Run::Get<LayoutQueue>().Run();  // for its size
    const Rect shown = box.OnScreen();
    const Vec2 corner(shown.x, shown.y), low = Vec2(clearing_.x, clearing_.y) + kMargin * scale;
    const Vec2 high =
        glm::max(Vec2(clearing_.Right() - kMargin * scale, window.y - kBars * scale) - shown.Size(), low);
    wanted += glm::clamp(corner, low, high) - corner;
  }
  if (bubble.manner_.belowBars) {
    const float foot = Run::Get<Stage>().MainCamera()->ToWindow(bubble.target_->Position()).y;
    const float room = window.y - kBars * scale - box.OnScreen().Top();
    wanted.y = std::max(wanted.y + std::min(room, 0.f), std::min(foot, wanted.y));
  }
  box.MoveTo(wanted + Vec2(0, bubble.raised_ * scale));
  if (auto* back = bubble.object->GetExact<Image>()) {
    const Vec2 tip(bubble.object->ToLocal({point, 0}));
    back->pointsAt = box.Local().Contains(tip) ? std::nullopt : std::optional(tip);
  }
  return true;
}

// What is lower on the screen is nearer, and lies over the others.
void BubbleCanvas::SortByPosition() const {
  const auto height = [](const Object* bubble) {
    return bubble->Get<BubblePrefabBase>()->manner_.sortByPosition ? bubble->LocalPosition().y : -INFINITY;
  };
  std::vector<Object*> shown;
  for (const Object* layer : layers_) {
    shown.clear();
    for (Object* bubble : layer->Children()) shown.push_back(bubble);
    if (std::ranges::is_sorted(shown, std::greater(), height)) continue;
    std::ranges::stable_sort(shown, std::greater(), height);
    for (Object* bubble : shown) bubble->SetAsLastSibling();
  }
}

// Whose place is lowest keeps it. The others rise until they are free, or wait unseen when the screen ends.
void BubbleCanvas::MakeRoom() {
  struct Remark {
    BubblePrefabBase* bubble;
    Rect place;  // before it has risen
  };
  const float scale = object->LocalScale().x;
  std::vector<Remark> remarks;
  for (BubblePrefabBase* bubble : bubbles_) {
    if (!bubble || !bubble->manner_.makesRoom || !bubble->object->Active()) continue;
    remarks.push_back({bubble, Box::Of(bubble->object)->OnScreen()});
    remarks.back().place.y -= bubble->raised_ * scale;
  }
  std::ranges::stable_sort(remarks, {}, [](const Remark& remark) { return remark.place.y; });

  const float top = Run::Get<Canvases>().Window().y - kBars * scale;
  std::vector<Rect> taken = OpenedWords();
  for (const auto& [bubble, place] : remarks) {
    Rect free = place;
    const auto covers = [&](const Rect& other) { return other.Overlaps(free); };
    for (auto other = taken.begin(); (other = std::ranges::find_if(taken, covers)) != taken.end();)
      free.y = other->Top() + kGap * scale;
    taken.push_back(free);
    Raise(*bubble, (free.y - place.y) / scale, free.y == place.y || free.Top() < top);
  }
}

// Where the words of unfolded bubbles are that make no room for others.
std::vector<Rect> BubbleCanvas::OpenedWords() {
  std::vector<Rect> places;
  auto& opened = Run::Get<OpenedBubbles>().all;
  std::erase_if(opened, [](const auto& bubble) { return !bubble || !bubble->isOpened_; });
  for (const BubblePrefabBase* bubble : opened) {
    if (bubble->manner_.makesRoom || !bubble->object->Active()) continue;
    for (const Object* words : bubble->childRects)
      if (words && words->Active()) places.push_back(Box::Of(words)->OnScreen());
  }
  return places;
}

// A step of the way there.
void BubbleCanvas::Raise(BubblePrefabBase& remark, float by, bool hasRoom) {
  auto* group = remark.object->GetOrAdd<Group>();
  group->alpha = hasRoom ? 1 : 0;
  group->takesTouches = hasRoom;
  const float missing = by - remark.raised_;
  if (std::abs(missing) < 0.5f) return;
  remark.raised_ += missing * std::min(kRiseRate * Run::Get<Clock>().FrameTime(), 1.f);
  Place(remark);
}

}  // namespace game
