// Gives an object a body that rays and other bodies meet. It moves, turns and grows with its object; Physics
// sees it where it was when the last frame ended.
#pragma once
#include "engine/physics/Volume.h"
#include "engine/scene/Object.h"

namespace engine {

class Collider : public Component {
 public:
  // Nothing stops at it; it only notices what comes in and goes out, see TriggerTarget.
  bool isTrigger = false;

  const Volume& GetVolume() const { return volume_; }
  // An upright box round it in the world.
  Bounds GetBounds() const { return volume_.GetBounds(); }

  void OnEnable() override { OnMoved(); }
  void OnDisable() override;
  void OnMoved() override;

 protected:
  Collider() = default;
  Collider(const Collider& other) : Component(other), isTrigger(other.isTrigger) {}
  virtual Volume InWorld(const Mat4& world) const = 0;
  // After a change of its shape.
  void ShapeChanged() {
    if (ActiveAndEnabled()) OnMoved();
  }

 private:
  friend class Physics;
  int32_t leaf_ = -1;  // in the tree of Physics
  int touches_ = 0;    // of triggers
  Volume volume_;
};

class BoxCollider : public Collider {
 public:
  explicit BoxCollider(Vec3 size = Vec3(1), Vec3 center = Vec3(0)) : size_(size), center_(center) {}
  Vec3 Size() const { return size_; }
  Vec3 Center() const { return center_; }
  void SetSize(Vec3 size) { size_ = size, ShapeChanged(); }
  void SetCenter(Vec3 center) { center_ = center, ShapeChanged(); }

 protected:
  Volume InWorld(const Mat4& world) const override;

 private:
  Vec3 size_, center_;
};

// Stays round: it grows with the largest of its object's scales.
class BallCollider : public Collider {
 public:
  explicit BallCollider(float radius = 0.5f, Vec3 center = Vec3(0)) : radius_(radius), center_(center) {}
  float Radius() const { return radius_; }
  Vec3 Center() const { return center_; }
  void SetRadius(float radius) { radius_ = radius, ShapeChanged(); }
  void SetCenter(Vec3 center) { center_ = center, ShapeChanged(); }

 protected:
  Volume InWorld(const Mat4& world) const override;

 private:
  float radius_;
  Vec3 center_;
};

// A component that wants to know what touches its object, while one of the two colliders is a trigger. Nobody
// is told of colliders that are disabled or destroyed.
class TriggerTarget {
 public:
  virtual ~TriggerTarget() = default;
  virtual void OnTriggerEnter(Collider& other) {}
  virtual void OnTriggerExit(Collider& other) {}
};

}  // namespace engine
