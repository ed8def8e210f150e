// A closed area of the map, as it stands in the scene: an old fence, mist, the buildings that wait in it, and
// a worker who would like to open it.
#pragma once
#include <string>
#include <vector>

#include "game/map/plots/MapArea.h"
#include "game/scene/Selectable.h"

namespace game {

class BubblePrefabBase;
class Construction;

class AreaSelectable : public SelectableBase {
 public:
  // With its buildings, which stand beside it below the parent.
  static AreaSelectable* Create(const MapArea& area, Object& parent);
  // Only to be looked at.
  static void CreateForFriend(const MapArea& area, Object& parent);

  MapArea mapArea;
  // Its bubble and its worker follow.
  void SetMapArea(const MapArea& area);
  void UpdateBubble();
  void UpdateNpc();

  // The player's level admits it, or it has been begun.
  bool IsCanUnlock() const;
  // Whether the area is the next one to bring such a building.
  bool Holds(int unitId) const;
  // The tutorial is yet to lead through it.
  bool IsInGuide() const;
  std::vector<Construction*> Buildings() const;
  Object* Prize() const;  // the building that it is opened for; null where that is only land
  std::string GetAreaUId() const;
  // It is open: the mist lifts, and the buildings stay.
  void DestroyObj();

  // Its ground counts, where no building in front of it is meant.
  float DistanceAlong(const Ray& ray, const RayHit& hit) const override;
  void Start() override { StartTip(); }

 protected:
  void OnShortClickEvent() override;

 private:
  void StartTip();
  bool IsCanCreateBubble() const;
  void CloseTip();
  void ClearNpc();

  std::vector<Ref<Construction>> buildings_;
  Ref<BubblePrefabBase> stateBubble_, tipBubble_;
  Ref<Object> npc_;
  bool isShown_ = false;
};

}  // namespace game
