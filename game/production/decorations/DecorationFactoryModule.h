// The decoration workshop: during an event it makes that event's decorations, one at a time, and each only so
// often. The server counts them, takes their costs and gives their rewards.
#pragma once
#include <map>

#include "game/config/records/ActivityProductConfig.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ProductRecords.h"
#include "game/shell/BaseModule.h"

namespace game {

class DecorationFactoryModule : public BaseModule {
 public:
  DecorationFactoryModule() : BaseModule(ModuleType::Farm) {}

  // --- The event ---
  // Null while none is running.
  static const ActivityProductDetailList* GetActivityProductDetailList();
  // An event is running, and open to the player.
  bool HasActivityProducts() const;
  // How many of them the player has made in it.
  int GetProductCount(int itemId) const;
  bool IsCanProduct(const ActivityProductDetailItem& item) const {
    return GetProductCount(item.itemId) < item.limit;
  }
  void GetPushBuildActivityInfo(const ws::PushBuildActivityInfo& message);

  // --- The building. Without one, nothing happens ---
  // 0, and null, then.
  static Uid GetDecorationFactoryUniqueId();
  static const ProductSlot* GetDecorationFactoryProductInfo();
  static bool IsIn(SlotStatus state);

  // Begins a decoration, while the workshop is idle.
  void Product(const ActivityProductDetailItem& item);
  // Collects the finished decoration.
  void Harvest();
  // Buys the time that is left, and collects.
  void FinishNow();

  // The slot or the counts have changed.
  Signal<> initProductionInfo;

 private:
  std::map<int, int> productCount_;
};

DecorationFactoryModule& DecorationWorkshop();

}  // namespace game
