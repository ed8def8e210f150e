// Touches and the mouse, on their way to the UI object they are meant for.
#pragma once
#include <functional>
#include <map>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Holds.h"
#include "engine/core/Math.h"
#include "engine/core/Run.h"
#include "engine/core/Signal.h"
#include "engine/platform/Input.h"
#include "engine/scene/Object.h"

namespace engine {

struct PointerEvent {
  static constexpr int kMouseLeft = -1, kMouseRight = -2, kMouseMiddle = -3;
  // Whose input that is: a finger's number, or the mouse with its button.
  static int PointerOf(const InputEvent& event);

  int pointer = kMouseLeft;  // or the number of a finger
  Vec2 position{0};          // window pixels
  Vec2 delta{0};             // since the last event of this pointer
  Vec2 pressPosition{0};     // where it came down
  Vec2 scroll{0};            // OnScroll: notches of the wheel
  Ref<Object> pressed;       // what took the press
  Ref<Object> dragged;       // what is being dragged
  bool dragging = false;
  // Of this event and of the press, by the clock's unscaled time. A slow frame doesn't move them.
  double time = 0, pressTime = 0;

  double HeldSeconds() const { return time - pressTime; }
};

// What an object can hear: one of its components derives from the interface. An event goes to the topmost
// object under the pointer that catches touches, and from there up to the nearest one that has the interface.
class PressTarget {
 public:
  virtual void OnPointerDown(const PointerEvent&) {}
  virtual void OnPointerUp(const PointerEvent&) {}
  // It came down and up on the same object, and no other object was dragged in between.
  virtual void OnPointerClick(const PointerEvent&) {}
};
class HoverTarget {
 public:
  virtual void OnPointerEnter(const PointerEvent&) {}
  virtual void OnPointerExit(const PointerEvent&) {}
};
class DragTarget {
 public:
  virtual void OnBeginDrag(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnEndDrag(const PointerEvent&) {}
};
class ScrollTarget {
 public:
  virtual void OnScroll(const PointerEvent&) {}
};

class Pointers {
 public:
  // Hands this frame's input events on.
  void Update();
  // What a pointer meets in the 3D scene; asked where there is no UI.
  std::function<Object*(Vec2 windowPoint)> inScene;

  // Whether the pointer was over the UI when it last came down: then it doesn't move the 3D scene.
  bool BeganOverUi(int pointer) const;
  // What a press was meant for. Nothing, if it doesn't count: see Seen.h.
  enum class Meant { Nothing, Ui, Sign, Scene };  // a sign floats over the scene
  // What the first finger has done in this frame, else the mouse with its left button.
  struct Step {
    enum Act { Down, Move, Up } act;
    Vec2 position;
    double time;
    Meant meant;  // of a press
  };
  const std::vector<Step>& Steps() const { return steps_; }

  // Whether a press there would count now: see Seen.h.
  bool Counts(Vec2 windowPoint) const;

  // A press is about to look for what it meets.
  Signal<> beforePress;

  // While it is held, only the first finger is heard, and others that are down already until they lift.
  Holds singleTouch;
  // How far a finger moves, in pixels, before a press becomes a drag. Until then it is a tap.
  float dragDistance = 15;

 private:
  struct State {
    PointerEvent event;
    Ref<Object> hovered;
    bool down = false, beganOverUi = false;
  };
  Object* Touched(Vec2 position) const;  // of the UI, else of the scene
  void Move(State& state, Vec2 position);
  Meant Press(State& state);
  void Release(State& state);
  void Hover(State& state, Object* over);

  std::map<int, State> states_;
  std::vector<int> fingers_;  // those on the screen that are heard, the oldest first
  std::vector<Step> steps_;
};

}  // namespace engine
