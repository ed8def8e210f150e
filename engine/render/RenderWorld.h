// Everything that stands, moves and shines in a 3D picture, apart from the tree of objects that put it there.
#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/core/Math.h"
#include "engine/render/Mesh.h"

namespace engine {

class Terrain;

enum class InstanceId : uint32_t {};

// How one copy of a mesh differs from the others.
struct Look {
  Color tint;  // multiplies the mesh's colours; with an alpha below 1 it is seen through
  // Pending
  Color outline{0, 0, 0, 0};  // a line round it; none while its alpha is 0
  uint32_t layers = 1;        // only eyes that share one see it
  bool castsShadow = true;
};

// Lights what is near it, while the ambience's lamps are lit.
struct Lamp {
  Vec3 position;
  float reach = 7.4f;
  float strength = 1;
};

// A band through points that always shows its broad side.
struct Line {
  std::vector<Vec3> points;
  float width = 0.1f;
  Color color;
  bool closed = false;
};

// A soft round dot that always faces the eye.
struct Dot {
  Vec3 position;
  float size;
  Color color;
  float glow = 0;   // 1 shines by itself
  Vec3 stretch{0};  // drawn out along this way, as a drop of rain is
};

class RenderWorld {
 public:
  // Stays until it is removed. `mesh` isn't null.
  InstanceId Add(std::shared_ptr<Mesh> mesh, const Mat4& transform, const Look& look = {});
  void Move(InstanceId id, const Mat4& transform);
  void SetLook(InstanceId id, const Look& look);
  void Remove(InstanceId id);
  int InstanceCount() const { return int(slots_.size() - free_.size()); }

  // Pending
  std::shared_ptr<Terrain> terrain;  // may be null

  // Pending. Drawn as they are at that moment. Whoever fills them each frame clears them before.
  std::vector<Lamp> lamps;
  std::vector<Line> lines;
  std::vector<Dot> dots;

 private:
  friend class InstanceDrawer;

  // What the card reads for each copy.
  struct Record {
    Vec4 rows[3];  // of the transform
    Vec4 tint;
  };
  struct Slot {
    uint32_t group;
    uint32_t layers = 0;  // 0: free
    bool castsShadow, transparent;
    Color outline;
  };
  // The copies of one mesh.
  struct Group {
    std::shared_ptr<Mesh> mesh;  // null: free
    int count = 0;
  };

  uint32_t GroupOf(std::shared_ptr<Mesh> mesh);

  std::vector<Slot> slots_;
  std::vector<Record> records_;
  std::vector<Vec4> spheres_;  // round each copy, the radius in w
  std::vector<uint32_t> free_;
  std::vector<Group> groups_;
  std::unordered_map<Mesh*, uint32_t> groupOf_;
};

}  // namespace engine
