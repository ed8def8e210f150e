#include "engine/ui/Seen.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Layout.h"

namespace engine {
namespace {

// In seconds.
constexpr double kSeen = 0.25;  // nobody reacts to something new in less,
constexpr double kRead = 0.4;   // nor reads a price
constexpr double kAgain = 0.8;  // until who taps once more in the same place means what lies there now,
constexpr double kSure = 1.5;   // nor would pay for what they hadn't asked for
constexpr double kDoing = 0.6;  // what comes to light so soon after a window was closed lay behind it
constexpr double kKept = 4;     // a press may have waited for a slow frame

constexpr float kSamePlace = 0.04f;  // in heights of the window: so far from the first a second tap lands

std::optional<std::pair<int, int>> HeightOf(const Object* object) {
  const Canvas* canvas = object ? object->GetInParent<Canvas>() : nullptr;
  if (!canvas || canvas->isOfScene) return {};
  return std::pair(canvas->touchOrder.value_or(canvas->order), canvas->rank);
}

const Object* PressedBy(const Object* touched) {
  while (touched && !touched->Get<PressTarget>()) touched = touched->Parent();
  return touched;
}

// As every cross is.
bool IsHarmless(const Object* target) {
  const Button* button = target ? target->Get<Button>() : nullptr;
  return button && (button->isHarmless || button->skin == "close");
}

// Nothing there hears of a press: it is the back of a window.
bool IsIdle(const Object* touched) {
  if (!HeightOf(touched)) return false;
  while (touched && !touched->Get<PressTarget>() && !touched->Get<DragTarget>()) touched = touched->Parent();
  return !touched;
}

Vec2 Nearest(const Rect& place, Vec2 to) {
  return glm::clamp(to, Vec2(place.x, place.y), Vec2(place.Right() - 1, place.Top() - 1));
}

bool IsSamePlace(Vec2 a, Vec2 b) {
  return glm::distance(a, b) < kSamePlace * Run::Get<Canvases>().Window().y;
}

}  // namespace

struct Seen::Way {
  const Object& root;  // with its canvas
  Height height;
  Rect clip;
  int32_t list = 0;
  bool isMovedByHand = false;
  Topic around;
};

// --- The pictures ---

bool Seen::Spot::operator==(const Spot& other) const {
  // The scene is moved under its signs.
  return id == other.id && scrolled == other.scrolled && height == other.height && costs == other.costs &&
         (!height || place == other.place);
}

bool Seen::Spot::Stays(const Spot& later, Vec2 at, float slack) const {
  // What costs something can't be read before it has arrived.
  const float way = later.costs ? glm::distance(place.Center(), later.place.Center())
                                : glm::distance(Nearest(place, at), Nearest(later.place, at));
  return !height || way <= slack * std::min(later.place.width, later.place.height);
}

const Seen::Spot* Seen::Picture::Find(int32_t id) const {
  const auto found = std::ranges::find(spots, id, &Spot::id);
  return found == spots.end() ? nullptr : &*found;
}

void Seen::BeginFrame() {
  const double now = Run::Get<Clock>().UnscaledTime();
  for (double* time : {&opened_.since, &last_.lifted}) *time = std::min(*time, now);
  Look(now);
  for (auto& [id, meaning] : meanings_)
    for (double* time : {&meaning.since, &meaning.asked}) *time = std::min(*time, now);
  std::erase_if(meanings_, [](const auto& entry) { return !entry.second.object; });
  while (pictures_.size() > 1 && pictures_[1].since < now - kKept) pictures_.pop_front();
  isChanged_ = true;  // by the time that it is drawn
}

void Seen::Look(double now) {
  Run::Get<LayoutQueue>().Run();
  isChanged_ = false;
  const bool isClosing = Run::Get<Clock>().UnscaledTime() < last_.lifted + kDoing;
  Picture picture{{}, now, isClosing ? last_.height : Height(), last_.isHarmless};
  const Vec2 window = Run::Get<Canvases>().Window();
  for (const Canvas* canvas : Run::Get<Canvases>().InOrder(true)) {
    if (canvas->takesInput)
      Visit(*canvas->object, {*canvas->object, HeightOf(canvas->object), {0, 0, window.x, window.y}},
            picture);
  }
  // Nobody has seen how it was for a part of a frame.
  if (!pictures_.empty() && pictures_.back().since == kNotYet) pictures_.pop_back();
  if (!pictures_.empty() && pictures_.back().spots == picture.spots)
    pictures_.back().spots = std::move(picture.spots);  // with the signs where they are now
  else
    pictures_.push_back(std::move(picture));
}

// Every object on the screen is visited in each frame.
void Seen::Visit(const Object& object, const Way& above, Picture& picture) {
  if (!object.ActiveSelf()) return;
  const bool isRoot = &object == &above.root;
  const Component* target = nullptr;
  for (const Component* c = object.FirstComponent(); c; c = c->Next()) {
    if (!c->Enabled()) continue;
    if (&c->Type() == &kComponentType<Canvas> && !isRoot) return;
    if (&c->Type() == &kComponentType<Group> && !static_cast<const Group*>(c)->takesTouches) return;
    if (c->Type().hooks & ComponentType::kPress) target = c;
  }
  const Box* box = Box::Of(&object);
  if (!target && !isRoot && !(box && (box->byHand || box->about != Topic()))) {
    for (const Object* child : object.Children()) Visit(*child, above, picture);
    return;
  }
  Way way = above;
  const int32_t id = object.InstanceId();
  if (box) {
    if (box->byHand) {
      way.clip = way.clip.Intersect(Box::Of(object.Parent())->OnScreen());
      way.list = id;
      const Spot* before = way.height && !pictures_.empty() ? pictures_.back().Find(id) : nullptr;
      way.isMovedByHand |= before && before->scrolled != *box->byHand;
      picture.spots.push_back({.id = id, .scrolled = *box->byHand, .height = way.height});
    }
    if (box->about != Topic()) way.around = {way.around, box->about};
    // A canvas within another is a window, or a panel that lies over others.
    if (target || (isRoot && object.Parent())) {
      const auto* button = dynamic_cast<const Button*>(target);
      const bool costs = button && button->costs;
      picture.spots.push_back({id, way.list, {}, box->OnScreen().Intersect(way.clip), way.height, costs});
      Meaning& known = meanings_[id];
      const Topic about{way.around, costs};
      // A list uses its rows again for others that the player scrolls into sight.
      const bool isExpected = !known.object || way.isMovedByHand;
      if (!known.object || known.about != about) {
        const bool isPayable = costs && known.about == Topic(way.around, false);
        known = {&object, about, isExpected ? -kNotYet : kNotYet, isPayable};
      }
      const bool isBusy = costs && button->IsBusy();
      if (std::exchange(known.isBusy, isBusy) != isBusy) known.asked = kNotYet;
    }
  }
  for (const Object* child : object.Children()) Visit(*child, way, picture);
}

void Seen::ChangeScene(std::optional<Rect> place) {
  // As if something had gone from there that lay below all signs.
  const Vec2 window = Run::Get<Canvases>().Window();
  const auto shown = std::ranges::find_if(pictures_ | std::views::reverse,
                                          [](const Picture& picture) { return picture.since != kNotYet; });
  if (shown != pictures_.rend())
    shown->spots.insert(shown->spots.begin(), {.place = place.value_or(Rect{0, 0, window.x, window.y})});
}

// --- A press ---

size_t Seen::ComesIn(const Spot* met, Vec2 at) const {
  for (size_t i = pictures_.size() - 1; i > 0; --i) {
    const Picture &picture = pictures_[i], &before = pictures_[i - 1];
    const auto isMovedByHand = [&](const Spot& spot) {
      const Spot* list = spot.list ? picture.Find(spot.list) : nullptr;
      const Spot* wasList = list ? before.Find(spot.list) : nullptr;
      return wasList && wasList->scrolled != list->scrolled;
    };
    // The player moves signs into sight, too, but a price comes up by a tap.
    if (met && (met->height || !met->costs) && isMovedByHand(*met)) return 0;
    const Spot* was = nullptr;
    for (const Spot& spot : before.spots | std::views::reverse) {
      if (met && spot.id == met->id) was = &spot;
      if (!spot.place.Contains(at)) continue;
      if (was == &spot) break;
      // If it is still there, it lets the finger pass. The scene isn't: it has only changed.
      const Spot* next = spot.id ? picture.Find(spot.id) : nullptr;
      if ((!next || !spot.Stays(*next, at)) && !isMovedByHand(spot)) return i;
    }
    // What has come to the front wasn't seen before.
    if (met && (!was || was->height < met->height || !was->Stays(*met, at))) return i;
  }
  return 0;
}

Seen::Wait Seen::WaitFor(const Object* touched, Vec2 at) const {
  const Object* target = PressedBy(touched);
  const Canvas* canvas = touched ? touched->GetInParent<Canvas>() : nullptr;
  // What takes no presses is as new as its window.
  const Object* part = target ? target : canvas ? canvas->object : nullptr;
  const Spot* met = part ? pictures_.back().Find(part->InstanceId()) : nullptr;
  if (Box::Of(target) && !met) return {kNotYet, kSeen};

  const Height height = HeightOf(touched);
  const bool costs = met && met->costs, isBehind = height < last_.height;
  // All of a price waits, as all of it shows that.
  const bool isAgain = IsSamePlace(costs ? Nearest(met->place, last_.at) : at, last_.at);
  const size_t i = ComesIn(met, at);
  // They know what lies behind a window that they close. Only who has done something there may find a new
  // price.
  const bool isKnown =
      i && height < pictures_[i].closed && !isAgain && (!costs || pictures_[i].isMerelyClosed);
  const double came = i && !isKnown ? pictures_[i].since : -kNotYet;
  const Meaning meaning = met ? meanings_.at(met->id) : Meaning();
  // Nobody drags a thing that they haven't seen, and what is only there to be dragged does nothing else.
  const double look = costs ? kRead : target && target->Get<DragTarget>() ? 0 : kSeen;
  const Wait usual{std::max(came, meaning.Changed()), look};

  const Button* button = target ? target->Get<Button>() : nullptr;
  const bool isSame = target && target->InstanceId() == last_.target;
  // How long this may just repeat the last press: the first line that holds.
  const std::pair<bool, double> doubts[] = {
      {isKnown || std::max(came, meaning.since) < last_.time, 0},  // that hasn't brought what lies here
      {last_.isIdle && height == last_.height, 0},  // it met the window's back: they await what comes there
      {!isAgain && !(costs && isBehind), 0},        // elsewhere only a price behind it is unexpected
      {target && !button, 0},                       // pieces, seeds and tabs are merely picked
      {button && isSame && button->quickClick, 0},  // they tap it time and again, for whatever comes next
      // They close or collect one after another. But who closes windows doesn't collect on the island.
      {IsHarmless(target) && last_.isHarmless && (height || !last_.height), 0},
      // The same button is for the next thing now: they do one after the other.
      {!costs || isSame, kAgain},
      // What was missing for it has been bought.
      {meaning.isPayable && meaning.since >= last_.time && isBehind, kAgain},
      {true, kSure},
  };
  const double doubt = std::ranges::find(doubts, true, &std::pair<bool, double>::first)->second;
  const double now = Run::Get<Clock>().UnscaledTime();
  // The finger may have covered it until it was lifted.
  const Wait again{last_.isDown ? now : last_.lifted, doubt};
  return doubt > 0 && again.End() >= std::min(usual.since, now) + look ? again : usual;
}

bool Seen::Counts(const Object* touched, Vec2 at, double time) {
  if (isChanged_) Look(kNotYet);
  return time >= WaitFor(touched, at).End();
}

bool Seen::Press(const Object* touched, Vec2 at, double time) {
  const Object* target = PressedBy(touched);
  const bool counts = Counts(touched, at, time);
  refused_ = target && !counts ? target->InstanceId() : 0;
  if (counts)
    last_ = {.at = at,
             .time = time,
             .lifted = kNotYet,
             .height = HeightOf(touched),
             .isHarmless = IsHarmless(target),
             .isDown = true,
             .isIdle = IsIdle(touched),
             .target = target ? target->InstanceId() : 0};
  return counts;
}

std::optional<Vec2> Seen::PressJustNow() const {
  constexpr double kJustNow = 0.5;
  const auto& clock = Run::Get<Clock>();
  const double begun = clock.UnscaledTime() - clock.UnscaledFrameTime();  // however slow the frame was
  const bool isNow = last_.isDown || begun < last_.lifted + kJustNow;
  return isNow && last_.at != Pressed().at ? std::optional(last_.at) : std::nullopt;
}

bool Seen::IsOtherSince(const PointerEvent& press) const {
  const int32_t id = press.pressed->InstanceId();
  const auto known = meanings_.find(id);
  if (known == meanings_.end()) return false;  // a part of the scene
  const Spot* is = pictures_.back().Find(id);
  if (!is || known->second.Changed() > press.pressTime) return true;
  const auto then = std::ranges::find_if(pictures_ | std::views::reverse, [&](const Picture& picture) {
    return picture.since <= press.pressTime;
  });
  const Spot* was = then == pictures_.rend() ? nullptr : then->Find(id);
  return was && !was->Stays(*is, press.pressPosition, 1);  // its window may still be growing
}

float Seen::Waited(const Button& button) {
  constexpr float kFillsTo = 0.85f;  // the last step can't be overlooked
  const int32_t id = button.object->InstanceId();
  const bool hasRefused = refused_ == id;
  if (!button.costs && !hasRefused) return 1;
  const double now = Run::Get<Clock>().UnscaledTime();
  if (!hasRefused && !last_.isDown && now > last_.lifted + 2 * kSure) return 1;
  // It has come in this very frame.
  if (isChanged_ && TakesTouches(*button.object) && !pictures_.back().Find(id)) Look(kNotYet);
  const Wait wait = WaitFor(button.object, Nearest(Box::Of(button.object)->OnScreen(), last_.at));
  if (now >= wait.End() || (!hasRefused && wait.look <= kRead)) return 1;
  return kFillsTo * float(std::max((now - wait.since) / wait.look, 0.));
}

bool Seen::IsSeen(const Object& thing, double time, std::optional<Vec2> touched) const {
  if (opened_.object != &thing) return true;
  if (opened_.since == kNotYet) return false;
  if (touched && !IsSamePlace(*touched, opened_.by)) return true;
  return time >= opened_.since + (touched ? kAgain : kSeen);
}

bool Seen::IsRead(const Object& thing) const {
  return opened_.object != &thing || Run::Get<Clock>().UnscaledTime() >= opened_.since + kAgain;
}

void Seen::Close(const Object& thing) { CloseAt(HeightOf(&thing)); }

void Seen::CloseAt(Height height) {
  const double now = Run::Get<Clock>().UnscaledTime();
  last_ = {Pressed().at, now, kNotYet, height, true};
}

}  // namespace engine
