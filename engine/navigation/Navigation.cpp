/*
 * Builds a Detour mesh from the open and closed cells of a flat ground, answers questions about
 * ways on it and runs the crowd of agents. SetGround compares the new ground with the old one, has
 * changed tiles built by Recast or taken from a cache, and puts them into the mesh. Queries first
 * snap their places to the mesh with Locate, and use the crowd's filter, so that they agree with
 * how agents walk. Mesh, query and crowd belong together and are replaced together in Reset.
 */
#include "engine/navigation/Navigation.h"

#include <recastnavigation/DetourCrowd.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/navigation/NavAgent.h"

namespace engine {
namespace {

constexpr int kTileCells = 12, kVoxelsPerCell = 4;
constexpr int kMargin = 1;            // voxels that are kept clear round what is closed
// 4 voxels, exactly one cell: so Differ and TileMeshes look at one ring of cells round the tile. A
// wider border needs a wider ring in both.
constexpr int kBorder = kMargin + 3;  // of the neighbours that a tile has to see
constexpr int kHeadroom = 4;          // voxels; the ground is flat and the sky open
constexpr int kMostPolygons = 1024, kMostSearched = 4096, kLongestPath = 512, kMostAgents = 128;
constexpr float kLongestStep = 0.1f;  // seconds; after a slow frame nobody leaps

template <class T, void (*Release)(T*)>
using Owned = std::unique_ptr<T, std::integral_constant<void (*)(T*), Release>>;
using PolyMesh = Owned<rcPolyMesh, rcFreePolyMesh>;

int Tiles(const NavGround& ground) { return (ground.side + kTileCells - 1) / kTileCells; }

// Compares the tile's cells and those round it, whose margins reach into the tile.
bool Differ(const NavGround& a, const NavGround& b, int tileX, int tileZ) {
  for (int x = tileX * kTileCells - 1; x <= (tileX + 1) * kTileCells; ++x)
    for (int z = tileZ * kTileCells - 1; z <= (tileZ + 1) * kTileCells; ++z)
      if (a.IsOpen(x, z) != b.IsOpen(x, z)) return true;
  return false;
}

// Null where nobody can stand.
PolyMesh MeshOfTile(const NavGround& ground, int tileX, int tileZ) {
  constexpr int kInner = kTileCells * kVoxelsPerCell, kSide = kInner + 2 * kBorder;
  const float voxel = ground.cellSize / kVoxelsPerCell;
  const IVec2 first = IVec2(tileX, tileZ) * kInner - kBorder;
  // Begins one voxel under the ground, so that a span from 0 to 1 has its top at the ground's
  // height.
  const Vec3 low = ground.corner + Vec3(first.x, -1, first.y) * voxel,
             high = low + Vec3(kSide, 2 * kHeadroom, kSide) * voxel;
  // Division rounds towards zero and would put voxel -1 into cell 0. The border reaches down to
  // voxel -4, so -1 is the lowest cell.
  const auto cellOf = [](int voxels) { return voxels < 0 ? -1 : voxels / kVoxelsPerCell; };

  rcContext context(false);
  const Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
  rcCreateHeightfield(&context, *field, kSide, kSide, &low.x, &high.x, voxel, voxel);
  for (int x = 0; x < kSide; ++x)
    for (int z = 0; z < kSide; ++z)
      if (ground.IsOpen(cellOf(first.x + x), cellOf(first.y + z)))
        rcAddSpan(&context, *field, x, z, 0, 1, RC_WALKABLE_AREA, 0);

  const Owned<rcCompactHeightfield, rcFreeCompactHeightfield> compact(rcAllocCompactHeightfield());
  const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
  PolyMesh mesh(rcAllocPolyMesh());
  // Each step needs the one before. Closed cells have no span, so eroding keeps the margin from
  // them; monotone regions need no distance field. A tile without an open cell yields no contours,
  // so the result is null.
  const bool isBuilt = rcBuildCompactHeightfield(&context, kHeadroom, 0, *field, *compact) &&
                       rcErodeWalkableArea(&context, kMargin, *compact) &&
                       rcBuildRegionsMonotone(&context, *compact, kBorder, 0, 0) &&
                       rcBuildContours(&context, *compact, 0.75f, 0, *contours) && contours->nconts > 0 &&
                       rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *mesh);
  if (!isBuilt) return nullptr;
  // Detour's default filter passes no polygon whose flags are 0.
  std::fill_n(mesh->flags, mesh->npolys, 1);
  return mesh;
}

}  // namespace

