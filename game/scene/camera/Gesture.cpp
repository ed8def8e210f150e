#include "game/scene/camera/Gesture.h"

#include <ranges>

#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/scene/camera/TheCamera.h"

namespace game {
namespace {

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

// Where it came down in this frame: in a slow one it may have moved since, or have been lifted before.
std::optional<Vec2> PressOf(int pointer) {
  for (const InputEvent& event : std::views::reverse(Run::Get<Input>().Events()))
    if (event.IsPress() && PointerEvent::PointerOf(event) == pointer) return event.position;
  return std::nullopt;
}

}  // namespace

Gesture Gesture::Read(const Gesture& last) {
  Gesture now;
  now.ReadContacts();
  const Contact& first = now.contacts_[0];
  const std::optional<Vec2> press = PressOf(first.pointer);
  const bool goesOn = !press && now.HasContactsOf(last);
  if (now.count_ == 1) {
    now.device = DeviceOf(first.pointer);
    now.drags = now.device != Device::RightButton;
    now.to = first.at;
  } else if (now.count_ == 2) {
    now.device = Device::TwoFingers;
    now.to = (first.at + now.contacts_[1].at) / 2.f;
  }
  now.from = goesOn ? last.to : now.count_ == 1 ? press.value_or(now.to) : now.to;
  now.start = goesOn ? last.start : now.from;
  if (goesOn && now.device == Device::RightButton) now.ReadTurn(last);
  if (goesOn && now.device == Device::TwoFingers) now.ReadPinch(last);
  now.ReadWheel();
  return now;
}

void Gesture::ReadContacts() {
  const Input& input = Run::Get<Input>();
  for (const Input::Touch& touch : input.Touches()) AddContact(touch.finger, touch.position);
  if (!input.Touches().empty()) return;
  for (const MouseButton button : {MouseButton::Right, MouseButton::Middle, MouseButton::Left}) {
    if (count_ == 0 && input.IsHeld(button))
      AddContact(PointerEvent::kMouseLeft - int(button), input.MousePosition());
  }
}

void Gesture::AddContact(int pointer, Vec2 at) {
  const Pointers& pointers = Run::Get<Pointers>();
  // A dialog hears only the first finger; the others must not reach the island behind it.
  if (pointers.BeganOverUi(pointer) || (pointer > 0 && pointers.singleTouch)) return;
  if (count_ < 2) contacts_[count_] = {pointer, at};
  ++count_;
}

bool Gesture::HasContactsOf(const Gesture& last) const {
  return count_ == last.count_ &&
         std::ranges::equal(contacts_, last.contacts_, {}, &Contact::pointer, &Contact::pointer);
}

void Gesture::ReadTurn(const Gesture& last) {
  const Vec2 moved = Scaled(contacts_[0].at - last.contacts_[0].at);
  twist = moved.x * kMouseTurnSpeed;
  tilt = moved.y;
}

void Gesture::ReadPinch(const Gesture& last) {
  const Vec2 line = contacts_[1].at - contacts_[0].at, before = last.contacts_[1].at - last.contacts_[0].at;
  zoom = std::max(glm::length(before), 1.f) / std::max(glm::length(line), 1.f);
  const float turned = std::remainder(Angle(line) - Angle(before), 360.f);
  if (std::abs(turned) > kLeastTwist) twist = turned;
  tilt = Scaled(contacts_[0].at + contacts_[1].at - last.contacts_[0].at - last.contacts_[1].at).y / 2;
}

void Gesture::ReadWheel() {
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    if (event.kind != InputEvent::Kind::Wheel || Run::Get<Canvases>().Touched(event.position)) continue;
    wheel += kWheelStep * event.wheel.y;
    wheelAt = event.position;
  }
}

}  // namespace game
