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
constexpr double kUsual = 0.25, kCareful = 0.6;  // seconds
constexpr double kOnceMore = 1.2;                // until who taps a window away looks at what lies behind it
constexpr double kSlide = 0.25;                  // what takes longer is on its way until it arrives

std::pair<int, int> HeightOf(const Canvas& canvas) {
  return {canvas.touchOrder.value_or(canvas.order), canvas.rank};
}

const Object* PressedBy(const Object* touched) {
  while (touched && !touched->Get<PressTarget>()) touched = touched->Parent();
  return touched;
}

}  // namespace

void Seen::BeginFrame() {
  constexpr double kLongestFrame = 2;  // a press may have waited for so long
  now_ = Run::Get<Clock>().UnscaledTime();
  Look();
  for (Gone& gone : gone_) gone.since = std::min(gone.since, now_);
  std::erase_if(gone_, [this](const Gone& gone) { return now_ > gone.since + kOnceMore + kLongestFrame; });
  now_ = kNotYet;
}

void Seen::Look() {
  Run::Get<LayoutQueue>().Run();
  isChanged_ = false;
  ++round_;
  const Vec2 window = Run::Get<Canvases>().Window();
  for (const Canvas* canvas : Run::Get<Canvases>().InOrder(true)) {
    const bool isUncovered = closed_ && HeightOf(*canvas) < *closed_ && IsByPress(now_);
    if (canvas->takesInput)
      Visit(*canvas->object,
            {.canvas = *canvas, .clip = {0, 0, window.x, window.y}, .isByHand = round_ == 1 || isUncovered});
  }
  std::erase_if(things_, [this](const auto& entry) {
    const Thing& thing = entry.second;
    const bool hasGone = thing.round != round_;
    const auto list = things_.find(thing.list);
    const bool isByHand = list != things_.end() && list->second.round == round_ && list->second.isByHand;
    if (hasGone && !isByHand) gone_.push_back({thing.place, thing.height, entry.first});
    return hasGone;
  });
}

void Seen::Visit(const Object& object, Way way) {
  if (!object.ActiveSelf()) return;
  const bool isCanvas = &object == way.canvas.object;
  const Component* target = nullptr;
  for (const Component* c = object.FirstComponent(); c; c = c->Next()) {
    if (!c->Enabled()) continue;
    if (!isCanvas && &c->Type() == &kComponentType<Canvas>) return;
    if (&c->Type() == &kComponentType<Group> && !static_cast<const Group*>(c)->takesTouches) return;
    if (c->Type().hooks & ComponentType::kPress) target = c;
  }
  const Box* box = Box::Of(&object);
  if (box && box->byHand) {
    const Object& list = *object.Parent();
    way.clip = way.clip.Intersect(Box::Of(&list)->OnScreen());
    way.scrolled += Vec2(list.ToWorld({*box->byHand, 0}) - list.Position());
    const auto [found, isNew] = things_.try_emplace(object.InstanceId());
    Thing& content = found->second;
    way.isByHand |= std::exchange(content.middle, way.scrolled) != way.scrolled && !isNew;
    way.list = found->first;
    content.isByHand = way.isByHand;
    content.round = round_;
    content.since = isNew ? now_ : std::min(content.since, now_);
  }
  // A canvas within another is a window, or a panel that lies over others.
  if (box && (target || (isCanvas && object.Parent())))
    Compare(object, way, dynamic_cast<const Button*>(target));
  if (box && box->about != Topic()) way.around = {way.around, box->about};
  for (const Object* child : object.Children()) Visit(*child, way);
}

void Seen::Compare(const Object& object, const Way& way, const Button* button) {
  const Box& box = *Box::Of(&object);
  const Rect whole = box.OnScreen();
  const Height height = HeightOf(way.canvas);
  // Signs float over the scene, wherever that is moved.
  const Vec2 middle = way.canvas.isOfScene ? Vec2(0) : whole.Center() - way.scrolled;

  const auto [found, isNew] = things_.try_emplace(object.InstanceId());
  Thing& thing = found->second;
  thing.since = std::min(thing.since, now_);
  thing.waitsUntil = std::min(thing.waitsUntil, now_ + kCareful);

  const bool moves = !isNew && !way.isByHand && middle != thing.middle;
  if (!moves && now_ != kNotYet) thing.setOff = kNotYet;
  if (thing.setOff == kNotYet && !moves) thing.rested = middle;
  if (moves) thing.setOff = std::min(thing.setOff, now_);
  const bool hasMoved =
      moves && glm::distance(middle, thing.rested) > 0.75f * std::min(whole.width, whole.height);
  const bool costs = button && button->costs;
  // What was free and costs something now isn't what the player has seen.
  const bool isOther = box.about != thing.about || (costs && !thing.costs),
             isElsewhere = way.around != thing.around;
  // The player scrolls signs into sight, but a price comes up by a tap.
  const bool isPrice = isNew && way.canvas.isOfScene && costs;
  if (!way.isByHand || isPrice) {
    if (!isNew && (hasMoved || height < thing.height))
      gone_.push_back({thing.place, thing.height, found->first});
    if (hasMoved) {
      thing.since = now_ > thing.setOff + kSlide ? now_ : std::max(thing.since, thing.setOff);
      thing.rested = middle;  // else what goes on wavering there would never arrive
    }
    if (isNew || isOther || isElsewhere || height > thing.height) thing.since = now_;
    if (!isNew && isOther && !isElsewhere) thing.waitsUntil = now_ + kCareful;
  }
  const bool isBusy = button && button->IsBusy();
  // The player knows what it costs, but may have pressed once too often.
  if (std::exchange(thing.isBusy, isBusy) && !isBusy)
    thing.since = std::max(thing.since, now_ - (kCareful - kUsual));
  thing.place = whole.Intersect(way.clip);
  thing.middle = middle;
  thing.height = height;
  thing.around = way.around;
  thing.about = box.about;
  thing.costs = costs;
  thing.list = way.list;
  thing.round = round_;
}

