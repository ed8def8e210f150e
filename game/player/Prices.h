// What the player pays instead of waiting or gathering. The server checks each price.
#pragma once
#include <vector>

#include "game/config/records/PaymentConfig.h"
#include "game/config/records/TradeConfig.h"

namespace game {

struct Prices {
  // The currency and the amount. Gems, unless an exchange asks for something else.
  static ItemConf GetCommonPrice(int id, int num);
  static int GetMaterialCoinKeyPrice();  // of one
  static const std::vector<ItemConf>& GetPropItemCost(int buffId);
  // Of everything that is missing. Coins are only sold in the amounts that the exchange lists.
  static ItemConf GetItemDiamondCost(const std::vector<ItemConf>& missing);

  // Gems to skip that many seconds: at least 1, but for short waits of players who have outgrown the
  // production event.
  static int GetTimeDiamondCost(double seconds);
  static bool IsAcFree(double seconds);

  // What the shop has: for the game's own currencies, and for money. Null for goods that it doesn't know.
  static const std::vector<ExchangeConfData>& GetExchangeConfDatas();
  static const std::vector<SkuConfData>& GetSkuList();
  static const SkuConfData* GetSkuConfById(int goodsId);

  // Of the order slot with that number; null when there is none.
  static const UnlockOrderConfData* GetUnlockOrderByCount(int count);
  // What that slot asks for: its costs, then the player's level under ItemType::Level.
  static std::vector<ItemConf> GetOrderUnlock(int num);
};

}  // namespace game
