/*
 * Decides whether a unit may stand on given cells, names what is in the way, proposes a place for
 * a new one and moves objects onto the grid. CheckBuildIsOverLay is the test that the rest relies
 * on. GetBuildInitPos collects the free places round a middle, sorts them by cost, narrows them by
 * preference and then takes the one that is seen best. LoadConf has to run before the checks can
 * know the cells that are barred by the configuration.
 */
#include "game/map/Placement.h"

#include <functional>
#include <ranges>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/art/ModelLibrary.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildInfo.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/CantClickGridInfo.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/SeeThrough.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr int kFarthest = 60;  // how far a place is looked for, in cells

// Whether a new unit may be proposed on that cell.
using Suits = std::function<bool(IVec3)>;

// The four cells that lie `i` cells ahead and `j` to the side, seen from the middle in each direction.
std::array<IVec3, 4> Around(IVec3 center, int i, int j) {
  // The offset (i, j) turned by 0, 90, 180 and 270 degrees. With i = 1 and j = 0 these are the
  // four cells at the sides, with j = 1 the four at the corners.
  return {center + IVec3(i, 0, j), center + IVec3(-j, 0, i), center + IVec3(-i, 0, -j),
          center + IVec3(j, 0, -i)};
}

bool IsFencedOff(IVec3 cell) {
  return std::ranges::any_of(GameManager::AreaModule().ListArea(),
                             [cell](const MapArea& closed) { return closed.Cells().Contains(cell); });
}

bool HasPath(const CellRect& cells) {
  const RoadManager& roads = GameManager::RoadManager();
  for (const IVec3 cell : cells) {
    if (roads.HasTile(cell)) return true;
  }
  return false;
}

// From 0 to 4; corners don't count. As a Suits it means at least one, since any number but 0
// becomes true.
int PlotsBeside(IVec3 cell) {
  return int(std::ranges::count_if(Around(cell, 1, 0), Soil::CheckPositionIsSoil));
}

}  // namespace

IVec3 Placement::GetBuildBoundsById(int unitId) {
  const BuildingConfData* unit = BuildingInfo::GetBuildConfById(unitId);
  // Rounds halves to the even number, so 2.5 becomes 2. An unknown unit takes one cell.
  return unit ? IVec3(glm::roundEven(unit->bounds)) : IVec3(1, 0, 1);
}

// --- May it stand there? ---

void Placement::LoadConf() {
  // Cleared first, so a second load doesn't add to the first. When the file is missing or
  // unreadable, no cell is barred.
  for (auto& column : unplaced_) column.reset();
  constexpr std::string_view kFile = CantClickGridInfo::kOfHome;
  CantClickGridInfo cells;
  const std::optional<std::string> text = Files::BuiltIn(kFile);
  const std::string error = text ? FromJson(*text, cells, kFile) : "there is no " + std::string(kFile);
  if (!error.empty()) return LogError("{}", error);
  for (const UnplacedCell& cell : cells.list) {
    // x and z serve as indices, so a cell outside the map must be left out.
    if (CellSet::IsInMap({cell.x, 0, cell.z})) unplaced_[size_t(cell.x)][size_t(cell.z)] = true;
  }
}

bool Placement::IsForeignLand(IVec3 cell) {
  return !GameManager::MapLockModule().buildCells.Has(cell) || IsFencedOff(cell);
}

// Land that is the player's or can become so: open cells, closed areas and plots still to be
// unlocked. IsForeignLand tells the two apart.
bool Placement::IsLand(IVec3 cell) const {
  if (!CheckGridCanBuildByPos(cell)) return false;
  const MapLockModule& land = GameManager::MapLockModule();
  return land.buildCells.Has(cell) || IsFencedOff(cell) ||
         std::ranges::any_of(land.GetUnlockedPlotData(), [cell](const UnlockedPlotData& plot) {
           return GridUtil::GetCells(GridUtil::GetPos(plot.pos), MapLockModule::kPlotSize).Contains(cell);
         });
}

