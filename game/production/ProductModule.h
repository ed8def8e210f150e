// Tells the server what the player makes and collects, several things at a time, and puts what they collect
// into their warehouses. The records are in BuildTimeManager.
#pragma once
#include <set>
#include <vector>

#include "engine/scene/Object.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ProductRecords.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class ProductType { Plant = 1, Product, ProductQueue };

class ProductModule : public BaseModule {
 public:
  ProductModule();
  ~ProductModule() override;

  void Init() override;
  // The server begins a thing when it hears of it: what a long stroke has begun is sent on the way.
  void ModuleUpdate() override;

  // --- Making and collecting ---
  // Each changes the records at once and keeps its request until BatchSendProductList; only what is collected
  // in a factory is sent right away. Costs and rewards are the caller's.
  bool MakeInPen(Uid uid, int itemId, int slotId, int headStart = 0);  // false: the slot isn't free
  int64_t MakeInFactory(Uid uid, int itemId);  // the product's name; 0: the queue is full
  void Collect(Uid uid, ProductSlot slot);
  // The same for a player: lessons hear of it, and the product flies to its warehouse from there. Without a
  // place nothing flies. False when the warehouse is full and the player has been told.
  bool TakeIn(Uid uid, ProductSlot slot, Object* from);
  // For who lacks so many of these goods: takes in what is done of them, wherever that is, as far as there is
  // room. They have made it already, and would only be sent to fetch it.
  void TakeInLacking(std::vector<ItemConf> lacking);
  // All that is done in a building, until a warehouse is full.
  void TakeInAll(Uid uid, Object& building);
  void BatchSendProductList(ProductType type);
  bool IsProductSubmit() const;  // something is kept
  // Tells the server now what fingers have done so far, on fields and in buildings.
  void SendWorkSoFar();
  // All plots of one gesture.
  void SendPlantProductList(const std::vector<ws::MakeProductReq>& list, ProductType type);
  void SendCollectProductList(const std::vector<ws::CollectProductReq>& list, ProductType type);

  // Of those with a picture, all that the player can make and the next to come, by their levels.
  static std::vector<int> UpToNextLocked(std::vector<int> itemIds);

  // --- What a product yields ---
  static int GetProductNumber(int itemId);
  // What comes out of that place: a fish is cut up.
  static ItemConf GoodsIn(const ProductSlot& slot);
  static bool HasRoomFor(const ProductSlot& slot);
  // Its picture; in the fish farm, that of what it yields.
  static std::string GetProductImage(int unitId, int itemId);
  // Flies to the bars from there. What has no room in the warehouse goes to the temporary store.
  void AddProductReward(int itemId, int multiple, Object* from);
  // Of a product whose time was bought: it goes to the warehouse, however full that is.
  void AddAcceleratedReward(int itemId, Object* from);
  // As AddProductReward for anything else. Without `add` the server has counted it already.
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
  // The server hasn't answered yet.
  static bool IsBuyingSlot(Uid uid);
  void PushUnlockProductSlotResp(const ws::Resp& resp);

  // --- The buildings beside it, in the order in which they are unlocked ---
  static bool BuildIsComplete(Uid uid);
  static std::vector<Uid> GetFactoryList(int unitId);
  static Uid GetNextUniqueId(Uid uid, int step);

  void PushUserTradeBuy(const ws::Resp& resp);

  // A finger has come down on a product in one of the windows, and isn't lifted yet.
  bool isProducting = false;
  // How the planting button answers: minimum, maximum, sensitivity, distance.
  std::vector<float> plantSliderConfig;

 private:
  void QueueMake(Uid uid, int itemId, int slotId, int64_t productId);
  void UnlockProductSlot(Uid uid, int slots);

  float keptFor_ = 0;          // seconds since the oldest thing that wasn't sent was begun
  bool hasSentEarly_ = false;  // of the stroke that is going on
  std::vector<ws::MakeProductReq> makes_;
  std::vector<ws::CollectProductReq> collects_;
};

}  // namespace game
