// A bar that shows a value and, when it may, lets a finger set it.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace engine {

class Slider : public Visual, public PressTarget, public DragTarget {
 public:
  float min = 0, max = 1, value = 0;
  bool whole = false;         // only whole numbers
  int shares = 1;             // above 1: lines part it into that many
  bool interactable = false;  // a progress bar until it is
  std::string skin = "progress/teal";
  Phrase text;  // on a progress bar
  float font = 28;
  FIELDS(min, max, value, whole, shares, interactable, skin, text, font)

  Signal<float> onChanged;

  void Set(float newValue);
  float Share() const { return max > min ? (value - min) / (max - min) : 0; }

  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;
  void OnPointerDown(const PointerEvent& event) override { Follow(event); }
  void OnDrag(const PointerEvent& event) override { Follow(event); }

 private:
  void Follow(const PointerEvent& event);

  Label label_;
};

}  // namespace engine
