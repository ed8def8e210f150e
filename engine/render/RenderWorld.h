// Everything that stands, moves and shines in a 3D picture, apart from the tree of objects that put it there.
#pragma once
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/Math.h"
#include "engine/render/Mesh.h"

namespace engine {

class Terrain;

enum class InstanceId : uint32_t {};

// How one copy of a mesh differs from the others.
struct Look {
  Color tint;                 // multiplies the mesh's colours; with an alpha below 1 it is seen through
  Color wash{1, 1, 1, 0};     // laid over them, as thick as its alpha: a ghost that doesn't fit is red
  Color outline{1, 1, 1, 0};  // a line round it; none while its alpha is 0
  uint32_t layers = 1;        // only eyes that share one see it
  bool castsShadow = true;
};

// Lights what is near it, while the ambience's lamps are lit.
struct Lamp {
  Vec3 position;
  float reach = 7.4f;
  float strength = 1;
  bool operator==(const Lamp&) const = default;
  // Lamps on boats rock, and the light on the ground needn't follow each time.
  bool ShinesLike(const Lamp& other) const {
    return glm::distance(position, other.position) < 0.2f && reach == other.reach &&
           strength == other.strength;
  }
};

// A band through points that always shows its broad side.
struct Line {
  std::vector<Vec3> points;
  float width = 0.1f;
  Color color;
  bool closed = false;
};

// A rectangle with round corners on the ground: a cell that is free or taken, the foot of a building.
struct Mark {
  Vec3 center;
  Vec2 size;
  Color fill, edge;
  float edgeWidth = 0.08f;
  float corner = 0.2f;
  float turn = 0;  // degrees, as the objects' turn about y
};

// A small thing that always faces the eye.
struct Dot {
  // A spark shines by itself, and is seen while lamps are lit. Rain, and the flat rings where it falls, are
  // seen once the light is that of a rainy day.
  enum class Shape : uint8_t { Puff, Soft, Star, Leaf, Coin, Drop, Ring, Spark, Rain };
  Vec3 position;
  float size;
  Color color;
  Shape shape = Shape::Soft;
  float turn = 0;  // in turns; a coin spins
  float glow = 0;  // 1 shines by itself
};

class RenderWorld {
 public:
  RenderWorld();
  // Stays until it is removed. `mesh` isn't null.
  InstanceId Add(std::shared_ptr<Mesh> mesh, const Mat4& transform, const Look& look = {});
  void Move(InstanceId id, const Mat4& transform);
  void SetLook(InstanceId id, const Look& look);
  void Remove(InstanceId id);
  int InstanceCount() const { return int(slots_.size() - free_.size()); }

  std::shared_ptr<Terrain> terrain;  // may be null

  // Drawn as these lists stand at that moment. Whoever fills one each frame clears it before.
  std::vector<Lamp> lamps;
  std::vector<Line> lines;
  std::vector<Mark> marks;
  std::vector<Dot> dots;

 private:
  friend class Backdrop;
  friend class InstanceDrawer;
  friend class LampMap;
  friend class Renderer;
  friend class ShadowMap;
  friend class Sights;
  friend struct Sight;

  // What the card reads for each copy.
  struct Record {
    Vec4 rows[3];  // of the transform
    uint8_t tint[4], wash[4];
  };
  struct Slot {
    uint32_t group;
    uint32_t layers = 0;   // 0: free
    uint32_t movedAt = 0;  // or added
    uint32_t leftAt = 0;   // when it last left its place or turned; 0: never
    int32_t lively = -1;   // its place among those that are looked at in every picture
    bool castsShadow = true, transparent = false, flows = false;
    uint8_t outline[4] = {};

    bool HasOutline() const { return outline[3] > 0; }
    bool NeedsCare() const { return transparent || flows || HasOutline(); }
  };
  // The copies of one mesh.
  struct Group {
    std::shared_ptr<Mesh> mesh;  // null: free
    Vec4 ball{0};                // round it, the radius in w
    int count = 0;
  };

  // No snow lies on what has just moved on or turned. What only grows and hops in its place, as a tapped
  // house does, keeps it.
  bool IsSnowless(uint32_t index) const;
  uint32_t GroupOf(std::shared_ptr<Mesh> mesh);
  // Where something has changed among those that aren't lively.
  struct Change {
    Bounds box;
    bool isSoft = false;  // the thing is still there, and only looks different
  };
  // One of them has changed, or is about to.
  void Note(uint32_t index, bool isSoft = false) {
    changes_[++version_ % changes_.size()] = {BoxOf(index), isSoft};
  }
  Bounds BoxOf(uint32_t index) const;
  void Place(uint32_t index, const Mat4& transform);
  void MakeLively(uint32_t index, bool isSoft = false);
  void Calm(uint32_t index, bool isSoft = false);
  // Starts a picture: what has stood still for a while is taken for furniture again, if it may. Each is asked
  // for by the box round it.
  void NextPicture(const std::function<bool(const Bounds&)>& mayCalm);
  // All since that version. Null when there were too many to be remembered.
  std::optional<std::vector<Change>> ChangesSince(uint32_t version) const;

  std::vector<Slot> slots_;
  std::vector<Record> records_;
  std::vector<Vec4> spheres_;  // round each copy, the radius in w
  std::vector<uint32_t> free_;
  std::vector<uint32_t> lively_;  // what moves, flows, is seen through or has an outline
  std::vector<Group> groups_;
  std::unordered_map<Mesh*, uint32_t> groupOf_;
  uint32_t pictures_ = 0;
  bool needsLess_ = false;          // one of the lively needs no care any more: it may be calm at once
  uint32_t version_ = 1;            // grows with each change among those that aren't lively
  std::array<Change, 64> changes_;  // the last of these
  // Tells whoever remembers this world that it has ended: another one may have its address by then.
  std::shared_ptr<const bool> life_ = std::make_shared<bool>();
};

}  // namespace engine
