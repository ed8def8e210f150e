// A window onto content that is larger than itself: dragged with a finger, turned with the wheel.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/HandSpeed.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace engine {

class ScrollView : public Visual, public DragTarget, public ScrollTarget {
 public:
  bool horizontal = false, vertical = true;
  bool draggable = true;  // else neither a finger nor the wheel moves it

  // What is moved: as wide (or high) as the view in the direction that doesn't scroll. Size it to what it
  // holds.
  Box& Content();
  // How far the content was moved from its start, which is its upper left corner.
  Vec2 Offset() const { return offset_; }
  // Kept within the content.
  void SetOffset(Vec2 offset);
  // The largest offset there is.
  Vec2 Range();
  // 0 at the start, 1 at the end, also while it is pulled beyond them.
  Vec2 Progress();
  // A finger moves it.
  bool IsHeld() const { return held_; }
  // The finger that moves it meant something else: back to where it was.
  void TakeBack();
  // Ends its gliding. False when the eye could follow that.
  bool Stop();

  Signal<> onScrolled;

  void Update() override;
  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override;
  void OnCopied(const Copies& copies) override { content_ = copies.Of(content_.Get()); }

 protected:
  // The content moved.
  virtual void Scrolled() { onScrolled.Raise(); }
  // So much lies beyond the left, lower, right and upper edge.
  virtual Vec4 Beyond();
  // Also beyond its ends, and a throw goes on from there.
  void Place(Vec2 offset);

 private:
  Ref<Box> content_;
  void Turn(float seconds);
  // By the player's hand.
  void Pull(Vec2 offset);

  Vec2 offset_{0}, speed_{0};
  Vec2 wheelWay_{0};  // what the wheel has yet to move
  Vec2 dragged_{0};   // in this frame
  Vec2 heldFrom_{0};  // its offset when the finger came
  HandSpeed<Vec2> hand_;
  bool held_ = false;
};

}  // namespace engine
