// What a finger or the mouse does to the island, and the object and the ground below it. A press that is let
// go in its place is a tap, however slow, unless what lies there has taken it as a long press: a building is
// picked up then. One that moves away is a drag. The camera reads its gestures itself; see Gesture.h.
#pragma once
#include <vector>

#include <optional>
#include "engine/core/Holds.h"
#include "engine/core/Signal.h"
#include "engine/render/Eye.h"
#include "engine/scene/Object.h"
#include "engine/ui/Pointer.h"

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
  // The last press was meant for the island, or for a sign that floats over it.
  bool MetIsland() const { return meant_ >= Pointers::Meant::Sign; }
  // It is still where it last came down, or so close by that its release is a tap.
  bool IsInPlace() const;
  static bool IsDoubleTouch();
  // It is over a button or a window, or a step of the tutorial wants the island left alone.
  bool IsMouseOverUI() const;
  // The press on the island has become a long one or a drag: its release is no tap.
  bool GetIsMove() const { return press_ == Press::Long || press_ == Press::Drag; }

  // Within the window, also while a held mouse is beyond its edge; the middle while the cursor is locked.
  Vec2 GetCursorPosition() const;
  // Seconds since it has last moved or was held.
  float GetTimeSinceLastMouseMove() const;

  // --- What is below it ---
  // Into the scene; none without a camera.
  std::optional<Ray> GetMouseCameraRay() const;
  // Looks anew at what is below the finger.
  void MobileCheckRaycast();
  // On the ground.
  Vec3 GetFloorPos() const { return floorPos_; }
  // Where the ray through that point of the window meets the ground. False when it goes past it.
  static bool RaycastFloor(Vec2 windowPoint, Vec3& position);
  // Of what was under it at the last press or release: people, then gifts, closed areas and buildings.
  SelectableBase* GetCurSelectObject() const;
  // Whether that object, or something on it, was under the finger then.
  bool IsOver(const Object& object) const;

  // --- For those who close themselves on a tap elsewhere, and the like. Only the last two over UI ---
  Signal<Vec3> onClick;                             // a press; on the picked object, else on the ground
  Signal<Vec3> onClickFloor;                        // a press
  Signal<Vec3> onClickNotDrag;                      // a tap
  Signal<Vec3, SelectableBase*> onClickSelectable;  // a tap, and on what
  Signal<Vec3> onRelease;
  Signal<Vec3> onHold;    // each frame of a long press or a drag
  Signal<Vec3> onMoving;  // a press goes on: over each place on the ground that it passes
  Signal<Vec2> onUIClick, onUIRelease;

 private:
  // What the press on the island is by now.
  enum class Press { None, Tap, Long, Drag };

  void Hold();  // a press goes on
  void Pass();  // the way of this frame
  double HeldSeconds() const { return time_ - pressTime_; }
  void OnMouseClick();
  void OnMouseRelease();
  void OnHolding();
  void ReleaseHoldObject();
  // Whoever moves about is smaller than a fingertip. So they are also meant by a finger beside them, unless
  // it is on something that stands there. People leave the fields to those who work in them.
  void AddWhoIsBeside();

  Vec2 position_{0};
  std::vector<Vec2> way_;
  bool held_ = false, pressed_ = false, released_ = false;
  bool overUi_ = false;

  Press press_ = Press::None;
  // The last press, wherever it was.
  Vec2 pressStart_{0};
  Pointers::Meant meant_ = Pointers::Meant::Nothing;
  double pressTime_ = -1;
  double movedAt_ = 0;
  double time_ = 0;  // of this frame, or of the event in it that is being heard

  Vec3 floorPos_{0};
  std::vector<Ref<SelectableBase>> under_;  // by the ray, the nearest first
  Ref<SelectableBase> holding_;             // shows that it is being pressed
};

}  // namespace game
