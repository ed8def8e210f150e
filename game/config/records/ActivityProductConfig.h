// "activity_product_config": what the decoration factory makes, event by event.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct ActivityProductDetailItem {
  int itemId = 0;     // the decoration
  int buildTime = 0;  // seconds
  int limit = 0;      // how many the player may own
  std::vector<ItemConf> costs, rewards;
  FIELDS(itemId, buildTime, limit, costs, rewards)
};
struct ActivityProductDetail {
  std::vector<ActivityProductDetailItem> productConfig;
  RowIndex<ActivityProductDetailItem> productConfigDic;  // by itemId
  FIELDS(productConfig)
  void Init() { productConfigDic.Build(productConfig, &ActivityProductDetailItem::itemId); }
};
struct ActivityProductDetailList {
  int id = 0;
  int64_t startTime = 0, endTime = 0;  // Unix seconds, both within the event
  ActivityProductDetail detail;
  FIELDS(id, startTime, endTime, detail)

  // Null for a decoration that it doesn't make.
  const ActivityProductDetailItem* Find(int itemId) const {
    return FindRow(detail.productConfig, &ActivityProductDetailItem::itemId, itemId);
  }
};
using ActivityProduct = Details<ActivityProductDetailList>;

struct ActivityProductConfig {
  ActivityProduct activityProduct;
  FIELDS(activityProduct)

  // Null between two events.
  const ActivityProductDetailList* RunningAt(int64_t time) const {
    for (const ActivityProductDetailList& event : activityProduct.detailList) {
      if (event.startTime <= time && time <= event.endTime) return &event;
    }
    return nullptr;
  }
  // As the first event has it that makes it, running or not; null when none does.
  const ActivityProductDetailItem* Find(int itemId) const {
    for (const ActivityProductDetailList& event : activityProduct.detailList) {
      if (const ActivityProductDetailItem* item = event.Find(itemId)) return item;
    }
    return nullptr;
  }
  void Init() {
    for (ActivityProductDetailList& event : activityProduct.detailList) event.detail.Init();
  }
};

}  // namespace game
