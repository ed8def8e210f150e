#include "engine/ui/Pointer.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"

namespace engine {
namespace {

// The nearest object, from this one up, with a component that hears such events.
template <class Target>
Object* Hearer(Object* from) {
  for (Object* o = from; o; o = o->Parent()) {
    if (o->Get<Target>()) return o;
  }
  return nullptr;
}

// What a finger that comes down there would drag. A bar that only shows a value stays where it is.
Object* DraggedBy(Object* touched) {
  Object* hearer = Hearer<DragTarget>(touched);
  const Slider* bar = hearer ? hearer->Get<Slider>() : nullptr;
  return bar && !bar->interactable ? DraggedBy(hearer->Parent()) : hearer;
}

// Calls every component of the object that hears such events. A failing one is logged.
template <class Target>
void Tell(Object* object, void (Target::*call)(const PointerEvent&), const PointerEvent& event) {
  if (!object) return;
  for (Component* c = object->FirstComponent(); c && !object->Gone(); c = c->Next()) {
    Target* target = dynamic_cast<Target*>(c);
    if (!target || !c->Enabled()) continue;
    try {
      (target->*call)(event);
    } catch (const std::exception& error) {
      LogError("{} on '{}' failed on input: {}", c->Type().name, object->name, error.what());
    }
  }
}

// Whether another window lies there by now, or the one behind that.
bool IsOfOtherWindow(const Object* first, const Object* now) {
  return !first || !now || first->GetInParent<Canvas>() != now->GetInParent<Canvas>();
}

// Whether `now` has come to light in the place of what took the first tap: a window that it opened, or what
// was below one that it closed.
bool IsInPlaceOf(const Object* first, const Object* now) {
  if (first == now) return false;
  return IsOfOtherWindow(first, now) || !first->Active();
}

// Whether it fills the window. No finger can have missed what it means there.
bool IsTappedAnywhere(const Object* pressed) {
  const Box* box = Box::Of(pressed);
  const Vec2 window = Run::Get<Canvases>().Window();
  return box && box->OnScreen().width >= window.x && box->OnScreen().height >= window.y;
}

// A finger that slips across a list's direction is still tapping.
float Pulled(const PointerEvent& event) {
  const ScrollView* list = event.dragged->Get<ScrollView>();
  const Vec2 axes = list ? Vec2(list->horizontal, list->vertical) : Vec2(1);
  return glm::length((event.position - event.pressPosition) * axes);
}

// Signs that float over the scene take taps. Who pulls at one means the scene.
bool IsOfScene(const Object* touched) {
  for (; touched; touched = touched->Parent()) {
    const Canvas* canvas = touched->Get<Canvas>();
    if (canvas && canvas->isOfScene) return true;
  }
  return false;
}

// Whether one tap too many may spend what the player would rather have kept. Players close windows one right
// after the other, whose crosses lie close together.
bool MayCost(const Object* touched, const Object* pressed) {
  const Button* button = pressed ? pressed->Get<Button>() : nullptr;
  return button && !button->isHarmless && button->skin != "close" && !IsOfScene(touched);
}

using Kind = InputEvent::Kind;

// A finger's number, or the mouse with the button that the event is about.
int PointerOf(const InputEvent& event) {
  const bool isFinger =
      event.kind == Kind::FingerDown || event.kind == Kind::FingerMove || event.kind == Kind::FingerUp;
  return isFinger ? event.finger : PointerEvent::kMouseLeft - static_cast<int>(event.button);
}

void Scroll(Object* over, PointerEvent scroll, const InputEvent& turned) {
  scroll.position = turned.position;
  scroll.scroll = turned.wheel;
  Tell(Hearer<ScrollTarget>(over), &ScrollTarget::OnScroll, scroll);
}

}  // namespace

void Pointers::Update() {
  for (const BusyArea& busy : std::vector(busy_))
    if (busy.frames > 0) KeepBusy(busy.area, busy.frames - 1);
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    const int pointer = PointerOf(event);
    if (singleTouch && pointer > 0) continue;
    State& state = states_[pointer];
    state.event.pointer = pointer;
    state.event.time = std::max(event.Time(), state.event.time);
    switch (event.kind) {
      case Kind::MouseMove:
        for (auto& [id, mouse] : states_) {
          if (id < 0) Move(mouse, event.position);
        }
        break;
      case Kind::FingerMove:
        Move(state, event.position);
        break;
      case Kind::MouseDown:
      case Kind::FingerDown:
        state.event.position = event.position;
        Press(state, state.event.time - event.doubt);
        break;
      case Kind::MouseUp:
      case Kind::FingerUp:
        Move(state, event.position);
        Release(state);
        if (pointer >= 0) Hover(state, {});
        break;
      case Kind::Wheel:
        Scroll(Touched(event.position).object, state.event, event);
        state.tap = {};  // the player has moved the rows, and looks where they are
        break;
      default:
        break;
    }
  }
}

