// A plot of wild land round the player's, as it stands in the scene: its plants, the border that invites to
// clear it, and the scaffold while that goes on.
#pragma once
#include "game/scene/Selectable.h"

namespace game {

struct PlotInfo;
enum class MapUnLockState;

class MapConstruction : public SelectableBase {
 public:
  static constexpr float kSide = 4.8f;  // of the square that takes taps, in units

  int mapId = 0, mapState = 0;
  int finishTime = 0;
  // Looks as that state does, and answers taps accordingly.
  void UpdateMapData(int state, int finish);
  // The border that invites the player to unlock it.
  void SetLineState(bool on);

  SelectableType SelectType() const override { return SelectableType::LockMap; }
  // Its ground counts, and what stands on that.
  float DistanceAlong(const Ray& ray, const RayHit& hit) const override;

  // --- Making them ---
  static void CreateUnlockedMap(int plotId, const PlotInfo& info, bool isFriend);
  static void CreatelockedMap(int plotId, bool isFriend);
  static MapConstruction* CreateMapPrefab(int plotId, int state, int finishTime);

 protected:
  void OnShortClickEvent() override;

 private:
  static void Register(MapConstruction* site, bool isFriend);
  void OnClickForUnLock();
  void OnClickForComplete();

  bool isFriend_ = false;  // on another player's island nothing can be cleared
  Ref<Object> line_, unlocking_, trees_;
};

}  // namespace game
