// The shortcuts of a desktop, each true in the frame in which it is given.
#pragma once
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Canvas.h"

namespace game {

class Inputs {
 public:
  // Not while the mouse is over a button or a window.
  static bool ResetCamera() { return InScene(Key::F); }
  static bool ChangePlanMode() { return InScene(Key::Space); }
  static bool ToggleGizmo() { return InScene(Key::G); }
  static bool ToggleExteriorWalls() { return InScene(Key::E); }
  static bool ToggleRoof() { return InScene(Key::R); }

  // Anywhere.
  static bool SavePressed() { return WithControl(Key::S); }
  static bool OpenSaveFolderPressed() { return WithControl(Key::D); }
  static bool ReleaseDrag() { return Now().WasReleased(MouseButton::Left); }
  static bool OptionPress() { return Now().WasPressed(MouseButton::Right); }
  static bool EscapePressed() { return Now().WasPressed(Key::Back); }
  static bool AltPressed() { return Now().IsHeld(Key::Alt); }  // as long as it is held

 private:
  static const Input& Now() { return Run::Get<Input>(); }
  static bool InScene(Key key) {
    return Now().WasPressed(key) && !Run::Get<Canvases>().Touched(Now().MousePosition());
  }
  static bool WithControl(Key key) { return Now().WasPressed(key) && Now().IsHeld(Key::Control); }
};

}  // namespace game
