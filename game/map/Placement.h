// Where on the home map a unit may stand, and where a new one goes first.
#pragma once
#include <array>
#include <bitset>
#include <optional>

#include "game/rules/BuildRecords.h"
#include "game/rules/CellSet.h"

namespace engine {
class Object;
}

namespace game {

// Why a unit can't stand somewhere.
enum class Obstacle {
  None,
  NoLand,       // shore, sea, or what belongs to the island: never the player's
  ForeignLand,  // not the player's, or not yet
  Taken,        // by another unit
  Terrain,      // water or open ground; for a bridge the lack of them
};

class Placement {
 public:
  // The cells that a unit needs, from its configuration; 1 by 1 without one.
  static IVec3 GetBuildBoundsById(int unitId);
  // What it covers on that cell, after `dir` quarter turns.
  static CellRect GetCells(int unitId, IVec3 cell, int dir) {
    return GridUtil::GetCells(cell, GridUtil::Turned(GetBuildBoundsById(unitId), dir));
  }

  // --- May it stand there? ---
  // Cells on which nothing ever stands. They come with the game.
  void LoadConf();
  bool CheckGridCanBuildByPos(IVec3 cell) const {
    return !CellSet::IsInMap(cell) || !unplaced_[size_t(cell.x)][size_t(cell.z)];
  }
  // Not the player's, or not yet: beyond their plots, or in an area that is still fenced off.
  static bool IsForeignLand(IVec3 cell);
  // Ground that is the player's or can still become theirs.
  bool IsLand(IVec3 cell) const;
  // True when something is in the way.
  bool CheckBuildIsOverLay(int unitId, IVec3 cell, int dir) const;
  // What is in the way. Of several obstacles, the one that is hardest to get rid of.
  Obstacle FindObstacle(int unitId, IVec3 cell, int dir) const;
  // Of a floor tile or, with `isFloor` false, a terrain tile.
  bool CheckRoadPlace(IVec3 cell, bool isFloor, int floorType, int terrainType) const;

  // --- Where does it go? ---
  // A good place for another unit of that kind: the recommended one, or else near `center`, by a path and
  // among its like. Without a center, what makes something goes near the fields, and all else to the middle
  // of the screen. It leaves paths open, and all of the unit is seen there from the side that the camera
  // looks from; without such room, as much as can be. The next decoration of a row stands just beside the
  // last. When all is taken, just there.
  Vec3 GetBuildInitPos(int unitId, std::optional<IVec3> center) const;
  // The free cell beside that one, for a second unit of the kind.
  IVec3 GetBuildPositions(IVec3 cell, int unitId) const;

  // --- Into the world ---
  static constexpr float kMapHeight = 0.02f, kHighMapHeight = 0.2f;
  // Puts the object on the cells under that place, turned that way. Its BuildInfo tells where it stands.
  static void UpdateObjectPosition(engine::Object& object, int unitId, Vec3 position, int dir);
  // The same for anything that isn't a unit.
  static void UpdateObjectPosition(engine::Object& object, IVec3 size, Vec3 position, int dir,
                                   Vec3 centerOffset = Vec3(0));
  // An offset from its middle, after it has turned by whole quarters; nothing for any other angle.
  static Vec3 GetOffsetByRotation(Vec3 offset, float degrees);
  // The band of cells that a unit would cover besides, were it one cell larger each way.
  static std::vector<IVec3> RoundGirdPos(int unitId, IVec3 center);
  // "40, 0, 55", for people to read.
  static std::string GetPosString(IVec3 cell);

 private:
  std::array<std::bitset<CellSet::kSide>, CellSet::kSide> unplaced_;
};

}  // namespace game
