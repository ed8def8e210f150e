/*
 * Builds a grid of open and closed cells and hands it to Navigation. Update compares the player's
 * land and water with what the last survey noted and calls Survey once a change has settled.
 * Survey draws a new Plan from the records at home, or from the scene on a visit. In both plans
 * the later steps overrule the earlier ones, so their order matters.
 */
#include "game/npc/WalkableGround.h"

#include "engine/core/Clock.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/navigation/Navigation.h"
#include "engine/scene/World.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"

namespace game {
namespace {

constexpr double kLookForWaterEvery = 1;  // seconds

bool IsSame(const CellSet& a, const CellSet& b) {
  // Comparing bytes is right only for a type without padding, where equal values have equal bytes.
  static_assert(std::has_unique_object_representations_v<CellSet>);
  return std::memcmp(&a, &b, sizeof a) == 0;
}

class Plan {
 public:
  // Every cell starts closed; the steps of a plan open what can be walked on.
  Plan() { ground.open.resize(size_t(GridUtil::kCells) * GridUtil::kCells); }

  void Set(const CellRect& cells, bool isOpen) {
    // Cells beyond the map are skipped, as their index would hit another cell: z = kCells in row 2
    // is the place of z = 0 in row 3.
    for (const IVec3 cell : cells)
      if (kMap.Contains(cell)) ground.open[size_t(cell.x * GridUtil::kCells + cell.z)] = isOpen;
  }
  void Open(const CellSet& land) {
    const Placement& placement = Run::Get<Placement>();
    for (const IVec3 cell : kMap)
      if (land.IsFree(cell) && placement.CheckGridCanBuildByPos(cell)) Set({cell, cell}, true);
  }

  NavGround ground{{-GridUtil::kEdge, 0, -GridUtil::kEdge}, GridUtil::kCellSize, GridUtil::kCells};

 private:
  static constexpr CellRect kMap{{0, 0, 0}, {GridUtil::kCells - 1, 0, GridUtil::kCells - 1}};
};

// Pens have fences.
bool IsWalkedOver(const Construction& unit) {
  if (unit.unitId == kPlowland || unit.unitId == kBridge) return true;
  return !unit.IsObstacle() && BuildDataManager::GetBuildTypeByUnitId(unit.unitId) != BuildingType::Till;
}

// Land, then water, then what is walked over: a bridge must come after the water to open its cells
// again. Other buildings need no closing, since Open takes only free cells.
void PlanHome(Plan& plan) {
  plan.Open(GameManager::MapLockModule().buildCells);
  for (const auto& [cell, tile] : GameManager::RoadManager().terrain.Tiles())
    if (Tile::IsWater(tile.type)) plan.Set({cell, cell}, false);
  const auto& map = Run::Get<BuildDataManager>();
  for (const auto& [uid, unit] : map.builtConstructions) {
    // The cells come from the record, the kind from the object shown; without an object nothing is
    // opened.
    const Construction* shown = ValueOr(map.constructions, uid);
    if (shown && IsWalkedOver(*shown)) plan.Set(Placement::GetCells(unit.unitId, unit.pos, unit.dir), true);
  }
}

// Of a visited island there are no records, only what is seen.
void PlanVisit(Plan& plan) {
  // Taken cells aren't known here, so each construction found in the scene opens or closes its
  // own.
  for (const IVec3 cell : MapLockModule::kStart)
    plan.Set({cell, cell}, Run::Get<Placement>().CheckGridCanBuildByPos(cell));
  for (const auto& [cell, tile] : GameManager::RoadManager().FriendTerrain())
    if (Tile::IsWater(tile.type)) plan.Set({cell, cell}, false);
  for (const Object* root : Run::Get<World>().ActiveScene().Roots())
    for (const Construction* unit : root->GetAllInChildren<Construction>())
      plan.Set(Placement::GetCells(unit->unitId, unit->Cell(), unit->Dir()), IsWalkedOver(*unit));
}

}  // namespace

// A sum doesn't depend on the order of the tiles, and wrapping around does no harm to a
// comparison.
size_t WalkableGround::WaterMark() {
  size_t mark = 0;
  for (const auto& [cell, tile] : GameManager::RoadManager().terrain.Tiles())
    if (Tile::IsWater(tile.type)) mark += std::hash<IVec3>()(cell);
  return mark;
}

void WalkableGround::Update() {
  // On a visit the ground changes only when Survey is called directly.
  if (IsVisiting()) return;
  const CellSet& cells = GameManager::MapLockModule().buildCells;
  // A change is surveyed when two frames running show the same cells. If A becomes B and then C, B
  // is only noted; C is surveyed one frame after it appears.
  if (!IsSame(cells, surveyed_)) {
    // Putting a whole village away changes them in each of many frames: the last one counts.
    if (IsSame(cells, changed_)) return Survey();
    changed_ = cells;
    return;
  }
  // Water may change while buildCells stays the same, so it is looked at separately, and less
  // often as it takes a pass over all tiles.
  const double now = Run::Get<Clock>().Time();
  if (now < nextLook_) return;
  nextLook_ = now + kLookForWaterEvery;
  if (WaterMark() != water_) Survey();
}

void WalkableGround::Survey() {
  // These are the player's own even on a visit. Back home Update may thus see no difference, and
  // Survey must be called to replace the visited ground.
  surveyed_ = GameManager::MapLockModule().buildCells;
  water_ = WaterMark();
  Plan plan;
  IsVisiting() ? PlanVisit(plan) : PlanHome(plan);
  Run::Get<Navigation>().SetGround(std::move(plan.ground));
}

}  // namespace game
