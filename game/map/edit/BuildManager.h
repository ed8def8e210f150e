// What fingers do to buildings and fields: picking a building up to move it, placing a new one, and sowing
// and harvesting plot after plot as a seed or a basket is dragged over them. Sowing and harvesting count at
// once; the server hears of all plots together when the finger lifts, or each second of a long stroke.
#pragma once
#include <vector>

#include "engine/scene/Object.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/shell/PerSignIn.h"

namespace game {

class Selectable;
class Soil;

enum class BuildUseType { Normal, TakeIn };  // paid for, or taken from the player's store

class BuildManager : public PerSignIn {
 public:
  BuildManager();
  ~BuildManager();

  // --- Buildings ---
  void StartBuilding(int unitId, BuildUseType use);
  // Places one more unit, beside the last.
  void BulkBuilding(int unitId, IVec3 center, BuildUseType use);
  // Places a unit on that very place.
  void Place(int unitId, Vec3 position, BuildUseType use);
  // Picks it up while the island is being edited.
  void OnShortClick(Selectable& tapped);
  // Picks it up at any time, and the finger drags it on.
  void OnLongClick(Selectable& pressed);
  // Whether the unit has its place for good.
  static bool CheckIsNotMoveBuild(int unitId);
  static bool IsInEditMode();
  // Whether a new unit is being placed.
  static bool IsFirstBuild();

  // --- Fields ---
  int plantingUnitId = 0;  // the crop to sow; 0: none
  void OnHoldPlant(Soil& soil);
  void OnHoldHarvest(Soil& soil, bool checkStash);
  void OnMouseReleasePlant();
  void OnMouseReleaseHarvest();
  // Only the records and the request, for a crop that the caller shows or takes away.
  void AddToOperateUnitList(IVec3 cell, Uid uid, int itemId);
  void AddToHarvestUnitList(Uid uid);
  // One plot, of which the server hears at once. No warehouse is too full for this harvest.
  void PlantByNpc(Soil& soil, int itemId);
  void HarvestByNpc(Soil& soil);
  // The plot that was tapped glows.
  void SetClickSoil(Soil& soil);
  void ReleaseClickSoil();
  Soil* GetClickSoil() const;
  // Tells the server now what the gesture has done so far.
  void SendFieldWork();
  // Whether the gesture that is going on has sown something that the server hasn't been told of.
  bool HasPlanted() const;

 private:
  static bool CanPickUp(const Selectable& building);
  static void PickUp(Selectable& building);

  Ref<Soil> clickedSoil_;
  int sown_ = 0;  // the crop of the gesture that is going on, told or not
  std::vector<ws::MakeProductReq> planted_;
  std::vector<ws::CollectProductReq> harvested_;
};

}  // namespace game
