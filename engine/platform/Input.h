// What people do with mouse, fingers and keys: events in the order in which they happened, and the state they
// add up to. Tests push the same events that the window does.
#pragma once
#include <bitset>
#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

enum class MouseButton : uint8_t { Left, Right, Middle };

// The keys that a game asks for. Typed text arrives as InputEvent::Text, whatever the keyboard's language.
// clang-format off
enum class Key : uint8_t {
  None,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  Back,  // Escape on a desktop, the back button on a phone
  Enter, Space, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown,
  Shift, Control, Alt,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Count
};
// clang-format on

struct InputEvent {
  // clang-format off
  enum class Kind : uint8_t {
    MouseMove, MouseDown, MouseUp, Wheel,
    FingerDown, FingerMove, FingerUp,
    KeyDown, KeyUp, Text
  };
  // clang-format on
  Kind kind = Kind::MouseMove;
  Vec2 position{0};  // mouse and fingers: window pixels from the lower left corner
  Vec2 wheel{0};     // Wheel: notches; y is positive away from the person
  MouseButton button = MouseButton::Left;
  int finger = 0;  // 0 to 9; a lifted finger's number goes to the next one that comes down
  Key key = Key::None;
  bool repeated = false;  // KeyDown: made by a key that is held
  std::string text;       // Text: UTF-8
  double age = 0;         // seconds by which it came before the frame that hands it on

  // When it happened, by the clock's unscaled time. For the frame that hands it on.
  double Time() const;
  // A finger or a button comes down, or is lifted.
  bool IsPress() const { return kind == Kind::MouseDown || kind == Kind::FingerDown; }
  bool IsRelease() const { return kind == Kind::MouseUp || kind == Kind::FingerUp; }

  static InputEvent Move(Vec2 position) { return {.kind = Kind::MouseMove, .position = position}; }
  static InputEvent Mouse(Vec2 position, bool down, MouseButton button = MouseButton::Left) {
    return {.kind = down ? Kind::MouseDown : Kind::MouseUp, .position = position, .button = button};
  }
  static InputEvent Turn(Vec2 position, Vec2 notches) {
    return {.kind = Kind::Wheel, .position = position, .wheel = notches};
  }
  // Kind is FingerDown, FingerMove or FingerUp.
  static InputEvent Finger(Kind kind, int finger, Vec2 position) {
    return {.kind = kind, .position = position, .finger = finger};
  }
  static InputEvent Press(Key key, bool down) {
    return {.kind = down ? Kind::KeyDown : Kind::KeyUp, .key = key};
  }
  static InputEvent Type(std::string text) { return {.kind = Kind::Text, .text = std::move(text)}; }
};

class Input {
 public:
  static constexpr int kMaxFingers = 10;
  struct Touch {
    int finger;
    Vec2 position;
  };

  // Takes effect with the next frame. An event for a finger beyond the tenth is dropped.
  void Push(InputEvent event);
  // Starts a frame: what was pushed since the last call becomes this frame's events and state.
  void NextFrame();
  // Lifts every finger, button and key, as events: called when the window loses sight of them.
  void ReleaseAll();

  // This frame's events, oldest first.
  const std::vector<InputEvent>& Events() const { return events_; }

  Vec2 MousePosition() const { return mouse_; }
  bool IsHeld(MouseButton button) const { return buttons_[size_t(button)]; }
  bool IsHeld(Key key) const { return keys_[size_t(key)]; }
  // Whether it went down or up in this frame, even when it did both.
  bool WasPressed(MouseButton button) const;
  bool WasReleased(MouseButton button) const;
  bool WasPressed(Key key) const;
  // The fingers on the screen, in the order in which they came down.
  const std::vector<Touch>& Touches() const { return touches_; }
  // A finger is on the screen, or the left button is held.
  bool IsTouched() const { return !touches_.empty() || IsHeld(MouseButton::Left); }
  // Of the first finger, else of the mouse.
  Vec2 Position() const { return touches_.empty() ? mouse_ : touches_.front().position; }

 private:
  void Apply(const InputEvent& event);

  std::vector<InputEvent> pushed_, events_;
  Vec2 mouse_{0};
  std::bitset<3> buttons_;
  std::bitset<size_t(Key::Count)> keys_;
  std::vector<Touch> touches_;
};

}  // namespace engine