// True means that the unit may not stand there, whatever the reason. The bounds come first, so
// that the later checks only see cells of the map.
bool Placement::CheckBuildIsOverLay(int unitId, IVec3 cell, int dir) const {
  const CellRect cells = GetCells(unitId, cell, dir);
  if (!CellSet::IsInMap(cells)) return true;
  if (!GameManager::MapLockModule().CheckGridCanBuildByCells(cells, unitId)) return true;
  for (const IVec3 covered : cells) {
    if (!CheckGridCanBuildByPos(covered)) return true;
  }
  return false;
}

Obstacle Placement::FindObstacle(int unitId, IVec3 cell, int dir) const {
  if (!CheckBuildIsOverLay(unitId, cell, dir)) return Obstacle::None;
  const CellRect cells = GetCells(unitId, cell, dir);
  Obstacle ground = Obstacle::None;
  for (const IVec3 covered : cells) {
    // The fountain outweighs what other cells have found so far.
    if (places::kFountain.Contains(covered)) return Obstacle::Taken;
    // No land beats foreign land, in whichever order the cells come: with one cell of each, the
    // answer is NoLand, as unlocking wouldn't help.
    if (!IsLand(covered))
      ground = Obstacle::NoLand;
    else if (ground == Obstacle::None && IsForeignLand(covered))
      ground = Obstacle::ForeignLand;
  }
  if (ground != Obstacle::None) return ground;
  // The land is the player's here. If the terrain suits the unit too, something else must stand in
  // the way.
  return GameManager::RoadManager().BuildIsCanBuildInTerrain(cells, unitId) ? Obstacle::Taken
                                                                            : Obstacle::Terrain;
}

// A floor needs a cell without any tile, while terrain only needs its own layer free. Each looks
// at just its own type argument. An admin passes all checks.
bool Placement::CheckRoadPlace(IVec3 cell, bool isFloor, int floorType, int terrainType) const {
  if (Run::Get<GameManager>().GetIsAdmin()) return true;
  if (!CheckGridCanBuildByPos(cell)) return false;
  const MapLockModule& land = GameManager::MapLockModule();
  const RoadManager& roads = GameManager::RoadManager();
  return isFloor ? land.floorCells.IsFree(cell) && !roads.HasTile(cell) &&
                       roads.FloorIsCanBuildInTerrain(cell, floorType)
                 : land.terrainCells.IsFree(cell) && roads.TerrainIsCanBuildInTerrain(cell, terrainType);
}

// --- Where does it go? ---

namespace {

// Depends on which copy is next, so each copy can have its own place; nothing when the catalogue
// gives none.
std::optional<IVec3> RecommendedPosition(int unitId) {
  const int number = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
  const std::string text = BuildingInfo::GetBuildRecommendedPosition(unitId, number);
  return text.empty() ? std::nullopt : std::optional(GridUtil::GetPos(text));
}

// Homes stand among homes, workshops among workshops, and pens among pens.
int DistrictOf(int unitId) {
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unitId);
  return int(type == BuildingType::Community ? BuildingType::Tenement : type);
}

bool Makes(int unitId) {
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unitId);
  return type == BuildingType::Till || type == BuildingType::Factory;
}

CellRect Grown(const CellRect& cells, int by) {
  return {cells.min - IVec3(by, 0, by), cells.max + IVec3(by, 0, by)};
}

// Both ends belong to the area: 1 to 3 and 3 to 5 meet, 1 to 2 and 3 to 4 don't. Height is
// ignored.
bool Meet(const CellRect& a, const CellRect& b) {
  return a.min.x <= b.max.x && b.min.x <= a.max.x && a.min.z <= b.max.z && b.min.z <= a.max.z;
}

