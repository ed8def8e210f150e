// Touches a canvas as a person does, for tests.
#pragma once
#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

namespace engine {

class Touch {
 public:
  // Looks at the screen for so long, in one slow frame.
  void Wait(double seconds) const {
    NextFrame();
    Run::Get<Clock>().Step(seconds);
  }
  void Press(Vec2 at) { Send(InputEvent::Finger(InputEvent::Kind::FingerDown, 0, at)); }
  void Move(Vec2 to) { Send(InputEvent::Finger(InputEvent::Kind::FingerMove, 0, to)); }
  void Lift(Vec2 at) { Send(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, at)); }
  void Tap(Vec2 at) { Press(at), Lift(at); }
  void Tap(const Object* object) { Tap(Box::Of(object)->OnScreen().Center()); }
  void Drag(Vec2 from, Vec2 to) {
    Press(from);
    for (int step = 1; step <= 4; ++step) Move(glm::mix(from, to, float(step) / 4));
    Lift(to);
  }

 private:
  static void NextFrame() {
    Run::Get<Input>().NextFrame();
    Run::Get<Pointers>().Update();
  }
  static void Send(InputEvent event) {
    Run::Get<Input>().Push(std::move(event));
    NextFrame();
  }
};

}  // namespace engine
