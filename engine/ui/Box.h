// The rectangle of a UI object. Every UI object has one, as its first component.
//
// Its edges hang on anchors, which are fractions of the parent's rectangle (0,0 lower left, 1,1 upper right):
// with both anchors at one point it keeps its size, else it stretches with the parent. Lengths are units of
// the canvas, y upwards.
#pragma once
#include <optional>

#include "engine/core/Fields.h"
#include "engine/scene/Object.h"
#include "engine/ui/Topic.h"

namespace engine {

class Box final : public Component {
 public:
  // A new UI object, centred in its parent.
  static Box* Create(std::string_view name, Object* parent, Vec2 size = {100, 100});
  // Null for null and for an object of the 3D world.
  static Box* Of(const Object* object) { return object ? object->GetExact<Box>() : nullptr; }

  Vec2 AnchorMin() const { return anchorMin_; }
  Vec2 AnchorMax() const { return anchorMax_; }
  Vec2 Pivot() const { return pivot_; }
  // Where the pivot is, counted from the same point of the area between the anchors.
  Vec2 Position() const { return position_; }
  // What it measures beyond the distance of its anchors: its size, where they are at one point.
  Vec2 SizeDelta() const { return sizeDelta_; }

  void SetAnchors(Vec2 min, Vec2 max) { anchorMin_ = min, anchorMax_ = max, Place(); }
  void SetPivot(Vec2 pivot) { pivot_ = pivot, Place(); }
  void SetPosition(Vec2 position) { position_ = position, Place(); }
  void SetSizeDelta(Vec2 delta) { sizeDelta_ = delta, Place(); }
  // Makes it that large, whatever its anchors are.
  void SetSize(Vec2 size) { SetSizeDelta(sizeDelta_ + size - Size()); }
  // Anchors and pivot at one point of the parent, (0,1) being its upper left corner, and the place from
  // there.
  void Hang(Vec2 corner, Vec2 position, Vec2 size);
  // Brings its pivot to a point of the window.
  void MoveTo(Vec2 windowPoint);
  // Fills the parent but for the margins.
  void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);

  Vec2 Size() const { return local_.Size(); }
  // The rectangle as seen from its pivot, which is how Object::ToWorld takes places.
  Rect Local() const { return local_; }
  // In window pixels, with all scales of its parents; of a turned one, the rectangle around it.
  Rect OnScreen() const;
  bool Contains(Vec2 windowPoint) const;

  // What is seen in it, where the same object goes on with something else: the next order, another row. A
  // press is meant for the one that the player has seen, see Seen.h.
  Topic about;
  // How far the player has moved it, if it is the content of a list.
  std::optional<Vec2> byHand;

  void OnEnable() override { TellLayout(); }
  void OnDisable() override { TellLayout(); }
  void OnParentChanged() override { Place(), TellLayout(); }

 private:
  // Works the rectangle out again, and those of the children where its size has changed.
  void Place();
  void TellLayout() const;

  Vec2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f};
  Vec2 position_{0}, sizeDelta_{0};
  Rect local_;
};

}  // namespace engine
