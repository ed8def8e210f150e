// For developers: marks cells of the map on which nothing may stand, and saves them. GridEditPanel has its
// buttons.
#pragma once
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/stage/Accent.h"
#include "game/rules/GridUtil.h"

namespace game {

class MapGridEditor : public Accent {
 public:
  // --- What a finger does ---
  // While it is on, a finger that stays on the ground changes the cells that it passes.
  void SetCanSetGridInfo(bool on);
  bool adds = true;  // else it removes
  // Two taps span a rectangle.
  void SetAutoGeneratorShape(bool on);

  // --- The marked cells ---
  bool IsMarked(IVec3 cell) const { return cells_.contains({cell.x, cell.z}); }
  int Count() const { return static_cast<int>(cells_.size()); }
  // Adds or removes those of them that are on the map, as one step.
  void Change(const CellRect& cells);
  // Takes the last step back, if there is one.
  void UnDo();

  // --- Beginning anew, with no steps to take back ---
  void InitData();
  // With the cells that the game has now.
  void LoadDataByGame();
  // With the cells that constructions cover.
  void ShowMapPlane();

  // Into the data folder, in the form of CantClickGridInfo. Returns the path; "" and a line in the log when
  // that fails.
  std::string SaveToFile() const;

  void Awake() override;
  void Show(RenderWorld& world) const override;

 private:
  using Cell = std::pair<int, int>;  // x and z
  struct Step {
    std::vector<Cell> changed;
    bool added;
  };
  bool Set(Cell cell, bool marked) { return marked ? cells_.insert(cell).second : cells_.erase(cell) > 0; }
  void OnTap(IVec3 cell);

  std::set<Cell> cells_;
  std::vector<Step> steps_;
  bool isOn_ = false, spansRectangles_ = false;
  std::optional<IVec3> corner_;  // the first of a rectangle
  Subscriptions subscriptions_;
};

}  // namespace game
