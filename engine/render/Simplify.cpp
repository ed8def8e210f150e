#include "engine/render/Simplify.h"

#include <array>
#include <unordered_map>
#include <unordered_set>

namespace engine {

namespace {

constexpr float kKeptSurface = 0.4f;  // the part that must be left

// What lies together: in one cell, and on one of its six sides, so that walls and roofs keep their edges,
// while a crown of leaves is round. It is all of one surface: a triangle between a leaf and a shiny apple
// would shine like a lamp.
struct Cluster {
  Vec3 normal{0};
  Vec4 color{0};
  float shade = 0, sway = 0, snow = 0, weight = 0;
  Surface surface = Surface::Plain;
  int index = -1;  // in the new mesh

  static uint64_t Key(uint32_t cell, const Vertex& v, uint64_t side) {
    return uint64_t(cell) << 6 | uint64_t(v.surface) << 3 | (v.surface == Surface::Leaf ? 0 : side);
  }
  static uint32_t CellOf(uint64_t key) { return uint32_t(key >> 6); }

  void Add(const Vertex& v, float size) {
    normal += v.normal * size;
    color += Vec4(v.color[0], v.color[1], v.color[2], v.color[3]) * size;
    shade += float(v.shade) * size;
    sway += float(v.sway) * size;
    weight += size;
    snow += float(v.snow) * size;
    surface = v.surface;
  }
  void Paint(Vertex& v) const {
    v.normal = glm::normalize(normal + Vec3(0, 1e-6f, 0));
    for (int i = 0; i < 4; ++i) v.color[i] = uint8_t(color[i] / weight + 0.5f);
    v.shade = uint8_t(shade / weight + 0.5f);
    v.sway = uint8_t(sway / weight + 0.5f);
    v.surface = surface;
    v.snow = uint8_t(snow / weight + 0.5f);
  }
};

Vec3 Cross(const std::array<Vec3, 3>& face) { return glm::cross(face[1] - face[0], face[2] - face[0]); }

uint64_t SideOf(Vec3 normal) {
  const Vec3 size = glm::abs(normal);
  const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
  return uint64_t(axis * 2 + (normal[axis] < 0));
}

class Grid {
 public:
  Grid(const MeshData& mesh, float cell) {
    const Vec3 low = mesh.GetBounds().min;
    std::unordered_map<uint64_t, uint32_t> found;
    for (const Vertex& v : mesh.vertices) {
      const IVec3 at((v.position - low) / cell + 0.5f);
      const uint64_t key = uint64_t(at.x) | uint64_t(at.y) << 20 | uint64_t(at.z) << 40;
      const auto [place, isNew] = found.try_emplace(key, uint32_t(places_.size()));
      if (isNew) places_.push_back(Vec4(0));
      places_[place->second] += Vec4(v.position, 1);
      cellOf_.push_back(place->second);
    }
  }
  uint32_t CellOf(uint32_t vertex) const { return cellOf_[vertex]; }
  // The middle of the corners in it.
  Vec3 Place(uint32_t cell) const { return Vec3(places_[cell]) / places_[cell].w; }

 private:
  std::vector<uint32_t> cellOf_;
  std::vector<Vec4> places_;
};

using Faces = std::vector<std::array<Vec3, 3>>;

Faces FacesOf(const MeshData& mesh) {
  Faces faces(mesh.indices.size() / 3);
  for (size_t i = 0; i < mesh.indices.size(); ++i)
    faces[i / 3][i % 3] = mesh.vertices[mesh.indices[i]].position;
  return faces;
}

// A square picture that keeps, for each pixel, which triangle is nearest.
class TrianglePicture {
 public:
  explicit TrianglePicture(int pixels) : pixels_(pixels), nearest_(size_t(pixels * pixels)) {}

  // The corners' x and y are in pixels, and z is how far away they are.
  void Draw(int triangle, const std::array<Vec3, 3>& corners) {
    const auto& [a, b, c] = corners;
    const Vec3 normal = glm::cross(b - a, c - a);
    if (normal.z < 1e-4f) return;  // turned away, or seen from its edge
    const auto isOutside = [](Vec2 at, Vec2 from, Vec2 to) {
      return (to.x - from.x) * (at.y - from.y) - (to.y - from.y) * (at.x - from.x) < 0;
    };
    const IVec2 low = glm::max(IVec2(glm::min(a, glm::min(b, c))), 0),
                high = glm::min(IVec2(glm::max(a, glm::max(b, c))), pixels_ - 1);
    for (int y = low.y; y <= high.y; ++y) {
      for (int x = low.x; x <= high.x; ++x) {
        const Vec2 at = Vec2(x, y) + 0.5f;
        if (isOutside(at, a, b) || isOutside(at, b, c) || isOutside(at, c, a)) continue;
        const float distance = a.z - (normal.x * (at.x - a.x) + normal.y * (at.y - a.y)) / normal.z;
        Pixel& pixel = nearest_[size_t(y * pixels_ + x)];
        if (distance < pixel.distance) pixel = {distance, triangle};
      }
    }
  }

  // Adds to each triangle's count the pixels on which it shows.
  void CountPixels(std::vector<int>& shown) const {
    for (const Pixel& pixel : nearest_)
      if (pixel.triangle >= 0) ++shown[size_t(pixel.triangle)];
  }

