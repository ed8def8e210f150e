// What every production building is making: the records, and what tasks, tutorials, workers and the
// developers' tools ask of them.
#pragma once
#include <map>
#include <vector>

#include "game/rules/ProductRecords.h"

namespace game {

class BuildTimeQueries {
 public:
  // Null for a building without.
  const UserProduct* GetProduct(Uid uid) const;
  const std::map<Uid, UserProduct>& Products() const { return products_; }
  // Neither a plot nor a home of animals.
  static bool IsFactory(int unitId);
  // The places that the player has unlocked there; 3 without a record.
  int GetSlotCount(Uid uid) const;

  int64_t GetProductIdBySlotId(Uid uid, int slotId) const;
  int GetProductInfoMultipleBySlotId(Uid uid, int slotId) const;
  // All places of a finished building are in that state or, without `conform`, none is. True without a
  // record.
  bool GetProductIsAllEmpty(Uid uid, SlotStatus state, bool conform) const;
  // How many can be begun.
  int GetProductEmptyNum(Uid uid) const;
  // Each product that is being made or waits, in all buildings of those kinds and on the plots.
  std::map<int, int> GetProductNumDic(const std::vector<int>& unitIds, bool onlyInProduct) const;
  // The item is being made somewhere; for a building, one of its products.
  bool IsFactoryByItemId(int itemId) const;
  // Any building of that kind with nothing under way in its output or, without `wantFree`, with something; 0
  // when there is none.
  Uid CheckBuildProductStateByUnitId(int unitId, bool wantFree) const;
  // Any building but a plot that has an empty output slot; 0 when there is none.
  Uid GetFreeStateProductBuild() const;
  // The first thing that can be collected, a crop before all others; no uid when there is none.
  struct ProductCompleteInfo {
    Uid uid = 0;
    int itemId = 0;         // what comes out
    ProductSlot slot = {};  // where it lies; empty for a crop
  };
  ProductCompleteInfo GetFirstCompleteProduct() const;
  // All that can be collected but crops.
  std::vector<ProductCompleteInfo> FinishedGoods() const;

 protected:
  std::map<Uid, UserProduct> products_;
};

}  // namespace game