void Pointers::Press(State& state, double earliest) {
  beforePress.Raise();
  PointerEvent& event = state.event;
  const Under under = Touched(event.position);
  Hover(state, under);
  Object* pressed = Hearer<PressTarget>(under.object);
  const bool isLate = IsBusy(event.position, earliest) || IsLate(state.tap, under, event.position, earliest);
  // Whoever goes on tapping hasn't seen yet that their window has gone.
  if (isLate && IsOfOtherWindow(state.tap.object.Get(), pressed) && !IsTappedAnywhere(pressed)) {
    state.tap.time = std::max(state.tap.time, earliest);
    state.tap.isReading = false;
  }
  if (!isLate) state.tap = {pressed, TapMeaning::Of(pressed), under.isUi, event.position, event.time};
  if (isLate && !under.isUi) {
    state.beganOverUi = true;
    return;
  }
  state.down = true;
  state.beganOverUi = under.isUi || isLate;
  event.pressPosition = event.position;
  event.pressTime = event.time;
  event.delta = Vec2(0);
  event.dragging = false;
  event.pressed = isLate ? nullptr : pressed;
  event.dragged = DraggedBy(under.object);
  Tell(event.pressed.Get(), &PressTarget::OnPointerDown, event);
}

void Pointers::Move(State& state, Vec2 position) {
  PointerEvent& event = state.event;
  event.delta = position - event.position;
  event.position = position;
  Hover(state, Touched(position));
  if (!state.down || event.delta == Vec2(0)) return;
  if (!event.dragged && state.beganOverUi && glm::distance(position, event.pressPosition) >= dragDistance &&
      IsOfScene(Run::Get<Canvases>().Touched(event.pressPosition))) {
    event.dragging = true;
    Tell(event.pressed.Get(), &PressTarget::OnPointerUp, event);
    event.pressed = nullptr;
    event.dragging = state.down = state.beganOverUi = false;
  }
  if (!event.dragged) return;
  if (!event.dragging) {
    if (Pulled(event) < dragDistance) return;
    event.dragging = true;
    // A finger that pulls a list is no longer pressing the button it came down on.
    if (event.pressed && event.pressed.Get() != event.dragged.Get()) {
      Tell(event.pressed.Get(), &PressTarget::OnPointerUp, event);
      event.pressed = nullptr;
    }
    Tell(event.dragged.Get(), &DragTarget::OnBeginDrag, event);
  }
  Tell(event.dragged.Get(), &DragTarget::OnDrag, event);
}

void Pointers::Release(State& state) {
  if (!std::exchange(state.down, false)) return;
  PointerEvent& event = state.event;
  Object* over = Touched(event.position).object;
  const Ref<Object> pressed = event.pressed;
  Tell(pressed.Get(), &PressTarget::OnPointerUp, event);
  // After a zoom the view still glides, and a sign slips away from a finger that rests.
  const bool hasSlipped = pressed && pressed->Active() && IsOfScene(pressed.Get()) &&
                          glm::distance(event.position, event.pressPosition) < dragDistance;
  if (pressed && (hasSlipped || Hearer<PressTarget>(over) == pressed.Get()))
    Tell(pressed.Get(), &PressTarget::OnPointerClick, event);
  if (event.dragging) {
    Tell(Hearer<DropTarget>(over), &DropTarget::OnDrop, event);
    Tell(event.dragged.Get(), &DragTarget::OnEndDrag, event);
  }
  event.pressed = event.dragged = nullptr;
  if (std::exchange(event.dragging, false)) state.tap = {};
}