// All free places but the middle itself, the best first: those near it, and rather a few cells further off
// than without a path or a neighbour of its kind. `isOfRow`: just the nearest.
std::vector<IVec3> FreePlaces(int unitId, IVec3 center, const Suits& isFree, bool isOfRow) {
  // Cost is the distance less these bonuses. A place 6 cells away with a path and a neighbour
  // costs 6 - 4 - 5 = -3 and so comes before a bare one next to the middle, at 1.
  constexpr float kPath = 4, kNeighbour = 5, kPlot = 1;  // cells that they are worth
  const bool isFarmland = unitId == kPlowland;
  std::vector<CellRect> neighbours;
  // Farmland and garnish look for no district, and plots are nobody's neighbours. Each footprint
  // grows by 2: one that ends at x = 3 reaches to 5, so a single free column may lie between.
  if (!isFarmland && !BuildDataManager::IsGarnishId(unitId))
    for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions)
      if (unit.unitId != kPlowland && DistrictOf(unit.unitId) == DistrictOf(unitId))
        neighbours.push_back(Grown(Placement::GetCells(unit.unitId, unit.pos, unit.dir), 2));
  std::vector<std::pair<float, IVec3>> places;
  // Goes outwards ring by ring. The 2i values of j, times four directions, give the 8i cells of
  // ring i, each once; for i = 1 that is 8. Starting at 1 leaves out the middle.
  for (int i = 1; i <= kFarthest; ++i)
    for (int j = 1 - i; j <= i; ++j)
      for (const IVec3 cell : Around(center, i, j)) {
        if (!isFree(cell)) continue;
        float cost = glm::length(Vec3(cell - center));
        const CellRect cells = Placement::GetCells(unitId, cell, 0);
        const auto isNear = [&](const CellRect& other) { return Meet(cells, other); };
        // Counts once, however many neighbours there are.
        if (std::ranges::any_of(neighbours, isNear)) cost -= kNeighbour;
        if (isFarmland)
          cost -= kPlot * float(PlotsBeside(cell));
        else if (!isOfRow && HasPath(Grown(cells, 1)))
          cost -= kPath;
        places.emplace_back(cost, cell);
      }
  // Stable, so that among equal costs the inner ring stays ahead.
  std::ranges::stable_sort(places, {}, &std::pair<float, IVec3>::first);
  const auto cells = places | std::views::values;
  return {cells.begin(), cells.end()};
}

// Leaves only those that suit, if there are any.
void Prefer(std::vector<IVec3>& places, const Suits& suits) {
  // A wish and not a condition: when no place suits, the list stays as it was, and is never
  // emptied.
  if (std::ranges::any_of(places, suits)) std::erase_if(places, std::not_fn(suits));
}

// The first that is wholly in sight and hides nothing that the player uses, or else the one that does least of
// both.
IVec3 BestSeen(int unitId, const std::vector<IVec3>& places) {
  std::vector<const Object*> used;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions)
    if (!BuildDataManager::IsGarnishId(unit.unitId))
      if (const Object* building = GameManager::UserResourceManager().GetConstructionAsset(unit.pos))
        used.push_back(building);
  const Bounds& size = Run::Get<ModelLibrary>().Get(ItemArt::GetPathByUnitId(unitId)).bounds;
  float least = INFINITY;
  IVec3 best(0);
  for (const IVec3 cell : places) {
    const Vec3 corner = GridUtil::GetCellPositionFromGridCellIndex(cell);
    const Vec3 middle = GridUtil::GetCenterOfGridArea(corner, Placement::GetBuildBoundsById(unitId));
    // The hidden part of the new unit plus 1 for each used building that it would hide. A place
    // with 0.3 and one building hidden, 1.3, loses to one with 0.8.
    const float hidden = SeeThrough::HiddenPart(size, middle) +
                         float(std::ranges::count_if(used, [&](const Object* building) {
                           return SeeThrough::WouldHide(size, middle, *building);
                         }));
    // Only a smaller value replaces the best, so the order of the places decides a tie.
    if (hidden < least) least = hidden, best = cell;
    if (hidden == 0) break;
  }
  return best;
}

}  // namespace

Vec3 Placement::GetBuildInitPos(int unitId, std::optional<IVec3> center) const {
  const bool isFarmland = unitId == kPlowland;
  // The next fence or lamp of a row stands beside the others, on the pavement and behind a house, too.
  const bool isOfRow = center && BuildDataManager::IsGarnishId(unitId);
  if (!center && Makes(unitId)) {
    // Farms and factories start from a plowland, the last one in the order of the map. Others, or
    // all when there is no plowland, start from the middle of the view.
    for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
      if (unit.unitId == kPlowland) center = unit.pos;
    }
  }
  if (!center) center = GridUtil::GetCellIndexFromWorldPosition(Run::Get<TheCamera>().ViewCenter());

  const Suits isFree = [&](IVec3 cell) { return !CheckBuildIsOverLay(unitId, cell, 0); };
  std::vector<IVec3> places = FreePlaces(unitId, *center, isFree, isOfRow);
  // Put in front, but not fixed: the preferences below may drop it, and BestSeen may pass it over
  // for a better view.
  if (const auto cell = RecommendedPosition(unitId); cell && isFree(*cell))
    places.insert(places.begin(), *cell);
  // With nothing free, the middle itself is proposed, or for farmland the cell next to it in x.
  // Such a place can be blocked, so the result is a proposal and no promise.
  if (places.empty()) places.push_back(*center + IVec3(isFarmland, 0, 0));
  // For farmland, touching other plots goes first; keeping off paths then chooses only among what
  // is left.
  if (isFarmland) Prefer(places, PlotsBeside);
  if (!isOfRow) Prefer(places, [&](IVec3 cell) { return !HasPath(GetCells(unitId, cell, 0)); });
  return GridUtil::GetCellPositionFromGridCellIndex(isOfRow ? places.front() : BestSeen(unitId, places));
}

