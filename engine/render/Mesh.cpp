/*
 * Holds a mesh's levels of detail and puts each on the graphics card when it is first asked for.
 * The constructor takes the bounds, the flags and the corners for ray tests from the data, so
 * these answers need no card. A level's data is given at once or made later by a deferred task;
 * Prepare runs that task, uploads the result and lets go of the data, and later calls return the
 * same buffers.
 */
#include "engine/render/Mesh.h"

namespace engine {
namespace {

// Built without a list in braces, which would copy the data.
std::vector<Mesh::Level> Only(MeshData data) {
  std::vector<Mesh::Level> levels(1);
  levels[0].data = std::move(data);
  return levels;
}

// Coarse levels leave corners over that no triangle has.
void DropUnused(MeshData& mesh) {
  constexpr uint32_t kUnused = ~0u;
  std::vector<uint32_t> places(mesh.vertices.size(), kUnused);
  for (const uint32_t index : mesh.indices) places[index] = 0;
  uint32_t count = 0;
  for (size_t i = 0; i < places.size(); ++i) {
    if (places[i] == kUnused) continue;
    // Vertices move down in place, which is safe because `count` never passes `i`. If 1 and 3 of
    // five are unused, 0, 2 and 4 become 0, 1 and 2.
    mesh.vertices[count] = mesh.vertices[i];
    places[i] = count++;
  }
  mesh.vertices.resize(count);
  for (uint32_t& index : mesh.indices) index = places[index];
}

bool Misses(const Bounds& box, Vec3 origin, Vec3 direction) {
  const Vec3 one = (box.min - origin) / direction, other = (box.max - origin) / direction;
  const Vec3 enters = glm::min(one, other), leaves = glm::max(one, other);
  // The line is inside the box from its last entry to its first exit: entries at 2, 3 and 1 with
  // exits at 5, 4 and 6 give a hit from 3 to 4. The 0 rules out boxes behind the origin.
  return std::max({enters.x, enters.y, enters.z, 0.f}) > std::min({leaves.x, leaves.y, leaves.z});
}

}  // namespace

Mesh::Mesh(MeshData data) : Mesh(Only(std::move(data))) {}

Mesh::Mesh(std::vector<Level> levels) {
  // If the finest level is still to be made, the next one stands in for it. at() throws when the
  // level needed isn't there.
  const MeshData& finest = levels.at(levels.at(0).make ? 1 : 0).data;
  bounds_ = finest.GetBounds();
  transparent_ = std::ranges::any_of(finest.vertices, [](const Vertex& v) { return v.color[3] < 255; });
  flows_ =
      std::ranges::any_of(finest.vertices, [](const Vertex& v) { return v.surface == Surface::Flowing; });
  const MeshData& shape = levels[levels.size() > 1 ? 1 : 0].data;
  corners_.reserve(shape.indices.size());
  // Copied out, as Prepare gives the levels' data away.
  for (const uint32_t index : shape.indices) corners_.push_back(shape.vertices[index].position);
  for (Level& level : levels) {
    levels_.push_back({std::move(level.data), level.height, {}, {}});
    if (level.make) levels_.back().unmade = std::async(std::launch::deferred, std::move(level.make)).share();
  }
}

// Returns the way to the nearest hit in multiples of `direction`'s length, or -1 for none.
// Triangles count from both sides, since dividing by `volume` cancels its sign.
float Mesh::DistanceAlong(Vec3 origin, Vec3 direction) const {
  float nearest = -1;
  if (Misses(bounds_, origin, direction)) return nearest;
  for (size_t i = 0; i + 2 < corners_.size(); i += 3) {
    // The point where the line passes the triangle's plane, as parts u and v of two of its sides.
    const Vec3 a = corners_[i + 1] - corners_[i], b = corners_[i + 2] - corners_[i],
               from = origin - corners_[i];
    const Vec3 p = glm::cross(direction, b);
    const float volume = glm::dot(a, p), u = glm::dot(from, p) / volume;
    if (!(u >= 0 && u <= 1)) continue;  // as most do; beside the plane, u is no number
    const Vec3 q = glm::cross(from, a);
    const float v = glm::dot(direction, q) / volume, way = glm::dot(b, q) / volume;
    if (v >= 0 && u + v <= 1 && way >= 0 && (nearest < 0 || way < nearest)) nearest = way;
  }
  return nearest;
}

int Mesh::LevelFor(float height, float detail) const {
  // `detail` doesn't count here, so it changes the level but never hides a mesh. With heights 0.3,
  // 0.1 and 0.02, a height of 0.2 gives level 1, and level 2 if `detail` is 0.4.
  if (height < levels_.back().height) return -1;
  int level = 0;
  while (level + 1 < LevelCount() && height * detail < levels_[size_t(level)].height) ++level;
  return level;
}

std::shared_future<MeshData> Mesh::Unmade(int level) const {
  const std::shared_future<MeshData>& unmade = levels_[size_t(level)].unmade;
  // A wait of zero only asks: a deferred task that hasn't run reports so and isn't started.
  const bool isMade =
      !unmade.valid() || unmade.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  return isMade ? std::shared_future<MeshData>() : unmade;
}

Mesh::OnCard& Mesh::Prepare(int level) {
  Stored& stored = levels_[size_t(level)];
  OnCard& card = stored.card;
  // Runs the task on this thread if nobody has yet, and otherwise takes its result.
  if (stored.unmade.valid()) stored.waiting = std::exchange(stored.unmade, {}).get();
  if (!stored.waiting.indices.empty()) {
    MeshData data = std::exchange(stored.waiting, {});
    // Comes before the choice of index size, as fewer corners may allow short indices.
    DropUnused(data);
    card.indexCount = int(data.indices.size());
    card.vertices.Write(std::span<const Vertex>(data.vertices));
    // A software renderer takes short indices as they are, and computes each corner once.
    if (data.vertices.size() <= 0x10000) {
      // 0x10000 corners have indices up to 65535, the largest that 16 bits hold.
      card.indices.Write(
          std::span<const uint16_t>(std::vector<uint16_t>(data.indices.begin(), data.indices.end())));
    } else {
      card.indices.Write(std::span<const uint32_t>(data.indices));
    }
    using enum gl::Attribute::Type;
    card.inputs.Attach(card.vertices, sizeof(Vertex),
                       {{0, 3, Float, offsetof(Vertex, position)},
                        {1, 3, Float, offsetof(Vertex, normal)},
                        {2, 4, Fraction, offsetof(Vertex, color)},
                        {3, 4, Byte, offsetof(Vertex, surface)}});
    card.inputs.AttachIndices(card.indices);
  }
  return card;
}

}  // namespace engine
