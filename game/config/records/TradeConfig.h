// "trade_config": what more slots for orders and on the market stall cost.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct UnlockOrderConfData {
  int num = 0;    // of the slot
  int level = 0;  // the player's
  std::vector<ItemConf> cost;
  FIELDS(num, level, cost)
};
struct TradingSlot {
  int slotNum = 0;
  std::vector<ItemConf> costList;
  FIELDS(slotNum, costList)
};

struct TradeConfig {
  std::vector<UnlockOrderConfData> orderUnlockList;
  std::vector<TradingSlot> unlockTradeSlotList;
  RowIndex<UnlockOrderConfData> orderConfDataDic;
  RowIndex<TradingSlot> tradingSlotDic;
  FIELDS(orderUnlockList, unlockTradeSlotList)
  void Init() {
    orderConfDataDic.Build(orderUnlockList, &UnlockOrderConfData::num);
    tradingSlotDic.Build(unlockTradeSlotList, &TradingSlot::slotNum);
  }
};

}  // namespace game
