// The shortcuts of a desktop, each true in the frame in which it is given.
#pragma once
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Canvas.h"

namespace game {

class Inputs {
 public:
  // Not while the mouse is over a button or a window.
  static bool ChangePlanMode() {
    return Now().WasPressed(Key::Space) && !Run::Get<Canvases>().Touched(Now().MousePosition());
  }
  static bool EscapePressed() { return Now().WasPressed(Key::Back); }

 private:
  static const Input& Now() { return Run::Get<Input>(); }
};

}  // namespace game
