// One value of an object that an animator moves. Only the animator needs it.
#pragma once
#include "engine/animation/Clip.h"
#include "engine/core/Fields.h"
#include "engine/scene/Object.h"

namespace engine {

class Joint {
 public:
  // Null when there is no such object below `root` or it has no such value.
  static std::shared_ptr<Joint> Find(Object& root, const Clip::Curve& curve);

  bool Moves(const Clip::Curve& curve) const { return object_ == curve.object && name_ == curve.value; }
  // Goes on from where it stands, to follow that curve. Null leads back to how it was before it moved.
  void Follow(const Clip::Curve* curve) { curve_ = curve, from_ = shown_; }
  bool Rests() const { return !curve_; }
  // Shows the curve's value at that time, or as much of the way to it.
  void Show(float time, float share);

 private:
  enum class Kind : uint8_t { Move, Turn, Scale, Active, Alpha, Tint, Field };

  bool FindTarget(Object& object);
  Vec4 Read() const;
  void Write(const Vec4& value) const;
  void SetTint(const Object& object, const Vec4& value) const;
  Vec4 Aim(float time) const;

  std::string object_, name_;
  Kind kind_ = Kind::Field;
  Ref<Entity> target_;  // the object, or the component that has the field
  const Field* field_ = nullptr;
  const Clip::Curve* curve_ = nullptr;
  Vec4 rest_{0};   // how it stands without us
  Vec4 shown_{0};  // what we made of it
  Vec4 from_{0};
};

}  // namespace engine
