/*
 * Collects events between frames and adds them up to a state once per frame. Push only queues;
 * NextFrame makes the queue this frame's events and runs each through Apply, so what is held stays
 * the same throughout a frame. The WasPressed and WasReleased questions search the events instead
 * of the state, which is why a click that began and ended within one frame still counts.
 */
#include "engine/platform/Input.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace engine {

double InputEvent::Time() const { return Run::Get<Clock>().UnscaledTime() - age; }

void Input::Push(InputEvent event) {
  if (event.finger < 0 || event.finger >= kMaxFingers) return;
  pushed_.push_back(std::move(event));
}

void Input::NextFrame() {
  events_ = std::move(pushed_);
  // A vector that was moved from may hold anything, so it is emptied explicitly.
  pushed_.clear();
  for (const InputEvent& event : events_) Apply(event);
}

void Input::ReleaseAll() {
  // Without this look ahead, a press that still waits would get no release, and a release that
  // waits would come twice.
  Input then = *this;  // what is held once the waiting events have taken effect
  for (const InputEvent& event : pushed_) then.Apply(event);
  for (const Touch& t : then.touches_)
    Push(InputEvent::Finger(InputEvent::Kind::FingerUp, t.finger, t.position));
  for (size_t i = 0; i < then.buttons_.size(); ++i) {
    if (then.buttons_[i]) Push(InputEvent::Mouse(then.mouse_, false, MouseButton(i)));
  }
  for (size_t i = 0; i < then.keys_.size(); ++i) {
    if (then.keys_[i]) Push(InputEvent::Press(Key(i), false));
  }
}

void Input::Apply(const InputEvent& event) {
  using enum InputEvent::Kind;
  auto touch = std::ranges::find(touches_, event.finger, &Touch::finger);
  switch (event.kind) {
    case MouseMove:
    case Wheel:
      mouse_ = event.position;
      break;
    case MouseDown:
    case MouseUp:
      mouse_ = event.position;
      buttons_[size_t(event.button)] = event.kind == MouseDown;
      break;
    case FingerDown:
    case FingerMove:
      // A second FingerDown only moves a known finger, which keeps its rank; a move of an unknown
      // one is ignored.
      if (touch != touches_.end())
        touch->position = event.position;
      else if (event.kind == FingerDown)
        touches_.push_back({event.finger, event.position});
      break;
    case FingerUp:
      if (touch != touches_.end()) touches_.erase(touch);
      mouse_ = event.position;  // where the player has pointed last
      break;
    case KeyDown:
    case KeyUp:
      keys_[size_t(event.key)] = event.kind == KeyDown;
      break;
    case Text:
      break;
  }
}

bool Input::WasPressed(MouseButton button) const {
  return std::ranges::any_of(events_, [&](const InputEvent& e) {
    return e.kind == InputEvent::Kind::MouseDown && e.button == button;
  });
}

bool Input::WasReleased(MouseButton button) const {
  return std::ranges::any_of(events_, [&](const InputEvent& e) {
    return e.kind == InputEvent::Kind::MouseUp && e.button == button;
  });
}

bool Input::WasPressed(Key key) const {
  return std::ranges::any_of(events_, [&](const InputEvent& e) {
    // Repeats keep the key held in Apply but are no new press.
    return e.kind == InputEvent::Kind::KeyDown && e.key == key && !e.repeated;
  });
}

}  // namespace engine
