// Draws copies of a world that an eye can see: each mesh once for all its copies.
#pragma once
#include <array>
#include <functional>
#include <vector>

#include "engine/render/Eye.h"
#include "engine/render/RenderWorld.h"

namespace engine {

// What lies inside a picture.
class Frustum {
 public:
  explicit Frustum(const Mat4& toClip);
  // `sphere` holds its radius in w. Says yes to some that lie just outside a corner.
  bool Sees(Vec4 sphere) const;

 private:
  std::array<Vec4, 6> planes_;
};

class InstanceDrawer {
 public:
  enum class Which : uint8_t { Still, Lively };
  struct Choice {
    Which which = Which::Still;
    uint32_t layers = ~0u;
    float detail = 1;          // below 1 coarse levels begin sooner
    bool shadowsOnly = false;  // only what casts them
    bool outlinedOnly = false;
    float smallest = 0;  // the radius below which nothing counts
  };
  // Chooses what to draw, and sends it to the card. `eye` decides on the levels.
  void Gather(const RenderWorld& world, const Mat4& toClip, const Eye& eye, const Choice& choice);

  // Those of the gathered meshes that have never been drawn so finely.
  std::vector<std::shared_future<MeshData>> Unmade() const;
  void DrawOpaque();
  // Farthest first. Each is drawn twice, after prepare(true) for its depth and after prepare(false) for its
  // colour, so that a house that is seen through doesn't show its inner walls.
  void DrawTransparent(const std::function<void(bool depthOnly)>& prepare);
  // The parts of the picture, from 0 to 1, that hold the gathered copies. `world` must be the one that Gather
  // was given.
  std::vector<Rect> PartsOf(const RenderWorld& world, const Eye& eye, float aspect) const;
  int Count() const { return int(records_.size()); }
  int TriangleCount() const;  // of the opaque ones
  bool HasTransparent() const { return !transparent_.empty(); }

 private:
  // Copies of one level of one mesh, side by side in the buffer.
  struct Batch {
    Mesh* mesh;
    int level, first, count;
  };
  struct Seen {
    uint32_t slot, batch;
    float distance;
  };
  // As the card reads it.
  struct Copy {
    RenderWorld::Record record;
    uint8_t moves[4];  // the first counts
  };
  void MakeBatches(const RenderWorld& world);
  void Look(const RenderWorld& world, uint32_t index, const Frustum& frustum, const Eye& eye,
            const Choice& choice);
  // Lays the records of what was seen side by side, batch by batch.
  void Arrange(const RenderWorld& world, const Choice& choice);
  static Copy CopyOf(const RenderWorld& world, uint32_t slot);
  void Draw(const Batch& batch);

  Vec4 subject_{0};                   // of a close-up
  std::vector<uint32_t> firstBatch_;  // of each of the world's meshes
  std::vector<Seen> opaqueSeen_, transparentSeen_;
  std::vector<Batch> opaque_, transparent_;
  std::vector<Copy> records_;
  gl::Buffer buffer_;
};

}  // namespace engine