// Looks one unit's size ahead in z, then behind, then to either side in x, always unturned. When
// all four are blocked it returns the one ahead, so the caller can't take the result as free.
IVec3 Placement::GetBuildPositions(IVec3 cell, int unitId) const {
  const IVec3 size = GetBuildBoundsById(unitId);
  const IVec3 ahead = cell + IVec3(0, 0, size.z);
  for (const IVec3 beside :
       {ahead, cell - IVec3(0, 0, size.z), cell - IVec3(size.x, 0, 0), cell + IVec3(size.x, 0, 0)}) {
    if (!CheckBuildIsOverLay(unitId, beside, 0)) return beside;
  }
  return ahead;
}

// --- Into the world ---

void Placement::UpdateObjectPosition(Object& object, int unitId, Vec3 position, int dir) {
  UpdateObjectPosition(object, GetBuildBoundsById(unitId), position, dir);
  // Comes after the call above, which sets every object to kMapHeight; only the height is
  // replaced.
  if (Construction::IfHighBuilding(unitId)) {
    const Vec3 low = object.Position();
    object.SetPosition({low.x, kHighMapHeight, low.z});
  }
}

// Snaps to the cell under the position, whose height is ignored. The centre is that of the turned
// footprint, so the object stays on its cells when the sides differ. BuildInfo gets the same cell
// and direction and so agrees with what is seen.
void Placement::UpdateObjectPosition(Object& object, IVec3 size, Vec3 position, int dir, Vec3 centerOffset) {
  const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(position);
  const Vec3 center = GridUtil::GetCenterOfGridArea(GridUtil::GetCellPositionFromGridCellIndex(cell),
                                                    GridUtil::Turned(size, dir));
  object.SetPosition(Vec3(center.x, kMapHeight, center.z) +
                     GetOffsetByRotation(centerOffset, 90.f * float(dir)));
  object.SetLocalRotation(FromEuler({0, 90.f * float(dir), 0}));
  auto* info = object.GetOrAdd<BuildInfo>();
  info->cellIndex = cell;
  info->dir = dir;
}

Vec3 Placement::GetOffsetByRotation(Vec3 offset, float degrees) {
  const int whole = static_cast<int>(std::nearbyint(degrees));
  // Only whole quarter turns are known; other angles give no offset at all.
  if (whole % 90 != 0) return Vec3(0);
  // The mask maps negative turns as well: -90 gives -1 and so 3 turns, which take (1, 0, 0) to (0,
  // 0, 1), while +90 gives (0, 0, -1).
  for (int turns = whole / 90 & 3; turns > 0; --turns) offset = {offset.z, offset.y, -offset.x};
  return offset;
}

std::vector<IVec3> Placement::RoundGirdPos(int unitId, IVec3 center) {
  const CellRect own = GetCells(unitId, center, 0);
  std::vector<IVec3> band;
  // One cell more in x and in z, less the unit's own: for 2 by 2 that is 9 - 4 = 5 cells, not a
  // full ring.
  for (const IVec3 cell : GridUtil::GetCells(center, GetBuildBoundsById(unitId) + IVec3(1, 0, 1))) {
    if (!own.Contains(cell)) band.push_back(cell);
  }
  return band;
}

std::string Placement::GetPosString(IVec3 cell) { return fmt::format("{}, {}, {}", cell.x, cell.y, cell.z); }

}  // namespace game
