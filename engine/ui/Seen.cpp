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

// In seconds.
constexpr double kSeen = 0.25;   // nobody reacts to something new in less,
constexpr double kRead = 0.4;    // nor reads a price, or a bubble between two quick taps
constexpr double kAgain = 1.5;   // until who taps once more in the same place notices what lies there now
constexpr double kDoing = 0.6;   // what changes so soon after a press is its doing
constexpr double kSlide = 0.25;  // what takes longer is on its way until it arrives

// In heights of the window: where a second tap lands that is meant for the same thing, and one that misses
// it.
constexpr float kSamePlace = 0.04f, kNearby = 0.1f;

std::optional<std::pair<int, int>> HeightOf(const Canvas* canvas) {
  if (!canvas || canvas->isOfScene) return {};
  return std::pair(canvas->touchOrder.value_or(canvas->order), canvas->rank);
}

const Object* PressedBy(const Object* touched) {
  while (touched && !touched->Get<PressTarget>()) touched = touched->Parent();
  return touched;
}

float Apart(Vec2 a, Vec2 b) { return glm::distance(a, b) / Run::Get<Canvases>().Window().y; }

// More than a button gives way under a finger, or wavers.
bool IsOtherPlace(const Rect& from, const Rect& to) {
  constexpr float kPart = 0.125f;
  const Vec2 low = glm::abs(Vec2(to.x - from.x, to.y - from.y));
  const Vec2 high = glm::abs(Vec2(to.Right() - from.Right(), to.Top() - from.Top()));
  return glm::any(glm::greaterThan(glm::max(low, high), kPart * to.Size()));
}

}  // namespace

void Seen::BeginFrame() {
  constexpr double kLongestFrame = 2;  // a press may have waited for so long
  now_ = Run::Get<Clock>().UnscaledTime();
  for (auto& [id, thing] : things_) thing.since = std::min(thing.since, now_);
  Look();
  for (Gone& gone : gone_) gone.since = std::min(gone.since, now_);
  std::erase_if(gone_, [this](const Gone& gone) { return now_ > gone.since + kAgain + kLongestFrame; });
  now_ = kNotYet;
}

void Seen::Look() {
  Run::Get<LayoutQueue>().Run();
  isChanged_ = false;
  ++round_;
  const Vec2 window = Run::Get<Canvases>().Window();
  for (const Canvas* canvas : Run::Get<Canvases>().InOrder(true)) {
    const bool isUncovered = IsClosing() && HeightOf(canvas) < met_;
    if (canvas->takesInput)
      Visit(*canvas->object, {.canvas = *canvas,
                              .clip = {0, 0, window.x, window.y},
                              .isByHand = round_ == 1,
                              .isUncovered = isUncovered});
  }
  for (const auto& [id, thing] : things_) {
    if (thing.round + 1 != round_) continue;
    const auto list = things_.find(thing.list);
    const bool isByHand = list != things_.end() && list->second.round == round_ && list->second.isByHand;
    if (!isByHand) gone_.push_back({thing.place, thing.height, id, IsClosing()});
  }
  std::erase_if(things_, [](const auto& entry) { return !entry.second.object; });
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
    Thing& content = Meet(object);
    way.isByHand |= std::exchange(content.scrolled, way.scrolled) != way.scrolled && !content.comes;
    way.list = object.InstanceId();
    content.isByHand = way.isByHand;
  }
  // A canvas within another is a window, or a panel that lies over others.
  if (box && (target || (isCanvas && object.Parent()))) Compare(object, way, target);
  if (box && box->about != Topic()) way.around = {way.around, box->about};
  for (const Object* child : object.Children()) Visit(*child, way);
}

Seen::Thing& Seen::Meet(const Object& object) {
  const auto [found, isNew] = things_.try_emplace(object.InstanceId());
  Thing& thing = found->second;
  thing.object = &object;
  if (thing.round != round_) thing.comes = isNew || thing.round + 1 != round_;
  thing.round = round_;
  return thing;
}

