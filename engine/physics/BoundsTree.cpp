/*
 * Keeps boxes in a binary tree in which each inner node has two children and a box around both.
 * Leaves are put in where boxes grow least, and Refit then mends the boxes up to the root. Nodes
 * refer to each other by their index in one vector, and unused ones form a list through `parent`.
 * Each change of the tree's structure empties the copy with four boxes per node, which the next
 * ray has built again.
 */
#include "engine/physics/BoundsTree.h"

namespace engine {

namespace {

constexpr float kSlack = 0.3f;  // boxes are kept a little larger, so that small steps change nothing

// Half the real surface, which is enough for comparing: a box of 1 x 2 x 3 gives 2 + 6 + 3 = 11,
// not 22.
float Surface(const Bounds& b) {
  const Vec3 size = b.Size();
  return size.x * size.y + size.y * size.z + size.z * size.x;
}

}  // namespace

int32_t BoundsTree::NewNode() {
  if (free_ == kNone) {
    nodes_.emplace_back();
    // Growing may move all nodes, so a reference into `nodes_` must not be held across this call.
    return int32_t(nodes_.size()) - 1;
  }
  const int32_t node = free_;
  free_ = nodes_[size_t(node)].parent;
  nodes_[size_t(node)] = {};
  return node;
}

int32_t BoundsTree::Add(const Bounds& bounds, void* item) {
  const int32_t leaf = NewNode();
  nodes_[size_t(leaf)].bounds = bounds;
  nodes_[size_t(leaf)].item = item;
  Insert(leaf);
  return leaf;
}

void BoundsTree::Move(int32_t leaf, const Bounds& bounds) {
  Bounds& old = nodes_[size_t(leaf)].bounds;
  // A box that still fits stays, unless it has become far too large. For a new cube of side 1,
  // widened to 1.6, the limit is 4 * 7.68 = 30.72, so an old cube stays while its side is under
  // 3.2.
  if (old.Contains(bounds.min) && old.Contains(bounds.max) &&
      Surface(old) < 4 * Surface({bounds.min - kSlack, bounds.max + kSlack}))
    return;
  // The leaf keeps its node and thus its number. The joint freed here is the one Insert takes
  // again.
  TakeOut(leaf);
  nodes_[size_t(leaf)].bounds = {bounds.min - kSlack, bounds.max + kSlack};
  Insert(leaf);
}

void BoundsTree::Remove(int32_t leaf) {
  TakeOut(leaf);
  nodes_[size_t(leaf)].parent = free_;
  free_ = leaf;
}

void BoundsTree::Widen() const {
  // Enough for all: a wide node replaces at least one inner node, and those are fewer than half of
  // the nodes. A lone leaf needs one too.
  wide_.reserve(nodes_.size() / 2 + 1);
  Widen(root_);
}

int32_t BoundsTree::Widen(int32_t node) const {
  // Takes its place before its children do, so the root is at 0, where AlongRay begins. The tree
  // must not be empty.
  const auto index = int32_t(wide_.size());
  wide_.emplace_back();
  // The largest box gives way to the two in it until there are four.
  int32_t boxes[4] = {node};
  int count = 1;
  while (count < 4) {
    int opened = -1;
    float most = -1;
    for (int i = 0; i < count; ++i) {
      const Node& box = nodes_[size_t(boxes[i])];
      if (!box.IsLeaf() && Surface(box.bounds) > most) {
        most = Surface(box.bounds);
        opened = i;
      }
    }
    // Only leaves are left, so the node stays with fewer than four: a tree of three leaves gives
    // three.
    if (opened < 0) break;
    const Node& parent = nodes_[size_t(boxes[opened])];
    boxes[opened] = parent.left;
    boxes[count++] = parent.right;
  }
  for (int i = 0; i < count; ++i) {
    const Node& box = nodes_[size_t(boxes[i])];
    // The complement is negative even for leaf 0, which becomes -1, so it can't be mistaken for
    // the index of a wide node.
    const int32_t below = box.IsLeaf() ? ~boxes[i] : Widen(boxes[i]);
    WideNode& wide = wide_[size_t(index)];
    for (int axis = 0; axis < 3; ++axis) {
      wide.low[axis][i] = box.bounds.min[axis];
      wide.high[axis][i] = box.bounds.max[axis];
    }
    wide.below[i] = below;
    wide.count = count;
  }
  return index;
}

// Goes down to where the tree's boxes grow least.
void BoundsTree::Insert(int32_t leaf) {
  wide_.clear();
  if (root_ == kNone) {
    root_ = leaf;
    nodes_[size_t(leaf)].parent = kNone;
    return;
  }
  const Bounds bounds = nodes_[size_t(leaf)].bounds;
  int32_t sibling = root_;
  while (!nodes_[size_t(sibling)].IsLeaf()) {
    const Node& node = nodes_[size_t(sibling)];
    // A joint made here costs `whole`. Going down costs what this box grows anyway, plus the new
    // joint at a leaf or the growth of an inner child. If this box grows from 10 to 12, a leaf
    // whose joint would measure 6 costs 2 + 6 = 8, less than 12, so the search goes on there.
    const float whole = Surface(node.bounds.With(bounds)), grown = whole - Surface(node.bounds);
    auto cost = [&](int32_t child) {
      const Node& c = nodes_[size_t(child)];
      const float joined = Surface(c.bounds.With(bounds));
      return grown + (c.IsLeaf() ? joined : joined - Surface(c.bounds));
    };
    const float left = cost(node.left), right = cost(node.right);
    if (whole < std::min(left, right)) break;
    sibling = left < right ? node.left : node.right;
  }
  const int32_t above = nodes_[size_t(sibling)].parent, joint = NewNode();
  nodes_[size_t(joint)].parent = above;
  nodes_[size_t(joint)].left = sibling;
  nodes_[size_t(joint)].right = leaf;
  nodes_[size_t(sibling)].parent = nodes_[size_t(leaf)].parent = joint;
  if (above == kNone) {
    root_ = joint;
  } else {
    Node& parent = nodes_[size_t(above)];
    (parent.left == sibling ? parent.left : parent.right) = joint;
  }
  Refit(joint);
}

void BoundsTree::TakeOut(int32_t leaf) {
  wide_.clear();
  const int32_t joint = nodes_[size_t(leaf)].parent;
  if (joint == kNone) {
    root_ = kNone;
    return;
  }
  const Node& node = nodes_[size_t(joint)];
  const int32_t sibling = node.left == leaf ? node.right : node.left, above = node.parent;
  nodes_[size_t(sibling)].parent = above;
  if (above == kNone) {
    root_ = sibling;
  } else {
    Node& parent = nodes_[size_t(above)];
    (parent.left == joint ? parent.left : parent.right) = sibling;
  }
  // The list's link overwrites the joint's parent, which is why `above` was read first. The leaf
  // itself isn't freed: Move puts it back, Remove frees it.
  nodes_[size_t(joint)].parent = free_;
  free_ = joint;
  Refit(above);
}

// Brings the boxes up to the root up to date. On the way a grandchild changes places with its uncle where
// that makes boxes smaller: this keeps the tree flat, whatever the order of what was added.
void BoundsTree::Refit(int32_t index) {
  for (; index != kNone; index = nodes_[size_t(index)].parent) {
    Node& node = nodes_[size_t(index)];
    auto swap = [&](int32_t& uncle, int32_t nearChild) {
      Node& near = nodes_[size_t(nearChild)];
      if (near.IsLeaf()) return false;
      const float now = Surface(near.bounds);
      for (int32_t* grandchild : {&near.left, &near.right}) {
        const int32_t other = grandchild == &near.left ? near.right : near.left;
        const Bounds joined = nodes_[size_t(uncle)].bounds.With(nodes_[size_t(other)].bounds);
        // The exchange must save more than 5 %: a box of 20 has to fall below 19.
        if (Surface(joined) >= now * 0.95f) continue;
        std::swap(uncle, *grandchild);
        // After the swap `uncle` names the former grandchild, and `*grandchild` the former uncle,
        // so each gets its new parent here.
        nodes_[size_t(uncle)].parent = index;
        nodes_[size_t(*grandchild)].parent = nearChild;
        near.bounds = joined;
        return true;
      }
      return false;
    };
    if (!swap(node.left, node.right)) swap(node.right, node.left);
    node.bounds = nodes_[size_t(node.left)].bounds.With(nodes_[size_t(node.right)].bounds);
  }
}

}  // namespace engine
