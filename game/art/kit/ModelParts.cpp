/*
 * Finds parts by name and lays a model's tree of parts out as one mesh, by moving corners only,
 * never turning them.
 */
#include "game/art/kit/ModelParts.h"

namespace game {

const ModelParts::Part* ModelParts::Find(std::string_view part) const {
  for (const Part& p : parts)
    if (p.name == part) return &p;
  return nullptr;
}

Vec3 ModelParts::Origin(int part) const {
  return part < 0 ? Vec3(0) : parts[part].pivot + Origin(parts[part].parent);
}

MeshData ModelParts::Whole() const {
  MeshData whole;
  size_t vertices = 0, indices = 0;
  for (const Part& part : parts) {
    vertices += part.mesh.vertices.size();
    indices += part.mesh.indices.size();
  }
  whole.vertices.reserve(vertices);
  whole.indices.reserve(indices);
  for (size_t i = 0; i < parts.size(); i++) {
    const Vec3 origin = Origin(int(i));
    // A part's indices count from its own first corner: after parts of 8 and 12 corners, the
    // third's start at 20. BakeShade relies on this order, so corners must not be merged.
    const uint32_t first = uint32_t(whole.vertices.size());
    for (Vertex v : parts[i].mesh.vertices) {
      v.position += origin;
      whole.vertices.push_back(v);
    }
    for (uint32_t index : parts[i].mesh.indices) whole.indices.push_back(first + index);
  }
  return whole;
}

}  // namespace game
