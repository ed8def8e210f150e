// Tells the server what the player makes and collects, several things at a time, and puts what they collect
// into their warehouses. The records are in BuildTimeManager.
#pragma once
#include <functional>
#include <vector>

#include "engine/scene/Object.h"
#include "game/config/ItemConf.h"
#include "game/map/BuildRecords.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class ProductType { Plant = 1, Product, ProductQueue };

// The server has sold a slot.
struct ProductSlotUnlocked {
  Uid uid;
};

class ProductModule : public BaseModule {
 public:
  ProductModule();
  ~ProductModule() override;

  // --- Making and collecting, in a pen (by slot) or a factory (by product) ---
  // Queued until BatchSendProductList. Ask before the slot is cleared: its product is named in the request.
  void QueueMake(Uid uid, int itemId, int slotId, int64_t productId);
  void QueueCollect(Uid uid, int slotId, int64_t productId, int multiple);
  void BatchSendProductList(ProductType type);
  bool IsProductSubmit() const;  // something is queued
  void ProductSubmitClear();
  // All plots of one gesture.
  void SendPlantProductList(const std::vector<ws::MakeProductReq>& list, ProductType type);
  void SendCollectProductList(const std::vector<ws::CollectProductReq>& list, ProductType type);

  // --- What a product yields ---
  static int GetProductNumber(int itemId);
  // Flies to the bars from there. What has no room in the warehouse goes to the temporary store.
  void AddProductReward(int itemId, int multiple, Object* from);
  // The same for anything else. Without `add` the server has counted it already.
  void NpAccelerateAddRes(const std::vector<ItemConf>& items, Object* from, bool add);

  // --- More slots ---
  struct SlotOffer {
    int slots = 0;  // with this one
    int level = 0;  // the player needs for it
    ItemConf price;
  };
  static SlotOffer GetSlotOffer(Uid uid);
  // As many as there can ever be.
  static int GetSlotMaxCount(Uid uid);
  // Asks the player, and buys it. Shows what is missing otherwise.
  void ExtendWaitSlot(Uid uid);
  void PushUnlockProductSlotResp(const ws::UnlockProductSlotResp& message);

  // --- The buildings beside it, in the order in which they are unlocked ---
  static std::vector<Uid> GetFactoryList(int unitId);
  static Uid GetNextUniqueId(Uid uid, int step);

  void PushUserTradeBuy(const ws::Resp& resp);

  // How the planting button answers: minimum, maximum, sensitivity, distance.
  std::vector<float> plantSliderConfig;

 private:
  std::vector<ws::MakeProductReq> makes_;
  std::vector<ws::CollectProductReq> collects_;
};

}  // namespace game
