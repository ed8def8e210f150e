// Where figures can walk, and the crowd of those who do. The ground is a flat grid of cells, each open or
// closed; Recast makes a mesh of it, and Detour finds the ways. Reached through Run::Get<Navigation>().
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Math.h"

class dtCrowd;
class dtNavMesh;
class dtNavMeshQuery;
struct rcPolyMesh;

namespace engine {

class NavAgent;

struct NavGround {
  Vec3 corner{0};  // of cell 0,0, where x and z are least
  float cellSize = 1;
  int side = 0;               // cells along x, and along z
  std::vector<uint8_t> open;  // at x * side + z

  bool IsOpen(int x, int z) const {
    return x >= 0 && z >= 0 && x < side && z < side && open[size_t(x) * size_t(side) + size_t(z)];
  }
};

class Navigation {
 public:
  static constexpr float kReach = 30;  // how far ground is looked for round a place that has none

  Navigation();
  ~Navigation();

  // Only what differs from the last ground is built anew. Agents find other ways, and who stands on what is
  // closed now steps aside. Everybody keeps a quarter of a cell away from what is closed.
  void SetGround(NavGround ground);
  const NavGround& Ground() const { return ground_; }

  // The nearest place on which one can stand.
  std::optional<Vec3> Nearest(Vec3 place, float reach = kReach) const;
  // The corners of the way between the places nearest to these; empty when there is none. Of a very tangled
  // way only the beginning is found.
  std::vector<Vec3> FindPath(Vec3 from, Vec3 to) const;
  // As near to a place as ways from there lead.
  std::optional<Vec3> NearestReachable(Vec3 from, Vec3 to) const;
  // Whether anybody but that one stands there, or is on the way to it.
  bool IsTaken(Vec3 place, const NavAgent& by) const;

 private:
  friend class NavAgent;
  struct Free {
    void operator()(dtCrowd* crowd) const;
    void operator()(dtNavMesh* mesh) const;
    void operator()(dtNavMeshQuery* query) const;
  };
  class TileMeshes;
  struct Spot {
    unsigned polygon;
    Vec3 place;
  };

  void Reset();
  void ReplaceTile(int tileX, int tileZ, const rcPolyMesh* polygons);  // null where nobody can stand
  std::optional<Spot> Locate(Vec3 place, float reach) const;
  // Moves the crowd, once in a frame however many ask.
  void Step();

  NavGround ground_;
  std::unique_ptr<TileMeshes> meshes_;
  std::unique_ptr<dtNavMesh, Free> mesh_;
  std::unique_ptr<dtNavMeshQuery, Free> query_;
  std::unique_ptr<dtCrowd, Free> crowd_;
  std::vector<NavAgent*> agents_;  // the enabled ones
  uint64_t steppedFrame_ = 0;
};

}  // namespace engine