void Seen::Compare(const Object& object, const Way& way, const Component* target) {
  const Box& box = *Box::Of(&object);
  const Rect whole = box.OnScreen();
  const Height height = HeightOf(&way.canvas);
  // Signs float over the scene, wherever that is moved.
  const Rect where = way.canvas.isOfScene ? Rect()
                                          : Rect{whole.x - way.scrolled.x, whole.y - way.scrolled.y,
                                                 whole.width, whole.height};

  Thing& thing = Meet(object);
  const ComponentType* type = target ? &target->Type() : nullptr;
  if (std::exchange(thing.type, type) != type) thing.isButton = dynamic_cast<const Button*>(target);
  const Button* button = thing.isButton ? static_cast<const Button*>(target) : nullptr;
  const bool costs = button && button->costs;
  // What was free and costs something now isn't what the player has seen.
  const bool isOther = box.about != thing.about || (costs && !thing.costs),
             isElsewhere = way.around != thing.around;
  // The player scrolls signs into sight, but a price comes up by a tap.
  const bool isPrice = thing.comes && way.canvas.isOfScene && costs;
  const bool isKnown = way.isByHand || (way.isUncovered && !(costs && (isOther || isElsewhere)));

  // How it comes up, with its window, is a part of its coming.
  const bool hasMoved =
      !thing.comes && !isKnown && now_ > thing.since + kSlide && IsOtherPlace(thing.where, where);
  if (hasMoved || (!thing.comes && !way.isByHand && height < thing.height))
    gone_.push_back({thing.place, thing.height, object.InstanceId(), IsClosing()});
  if (hasMoved || thing.comes || isKnown || now_ <= thing.since + kSlide) thing.where = where;
  if (isPrice || (!isKnown && (thing.comes || isOther || isElsewhere || height > thing.height))) {
    thing.since = now_;
    thing.waits = costs && isOther && !isElsewhere && !thing.comes;
  }
  const bool isBusy = button && button->IsBusy();
  if (std::exchange(thing.isBusy, isBusy) && !isBusy) thing.busyAt = Run::Get<Clock>().UnscaledTime();
  thing.place = whole.Intersect(way.clip);
  thing.height = height;
  thing.around = way.around;
  thing.about = box.about;
  thing.costs = costs;
  thing.list = way.list;
}

bool Seen::IsByPress(double since, double within) const {
  since = std::min(since, Run::Get<Clock>().UnscaledTime());
  return since >= pressedAt_ && since < liftedAt_ + within;
}

bool Seen::IsUncovered(const Thing& thing, double since) const {
  return !hasClosed_ && thing.height < met_ && IsByPress(since, kAgain);
}

double Seen::SinceAt(const Thing& thing, Vec2 at) const {
  double since = thing.since, setOff = 0, last = 0;
  for (const Gone& step : gone_) {
    if (step.id != thing.object->InstanceId() || step.since <= thing.since) continue;
    if (step.since > last + kSlide) setOff = step.since;
    last = step.since;
    const bool hasCome = !step.place->Contains(at) || (thing.costs && since > thing.since);
    if (hasCome) since = thing.costs || last > setOff + kSlide ? last : setOff;
  }
  return since;
}

bool Seen::IsClosing() const { return hasClosed_ && IsByPress(now_, kDoing); }

