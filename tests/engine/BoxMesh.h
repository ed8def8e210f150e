// A plain box, the simplest thing that can be drawn.
#pragma once
#include "engine/render/MeshData.h"

namespace engine {

// Appends 24 vertices and 36 indices, so several boxes can share a mesh. Corners aren't shared
// between sides, as each side needs its own normal. Colour parts must lie within 0 and 1;
// fractions are cut off, so 0.5 gives 127.
inline void AddBox(MeshData& mesh, Vec3 low, Vec3 high, Color color, Surface surface = Surface::Plain) {
  const Vec4 bytes = Vec4(color.r, color.g, color.b, color.a) * 255.f;
  for (int axis = 0; axis < 3; ++axis) {
    for (bool far : {false, true}) {
      const auto first = uint32_t(mesh.vertices.size());
      for (int corner = 0; corner < 4; ++corner) {
        Vec3 at, normal(0);
        at[axis] = far ? high[axis] : low[axis];
        // Bit 1 of corner picks the end along the next axis, bit 2 along the one after.
        at[(axis + 1) % 3] = corner & 1 ? high[(axis + 1) % 3] : low[(axis + 1) % 3];
        at[(axis + 2) % 3] = corner & 2 ? high[(axis + 2) % 3] : low[(axis + 2) % 3];
        normal[axis] = far ? 1.f : -1.f;
        mesh.vertices.push_back(
            {at, normal, {uint8_t(bytes.x), uint8_t(bytes.y), uint8_t(bytes.z), uint8_t(bytes.w)}, surface});
      }
      // Opposite sides need opposite orders to wind the same way seen from outside.
      for (uint32_t i : far ? std::array{0u, 2u, 1u, 1u, 2u, 3u} : std::array{0u, 1u, 2u, 1u, 3u, 2u})
        mesh.indices.push_back(first + i);
    }
  }
}

inline MeshData BoxMesh(Vec3 low, Vec3 high, Color color, Surface surface = Surface::Plain) {
  MeshData mesh;
  AddBox(mesh, low, high, color, surface);
  return mesh;
}

}  // namespace engine
