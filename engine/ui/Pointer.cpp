#include "engine/ui/Pointer.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Seen.h"
#include "engine/ui/Slider.h"
#include "engine/ui/View.h"

namespace engine {

// In a template: what lies there takes taps, and leaves pulls to the scene behind it.
class TapsOnly : public Component {};
WIDGET(TapsOnly)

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
  Run::Get<Seen>().Change();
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

// Whether a pull there is for the scene.
bool MeansScene(const Object* touched) {
  return touched && (IsOfScene(touched) || touched->GetInParent<TapsOnly>());
}

using Kind = InputEvent::Kind;

void Scroll(Object* over, PointerEvent scroll, const InputEvent& turned) {
  scroll.position = turned.position;
  scroll.scroll = turned.wheel;
  Tell(Hearer<ScrollTarget>(over), &ScrollTarget::OnScroll, scroll);
}

}  // namespace

int PointerEvent::PointerOf(const InputEvent& event) {
  const bool isFinger =
      event.kind == Kind::FingerDown || event.kind == Kind::FingerMove || event.kind == Kind::FingerUp;
  return isFinger ? event.finger : kMouseLeft - static_cast<int>(event.button);
}

void Pointers::Update() {
  // A finger rolls as far on the glass, however many pixels that has.
  dragDistance = std::max(15.f, Run::Get<Canvases>().Window().y / 72);
  Run::Get<Seen>().BeginFrame();
  steps_.clear();
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    const int pointer = PointerEvent::PointerOf(event);
    const bool isHeard = !singleTouch || pointer <= 0 || std::ranges::count(fingers_, pointer) > 0;
    if (isHeard && event.kind == Kind::FingerDown) fingers_.push_back(pointer);
    const bool leads = pointer == (fingers_.empty() ? PointerEvent::kMouseLeft : fingers_.front());
    if (event.kind == Kind::FingerUp) std::erase(fingers_, pointer);
    if (!isHeard) continue;
    State& state = states_[pointer];
    state.event.pointer = pointer;
    state.event.time = std::max(event.Time(), state.event.time);
    const auto step = [&](Step::Act act, Meant meant = Meant::Nothing) {
      if (leads) steps_.push_back({act, event.position, event.Time(), meant});
    };
    if (event.IsPress()) {
      state.event.position = event.position;
      step(Step::Down, Press(state));
    } else if (event.IsRelease()) {
      Move(state, event.position);
      Release(state);
      if (pointer >= 0) Hover(state, nullptr);
      step(Step::Up);
    } else if (event.kind == Kind::FingerMove) {
      Move(state, event.position);
      step(Step::Move);
    } else if (event.kind == Kind::MouseMove) {
      for (auto& [id, mouse] : states_)
        if (id < 0) Move(mouse, event.position);
      step(Step::Move);
    } else if (event.kind == Kind::Wheel) {
      Scroll(Touched(event.position), state.event, event);
    }
  }
}

Pointers::Meant Pointers::Press(State& state) {
  beforePress.Raise();
  PointerEvent& event = state.event;
  Object* under = Touched(event.position);
  const bool isUi = state.beganOverUi = Box::Of(under) != nullptr;
  Hover(state, under);
  if (event.pointer < PointerEvent::kMouseLeft) return Meant::Nothing;  // the other buttons move the view
  Object* dragged = DraggedBy(under);
  ScrollView* list = dragged ? dragged->Get<ScrollView>() : nullptr;
  // A tap on a list that rushes past is there to stop it.
  const bool stopsList = list && list->Stop();
  const bool counts = !stopsList && Run::Get<Seen>().Press(under, event.position, event.time);
  if (!counts && !isUi) return Meant::Nothing;
  state.down = true;
  event.pressPosition = event.position;
  event.pressTime = event.time;
  event.delta = Vec2(0);
  event.dragging = false;
  event.pressed = counts ? Hearer<PressTarget>(under) : nullptr;
  event.dragged = dragged;
  const bool isSign = IsOfScene(under);
  Tell(event.pressed.Get(), &PressTarget::OnPointerDown, event);
  return !counts ? Meant::Nothing : !isUi ? Meant::Scene : isSign ? Meant::Sign : Meant::Ui;
}

void Pointers::Move(State& state, Vec2 position) {
  PointerEvent& event = state.event;
  event.delta = position - event.position;
  event.position = position;
  Hover(state, Touched(position));
  if (!state.down || event.delta == Vec2(0)) return;
  if (!event.dragged && state.beganOverUi && glm::distance(position, event.pressPosition) >= dragDistance &&
      MeansScene(Run::Get<Canvases>().Touched(event.pressPosition))) {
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
  PointerEvent& event = state.event;
  Run::Get<Seen>().Lift(event.pressTime, event.position);  // also where it has moved the view
  if (!std::exchange(state.down, false)) return;
  Object* over = Touched(event.position);
  const Ref<Object> pressed = event.pressed;
  const bool isOther = pressed && Run::Get<Seen>().IsOtherSince(event);
  Tell(pressed.Get(), &PressTarget::OnPointerUp, event);
  // A finger rolls over the button's edge, and a sign slips away from one that rests while the view glides.
  const bool isInPlace =
      pressed && pressed->Active() && glm::distance(event.position, event.pressPosition) < dragDistance;
  if (pressed && !isOther && (isInPlace || Hearer<PressTarget>(over) == pressed.Get()))
    Tell(pressed.Get(), &PressTarget::OnPointerClick, event);
  if (event.dragging) Tell(event.dragged.Get(), &DragTarget::OnEndDrag, event);
  event.pressed = event.dragged = nullptr;
  event.dragging = false;
}

bool Pointers::Counts(Vec2 windowPoint) const {
  auto& seen = Run::Get<Seen>();
  seen.Change();  // whoever asks may have changed something
  return seen.Counts(Touched(windowPoint), windowPoint, Run::Get<Clock>().UnscaledTime());
}

Object* Pointers::Touched(Vec2 position) const {
  Object* ui = Run::Get<Canvases>().Touched(position);
  return ui || !inScene ? ui : inScene(position);
}

void Pointers::Hover(State& state, Object* over) {
  Object* hearer = Hearer<HoverTarget>(over);
  if (hearer == state.hovered.Get()) return;
  Tell(state.hovered.Get(), &HoverTarget::OnPointerExit, state.event);
  state.hovered = hearer;
  Tell(hearer, &HoverTarget::OnPointerEnter, state.event);
}

bool Pointers::BeganOverUi(int pointer) const {
  auto found = states_.find(pointer);
  return found != states_.end() && found->second.beganOverUi;
}

}  // namespace engine
