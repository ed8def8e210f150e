/*
 * Keeps the part of each mesh that lies on or above a plane. LateUpdate takes the plane into each
 * mesh's own space and has Clip cut again when it differs from the last one. The cut is made from
 * the stored whole mesh and not from the one shown, so what was hidden can come back.
 */
#include "game/base/components/PlaneClipMultipleMat.h"

#include "engine/render/Mesh.h"

namespace game {
namespace {

MeshData Clip(const MeshData& whole, Vec4 plane) {
  const auto heightOf = [plane](const Vertex& corner) { return glm::dot(plane, Vec4(corner.position, 1)); };
  MeshData left;
  for (size_t triangle = 0; triangle + 2 < whole.indices.size(); triangle += 3) {
    const auto first = uint32_t(left.vertices.size());
    for (size_t side = 0; side < 3; ++side) {
      const Vertex& from = whole.vertices[whole.indices[triangle + side]];
      const Vertex& to = whole.vertices[whole.indices[triangle + (side + 1) % 3]];
      const float a = heightOf(from), b = heightOf(to);
      if (a >= 0) left.vertices.push_back(from);
      // Heights of 3 and -1 put the new corner 3/4 of the way along. The signs differ here, so a -
      // b can't be 0.
      if ((a >= 0) != (b >= 0))
        left.vertices.emplace_back(from).position = glm::mix(from.position, to.position, a / (a - b));
    }
    // A triangle leaves 0, 3 or 4 corners in their old order, which a fan turns into 0, 1 or 2
    // triangles facing as before.
    for (uint32_t last = first + 2; last < left.vertices.size(); ++last)
      left.indices.insert(left.indices.end(), {first, last - 1, last});
  }
  return left;
}

}  // namespace

Vec4 PlaneClipMultipleMat::Plane() const {
  const Vec3 up = object->Rotation() * Vec3(0, 1, 0);
  return {up, -glm::dot(up, object->Position())};
}

void PlaneClipMultipleMat::LateUpdate() {
  const Vec4 plane = Plane();
  for (auto& [drawable, whole, cutAt] : clipped_) {
    if (!drawable) continue;
    const Object& owner = *drawable->object;
    const auto heightOf = [&](Vec3 local) { return glm::dot(plane, Vec4(owner.ToWorld(local), 1)); };
    const float origin = heightOf(Vec3(0));
    // Height changes evenly along each axis, so four samples give the plane without inverting a
    // matrix. 2 at the origin and 4 one step up make {0, 2, 0, 2}, which cuts at a local y of -1.
    const Vec4 own(Vec3(heightOf({1, 0, 0}), heightOf({0, 1, 0}), heightOf({0, 0, 1})) - origin, origin);
    if (std::exchange(cutAt, own) == own) continue;
    MeshData left = Clip(whole, own);
    drawable->SetMesh(left.indices.empty() ? nullptr : std::make_shared<Mesh>(std::move(left)));
  }
}

}  // namespace game
