/*
 * Builds each frame's gesture from the last one and the input events. The contacts are collected
 * first, since their number and pointers decide what the gesture is and whether it continues the
 * last. Only a gesture that continues is measured against the old positions; otherwise a change of
 * fingers would make the view jump. Scrolling is read apart from the contacts.
 */
#include "game/scene/camera/Gesture.h"

#include <algorithm>

#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/scene/camera/TheCamera.h"

namespace game {
namespace {

// Logarithms let notches add up: two of them make 0.9 * 0.9 = 0.81 of the distance.
const float kWheelStep = std::log(0.9f);  // a notch leaves that part of the distance
constexpr float kMouseTurnSpeed = 0.25f;  // degrees for a pixel with the right mouse button
constexpr float kLeastTwist = 1;  // degrees in a frame: fingers that pinch never keep their line exactly

float Angle(Vec2 line) { return glm::degrees(std::atan2(line.y, line.x)); }
Vec2 Scaled(Vec2 pixels) { return pixels * TheCamera::GetScreenFixForHeight(); }

Gesture::Device DeviceOf(int pointer) {
  using enum Gesture::Device;
  if (pointer == PointerEvent::kMouseRight) return RightButton;
  return pointer == PointerEvent::kMouseLeft - int(MouseButton::Middle) ? MiddleButton : OneFinger;
}

// A finger that was lifted and set down again within a frame has the same pointer as one that was
// held. Read asks this so as not to turn or pinch across that gap.
bool CameDown(int pointer) {
  return std::ranges::any_of(Run::Get<Input>().Events(), [pointer](const InputEvent& event) {
    return event.IsPress() && PointerEvent::PointerOf(event) == pointer;
  });
}

}  // namespace

Gesture Gesture::Read(const Gesture& last) {
  Gesture now;
  now.ReadContacts(last);
  const Contact& first = now.contacts_[0];
  if (now.count_ == 1) {
    now.device = DeviceOf(first.pointer);
    now.drags = now.device != Device::RightButton;
    now.to = first.at;
    now.ReadDrag(last);
  } else if (now.count_ == 2) {
    now.device = Device::TwoFingers;
    // Without a step at first; from and start are replaced below if the same two fingers were down
    // before. With three or more contacts the device remains Nothing.
    now.to = now.from = now.start = (first.at + now.contacts_[1].at) / 2.f;
  }
  if (now.GoesOnFrom(last) && !CameDown(first.pointer)) {
    if (now.device == Device::RightButton) now.ReadTurn(last);
    if (now.device == Device::TwoFingers) {
      now.from = last.to, now.start = last.start;
      now.ReadPinch(last);
    }
  }
  now.pressed_ = last.pressed_;
  for (const InputEvent& event : Run::Get<Input>().Events())
    if (event.IsPress()) now.pressed_ = event.position;
  now.ReadWheel();
  now.begins = now.wheel != 0 || (now.count_ > last.count_ && !now.isOver);
  return now;
}

void Gesture::ReadContacts(const Gesture& last) {
  const Input& input = Run::Get<Input>();
  for (const Input::Touch& touch : input.Touches()) AddContact(touch.finger, touch.position);
  if (!input.Touches().empty()) return;
  for (const MouseButton button : {MouseButton::Right, MouseButton::Middle, MouseButton::Left}) {
    // The first button held wins, so right goes before middle and left.
    if (count_ == 0 && input.IsHeld(button))
      AddContact(PointerEvent::kMouseLeft - int(button), input.MousePosition());
  }
  if (count_ > 0) return;
  const auto& events = input.Events();
  const auto lifted = std::ranges::find_if(events.rbegin(), events.rend(), &InputEvent::IsRelease);
  // Nothing is down any more, but the finger may have moved between the last frame and its
  // release. That last step is still given, marked by isOver.
  if (lifted == events.rend() || lifted->position == last.to) return;
  AddContact(PointerEvent::PointerOf(*lifted), lifted->position);
  isOver = count_ > 0;
}

// Several drags of a slow frame add up. The way from one to the next doesn't count.
void Gesture::ReadDrag(const Gesture& last) {
  bool counts = GoesOnFrom(last);
  // Whoever pulls at a sign that floats over the scene has dragged the view since they came down on it.
  from = counts ? last.to : last.count_ == 0 ? last.pressed_ : to;
  start = counts ? last.start : from;
  Vec2 lifted = from;
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    if (PointerEvent::PointerOf(event) != contacts_[0].pointer) continue;
    if (event.IsRelease()) lifted = event.position;
    if (!event.IsPress()) continue;
    // Moves the start back by what was dragged before. From 100, lifted at 130, pressed at 200 and
    // now at 210: from becomes 170, and the step is 40, which is 30 and 10.
    start = from = event.position - (counts ? lifted - from : Vec2(0));
    counts = true;
  }
}

void Gesture::AddContact(int pointer, Vec2 at) {
  const Pointers& pointers = Run::Get<Pointers>();
  // A dialog hears only the first finger; the others must not reach the island behind it.
  if (pointers.BeganOverUi(pointer) || (pointer > 0 && pointers.singleTouch)) return;
  if (count_ < 2) contacts_[count_] = {pointer, at};
  // Counted even when there is no place to store it, so a third finger ends a pinch.
  ++count_;
}

bool Gesture::GoesOnFrom(const Gesture& last) const {
  return count_ == last.count_ && !last.isOver &&
         std::ranges::equal(contacts_, last.contacts_, {}, &Contact::pointer, &Contact::pointer);
}

void Gesture::ReadTurn(const Gesture& last) {
  const Vec2 moved = Scaled(contacts_[0].at - last.contacts_[0].at);
  twist = moved.x * kMouseTurnSpeed;
  tilt = moved.y;
}

void Gesture::ReadPinch(const Gesture& last) {
  const Vec2 line = contacts_[1].at - contacts_[0].at, before = last.contacts_[1].at - last.contacts_[0].at;
  // Fingers that go from 200 to 250 pixels apart leave 0.8 of the distance. The least length of 1
  // keeps the division from zero.
  zoom = std::max(glm::length(before), 1.f) / std::max(glm::length(line), 1.f);
  // Takes the short way round: from 179 to -179 degrees the difference is -358, which becomes 2.
  const float turned = std::remainder(Angle(line) - Angle(before), 360.f);
  if (std::abs(turned) > kLeastTwist) twist = turned;
  tilt = Scaled(contacts_[0].at + contacts_[1].at - last.contacts_[0].at - last.contacts_[1].at).y / 2;
}

void Gesture::ReadWheel() {
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    // Over a canvas the wheel doesn't move the view.
    if (event.kind != InputEvent::Kind::Wheel || Run::Get<Canvases>().Touched(event.position)) continue;
    wheel += kWheelStep * event.wheel.y;
    wheelAt = event.position;
  }
}

}  // namespace game
