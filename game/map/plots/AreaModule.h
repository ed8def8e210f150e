// Fenced-off areas of the map: rectangles that hold buildings already and are opened as a whole. The player
// pays, waits, and taps; then the cells and the buildings are theirs.
#pragma once
#include <map>
#include <vector>

#include "engine/core/Task.h"
#include "game/map/plots/AreaSelectable.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class AreaModule : public BaseModule {
 public:
  AreaModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  void ModuleUpdate() override;

  // --- The player's areas ---
  // The areas that are still closed, as the server lists them.
  const std::vector<MapArea>& ListArea() const { return listArea_; }
  std::vector<int> ClosedAreas() const;
  // In a running game the island follows.
  void SetLockedAreaId(const ws::GetUserAssetResp& state);
  // Sets them up in the scene, one in a frame.
  Task<> LoadArea(std::stop_token stop);
  // Null for one that is open, or isn't shown yet.
  AreaSelectable* GetArea(int areaId) const;
  // Of the closed areas that hold such a building, the one that opens first; null when there is none.
  AreaSelectable* GetAreaBuVantorId(int unitId) const;

  // --- Opening one. Nothing happens for an area that isn't closed ---
  // Asks the player to pay.
  void UnLockArea(int areaId);
  void GetUnlockRegionResp(const ws::UnlockRegionResp& message);
  void SetAreaState(int areaId, BuildState state);
  // The area's time is over, and the player takes the area over.
  void DestroyArea(int areaId);

  // The closed area that brings such a building; null when the player's level opens none.
  AreaSelectable* OpenableAreaOf(int unitId) const;
  // Shows it to the player. False when there is none.
  bool JumpToAreaOf(int unitId);
  // With a hand over it, unless a lesson's hand is there already.
  static void PointAt(const AreaSelectable& area);
  // A tap on a building there counts for the area.
  void OnClockUnLockBuild(int areaId);
  // The player's level has changed.
  void UpdateAreaNpc();

  // --- Those of an island that is visited, which take no taps ---
  void SetFriendAreaList(const Repeated<ws::LockRegion>& regions);
  void VisitFriend();
  void BackHome();
  Ref<Object> areaFriendParent;

 private:
  MapArea* Find(int areaId);
  void StartUnlock(int areaId);
  static int TimeToOpen(const MapArea& area);  // seconds
  // Makes its object, or brings that up to date.
  void Show(const MapArea& area);
  // The area's object goes, and its cells are free.
  void Release(AreaSelectable& area);

  std::vector<MapArea> listArea_, listFriendArea_;
  std::map<int, Ref<AreaSelectable>> areaSelectables_;
  bool isLoaded_ = false;
};

}  // namespace game
