#include "game/scene/camera/Gesture.h"

#include <ranges>

#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/scene/camera/TheCamera.h"

namespace game {
namespace {

constexpr float kWheelStep = 0.9f;   // what a notch leaves of the distance
constexpr float kTurnSpeed = 0.25f;  // degrees for a pixel with the right mouse button
constexpr float kLeastTwist = 1;     // degrees in a frame: fingers that pinch never keep their line exactly

float Angle(Vec2 line) { return glm::degrees(std::atan2(line.y, line.x)); }
Vec2 Scaled(Vec2 pixels) { return pixels * TheCamera::GetScreenFixForHeight(); }

Gesture::Device DeviceOf(int pointer) {
  using enum Gesture::Device;
  if (pointer == PointerEvent::kMouseRight) return RightButton;
  return pointer == PointerEvent::kMouseLeft - int(MouseButton::Middle) ? MiddleButton : OneFinger;
}

}  // namespace

Gesture Gesture::Read(const Gesture& last) {
  const Input& input = Run::Get<Input>();
  Gesture now;
  for (const Input::Touch& touch : input.Touches()) now.AddContact(touch.finger, touch.position);
  for (const MouseButton button : {MouseButton::Right, MouseButton::Middle, MouseButton::Left}) {
    if (input.Touches().empty() && now.count_ == 0 && input.IsHeld(button))
      now.AddContact(PointerEvent::kMouseLeft - int(button), input.MousePosition());
  }

  const Contact& first = now.contacts_[0];
  // In a slow frame it may have moved since, or have been lifted before.
  const auto newestFirst = std::views::reverse(input.Events());
  const auto press = std::ranges::find_if(newestFirst, [&](const InputEvent& event) {
    return (event.kind == InputEvent::Kind::FingerDown && event.finger == first.pointer) ||
           (event.kind == InputEvent::Kind::MouseDown &&
            PointerEvent::kMouseLeft - int(event.button) == first.pointer);
  });
  const bool isNew = press != newestFirst.end(), goesOn = !isNew && now.HasContactsOf(last);
  if (now.count_ == 1 || now.count_ == 2) {
    now.device = now.count_ == 2 ? Device::TwoFingers : DeviceOf(first.pointer);
    now.drags = now.device == Device::OneFinger || now.device == Device::MiddleButton;
    now.to = now.count_ == 2 ? (first.at + now.contacts_[1].at) / 2.f : first.at;
    now.from = goesOn ? last.to : isNew && now.count_ == 1 ? press->position : now.to;
    now.start = goesOn ? last.start : now.from;
  }
  if (now.device == Device::RightButton && goesOn) {
    const Vec2 moved = Scaled(first.at - last.contacts_[0].at);
    now.twist = moved.x * kTurnSpeed;
    now.tilt = moved.y;
  } else if (now.count_ == 2 && goesOn) {
    now.ReadPinch(last);
  }

  for (const InputEvent& event : input.Events()) {
    if (event.kind == InputEvent::Kind::Wheel && !Run::Get<Canvases>().Touched(event.position))
      now.zoom *= std::pow(kWheelStep, event.wheel.y);
  }
  return now;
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

void Gesture::ReadPinch(const Gesture& last) {
  const Vec2 line = contacts_[1].at - contacts_[0].at, before = last.contacts_[1].at - last.contacts_[0].at;
  zoom = std::max(glm::length(before), 1.f) / std::max(glm::length(line), 1.f);
  const float turned = std::remainder(Angle(line) - Angle(before), 360.f);
  if (std::abs(turned) > kLeastTwist) twist = turned;
  tilt = Scaled(contacts_[0].at + contacts_[1].at - last.contacts_[0].at - last.contacts_[1].at).y / 2;
}

}  // namespace game