bool Pointers::IsForGoneWindow(const Tap& first, Under now, Vec2 position, double time) {
  constexpr double kTired = 1;
  constexpr float kBeside = 1 / 10.f;  // of the screen's height
  return first.uncovered >= 0 && time < first.uncovered + kTired &&
         glm::distance(position, first.position) < kBeside * Run::Get<Canvases>().Window().y &&
         MayCost(now.object, Hearer<PressTarget>(now.object));
}

bool Pointers::IsLate(const Tap& first, Under now, Vec2 position, double time) {
  // The island is seen at a glance; what a window says has to be read.
  constexpr double kGlance = 0.5, kReading = 0.8, kTappingOn = 2;
  constexpr float kSamePlace = 10;  // pixels
  if (IsForGoneWindow(first, now, position, time)) return true;
  const Object* pressed = Hearer<PressTarget>(now.object);
  const bool isTappingOn = first.isReading && !IsTappedAnywhere(pressed);
  if (time >= first.time + (isTappingOn ? kTappingOn : kReading)) return false;
  const bool isSame = pressed && pressed == first.object.Get();
  if (!isSame && glm::distance(position, first.position) >= kSamePlace)
    return time < first.time + kReading && first.meaning.HasMoved(pressed);
  const TapMeaning meaning = now.isUi ? TapMeaning::Of(pressed) : TapMeaning();
  const bool isOther = now.isUi != first.isUi || meaning.seen != first.meaning.seen ||
                       (now.isUi && !isSame && IsInPlaceOf(first.object.Get(), pressed));
  if (time < first.time + kGlance) return isOther || meaning.length != first.meaning.length;
  return isOther && now.isUi && !IsOfScene(now.object);
}

bool Pointers::IsLate(int pointer, Vec2 windowPoint) const {
  const auto found = states_.find(pointer);
  return found != states_.end() &&
         IsLate(found->second.tap, Touched(windowPoint), windowPoint, Run::Get<Clock>().UnscaledTime());
}

void Pointers::NoteReading() {
  const auto last = std::ranges::max_element(states_, {}, [](const auto& of) { return of.second.tap.time; });
  if (last != states_.end()) last->second.tap.isReading = true;
}

void Pointers::NoteUncovered(double openedAt) {
  for (auto& [pointer, state] : states_)
    if (state.tap.time > openedAt) state.tap.uncovered = Run::Get<Clock>().UnscaledTime();
}

void Pointers::KeepBusy(const Rect& area, int frames) {
  constexpr double kBlink = 0.4;
  const double now = Run::Get<Clock>().UnscaledTime();
  std::erase_if(busy_, [&](const BusyArea& busy) { return busy.area == area || busy.until < now; });
  busy_.push_back({area, now + kBlink, frames});
}

bool Pointers::IsBusy(Vec2 position, double time) const {
  return std::ranges::any_of(
      busy_, [&](const BusyArea& busy) { return time < busy.until && busy.area.Contains(position); });
}

Pointers::Under Pointers::Touched(Vec2 position) const {
  if (Object* ui = Run::Get<Canvases>().Touched(position)) return {ui, true};
  return {inScene ? inScene(position) : nullptr, false};
}

void Pointers::Hover(State& state, Under under) {
  state.overUi = under.isUi;
  Object* hearer = Hearer<HoverTarget>(under.object);
  if (hearer == state.hovered.Get()) return;
  Tell(state.hovered.Get(), &HoverTarget::OnPointerExit, state.event);
  state.hovered = hearer;
  Tell(hearer, &HoverTarget::OnPointerEnter, state.event);
}

bool Pointers::IsOverUi(int pointer) const {
  auto found = states_.find(pointer);
  return found != states_.end() && found->second.overUi;
}

bool Pointers::BeganOverUi(int pointer) const {
  auto found = states_.find(pointer);
  return found != states_.end() && found->second.beganOverUi;
}

}  // namespace engine
