/*
 * Turns one SDL event at a time into an InputEvent, in window pixels counted from the lower left
 * corner. Translate picks the case and uses the small tables and helpers above it for keys and
 * buttons. Two things are remembered between events: where the mouse was last, for the wheel, and
 * which SDL finger holds which of our numbers. Every finger event must therefore pass through
 * Translate, in order. Age stands apart and needs no state.
 */
#include "engine/platform/SdlInput.h"

#include <SDL_keycode.h>

#include <algorithm>

namespace engine {

namespace {

// Keys that exist twice, such as the two Shifts, become one. Letters, digits and F1 to F12 are
// missing here because KeyFrom computes them.
constexpr std::pair<SDL_Keycode, Key> kKeys[] = {{SDLK_ESCAPE, Key::Back},
                                                 {SDLK_AC_BACK, Key::Back},
                                                 {SDLK_RETURN, Key::Enter},
                                                 {SDLK_KP_ENTER, Key::Enter},
                                                 {SDLK_SPACE, Key::Space},
                                                 {SDLK_TAB, Key::Tab},
                                                 {SDLK_BACKSPACE, Key::Backspace},
                                                 {SDLK_DELETE, Key::Delete},
                                                 {SDLK_LEFT, Key::Left},
                                                 {SDLK_RIGHT, Key::Right},
                                                 {SDLK_UP, Key::Up},
                                                 {SDLK_DOWN, Key::Down},
                                                 {SDLK_HOME, Key::Home},
                                                 {SDLK_END, Key::End},
                                                 {SDLK_PAGEUP, Key::PageUp},
                                                 {SDLK_PAGEDOWN, Key::PageDown},
                                                 {SDLK_LSHIFT, Key::Shift},
                                                 {SDLK_RSHIFT, Key::Shift},
                                                 {SDLK_LCTRL, Key::Control},
                                                 {SDLK_RCTRL, Key::Control},
                                                 {SDLK_LALT, Key::Alt},
                                                 {SDLK_RALT, Key::Alt}};

Key KeyFrom(SDL_Keycode code) {
  // Works because both sides list the letters in the same unbroken order: SDLK_c is 2 after
  // SDLK_a, and Key::C is 2 after Key::A. The digits and F keys below rely on the same, so keep
  // their order in Key.
  if (code >= SDLK_a && code <= SDLK_z) return Key(int(Key::A) + code - SDLK_a);
  if (code >= SDLK_0 && code <= SDLK_9) return Key(int(Key::Digit0) + code - SDLK_0);
  if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + code - SDLK_F1);
  for (const auto& [theirs, ours] : kKeys)
    if (theirs == code) return ours;
  // Translate drops the event on this answer.
  return Key::None;
}

std::optional<MouseButton> ButtonFrom(uint8_t button) {
  switch (button) {
    case SDL_BUTTON_LEFT:
      return MouseButton::Left;
    case SDL_BUTTON_RIGHT:
      return MouseButton::Right;
    case SDL_BUTTON_MIDDLE:
      return MouseButton::Middle;
    default:
      return {};
  }
}

// By the event's own stamp, which is no earlier than `now` when the event was stamped as it was fetched.
int32_t TicksWaited(const SDL_Event& event, uint32_t now) {
  // The unsigned difference stays right when the 32-bit ticks wrap around: a stamp of 4294967291
  // and a `now` of 5 give 10. Read as signed, a stamp later than `now` comes out negative.
  return static_cast<int32_t>(now - event.common.timestamp);
}

}  // namespace

// `at` both converts and remembers the place in mouse_. With a window 1200 pixels high and a scale
// of 2, y = 100 becomes 1200 - 200 = 1000.
std::optional<InputEvent> SdlInput::Translate(const SDL_Event& event, IVec2 windowSize, float scale) {
  // SDL counts from the upper left corner.
  auto at = [&](int x, int y) { return mouse_ = {float(x) * scale, float(windowSize.y) - float(y) * scale}; };
  switch (event.type) {
    case SDL_MOUSEMOTION:
      return InputEvent::Move(at(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      // A button without a counterpart is dropped before `at` runs, so it doesn't move the
      // remembered mouse either.
      if (auto button = ButtonFrom(event.button.button))
        return InputEvent::Mouse(at(event.button.x, event.button.y), event.type == SDL_MOUSEBUTTONDOWN,
                                 *button);
      return {};
    case SDL_MOUSEWHEEL:
      // Takes the remembered place, since only the wheel's turn is read from this event.
      return InputEvent::Turn(mouse_, {event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
      int finger = FingerNumber(event.tfinger);
      if (finger < 0) return {};
      auto kind = event.type == SDL_FINGERDOWN ? InputEvent::Kind::FingerDown
                  : event.type == SDL_FINGERUP ? InputEvent::Kind::FingerUp
                                               : InputEvent::Kind::FingerMove;
      // SDL gives fingers as shares of the window from 0 to 1, so `scale` plays no part: y = 0.25
      // in a height of 800 becomes 0.75 * 800 = 600.
      return InputEvent::Finger(kind, finger, Vec2(event.tfinger.x, 1 - event.tfinger.y) * Vec2(windowSize));
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
      Key key = KeyFrom(event.key.keysym.sym);
      if (key == Key::None) return {};
      InputEvent press = InputEvent::Press(key, event.type == SDL_KEYDOWN);
      press.repeated = event.key.repeat != 0;
      return press;
    }
    case SDL_TEXTINPUT:
      return InputEvent::Type(event.text.text);
    default:
      return {};
  }
}

double SdlInput::Age(const SDL_Event& event, uint32_t lastPoll, uint32_t now) {
  if (const int32_t waited = TicksWaited(event, now); waited > 0) return waited * 0.001;
  // Most of SDL's drivers stamp an event only when it is fetched, so it came at any time since the last poll.
  // A release is taken to be early and all else late: a slow frame never makes a press longer than it was.
  const bool releases = event.type == SDL_MOUSEBUTTONUP || event.type == SDL_FINGERUP;
  // With polls at 1000 and 1016, a release is 0.016 seconds old and a press 0.
  return releases ? (now - lastPoll) * 0.001 : 0;
}

// SDL names fingers by numbers of any size; ours count from 0, the lowest free one first. -1 when none is
// free.
int SdlInput::FingerNumber(const SDL_TouchFingerEvent& event) {
  auto slot = std::ranges::find(fingers_, event.fingerId);
  // Only a finger that comes down may take a free place. A move or lift of one that got none thus
  // ends at -1 and is dropped, instead of appearing halfway through.
  if (slot == fingers_.end() && event.type == SDL_FINGERDOWN)
    slot = std::ranges::find(fingers_, false, &std::optional<SDL_FingerID>::has_value);
  if (slot == fingers_.end()) return -1;
  // The place is freed at once, yet its number is still returned, so the FingerUp carries the same
  // number as the FingerDown did.
  if (event.type == SDL_FINGERUP)
    slot->reset();
  else
    *slot = event.fingerId;
  return int(slot - fingers_.begin());
}

}  // namespace engine
