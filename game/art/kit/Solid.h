// A shape as bare triangles. Whoever makes one cares neither for winding nor for normals: both are found when
// the shape is finished, so that rounded things look round and edges stay edges.
#pragma once
#include <span>
#include <vector>

#include "engine/core/Math.h"

namespace game {

class Solid {
 public:
  bool round = false;  // no edge is sharp, however few triangles there are
  bool cut = false;    // every edge is sharp, as on a gem
  // For an open shape, such as a tile, of which no volume tells the outside: each triangle's cross product
  // points there already.
  bool wound = false;

  // For a leaf, where light shines through from: what faces away from there is lit like the side above it.
  engine::Vec3 sunny{0};

  void Triangle(engine::Vec3 a, engine::Vec3 b, engine::Vec3 c);
  void Quad(engine::Vec3 a, engine::Vec3 b, engine::Vec3 c, engine::Vec3 d);
  // Joins each ring to the next. All rings have as many points; a ring may shrink to one place.
  // Ends that are still open get a lid.
  void Loft(std::span<const std::vector<engine::Vec3>> rings);

  struct Corner {
    engine::Vec3 position, normal;
  };
  struct Surface {
    std::vector<Corner> corners;
    std::vector<uint32_t> indices;  // counter-clockwise seen from outside, x to the right and z away
  };
  // Triangles that meet at less than about 60 degrees share a soft normal, in which the big ones count most.
  // A sheet has no inside: it shows from both sides.
  Surface Finish(const engine::Mat4& frame, bool sheet) const;

 private:
  std::vector<engine::Vec3> points_;  // three for each triangle
};

}  // namespace game
