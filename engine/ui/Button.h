// A button with its picture, label and icon. It gives way under a finger, springs back, and takes one tap at
// a time.
#pragma once
#include <functional>

#include "engine/animation/Tween.h"
#include "engine/core/Signal.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace engine {

struct SkinState;

class Button : public Visual, public PressTarget, public HoverTarget {
 public:
  std::string skin = "button/green";  // empty: only an area to touch
  Phrase text;
  std::string sprite;  // an icon or a stroke of the skin, before the text or alone
  float font = 34;
  bool interactable = true;
  bool grey = false;  // it looks as if it weren't, but takes taps: they tell what is missing
  // What it began still goes on: it shows that, and takes no taps.
  bool busy = false;
  std::function<bool()> busyWhile;  // the same, for as long as the function says so
  // Players close or collect one after another: the next such button takes taps in the same place, too.
  bool isHarmless = false;
  // A tap costs something, or gives something away for good. So it has to be read, see Seen.h.
  bool costs = false;
  bool quickClick = false;  // the next tap counts after 0.1 instead of 0.3 seconds
  bool clickAnim = true;
  float overshoot = 1;  // how strongly it springs
  bool clickSound = true;
  FIELDS(skin, text, sprite, font, interactable, grey, busy, isHarmless, costs, quickClick, clickAnim,
         overshoot, clickSound)

  Signal<> onClick;
  // Whatever the button's state.
  Signal<> onPointDown, onPointUp;

  bool IsBusy() const { return busy || (busyWhile && busyWhile()); }
  // Another thing, such as the next order, that it would send, buy or take from now on.
  void SetAbout(Topic topic) { GetBox().about = topic; }

  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent&) override { hovered_ = true; }
  void OnPointerExit(const PointerEvent&) override { hovered_ = false; }
  void OnDisable() override;

 protected:
  // Taps before that time don't count. All times are those of the taps: a slow frame puts off its own.
  virtual void Block(double until) { blockedUntil_ = until; }
  virtual bool IsBlocked(double time) const { return time < blockedUntil_; }
  // A tap that counts.
  virtual void Click() { onClick.Raise(); }

 private:
  void PaintIcon(Painter& painter, const Rect& area, const SkinState& state) const;
  void PaintWaiting(Painter& painter, const Rect& area) const;
  void Spring(bool down);

  Label label_;
  bool pressed_ = false, hovered_ = false;
  double blockedUntil_ = 0;
  Tween spring_;
  Vec3 restScale_{1};
};

// Every press of every button: for sounds and statistics.
struct ButtonPresses {
  Signal<Button&> onDown;
  // It was let go without being dragged away, and the tap counts.
  Signal<Button&> onUp;
};

}  // namespace engine
