// The tutorial's arrow over the farmland. It walks the player from plot to plot, along the first row and back
// along the next.
#pragma once
#include <vector>

#include "engine/scene/Object.h"

namespace game {

class Soil;

class PlotArrow {
 public:
  // Without a plot, the arrow moves to the next that is ripe (empty, for sowing), or goes. With a plot, it
  // stays where it is, and the walk goes on from that plot. `isFlash`: the plot glows below a hand instead.
  void UpdateArrow(bool isCollect, Soil* soil, bool isFlash);
  // The same, only during the scripted lessons on sowing and harvest; the second, only during the newer ones.
  void UpdateSoilArrow(bool isCollect, Soil* soil, bool isFlash);
  void NewGuideUpdateArrow(bool isCollect, Soil* soil, bool isFlash);
  // The walk begins anew.
  void ResetNextSoil() { nextSoil_ = nullptr; }
  void RemoveArrow();

  // The tutorial's plots, six at most, in the order of the walk and from where it is now.
  std::vector<Soil*> GetSoilAll() const;
  // Of those the ones that are ripe, or empty.
  std::vector<Soil*> GetSoilList(bool isCollect) const;
  // The order of the walk: three plots there, the next three back, and so on.
  static void SortAsWalked(std::vector<Soil*>& soils);

  // The arrow that bounces over things of the scene.
  static Object* Add3DArrow(Object& parent, Vec3 offset = Vec3(0));

 private:
  void SetNextSoil(Soil& soil, bool isFlash, bool addArrow);
  void EndFlash();

  Ref<Soil> nextSoil_, flashing_;
  Ref<Object> arrow_, bubble_;
};

}  // namespace game
