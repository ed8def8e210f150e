// The panel of the walk over the island: a stick to walk with, a button to jump, and all the rest of the
// screen to look around. The arrow keys, W A S D and the space bar do the same.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/View.h"

namespace game {

class ThirdPersonNpcController;

class JoystickController : public View, public PressTarget, public DragTarget {
 public:
  Part<Object> knob;
  FIELDS(knob)

  // To the right and forward; no longer than 1.
  Vec2 Value() const { return value_; }

  void OnPointerDown(const PointerEvent& event) override { OnDrag(event); }
  void OnDrag(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent&) override { Set(Vec2(0)); }
  void OnEndDrag(const PointerEvent&) override { Set(Vec2(0)); }
  void OnDisable() override { Set(Vec2(0)); }

 private:
  void Set(Vec2 value);
  Vec2 value_{0};
};

// The first finger that drags over it turns the camera.
class SlidingPanel : public Component, public DragTarget {
 public:
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnDisable() override { pointer_.reset(); }

 private:
  std::optional<int> pointer_;
};

class ThirdPersonUI : public View {
 public:
  // The walk begins when the panel is shown, and ends here.
  void Close();

  Part<JoystickController> joystick;
  Part<Button> jumpButton, exitButton;
  FIELDS(joystick, jumpButton, exitButton)

  void Awake() override;
  void OnEnable() override;
  void Update() override;

 private:
  void GoHome();
  void JumpButtonDown();

  Ref<ThirdPersonNpcController> avatar_;
};

}  // namespace game
