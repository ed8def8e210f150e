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
};
using ActivityProduct = Details<ActivityProductDetailList>;

struct ActivityProductConfig {
  ActivityProduct activityProduct;
  FIELDS(activityProduct)
  void Init() {
    for (ActivityProductDetailList& event : activityProduct.detailList) event.detail.Init();
  }
};

}  // namespace game
