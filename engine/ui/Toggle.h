// Something that is on or off.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace engine {

class ToggleGroup;

class Toggle : public Visual, public PressTarget {
 public:
  bool isOn = false;
  bool interactable = true;
  std::string skin = "toggle";
  Phrase text;
  std::string sprite;  // a picture before the text
  float font = 28;
  FIELDS(isOn, interactable, skin, text, sprite, font)

  // Told with the new value, whoever changed it.
  Signal<bool> onChanged;

  void Set(bool on);
  // Turns it on, and tells so even if it was on already: what it opens begins anew.
  void Choose();
  // The toggle joins the nearest group above it.
  void OnEnable() override;
  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

 private:
  Ref<ToggleGroup> group_;
  Label label_;
};

// At most one of the toggles below it is on.
class ToggleGroup final : public Component {
 public:
  bool mayBeNone = false;
  FIELDS(mayBeNone)

  // Turns the others off. False when `toggle` may not be turned off.
  bool Changing(Toggle& toggle, bool on);
};

// Every tap on every toggle, for sounds and statistics, as ButtonPresses has those on buttons.
struct ToggleTaps {
  Signal<Toggle&> onTap;
};

}  // namespace engine