double Seen::CountsFrom(const Object* touched, Vec2 at) const {
  const Canvas* canvas = touched ? touched->GetInParent<Canvas>() : nullptr;
  const Object* target = PressedBy(touched);
  const Button* button = target ? target->Get<Button>() : nullptr;
  // Only buttons do something at one tap: pieces, seeds and tabs are merely picked.
  const bool costs = button && button->costs, isHarmless = target && (!button || button->isHarmless);
  const float beside = Apart(at, pressed_);
  // Once more in the place of the last press, on what has come there since.
  const auto isAgain = [&](double since, float reach) { return beside < reach && IsByPress(since, kAgain); };
  double from = 0;
  const auto wait = [&](double since, double look) { from = std::max(from, since + look); };
  // What takes no presses is as new as its window.
  const Object* part = target ? target : canvas ? canvas->object : nullptr;
  if (const auto found = things_.find(part ? part->InstanceId() : 0); found != things_.end()) {
    const Thing& thing = found->second;
    const double since = SinceAt(thing, at);
    const bool again = isAgain(since, kSamePlace), isOver = thing.height > met_;
    const bool isUnread = costs && ((again && !isOver) || IsUncovered(thing, since));
    // Who isn't sure that the first tap was taken closes nothing that it has opened.
    const bool closes = again && isOver && !hasClosed_ && button && button->isHarmless;
    wait(since, isUnread ? kAgain : closes ? kAgain / 2 : again || costs ? kRead : kSeen);
    // The player knows what it costs, but may have pressed once too often.
    if (costs) wait(thing.busyAt, kSeen);
  } else if (target) {
    return kNotYet;
  }
  const Height height = HeightOf(canvas);
  for (const Gone& gone : gone_) {
    if (gone.height < height || (gone.place && !gone.place->Contains(at)) ||
        (target && gone.id == target->InstanceId()))
      continue;
    // It has only moved a little, or back.
    const auto thing = things_.find(gone.id);
    if (thing != things_.end() && thing->second.round == round_ && thing->second.height >= gone.height &&
        thing->second.place.Contains(at))
      continue;
    const bool isBehind = gone.height > height;
    // Who closes a window has aimed at that, and aims anew; but nothing is spent by a tap that may have
    // missed.
    const float reach = isBehind && (costs || !gone.isClosed) ? kNearby : kSamePlace;
    const bool again = gone.id != 0 && isAgain(gone.since, reach);
    if (!again && (isHarmless || gone.isClosed)) continue;
    wait(gone.since, !again || isHarmless ? kSeen : costs ? kAgain : kAgain / 2);
    // Who goes on tapping a window away hasn't looked yet.
    if (again && isBehind && !isHarmless) wait(liftedAt_, kAgain / 2);
  }
  return from;
}

bool Seen::Counts(const Object* touched, Vec2 at, double time) {
  if (isChanged_) Look();
  return time >= CountsFrom(touched, at);
}

bool Seen::Press(const Object* touched, Vec2 at, double time) {
  const Object* target = PressedBy(touched);
  if (!Counts(touched, at, time)) {
    if (time < liftedAt_ + kAgain) liftedAt_ = time;
    if (const auto thing = things_.find(target ? target->InstanceId() : 0); thing != things_.end())
      thing->second.waits = true;
    return false;
  }
  const Button* button = target ? target->Get<Button>() : nullptr;
  pressed_ = at;
  pressedAt_ = liftedAt_ = time;
  met_ = HeightOf(touched ? touched->GetInParent<Canvas>() : nullptr);
  hasClosed_ = button && button->isHarmless;
  return true;
}

void Seen::Open(const Object& thing) {
  Thing& opened = things_[thing.InstanceId()];
  opened.object = &thing;
  opened.since = kNotYet;
  opened.openedBy = pressed_;
  opened.openedAt = pressedAt_;
}

bool Seen::IsSeen(const Object& thing, double time, std::optional<Vec2> touched) const {
  const auto found = things_.find(thing.InstanceId());
  if (found == things_.end()) return true;
  const Thing& opened = found->second;
  const bool isElsewhere = touched && time > opened.openedAt && Apart(*touched, opened.openedBy) > kSamePlace;
  return isElsewhere || time >= opened.since + (touched ? kRead : kSeen);
}

void Seen::Close(const Object& thing) {
  pressed_ = Vec2(-10000);  // at no place
  pressedAt_ = liftedAt_ = Run::Get<Clock>().UnscaledTime();
  met_ = HeightOf(thing.GetInParent<Canvas>());
  hasClosed_ = true;
}

bool Seen::IsOtherSince(const Object& target, double time) const {
  const auto thing = things_.find(target.InstanceId());
  return thing != things_.end() && (thing->second.since > time || thing->second.round != round_);
}

bool Seen::IsWaiting(const Button& button) {
  const auto found = things_.find(button.object->InstanceId());
  if (found == things_.end()) return false;
  Thing& thing = found->second;
  const Rect place = thing.place;
  const Vec2 finger = glm::clamp(pressed_, Vec2(place.x, place.y), Vec2(place.Right(), place.Top()));
  if (!thing.waits && !(button.costs && IsUncovered(thing, SinceAt(thing, finger)))) return false;
  return thing.waits = Run::Get<Clock>().UnscaledTime() < CountsFrom(button.object, finger);
}

}  // namespace engine
