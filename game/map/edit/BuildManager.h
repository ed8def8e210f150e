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

class BuildEdit;
class Selectable;
class Soil;

enum class BuildType { FirstBuild, NormalBuild };  // a new unit is being placed, or not
enum class BuildUseType { Normal, TakeIn };        // paid for, or taken from the player's store
enum class BuildEditType { Single, Multi, TmpBuild };

class BuildManager : public PerSignIn {
 public:
  BuildManager();
  ~BuildManager();

  BuildType buildType = BuildType::NormalBuild;
  BuildEditType buildEditType = BuildEditType::Single;  // of the build-edit frame

  // --- Buildings ---
  void StartBuilding(int unitId, BuildUseType use);
  // Places one more unit, beside the last.
  void BulkBuilding(int unitId, IVec3 center, BuildUseType use);
  // Places a unit on that very place.
  void Place(int unitId, Vec3 position, BuildUseType use);
  // Picks it up while the island is being edited.
  void OnShortClick(Selectable& tapped);
  // The same for one that stands nowhere yet, and so frees no cells.
  void OnShortClickEdit(Selectable& building);
  // Picks it up at any time, and the finger drags it on.
  void OnLongClick(Selectable& pressed);
  // Whether the unit has its place for good.
  static bool CheckIsNotMoveBuild(int unitId);
  static bool IsInEditMode();

  // --- Fields ---
  // How a sweep over the fields is read, from the settings that the server has sent.
  static void InitBuildConfig();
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
  // The plot that was tapped glows. A drag has to begin there.
  void SetClickSoil(Soil& soil);
  void ReleaseClickSoil();
  Soil* GetClickSoil() const;
  // Tells the server now what the gesture has done so far.
  void SendFieldWork();
  // Whether the gesture that is going on has sown something that the server hasn't been told of.
  bool HasPlanted() const;
  bool HasHarvested() const;

 private:
  bool CanPickUp(const Selectable& building) const;
  // Puts down what is held, so that this one can be. False, with nothing done, when it may not.
  bool MakeRoomFor(const Selectable& building) const;
  // Null when the frame can't be opened.
  static BuildEdit* PickUp(Selectable& building);
  bool IfCanPlant(Soil& soil);

  Ref<Soil> clickedSoil_;
  int sown_ = 0;  // the crop of the gesture that is going on, told or not
  std::vector<ws::MakeProductReq> planted_;
  std::vector<ws::CollectProductReq> harvested_;
};

}  // namespace game
