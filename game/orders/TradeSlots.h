// What lies at a market stall, and what is advertised, as the game shows it.
#pragma once
#include <string>

#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"

namespace game {

enum class TradingItemState { EmptyState, SellingState, SoldState, UnLockState };  // of the own stall
enum class OtherTradingItemState { EmptyState, Purchasable, Purchased, LockState };

struct TradeSlotBase {
  int playerId = 0;   // the buyer of what was sold; the seller of what is advertised
  int slotIndex = 0;  // by which the server knows the place, whoever owns it
  int itemId = 0;
  int sellSum = 0;        // how many lie there
  int sellPrice = 0;      // of all of them together
  int expenseItemId = 0;  // the currency
  bool fromTmpStore = false;
};

struct TradingData : TradeSlotBase {
  TradingItemState state = TradingItemState::EmptyState;
  bool advertiseState = false;  // it is to be advertised, or is
  std::string patronName;       // who has bought it
  int64_t adFinishTime = 0;     // 0 without an advert
};

struct TradingOtherData : TradeSlotBase {
  OtherTradingItemState state = OtherTradingItemState::EmptyState;
};

struct AdvertisingData : TradeSlotBase {
  bool isVisited = false;  // the player has been there since
  ws::UserInfo userInfo;
};

}  // namespace game
