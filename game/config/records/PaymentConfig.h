// "payment_config": the shop's packs, exchanges, and the gem price of time.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct SkuConfData {
  std::vector<ItemConf> itemList;
  float price = 0;  // as shown
  int goodsId = 0;
  std::string sku;  // in the phone's store
  int type = 0;     // 5: gems
  FIELDS(itemList, price, goodsId, sku, type)
};

struct ExchangeConfData {
  int exchangeItemId = 0;
  int exchangeItemNum = 0;
  std::vector<ItemConf> costList;
  int type = 0;   // of the shop's pages: 1 gems, 2 coins
  int level = 0;  // the player's highest; 0: any
  // Null when it costs nothing.
  const ItemConf* CostItem() const { return costList.empty() ? nullptr : &costList.front(); }
  // What a player of that level gets for it.
  ItemConf GoodsAt(int playerLevel) const;
  FIELDS(exchangeItemId, exchangeItemNum, costList, type, level)
};
struct TimeCostConfData {
  int time = 0;     // minutes, from which the price holds
  float price = 0;  // gems for a minute
  FIELDS(time, price)
};
struct ExchangeConfig {
  std::vector<ExchangeConfData> exchangeInfo;
  std::vector<TimeCostConfData> timeeExchange;
  RowIndex<TimeCostConfData> timeCostConfDataDic;
  FIELDS(exchangeInfo, timeeExchange)
  // Gems for so much time, at least 1.
  int GetTimeCost(double seconds) const;
  void Init() { timeCostConfDataDic.Build(timeeExchange, &TimeCostConfData::time); }
};

struct PaymentConfig {
  std::vector<SkuConfData> skuConfDatas;
  ExchangeConfig exchangeConfig;
  RowIndex<SkuConfData> skuConfDataDic;
  FIELDS(skuConfDatas, exchangeConfig)
  void Init() {
    exchangeConfig.Init();
    skuConfDataDic.Build(skuConfDatas, &SkuConfData::goodsId);
  }
};

}  // namespace game
