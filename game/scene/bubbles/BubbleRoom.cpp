#include "game/scene/bubbles/BubbleRoom.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/UIUtil.h"

namespace game {
namespace {

// Kept free round each thing, on a screen that is 1080 high: bubbles have badges at their corners.
constexpr float kBadge = 18;
constexpr float kHair = 1;  // in pixels: who stands right beside something doesn't lie on it

const Object& RootOf(const Object& part) { return part.Parent() ? RootOf(*part.Parent()) : part; }

// The object's first visual of that kind. Casts cost time, and every object on the screen is asked in each
// frame, so nothing but visuals is cast.
template <class T>
const T* Seen(const Object& view) {
  for (const Component* c = view.FirstComponent(); c; c = c->Next()) {
    if (!(c->Type().hooks & ComponentType::kVisual)) continue;
    if (const T* found = dynamic_cast<const T*>(static_cast<const Visual*>(c))) return found;
  }
  return nullptr;
}

// What can be read, or takes touches. Glows and sparks do neither, and a veil is no thing of its own.
void AddTaken(const Object& view, Vec2 window, std::vector<Rect>& taken) {
  if (!view.Active()) return;
  const Group* group = view.GetExact<Group>();
  const Box* box = Box::Of(&view);
  if (!box || (group && group->alpha <= 0 && !group->takesTouches)) return;
  if (const Visual* visual = Seen<Visual>(view);
      visual && visual->Test(box->Local().Center()) == Visual::Hit::Caught) {
    const Rect place = box->OnScreen();
    if (place.width < window.x * 0.7f || place.height < window.y * 0.7f) taken.push_back(place);
  } else if (const Text* text = Seen<Text>(view); text && !text->text.empty()) {
    taken.push_back(UIUtil::WrittenPart(*text));
  }
  for (const Object* child : view.Children()) AddTaken(*child, window, taken);
}

}  // namespace

Rect FingerAt(Vec2 tapped) {
  constexpr float kFinger = 1 / 15.f;  // of the screen's height
  return WithAir({tapped.x, tapped.y, 0, 0}, kFinger * Run::Get<Canvases>().Window().y);
}

void BubbleRoom::Update() {
  if (std::exchange(frame_, Run::Get<Clock>().Frame()) == Run::Get<Clock>().Frame()) return;
  // The buttons will be back after the window that hides them: nothing moves into their places.
  if (Run::Get<Stage>().blursSoon) return;
  const Vec2 window = window_ = Run::Get<Canvases>().Window();

  Run::Get<LayoutQueue>().Run();
  std::vector<Rect> taken;
  if (const PlayerUI* screen = Run::Get<TheUI>().Screen()) AddTaken(RootOf(*screen->object), window, taken);
  const ResourceBarBase* bar =
      Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar);
  if (bar) AddTaken(RootOf(*bar->object), window, taken);
  if (const UIFrame* frame = GameManager::UIModule().GetTopUIFrame()) AddTaken(*frame->object, window, taken);
  if (board) AddTaken(*board, window, taken);
  const float margin = kBadge * window.y / 1080;
  for (Rect& place : taken) place = WithAir(place, margin);
  // Who shakes in their place needs no other room.
  const auto isThere = [&](const Rect& place, const Rect& before) {
    return glm::distance(place.Center(), before.Center()) + glm::distance(place.Size(), before.Size()) <
           margin;
  };
  if (std::ranges::equal(taken, taken_, isThere)) return;
  taken_ = std::move(taken);
  ++version_;
}

bool BubbleRoom::IsTaken(Vec2 point) const {
  return std::ranges::any_of(taken_, [&](const Rect& other) { return other.Contains(point); });
}

bool BubbleRoom::Shows(Vec3 place) const {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const Vec3 seen = camera ? camera->ToWindow(place) : Vec3(0);
  const Vec2 window = Run::Get<Canvases>().Window();
  const float bars = kBars * window.y / 1080;
  return seen.z > 0 && Rect{0, 0, window.x, window.y - bars}.Contains(Vec2(seen)) && !IsTaken(Vec2(seen));
}

Rect BubbleRoom::PlaceOfGains() {
  const ResourceBarBase* bar =
      Run::Get<ResourceAnimController>().GetResourceBar(ResourceSidebarType::StashBar);
  if (!bar) return {};
  const Rect column = Box::Of(bar->object->Parent())->OnScreen(), own = Box::Of(bar->object)->OnScreen();
  return WithAir({column.Right() - own.width, column.Top() - own.height, own.width, own.height},
                 kBadge * Run::Get<Canvases>().Window().y / 1080);
}

Rect BubbleRoom::PlaceOfHand(const Object& thing) const {
  constexpr Vec2 kHand(170, 160);  // on a screen that is 1080 high
  constexpr float kDip = 50;       // of its finger, below the thing's top
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const auto* body = thing.Get<Collider>();
  if (!camera || !body) return {};
  const Bounds bounds = body->GetBounds();
  const Vec3 middle = bounds.Center();
  const Vec2 top(camera->ToWindow({middle.x, bounds.max.y, middle.z})), hand = kHand * (window_.y / 1080);
  const float belowBars = window_.y - kBars * window_.y / 1080 - hand.y;
  return {top.x - hand.x / 2, std::min(top.y - kDip * window_.y / 1080, belowBars), hand.x, hand.y};
}

Vec2 BubbleRoom::WayToRoomFor(const Object& thing) const {
  const Rect needed = PlaceOfHand(thing);
  if (needed.width == 0) return Vec2(0);
  const float bars = kBars * window_.y / 1080;
  const std::vector<Rect> edges{{0, window_.y - bars, window_.x, window_.y},
                                {-window_.x, 0, window_.x, window_.y},
                                {window_.x, 0, window_.x, window_.y}};
  const std::optional<Rect> free = FreePlaceBeside(needed, INFINITY, edges);
  return free ? Vec2(free->x - needed.x, free->y - needed.y) : Vec2(0);
}

bool BubbleRoom::IsFree(const Rect& place, const std::vector<Rect>& others) const {
  const Rect inner = WithAir(place, -kHair);
  const auto covers = [&](const Rect& other) { return other.Overlaps(inner); };
  return std::ranges::none_of(taken_, covers) && std::ranges::none_of(others, covers);
}

std::optional<Rect> BubbleRoom::FreePlaceBeside(const Rect& place, float reach,
                                                const std::vector<Rect>& others) const {
  if (IsFree(place, others)) return place;
  // The nearest one touches something that is in the way.
  std::vector<float> lefts{place.x}, lows{place.y};
  for (const std::vector<Rect>* all : {&taken_, &others})
    for (const Rect& other : *all) {
      lefts.insert(lefts.end(), {other.x - place.width, other.Right()});
      lows.insert(lows.end(), {other.y - place.height, other.Top()});
    }
  std::optional<Rect> nearest;
  for (const float left : lefts) {
    if (std::abs(left - place.x) >= reach) continue;
    for (const float low : lows) {
      const Rect there{left, low, place.width, place.height};
      const float way = glm::distance(Vec2(left, low), Vec2(place.x, place.y));
      const bool isSeen = left >= 0 && low >= 0 && there.Right() <= window_.x && there.Top() <= window_.y;
      if (way >= reach || !isSeen || !IsFree(there, others)) continue;
      nearest = there;
      reach = way;
    }
  }
  return nearest;
}

}  // namespace game