 private:
  struct Pixel {
    float distance = 1e9f;
    int triangle = -1;
  };
  int pixels_;
  std::vector<Pixel> nearest_;
};

// Which triangles show when one looks at them from all around and above, in pictures that are so many pixels
// wide: on at least `fewest` pixels of them all. The others are inner walls and floors.
std::vector<bool> FindSeen(const Faces& faces, int pixels, int fewest) {
  constexpr int kViews = 16;
  constexpr float kSteep = 65, kFlat = 35;
  Bounds box{Vec3(1e9f), Vec3(-1e9f)};
  for (const auto& face : faces)
    for (const Vec3 corner : face) box = box.With(corner);
  const float scale = float(pixels) / std::max(glm::length(box.Size()), 1e-6f);

  std::vector<int> shown(faces.size());
  for (int view = 0; view < kViews; ++view) {
    const Quat turn = Quat(Vec3(glm::radians(view % 2 ? -kSteep : -kFlat), 0, 0)) *
                      Quat(Vec3(0, glm::radians(360.f / kViews * (float(view) + 0.5f)), 0));
    const glm::mat3 toPixels = glm::mat3_cast(turn) * scale;
    TrianglePicture picture(pixels);
    for (size_t i = 0; i < faces.size(); ++i) {
      std::array<Vec3, 3> corners = faces[i];
      for (Vec3& corner : corners) corner = toPixels * (corner - box.Center()) + float(pixels) / 2;
      picture.Draw(int(i), corners);
    }
    picture.CountPixels(shown);
  }
  std::vector<bool> seen;
  for (const int count : shown) seen.push_back(count >= fewest);
  return seen;
}

// A mesh with one corner in place of all that lie together.
class Coarse {
 public:
  Coarse(const MeshData& from, float cell) : from_(from), grid_(from, cell) {}

  // A triangle of the old mesh, whose cross product that is.
  void Add(size_t triangle, Vec3 face) {
    const float surface = glm::length(face);
    if (surface <= 0) return;
    before_ += surface;
    Keys keys;
    for (size_t k = 0; k < 3; ++k) {
      const uint32_t corner = from_.indices[triangle * 3 + k];
      keys[k] = Cluster::Key(grid_.CellOf(corner), from_.vertices[corner], SideOf(face));
      clusters_[keys[k]].Add(from_.vertices[corner], surface);
    }
    if (keys[0] == keys[1] || keys[1] == keys[2] || keys[2] == keys[0] || !IsNew(keys)) return;
    std::array<Vec3, 3> corners;
    for (size_t k = 0; k < 3; ++k) {
      const uint32_t corner = CornerOf(keys[k]);
      mesh_.indices.push_back(corner);
      corners[k] = mesh_.vertices[corner].position;
    }
    after_ += glm::length(Cross(corners));
  }

  // False when too much of the surface is gone: thin things may fall together to nothing.
  bool KeepsSurface() const { return after_ >= before_ * kKeptSurface; }

  MeshData Finish() {
    for (const auto& [key, cluster] : clusters_)
      if (cluster.index >= 0) cluster.Paint(mesh_.vertices[size_t(cluster.index)]);
    return std::move(mesh_);
  }

 private:
  using Keys = std::array<uint64_t, 3>;

  // Boards and bevels fall together: one of them is enough.
  bool IsNew(Keys keys) {
    std::ranges::rotate(keys, std::ranges::min_element(keys));
    uint64_t all = 0;
    for (const uint64_t key : keys) all = (all ^ Cluster::CellOf(key)) * 0x9E3779B97F4A7C15;
    return known_.insert(all).second;
  }
  uint32_t CornerOf(uint64_t key) {
    Cluster& cluster = clusters_[key];
    if (cluster.index < 0) {
      cluster.index = int(mesh_.vertices.size());
      mesh_.vertices.push_back({.position = grid_.Place(Cluster::CellOf(key))});
    }
    return uint32_t(cluster.index);
  }

  const MeshData& from_;
  const Grid grid_;
  std::unordered_map<uint64_t, Cluster> clusters_;
  std::unordered_set<uint64_t> known_;
  MeshData mesh_;
  float before_ = 0, after_ = 0;  // surfaces
};

}  // namespace

MeshData WithoutHidden(const MeshData& mesh, int pixels) {
  constexpr int kFewest = 4;  // from each side less than a pixel: edges of boards, mostly
  const std::vector<bool> seen = FindSeen(FacesOf(mesh), pixels, kFewest);
  MeshData left{mesh.vertices, {}};
  for (size_t i = 0; i < mesh.indices.size(); ++i)
    if (seen[i / 3]) left.indices.push_back(mesh.indices[i]);
  return left;
}

MeshData Simplify(const MeshData& mesh, float cell) {
  constexpr int kPixels = 48;
  const Faces faces = FacesOf(mesh);
  const std::vector<bool> seen = FindSeen(faces, kPixels, 1);
  Coarse coarse(mesh, cell);
  for (size_t i = 0; i < faces.size(); ++i)
    if (seen[i]) coarse.Add(i, Cross(faces[i]));
  return coarse.KeepsSurface() ? coarse.Finish() : mesh;
}

}  // namespace engine
