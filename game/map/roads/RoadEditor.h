// Lays and removes floors, roads and terrain with the finger. A stroke begins on free ground or on what is
// paved already. What is planned is shown on the island, and becomes true when the player confirms.
#pragma once
#include <optional>
#include <vector>

#include "engine/core/Signal.h"
#include "game/map/roads/RoadManager.h"

namespace game {

class RoadEditor {
 public:
  // Lays that type from now on: the first piece of its family. A type counts as floor or terrain by `kind`.
  void EnablePlaceRoad(MapType kind, int type);
  // Marks tiles for removal from now on.
  void EnableDestroyRoad(MapType kind);
  // All that is planned comes true.
  void Confirm();
  // Drops the plan. Both end the editing.
  void Cancel();

  // --- The finger, as points on the ground ---
  void PlaceRoadOnClick(Vec3 point);
  void PlaceRoadOnHold(Vec3 point);
  void CheckIsRoadFrist(Vec3 point);
  void DestroyRoad(Vec3 point);

  // From the end back to the start, both included; empty when there is no way over cells that may be paved.
  std::vector<IVec3> GetPathBetween(IVec3 start, IVec3 end) const;

 private:
  bool IsCanLay(IVec3 cell) const;
  // Remembers why not, for TellRefusal.
  bool CheckCell(IVec3 cell);
  void Refuse(const char* why);
  // Unless the finger has moved the view since: then the player didn't mean to draw.
  void TellRefusal() const;
  // As planned, else as it is.
  const Tile* At(IVec3 cell) const;
  // The piece of the family that fits in there now.
  Tile Fitting(IVec3 cell, int family) const;
  void Lay(IVec3 cell);
  void UpdateRoad(IVec3 cell);
  void Plan(IVec3 cell, std::optional<Tile> tile, Color tint);
  void AwaitRelease();
  void EndStroke();
  void End();

  // Why this stroke couldn't go on. The player is told at once, and again when the finger goes up.
  struct Refusal {
    const char* why;  // a text's key
    Vec3 eye;         // where the camera was
  };
  struct Step {
    IVec3 cell;
    std::optional<Tile> tile;
  };
  std::vector<Step> plan_;     // the newest last, one for a cell
  std::vector<IVec3> marked_;  // to be removed
  MapType kind_ = MapType::Floor;
  int type_ = 0;
  IVec3 anchor_{0};  // how far the stroke has come
  std::optional<Refusal> refusal_;
  Subscriptions clicks_, hold_;
};

}  // namespace game
