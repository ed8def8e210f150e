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

  // Rays go through a copy of the tree whose nodes hold four boxes each, for one look at all four. It is made
  // anew when a ray is asked for after a change.
  using Four = float __attribute__((vector_size(16)));
  struct WideNode {
    Four low[3], high[3];
    int32_t below[4];  // another of them, or the complement of a leaf
    int count = 0;
  };
  void Widen() const;
  int32_t Widen(int32_t node) const;

  int32_t NewNode();
  void Insert(int32_t leaf);
  void TakeOut(int32_t leaf);
  void Refit(int32_t node);

  std::vector<Node> nodes_;
  int32_t root_ = kNone, free_ = kNone;
  mutable std::vector<WideNode> wide_;  // empty after a change
};

template <class Visit>
void BoundsTree::AlongRay(Vec3 origin, Vec3 direction, float farthest, const Visit& visit) const {
  if (root_ == kNone) return;
  if (wide_.empty()) Widen();
  const Vec3 inverse = 1.f / direction;
  struct Waiting {
    float enters;
    int32_t node;
  };
  Waiting stack[kDepth] = {{0, 0}};
  int count = 1;
  while (count > 0) {
    const Waiting next = stack[--count];
    if (next.enters > farthest) continue;
    if (next.node < 0) {
      farthest = visit(nodes_[size_t(~next.node)].item, farthest);
      continue;
    }
    // Where the ray enters and leaves each of the four.
    const WideNode& node = wide_[size_t(next.node)];
    Four enters{}, leaves = Four{} + farthest;
    for (int axis = 0; axis < 3; ++axis) {
      const Four low = (node.low[axis] - origin[axis]) * inverse[axis];
      const Four high = (node.high[axis] - origin[axis]) * inverse[axis];
      const Four in = low < high ? low : high, out = low < high ? high : low;
      enters = in > enters ? in : enters;
      leaves = out < leaves ? out : leaves;
    }
    // The nearest comes last, to be looked at first.
    const int first = count;
    for (int i = 0; i < node.count; ++i) {
      if (!(enters[i] <= leaves[i])) continue;
      int place = count++;
      for (; place > first && stack[place - 1].enters < enters[i]; --place) stack[place] = stack[place - 1];
      stack[place] = {enters[i], node.below[i]};
    }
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