// Lawns, the sea and rows of fields are alike in many places: one mesh serves all tiles with the same cells.
// After a visit, the meshes of the home island are still there.
class Navigation::TileMeshes {
 public:
  // Frees meshes that Of has returned, so it must not run between Of and the use of its result.
  // Tiles in the navigation mesh are copies and stay.
  void ForgetOld() {
    constexpr size_t kMost = 1000;  // of several islands
    if (meshes_.size() > kMost) meshes_.clear();
  }
  // The key holds 14 x 14 cells but neither the cell size nor the height, so a cache serves
  // grounds of one shape; Reset starts a new one. Null, for a closed tile, is kept as well.
  const rcPolyMesh* Of(const NavGround& ground, int tileX, int tileZ) {
    std::string cells;
    for (int x = tileX * kTileCells - 1; x <= (tileX + 1) * kTileCells; ++x)
      for (int z = tileZ * kTileCells - 1; z <= (tileZ + 1) * kTileCells; ++z)
        cells += char(ground.IsOpen(x, z));
    const auto [mesh, isNew] = meshes_.try_emplace(std::move(cells));
    if (isNew) mesh->second = MeshOfTile(ground, tileX, tileZ);
    return mesh->second.get();
  }

 private:
  std::unordered_map<std::string, PolyMesh> meshes_;
};

void Navigation::Free::operator()(dtCrowd* crowd) const { dtFreeCrowd(crowd); }
void Navigation::Free::operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
void Navigation::Free::operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }

Navigation::Navigation() = default;
Navigation::~Navigation() = default;

// --- The ground ---

void Navigation::SetGround(NavGround ground) {
  NavGround old = std::exchange(ground_, std::move(ground));
  // Slots are numbers in the present crowd, so agents leave before Reset can replace it, and join
  // once the tiles stand.
  for (NavAgent* agent : agents_) agent->Leave();
  if (!mesh_ || old.side != ground_.side || old.corner != ground_.corner ||
      old.cellSize != ground_.cellSize) {
    Reset();
    // The new mesh has no tiles: compared with the old ground, those with unchanged cells would be
    // left out.
    old = {};
  }
  meshes_->ForgetOld();
  for (int x = 0; x < Tiles(ground_); ++x)
    for (int z = 0; z < Tiles(ground_); ++z)
      if (Differ(old, ground_, x, z)) ReplaceTile(x, z, meshes_->Of(ground_, x, z));
  for (NavAgent* agent : agents_) agent->Join();
}

void Navigation::Reset() {
  const float tileSize = kTileCells * ground_.cellSize;
  const dtNavMeshParams shape{.orig = {ground_.corner.x, ground_.corner.y, ground_.corner.z},
                              .tileWidth = tileSize,
                              .tileHeight = tileSize,
                              .maxTiles = std::max(Tiles(ground_) * Tiles(ground_), 1),
                              .maxPolys = kMostPolygons};
  meshes_ = std::make_unique<TileMeshes>();
  mesh_.reset(dtAllocNavMesh());
  query_.reset(dtAllocNavMeshQuery());
  crowd_.reset(dtAllocCrowd());
  // Where Detour's references have 32 bits, 1024 polygons take 10 and the salt at least 10, which
  // leaves 12 for 4096 tiles: 64 a side, or 768 cells. Beyond that init fails.
  if (dtStatusFailed(mesh_->init(&shape)) || dtStatusFailed(query_->init(mesh_.get(), kMostSearched)) ||
      !crowd_->init(kMostAgents, ground_.cellSize, mesh_.get()))
    throw std::runtime_error("the ground is too large to find ways on");

  // People amble: a coarse look at the ways past each other is enough.
  dtObstacleAvoidanceParams avoidance = *crowd_->getObstacleAvoidanceParams(0);
  avoidance.adaptiveDivs = 5;
  avoidance.adaptiveRings = 2;
  avoidance.adaptiveDepth = 2;
  avoidance.horizTime = 1.5f;
  crowd_->setObstacleAvoidanceParams(0, &avoidance);
}

