// Rearranging the whole island before the server hears of any of it. Buildings are moved, taken into a stash
// and put down again, and the player's store is part of that stash; in the end all of it is sent, or
// everything goes back. What is in the stash keeps its object, out of sight, and so its crop and its bubbles.
#pragma once
#include <array>
#include <map>
#include <set>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/config/records/ConfigEnums.h"
#include "game/rules/BuildRecords.h"
#include "game/shell/PerSignIn.h"

namespace game {

class Construction;

struct TmpBuildPanelData {
  Uid uid = 0;  // below 0: it comes from the player's store
  int buildId = 0;
};

class BatchEdit : public PerSignIn {
 public:
  static constexpr std::array kTmpBuildingTypes = {BuildingType::Tenement, BuildingType::Community,
                                                   BuildingType::Factory,  BuildingType::Till,
                                                   BuildingType::Garnish,  BuildingType::Special};

  // Notes how everything stands. Nothing happens while an edit is open.
  void SyncBuiltConstructionDic();
  bool IsOpen() const { return !snapshot_.empty(); }

  // --- The stash ---
  // Oldest first.
  const std::vector<TmpBuildPanelData>& Stash(BuildingType type) const;
  Signal<> onStashChange;
  // Puts in a building that takes no cells.
  void AddTmpBuild(Construction& building);
  // All of that kind that stand on the island and may be moved, within half a second.
  void StoreAll(BuildingType type);
  // Takes out one of those units, for the player to hold. Null when there is none.
  Construction* Take(int unitId);

  // --- The end ---
  bool HasChanges() const;
  // Only those may leave the island.
  bool ConfirmTmpBuildStashPanelDic() const;
  // The decorations that would leave the island.
  int CountLeaving() const;
  // Both while the player holds nothing; without an open edit nothing happens. Decorations that are left in
  // the stash go into the store.
  void Confirm();
  void ResetConstructionData();

  // --- What the last Confirm() has put into the store ---
  // Those of it that are still there.
  int CountRestorable() const;
  // Takes them out of the stash, to where they stood. Others may have taken a place by now.
  void Restore();

 private:
  struct Place {
    IVec3 pos;
    int dir;
    bool operator==(const Place&) const = default;
  };
  // Those that stand on the island elsewhere than they did; those from the store among them.
  std::vector<BuiltConstructionData*> GetBatchChangeData() const;
  // Out of the stash, or away from where it is, onto that place.
  static void Stand(Construction& building, Place place);
  void PutAway(Construction& building);
  Task<> StoreEach(std::vector<Ref<Construction>> buildings, std::stop_token stop);
  void SendDecorateTmpBuild();
  void ClearTmpBuilt();

  std::map<Uid, Place> snapshot_;
  std::map<BuildingType, std::vector<TmpBuildPanelData>> stash_;
  std::set<Uid> stashed_;                      // all that are in those lists
  std::vector<std::pair<int, Place>> stored_;  // units, and where they stood before the last Confirm()
  StopScope storing_;
};

}  // namespace game
