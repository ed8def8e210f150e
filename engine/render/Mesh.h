// A mesh that can be drawn. It reaches the graphics card when it is first drawn, so a game without any window
// makes meshes all the same.
#pragma once
#include <functional>
#include <future>
#include <vector>

#include "engine/render/Gl.h"
#include "engine/render/MeshData.h"

namespace engine {

class Mesh {
 public:
  // Serves while the thing covers at least `height` of the picture's height.
  struct Level {
    MeshData data;
    float height = 0;
    // In place of `data`, for a level that may never be drawn. The second level always has data, and so has
    // an only one, since the bounds and DistanceAlong need it.
    std::function<MeshData()> make;
  };
  explicit Mesh(MeshData data);
  // At least one, the finest first. What covers less than the last one's height isn't drawn.
  explicit Mesh(std::vector<Level> levels);

  // Of the finest level, round the mesh's own origin.
  const Bounds& GetBounds() const { return bounds_; }
  // Whether some of it can be seen through.
  bool IsTransparent() const { return transparent_; }
  // Whether some of it is running water, which never looks the same twice.
  bool Flows() const { return flows_; }

  // After how many times `direction` a line from `origin` meets it, in the mesh's own space. Negative when it
  // misses. Good enough for a finger: the finest level doesn't count where there is another.
  float DistanceAlong(Vec3 origin, Vec3 direction) const;
  // What that looks at: three for each triangle.
  const std::vector<Vec3>& Corners() const { return corners_; }

  int LevelCount() const { return int(levels_.size()); }
  // The level for that part of the picture's height, or -1. With less `detail` coarse levels begin sooner.
  int LevelFor(float height, float detail = 1) const;

  // What drawing needs of a level; puts it on the card when it isn't there yet.
  struct OnCard {
    gl::Buffer vertices, indices;
    gl::VertexArray inputs;
    int indexCount = 0;
  };
  OnCard& Prepare(int level);
  // Not valid once the level has been made. Until then it is made by the first that waits for it, on any
  // thread, and Prepare may hold up the picture.
  std::shared_future<MeshData> Unmade(int level) const;

 private:
  struct Stored {
    MeshData waiting;  // emptied when the card has it
    float height;
    std::shared_future<MeshData> unmade;
    OnCard card;
  };
  std::vector<Stored> levels_;
  std::vector<Vec3> corners_;
  Bounds bounds_;
  bool transparent_ = false, flows_ = false;
};

}  // namespace engine
