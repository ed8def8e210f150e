// The tutorial's arrow over the farmland. It walks the player from plot to plot, along the first row and back
// along the next.
#pragma once
#include <vector>

#include "engine/scene/Object.h"

namespace game {

class Soil;

class PlotArrow {
 public:
  // To the given plot, or to the first that is ripe (or empty, for sowing). Without one it goes. `isFlash`:
  // the plot glows below a hand instead.
  void UpdateArrow(bool isCollect, Soil* soil, bool isFlash);
  // The same, each in the tutorial that it belongs to.
  void UpdateSoilArrow(bool isCollect, Soil* soil, bool isFlash);
  void NewGuideUpdateArrow(bool isCollect, Soil* soil, bool isFlash);
  // The walk begins anew.
  void ResetNextSoil() { nextSoil_ = nullptr; }
  void RemoveArrow();

  // All plots in the order of the walk, from where it is now.
  std::vector<Soil*> GetSoilAll() const;
  // Of those the ones that are ripe, or empty.
  std::vector<Soil*> GetSoilList(bool isCollect) const;
  // The order of the walk: three by three, there and back.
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
