// Boxes in space, found by rays and by other boxes without looking at all of them.
#pragma once
#include <limits>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

class BoundsTree {
 public:
  static constexpr int32_t kNone = -1;

  // The number stays the item's until it is removed.
  int32_t Add(const Bounds& bounds, void* item);
  void Move(int32_t leaf, const Bounds& bounds);
  void Remove(int32_t leaf);

  // Calls float visit(void* item, float farthest) for what the ray may meet closer than `farthest`, the near
  // ones first by and large. The call returns how far to look from then on.
  template <class Visit>
  void AlongRay(Vec3 origin, Vec3 direction, float farthest, const Visit& visit) const;
  // Calls visit(void* item) for what may overlap the box.
  template <class Visit>
  void Within(const Bounds& bounds, const Visit& visit) const;

 private:
  struct Node {
    Bounds bounds;
    int32_t parent = kNone;
    int32_t left = kNone, right = kNone;  // both none: a leaf
    void* item = nullptr;
    bool IsLeaf() const { return left == kNone; }
  };
  static constexpr int kDepth = 128;  // more than a tree of any sensible size has

  int32_t NewNode();
  void Insert(int32_t leaf);
  void TakeOut(int32_t leaf);
  void Refit(int32_t node);

  std::vector<Node> nodes_;
  int32_t root_ = kNone, free_ = kNone;
};

template <class Visit>
void BoundsTree::AlongRay(Vec3 origin, Vec3 direction, float farthest, const Visit& visit) const {
  if (root_ == kNone) return;
  const Vec3 inverse = 1.f / direction;
  constexpr float kMissed = std::numeric_limits<float>::infinity();
  // Where the ray enters a box.
  auto entry = [&](const Bounds& box) {
    const Vec3 a = (box.min - origin) * inverse, b = (box.max - origin) * inverse;
    const Vec3 in = glm::min(a, b), out = glm::max(a, b);
    const float enters = std::max(std::max(in.x, in.y), std::max(in.z, 0.f));
    return enters <= std::min(std::min(out.x, out.y), std::min(out.z, farthest)) ? enters : kMissed;
  };
  struct Waiting {
    int32_t node;
    float enters;
  };
  Waiting stack[kDepth];
  int count = 0;
  if (const float enters = entry(nodes_[size_t(root_)].bounds); enters < kMissed)
    stack[count++] = {root_, enters};
  while (count > 0) {
    const Waiting next = stack[--count];
    if (next.enters > farthest) continue;
    const Node& node = nodes_[size_t(next.node)];
    if (node.IsLeaf()) {
      farthest = visit(node.item, farthest);
      continue;
    }
    Waiting near{node.left, entry(nodes_[size_t(node.left)].bounds)};
    Waiting far{node.right, entry(nodes_[size_t(node.right)].bounds)};
    if (far.enters < near.enters) std::swap(near, far);
    if (far.enters < kMissed) stack[count++] = far;
    if (near.enters < kMissed) stack[count++] = near;
  }
}

template <class Visit>
void BoundsTree::Within(const Bounds& bounds, const Visit& visit) const {
  int32_t stack[kDepth];
  int count = 0;
  if (root_ != kNone) stack[count++] = root_;
  while (count > 0) {
    const Node& node = nodes_[size_t(stack[--count])];
    if (!node.bounds.Overlaps(bounds)) continue;
    if (node.IsLeaf()) {
      visit(node.item);
    } else {
      stack[count++] = node.left;
      stack[count++] = node.right;
    }
  }
}

}  // namespace engine
