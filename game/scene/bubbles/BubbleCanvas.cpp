#include "game/scene/bubbles/BubbleCanvas.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/production/fields/PlantBaseDialog.h"
#include "game/scene/Attention.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/OneSpeaker.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"
#include "game/ui/Words.h"

namespace game {
namespace {

// In units of the canvas: the room that is left at the screen's edges.
constexpr float kMargin = 16;
constexpr float kGap = 18;  // between two, which may have badges at their corners
// The further away they are, the more neighbours one sign speaks for: a crowd would hide the island.
constexpr float kNearSize = 0.9f, kNeighbours = 600;
constexpr float kNewsSize = 0.65f;  // the smallest

// --- Which bubble gives way to what ---
//
// To other bubbles: where there is no room for two, the one of the later layer is shown, and of two equal
// ones that which is there already, or else the nearer. What is opened and arrows are shown in any case, and
// step aside for what was opened before. No other lies on the fields where the player is at work, nor on the
// middle of a thing that an arrow points at, unless it is that thing's own. What people say and want rises
// a little if there is room, but not over fields or closed land: a tap there is meant for those. The rest
// waits unseen. Of those who speak only one is heard: see OneSpeaker.
//
// To buttons, counters and panels, by its layer: it steps aside for them, or waits.
struct Yielding {
  float aside;       // so far it may go, in parts of its own height
  bool toEdges;      // it stays whole, and below the counters
  bool toOpened;     // it steps aside for what was opened before
  bool isImportant;  // it is also shown where its target is covered: a lesson would be stuck, news be missed
  float apart = 0;   // it keeps at least so far from all others, in units of the canvas
};
constexpr std::array<Yielding, size_t(BubbleLayer::Count)> kYielding{{
    {0.7f, false, false, false},       // Talk
    {0.7f, false, false, false, 300},  // Call
    {0.7f, false, false, false},       // Usual
    {0.7f, false, false, false},       // Collect
    {0.7f, false, false, false},       // Finish
    {4, true, false, true},            // News: its tail says where it belongs
    {INFINITY, true, true, false},     // Opened: it has all of the screen
    {1.2f, false, true, true},         // Pointer: it may lie on its thing
}};

constexpr float kHighestRise = 2;  // in parts of its own height: further up it would belong to nothing
constexpr float kTail = 26;        // the fairy may bob up so far into her words
constexpr float kShiftRate = 8;    // of the way that is left, in a second
constexpr float kFadeSeconds = 0.1f;

// On all canvases, the first that was opened first: remarks make room for the fairy's words, too.
struct OpenedBubbles {
  std::vector<Ref<BubblePrefabBase>> all;
};

Object* NewLayer(std::string_view name, Object* canvas) {
  Box* layer = Box::Create(name, canvas);
  layer->Stretch();
  layer->byHand = Vec2(0);
  return layer->object;
}

// The part of its size at which its words can still be read. Numbers belong to pictures, which tell enough
// from afar.
float SmallestSize(const Object& sign) {
  constexpr size_t kNumber = 6;    // letters of the longest
  constexpr float kReadable = 19;  // font
  float smallest = 0;
  sign.ForEach<Text>(
      [&](const Text* text) {
        if (!text->object->ActiveSelf() || text->text.Str().size() <= kNumber) return true;
        float font = text->font;
        for (const Object* part = text->object; part != &sign; part = part->Parent())
          font *= part->LocalScale().x;
        smallest = std::max(smallest, std::min(kReadable / font, 1.f));
        return true;
      },
      true);
  return smallest;
}

std::vector<Rect> OnScreen(const std::vector<const Object*>& things) {
  std::vector<Rect> places;
  for (const Object* thing : things)
    if (const std::optional<Rect> place = PlaceOfThing(thing)) places.push_back(*place);
  return places;
}

// What a tap on bare ground opens: the player's fields, and land that is for sale.
std::vector<const Object*> Ground() {
  std::vector<const Object*> ground;
  for (const Soil* plot : Soil::GetSoils()) ground.push_back(plot->object);
  for (const auto& [plotId, site] : GameManager::MapLockModule().unlockPrefabs)
    if (site) ground.push_back(site->object);
  return ground;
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
  auto* bubble = Run::Get<Views>().Open(viewClass, outOfSight_)->Get<BubblePrefabBase>();
  bubble->canvas_ = this;
  target.GetOrAdd<BubbleAnchor>()->Add(*bubble);
  bubbles_.emplace_back(bubble);
  new_.emplace_back(bubble);
  return bubble;
}

bool BubbleCanvas::IsGone(const BubblePrefabBase* bubble) {
  return !bubble || bubble->phase_ == BubblePrefabBase::Phase::Closed;
}

// A copy: what a bubble is told may open and close others.
std::vector<BubblePrefabBase*> BubbleCanvas::Bubbles() {
  std::erase_if(bubbles_, IsGone);
  return {bubbles_.begin(), bubbles_.end()};
}

void BubbleCanvas::CloseAll() {
  for (BubblePrefabBase* bubble : Bubbles()) bubble->Close();
}

void BubbleCanvas::SetShown(bool shown) {
  auto* all = object->GetOrAdd<Group>();
  const auto place = [this](bool isSeen) {
    isSeen_ = isSeen;
    for (BubblePrefabBase* bubble : Bubbles()) Place(*bubble);
  };
  isShown_ = all->takesTouches = shown;
  fade_.Kill();
  fade_ = Tween::To<&Group::alpha>(all, float(shown), kFadeSeconds,
                                   {.unscaled = true, .onComplete = [place, shown] { place(shown); }});
  place(true);
}

// --- A frame ---

void BubbleCanvas::LateUpdate() {
  FollowTargets();
  HandOnInput();
  BeginNewOnes();
  ShareRoom();
  if (!std::exchange(isSorted_, true)) SortByPosition();
}

void BubbleCanvas::FollowTargets() {
  auto& room = Run::Get<BubbleRoom>();
  room.Update();
  const bool hasRoomChanged = std::exchange(room_, room.Version()) != room.Version();
  const bool isMoved = HasViewChanged();
  const std::vector<Rect> before = std::exchange(opened_, OpenedPlaces());
  // Walkers tell of their step only when the frame's room has been shared out.
  for (BubblePrefabBase* bubble : Bubbles()) bubble->Catch();
  // Like rows that the player scrolls: what comes and goes by that is nothing new.
  if (isMoved)
    for (Object* layer : layers_) Box::Of(layer)->byHand->x += 1;
  if (isMoved || hasRoomChanged || opened_ != before)
    for (BubblePrefabBase* bubble : Bubbles()) Place(*bubble);
}

void BubbleCanvas::HandOnInput() {
  using Step = Pointers::Step;
  // A bubble may wait for what the player answers in a window that it has opened.
  const bool isWaiting = GameManager::UIModule().HasDialogOpen();
  const auto tell = [this](auto&& what) {
    for (BubblePrefabBase* bubble : Bubbles())
      if (bubble->phase_ == BubblePrefabBase::Phase::Begun) what(*bubble);
  };
  for (const Step& step : Run::Get<Pointers>().Steps()) {
    // A press that doesn't count was meant for what was there before, and leaves open what is there now.
    if (step.act == Step::Down && !isWaiting && step.meant >= Pointers::Meant::Ui)
      tell([&](BubblePrefabBase& bubble) { bubble.OnPress(step, isShown_); });
    else if (step.act == Step::Up)
      tell([&](BubblePrefabBase& bubble) { bubble.OnRelease(step.position); });
  }
  if (PlayerControlsMouse::IsDoubleTouch()) tell([](BubblePrefabBase& bubble) { bubble.pressedAt_.reset(); });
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
    // Who taps a sign without buttons doesn't mean what lies behind it: on its thing's body, that is the
    // thing itself. The words of a lesson answer themselves.
    const bool isSign = !bubble->manner_.isOfLesson && bubble->manner_.spot != BubbleSpot::Body &&
                        bubble->Layer() > BubbleLayer::Talk && bubble->Layer() < BubbleLayer::Pointer;
    if (isSign && bubble->target_->Get<SelectableBase>() && !bubble->object->GetInChildren<Button>(true)) {
      auto* whole = bubble->object->Add<Button>();
      whole->skin = "";
      whole->clickAnim = false;
      bubble->OpenClickObjectClick(*whole);
    }
    Guard(
        [&] { bubble->Begin(); },
        [&](const Failure& failure) { LogError("the bubble {} failed: {}", bubble->object->name, failure); });
    bubble->Follow();
  }
}

// --- Places ---

// Each bubble is first placed by itself: over its target, and clear of buttons. That is done again when the
// target, the view or the buttons have moved. Then, in each frame, they share the room: see ShareRoom.
void BubbleCanvas::Place(BubblePrefabBase& bubble) {
  if (bubble.phase_ != BubblePrefabBase::Phase::Begun) return;
  if (!bubble.target_) return bubble.Close();  // one that was never active can't tell of its end
  if (!IsInSight(bubble)) return PutAway(bubble);
  const Camera& camera = *Run::Get<Stage>().MainCamera();
  const Vec3 top = camera.ToWindow(bubble.point_);
  const BubbleLayer layer = bubble.Layer();
  const bool isNews = layer == BubbleLayer::News;  // it also calls from behind the camera
  float size = 1;
  if (isNews) size = std::max(TheCamera::SizeFrom(top.z), kNewsSize);
  if (bubble.IsSign()) size = TheCamera::SizeFrom(top.z);
  if (const float smallest = size < 1 ? SmallestSize(*bubble.object) : 0; size < smallest) {
    if (!bubble.manner_.isOfLesson && !isNews) return PutAway(bubble);
    size = smallest;
  }
  isSorted_ = false;
  auto& opened = Run::Get<OpenedBubbles>().all;
  if (layer == BubbleLayer::Opened &&
      std::ranges::find(opened, &bubble, &Ref<BubblePrefabBase>::Get) == opened.end())
    opened.emplace_back(&bubble);
  if (auto* group = bubble.object->Get<Group>();
      group && bubble.object->Parent() == outOfSight_ && !Run::Get<Attention>().AdmitsSigns())
    group->alpha = 0;
  bubble.object->SetParent(layers_[size_t(layer)], false);

  const Vec2 point(top), foot(camera.ToWindow(bubble.target_->Position()));
  const float scale = object->LocalScale().x;
  bubble.object->SetLocalScale(size);
  Box& box = *Box::Of(bubble.object);
  Vec2 wanted = point + bubble.offset * scale * size;
  float lowest = wanted.y;
  if (layer == BubbleLayer::Pointer) lowest = std::min(foot.y, lowest);
  // A flat thing, such as a raft, reaches back from its top: a sign stands above that, too, unless it is made
  // to hang below. Tall ones come down at the back: there it stands right on the roof.
  if (const auto house =
          bubble.IsSign() && box.Pivot().y == 0 ? PlaceOfThing(bubble.target_) : std::nullopt) {
    const float back = std::max(house->Top() - point.y, 0.f);
    const float tall = std::max(point.y - foot.y, 0.f);
    wanted.y += std::max(back - tall, 0.f);
  }
  box.MoveTo(wanted);
  Run::Get<LayoutQueue>().Run();  // for its size
  // A tall thing doesn't lift it behind the bars at the screen's top.
  const float high = Run::Get<Canvases>().Window().y - BubbleRoom::kBars * scale - box.OnScreen().Top();
  wanted.y = std::max(wanted.y + std::min(high, 0.f), lowest);
  wanted += StepAside(bubble, point);
  box.MoveTo(wanted + bubble.shift_ * scale);
  if (auto* back = bubble.object->GetExact<Image>()) {
    const Vec2 seen = IsSeen(point, layer) ? point : foot;
    const Vec2 tip(bubble.object->ToLocal({seen, 0}));
    back->pointsAt = !IsSeen(seen, layer) || box.Local().Contains(tip) ? std::nullopt : std::optional(tip);
  }
}

// Whether there is anything to show: the bubble is wanted now, and its target is seen.
bool BubbleCanvas::IsInSight(const BubblePrefabBase& bubble) const {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const BubbleLayer layer = bubble.Layer();
  // Who places a building needs the fairy's words on that, but no arrow at the next thing.
  const bool isPlacing = layer == BubbleLayer::Pointer && BuildManager::IsInEditMode();
  const bool isElsewhere = bubble.manner_.isOfLesson && (isPlacing || !Run::Get<TheUI>().IsMainUi());
  if (!isSeen_ || bubble.isHidden_ || isElsewhere || !camera || !bubble.target_->Active()) return false;
  // It calls from the screen's edge, even for a place that is behind the camera.
  if (layer == BubbleLayer::Opened) return true;
  const Vec3 point = camera->ToWindow(bubble.point_);
  const Vec2 foot(camera->ToWindow(bubble.target_->Position()));
  // What people say belongs to their heads.
  return point.z > 0 && (IsSeen(Vec2(point), layer) || (layer != BubbleLayer::Talk && IsSeen(foot, layer)));
}

bool BubbleCanvas::IsSeen(Vec2 point, BubbleLayer layer) {
  const Vec2 window = Run::Get<Canvases>().Window();
  return Rect{0, 0, window.x, window.y}.Contains(point) &&
         (kYielding[size_t(layer)].isImportant || !Run::Get<BubbleRoom>().IsTaken(point));
}

// The way to a place that no button covers. What is being read stays where it is until something lies on it,
// and then glides: a little less air beside it is no reason to move.
Vec2 BubbleCanvas::StepAside(BubblePrefabBase& bubble, Vec2 point) const {
  const Vec2 size = bubble.Place().Size();
  const BubblePrefabBase::Stand before = bubble.stand_;
  constexpr float kHair = 1;  // in pixels
  const bool isRead = bubble.Layer() == BubbleLayer::Opened && bubble.IsSeen() &&
                      glm::distance(before.point, point) + glm::distance(before.size, size) < kHair;
  const Vec2 aside = WayToRoom(bubble, point, isRead ? std::optional(before.aside) : std::nullopt);
  bubble.stand_ = {point, size, aside};
  if (isRead) bubble.shift_ += (before.aside - aside) / object->LocalScale().x;
  return aside;
}

Vec2 BubbleCanvas::WayToRoom(BubblePrefabBase& bubble, Vec2 point, std::optional<Vec2> before) const {
  const Yielding& yields = kYielding[size_t(bubble.Layer())];
  const float scale = object->LocalScale().x;
  const Rect shown = bubble.Place();
  const Vec2 corner(shown.x, shown.y);
  Vec2 aside(0);
  if (yields.toEdges || bubble.manner_.rises) {
    const Rect clearing = Run::Get<TheUI>().Clearing();
    const Vec2 low = Vec2(clearing.x, clearing.y) + kMargin * scale;
    const Vec2 high = glm::max(
        Vec2(clearing.Right() - kMargin * scale, clearing.Top() - BubbleRoom::kBars * scale) - shown.Size(),
        low);
    aside = glm::clamp(corner, low, high) - corner;
  }
  const Rect there{corner.x + aside.x, corner.y + aside.y, shown.width, shown.height};
  const float reach = shown.height * yields.aside;
  std::vector<Rect> others = bubble.Spared();
  if (yields.isImportant && aside.y < 0) {  // pushed down by the counters, it would hide what it speaks of
    const float foot = Run::Get<Stage>().MainCamera()->ToWindow(bubble.target_->Position()).y;
    const float height = std::max(point.y - foot, 0.f);
    others.push_back({point.x - height / 2, foot, height, height});
  }
  if (bubble.Layer() == BubbleLayer::Opened && bubble.manner_.spot == BubbleSpot::Top) {
    const std::optional<Rect> thing = PlaceOfThing(bubble.target_);
    if (thing && thing->height < shown.height) others.push_back(*thing);  // it would be hidden
  }
  if (yields.toOpened) std::ranges::copy(OpenedPlaces(&bubble), std::back_inserter(others));
  const auto& room = Run::Get<BubbleRoom>();
  if (before) {
    const Rect now{corner.x + before->x, corner.y + before->y, shown.width, shown.height};
    const Rect inner = WithAir(now, -kGap * scale), core = WithAir(now, -kTail * scale);
    if (room.IsFree(inner) && FirstTooClose(others, core, 0) == others.end()) return *before;
  }
  std::optional<Rect> free = room.FreePlaceBeside(there, reach, others);
  if (!free && yields.isImportant) free = room.FreePlaceBeside(there, reach);  // buttons hide it, words don't
  // Beside its target a sign would seem to belong to a button. News has a tail.
  bubble.isFree_ = free && (yields.isImportant || (point.x >= free->x && point.x <= free->Right()));
  return free ? Vec2(free->x, free->y) - corner : aside;
}

// What is lower on the screen is nearer, and lies over the others.
void BubbleCanvas::SortByPosition() const {
  const auto height = [](const Object* bubble) { return bubble->LocalPosition().y; };
  std::vector<Object*> shown;
  for (const Object* layer : layers_) {
    shown.clear();
    for (Object* bubble : layer->Children()) shown.push_back(bubble);
    if (std::ranges::is_sorted(shown, std::greater(), height)) continue;
    std::ranges::stable_sort(shown, std::greater(), height);
    for (Object* bubble : shown) bubble->SetAsLastSibling();
  }
}

// Among the bubbles: see kYielding.
void BubbleCanvas::ShareRoom() {
  const float scale = object->LocalScale().x;
  std::vector<Rect> taken = OpenedPlaces(), seen = taken;  // where bubbles belong, and where they are by now
  const std::vector<Rect> atWork = OnScreen(PlantBaseDialog::PlotsAtWork());
  const std::vector<const Object*> pointedAt = GameManager::BubbleModule().PointedAt();
  std::vector<Rect> ground;
  const bool admitsNew = Run::Get<Attention>().AdmitsSigns();
  for (const auto& [bubble, place] : ByRank()) {
    const Group* group = bubble->object->GetExact<Group>();
    const bool waits = !admitsNew && bubble->Layer() != BubbleLayer::Opened && !(group && group->alpha > 0);
    if (bubble->Layer() >= BubbleLayer::Opened) {
      Fade(*bubble, !waits && IsHeard(*bubble), true);
      Shift(*bubble, Vec2(0));
      continue;
    }
    const float size = bubble->object->LocalScale().x;
    // Those that rise make room for each other.
    const bool isCrowd = bubble->IsSign() && !bubble->manner_.rises;
    const float gap = scale * (kGap + (isCrowd ? kNeighbours * std::max(kNearSize - size, 0.f) : 0));
    const float apart = std::max(gap, scale * kYielding[size_t(bubble->Layer())].apart);
    const Rect free = bubble->manner_.rises ? Above(place, taken, gap) : place;
    const bool isAway = IsAwayFromThing(*bubble, free);
    if (isAway && ground.empty()) ground = OnScreen(Ground());
    const std::vector<Rect>& spared = isAway ? ground : atWork;
    const auto hides = [&](const Object* thing) {
      const std::optional<Rect> body = thing == bubble->target_.Get() ? std::nullopt : PlaceOfThing(thing);
      return body && FingerAt(body->Center()).Overlaps(free);
    };
    const bool hasRoom = !waits && MayStand(*bubble, place, free) && std::ranges::none_of(pointedAt, hides) &&
                         FirstTooClose(taken, free, apart) == taken.end() &&
                         FirstTooClose(spared, free, 0) == spared.end() && IsHeard(*bubble);
    if (hasRoom) taken.push_back(free);
    if (bubble->manner_.rises) Shift(*bubble, {0, (free.y - place.y) / scale});
    const Rect now = bubble->Place();
    if (Fade(*bubble, hasRoom, Run::Get<BubbleRoom>().IsFree(now, seen)))
      seen.push_back(WithAir(now, kGap * scale));
  }
}

// Who keeps their place comes first. Each with its place before it has risen.
std::vector<std::pair<BubblePrefabBase*, Rect>> BubbleCanvas::ByRank() const {
  std::vector<std::pair<BubblePrefabBase*, Rect>> shown;
  for (BubblePrefabBase* bubble : bubbles_) {
    if (IsGone(bubble) || !bubble->object->Active()) continue;
    shown.emplace_back(bubble, bubble->Home());
  }
  std::ranges::stable_sort(shown, {}, [](const auto& sign) {
    return std::tuple(-int(sign.first->Layer()), !sign.first->IsSeen(), sign.second.y);
  });
  return shown;
}

// It has risen, or a panel has pushed it up, so far that it seems to belong to what lies below it.
bool BubbleCanvas::IsAwayFromThing(const BubblePrefabBase& bubble, const Rect& place) const {
  if (!bubble.manner_.rises) return false;
  const float thing = Run::Get<Stage>().MainCamera()->ToWindow(bubble.point_).y;
  return place.y > thing + bubble.offset.y * object->LocalScale().x + place.height / 2;
}

// Whether the sign, which belongs at `place`, can be shown at `free`, as far as other signs leave it that.
bool BubbleCanvas::MayStand(const BubblePrefabBase& sign, const Rect& place, const Rect& free) {
  const Vec2 window = Run::Get<Canvases>().Window();
  const std::optional<Rect> body =
      sign.manner_.spot == BubbleSpot::Body ? PlaceOfThing(sign.target_) : std::nullopt;
  const bool isNear = free.y - place.y <= kHighestRise * place.height;
  return isNear && sign.isFree_ && free.x >= 0 && free.Right() <= window.x && free.Top() <= window.y &&
         (free.y == place.y || Run::Get<BubbleRoom>().IsFree(free)) && (!body || body->width > place.width);
}

void BubbleCanvas::AddSigns(std::vector<Rect>& places) const {
  for (const BubblePrefabBase* bubble : bubbles_) {
    if (IsGone(bubble) || !bubble->object->Active()) continue;
    if (bubble->Layer() > BubbleLayer::Talk && bubble->Layer() < BubbleLayer::Opened)
      places.push_back(bubble->Place());
  }
}

std::vector<const Object*> BubbleCanvas::Targets() const {
  std::vector<const Object*> targets;
  for (const BubblePrefabBase* bubble : bubbles_)
    if (!IsGone(bubble) && bubble->target_) targets.push_back(bubble->target_.Get());
  return targets;
}

Object* BubbleCanvas::ThingSignedAt(Vec2 point) const {
  for (const BubblePrefabBase* bubble : bubbles_)
    if (!IsGone(bubble) && bubble->manner_.spot == BubbleSpot::Body && bubble->IsSeen() &&
        bubble->IsAt(point))
      return bubble->target_;
  return nullptr;
}

std::vector<Rect> BubbleCanvas::OpenedPlaces(const BubblePrefabBase* before) {
  std::vector<Rect> places;
  auto& opened = Run::Get<OpenedBubbles>().all;
  std::erase_if(opened,
                [](const auto& bubble) { return IsGone(bubble) || bubble->Layer() != BubbleLayer::Opened; });
  for (const BubblePrefabBase* bubble : opened) {
    if (bubble == before) break;
    if (bubble->object->Active()) places.push_back(bubble->Home());  // all that it will need, unfolded
  }
  return places;
}

// Whoever shows words speaks, by the way or for a lesson. What the player has opened is an answer.
bool BubbleCanvas::IsHeard(const BubblePrefabBase& bubble) {
  auto& speaker = Run::Get<OneSpeaker>();
  if (bubble.Layer() == BubbleLayer::Pointer) return !Run::Get<Attention>().IsHushed();
  const bool isOfLesson = bubble.manner_.isOfLesson;
  if ((bubble.Layer() != BubbleLayer::Talk && !isOfLesson) || !bubble.object->GetInChildren<Text>())
    return true;
  return speaker.MaySpeak(*bubble.object, isOfLesson ? OneSpeaker::Rank::Lesson : OneSpeaker::Rank::Remark);
}

// True while it can be seen.
bool BubbleCanvas::Fade(BubblePrefabBase& bubble, bool hasRoom, bool isClear) {
  auto* group = bubble.object->Get<Group>();
  if (!group) {  // it is new: nobody has seen it yet
    group = bubble.object->Add<Group>();
    group->alpha = float(hasRoom && isClear);
  }
  group->takesTouches = hasRoom && isClear;
  const float step = Run::Get<Clock>().FrameTime() / kFadeSeconds;
  group->alpha = std::clamp(group->alpha + (group->takesTouches ? step : -step), 0.f, 1.f);
  return group->alpha > 0;
}

// A step of the way there, or all of it while nobody sees.
void BubbleCanvas::Shift(BubblePrefabBase& bubble, Vec2 by) {
  const Vec2 missing = by - bubble.shift_;
  if (glm::length(missing) < 0.5f) return;
  const Group* group = bubble.object->GetExact<Group>();
  const bool isSeen = !group || group->alpha > 0;
  bubble.shift_ += missing * (isSeen ? std::min(kShiftRate * Run::Get<Clock>().FrameTime(), 1.f) : 1);
  Place(bubble);
}

}  // namespace game
