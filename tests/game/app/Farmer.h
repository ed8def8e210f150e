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

  // Each function does one thing, and returns false when there is none to do.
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

  // Whether the player goes away soon: work that takes long is best then.
  bool isLeaving = false;

  // Goods that were sown or put to work in this visit, by item.
  std::map<int, int> begun;

  // Leaves whatever is open.
  void Leave();
  // Turns the camera to the thing and touches it.
  void Touch(const Object& thing);
  // Whether it is time to do `what`. If so, it won't be time for that again within `again` seconds.
  bool IsTimeTo(const std::string& what, double again);

 private:
  bool DeliverAtHome();
  bool SendPlanes();
  bool IsSaving();  // for something beautiful
  bool LoadShips();
  bool ServeVisitors();

  const Soil* Reachable(const std::vector<Soil*>& plots);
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
  // The item that is best made: one that is ordered, else the one of which there is least. 0 for none.
  int Choice(const std::vector<int>& items) const;

  std::map<std::string, double> restless_;
};

}  // namespace game
