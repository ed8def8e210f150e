// What every production building is making and when it is done. The records come from the server and go on
// here in each frame; see ProductRecords.h.
#pragma once
#include <functional>
#include <map>
#include <set>
#include <source_location>
#include <vector>

#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ProductRecords.h"
#include "game/shell/BaseModule.h"
#include "game/shop/ShopItemType.h"

namespace game {

// What a player pays gems to finish.
enum class TimePurchaseType { Order = 1, Product, Construction, Unlock, UnlockArea, HelpItem };

// Published on the event bus: somebody other than the player has begun or collected something in a factory.
struct ToggleFactoryProductEvent {
  Uid uid;
};

class BuildTimeManager : public BaseModule {
 public:
  BuildTimeManager() : BaseModule(ModuleType::Common) {}
  void Init() override;
  void ModuleUpdate() override;

  // Called in each frame, before anything is due.
  Signal<> UpdateAction;
  // Completes what is due until then, at the present pace.
  void AdvanceTo(int64_t time);

  // --- The records ---
  // Null for a building without.
  const UserProduct* GetProduct(Uid uid) const;
  const std::map<Uid, UserProduct>& Products() const { return products_; }
  // Neither a plot nor a home of animals.
  static bool IsFactory(int unitId);
  // The places that the player has unlocked there; 3 without a record.
  int GetSlotCount(Uid uid) const;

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
  // That help alone.
  float GetFinalRealAccelerateTime(int accelerateTime, int64_t finishTime, int itemId) const;
  float RemainingSeconds(const ProductSlot& slot) const {
    return GetSecondsBetweenUtcNowAnd(slot.finishTime, slot.buffTime, slot.itemId);
  }
  // A thief or a helper has changed when the crop on that plot is ripe.
  void PushPlantBuffRefreshEvent(Uid uid, int64_t finishTime) const;
  // For Plant: what grows on that plot is ripe at another time, or is another crop.
  void SetCropTime(Uid uid, int64_t finishTime);
  void SetCrop(Uid uid, int itemId);
  // Tells each worker which buildings they speed up now.
  void CheckFactoryPowerBuffData();

  // --- What the player does ---
  // In an output slot of a pen or a plot, as if begun so many seconds ago. False when it isn't free.
  bool Make(Uid uid, int itemId, int slotId, int headStart = 0);
  // The same for what has a time of its own, in Unix seconds.
  void MakeUntil(Uid uid, int itemId, int slotId, int64_t finishTime);
  // At the end of a factory's queue. Returns the name that the product has from then on; 0 when it is full.
  int64_t Queue(Uid uid, int itemId);
  // Takes the product out of the slot, which is empty then.
  void Collect(Uid uid, int64_t productId);
  // The product is done at once: in a pen its slot is, in a factory the next one begins.
  void Finish(Uid uid, int64_t productId);
  // The building has so many places from now on, the last of them under that name (0: not known yet).
  void AddSlot(Uid uid, int slots, int64_t productId);
  // Finished products go to the front of a factory's output.
  void ProductMatureSort(Uid uid);
  // Empties all output slots, and tells nobody but the screen.
  void LocalProductionFinish(Uid uid);

  // --- The same without a window: sent at once, and the server's word brings the counts ---
  void ProductByUidAndItemId(Uid uid, int itemId);
  void HarvestByUidAndItemId(Uid uid, int itemId);

  // Pays gems for the rest of the time. False, and the player is led to the shop, when there are too few.
  bool ConsumeGemForTime(TimePurchaseType type, Uid uid, float seconds, int64_t orderId, int slotId);

  // The shop, on its page of that.
  static void OpenShop(ShopItemType type);

  // --- Questions ---
  int64_t GetProductIdBySlotId(Uid uid, int slotId) const;
  int GetProductInfoMultipleBySlotId(Uid uid, int slotId) const;
  // All places of a finished building are in that state or, without `conform`, none is. True without a
  // record.
  bool GetProductIsAllEmpty(Uid uid, SlotStatus state, bool conform) const;
  // How many can be begun.
  int GetProductEmptyNum(Uid uid) const;
  // Each product that is being made or waits, in one building of each of those kinds and on the plots.
  std::map<int, int> GetProductNumDic(const std::vector<int>& unitIds, bool onlyInProduct) const;
  // The item is being made somewhere; for a building, one of its products.
  bool IsFactoryByItemId(int itemId) const;
  // Any building of that kind with nothing under way in its output or, without `wantFree`, with something; 0
  // when there is none.
  Uid CheckBuildProductStateByUnitId(int unitId, bool wantFree) const;
  // Any building but a plot that has an empty output slot; 0 when there is none.
  Uid GetFreeStateProductBuild() const;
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
  // Null, and the caller is named in the log, for a building without a record.
  UserProduct* Edit(Uid uid, std::source_location caller = std::source_location::current());
  void Store(const ws::UserProductInfo& message);
  ProductPace Pace() const;
  void FinishConstructions() const;
  Task<> PlaySoilHarvestPlantAnim(std::stop_token stop);

  std::map<Uid, UserProduct> products_;
  int64_t advancedAt_ = 0;  // the second in which all were last brought up to date; 0: they need it again
  std::set<int> busyWorkers_;
  bool isWaving_ = false;
};

}  // namespace game