void Navigation::ReplaceTile(int tileX, int tileZ, const rcPolyMesh* polygons) {
  mesh_->removeTile(mesh_->getTileRefAt(tileX, tileZ, 0), nullptr, nullptr);
  if (!polygons) return;

  dtNavMeshCreateParams tile{};
  tile.verts = polygons->verts;
  tile.vertCount = polygons->nverts;
  tile.polys = polygons->polys;
  tile.polyCount = polygons->npolys;
  tile.nvp = polygons->nvp;
  tile.polyAreas = polygons->areas;
  tile.polyFlags = polygons->flags;
  tile.cs = polygons->cs;
  tile.ch = polygons->ch;
  tile.walkableHeight = kHeadroom * tile.ch;
  tile.walkableClimb = tile.ch;
  tile.tileX = tileX;
  tile.tileY = tileZ;
  const float side = kTileCells * ground_.cellSize;
  // A cached mesh may come from another tile. Its vertices count from the tile's corner, so the
  // bounds place it; of its own bounds just the heights are used.
  const Vec3 low(ground_.corner.x + float(tileX) * side, polygons->bmin[1],
                 ground_.corner.z + float(tileZ) * side),
      high(low.x + side, polygons->bmax[1], low.z + side);
  rcVcopy(tile.bmin, &low.x);
  rcVcopy(tile.bmax, &high.x);
  unsigned char* data = nullptr;
  int size = 0;
  if (!dtCreateNavMeshData(&tile, &data, &size)) return;
  // Once added, the data is the mesh's to free; when adding fails it is still ours.
  if (dtStatusFailed(mesh_->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) dtFree(data);
}

// --- Ways ---

std::optional<Navigation::Spot> Navigation::Locate(Vec3 place, float reach) const {
  if (!query_) return {};
  place.y = ground_.corner.y;
  // Mostly the ground is near, and a small box holds few polygons.
  for (float within = std::min(ground_.cellSize, reach);; within = std::min(within * 3, reach)) {
    const Vec3 box(within, ground_.cellSize, within);
    Spot spot{};
    query_->findNearestPoly(&place.x, &box.x, crowd_->getFilter(0), &spot.polygon, &spot.place.x);
    spot.place.y = place.y;
    // At its corners the box reaches farther than `within`: such a hit may have a nearer rival
    // just outside, so the next box decides.
    if (spot.polygon && glm::distance(spot.place, place) <= within) return spot;
    if (within >= reach) return {};
  }
}

std::optional<Vec3> Navigation::Nearest(Vec3 place, float reach) const {
  const std::optional<Spot> spot = Locate(place, reach);
  return spot ? std::optional(spot->place) : std::nullopt;
}

std::vector<Vec3> Navigation::FindPath(Vec3 from, Vec3 to) const {
  const std::optional<Spot> start = Locate(from, kReach), end = Locate(to, kReach);
  if (!start || !end) return {};
  dtPolyRef polygons[kLongestPath];
  int count = 0;
  const dtStatus status = query_->findPath(start->polygon, end->polygon, &start->place.x, &end->place.x,
                                           crowd_->getFilter(0), polygons, &count, kLongestPath);
  // A partial way means that the goal can't be reached, unless the search ran out of nodes: then
  // the part that was found is taken.
  const bool isCutOff = dtStatusDetail(status, DT_PARTIAL_RESULT) && !dtStatusDetail(status, DT_OUT_OF_NODES);
  if (dtStatusFailed(status) || isCutOff) return {};
  std::vector<Vec3> corners(size_t(count) + 2);
  query_->findStraightPath(&start->place.x, &end->place.x, polygons, count, &corners[0].x, nullptr, nullptr,
                           &count, int(corners.size()));
  corners.resize(size_t(count));
  return corners;
}

std::optional<Vec3> Navigation::NearestReachable(Vec3 from, Vec3 to) const {
  const std::optional<Spot> start = Locate(from, kReach), end = Locate(to, kReach);
  if (!start || !end) return {};
  dtPolyRef polygons[kLongestPath];
  int count = 0;
  // A partial way is welcome here: it ends in the polygon where the search came nearest to the
  // goal.
  query_->findPath(start->polygon, end->polygon, &start->place.x, &end->place.x, crowd_->getFilter(0),
                   polygons, &count, kLongestPath);
  if (count == 0) return {};
  Vec3 nearest = start->place;
  query_->closestPointOnPoly(polygons[count - 1], &end->place.x, &nearest.x, nullptr);
  nearest.y = start->place.y;
  return nearest;
}

bool Navigation::IsTaken(Vec3 place, const NavAgent& by) const {
  constexpr float kRoom = 1.5f;  // two stand that far apart
  const Vec3 ground = Nearest(place).value_or(place);
  return std::ranges::any_of(agents_, [&](const NavAgent* other) {
    // A walker takes up its goal, not the place it passes, so two don't choose the same one.
    const Vec3 goal = other->IsMoving() ? other->goal_ : other->object->Position();
    return other != &by && glm::distance(goal, ground) < kRoom;
  });
}

void Navigation::Step() {
  const Clock& clock = Run::Get<Clock>();
  // Agents call this from Update: the first call in a frame steps the crowd for all, and later
  // ones find the frame already noted. Stopped time moves nobody.
  if (std::exchange(steppedFrame_, clock.Frame()) == clock.Frame() || clock.FrameTime() <= 0) return;
  crowd_->update(std::min(clock.FrameTime(), kLongestStep), nullptr);
}

}  // namespace engine
