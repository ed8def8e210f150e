// What every production building is making and when it is done. The records come from the server and go on
// here in each frame; see ProductRecords.h. Each base is a subject of its own.
#pragma once
#include <set>
#include <source_location>

#include "engine/core/Task.h"
#include "game/production/BuildTimeQueries.h"
#include "game/production/TimePurchases.h"
#include "game/production/UnattendedWork.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class BuildTimeManager : public BaseModule,
                         public BuildTimeQueries,
                         public TimePurchases,
                         public UnattendedWork {
 public:
  BuildTimeManager() : BaseModule(ModuleType::Common) {}
  void Init() override;
  void ModuleUpdate() override;

  // Called in each frame, before anything is due.
  Signal<> UpdateAction;
  // Completes what is due until then, at the present pace.
  void AdvanceTo(int64_t time);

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
  // The seconds that the worker's help saves.
  float GetFinalRealAccelerateTime(int accelerateTime, int64_t finishTime, int itemId) const;
  float RemainingSeconds(const ProductSlot& slot) const {
    return GetSecondsBetweenUtcNowAnd(slot.finishTime, slot.buffTime, slot.itemId);
  }
  // The same on the clock, which is what the player waits for and pays to skip: with a worker's help, the
  // work shrinks faster than the clock goes.
  int64_t SecondsUntilDone(const ProductSlot& slot) const;
  // A thief or a helper has changed when the crop on that plot is ripe.
  void PushPlantBuffRefreshEvent(Uid uid, int64_t finishTime) const;
  // For Plant: what grows on that plot is ripe at another time, or is another crop.
  void SetCropTime(Uid uid, int64_t finishTime);
  void SetCrop(Uid uid, int itemId);
  // Tells each worker which buildings they speed up now.
  void CheckFactoryPowerBuffData();

  // --- What the player does ---
  // Begins a product in an output slot of a pen or a plot, as if `headStart` seconds ago. False when it isn't
  // free.
  bool Make(Uid uid, int itemId, int slotId, int headStart = 0);
  // The same for what has a time of its own, in Unix seconds.
  void MakeUntil(Uid uid, int itemId, int slotId, int64_t finishTime);
  // Adds a product to the end of a factory's queue. Returns the name that the product has from then on; 0
  // when the queue is full.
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

  // The ripe crops wave, until there is none.
  void CheckSoilHarvestPlantAnim();
  // Lets everybody show each building's products anew.
  void InitUpdateAllFactoryBubble();

 private:
  // Null, and the caller is named in the log, for a building without a record.
  UserProduct* Edit(Uid uid, std::source_location caller = std::source_location::current());
  void Store(const ws::UserProductInfo& message);
  ProductPace PaceNow() const;
  void FinishConstructions() const;
  Task<> PlaySoilHarvestPlantAnim(std::stop_token stop);

  int64_t advancedAt_ = 0;  // the second in which all were last brought up to date; 0: they need it again
  std::set<int> busyWorkers_;
  bool isWaving_ = false;
};

}  // namespace game
