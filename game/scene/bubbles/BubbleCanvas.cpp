#include "game/scene/bubbles/BubbleCanvas.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Input.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ViewBuilder.h"
#include "game/map/edit/BuildManager.h"
#include "game/production/fields/PlantBaseDialog.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"

namespace game {
namespace {

// In units of the canvas: the room that is left at the screen's edges.
constexpr float kMargin = 16;
constexpr float kGap = 18;  // between two, which may have badges at their corners
// From further away than that distance the gap grows by so much for each unit of the world.
constexpr float kNear = 50, kGapOfDistance = 2;
// Of its own height: so far a sign may step aside for a button, an arrow, which may lie on its thing, and
// news, whose tail says where it belongs.
constexpr float kAside = 0.7f, kArrowAside = 1.2f, kNewsAside = 4;
constexpr float kRiseRate = 12;  // of what is left to rise, in a second
constexpr float kFadeSeconds = 0.15f;

// The bubbles that have unfolded, on all canvases: remarks make room for the fairy's words, too.
struct OpenedBubbles {
  std::vector<Ref<BubblePrefabBase>> all;
};

Object* NewLayer(std::string_view name, Object* canvas) {
  Box* layer = Box::Create(name, canvas);
  layer->Stretch();
  return layer->object;
}

// It is shown wherever its target is, or its target is in sight anyway.
bool AlwaysHasRoom(const BubbleManner& manner) { return manner.layer >= BubbleLayer::Opened; }

// Where the camera sees it; nothing when a part of it is behind the camera.
std::optional<Rect> OnScreen(const Bounds& box) {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return std::nullopt;
  Vec2 low(INFINITY), high(-INFINITY);
  for (int corner = 0; corner < 8; ++corner) {
    const Vec3 side(corner & 1, corner >> 1 & 1, corner >> 2);
    const Vec3 seen = camera->ToWindow(glm::mix(box.min, box.max, side));
    if (seen.z <= 0) return std::nullopt;
    low = glm::min(low, Vec2(seen));
    high = glm::max(high, Vec2(seen));
  }
  return Rect{low.x, low.y, high.x - low.x, high.y - low.y};
}

bool IsWiderThan(const Object& target, float width) {
  const auto* body = target.Get<Collider>();
  const auto place = body ? OnScreen(body->GetBounds()) : std::nullopt;
  return !place || place->width > width;
}

// Where the plots are that the player sows or harvests.
std::vector<Rect> FieldsAtWork() {
  std::vector<Rect> places;
  for (const Object* plot : PlantBaseDialog::PlotsAtWork()) {
    const auto* body = plot->Get<Collider>();
    if (const auto place = body ? OnScreen(body->GetBounds()) : std::nullopt) places.push_back(*place);
  }
  return places;
}

// The first of `others` that is closer to that place than the gap; none when all keep it.
std::vector<Rect>::const_iterator FirstTooClose(const std::vector<Rect>& others, const Rect& place,
                                                float gap) {
  return std::ranges::find_if(others, [&](const Rect& other) { return WithAir(other, gap).Overlaps(place); });
}

// So far above that place that all others keep the gap.
Rect Above(Rect place, const std::vector<Rect>& others, float gap) {
  for (auto other = others.begin(); (other = FirstTooClose(others, place, gap)) != others.end();)
    place.y = other->Top() + gap + 1;
  return place;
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
  FollowTargets();
  HandOnInput();
  BeginNewOnes();
  MakeRoom();
  if (!std::exchange(isSorted_, true)) SortByPosition();
}

void BubbleCanvas::FollowTargets() {
  auto& room = Run::Get<BubbleRoom>();
  room.Update();
  std::vector<Rect> words = OpenedWords();
  const bool hasRoomChanged = std::exchange(room_, room.Version()) != room.Version() || words != words_;
  words_ = std::move(words);
  // Walkers tell of their step only when the frame's room has been shared out.
  for (BubblePrefabBase* bubble : Bubbles()) bubble->Catch();
  if (HasViewChanged() || hasRoomChanged) {
    for (BubblePrefabBase* bubble : Bubbles()) Place(*bubble);
  }
}

void BubbleCanvas::HandOnInput() {
  const bool hasDialog = Run::Get<OpenThings>().TopWindow() != nullptr;
  const bool hasJustClosed = std::exchange(hadDialog_, hasDialog) && !hasDialog;
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  if (pointer.WasPressed()) {
    const bool counts = isShown_ && Run::Get<Pointers>().MetScene();
    for (BubblePrefabBase* bubble : Bubbles()) {
      if (bubble->phase_ == BubblePrefabBase::Phase::Begun) bubble->OnPress(counts);
    }
  }
  if (pointer.WasReleased() || PlayerControlsMouse::IsDoubleTouch()) {
    const float way = glm::distance(pointer.PressPosition(), pointer.Position());
    const bool isTap = pointer.WasReleased() && way < Run::Get<Pointers>().dragDistance;
    for (BubblePrefabBase* bubble : Bubbles()) {
      if (bubble->phase_ == BubblePrefabBase::Phase::Begun) bubble->OnRelease(isTap);
    }
  }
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
    if (bubble->manner_.layer == BubbleLayer::Opened)
      Run::Get<OpenThings>().Add(*bubble->object, {.onBack = [bubble] { bubble->Close(); }});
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
  // Who places a building needs the fairy's words on that, but no arrow at the next thing.
  const bool isPlacing = bubble.manner_.layer == BubbleLayer::Pointer && BuildManager::IsInEditMode();
  const bool isElsewhere = bubble.manner_.isOfLesson && (isPlacing || !Run::Get<TheUI>().IsMainUi());
  const bool mayShow = isShown_ && !bubble.isHidden_ && !isElsewhere && camera && bubble.target_->Active();
  const Vec3 seen = mayShow ? camera->ToWindow(bubble.point_) : Vec3(0);
  // Unfolded words call from the screen's edge even for a place that is behind the camera.
  if (mayShow && (seen.z > 0 || bubble.isOpened_) && MoveIntoView(bubble, Vec2(seen)))
    isSorted_ = false;
  else
    PutAway(bubble);
}

// False when nothing of it would be seen there.
bool BubbleCanvas::MoveIntoView(BubblePrefabBase& bubble, Vec2 point) const {
  auto& opened = Run::Get<OpenedBubbles>().all;
  if (bubble.isOpened_ && std::ranges::find(opened, &bubble, &Ref<BubblePrefabBase>::Get) == opened.end())
    opened.emplace_back(&bubble);
  const auto& room = Run::Get<BubbleRoom>();
  const bool stays = bubble.manner_.stayOnScreen || bubble.isOpened_;
  const Vec2 window = Run::Get<Canvases>().Window();
  // A lesson would be stuck without its arrow, and news would go unnoticed.
  const bool mayBeCovered =
      bubble.manner_.layer == BubbleLayer::Pointer || bubble.manner_.layer == BubbleLayer::News;
  const auto isInSight = [&](Vec2 at) {
    return Rect{0, 0, window.x, window.y}.Contains(at) && (mayBeCovered || !room.IsTaken(at));
  };
  const Vec2 foot(Run::Get<Stage>().MainCamera()->ToWindow(bubble.target_->Position()));
  if (!stays && !isInSight(point) && !isInSight(foot)) return false;

  const float scale = object->LocalScale().x;
  const BubbleLayer layer = bubble.isOpened_ ? BubbleLayer::Opened : bubble.manner_.layer;
  bubble.object->SetParent(layers_[size_t(layer)], false);
  Box& box = *Box::Of(bubble.object);
  Vec2 wanted = point + bubble.offset * scale;
  box.MoveTo(wanted);
  Run::Get<LayoutQueue>().Run();  // for its size
  if (bubble.manner_.belowBars) {
    const float high = window.y - BubbleRoom::kBars * scale - box.OnScreen().Top();
    wanted.y = std::max(wanted.y + std::min(high, 0.f), std::min(foot.y, wanted.y));
  }
  wanted += StepAside(bubble, point, stays);
  box.MoveTo(wanted + Vec2(0, bubble.raised_ * scale));
  if (auto* back = bubble.object->GetExact<Image>()) {
    const Vec2 tip(bubble.object->ToLocal({point, 0}));
    back->pointsAt = !isInSight(point) || box.Local().Contains(tip) ? std::nullopt : std::optional(tip);
  }
  return true;
}

// The way to a place that no button covers. What people say has all of the screen that is free, a sign stays
// close to its thing.
Vec2 BubbleCanvas::StepAside(BubblePrefabBase& bubble, Vec2 point, bool stays) const {
  const float scale = object->LocalScale().x;
  const Rect shown = bubble.Place();
  const Vec2 corner(shown.x, shown.y);
  Vec2 aside(0);
  const bool isNews = bubble.manner_.layer == BubbleLayer::News;
  if (stays || isNews || bubble.manner_.makesRoom) {
    const Rect clearing = Run::Get<TheUI>().Clearing();
    const Vec2 low = Vec2(clearing.x, clearing.y) + kMargin * scale;
    const Vec2 high = glm::max(
        Vec2(clearing.Right() - kMargin * scale, clearing.Top() - BubbleRoom::kBars * scale) - shown.Size(),
        low);
    aside = glm::clamp(corner, low, high) - corner;
  }
  const Rect there{corner.x + aside.x, corner.y + aside.y, shown.width, shown.height};
  const bool isArrow = bubble.manner_.layer == BubbleLayer::Pointer;
  const float steps = isArrow ? kArrowAside : isNews ? kNewsAside : kAside;
  const float reach = stays ? INFINITY : shown.height * steps;
  std::vector<Rect> others = bubble.Spared();
  if (stays || isArrow) std::ranges::copy(OpenedWords(&bubble), std::back_inserter(others));
  const auto& room = Run::Get<BubbleRoom>();
  std::optional<Rect> free = room.FreePlaceBeside(there, reach, others);
  if (!free && isArrow) free = room.FreePlaceBeside(there, reach);  // a button hides it, words don't
  // Words beside whom they belong to would seem to belong to a button.
  bubble.isFree_ = stays || (free && (isNews || (point.x >= free->x && point.x <= free->Right())));
  if (bubble.manner_.layer == BubbleLayer::Talk && !stays) bubble.isFree_ &= !room.IsTaken(point);
  return free ? Vec2(free->x, free->y) - corner : aside;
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

// The more important one keeps its place, and of two equal ones the nearer. The others rise until they are
// free, or wait unseen.
void BubbleCanvas::MakeRoom() {
  const float scale = object->LocalScale().x;
  const float distance = Run::Get<CameraPerspective>().FinalDistance();
  const float gap = (kGap + std::max(distance - kNear, 0.f) * kGapOfDistance) * scale;
  const auto& room = Run::Get<BubbleRoom>();
  std::vector<Rect> taken = OpenedWords(), seen = taken;  // where signs belong, and where they are by now
  const std::vector<Rect> spared = SparedByRemarks(), fields = FieldsAtWork();
  for (const auto& [bubble, place] : SignsByRank()) {
    Rect free = place;
    if (bubble->manner_.makesRoom) {
      std::vector<Rect> others = taken;
      std::ranges::copy(spared, std::back_inserter(others));
      free = Above(place, others, gap);
    }
    const bool hasRoom = MayStand(*bubble, place, free) && FirstTooClose(taken, free, gap) == taken.end() &&
                         FirstTooClose(fields, free, 0) == fields.end();
    if (hasRoom) taken.push_back(free);
    if (bubble->manner_.makesRoom) Raise(*bubble, (free.y - place.y) / scale);
    const Rect now = bubble->Place();
    if (Fade(*bubble, hasRoom, room.IsFree(now, seen))) seen.push_back(WithAir(now, kGap * scale));
  }
}

// The signs that share the room, the most important first, each with its place before it has risen.
std::vector<std::pair<BubblePrefabBase*, Rect>> BubbleCanvas::SignsByRank() const {
  std::vector<std::pair<BubblePrefabBase*, Rect>> signs;
  for (BubblePrefabBase* bubble : bubbles_) {
    if (!bubble || !bubble->object->Active() || bubble->isOpened_ || AlwaysHasRoom(bubble->manner_)) continue;
    Rect place = bubble->Place();
    place.y -= bubble->raised_ * object->LocalScale().x;
    signs.emplace_back(bubble, place);
  }
  std::ranges::stable_sort(
      signs, {}, [](const auto& sign) { return std::pair(-int(sign.first->manner_.layer), sign.second.y); });
  return signs;
}

// Whether the sign, which belongs at `place`, can be shown at `free`, as far as other signs leave it that.
bool BubbleCanvas::MayStand(const BubblePrefabBase& sign, const Rect& place, const Rect& free) {
  const Vec2 window = Run::Get<Canvases>().Window();
  return sign.isFree_ && free.x >= 0 && free.Right() <= window.x && free.Top() <= window.y &&
         (free.y == place.y || Run::Get<BubbleRoom>().IsFree(free)) &&
         (!sign.manner_.onItsThing || IsWiderThan(*sign.target_, place.width));
}

// Where the words of unfolded bubbles are; with a bubble, only of bubbles that unfolded before that one.
std::vector<Rect> BubbleCanvas::OpenedWords(const BubblePrefabBase* before) {
  std::vector<Rect> places;
  auto& opened = Run::Get<OpenedBubbles>().all;
  std::erase_if(opened, [](const auto& bubble) { return !bubble || !bubble->isOpened_; });
  for (const BubblePrefabBase* bubble : opened) {
    if (bubble == before) break;
    if (bubble->object->Active()) places.push_back(bubble->Place());  // all that it will need, unfolded
  }
  return places;
}

// Where those stand whom a lesson has speak, whose faces are to be seen, and what the player has opened. What
// stays at its thing may lie over a speaker who stands before that.
std::vector<Rect> BubbleCanvas::SparedByRemarks() const {
  std::vector<Rect> places;
  for (const BubblePrefabBase* bubble : Run::Get<OpenedBubbles>().all) {
    if (!bubble || !bubble->isOpened_ || !bubble->manner_.isOfLesson || !bubble->object->Active()) continue;
    const auto* body = bubble->target_ ? bubble->target_->Get<Collider>() : nullptr;
    if (const auto place = body ? OnScreen(body->GetBounds()) : std::nullopt) places.push_back(*place);
  }
  for (const BubblePrefabBase* bubble : bubbles_) {
    if (bubble && bubble->object->Active() && bubble->manner_.layer == BubbleLayer::Opened)
      places.push_back(bubble->Place());
  }
  return places;
}

// One that lies on something is gone at once. True while it can be seen.
bool BubbleCanvas::Fade(BubblePrefabBase& bubble, bool hasRoom, bool isClear) {
  auto* group = bubble.object->GetOrAdd<Group>();
  group->takesTouches = hasRoom && isClear;
  const float step = Run::Get<Clock>().FrameTime() / kFadeSeconds;
  group->alpha = isClear ? std::clamp(group->alpha + (hasRoom ? step : -step), 0.f, 1.f) : 0;
  return group->alpha > 0;
}

// A step of the way there, or all of it while nobody sees.
void BubbleCanvas::Raise(BubblePrefabBase& remark, float by) {
  const float missing = by - remark.raised_;
  if (std::abs(missing) < 0.5f) return;
  const Group* group = remark.object->GetExact<Group>();
  const bool isSeen = !group || group->alpha > 0;
  remark.raised_ += missing * (isSeen ? std::min(kRiseRate * Run::Get<Clock>().FrameTime(), 1.f) : 1);
  Place(remark);
}

}  // namespace game
