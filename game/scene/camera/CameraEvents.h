// What buttons and other objects ask of whichever camera is in charge, and what that tells them. Published on
// the event bus.
#pragma once
#include "engine/scene/Object.h"

namespace game::CameraEvents {

enum class Action {
  SwitchPerspective,
  DisableCameraMoves,
  Help,
  ResetCameraPositionRotation,
  ForcePerspectiveMode
};

struct OnRequestButtonAction {
  Action action;
  bool active = true;
};
struct OnRequestObjectFocus {
  Ref<Object> object;
};
// Without an object it stops following.
struct OnRequestObjectFollow {
  Ref<Object> object;
  bool focusOnFollow = false;
};
struct OnRequestGroundHeightChange {
  float newHeight = 0;
  float seconds = 0;  // 0: at once
};

struct OnFocusComplete {
  Ref<Object> object;
};
struct OnBeforeSwitchPerspective {
  bool orthoMode;
};
struct OnAfterSwitchPerspective {
  bool orthoMode;
};

}  // namespace game::CameraEvents
