// What stands where: asked by rays and places, and told to those that wait for a visitor. Layers are masks:
// bit 9 stands for what is on layer 9.
#pragma once
#include <limits>
#include <vector>

#include "engine/physics/BoundsTree.h"
#include "engine/physics/Collider.h"

namespace engine {

struct RayHit {
  Collider* collider = nullptr;
  float distance = 0;
  Vec3 point{0}, normal{0};
  explicit operator bool() const { return collider != nullptr; }
};

// Which colliders count.
struct ColliderFilter {
  uint32_t layers = ~0u;
  bool triggers = true;
  float farthest = std::numeric_limits<float>::max();  // along a ray

  bool Accepts(const Collider& c) const {
    return (layers >> c.object->layer & 1) != 0 && (triggers || !c.isTrigger);
  }
};

class Physics {
 public:
  // The nearest hit, or none. A ray that begins inside a shape doesn't hit that one.
  RayHit Cast(const Ray& ray, const ColliderFilter& filter = {}) const;
  // All of them, the nearest first, in place of what `hits` held.
  void CastAll(const Ray& ray, std::vector<RayHit>& hits, const ColliderFilter& filter = {}) const;

  std::vector<Collider*> Touching(const Volume& volume, const ColliderFilter& filter = {}) const;

  // Tells trigger targets what came and went since the last call. Once a frame, after everything has moved.
  void Step();

 private:
  friend class Collider;
  struct Touch {
    Ref<Collider> a, b;
    bool Involves(const Collider* c) const { return a.Get() == c || b.Get() == c; }
  };
  // Ends those touches of the collider that `ended` says are over.
  template <class Ended>
  void EndTouches(Collider& collider, const Ended& ended);
  bool AreTouching(const Collider& a, const Collider& b) const;
  void Place(Collider& collider);
  void Remove(Collider& collider);

  BoundsTree tree_;
  std::vector<Ref<Collider>> moved_;
  std::vector<Touch> touches_;  // of triggers
};

}  // namespace engine
