// Somebody who runs their farm sensibly: makes what is ordered, sends it off, builds what can be built and
// keeps the warehouses from overflowing. They touch only what is on the screen.
#pragma once
#include <map>
#include <string>

#include "engine/ui/ListView.h"
#include "game/rules/StashType.h"
#include "tests/game/tasks/Newcomer.h"

namespace game {

class ProductionDialog;

class Farmer : protected Newcomer {
 protected:
  using Newcomer::Newcomer;

  static constexpr double kVisit = 600;  // seconds

  // Each does one thing, and is false when there is none to do.
  bool Harvest();
  bool Sow();
  bool Work();
  bool Deliver();
  bool PickUp();
  bool Build();
  bool Decorate();
  bool TakeOver();  // what is finished: buildings, land
  bool Expand();
  bool MakeRoom();

  // They go away soon, so what takes long is best.
  bool isLeaving = false;

  // Leaves whatever is open.
  void Leave();
  // Looks there and touches it.
  void Touch(const Object& thing);
  // Whether it is time for that again; then not for so many seconds.
  bool IsTimeTo(const std::string& what, double again);

 private:
  bool DeliverAtHome();
  bool SendPlanes();
  bool LoadShips();
  bool ServeVisitors();

  const Soil& Reachable(const std::vector<Soil*>& plots);
  void SowOn(const std::vector<Soil*>& plots, int place, int crop);
  void DragOverFields(std::string_view tool, std::vector<Soil*> plots);
  void WorkAt(ProductionDialog& window, const std::vector<int>& goods);
  int ScrollTo(int product, const ProductionDialog& window);
  void StrokeOver(const ListView& list, std::vector<Vec2> way = {});
  void Build(int unit);
  void PutDown(int unit);
  void ClearTrees(int unit);
  void Enlarge(StashType store);
  void Sell(StashType store);
  // What is best made of those: what is ordered, else what there is least of. 0 for nothing.
  int Choice(const std::vector<int>& items) const;

  std::map<int, int> begun_;  // goods that were sown or put to work, by item
  std::map<std::string, double> restless_;
};

}  // namespace game
