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
  // Follows the curve, beginning where the value stands now. Null leads the value back to where it stood
  // before any clip.
  void Follow(const Clip::Curve* curve) { curve_ = curve, from_ = shown_; }
  bool Rests() const { return !curve_; }
  // Shows the curve's value at that time. With a share below 1, the value has come only that part of the way
  // there.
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
  Vec4 rest_{0};   // the value without the animator
  Vec4 shown_{0};  // the value that the animator set last
  Vec4 from_{0};
};

}  // namespace engine
