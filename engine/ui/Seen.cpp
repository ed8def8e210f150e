#include "engine/ui/Seen.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Layout.h"

namespace engine {
namespace {

// Nobody reacts to something new in less, nor reads a price.
constexpr double kUsual = 0.3, kCareful = 0.7;  // seconds

std::pair<int, int> HeightOf(const Canvas& canvas) {
  return {canvas.touchOrder.value_or(canvas.order), canvas.rank};
}

}  // namespace

void Seen::BeginFrame() {
  constexpr double kLongestFrame = 2;  // a press may have waited for so long
  const double now = Run::Get<Clock>().UnscaledTime();
  Look();
  for (News& news : news_) news.since = std::min(news.since, now);
  std::erase_if(news_, [now](const News& news) { return now > news.since + kCareful + kLongestFrame; });
}

void Seen::Look() {
  Run::Get<LayoutQueue>().Run();
  isChanged_ = false;
  ++round_;
  const Vec2 window = Run::Get<Canvases>().Window();
  for (const Canvas* canvas : Run::Get<Canvases>().InOrder(true))
    if (canvas->takesInput) Visit(*canvas->object, {*canvas, {0, 0, window.x, window.y}});
  std::erase_if(things_, [this](const auto& entry) {
    const auto& [id, thing] = entry;
    const bool hasGone = thing.round != round_;
    if (hasGone) news_.push_back({Kind::Went, id, thing.place, thing.height});
    return hasGone;
  });
}

void Seen::Visit(const Object& object, Way way) {
  if (!object.ActiveSelf()) return;
  const bool isCanvas = &object == way.canvas.object;
  const Button* button = nullptr;
  for (const Component* c = object.FirstComponent(); c; c = c->Next()) {
    if (!c->Enabled()) continue;
    if (!isCanvas && &c->Type() == &kComponentType<Canvas>) return;
    if (&c->Type() == &kComponentType<Group> && !static_cast<const Group*>(c)->takesTouches) return;
    if (c->Type().hooks & ComponentType::kButton) button = static_cast<const Button*>(c);
  }
  const Box* box = Box::Of(&object);
  if (box && box->byHand) {
    const Object& list = *object.Parent();
    way.clip = way.clip.Intersect(Box::Of(&list)->OnScreen());
    way.scrolled += Vec2(list.ToWorld({*box->byHand, 0}) - list.Position());
    Thing& before = things_[object.InstanceId()];
    way.isScrolling = std::exchange(before.fixed, way.scrolled) != way.scrolled;
    before.round = round_;
  }
  // A canvas within another is a window, or a panel that lies over others.
  if (box && (button || (isCanvas && object.Parent()))) Compare(object, way, button);
  if (box && box->about != Topic()) way.around = {way.around, box->about};
  for (const Object* child : object.Children()) Visit(*child, way);
}

void Seen::Compare(const Object& object, const Way& way, const Button* button) {
  const Box& box = *Box::Of(&object);
  const Rect whole = box.OnScreen();
  Thing now{.place = whole.Intersect(way.clip),
            .height = HeightOf(way.canvas),
            .around = way.around,
            .about = box.about,
            .isBusy = button && button->IsBusy(),
            .round = round_};
  // Signs float over the scene, wherever the player moves that.
  if (!way.canvas.isOfScene) now.fixed = whole.Center() - way.scrolled;
  const auto [found, isNew] = things_.try_emplace(object.InstanceId(), now);
  Thing& before = found->second;
  const bool hasMoved =
      !isNew && glm::distance(now.fixed, before.fixed) > 0.75f * std::min(whole.width, whole.height);
  if (!hasMoved) now.fixed = before.fixed;  // else nobody would notice a slow way

  const auto tell = [&](Kind kind, const Thing& of, bool isShown = false) {
    news_.push_back({kind, object.InstanceId(), of.place, of.height, isShown});
  };
  const bool isNothingNew = round_ == 1 || way.isScrolling;
  if (!isNothingNew && (hasMoved || now.height < before.height)) tell(Kind::Went, before);
  if (isNew || hasMoved || now.height > before.height) {
    if (!isNothingNew) tell(Kind::Came, now);
  } else if (now.around != before.around || now.about != before.about) {
    tell(Kind::Changed, now, now.around == before.around && button && button->costs);
  } else if (before.isBusy && !now.isBusy) {
    tell(Kind::WasBusy, now);
  }
  before = now;
}

double Seen::SecondsFor(const News& news, const Button* button) {
  if (!button) return kUsual;
  if (news.kind == Kind::Went && button->isHarmless) return 0;
  return news.kind != Kind::WasBusy && button->costs ? kCareful : kUsual;
}

void Seen::ChangeScene(const Rect& place) {
  std::erase_if(news_, [&](const News& news) { return news.kind == Kind::Scene && news.place == place; });
  news_.push_back({Kind::Scene, 0, place});
}

void Seen::ChangeScene() {
  const Vec2 window = Run::Get<Canvases>().Window();
  ChangeScene({0, 0, window.x, window.y});
}

bool Seen::Counts(const Object* touched, Vec2 at, double time) {
  if (isChanged_) Look();
  const Canvas* canvas = touched ? touched->GetInParent<Canvas>() : nullptr;
  const bool isScene = !canvas || canvas->isOfScene;
  const Button* button = canvas ? touched->GetInParent<Button>() : nullptr;
  const int32_t id = button ? button->object->InstanceId() : 0;
  if (button && !things_.contains(id)) return false;
  const auto isUnseen = [&](const News& news) {
    const bool isOver = news.kind == Kind::Scene ? isScene : !canvas || news.height >= HeightOf(*canvas);
    return isOver && ((button && news.id == id) || news.place.Contains(at)) &&
           time < news.since + SecondsFor(news, button);
  };
  const auto unseen = std::ranges::find_if(news_, isUnseen);
  if (unseen == news_.end()) return true;
  if (button && button->costs) news_.push_back({unseen->kind, id, {}, unseen->height, true, unseen->since});
  return false;
}

bool Seen::IsNews(const Object& part) const {
  const double now = Run::Get<Clock>().UnscaledTime();
  return std::ranges::any_of(news_, [&](const News& news) {
    return news.id == part.InstanceId() && news.kind != Kind::Went && now < news.since + kUsual;
  });
}

bool Seen::IsWaiting(const Button& button) const {
  const double now = Run::Get<Clock>().UnscaledTime();
  return std::ranges::any_of(news_, [&](const News& news) {
    return news.id == button.object->InstanceId() && news.isShown &&
           now < news.since + SecondsFor(news, &button);
  });
}

}  // namespace engine
