// What a finger or the mouse does to the island: taps, long presses and holds, and the object and the ground
// below it. The camera reads its gestures itself; see Gesture.h.
#pragma once
#include <vector>

#include <optional>
#include "engine/core/Holds.h"
#include "engine/core/Signal.h"
#include "engine/render/Eye.h"
#include "engine/scene/Object.h"

namespace game {

class SelectableBase;

class PlayerControlsMouse {
 public:
  // Once a frame, while the home scene is shown.
  void Update();
  // While it is held the island notices nothing.
  Holds clicksBlocked;

  // --- The pointer: the first finger, else the mouse with its left button ---
  Vec2 Position() const { return position_; }
  Vec2 PressPosition() const { return pressStart_; }  // where it last came down
  // All places that it has been at since the last frame, or since a press in this one. The last is
  // Position().
  const std::vector<Vec2>& Way() const { return way_; }
  bool IsHeld() const { return held_; }
  bool WasPressed() const { return pressed_; }    // in this frame
  bool WasReleased() const { return released_; }  // in this frame
  static bool IsDoubleTouch();
  // It is over a button or a window, or a step of the tutorial wants the island left alone.
  bool IsMouseOverUI() const;
  // The finger has moved since it came down, or has been there for a while: its release is no tap.
  bool GetIsMove() const;

  // Within the window, also while a held mouse is beyond its edge; the middle while the cursor is locked.
  Vec2 GetCursorPosition() const;
  // Seconds since it has last moved or was held.
  float GetTimeSinceLastMouseMove() const;
  bool IsUsingMouse() const { return GetTimeSinceLastMouseMove() <= 1; }
  bool IsMovingMouse(float withinSeconds) const { return GetTimeSinceLastMouseMove() <= withinSeconds; }
  // As if it had moved just now.
  void ResetUsingTimer();
  // The finger that is down counts as a press on the island from now on, wherever it began.
  void BeginMouseHold();
  // Its press on the interface won't become a long one.
  void ReStartUIClickState() { canUiLongClick_ = false; }

  // --- What is below it ---
  // Into the scene; none without a camera.
  std::optional<Ray> GetMouseCameraRay() const;
  // Looks anew at what is below the finger.
  void MobileCheckRaycast();
  // On the ground.
  Vec3 GetFloorPos() const { return floorPos_; }
  void SetFloorPos(Vec3 place) { floorPos_ = place; }
  // Where the ray through that point of the window meets the ground. False when it goes past it.
  static bool RaycastFloor(Vec2 windowPoint, Vec3& position);
  // Of what was under it at the last press or release: people, then gifts, closed areas and buildings.
  SelectableBase* GetCurSelectObject() const;
  // Whether that object, or something on it, was under the finger then.
  bool IsOver(const Object& object) const;

  // --- For those who close themselves on a tap elsewhere, and the like. Only the last four over UI ---
  Signal<Vec3> onClick;                             // a press; on the picked object, else on the ground
  Signal<Vec3> onClickFloor;                        // a press
  Signal<Vec3> onClickNotDrag;                      // a tap
  Signal<Vec3, SelectableBase*> onClickSelectable;  // a tap, and on what
  Signal<Vec3> onRelease, onHold;
  Signal<Vec3> onMoving;  // a press goes on: over each place on the ground that it passes
  Signal<Vec2> onUIClick, onUIRelease, onUIMoving, onUILongClick;

 private:
  void ReadPointer();
  void ProcessPress();
  void ProcessHold();
  void Pass();  // the way of this frame
  double HeldSeconds() const { return time_ - pressTime_; }
  void OnMouseClick();
  void OnMouseRelease();
  void OnLongMouseClick();
  void OnHolding();
  void ReleaseHoldObject();
  void LookBelow(Vec2 windowPoint);
  static Vec2 Inside(Vec2 windowPoint);  // as GetCursorPosition

  Vec2 position_{0};
  std::vector<Vec2> way_;
  bool held_ = false, pressed_ = false, released_ = false;
  bool overUi_ = false;

  bool isHolding_ = false;       // a press on the island goes on
  bool canLongClick_ = false;    // and hasn't moved away yet
  bool canUiLongClick_ = false;  // a press over UI goes on, and wasn't told as a long one yet

  // The last press, wherever it was.
  Vec2 pressStart_{0};
  bool pressedOnUi_ = false;
  double pressTime_ = -1;
  double movedAt_ = 0;
  double time_ = 0;  // of this frame, or of the release in it

  Vec3 floorPos_{0};
  std::vector<Ref<SelectableBase>> under_;  // by the ray, the nearest first
  Ref<SelectableBase> holding_;             // shows that it is being pressed
};

}  // namespace game
