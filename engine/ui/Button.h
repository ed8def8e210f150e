// A button with its picture, label and icon. It catches touches.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace engine {

class Button : public Visual, public PressTarget, public HoverTarget {
 public:
  std::string skin = "button/green";  // empty: only an area to touch
  std::string text;
  std::string sprite;  // an icon or a stroke of the skin, before the text or alone
  float font = 34;
  bool interactable = true;
  FIELDS(skin, text, sprite, font, interactable)

  Signal<> onClick;

  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;
  void OnPointerDown(const PointerEvent& event) override { pressed_ = event.IsPrimary(); }
  void OnPointerUp(const PointerEvent&) override { pressed_ = false; }
  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent&) override { hovered_ = true; }
  void OnPointerExit(const PointerEvent&) override { hovered_ = false; }
  void OnDisable() override { pressed_ = hovered_ = false; }

 protected:
  bool pressed_ = false, hovered_ = false;

 private:
  void PaintIcon(Painter& painter, const Rect& area) const;

  Label label_;
};

}  // namespace engine
