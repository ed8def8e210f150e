// What every production building is making and when it is done. The records come from the server and go on
// here in each frame; see ProductRecords.h.
#pragma once
#include <functional>
#include <map>
#include <vector>

#include "engine/core/Task.h"
#include "game/production/ProductRecords.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// What a player pays gems to finish.
enum class TimePurchaseType { Order = 1, Product, Construction, Unlock, UnlockArea, HelpItem };

class BuildTimeManager : public BaseModule {
 public:
  BuildTimeManager() : BaseModule(ModuleType::Common) {}
  void Init() override;
  void ModuleUpdate() override;

  // Called in each frame, before anything is due.
  Signal<> UpdateAction;

  // --- The records ---
  // Null for a building without.
  const UserProduct* GetProduct(Uid uid) const;
  const std::map<Uid, UserProduct>& Products() const { return products_; }
  static bool IsFactory(int unitId);

  // --- The server's word ---
  // Of the whole state; the crops on the plots come with it, but for a game that goes on.
  void UpdateCompleteProductInfo(const ws::GetUserAssetResp& state, bool dealWithPlant);
  void PushUserProductInfo(const ws::UserProductInfo& message);
  void GetPushUserProductInfoList(const ws::PushUserProductInfoList& message);
  void AcceptMultiMakeProductResp(const ws::MultiMakeProductResp& message);
  void SetBuffTimes(const ws::UserProductInfo& product);

  // --- Time ---
  // Seconds that are left, with the help of the worker who is at it.
  float GetSecondsBetweenUtcNowAnd(int64_t finishTime, int accelerateTime, int itemId) const;
  float RemainingSeconds(const ProductSlot& slot) const {
    return GetSecondsBetweenUtcNowAnd(slot.finishTime, slot.buffTime, slot.itemId);
  }
  // When something that is begun now will be done.
  int64_t GetFinishTimeByItemId(Uid uid, int itemId) const;

  // --- What the player does ---
  // In an output slot of a pen. False when none is free.
  bool Make(Uid uid, int itemId, int slotId);
  // At the end of a factory's queue. Returns the name that the product has from then on; 0 when it is full.
  int64_t Queue(Uid uid, int itemId);
  // Takes the product out of the slot, which is empty then.
  void Collect(Uid uid, int64_t productId);
  // The product is done at once: in a pen its slot is, in a factory the next one begins.
  void Finish(Uid uid, int64_t productId);
  // One more slot, or place in the queue.
  void AddSlot(Uid uid);

  // Pays gems for the rest of the time. False, and the player is led to the shop, when there are too few.
  bool ConsumeGemForTime(TimePurchaseType type, Uid uid, float seconds, int64_t orderId, int slotId);

  // --- Questions ---
  int64_t GetProductIdBySlotId(Uid uid, int slotId) const;
  int GetProductInfoMultipleBySlotId(Uid uid, int slotId) const;
  // Nothing is made there and nothing waits.
  bool IsIdle(Uid uid) const;
  // How many can be begun.
  int GetProductEmptyNum(Uid uid) const;
  // Each product that is being made or waits, in one building of each of those kinds and on the plots.
  std::map<int, int> GetProductNumDic(const std::vector<int>& unitIds, bool onlyInProduct) const;
  // The first thing that can be collected; no uid when there is none.
  struct ProductCompleteInfo {
    Uid uid = 0;
    int itemId = 0;
  };
  ProductCompleteInfo GetFirstCompleteProduct() const;

  // The ripe crops wave, until there is none.
  void CheckSoilHarvestPlantAnim();
  // Lets everybody show each building's products anew.
  void InitUpdateAllFactoryBubble();

 private:
  UserProduct* Edit(Uid uid);
  void Store(const ws::UserProductInfo& message);
  ProductPace Pace() const;
  Task<> PlaySoilHarvestPlantAnim(std::stop_token stop);

  std::map<Uid, UserProduct> products_;
  bool isWaving_ = false;
};

}  // namespace game