bool Seen::IsByPress(double since) const {
  since = std::min(since, Run::Get<Clock>().UnscaledTime());
  return since >= pressedAt_ && since < liftedAt_ + kCareful;
}

double Seen::CountsFrom(const Object* touched, Vec2 at, double doubt) const {
  const Canvas* canvas = touched ? touched->GetInParent<Canvas>() : nullptr;
  const Object* target = PressedBy(touched);
  const Button* button = target ? target->Get<Button>() : nullptr;
  const bool costs = button && button->costs, isHarmless = button && button->isHarmless;
  const double usual = costs ? kCareful : kUsual;
  const auto after = [doubt](double since, double look) {
    return since + look + (look == kCareful ? doubt : 0);
  };
  double from = 0;
  // What takes no presses is as new as its window.
  const Object* part = target ? target : canvas ? canvas->object : nullptr;
  if (const auto thing = things_.find(part ? part->InstanceId() : 0); thing != things_.end())
    from = after(thing->second.since, usual);
  else if (target)
    return kNotYet;
  const float beside = glm::distance(at, pressed_) / Run::Get<Canvases>().Window().y;
  for (const Gone& gone : gone_) {
    const bool wasOver = !canvas || (gone.isOfScene ? canvas->isOfScene : gone.height >= HeightOf(*canvas));
    if (!wasOver || (gone.place && !gone.place->Contains(at)) || (target && gone.id == target->InstanceId()))
      continue;
    // Behind a window. Among rows, signs and buildings one tap soon follows another.
    const bool isBehind = canvas && !canvas->isOfScene && gone.height > HeightOf(*canvas);
    const bool isByPress = !gone.isOfScene && IsByPress(gone.since);
    const bool isOnceMore = isByPress && beside < (isBehind ? 0.1f : 0.04f);
    if (!isOnceMore && (isHarmless || (isByPress && closed_ && !costs))) continue;
    const double look = !isOnceMore || isHarmless ? usual : isBehind ? kOnceMore : kCareful;
    from = std::max(from, after(gone.since, look));
    // Who goes on tapping hasn't looked yet.
    if (look == kOnceMore) from = std::max(from, after(refusedAt_, kCareful));
  }
  return from;
}

bool Seen::Counts(const Object* touched, Vec2 at, double time) {
  if (isChanged_) Look();
  return time >= CountsFrom(touched, at, 0);
}

bool Seen::Press(const Object* touched, Vec2 at, double time, double doubt) {
  if (isChanged_) Look();
  const double from = CountsFrom(touched, at, doubt);
  const Object* target = PressedBy(touched);
  if (time >= from) {
    const Button* button = target ? target->Get<Button>() : nullptr;
    pressed_ = at;
    pressedAt_ = liftedAt_ = time;
    closed_.reset();
    if (button && button->isHarmless) closed_ = HeightOf(*target->GetInParent<Canvas>());
    return true;
  }
  refusedAt_ = time;
  if (const auto thing = things_.find(target ? target->InstanceId() : 0); thing != things_.end())
    thing->second.waitsUntil = from;
  return false;
}

void Seen::Close(const Object& thing) {
  const Canvas* canvas = thing.GetInParent<Canvas>();
  if (!canvas) return;
  pressed_ = Vec2(-10000);  // at no place
  pressedAt_ = liftedAt_ = Run::Get<Clock>().UnscaledTime();
  closed_ = HeightOf(*canvas);
}

bool Seen::IsOtherSince(const Object& target, double time) const {
  const auto thing = things_.find(target.InstanceId());
  return thing != things_.end() && thing->second.since > time;
}

const Seen::Thing* Seen::Find(const Object& object) const {
  const auto thing = things_.find(object.InstanceId());
  if (thing != things_.end()) return &thing->second;
  for (const Object* part : object.Children())
    if (const Thing* found = Find(*part)) return found;
  return nullptr;
}

bool Seen::IsNews(const Object& thing) const {
  const Thing* first = Find(thing);
  return first && Run::Get<Clock>().UnscaledTime() < first->since + kUsual;
}

bool Seen::IsWaiting(const Button& button) const {
  const auto thing = things_.find(button.object->InstanceId());
  return thing != things_.end() && Run::Get<Clock>().UnscaledTime() < thing->second.waitsUntil;
}

}  // namespace engine
