#include "game/scene/bubbles/BubbleRoom.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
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

constexpr double kSecondsBetweenLooks = 0.2;
// Kept free round each thing, on a screen that is 1080 high: bubbles have badges at their corners.
constexpr float kBadge = 18;
constexpr int kSteps = 6;  // a place between two buttons may first lead from one to the other

const Object& RootOf(const Object& part) { return part.Parent() ? RootOf(*part.Parent()) : part; }

// What can be read, or takes touches. Glows and sparks do neither, and a veil is no thing of its own.
void AddTaken(const Object& view, Vec2 window, std::vector<Rect>& taken) {
  const Group* group = view.GetExact<Group>();
  const Box* box = Box::Of(&view);
  if (!view.Active() || !box || (group && group->alpha <= 0)) return;
  if (const auto* text = view.Get<Text>()) {
    if (!text->text.empty()) taken.push_back(UIUtil::WrittenPart(*text));
  } else if (const auto* visual = view.Get<Visual>();
             visual && visual->Test(box->Local().Center()) == Visual::Hit::Caught) {
    const Rect place = box->OnScreen();
    if (place.width < window.x * 0.7f || place.height < window.y * 0.7f) taken.push_back(place);
  }
  for (const Object* child : view.Children()) AddTaken(*child, window, taken);
}

}  // namespace

void BubbleRoom::Update() {
  const Vec2 window = Run::Get<Canvases>().Window();
  const double now = Run::Get<Clock>().UnscaledTime();
  if (now < nextLook_ && window == window_) return;
  nextLook_ = now + kSecondsBetweenLooks;
  window_ = window;

  Run::Get<LayoutQueue>().Run();
  std::vector<Rect> taken;
  if (const PlayerUI* screen = Run::Get<TheUI>().Screen()) AddTaken(RootOf(*screen->object), window, taken);
  const ResourceBarBase* bar =
      Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar);
  if (bar) AddTaken(RootOf(*bar->object), window, taken);
  if (const UIFrame* frame = GameManager::UIModule().GetTopUIFrame()) AddTaken(*frame->object, window, taken);
  const float margin = kBadge * window.y / 1080;
  for (Rect& place : taken)
    place = {place.x - margin, place.y - margin, place.width + 2 * margin, place.height + 2 * margin};
  if (taken == taken_) return;
  taken_ = std::move(taken);
  ++version_;
}

bool BubbleRoom::IsTaken(Vec2 point) const {
  return std::ranges::any_of(taken_, [&](const Rect& other) { return other.Contains(point); });
}

std::optional<Rect> BubbleRoom::FreePlaceBeside(Rect place, float reach,
                                                const std::vector<Rect>& others) const {
  const auto covering = [&]() -> const Rect* {
    for (const std::vector<Rect>* all : {&taken_, &others})
      for (const Rect& other : *all)
        if (other.Overlaps(place)) return &other;
    return nullptr;
  };
  const Vec2 wanted(place.x, place.y);
  for (int step = 0; step <= kSteps; ++step) {
    const Rect* other = covering();
    const bool isNear = glm::distance(wanted, Vec2(place.x, place.y)) <= reach;
    if (!other) return isNear ? std::optional(place) : std::nullopt;
    // The shortest way out that stays on the screen.
    Rect next = place;
    float shortest = INFINITY;
    for (const Vec2 way : {Vec2(other->Right() - place.x, 0), Vec2(other->x - place.Right(), 0),
                           Vec2(0, other->Top() - place.y), Vec2(0, other->y - place.Top())}) {
      const Rect moved{place.x + way.x, place.y + way.y, place.width, place.height};
      const float length = glm::distance(wanted, Vec2(moved.x, moved.y));
      const bool isSeen =
          moved.x >= 0 && moved.y >= 0 && moved.Right() <= window_.x && moved.Top() <= window_.y;
      if (!isSeen || length >= shortest) continue;
      next = moved;
      shortest = length;
    }
    place = next;
  }
  return std::nullopt;
}

}  // namespace game
